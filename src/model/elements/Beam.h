#pragma once

#include "kernel/Rect.h"
#include "model/core/LevelBasedShape.h"
#include "model/core/ShapeClass.h"
#include "model/elements/SectionAspect.h"
#include "model/profiles/SweptSection.h"

namespace aec::drawing {

// Where a beam meets another one, in model coordinates.
struct BeamConnection
{
    MbCartPoint3D point;
    std::uint32_t id = 0;

    friend bool operator==(const BeamConnection&, const BeamConnection&) = default;
};

// A section swept along a curve in space. The curve's heights count from the foot of the beam: its level, the height of
// its placement and its elevation offset. It is never changed in place, so that copies of a beam share it.
class CBeam final : public CShapeClass<CBeam,
                                       CAxialSectionAspect<CLevelBasedShape, int, eAttribute::BeamInsertPointPlacement,
                                                           eAttribute::BeamOffsetX, eAttribute::BeamOffsetY>,
                                       ShapeTypes::Beam>
{
public:
    using Curve = SPtr<const MbCurve3D>;

    static constexpr NewAttribute c_attributes[] = {eAttribute::BeamStyleId,
                                                    eAttribute::BeamElevation,
                                                    eAttribute::BeamInsertPointPlacement,
                                                    eAttribute::BeamMaterial,
                                                    eAttribute::BeamOffsetX,
                                                    eAttribute::BeamOffsetY,
                                                    eAttribute::BeamAngle,
                                                    eAttribute::BeamReinforcementStyleId,
                                                    eAttribute::BeamFirstEndKind,
                                                    eAttribute::BeamSecondEndKind,
                                                    eAttribute::BeamMark,
                                                    {eAttribute::BeamLevelId, NewAttribute::Initial}};

    explicit CBeam(const ObjectHost& host) : CShapeClass(host) {}

    // Null for a new beam. What follows is only for beams that have one.
    const Curve& getBaseline3D() const { return m_baseline; }
    void setBaseline3D(Curve baseline) { m_baseline = std::move(baseline); }
    SPtr<MbCurve> getBaseline2D() const;                                          // on the level
    SPtr<MbCurve3D> getAbsoluteBaseline3D(const IObjectProvider& provider) const; // in model coordinates
    SPtr<MbCurve3D> getCentreAxis() const;                                        // through the section's box
    SPtr<MbCurve3D> getAbsoluteCentreAxis(const IObjectProvider& provider) const; // the same in model coordinates
    SPtr<MbCurve3D> getMassCentreAxis() const;

    double getRotationAngle() const { return getAttribute(eAttribute::BeamAngle).asDouble(); } // in degrees
    void setRotationAngle(double angle) { setAttributeAndNotify(eAttribute::BeamAngle, angle); }
    double getSectionAngle() const override { return getRotationAngle() * std::numbers::pi / 180; }
    SweptSection getSweptSection() const; // on the level
    MbRect getSectionRect() const;        // the box of the placed section
    double getSectionWidth() const { return getSectionRect().Width(); }
    double getSectionHeight() const { return getSectionRect().Height(); }
    double getSectionCentreShiftX() const { return -getSectionRect().GetCenter().x; }
    bool isInsertPointCentred() const { return getInsertPointPlacement() == 1; }

    // How the ends are cut: 0 and 1 at a right angle, 3 upright, any other kind level.
    unsigned getFirstEndKind() const { return getAttribute(eAttribute::BeamFirstEndKind).asUInt(); }
    void setFirstEndKind(unsigned kind) { setAttributeAndNotify(eAttribute::BeamFirstEndKind, kind); }
    unsigned getSecondEndKind() const { return getAttribute(eAttribute::BeamSecondEndKind).asUInt(); }
    void setSecondEndKind(unsigned kind) { setAttributeAndNotify(eAttribute::BeamSecondEndKind, kind); }

    const std::vector<BeamConnection>& getConnections() const { return m_connections; }
    void setConnections(std::vector<BeamConnection> connections) { m_connections = std::move(connections); }
    void addConnection(const BeamConnection& connection) { m_connections.push_back(connection); }
    void removeConnection(const MbCartPoint3D& point, std::uint32_t id);
    void clearConnections() { m_connections.clear(); }

    bool isReinforcementSupported() const override; // rectangles hold bars
    bool isDegenerate() const override;             // without a curve, or shorter than 1 mm
    AttributeSet getConditionalAttributesB() const override;
    void setElevationOffset(double offset) override; // takes the connections along
    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;
    bool isEqualIds(const IModelObject& other) const override;
    void copyDataTo(CBeam& target) const; // without the connections

private:
    Curve m_baseline;
    std::vector<BeamConnection> m_connections;
};

// A curve as it is seen from above; a vertical line is a segment without length.
SPtr<MbCurve> getPlanProjection(const MbCurve3D& curve);
bool isVerticalLine(const MbCurve3D& curve);

} // namespace aec::drawing
