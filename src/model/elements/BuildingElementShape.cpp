/*
 * Keeps the size attributes of a placed catalogue element in step with its style and supplies its
 * matrix. Sizes are written on construction and after a change of the style id, each time from a
 * newly built proxy model.
 */
#include "model/elements/BuildingElementShape.h"

#include "kernel/Cube.h"

namespace aec::drawing {

CBuildingElementShape::CBuildingElementShape(const ObjectHost& host) : CShapeClass(host)
{
    c_buildingElementAngles.updatePlacementFromAttributes(*this);
    updateSizes();
}

MbMatrix3D CBuildingElementShape::getMatrix(const CBuildingElementProxyModel& model) const
{
    const MbVector3D& sizes = model.getSizes();
    // The box is centred in plan and stands on the height 0: sizes of 600, 400 and 900 give
    // corners at -300, -200, 0 and 300, 200, 900.
    return makeMatrix({{-sizes.x / 2, -sizes.y / 2, 0}, {sizes.x / 2, sizes.y / 2, sizes.z}});
}

void CBuildingElementShape::updateSizes()
{
    // Must be a copy: getModel returns a temporary, and a reference to its sizes would dangle
    // after this line.
    const MbVector3D sizes = getModel().getSizes();
    setAttributeAndNotify(eAttribute::BuildingElementShapeLength, sizes.x);
    setAttributeAndNotify(eAttribute::BuildingElementShapeWidth, sizes.y);
    setAttributeAndNotify(eAttribute::BuildingElementShapeHeight, sizes.z);
}

void CBuildingElementShape::onAttributeChanged(CEnumAttribute attribute)
{
    // The size attributes that updateSizes sets don't pass this test, so its notifications can't
    // start it again.
    if (attribute == eAttribute::BuildingElementShapeStyleId)
        updateSizes();
}

AttributeSet CBuildingElementShape::getConditionalAttributesA() const
{
    AttributeSet attributes = CShapeClass::getConditionalAttributesA();
    attributes.insert({eAttribute::BuildingElementShapeLength, eAttribute::BuildingElementShapeWidth,
                       eAttribute::BuildingElementShapeHeight});
    return attributes;
}

bool CBuildingElementShape::isSameType(const IModelObject& other) const
{
    return CShapeClass::isSameType(other) && hasSameValues(other, {eAttribute::BuildingElementShapeStyleId});
}

bool CBuildingElementShape::isEqualData(const IModelObject& other) const
{
    return CShapeClass::isEqualData(other) &&
           hasSameValues(other, {eAttribute::BuildingElementShapeLength, eAttribute::BuildingElementShapeWidth,
                                 eAttribute::BuildingElementShapeHeight});
}

} // namespace aec::drawing
