#include "hostapi/IConnectorsProvider.h"
#include "hostapi/ITerminalMounter.h"
#include "model/AllowingValidator.h"
#include "model/activities/AfterChange.h"
#include "model/activities/ShapesMover.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/Equipment.h"
#include "model/mep/FlowSegmentAxis.h"
#include "model/mep/MovesWithRoutes.h"
#include "model/mep/NearbyRouteSegmentsGetter.h"
#include "model/mep/RouteBasedShapeOperations.h"
#include "model/mep/RouteBasedShapePlacer.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RoutePlaces.h"
#include "model/mep/RoutePoint.h"
#include "model/mepstyles/AirAccessoryStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"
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

    std::uint32_t addLevel(double elevation)
    {
        return project.add<drawing::CLevel>([&](drawing::CLevel& level) { level.setElevation(elevation); });
    }

    // Joins an end of a route to a new point there, on a level.
    std::uint32_t joinToPoint(std::uint32_t route, RouteTerminal RouteTerminals::*end, std::uint32_t level)
    {
        const Points path = pathOf(route);
        const std::uint32_t point = project.add<CRoutePoint>([&](CRoutePoint& shape) {
            shape.setLevelId(level);
            shape.setPosition((end == c_source ? path.front() : path.back()) -
                              MbVector3D(0, 0, project.get<drawing::CLevel>(level).getElevation()));
        });
        water.join(route, end, point);
        return point;
    }

    Points pathOf(std::uint32_t route) const
    {
        const MbContour3D& path = *project.get<CMepRoute>(route).getPath();
        Points points{path.GetLimitPoint(1)};
        for (const SPtr<MbCurve3D>& piece : path.GetSegments())
            points.push_back(piece->GetLimitPoint(2));
        return points;
    }
    MbCartPoint3D placeOf(std::uint32_t id) const
    {
        const auto* shape = shapeCast<CRouteBasedShape>(project.objects().get(id));
        return shape ? shape->getPlacement().GetOrigin()
                     : project.get<CPlacementBasedShape>(id).getPlacement().GetOrigin();
    }

    std::uint32_t addValve(const MbCartPoint3D& point, const MbVector3D& along, const CItemIdSet& routes = {})
    {
        return project.add<CPipeAccessory>([&](CPipeAccessory& valve) {
            valve.setStyleId(c_valve);
            valve.setPlacement(MbPlacement3D(along, MbVector3D::zAxis | along, point));
            valve.setRoutes(routes, routes.empty() ? eRoutePlacement::None : eRoutePlacement::Attached);
        });
    }

    MepMoves()
    {
        project.styles().getStyles<CPipeAccessoryStyle>().addStyles(
            {{c_valve, CPipeAccessoryStyle(ePipeAccessoryCategory::Valve)}});
    }

    static constexpr std::uint32_t c_valve = 2;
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
        const std::uint32_t first = project.get<CMepRoute>(route).getSourceId();
        EXPECT_EQ(getMoveVectors(first, project.objects()).project(row.move), row.result.front() - row.path.front());
        EXPECT_TRUE(project.move({first}, row.move));
        EXPECT_EQ(pathOf(route), row.result);
        EXPECT_EQ(placeOf(first), row.result.front());
    }
}

// As in a turned building, whose corners are rounded.
TEST_F(MepMoves, LeadAlongPipesThatAreALittleAskew)
{
    const std::uint32_t radiator = put<CMepEquipment2>({}), boiler = put<CMepEquipment2>({1000, 0, 0});
    for (const Points& path : {Points{{0, 0, 0}, {1000, 0.02, 0}}, {{0, 100, 0}, {1000, 100, 0}}}) {
        const std::uint32_t pipe = water.addRoute(path);
        water.join(pipe, c_source, radiator);
        water.join(pipe, c_target, boiler);
    }
    EXPECT_TRUE(project.move({radiator}, {50, 30, 0}));
    EXPECT_LT(placeOf(radiator).DistanceToPoint({50, 0, 0}), 0.01);
}

TEST_F(MepMoves, TakeBranchesAndFittingsAlong)
{
    const std::uint32_t main = connect({{0, 0, 0}, {0, 2000, 0}, {9000, 2000, 0}});
    const std::uint32_t branch = water.addRoute({{0, 1000, 0}, {-3000, 1000, 0}, {-3000, 1000, 2000}});
    water.join(branch, c_source, main);
    water.join(branch, c_target, put<CMepEquipment2>({-3000, 1000, 2000}));
    const std::uint32_t onLeg = addValve({0, 500, 0}, MbVector3D::yAxis, {main});
    const std::uint32_t tee = water.add<CPipeComponent>({main, branch}, {0, 1000, 0}, 1);
    const std::uint32_t far = addValve({5000, 2000, 0}, MbVector3D::xAxis, {main});
    const std::uint32_t boiler = project.get<CMepRoute>(main).getSourceId();

    EXPECT_TRUE(project.move({boiler}, {400, 100, 0}));
    EXPECT_EQ(pathOf(main), (Points{{400, 100, 0}, {400, 2000, 0}, {9000, 2000, 0}}));
    EXPECT_EQ(pathOf(branch), (Points{{400, 1000, 0}, {-3000, 1000, 0}, {-3000, 1000, 2000}}));
    EXPECT_EQ(placeOf(onLeg), MbCartPoint3D(400, 500, 0));
    EXPECT_EQ(placeOf(tee), MbCartPoint3D(400, 1000, 0));
    EXPECT_EQ(placeOf(far), MbCartPoint3D(5000, 2000, 0));

    EXPECT_FALSE(project.move({boiler}, {0, 400, 0})); // no room for the valve
    EXPECT_EQ(pathOf(main).front(), MbCartPoint3D(400, 100, 0));
    EXPECT_EQ(placeOf(boiler), MbCartPoint3D(400, 100, 0));
}

TEST_F(MepMoves, TakeDevicesAlongWithTheirWalls)
{
    const Network power(project, eSystemType::Lighting);
    const auto wall = project.add<drawing::CWall>([](drawing::CWall& object) {
        object.setGlobalBaseline(aecmath::LineSegment({0, 0}, {5000, 0}));
    });
    const auto socket = put<CWiringAccessory>({1000, 0, 300}), board = put<CDistributionBoard>({4000, 5000, 1500});
    const auto cable =
        power.addRoute({{1000, 0, 300}, {1000, 0, 2500}, {1000, 5000, 2500}, {4000, 5000, 2500}, {4000, 5000, 1500}});
    power.join(cable, c_source, socket);
    power.join(cable, c_target, board);
    project.change<CWiringAccessory>(socket, [&](CWiringAccessory& device) { device.setOwnedIds({wall}); });

    EXPECT_TRUE(project.move({wall}, {0, 700, 0}));
    EXPECT_EQ(placeOf(socket), MbCartPoint3D(1000, 700, 300));
    EXPECT_EQ(
        pathOf(cable),
        (Points{{1000, 700, 300}, {1000, 700, 2500}, {1000, 5000, 2500}, {4000, 5000, 2500}, {4000, 5000, 1500}}));
}

TEST_F(MepMoves, KeepDevicesOnWallsThatAreChanged)
{
    const auto level = project.add<drawing::CLevel>([](drawing::CLevel&) {});
    const auto wall = project.add<drawing::CWall>([&](drawing::CWall& object) {
        object.setLevelId(level);
        object.setThickness(200);
        object.setGlobalBaseline(aecmath::LineSegment({0, 0}, {5000, 0}));
    });
    const auto socket = put<CWiringAccessory>({1000, -100, 300});
    project.change<CWiringAccessory>(socket, [&](CWiringAccessory& device) { device.setOwnedIds({wall}); });

    project.change<drawing::CWall>(wall, [](drawing::CWall& object) { object.setThickness(400); });
    EXPECT_EQ(placeOf(socket), MbCartPoint3D(1000, -200, 300));
    const auto draw = [&](const MbCartPoint& from, const MbCartPoint& to) {
        project.change<drawing::CWall>(
            wall, [&](drawing::CWall& object) { object.setGlobalBaseline(aecmath::LineSegment(from, to)); });
        return placeOf(socket);
    };
    EXPECT_EQ(draw({0, 500}, {5000, 500}), MbCartPoint3D(1000, 300, 300));
    EXPECT_EQ(draw({5000, 500}, {-900, 500}), MbCartPoint3D(1000, 300, 300));
    project.change<drawing::CLevel>(level, [](drawing::CLevel& storey) { storey.setElevation(1000); });
    EXPECT_EQ(placeOf(socket), MbCartPoint3D(1000, 300, 1300));
}

