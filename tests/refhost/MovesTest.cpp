/*
 * Tests how objects that depend on one another follow a move, change, copy, removal or undo:
 * windows in walls, openings in floors, joined walls, rooms between walls, pipes on routes. The
 * fixture builds one small storey in the project, and googletest makes it anew for each test, so
 * nothing carries over between tests. Within a test the steps do build on each other, because they
 * edit the same project. The tests keep ids and fetch the objects again after an edit, then
 * compare owners, connections, places, areas and body volumes. Lengths are in millimetres.
 */
#include "kernel/Contour.h"
#include "model/elements/Level.h"
#include "model/elements/Railing.h"
#include "model/elements/Room.h"
#include "model/elements/Wall.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/mep/ElectricalObjects.h"
#include "model/openings/Window.h"
#include "model/reinforcement/Connection.h"
#include "refhost/Floors.h"
#include "refhost/IfcText.h"
#include "refhost/Measure.h"
#include "refhost/Network.h"

#include <gtest/gtest.h>

using namespace aec;
using drawing::CWall;
using refhost::CFloor;
using refhost::COpening;

namespace {

// Two joined walls, 300 thick, one of them with a window; between them a slab with an opening.
struct Moves : testing::Test
{
    // The members have already put the level, walls, floor and opening into the project when this
    // body runs. What is left are the steps that relate them: joining the walls, placing a window
    // in one of them and tying the opening to its slab.
    Moves()
    {
        project.connectWalls();
        // The last argument is the height of the window's lower edge: raised by 200, the window
        // reports a minimum of 1100. It is 900 wide about x = 2000, so it takes up 1550 to 2450 of
        // the wall.
        window =
            project.addOpening({.point = {2000, 0, 0}, .supportWallId = wall}, {{.height = 1000, .width = 900}}, 900);
        project.connectAreaOpenings();
    }

    // Only adds the wall. Tests that need it joined to walls already there call connectWalls()
    // afterwards, or rely on a later change or move to do so.
    std::uint32_t addWall(const MbCartPoint& from, const MbCartPoint& to)
    {
        return project.add<CWall>([&](CWall& shape) {
            shape.setLevelId(level);
            shape.setThickness(300);
            shape.setGlobalBaseline(aecmath::LineSegment(from, to));
        });
    }
    // Serves floors, openings and drawn rooms alike, as each takes a closed outline. The outline
    // begins at (from, from), which is the point that a test reads back to see how far the shape
    // went.
    template <class Shape>
    std::uint32_t addSquare(double from, double to)
    {
        const std::vector<MbCartPoint> corners = {{from, from}, {to, from}, {to, to}, {from, to}};
        return project.add<Shape>([&](Shape& shape) {
            shape.setLevelId(level);
            shape.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, true)));
        });
    }
    MbCartPoint getPlace(std::uint32_t id) const { return project.get<drawing::CWindow>(id).getBaseMiddlePoint(); }
    MbCartPoint getWindowPlace() const { return getPlace(window); }

    refhost::Project project;
    // These initialisers run in the order of declaration, and each adds to the project, so project
    // has to stay first and level ahead of the shapes that are put on it. The order also fixes the
    // positions in getAll<CWall>(): wall is 0, neighbour is 1.
    std::uint32_t level = project.add<drawing::CLevel>([](auto&) {});
    std::uint32_t wall = addWall({0, 0}, {5000, 0}), neighbour = addWall({5000, 0}, {5000, 4000});
    std::uint32_t floor = addSquare<CFloor>(500, 3500), opening = addSquare<COpening>(1000, 2000), window = 0;
};

} // namespace

TEST_F(Moves, KeepWindowsInTheirWalls)
{
    // The wall runs along x, so of this vector the 700 across it is dropped. The window goes from
    // 2000 to 3000 along the wall, and its lower edge rises from 900 to 1100.
    EXPECT_TRUE(project.move({window}, {1000, 700, 200}));
    EXPECT_EQ(getWindowPlace(), MbCartPoint(3000, 0));
    EXPECT_EQ(project.get<drawing::CWindow>(window).getVerticalExtent().min, 1100);
    EXPECT_TRUE(project.move({window}, {-9000, 0, 0})); // no further than to the end of its wall
    EXPECT_EQ(getWindowPlace(), MbCartPoint(0, 0));
    EXPECT_TRUE(project.get<CWall>(wall).getOwnedIds().has(window));

    // Or into that of the next storey.
    const std::uint32_t upper = project.add<drawing::CLevel>([](auto& storey) { storey.setElevation(3000); });
    // The wall is added on the lower storey, in the very place of the first one, and lifted by the
    // change of level that follows.
    const std::uint32_t above = addWall({0, 0}, {5000, 0});
    project.change<CWall>(above, [&](CWall& shape) { shape.setLevelId(upper); });
    // Lands at (2000, 0) one storey up, where the wall above takes the window over. The lower edge
    // still reads 1100 afterwards, so it counts from the storey and not from the ground.
    EXPECT_TRUE(project.move({window}, {2000, 0, 3000}));
    EXPECT_EQ(project.get<drawing::CWindow>(window).getOwnedIds(), CItemIdSet{above});
    EXPECT_EQ(project.get<drawing::CWindow>(window).getLevelId(), upper);
    EXPECT_EQ(project.get<drawing::CWindow>(window).getVerticalExtent().min, 1100);
    EXPECT_TRUE(project.move({window}, {0, 0, -3000}));
    EXPECT_EQ(project.get<drawing::CWindow>(window).getOwnedIds(), CItemIdSet{wall});
    EXPECT_EQ(getWindowPlace(), MbCartPoint(2000, 0));
}

