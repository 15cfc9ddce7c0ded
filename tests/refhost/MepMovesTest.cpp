/*
 * Checks how pipes, ducts, cables and the fittings on them follow when something they hang on is
 * moved, changed or removed. A test lays routes between points, joins their ends to equipment or
 * to other routes, puts fittings and pipe pieces on them, makes one change, then reads paths,
 * places and related ids back. A move that returns true may still have shifted nothing, because
 * only the part that the routes can follow is carried out; false means that the move was refused
 * and the model kept. Changes made through a bare edit call updateAfterChange themselves where
 * routes and pieces must be brought up to date. Rows of a table share one project, so what a row
 * lays stays there for the next one unless it is removed.
 */
#include "refhost/MepMoves.h"
#include "hostapi/IConnectorsProvider.h"
#include "hostapi/ITerminalMounter.h"
#include "kernel/Line3D.h"
#include "model/AllowingValidator.h"
#include "model/activities/AfterChange.h"
#include "model/activities/ShapesMover.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Beam.h"
#include "model/elements/Wall.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/FlowSegmentAxis.h"
#include "model/mep/MovesWithRoutes.h"
#include "model/mep/NearbyRouteSegmentsGetter.h"
#include "model/mep/RouteBasedShapeOperations.h"
#include "model/mep/RouteBasedShapePlacer.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/mepstyles/AirAccessoryStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"

#include <gmock/gmock.h>

using namespace aec;
using namespace refhost::test;
using refhost::Network;

// A run keeps its direction when its end is moved, so each part of the move must be taken up by a
// run that lies along it. In the first row, 500 along X shortens the first run, and 300 along Y
// shifts that run and shortens the second from 1000 to 700.
TEST_F(MepMoves, LetRoutesFollowWhereTheirSegmentsCan)
{
    const struct
    {
        const char* name;
        Points path;
        // In space, three runs along Z, X and Y take up a move in any direction: 300 shortens the
        // riser to 200, 100 the run along X to 900, and 200 the last one to 800. With two level
        // runs nothing can take up a height, so that row expects no change at all.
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
        // The directions left open by the route must already yield the part of the move that is
        // later carried out, for example (30, 0, 0) out of (30, 40, 50) on a straight pipe along
        // X.
        EXPECT_EQ(getMoveVectors(first, project.objects()).project(row.move), row.result.front() - row.path.front());
        // True is expected even in the row where the object cannot go anywhere: a move that is cut
        // down to nothing doesn't count as a failure.
        EXPECT_TRUE(project.move({first}, row.move));
        EXPECT_EQ(pathOf(route), row.result);
        EXPECT_EQ(placeOf(first), row.result.front());
    }
}

// As in a turned building, whose corners are rounded.
TEST_F(MepMoves, LeadAlongPipesThatAreALittleAskew)
{
    // Both pipes hold the same two objects, and their directions differ by 0.02 in 1000. Taken
    // strictly, two directions span a plane and would let the radiator go 30 aside; they have to
    // count as one.
    const std::uint32_t radiator = put<CMepEquipment2>({}), boiler = put<CMepEquipment2>({1000, 0, 0});
    for (const Points& path : {Points{{0, 0, 0}, {1000, 0.02, 0}}, {{0, 100, 0}, {1000, 100, 0}}}) {
        const std::uint32_t pipe = water.addRoute(path);
        water.join(pipe, c_source, radiator);
        water.join(pipe, c_target, boiler);
    }
    EXPECT_TRUE(project.move({radiator}, {50, 30, 0}));
    // Of (50, 30, 0) only the 50 along the pipes is left. The tolerance leaves room for the slight
    // slant of the first pipe.
    EXPECT_LT(placeOf(radiator).DistanceToPoint({50, 0, 0}), 0.01);
}

TEST_F(MepMoves, TakeBranchesAndFittingsAlong)
{
    // The first leg runs along Y and the second along X, so moving the boiler by (400, 100) shifts
    // the whole first leg to X = 400 and takes 400 off the second, while the far end stays.
    const std::uint32_t main = connect({{0, 0, 0}, {0, 2000, 0}, {9000, 2000, 0}});
    // The branch starts on the first leg and runs off along X, so it can follow that leg sideways
    // just by growing from 3000 to 3400.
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
    // A valve goes aside with its run but not along it: 400 in X is taken over, the boiler's 100
    // in Y is not. The far valve sits on the second leg, whose line doesn't change, and so keeps
    // its place.
    EXPECT_EQ(placeOf(onLeg), MbCartPoint3D(400, 500, 0));
    EXPECT_EQ(placeOf(tee), MbCartPoint3D(400, 1000, 0));
    EXPECT_EQ(placeOf(far), MbCartPoint3D(5000, 2000, 0));

    // The boiler stands at Y = 100 by now, so another 400 would bring it to Y = 500, right where
    // the first valve sits. The whole move is refused, and neither the path nor the boiler may be
    // left half moved.
    EXPECT_FALSE(project.move({boiler}, {0, 400, 0})); // no room for the valve
    EXPECT_EQ(pathOf(main).front(), MbCartPoint3D(400, 100, 0));
    EXPECT_EQ(placeOf(boiler), MbCartPoint3D(400, 100, 0));
}

