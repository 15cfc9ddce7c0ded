#include "aecmath/Precise.h"
#include "convert/core/IfcImportError.h"
#include "convert/import/ElementImport.h"
#include "ifc2x3/IfcBuildingStorey.h"
#include "model/activities/ShapeRenamer.h"
#include "model/elements/Level.h"
#include "model/storage/ITransaction.h"

namespace aec {

namespace {

struct ImportedLevel
{
    std::uint32_t id;
    double height;
    std::optional<double> rise; // that the storey names beside its placement
};

// Some programs give all storeys one placement. Then their elevations tell how high they are, unless these are all the
// same, as those of two wings are.
void spreadLevels(std::vector<ImportedLevel>& levels, ITransaction& target)
{
    const auto hasSameHeight = [&](const ImportedLevel& level) { return level.height == levels[0].height; };
    const auto hasSameRise = [&](const ImportedLevel& level) { return level.rise == levels[0].rise; };
    if (!std::ranges::all_of(levels, hasSameHeight) || std::ranges::all_of(levels, hasSameRise))
        return;
    for (ImportedLevel& level : levels) {
        level.height += level.rise.value_or(0);
        shapeCast<drawing::CLevel>(target.getForModify(level.id))->setElevation(level.height);
    }
}

} // namespace

// A level for each storey, at the height of its placement, or else the one that it names. A file without usable storeys
// gets one, so that its elements have something to stand on.
void importLevels(ElementImport& run)
{
    std::vector<ImportedLevel> levels;
    run.forEach<IfcBuildingStorey>([&](const std::shared_ptr<IfcBuildingStorey>& storey) {
        const MbPlacement3D placement = run.context.getPlacementImporter().getGlobalPlacement(*storey);
        if (!aecmath::isEqual(placement.GetAxisZ(), MbVector3D::zAxis, Math::AngleEps))
            IFC_IMPORT_THROW(*storey, L"Unexpected placement orientation.");
        std::optional<double> named;
        if (storey->m_Elevation)
            named = run.context.getMeasureFactors().getLength(storey->m_Elevation);
        const bool isPlaced = storey->m_ObjectPlacement || !named;
        const double height = isPlaced ? placement.GetOrigin().z : *named;
        auto level = run.createObject<drawing::CLevel>();
        level->setElevation(height);
        level->setName(textOf(storey->m_Name));
        levels.push_back({run.addObject(*storey, std::move(level)), height, isPlaced ? named : std::nullopt});
    });

    if (levels.empty()) {
        auto level = run.createObject<drawing::CLevel>();
        constexpr std::uint32_t levelWithNumber = 2;
        CShapeRenamer(run.target, *run.services.texts).rename(*level, levelWithNumber);
        levels.push_back({run.target.create(std::move(level)), 0, {}});
    }
    spreadLevels(levels, run.target);
    run.context.setLowestLevelId(std::ranges::min_element(levels, {}, &ImportedLevel::height)->id);
}

} // namespace aec