TEST_F(MepMoves, PutLooseFittingsOntoRoutes)
{
    const std::uint32_t route = water.addRoute({{0, 0, 0}, {0, 5000, 0}});
    Network(project, eSystemType::SupplyAir).addRoute({{2000, 0, 0}, {2000, 5000, 0}});
    const MbVector3D aslant(std::cos(0.5), std::sin(0.5), 0);
    const std::uint32_t valve = addValve({-500, 1000, 0}, aslant);
    const auto stateOf = [&] {
        return std::pair(project.get<CPipeAccessory>(valve).getRoutePlacement(),
                         project.get<CPipeAccessory>(valve).getRouteIds());
    };

    EXPECT_TRUE(project.move({valve}, {2500, 0, 0})); // onto a duct
    EXPECT_EQ(stateOf(), std::pair(eRoutePlacement::None, CItemIdSet()));
    EXPECT_EQ(project.get<CPipeAccessory>(valve).getPlacement().GetAxisX(), aslant);

    EXPECT_TRUE(project.move({valve}, {-2000, 0, 0}));
    EXPECT_EQ(stateOf(), std::pair(eRoutePlacement::Attached, CItemIdSet{route}));
    EXPECT_TRUE(project.get<CPipeAccessory>(valve).getPlacement().GetAxisX().Colinear(MbVector3D::yAxis));
    EXPECT_EQ(placeOf(valve), MbCartPoint3D(0, 1000, 0));

    EXPECT_TRUE(project.move({valve}, {0, 0, 100}));
    EXPECT_EQ(stateOf(), std::pair(eRoutePlacement::None, CItemIdSet()));
}

TEST_F(MepMoves, LeadPipesToOtherRoutes)
{
    const std::uint32_t first = water.addRoute({{0, 0, 0}, {4000, 0, 0}}),
                        second = connect({{0, 500, 0}, {4000, 500, 0}}); // which stays
    const std::uint32_t valve = addValve({1000, 500, 0}, MbVector3D::xAxis, {second});
    const std::uint32_t pipe = water.addSegment<CMepPipe>(first);
    EXPECT_TRUE(project.move({pipe}, {0, 500, 0}));
    EXPECT_EQ(project.get<CMepPipe>(pipe).getRelatedIds(), (CItemIdSet{second, valve}));
    EXPECT_TRUE(project.move({pipe}, {0, 500, 0})); // no route is there, and its own can't follow
    EXPECT_EQ(project.get<CMepPipe>(pipe).getRelatedIds(), (CItemIdSet{second, valve}));
}

TEST_F(MepMoves, FitPipesToMovedFittings)
{
    const struct
    {
        const char* name;
        MbVector3D move;
        std::vector<std::pair<double, double>> pipes; // on the first route, by X, then on the second
        std::vector<std::pair<double, double>> otherPipes;
    } cases[] = {
        {"up to the next", {300, 0, 0}, {{0, 1770}, {1830, 1970}, {2030, 4000}}, {{0, 4000}}},
        {"past the next", {1000, 0, 0}, {{0, 1970}, {2030, 2470}, {2530, 4000}}, {{0, 4000}}},
        {"to the next, end to end", {440, 0, 0}, {{0, 1910}, {2030, 4000}}, {{0, 4000}}},
        {"into the next", {450, 0, 0}, {{0, 1470}, {1530, 1970}, {2030, 4000}}, {{0, 4000}}}, // it stays
        {"to another pipe", {0, 500, 0}, {{0, 1970}, {2030, 4000}}, {{0, 1470}, {1530, 4000}}},
        {"off all pipes", {0, 0, 500}, {{0, 1970}, {2030, 4000}}, {{0, 4000}}},
    };
    const auto check = [&](const auto& row, double fall) {
        SCOPED_TRACE(row.name + std::string(fall ? ", on drains" : ""));
        const auto at = [&](double x, double y) { return MbCartPoint3D(x, y, -fall * x); };
        const MbVector3D along(1, 0, -fall);
        const std::uint32_t first = water.addRoute({at(0, 0), at(4000, 0)}),
                            second = water.addRoute({at(0, 500), at(4000, 500)});
        const std::uint32_t valve = addValve(at(1500, 0), along, {first}), next = addValve(at(2000, 0), along, {first});
        water.addSegment<CMepPipe>(first, Network::c_end, valve);
        water.addSegment<CMepPipe>(first, valve, next);
        water.addSegment<CMepPipe>(first, next);
        water.addSegment<CMepPipe>(second);
        const auto getPipes = [&](std::uint32_t route) {
            std::vector<std::pair<double, double>> pipes;
            for (const std::uint32_t id : CRouteContents(project.objects()).getFlowSegments({route})) {
                const auto ends = getFlowSegmentPortPlacements(project.get<CMepPipe>(id), project.objects());
                pipes.emplace_back(std::round(ends[0].GetOrigin().x), std::round(ends[1].GetOrigin().x));
            }
            std::ranges::sort(pipes);
            return pipes;
        };
        EXPECT_TRUE(project.move({valve}, row.move));
        EXPECT_EQ(getPipes(first), row.pipes);
        EXPECT_EQ(getPipes(second), row.otherPipes);

        EXPECT_TRUE(project.move({valve}, at(1500, 0) - placeOf(valve)));
        EXPECT_EQ(getPipes(first), (std::vector<std::pair<double, double>>{{0, 1470}, {1530, 1970}, {2030, 4000}}));
        EXPECT_EQ(getPipes(second), (std::vector<std::pair<double, double>>{{0, 4000}}));
        project.edit([&](ITransaction& model) {
            for (const std::uint32_t id : {first, second, valve, next})
                model.remove(id);
        });
    };
    for (const auto& row : cases)
        for (const double fall : {0., 0.02})
            check(row, fall);
}

