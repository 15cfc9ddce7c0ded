#include "model/elements/Wall.h"

#include "aecmath/Precise.h"
#include "base/Exceptions.h"
#include "kernel/Contour.h"
#include "model/TestAttributes.h"

namespace aec::drawing {
namespace {

using aecmath::LineSegment;

struct WallTest : testing::Test
{
    test::TestAttributes attributes{{{eAttribute::WallHeight, 3000.},
                                     {eAttribute::WallThickness, 300.},
                                     {eAttribute::WallElevation, 0.},
                                     {eAttribute::WallAlignment, 1},
                                     {eAttribute::WallOffset, 0.},
                                     {eAttribute::WallLayerDirection, 1},
                                     {eAttribute::WallLevelId, 100000u},
                                     {eAttribute::WallMaterial, 1},
                                     {eAttribute::WallReinforcementStyleId, 1},
                                     {eAttribute::WallMark, L""}}};
    CWall wall{{nullptr, &attributes, nullptr}};
};

MbRect extents(const CWall& wall)
{
    MbRect box;
    wall.getContour()->AddYourGabaritMtr(box, MbMatrix());
    return box;
}

TEST_F(WallTest, StandsBesideItsBaseline)
{
    const struct
    {
        const char* name;
        int alignment;
        double offset, yMin, yMax;
    } cases[] = {
        {"right of the baseline", 0, 0, -300, 0},
        {"centred", 1, 0, -150, 150},
        {"left of the baseline", 2, 0, 0, 300},
        {"left of it, moved to the right", 2, 50, -50, 250},
        {"an unknown alignment is centred", 7, 0, -150, 150},
    };
    wall.setGlobalBaseline(LineSegment({0, 0}, {5000, 0}));
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        wall.setAlignment(c.alignment);
        wall.setOffset(c.offset);
        EXPECT_TRUE(aecmath::isEqual(extents(wall), {0, c.yMin, 5000, c.yMax}));
        EXPECT_FALSE(wall.isDegenerate());
    }
}

} // namespace
} // namespace aec::drawing
