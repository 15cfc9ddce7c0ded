/*
 * Builds what the other parts stand on: the layers, two storeys and an attic, with their walls.
 * Materials come first, because walls refer to them by fixed ids, and the walls are joined last,
 * when all of them are there. The ids that later parts need are returned in a House.
 */
#include "model/elements/Level.h"
#include "model/elements/Sandwich.h"
#include "model/elements/Wall.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

namespace {

using aecmath::CElement2D;
using aecmath::LineSegment;

void addMaterials(StyleSource& styles)
{
    // These number the single materials, while HouseMaterial numbers the sandwiches made of them.
    // Both begin at 2, so Plaster and OuterWall share a value but live in different collections;
    // walls take the id of a sandwich.
    enum : aec::MaterialId
    {
        Plaster = 2,
        Brick,
        Insulation,
        Tiles,
        Screed,
        PrecastConcrete,
    };
    // The ids are chosen here, not given out by add, so the key and the id inside each entry must
    // agree.
    styles.getStyles<aec::Material>().addStyles({
        {Plaster, {.id = Plaster, .name = L"Plaster", .color = 0xFFF0EDE5}},
        {Brick, {.id = Brick, .name = L"Brick", .color = 0xFFB5543C}},
        {Insulation, {.id = Insulation, .name = L"Insulation", .color = 0xFFE8D27A}},
        {Tiles, {.id = Tiles, .name = L"Tiles", .color = 0xFF8C3B2E}},
        {Screed, {.id = Screed, .name = L"Screed", .color = 0xFFC9C5BA}},
        {PrecastConcrete, {.id = PrecastConcrete, .name = L"Precast concrete", .color = 0xFFA9A9A4}},
    });
    // The layer without a thickness takes what the others leave: in an outer wall of 400 that is
    // 400 - 15 - 120 - 15 = 250 of brick, in an inner one of 150 it is 120.
    styles.getStyles<aec::Sandwich>().addStyles({
        {OuterWall,
         {.id = OuterWall,
          ._layers = {{Plaster, 15}, {Brick, std::nullopt}, {Insulation, 120}, {Plaster, 15}},
          .name = L"Outer wall"}},
        {InnerWall,
         {.id = InnerWall, ._layers = {{Plaster, 15}, {Brick, std::nullopt}, {Plaster, 15}}, .name = L"Inner wall"}},
        {Slab, {.id = Slab, ._layers = {{Screed, 50}, {PrecastConcrete, std::nullopt}}, .name = L"Slab"}},
        {Roof, {.id = Roof, ._layers = {{Tiles, 40}, {Insulation, std::nullopt}, {Plaster, 15}}, .name = L"Roof"}},
    });
}

std::uint32_t addLevel(Project& project, const wchar_t* name, double elevation)
{
    return project.add<aec::drawing::CLevel>([&](aec::drawing::CLevel& level) {
        level.setName(name);
        level.setElevation(elevation);
    });
}

// The layers of an outer wall differ from side to side, so the direction of the baseline matters:
// keep it counter-clockwise round the building.
std::uint32_t addWall(Project& project, std::uint32_t levelId, HouseMaterial material, double thickness,
                      const CElement2D& baseline, double height = c_storeyHeight)
{
    return project.add<aec::drawing::CWall>([&](aec::drawing::CWall& wall) {
        wall.setLevelId(levelId);
        wall.setMaterialId(material);
        wall.setThickness(thickness);
        wall.setHeight(height);
        wall.setGlobalBaseline(baseline);
    });
}

// The wing stands against the south wall.
const MbCartPoint c_wingCorners[] = {c_wing.GetVertex(3), c_wing.GetVertex(0), c_wing.GetVertex(1),
                                     c_wing.GetVertex(2)};

// 10 by 8 metres, counter-clockwise, with a bay in the east. The inner walls divide it into three rooms; the wing is
// one more.
Storey addStorey(Project& project, std::uint32_t levelId, double innerWallX)
{
    const MbCartPoint southWest(0, 0), southEast(10000, 0), northEast(10000, 8000), northWest(0, 8000);
    const auto addOuterWall = [&](const CElement2D& baseline) {
        return addWall(project, levelId, OuterWall, 400, baseline);
    };
    const auto addInnerWall = [&](const CElement2D& baseline) {
        // Inner walls end below the slab of the next floor, at 3000 - 200 = 2800, while the outer
        // ones go up the full storey.
        return addWall(project, levelId, InnerWall, 150, baseline, c_storeyHeight - c_slabThickness);
    };
    std::uint32_t wing[3];
    // Four corners make three sides, west, south and east; the south wall of the house closes the
    // fourth. The id of the eastern one is not kept.
    for (int side = 0; side < 3; ++side)
        wing[side] = addOuterWall(LineSegment(c_wingCorners[side], c_wingCorners[side + 1]));
    return {
        .level = levelId,
        .innerWallX = innerWallX,
        .south = addOuterWall(LineSegment(southWest, southEast)),
        .bay = addOuterWall(aecmath::ArcByCenter(southEast, {7000, 4000}, northEast, true)),
        .north = addOuterWall(LineSegment(northEast, northWest)),
        .west = addOuterWall(LineSegment(northWest, southWest)),
        .inner = addInnerWall(LineSegment({innerWallX, 0}, {innerWallX, 8000})),
        .partition = addInnerWall(LineSegment({0, 4500}, {innerWallX, 4500})),
        .wingWest = wing[0],
        .wingSouth = wing[1],
    };
}

// Low walls under the eaves; those in the gables and the wing and the inner one reach through the roof, which cuts
// them. Answers the western one.
std::uint32_t addAttic(Project& project, std::uint32_t levelId)
{
    // The same corners and arc as in addStorey, so a change to the outline has to be made in both.
    const MbCartPoint southWest(0, 0), southEast(10000, 0), northEast(10000, 8000), northWest(0, 8000);
    constexpr double overTheRidge = 5000;
    addWall(project, levelId, OuterWall, 400, LineSegment(southWest, southEast), c_kneeHeight);
    addWall(project, levelId, OuterWall, 400, aecmath::ArcByCenter(southEast, {7000, 4000}, northEast, true),
            c_kneeHeight);
    addWall(project, levelId, OuterWall, 400, LineSegment(northEast, northWest), c_kneeHeight);
    // Stands over the inner wall of the upper floor, which is at x = 6000, too.
    addWall(project, levelId, InnerWall, 150, LineSegment({6000, 0}, {6000, 8000}), overTheRidge);
    for (int side = 0; side < 3; ++side)
        addWall(project, levelId, OuterWall, 400, LineSegment(c_wingCorners[side], c_wingCorners[side + 1]),
                overTheRidge);
    return addWall(project, levelId, OuterWall, 400, LineSegment(northWest, southWest), overTheRidge);
}

} // namespace

House addShell(Project& project)
{
    addMaterials(project.styles());
    // Members in braces are initialised in order, so the levels and their walls are added from the
    // bottom up.
    House house{.project = project,
                .ground = addStorey(project, addLevel(project, L"Ground floor", 0), 4000),
                .upper = addStorey(project, addLevel(project, L"Upper floor", c_storeyHeight), 6000),
                .atticLevel = addLevel(project, L"Attic", 2 * c_storeyHeight),
                .atticGable = 0};
    // Had to wait for the level of the attic, hence the 0 above.
    house.atticGable = addAttic(project, house.atticLevel);
    // One call for the walls of all levels; a wall added later would not be part of it.
    project.connectWalls();
    return house;
}

} // namespace refhost