TEST_F(Moves, TakeAlongWhatHangsOnThem)
{
    // Only the slab is named in the move. Its opening comes along, so the outline that began at
    // (1000, 1000) now begins at (1500, 1000).
    EXPECT_TRUE(project.move({floor}, {500, 0, 0}));
    EXPECT_EQ(project.get<COpening>(opening).getGlobalBaseline().beginPoint(), MbCartPoint(1500, 1000));
    EXPECT_TRUE(project.get<CFloor>(floor).getOwnedIds().has(opening));
    const std::uint32_t upper = project.add<drawing::CLevel>([](auto& storey) { storey.setElevation(3000); });
    // A change of level has to take the opening along just as a move does, or the slab would stand
    // on one storey and its opening on another.
    project.change<CFloor>(floor, [&](CFloor& slab) { slab.setLevelId(upper); });
    EXPECT_EQ(project.get<COpening>(opening).getLevelId(), upper);
    EXPECT_TRUE(project.get<CFloor>(floor).getOwnedIds().has(opening));

    // The joint knows the walls through its connected elements and has a point of its own at their
    // corner. It is left out of the move below, so it can reach 5100 only by following those
    // walls.
    const std::uint32_t joint = project.add<CConnection>([&](CConnection& shape) {
        shape.setBase(CConnectionBase(MbCartPoint3D(5000, 0, 0)));
        shape.setConnectedElements({ConnectedElements{ElementGroup(ShapeTypes::Wall.code, {wall, neighbour}), {}}});
    });
    EXPECT_TRUE(project.move(project.objects().getAllIds() - CItemIdSet{joint}, {100, 0, 0})); // the whole storey
    EXPECT_EQ(project.get<CWall>(wall).getConnectedShapeIds(), CItemIdSet{neighbour});
    EXPECT_EQ(project.get<CConnection>(joint).getBase()->getPoint(), MbCartPoint3D(5100, 0, 0));
    EXPECT_EQ(getWindowPlace(), MbCartPoint(2100, 0));
}

TEST_F(Moves, TakeOpeningsFromOneFloorToAnother)
{
    const std::uint32_t other = addSquare<CFloor>(5000, 9000);
    // The opening goes from 1000..2000 to 6000..7000 in x and y, out of its own slab and into the
    // other one, which spans 5000..9000. Ownership follows the place.
    EXPECT_TRUE(project.move({opening}, {5000, 5000, 0}));
    EXPECT_EQ(project.get<COpening>(opening).getOwnedIds(), CItemIdSet{other});
    // The first slab follows to 5500..8500 and again surrounds the opening, which now cuts through
    // both slabs.
    EXPECT_TRUE(project.move({floor}, {5000, 5000, 0}));
    EXPECT_EQ(project.get<COpening>(opening).getOwnedIds(), CItemIdSet({floor, other}));

    // It goes on with the one that it was made for, which only visited the other.
    EXPECT_TRUE(project.move({other}, {0, 9000, 0}));
    EXPECT_EQ(project.get<COpening>(opening).getOwnedIds(), CItemIdSet{other});
    EXPECT_TRUE(project.get<CFloor>(floor).getOwnedIds().empty());
    const std::uint32_t upper = project.add<drawing::CLevel>([](auto& storey) { storey.setElevation(3000); });
    // In plan the first slab is again round the opening, at y from 14500 to 17500 against 15000 to
    // 16000, but one storey higher.
    EXPECT_TRUE(project.move({floor}, {0, 9000, 3000}));
    // The other slab goes up to where the first one now lies, then back down. The opening must
    // return with it and not stay with the slab that it met above.
    for (const std::uint32_t storey : {upper, level})
        project.change<CFloor>(other, [&](CFloor& slab) { slab.setLevelId(storey); });
    EXPECT_EQ(project.get<COpening>(opening).getOwnedIds(), CItemIdSet{other});
}

