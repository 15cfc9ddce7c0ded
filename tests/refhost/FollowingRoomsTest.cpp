// Rooms that follow their walls, where a file has rooms and walls that the model wouldn't make.
#include "aecmath/Contours.h"
#include "ifc2x3/IfcSpace.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Room.h"
#include "model/elements/Wall.h"
#include "refhost/ExportedFile.h"
#include "refhost/WallText.h"

#include <gmock/gmock.h>

using namespace aec;
using namespace refhost::test;
using aecmath::LineSegment;
using drawing::CRoom;
using drawing::CWall;
using refhost::Project;

namespace {

// Walls 200 thick round 10 m by 4 m.
struct FollowingRooms : testing::Test
{
    std::uint32_t addWall(const aecmath::CElement2D& baseline)
    {
        return project.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setThickness(200);
            wall.setGlobalBaseline(baseline);
        });
    }
    // A room as files have them, in one space with others.
    std::uint32_t addRoom(const MbRect& rect)
    {
        return project.add<CRoom>([&](CRoom& room) {
            room.setLevelId(level);
            room.setGlobalBaseline(aecmath::CElement2D(aecmath::createRectContour(rect)));
        });
    }
    // Makes drawn rooms follow their walls: the label point lies in the space that the outline
    // shows, so it serves as the seed. After this a test can change walls and read the new areas
    // without another call.
    static void seedAllRooms(Project& house)
    {
        house.change<CRoom>(house.objects().getIdsByType(CRoom::c_typeCode),
                            [](CRoom& room) { room.setSeedPoint(room.getLabelPoint()); });
    }
    // In m2.
    static std::vector<double> getAreas(const Project& house)
    {
        // Stays in the order of getAll(), which the expectations take to be the order in which the
        // rooms were added.
        std::vector<double> areas;
        for (const CRoom* room : house.getAll<CRoom>())
            areas.push_back(room->getArea() / 1e6);
        return areas;
    }
    static auto areNear(const std::vector<double>& areas)
    {
        // Pointwise also compares the lengths, so a room too many or too few fails as well. The
        // tolerance is 1 mm2.
        return testing::Pointwise(testing::DoubleNear(1e-6), areas);
    }

    // The order of these members matters: addWall() uses both project and level while the walls
    // are initialised.
    Project project{L"House"};
    const std::uint32_t level = project.add<drawing::CLevel>([](auto&) {});
    // The west side is left open, and the tests that use this house close it themselves. The walls
    // lie centred on their lines, so the clear space ends 100 inside them: 100 to 9900 by 100 to
    // 3900.
    const std::uint32_t south = addWall(LineSegment({0, 0}, {10000, 0})),
                        east = addWall(LineSegment({10000, 0}, {10000, 4000})),
                        north = addWall(LineSegment({10000, 4000}, {0, 4000}));
};

} // namespace

TEST_F(FollowingRooms, LieBetweenWallsThatStayedMeshes)
{
    addWall(aecmath::ArcByCenter({0, 4000}, {0, 2000}, {0, 0}, true)); // bends outwards
    const std::uint32_t partition = addWall(LineSegment({4000, 0}, {4000, 4000}));
    project.connectWalls();
    project.addOpening({.point = {4000, 2000, 0}, .supportWallId = partition}, {{.height = 2100, .width = 900}});
    for (const MbCartPoint& seed : {MbCartPoint(2000, 2000), {7000, 2000}})
        project.add<CRoom>([&](CRoom& room) {
            room.setLevelId(level);
            room.setSeedPoint(seed);
        });
    project.findRooms();
    const std::vector<double> areas = getAreas(project);
    ASSERT_NEAR(areas[1], 5.8 * 3.8, 1e-9);

    // With the plain entity name the walls come in as mesh shapes and not as CWall, which the next
    // assertion makes sure of. The rooms must still find the same areas between them.
    Project house;
    importText(house, replaced(exportText(project), "IFCWALLSTANDARDCASE", "IFCWALL"));
    ASSERT_TRUE(house.getAll<CWall>().empty());
    seedAllRooms(house);
    EXPECT_THAT(getAreas(house), areNear(areas));

    std::uint32_t id = 0;
    // Finds the partition by its box: 200 thick along x and ending at 4100. The east wall is as
    // thin but ends at 10100; the other walls are longer along x.
    for (const auto* wall : house.getAll<drawing::CIfcMeshShape>())
        if (const MbCube box = wall->getLocalGabarit(); box.GetLengthX() < 201 && box.pmax.x < 9000)
            id = wall->getId();
    EXPECT_TRUE(house.move({id}, {500, 0, 0}));
    EXPECT_THAT(getAreas(house), areNear({areas[0] + 0.5 * 3.8, areas[1] - 0.5 * 3.8}));
    // Without the partition both seeds lie in one space. The first room takes all of it, with the
    // 0.2 m strip where the wall stood, and the second stays in the project with area 0.
    house.remove({id});
    EXPECT_THAT(getAreas(house), areNear({areas[0] + areas[1] + 0.2 * 3.8, 0}));
}

