/*
 * Adds the stair, its railings and the ramp to the entrance. The stair and the railings on the
 * upper floor are both measured from c_stairHole, so they move along with it. The stair comes
 * before the railing on its side, which refers to it by id.
 */
#include "kernel/Contour.h"
#include "model/elements/Railing.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/Ramp.h"
#include "model/elements/Stairway.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

using namespace aec::drawing;

namespace {

constexpr int c_flight = 1; // the name of the stair's only segment

// The segment gets a name, because the railing finds its flight by that and not by an index.
aecmath::CElement2D makeFlight(const MbCartPoint& from, const MbCartPoint& to)
{
    SPtr<MbContour> contour(new MbContour(aecmath::LineSegment(from, to).curve()));
    contour->SetSegmentsNames(std::vector<std::uint32_t>{c_flight});
    return aecmath::CElement2D(contour);
}

} // namespace

// A stair to the upper floor with a railing on its open side, railings round its hole there, and a ramp to the door.
void addStairs(const House& house)
{
    Project& project = house.project;
    StyleSource& styles = project.styles();
    const double middle = c_stairHole.GetCenter().y;
    const std::uint32_t stair = project.add<CStairway>([&](CStairway& stairway) {
        stairway.setLevelId(house.ground.level);
        stairway.setHeight(c_storeyHeight);
        stairway.setStepCount(17);
        stairway.setWidth(c_stairHole.Height() - 100);
        stairway.setMaterialId(addMaterial(styles, L"Beech", 0xFFD9B88F));
        // 17 steps of 240 make 4080, so the flight begins at x = 9300 - 4080 = 5220 and arrives at
        // the east end of the hole.
        stairway.setGlobalBaseline(makeFlight({c_stairHole.right - 17 * 240, middle}, {c_stairHole.right, middle}));
    });
    project.add<CRailingByObject>([&](CRailingByObject& railing) {
        railing.setHostReference({stair, c_flight, 2});
        railing.setHeight(900);
    });

    // The railings stand 50 outside the hole, on its south and west; the north has the wall, and
    // the east stays open for arriving.
    const MbCartPoint southEast(c_stairHole.right, c_stairHole.bottom - 50),
        southWest(c_stairHole.left - 50, c_stairHole.bottom - 50), northWest(c_stairHole.left - 50, c_stairHole.top);
    for (const auto& side : {aecmath::LineSegment(southEast, southWest), aecmath::LineSegment(southWest, northWest)})
        project.add<CRailing>([&](CRailing& railing) {
            railing.setLevelId(house.upper.level);
            railing.setGlobalBaseline(side);
        });

    constexpr double rise = 300;
    project.add<CRamp>([&](CRamp& ramp) {
        ramp.setLevelId(house.ground.level);
        ramp.setElevationOffset(-rise);
        ramp.setHeight(rise);
        ramp.setWidth(1600);
        ramp.setMaterialId(addMaterial(styles, L"Paving", 0xFF9A958C, 2200));
        // The slope is 1 in 12: the ramp climbs 300 over 3600, from y = -3800 to the outer face of
        // the south wall at -200.
        ramp.setGlobalBaseline(aecmath::LineSegment({8000, -200 - 12 * rise}, {8000, -200}));
    });
}

} // namespace refhost
