/*
 * Exports roofs as IfcRoof with the body found for them, not with an extrusion of their outline. A
 * roof with invalid data, no body or a negative thickness is logged and skipped before anything is
 * inserted. The others are placed on their level and then get a material, quantities and user
 * attributes.
 */
#include "aecmath/Solids.h"
#include "base/Text.h"
#include "convert/export/ElementExport.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/elements/HostBody.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/materials/IIfcMaterialSource.h"
#include "convert/export/materials/LayerSetUsage.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMaterialLayerSet.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcRoof.h"
#include "model/elements/Roof.h"

namespace aec {

namespace {

using drawing::CRoof;
using Bodies = CIfcBodyRepresentationExporter;

// The layers start at half the thickness and run against the axis, which centres them: with a
// thickness of 200 they go from 100 down to -100.
std::shared_ptr<IfcMaterialLayerSetUsage> exportLayerSetUsage(CProjectExportContext& context, const CRoof& roof)
{
    const double thickness = roof.getAreaShapeValue();
    const auto layers = context.getStylesExporter().exportMultiLayerMaterial(roof.getMaterialId(), thickness);
    return createLayerSetUsage(context, layers, IfcLayerSetDirectionEnum::AXIS2, -1, thickness / 2);
}

void exportRoof(const ElementExport& run, const CRoof& roof)
{
    if (!roof.getRoofData().isValid())
        return run.logSkipped("Roof", roof, ("invalid. " + common::toUtf8(roof.getRoofData().fault)).c_str());
    const SPtr<const MbSolid> body = run.findBody(roof);
    if (!body)
        return run.logSkipped("Roof", roof, "it has no body");
    // Zero passes: such a roof keeps its body and gets a plain material further down, in place of
    // layers.
    if (roof.getAreaShapeValue() < 0)
        return run.logSkipped("Roof", roof, "its thickness is below 0");

    // Yields the items together with the placement their coordinates refer to, so the two have to
    // be used as a pair.
    const PlacedItems shape = exportCentredHostBody(run, roof, *body);
    const auto product = run.context.insertRoot<IfcRoof>();
    product->m_ShapeType = IfcRoofTypeEnum::FREEFORM;
    product->m_ObjectPlacement = ifc::createPlacementOnLevel(run.context, roof.getLevelId(), shape.placement);
    product->m_Representation =
        Bodies::createProductShape(run.context, Bodies::createBodyRepresentation(run.context, shape.items));
    run.addElement(product, roof);

    const ifc::CIfcRelationsMaker relations(run.context);
    if (roof.getAreaShapeValue() > 0)
        relations.createRelAssociatesMaterial(product, exportLayerSetUsage(run.context, roof));
    else // layers have a thickness
        run.exportMaterial(product, roof.getMaterialId());
    ifc::CIfcQuantitiesMaker quantities(run.context);
    // Measured on the body, not on the outline. If no area comes back, the quantity is left out
    // instead of being written as 0.
    if (const auto area = CMeasurement::calculateFaceUpPlanarFacesArea(*body))
        quantities.addArea(L"TotalSurfaceArea", *area);
    quantities.exportTo(product, L"BaseQuantities");
    ifc::exportUserAttributes(product, roof, run.context);
}

} // namespace

void exportRoofs(const ElementExport& run)
{
    run.forEach<CRoof>([&](const CRoof& roof) { exportRoof(run, roof); });
}

} // namespace aec
