#include "aecmath/Curves.h"
#include "aecmath/Rotation.h"
#include "aecmath/Solids.h"
#include "convert/core/IfcImportError.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcImportLogger.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/elements/IfcHoleImporter.h"
#include "convert/import/elements/ImportedBaselines.h"
#include "convert/import/elements/MeshShapeImport.h"
#include "convert/import/elements/SharedOpenings.h"
#include "convert/import/geometry/IfcContourImporter.h"
#include "convert/import/geometry/IfcCurveImporter.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "convert/import/geometry/UprightExtrusion.h"
#include "convert/import/materials/IfcMaterialAssociation.h"
#include "ifc2x3/IfcCompositeCurve.h"
#include "ifc2x3/IfcCurve.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcWallStandardCase.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "kernel/Region.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/openings/WallOpenings.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/Transaction.h"

#include <ranges>

// A wall becomes a wall of the model when its body is what the model would make of it: one band, as wide from end to
// end as the layers are thick, extruded upwards. Its openings come with it, and they, too, must be what the model would
// make of them. Any other wall keeps its body as a mesh shape, with its openings cut.
//
// The model shapes the ends of walls where they meet, but the file knows better what shape they have. So an imported
// wall keeps its outline, however it is joined.
namespace aec {

namespace {

using aecmath::CSides;
using drawing::CWall;

aecmath::CElement2D readBaseline(const IfcWall& wall, const IfcRepresentation& axis, const MbPlacement3D& wallOnLevel,
                                 const ifc::CIfcMeasureFactorsProvider& factors)
{
    if (axis.m_Items.size() == 1)
        if (const auto curve = std::dynamic_pointer_cast<IfcCurve>(axis.m_Items.front())) {
            aecmath::CElement2D baseline(std::dynamic_pointer_cast<IfcCompositeCurve>(curve)
                                             ? CIfcContourImporter::convert(*curve, factors)
                                             : ifc::CIfcCurveImporter::convert(*curve, factors));
            baseline.transform(aecmath::toMatrix2D(wallOnLevel.GetMatrixFrom()));
            if (baseline.type() != aecmath::Element2DType::Circle && baseline.length() > 0)
                return baseline;
        }
    IFC_IMPORT_THROW(wall, L"No baseline for wall");
}

// 2 when the layers run from the right of the baseline to the left, else 1.
int readLayerDirection(const IfcWall& wall, const aecmath::CElement2D& baseline, const MbPlacement3D& wallOnLevel)
{
    const auto usage = std::dynamic_pointer_cast<IfcMaterialLayerSetUsage>(ifc::getAssociatedMaterial(wall));
    if (!usage)
        return 1;
    if (usage->m_LayerSetDirection != IfcLayerSetDirectionEnum::AXIS2)
        IFC_IMPORT_THROW(wall, L"Not supported material layer usage for wall");
    const MbVector axisY = MbVector(0, 1) * aecmath::toMatrix2D(wallOnLevel.GetMatrixFrom());
    const bool isLeftAlongY = axisY * baseline.curve()->Normal(baseline.tBegin()) > 0;
    return (usage->m_DirectionSense == IfcDirectionSenseEnum::POSITIVE) == isLeftAlongY ? 2 : 1;
}

// Files of this system say which side of the wall its baseline is.
std::optional<int> readAlignment(const IfcWall& wall)
{
    const auto property = ifc::findProperty(wall, L"PS_TUVEL_WallBaselineOffset", L"BaselineOffset");
    const int alignment = property ? ifc::getPropertyValue<IfcInteger>(*property).m_value : -1;
    return alignment >= 0 && alignment <= 2 ? std::optional(alignment) : std::nullopt;
}

// Puts the band where the sides lie.
void setBand(CWall& wall, const aecmath::CElement2D& baseline, const CSides& sides, std::optional<int> alignment)
{
    const auto offsetOf = [&](const SPtr<MbCurve>& side) {
        // Where the baseline has a corner, short pieces may lead round it.
        const auto pieces = aecmath::getSimpleCurves(*side);
        const auto longest = std::ranges::max_element(pieces, {}, &MbCurve::GetMetricLength);
        return aecmath::getOffsetFromCurve(*baseline.curve(), (*longest)->GetMiddlePoint());
    };
    const double left = offsetOf(sides.getLeftCurve()), right = offsetOf(sides.getRightCurve());
    const double thickness = left - right, centre = (left + right) / 2;
    if (!alignment)
        alignment = aecmath::isEqual(centre, 0, aecmath::meetingTolerance) ? 1 : centre < 0 ? 0 : 2;
    const double offset = (*alignment - 1) * thickness / 2 - centre;
    wall.setThickness(thickness);
    wall.setGlobalBaseline(baseline);
    wall.setAlignment(*alignment);
    wall.setOffset(aecmath::isEqual(offset, 0, aecmath::meetingTolerance) ? 0 : offset);
}

struct NativeWall
{
    std::unique_ptr<CWall> wall;
    CSides sides;
    SPtr<MbRegion> plan;
    std::vector<ImportedHole> holes;
};
using NativeWalls = std::map<int, NativeWall>; // by entity

// False when the model has no opening like that.
bool addHole(ElementImport& run, const std::shared_ptr<IfcOpeningElement>& opening, NativeWall& native)
{
    auto hole = importHole(run, opening, *native.wall, native.plan);
    if (hole)
        native.holes.push_back(std::move(*hole));
    return hole.has_value();
}

bool passesBy(const ElementImport& run, const IfcOpeningElement& opening, const NativeWall& native)
{
    return passesBy(run, opening, *native.wall, native.plan);
}

// Without the openings that it shares with others. Nothing for a wall that is no plain extrusion.
std::optional<NativeWall> makeWall(ElementImport& run, const std::shared_ptr<IfcWallStandardCase>& source,
                                   const std::set<int>& sharedOpenings)
{
    const ifc::CIfcMeasureFactorsProvider& factors = run.context.getMeasureFactors();
    const CIfcRepresentationGetter representations(*source, run.context);
    const auto solid = representations.getSweptSolidBody();
    if (!solid || !representations.hasAxisRepresentation())
        return std::nullopt;
    const auto layers = ifc::findLayerSet(*source, factors);
    if (!layers)
        IFC_IMPORT_THROW(*source, L"No material for wall");

    const drawing::CLevel& level = ifc::getTuvelLevel(*source, run.context, run.target);
    const MbPlacement3D placement = run.context.getPlacementImporter().getPlacementOnLevel(*source, level);
    if (!placement.GetAxisZ().Colinear(MbVector3D::zAxis))
        IFC_IMPORT_THROW(*source, L"Unsupported orientation of local placement.");
    const auto extrusion = readUprightExtrusion(*source, *solid, placement, factors);
    if (!extrusion)
        IFC_IMPORT_THROW(*source, L"Unexpected extrusion direction");
    const aecmath::CElement2D baseline =
        readBaseline(*source, *representations.getAxisRepresentation(), placement, factors);
    CSides sides = extrusion->plan ? CSides::fromRegion(*extrusion->plan, *baseline.curve()) : CSides();
    if (!sides.isComplited())
        return std::nullopt;

    auto wall = run.createObject<CWall>();
    wall->setLevelId(level.getId());
    wall->setElevationOffset(0);
    wall->setPlacement(MbPlacement3D(MbCartPoint3D(0, 0, extrusion->bottom)));
    wall->setHeight(extrusion->height);
    setBand(*wall, baseline, sides, readAlignment(*source));
    wall->setLayerDirection(readLayerDirection(*source, baseline, placement));
    wall->setMaterialId(run.materials.getSandwichId(SandwichUse::Wall, source));
    wall->setBodyColor(solid->getColor(), run.materials.getColor(wall->getMaterialId()));
    run.importMark(*source, *wall);
    // The first layer takes what the others leave.
    if (wall->isDegenerate() || layers->getThickness() - layers->layers.front().thickness >= wall->getThickness())
        return std::nullopt;

    NativeWall native{std::move(wall), std::move(sides), extrusion->plan, {}};
    for (const auto& opening : ifc::getOpeningElements(*source))
        if (!sharedOpenings.contains(opening->m_entity_id) && !addHole(run, opening, native) &&
            !passesBy(run, *opening, native))
            return std::nullopt;
    return native;
}

// Out of their walls, to be read together.
std::vector<SharedOpening> takeOpeningsInCorners(NativeWalls& walls)
{
    std::vector<std::pair<int, const ImportedHole*>> holes;
    for (const auto& [entity, native] : walls)
        for (const ImportedHole& hole : native.holes)
            holes.emplace_back(entity, &hole);
    std::vector<SharedOpening> shared = findOpeningsInCorners(holes);
    for (const auto& [opening, wall, plan] : std::views::join(shared))
        std::erase_if(walls.at(wall).holes, [&](const ImportedHole& hole) { return hole.source == opening; });
    return shared;
}

void keepAsMesh(ElementImport& run, const std::shared_ptr<IfcWall>& wall)
{
    ifc::MeshShapeRules rules;
    rules.readValues = [&](const MbModel& body) {
        const ifc::CIfcQuantitiesReader quantities(*wall, run.context.getMeasureFactors());
        MbCube box;
        body.AddYourGabaritMtr(box, MbMatrix3D());
        drawing::CIfcMeshShape::Values values;
        values.emplace(int(drawing::MeshValue::Height),
                       quantities.getLength(L"NominalHeight").value_or(box.GetLengthZ()));
        values.emplace(int(drawing::MeshValue::Volume),
                       quantities.getVolume(L"NetVolume").value_or(aecmath::calculateVolume(body)));
        return values;
    };
    ifc::importAsMeshShape(run, wall, rules);
}

using Outlines = std::map<std::uint32_t, CSides>; // of walls, as the file has them

CItemIdSet getIds(const Outlines& walls)
{
    CItemIdSet ids;
    for (const auto& wall : walls)
        ids.insert(wall.first);
    return ids;
}

// Where a joint has changed a wall, the outline that the file gives it comes back.
void joinWalls(const Outlines& walls, ITransaction& target)
{
    ElementImport::attempt("Imported walls can't be joined", [&] {
        drawing::connectLinearShapes({target, getIds(walls)}, {target, CItemIdSet()}, target);
    });
    const auto restore = [&](std::uint32_t id, const CSides& sides) {
        auto& wall = *shapeCast<CWall>(target.getForModify(id));
        const SPtr<MbContour> outline = sides.getContour();
        if (aecmath::areEqualCurves(wall.getSides().getContour().get(), outline.get(), false, 1e-3))
            return;
        wall.setSides(sides);
        SPtr<MbCurve> centerline = wall.createOriginalCenterline().curve();
        for (const auto end : {aecmath::eEndPoints::Begin, aecmath::eEndPoints::End})
            centerline = aecmath::pullCurveToSidesContour(*centerline, end, *outline);
        wall.setCenterline(aecmath::CElement2D(centerline));
    };
    for (const auto& [id, sides] : walls)
        ElementImport::attempt("An imported wall can't keep its outline", [&] { restore(id, sides); });
}

// The walls as they will be.
struct JoinedWalls
{
    JoinedWalls(const ElementImport& run, const NativeWalls& walls) : model(run.target, {})
    {
        Outlines outlines;
        for (const auto& [entity, native] : walls)
            outlines.emplace(ids[entity] = model.create(native.wall->clone()), native.sides);
        joinWalls(outlines, model);
    }

