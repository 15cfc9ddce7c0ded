/*
 * Moves imported shapes so that the box around the mesh shapes among them comes to the origin in
 * plan. In height the shift depends on the levels in the set: none or one brings the box to zero,
 * several keep their elevations. Measuring comes first, and nothing moves when there is no mesh to
 * measure.
 */
#include "convert/core/ImportShift.h"

#include "kernel/Cube.h"
#include "model/core/ObjectSet.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/storage/ITransaction.h"

namespace aec {

namespace {

double getLevelElevation(const IObjectProvider& provider, const CLevelBasedShape& shape)
{
    const auto* level = shapeCast<drawing::CLevel>(provider.get(shape.getLevelId()));
    return level ? level->getElevation() : 0;
}

} // namespace

void shiftImportedShapes(const CItemIdSet& ids, ITransaction& target)
{
    const CObjectSet objects(target, ids);
    MbCube box;
    std::vector<std::uint32_t> levels;
    for (const IModelObject* object : objects) {
        if (const auto* mesh = shapeCast<drawing::CIfcMeshShape>(object)) {
            MbCube extents = mesh->getLocalGabarit();
            // The extents count from the shape's level, so boxes are comparable only with its
            // elevation added.
            extents.Move({0, 0, getLevelElevation(target, *mesh)});
            box |= extents;
        } else if (shapeCast<drawing::CLevel>(object)) {
            levels.push_back(object->getId());
        }
    }
    if (box.IsEmpty())
        return;

    const MbCartPoint3D bottom = box.GetFaceCentre(4);
    MbVector3D shift(-bottom.x, -bottom.y, levels.empty() ? -bottom.z : 0);
    if (levels.size() == 1) {
        auto* level = shapeCast<drawing::CLevel>(target.getForModify(levels.front()));
        // Must read the elevation before it is zeroed. With a level at 3000 and a box from 3200,
        // the shapes move by -200.
        shift.z = level->getElevation() - bottom.z;
        level->setElevation(0);
    }

    MbMatrix3D matrix;
    matrix.Move(shift);
    for (const std::uint32_t id : ids) {
        if (auto* shape = shapeCast<CPlacementBasedShape>(target.getForModify(id))) {
            MbPlacement3D placement = shape->getPlacement();
            placement.Transform(matrix);
            shape->setPlacement(placement);
        }
    }
}

} // namespace aec
