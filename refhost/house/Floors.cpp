#include "refhost/Floors.h"
#include "aecmath/Contours.h"
#include "model/elements/Room.h"
#include "model/elements/Wall.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

namespace {

constexpr double c_thickness = 200;

// Along the outer walls, which are 400 thick: inside them, or outside for a negative distance.
aecmath::CElement2D makeOutline(const House& house, double inwards)
{
    MbContour baselines;
    for (const std::uint32_t id : {house.ground.south, house.ground.bay, house.ground.north, house.ground.west}) {
        const auto* wall = aec::shapeCast<aec::drawing::CWall>(house.project.objects().get(id));
        baselines.SegmentsAdd(wall->getGlobalBaseline().curve()->Duplicate());
    }
    return aecmath::CElement2D(OffsetContour(baselines, inwards).at(0));
}

void addSlab(Project& project, std::uint32_t levelId, const aecmath::CElement2D& outline)
{
    project.add<CFloor>([&](CFloor& slab) {
        slab.setLevelId(levelId);
        slab.setMaterialId(Slab);
        slab.setAreaShapeValue(c_thickness);
        slab.setGlobalBaseline(outline);
    });
}

// With its outline to be found between the walls.
void addRoom(Project& project, std::uint32_t levelId, const wchar_t* number, const wchar_t* name,
             const MbCartPoint& seed, double height = c_storeyHeight - c_thickness)
{
    project.add<aec::drawing::CRoom>([&](aec::drawing::CRoom& room) {
        room.setLevelId(levelId);
        room.setNumber(number);
        room.setName(name);
        room.setHeight(height);
        room.setSeedPoint(seed);
    });
}

} // namespace

void addFloors(const House& house)
{
    Project& project = house.project;
    addSlab(project, house.ground.level, makeOutline(house, -200)); // below the walls
    addSlab(project, house.upper.level, makeOutline(house, 200));   // between them
    addSlab(project, house.atticLevel, makeOutline(house, 200));
    project.add<COpening>([&](COpening& opening) {
        opening.setLevelId(house.upper.level);
        opening.setAreaShapeValue(c_thickness);
        opening.setGlobalBaseline(aecmath::CElement2D(aecmath::createRectContour(c_stairHole)));
    });
    project.connectAreaOpenings();
}

void addRooms(const House& house)
{
    Project& project = house.project;
    addRoom(project, house.ground.level, L"01", L"Living room", {8000, 4000});
    addRoom(project, house.ground.level, L"02", L"Kitchen", {2000, 2000});
    addRoom(project, house.ground.level, L"03", L"Study", {2000, 6000});
    addRoom(project, house.upper.level, L"11", L"Gallery", {8000, 4000});
    addRoom(project, house.upper.level, L"12", L"Bedroom", {2000, 2000});
    addRoom(project, house.upper.level, L"13", L"Bathroom", {2000, 6000});
    addRoom(project, house.atticLevel, L"21", L"Hobby room", {2000, 4000}, c_kneeHeight); // higher under the ridge
    addRoom(project, house.atticLevel, L"22", L"Store", {8000, 4000}, c_kneeHeight);
    project.findRooms();
}

} // namespace refhost
