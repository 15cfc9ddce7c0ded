/*
 * Measures the imported objects together and moves them by one common vector, which keeps their
 * places relative to each other.
 */
#include "convert/import/ImportShift.h"

#include "convert/import/ElementImport.h"
#include "kernel/Cube.h"
#include "model/activities/GabaritCalculator.h"
#include "model/activities/ShapesMover.h"
#include "model/elements/Level.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"

namespace aec {

void shiftImportedShapes(const CItemIdSet& ids, const CShapesMover& mover, ITransaction& target)
{
    MbCube box;
    for (const IModelObject* object : CObjectSet(target, ids))
        ElementImport::attempt("An imported object can't be measured",
                               [&] { box |= calculateGabarit(*object, target); });
    // Nothing could be measured, so there is no bottom to move from.
    if (box.IsEmpty())
        return;

    const MbCartPoint3D bottom = box.GetFaceCentre(4);
    const CItemIdSet levels = filterByTypes(target, ids, {drawing::CLevel::c_typeCode}).getIds();
    MbVector3D shift(-bottom.x, -bottom.y, levels.empty() ? -bottom.z : 0);
    if (levels.size() == 1) {
        auto* level = shapeCast<drawing::CLevel>(target.getForModify(*levels.begin()));
        // The elevation has to be read before it is set to 0: a level at 3000 with the bottom at
        // 2800 gives a shift of 200 up.
        shift.z = level->getElevation() - bottom.z;
        level->setElevation(0);
    }
    mover.move(ids, shift, target);
}

} // namespace aec