TEST_F(MepMoves, FitPipesToChangedFittings)
{
    const struct
    {
        const char* name;
        MbCartPoint3D point;
        std::vector<double> pipes; // their lengths
    } cases[] = {
        {"between the same", {1200, 0, 0}, {1170, 740, 970}},
        {"past the next", {2500, 0, 0}, {1970, 440, 470}},
        {"into the next", {1970, 0, 0}, {970, 940, 970}}, // it goes back
        {"off its route", {1000, 500, 0}, {1970, 970}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        const std::uint32_t route = water.addRoute({{0, 0, 0}, {3000, 0, 0}}),
                            valve = addValve({1000, 0, 0}, MbVector3D::xAxis, {route}),
                            next = addValve({2000, 0, 0}, MbVector3D::xAxis, {route});
        water.addSegment<CMepPipe>(route, Network::c_end, valve);
        water.addSegment<CMepPipe>(route, valve, next);
        water.addSegment<CMepPipe>(route, next);
        project.change<CPipeAccessory>(
            valve, [&](CPipeAccessory& changed) { changed.setPlacement(MbPlacement3D(row.point)); });
        std::vector<double> pipes;
        for (const std::uint32_t id : CRouteContents(project.objects()).getFlowSegments({route}))
            if (const auto axis = getFlowSegmentAxis(project.get<CMepPipe>(id), project.objects()))
                pipes.push_back(axis->GetMetricLength());
        EXPECT_THAT(pipes, testing::UnorderedPointwise(testing::DoubleNear(1e-6), row.pipes));
    }
}

TEST_F(MepMoves, JoinDuctsWhenTheirDamperLeaves)
{
    const Network air{project, eSystemType::SupplyAir};
    const std::uint32_t style = project.styles().add(CAirAccessoryStyle(eAirAccessoryCategory::ControlDamper));
    const std::function<void(std::uint32_t)> ways[] = {
        [&](std::uint32_t damper) {
            EXPECT_TRUE(project.move({damper}, {0, 0, 500}));
        },
        [&](std::uint32_t damper) { project.remove({damper}); },
        [&](std::uint32_t damper) {
            project.edit([&](ITransaction& model) {
                model.remove(damper);
                updateAfterChange({}, *project.getServices().connectorsProvider, model);
            });
        },
        [&](std::uint32_t damper) { // into an assembly with a branch
            const std::uint32_t branch = air.addRoute({{1500, 0, 0}, {1500, 900, 0}});
            project.change<CAirAccessory>(damper, [&](CAirAccessory& shape) {
                shape.setRoutes(shape.getRouteIds() | CItemIdSet{branch}, eRoutePlacement::Attached);
            });
            project.makeAssembly(L"Branch", {branch, damper});
        },
    };
    for (const auto& leave : ways) {
        const std::uint32_t route = air.addRoute({{0, 0, 0}, {4000, 0, 0}}),
                            damper = air.add<CAirAccessory>(route, {1500, 0, 0}, style);
        air.addSegment<CAirDuct>(route, damper);
        const std::uint32_t duct = air.addSegment<CAirDuct>(route, Network::c_end, damper);
        leave(damper);
        EXPECT_EQ(CRouteContents(project.objects()).getFlowSegments({route}), CItemIdSet{duct});
        EXPECT_FALSE(project.get<CAirDuct>(duct).hasEndItem());
    }
}

TEST_F(MepMoves, KeepFittingsWhereTheyJoinRoutesAndEquipment)
{
    const std::uint32_t main = connect({{0, 0, 0}, {4000, 0, 0}}),
                        branch = water.addRoute({{2000, 0, 0}, {2000, 900, 0}});
    water.join(branch, c_source, main, {});
    const std::uint32_t tee = water.add<CPipeComponent>({main, branch}, {2000, 0, 0}, 1),
                        valve = addValve({30, 0, 0}, MbVector3D::xAxis, {main});
    EXPECT_TRUE(project.move({tee}, {100, 0, 0})); // the branch would hang in the air
    EXPECT_EQ(placeOf(tee), MbCartPoint3D(2000, 0, 0));
    project.change<CPipeComponent>(tee, [](CPipeComponent& changed) {
        changed.setPlacement(MbPlacement3D({2100, 0, 0}));
    });
    EXPECT_EQ(placeOf(tee), MbCartPoint3D(2000, 0, 0));

    EXPECT_TRUE(project.move({project.get<CMepRoute>(main).getSourceId()}, {-200, 0, 0}));
    EXPECT_EQ(placeOf(valve), MbCartPoint3D(-170, 0, 0)); // it sits at the port
}

TEST_F(MepMoves, PullRunsAside)
{
    const std::uint32_t route = connect({{0, 0, 0}, {0, 1000, 0}, {3000, 1000, 0}, {3000, 0, 0}}),
                        branch = water.addRoute({{2000, 1000, 0}, {2000, 3000, 0}});
    water.join(branch, c_source, route, {});
    water.join(branch, c_target, put<CMepEquipment2>({2000, 3000, 0}));
    const std::uint32_t valve = addValve({1000, 1000, 0}, MbVector3D::xAxis, {route}),
                        pipe = water.addSegment<CMepPipe>(route, valve);
    water.addSegment<CMepPipe>(route, Network::c_end, valve);

    EXPECT_TRUE(project.move({pipe}, {500, 200, 100})); // aside is all that its neighbours can follow
    EXPECT_EQ(pathOf(route), (Points{{0, 0, 0}, {0, 1200, 0}, {3000, 1200, 0}, {3000, 0, 0}}));
    EXPECT_EQ(pathOf(branch), (Points{{2000, 1200, 0}, {2000, 3000, 0}}));
    EXPECT_EQ(placeOf(valve), MbCartPoint3D(1000, 1200, 0));
    EXPECT_EQ(project.get<CMepPipe>(pipe).getRelatedIds(), (CItemIdSet{route, valve}));

    EXPECT_TRUE(project.move({route, pipe, valve}, {0, -300, 0})); // once, whatever lies on it
    EXPECT_EQ(pathOf(route)[1], MbCartPoint3D(0, 900, 0));
    EXPECT_EQ(placeOf(valve), MbCartPoint3D(1000, 900, 0));
    EXPECT_TRUE(project.move({route}, {0, 0, 500}));
    EXPECT_EQ(pathOf(route)[1], MbCartPoint3D(0, 900, 0));

    const Points drain{{0, 0, 5500}, {0, 0, 5000}, {3000, 0, 4940}, {3000, 0, 4000}};
    const std::uint32_t falling = connect(drain);
    EXPECT_TRUE(project.move({water.addSegment<CMepPipe>(falling)}, {500, 0, 0})); // along itself, if seen in plan
    EXPECT_EQ(pathOf(falling), drain);
}

TEST_F(MepMoves, PullAnyRun)
{
    // From equipment to equipment, unless a free end or one on the main pipe is asked for.
    const struct
    {
        const char* name;
        Points path;
        bool isFree, isBranch;
        std::size_t run;
        MbVector3D move;
        Points result;
    } cases[] = {
        {"held by equipment", {{0, 0, 0}, {0, 900, 0}, {900, 900, 0}}, false, false, 0, {50, 0, 0}, {}},
        {"with a free end",
         {{0, 0, 0}, {0, 900, 0}, {900, 900, 0}},
         true,
         false,
         0,
         {50, 60, 70},
         {{50, 0, 0}, {50, 900, 0}, {900, 900, 0}}},
        {"next to a free end",
         {{0, 0, 0}, {0, 900, 0}, {900, 900, 0}, {900, 900, 500}, {900, 100, 500}},
         true,
         false,
         1,
         {0, 60, 70},
         {{0, 0, 70}, {0, 960, 70}, {900, 960, 70}, {900, 960, 500}, {900, 100, 500}}},
        {"along the main pipe",
         {{0, 0, 0}, {0, 900, 0}, {900, 900, 0}},
         false,
         true,
         0,
         {50, 0, 30},
         {{50, 0, 0}, {50, 900, 0}, {900, 900, 0}}},
        {"off the main pipe", {{0, 0, 0}, {0, 900, 0}, {900, 900, 0}}, false, true, 0, {1200, 0, 0}, {}},
        {"between runs that are aslant",
         {{0, 0, 0}, {300, 300, 0}, {900, 300, 0}, {1200, 0, 0}},
         false,
         false,
         1,
         {0, 100, 0},
         {{0, 0, 0}, {400, 400, 0}, {800, 400, 0}, {1200, 0, 0}}},
        {"until nothing of it is left",
         {{0, 0, 0}, {300, 300, 0}, {900, 300, 0}, {1200, 0, 0}},
         false,
         false,
         1,
         {0, 400, 0},
         {}},
    };
    const std::uint32_t main = connect({{-1000, 0, 0}, {1000, 0, 0}});
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        const std::uint32_t route = water.addRoute(row.path);
        if (row.isBranch)
            water.join(route, c_source, main, {});
        else if (!row.isFree)
            water.join(route, c_source, put<CMepEquipment2>(row.path.front()));
        water.join(route, c_target, put<CMepEquipment2>(row.path.back()));
        const auto pulled = pullRuns({{route, row.run}}, row.move, project.objects());
        project.edit([&](ITransaction& model) { EXPECT_TRUE(!pulled || changeRoutes(*pulled, model)); });
        EXPECT_EQ(pathOf(route), row.result.empty() ? row.path : row.result);
    }
}