// The move passes through two ties: the wall takes the socket along because the socket names it in
// its owned ids, and the socket then pulls the end of the cable that is joined to it.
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
    // The cable's first run is vertical and is shifted as a whole; the run along Y behind it takes
    // up the 700 and shrinks from 5000 to 4300. From the third point on nothing changes, so the
    // board is not touched.
    EXPECT_EQ(
        pathOf(cable),
        (Points{{1000, 700, 300}, {1000, 700, 2500}, {1000, 5000, 2500}, {4000, 5000, 2500}, {4000, 5000, 1500}}));
}

// No move is made here: the socket has to follow from changes to the wall or its level alone,
// keeping its side of the wall, its place along it and its height above the level.
TEST_F(MepMoves, KeepDevicesOnWallsThatAreChanged)
{
    const auto level = project.add<drawing::CLevel>([](drawing::CLevel&) {});
    const auto wall = project.add<drawing::CWall>([&](drawing::CWall& object) {
        object.setLevelId(level);
        object.setThickness(200);
        object.setGlobalBaseline(aecmath::LineSegment({0, 0}, {5000, 0}));
    });
    // The baseline lies in the middle of a wall 200 thick, so Y = -100 is on its face. At a
    // thickness of 400 that face is at -200, and with the baseline at Y = 500 it is at 500 - 200 =
    // 300.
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
    // The baseline now runs the other way and is longer. Measured from its start, or by its left
    // and right side, the socket would jump; it must stay at X = 1000 and on the same face.
    EXPECT_EQ(draw({5000, 500}, {-900, 500}), MbCartPoint3D(1000, 300, 300));
    // The wall belongs to this level, so raising the level by 1000 takes the socket from 300 to
    // 1300 through the wall.
    project.change<drawing::CLevel>(level, [](drawing::CLevel& storey) { storey.setElevation(1000); });
    EXPECT_EQ(placeOf(socket), MbCartPoint3D(1000, 300, 1300));
}

// In a turned building, on whole millimetres.
TEST_F(MepMoves, KeepLampsUnderBeamsThatAreMadeLonger)
{
    const MbCartPoint3D end(4000, 3000, 2800);
    const auto beam = project.add<drawing::CBeam>([&](drawing::CBeam& object) {
        object.setBaseline3D(new MbLineSegment3D({0, 0, 2800}, end));
    });
    const auto lamp = put<CLightFixture>({2000, 1500, 2800});
    project.change<CLightFixture>(lamp, [&](CLightFixture& device) { device.setOwnedIds({beam}); });
    // The beam is 5000 long and the lamp hangs at its middle. Going on in the same direction, the
    // new start would be (-400, -300); rounding to -401 turns the axis by a hair. The lamp must
    // neither slide to the new middle nor count as being off the beam.
    project.change<drawing::CBeam>(beam, [&](drawing::CBeam& object) {
        object.setBaseline3D(new MbLineSegment3D({-401, -300, 2800}, end));
    });
    // The tolerance of 1 allows for the slight turn of the axis, while a lamp that kept to the
    // middle would be some 250 away.
    EXPECT_TRUE(placeOf(lamp).IsSame({2000, 1500, 2800}, 1));
}

// A fitting without a route is caught by one when it is moved onto it, provided that the route
// carries the right kind of system, and is let go again when it is moved off.
TEST_F(MepMoves, PutLooseFittingsOntoRoutes)
{
    const std::uint32_t route = water.addRoute({{0, 0, 0}, {0, 5000, 0}});
    Network(project, eSystemType::SupplyAir).addRoute({{2000, 0, 0}, {2000, 5000, 0}});
    // The slanted axis shows whether the valve was turned: it must stay as it is on the duct and
    // be lined up with the pipe once the valve is attached.
    const MbVector3D aslant(std::cos(0.5), std::sin(0.5), 0);
    const std::uint32_t valve = addValve({-500, 1000, 0}, aslant);
    const auto stateOf = [&] {
        return std::pair(project.get<CPipeAccessory>(valve).getRoutePlacement(),
                         project.get<CPipeAccessory>(valve).getRouteIds());
    };

    EXPECT_TRUE(project.move({valve}, {2500, 0, 0})); // onto a duct
    EXPECT_EQ(stateOf(), std::pair(eRoutePlacement::None, CItemIdSet()));
    EXPECT_EQ(project.get<CPipeAccessory>(valve).getPlacement().GetAxisX(), aslant);

    // From X = 2000 on the duct back to X = 0, which is on the water route. Only now do route id,
    // placement and direction change together.
    EXPECT_TRUE(project.move({valve}, {-2000, 0, 0}));
    EXPECT_EQ(stateOf(), std::pair(eRoutePlacement::Attached, CItemIdSet{route}));
    EXPECT_TRUE(project.get<CPipeAccessory>(valve).getPlacement().GetAxisX().Colinear(MbVector3D::yAxis));
    EXPECT_EQ(placeOf(valve), MbCartPoint3D(0, 1000, 0));

    EXPECT_TRUE(project.move({valve}, {0, 0, 100}));
    EXPECT_EQ(stateOf(), std::pair(eRoutePlacement::None, CItemIdSet()));
}