    CTransaction model;
    std::map<int, std::uint32_t> ids; // by entity
};

struct SharedHole
{
    ImportedHole hole;
    int wall;             // in which it is laid
    std::set<int> others; // of the file's openings, for which it stands
};

// Nothing when no opening of the model takes the same out of all native walls. Some programs name walls that it passes.
std::optional<SharedHole> importTogether(ElementImport& run, const SharedOpening& shared, const NativeWalls& walls,
                                         const JoinedWalls& joined)
{
    SharedOpening openings, cutting;
    for (const OpeningInWall& opening : shared)
        if (walls.contains(opening.wall))
            openings.push_back(opening);
    if (openings.empty())
        return std::nullopt;
    const auto& first = openings.front().opening;
    const bool mayTurn = openings.size() == shared.size(); // not where a wall is missing
    std::vector<CutWall> cutWalls;
    auto hole = run.tryToMake(*first, [&]() -> std::optional<ImportedHole> {
        for (const OpeningInWall& opening : openings)
            if (const NativeWall& native = walls.at(opening.wall); !passesBy(run, *opening.opening, native)) {
                cutting.push_back(opening);
                cutWalls.push_back({joined.ids.at(opening.wall), native.plan, opening.plan});
            }
        return cutWalls.empty() ? std::nullopt : importSharedHole(run, first, joined.model, cutWalls, mayTurn);
    });
    if (!hole)
        return std::nullopt;
    const auto support = std::ranges::find(cutWalls, hole->position.supportWallId, &CutWall::id);
    SharedHole result{std::move(*hole), cutting[std::size_t(support - cutWalls.begin())].wall, {}};
    for (const OpeningInWall& other : openings | std::views::drop(1))
        result.others.insert(other.opening->m_entity_id);
    return result;
}

// Each wall gets an opening of its own. One that can't have it isn't native any more, as when the file gives it the
// opening of a wall before it.
void importApart(ElementImport& run, const SharedOpening& shared, NativeWalls& walls)
{
    std::set<int> taken;
    for (const auto& [opening, wall, plan] : shared) {
        const auto native = walls.find(wall);
        if (native == walls.end())
            continue;
        const auto take = [&, id = opening->m_entity_id] {
            return !taken.contains(id) && addHole(run, opening, native->second) && taken.insert(id).second;
        };
        if (!run.tryToMake(*opening, [&] { return take() || passesBy(run, *opening, native->second); }))
            walls.erase(native);
    }
}

// The walls are joined anew whenever one has gone, as other openings may have run through that.
std::vector<SharedHole> importSharedHoles(ElementImport& run, std::vector<SharedOpening> openings, NativeWalls& walls)
{
    std::vector<SharedHole> holes;
    for (std::size_t wallCount = 0; !openings.empty() && walls.size() != wallCount;) {
        wallCount = walls.size();
        holes.clear();
        const JoinedWalls joined(run, walls);
        const auto apart = std::ranges::stable_partition(openings, [&](const SharedOpening& shared) {
            auto hole = importTogether(run, shared, walls, joined);
            if (hole)
                holes.push_back(std::move(*hole));
            return hole.has_value();
        });
        for (const SharedOpening& shared : apart)
            importApart(run, shared, walls);
        openings.erase(apart.begin(), apart.end());
    }
    return holes;
}

// Those that the model can hold, with the openings that are theirs alone.
NativeWalls readWalls(ElementImport& run, const std::vector<SharedOpening>& sharedOpenings)
{
    std::set<int> sharedIds;
    for (const OpeningInWall& opening : std::views::join(sharedOpenings))
        sharedIds.insert(opening.opening->m_entity_id);
    NativeWalls walls;
    run.forEach<IfcWallStandardCase>([&](const std::shared_ptr<IfcWallStandardCase>& source) {
        if (auto native = run.tryToMake(*source, [&] { return makeWall(run, source, sharedIds); }))
            walls.emplace(source->m_entity_id, std::move(*native));
    });
    return walls;
}

void endBaselines(ElementImport& run, NativeWalls& natives)
{
    std::vector<ImportedWall> walls;
    std::vector<aecmath::CElement2D> baselines;
    for (const auto& [entity, native] : natives) {
        walls.push_back({native.wall.get(), &native.sides});
        baselines.push_back(native.wall->getGlobalBaseline());
    }
    endBaselines(walls);

    // Openings near an end that has moved would move with it, so they are laid again. Where the model can't do that,
    // the wall keeps the baseline of the file.
    auto baseline = baselines.begin();
    for (NativeWall& native : std::views::values(natives)) {
        const aecmath::CElement2D& inFile = *baseline++;
        if (native.wall->getGlobalBaseline() == inFile)
            continue;
        std::vector<ImportedHole> holes = std::exchange(native.holes, {});
        const auto layAgain = [&](const ImportedHole& hole) {
            return run.tryToMake(*hole.source, [&] { return addHole(run, hole.source, native); });
        };
        if (!std::ranges::all_of(holes, layAgain)) {
            native.holes = std::move(holes);
            native.wall->setGlobalBaseline(inFile);
        }
    }
}

// What has come into the model.
struct AddedWalls
{
    std::map<int, std::uint32_t> ids; // by entity
    Outlines outlines;
    CItemIdSet holeIds;
};

// In the order of the file, each with its own openings.
AddedWalls addWalls(ElementImport& run, NativeWalls& natives)
{
    AddedWalls added;
    run.forEach<IfcWallStandardCase>([&](const std::shared_ptr<IfcWallStandardCase>& source) {
        const auto found = natives.find(source->m_entity_id);
        if (found == natives.end())
            return;
        NativeWall& native = found->second;
        const std::uint32_t id = added.ids[found->first] = run.addObject(*source, std::move(native.wall));
        for (auto& [opening, hole, position, plan] : native.holes) {
            position.supportWallId = id;
            hole->updateBaseData(position, run.target);
            added.holeIds.insert(run.addObject(*opening, std::move(hole)));
        }
        added.outlines.emplace(id, std::move(native.sides));
    });
    return added;
}

void addSharedHoles(ElementImport& run, std::vector<SharedHole>& holes, AddedWalls& added)
{
    std::map<int, SharedHole*> byOpening;
    for (SharedHole& hole : holes)
        byOpening.emplace(hole.hole.source->m_entity_id, &hole);
    run.forEach<IfcOpeningElement>([&](const std::shared_ptr<IfcOpeningElement>& opening) {
        const auto found = byOpening.find(opening->m_entity_id);
        if (found == byOpening.end())
            return;
        auto& [imported, wall, others] = *found->second;
        imported.position.supportWallId = added.ids.at(wall);
        imported.hole->updateBaseData(imported.position, run.target);
        added.holeIds.insert(run.addObject(*opening, std::move(imported.hole), others));
    });
}

} // namespace

void importWalls(ElementImport& run)
{
    std::vector<SharedOpening> sharedOpenings = findSharedOpenings(run.context);
    NativeWalls natives = readWalls(run, sharedOpenings);
    std::vector<SharedHole> sharedHoles;
    if (!run.attempt("Imported walls stay meshes", [&] {
            endBaselines(run, natives);
            std::ranges::move(takeOpeningsInCorners(natives), std::back_inserter(sharedOpenings));
            sharedHoles = importSharedHoles(run, std::move(sharedOpenings), natives);
        }))
        natives.clear();

    AddedWalls added = addWalls(run, natives);
    joinWalls(added.outlines, run.target);
    addSharedHoles(run, sharedHoles, added); // these find all their walls only where they are joined
    run.attempt("Imported openings can't be checked",
                [&] { drawing::validateAfterChange(added.holeIds, getIds(added.outlines), {}, run.target); });

    // Last, as a mesh takes every opening that is cut out of it.
    run.forEach<IfcWallStandardCase>([&](const std::shared_ptr<IfcWall>& wall) { keepAsMesh(run, wall); });
    run.forEach<IfcWall>([&](const std::shared_ptr<IfcWall>& wall) { keepAsMesh(run, wall); });
}

} // namespace aec
