/*
 * Measures the angle between two rays from a common centre and keeps the written text in step with
 * it. The centre and the text's place are stored relative to the placement and converted on
 * access, so they follow it. Setters of the centre, rays, radius and arc side end in updateText,
 * which writes the measured text into an attribute unless the mode is typed text. None of them
 * moves the text; resetTextPosition does that.
 */
#include "model/annotation/AngularDimension.h"

#include "aecmath/Rotation.h"
#include "base/Assertion.h"
#include "values/Locale.h"

#include <numbers>

namespace aec::drawing {

namespace {

constexpr wchar_t c_degreeSign[] = L"\u00B0";

// Counter-clockwise from the first to the second, 0 to 2 pi.
double angleBetween(const MbVector& from, const MbVector& to)
{
    // Cross and dot product give an angle from -pi to pi. From (1, 0) to (0, -1) that is -pi/2,
    // returned as 3 pi/2.
    const double angle = std::atan2(from | to, from * to);
    return angle < 0 ? angle + 2 * std::numbers::pi : angle;
}

} // namespace

std::optional<MbCartPoint> CAngularDimension::getCenter() const
{
    return aecmath::fromPlacement(m_oCenter, getPlacement());
}

void CAngularDimension::setCenter(const MbCartPoint& centre)
{
    m_oCenter = aecmath::toPlacement(centre, getPlacement());
    updateText();
}

void CAngularDimension::resetCenter()
{
    m_oCenter.reset();
    updateText();
}

void CAngularDimension::setDirection(std::size_t index, const MbVector& direction)
{
    // Brought to length 1, because getBasePoint multiplies it by the radius.
    m_directions.at(index) = MbDirection(direction);
    updateText();
}

void CAngularDimension::removeDirection(std::size_t index)
{
    m_directions.at(index).reset();
    updateText();
}

void CAngularDimension::setRadius(double radius)
{
    m_radius = radius;
    updateText();
}

void CAngularDimension::setArcSide(int side)
{
    m_oArcSide = side;
    updateText();
}

void CAngularDimension::resetArcSide()
{
    m_oArcSide.reset();
    updateText();
}

std::optional<MbCartPoint> CAngularDimension::getBasePoint(std::size_t index) const
{
    AEC_ASSERT(m_oCenter);
    const std::optional<MbVector>& direction = m_directions.at(index);
    return direction ? std::optional(*getCenter() + *direction * m_radius) : std::nullopt;
}

MbCartPoint CAngularDimension::getTextPosition() const
{
    AEC_ASSERT(m_oCenter);
    return aecmath::fromPlacement(m_textPosition, getPlacement());
}

void CAngularDimension::setTextPosition(const MbCartPoint& point)
{
    m_textPosition = aecmath::toPlacement(point, getPlacement());
}

aecmath::CElement2D CAngularDimension::getArc() const
{
    // Starts from the same ray as getAngleText, so arc and number belong together. The centre and
    // both rays must be set.
    return aecmath::ArcByCenter(*getBasePoint(isReversed() ? 1 : 0), *getCenter(), *getBasePoint(isReversed() ? 0 : 1),
                                true);
}

void CAngularDimension::resetTextPosition()
{
    if (!m_oCenter || !m_directions[0] || !m_directions[1])
        return;
    // Equal rays or a radius of 0 leave no arc whose middle could be taken.
    if (aecmath::isEqual(*getBasePoint(0), *getBasePoint(1))) {
        setTextPosition(*getBasePoint(0));
        return;
    }
    const aecmath::CElement2D arc = getArc();
    setTextPosition(arc.curve()->PointOn(arc.curve()->GetTMid()));
}

bool CAngularDimension::isTextOnArc() const
{
    AEC_ASSERT(m_oCenter);
    AEC_ASSERT(getBasePoint(0));
    AEC_ASSERT(getBasePoint(1));
    return aecmath::isEqual(*getBasePoint(0), *getBasePoint(1)) || getArc().isPointOn(getTextPosition());
}

std::wstring CAngularDimension::getAngleText() const
{
    double angle = 0;
    // While a part is missing the text is 0. With ray 0 at 0 degrees and ray 1 at 90, arc side 1
    // gives 90 and arc side 0 gives 270.
    if (m_oCenter && m_directions[0] && m_directions[1] && m_oArcSide)
        angle = angleBetween(*m_directions[isReversed() ? 1 : 0], *m_directions[isReversed() ? 0 : 1]);
    // The hundredths that an editor shows are rounded, not the angle itself.
    const double degrees = aecmath::roundValue(angle * 180 / std::numbers::pi, 2);
    // Rounding twice matters: 89.496 becomes 89.5 and then 90, where a single rounding would give
    // 89.
    return CLocale::system().format(int(std::round(degrees)));
}

std::wstring CAngularDimension::getDisplayText() const
{
    return getTextMode() == e_TypedText ? getAttribute(eAttribute::DimensionText).asString()
                                        : getAngleText() + c_degreeSign;
}

void CAngularDimension::updateText()
{
    if (getTextMode() == e_MeasuredText)
        setAttributeAndNotify(eAttribute::DimensionText, getAngleText());
}

MbCube CAngularDimension::getGabarit() const
{
    MbRect rect;
    rect |= getTextPosition();
    for (const auto& point : {getBasePoint(0), getBasePoint(1), getCenter()})
        if (point)
            rect |= *point;
    return aecmath::toFlatBox(rect, getPlacementZ());
}

MbCube CAngularDimension::getGabarit(const MbMatrix3D& matrix) const
{
    MbCube box = getGabarit();
    box.Transform(matrix);
    return box;
}

bool CAngularDimension::isDegenerate() const
{
    if (!m_oCenter || !m_directions[0])
        return false;
    // Empty optionals differ from set ones, so a dimension whose ray 1 is still missing isn't
    // degenerate for that. A radius of 0 puts the base points on the centre.
    return getBasePoint(0) == getCenter() || getBasePoint(1) == getCenter() || m_directions[0] == m_directions[1];
}

AttributeSet CAngularDimension::getConditionalAttributesA() const
{
    return getTextMode() == e_TypedText ? AttributeSet{} : AttributeSet{eAttribute::DimensionText};
}

// Who begins to type starts from the measured text.
void CAngularDimension::onAttributeChanged(CEnumAttribute attribute)
{
    if (attribute != eAttribute::DimensionTextMode)
        return;
    updateText();
    // In this mode updateText has written nothing. The sign goes into the attribute here, since
    // getDisplayText adds it to measured text only. Writing the text can't start this again, as
    // changes of other attributes return above.
    if (getTextMode() == e_TypedText)
        setAttributeAndNotify(eAttribute::DimensionText, getAngleText() + c_degreeSign);
}

} // namespace aec::drawing
