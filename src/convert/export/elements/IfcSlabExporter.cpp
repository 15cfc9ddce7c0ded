/*
 * Exports floors one by one: check, extrude, place, then attach material, quantities and
 * attributes. The same baseline placement serves the extrusion and the local placement, which
 * keeps the outline where it belongs in plan. The shape is made from the contour, while net area
 * and net volume are measured on the body found for the slab.
 */
#include "aecmath/Solids.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/ElementExport.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/export/materials/IIfcMaterialSource.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "convert/export/materials/LayerSetUsage.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMaterialLayerSet.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcSlab.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "model/core/Aspects.h"
#include "model/elements/AreaShape.h"

// Slabs leave with their outline, extruded upwards from their lower face, with layers and quantities. What their
// openings take out of them follows with the openings.
namespace aec {

namespace {

using drawing::CAreaShape;

void exportQuantities(const ElementExport& run, const std::shared_ptr<IfcSlab>& product, const CAreaShape& slab)
{
    ifc::CIfcQuantitiesMaker quantities(run.context);
    quantities.addLength(L"NominalWidth", slab.getAreaShapeValue());
    // The net figures need a body; without one the width goes out alone.
    if (const auto body = run.findBody(slab)) {
        // The area may be missing even if there is a body, whereas the volume is added for each
        // body found.
        if (const auto area = CMeasurement::calculateHorizontalFaceUpPlanarFacesArea(*body))
            quantities.addArea(L"NetArea", *area);
        quantities.addVolume(L"NetVolume", body->GetVolume());
    }
    quantities.exportTo(product, L"BaseQuantities");
}

void exportSlab(const ElementExport& run, const CAreaShape& slab)
{
    const double thickness = slab.getAreaShapeValue();
    // The order matters: the contour is dereferenced only for a slab that isn't degenerate. The
    // negated comparison also stops a NaN thickness.
    if (slab.isDegenerate() || !slab.getContour()->IsClosed() || !(thickness > 0))
        return run.logSkipped("Floor", slab, "it has no sound outline or no thickness.");
    if (slab.isContourSelfIntersecting())
        return run.logSkipped("Floor", slab, "of self-intersection.");

    CProjectExportContext& context = run.context;
    const MbPlacement placement = ifc::makeBaselinePlacement(slab);
    // Placement and offset give the upper face, and the slab hangs below it: 0 + 50 with a
    // thickness of 200 puts the lower face at -150.
    const double bottom = slab.getPlacementZ() + slab.getElevationOffset() - thickness;
    // The region gets a duplicate, so the slab's own contour stays out of the conversion.
    const auto body = ifc::CIfcMbSolidExporter::createExtrudedAreaSolid(
        context, MbRegion(slab.getContour()->Duplicate()), placement, thickness);

    const auto product = context.insertRoot<IfcSlab>();
    product->m_PredefinedType = IfcSlabTypeEnum::FLOOR;
    product->m_ObjectPlacement =
        ifc::createPlacementOnLevel(context, slab.getLevelId(), ifc::makePlacement3DFrom2D(placement, bottom));
    product->m_Representation = CIfcBodyRepresentationExporter::createProductShape(
        context, CIfcBodyRepresentationExporter::createBodyRepresentation(context, body));
    run.addElement(product, slab);

    const ifc::CIfcRelationsMaker relations(context);
    // The cast decides at run time, as the shape class alone doesn't promise a layered material. A
    // slab without this interface gets neither layers nor a colour here.
    if (const auto* layered = dynamic_cast<const ILayeredMaterialObject*>(&slab)) {
        const auto layers = context.getStylesExporter().exportMultiLayerMaterial(layered->getMaterialId(), thickness);
        relations.createRelAssociatesMaterial(
            product, createLayerSetUsage(context, layers, IfcLayerSetDirectionEnum::AXIS3, -1, -thickness));
        // The colour is tied to the same solid that the representation already holds.
        exportColor(context, layered->getBodyColor(), {body});
    }
    exportQuantities(run, product, slab);
    ifc::exportUserAttributes(product, slab, context);
}

} // namespace

void exportSlabs(const ElementExport& run)
{
    // The shape class alone doesn't tell a floor, so the type code is passed as well.
    run.forEach<CAreaShape>(ShapeTypes::Floor.code, [&](const CAreaShape& slab) { exportSlab(run, slab); });
}

} // namespace aec
