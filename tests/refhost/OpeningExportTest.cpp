#include "kernel/Solid.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "refhost/Project.h"

using aec::drawing::CWall;
using aecmath::ePrimitiveForm;
using aecmath::LineSegment;

namespace {

// Walls 300 thick and 3000 high on a level at 3000.
struct OpeningExport : testing::Test
{
    std::uint32_t addWall(const aecmath::CElement2D& baseline)
    {
        return project.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setThickness(300);
            wall.setGlobalBaseline(baseline);
        });
    }

    refhost::Project project;
    std::uint32_t level = project.add<aec::drawing::CLevel>([](auto& upper) { upper.setElevation(3000); });
};

} // namespace

TEST_F(OpeningExport, TakesOpeningsOutOfTheFinishedBodyOnly)
{
    const std::uint32_t wall = addWall(LineSegment({0, 0}, {5000, 0}));
    const std::uint32_t door =
        project.addOpening({.point = {1000, 0, 0}, .supportWallId = wall}, {.form = {.height = 2100, .width = 900}});
    project.addOpening({.point = {3000, 0, 0}, .supportWallId = wall}, {.form = {.height = 1000, .width = 1000}}, 800);

    const refhost::GeometrySource& geometry = project.geometry();
    const aec::IShapeGeometry& body = *geometry.findShapeGeometry(wall);
    EXPECT_NEAR(body.getSolid()->GetVolume(), 4500e6, 1);
    EXPECT_NEAR(body.getPrimarySolid()->GetVolume(), 4500e6 - 567e6 - 300e6, 1);
    EXPECT_NEAR(geometry.findShapeGeometry(door)->getSolid()->GetVolume(), 567e6, 1);
    EXPECT_EQ(geometry.getRelatedShapeIds(door), CItemIdSet({wall}));
}
