#pragma once

#include "model/core/ShapeClass.h"
#include "model/elements/AreaShape.h"
#include "model/elements/ElementAspects.h"
#include "model/roofs/RoofData.h"

namespace aec::drawing {

// The slope that is being edited, with the edge that it was taken from, in the level's coordinates; empty until an edge
// is chosen.
struct CurrentSlope : SlopeInfo
{
    aecmath::CElement2D element;
};

// A roof over a closed outline. Each edge of the outline has a slope or is a gable; the name of the edge's curve says
// which of the roof's slope settings it has. The roof's faces follow from that, and lie where the bottom of its body
// is.
class CRoof final : public CShapeClass<CRoof, CLayeredMaterialAspect<CAreaShape>, ShapeTypes::Roof>
{
public:
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::RoofThickness,  eAttribute::RoofElevation,     eAttribute::RoofSlopeKind,
        eAttribute::RoofSlopeAngle, eAttribute::RoofSlopeOverhang, eAttribute::RoofSlopeElevation,
        eAttribute::RoofMaterial,   eAttribute::RoofLevelId,       eAttribute::RoofMark};

    explicit CRoof(const ObjectHost& host);

    // In mm, measured square to the flattest slope.
    double getAreaShapeValue() const override { return getAttribute(eAttribute::RoofThickness).asDouble(); }
    void setAreaShapeValue(double value) override { setAttributeAndNotify(eAttribute::RoofThickness, value); }

    // The outline without overhangs, and the settings that its edges name. Neighbours must not share one. A new roof
    // has no settings, and as long as that is so there is no roof in a file.
    void setGlobalBaseline(const aecmath::CElement2D& baseline) override;
    void setLocalBaseline(const aecmath::CElement2D& baseline) override;
    const std::vector<SlopeInfo>& getSlopesInfo() const { return *m_slopesInfo; }
    // Edges that don't fit the settings are numbered anew, which takes a setting for each.
    void setSlopesInfo(const std::vector<SlopeInfo>& slopes);
    bool isSlopesFitsBaseline() const;

    // Follows from the two; not valid when they make no roof.
    const CRoofData& getRoofData() const { return *m_roofData; }
    SPtr<MbContour> getRoofDataOutlineGlobal() const; // with overhangs, in the level's coordinates; null for none
    SPtr<const MbContour> getOutlineForExtents() const override; // the same, or the outline itself without a roof
    double getVerticalThickness() const;
    MbRect1D getZRange() const override; // from the lowest eave to the top of the body, measured from the level
    double getHeight() const { return getZRange().GetScale(); }
    double getSingleEdgeSlopeElevation() const; // of the eave of a round outline, made of one or two arcs; 0 for others

    // Editing one slope: choose the edge at a point of the outline (in the level's coordinates), set the attributes,
    // apply. The attributes of the slope exist as long as there is one.
    void selectSlopeAtPoint(const MbCartPoint& point);
    void applyCurrentSlope();
    void clearCurrentSlope() { m_currentSlope.reset(); }
    const std::optional<CurrentSlope>& getCurrentSlope() const { return m_currentSlope; }
    std::optional<int> getSlopeKind() const; // 1 sloped, else a gable

    AttributeMap getAttributes() const override;
    bool attributeExists(CEnumAttribute attribute) const override;
    void setAttributes(const AttributeMap& attributes) override;
    AttributeSet getConditionalAttributesB() const override;

    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;
    void copyDataTo(CRoof& target) const;

private:
    void updateRoofData();

    CopyOnWrite<std::vector<SlopeInfo>> m_slopesInfo;
    std::optional<CurrentSlope> m_currentSlope;
    CopyOnWrite<CRoofData> m_roofData;
};

} // namespace aec::drawing
