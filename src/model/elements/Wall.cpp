/*
 * Keeps a wall's values as attributes and derives from them where its centre line lies. The
 * setters for thickness and height refuse zero before they store anything. A change of a value
 * that shapes the plan rebuilds the centre line and sides, while other changes leave these alone.
 */
#include "model/elements/Wall.h"

#include "aecmath/Precise.h"
#include "base/Exceptions.h"

namespace aec::drawing {

CWall::CWall(const ObjectHost& host) : CShapeClass(host)
{
    // This attribute isn't among c_attributes, so the wall gets its start value here.
    setAttribute(eAttribute::WallLayerDirection, 1);
}

void CWall::setThickness(double thickness)
{
    if (aecmath::MetricPrecise::equal(thickness, 0))
        AEC_THROW(InvalidArgException, L"Thickness is equal to zero");
    setAttributeAndNotify(eAttribute::WallThickness, thickness);
}

void CWall::setHeight(double height)
{
    if (aecmath::MetricPrecise::equal(height, 0))
        AEC_THROW(InvalidArgException, L"Height is equal to zero");
    setAttributeAndNotify(eAttribute::WallHeight, height);
}

double CWall::getCenterlineOffset() const
{
    const int alignment = getAlignment();
    // Negative values lie to the right of the baseline: thickness 200, alignment 0 and offset 50
    // give -100 - 50 = -150.
    const double shift = alignment == 0 ? -getThickness() / 2 : alignment == 2 ? getThickness() / 2 : 0;
    return shift - getOffset();
}

int CWall::getLayerDirection() const
{
    return getGlobalBaseline().type() == aecmath::Element2DType::Circle
               ? 2
               : getAttribute(eAttribute::WallLayerDirection).asInt();
}

void CWall::flipLayerDirection()
{
    // Turns the stored value, so a full circle still reads as 2 afterwards.
    setLayerDirection(getAttribute(eAttribute::WallLayerDirection).asInt() == 1 ? 2 : 1);
}

void CWall::onAttributeChanged(CEnumAttribute attribute)
{
    if (attribute == eAttribute::WallThickness || attribute == eAttribute::WallAlignment ||
        attribute == eAttribute::WallOffset)
        updateCenterlineAndSides();
}

bool CWall::isSameType(const IModelObject& other) const
{
    return shapeCast<CWall>(&other) &&
           hasSameValues(other, {eAttribute::WallThickness, eAttribute::WallHeight, eAttribute::WallMaterial,
                                 eAttribute::WallReinforcementStyleId});
}

bool CWall::isEqualData(const IModelObject& other) const
{
    // The layer directions are compared as getLayerDirection() tells them, so two full circles
    // match whatever they store.
    const auto* wall = shapeCast<CWall>(&other);
    return wall && getLayerDirection() == wall->getLayerDirection() &&
           hasSameValues(other, {eAttribute::WallHeight, eAttribute::WallThickness, eAttribute::WallAlignment,
                                 eAttribute::WallOffset}) &&
           CReinforcementAspect::isEqualData(other);
}

} // namespace aec::drawing