TEST_F(Moves, LeaveNeighboursBehind)
{
    // The window spans 4150 to 5050, and the neighbour, 300 thick about x = 5000, begins at 4850.
    // So it cuts into both walls although it was made for one.
    const std::uint32_t corner =
        project.addOpening({.point = {4600, 0, 0}, .supportWallId = wall}, {{.height = 1000, .width = 900}}, 900);
    ASSERT_EQ(project.get<drawing::CWindow>(corner).getOwnedIds(), CItemIdSet({wall, neighbour}));
    // With the neighbour's near face at 5850 neither the joint nor the shared window can last. The
    // window stays where it is, in the wall that it was made for, and the way back has to restore
    // both relations.
    EXPECT_TRUE(project.move({neighbour}, {1000, 0, 0}));
    EXPECT_TRUE(project.get<CWall>(wall).getConnectedShapeIds().empty());
    EXPECT_EQ(project.get<drawing::CWindow>(corner).getOwnedIds(), CItemIdSet{wall});
    EXPECT_EQ(getPlace(corner), MbCartPoint(4600, 0));
    EXPECT_TRUE(project.move({neighbour}, {-1000, 0, 0}));
    EXPECT_EQ(project.get<CWall>(wall).getConnectedShapeIds(), CItemIdSet{neighbour});
    EXPECT_EQ(project.get<drawing::CWindow>(corner).getOwnedIds(), CItemIdSet({wall, neighbour}));

    // Removes the neighbour through a bare transaction, not through project.remove(). The wall
    // that was joined to it must still be movable, with its window.
    project.edit([&](ITransaction& model) { model.remove(neighbour); });
    EXPECT_TRUE(project.move({wall}, {0, 300, 0}));
    EXPECT_EQ(getWindowPlace(), MbCartPoint(2000, 300));
}

TEST_F(Moves, LeaveRailingsAndWallsByThemselves)
{
    const auto addRailing = [&](const MbCartPoint& to) {
        return project.add<drawing::CRailing>([&](drawing::CRailing& railing) {
            railing.setLevelId(level);
            railing.setGlobalBaseline(aecmath::LineSegment({5000, 0}, to));
        });
    };
    // Both railings start at (5000, 0), the point where the two walls meet, so walls and railings
    // share a corner there without being partners.
    const std::uint32_t railing = addRailing({9000, 0}), side = addRailing({5000, -4000});
    project.edit([&](ITransaction& model) { drawing::validateLinearShapes({railing, side}, {}, model); });
    ASSERT_EQ(project.get<drawing::CRailing>(railing).getConnectedShapeIds(), CItemIdSet{side});
    // Takes one wall and one railing away from that corner and leaves the other wall and railing.
    // The wall that stays must not be joined to the railing that still starts at its end.
    EXPECT_TRUE(project.move({neighbour, side}, {1000, 0, 0}));
    EXPECT_TRUE(project.get<CWall>(wall).getConnectedShapeIds().empty());
}

TEST_F(Moves, TakeAWallOutOfACrossingWithOneThatEndsThere)
{
    // The new wall begins at (2500, 0), just where the other two cross, so three walls meet in one
    // point.
    const std::uint32_t crossing = addWall({2500, -3000}, {2500, 3000}), end = addWall({2500, 0}, {4500, 2000});
    project.connectWalls();
    // Two of the three leave together, to y = 9000. They must stay joined to each other, while the
    // crossing wall, which ends at y = 3000, keeps no partner.
    EXPECT_TRUE(project.move({wall, end}, {0, 9000, 0}));
    EXPECT_EQ(project.get<CWall>(end).getConnectedShapeIds(), CItemIdSet{wall});
    EXPECT_TRUE(project.get<CWall>(crossing).getConnectedShapeIds().empty());
}

TEST_F(Moves, JoinWallsThatGoTogetherWithThoseThatTheyComeTo)
{
    const std::uint32_t beside = addWall({0, 9000}, {0, 12000}), below = addWall({0, 20000}, {5000, 20000});
    const auto getPartners = [&] { return project.get<CWall>(wall).getConnectedShapeIds(); };
    // Brings the start of the wall to (0, 9000), where another wall begins. The joint inside the
    // moved pair must survive while the new one is made.
    EXPECT_TRUE(project.move({wall, neighbour}, {0, 9000, 0}));
    EXPECT_EQ(getPartners(), CItemIdSet({neighbour, beside}));
    // The height of the wall below is the vertical part of the move, so the wall comes to rest on
    // its top at y = 20000. Walls that stand on one another count as connected too.
    EXPECT_TRUE(project.move({wall, neighbour, beside}, {0, 11000, project.get<CWall>(below).getHeight()}));
    EXPECT_EQ(getPartners(), CItemIdSet({neighbour, beside, below}));
}

