#pragma once

#include "model/core/ShapeClass.h"
#include "model/elements/ElementAspects.h"
#include "model/elements/LinearShape.h"

namespace aec::drawing {

// A wall of one thickness and one height along its baseline. Its neighbours and openings don't come along by themselves
// when it changes: activities/AfterChange.h sees to that.
class CWall final : public CShapeClass<CWall, CReinforcementAspect<CLinearShape>, ShapeTypes::Wall>
{
public:
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::WallHeight,    eAttribute::WallThickness,
        eAttribute::WallElevation, eAttribute::WallAlignment,
        eAttribute::WallOffset,    {eAttribute::WallLevelId, NewAttribute::Initial},
        eAttribute::WallMaterial,  eAttribute::WallReinforcementStyleId,
        eAttribute::WallMark};

    explicit CWall(const ObjectHost& host);

    // In mm, never 0.
    double getThickness() const override { return getAttribute(eAttribute::WallThickness).asDouble(); }
    void setThickness(double thickness);
    double getHeight() const override { return getAttribute(eAttribute::WallHeight).asDouble(); }
    void setHeight(double height);

    // Where the baseline runs: 0 on the left side, 2 on the right side, else in the middle.
    int getAlignment() const { return getAttribute(eAttribute::WallAlignment).asInt(); }
    void setAlignment(int alignment) { setAttributeAndNotify(eAttribute::WallAlignment, alignment); }
    // Moves the wall to the right of where the alignment puts it.
    double getOffset() const { return getAttribute(eAttribute::WallOffset).asDouble(); }
    void setOffset(double offset) { setAttributeAndNotify(eAttribute::WallOffset, offset); }
    double getCenterlineOffset() const override;

    // 1 when the first layer lies on the left side, 2 on the right side, as always for a wall on a full circle.
    int getLayerDirection() const;
    void setLayerDirection(int direction) { setAttributeAndNotify(eAttribute::WallLayerDirection, direction); }
    void flipLayerDirection();

    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;
    void onAttributeChanged(CEnumAttribute attribute) override;
};

} // namespace aec::drawing
