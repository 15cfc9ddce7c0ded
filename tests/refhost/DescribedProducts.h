/*
 * Turns the products of an exported file into comparable text, so that two files can be held
 * against each other without regard to entity ids or order. describeProducts walks the entity map,
 * describe gathers the parts of one product into a sorted line, and countColors follows mapped
 * items down to the styles beneath them. The multisets on both levels sort their entries and keep
 * duplicates, so a part or product that occurs twice has to occur twice in the other file too.
 */
#pragma once

#include "base/Text.h"
#include "ifc2x3/IfcElement.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcProductRepresentation.h"
#include "ifc2x3/IfcPropertySetDefinition.h"
#include "ifc2x3/IfcRelAssignsToGroup.h"
#include "ifc2x3/IfcRelAssociatesMaterial.h"
#include "ifc2x3/IfcRelDefinesByProperties.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcSystem.h"
#include "ifc2x3/IfcTypeObject.h"
#include "refhost/ExportedFile.h"

#include <boost/algorithm/string/join.hpp>

#include <set>

// All products of a file, a line for each.
namespace refhost::test {

// Counts styles on items, not different colours. A mapped item counts by the representation it
// refers to, and a style on the mapped item itself is not looked at.
inline std::size_t countColors(const IfcRepresentation& body)
{
    std::size_t count = 0;
    for (const auto& item : body.m_Items) {
        const auto mapped = std::dynamic_pointer_cast<IfcMappedItem>(item);
        count += mapped ? countColors(*mapped->m_MappingSource->m_MappedRepresentation) : item->m_StyledByItem.size();
    }
    return count;
}

// What makes a product whole, whatever became of others: its body, properties, type, material, systems and ports.
inline std::string describe(const IfcProduct& product)
{
    // This part is sorted in with the rest and need not come first: "2 ports" stands before it, as
    // digits sort before letters.
    std::multiset<std::string> parts{std::string(product.className()) + ' ' + common::toUtf8(textOf(product.m_Name))};
    const auto add = [&](const char* kind, const auto& entity) {
        parts.insert(std::string(kind) + ' ' + entity->className() + ' ' + common::toUtf8(textOf(entity->m_Name)));
    };
    for (const std::shared_ptr<IfcRelDefines>& relation : product.m_IsDefinedBy) {
        if (const auto properties = std::dynamic_pointer_cast<IfcRelDefinesByProperties>(relation))
            add("has", properties->m_RelatingPropertyDefinition);
        if (const auto type = std::dynamic_pointer_cast<IfcRelDefinesByType>(relation))
            add("is", type->m_RelatingType);
    }
    for (const std::shared_ptr<IfcRelAssigns>& relation : product.m_HasAssignments)
        add("in", std::dynamic_pointer_cast<IfcRelAssignsToGroup>(relation)->m_RelatingGroup);
    for (const std::shared_ptr<IfcRelAssociates>& relation : product.m_HasAssociations) {
        // Takes for granted that the association is one of a material, as the cast is not checked.
        const auto select = std::dynamic_pointer_cast<IfcRelAssociatesMaterial>(relation)->m_RelatingMaterial;
        const auto material = std::dynamic_pointer_cast<IfcMaterial>(select);
        // The number is 0 for a select that is not a plain IfcMaterial.
        parts.insert(select->className() + std::to_string(material ? material->m_HasRepresentation.size() : 0));
    }
    if (product.m_Representation)
        for (const auto& representation : product.m_Representation->m_Representations)
            parts.insert(common::toUtf8(textOf(representation->m_RepresentationIdentifier)) + ' ' +
                         std::to_string(representation->m_Items.size()) + " in " +
                         std::to_string(countColors(*representation)) + " colours");
    // An element without ports still says "0 ports", while a product that is no element says
    // nothing of them.
    if (const auto* element = dynamic_cast<const IfcElement*>(&product))
        parts.insert(std::to_string(element->m_HasPorts.size()) + " ports");
    return boost::algorithm::join(parts, ", ");
}

inline std::multiset<std::string> describeProducts(const ExportedFile& file)
{
    std::multiset<std::string> products;
    for (const auto& [id, entity] : file.model.getMapIfcEntities())
        if (const auto* product = dynamic_cast<const IfcProduct*>(entity.get()))
            products.insert(describe(*product));
    return products;
}

} // namespace refhost::test
