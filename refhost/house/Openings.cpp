#include "model/openings/HoleRepresentation.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

namespace {

void addDoor(Project& project, std::uint32_t wallId, const MbCartPoint& middle, double width)
{
    project.addOpening({.point = {middle.x, middle.y, 0}, .supportWallId = wallId}, {{.height = 2100, .width = width}});
}

void addWindow(Project& project, std::uint32_t wallId, const MbCartPoint& middle, double width = 1500)
{
    // Along the wall, so that it is round in the bay.
    project.addOpening({.point = {middle.x, middle.y, 0}, .supportWallId = wallId},
                       {{.height = 1300, .width = width}, aec::eCuttingMode::Along}, 900);
}

// The openings that all storeys have, for walls that are joined.
void addOpeningsOfStorey(Project& project, const Storey& storey)
{
    addWindow(project, storey.south, {2000, 0});
    addWindow(project, storey.bay, {12000, 4000}, 4000);
    addWindow(project, storey.north, {8000, 8000});
    addWindow(project, storey.north, {2000, 8000});
    addWindow(project, storey.west, {0, 6250});
    addWindow(project, storey.west, {0, 2250});
    addDoor(project, storey.inner, {storey.innerWallX, 3500}, 900);
    addDoor(project, storey.inner, {storey.innerWallX, 5500}, 900);
}

} // namespace

void addOpenings(const House& house)
{
    addOpeningsOfStorey(house.project, house.ground);
    addOpeningsOfStorey(house.project, house.upper);
    addDoor(house.project, house.ground.south, {8000, 0}, 1200);
    addWindow(house.project, house.upper.south, {8000, 0});
}

} // namespace refhost
