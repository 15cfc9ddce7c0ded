#include "model/elements/Wall.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/Equipment.h"
#include "model/mep/RoutePoint.h"
#include "refhost/Network.h"

#include <gmock/gmock.h>

using namespace aec;
using refhost::Network;

namespace {

using Points = std::vector<MbCartPoint3D>;
constexpr auto c_source = &RouteTerminals::source, c_target = &RouteTerminals::target;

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
        water.join(route, c_source, put<CMepEquipment2>(points.front()));
        water.join(route, c_target, put<CMepEquipment2>(points.back()));
        return route;
    }

    template <class Shape>
    const Shape& get(std::uint32_t id) const
    {
        return *shapeCast<Shape>(project.objects().get(id));
    }
    Points pathOf(std::uint32_t route) const
    {
        const MbContour3D& path = *get<CMepRoute>(route).getPath();
        Points points{path.GetLimitPoint(1)};
        for (const SPtr<MbCurve3D>& piece : path.GetSegments())
            points.push_back(piece->GetLimitPoint(2));
        return points;
    }
    MbCartPoint3D placeOf(std::uint32_t id) const
    {
        const auto* shape = shapeCast<CRouteBasedShape>(project.objects().get(id));
        return shape ? shape->getPlacement().GetOrigin() : get<CPlacementBasedShape>(id).getPlacement().GetOrigin();
    }

    refhost::Project project;
    Network water{project, eSystemType::ColdWater};
};

} // namespace

TEST_F(MepMoves, LetRoutesFollowWhereTheirSegmentsCan)
{
    const struct
    {
        const char* name;
        Points path;
        MbVector3D move;
        Points result; // the first object goes where the route now starts
    } cases[] = {
        {"round a corner",
         {{0, 0, 0}, {1000, 0, 0}, {1000, 1000, 0}},
         {500, 300, 0},
         {{500, 300, 0}, {1000, 300, 0}, {1000, 1000, 0}}},
        {"out of the plane",
         {{0, 0, 0}, {1000, 0, 0}, {1000, 1000, 0}},
         {0, 0, 100},
         {{0, 0, 0}, {1000, 0, 0}, {1000, 1000, 0}}},
        {"on a straight pipe", {{0, 0, 0}, {1000, 0, 0}}, {30, 40, 50}, {{30, 0, 0}, {1000, 0, 0}}},
        {"in space",
         {{0, 0, 0}, {0, 0, 500}, {1000, 0, 500}, {1000, 1000, 500}},
         {100, 200, 300},
         {{100, 200, 300}, {100, 200, 500}, {1000, 200, 500}, {1000, 1000, 500}}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        const std::uint32_t route = connect(row.path);
        const std::uint32_t first = get<CMepRoute>(route).getSourceId();
        EXPECT_TRUE(project.move({first}, row.move));
        EXPECT_EQ(pathOf(route), row.result);
        EXPECT_EQ(placeOf(first), row.result.front());
    }
}
