/*
 * Checks how rooms are found between walls, kept up to date and kept apart. A search starts from a
 * seed point on a level and at a height, and gives the region that walls and other rooms leave
 * free, or nothing. Automatic rooms are created with a seed alone and get their contour from an
 * update, while drawn rooms bring their own. The validators then compare rooms with each other.
 */
#include "model/rooms/RoomFinder.h"

#include "aecmath/Contours.h"
#include "model/BuildingTest.h"
#include "model/elements/Room.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/rooms/AutomaticRooms.h"
#include "model/rooms/RoomPositionValidator.h"
#include "model/storage/ValidationResult.h"

using namespace aec;
using namespace aec::drawing;
using aecmath::CElement2D;
using aecmath::LineSegment;

namespace {

struct Rooms : test::BuildingTest
{
    const std::uint32_t level = addLevel(3000);

    // Joined walls 200 thick along a closed chain of corners.
    std::vector<std::uint32_t> addWalls(const std::vector<MbCartPoint>& corners)
    {
        std::vector<std::uint32_t> ids;
        for (size_t i = 0; i < corners.size(); ++i)
            ids.push_back(addWall(LineSegment(corners[i], corners[(i + 1) % corners.size()]), level));
        connectLinearShapes(set(CItemIdSet(ids.begin(), ids.end())), set({}), model);
        return ids;
    }
    std::uint32_t addRoom(const std::function<void(CRoom&)>& fill)
    {
        // The level is set before fill runs, and the room goes into the model only when it is
        // complete.
        auto room = std::make_unique<CRoom>(host);
        room->setLevelId(level);
        fill(*room);
        return model.create(std::move(room));
    }
    std::uint32_t addDrawnRoom(const MbRect& rect, double bottom = 0)
    {
        return addRoom([&](CRoom& room) {
            room.setPlacementZ(bottom);
            room.setGlobalBaseline(CElement2D(aecmath::createRectContour(rect)));
        });
    }
    std::uint32_t addAutomaticRoom(const MbCartPoint& seed)
    {
        return addRoom([&](CRoom& room) { room.setSeedPoint(seed); });
    }
    const CRoom& room(std::uint32_t id) const { return *shapeCast<CRoom>(model.get(id)); }

    // In m2, 0 when there is no room.
    double findArea(const MbCartPoint& seed, double height = 0)
    {
        const SPtr<MbRegion> region = RoomFinder(model).findRegion(level, seed, height);
        return region ? region->GetArea() / 1e6 : 0;
    }
};

} // namespace

TEST_F(Rooms, AreWhatTheWallsLeaveFree)
{
    addWalls({{0, 0}, {5000, 0}, {5000, 4000}, {0, 4000}});
    const MbCartPoint seed(1000, 1000);
    // The walls are 200 thick about their axes, so each side of the room loses 100, which leaves
    // 4.8 by 3.8 m.
    EXPECT_NEAR(findArea(seed), 18.24, 1e-9);
    EXPECT_EQ(RoomFinder(model).findRegion(level, seed, 0)->GetOutContour()->GetSegmentsCount(), 4u);
    EXPECT_EQ(findArea({0, 1000}), 0);    // in a wall
    EXPECT_EQ(findArea({9000, 1000}), 0); // outdoors
    EXPECT_EQ(findArea(seed, 3000), 0);   // where the walls end
    // Walls count from their bottom up to just below their top: 2999 is still inside, 3000 is not.
    EXPECT_NEAR(findArea(seed, 2999), 18.24, 1e-9);

    // Neither a wall that stands free nor one without an outline changes it, one that divides the room does.
    addWall(LineSegment({2000, 2500}, {3000, 2500}), level);
    addWall(CElement2D(), level);
    EXPECT_NEAR(findArea(seed), 18.24, 1e-9);
    const std::uint32_t railing = addWall(LineSegment({3500, 0}, {3500, 4000}), level, 100); // begins above the floor
    EXPECT_NEAR(findArea(seed), 18.24, 1e-9);
    shapeCast<CWall>(model.getForModify(railing))->setPlacementZ(0);
    EXPECT_NEAR(findArea(seed), 3.3 * 3.8, 1e-9);
}

// Files round their coordinates, and plans of turned houses are drawn in whole millimetres.
TEST_F(Rooms, EndWhereWallsAlmostMeet)
{
    addWalls({{0, 0}, {5000, 0}, {5000, 4000}, {0, 4000}});
    // The partition reaches 100 to either side of x = 2500, so the left part is 2.3 wide. With a
    // gap of 20 the room runs round its end and is the whole less a strip of 0.2 by 3.78, since
    // the wall still touches the far side at 3900.
    const double left = 2.3 * 3.8, both = 4.8 * 3.8 - 0.2 * 3.78;
    for (const auto& [gap, area] : {std::pair(0.001, left), {0.1, left}, {1., left}, {20., both}}) {
        const std::uint32_t partition = addWall(LineSegment({2500, 100 + gap}, {2500, 3900}), level);
        EXPECT_NEAR(findArea({1000, 1000}), area, 2e-3) << gap;
        model.remove(partition);
    }
}

