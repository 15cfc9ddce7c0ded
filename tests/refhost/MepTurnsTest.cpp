/*
 * Checks what happens to branches, valves, fittings and flow segments when the route they sit on
 * gets another direction. The tests join routes to a main or put shapes on it, set a new path for
 * the main and compare the result with points worked out by hand. Most turns go to (4000, 3000),
 * where the cosine is 0.8 and the sine 0.6, so the expected coordinates are whole numbers. Several
 * tests then set the old path again and want the first state back.
 */
#include "model/mep/RouteBasedShapePlacer.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/mep/RoutePlaces.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "refhost/MepMoves.h"

using namespace aec;
using namespace refhost::test;
using refhost::Network;

// The first 5 m of the main turn by the angle of a triangle with the sides 3, 4 and 5.
TEST_F(MepMoves, TurnWithAPieceThatGetsAnotherDirection)
{
    // What holds the target of the branch: nothing, a point that stays where it is, or the main
    // itself.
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
        // In the first row (1000, 1000) turns to (800 - 600, 600 + 800) = (200, 1400). In the
        // second the far end is held, so the branch meets the main at the foot of the
        // perpendicular: 1000 * 0.8 + 1000 * 0.6 = 1400 along it, which is (1120, 840). Round a
        // corner, the first piece turns with the main and is cut where it meets the held run at y
        // = 1000: 500 along (-0.6, 0.8) from (800, 600) gives (500, 1000).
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
    // All rows share one project, and the pipes of earlier rows still lie in the same place. What
    // follows a main is therefore settled by joins and route ids, not by position alone.
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        const std::uint32_t main = water.addRoute({{0, 0, 0}, {5000, 0, 0}}), branch = water.addRoute(row.branch);
        water.join(branch, c_source, main, {});
        if (row.farEnd == FarEnd::OnMain)
            water.join(branch, c_target, main, {});
        // The point is put on no route but this branch, so it doesn't move with the main and holds
        // the far end.
        if (row.farEnd == FarEnd::AtPoint)
            water.join(branch, c_target, put<CRoutePoint>(row.branch.back()));
        const std::uint32_t valve = addValve({2500, 0, 0}, MbVector3D::xAxis, {main}),
                            tee = water.add<CPipeComponent>({main, branch}, {1000, 0, 0}, 1);
        // Three segments cover the main: from its end to the tee, from there to the valve, and on
        // from the valve. The count below shows whether all of them outlast the turn.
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
        // The tolerance also tells two solutions apart in the row with the fall: a point 1000
        // along the sloping main would be at x = 999.95, but the branch has to keep x = 1000,
        // where the main is 10 lower.
        for (std::size_t i = 0; i < now.size(); ++i)
            EXPECT_LT(now[i].DistanceToPoint(row.result[i]), 0.01) << i;
        EXPECT_EQ(placeOf(tee), now.front());
        const MbVector3D along = project.get<CPipeAccessory>(valve).getPlacement().GetAxisX();
        EXPECT_TRUE(along.Colinear(row.end - MbCartPoint3D()));
        // The valve keeps its distance from the start, measured along the main, and not its old
        // coordinates.
        EXPECT_LT(placeOf(valve).DistanceToPoint(MbCartPoint3D() + along * 2500), 1e-6);
        EXPECT_EQ(CRouteContents(project.objects()).getFlowSegments({main}).size(), 3u);

        // Turning back must leave no trace: the branch is compared point by point with the row,
        // and tee and valve must stand along the axes again.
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
    // The columns of numbers are the images of the axes, so (1000, 2000) goes to (800 - 1200, 600
    // + 1600) = (-400, 2200).
    const MbMatrix3D turn({0.8, 0.6, 0}, {-0.6, 0.8, 0}, MbVector3D::zAxis, {});
    // Both mains turn in one step. If they turned one after the other, the link would for a while
    // have one end moved and the other held, and could end up with another shape.
    project.step([&](ITransaction& model) {
        for (const std::uint32_t main : mains) {
            auto& route = *shapeCast<CMepRoute>(model.getForModify(main));
            // Transforms a copy and hands it over through setPath, so that the path held by the
            // route isn't altered unnoticed.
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
    // The link hangs on the main at one end and on the branch at the other, and the branch moves
    // only because the main does. Both have to be turned as one: (1000, 800) on the branch goes to
    // (800 - 480, 600 + 640) = (320, 1240).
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
    // Puts the bend on the route first, because the candidates for its placement are worked out
    // from the shape and the route in the project. Takes the first one, and at() throws if there
    // is none.
    const auto addBend = [&](const MbCartPoint3D& point) {
        const std::uint32_t bend = water.add<CPipeComponent>(route, point, bendStyle);
        project.change<CPipeComponent>(bend, [&](CPipeComponent& shape) {
            shape.setPlacement(getPlacementCandidates(point, shape, route, project.objects()).at(0).placement);
        });
        return bend;
    };
    const std::uint32_t bend = addBend({0, 0, 3000}), next = addBend({4000, 0, 3000});
    // Counts the ports of a shape that lie on the route: 2 for a bend that fits both legs of its
    // corner, 0 if it has no stretch on the route at all.
    const auto countPorts = [&](std::uint32_t id) {
        const auto& shape = *shapeCast<CRouteBasedShape>(project.objects().get(id));
        const auto stretch = getRouteStretch(shape, *project.get<CMepRoute>(route).getPath());
        return stretch ? stretch->ports.size() : 0;
    };
    const auto getFront = [&] { return project.get<CPipeAccessory>(valve).getPlacement().GetAxisY(); };
    ASSERT_EQ(countPorts(bend) + countPorts(next), 4u);
    const MbVector3D front = getFront();

    const RoutePath before = project.get<CMepRoute>(route).getRoutePath();
    // A second route serves only to get a RoutePath with the new corners. The first run now goes
    // along y and not x, and the last corner is no longer square.
    const std::uint32_t turned = water.addRoute({{0, 0, 0}, {0, 0, 3000}, {0, 4000, 3000}, {4000, 2000, 3000}});
    const RoutePath path = project.get<CMepRoute>(turned).getRoutePath();
    project.change<CMepRoute>(route, [&](CMepRoute& changed) { changed.setRoutePath(path); });
    // The run has turned by 90 degrees about the riser, so the front of the valve must do the
    // same, though the riser itself hasn't moved.
    EXPECT_EQ(getFront(), MbVector3D(-front.y, front.x, 0));
    EXPECT_EQ(countPorts(bend), 2u);
    // The legs at (0, 4000) are now about 63 degrees apart, so the bend fits only one of them. It
    // still has to stay at the corner, so that it fits again when the old path returns.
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
        // The same line with its ends swapped. What was joined at (0, 0, 0) now has to be found at
        // the target, because joins go by place and not by the name of the end.
        turned.setPath(findRoute(project.objects(), water.addRoute({{3000, 0, 0}, {0, 0, 0}}))->getPath());
    });
    EXPECT_EQ(project.get<CMepRoute>(route).getTargetId(), source);
}
