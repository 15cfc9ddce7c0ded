#pragma once

#include "aecmath/Sides.h"
#include "model/core/ShapeClass.h"
#include "model/elements/BaselineBasedShape.h"
#include "model/elements/ElementAspects.h"

namespace aec::drawing {

// Stored in the host's files.
enum class eRampFormType : int
{
    RampSolid = 1,     // down to its base
    RampThickened = 2, // a sloped slab
};

// A walkway that rises evenly along a line or an arc in plan, from the begin of its baseline to the end. Its slope
// follows from its height and the length of its centre line, and is kept as an attribute.
//
// A side is 0 for the left edge, 1 for the centre line, 2 for the right edge.
class CRamp final : public CShapeClass<CRamp, CLayeredMaterialAspect<CBaselineBasedShape>, ShapeTypes::Ramp>
{
public:
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::RampAlignment,     eAttribute::RampHeight,
        eAttribute::RampWidth,         eAttribute::RampSlope,
        eAttribute::RampStyle,         eAttribute::RampThickness,
        eAttribute::RampElevation,     eAttribute::RampMaterial,
        eAttribute::RampMark,          {eAttribute::RampLevelId, NewAttribute::Initial},
        eAttribute::RampBaselineOffset};

    explicit CRamp(const ObjectHost& host) : CShapeClass(host) {}

    // In mm. The thickness is vertical; only the sloped slab has one.
    double getHeight() const { return getAttribute(eAttribute::RampHeight).asDouble(); }
    void setHeight(double height) { setAttributeAndNotify(eAttribute::RampHeight, height); }
    double getWidth() const { return getAttribute(eAttribute::RampWidth).asDouble(); }
    void setWidth(double width) { setAttributeAndNotify(eAttribute::RampWidth, width); }
    double getThickness() const { return getAttribute(eAttribute::RampThickness).asDouble(); }
    void setThickness(double thickness) { setAttributeAndNotify(eAttribute::RampThickness, thickness); }
    eRampFormType getStyle() const { return eRampFormType(getAttribute(eAttribute::RampStyle).asInt()); }
    void setStyle(eRampFormType style) { setAttributeAndNotify(eAttribute::RampStyle, int(style)); }
    double getSlope() const { return getAttribute(eAttribute::RampSlope).asDouble(); } // degrees
    void setSlope(double degrees) { setAttributeAndNotify(eAttribute::RampSlope, degrees); }

    // The side on which the baseline runs, and how far the ramp lies to the right of that.
    int getAlignment() const { return getAttribute(eAttribute::RampAlignment).asInt(); }
    void setAlignment(int side) { setAttributeAndNotify(eAttribute::RampAlignment, side); }
    void setAlignmentWithoutUpdate(int side) { setAttributeWithoutNotification(eAttribute::RampAlignment, side); }
    double getBaselineOffset() const { return getAttribute(eAttribute::RampBaselineOffset).asDouble(); }
    void setBaselineOffset(double offset) { setAttributeAndNotify(eAttribute::RampBaselineOffset, offset); }
    void setBaselineOffsetWithoutUpdate(double offset);

    // How far a side lies to the left of the baseline.
    double getSideOffset(int side) const;
    double getCentreOffset() const { return getSideOffset(1); }
    double getHalfWidth() const { return getWidth() / 2; }

    // In the ramp's own coordinates, null where there is none. An arc that is too tight for a centre line has a point
    // instead.
    SPtr<MbCurve> getSideCurve(int side) const;
    SPtr<MbCurve> getFirstSideCurve() const { return getSideCurve(0); }
    SPtr<MbCurve> getCentreCurve() const { return getSideCurve(1); }
    SPtr<MbCurve> getSecondSideCurve() const { return getSideCurve(2); }
    // On the level.
    SPtr<MbCurve> getGlobalSideCurve(int side) const;
    SPtr<MbCurve> getGlobalFirstSideCurve() const { return getGlobalSideCurve(0); }
    SPtr<MbCurve> getGlobalCentreCurve() const { return getGlobalSideCurve(1); }
    SPtr<MbCurve> getGlobalSecondSideCurve() const { return getGlobalSideCurve(2); }
    std::optional<aecmath::CSides> getSides() const;

    // Whether two ramps of one length lie on each other: they start within half their widths and share a line.
    bool overlapsWith(const CRamp& other) const;

    void setGlobalBaseline(const aecmath::CElement2D& baseline) override;
    void setLocalBaseline(const aecmath::CElement2D& baseline) override;
    SPtr<const MbContour> getContour() const override; // of the sides

    bool isDegenerate() const override;
    bool isGeometryDegenerate() const;
    AttributeSet getConditionalAttributesA() const override { return {eAttribute::RampSlope}; }
    AttributeSet getConditionalAttributesB() const override;
    void setAttributes(const AttributeMap& attributes) override;
    void onAttributeChanged(CEnumAttribute attribute) override;
    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;

private:
    void updateSlope();
};

} // namespace aec::drawing
