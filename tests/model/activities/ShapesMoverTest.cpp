/*
 * Checks moving shapes together with the height, joint, room and support queries that go with it.
 * The fixture joins a validator that refuses shapes left of the origin to a mover, and stands two
 * walls with a common corner on a level at 6000. The tests move them and read the outcome from the
 * model and from the validation result.
 */
#include "model/activities/ShapesMover.h"

#include "base/Exceptions.h"
#include "kernel/Contour.h"
#include "model/AllowingValidator.h"
#include "model/BuildingTest.h"
#include "model/activities/GabaritCalculator.h"
#include "model/activities/ShapeSpatialSupportDeterminer.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Room.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/openings/Window.h"
#include "model/storage/OperationEnvironment.h"
#include "model/storage/ValidationResult.h"

using namespace aec;
using namespace aec::drawing;
using aecmath::LineSegment;

namespace {

// Refuses walls that stand to the left of the origin.
struct Validator : test::AllowingValidator
{
    // Judges just the objects of the requested type; those of other types appear in neither set.
    std::shared_ptr<IValidationResult> validate(std::uint64_t type, const COperationEnvironment& environment,
                                                ITransaction& model) const override
    {
        CItemIdSet valid, invalid;
        for (const std::uint32_t id : filterByTypes(model, environment.getObjects(), {type}).getIds())
            (calculateGabarit(*model.get(id), model).pmin.x < 0 ? invalid : valid).insert(id);
        return std::make_shared<CValidationSingleResult>(valid, invalid);
    }
};

struct Moving : test::BuildingTest
{
    // Comes before the mover, which is constructed from it.
    Validator validator;
    CShapesMover mover{validator, nullptr};
    const std::uint32_t level = addLevel(6000);
    // The 200 is the placement's height above the level, so both walls start at 6200.
    const std::uint32_t first = addWall(LineSegment({0, 0}, {5000, 0}), level, 200),
                        second = addWall(LineSegment({0, 0}, {0, 4000}), level, 200);
};

} // namespace

TEST_F(Moving, MeasuresHeightsFromTheLevel)
{
    auto& shape = *shapeCast<CWall>(model.getForModify(first));
    shape.setElevationOffset(50);
    const CAltitudeGetter heights(model);
    EXPECT_EQ(heights.getAltitude(shape), 6000);
    // The level's 6000, the placement's 200 and the offset's 50 add up; getAltitude above gives
    // the level's share alone.
    EXPECT_EQ(heights.getAbsoluteBaseElevation(shape), 6250);
    EXPECT_EQ(heights.getMatrix(shape).origin, MbCartPoint3D(0, 0, 6250));
    EXPECT_EQ(heights.getAltitude(*model.get(level)), 6000);
    EXPECT_EQ(heights.findLevelId(model.get(level)), ReservedItemId::ItemNoName);

    const MbCube box = calculateGabarit(shape, model);
    EXPECT_EQ(box.pmin, MbCartPoint3D(0, -100, 6250));
    // The wall is 200 thick, half of it on either side of its line, and 3000 high: 6250 + 3000 =
    // 9250.
    EXPECT_EQ(box.pmax, MbCartPoint3D(5000, 100, 9250));
    // Measured from the level, the same foot is at 200 + 50.
    EXPECT_EQ(getGabaritOnLevel(shape, model).pmin.z, 250);
    EXPECT_TRUE(calculateGabarit(*model.get(level), model).IsEmpty());
    EXPECT_TRUE(calculateGabarit(CWall(host), model).IsEmpty());

    // An id that names something other than a level counts as altitude 0.
    shape.setLevelId(first); // no level
    EXPECT_EQ(heights.getAltitude(shape), 0);
}

TEST_F(Moving, TakesJointsAlong)
{
    connectLinearShapes(all(), set({}), model);
    // One of two joined walls can't be moved alone. Both began with equal placements, so their
    // equality afterwards shows that the failed move left nothing behind.
    EXPECT_THROW(mover.move({first}, {1, 0, 0}, model), AecException);
    EXPECT_EQ(wall(first).getPlacement(), wall(second).getPlacement());

    const auto result = mover.move(model.getAllIds(), {1000, 0, 300}, model);
    // Before the move the second wall reached x = -100, so it can pass only if the validator
    // measures the moved walls. The level was among the ids but isn't reported.
    EXPECT_EQ(result->getValidObjects(), CItemIdSet({first, second}));
    // The 300 goes into the wall's placement, 200 + 300, while the level stays at 6000.
    EXPECT_EQ(wall(first).getPlacementZ(), 500);
    EXPECT_EQ(wall(first).getPointConnections()[0].point, MbCartPoint(1000, 0));
    EXPECT_EQ(wall(second).getLimitPoint(aecmath::eEndPoints::Begin), MbCartPoint(1000, 0));
    EXPECT_EQ(CAltitudeGetter(model).getAltitude(wall(first)), 6000);

    // Back at the origin, the second wall again reaches 100 to the left of it.
    EXPECT_EQ(mover.move({first, second}, {-1000, 0, 0}, model)->getInvalidObjects(), CItemIdSet({first, second}));
}

TEST_F(Moving, FindsAutomaticRoomsAnew)
{
    // With the fixture's two walls these close a rectangle of 5000 by 4000.
    addWall(LineSegment({5000, 0}, {5000, 4000}), level, 200);
    addWall(LineSegment({0, 4000}, {5000, 4000}), level, 200);
    connectLinearShapes(all(), set({}), model);
    auto room = std::make_unique<CRoom>(host);
    room->setLevelId(level);
    room->setPlacementZ(200);
    // Outside the rectangle at first; the move by -6000 brings the seed to (3000, 2000), inside
    // it.
    room->setSeedPoint(MbCartPoint(9000, 2000));
    const std::uint32_t id = model.create(std::move(room));
    // Looks the room up on each call, so the area is read after the move, and turns square
    // millimetres into square metres.
    const auto getArea = [&] { return shapeCast<CRoom>(model.get(id))->getArea() / 1e6; };

    mover.move({id}, {-6000, 0, 0}, model);
    // Each side loses half a wall at both ends: 5000 - 200 and 4000 - 200.
    EXPECT_NEAR(getArea(), 4.8 * 3.8, 1e-9);
    mover.move({id}, {6000, 0, 0}, model); // outdoors
    EXPECT_EQ(getArea(), 0);
}

TEST_F(Moving, SaysWhatCanChangeItsHeight)
{
    using namespace aec::activity;
    const std::uint32_t window = model.create(std::make_unique<CWindow>(host)),
                        room = model.create(std::make_unique<CRoom>(host));
    EXPECT_EQ(get3dMoveSupportState({}, model), eSupportState::None);
    EXPECT_EQ(get3dMoveSupportState({level}, model), eSupportState::None);
    // The level can't change its height this way, so a mixed selection gives Some.
    EXPECT_EQ(get3dMoveSupportState({first, level}, model), eSupportState::Some);
    EXPECT_EQ(get3dMoveSupportState({first, window, room}, model), eSupportState::All);

    // The room has no seed point yet and keeps the answer from being All; with one it counts.
    EXPECT_EQ(getSpatialSupportState({first, window, room}, model), eSupportState::Some);
    shapeCast<CRoom>(model.getForModify(room))->setSeedPoint(MbCartPoint());
    EXPECT_EQ(getSpatialSupportState({window, room}, model), eSupportState::All);
    EXPECT_THROW(hasSpatialSupport(12345, model), std::runtime_error);
}
