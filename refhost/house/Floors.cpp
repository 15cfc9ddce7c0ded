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
    for (const std::uint32_t level : {house.ground.level, house.upper.level, house.atticLevel}) {
        const double inwards = level == house.ground.level ? -200 : 200; // below the walls, then between them
        addSlab(project, level, makeOutline(house, inwards));
        addSlab(project, level, makeWingOutline(inwards));
    }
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
    addRoom(project, house.ground.level, L"04", L"Dining room", c_wing.GetCenter());
    addRoom(project, house.upper.level, L"11", L"Gallery", {8000, 4000});
    addRoom(project, house.upper.level, L"12", L"Bedroom", {2000, 2000});
    addRoom(project, house.upper.level, L"13", L"Bathroom", {2000, 6000});
    addRoom(project, house.upper.level, L"14", L"Children's room", c_wing.GetCenter());
    addRoom(project, house.atticLevel, L"21", L"Hobby room", {2000, 4000}, c_kneeHeight); // higher under the ridge
    addRoom(project, house.atticLevel, L"22", L"Store", {8000, 4000}, c_kneeHeight);
    project.findRooms();
}

} // namespace refhost