// Changed so that it has no room for its window, and back.
TEST_F(Moves, KeepTheWindowOfAWallThatHasNoRoomForIt)
{
    const double volume = refhost::test::getBody(project, wall).GetVolume();
    const struct
    {
        // Each row pairs a change with the one that reverses it. A height of 800 ends below the
        // window's lower edge at 900; a wall that starts at 3000 has left behind the window, which
        // ends at 2450.
        const char* name;
        void (*change)(CWall&);
        void (*changeBack)(CWall&);
    } cases[] = {
        {"too low", [](CWall& shape) { shape.setHeight(800); }, [](CWall& shape) { shape.setHeight(3000); }},
        {"too short",
         [](CWall& shape) {
             shape.setGlobalBaseline(aecmath::LineSegment({3000, 0}, {5000, 0}));
         },
         [](CWall& shape) {
             shape.setGlobalBaseline(aecmath::LineSegment({0, 0}, {5000, 0}));
         }},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        project.change<CWall>(wall, row.change);
        // The wall gives the window up, but the window itself stays in the project. That is what
        // allows the reverse change to put it back at the same place and cut the same hole.
        EXPECT_TRUE(project.get<CWall>(wall).getOwnedIds().empty());
        project.change<CWall>(wall, row.changeBack);
        EXPECT_EQ(project.get<CWall>(wall).getOwnedIds(), CItemIdSet{window});
        EXPECT_EQ(getWindowPlace(), MbCartPoint(2000, 0));
        EXPECT_NEAR(refhost::test::getBody(project, wall).GetVolume(), volume, 1);
    }
    // The wall is removed while it has no room for the window and does not list it. The window has
    // to go all the same, or it would be left without a wall.
    project.change<CWall>(wall, cases[0].change);
    project.remove({wall});
    EXPECT_FALSE(project.objects().get(window));
}

TEST_F(Moves, KeepWindowsAsFarFromTheEndThatStays)
{
    // The end at (5000, 0) stays, and the window is 3000 away from it. With y = 1500 the wall is
    // about 5220 long; had the window kept its 2000 from the start, it would be about 3220 from
    // that end.
    for (const double y : {1500, 0}) {
        project.change<CWall>(wall, [&](CWall& shape) {
            shape.setGlobalBaseline(aecmath::LineSegment({0, y}, {5000, 0}));
        });
        EXPECT_NEAR(getWindowPlace().DistanceToPoint({5000, 0}), 3000, 1e-6);
    }
}

TEST_F(Moves, JoinWallsThatComeToStandBesideEachOther)
{
    // Returns how many point connections the wall has once the neighbour stands at the given
    // elevation.
    const auto lift = [&](double elevation) {
        project.change<CWall>(neighbour, [&](CWall& changed) { changed.setElevationOffset(elevation); });
        return project.get<CWall>(wall).getPointConnections().size();
    };
    // The walls are 3000 high, so a neighbour lifted by 3000 begins where this wall stops and they
    // no longer stand side by side. Lowering it must join them again without a call to
    // connectWalls().
    EXPECT_EQ(lift(3000), 0);
    EXPECT_EQ(lift(0), 1);
}

TEST_F(Moves, LeaveOpeningsThroughTheirFloor)
{
    // The slab without its opening: 9,000,000 less 1,000,000 square millimetres. At a thickness of
    // 350 this makes a volume of 2.8e9.
    const double area = 3000. * 3000 - 1000. * 1000;
    const struct
    {
        const char* name;
        void (*change)(CFloor&);
    } cases[] = {
        {"thicker", [](CFloor& slab) { slab.setAreaShapeValue(350); }},
        {"lower", [](CFloor& slab) { slab.setPlacementZ(-500); }},
        {"higher and thinner",
         [](CFloor& slab) {
             slab.setElevationOffset(1000);
             slab.setAreaShapeValue(150);
         }},
    };
    // The changes add up, as the slab is not reset between rows: the second one still has the 350
    // of the first. So the thickness is read from the slab and not from the table.
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        project.change<CFloor>(floor, row.change);
        EXPECT_NEAR(refhost::test::getBody(project, floor).GetVolume(),
                    area * project.get<CFloor>(floor).getAreaShapeValue(), 1);
        // The opening has to take over the thickness of its slab, or it would no longer cut right
        // through.
        EXPECT_EQ(project.get<COpening>(opening).getAreaShapeValue(), project.get<CFloor>(floor).getAreaShapeValue());
    }
}

TEST_F(Moves, LeaveWindowsOnTheirStoreyThatTakeThePropertiesOfOthers)
{
    const std::uint32_t upper = project.add<drawing::CLevel>([](auto& storey) { storey.setElevation(3000); });
    const std::uint32_t above = addWall({0, 0}, {5000, 0});
    project.change<CWall>(above, [&](CWall& shape) { shape.setLevelId(upper); });
    const std::uint32_t other =
        project.addOpening({.point = {2000, 0, 0}, .supportWallId = above}, {{.height = 1200, .width = 900}}, 900);
    // The attributes come from a window in a wall one storey up. Given to the first window, they
    // must not carry it into that wall, although both stand at (2000, 0) in plan.
    const AttributeMap properties = project.objects().get(other)->getAttributes();
    project.change<drawing::CHole>(window, [&](auto& shape) { shape.setAttributes(properties); });
    EXPECT_EQ(project.get<drawing::CHole>(window).getOwnedIds(), CItemIdSet{wall});
}

