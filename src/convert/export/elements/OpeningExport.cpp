/*
 * Makes one opening in an element: the entity, its placement relative to the element, its body,
 * and the relation that cuts it out. It returns the opening without entering it in
 * ExportedOpenings, where the export of mesh shapes looks for it, so that is up to the caller.
 */
#include "convert/export/elements/OpeningExport.h"

#include "convert/export/ElementExport.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "ifc2x3/IfcBuildingElement.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcSpatialStructureElement.h"

namespace aec {

std::shared_ptr<IfcOpeningElement> exportOpening(const ElementExport& run, std::uint32_t elementId,
                                                 const OpeningBody& body)
{
    CProjectExportContext& context = run.context;
    const auto elementPlacement = context.getObjectPlacement(run.parentId, elementId);
    const auto opening = context.insertRoot<IfcOpeningElement>();
    opening->m_Name = body.name;
    opening->m_ObjectType = body.type;
    // The body is placed on a level but the opening on its element, so the placement has to be
    // converted from the one to the other.
    opening->m_ObjectPlacement = ifc::createPlacementInProduct(context, elementPlacement, body.levelId, body.placement);
    opening->m_Representation = CIfcBodyRepresentationExporter::createProductShape(
        context, CIfcBodyRepresentationExporter::createBodyRepresentation(context, body.items));
    ifc::CIfcRelationsMaker(context).createRelVoidsElement(context.getBuildingElement(run.parentId, elementId),
                                                           opening);
    return opening;
}

} // namespace aec
