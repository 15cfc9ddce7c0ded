#pragma once

#include "kernel/Rect.h"

#include <cstdint>

namespace refhost {

class Project;
class StyleSource;

// Layered materials of the sample house.
enum HouseMaterial : std::uint32_t
{
    OuterWall = 2,
    InnerWall,
    Slab,
    Roof,
};

constexpr double c_storeyHeight = 3000;
constexpr double c_kneeHeight = 650; // of the walls that carry the roof

// The hole in the slab of the upper floor, along the north wall. A stair from the ground floor rises to the east
// through it and arrives at its east end, with the ways to all rooms on its south side.
constexpr MbRect c_stairHole{6300, 6700, 9300, 7800};

// The wing, along its walls. It has two storeys like the house, but lower eaves.
constexpr MbRect c_wing{1300, -2600, 5100, 0};

// 10 by 8 metres from the origin, with a bay in the east and a wing in the south.
struct Storey
{
    std::uint32_t level;
    double innerWallX;
    std::uint32_t south, bay, north, west, inner, partition; // walls
    std::uint32_t wingWest, wingSouth;                       // of the wing
};

// What the parts of the sample house stand on and join to. Each subject has a file of its own in this folder, with a
// function that adds its objects; SampleHouse.cpp calls them.
struct House
{
    Project& project;
    Storey ground, upper;
    std::uint32_t atticLevel, atticGable; // the second one is its western wall
};

// A material, and what elements made of nothing else have; answers the id of the second. Density in kg/m3.
std::uint32_t addMaterial(StyleSource& styles, const wchar_t* name, std::uint32_t color, double density = 700);

House addShell(Project& project);       // materials, levels and walls
void addFoundation(const House& house); // footings and reinforcement
void addOpenings(const House& house);
void addFloors(const House& house); // slabs with the hole for a stair
void addStairs(const House& house); // with railings, and a ramp to the entrance
void addRooms(const House& house);  // between all walls
void addFrames(const House& house); // a porch and a carport
void addRoof(const House& house);
void addFurniture(const House& house);
void addServices(const House& house); // heating, water, drains, ventilation and light
void addGarages(const House& house);

} // namespace refhost