TEST_F(Moves, AreUndoneWithTheOperationOfTheScene)
{
    const CItemIdSet all = project.objects().getAllIds();
    // Exported before the first operation, so that reading it in later adds a second set of
    // objects to those still present.
    const std::string file = refhost::test::exportText(project);
    const double volume = refhost::test::getBody(project, wall).GetVolume();
    // The cancelled round comes first because it has to give back the state that the second round
    // starts from. After a commit the floor is gone and the wall is 400 thick, so the comparisons
    // turn out false.
    for (const bool isKept : {false, true}) {
        project.scene().startOperation();
        project.change<CWall>(wall, [](CWall& shape) { shape.setThickness(400); });
        EXPECT_TRUE(project.move({neighbour}, {500, 0, 0}));
        project.remove({floor});
        refhost::test::importText(project, file);
        // More objects than at the start, though the floor was removed. This shows that the import
        // took effect before the operation is ended, so that cancelling has something to take
        // back.
        EXPECT_GT(project.objects().getAllIds().size(), all.size());
        if (isKept)
            project.scene().commitOperation(nullptr);
        else
            project.scene().cancelOperation();
        EXPECT_EQ(project.objects().getAllIds().includes(all), !isKept);
        EXPECT_EQ(std::abs(refhost::test::getBody(project, wall).GetVolume() - volume) < 1, !isKept);
    }
}

// The first half of the wall is drawn anew.
TEST_F(Moves, LeaveWindowsToTheWallThatStandsThereNow)
{
    // The wall now starts at 3000 and has no room for the window at 2000. The new wall fills the
    // gap, and connectWalls() hands the window to it.
    project.change<CWall>(wall, [](CWall& shape) {
        shape.setGlobalBaseline(aecmath::LineSegment({3000, 0}, {5000, 0}));
    });
    const std::uint32_t other = addWall({0, 0}, {3000, 0});
    project.connectWalls();
    EXPECT_EQ(project.get<drawing::CWindow>(window).getOwnedIds(), CItemIdSet{other});
    EXPECT_EQ(getWindowPlace(), MbCartPoint(2000, 0));
}

TEST_F(Moves, PutWindowsIntoOtherWalls)
{
    // Names the new wall and a point on it, at the middle of the neighbour. The old wall must drop
    // the window at the same time, or both would be cut.
    project.change<drawing::CWindow>(window, [&](drawing::CWindow& shape) {
        shape.updateBaseData({.point = {5000, 2000, 0}, .supportWallId = neighbour}, project.objects());
    });
    EXPECT_EQ(project.get<drawing::CWindow>(window).getOwnedIds(), CItemIdSet{neighbour});
    EXPECT_TRUE(project.get<CWall>(wall).getOwnedIds().empty());
    EXPECT_EQ(getWindowPlace(), MbCartPoint(5000, 2000));
}

TEST_F(Moves, CutNewWallsWithTheOpeningsThatReachIntoThem)
{
    const auto addOpening = [&](double x, double height) {
        return project.addOpening({.point = {x, 0, 0}, .supportWallId = wall}, {{.height = height, .width = 900}}, 900);
    };
    // The first opening spans -350 to 550, across the corner at x = 0. The second one reaches from
    // 900 up to 4900, well over the 3000 of its wall.
    const std::uint32_t corner = addOpening(100, 1000), high = addOpening(3000, 4000);
    const std::uint32_t west = addWall({0, 0}, {0, 4000}), above = addWall({0, 0}, {5000, 0});
    project.change<CWall>(above, [](CWall& shape) { shape.setElevationOffset(3000); });
    // The two walls were added after the openings. Joining them must also find the openings that
    // reach into them: sideways for the west wall, from below for the upper one.
    project.connectWalls();
    EXPECT_TRUE(project.get<CWall>(west).getOwnedIds().has(corner));
    EXPECT_TRUE(project.get<CWall>(above).getOwnedIds().has(high));
}