TEST_F(FollowingRooms, KeepTheBordersThatAreNoWalls)
{
    const std::uint32_t west = addWall(LineSegment({0, 4000}, {0, 0}));
    project.connectWalls();
    addRoom({100, 100, 3000, 3900});
    addRoom({3000, 100, 9900, 2000});
    addRoom({3000, 2000, 9900, 3900});
    seedAllRooms(project);
    const std::vector<double> areas{2.9 * 3.8, 6.9 * 1.9, 6.9 * 1.9};
    EXPECT_THAT(getAreas(project), areNear(areas));

    // North moves to y, and both side walls change in the same call so that the corners stay
    // closed. At 5000 the first room is 4.8 deep and the third 2.9, from its border at 2000 up to
    // 4900; the second doesn't touch the north wall and keeps its area. The last value, 4000,
    // restores the house for the check after the loop.
    for (const double y : {5000, 3500, 4000}) {
        project.change<CWall>(CItemIdSet{north, east, west}, [&](CWall& wall) {
            const double x = wall.getId() == east ? 10000 : 0;
            wall.setGlobalBaseline(wall.getId() == north ? LineSegment({10000, y}, {0, y})
                                                         : LineSegment({x, y}, {x, 0}));
        });
        EXPECT_THAT(getAreas(project), areNear({2.9 * (y - 200) / 1000, areas[1], 6.9 * (y - 2100) / 1000}));
    }
    // The removed room shares 1.9 m of border with the first and 6.9 m with the third; the third
    // gets its place.
    project.remove({project.getAll<CRoom>()[1]->getId()});
    EXPECT_THAT(getAreas(project), areNear({areas[0], areas[1] + areas[2]}));
}

TEST_F(FollowingRooms, KeepTheirSpaceWhenOneBetweenThemGoes)
{
    addWall(LineSegment({0, 4000}, {0, 0}));
    project.connectWalls();
    addRoom({100, 100, 3000, 3900});
    const std::uint32_t middle = addRoom({3000, 100, 6000, 3900});
    addRoom({6000, 100, 9900, 3900});
    seedAllRooms(project);
    // The operation is cancelled below, which brings the middle room back for the second case.
    // Both times the first room grows by the 3 m of the middle one, from 2.9 to 5.9, and the last
    // one stays as it is.
    project.scene().startOperation();
    project.remove({middle});
    EXPECT_THAT(getAreas(project), areNear({5.9 * 3.8, 3.9 * 3.8}));
    project.scene().cancelOperation();
    project.move({middle}, {0, 9000, 0}); // outdoors
    EXPECT_THAT(getAreas(project), areNear({5.9 * 3.8, 0, 3.9 * 3.8}));
}

TEST_F(FollowingRooms, BeginAsTheyWereDrawnBesideAWallThatEndsShort)
{
    addWall(LineSegment({0, 4000}, {0, 0}));
    addWall(LineSegment({4000, 120}, {4000, 3880})); // 20 from the faces of the others
    project.connectWalls();
    addRoom({100, 100, 3900, 2000});
    addRoom({100, 2000, 3900, 3900});
    addRoom({4100, 100, 9900, 3900});
    seedAllRooms(project);
    // The wall touches no other, so its 0.2 m strip counts as room: the two on the left are 3.8 +
    // 0.2 = 4 wide. The right one still begins at 4100, as drawn.
    EXPECT_THAT(getAreas(project), areNear({4 * 1.9, 4 * 1.9, 5.8 * 3.8}));
}

TEST_F(FollowingRooms, EndAtDrawnOnesWhoseFloorLiesALittleHigher)
{
    addWall(LineSegment({0, 4000}, {0, 0}));
    project.connectWalls();
    // This room gets no seed and keeps its drawn outline. Though it lies 19 above the level, the
    // seeded room ends at its edge, 9.9 - 3 = 6.9, and doesn't fill the whole house.
    project.change<CRoom>(addRoom({100, 100, 3000, 3900}), [](CRoom& room) { room.setElevationOffset(19); });
    project.add<CRoom>([&](CRoom& room) {
        room.setLevelId(level);
        room.setSeedPoint(MbCartPoint(6000, 2000));
    });
    project.findRooms();
    EXPECT_THAT(getAreas(project), areNear({2.9 * 3.8, 6.9 * 3.8}));
}

