/*
 * Checks which solid a floor gets from its outline, top and thickness, and how much openings take
 * out of it. Building holds a project with one level at 3000, and add() puts shapes on that level.
 * The first test adds its openings, calls connectAreaOpenings() and only then reads the bodies.
 */
#include "refhost/Floors.h"

#include "kernel/Contour.h"
#include "kernel/Solid.h"
#include "model/elements/Level.h"
#include "refhost/Project.h"

using namespace aec;
using namespace refhost;

namespace {

struct Building
{
    // Stands before upper, whose initialiser already adds the level to it.
    Project project{L"Building"};
    std::uint32_t upper = project.add<drawing::CLevel>([](drawing::CLevel& level) { level.setElevation(3000); });

    template <class Shape>
    std::uint32_t add(std::vector<MbCartPoint> corners, double top, double thickness)
    {
        return project.add<Shape>([&](Shape& shape) {
            shape.setLevelId(upper);
            shape.setPlacementZ(top);
            shape.setAreaShapeValue(thickness);
            shape.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, true)));
        });
    }
    const IShapeGeometry* bodies(std::uint32_t id) { return project.geometry().findShapeGeometry(id); }
};

} // namespace

TEST(Floor, HangsFromItsTopAndIsCutByItsOpenings)
{
    Building building;
    const std::uint32_t slab = building.add<CFloor>({{0, 0}, {5000, 0}, {5000, 4000}, {0, 4000}}, 0, 200);
    building.add<COpening>({{1000, 1000}, {2000, 1000}, {2000, 2000}, {1000, 2000}}, 0, 200);     // right through
    building.add<COpening>({{3000, 1000}, {4000, 1000}, {4000, 2000}, {3000, 2000}}, 0, 50);      // from above
    building.add<COpening>({{4500, 1000}, {6000, 1000}, {6000, 2000}, {4500, 2000}}, 1000, 1000); // above it
    building.project.connectAreaOpenings();

    // The slab hangs from 3000 down to 2800. getSolid() is uncut, 5 x 4 x 0.2 = 4 m3, while
    // getPrimarySolid() lacks 0.2 and 0.05.
    const IShapeGeometry& bodies = *building.bodies(slab);
    EXPECT_EQ(bodies.getSolid()->GetGabarit().pmin, MbCartPoint3D(0, 0, 2800));
    EXPECT_EQ(bodies.getSolid()->GetGabarit().pmax, MbCartPoint3D(5000, 4000, 3000));
    EXPECT_NEAR(bodies.getSolid()->GetVolume() * 1e-9, 4, 1e-9);
    EXPECT_NEAR(bodies.getPrimarySolid()->GetVolume() * 1e-9, 4 - 0.2 - 0.05, 1e-9);
}

TEST(Floor, HasNoBodyWhenItsOutlineCrossesItself)
{
    Building building;
    // A bow tie first, then a sound triangle with no thickness.
    EXPECT_FALSE(building.bodies(building.add<CFloor>({{0, 0}, {5000, 4000}, {5000, 0}, {0, 4000}}, 0, 200)));
    EXPECT_FALSE(building.bodies(building.add<CFloor>({{0, 0}, {5000, 0}, {5000, 4000}}, 0, 0)));
}