TEST_F(Moves, LeaveRoomsOnBothSidesOfAPartition)
{
    // These two walls close the outline to 5000 by 4000 between axes. With walls 300 thick that
    // leaves 4700 by 3700 inside, the figures that the areas below start from.
    addWall({5000, 4000}, {0, 4000});
    addWall({0, 4000}, {0, 0});
    const std::uint32_t partition = addWall({2000, 0}, {2000, 4000});
    project.connectWalls();
    const auto addRoom = [&](const MbCartPoint& seed) {
        return project.add<drawing::CRoom>([&](drawing::CRoom& room) {
            room.setLevelId(level);
            room.setSeedPoint(seed);
        });
    };
    const std::uint32_t left = addRoom({1000, 2000}), right = addRoom({3000, 2000});
    project.findRooms();

    // They become one, which then stands open, and come back.
    const std::uint32_t north = project.getAll<CWall>().at(2)->getId();
    // The partition now starts at 300, while the face of the outer wall is at 150, so the two
    // rooms run into each other.
    EXPECT_TRUE(project.move({partition}, {0, 300, 0}));
    EXPECT_TRUE(project.move({north}, {0, 1000, 0}));
    EXPECT_TRUE(project.move({north}, {0, -1000, 0}));
    EXPECT_TRUE(project.move({partition}, {0, -300, 0}));
    // The partition is back at 2000 with faces at 1850 and 2150. That leaves 150 to 1850 on the
    // left, 1700, and 2150 to 4850 on the right, 2700.
    EXPECT_NEAR(project.get<drawing::CRoom>(left).getArea(), 1700. * 3700, 1);
    EXPECT_NEAR(project.get<drawing::CRoom>(right).getArea(), 2700. * 3700, 1);

    // The faces are now at 3350 and 3650, so the seed at 3000 lies in the left space. The rooms
    // still keep their sides: 3200 and 1200 wide.
    EXPECT_TRUE(project.move({partition}, {1500, 0, 0})); // past the seed of the right one
    EXPECT_NEAR(project.get<drawing::CRoom>(left).getArea(), 3200. * 3700, 1);
    EXPECT_NEAR(project.get<drawing::CRoom>(right).getArea(), 1200. * 3700, 1);
    project.change<CWall>(partition, [](CWall& shape) { shape.setThickness(100); });
    EXPECT_NEAR(project.get<drawing::CRoom>(right).getArea(), 1300. * 3700, 1);
    for (const auto& [x, end] : {std::pair(3500., 3000.), {500., 4000.}}) // leaves a gap, then comes back elsewhere
        project.change<CWall>(partition, [&](CWall& shape) {
            // A wall that ends at y = 3000 lets the spaces merge, and the next one stands at x =
            // 500. The seed at 1000 is then to the right of it, so the room called left gets 550
            // to 4850, which is 4300, and the other one gets 150 to 450.
            shape.setGlobalBaseline(aecmath::LineSegment({x, 0}, {x, end}));
        });
    EXPECT_NEAR(project.get<drawing::CRoom>(left).getArea(), 4300. * 3700, 1);
    EXPECT_NEAR(project.get<drawing::CRoom>(right).getArea(), 300. * 3700, 1);
    project.remove({partition});
    EXPECT_NEAR(project.get<drawing::CRoom>(left).getArea(), 4700. * 3700, 1);

    // A wall of the cellar comes to divide the room.
    const std::uint32_t cellar = project.add<drawing::CLevel>([](auto& storey) { storey.setElevation(-3000); });
    // The cellar wall reaches from -3000 to 0 and just touches the storey from below, so the room
    // stays whole.
    project.change<CWall>(addWall({2500, 0}, {2500, 4000}), [&](CWall& shape) { shape.setLevelId(cellar); });
    EXPECT_NEAR(project.get<drawing::CRoom>(left).getArea(), 4700. * 3700, 1);
    // Raised by 100, the same wall stands up into the room. The part with the seed at 1000 runs
    // from 150 to 2350, hence 2200.
    project.change<drawing::CLevel>(cellar, [](auto& storey) { storey.setElevation(-2900); });
    EXPECT_NEAR(project.get<drawing::CRoom>(left).getArea(), 2200. * 3700, 1);
    // Both levels rise in one change, so their distance stays 2900. Removing the cellar then takes
    // its wall along and gives the room its full width back.
    project.change<drawing::CLevel>(CItemIdSet{level, cellar},
                                    [](auto& storey) { storey.setElevation(storey.getElevation() + 9000); });
    project.remove({cellar});
    EXPECT_NEAR(project.get<drawing::CRoom>(left).getArea(), 4700. * 3700, 1);
}

TEST_F(Moves, LeaveTheirSpaceToOtherRooms)
{
    addWall({5000, 4000}, {0, 4000});
    addWall({0, 4000}, {0, 0});
    project.connectWalls();
    // Only 1000 up, so the walls, 3000 high, enclose a room on this storey as well. Both rooms
    // have the same seed in plan and start with the full area.
    const std::uint32_t gallery = project.add<drawing::CLevel>([](auto& storey) { storey.setElevation(1000); });
    std::uint32_t rooms[2];
    for (int i = 0; i < 2; ++i)
        rooms[i] = project.add<drawing::CRoom>([&](drawing::CRoom& room) {
            room.setLevelId(i == 0 ? level : gallery);
            room.setSeedPoint(MbCartPoint(1000, 2000));
        });
    project.findRooms();
    for (const auto& [storey, area] : {std::pair(gallery, 0.), {level, 4700. * 3700}}) {
        // The room that arrives takes the space, and the one already there drops to zero but is
        // not removed. When the first one goes back down, the other must get its area again.
        project.change<drawing::CRoom>(rooms[0], [&](drawing::CRoom& room) { room.setLevelId(storey); });
        EXPECT_NEAR(project.get<drawing::CRoom>(rooms[0]).getArea(), 4700. * 3700, 1);
        EXPECT_NEAR(project.get<drawing::CRoom>(rooms[1]).getArea(), area, 1);
    }
}

