/*
 * Draws one garage from walls, a rolling door and two slabs, gathers the ids of these parts into
 * an assembly and places two instances of it. The assembly is made only when the set of parts is
 * complete. The positions of the instances are tied to the outline of the slabs, not to the wall
 * lines.
 */
#include "aecmath/Contours.h"
#include "model/elements/AssemblyShape.h"
#include "model/elements/Wall.h"
#include "model/openings/Door.h"
#include "model/openings/DoorStyleDesc.h"
#include "refhost/Floors.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

namespace {

std::uint32_t addRollingDoorStyle(StyleSource& styles)
{
    aec::CDoorStyleDesc style;
    style.name = L"Garage door";
    style.materialId = addMaterial(styles, L"Green paint", 0xFF4F6B57);
    style.setLeafs({{.kind = aec::eDoorLeafKind::RollingUp}});
    return styles.add(style);
}

} // namespace

// Two equal garages in the west, drawn once.
void addGarages(const House& house)
{
    constexpr double height = 2500, thickness = 200;
    const MbRect plan(-10000, 0, -6800, 6000); // along the walls
    Project& project = house.project;
    CItemIdSet parts;

    std::uint32_t front = 0;
    // Counting down leaves the wall of side 0 in front, which the door needs: its point lies on
    // the bottom edge of the plan. The modulo leads side 3 back to the first corner.
    for (int side = 3; side >= 0; --side)
        parts.insert(front = project.add<aec::drawing::CWall>([&](aec::drawing::CWall& wall) {
            wall.setLevelId(house.ground.level);
            wall.setMaterialId(InnerWall);
            wall.setThickness(thickness);
            wall.setHeight(height);
            wall.setGlobalBaseline(aecmath::LineSegment(plan.GetVertex(side), plan.GetVertex((side + 1) % 4)));
        }));
    project.connectWalls();
    parts.insert(project.addOpening({.point = {plan.GetCenter().x, plan.bottom, 0}, .supportWallId = front},
                                    {{.height = 2100, .width = 2500}}, 0,
                                    {aec::drawing::CDoor::c_typeCode, addRollingDoorStyle(project.styles())}));
    // Slabs are placed by their upper face: the floor fills -200 to 0, and the roof 2500 to 2700,
    // right on top of the walls.
    for (const double top : {0., height + thickness})
        parts.insert(project.add<CFloor>([&](CFloor& slab) {
            slab.setLevelId(house.ground.level);
            slab.setMaterialId(Slab);
            slab.setAreaShapeValue(thickness);
            slab.setPlacementZ(top);
            // Half the wall thickness is added all round, so the slabs end at the outer faces.
            slab.setGlobalBaseline(aecmath::CElement2D(
                aecmath::createRectContour({plan.left - 100, plan.bottom - 100, plan.right + 100, plan.top + 100})));
        }));

    const aec::Guid garage = project.makeAssembly(L"Garage", parts);
    // The first instance stands where the parts were drawn, with its corner at -10000 - 100. The
    // second is 3600 further west; as the slabs are 3400 wide, a gap of 200 remains.
    for (const double x : {-10100., -13700.})
        project.add<aec::drawing::CAssemblyShape>([&](aec::drawing::CAssemblyShape& instance) {
            constexpr int lowerLeftCorner = 6;
            instance.setAssemblyId(garage);
            instance.setLevelId(house.ground.level);
            instance.setInsertPointPlacement(lowerLeftCorner);
            instance.setPlacement(MbPlacement3D(MbCartPoint3D(x, -100, 0)));
        });
}

} // namespace refhost
