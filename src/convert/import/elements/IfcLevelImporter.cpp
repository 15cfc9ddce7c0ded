#include "convert/core/IfcImportError.h"
#include "convert/import/ElementImport.h"
#include "ifc2x3/IfcBuildingStorey.h"
#include "model/activities/ShapeRenamer.h"
#include "model/elements/Level.h"
#include "model/storage/ITransaction.h"

namespace aec {

// A level for each storey, at the height of its placement, or else the one that it names. A file without usable storeys
// gets one, so that its elements have something to stand on.
void importLevels(ElementImport& run)
{
    std::set<std::pair<double, std::uint32_t>> levels; // from the bottom up
    run.forEach<IfcBuildingStorey>([&](const std::shared_ptr<IfcBuildingStorey>& storey) {
        const MbPlacement3D placement = run.context.getPlacementImporter().getGlobalPlacement(*storey);
        if (placement.GetAxisZ() != MbVector3D::zAxis)
            IFC_IMPORT_THROW(*storey, L"Unexpected placement orientation.");
        auto level = run.createObject<drawing::CLevel>();
        const double height = storey->m_ObjectPlacement || !storey->m_Elevation
                                  ? placement.GetOrigin().z
                                  : run.context.getMeasureFactors().getLength(storey->m_Elevation);
        level->setElevation(height);
        level->setName(textOf(storey->m_Name));
        levels.emplace(height, run.addObject(*storey, std::move(level)));
    });

    if (levels.empty()) {
        auto level = run.createObject<drawing::CLevel>();
        constexpr std::uint32_t levelWithNumber = 2;
        CShapeRenamer(run.target, *run.services.texts).rename(*level, levelWithNumber);
        levels.emplace(0, run.target.create(std::move(level)));
    }
    run.context.setLowestLevelId(levels.begin()->second);
}

} // namespace aec
