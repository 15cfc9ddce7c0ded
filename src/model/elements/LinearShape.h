#pragma once

#include "aecmath/Curves.h"
#include "aecmath/Sides.h"
#include "kernel/Placement.h"
#include "model/elements/BaselineBasedShape.h"

#include <vector>

namespace aec::drawing {

// How two linear shapes meet at a point. Stored in the host's files.
enum class ePointConnectionType : std::uint32_t
{
    e_Corner = 0,   // both end there
    e_Tee = 1,      // one ends on the other
    e_Cross = 2,    // both go on
    e_Indirect = 3, // both end there and are joined through a third one
};

enum class eCurveConnectionType : std::uint32_t
{
    e_ShapeAbove = 0, // the other shape stands on this one
    e_ShapeBelow = 1, // this one stands on the other
};

struct PointConnection
{
    MbCartPoint point; // in the level's coordinates
    std::uint32_t shapeId;
    ePointConnectionType type;

    bool isAt(const MbCartPoint& place) const { return point.IsSame(place, aecmath::wallMeetingTolerance); }
};

struct CurveConnection
{
    aecmath::CElement2D curve; // what the two baselines share, in the level's coordinates
    std::uint32_t shapeId;
    eCurveConnectionType type;
};

// An element that runs along its baseline with a thickness and a height: a wall, a railing, a wall footing. Its centre
// line is parallel to the baseline. Its sides are the band round the centre line, at first with square ends; joints
// with other linear shapes then give it the ends that fit. All curves are in the level's coordinates.
class CLinearShape : public CBaselineBasedShape
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::LinearShape;

    // In mm. The offset leads from the baseline to the centre line, to the left when it is positive.
    virtual double getThickness() const = 0;
    virtual double getHeight() const = 0;
    virtual double getCenterlineOffset() const = 0;

    const aecmath::CElement2D& getCenterline() const { return *m_centerline; }
    void setCenterline(const aecmath::CElement2D& centerline) { m_centerline.write() = centerline; }
    const aecmath::CSides& getSides() const { return *m_sides; }
    void setSides(const aecmath::CSides& sides) { m_sides.write() = sides; }
    aecmath::CElement2D getLeftSide() const; // empty when there is none
    aecmath::CElement2D getRightSide() const;

    // The centre line as it is without joints.
    aecmath::CElement2D createOriginalCenterline() const;
    // Makes centre line and sides anew, without joints. Ends that no joint made are those of a file, and stay.
    void updateCenterlineAndSides();

    SPtr<const MbContour> getContour() const override; // of the sides

    // From bottom to top, measured from the level.
    virtual MbRect1D getVerticalExtent() const;

    // Where the origin of a cross-section stands, which is drawn about the centre line.
    virtual MbPlacement getSectionPlacement() const;

    // Throws InvalidArgException for a point that is no end.
    aecmath::eEndPoints getCenterlineEndByPoint(const MbCartPoint& point) const;

    // Connections are recorded on both shapes; joints/LinearShapeConnections.h makes and removes them.
    const std::vector<PointConnection>& getPointConnections() const { return *m_pointConnections; }
    void addPointConnection(const MbCartPoint& point, std::uint32_t shapeId, ePointConnectionType type);
    void removePointConnection(const MbCartPoint& point, std::uint32_t shapeId);
    const std::vector<CurveConnection>& getCurveConnections() const { return *m_curveConnections; }
    void addCurveConnection(const aecmath::CElement2D& curve, std::uint32_t shapeId, eCurveConnectionType type);
    void removeConnectionsWith(std::uint32_t shapeId);
    void removeCurveConnectionsWith(std::uint32_t shapeId);
    void clearConnections();

    CItemIdSet getConnectedShapeIds() const;

    // The first shape that is joined to an end of the baseline and doesn't just cross it; ReservedItemId::ItemNoName
    // when there is none.
    std::uint32_t getConnectedShapeAtEnd(aecmath::eEndPoints end) const;

    void setPlacement(const MbPlacement3D& placement) override; // joints and connections move along
    void setGlobalBaseline(const aecmath::CElement2D& baseline) override;
    void setLocalBaseline(const aecmath::CElement2D& baseline) override;
    bool isDegenerate() const override;
    bool isEqualData(const IModelObject& other) const override;
    bool isEqualIds(const IModelObject& other) const override;
    void copyDataTo(CLinearShape& target) const; // without joints and connections

protected:
    using CBaselineBasedShape::CBaselineBasedShape;

private:
    CopyOnWrite<aecmath::CElement2D> m_centerline;
    CopyOnWrite<aecmath::CSides> m_sides;
    CopyOnWrite<std::vector<PointConnection>> m_pointConnections;
    CopyOnWrite<std::vector<CurveConnection>> m_curveConnections;
};

} // namespace aec::drawing
