#pragma once

#include "model/core/ShapeClass.h"
#include "model/elements/ElementAspects.h"
#include "model/elements/LinearShape.h"

namespace aec::drawing {

// A strip under a wall, whose width goes from the lower to the upper one over its height. The form 1 is as wide at the
// top as at the bottom: its stored upper width stays, but reads as the lower one.
class CWallFooting final : public CShapeClass<CWallFooting, CReinforcementAspect<CLinearShape>, ShapeTypes::WallFooting>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::WallFootingForm,
                                                    eAttribute::WallFootingHeight,
                                                    eAttribute::WallFootingUpperWidth,
                                                    eAttribute::WallFootingLowerWidth,
                                                    eAttribute::WallFootingElevation,
                                                    eAttribute::WallFootingAlignment,
                                                    eAttribute::WallFootingOffset,
                                                    eAttribute::WallFootingLevelId,
                                                    eAttribute::WallFootingMaterial,
                                                    eAttribute::WallFootingMark,
                                                    eAttribute::WallFootingReinforcementStyleId};

    explicit CWallFooting(const ObjectHost& host) : CShapeClass(host) {}

    int getForm() const { return getAttribute(eAttribute::WallFootingForm).asInt(); }

    // In mm.
    double getThickness() const override { return std::max(getUpperWidth(), getLowerWidth()); }
    double getHeight() const override { return getAttribute(eAttribute::WallFootingHeight).asDouble(); }
    void setHeight(double height) { setAttributeAndNotify(eAttribute::WallFootingHeight, height); }
    double getLowerWidth() const { return getAttribute(eAttribute::WallFootingLowerWidth).asDouble(); }
    void setLowerWidth(double width) { setAttributeAndNotify(eAttribute::WallFootingLowerWidth, width); }
    double getUpperWidth() const { return getAttribute(eAttribute::WallFootingUpperWidth).asDouble(); }
    void setUpperWidth(double width) { setAttributeAndNotify(eAttribute::WallFootingUpperWidth, width); }
    double getStoredUpperWidth() const;      // whatever the form
    double getWidthAtHeight(double z) const; // above the bottom

    // As those of walls: where the baseline runs, and how far the footing lies to the right of that.
    int getAlignment() const { return getAttribute(eAttribute::WallFootingAlignment).asInt(); }
    void setAlignment(int alignment) { setAttributeAndNotify(eAttribute::WallFootingAlignment, alignment); }
    double getOffset() const { return getAttribute(eAttribute::WallFootingOffset).asDouble(); }
    void setOffset(double offset) { setAttributeAndNotify(eAttribute::WallFootingOffset, offset); }
    double getCenterlineOffset() const override;

    // In plan, the edge of the narrower of bottom and top on the left side (part 0) or the right one (part 1).
    SPtr<MbCurve> getEdgeOffsetCurve(int part) const;

    AttributeMap getAttributes() const override;
    CValue getAttribute(CEnumAttribute attribute) const override;
    AttributeSet getConditionalAttributesB() const override;
    void onAttributeChanged(CEnumAttribute attribute) override;

    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;
};

} // namespace aec::drawing
