/*
 * Gathers elements and ports into systems, one for each style id. The first member makes
 * createSystem write the group, its membership relation and its link to the building; later
 * members are appended to the same relation, which the map holds.
 */
#include "convert/export/mep/IfcSystemExporter.h"

#include "convert/export/ProjectExportContext.h"
#include "hostapi/IAecStyleSource.h"
#include "ifc2x3/IfcBuilding.h"
#include "ifc2x3/IfcRelAssignsToGroup.h"
#include "ifc2x3/IfcRelServicesBuildings.h"
#include "ifc2x3/IfcSystem.h"
#include "model/mep/MepSystemStyleDescription.h"

namespace aec {

void CIfcSystemExporter::addElementToSystem(const std::shared_ptr<IfcObjectDefinition>& element,
                                            std::uint32_t systemStyleId)
{
    // A new id gets a null entry here, and the reference lets the new relation be stored in place.
    auto& members = m_systems[systemStyleId];
    if (!members)
        members = createSystem(systemStyleId);
    members->m_RelatedObjects.push_back(element);
}

// Returns the relation and not the group, because the members are listed on the relation.
std::shared_ptr<IfcRelAssignsToGroup> CIfcSystemExporter::createSystem(std::uint32_t systemStyleId)
{
    const auto system = m_context.insertRoot<IfcSystem>();
    system->m_Name = m_context.getProjectStyles().getMepSystemStyle(systemStyleId).getNameInFiles();

    auto members = m_context.insertOwnRoot<IfcRelAssignsToGroup>();
    members->m_RelatingGroup = system;
    members->m_RelatedObjectsType = IfcObjectTypeEnum(IfcObjectTypeEnum::PRODUCT);

    const auto services = m_context.insertOwnRoot<IfcRelServicesBuildings>();
    services->m_RelatingSystem = system;
    services->m_RelatedBuildings.push_back(m_context.getBuilding());
    return members;
}

} // namespace aec
