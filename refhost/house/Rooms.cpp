/*
 * Adds the rooms of three levels, each with a point inside it instead of an outline, and has the
 * project find the outlines at the end. The walls must stand and be joined before.
 */
#include "model/elements/Room.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

namespace {

// With its outline to be found between the walls.
void addRoom(Project& project, std::uint32_t levelId, const wchar_t* number, const wchar_t* name,
             const MbCartPoint& seed, double height = c_storeyHeight - c_slabThickness)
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

void addRooms(const House& house)
{
    Project& project = house.project;
    // The seeds keep clear of the walls: the inner one is at x = 4000 here and 6000 above, the
    // partition at y = 4500.
    addRoom(project, house.ground.level, L"01", L"Living room", {8000, 4000});
    addRoom(project, house.ground.level, L"02", L"Kitchen", {2000, 2000});
    addRoom(project, house.ground.level, L"03", L"Study", {2000, 6000});
    addRoom(project, house.ground.level, L"04", L"Dining room", c_wing.GetCenter());
    addRoom(project, house.upper.level, L"11", L"Gallery", {8000, 4000});
    addRoom(project, house.upper.level, L"12", L"Bedroom", {2000, 2000});
    addRoom(project, house.upper.level, L"13", L"Bathroom", {2000, 6000});
    addRoom(project, house.upper.level, L"14", L"Children's room", c_wing.GetCenter());
    // The attic has no partition, so one seed on either side of x = 6000 is enough.
    addRoom(project, house.atticLevel, L"21", L"Hobby room", {2000, 4000}, c_kneeHeight); // higher under the ridge
    addRoom(project, house.atticLevel, L"22", L"Store", {8000, 4000}, c_kneeHeight);
    project.findRooms();
}

} // namespace refhost
