/*
 * Derives the section, axis and placement of a column from its attributes. The angle is kept
 * twice, as an attribute in degrees and as the turn of the placement, and setAttributes and
 * setPlacement each bring the other one up to date. The swept section and the axes are built anew
 * at each call.
 */
#include "model/elements/Column.h"

#include "aecmath/Precise.h"
#include "aecmath/Rotation.h"
#include "kernel/Line3D.h"

namespace aec::drawing {

namespace {

constexpr double degree = std::numbers::pi / 180;

}

CColumn::CColumn(const ObjectHost& host) : CShapeClass(host)
{
    applyAngleToPlacement();
}

double CColumn::getSectionAngle() const
{
    return aecmath::getPhiAngle(getPlacement());
}

MbCartPoint CColumn::getSectionOrigin() const
{
    const MbCartPoint3D& foot = getPlacement().GetOrigin();
    // The section placement is relative to the foot, so the foot is added in plan; its height
    // plays no part.
    return getSectionPlacement().GetOrigin() + MbVector(foot.x, foot.y);
}

SweptSection CColumn::getSweptSection() const
{
    const MbPlacement section = getSectionPlacement();
    // Takes over the origin of the placement but not its turn. The axes of the section placement
    // give the directions in plan.
    const MbPlacement3D foot(getPlacement().GetOrigin());
    SweptSection swept{getSectionProfile(),
                       MbPlacement3D(foot.VectorOn(section.GetAxisX()), foot.VectorOn(section.GetAxisY()),
                                     foot.PointOn(section.GetOrigin())),
                       getAxis()};
    // getAxis leaves the elevation offset out. Moving the finished sweep raises the section and
    // its axis together.
    swept.move({0, 0, getElevationOffset()});
    return swept;
}

SPtr<MbCurve3D> CColumn::getAxis() const
{
    const MbCartPoint3D& foot = getPlacement().GetOrigin();
    return new MbLineSegment3D(foot, foot + MbVector3D(0, 0, getHeight()));
}

MbVector CColumn::getMassCentreShift() const
{
    return getSectionAnchorShift(*getSectionProfile(), getSectionAnchor(), 9);
}

SPtr<MbCurve3D> CColumn::getMassCentreAxis() const
{
    const SPtr<MbCurve3D> axis = getAxis();
    // getAxis has made a new curve, so turning it round affects nobody else.
    axis->Inverse(); // sections are seen along their axis, that of a column from above
    return makeShiftedAxis(getMassCentreShift(), *axis, getSectionPlacement());
}

bool CColumn::isReinforcementSupported() const
{
    // Without styles the profile isn't examined and reinforcement is allowed.
    if (!getStyleSource())
        return true;
    const auto profile = getSectionProfile();
    const SectionSize size = profile->getSize();
    // An ellipse passes as a circle when both sizes agree within the tolerance: 400 by 400 does,
    // 400 by 300 doesn't.
    return profile->getProfileType() == eSectionProfileType::Rectangle ||
           (profile->getProfileType() == eSectionProfileType::Ellipse &&
            aecmath::MetricPrecise::equal(size.width, size.height));
}

bool CColumn::isSameType(const IModelObject& other) const
{
    return CShapeClass::isSameType(other) &&
           hasSameValues(other, {eAttribute::ColumnStyleId, eAttribute::ColumnHeight, eAttribute::ColumnMaterial,
                                 eAttribute::ColumnReinforcementStyleId});
}

bool CColumn::isEqualData(const IModelObject& other) const
{
    return CShapeClass::isEqualData(other) && hasSameValues(other, {eAttribute::ColumnHeight});
}

void CColumn::setAttributes(const AttributeMap& attributes)
{
    CShapeClass::setAttributes(attributes);
    // Waits for the base class to store the new angle, which applyAngleToPlacement reads back.
    if (attributes.contains(eAttribute::ColumnAngle))
        applyAngleToPlacement();
}

void CColumn::setPlacement(const MbPlacement3D& placement)
{
    CShapeClass::setPlacement(placement);
    // The placement must be stored first, since getSectionAngle reads it. This sets the one
    // attribute directly and not through setAttributes, which would call applyAngleToPlacement and
    // so come back here.
    setAttributeAndNotify(eAttribute::ColumnAngle, aecmath::gradNormalize(getSectionAngle() / degree));
}

void CColumn::applyAngleToPlacement()
{
    const double angle = getAttribute(eAttribute::ColumnAngle).asDouble() * degree;
    MbPlacement3D placement(aecmath::getRotationMatrixByEulerAngles(angle, 0, 0));
    // The rotation matrix knows nothing of the foot. Without this line a change of angle would
    // lose the column's position.
    placement.SetOrigin(getPlacement().GetOrigin());
    // Also writes the angle back to its attribute, normalized.
    setPlacement(placement);
}

} // namespace aec::drawing
