/*
 * Writes a ramp as an IfcRamp with one flight. The ramp has the placement, name and attributes,
 * while the flight carries the shape and the material. exportBody returns the items together with
 * the placement they are relative to, so the two must be used as a pair.
 */
#include "convert/export/ElementExport.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/elements/HostBody.h"
#include "convert/export/elements/StairsAndRailings.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcRampRepresentationExporter.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcRamp.h"
#include "kernel/Solid.h"
#include "model/elements/Ramp.h"

// Straight ramps leave as extrusions, from which they come back as ramps; others with the faces of their bodies.
namespace aec {

namespace {

using drawing::CRamp;
using Bodies = CIfcBodyRepresentationExporter;

PlacedItems exportBody(const ElementExport& run, const CRamp& ramp)
{
    // The extrusion is tried first, and the host's body is fetched only when there is none.
    if (const auto straight = CIfcRampRepresentationExporter::exportStraightRamp(run.context, ramp))
        return {straight->placement, {straight->solid}};
    const SPtr<const MbSolid> body = run.findBody(ramp);
    // An empty result tells exportRamp that there is nothing to write.
    return body ? exportCentredHostBody(run, ramp, *body) : PlacedItems();
}

void exportRamp(const ElementExport& run, const CRamp& ramp)
{
    CProjectExportContext& context = run.context;
    // Tested before exportBody, so no geometry is made from a degenerate baseline.
    if (ramp.isDegenerate())
        return run.logSkipped("Ramp", ramp, "it has no sound baseline");
    const PlacedItems body = exportBody(run, ramp);
    if (body.items.empty())
        return run.logSkipped("Ramp", ramp, "it has no body");
    // Colours the very items that go into the flight's representation below.
    exportColor(context, ramp.getBodyColor(), body.items);

    const auto product = context.insertRoot<IfcRamp>();
    product->m_ObjectPlacement = ifc::createPlacementOnLevel(context, ramp.getLevelId(), body.placement);
    product->m_ShapeType = IfcRampTypeEnum::USERDEFINED;
    run.addElement(product, ramp);
    // Copied after addElement, as the name isn't set in this function before it.
    product->m_ObjectType = product->m_Name;
    ifc::exportUserAttributes(product, ramp, context);

    const auto flight = exportFlight(context, product);
    flight->m_Representation =
        Bodies::createProductShape(context, Bodies::createBodyRepresentation(context, body.items));
    // Goes to the flight, because the ramp itself has no body.
    run.exportMaterial(flight, ramp.getMaterialId());
}

} // namespace

void exportRamps(const ElementExport& run)
{
    run.forEach<CRamp>([&](const CRamp& ramp) { exportRamp(run, ramp); });
}

} // namespace aec
