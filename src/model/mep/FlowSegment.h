#pragma once

#include "kernel/Point3D.h"
#include "model/core/ShapeClass.h"
#include "model/mep/RouteTerminal.h"
#include "model/mepstyles/SystemType.h"

namespace aec {

// From one component of a route to the next. An id that is ReservedItemId::ItemNoName stands for the route's own end.
struct RoutedPosition
{
    std::uint32_t endItemId = ReservedItemId::ItemNoName;
    std::uint32_t startItemId = ReservedItemId::ItemNoName;
    std::uint32_t routeId = ReservedItemId::ItemNoName;

    friend bool operator==(const RoutedPosition&, const RoutedPosition&) = default;
};

enum class eSegmentKind : std::uint32_t // numbered as the system type groups
{
    Pipe = 0,
    AirDuct = 1,
    LineElectricalCircuit = 2
};

// What carries the flow along a route. It has no geometry of its own: it lies on its route, or waits at a dummy
// position for one. FlowSegmentAxis.h tells where it runs.
class CFlowSegment : public CModelObject
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::FlowSegment;

    virtual eSegmentKind getSegmentKind() const = 0;
    // Of the routes that can carry it.
    eSystemTypeGroup getSystemTypeGroup() const { return static_cast<eSystemTypeGroup>(getSegmentKind()); }

    // Either position takes the place of the other. ItemNoName for a route takes the position away.
    void setRoutedPosition(std::uint32_t routeId, std::uint32_t startItemId, std::uint32_t endItemId);
    void setDummyPosition(const MbCartPoint3D& point);

    bool hasPosition() const { return m_oRoutedPosition || m_oDummyPosition; }
    bool isRouted() const { return m_oRoutedPosition.has_value(); }
    bool hasDummyPosition() const { return m_oDummyPosition.has_value(); }

    // These fail for a segment that isn't routed, or has no dummy position.
    std::uint32_t getRouteId() const;
    std::uint32_t getStartItemId() const;
    std::uint32_t getEndItemId() const;
    MbCartPoint3D getDummyPosition() const;

    bool hasStartItem() const;
    bool hasEndItem() const;
    CItemIdSet getCarrierIds() const override { return isRouted() ? CItemIdSet{getRouteId()} : CItemIdSet(); }
    CItemIdSet getRelatedIds() const; // the route and the items at the ends, as far as there are any

    // Whether it runs against the order of its style's two ports.
    bool isReversed() const { return m_isReversed; }
    void setReversed(bool isReversed) { m_isReversed = isReversed; }

    bool isEqualData(const IModelObject& other) const override;
    bool isEqualIds(const IModelObject& other) const override;
    void remapIds(const IdMap& ids) override;
    void copyDataTo(CFlowSegment& target) const;

protected:
    using CModelObject::CModelObject;

private:
    std::optional<RoutedPosition> m_oRoutedPosition;
    std::optional<MbCartPoint3D> m_oDummyPosition;
    bool m_isReversed = false;
};

class CMepPipe final : public CShapeClass<CMepPipe, CMepStyleAspect<CFlowSegment>, ShapeTypes::MepPipe>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::MepPipeStyleId, eAttribute::MepPipeMark};

    explicit CMepPipe(const ObjectHost& host) : CShapeClass(host) {}
    eSegmentKind getSegmentKind() const override { return eSegmentKind::Pipe; }
};

class CAirDuct final : public CShapeClass<CAirDuct, CMepStyleAspect<CFlowSegment>, ShapeTypes::AirDuct>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::AirDuctStyleId, eAttribute::AirDuctRotation,
                                                    eAttribute::AirDuctMark};

    explicit CAirDuct(const ObjectHost& host) : CShapeClass(host) {}
    eSegmentKind getSegmentKind() const override { return eSegmentKind::AirDuct; }

    double getRotation() const; // of the section about the axis, in degrees
    void setRotation(double rotation) { setAttributeAndNotify(eAttribute::AirDuctRotation, rotation); }

    bool isEqualData(const IModelObject& other) const override;
};

class CLineElectricalCircuit final
    : public CShapeClass<CLineElectricalCircuit, CMepStyleAspect<CFlowSegment>, ShapeTypes::LineElectricalCircuit>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::LineElectricalCircuitStyleId,
                                                    eAttribute::LineElectricalCircuitMark};

    explicit CLineElectricalCircuit(const ObjectHost& host) : CShapeClass(host) {}
    eSegmentKind getSegmentKind() const override { return eSegmentKind::LineElectricalCircuit; }
};

} // namespace aec