// A pipe piece that is moved onto another route is taken over by it, with that route's fittings as
// its neighbours, instead of dragging its old route along.
TEST_F(MepMoves, LeadPipesToOtherRoutes)
{
    const std::uint32_t first = water.addRoute({{0, 0, 0}, {4000, 0, 0}}),
                        second = connect({{0, 500, 0}, {4000, 500, 0}}); // which stays
    const std::uint32_t valve = addValve({1000, 500, 0}, MbVector3D::xAxis, {second});
    const std::uint32_t pipe = water.addSegment<CMepPipe>(first);
    EXPECT_TRUE(project.move({pipe}, {0, 500, 0}));
    // The piece ran the whole length of its first route. On the second one there is a valve at X =
    // 1000, so besides the route the piece must now name that valve as its end.
    EXPECT_EQ(project.get<CMepPipe>(pipe).getRelatedIds(), (CItemIdSet{second, valve}));
    EXPECT_TRUE(project.move({pipe}, {0, 500, 0})); // no route is there, and its own can't follow
    EXPECT_EQ(project.get<CMepPipe>(pipe).getRelatedIds(), (CItemIdSet{second, valve}));
}

// The pieces between fittings must be fitted again after a fitting has moved. The valve is 60 long
// here, 30 to either side of its centre, so one at 2000 leaves a gap from 1970 to 2030.
TEST_F(MepMoves, FitPipesToMovedFittings)
{
    // The limit lies between the third and the fourth row. Moved by 440, the valve ends at 1940 +
    // 30 = 1970, right where the next one begins, and the piece between them vanishes. Moved by
    // 450 it would reach 1980 and overlap by 10, so it stays at 1500. Moved past or off, it leaves
    // one joined piece behind, from 0 to 1970.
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
        // With a fall of 0.02 a point at X = 1500 lies 30 lower than the start. The moves of the
        // rows stay level, so 300 along X ends 6 above or beside the sloping axis, and the valve
        // must still be kept on the route.
        const auto at = [&](double x, double y) { return MbCartPoint3D(x, y, -fall * x); };
        const MbVector3D along(1, 0, -fall);
        const std::uint32_t first = water.addRoute({at(0, 0), at(4000, 0)}),
                            second = water.addRoute({at(0, 500), at(4000, 500)});
        const std::uint32_t valve = addValve(at(1500, 0), along, {first}), next = addValve(at(2000, 0), along, {first});
        // The pieces run from the start of the route to the valve, from valve to valve, and from
        // the last valve to the end.
        water.addSegment<CMepPipe>(first, Network::c_end, valve);
        water.addSegment<CMepPipe>(first, valve, next);
        water.addSegment<CMepPipe>(first, next);
        water.addSegment<CMepPipe>(second);
        const auto getPipes = [&](std::uint32_t route) {
            std::vector<std::pair<double, double>> pipes;
            for (const std::uint32_t id : CRouteContents(project.objects()).getFlowSegments({route})) {
                const auto ends = getFlowSegmentPortPlacements(project.get<CMepPipe>(id), project.objects());
                // On a drain, half a valve measures slightly less than 30 in X, so the ends are
                // rounded to compare with the same numbers as on the level. Sorting makes the
                // result independent of the order of ids.
                pipes.emplace_back(std::round(ends[0].GetOrigin().x), std::round(ends[1].GetOrigin().x));
            }
            std::ranges::sort(pipes);
            return pipes;
        };
        EXPECT_TRUE(project.move({valve}, row.move));
        EXPECT_EQ(getPipes(first), row.pipes);
        EXPECT_EQ(getPipes(second), row.otherPipes);

        // The way back is taken from where the valve really is, since in one row it did not move
        // at all. After it, pieces that were joined or cut must be as they were at first, on both
        // routes.
        EXPECT_TRUE(project.move({valve}, at(1500, 0) - placeOf(valve)));
        EXPECT_EQ(getPipes(first), (std::vector<std::pair<double, double>>{{0, 1470}, {1530, 1970}, {2030, 4000}}));
        EXPECT_EQ(getPipes(second), (std::vector<std::pair<double, double>>{{0, 4000}}));
        // The next row lays its routes in the same place, and a valve that is moved there must not
        // find those of this row.
        project.edit([&](ITransaction& model) {
            for (const std::uint32_t id : {first, second, valve, next})
                model.remove(id);
        });
    };
    for (const auto& row : cases)
        for (const double fall : {0., 0.02})
            check(row, fall);
}

