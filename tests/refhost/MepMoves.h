/*
 * Sets up small piping projects for tests that move things. A test lays routes along points, joins
 * their ends to equipment or to route points on levels, and puts valves on them. The helpers hand
 * back ids, not objects, so pathOf and placeOf look the model up afresh and can be called before
 * and after a change. The network works on the project, so project has to be declared before
 * water. The constructor registers the valve style before addValve can refer to it.
 */
#pragma once

#include "model/elements/Level.h"
#include "model/mep/Equipment.h"
#include "model/mep/RoutePoint.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "refhost/Network.h"

#include <gtest/gtest.h>

namespace refhost::test {

using Points = std::vector<MbCartPoint3D>;
constexpr auto c_source = &aec::RouteTerminals::source, c_target = &aec::RouteTerminals::target;

// Pipes, ducts and cables in a project, and what becomes of them when it changes.
struct MepMoves : testing::Test
{
    template <class Shape>
    std::uint32_t put(const MbCartPoint3D& point)
    {
        return project.add<Shape>([&](Shape& shape) { shape.setPlacement(MbPlacement3D(point)); });
    }

    // Between new equipment at both ends.
    std::uint32_t connect(const Points& points)
    {
        const std::uint32_t route = water.addRoute(points);
        water.join(route, c_source, put<aec::CMepEquipment2>(points.front()));
        water.join(route, c_target, put<aec::CMepEquipment2>(points.back()));
        return route;
    }

    std::uint32_t addLevel(double elevation)
    {
        return project.add<aec::drawing::CLevel>([&](aec::drawing::CLevel& level) { level.setElevation(elevation); });
    }

    // Joins an end of a route to a new point there, on a level.
    std::uint32_t joinToPoint(std::uint32_t route, aec::RouteTerminal aec::RouteTerminals::*end, std::uint32_t level)
    {
        // The position is kept relative to the level: a route end at z 3500 on a level at 3000
        // gives z 500.
        const Points path = pathOf(route);
        const std::uint32_t point = project.add<aec::CRoutePoint>([&](aec::CRoutePoint& shape) {
            shape.setLevelId(level);
            shape.setPosition((end == c_source ? path.front() : path.back()) -
                              MbVector3D(0, 0, project.get<aec::drawing::CLevel>(level).getElevation()));
        });
        water.join(route, end, point);
        return point;
    }

    Points pathOf(std::uint32_t route) const
    {
        const MbContour3D& path = *project.get<aec::CMepRoute>(route).getPath();
        // The start and then the end of each segment: n segments give n + 1 points, with no corner
        // twice.
        Points points{path.GetLimitPoint(1)};
        for (const SPtr<MbCurve3D>& piece : path.GetSegments())
            points.push_back(piece->GetLimitPoint(2));
        return points;
    }
    MbCartPoint3D placeOf(std::uint32_t id) const
    {
        // Anything that is not a route-based shape is read as a placement-based one.
        const auto* shape = aec::shapeCast<aec::CRouteBasedShape>(project.objects().get(id));
        return shape ? shape->getPlacement().GetOrigin()
                     : project.get<aec::CPlacementBasedShape>(id).getPlacement().GetOrigin();
    }

    std::uint32_t addValve(const MbCartPoint3D& point, const MbVector3D& along, const CItemIdSet& routes = {})
    {
        return project.add<aec::CPipeAccessory>([&](aec::CPipeAccessory& valve) {
            valve.setStyleId(c_valve);
            // The cross product with the z axis gives a level direction square to the pipe,
            // provided along is not vertical.
            valve.setPlacement(MbPlacement3D(along, MbVector3D::zAxis | along, point));
            valve.setRoutes(routes, routes.empty() ? aec::eRoutePlacement::None : aec::eRoutePlacement::Attached);
        });
    }

    MepMoves()
    {
        project.styles().getStyles<aec::CPipeAccessoryStyle>().addStyles(
            {{c_valve, aec::CPipeAccessoryStyle(aec::ePipeAccessoryCategory::Valve)}});
    }

    static constexpr std::uint32_t c_valve = 2;
    refhost::Project project;
    Network water{project, aec::eSystemType::ColdWater};
};

} // namespace refhost::test
