/*
 * Builds slabs in two stages, so that nothing is added before the whole fits. makeSlab makes the
 * slab and its openings as loose objects and returns nothing as soon as one of them fails; only a
 * complete set goes to addSlab, which adds it and takes back the openings that validation rejects.
 * What is left goes to keepAsMesh, which collects thickness, perimeter, area and volume, taking
 * the file's quantities before its own measurements.
 */
#include "aecmath/Solids.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/IfcShapeTraits.h"
#include "convert/import/elements/MeshShapeImport.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "convert/import/geometry/UprightExtrusion.h"
#include "convert/import/materials/IfcMaterialAssociation.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcSlab.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/core/Aspects.h"
#include "model/elements/AreaShape.h"
#include "model/elements/Level.h"
#include "model/openings/AreaOpenings.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ValidationResult.h"

// A slab becomes a slab of the model when it is an outline, extruded upwards, and so is each of its openings. Any other
// keeps its body as a mesh shape, with its openings cut.
namespace aec {

namespace {

using drawing::CAreaShape;

// Owns the shape until addSlab moves it into the model. The entity stays, as importSlabs asks by
// it whether the opening is already imported.
struct NativeOpening
{
    std::shared_ptr<IfcOpeningElement> source;
    std::unique_ptr<CAreaShape> opening;
};

struct NativeSlab
{
    std::unique_ptr<CAreaShape> slab;
    std::vector<NativeOpening> openings;
};

// The others are parts of roofs and stairs.
bool isFloorSlab(const IfcSlab& slab)
{
    return slab.m_PredefinedType == nullptr || ifc::isFloorSlabType(*slab.m_PredefinedType);
}

// A slab or an opening with a plain outline, nothing for any other.
std::unique_ptr<CAreaShape> makeAreaShape(const ElementImport& run, TypeCode type,
                                          const std::shared_ptr<IfcElement>& source, const drawing::CLevel& level)
{
    const auto solid = CIfcRepresentationGetter(*source, run.context).getSweptSolidBody();
    if (!solid)
        return nullptr;
    // Measured from the level, which is why the offset below is 0 and the top can serve as the
    // placement height.
    const auto extrusion =
        readUprightExtrusion(*source, *solid, run.context.getPlacementImporter().getPlacementOnLevel(*source, level),
                             run.context.getMeasureFactors());
    if (!extrusion)
        IFC_IMPORT_THROW(*source, L"Unsupported direction of extrusion.");
    // A second contour would be a hole in the outline. Only the outer contour is passed on below,
    // so the hole would be lost.
    if (!extrusion->plan || extrusion->plan->GetContoursCount() != 1)
        return nullptr;

    auto shape = run.createObject<CAreaShape>(type);
    shape->setLevelId(level.getId());
    shape->setElevationOffset(0);
    // The shape hangs down from its placement: an extrusion from -200 to 0 is placed at 0 with a
    // value of 200.
    shape->setPlacement(MbPlacement3D(MbCartPoint3D(0, 0, extrusion->getTop())));
    shape->setAreaShapeValue(extrusion->height);
    shape->setGlobalBaseline(aecmath::CElement2D(extrusion->plan->GetOutContour()));
    // Slabs and openings both pass here, and only a shape with layers takes a material. The
    // material comes before the colour, which is looked up by the id just set.
    if (auto* layered = dynamic_cast<ILayeredMaterialObject*>(shape.get())) {
        layered->setMaterialId(run.materials.getSandwichId(SandwichUse::Slab, source));
        layered->setBodyColor(solid->getColor(), run.materials.getColor(layered->getMaterialId()));
    }
    run.importMark(*source, *shape);
    return shape->isDegenerate() ? nullptr : std::move(shape);
}

// What a file draws above or below the slab would cut the next one as soon as either of them changes.
void trimToSlab(CAreaShape& opening, const CAreaShape& slab)
{
    // A slab from -200 to 0 and an opening from -500 to 300 have -200 to 0 in common, so the
    // opening is placed at 0 with a value of 200.
    const MbRect1D common = opening.getZRange().Intersection(slab.getZRange());
    // Without a common height the opening stays as it is, and the validation in addSlab decides on
    // it.
    if (common.IsDegenert())
        return;
    opening.setPlacementZ(common.max);
    opening.setAreaShapeValue(common.GetScale());
}

std::optional<NativeSlab> makeSlab(const ElementImport& run, const std::shared_ptr<IfcSlab>& source)
{
    const drawing::CLevel& level = ifc::getTuvelLevel(*source, run.context, run.target);
    NativeSlab native{makeAreaShape(run, ShapeTypes::Floor.code, source, level), {}};
    if (!native.slab)
        return std::nullopt;
    for (const auto& opening : ifc::getOpeningElements(*source)) {
        native.openings.push_back({opening, makeAreaShape(run, ShapeTypes::Opening.code, opening, level)});
        // One opening that can't be made gives up the whole slab, as a native slab without it
        // would be solid where the file has a hole.
        if (!native.openings.back().opening)
            return std::nullopt;
        trimToSlab(*native.openings.back().opening, *native.slab);
    }
    return native;
}

void addSlab(ElementImport& run, const IfcSlab& source, NativeSlab& native)
{
    // The slab goes first, since the openings are checked against its id. Afterwards native holds
    // only empty pointers.
    const std::uint32_t slabId = run.addObject(source, std::move(native.slab));
    CItemIdSet openings;
    for (auto& [entity, opening] : native.openings)
        openings.insert(run.addObject(*entity, std::move(opening)));
    if (openings.empty())
        return;
    // Those that pass the slab by take nothing out of it.
    const auto result = drawing::validateOpenings(openings, {slabId}, run.target);
    for (const std::uint32_t id : result->getInvalidObjects())
        run.takeBack(id);
}

// Of an outline that is extruded upwards, without its holes.
std::optional<double> measurePerimeter(const ElementImport& run, const IfcSlab& slab, const CIfcMappedSweptSolid& solid)
try {
    const drawing::CLevel& level = ifc::getTuvelLevel(slab, run.context, run.target);
    const auto extrusion =
        readUprightExtrusion(slab, solid, run.context.getPlacementImporter().getPlacementOnLevel(slab, level),
                             run.context.getMeasureFactors());
    if (!extrusion || !extrusion->plan)
        return std::nullopt;
    return extrusion->plan->GetOutContour()->GetMetricLength();
} catch (const AecException&) {
    // The perimeter is an extra, so an error costs this value alone and not the mesh shape.
    return std::nullopt;
}

void keepAsMesh(ElementImport& run, const std::shared_ptr<IfcSlab>& slab)
{
    ifc::MeshShapeRules rules;
    rules.readValues = [&](const MbModel& body) {
        using drawing::MeshValue;
        const ifc::CIfcMeasureFactorsProvider& factors = run.context.getMeasureFactors();
        const ifc::CIfcQuantitiesReader quantities(*slab, factors);
        drawing::CIfcMeshShape::Values values;
        const auto layers = ifc::findLayerSet(*slab, factors);
        const auto solid = CIfcRepresentationGetter(*slab, run.context).getSweptSolidBody();
        // The depth of the extrusion stands in for a missing width just where no layers give a
        // thickness. With layers 200 thick and no NominalWidth, no thickness is stored here.
        if (const auto width = quantities.getLength(L"NominalWidth"))
            values.emplace(int(MeshValue::SlabThickness), *width);
        else if (solid && !(layers && layers->getThickness() > 0))
            values.emplace(int(MeshValue::SlabThickness), factors.getLength(solid->getExtrudedAreaSolid()->m_Depth));
        std::optional<double> perimeter = quantities.getLength(L"Perimeter");
        if (!perimeter && solid)
            perimeter = measurePerimeter(run, *slab, *solid);
        if (perimeter)
            values.emplace(int(MeshValue::Perimeter), *perimeter);

        // Stays empty until a part yields an area, so a body without upward faces gets no value
        // instead of 0. Parts of 12 and 8 add up to 20.
        std::optional<double> area = quantities.getArea(L"NetArea");
        if (!area)
            for (const SPtr<MbSolid>& part : aecmath::getModelSolids(body))
                if (const auto ofPart = CMeasurement::calculateHorizontalFaceUpPlanarFacesArea(*part))
                    area = area.value_or(0) + *ofPart;
        if (area)
            values.emplace(int(MeshValue::Area), *area);
        values.emplace(int(MeshValue::Volume),
                       quantities.getVolume(L"NetVolume").value_or(aecmath::calculateVolume(body)));
        return values;
    };
    ifc::importAsMeshShape(run, slab, rules);
}

} // namespace

void importSlabs(ElementImport& run)
{
    run.forEach<IfcSlab>([&](const std::shared_ptr<IfcSlab>& source) {
        auto native =
            isFloorSlab(*source) ? run.tryToMake(*source, [&] { return makeSlab(run, source); }) : std::nullopt;
        // Asked before anything is added: a single opening that is already imported sends the
        // whole slab to the mesh.
        const auto isTaken = [&](const auto& opening) { return run.context.isImported(opening.source->m_entity_id); };
        if (native && std::ranges::none_of(native->openings, isTaken)) // by another slab
            addSlab(run, *source, *native);
        else
            keepAsMesh(run, source);
    });
}

} // namespace aec