// Here the placement is set directly instead of by a move, so the pieces have to be fitted from
// the changed valve alone, and a place that is not possible has to be undone afterwards.
TEST_F(MepMoves, FitPipesToChangedFittings)
{
    const struct
    {
        const char* name;
        MbCartPoint3D point;
        // At 1200 the valve leaves 1200 - 30 = 1170 before it, 1970 - 1230 = 740 up to the next
        // and 3000 - 2030 = 970 behind that. At 1970 it would lie in the next valve, so the
        // lengths are those for its old place at 1000. Off the route, two pieces remain.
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
        // Pieces without an axis are left out, so a piece that has lost its extent shows up as a
        // missing length.
        for (const std::uint32_t id : CRouteContents(project.objects()).getFlowSegments({route}))
            if (const auto axis = getFlowSegmentAxis(project.get<CMepPipe>(id), project.objects()))
                pipes.push_back(axis->GetMetricLength());
        EXPECT_THAT(pipes, testing::UnorderedPointwise(testing::DoubleNear(1e-6), row.pipes));
    }
}

// Whichever way a damper leaves its route, the two ducts it parted become one that runs through,
// without an end item.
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
                // Nothing is named as changed: that the damper is gone has to be found out from
                // the transaction itself.
                updateAfterChange({}, *project.getServices().connectorsProvider, model);
            });
        },
        [&](std::uint32_t damper) { // into an assembly with a branch
            const std::uint32_t branch = air.addRoute({{1500, 0, 0}, {1500, 900, 0}});
            // The damper has to sit on both routes before it goes into the assembly together with
            // the branch; the main route then keeps a single duct although the damper still
            // exists.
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
        // The duct that leads up to the damper is the one that must remain, while the one that
        // starts at the damper is given up.
        const std::uint32_t duct = air.addSegment<CAirDuct>(route, Network::c_end, damper);
        leave(damper);
        EXPECT_EQ(CRouteContents(project.objects()).getFlowSegments({route}), CItemIdSet{duct});
        EXPECT_FALSE(project.get<CAirDuct>(duct).hasEndItem());
    }
}

// Some fittings are tied to a point and not just to a route: a tee to where its branch starts, and
// a valve to the port that it touches.
TEST_F(MepMoves, KeepFittingsWhereTheyJoinRoutesAndEquipment)
{
    const std::uint32_t main = connect({{0, 0, 0}, {4000, 0, 0}}),
                        branch = water.addRoute({{2000, 0, 0}, {2000, 900, 0}});
    water.join(branch, c_source, main, {});
    const std::uint32_t tee = water.add<CPipeComponent>({main, branch}, {2000, 0, 0}, 1),
                        valve = addValve({30, 0, 0}, MbVector3D::xAxis, {main});
    // The move counts as done although the tee stays: sliding along the main pipe alone would part
    // it from its branch at X = 2000. Setting its placement directly must come to the same result.
    EXPECT_TRUE(project.move({tee}, {100, 0, 0})); // the branch would hang in the air
    EXPECT_EQ(placeOf(tee), MbCartPoint3D(2000, 0, 0));
    project.change<CPipeComponent>(tee, [](CPipeComponent& changed) {
        changed.setPlacement(MbPlacement3D({2100, 0, 0}));
    });
    EXPECT_EQ(placeOf(tee), MbCartPoint3D(2000, 0, 0));

    EXPECT_TRUE(project.move({project.get<CMepRoute>(main).getSourceId()}, {-200, 0, 0}));
    // The valve is 30 from the source, which is half its length, so it touches the port. It keeps
    // those 30 when the source goes to -200, unlike a valve further along, which would keep its
    // place.
    EXPECT_EQ(placeOf(valve), MbCartPoint3D(-170, 0, 0)); // it sits at the port
}