TEST_F(MepMoves, FollowARouteThatIsDrawnAnew)
{
    const struct
    {
        const char* name;
        Points path;
        MbCartPoint3D valve;  // on its first run
        MbCartPoint3D branch; // where it ends on the second one
        std::size_t pipes;
    } cases[] = {
        {"aside", {{0, 0, 0}, {0, 1300, 0}, {3000, 1300, 0}}, {0, 500, 0}, {2000, 1300, 0}, 3},
        {"the other way round", {{3000, 1000, 0}, {0, 1000, 0}, {0, 0, 0}}, {0, 500, 0}, {2000, 1000, 0}, 3},
        {"longer", {{0, -400, 0}, {0, 1000, 0}, {3000, 1000, 0}}, {0, 500, 0}, {2000, 1000, 0}, 3},
        {"elsewhere", {{500, 0, 0}, {500, 1000, 0}, {3000, 1000, 0}}, {500, 500, 0}, {2000, 1000, 0}, 3},
        {"past the valve", {{0, 800, 0}, {0, 1000, 0}, {3000, 1000, 0}}, {0, 500, 0}, {2000, 1000, 0}, 2},
        {"past the valve, and aside", {{0, 800, 0}, {0, 1300, 0}, {3000, 1300, 0}}, {0, 500, 0}, {2000, 1300, 0}, 2},
        {"round a corner more",
         {{0, 0, 0}, {0, 1000, 0}, {2500, 1000, 0}, {2500, 500, 0}},
         {0, 500, 0},
         {2000, 1000, 0},
         3},
        {"with a run pulled aside",
         {{0, 0, 0}, {300, 0, 0}, {300, 1000, 0}, {0, 1000, 0}, {3000, 1000, 0}},
         {300, 500, 0},
         {2000, 1000, 0},
         3},
        {"with a run pulled far aside close by",
         {{0, 0, 0}, {0, 400, 0}, {300, 400, 0}, {300, 1000, 0}, {3000, 1000, 0}},
         {300, 500, 0},
         {2000, 1000, 0},
         3},
        {"round a corner more, and aside",
         {{0, 0, 0}, {0, 1300, 0}, {3000, 1300, 0}, {3000, 1000, 0}},
         {0, 500, 0},
         {2000, 1300, 0},
         3},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        const std::uint32_t route = water.addRoute({{0, 0, 0}, {0, 1000, 0}, {3000, 1000, 0}}),
                            branch = water.addRoute({{2000, 1000, 0}, {2000, 3000, 0}});
        water.join(branch, c_source, route, {});
        water.join(branch, c_target, put<CMepEquipment2>({2000, 3000, 0}));
        const std::uint32_t valve = addValve({0, 500, 0}, MbVector3D::yAxis, {route}),
                            tee = water.add<CPipeComponent>({route, branch}, {2000, 1000, 0}, 1);
        water.addSegment<CMepPipe>(route, Network::c_end, valve);
        water.addSegment<CMepPipe>(route, valve, tee);
        water.addSegment<CMepPipe>(route, tee);
        project.change<CMepRoute>(route, [&](CMepRoute& changed) {
            changed.setPath(findRoute(project.objects(), water.addRoute(row.path))->getPath());
        });
        EXPECT_EQ(pathOf(route), row.path);
        EXPECT_EQ(placeOf(valve), row.valve);
        EXPECT_EQ(placeOf(tee), row.branch);
        EXPECT_EQ(pathOf(branch).front(), row.branch);
        const CItemIdSet pipes = CRouteContents(project.objects()).getFlowSegments({route});
        EXPECT_EQ(pipes.size(), row.pipes);
        for (const std::uint32_t pipe : pipes)
            EXPECT_TRUE(getFlowSegmentAxis(project.get<CMepPipe>(pipe), project.objects()));
    }
}

