#pragma once

#include "kernel/Line3D.h"
#include "model/mep/FlowSegment.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "refhost/Project.h"

namespace refhost {

// Lays pipes, ducts and cables into a project, piece by piece. Lines in house/Lines.h find the pieces by themselves.
//
//     Network water(house, aec::eSystemType::ColdWater);
//     const auto route = water.addRoute({{0, 0, 2500}, {3000, 0, 2500}});
//     const auto valve = water.add<aec::CPipeAccessory>(route, {1500, 0, 2500}, styleId);
//     water.addSegment<aec::CMepPipe>(route, aec::ReservedItemId::ItemNoName, valve);
class Network
{
public:
    static constexpr std::uint32_t c_end = aec::ReservedItemId::ItemNoName; // that of a route

    Network(Project& project, aec::eSystemType type)
        : Network(project, static_cast<std::uint32_t>(type) + 1) // the system that each type has
    {}
    Network(Project& project, std::uint32_t systemStyleId) : m_project(project), m_systemStyleId(systemStyleId) {}

    std::uint32_t addRoute(const std::vector<MbCartPoint3D>& points) const
    {
        std::vector<SPtr<MbCurve3D>> pieces;
        for (std::size_t i = 1; i < points.size(); ++i)
            pieces.emplace_back(new MbLineSegment3D(points[i - 1], points[i]));
        return m_project.add<aec::CMepRoute>([&](aec::CMepRoute& route) {
            route.setPath(new MbContour3D(std::move(pieces)));
            route.setSystemStyleId(m_systemStyleId);
        });
    }

    // A fitting or an accessory, along the X axis unless another direction is given.
    template <class Component>
    std::uint32_t add(const CItemIdSet& routeIds, const MbCartPoint3D& point, std::uint32_t styleId,
                      const MbVector3D& direction = MbVector3D::xAxis) const
    {
        return m_project.add<Component>([&](Component& component) {
            component.setStyleId(styleId);
            component.setRoutes(routeIds, aec::eRoutePlacement::Attached);
            component.setPlacement(MbPlacement3D(direction, MbVector3D::zAxis | direction, point));
        });
    }
    template <class Component>
    std::uint32_t add(std::uint32_t routeId, const MbCartPoint3D& point, std::uint32_t styleId,
                      const MbVector3D& direction = MbVector3D::xAxis) const
    {
        return add<Component>(CItemIdSet{routeId}, point, styleId, direction);
    }

    // Between two components of a route, or its ends.
    template <class Segment>
    std::uint32_t addSegment(std::uint32_t routeId, std::uint32_t startItemId = c_end, std::uint32_t endItemId = c_end,
                             std::uint32_t styleId = 1) const
    {
        return m_project.add<Segment>([&](Segment& segment) {
            segment.setStyleId(styleId);
            segment.setRoutedPosition(routeId, startItemId, endItemId);
        });
    }

    // Lets a route start or end at a port of a terminal, or on another route, which has none. It has to reach the port:
    // the file joins only what meets.
    void join(std::uint32_t routeId, aec::RouteTerminal aec::RouteTerminals::*end, std::uint32_t terminalId,
              std::optional<std::uint64_t> port = 0) const
    {
        m_project.edit([&](aec::ITransaction& model) {
            auto& route = *static_cast<aec::CMepRoute*>(model.getForModify(routeId));
            aec::RouteTerminals terminals = route.getTerminals();
            terminals.*end = {terminalId, port};
            route.setTerminals(terminals);
            auto& terminal = dynamic_cast<aec::IRouteTerminal&>(*model.getForModify(terminalId));
            terminal.setRouteIds(terminal.getRouteIds() | CItemIdSet{routeId});
        });
    }

private:
    Project& m_project;
    std::uint32_t m_systemStyleId;
};

} // namespace refhost