// Moving a pipe piece pulls the run it lies on, and the neighbouring runs and the branch have to
// make up for it by changing their length.
TEST_F(MepMoves, PullRunsAside)
{
    const std::uint32_t route = connect({{0, 0, 0}, {0, 1000, 0}, {3000, 1000, 0}, {3000, 0, 0}}),
                        branch = water.addRoute({{2000, 1000, 0}, {2000, 3000, 0}});
    water.join(branch, c_source, route, {});
    water.join(branch, c_target, put<CMepEquipment2>({2000, 3000, 0}));
    const std::uint32_t valve = addValve({1000, 1000, 0}, MbVector3D::xAxis, {route}),
                        pipe = water.addSegment<CMepPipe>(route, valve);
    water.addSegment<CMepPipe>(route, Network::c_end, valve);

    // The neighbours run along Y, so only the 200 in Y is left of the move: the 500 would push the
    // run along itself, and no run can take up the 100 in height.
    EXPECT_TRUE(project.move({pipe}, {500, 200, 100})); // aside is all that its neighbours can follow
    EXPECT_EQ(pathOf(route), (Points{{0, 0, 0}, {0, 1200, 0}, {3000, 1200, 0}, {3000, 0, 0}}));
    EXPECT_EQ(pathOf(branch), (Points{{2000, 1200, 0}, {2000, 3000, 0}}));
    EXPECT_EQ(placeOf(valve), MbCartPoint3D(1000, 1200, 0));
    EXPECT_EQ(project.get<CMepPipe>(pipe).getRelatedIds(), (CItemIdSet{route, valve}));

    // The route, a piece of it and a valve on it all ask for the same run. It goes from 1200 to
    // 900; adding up the three moves would bring it to 300.
    EXPECT_TRUE(project.move({route, pipe, valve}, {0, -300, 0})); // once, whatever lies on it
    EXPECT_EQ(pathOf(route)[1], MbCartPoint3D(0, 900, 0));
    EXPECT_EQ(placeOf(valve), MbCartPoint3D(1000, 900, 0));
    EXPECT_TRUE(project.move({route}, {0, 0, 500}));
    EXPECT_EQ(pathOf(route)[1], MbCartPoint3D(0, 900, 0));

    // The long run falls by 60 over 3000. Shifted strictly by 500 along X, its sloping line would
    // come to lie 10 higher, and the upright runs beside it could follow that. Such a move has to
    // count as one along the run, and the path must stay.
    const Points drain{{0, 0, 5500}, {0, 0, 5000}, {3000, 0, 4940}, {3000, 0, 4000}};
    const std::uint32_t falling = connect(drain);
    EXPECT_TRUE(project.move({water.addSegment<CMepPipe>(falling)}, {500, 0, 0})); // along itself, if seen in plan
    EXPECT_EQ(pathOf(falling), drain);
}

// Calls pullRuns and changeRoutes directly, one run at a time, to show how the hold at either end
// and the directions of the neighbours limit the move.
TEST_F(MepMoves, PullAnyRun)
{
    // From equipment to equipment, unless a free end or one on the main pipe is asked for.
    const struct
    {
        const char* name;
        Points path;
        bool isFree, isBranch;
        // Counted from 0, so that 1 is the run between the second and the third point.
        std::size_t run;
        MbVector3D move;
        // Left empty where the path must stay. Between slanted runs at 45 degrees, pulling by 100
        // takes 100 off each side: 600 shrinks to 400. At 300 nothing would be left, so a pull by
        // 400 is not carried out.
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
    // It reaches from X = -1000 to 1000 and passes through the start of each path. A branch may
    // slide along it by 50, but not rise by 30; at 1200 it would be beyond the end of this pipe
    // and beyond its own corner at 900.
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
        // An empty result is fine and means that there is nothing to change, but a result that is
        // given must also be accepted.
        project.edit([&](ITransaction& model) { EXPECT_TRUE(!pulled || changeRoutes(*pulled, model)); });
        EXPECT_EQ(pathOf(route), row.result.empty() ? row.path : row.result);
    }
}

// The path is replaced as a whole, so nothing tells how far each run was moved. Valve, tee, branch
// and pieces must be led to the run of the new path that corresponds to their old one.
TEST_F(MepMoves, FollowARouteThatIsDrawnAnew)
{
    const struct
    {
        const char* name;
        Points path;
        // A valve is not simply put on the nearest point. With a run pulled far aside, (0, 400) is
        // only 100 away from its old place (0, 500), yet it belongs at (300, 500). If the new path
        // starts at Y = 800, past the valve, the valve stays where it was.
        MbCartPoint3D valve;  // on its first run
        MbCartPoint3D branch; // where it ends on the second one
        // The valve and the tee cut the route into three pieces. Once the valve is off the route,
        // the two pieces beside it become one, which leaves two.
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
            // A second route is laid just to get a path object from the points of the row; it
            // stays in the project, beside the route that is checked.
            changed.setPath(findRoute(project.objects(), water.addRoute(row.path))->getPath());
        });
        EXPECT_EQ(pathOf(route), row.path);
        EXPECT_EQ(placeOf(valve), row.valve);
        EXPECT_EQ(placeOf(tee), row.branch);
        EXPECT_EQ(pathOf(branch).front(), row.branch);
        const CItemIdSet pipes = CRouteContents(project.objects()).getFlowSegments({route});
        EXPECT_EQ(pipes.size(), row.pipes);
        // The count alone would also hold for pieces whose ends no longer fit the route, so each
        // must still yield an axis.
        for (const std::uint32_t pipe : pipes)
            EXPECT_TRUE(getFlowSegmentAxis(project.get<CMepPipe>(pipe), project.objects()));
    }
}

