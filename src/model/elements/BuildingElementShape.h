#pragma once

#include "model/core/LevelBasedShape.h"
#include "model/core/ShapeClass.h"
#include "model/elements/AnchoredAspect.h"
#include "model/elements/BuildingElementProxyModel.h"
#include "model/elements/ElementAspects.h"

namespace aec::drawing {

inline constexpr CPlacementBinding c_buildingElementAngles(eAttribute::BuildingElementShapeFirstAngle,
                                                           eAttribute::BuildingElementShapeSecondAngle,
                                                           eAttribute::BuildingElementShapeThirdAngle);

// Furniture or equipment from a catalogue: the model of a building element style, placed on a level. Its sizes are
// attributes that follow from the style.
class CBuildingElementShape final
    : public CShapeClass<
          CBuildingElementShape,
          CAnchoredAspect<CStyleAspect<CLevelBasedShape>, c_buildingElementAngles, int,
                          eAttribute::BuildingElementShapeInsertPointPlacement,
                          eAttribute::BuildingElementShapeInsertPointX, eAttribute::BuildingElementShapeInsertPointY>,
          ShapeTypes::BuildingElementShape>
{
public:
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::BuildingElementShapeStyleId,      eAttribute::BuildingElementShapeInsertPointPlacement,
        eAttribute::BuildingElementShapeInsertPointX, eAttribute::BuildingElementShapeInsertPointY,
        eAttribute::BuildingElementShapeElevation,    {eAttribute::BuildingElementShapeLevelId, NewAttribute::Initial},
        eAttribute::BuildingElementShapeMark};

    explicit CBuildingElementShape(const ObjectHost& host);

    using CStylesAspect::getStyleId;
    using CStylesAspect::setStyleId;
    std::uint32_t getStyleId() const { return getStyleId(eStyleType::eBuildingElementStyle); }
    void setStyleId(std::uint32_t id) { setStyleId(eStyleType::eBuildingElementStyle, id); }

    CBuildingElementProxyModel getModel() const { return {getStyleSource(), getStyleId()}; }

    // From the coordinates of the element, in which its model stands, into those of the level, less the elevation
    // offset.
    MbMatrix3D getMatrix() const override { return getMatrix(getModel()); }
    MbMatrix3D getMatrix(const CBuildingElementProxyModel& model) const; // for a model that the caller has already

    AttributeSet getConditionalAttributesA() const override;
    void onAttributeChanged(CEnumAttribute attribute) override;
    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;

private:
    void updateSizes();
};

} // namespace aec::drawing
