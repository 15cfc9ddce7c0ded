#include "model/elements/Sandwich.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Wall.h"
#include "model/elements/WallFooting.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

namespace {

constexpr std::uint32_t c_reinforced = 2; // any style but 1 stands for reinforcement

} // namespace

// A strip under the slab below every wall of the ground floor, the one in the south reinforced, and a pad under each
// post of the porch; and the partition as a reinforced wall that braces the house.
void addFoundation(const House& house)
{
    constexpr double depth = 500, sides = 200;
    Project& project = house.project;
    const std::uint32_t concrete = addMaterial(project.styles(), L"Reinforced concrete", 0xFFB8B8B0, 2400);
    for (const std::uint32_t id : project.objects().getIdsByType(aec::drawing::CWall::c_typeCode)) {
        const auto& wall = project.get<aec::drawing::CWall>(id);
        if (wall.getLevelId() != house.ground.level)
            continue;
        project.add<aec::drawing::CWallFooting>([&](aec::drawing::CWallFooting& footing) {
            footing.setLevelId(house.ground.level);
            footing.setElevationOffset(-c_slabThickness - depth);
            footing.setHeight(depth);
            footing.setLowerWidth(wall.getThickness() + 2 * sides);
            footing.setMaterialId(concrete);
            footing.setReinforcementStyleId(id == house.ground.south ? c_reinforced : aec::c_emptyStyleId);
            footing.setGlobalBaseline(wall.getGlobalBaseline());
        });
    }
    for (const double x : {6600., 9400.})
        project.add<aec::drawing::CSingleFooting>([&](aec::drawing::CSingleFooting& footing) {
            footing.setLevelId(house.ground.level);
            footing.setElevationOffset(-depth);
            footing.setPlacement(MbPlacement3D(MbCartPoint3D(x, -1800, 0)));
            footing.setAttributes({{aec::eAttribute::SingleFootingHeight, depth},
                                   {aec::eAttribute::SingleFootingLowerWidth, 500.},
                                   {aec::eAttribute::SingleFootingLowerDepth, 500.}});
            footing.setMaterialId(concrete);
        });
    project.change<aec::drawing::CWall>(house.ground.partition, [&](aec::drawing::CWall& partition) {
        partition.setMaterialId(concrete);
        partition.setReinforcementStyleId(c_reinforced);
    });
    project.connectWallFootings();
}

} // namespace refhost