TEST_F(FollowingRooms, HaveNoBordersBeyondAWallThatIsBack)
{
    addWall(LineSegment({0, 4000}, {0, 0}));
    const std::uint32_t partition = addWall(LineSegment({0, 2000}, {10000, 2000}));
    project.connectWalls();
    addRoom({100, 100, 3000, 1900});
    addRoom({100, 2100, 9900, 3900});
    addRoom({3000, 100, 9900, 1900}); // open to the first one
    seedAllRooms(project);
    // While the partition is gone, the upper room lies open to both lower ones. Once an equal wall
    // is back, the border at x = 3000 must divide the lower side alone, and the upper room is 9.8
    // wide again.
    project.remove({partition});
    addWall(LineSegment({0, 2000}, {10000, 2000}));
    project.connectWalls();
    EXPECT_THAT(getAreas(project), areNear({2.9 * 1.8, 9.8 * 1.8, 6.9 * 1.8}));
}

// The corners of a house that is turned by 87 degrees, on whole millimetres.
TEST_F(FollowingRooms, HaveNoHoleAsLargeAsTheirSpace)
{
    Project house(L"Turned house");
    const MbCartPoint corners[] = {{0, 0}, {405, -7990}, {5898, -7711}, {5493, 278}};
    for (int i = 0; i < 4; ++i)
        house.add<CWall>([&](CWall& wall) {
            wall.setThickness(200);
            wall.setGlobalBaseline(LineSegment(corners[i], corners[(i + 1) % 4]));
        });
    house.connectWalls();
    const MbCartPoint outline[] = {{105, -95}, {343, -4789}, {5636, -4521}, {5398, 173}};
    house.add<CRoom>(
        [&](CRoom& room) { room.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(outline, true))); });
    // The seed lies beyond the drawn room, which is 4.7 by 5.3 m. The two areas add up to the
    // clear space, 7.8 x 5.3 = 41.34 m2; the coarser tolerance allows for the rounded corners.
    house.add<CRoom>([](CRoom& room) { room.setSeedPoint(MbCartPoint(3000, -6000)); });
    house.findRooms();
    seedAllRooms(house);
    EXPECT_THAT(getAreas(house), testing::Pointwise(testing::DoubleNear(0.01), {24.91, 16.43}));
}

TEST_F(FollowingRooms, KeepTheirOutlineWhileTheyStandOpen)
{
    const std::uint32_t west = addWall(LineSegment({0, 4000}, {0, 0}));
    project.connectWalls();
    addRoom({100, 100, 9900, 3900});
    seedAllRooms(project);
    // With no west wall the space has no end there, so the room holds on to its last outline and
    // is still exported as a space.
    project.remove({west});
    EXPECT_THAT(getAreas(project), areNear({9.8 * 3.8}));
    EXPECT_EQ(ExportedFile(project).get<IfcSpace>().size(), 1u);

    // One wall after the other; the last one is far from the room.
    for (const auto& [from, to] : {std::pair(MbCartPoint(0, 0), MbCartPoint(-5000, 0)),
                                   {{0, 4000}, {-5000, 4000}},
                                   {{-5000, 4000}, {-5000, 0}}}) {
        addWall(LineSegment(from, to));
        project.connectWalls();
    }
    // The third wall closes the space again, now with its inner face at -4900: 4.9 + 9.9 = 14.8.
    EXPECT_THAT(getAreas(project), areNear({14.8 * 3.8}));
}

TEST_F(FollowingRooms, TakeNoPlaceOfARoomThatStandsThere)
{
    addWall(LineSegment({0, 4000}, {0, 0}));
    addWall(LineSegment({5000, 0}, {5000, 4000}));
    const std::uint32_t older = addRoom({100, 100, 4900, 3900});
    addRoom({5100, 100, 9900, 3900});
    seedAllRooms(project);
    const double area = 4.8 * 3.8;
    // Lands in the space of the other room, which keeps it although it was added later; the moved
    // one gets nothing.
    project.move({older}, {5000, 0, 0});
    EXPECT_THAT(getAreas(project), areNear({0, area}));
    project.move({older}, {0, 9000, 0}); // outdoors
    // Coming back from outdoors doesn't win the space either. A room without area still keeps its
    // position, so the last move, by -5000, leads it to its old place, where it has its full area
    // again.
    project.move({older}, {0, -9000, 0});
    EXPECT_THAT(getAreas(project), areNear({0, area}));
    project.move({older}, {-5000, 0, 0});
    EXPECT_THAT(getAreas(project), areNear({area, area}));
}