TEST_F(Rooms, HaveHolesWhereOthersAre)
{
    addWalls({{0, 0}, {9000, 0}, {9000, 7000}, {0, 7000}});
    const MbCartPoint seed(1000, 1000);
    addDrawnRoom({2000, 2000, 3000, 3000});
    EXPECT_NEAR(findArea(seed), 8.8 * 6.8 - 1, 1e-9);
    addWalls({{5000, 2000}, {7000, 2000}, {7000, 4000}, {5000, 4000}}); // a shaft
    // The shaft takes away its outer outline of 2.2 by 2.2, hollow included, although it touches
    // no other wall. Its hollow is a room of its own, 1.8 by 1.8.
    EXPECT_NEAR(findArea(seed), 8.8 * 6.8 - 1 - 2.2 * 2.2, 1e-9);
    EXPECT_NEAR(findArea({6000, 3000}), 1.8 * 1.8, 1e-9);
}

TEST_F(Rooms, FollowRoundWalls)
{
    addWall(aecmath::ArcByCenter({0, 0}, {0, 3000}, {0, 6000}, true), level);
    addWall(LineSegment({0, 6000}, {0, 0}), level);
    connectLinearShapes(all(), set({}), model);
    const SPtr<MbRegion> region = RoomFinder(model).findRegion(level, {1000, 3000}, 0);
    ASSERT_TRUE(region);
    // Half a circle of 2900, less the strip that the straight wall takes.
    const double r = 2900, angle = std::acos(100 / r);
    EXPECT_NEAR(region->GetArea(), r * r * (angle - std::sin(2 * angle) / 2), 1);
}

TEST_F(Rooms, AreFoundAnewAfterAMove)
{
    addWalls({{0, 0}, {5000, 0}, {5000, 4000}, {0, 4000}});
    addWalls({{10000, 0}, {13000, 0}, {13000, 4000}, {10000, 4000}});
    const std::uint32_t first = addAutomaticRoom({1000, 1000}), second = addAutomaticRoom({2000, 1000});
    // Both seeds lie between the same walls, and only one room can have the space: the second seed
    // falls inside the first room, so that one ends up empty.
    updateAutomaticRoomsAfterMove({first, second}, model);
    EXPECT_EQ(room(first).getAreaText(), L"18,24");
    EXPECT_EQ(room(second).getAreaText(), L"0,00"); // the older one stands there
    EXPECT_TRUE(room(second).isContourDegenerate());
    updateAutomaticRoomsAfterMove({addAutomaticRoom({1000, 1000})}, model);
    updateAutomaticRoomsAfterMove({first}, model);
    EXPECT_EQ(room(first).getAreaText(), L"18,24"); // an empty one takes it no place

    // The seed goes from x = 2000 to 11000, between the second set of walls, where 2.8 by 3.8 m
    // are free.
    shapeCast<CRoom>(model.getForModify(second))->movePoints({9000, 0});
    updateAutomaticRoomsAfterMove({second}, model);
    EXPECT_EQ(room(second).getAreaText(), L"10,64");

    // This room covers the same ground and reaches 1 above 3000, yet it takes nothing from first,
    // since it belongs to another level.
    const std::uint32_t ground = addLevel(0), below = addDrawnRoom({0, 0, 5000, 4000});
    auto& tooHigh = *shapeCast<CRoom>(model.getForModify(below));
    tooHigh.setLevelId(ground);
    tooHigh.setHeight(3001);
    updateAutomaticRoomsAfterMove({first}, model);
    EXPECT_EQ(room(first).getAreaText(), L"18,24");
}

TEST_F(Rooms, MustNotBeDrawnIntoEachOther)
{
    const std::uint32_t outer = addDrawnRoom({0, 0, 5000, 5000}), inner = addDrawnRoom({1000, 1000, 2000, 2000}),
                        above = addDrawnRoom({0, 0, 5000, 5000}, 3000), next = addDrawnRoom({5000, 0, 9000, 5000}),
                        automatic = addAutomaticRoom({3000, 3000});
    const std::uint32_t ofOtherStorey = addDrawnRoom({1000, 1000, 2000, 2000});
    shapeCast<CRoom>(model.getForModify(ofOtherStorey))->setLevelId(addLevel(3000));
    const CObjectSet rooms = set({outer, inner, above, next, automatic, ofOtherStorey});
    // outer and inner overlap, so both drop out. The rest pass: above and next only touch outer,
    // at a height of 3000 and at x = 5000, one belongs to another level, and the automatic room
    // has had no update to give it a contour. With false nothing is dropped.
    EXPECT_EQ(validateRoomPositions(rooms, set({}), true).getIds(),
              CItemIdSet({above, next, automatic, ofOtherStorey}));
    EXPECT_EQ(validateRoomPositions(rooms, set({}), false).getIds(), rooms.getIds());

    const std::uint32_t flat = addRoom([](CRoom&) {});
    // The imported rooms are judged against outer, which gets no verdict itself. The level's id
    // turns up in none of the results, as it isn't a room, and flat, which has no contour, counts
    // as both invalid and degenerate.
    const auto result = validateImportedRooms({inner, above, flat, level}, {outer}, model);
    EXPECT_EQ(result->getValidObjects(), CItemIdSet({above}));
    EXPECT_EQ(result->getInvalidObjects(), CItemIdSet({inner, flat}));
    EXPECT_EQ(result->getDegenerateObjects(), CItemIdSet({flat}));
}
