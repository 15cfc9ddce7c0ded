#pragma once

#include "kernel/RefItem.h"
#include "model/core/LevelBasedShape.h"
#include "model/core/ShapeClass.h"
#include "model/elements/ElementAspects.h"

class MbContour;

namespace aec::drawing {

// A pad under a column: a rectangle about its placement, and perhaps an upper part with a rectangle of its own. The
// form 1 has no upper part of its own; its stored upper sizes stay, but read as the lower ones. The turn in plan is an
// attribute, too, in degrees.
class CSingleFooting final
    : public CShapeClass<CSingleFooting, CReinforcementAspect<CLevelBasedShape>, ShapeTypes::SingleFooting>
{
public:
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::SingleFootingForm,       eAttribute::SingleFootingUpperWidth,
        eAttribute::SingleFootingUpperDepth, eAttribute::SingleFootingLowerWidth,
        eAttribute::SingleFootingLowerDepth, eAttribute::SingleFootingHeight,
        eAttribute::SingleFootingAngle,      eAttribute::SingleFootingElevation,
        eAttribute::SingleFootingLevelId,    eAttribute::SingleFootingMaterial,
        eAttribute::SingleFootingMark,       eAttribute::SingleFootingReinforcementStyleId};

    explicit CSingleFooting(const ObjectHost& host);

    // In mm: widths along X, depths along Y.
    int getForm() const { return getAttribute(eAttribute::SingleFootingForm).asInt(); }
    double getUpperWidth() const { return getAttribute(eAttribute::SingleFootingUpperWidth).asDouble(); }
    double getUpperDepth() const { return getAttribute(eAttribute::SingleFootingUpperDepth).asDouble(); }
    double getLowerWidth() const { return getAttribute(eAttribute::SingleFootingLowerWidth).asDouble(); }
    double getLowerDepth() const { return getAttribute(eAttribute::SingleFootingLowerDepth).asDouble(); }
    double getHeight() const { return getAttribute(eAttribute::SingleFootingHeight).asDouble(); }
    double getStoredUpperWidth() const; // whatever the form
    double getStoredUpperDepth() const;
    double getSmallerWidth() const { return std::min(getUpperWidth(), getLowerWidth()); }
    double getSmallerDepth() const { return std::min(getUpperDepth(), getLowerDepth()); }

    // Counter-clockwise, in the coordinates of the level.
    SPtr<MbContour> getLowerContour() const;
    SPtr<MbContour> getUpperContour() const;

    AttributeMap getAttributes() const override;
    CValue getAttribute(CEnumAttribute attribute) const override;
    AttributeSet getConditionalAttributesB() const override;
    void setAttributes(const AttributeMap& attributes) override;
    void setPlacement(const MbPlacement3D& placement) override;

    bool isDegenerate() const override;
    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;

private:
    void turnTo(double degrees);
};

} // namespace aec::drawing