// The middle run shrinks from 300..900 to 400..800 while it is pulled. Keeping its 300 from the
// start of the run, the valve would slide to 700; it has to stay at 600.
TEST_F(MepMoves, LeaveFittingsInTheMiddleOfRunsThatShrink)
{
    const std::uint32_t route = connect({{0, 0, 0}, {300, 300, 0}, {900, 300, 0}, {1200, 0, 0}});
    const std::uint32_t valve = addValve({600, 300, 0}, MbVector3D::xAxis, {route});
    EXPECT_TRUE(project.move({route}, {0, 100, 0}));
    EXPECT_EQ(pathOf(route)[1], MbCartPoint3D(400, 400, 0));
    EXPECT_EQ(placeOf(valve), MbCartPoint3D(600, 400, 0));
}

// Two pieces are pulled by one vector, and each route takes the part across its own run: the main
// pipe 200 along Y, the branch 100 along X.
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
    // The tee has to be where both shifted runs meet, which takes up both parts of the move. The
    // branch's last run makes up for the 100 by shrinking from 500 to 400.
    EXPECT_EQ(placeOf(tee), MbCartPoint3D(2100, 1200, 0));
}

// One long piece is cut by each new fitting, whether by a direct call, by copying a fitting or by
// the update after a change.
TEST_F(MepMoves, CutPipesAtNewFittings)
{
    const std::uint32_t route = water.addRoute({{0, 0, 0}, {4000, 0, 0}});
    const std::uint32_t pipe = water.addSegment<CMepPipe>(route);
    std::uint32_t valve = 0;
    // The valve at 0.005 must not cut off a sliver of pipe before it; instead it becomes the start
    // item of the first piece.
    for (const double x : {1000., 3000., 0.005}) { // the last one at the end, but for rounding
        valve = addValve({x, 0, 0}, MbVector3D::xAxis, {route});
        project.edit([&](ITransaction& model) { splitFlowSegmentsAtShape(valve, model); });
    }
    // The last valve added stands at 0.005, so its copy comes to about 2000 and has to cut the
    // piece between 1000 and 3000 without a further call.
    project.copy({valve}, {2000, 0, 0});
    valve = addValve({2500, 0, 0}, MbVector3D::xAxis, {route});
    project.edit(
        [&](ITransaction& model) { updateAfterChange({valve}, *project.getServices().connectorsProvider, model); });
    std::vector<std::uint32_t> starts;
    for (const std::uint32_t id : project.objects().getIdsByType(CMepPipe::c_typeCode))
        starts.push_back(std::uint32_t(placeOf(project.get<CMepPipe>(id).getStartItemId()).x));
    EXPECT_THAT(starts, testing::UnorderedElementsAre(0, 1000, 2000, 2500, 3000));
    // The first piece keeps the id of the pipe that was cut, and the pieces behind it are the new
    // ones.
    EXPECT_EQ(placeOf(project.get<CMepPipe>(pipe).getEndItemId()).x, 1000);
}

// Start and end of the path are the same point, and the valve sits right there, so the piece has
// the same fitting at both ends. It must run the long way round and not shrink to nothing.
TEST_F(MepMoves, RunAllRoundARingThatClosesInAFitting)
{
    const std::uint32_t ring =
        water.addRoute({{0, 0, 0}, {0, 2000, 0}, {4000, 2000, 0}, {4000, -1000, 0}, {0, -1000, 0}, {0, 0, 0}});
    water.addSegment<CMepPipe>(ring);
    const std::uint32_t valve = addValve({0, 0, 0}, MbVector3D::yAxis, {ring});
    project.edit([&](ITransaction& model) { splitFlowSegmentsAtShape(valve, model); });
    double length = 0;
    for (const CMepPipe* piece : project.getAll<CMepPipe>())
        length += getRoutedFlowSegmentAxis(*piece, project.objects()).curve->GetMetricLength();
    // The sides add up to 2000 + 4000 + 3000 + 4000 + 1000 = 14000. The tolerance leaves room for
    // the length that the valve itself takes up.
    EXPECT_NEAR(length, 14000, 100);
}

// At first the valve is at the very start of the route, with a single piece behind it. The new
// path begins 1000 earlier, so a second piece is needed to fill the stretch up to the valve.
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

