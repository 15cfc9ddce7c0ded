/*
 * Writes free railings and railings that stand on a host as IfcRailing, both through the
 * exportRailing template. It turns the parts into mapped items relative to a placement in the
 * model and returns a product that the caller still has to place and register. A railing on a host
 * becomes a part of the host's product if that exists, so hosts must be exported before railings.
 * Otherwise it stands alone on the host's level.
 */
#include "convert/export/ElementExport.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/elements/StairsAndRailings.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "hostapi/GeometryParts.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcBuildingElement.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcRailing.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "kernel/Solid.h"
#include "model/activities/CompositeGeometryAlgo.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Railing.h"
#include "model/elements/RailingByObject.h"

// Each different part of a railing, such as a post, leaves once, with a mapped item for every place where it stands.
namespace aec {

namespace {

using Bodies = CIfcBodyRepresentationExporter;

// A mapped item keeps right angles. A part that doesn't, such as a brace in a stretched panel, gets a body of its own.
SolidInstances collectSolids(const CompositeInstance& part, const MbMatrix3D& start)
{
    SolidInstances solids = collectSolidInstances(part, start);
    for (auto& [definition, matrix] : solids) {
        const auto& [x, y, z, origin] = matrix;
        // A panel stretched to double its length along X turns the axes (1, 1) and (-1, 1) of a
        // brace into (2, 1) and (-2, 1). Their product is -3 instead of 0, so they are no longer
        // at right angles.
        if (!definition->solid || (x.Orthogonal(y) && y.Orthogonal(z) && z.Orthogonal(x)))
            continue;
        // Other instances may use the same definition, so a copy is transformed. The new GUID
        // gives it an identity of its own, apart from the definition it came from.
        const SPtr<MbSolid> solid = definition->solid->Duplicate();
        solid->Transform(matrix);
        definition = std::make_shared<SolidDefinition>(solid, createGuid());
        // The solid now contains the transformation. Without the reset it would be applied a
        // second time.
        matrix.Init();
    }
    return solids;
}

std::vector<std::shared_ptr<IfcMappedItem>> exportParts(const ElementExport& run, const CLevelBasedShape& railing,
                                                        const MbPlacement3D& placementInModel)
{
    std::vector<std::shared_ptr<IfcMappedItem>> items;
    // Without geometry no part is found, the list stays empty, and exportRailing logs the railing
    // as skipped.
    const IShapeGeometry* geometry = run.geometry.findShapeGeometry(railing.getId());
    for (const GeometryPartId& id : GeometryParts::Railing) {
        const CompositeInstance* part = geometry ? geometry->getPart(id) : nullptr;
        if (!part)
            continue;
        // The matrix takes the parts from the model into the frame of the railing. Equal solids
        // come back as one entry with all their matrices: twelve like posts make one body and
        // twelve mapped items.
        for (const auto& [matrices, solid] :
             makeConstSolidDuplicatedData(collectSolids(*part, placementInModel.GetMatrixInto()))) {
            if (!solid)
                continue;
            const auto body = ifc::CIfcMbSolidExporter::exportSolid(run.context, *solid);
            // A body that yields no map adds no items, and the other parts still leave.
            if (const Bodies::Map map =
                    Bodies::createRepresentationMap(run.context, Bodies::createBodyRepresentation(run.context, body)))
                for (const MbMatrix3D& matrix : matrices)
                    items.push_back(Bodies::makeMappedItem(run.context, map, MbPlacement3D(matrix)));
        }
    }
    return items;
}

// The product, without its placement. Null when the railing has no body.
template <class Railing>
std::shared_ptr<IfcRailing> exportRailing(const ElementExport& run, const Railing& railing,
                                          const MbPlacement3D& placementInModel)
{
    CProjectExportContext& context = run.context;
    const auto parts = exportParts(run, railing, placementInModel);
    // Checked before insertRoot, so a railing without a body leaves no product behind.
    if (parts.empty()) {
        run.logSkipped("Railing", railing, "it has no body");
        return nullptr;
    }
    const auto product = context.insertRoot<IfcRailing>();
    product->m_PredefinedType = IfcRailingTypeEnum::NOTDEFINED;
    product->m_Representation = Bodies::createProductShape(context, Bodies::createMappedRepresentation(context, parts));
    run.exportMaterial(product, c_emptyStyleId);
    exportRailingProperties(context, product, railing.getHeight());
    ifc::exportUserAttributes(product, railing, context);
    return product;
}

void exportFreeRailing(const ElementExport& run, const drawing::CRailing& railing)
{
    // Only the origin is taken over. The axes stay those of the model, and any turn of the railing
    // is in its parts.
    MbPlacement3D placement(CAltitudeGetter(run.objects).getMatrix(railing).origin);
    const auto product = exportRailing(run, railing, placement);
    if (!product)
        return;
    // Lowered only now, because the parts had to be taken from model heights. An origin at 3000 on
    // a level at 3000 ends at 0.
    placement.Move({0, 0, -CAltitudeGetter(run.objects).getAltitude(railing)});
    product->m_ObjectPlacement = ifc::createPlacementOnLevel(run.context, railing.getLevelId(), placement);
    run.addElement(product, railing);
}

// A part of the stair or ramp on which it stands, when that is in the file.
void exportRailingOnHost(const ElementExport& run, const drawing::CRailingByObject& railing)
{
    CProjectExportContext& context = run.context;
    const std::uint32_t hostId = railing.getHostReference().hostId;
    const auto* host = shapeCast<CLevelBasedShape>(run.objects.get(hostId));
    if (!host)
        return run.logSkipped("Railing", railing, "it stands on nothing");
    const CAltitudeGetter altitudes(run.objects);
    MbPlacement3D placement(altitudes.getMatrix(railing));
    const auto product = exportRailing(run, railing, placement);
    if (!product)
        return;
    // The altitude is the host's, not the railing's, since both placements below refer to the
    // level of the host.
    placement.Move({0, 0, -altitudes.getAltitude(*host)});
    // Null when the host wasn't exported under this parent. The railing is then an element in its
    // own right, on the host's level.
    const auto whole = context.getBuildingElement(run.parentId, hostId);
    if (!whole) {
        product->m_ObjectPlacement = ifc::createPlacementOnLevel(context, host->getLevelId(), placement);
        return run.addElement(product, railing, host->getLevelId());
    }
    product->m_ObjectPlacement =
        ifc::createPlacementInProduct(context, whole->m_ObjectPlacement, host->getLevelId(), placement);
    // Registered but not added as an element, because addPart ties it to the whole.
    run.registerElement(product, railing);
    addPart(context, whole, product);
}

} // namespace

void exportRailings(const ElementExport& run)
{
    run.forEach<drawing::CRailing>([&](const drawing::CRailing& railing) { exportFreeRailing(run, railing); });
    run.forEach<drawing::CRailingByObject>(
        [&](const drawing::CRailingByObject& railing) { exportRailingOnHost(run, railing); });
}

} // namespace aec
