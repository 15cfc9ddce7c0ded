/*
 * Derives the side lines, the outline and the slope of a ramp from its baseline and attributes.
 * getSideOffset places a line beside the baseline, getSideCurve makes it in local coordinates, and
 * getGlobalSideCurve applies the ramp's matrix. getSides lays a band round the centre line, which
 * serves both as contour and as a test of the geometry. The slope is stored, so whatever changes
 * the height or the centre line has to end in updateSlope.
 */
#include "model/elements/Ramp.h"

#include "aecmath/Curves.h"
#include "aecmath/Rotation.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"

#include <numbers>

namespace aec::drawing {

using aecmath::MetricPrecise;

void CRamp::setBaselineOffsetWithoutUpdate(double offset)
{
    setAttributeWithoutNotification(eAttribute::RampBaselineOffset, offset);
}

double CRamp::getSideOffset(int side) const
{
    const int alignment = getAlignment();
    AEC_ASSERT(alignment >= 0 && alignment <= 2);
    // Alignment and side share the codes 0 to 2, and without a baseline offset the line whose code
    // equals the alignment lies on the baseline. With a width of 1000 and alignment 0, sides 0, 1
    // and 2 lie at 0, -500 and -1000.
    return (alignment - side) * getWidth() / 2 - getBaselineOffset();
}

// --- Lines along the ramp

SPtr<MbCurve> CRamp::getSideCurve(int side) const
{
    const SPtr<MbCurve>& baseline = getLocalBaseline().curve();
    if (side < 0 || side > 2 || !baseline)
        return nullptr;
    SPtr<MbCurve> curve = baseline->Offset(getSideOffset(side));
    // The centre line alone shrinks to a point at the arc's centre when there is no parallel
    // curve; an edge is null in that case.
    if (const auto centre = baseline->GetCentre(); !curve && side == 1 && centre)
        curve = new MbLineSegment(*centre, *centre);
    return curve;
}

SPtr<MbCurve> CRamp::getGlobalSideCurve(int side) const
{
    const SPtr<MbCurve> curve = getSideCurve(side);
    // The offset curve was made for this call, so it can be transformed in place without moving
    // the baseline.
    if (curve)
        curve->Transform(aecmath::toMatrix2D(getMatrix()));
    return curve;
}

std::optional<aecmath::CSides> CRamp::getSides() const
{
    const SPtr<MbCurve> centreLine = getGlobalCentreCurve();
    aecmath::CSides sides;
    if (!centreLine || centreLine->IsDegenerate() ||
        !sides.resetToSimpleContour(*centreLine, getHalfWidth(), getHalfWidth()))
        return std::nullopt;
    return sides;
}

SPtr<const MbContour> CRamp::getContour() const
{
    const auto sides = getSides();
    return sides ? sides->getContour() : nullptr;
}

bool CRamp::overlapsWith(const CRamp& other) const
{
    const SPtr<MbCurve> centreLine = getGlobalCentreCurve(), otherCentreLine = other.getGlobalCentreCurve();
    AEC_ASSERT(centreLine && otherCentreLine);
    const double distance = centreLine->GetStartPoint().DistanceToPoint(otherCentreLine->GetStartPoint());
    // Ramps that lie side by side share an edge without overlapping, and this test rules them out:
    // two ramps 1000 mm wide whose centre lines start 1000 mm apart fail it, as 500 + 500 is not
    // more than the distance.
    if (MetricPrecise(distance) >= getHalfWidth() + other.getHalfWidth() ||
        !aecmath::isEqual(centreLine->GetMetricLength(), otherCentreLine->GetMetricLength()))
        return false;
    for (int otherSide = 0; otherSide <= 2; ++otherSide)
        for (int side = 0; side <= 2; ++side)
            if (const SPtr<MbCurve> curve = getGlobalSideCurve(side);
                curve && aecmath::areEqualCurves(curve.get(), other.getGlobalSideCurve(otherSide).get()))
                return true;
    return false;
}

// --- What follows from the rest

void CRamp::updateSlope()
{
    const SPtr<MbCurve> centreLine = getGlobalCentreCurve();
    // The slope is in degrees: a height of 500 over a centre line of 5000 mm gives atan(0.1),
    // about 5.71. Without a usable centre line the former value stays.
    if (centreLine && !centreLine->IsDegenerate())
        setSlope(std::atan(getHeight() / centreLine->GetMetricLength()) * 180 / std::numbers::pi);
}

// Those of another ramp hold the slope of that one.
void CRamp::setAttributes(const AttributeMap& attributes)
{
    CShapeClass::setAttributes(attributes);
    updateSlope();
}

void CRamp::onAttributeChanged(CEnumAttribute attribute)
{
    // Width, alignment and baseline offset count because they shift the centre line, which changes
    // its length on an arc. The slope is left out, as updateSlope sets it itself.
    if (attribute == eAttribute::RampHeight || attribute == eAttribute::RampWidth ||
        attribute == eAttribute::RampAlignment || attribute == eAttribute::RampBaselineOffset)
        updateSlope();
}

void CRamp::setGlobalBaseline(const aecmath::CElement2D& baseline)
{
    CShapeClass::setGlobalBaseline(baseline);
    updateSlope();
}

void CRamp::setLocalBaseline(const aecmath::CElement2D& baseline)
{
    CShapeClass::setLocalBaseline(baseline);
    updateSlope();
}

bool CRamp::isDegenerate() const
{
    return CShapeClass::isDegenerate() || isGeometryDegenerate();
}

bool CRamp::isGeometryDegenerate() const
{
    constexpr double maxRadius = 1e6;
    // The check for an empty baseline has to come first, because the next one reads its curve.
    return getLocalBaseline().isEmpty() || MetricPrecise(getLocalBaseline().curve()->GetRadius()) > maxRadius ||
           !getSides();
}

AttributeSet CRamp::getConditionalAttributesB() const
{
    return getStyle() == eRampFormType::RampThickened ? AttributeSet() : AttributeSet{eAttribute::RampThickness};
}

// --- Comparing

bool CRamp::isSameType(const IModelObject& other) const
{
    const auto* ramp = shapeCast<CRamp>(&other);
    // The thickness matters here for the thickened style alone, whereas isEqualData compares it in
    // every style.
    return ramp &&
           hasSameValues(other, {eAttribute::RampHeight, eAttribute::RampWidth, eAttribute::RampSlope,
                                 eAttribute::RampStyle, eAttribute::RampMaterial}) &&
           (getStyle() != eRampFormType::RampThickened || hasSameValues(other, {eAttribute::RampThickness})) &&
           getLocalBaseline().type() == ramp->getLocalBaseline().type();
}

bool CRamp::isEqualData(const IModelObject& other) const
{
    return shapeCast<CRamp>(&other) &&
           hasSameValues(other, {eAttribute::RampAlignment, eAttribute::RampHeight, eAttribute::RampWidth,
                                 eAttribute::RampSlope, eAttribute::RampStyle, eAttribute::RampThickness,
                                 eAttribute::RampElevation, eAttribute::RampBaselineOffset}) &&
           CShapeClass::isEqualData(other);
}

} // namespace aec::drawing