// Follows the way from a point to a placement: collect the route segments near it, try which ports
// of a shape fit them, and get the placements in which it can sit there.
TEST_F(MepMoves, FindTheWaysToSitOnRoutes)
{
    const std::uint32_t main = water.addRoute({{0, 0, 0}, {4000, 0, 0}, {4000, 0, 3000}, {4000, 9000, 3000}});
    const std::uint32_t branch = water.addRoute({{2000, 0, 0}, {2000, 2000, 0}});
    water.join(branch, c_source, main);
    const IObjectProvider& objects = project.objects();
    // The point lies in the middle of the first run, where the branch starts, so the run counts as
    // two segments and the branch as the third. The riser at X = 4000 is 2000 away and is found
    // only with the larger radius; the top run is about 3600 away and stays out.
    const auto segments = getNearbyRouteSegments(objects, main, {2000, 0, 0}, 100);
    ASSERT_EQ(segments.size(), 3u);
    EXPECT_EQ(segments[2].routeId, branch);
    EXPECT_EQ(segments[2].end, MbCartPoint3D(2000, 2000, 0));
    EXPECT_EQ(getNearbyRouteSegments(objects, main, {2000, 0, 0}, 2500).size(), 4u);
    EXPECT_EQ(getNearbyRouteSegments(objects, branch, {2000, 2000, 0}, 0).size(), 1u);

    // A tee has two ports in line and one aside: only the branch takes the third.
    const std::vector<MbPlacement3D> tee{
        {{50, 0, 0}, MbVector3D::xAxis}, {{-50, 0, 0}, -MbVector3D::xAxis}, {{0, 0, 50}, MbVector3D::zAxis}};
    // The two ports in line can take the main pipe either way round, which gives two placements.
    // In both, the third port points along the branch.
    const auto found = computeRouteBasedShapePlacements(tee, segments, {2000, 0, 0});
    ASSERT_EQ(found.size(), 2u);
    for (const ShapePlacementCandidate& candidate : found) {
        EXPECT_EQ(candidate.segments, (std::set<std::size_t>{0, 1, 2}));
        EXPECT_EQ(candidate.placement.GetAxisZ(), MbVector3D::yAxis);
    }
    // Without ports there is nothing to match, and each of the three segments yields a placement.
    EXPECT_EQ(computeRouteBasedShapePlacements({}, segments, {2000, 0, 0}).size(), 3u);

    // On the riser a valve faces the run before it.
    const std::uint32_t valve = addValve({4000, 0, 1500}, MbVector3D::zAxis, {main});
    // A direction along Z leaves the turn about it open, so it is taken from the run before, which
    // arrives along X. An id that belongs to no route gives no candidates.
    const auto ways = getPlacementCandidates({4000, 0, 1500}, project.get<CPipeAccessory>(valve), main, objects);
    ASSERT_FALSE(ways.empty());
    EXPECT_TRUE(ways[0].placement.GetAxisX().Colinear(MbVector3D::zAxis));
    EXPECT_TRUE(ways[0].placement.GetAxisZ().Colinear(MbVector3D::xAxis));
    EXPECT_TRUE(getPlacementCandidates({2000, 0, 0}, project.get<CPipeAccessory>(valve), 4711, objects).empty());
}

TEST_F(MepMoves, DontTurnPipesBackIntoEquipment)
{
    const Points path{{0, 0, 0}, {1000, 0, 0}, {1000, 1000, 0}, {3000, 1000, 0}};
    // The second route leaves out the last point, so it ends after the run along Y and nothing
    // holds it there.
    const std::uint32_t held = connect(path), loose = water.addRoute({path.begin(), path.end() - 1});
    const auto boiler = put<CMepEquipment2>(path.front());
    water.join(loose, c_source, boiler);
    // Both ends are held, and the first run is only 1000 long: at 1500 the source would be past
    // the corner and the run would have to turn back.
    EXPECT_FALSE(project.move({project.get<CMepRoute>(held).getSourceId()}, {1500, 0, 0}));
    EXPECT_EQ(pathOf(held), path);

    // The free end gives way, and the first piece still knows where it leads.
    EXPECT_TRUE(project.move({boiler}, {1500, 0, 0}));
    // A stub of 0.01 remains, which keeps the direction of the first run. The run behind it is
    // pushed along, as its end is free. On the way back the stub simply grows, and the corner
    // stays at 1500.01.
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
    // The first run has shrunk to nothing. The start keeps its id 0, the corner with id 1 is
    // dropped, and the ids behind it are not renumbered.
    EXPECT_THAT(project.get<CMepRoute>(toPoint).getRoutePath().pointIds, testing::ElementsAre(0, 2, 3));
}

// Turning equipment moves its ports though its origin stays, so the end of a route has to be led
// to where the port is now.
TEST_F(MepMoves, BringRoutesBackToTurnedPorts)
{
    auto& styles = project.styles().getStyles<CMepEquipment2Style>();
    styles.addStyles({{7, CMepEquipment2Style(eMepEquipment2Category::Radiator)}});
    const auto radiator = project.add<CMepEquipment2>([](CMepEquipment2& object) { object.setStyleId(7); });
    const IConnectorsProvider& connectors = *project.getServices().connectorsProvider;
    // The placement of a connector is relative to its object; the object's matrix, which takes in
    // the altitude, brings it into the space of the routes. The model is passed in so that the
    // port can be read anew after the change.
    const auto portOf = [&](const IObjectProvider& objects) {
        const IModelObject& object = *objects.get(radiator);
        return connectors.getConnectors(object).at(0).placement.GetOrigin() *
               CAltitudeGetter(objects).getMatrix(object);
    };
    const MbCartPoint3D port = portOf(project.objects());
    // The runs go along Z, Y and X, so they can take up any shift of the start while the other end
    // stays.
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
    // If the port had stayed in place, the next check would prove nothing.
    EXPECT_FALSE(turned.IsSame(port, 1));
    EXPECT_EQ(pathOf(route).front(), turned);
    EXPECT_EQ(pathOf(route).back(), port + MbVector3D(4000, 3000, 2000));
}