TEST_F(Moves, LetRoomsFollowDrawnOnes)
{
    addWall({5000, 4000}, {0, 4000});
    addWall({0, 4000}, {0, 0});
    project.connectWalls();
    const std::uint32_t room = project.add<drawing::CRoom>([&](drawing::CRoom& shape) {
        shape.setLevelId(level);
        shape.setSeedPoint(MbCartPoint(2500, 2000));
    });
    // A room with an outline of its own: 1000 by 1000, which is the 1e6 that the room found by its
    // seed has to leave out.
    const std::uint32_t drawn = addSquare<drawing::CRoom>(500, 1500);
    project.findRooms();
    const auto getArea = [&](std::uint32_t id) { return project.get<drawing::CRoom>(id).getArea(); };
    EXPECT_NEAR(getArea(room), 4700. * 3700 - 1e6, 1);
    // Onto the seed of the other one, which goes on round it, then outdoors.
    for (const auto& [x, area] : {std::pair(1500., 4700. * 3700 - 1e6), {9000, 4700. * 3700}}) {
        // The first step puts the drawn room at 2000..3000 by 1500..2500, right over the seed at
        // (2500, 2000). The second one takes it to x = 11000, outside the walls, so the other room
        // fills the whole space.
        EXPECT_TRUE(project.move({drawn}, {x, 1000, 0}));
        EXPECT_NEAR(getArea(room), area, 1);
        EXPECT_NEAR(getArea(drawn), 1e6, 1);
    }
}

// As one drags it, past the seeds of the rooms on one side.
TEST_F(Moves, TakeWallsThatEndOnAPartitionAlong)
{
    addWall({5000, 4000}, {0, 4000});
    addWall({0, 4000}, {0, 0});
    const std::uint32_t partition = addWall({2000, 0}, {2000, 4000}), end = addWall({2000, 2000}, {5000, 2000});
    project.connectWalls();
    std::vector<std::uint32_t> rooms;
    for (const MbCartPoint& seed : {MbCartPoint(1000, 2000), {3000, 1000}, {3000, 3000}})
        rooms.push_back(project.add<drawing::CRoom>([&](drawing::CRoom& room) {
            room.setLevelId(level);
            room.setSeedPoint(seed);
        }));
    project.findRooms();
    // Both walls change in one step, so the end wall is not judged against a partition that has
    // already left. The seeds at x = 3000 end up on the far side of the partition, yet the rooms
    // keep their places.
    project.change<CWall>(CItemIdSet{partition, end}, [&](CWall& shape) {
        shape.setGlobalBaseline(shape.getId() == partition ? aecmath::LineSegment({3500, 0}, {3500, 4000})
                                                           : aecmath::LineSegment({3500, 2000}, {5000, 2000}));
    });
    EXPECT_EQ(project.get<CWall>(end).getConnectedShapeIds(), (CItemIdSet{partition, neighbour}));
    EXPECT_NEAR(project.get<drawing::CRoom>(rooms[0]).getArea(), 3200. * 3700, 1);
    // Clear width from 3650 to 4850 is 1200; clear depth from 150 to 1850, or from 2150 to 3850,
    // is 1700.
    for (const std::uint32_t room : {rooms[1], rooms[2]})
        EXPECT_NEAR(project.get<drawing::CRoom>(room).getArea(), 1200. * 1700, 1);

    project.remove({end});
    project.remove({rooms[1]}); // it had the space of both
    EXPECT_NEAR(project.get<drawing::CRoom>(rooms[2]).getArea(), 1200. * 3700, 1);
}

TEST_F(Moves, LeaveACopiedStoreyWhole)
{
    const double volume = refhost::test::getBody(project, wall).GetVolume(),
                 slab = refhost::test::getBody(project, floor).GetVolume();
    // The copy stands directly on the first storey, as the walls are 3000 high.
    project.copy({level}, {0, 0, 3000});
    EXPECT_EQ(project.getAll<drawing::CLevel>().at(1)->getElevation(), 3000);
    for (const CWall* copy : project.getAll<CWall>())
        EXPECT_EQ(copy->getConnectedShapeIds().size(), 2u); // the neighbour, and the wall above or below
    // The copies follow the two walls of the fixture, so index 2 is the copy of the wall with the
    // window. An equal volume shows that the hole was copied too.
    EXPECT_NEAR(refhost::test::getBody(project, project.getAll<CWall>().at(2)->getId()).GetVolume(), volume, 1);
    EXPECT_NEAR(refhost::test::getBody(project, project.getAll<CFloor>().at(1)->getId()).GetVolume(), slab, 1);
}