// The first 5 m of the main turn by the angle of a triangle with the sides 3, 4 and 5.
TEST_F(MepMoves, TurnWithAPieceThatGetsAnotherDirection)
{
    enum class FarEnd
    {
        Free,
        AtPoint,
        OnMain
    };
    const struct
    {
        const char* name;
        Points branch;
        FarEnd farEnd;
        MbCartPoint3D end; // of the main
        Points result;
    } cases[] = {
        {"a free one turns, too",
         {{1000, 0, 0}, {1000, 1000, 0}},
         FarEnd::Free,
         {4000, 3000, 0},
         {{800, 600, 0}, {200, 1400, 0}}},
        {"a straight one slides along the main",
         {{1000, 0, 0}, {1000, 1000, 0}},
         FarEnd::AtPoint,
         {4000, 3000, 0},
         {{1120, 840, 0}, {1000, 1000, 0}}},
        {"round a corner",
         {{1000, 0, 0}, {1000, 1000, 0}, {3000, 1000, 0}},
         FarEnd::AtPoint,
         {4000, 3000, 0},
         {{800, 600, 0}, {500, 1000, 0}, {3000, 1000, 0}}},
        {"back to the main",
         {{1000, 0, 0}, {1000, -500, 0}, {2000, -500, 0}, {2000, 0, 0}},
         FarEnd::OnMain,
         {4000, 3000, 0},
         {{800, 600, 0}, {1100, 200, 0}, {1900, 800, 0}, {1600, 1200, 0}}},
        {"a riser leans, and stays square to the main",
         {{1000, 0, 0}, {1000, 0, 2000}},
         FarEnd::AtPoint,
         {4000, 3000, 0},
         {{640, 480, 0}, {1000, 0, 2000}}},
        {"a free riser stays upright",
         {{1000, 0, 0}, {1000, 0, 2000}},
         FarEnd::Free,
         {4000, 3000, 0},
         {{800, 600, 0}, {800, 600, 2000}}},
        {"a riser gives way to a fall",
         {{1000, 0, 0}, {1000, 500, 0}, {1000, 500, 800}},
         FarEnd::AtPoint,
         {5000, 0, -50},
         {{1000, 0, -10}, {1000, 500, -10}, {1000, 500, 800}}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        const std::uint32_t main = water.addRoute({{0, 0, 0}, {5000, 0, 0}}), branch = water.addRoute(row.branch);
        water.join(branch, c_source, main, {});
        if (row.farEnd == FarEnd::OnMain)
            water.join(branch, c_target, main, {});
        if (row.farEnd == FarEnd::AtPoint)
            water.join(branch, c_target, put<CRoutePoint>(row.branch.back()));
        const std::uint32_t valve = addValve({2500, 0, 0}, MbVector3D::xAxis, {main}),
                            tee = water.add<CPipeComponent>({main, branch}, {1000, 0, 0}, 1);
        water.addSegment<CMepPipe>(main, Network::c_end, tee);
        water.addSegment<CMepPipe>(main, tee, valve);
        water.addSegment<CMepPipe>(main, valve);
        const auto draw = [&](const MbCartPoint3D& end) {
            project.change<CMepRoute>(main, [&](CMepRoute& changed) {
                changed.setPath(new MbContour3D({new MbLineSegment3D(MbCartPoint3D(), end)}));
            });
        };
        draw(row.end);
        const Points now = pathOf(branch);
        ASSERT_EQ(now.size(), row.result.size());
        for (std::size_t i = 0; i < now.size(); ++i)
            EXPECT_LT(now[i].DistanceToPoint(row.result[i]), 0.01) << i;
        EXPECT_EQ(placeOf(tee), now.front());
        const MbVector3D along = project.get<CPipeAccessory>(valve).getPlacement().GetAxisX();
        EXPECT_TRUE(along.Colinear(row.end - MbCartPoint3D()));
        EXPECT_LT(placeOf(valve).DistanceToPoint(MbCartPoint3D() + along * 2500), 1e-6);
        EXPECT_EQ(CRouteContents(project.objects()).getFlowSegments({main}).size(), 3u);

        draw({5000, 0, 0});
        EXPECT_EQ(pathOf(branch), row.branch);
        EXPECT_EQ(project.get<CPipeComponent>(tee).getPlacement(), MbPlacement3D(MbCartPoint3D(1000, 0, 0)));
        EXPECT_EQ(project.get<CPipeAccessory>(valve).getPlacement(), MbPlacement3D(MbCartPoint3D(2500, 0, 0)));
    }
}

TEST_F(MepMoves, TurnWhatJoinsTwoPipesThatAreTurnedAtOnce)
{
    const std::uint32_t mains[] = {water.addRoute({{0, 0, 0}, {5000, 0, 0}}),
                                   water.addRoute({{0, 2000, 0}, {5000, 2000, 0}})};
    const std::uint32_t link = water.addRoute({{1000, 0, 0}, {1000, 2000, 0}});
    water.join(link, c_source, mains[0], {});
    water.join(link, c_target, mains[1], {});
    const std::uint32_t tee = water.add<CPipeComponent>({mains[1], link}, {1000, 2000, 0}, 1);
    const MbMatrix3D turn({0.8, 0.6, 0}, {-0.6, 0.8, 0}, MbVector3D::zAxis, {});
    project.step([&](ITransaction& model) {
        for (const std::uint32_t main : mains) {
            auto& route = *shapeCast<CMepRoute>(model.getForModify(main));
            const SPtr<MbContour3D> path = route.getPath()->Duplicate();
            path->Transform(turn);
            route.setPath(path);
        }
    });
    EXPECT_EQ(pathOf(link), (Points{{800, 600, 0}, {-400, 2200, 0}}));
    EXPECT_EQ(project.get<CPipeComponent>(tee).getPlacement().GetAxisX(), turn.axisX);
    EXPECT_EQ(placeOf(tee), MbCartPoint3D(-400, 2200, 0));
}

TEST_F(MepMoves, TurnWhatJoinsAPipeWithItsOwnBranch)
{
    const std::uint32_t main = water.addRoute({{0, 0, 0}, {5000, 0, 0}}),
                        link = water.addRoute({{500, 0, 0}, {500, 800, 0}, {1000, 800, 0}}),
                        branch = water.addRoute({{1000, 0, 0}, {1000, 2000, 0}});
    water.join(link, c_source, main, {});
    water.join(link, c_target, branch, {});
    water.join(branch, c_source, main, {});
    project.change<CMepRoute>(main, [](CMepRoute& changed) {
        changed.setPath(new MbContour3D({new MbLineSegment3D(MbCartPoint3D(), MbCartPoint3D(4000, 3000, 0))}));
    });
    EXPECT_EQ(pathOf(branch), (Points{{800, 600, 0}, {-400, 2200, 0}}));
    EXPECT_EQ(pathOf(link), (Points{{400, 300, 0}, {-80, 940, 0}, {320, 1240, 0}}));
}

// A valve on a riser faces the run next to it, and a bend stays at a corner that has got another angle.
TEST_F(MepMoves, TurnAboutRisersWithTheirRuns)
{
    const std::uint32_t bendStyle = project.styles().add(CPipeComponentStyle(ePipeComponentCategory::Bend)),
                        route = water.addRoute({{0, 0, 0}, {0, 0, 3000}, {4000, 0, 3000}, {4000, 2000, 3000}}),
                        valve = addValve({0, 0, 1500}, MbVector3D::zAxis, {route});
    const auto addBend = [&](const MbCartPoint3D& point) {
        const std::uint32_t bend = water.add<CPipeComponent>(route, point, bendStyle);
        project.change<CPipeComponent>(bend, [&](CPipeComponent& shape) {
            shape.setPlacement(getPlacementCandidates(point, shape, route, project.objects()).at(0).placement);
        });
        return bend;
    };
    const std::uint32_t bend = addBend({0, 0, 3000}), next = addBend({4000, 0, 3000});
    const auto countPorts = [&](std::uint32_t id) {
        const auto& shape = *shapeCast<CRouteBasedShape>(project.objects().get(id));
        const auto stretch = getRouteStretch(shape, *project.get<CMepRoute>(route).getPath());
        return stretch ? stretch->ports.size() : 0;
    };
    const auto getFront = [&] { return project.get<CPipeAccessory>(valve).getPlacement().GetAxisY(); };
    ASSERT_EQ(countPorts(bend) + countPorts(next), 4u);
    const MbVector3D front = getFront();

    const RoutePath before = project.get<CMepRoute>(route).getRoutePath();
    const std::uint32_t turned = water.addRoute({{0, 0, 0}, {0, 0, 3000}, {0, 4000, 3000}, {4000, 2000, 3000}});
    const RoutePath path = project.get<CMepRoute>(turned).getRoutePath();
    project.change<CMepRoute>(route, [&](CMepRoute& changed) { changed.setRoutePath(path); });
    EXPECT_EQ(getFront(), MbVector3D(-front.y, front.x, 0));
    EXPECT_EQ(countPorts(bend), 2u);
    EXPECT_EQ(countPorts(next), 1u);
    EXPECT_EQ(placeOf(next), MbCartPoint3D(0, 4000, 3000));

    project.change<CMepRoute>(route, [&](CMepRoute& changed) { changed.setRoutePath(before); });
    EXPECT_EQ(getFront(), front);
    EXPECT_EQ(countPorts(next), 2u);
}

TEST_F(MepMoves, KeepWhatARouteIsJoinedToWhenItIsTurned)
{
    const std::uint32_t route = connect({{0, 0, 0}, {3000, 0, 0}}),
                        source = project.get<CMepRoute>(route).getSourceId();
    project.change<CMepRoute>(route, [&](CMepRoute& turned) {
        turned.setPath(findRoute(project.objects(), water.addRoute({{3000, 0, 0}, {0, 0, 0}}))->getPath());
    });
    EXPECT_EQ(project.get<CMepRoute>(route).getTargetId(), source);
}

TEST_F(MepMoves, LeaveFittingsInTheMiddleOfRunsThatShrink)
{
    const std::uint32_t route = connect({{0, 0, 0}, {300, 300, 0}, {900, 300, 0}, {1200, 0, 0}});
    const std::uint32_t valve = addValve({600, 300, 0}, MbVector3D::xAxis, {route});
    EXPECT_TRUE(project.move({route}, {0, 100, 0}));
    EXPECT_EQ(pathOf(route)[1], MbCartPoint3D(400, 400, 0));
    EXPECT_EQ(placeOf(valve), MbCartPoint3D(600, 400, 0));
}

TEST_F(MepMoves, PullAMainAndItsBranchTogether)
{
    const std::uint32_t main = connect({{0, 0, 0}, {0, 1000, 0}, {3000, 1000, 0}, {3000, 0, 0}}),
                        branch = water.addRoute({{2000, 1000, 0}, {2000, 3000, 0}, {2500, 3000, 0}});
    water.join(branch, c_source, main, {});
    water.join(branch, c_target, put<CMepEquipment2>({2500, 3000, 0}));
    const std::uint32_t tee = water.add<CPipeComponent>({main, branch}, {2000, 1000, 0}, 1);
    const std::uint32_t pipe = water.addSegment<CMepPipe>(main, Network::c_end, tee),
                        branchPipe = water.addSegment<CMepPipe>(branch, tee);
    EXPECT_TRUE(project.move({pipe, branchPipe}, {100, 200, 0}));
    EXPECT_EQ(pathOf(main), (Points{{0, 0, 0}, {0, 1200, 0}, {3000, 1200, 0}, {3000, 0, 0}}));
    EXPECT_EQ(pathOf(branch), (Points{{2100, 1200, 0}, {2100, 3000, 0}, {2500, 3000, 0}}));
    EXPECT_EQ(placeOf(tee), MbCartPoint3D(2100, 1200, 0));
}

TEST_F(MepMoves, CutPipesAtNewFittings)
{
    const std::uint32_t route = water.addRoute({{0, 0, 0}, {4000, 0, 0}});
    const std::uint32_t pipe = water.addSegment<CMepPipe>(route);
    std::uint32_t valve = 0;
    for (const double x : {1000., 3000., 0.005}) { // the last one at the end, but for rounding
        valve = addValve({x, 0, 0}, MbVector3D::xAxis, {route});
        project.edit([&](ITransaction& model) { splitFlowSegmentsAtShape(valve, model); });
    }
    project.copy({valve}, {2000, 0, 0});
    valve = addValve({2500, 0, 0}, MbVector3D::xAxis, {route});
    project.edit(
        [&](ITransaction& model) { updateAfterChange({valve}, *project.getServices().connectorsProvider, model); });
    std::vector<std::uint32_t> starts;
    for (const std::uint32_t id : project.objects().getIdsByType(CMepPipe::c_typeCode))
        starts.push_back(std::uint32_t(placeOf(project.get<CMepPipe>(id).getStartItemId()).x));
    EXPECT_THAT(starts, testing::UnorderedElementsAre(0, 1000, 2000, 2500, 3000));
    EXPECT_EQ(placeOf(project.get<CMepPipe>(pipe).getEndItemId()).x, 1000);
}

TEST_F(MepMoves, RunOnBeyondTheFittingAtTheirEnd)
{
    const std::uint32_t route = water.addRoute({{0, 0, 0}, {4000, 0, 0}});
    const std::uint32_t valve = addValve({0, 0, 0}, MbVector3D::xAxis, {route});
    water.addSegment<CMepPipe>(route, valve);
    const std::uint32_t longer = water.addRoute({{0, -1000, 0}, {0, 0, 0}, {4000, 0, 0}});
    const RoutePath path = project.get<CMepRoute>(longer).getRoutePath();
    project.change<CMepRoute>(route, [&](CMepRoute& changed) { changed.setRoutePath(path); });
    EXPECT_EQ(project.objects().getIdsByType(CMepPipe::c_typeCode).size(), 2u);
}

TEST_F(MepMoves, FindTheWaysToSitOnRoutes)
{
    const std::uint32_t main = water.addRoute({{0, 0, 0}, {4000, 0, 0}, {4000, 0, 3000}, {4000, 9000, 3000}});
    const std::uint32_t branch = water.addRoute({{2000, 0, 0}, {2000, 2000, 0}});
    water.join(branch, c_source, main);
    const IObjectProvider& objects = project.objects();
    const auto segments = getNearbyRouteSegments(objects, main, {2000, 0, 0}, 100);
    ASSERT_EQ(segments.size(), 3u);
    EXPECT_EQ(segments[2].routeId, branch);
    EXPECT_EQ(segments[2].end, MbCartPoint3D(2000, 2000, 0));
    EXPECT_EQ(getNearbyRouteSegments(objects, main, {2000, 0, 0}, 2500).size(), 4u);
    EXPECT_EQ(getNearbyRouteSegments(objects, branch, {2000, 2000, 0}, 0).size(), 1u);

    // A tee has two ports in line and one aside: only the branch takes the third.
    const std::vector<MbPlacement3D> tee{
        {{50, 0, 0}, MbVector3D::xAxis}, {{-50, 0, 0}, -MbVector3D::xAxis}, {{0, 0, 50}, MbVector3D::zAxis}};
    const auto found = computeRouteBasedShapePlacements(tee, segments, {2000, 0, 0});
    ASSERT_EQ(found.size(), 2u);
    for (const ShapePlacementCandidate& candidate : found) {
        EXPECT_EQ(candidate.segments, (std::set<std::size_t>{0, 1, 2}));
        EXPECT_EQ(candidate.placement.GetAxisZ(), MbVector3D::yAxis);
    }
    EXPECT_EQ(computeRouteBasedShapePlacements({}, segments, {2000, 0, 0}).size(), 3u);

    // On the riser a valve faces the run before it.
    const std::uint32_t valve = addValve({4000, 0, 1500}, MbVector3D::zAxis, {main});
    const auto ways = getPlacementCandidates({4000, 0, 1500}, project.get<CPipeAccessory>(valve), main, objects);
    ASSERT_FALSE(ways.empty());
    EXPECT_TRUE(ways[0].placement.GetAxisX().Colinear(MbVector3D::zAxis));
    EXPECT_TRUE(ways[0].placement.GetAxisZ().Colinear(MbVector3D::xAxis));
    EXPECT_TRUE(getPlacementCandidates({2000, 0, 0}, project.get<CPipeAccessory>(valve), 4711, objects).empty());
}

TEST_F(MepMoves, DontTurnPipesBackIntoEquipment)
{
    const Points path{{0, 0, 0}, {1000, 0, 0}, {1000, 1000, 0}, {3000, 1000, 0}};
    const std::uint32_t held = connect(path), loose = water.addRoute({path.begin(), path.end() - 1});
    const auto boiler = put<CMepEquipment2>(path.front());
    water.join(loose, c_source, boiler);
    EXPECT_FALSE(project.move({project.get<CMepRoute>(held).getSourceId()}, {1500, 0, 0}));
    EXPECT_EQ(pathOf(held), path);

    // The free end gives way, and the first piece still knows where it leads.
    EXPECT_TRUE(project.move({boiler}, {1500, 0, 0}));
    EXPECT_EQ(pathOf(loose), (Points{{1500, 0, 0}, {1500.01, 0, 0}, {1500.01, 1000, 0}}));
    EXPECT_TRUE(project.move({boiler}, {-1500, 0, 0}));
    EXPECT_EQ(pathOf(loose), (Points{{0, 0, 0}, {1500.01, 0, 0}, {1500.01, 1000, 0}}));

    // Where routes only meet, corners may fall together. The others keep their ids.
    const std::uint32_t toPoint = water.addRoute(path);
    const auto point = put<CRoutePoint>(path.front());
    water.join(toPoint, c_source, point);
    water.join(toPoint, c_target, put<CMepEquipment2>(path.back()));
    EXPECT_TRUE(project.move({point}, {1000, 0, 0}));
    EXPECT_EQ(pathOf(toPoint), (Points{{1000, 0, 0}, {1000, 1000, 0}, {3000, 1000, 0}}));
    EXPECT_THAT(project.get<CMepRoute>(toPoint).getRoutePath().pointIds, testing::ElementsAre(0, 2, 3));
}

TEST_F(MepMoves, BringRoutesBackToTurnedPorts)
{
    auto& styles = project.styles().getStyles<CMepEquipment2Style>();
    styles.addStyles({{7, CMepEquipment2Style(eMepEquipment2Category::Radiator)}});
    const auto radiator = project.add<CMepEquipment2>([](CMepEquipment2& object) { object.setStyleId(7); });
    const IConnectorsProvider& connectors = *project.getServices().connectorsProvider;
    const auto portOf = [&](const IObjectProvider& objects) {
        const IModelObject& object = *objects.get(radiator);
        return connectors.getConnectors(object).at(0).placement.GetOrigin() *
               CAltitudeGetter(objects).getMatrix(object);
    };
    const MbCartPoint3D port = portOf(project.objects());
    const std::uint32_t route = water.addRoute(
        {port, port + MbVector3D(0, 0, 2000), port + MbVector3D(0, 3000, 2000), port + MbVector3D(4000, 3000, 2000)});
    water.join(route, c_source, radiator);
    water.join(route, c_target, put<CMepEquipment2>(port + MbVector3D(4000, 3000, 2000)));

    project.edit([&](ITransaction& model) {
        static_cast<CMepEquipment2*>(model.getForModify(radiator))
            ->setPlacement(MbPlacement3D(MbVector3D::yAxis, -MbVector3D::xAxis, {}));
        updateAfterChange({}, connectors, model);
    });
    const MbCartPoint3D turned = portOf(project.objects());
    EXPECT_FALSE(turned.IsSame(port, 1));
    EXPECT_EQ(pathOf(route).front(), turned);
    EXPECT_EQ(pathOf(route).back(), port + MbVector3D(4000, 3000, 2000));
}

TEST_F(MepMoves, BringRoutesUpWithTheirLevel)
{
    const auto level = project.add<drawing::CLevel>([](drawing::CLevel&) {});
    project.add<drawing::CWall>([&](drawing::CWall& wall) { wall.setLevelId(level); });
    const auto connectPoints = [&](const Points& path, bool isEndOnLevel) {
        const std::uint32_t route = water.addRoute(path);
        for (const auto& [end, position] : {std::pair(c_source, path.front()), {c_target, path.back()}})
            water.join(route, end, project.add<CRoutePoint>([&](CRoutePoint& point) {
                if (end == c_source || isEndOnLevel)
                    point.setLevelId(level);
                point.setPosition(position);
            }));
        return route;
    };
    const Points held{{0, 900, 300}, {900, 900, 300}};
    const MbCartPoint3D corner(100.004, 199.998, 2000); // rounded, too
    const std::uint32_t riser = connectPoints({{100, 200, 300}, corner, {900, 200, 2000}}, false),
                        stuck = connectPoints(held, false), // mustn't hold up the others
        flat = connectPoints({{0, 500, 300}, {900, 500, 300}}, true);
    const std::uint32_t shaft = water.addRoute({{0, 2000, 0}, {0, 2000, 5000}}), // the branch has a short end
        branch = connectPoints({{0, 2000, 2700}, {900, 2000, 2700}, {900, 2000, 2600}}, true);
    water.join(branch, c_source, shaft, {});
    const std::uint32_t tee = water.add<CPipeComponent>({shaft, branch}, {0, 2000, 2700}, 1, MbVector3D::zAxis);
    project.change<drawing::CLevel>(level, [](drawing::CLevel& raised) { raised.setElevation(500); });
    EXPECT_EQ(pathOf(riser).front(), MbCartPoint3D(100, 200, 800));
    EXPECT_LT(pathOf(riser)[1].DistanceToPoint(corner), 0.01);
    EXPECT_EQ(pathOf(stuck), held);
    EXPECT_EQ(pathOf(flat), (Points{{0, 500, 800}, {900, 500, 800}}));
    EXPECT_EQ(pathOf(branch), (Points{{0, 2000, 3200}, {900, 2000, 3200}, {900, 2000, 3100}}));
    EXPECT_EQ(placeOf(tee), MbCartPoint3D(0, 2000, 3200));
}

// Lamps that are mounted on nothing belong to the storey in which they hang.
TEST_F(MepMoves, BringLampsUpWithTheirStorey)
{
    addLevel(0);
    const CItemIdSet raised{addLevel(3000), addLevel(6000)};
    const std::uint32_t below = put<CLightFixture>({0, 0, 2800}), alone = put<CLightFixture>({0, 0, 5800}),
                        first = put<CLightFixture>({2000, 0, 5800}), second = put<CLightFixture>({4000, 0, 5800});
    const Network power(project, eSystemType::Lighting);
    const std::uint32_t cable = power.addRoute({{2000, 0, 5800}, {4000, 0, 5800}});
    power.join(cable, c_source, first);
    power.join(cable, c_target, second);
    const std::uint32_t slanted = power.addRoute({{0, 0, 2800}, {2000, 0, 5800}});
    power.join(slanted, c_source, below);
    power.join(slanted, c_target, first);
    for (const double factor : {2., 0.5}) {
        project.change<drawing::CLevel>(
            raised, [&](drawing::CLevel& level) { level.setElevation(level.getElevation() * factor); });
        const double height = factor > 1 ? 8800 : 5800;
        EXPECT_EQ(placeOf(below).z, 2800);
        EXPECT_EQ(placeOf(alone).z, height);
        EXPECT_EQ(placeOf(first).z, height);
        EXPECT_EQ(pathOf(cable), (Points{{2000, 0, height}, {4000, 0, height}}));
        EXPECT_EQ(pathOf(slanted), (Points{{0, 0, 2800}, {2000, 0, height}}));
    }
}

// As in a hall whose gallery gets another height.
TEST_F(MepMoves, LeaveLampsUnderACeilingThatStays)
{
    const std::uint32_t gallery = addLevel(4000), lamp = put<CLightFixture>({0, 0, 7300});
    addLevel(8000);
    project.change<drawing::CLevel>(gallery, [](drawing::CLevel& level) { level.setElevation(4400); });
    EXPECT_EQ(placeOf(lamp).z, 7300);
}

// One riser ends freely above its highest branch, one at it, and one is led to the highest point itself.
TEST_F(MepMoves, LetRisersGrowWithTheirBuilding)
{
    constexpr int storeys = 20;
    std::vector<std::uint32_t> levels;
    for (int i = 0; i < storeys; ++i)
        levels.push_back(addLevel(3000 * i));
    std::vector<std::uint32_t> risers;
    std::vector<std::pair<std::uint32_t, int>> branches; // with their storeys
    for (const double x : {0, 5000, 10000}) {
        const double top = 3000 * (storeys - 1) + 400;
        const bool isLed = x == 10000;
        const std::uint32_t riser =
            isLed ? water.addRoute({{x, 0, -800}, {x, 0, top}, {x + 900, 0, top}, {x + 900, 0, top + 600}})
                  : water.addRoute({{x, 0, -800}, {x, 0, x == 0 ? top + 500 : top}});
        risers.push_back(riser);
        if (isLed)
            joinToPoint(riser, c_target, levels.back());
        for (int i = 0; i < storeys - isLed; ++i) {
            const double z = 3000 * i + 400;
            branches.emplace_back(water.addRoute({{x, 0, z}, {x, 900, z}, {x, 900, z + 600}}), i);
            water.join(branches.back().first, c_source, riser, {});
            joinToPoint(branches.back().first, c_target, levels[i]);
        }
    }
    project.step([&](ITransaction& model) {
        for (int i = 0; i < storeys; ++i)
            static_cast<drawing::CLevel&>(*model.getForModify(levels[i])).setElevation(3200 * i);
    });
    for (const auto& [branch, storey] : branches)
        EXPECT_NEAR(pathOf(branch).front().z, 3200 * storey + 400, 1e-3) << storey;
    for (const std::uint32_t riser : risers)
        EXPECT_EQ(pathOf(riser).front().z, -800);
}

TEST_F(MepMoves, StretchRisersBetweenTheLevels)
{
    const auto connect = [&](std::uint32_t level, const Points& path) {
        const std::uint32_t route = water.addRoute(path);
        joinToPoint(route, c_source, level);
        return route;
    };
    addLevel(-3000);
    const std::uint32_t ground = addLevel(0), upper = addLevel(3000),
                        main = connect(upper,
                                       {{500, 0, 3900}, {500, 0, 3600}, {0, 0, 3600}, {0, 0, -2500}, {0, 5000, -2500}}),
                        high = connect(upper, {{900, 0, 3400}, {0, 0, 3400}}),
                        low = connect(ground, {{900, 0, 200}, {900, 0, -50}, {0, 0, -50}});
    for (const std::uint32_t branch : {high, low})
        water.join(branch, c_target, main, {});
    const auto setHeights = [&](double g, double u) {
        project.step([&](ITransaction& model) {
            shapeCast<drawing::CLevel>(model.getForModify(ground))->setElevation(g);
            shapeCast<drawing::CLevel>(model.getForModify(upper))->setElevation(u);
        });
        EXPECT_EQ(pathOf(main),
                  (Points{{500, 0, u + 900}, {500, 0, u + 600}, {0, 0, u + 600}, {0, 0, -2500}, {0, 5000, -2500}}));
        EXPECT_EQ(pathOf(high), (Points{{900, 0, u + 400}, {0, 0, u + 400}}));
        EXPECT_EQ(pathOf(low), (Points{{900, 0, g + 200}, {900, 0, g - 50}, {0, 0, g - 50}}));
    };
    setHeights(500, 4500);
    setHeights(500, 3200);
    setHeights(0, 3000);
}

// An attic may come down so far that its ducts, which lie in it, find no room above the valves of the storey below.
TEST_F(MepMoves, ComeBackWithAnAttic)
{
    addLevel(0);
    const std::uint32_t upper = addLevel(3000), attic = addLevel(6000),
                        duct = water.addRoute({{0, 0, 5800}, {0, 0, 6400}, {0, 2500, 6400}, {0, 2500, 10000}}),
                        branch = water.addRoute({{2500, 600, 5800}, {2500, 600, 6400}, {0, 600, 6400}});
    joinToPoint(duct, c_source, upper);
    joinToPoint(duct, c_target, attic);
    joinToPoint(branch, c_source, upper);
    water.join(branch, c_target, duct, {});
    const Points before = pathOf(duct), branchBefore = pathOf(branch);
    const auto lift = [&](double by) {
        project.change<drawing::CLevel>(attic,
                                        [&](drawing::CLevel& level) { level.setElevation(level.getElevation() + by); });
    };
    for (const double by : {-300, -650, -1500, 800}) {
        lift(by);
        EXPECT_EQ(pathOf(duct).front(), before.front()) << by;
        EXPECT_EQ(pathOf(duct).back(), MbCartPoint3D(0, 2500, 10000 + by)) << by;
        EXPECT_EQ(pathOf(branch).back().z, pathOf(duct)[1].z) << by;
        EXPECT_GT(pathOf(duct)[1].z, 5800) << by;
        lift(-by);
        EXPECT_EQ(pathOf(duct), before) << by;
        EXPECT_EQ(pathOf(branch), branchBefore) << by;
    }
}

TEST_F(MepMoves, FollowWhatMovesOnAStoreyThatIsRaised)
{
    addLevel(0);
    const std::uint32_t upper = addLevel(3000), route = water.addRoute({{0, 0, 400}, {0, 0, 3500}, {900, 0, 3500}}),
                        point = joinToPoint(route, c_target, upper);
    project.step([&](ITransaction& model) {
        shapeCast<drawing::CLevel>(model.getForModify(upper))->setElevation(3500);
        shapeCast<CRoutePoint>(model.getForModify(point))->setPosition({1200, 0, 600});
    });
    EXPECT_EQ(pathOf(route), (Points{{0, 0, 400}, {0, 0, 4100}, {1200, 0, 4100}}));
}

TEST_F(MepMoves, LeaveWhatHangsFreeAsItStands)
{
    const MbPlacement3D turned(MbVector3D(std::cos(0.5), std::sin(0.5), 0), MbVector3D::yAxis, {100, 200, 2500});
    const auto lamp = project.add<CLightFixture>([&](CLightFixture& object) { object.setPlacement(turned); });
    const auto valve = addValve(turned.GetOrigin(), turned.GetAxisX());
    for (const MbVector3D& by : {MbVector3D(), MbVector3D(10, 20, 30)}) {
        EXPECT_TRUE(project.move({lamp, valve}, by));
        EXPECT_EQ(project.get<CLightFixture>(lamp).getPlacement().GetAxisX(), turned.GetAxisX());
        EXPECT_EQ(project.get<CPipeAccessory>(valve).getPlacement().GetAxisX(), turned.GetAxisX());
    }
}

TEST_F(MepMoves, MountDevicesOnWhatTheyComeTo)
{
    struct Mounter final : activity::ITerminalMounter
    {
        std::optional<activity::TerminalMounting> mount(const MbCartPoint3D&) const override { return answer; }
        std::optional<activity::TerminalMounting> answer;
    } mounter;
    const aec::test::AllowingValidator validator;
    const auto wall = project.add<drawing::CWall>([](drawing::CWall& object) {
        object.setGlobalBaseline(aecmath::LineSegment({0, 0}, {5000, 0}));
    });
    const auto socket = put<CWiringAccessory>({1000, 0, 300}), wired = put<CWiringAccessory>({2000, 0, 300});
    const Network power(project, eSystemType::Lighting);
    power.join(power.addRoute({{2000, 0, 300}, {2000, 0, 2000}}), c_source, wired);
    const auto transaction = project.scene().createTransaction();
    const auto move = [&](std::uint32_t id, std::uint32_t deviceId) {
        EXPECT_TRUE(CShapesMover(validator, nullptr, &mounter).move({id}, {0, 0, 10}, *transaction));
        const auto& device = *shapeCast<CPlacementBasedShape>(transaction->get(deviceId));
        return std::pair(device.getOwnedIds(), device.getPlacement().GetAxisZ());
    };
    mounter.answer = {wall, -MbVector3D::yAxis};
    EXPECT_EQ(move(socket, socket), std::pair(CItemIdSet{wall}, -MbVector3D::yAxis));
    EXPECT_EQ(move(wired, wired), std::pair(CItemIdSet(), MbVector3D::zAxis)); // its cable holds it as it is
    mounter.answer.reset();
    EXPECT_EQ(move(wall, socket), std::pair(CItemIdSet{wall}, -MbVector3D::yAxis)); // its wall takes it along
    EXPECT_EQ(move(socket, socket), std::pair(CItemIdSet(), -MbVector3D::yAxis));
}

TEST_F(MepMoves, CopeWithRoutesThatHoldEachOther)
{
    const Points firstPath{{0, 0, 0}, {1000, 0, 0}, {1000, 1000, 0}};
    const Points secondPath{{500, 0, 0}, {500, -1000, 0}, {0, -1000, 0}, {0, 500, 0}};
    const std::uint32_t first = water.addRoute(firstPath), second = water.addRoute(secondPath);
    const auto radiator = put<CMepEquipment2>(firstPath.back());
    water.join(first, c_source, second);
    water.join(first, c_target, radiator);
    water.join(second, c_source, first);
    water.join(second, c_target, put<CMepEquipment2>(secondPath.back()));
    EXPECT_TRUE(project.move({radiator}, {0, 200, 0}));
    EXPECT_EQ(pathOf(first), (Points{{0, 0, 0}, {1000, 0, 0}, {1000, 1200, 0}}));
    EXPECT_EQ(pathOf(second), secondPath);

    EXPECT_TRUE(project.move(project.objects().getAllIds(), {10, 20, 30}));
    EXPECT_EQ(pathOf(first).front(), MbCartPoint3D(10, 20, 30));
    EXPECT_EQ(pathOf(second).front(), MbCartPoint3D(510, 20, 30));
}

TEST_F(MepMoves, LeaveWhatLostItsRouteAsItIs)
{
    const std::uint32_t route = connect({{0, 0, 0}, {1000, 0, 0}}), lost = connect({{0, 500, 0}, {1000, 500, 0}});
    const std::uint32_t pipe = water.addSegment<CMepPipe>(lost);
    const std::uint32_t boiler = project.get<CMepRoute>(route).getSourceId(),
                        pump = project.get<CMepRoute>(lost).getSourceId();
    project.edit([&](ITransaction& model) {
        model.remove(lost);
        model.remove(project.get<CMepRoute>(route).getTargetId());
    });

    EXPECT_TRUE(project.move({boiler, pump, pipe}, {0, 0, 300}));
    EXPECT_EQ(placeOf(pump), MbCartPoint3D(0, 500, 300));
    EXPECT_EQ(project.get<CMepPipe>(pipe).getRouteId(), lost);
    EXPECT_EQ(pathOf(route), (Points{{0, 0, 300}, {1000, 0, 300}})); // nothing holds its other end any more
}

TEST_F(MepMoves, PutFittingsThatLostTheirRouteOntoOthers)
{
    const std::uint32_t lost = water.addRoute({{0, 0, 0}, {4000, 0, 0}}),
                        other = water.addRoute({{0, 500, 0}, {4000, 500, 0}});
    const std::uint32_t valve = addValve({1500, 0, 0}, MbVector3D::xAxis, {lost});
    const std::uint32_t lostPipe = water.addSegment<CMepPipe>(lost, Network::c_end, valve);
    water.addSegment<CMepPipe>(other);
    project.edit([&](ITransaction& model) { model.remove(lost); });

    EXPECT_TRUE(project.move({valve}, {0, 500, 0}));
    EXPECT_EQ(project.get<CPipeAccessory>(valve).getRouteIds(), CItemIdSet{other});
    EXPECT_EQ(CRouteContents(project.objects()).getFlowSegments({other}).size(), 2u);
    EXPECT_EQ(project.get<CMepPipe>(lostPipe).getRouteId(), lost);
}
