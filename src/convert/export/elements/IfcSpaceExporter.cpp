/*
 * Exports each room as an IfcSpace whose shape is an extruded region, or a flat outline if the
 * height isn't positive. The outline is checked first; then one baseline placement serves both the
 * shape and the local placement. The space is named, registered and tied to its level right here,
 * without addElement.
 */
#include "aecmath/Precise.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/ElementExport.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcCurveExporter.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "ifc2x3/IfcCurve.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcGeometricRepresentationSubContext.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcSpace.h"
#include "kernel/Region.h"
#include "model/elements/Room.h"

// Rooms leave as spaces, which are parts of their storey. They have no material and no mark.
namespace aec {

namespace {

using drawing::CRoom;

// The air in the room; of one without a height the outline on its floor.
std::shared_ptr<IfcShapeRepresentation> exportShape(CProjectExportContext& context, const CRoom& room,
                                                    const MbPlacement& placement)
{
    // Zero and negative heights both fall through to the outline, because an extrusion needs a
    // positive depth.
    if (room.getHeight() > 0)
        return CIfcBodyRepresentationExporter::createBodyRepresentation(
            context,
            ifc::CIfcMbSolidExporter::createExtrudedAreaSolid(context, *room.getRegion(), placement, room.getHeight()));
    // Transform works in place, so it gets a copy and the room keeps its own coordinates.
    const SPtr<MbContour> outline = room.getContour()->Duplicate();
    // Leads into the frame of the placement, which the local placement undoes again. With an
    // origin at (1000, 500), the corner (1000, 500) becomes (0, 0).
    outline->Transform(placement.GetMatrixInto());
    const auto curve = ifc::CIfcCurveExporter::convert(context, *outline);
    return CIfcBodyRepresentationExporter::createRepresentation(context, context.getFootPrintContext(), L"FootPrint",
                                                                L"Curve2D", {curve});
}

void exportQuantities(CProjectExportContext& context, const std::shared_ptr<IfcSpace>& space, const CRoom& room)
{
    ifc::CIfcQuantitiesMaker quantities(context);
    // A room of height 0 still gets all three entries, with 0 for height and volume.
    quantities.addLength(L"NominalHeight", room.getHeight());
    quantities.addArea(L"GrossFloorArea", room.getArea());
    quantities.addVolume(L"GrossVolume", room.getArea() * room.getHeight()); // the stored one may be older
    quantities.exportTo(space, L"BaseQuantities");
}

void exportSpace(const ElementExport& run, const CRoom& room)
{
    if (room.isContourSelfIntersecting())
        return run.logSkipped("Room", room, "of self-intersection.");
    const SPtr<const MbContour> outline = room.getContour();
    // A null outline is caught before IsClosed is called on it. The area is compared through
    // MetricPrecise and not with ==, so a tiny remainder from the calculation counts as 0 too.
    if (!outline || !outline->IsClosed() || room.isContourDegenerate() ||
        aecmath::MetricPrecise::equal(room.getArea(), 0))
        return run.logSkipped("Room", room, "this is null area room.");

    CProjectExportContext& context = run.context;
    const MbPlacement placement = ifc::makeBaselinePlacement(room);
    const auto space = context.insertRoot<IfcSpace>();
    // In IFC a space carries its number as the name and its full name as the long name.
    space->m_Name = room.getNumber();
    space->m_LongName = room.getName();
    space->m_CompositionType = IfcElementCompositionEnum::ELEMENT;
    space->m_InteriorOrExteriorSpace = IfcInternalOrExternalEnum::INTERNAL;
    // The shape starts at height 0 of this placement, so the lower end of the vertical extent
    // becomes the floor of the space.
    space->m_ObjectPlacement = ifc::createPlacementOnLevel(
        context, room.getLevelId(), ifc::makePlacement3DFrom2D(placement, room.getVerticalExtent().min));
    space->m_Representation =
        CIfcBodyRepresentationExporter::createProductShape(context, exportShape(context, room, placement));
    // Records which entity stands for the room, under the parent id and the room id.
    context.addObjectEntity(run.parentId, room.getId(), space);

    const ifc::CIfcRelationsMaker relations(context);
    // A space belongs to the spatial structure itself, so it is aggregated under the container of
    // its level and not contained in it as a building element would be.
    relations.createRelAggregates(context.getContainer(room.getLevelId()), space);
    exportQuantities(context, space, room);
    ifc::exportUserAttributes(space, room, context);
}

} // namespace

void exportSpaces(const ElementExport& run)
{
    run.forEach<CRoom>([&](const CRoom& room) { exportSpace(run, room); });
}

} // namespace aec
