/*
 * Looks for the one element that carries the body of a ramp, reads its extruded solid and sets up
 * a model ramp from it. When either step gives nothing, the ramp is imported as a mesh shape with
 * its volume. The body, its placement and its level come from the flight, while the mark and the
 * resulting object belong to the ramp; both can be the same element.
 */
#include "aecmath/Solids.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/elements/MeshShapeImport.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "convert/import/geometry/RampExtrusion.h"
#include "convert/import/materials/IfcMaterialAssociation.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcRamp.h"
#include "model/elements/Level.h"
#include "model/elements/Ramp.h"
#include "model/storage/ITransaction.h"

// A ramp becomes a ramp of the model when it is one straight flight that rises evenly. Any other keeps its body as a
// mesh shape, that of its flights and landings. Railings are objects of their own.
namespace aec {

namespace {

using drawing::CRamp;

// What has the body: the ramp, or its only flight. Null when there is more to it.
std::shared_ptr<IfcElement> findFlight(const std::shared_ptr<IfcRamp>& ramp, const CIfcImportContext& context)
{
    if (hasOwnBody(*ramp, context))
        return ramp;
    std::shared_ptr<IfcElement> flight;
    for (const auto& part : ifc::getAggregatedParts(*ramp)) {
        if (part->m_entity_enum == IFCRAILING)
            continue;
        // A second flight is refused just like a landing or any other part.
        if (part->m_entity_enum != IFCRAMPFLIGHT || flight)
            return nullptr;
        flight = std::dynamic_pointer_cast<IfcElement>(part);
    }
    // Still null when the ramp has no parts, or railings only.
    return flight;
}

// Null for what isn't one extruded solid.
std::unique_ptr<CRamp> makeRamp(const ElementImport& run, const std::shared_ptr<IfcRamp>& source,
                                const std::shared_ptr<IfcElement>& flight)
{
    // The ramp made below gets no openings, so a single one on either element is enough to leave
    // it to the mesh shape. It must be checked here, as the solid read next is the plain
    // extrusion.
    if (!ifc::getOpeningElements(*source).empty() || !ifc::getOpeningElements(*flight).empty())
        return nullptr;
    const auto solid = CIfcRepresentationGetter(*flight, run.context).getSweptSolidBody();
    if (!solid)
        return nullptr;
    const drawing::CLevel& level = ifc::getTuvelLevel(*flight, run.context, run.target);
    // Read relative to the level, because the ramp is tied to that level and its own offset stays
    // 0.
    const RampExtrusion body =
        readRampExtrusion(*flight, *solid, run.context.getPlacementImporter().getPlacementOnLevel(*flight, level),
                          run.context.getMeasureFactors());

    auto ramp = run.createObject<CRamp>();
    ramp->setLevelId(level.getId());
    ramp->setStyle(body.form);
    ramp->setAlignment(1);
    ramp->setBaselineOffset(0);
    ramp->setGlobalBaseline(aecmath::LineSegment(body.begin, body.end));
    // The baseline gives the course of the ramp, and the height at which it starts goes into the
    // placement.
    ramp->setPlacement(MbPlacement3D(MbCartPoint3D(0, 0, body.elevation)));
    ramp->setElevationOffset(0);
    ramp->setHeight(body.height);
    ramp->setWidth(body.width);
    ramp->setThickness(body.thickness);
    // A flight with layers of its own wins. Otherwise the ramp is asked, even if it has none
    // either.
    const std::shared_ptr<IfcElement> owner =
        ifc::findLayerSet(*flight, run.context.getMeasureFactors()) ? flight : source; // of the material
    ramp->setMaterialId(run.materials.getSandwichId(SandwichUse::OneLayer, owner));
    ramp->setBodyColor(solid->getColor(), run.materials.getColor(ramp->getMaterialId()));
    run.importMark(*source, *ramp);
    // Can be told only now that the baseline and all sizes are set. Null sends the ramp to the
    // mesh shape.
    return ramp->isDegenerate() ? nullptr : std::move(ramp);
}

void keepAsMesh(ElementImport& run, const std::shared_ptr<IfcRamp>& ramp)
{
    // Railings are left out here as in findFlight, so they don't count in the volume.
    ifc::MeshShapeRules rules;
    rules.excludedParts = {IFCRAILING};
    rules.readValues = [](const MbModel& body) {
        return drawing::CIfcMeshShape::Values{{int(drawing::MeshValue::Volume), aecmath::calculateVolume(body)}};
    };
    ifc::importAsMeshShape(run, ramp, rules);
}

} // namespace

void importRamps(ElementImport& run)
{
    run.forEach<IfcRamp>([&](const std::shared_ptr<IfcRamp>& source) {
        const auto flight = findFlight(source, run.context);
        auto ramp = flight ? run.tryToMake(*source, [&] { return makeRamp(run, source, flight); }) : nullptr;
        if (!ramp)
            return keepAsMesh(run, source);
        // A separate flight is used up by this ramp, so its id goes along with the object. A ramp
        // with its own body has no such part.
        std::set<int> parts;
        if (flight != source)
            parts.insert(flight->m_entity_id);
        run.addObject(*source, std::move(ramp), parts);
    });
}

} // namespace aec
