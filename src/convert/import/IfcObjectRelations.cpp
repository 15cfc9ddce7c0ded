/*
 * Answers questions about the entity graph by walking its relation objects, casting each to the
 * class that matters and passing over the rest. Lists of openings, parts and ports go through
 * takeOnce, which drops nulls and repeats. The storey searches climb outward from part to whole
 * with getWhole as their step and remember where they have been. The functions read inverse
 * attributes, so these must be resolved first; the graph itself isn't changed.
 */
#include "convert/import/IfcObjectRelations.h"

#include "ifc2x3/IfcBuildingStorey.h"
#include "ifc2x3/IfcElementQuantity.h"
#include "ifc2x3/IfcFlowSegment.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcPort.h"
#include "ifc2x3/IfcProjectionElement.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcRelAggregates.h"
#include "ifc2x3/IfcRelAssociatesMaterial.h"
#include "ifc2x3/IfcRelConnectsPortToElement.h"
#include "ifc2x3/IfcRelContainedInSpatialStructure.h"
#include "ifc2x3/IfcRelDefinesByProperties.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcRelFillsElement.h"
#include "ifc2x3/IfcRelProjectsElement.h"
#include "ifc2x3/IfcRelVoidsElement.h"
#include "ifc2x3/IfcSpace.h"
#include "ifc2x3/IfcTypeObject.h"

#include <algorithm>
#include <set>
#include <unordered_set>