// Neither object is tied to a route or to anything that carries it, so a move must not line it up
// with an axis, not even a move by nothing.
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

// Checks when a moved device is given a new carrier and direction by the mounter, and when it
// keeps what it has.
TEST_F(MepMoves, MountDevicesOnWhatTheyComeTo)
{
    // Stands in for the search for a surface: it gives the same answer for every point, and the
    // test sets that answer before each move.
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
    // All moves go through this one transaction, so each step starts from what the one before it
    // has left.
    const auto transaction = project.scene().createTransaction();
    const auto move = [&](std::uint32_t id, std::uint32_t deviceId) {
        EXPECT_TRUE(CShapesMover(validator, nullptr, &mounter).move({id}, {0, 0, 10}, *transaction));
        // The device is read separately from what is moved, since one step moves the wall and then
        // looks at the socket.
        const auto& device = *shapeCast<CPlacementBasedShape>(transaction->get(deviceId));
        return std::pair(device.getOwnedIds(), device.getPlacement().GetAxisZ());
    };
    mounter.answer = {wall, -MbVector3D::yAxis};
    EXPECT_EQ(move(socket, socket), std::pair(CItemIdSet{wall}, -MbVector3D::yAxis));
    EXPECT_EQ(move(wired, wired), std::pair(CItemIdSet(), MbVector3D::zAxis)); // its cable holds it as it is
    mounter.answer.reset();
    EXPECT_EQ(move(wall, socket), std::pair(CItemIdSet{wall}, -MbVector3D::yAxis)); // its wall takes it along
    // With no answer the socket is let go by its wall but keeps the direction it got from it.
    EXPECT_EQ(move(socket, socket), std::pair(CItemIdSet(), -MbVector3D::yAxis));
}

// Each route starts on the other, so following the ties from one to the next would lead round in a
// circle. The move has to come to an end all the same, and each route may be shifted only once.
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
    // The last run of the first route lies along Y and takes up the 200 alone, so the point where
    // the second route starts is not touched.
    EXPECT_TRUE(project.move({radiator}, {0, 200, 0}));
    EXPECT_EQ(pathOf(first), (Points{{0, 0, 0}, {1000, 0, 0}, {1000, 1200, 0}}));
    EXPECT_EQ(pathOf(second), secondPath);

    // With all objects moved, both routes go by the full vector, height included, as there is
    // nothing left behind that could hold them.
    EXPECT_TRUE(project.move(project.objects().getAllIds(), {10, 20, 30}));
    EXPECT_EQ(pathOf(first).front(), MbCartPoint3D(10, 20, 30));
    EXPECT_EQ(pathOf(second).front(), MbCartPoint3D(510, 20, 30));
}

// Ids of removed objects may remain in others, and a move has to cope with such leftovers without
// clearing them up.
TEST_F(MepMoves, LeaveWhatLostItsRouteAsItIs)
{
    const std::uint32_t route = connect({{0, 0, 0}, {1000, 0, 0}}), lost = connect({{0, 500, 0}, {1000, 500, 0}});
    const std::uint32_t pipe = water.addSegment<CMepPipe>(lost);
    // Read before the edit, since the removed route can no longer be asked for its source.
    const std::uint32_t boiler = project.get<CMepRoute>(route).getSourceId(),
                        pump = project.get<CMepRoute>(lost).getSourceId();
    project.edit([&](ITransaction& model) {
        model.remove(lost);
        model.remove(project.get<CMepRoute>(route).getTargetId());
    });

    EXPECT_TRUE(project.move({boiler, pump, pipe}, {0, 0, 300}));
    // Its route would have allowed no change in height; with that route gone the pump takes the
    // full 300.
    EXPECT_EQ(placeOf(pump), MbCartPoint3D(0, 500, 300));
    EXPECT_EQ(project.get<CMepPipe>(pipe).getRouteId(), lost);
    EXPECT_EQ(pathOf(route), (Points{{0, 0, 300}, {1000, 0, 300}})); // nothing holds its other end any more
}

// A fitting whose route is gone counts as loose, so it can be caught by another route as it is
// moved there.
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
    // The valve has cut the single piece of the other route in two. The piece of the lost route is
    // not drawn into this and keeps its old id.
    EXPECT_EQ(CRouteContents(project.objects()).getFlowSegments({other}).size(), 2u);
    EXPECT_EQ(project.get<CMepPipe>(lostPipe).getRouteId(), lost);
}
