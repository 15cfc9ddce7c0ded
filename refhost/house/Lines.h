#pragma once

#include "hostapi/IConnectorsProvider.h"
#include "model/elements/AltitudeGetter.h"
#include "model/mep/RoutePlaces.h"
#include "model/mepstyles/Connector.h"
#include "refhost/Network.h"

namespace refhost {

// A port of an object, by its number.
struct TerminalPort
{
    std::uint32_t terminalId = Network::c_end;
    std::uint64_t number = 0;
};

// A style of fittings, accessories or equipment.
template <class Style>
std::uint32_t addStyle(Project& project, const wchar_t* name, Style style)
{
    style.setName(name);
    return project.styles().add(style);
}

// Equipment, and what else stands on a level, at a point above it.
template <class Shape>
std::uint32_t addTerminal(Project& project, std::uint32_t levelId, const MbCartPoint3D& point, std::uint32_t styleId,
                          aec::eSystemType type)
{
    return project.add<Shape>([&](Shape& shape) {
        shape.setLevelId(levelId);
        shape.setPlacement(MbPlacement3D(point));
        shape.setStyleId(styleId);
        shape.setSystemType(type);
    });
}

// Pipes, ducts or cables that branch and join the ports of equipment:
//
//     Lines<CMepPipe, CPipeComponent> water(project, eSystemType::ColdWater);
//     const auto riser = water.add({}, {{0, 0, -500}, {0, 0, 4000}}, {tap, 0}, pipeStyle);
//     water.addTee(riser, water.add({}, {{0, 0, 1000}, {500, 0, 1000}}, {sink, 0}, pipeStyle), {0, 0, 1000}, teeStyle);
//     water.finish();
template <class Segment, class Fitting = void>
class Lines
{
public:
    Lines(Project& project, aec::eSystemType type) : m_project(project), m_network(project, type) {}

    MbCartPoint3D getPoint(const TerminalPort& port) const
    {
        const aec::IModelObject& terminal = *m_project.objects().get(port.terminalId);
        const auto connectors = m_project.getServices().connectorsProvider->getConnectors(terminal);
        return connectors.at(port.number).placement.GetOrigin() *
               aec::CAltitudeGetter(m_project.objects()).getMatrix(terminal);
    }

    // From one port to another past the points; a line without a port begins or ends at a point.
    std::uint32_t add(const TerminalPort& from, std::vector<MbCartPoint3D> points, const TerminalPort& to,
                      std::uint32_t styleId)
    {
        if (from.terminalId != Network::c_end)
            points.insert(points.begin(), getPoint(from));
        if (to.terminalId != Network::c_end)
            points.push_back(getPoint(to));
        const std::uint32_t route = m_network.addRoute(points);
        m_lines[route].styleId = styleId;
        if (from.terminalId != Network::c_end)
            m_network.join(route, &aec::RouteTerminals::source, from.terminalId, from.number);
        if (to.terminalId != Network::c_end)
            m_network.join(route, &aec::RouteTerminals::target, to.terminalId, to.number);
        return route;
    }

    // Where a branch begins or ends on a straight piece of a line.
    void addTee(std::uint32_t line, std::uint32_t branch, const MbCartPoint3D& point, std::uint32_t styleId)
    {
        const MbCurve3D& way = getPath(branch);
        const bool isStart = way.GetLimitPoint(1).IsSame(point, 1e-3);
        const MbVector3D outwards = isStart ? way.GetLimitTangent(1) : -way.GetLimitTangent(2);
        const MbVector3D along = getPath(line).Tangent(*aec::findOnRoute(getPath(line), point));
        const std::uint32_t id = m_project.add<Fitting>([&](Fitting& tee) {
            tee.setStyleId(styleId);
            tee.setRoutes({line, branch}, aec::eRoutePlacement::Attached);
            tee.setPlacement(MbPlacement3D(along, -outwards, point));
        });
        m_network.join(branch, isStart ? &aec::RouteTerminals::source : &aec::RouteTerminals::target, line, {});
        put(id, {line, branch}, point);
    }

    template <class Accessory>
    void addAccessory(std::uint32_t line, const MbCartPoint3D& point, std::uint32_t styleId)
    {
        const MbVector3D along = getPath(line).Tangent(*aec::findOnRoute(getPath(line), point));
        put(m_network.add<Accessory>(line, point, styleId, along), {line}, point);
    }

    // Lays the segments between all of that.
    void finish()
    {
        for (const auto& [route, line] : m_lines) {
            const MbCurve3D& path = getPath(route);
            std::uint32_t last = Network::c_end;
            for (const auto& [t, item] : line.items) {
                if (t > path.GetTMin() + 1e-6)
                    m_network.addSegment<Segment>(route, last, item, line.styleId);
                last = item;
            }
            if (line.items.empty() || line.items.rbegin()->first < path.GetTMax() - 1e-6)
                m_network.addSegment<Segment>(route, last, Network::c_end, line.styleId);
        }
        m_lines.clear();
    }

private:
    struct Line
    {
        std::uint32_t styleId = 0;
        std::map<double, std::uint32_t> items; // by where they sit on the path
    };

    const MbCurve3D& getPath(std::uint32_t route) const { return *m_project.get<aec::CMepRoute>(route).getPath(); }
    void put(std::uint32_t item, const CItemIdSet& routes, const MbCartPoint3D& point)
    {
        for (const std::uint32_t route : routes)
            m_lines.at(route).items[*aec::findOnRoute(getPath(route), point)] = item;
    }

    Project& m_project;
    Network m_network;
    std::map<std::uint32_t, Line> m_lines;
};

} // namespace refhost