namespace aec::ifc {

namespace {

// The entities of one class among the property definitions of an object.
template <class Set>
std::vector<std::shared_ptr<Set>> getPropertyDefinitions(const IfcObject& object)
{
    // Relations to a type fail the first cast; definitions of another class, or none, fail the
    // second. The result therefore holds no null, and callers may dereference its items unchecked.
    std::vector<std::shared_ptr<Set>> sets;
    for (const auto& relation : object.m_IsDefinedBy)
        if (const auto byProperties = std::dynamic_pointer_cast<IfcRelDefinesByProperties>(relation))
            if (auto set = std::dynamic_pointer_cast<Set>(byProperties->m_RelatingPropertyDefinition))
                sets.push_back(std::move(set));
    return sets;
}

// Some files state a relation twice, or to nothing.
template <class Entity>
std::vector<std::shared_ptr<Entity>> takeOnce(std::vector<std::shared_ptr<Entity>> entities)
{
    if (entities.empty())
        return entities;
    // Null is known from the start, so a null entity is erased just like a repeat. The list a,
    // null, b, a becomes a, b: the first of each stays, in the old order.
    std::unordered_set<const Entity*> known{nullptr};
    std::erase_if(entities, [&](const auto& entity) { return !known.insert(entity.get()).second; });
    return entities;
}

} // namespace

std::shared_ptr<IfcRelAssociatesMaterial> findMaterialAssociation(const IfcObjectDefinition& object)
{
    // Associations of other kinds, such as classifications or documents, are passed over.
    for (const auto& relation : object.m_HasAssociations)
        if (auto association = std::dynamic_pointer_cast<IfcRelAssociatesMaterial>(relation))
            return association;
    return nullptr;
}

IfcMaterialSelect getAssociatedMaterial(const IfcObjectDefinition& object)
{
    const auto association = findMaterialAssociation(object);
    // Null means either that there is no association or that it relates no material. A caller who
    // must tell these apart needs findMaterialAssociation.
    return association ? association->m_RelatingMaterial : nullptr;
}

std::shared_ptr<IfcPropertySet> findPropertySetByName(const IfcObject& object, std::wstring_view name)
{
    for (const auto& set : getPropertyDefinitions<IfcPropertySet>(object))
        if (textOf(set->m_Name) == name)
            return set;
    return nullptr;
}

std::shared_ptr<IfcPropertySet> findTypePropertySetByName(const IfcTypeObject& type, std::wstring_view name)
{
    // A type holds its sets directly, without relation objects between. The first one of this name
    // decides: when it is of another class than IfcPropertySet, the answer is null.
    for (const auto& set : type.m_HasPropertySets)
        if (textOf(set->m_Name) == name)
            return std::dynamic_pointer_cast<IfcPropertySet>(set);
    return nullptr;
}

std::vector<std::shared_ptr<IfcElementQuantity>> getElementQuantities(const IfcObject& object)
{
    return getPropertyDefinitions<IfcElementQuantity>(object);
}

std::shared_ptr<IfcTypeObject> getRelatingType(const IfcObject& object)
{
    // The first relation to a type decides, even when it relates none.
    const auto findType = [](const IfcObject& owner) -> std::shared_ptr<IfcTypeObject> {
        for (const auto& relation : owner.m_IsDefinedBy)
            if (const auto byType = std::dynamic_pointer_cast<IfcRelDefinesByType>(relation))
                return byType->m_RelatingType;
        return nullptr;
    };
    const auto type = findType(object);
    if (type || object.m_entity_enum != IFCFLOWSEGMENT)
        return type;
    // Reached by a flow segment without a type of its own. Its first part speaks for the others
    // and must be a flow segment too. The part is asked through findType, not through this
    // function again, so the search goes one step down and can't run in a ring.
    const auto parts = getAggregatedParts(object);
    const auto* conductor = parts.empty() ? nullptr : dynamic_cast<const IfcFlowSegment*>(parts.front().get());
    return conductor ? findType(*conductor) : nullptr;
}

std::vector<std::shared_ptr<IfcOpeningElement>> getOpeningElements(const IfcElement& element)
{
    std::vector<std::shared_ptr<IfcOpeningElement>> openings;
    // The relation may name another kind of subtraction, such as an edge feature. The cast makes
    // that null, and takeOnce removes it.
    for (const auto& relation : element.m_HasOpenings)
        openings.push_back(std::dynamic_pointer_cast<IfcOpeningElement>(relation->m_RelatedOpeningElement));
    return takeOnce(std::move(openings));
}

std::shared_ptr<IfcElement> getOpeningFiller(const IfcOpeningElement& opening)
{
    // A relation that names no element is passed over, so that a later one can still answer.
    for (const auto& relation : opening.m_HasFillings)
        if (relation->m_RelatedBuildingElement)
            return relation->m_RelatedBuildingElement;
    return nullptr;
}

std::shared_ptr<IfcOpeningElement> getFilledOpening(const IfcElement& element)
{
    for (const auto& relation : element.m_FillsVoids)
        if (relation->m_RelatingOpeningElement)
            return relation->m_RelatingOpeningElement;
    return nullptr;
}

std::vector<std::shared_ptr<IfcObjectDefinition>> getAggregatedParts(const IfcObjectDefinition& object)
{
    std::vector<std::shared_ptr<IfcObjectDefinition>> parts;
    // Decomposition also covers nesting, which doesn't count here. The parts of several
    // aggregations are joined in the order of the relations.
    for (const auto& relation : object.m_IsDecomposedBy)
        if (const auto aggregation = std::dynamic_pointer_cast<IfcRelAggregates>(relation))
            parts.insert(parts.end(), aggregation->m_RelatedObjects.begin(), aggregation->m_RelatedObjects.end());
    return takeOnce(std::move(parts));
}

std::vector<std::shared_ptr<IfcPort>> getPorts(const IfcElement& element)
{
    std::vector<std::shared_ptr<IfcPort>> ports;
    for (const auto& relation : element.m_HasPorts)
        ports.push_back(relation->m_RelatingPort);
    return takeOnce(std::move(ports));
}

std::shared_ptr<IfcElement> getElementOfPort(const IfcPort& port)
{
    const auto relation = port.m_ContainedIn.first();
    return relation ? relation->m_RelatedElement : nullptr;
}

std::shared_ptr<IfcObjectDefinition> getWhole(const IfcObjectDefinition& part)
{
    // A projection is tied to its element by a relation of its own kind, not by decomposition, so
    // that one is asked first. A projection without it is treated like any other part.
    if (const auto* projection = dynamic_cast<const IfcProjectionElement*>(&part))
        if (const auto relation = projection->m_ProjectsElements.first())
            return relation->m_RelatingElement;
    const auto relation = part.m_Decomposes.first();
    return relation ? relation->m_RelatingObject : nullptr;
}

std::shared_ptr<IfcBuildingStorey> getDecomposingStorey(const IfcObjectDefinition& object)
{
    std::set<const IfcObjectDefinition*> visited;
    // Inserting a part for the second time fails, which ends the loop in a ring.
    for (const IfcObjectDefinition* part = &object; part && visited.insert(part).second;) {
        const auto whole = getWhole(*part);
        if (auto storey = std::dynamic_pointer_cast<IfcBuildingStorey>(whole))
            return storey;
        // The climb goes on through spaces alone; a whole of another class, such as a building,
        // makes this null and ends it. For a space within a space on a storey, the first pass
        // moves to the outer space and the second returns the storey.
        part = dynamic_cast<const IfcSpace*>(whole.get());
    }
    return nullptr;
}

std::shared_ptr<IfcBuildingStorey> getStoreyOfElement(const IfcElement& element)
{
    std::set<const IfcElement*> visited;
    // Each pass either answers or moves one step outward. For an opening in a wall that is part of
    // an assembly on a storey, the passes look at the opening, the wall and the assembly, whose
    // containment gives the storey.
    for (const IfcElement* part = &element; part && visited.insert(part).second;) {
        // An opening stands where the element that it cuts stands, so its own containment isn't
        // asked.
        if (const auto* opening = dynamic_cast<const IfcOpeningElement*>(part)) {
            const auto relation = opening->m_VoidsElements.first();
            part = relation ? relation->m_RelatingBuildingElement.get() : nullptr;
            continue;
        }
        // Containment in a site or building is passed over. A space settles the question: if it
        // has no storey the answer is null, and the element's whole isn't tried.
        for (const auto& relation : part->m_ContainedInStructure) {
            if (auto storey = std::dynamic_pointer_cast<IfcBuildingStorey>(relation->m_RelatingStructure))
                return storey;
            if (const auto space = std::dynamic_pointer_cast<IfcSpace>(relation->m_RelatingStructure))
                return getDecomposingStorey(*space);
        }
        // Reached when containment gave no answer. A whole that isn't an element ends the search.
        part = dynamic_cast<const IfcElement*>(getWhole(*part).get());
    }
    return nullptr;
}

} // namespace aec::ifc
