/*
 * Checks how pipes, ducts, cables and lamps follow when the elevations of levels change. Each test
 * builds levels and routes in the fixture's project, ties route ends to points on a level, to
 * lamps or to other routes, and then sets new elevations through project.change or project.step.
 * What happened is read back from the paths and places, both for what must move and for what must
 * stay. The joins have to exist before the levels change, since they decide what follows.
 */
#include "model/elements/Wall.h"
#include "model/mep/ElectricalObjects.h"
#include "refhost/MepMoves.h"

using namespace aec;
using namespace refhost::test;
using refhost::Network;

TEST_F(MepMoves, BringRoutesUpWithTheirLevel)
{
    const auto level = project.add<drawing::CLevel>([](drawing::CLevel&) {});
    project.add<drawing::CWall>([&](drawing::CWall& wall) { wall.setLevelId(level); });
    // The source point is put on the level in any case, the target point only if isEndOnLevel is
    // set, so a route can be held at one end while the other one rises.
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
    // The riser takes up the 500 in its upright piece, so its corner can stay at 2000. The second
    // route is horizontal and held at its target: no piece of it could stretch, and it must keep
    // its path.
    const std::uint32_t riser = connectPoints({{100, 200, 300}, corner, {900, 200, 2000}}, false),
                        stuck = connectPoints(held, false), // mustn't hold up the others
        flat = connectPoints({{0, 500, 300}, {900, 500, 300}}, true);
    // The last piece of the branch is only 100 high, less than the 500 by which the level rises.
    // Its lower end therefore has to go up as well, from 2600 to 3100.
    const std::uint32_t shaft = water.addRoute({{0, 2000, 0}, {0, 2000, 5000}}), // the branch has a short end
        branch = connectPoints({{0, 2000, 2700}, {900, 2000, 2700}, {900, 2000, 2600}}, true);
    // The source now hangs on the shaft, which is tied to no level. The branch has to slide up
    // along it because its target rises, and the tee has to go with it.
    water.join(branch, c_source, shaft, {});
    const std::uint32_t tee = water.add<CPipeComponent>({shaft, branch}, {0, 2000, 2700}, 1, MbVector3D::zAxis);
    project.change<drawing::CLevel>(level, [](drawing::CLevel& raised) { raised.setElevation(500); });
    EXPECT_EQ(pathOf(riser).front(), MbCartPoint3D(100, 200, 800));
    // The corner was drawn 0.004 and 0.002 beside the upright, so it may be straightened, but not
    // by more than 0.01.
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
    // A lamp counts for the highest level below it: the one at 2800 for level 0, which isn't
    // raised, those at 5800 for level 3000.
    const CItemIdSet raised{addLevel(3000), addLevel(6000)};
    const std::uint32_t below = put<CLightFixture>({0, 0, 2800}), alone = put<CLightFixture>({0, 0, 5800}),
                        first = put<CLightFixture>({2000, 0, 5800}), second = put<CLightFixture>({4000, 0, 5800});
    const Network power(project, eSystemType::Lighting);
    const std::uint32_t cable = power.addRoute({{2000, 0, 5800}, {4000, 0, 5800}});
    power.join(cable, c_source, first);
    power.join(cable, c_target, second);
    // Joins lamps of two storeys, so only its upper end may rise and its slope has to change.
    const std::uint32_t slanted = power.addRoute({{0, 0, 2800}, {2000, 0, 5800}});
    power.join(slanted, c_source, below);
    power.join(slanted, c_target, first);
    // Doubling takes the level from 3000 to 6000, and a lamp that keeps its 2800 above it gets to
    // 8800. Halving must then bring everything back to 5800.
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
    // The lamp hangs 3300 above the gallery, but only 700 below the level at 8000. That level
    // stays, and so must the lamp; in the test before, the level above the lamps was raised, too.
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
        // The riser that is led to a point serves the last storey itself, so it gets 19 branches
        // and the others 20.
        for (int i = 0; i < storeys - isLed; ++i) {
            const double z = 3000 * i + 400;
            branches.emplace_back(water.addRoute({{x, 0, z}, {x, 900, z}, {x, 900, z + 600}}), i);
            water.join(branches.back().first, c_source, riser, {});
            joinToPoint(branches.back().first, c_target, levels[i]);
        }
    }
    // One step for all levels, as the new heights overtake the old ones: storey 19 goes up by
    // 3800, more than a storey, and its branch gets to 61200, above the old upper end of every
    // riser (58000 at most).
    project.step([&](ITransaction& model) {
        for (int i = 0; i < storeys; ++i)
            static_cast<drawing::CLevel&>(*model.getForModify(levels[i])).setElevation(3200 * i);
    });
    for (const auto& [branch, storey] : branches)
        EXPECT_NEAR(pathOf(branch).front().z, 3200 * storey + 400, 1e-3) << storey;
    // The lower ends are joined to nothing and must stay, so the risers have to be stretched, not
    // shifted.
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
    // Both branches end on the upright piece of the main, at 3400 and at -50, so they slide along
    // it while it is stretched.
    for (const std::uint32_t branch : {high, low})
        water.join(branch, c_target, main, {});
    // Takes absolute elevations and checks against the offsets as drawn, so no call depends on
    // where the one before left the paths. The lower run of the main stays at -2500 throughout.
    const auto setHeights = [&](double g, double u) {
        project.step([&](ITransaction& model) {
            shapeCast<drawing::CLevel>(model.getForModify(ground))->setElevation(g);
            shapeCast<drawing::CLevel>(model.getForModify(upper))->setElevation(u);
        });
        EXPECT_EQ(pathOf(main),
                  (Points{{500, 0, u + 900}, {500, 0, u + 600}, {0, 0, u + 600}, {0, 0, -2500}, {0, 5000, -2500}}));
        EXPECT_EQ(pathOf(high), (Points{{900, 0, u + 400}, {0, 0, u + 400}}));
        // The run lies 50 below the ground level but is led to it, so it goes with that level: to
        // 450 when the ground is at 500.
        EXPECT_EQ(pathOf(low), (Points{{900, 0, g + 200}, {900, 0, g - 50}, {0, 0, g - 50}}));
    };
    // Raises both levels, then lowers the upper one alone by 1300, and at last returns to the
    // first elevations, where the paths must be as they were drawn.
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
    // The run lies at 6400, the ends on the storey below at 5800. Lowered by 300 it still has room
    // at 6100; by 650 it would get to 5750 and by 1500 to 4900, so there it must stop above 5800.
    for (const double by : {-300, -650, -1500, 800}) {
        lift(by);
        EXPECT_EQ(pathOf(duct).front(), before.front()) << by;
        EXPECT_EQ(pathOf(duct).back(), MbCartPoint3D(0, 2500, 10000 + by)) << by;
        // The branch ends on the run of the duct and must share its height wherever that comes to
        // lie.
        EXPECT_EQ(pathOf(branch).back().z, pathOf(duct)[1].z) << by;
        EXPECT_GT(pathOf(duct)[1].z, 5800) << by;
        // The way back must give the very same paths, even where the run couldn't go down by the
        // full amount.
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
        // The position counts from the level: the end was 500 above 3000, and 600 above 3500 makes
        // 4100. Both changes come in one step and must add up.
        shapeCast<CRoutePoint>(model.getForModify(point))->setPosition({1200, 0, 600});
    });
    EXPECT_EQ(pathOf(route), (Points{{0, 0, 400}, {0, 0, 4100}, {1200, 0, 4100}}));
}
