/*
 * Checks which objects a level view shows for a pair of heights, and how those heights follow the
 * level and the view settings. The first test puts one wall, standing between 3000 and 6000,
 * through the visibility function and the id filters. The second hangs a frustum on a scene and
 * shared settings, changes both, and compares what a listener recorded with what the frustum
 * returns.
 */
#include "model/BuildingTest.h"
#include "model/activities/LevelViewFilters.h"
#include "model/activities/LevelViewFrustum.h"
#include "model/annotation/WorkplaneShapes.h"
#include "model/reinforcement/Connection.h"
#include "model/storage/Scene.h"

#include <gtest/gtest.h>

using namespace aec;
using namespace aec::drawing;

namespace {

using Visibility = std::pair<bool, bool>;

struct LevelView : test::BuildingTest
{
    // Declared before the wall because members are initialised in this order and the wall needs
    // the level's id.
    const std::uint32_t level = addLevel(3000);
    const std::uint32_t id = addWall(aecmath::LineSegment({0, 0}, {5000, 0}), level); // 3000 to 6000

    Visibility see(const IModelObject* object, const std::optional<ViewAltitudes>& altitudes, unsigned flags = 0) const
    {
        return getLevelViewVisibility(object, DisplayState{.flags = flags}, model, altitudes, true);
    }
};

struct Observer : IViewFrustumObserver
{
    void onFrustumChanged(double upper, double lower) override { heights.emplace_back(upper, lower); }
    std::vector<ViewAltitudes> heights;
};

} // namespace

TEST_F(LevelView, ShowsWhatItsHeightsReach)
{
    const struct
    {
        const char* name;
        // The cut height and the view depth; the last row swaps them on purpose.
        double upper, lower;
        // Being cut needs the cut strictly inside the wall: at 6000 it only touches the top. The
        // range still takes in a wall whose top touches the depth, but not one whose foot touches
        // the cut.
        bool isCut, isInRange;
        Visibility wall;
    } cases[] = {
        {"cut", 4500, 3000, true, true, {true, true}},
        {"seen from above", 6000, 3000, false, true, {true, true}},
        {"its top touches the depth", 7000, 6000, false, true, {true, true}},
        {"its foot touches the cut", 3000, 0, false, false, {false, false}},
        {"upside down", 4500, 6000, true, false, {true, false}},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(isObjectCutAtAltitude(wall(id), model, row.upper), row.isCut) << row.name;
        EXPECT_EQ(isObjectInAltitudeRange(wall(id), model, row.upper, row.lower), row.isInRange) << row.name;
        EXPECT_EQ(see(&wall(id), ViewAltitudes(row.upper, row.lower)), row.wall) << row.name;
        // The filter goes over all ids, level included, yet returns just the wall, and returns it
        // as soon as either half of the pair is set.
        EXPECT_EQ(filterIdsByAltitudes(model.getAllIds(), model, row.upper, row.lower),
                  row.wall == Visibility() ? CItemIdSet{} : CItemIdSet{id})
            << row.name;
    }
    // The wall is no column and passes by its base type alone.
    EXPECT_EQ(filterIdsByTypeCodes({level, id, 99}, model, {ShapeTypes::Column.code, BaseTypes::LinearShape}),
              CItemIdSet{id});
    EXPECT_EQ(see(&wall(id), std::nullopt), Visibility(false, false));
    // Both heights lie below the wall, so the display flags alone bring it back: selection sets
    // the first half, ghosting both.
    EXPECT_EQ(see(&wall(id), ViewAltitudes(0, -100), DisplayState::Selected), Visibility(true, false));
    EXPECT_EQ(see(&wall(id), ViewAltitudes(0, -100), DisplayState::Ghost), Visibility(true, true));
    // Selection doesn't help a level.
    EXPECT_EQ(see(model.get(level), ViewAltitudes(4500, 0), DisplayState::Selected), Visibility(false, false));
    EXPECT_EQ(see(nullptr, ViewAltitudes(4500, 0)), Visibility(false, false));
    test::TestAttributes names({{eAttribute::FacadeName, L""}});
    const CFacade facade({.attributeDescriptionMap = &names});
    // Unlike the wall above, a facade shows without any altitudes.
    EXPECT_EQ(see(&facade, std::nullopt), Visibility(false, true));
    // A connection that connects nothing any more is no reason to fail.
    const CConnection connection(host);
    EXPECT_EQ(see(&connection, ViewAltitudes(4500, 0)), Visibility(false, false));
}

TEST_F(LevelView, FollowsLevelsAndSettings)
{
    CScene scene;
    scene.resetObjects(model);
    Observer observer;
    auto settings = std::make_shared<CLevelViewSettings>();
    {
        CLevelViewFrustum frustum(level, &scene, settings);
        EXPECT_FALSE(frustum.getAltitudes()); // nothing says how deep
        *settings = CLevelViewSettings(1500, level, 0);
        // The settings were assigned in place and nobody was notified, so the frustum must read
        // them when asked: 3000 + 1500 = 4500 for the cut, 3000 + 0 for the depth.
        EXPECT_EQ(frustum.getAltitudes(), ViewAltitudes(4500, 3000));
        EXPECT_EQ(frustum.getPlanes()->first.GetOrigin().z, 4500);
        EXPECT_TRUE(isShownInLevelView(id, level, scene, settings));
        EXPECT_FALSE(isShownInLevelView(level, level, scene, settings));

        frustum.addListener(&observer);
        settings->notify(&IViewSettingsObserver::onViewSettingsChanged);
        const auto change = scene.createTransaction();
        shapeCast<CLevel>(change->getForModify(level))->setElevation(3300);
        scene.commitTransaction(nullptr, *change);
        shapeCast<CWall>(change->getForModify(id))->setHeight(100);
        scene.commitTransaction(nullptr, *change);
        // One entry holds the heights from before the level moved, the other those after it rose
        // by 300. The wall's new height leaves the view's heights alone and must add no third
        // entry.
        EXPECT_EQ(observer.heights, (std::vector<ViewAltitudes>{{4500, 3000}, {4800, 3300}}));
        // Drops the test's pointer; the frustum must not keep the settings alive and has no
        // altitudes from here on.
        settings.reset();
        EXPECT_FALSE(frustum.getAltitudes());
    }
    // The pointer is empty since the reset above.
    EXPECT_THROW(CLevelViewFrustum(level, &scene, settings), std::runtime_error);
    EXPECT_THROW(CLevelViewFrustum(level, nullptr, settings), std::runtime_error);
}
