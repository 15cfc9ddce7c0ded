#pragma once

#include "aecmath/SidesChain.h"
#include "kernel/Contour.h"
#include "model/core/ShapeClass.h"
#include "model/elements/BaselineBasedShape.h"
#include "model/elements/ElementAspects.h"

namespace aec::drawing {

// A run of equal steps along a contour in plan. Riser, tread and slope follow from its height, the number of its steps
// and the length of its centre line, and are kept as attributes.
class CStairway final : public CShapeClass<CStairway, CLayeredMaterialAspect<CBaselineBasedShape>, ShapeTypes::Stairway>
{
public:
    // The forms of hosts. A solid stair reaches down to the floor.
    enum Form
    {
        OnSlab = 1,
        SawToothed = 2,
        TreadsOnly = 3, // has no thickness
        Solid = 4,
    };

    static constexpr NewAttribute c_attributes[] = {
        eAttribute::StairwayAlignment,      eAttribute::StairwayHeight,
        eAttribute::StairwayWidth,          eAttribute::StairwayStepCount,
        eAttribute::StairwayForm,           eAttribute::StairwayThickness,
        eAttribute::StairwayStepLength,     eAttribute::StairwayStepHeight,
        eAttribute::StairwayElevation,      eAttribute::StairwayMaterial,
        eAttribute::StairwayFlightAngle,    eAttribute::StairwayMark,
        eAttribute::StairwayBaselineOffset, {eAttribute::StairwayLevelId, NewAttribute::Initial}};

    explicit CStairway(const ObjectHost& host);

    // In mm. The height is that of the whole run.
    double getHeight() const { return getAttribute(eAttribute::StairwayHeight).asDouble(); }
    void setHeight(double height) { setAttributeAndNotify(eAttribute::StairwayHeight, height); }
    double getWidth() const { return getAttribute(eAttribute::StairwayWidth).asDouble(); }
    void setWidth(double width) { setAttributeAndNotify(eAttribute::StairwayWidth, width); }
    double getThickness() const { return getAttribute(eAttribute::StairwayThickness).asDouble(); }
    void setThickness(double thickness) { setAttributeAndNotify(eAttribute::StairwayThickness, thickness); }
    int getStepCount() const { return getAttribute(eAttribute::StairwayStepCount).asInt(); }
    void setStepCount(int count) { setAttributeAndNotify(eAttribute::StairwayStepCount, count); }
    int getForm() const { return getAttribute(eAttribute::StairwayForm).asInt(); }
    void setForm(int form) { setAttributeAndNotify(eAttribute::StairwayForm, form); }

    // Where the baseline runs: 0 on the left edge, 1 in the middle, 2 on the right edge; and how far the run is moved
    // to the right of that.
    int getAlignment() const { return getAttribute(eAttribute::StairwayAlignment).asInt(); }
    void setAlignment(int alignment) { setAttributeAndNotify(eAttribute::StairwayAlignment, alignment); }
    void setAlignmentWithoutUpdate(int alignment);
    double getBaselineOffset() const { return getAttribute(eAttribute::StairwayBaselineOffset).asDouble(); }
    void setBaselineOffset(double offset) { setAttributeAndNotify(eAttribute::StairwayBaselineOffset, offset); }
    void setBaselineOffsetWithoutUpdate(double offset);
    double getBaselinePosition() const; // how far the baseline lies to the left of the centre line

    // What follows from these: the tread and the riser in mm, the slope in degrees.
    double getStepLength() const { return getAttribute(eAttribute::StairwayStepLength).asDouble(); }
    void setStepLength(double length);
    double getStepHeight() const { return getAttribute(eAttribute::StairwayStepHeight).asDouble(); }
    void setStepHeight(double height);
    double getFlightAngle() const { return getAttribute(eAttribute::StairwayFlightAngle).asDouble(); }
    void setFlightAngle(double degrees) { setAttributeAndNotify(eAttribute::StairwayFlightAngle, degrees); }

    // The bands of the run's flights, in its own coordinates, not linked yet.
    aecmath::CSidesChain getSidesChain() const;
    // Along the left edge (0), the middle (1) or the right edge (2), in its own coordinates; empty where there is none.
    SPtr<MbContour> buildLineContour(int side) const;
    SPtr<MbContour> getCentreLineContour() const { return buildLineContour(1); }
    MbCartPoint getCentreLineStartPoint() const;
    std::optional<size_t> getSegmentIndexByName(std::uint32_t name) const; // of the baseline

    // Its steps and its slab are one block.
    bool isSolidStair() const;
    // What a slab that is thicker than the run is high reaches below its foot, in mm.
    double getThicknessExcess() const;

    // The baseline must be a contour.
    void setGlobalBaseline(const aecmath::CElement2D& baseline) override;
    void setLocalBaseline(const aecmath::CElement2D& baseline) override;

    bool isDegenerate() const override;
    bool isGeometryDegenerate() const;
    AttributeSet getConditionalAttributesA() const override;
    AttributeSet getConditionalAttributesB() const override;
    void setAttributes(const AttributeMap& attributes) override;
    void onAttributeChanged(CEnumAttribute attribute) override;
    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;

private:
    void updateStepLength();
    void updateStepHeight();
    void updateFlightAngle();
};

} // namespace aec::drawing
