/*
 * Checks how ids are selected by type, by level and by vertical reach. The first test fills a
 * plain container with stand-alone objects of chosen types, so that each selection can be read off
 * a handful of small ids; the second builds walls and a route in a model, because reach depends on
 * real heights.
 */
#include "model/activities/ShapesIdFilter.h"

#include "kernel/Line3D.h"
#include "model/BuildingTest.h"
#include "model/mep/MepRoute.h"
#include "model/storage/ShapeContainer.h"

using namespace aec;
using aecmath::LineSegment;

namespace {

// An object of any class, as far as a filter sees.
template <class Base, const ShapeType& type>
struct Any final : CShapeClass<Any<Base, type>, Base, type>
{
    // The type is a template argument taken by reference, so one class body serves all kinds of
    // objects in the test.
    explicit Any(const ObjectHost& host) : CShapeClass<Any, Base, type>(host) {}
    explicit Any(std::uint32_t id) : Any(ObjectHost{}) { this->setIdentity(id, {id, 0}, {}); }
};

// Stands at namespace scope because a reference template argument needs an object with static
// storage.
constexpr ShapeType c_column{5, BaseTypes::LevelBasedShape, Guid{}};

} // namespace

TEST(ShapesIdFilter, SelectsByTypeAndLevel)
{
    Any<CModelObject, ShapeTypes::Level> level(1);
    Any<CLevelBasedShape, c_column> column(2), upperColumn(3), socket(4);
    column.setLevelId(1);
    upperColumn.setLevelId(9);
    socket.setLevelId(1);
    Any<CModelObject, ShapeTypes::LightFixture> lamp(5), looseLamp(6);
    // The lamp has no level of its own; it owns the socket, which is on level 1.
    lamp.addOwnedId(4);
    Any<CModelObject, ShapeTypes::Axis> axis(7);
    Any<CLevelBasedShape, ShapeTypes::LinearDimension> dimension(8);
    drawing::CShapesPtrContainer container;
    container.addAll(
        std::vector<const IModelObject*>{&level, &column, &upperColumn, &socket, &lamp, &looseLamp, &axis, &dimension});
    // 100 is in no container and must drop out of every selection below.
    const CItemIdSet all = container.getAllIds() | CItemIdSet{100};
    const CShapesIdFilter filter(container);

    EXPECT_EQ(filter.selectOfTypes(all, {1, 98}), (CItemIdSet{1, 5, 6}));
    // The columns have code 5 and are still excluded, so the codes of base types count as well.
    EXPECT_EQ(filter.selectNotOfTypes(all, {1, 2}), (CItemIdSet{5, 6, 7}));
    // Code 0 matches every object in the container.
    EXPECT_EQ(filter.selectOfTypes(all, {0}), container.getAllIds());
    // An empty set passes, while the unknown id 100 fails even for code 0.
    EXPECT_TRUE(filter.allOfType(5, {2, 3}) && filter.allOfType(5, {}) && !filter.allOfType(0, {2, 100}));
    // Lamp 5 comes in through its socket; axis 7 and dimension 8 come in though no level was set
    // for them.
    EXPECT_EQ(filter.selectOnLevel(1, all), (CItemIdSet{2, 4, 5, 7, 8}));
    // Asked for several levels, the filter leaves out lamp 5, which the single level found through
    // its socket.
    EXPECT_EQ(filter.selectOnLevels({1, 9}, all), (CItemIdSet{2, 3, 4, 7, 8}));
}

using LevelReach = test::BuildingTest;

TEST_F(LevelReach, SelectsWhatEndsAtALevelOrRunsThroughIt)
{
    const std::uint32_t ground = addLevel(0), gallery = addLevel(1500), upper = addLevel(3000), roof = addLevel(9000);
    const std::uint32_t wall = addWall(LineSegment({0, 0}, {5000, 0}), ground);
    const std::uint32_t parapet = addWall(LineSegment({0, 0}, {5000, 0}), upper, 500, 100);
    test::TestAttributes routeAttributes{{{eAttribute::MepRouteSystemStyleId, 1}}};
    auto riser = std::make_unique<CMepRoute>(ObjectHost{.attributeDescriptionMap = &routeAttributes});
    riser->setPath(new MbContour3D({new MbLineSegment3D({0, 0, 2900}, {0, 0, 3900})}));
    const std::uint32_t route = model.create(std::move(riser));

    const CShapesIdFilter filter(model);
    const CItemIdSet ids = model.getAllIds();
    // The wall runs from 0 to 3000 and passes 1500, but neither of its ends is there.
    EXPECT_EQ(filter.selectTouchingLevel(gallery, ids), CItemIdSet{});
    EXPECT_EQ(filter.selectTouchingLevel(upper, ids), (CItemIdSet{wall, parapet}));
    EXPECT_EQ(filter.selectCrossingLevel(ground, ids), CItemIdSet{wall});
    // The route starts at 2900, above the gallery's 1500 but below the next level at 3000, and is
    // still expected here.
    EXPECT_EQ(filter.selectCrossingLevel(gallery, ids), (CItemIdSet{wall, route}));
    EXPECT_EQ(filter.selectCrossingLevel(upper, ids), (CItemIdSet{wall, parapet, route}));
    EXPECT_EQ(filter.selectCrossingLevel(roof, ids), CItemIdSet{});
    EXPECT_EQ(filter.selectCrossingLevel(wall, ids), CItemIdSet{}); // no level
}
