/*
 * Gives a footing its sizes, contours and comparisons out of its attributes. In form 1
 * getAttribute answers for the upper sizes with the lower ones, and whoever needs the stored
 * values goes past it to CModelObject. The turn is held twice, in the placement and as an
 * attribute: a new angle is first made into a placement by turnTo, and setPlacement then writes
 * the attribute from that placement, so both agree whichever way the change comes in.
 */
#include "model/elements/SingleFooting.h"

#include "aecmath/Precise.h"
#include "aecmath/Rotation.h"
#include "kernel/Contour.h"

#include <numbers>

namespace aec::drawing {

namespace {

constexpr double c_degree = std::numbers::pi / 180;

// The attributes that read as others when the upper part is as wide as the lower one.
constexpr struct
{
    eAttribute upper, lower;
} c_upperSizes[] = {{eAttribute::SingleFootingUpperWidth, eAttribute::SingleFootingLowerWidth},
                    {eAttribute::SingleFootingUpperDepth, eAttribute::SingleFootingLowerDepth}};

// The corners run counter-clockwise about the origin before the placement moves them: 1000 by 600
// goes from (-500, -300) by way of (500, -300) to (500, 300) and (-500, 300).
SPtr<MbContour> makeRectangle(double width, double depth, const MbPlacement3D& placement)
{
    const double x = width / 2, y = depth / 2;
    const MbCartPoint corners[] = {{-x, -y}, {x, -y}, {x, y}, {-x, y}};
    const SPtr<MbContour> rectangle = MbContour::Polyline(corners, true);
    rectangle->Transform(aecmath::toMatrix2D(placement.GetMatrixFrom()));
    return rectangle;
}

} // namespace

CSingleFooting::CSingleFooting(const ObjectHost& host) : CShapeClass(host)
{
    // Brings the placement in line with the angle attribute that a new footing starts with.
    turnTo(getAttribute(eAttribute::SingleFootingAngle).asDouble());
}

double CSingleFooting::getStoredUpperWidth() const
{
    // Names the base so as to pass by the override, which in form 1 would return the lower width.
    return CModelObject::getAttribute(eAttribute::SingleFootingUpperWidth).asDouble();
}

double CSingleFooting::getStoredUpperDepth() const
{
    return CModelObject::getAttribute(eAttribute::SingleFootingUpperDepth).asDouble();
}

SPtr<MbContour> CSingleFooting::getLowerContour() const
{
    return makeRectangle(getLowerWidth(), getLowerDepth(), getPlacement());
}

SPtr<MbContour> CSingleFooting::getUpperContour() const
{
    return makeRectangle(getUpperWidth(), getUpperDepth(), getPlacement());
}

// --- Attributes

AttributeMap CSingleFooting::getAttributes() const
{
    AttributeMap attributes = CReinforcementAspect::getAttributes();
    // The upper sizes are put in again through getAttribute, so that the map agrees with single
    // reads in form 1.
    for (const CEnumAttribute upper : getConditionalAttributesB())
        attributes.insert_or_assign(upper, getAttribute(upper));
    return attributes;
}

CValue CSingleFooting::getAttribute(CEnumAttribute attribute) const
{
    // With a stored upper width of 400 and a lower one of 1200, form 1 reads 1200. The attribute
    // is compared before the form is asked for: getForm comes back here with SingleFootingForm,
    // which is no upper size, and so the recursion ends.
    for (const auto& [upper, lower] : c_upperSizes)
        if (attribute == upper && getForm() == 1)
            return CModelObject::getAttribute(lower);
    return CModelObject::getAttribute(attribute);
}

AttributeSet CSingleFooting::getConditionalAttributesB() const
{
    return getForm() == 1 ? AttributeSet{c_upperSizes[0].upper, c_upperSizes[1].upper} : AttributeSet();
}

void CSingleFooting::setAttributes(const AttributeMap& attributes)
{
    AttributeMap others = attributes;
    // The angle goes through turnTo, which has the attribute written from the placement, so it is
    // taken out of the copy that the base gets.
    if (const auto angle = others.find(eAttribute::SingleFootingAngle); angle != others.end()) {
        turnTo(angle->second.asDouble());
        others.erase(angle);
    }
    CReinforcementAspect::setAttributes(others);
}

void CSingleFooting::turnTo(double degrees)
{
    // The rotation replaces the former one and is not added to it: turning to 30 twice leaves 30.
    // The old origin has to be put back, or the footing would lose its position.
    MbPlacement3D placement(aecmath::getRotationMatrixByEulerAngles(degrees * c_degree, 0, 0));
    placement.SetOrigin(getPlacement().GetOrigin());
    setPlacement(placement);
}

void CSingleFooting::setPlacement(const MbPlacement3D& placement)
{
    CReinforcementAspect::setPlacement(placement);
    // From radians to degrees: a quarter turn, pi / 2, is stored as 90.
    setAttributeAndNotify(eAttribute::SingleFootingAngle,
                          aecmath::gradNormalize(aecmath::getPhiAngle(placement) / c_degree));
}

// --- Comparing

bool CSingleFooting::isDegenerate() const
{
    return aecmath::MetricPrecise(getLowerWidth()) <= 0 || aecmath::MetricPrecise(getLowerDepth()) <= 0 ||
           CReinforcementAspect::isDegenerate();
}

bool CSingleFooting::isSameType(const IModelObject& other) const
{
    // The upper sizes count for this form alone; in others, footings that differ only there are of
    // the same type. Angle, elevation, level and mark are not compared.
    constexpr int formWithUpperSizes = 6;
    return shapeCast<CSingleFooting>(&other) &&
           hasSameValues(other, {eAttribute::SingleFootingForm, eAttribute::SingleFootingLowerWidth,
                                 eAttribute::SingleFootingLowerDepth, eAttribute::SingleFootingHeight,
                                 eAttribute::SingleFootingMaterial, eAttribute::SingleFootingReinforcementStyleId}) &&
           (getForm() != formWithUpperSizes ||
            hasSameValues(other, {eAttribute::SingleFootingUpperWidth, eAttribute::SingleFootingUpperDepth}));
}

bool CSingleFooting::isEqualData(const IModelObject& other) const
{
    const auto* footing = shapeCast<CSingleFooting>(&other);
    // Compares what is stored, not what is read: two footings of form 1 with stored upper widths
    // of 400 and 500 look alike but differ, as a change of form would show.
    return footing && aecmath::isEqual(getStoredUpperWidth(), footing->getStoredUpperWidth()) &&
           aecmath::isEqual(getStoredUpperDepth(), footing->getStoredUpperDepth()) &&
           hasSameValues(other, {eAttribute::SingleFootingForm, eAttribute::SingleFootingLowerWidth,
                                 eAttribute::SingleFootingLowerDepth, eAttribute::SingleFootingHeight}) &&
           CReinforcementAspect::isEqualData(other);
}

} // namespace aec::drawing
