#include "convert/import/ElementImport.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/elements/MeshShapeImport.h"
#include "ifc2x3/IfcBuildingElementPart.h"
#include "ifc2x3/IfcBuildingElementProxy.h"
#include "ifc2x3/IfcCovering.h"
#include "ifc2x3/IfcCurtainWall.h"
#include "ifc2x3/IfcDiscreteAccessory.h"
#include "ifc2x3/IfcDistributionChamberElement.h"
#include "ifc2x3/IfcDistributionControlElement.h"
#include "ifc2x3/IfcDistributionElement.h"
#include "ifc2x3/IfcDistributionFlowElement.h"
#include "ifc2x3/IfcElectricDistributionPoint.h"
#include "ifc2x3/IfcElectricalElement.h"
#include "ifc2x3/IfcElementAssembly.h"
#include "ifc2x3/IfcEquipmentElement.h"
#include "ifc2x3/IfcFastener.h"
#include "ifc2x3/IfcFlowFitting.h"
#include "ifc2x3/IfcFlowSegment.h"
#include "ifc2x3/IfcFlowTreatmentDevice.h"
#include "ifc2x3/IfcFurnishingElement.h"
#include "ifc2x3/IfcMechanicalFastener.h"
#include "ifc2x3/IfcMember.h"
#include "ifc2x3/IfcPile.h"
#include "ifc2x3/IfcProjectionElement.h"
#include "ifc2x3/IfcProxy.h"
#include "ifc2x3/IfcRampFlight.h"
#include "ifc2x3/IfcReinforcingMesh.h"
#include "ifc2x3/IfcRelAggregates.h"
#include "ifc2x3/IfcRelProjectsElement.h"
#include "ifc2x3/IfcTendon.h"
#include "ifc2x3/IfcTendonAnchor.h"
#include "ifc2x3/IfcTransportElement.h"
#include "model/reinforcement/Rebar.h"
#include "model/storage/ITransaction.h"

#include <initializer_list>

namespace aec {

// Each is a function in a file of its own in convert/import/elements.
ElementImporter importBeams, importColumns, importDoors, importEquipment, importFootings, importLevels, importPlates,
    importRailings, importRamps, importRebars, importRoofs, importSites, importSlabs, importSpaces, importStairFlights,
    importStairs, importWalls, importWindows;
ElementImporter linkFillings;                // in FillingImport.cpp
ElementImporter importSystems, importJoints; // in convert/import/mep

namespace {

// For classes without an importer of their own.
template <class... Entities>
void keepAsMeshes(ElementImport& run)
{
    const auto keep = [&](const auto& product) { ifc::importAsMeshShape(run, product); };
    (run.forEach<Entities>(keep), ...);
}

// The cores of a cable come with it.
void keepFlowSegments(ElementImport& run)
{
    const auto findCable = [](const IfcFlowSegment& segment) {
        return std::dynamic_pointer_cast<IfcFlowSegment>(ifc::getWhole(segment));
    };
    run.forEach<IfcFlowSegment>([&](const std::shared_ptr<IfcFlowSegment>& segment) {
        if (!findCable(*segment))
            ifc::importAsMeshShape(run, segment);
    });
    run.forEach<IfcFlowSegment>([&](const std::shared_ptr<IfcFlowSegment>& core) {
        if (const auto cable = findCable(*core); cable && run.context.isImported(cable->m_entity_id))
            run.addEntity(*core, run.context.getObjectId(cable->m_entity_id));
    });
}

// Their parts are products of their own, so only the body that one has beside them is left.
void keepAssemblies(ElementImport& run)
{
    ifc::MeshShapeRules rules;
    rules.isProductOnly = true;
    run.forEach<IfcElementAssembly>([&](const std::shared_ptr<IfcElementAssembly>& assembly) {
        if (assembly->m_Representation)
            ifc::importAsMeshShape(run, assembly, rules);
    });
}

// What is an object of its own and yet a part of another, such as a bar in a wall or a pilaster, goes where that goes.
// Doors and railings have their opening or stair by now.
void linkParts(ElementImport& run)
{
    const auto link = [&](const std::shared_ptr<IfcObjectDefinition>& whole,
                          const std::shared_ptr<IfcObjectDefinition>& part) {
        if (!std::dynamic_pointer_cast<IfcElement>(whole) || !part)
            return;
        const std::uint32_t wholeId = run.context.getObjectId(whole->m_entity_id),
                            id = run.context.getObjectId(part->m_entity_id);
        const IModelObject* object = run.target.get(id);
        const bool canFollow = shapeCast<drawing::CIfcMeshShape>(object) || shapeCast<drawing::CRebar>(object);
        if (wholeId == ReservedItemId::ItemNoName || id == wholeId || !canFollow || !object->getOwnedIds().empty())
            return;
        IModelObject* linked = run.target.getForModify(id);
        linked->addOwnedId(wholeId);
        if (auto* mesh = shapeCast<drawing::CIfcMeshShape>(linked))
            mesh->setValue(drawing::MeshValue::IsPart, 1u);
    };
    for (const auto& relation : run.context.getEntitiesOfType<IfcRelAggregates>())
        for (const auto& part : relation->m_RelatedObjects)
            link(relation->m_RelatingObject, part);
    for (const auto& relation : run.context.getEntitiesOfType<IfcRelProjectsElement>())
        link(relation->m_RelatingElement, relation->m_RelatedFeatureElement);
}

// An entity belongs to the first importer that takes it: the parts of a stair to the stair, an opening to its window.
const std::initializer_list<ElementImporter*> c_elementImporters = {
    importLevels, importSites, importWalls, importWindows, importDoors, importColumns,
    importRoofs,                  // before the slabs that they are made of
    keepAsMeshes<IfcCurtainWall>, // before its plates
    importStairs, importRamps, importSlabs, importBeams, keepAsMeshes<IfcBuildingElementProxy>,
    keepAsMeshes<IfcFurnishingElement>, keepAsMeshes<IfcDiscreteAccessory>, importEquipment,
    keepAsMeshes<IfcFlowFitting>, keepFlowSegments, keepAsMeshes<IfcFlowTreatmentDevice>, importFootings,
    keepAsMeshes<IfcCovering>, importRailings, keepAsMeshes<IfcMember>, importPlates, importSpaces, importRebars,
    keepAsMeshes<IfcDistributionControlElement>, keepAsMeshes<IfcElectricDistributionPoint>,
    // What is left: parts without a whole, and what few programs write.
    importStairFlights, keepAsMeshes<IfcRampFlight, IfcBuildingElementPart, IfcTransportElement>,
    keepAsMeshes<IfcPile, IfcFastener, IfcMechanicalFastener, IfcReinforcingMesh, IfcTendon, IfcTendonAnchor>,
    keepAsMeshes<IfcDistributionElement, IfcDistributionFlowElement, IfcDistributionChamberElement>,
    keepAsMeshes<IfcElectricalElement, IfcEquipmentElement, IfcProxy>,
    keepAsMeshes<IfcElement, IfcBuildingElement, IfcBuildingElementComponent, IfcElementComponent,
                 IfcReinforcingElement>, // abstract, but careless files have them
    keepAsMeshes<IfcProjectionElement>, keepAssemblies,
    linkFillings,  // to all that has openings
    linkParts,     // to their wholes
    importSystems, // of all that was imported
    importJoints,  // likewise
};

} // namespace

void importElements(ElementImport& run)
{
    for (ElementImporter* importAll : c_elementImporters)
        importAll(run);
}

} // namespace aec
