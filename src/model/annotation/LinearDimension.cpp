/*
 * Works out a linear dimension from two sides, each with a base point, an offset and a direction
 * that lead to an end of the dimension line. Base points and the text position are stored in the
 * coordinates of the placement and converted on the way in and out. Offsets and directions are
 * applied after that conversion, so they don't turn with the placement. Setters that recompute
 * adjust the opposite side to keep the dimension line perpendicular to the given direction.
 */
#include "model/annotation/LinearDimension.h"

#include "aecmath/Rotation.h"
#include "base/Assertion.h"
#include "kernel/Line.h"

namespace aec::drawing {

const CLinearDimension::Side& CLinearDimension::side(std::size_t index) const
{
    AEC_ASSERT(index == 0 || index == 1);
    return m_sides[index];
}

std::optional<MbCartPoint> CLinearDimension::getBasePoint(std::size_t index) const
{
    return aecmath::fromPlacement(side(index).basePoint, getPlacement());
}

void CLinearDimension::setBasePoint(std::size_t index, const MbCartPoint& point)
{
    side(index).basePoint = aecmath::toPlacement(point, getPlacement());
    updateText();
}

void CLinearDimension::setBasePoints(const MbCartPoint& first, const MbCartPoint& second)
{
    // Stored directly, so that the text is updated just once, when both points are in place.
    side(0).basePoint = aecmath::toPlacement(first, getPlacement());
    setBasePoint(1, second);
}

void CLinearDimension::removeBasePoint(std::size_t index)
{
    side(index).basePoint.reset();
    // Offsets and directions go on both sides, because each side's values may have been computed
    // from the other's.
    clearOffsets();
    clearDirections();
    updateText();
}

void CLinearDimension::clearOffsets()
{
    for (Side& side : m_sides)
        side.offset.reset();
}

void CLinearDimension::clearDirections()
{
    for (Side& side : m_sides)
        side.direction.reset();
}

void CLinearDimension::setOffset(std::size_t index, double offset, bool recompute)
{
    Side& changed = side(index);
    const MbVector direction = changed.direction.value_or(MbVector());
    // Without a direction there is no line to extend the other side to, so only an offset of 0 is
    // accepted and both directions are dropped.
    if (recompute && direction.IsDegenerate()) {
        AEC_ASSERT(aecmath::isEqual(offset, 0));
        changed.offset = offset;
        clearDirections();
        return;
    }
    changed.offset = offset;
    if (const auto point = getDimensionLinePoint(index); point && recompute)
        extendTo(1 - index, *point, direction.Perpendicular(), MbVector());
}

void CLinearDimension::setDirection(std::size_t index, const MbVector& direction, bool recompute)
{
    const MbDirection unit = direction;
    side(index).direction = unit;
    // Without recompute, the other side and the text stay as they were.
    if (!recompute)
        return;
    // With no offsets the ends are the base points themselves, so the other side just takes the
    // same direction.
    if (!m_sides[0].offset && !m_sides[1].offset)
        side(1 - index).direction = unit;
    else if (const auto point = getDimensionLinePoint(index))
        extendTo(1 - index, *point, unit.Perpendicular(), unit);
    updateText();
}

// Drops a perpendicular from the base point to the line and stores it as length and direction. For
// a line through (0, 50) along x, base (100, 20) gets offset 30 and direction (0, 1); base (100,
// 80) gets 30 and (0, -1). The offset computed here is thus not negative. A base point already on
// the line has no direction of its own and takes the fallback.
void CLinearDimension::extendTo(std::size_t index, const MbCartPoint& point, const MbVector& lineDirection,
                                const MbVector& directionWithoutLength)
{
    const auto base = getBasePoint(index);
    if (!base)
        return;
    const MbLine line(point, lineDirection);
    const MbVector way = lineDirection.IsDegenerate() ? MbVector() : line.PointOn(line.PointProjection(*base)) - *base;
    const bool hasLength = !way.IsDegenerate();
    side(index).offset = hasLength ? way.Length() : 0;
    side(index).direction = hasLength ? MbDirection(way) : directionWithoutLength;
}

std::optional<MbVector> CLinearDimension::getOffsetVector(std::size_t index) const
{
    const Side& line = side(index);
    return line.offset && line.direction ? std::optional(*line.direction * *line.offset) : std::nullopt;
}

std::optional<MbCartPoint> CLinearDimension::getDimensionLinePoint(std::size_t index) const
{
    std::optional<MbCartPoint> point = getBasePoint(index);
    // A side that lacks an offset or a direction ends at its base point.
    if (point)
        *point += getOffsetVector(index).value_or(MbVector());
    return point;
}

MbVector CLinearDimension::getDimensionLineDirection() const
{
    const auto first = getDimensionLinePoint(0), second = getDimensionLinePoint(1);
    if (!first || !second)
        return {};
    if (const MbVector line = *second - *first; !line.IsDegenerate())
        return MbDirection(line);
    // The ends coincide, so the line is taken perpendicular to an extension. Side 0 can hold a
    // zero direction after extendTo, and side 1 is tried then.
    MbDirection extension = m_sides[0].direction.value_or(MbDirection());
    if (extension.IsDegenerate())
        extension = m_sides[1].direction.value_or(extension);
    return extension.Perpendicular();
}

std::optional<MbCartPoint> CLinearDimension::getTextPosition() const
{
    return aecmath::fromPlacement(m_textPosition, getPlacement());
}

void CLinearDimension::setTextPosition(const MbCartPoint& point)
{
    m_textPosition = aecmath::toPlacement(point, getPlacement());
}

void CLinearDimension::resetTextPosition()
{
    // Cleared first, so the text is left without a position if either end is missing.
    m_textPosition.reset();
    const auto first = getDimensionLinePoint(0), second = getDimensionLinePoint(1);
    if (first && second)
        setTextPosition((*first + *second) * 0.5);
}

bool CLinearDimension::isTextOnDimensionLine() const
{
    const auto first = getDimensionLinePoint(0), text = getTextPosition();
    // The line has no ends here, so text beyond the two extensions counts as well.
    return first && getDimensionLinePoint(1) && text && MbLine(*first, getDimensionLineDirection()).IsPointOn(*text);
}

bool CLinearDimension::isTextAtCentre() const
{
    const auto first = getDimensionLinePoint(0), second = getDimensionLinePoint(1), text = getTextPosition();
    return first && second && text && ((*first + *second) * 0.5).IsSame(*text, 1e-5);
}

MbCube CLinearDimension::getGabarit() const
{
    MbRect rect;
    for (const auto& point :
         {getBasePoint(0), getBasePoint(1), getDimensionLinePoint(0), getDimensionLinePoint(1), getTextPosition()})
        if (point)
            rect |= *point;
    return aecmath::toFlatBox(rect, getPlacementZ());
}

std::wstring CLinearDimension::getMeasuredText() const
{
    // Measures between the ends of the dimension line, not the base points: bases (0, 0) and (100,
    // 20) with ends (0, 50) and (100, 50) give 100. A missing end gives 0.
    const auto first = getDimensionLinePoint(0), second = getDimensionLinePoint(1);
    return formatLength(first && second ? first->DistanceToPoint(*second) : 0);
}

} // namespace aec::drawing
