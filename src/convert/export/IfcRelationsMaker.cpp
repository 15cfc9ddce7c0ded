/*
 * Builds the IFC relation entities that link two ends, such as a whole and its parts or an object
 * and its properties. Most relations are inserted first and filled afterwards, which works because
 * the model and the method share the same entity. The relation to a type is the exception: it
 * starts without objects and is handed over to be inserted once it has some. Apart from empty part
 * lists and null property sets, the ends are taken as given, without a check.
 */
#include "convert/export/IfcRelationsMaker.h"

#include "convert/export/ProjectExportContext.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcOwnerHistory.h"
#include "ifc2x3/IfcPort.h"
#include "ifc2x3/IfcPropertySetDefinition.h"
#include "ifc2x3/IfcRelAggregates.h"
#include "ifc2x3/IfcRelAssociatesMaterial.h"
#include "ifc2x3/IfcRelConnectsPathElements.h"
#include "ifc2x3/IfcRelConnectsPortToElement.h"
#include "ifc2x3/IfcRelConnectsPorts.h"
#include "ifc2x3/IfcRelContainedInSpatialStructure.h"
#include "ifc2x3/IfcRelDefinesByProperties.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcRelFillsElement.h"
#include "ifc2x3/IfcRelReferencedInSpatialStructure.h"
#include "ifc2x3/IfcRelVoidsElement.h"
#include "ifc2x3/IfcSpatialStructureElement.h"
#include "ifc2x3/IfcTypeObject.h"

namespace aec::ifc {

void CIfcRelationsMaker::createRelAggregates(const std::shared_ptr<IfcObjectDefinition>& whole,
                                             const std::shared_ptr<IfcObjectDefinition>& part) const
{
    // Wraps the part in a list of one for the overload below. A null part would pass the check for
    // an empty list there, as the list still has one member.
    createRelAggregates(whole, std::vector{part});
}

void CIfcRelationsMaker::createRelAggregates(const std::shared_ptr<IfcObjectDefinition>& whole,
                                             std::vector<std::shared_ptr<IfcObjectDefinition>> parts) const
{
    // Has to come before insertOwnRoot, which would already put a relation without members into
    // the model.
    if (parts.empty())
        return;
    const auto relation = m_context.insertOwnRoot<IfcRelAggregates>();
    relation->m_RelatingObject = whole;
    relation->m_RelatedObjects = std::move(parts);
}

void CIfcRelationsMaker::createRelDefinesByProperties(const std::shared_ptr<IfcObject>& object,
                                                      const std::shared_ptr<IfcPropertySetDefinition>& set) const
{
    if (!set)
        return;
    const auto relation = m_context.insertOwnRoot<IfcRelDefinesByProperties>();
    // One object for each relation: a set shared by three objects takes three calls and gets three
    // relations.
    relation->m_RelatedObjects = {object};
    relation->m_RelatingPropertyDefinition = set;
}

// The caller gets the very entity that the context keeps, so objects added to it later count when
// the context looks whether it is filled.
std::shared_ptr<IfcRelDefinesByType>
CIfcRelationsMaker::createRelDefinesByType(const std::shared_ptr<IfcTypeObject>& type) const
{
    // makeOwnRoot and not insertOwnRoot, since a type without objects must not leave an empty
    // relation behind.
    auto relation = m_context.makeOwnRoot<IfcRelDefinesByType>();
    relation->m_RelatingType = type;
    m_context.insertWhenFilled(relation);
    return relation;
}

// The object is an IfcRoot because IFC2x3 lets materials be tied to types as well as to single
// objects.
void CIfcRelationsMaker::createRelAssociatesMaterial(const std::shared_ptr<IfcRoot>& object,
                                                     const IfcMaterialSelect& material) const
{
    const auto relation = m_context.insertOwnRoot<IfcRelAssociatesMaterial>();
    relation->m_RelatedObjects = {object};
    relation->m_RelatingMaterial = material;
}

// An element may be contained in only one spatial structure in IFC, so call this once for an
// element; further storeys it passes through go into the referencing relation below.
void CIfcRelationsMaker::createRelContainedInSpatialStructure(
    const std::shared_ptr<IfcProduct>& element, const std::shared_ptr<IfcSpatialStructureElement>& structure) const
{
    const auto relation = m_context.insertOwnRoot<IfcRelContainedInSpatialStructure>();
    relation->m_RelatedElements = {element};
    relation->m_RelatingStructure = structure;
}

std::shared_ptr<IfcRelReferencedInSpatialStructure> CIfcRelationsMaker::createRelReferencedInSpatialStructure(
    const std::shared_ptr<IfcProduct>& element, const std::shared_ptr<IfcSpatialStructureElement>& structure) const
{
    auto relation = m_context.insertOwnRoot<IfcRelReferencedInSpatialStructure>();
    relation->m_RelatedElements = {element};
    relation->m_RelatingStructure = structure;
    // Returned so that more elements can be added, as CIfcSpatialReferenceCollector does for each
    // storey.
    return relation;
}

// First half of the chain for a window in a wall: this ties the wall to the opening cut from it,
// and createRelFillsElement ties the opening to the window.
void CIfcRelationsMaker::createRelVoidsElement(const std::shared_ptr<IfcElement>& element,
                                               const std::shared_ptr<IfcFeatureElementSubtraction>& opening) const
{
    const auto relation = m_context.insertOwnRoot<IfcRelVoidsElement>();
    relation->m_RelatingBuildingElement = element;
    relation->m_RelatedOpeningElement = opening;
}

void CIfcRelationsMaker::createRelFillsElement(const std::shared_ptr<IfcElement>& filling,
                                               const std::shared_ptr<IfcOpeningElement>& opening) const
{
    const auto relation = m_context.insertOwnRoot<IfcRelFillsElement>();
    // Here the opening is the relating end and the filling the related one, the reverse of the
    // parameter order.
    relation->m_RelatedBuildingElement = filling;
    relation->m_RelatingOpeningElement = opening;
}

// Each connection type tells where on its own element's path the joint lies. A wall ending against
// the middle of another has ATEND, the other ATPATH; if the elements are swapped, the types must
// be swapped with them.
void CIfcRelationsMaker::createRelConnectsPathElements(const std::shared_ptr<IfcElement>& relating,
                                                       const IfcConnectionTypeEnum& relatingConnection,
                                                       const std::shared_ptr<IfcElement>& related,
                                                       const IfcConnectionTypeEnum& relatedConnection) const
{
    const auto relation = m_context.insertOwnRoot<IfcRelConnectsPathElements>();
    relation->m_RelatingElement = relating;
    relation->m_RelatingConnectionType = relatingConnection;
    relation->m_RelatedElement = related;
    relation->m_RelatedConnectionType = relatedConnection;
}

void CIfcRelationsMaker::createRelConnectsPortToElement(const std::shared_ptr<IfcPort>& port,
                                                        const std::shared_ptr<IfcElement>& element) const
{
    const auto relation = m_context.insertOwnRoot<IfcRelConnectsPortToElement>();
    relation->m_RelatingPort = port;
    relation->m_RelatedElement = element;
}

// The related port comes first, unlike in createRelConnectsPathElements. Both parameters have the
// same type, so the compiler won't notice a mix-up.
void CIfcRelationsMaker::createRelConnectsPorts(const std::shared_ptr<IfcPort>& related,
                                                const std::shared_ptr<IfcPort>& relating) const
{
    const auto relation = m_context.insertOwnRoot<IfcRelConnectsPorts>();
    relation->m_RelatedPort = related;
    relation->m_RelatingPort = relating;
}

} // namespace aec::ifc
