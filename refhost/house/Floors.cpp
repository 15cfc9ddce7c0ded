#include "refhost/Floors.h"
#include "aecmath/Contours.h"
#include "model/elements/Wall.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

namespace {

// Along the outer walls, which are 400 thick: inside them, or outside for a negative distance.
aecmath::CElement2D makeOutline(const House& house, double inwards)
{
    MbContour baselines;
    for (const std::uint32_t id : {house.ground.south, house.ground.bay, house.ground.north, house.ground.west}) {
        const auto& wall = house.project.get<aec::drawing::CWall>(id);
        baselines.SegmentsAdd(wall.getGlobalBaseline().curve()->Duplicate());
    }
    return aecmath::CElement2D(OffsetContour(baselines, inwards).at(0));
}

// The same for the wing, up to the outer face of the south wall.
aecmath::CElement2D makeWingOutline(double inwards)
{
    return aecmath::CElement2D(aecmath::createRectContour(
        {c_wing.left + inwards, c_wing.bottom + inwards, c_wing.right - inwards, c_wing.top - 200}));
}

void addSlab(Project& project, std::uint32_t levelId, const aecmath::CElement2D& outline)
{
    project.add<CFloor>([&](CFloor& slab) {
        slab.setLevelId(levelId);
        slab.setMaterialId(Slab);
        slab.setAreaShapeValue(c_slabThickness);
        slab.setGlobalBaseline(outline);
    });
}

} // namespace

void addFloors(const House& house)
{
    Project& project = house.project;
    for (const std::uint32_t level : {house.ground.level, house.upper.level, house.atticLevel}) {
        const double inwards = level == house.ground.level ? -200 : 200; // below the walls, then between them
        addSlab(project, level, makeOutline(house, inwards));
        addSlab(project, level, makeWingOutline(inwards));
    }
    project.add<COpening>([&](COpening& opening) {
        opening.setLevelId(house.upper.level);
        opening.setAreaShapeValue(c_slabThickness);
        opening.setGlobalBaseline(aecmath::CElement2D(aecmath::createRectContour(c_stairHole)));
    });
    project.connectAreaOpenings();
}

} // namespace refhost
