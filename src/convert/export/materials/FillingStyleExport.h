#pragma once

#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/ProjectExportContext.h"
#include "convert/export/materials/IIfcMaterialSource.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "model/openings/FillingStyle.h"

#include <optional>

// What IfcDoorStyle and IfcWindowStyle have in common.
namespace aec {

using PropertySets = std::vector<std::shared_ptr<IfcPropertySetDefinition>>;

// Sizes in files are above 0 or absent.
template <class Measure>
void setSize(IfcPPOptional<Measure>& attribute, const std::optional<double>& size)
{
    if (size && *size > 0)
        attribute = *size;
}

// Writes a style with the ways in which its panels open, and the relation that the doors or windows join.
template <class IfcStyle, class Operation>
std::shared_ptr<IfcRelDefinesByType> exportFillingStyle(CProjectExportContext& context, const CFillingStyle& style,
                                                        const Operation& operation, bool doParametersTakePrecedence,
                                                        PropertySets sets)
{
    if (const auto userAttributes = ifc::makeUserAttributesPropertySet(style.userAttributes, context))
        sets.push_back(userAttributes);
    const auto entity = context.insertOwnRoot<IfcStyle>();
    entity->m_Name = style.name;
    entity->m_OperationType = operation;
    entity->m_ConstructionType = std::remove_cvref_t<decltype(*entity->m_ConstructionType)>::NOTDEFINED;
    entity->m_ParameterTakesPrecedence = doParametersTakePrecedence;
    entity->m_Sizeable = false;
    entity->m_HasPropertySets = std::move(sets);

    const ifc::CIfcRelationsMaker relations(context);
    constexpr double thickness = 50; // of a layer that has none of its own
    relations.createRelAssociatesMaterial(entity,
                                          context.getStylesExporter().exportMaterial(style.materialId, thickness));
    return relations.createRelDefinesByType(entity);
}

} // namespace aec
