/*
 * Writes wall footings and single footings as IfcFooting, both through one template. The getFrame
 * overload for the footing type gives a frame relative to the level, in which the body is exported
 * and at which the product is placed. Wall footings go first and become strip footings, single
 * ones become pad footings. A footing without a body is logged and leaves no product.
 */
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/ElementExport.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/elements/HostBody.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "ifc2x3/IfcFooting.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "kernel/Solid.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/WallFooting.h"

namespace aec {

namespace {

using Bodies = CIfcBodyRepresentationExporter;

// On its level: at the start of the baseline, or where the pad stands.
MbPlacement3D getFrame(const drawing::CWallFooting& footing)
{
    return ifc::makePlacement3DFrom2D(ifc::makeBaselinePlacement(footing), footing.getVerticalExtent().min);
}

MbPlacement3D getFrame(const drawing::CSingleFooting& footing)
{
    MbPlacement3D frame = footing.getPlacement();
    // Added to the height the placement already has: an origin at 0 with an offset of -300 ends at
    // -300.
    frame.Move({0, 0, footing.getElevationOffset()});
    return frame;
}

template <class Footing>
void exportFooting(const ElementExport& run, const Footing& footing, IfcFootingTypeEnum::Value type)
{
    const SPtr<const MbSolid> body = run.findBody(footing);
    if (!body)
        return run.logSkipped("Footing", footing, "it has no body");
    CProjectExportContext& context = run.context;
    const MbPlacement3D frame = getFrame(footing);
    // The items are relative to this frame, so the product below must be placed with the same one,
    // or the body would be shifted.
    const auto items = exportHostBody(run, footing, *body, frame);

    const auto product = context.insertRoot<IfcFooting>();
    product->m_ObjectPlacement = ifc::createPlacementOnLevel(context, footing.getLevelId(), frame);
    product->m_Representation = Bodies::createProductShape(context, Bodies::createBodyRepresentation(context, items));
    product->m_PredefinedType = type;
    run.addElement(product, footing);
    // Has to follow addElement, as nothing in this function gives the product a name before that
    // call.
    product->m_ObjectType = product->m_Name;
    run.exportMaterial(product, footing.getMaterialId());
    ifc::exportUserAttributes(product, footing, context);
}

} // namespace

void exportFootings(const ElementExport& run)
{
    run.forEach<drawing::CWallFooting>(
        [&](const drawing::CWallFooting& footing) { exportFooting(run, footing, IfcFootingTypeEnum::STRIP_FOOTING); });
    run.forEach<drawing::CSingleFooting>(
        [&](const drawing::CSingleFooting& footing) { exportFooting(run, footing, IfcFootingTypeEnum::PAD_FOOTING); });
}

} // namespace aec