TEST_F(Moves, TakeCopiesOfWindowsAwayWithThoseOfTheirWalls)
{
    // Only the wall is named, but the result also knows a copy of its window. It must stand in the
    // copied wall, at 2000 + 1000, and the first wall must not gain a second window.
    const CShapesCopyResult copies = project.copy({wall}, {1000, 9000, 0});
    const std::uint32_t copy = copies.getCopyId(window);
    EXPECT_EQ(getPlace(copy), MbCartPoint(3000, 9000));
    EXPECT_EQ(project.get<drawing::CWindow>(copy).getOwnedIds(), CItemIdSet{copies.getCopyId(wall)});
    EXPECT_EQ(project.get<CWall>(wall).getOwnedIds(), CItemIdSet{window});
}

TEST_F(Moves, LeaveNoCopyOfAWindowOnTheFirstOne)
{
    project.add<CWiringAccessory>([&](CWiringAccessory& sensor) { sensor.setOwnedIds({window}); });
    // The 4000 across the wall is dropped, which leaves the copy 1 mm from the first window. It is
    // given up, and with it the sensor that hangs on the window, so the result is empty.
    EXPECT_TRUE(project.copy({window}, {1, 4000, 0}).isEmpty()); // as in a turned house
    EXPECT_EQ(project.getAll<drawing::CWindow>().size(), 1u);
    EXPECT_EQ(getPlace(project.copy({window}, {1000, 4000, 0}).getCopyId(window)), MbCartPoint(3000, 0));
}

TEST_F(Moves, RemoveWhatStoodInThemAlone)
{
    // Made for the neighbour but placed on the corner, so both walls own this window. The first
    // window stands in the wall alone.
    const std::uint32_t corner =
        project.addOpening({.point = {5000, 0, 0}, .supportWallId = neighbour}, {{.height = 1000, .width = 900}}, 900);
    ASSERT_EQ(project.get<CWall>(wall).getOwnedIds(), CItemIdSet({window, corner}));
    project.add<CConnection>([&](CConnection& joint) {
        joint.setConnectedElements({ConnectedElements{ElementGroup(ShapeTypes::Wall.code, {wall, neighbour}), {}}});
    });
    project.add<CWiringAccessory>([&](CWiringAccessory& socket) { socket.setOwnedIds({wall}); });
    // The first window, the slab's opening, the joint and the socket go along. The corner window
    // stays, because the neighbour still holds it.
    project.remove({wall, floor});
    EXPECT_EQ(project.objects().getAllIds(), CItemIdSet({level, neighbour, corner}));
    EXPECT_EQ(project.get<CWall>(neighbour).getOwnedIds(), CItemIdSet{corner});
    EXPECT_EQ(project.get<drawing::CWindow>(corner).getOwnedIds(), CItemIdSet{neighbour});
    EXPECT_TRUE(project.get<CWall>(neighbour).getConnectedShapeIds().empty());

    // Of a pipe that comes from the cellar the riser is left.
    const std::uint32_t cellar = project.add<drawing::CLevel>([](auto& storey) { storey.setElevation(-3000); });
    const refhost::Network water(project, eSystemType::ColdWater);
    // The route climbs from -1000 to 500 and then runs level for 4000. The riser starts below the
    // storey, while the bend and the pipe after it lie within it.
    const std::uint32_t route = water.addRoute({{0, 0, -1000}, {0, 0, 500}, {4000, 0, 500}}),
                        bend = water.add<CPipeComponent>(route, {0, 0, 500}, 1),
                        riser = water.addSegment<CMepPipe>(route, refhost::Network::c_end, bend);
    water.addSegment<CMepPipe>(route, bend);
    water.addSegment<CMepPipe>(water.addRoute({{2000, 0, 500}, {2000, 3000, 500}}));
    project.remove({level});
    EXPECT_EQ(project.objects().getAllIds(), CItemIdSet({cellar, route, riser}));
    // The route is cut back to what the riser needs, 500 + 1000 = 1500 long. The bend is gone, so
    // the riser must not name it as its end any longer.
    EXPECT_EQ(project.get<CMepRoute>(route).getPath()->GetMetricLength(), 1500);
    EXPECT_FALSE(project.get<CMepPipe>(riser).hasEndItem());
}

TEST_F(Moves, ShowWhatWasPutBack)
{
    const double volume = refhost::test::getBody(project, wall).GetVolume();
    drawing::CScene before;
    // Keeps the objects as they are now, apart from the project's own scene, to be put back after
    // the removal.
    before.resetObjects(project.objects());
    project.remove({window});
    // The filled hole is 900 by 1000 by 300, or 2.7e8, so 1e8 is a clear margin for telling that
    // the window is gone.
    EXPECT_GT(refhost::test::getBody(project, wall).GetVolume(), volume + 1e8);
    // Puts the objects back by replacing those of the scene, not by an edit. The body has to be
    // made again with the hole, and not be kept from the state without a window.
    project.scene().resetObjects(before.getStorageObjectProvider());
    EXPECT_NEAR(refhost::test::getBody(project, wall).GetVolume(), volume, 1);
}
