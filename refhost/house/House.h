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

constexpr double c_storeyHeight = 3000, c_slabThickness = 200;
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

// What the parts of the sample house stand on and join to.
struct House
{
    Project& project;
    Storey ground, upper;
    std::uint32_t atticLevel, atticGable; // the second one is its western wall
};

// A material, and a sandwich of that one layer. Elements ask for the sandwich, whose id this returns. Density in kg/m3.
std::uint32_t addMaterial(StyleSource& styles, const wchar_t* name, std::uint32_t color, double density = 700);

// The ports of the boiler, which heats the house and its water.
namespace BoilerPort {
enum : std::uint32_t
{
    ColdWater,
    HotWater,
    Return,
    Flow,
};
}

// The parts, each in a file that is called like its function.
House addShell(Project& project);                        // levels, walls and their layers
void addFoundation(const House& house);                  // footings, and what is reinforced
void addOpenings(const House& house);                    // doors and windows
void addFloors(const House& house);                      // slabs, and an opening in one
void addStairs(const House& house);                      // a stair, a ramp and railings
void addRooms(const House& house);                       // that find their outlines between the walls
void addFrames(const House& house);                      // columns, beams and plates
void addRoof(const House& house);                        // of slopes and gables
void addFurniture(const House& house);                   // elements with bodies of their own
std::uint32_t addHeating(const House& house);            // a boiler, radiators and pipes; answers the boiler
void addWater(const House& house, std::uint32_t boiler); // plumbing fixtures, taps, valves and drains
void addVentilation(const House& house);                 // ducts with a fan and air terminals
void addLighting(const House& house);                    // lamps, a switch, a board and cables
void addGarages(const House& house);                     // an assembly that stands in two places

} // namespace refhost
