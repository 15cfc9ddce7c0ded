/*
 * Works out the points, box and text of radius and diameter dimensions. The centre, the radius
 * vector and the text position are stored in the axes of the placement; points are led out of it
 * when they are asked for. The text depends on the radius, so the setters of the radius vector
 * refresh it.
 */
#include "model/annotation/RoundDimensions.h"

#include "kernel/Line.h"

namespace aec::drawing {

void CRadialDimension::setRadiusVector(const MbVector& vector)
{
    m_radiusVector = vector;
    updateText();
}

MbCartPoint CRadialDimension::fromCentre(const MbVector& vector) const
{
    AEC_ASSERT(m_oCenter);
    // The sum is formed in the axes of the placement and converted once, as a point, so the vector
    // must not be converted beforehand.
    return aecmath::fromPlacement(*m_oCenter + vector, getPlacement());
}

MbCartPoint CRadialDimension::getArrowPoint() const
{
    return fromCentre(m_radiusVector);
}

MbCartPoint CRadialDimension::getLeaderEnd() const
{
    // The leader starts where the radius vector ends. With the vector (500, 0), the direction (1,
    // 0) and a length of 200 it ends at (700, 0) from the centre. If either vector is zero, the
    // centre itself is returned.
    const bool hasLeader = !m_radiusVector.IsDegenerate() && !m_leaderDirection.IsDegenerate();
    return fromCentre(hasLeader ? m_radiusVector + m_leaderDirection * m_leaderLength : MbVector());
}

void CRadialDimension::resetTextPosition()
{
    // In the example of getLeaderEnd this is (600, 0) from the centre. Without a leader it is the
    // middle of the radius.
    setTextPosition((getLeaderEnd() + getArrowPoint()) * 0.5);
}

bool CRadialDimension::isTextOnDimensionLine() const
{
    return MbLine(getLeaderEnd(), getArrowPoint()).IsPointOn(getTextPosition());
}

MbCube CRadialDimension::getGabarit() const
{
    MbRect rect;
    // getArrowPoint asserts a centre, so without one the rectangle is left as constructed.
    if (m_oCenter)
        (rect |= *getCenter()) |= getArrowPoint();
    return aecmath::toFlatBox(rect, getPlacementZ());
}

std::wstring CRadialDimension::getMeasuredText() const
{
    return L"R" + formatLength(getRadius());
}

bool CRadialDimension::isDegenerate() const
{
    // A dimension without a centre does not count as degenerate.
    return m_oCenter && (m_radiusVector.IsDegenerate() || m_leaderDirection.IsDegenerate());
}

MbVector CDiametralDimension::getRadiusVector(std::size_t index) const
{
    AEC_ASSERT(index == 0 || index == 1);
    // Turned out of the placement, because getEndPoint adds it to a centre that is already
    // outside. If the placement is rotated, the result must not be handed back to setRadiusVector,
    // which expects the inner axes.
    const MbVector vector = m_radiusVector * aecmath::toMatrix2D(getPlacement().GetMatrixFrom());
    return index == 1 ? -vector : vector;
}

void CDiametralDimension::setRadiusVector(std::size_t index, const MbVector& vector)
{
    // One vector serves both ends: setting end 1 to (-250, 0) stores (250, 0), so end 0 moves
    // along with it.
    m_radiusVector = index == 1 ? -vector : vector;
    updateText();
}

MbCartPoint CDiametralDimension::getEndPoint(std::size_t index) const
{
    AEC_ASSERT(m_oCenter);
    return *getCenter() + getRadiusVector(index);
}

void CDiametralDimension::resetTextPosition()
{
    AEC_ASSERT(m_oCenter);
    // Assigned directly, as both points are stored in the axes of the placement; setTextPosition
    // would convert it a second time.
    m_textPosition = *m_oCenter;
}

bool CDiametralDimension::isTextOnDimensionLine() const
{
    return MbLine(getEndPoint(0), getEndPoint(1)).IsPointOn(getTextPosition());
}

MbCube CDiametralDimension::getGabarit() const
{
    MbRect rect;
    if (m_oCenter)
        ((rect |= getEndPoint(0)) |= getEndPoint(1)) |= getTextPosition();
    return aecmath::toFlatBox(rect, getPlacementZ());
}

std::wstring CDiametralDimension::getMeasuredText() const
{
    // Twice the stored radius: a vector of length 250 is measured as 500.
    return L"\u2300" + formatLength(2 * getRadius());
}

bool CDiametralDimension::isDegenerate() const
{
    return m_oCenter && m_radiusVector.IsDegenerate();
}

} // namespace aec::drawing
