/*
 * Turns a style into IFC entities by way of its MepType, whose function pointers make the product
 * and the type. Both public methods go through readStyle, which reads the style, gives it its id
 * and then picks the MepType. A product is made anew for each call, while the relation to the type
 * is looked up in m_types and grows as products are added to it.
 */
#include "convert/export/mep/MepTypeExporter.h"

#include "base/Text.h"
#include "convert/core/IfcPredefinedType.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/ProjectExportContext.h"
#include "convert/export/mep/MepPropertySets.h"
#include "convert/export/mep/MepTypes.h"
#include "ifc2x3/IfcDistributionElementType.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "kernel/Solid.h"
#include "model/mep/StyleReader.h"

#include <glog/logging.h>

namespace aec {

namespace {

// Calls the function with a style and the type that it has in a file.
template <class Function>
void readStyle(const IAecStyleSource& styles, const IStyleTemplateSource* templates, eStyleType type,
               std::uint32_t styleId, Function function)
{
    readMepStyle(styles, type, styleId, [&]<class Style>(Style style) {
        // Has to come before getMepType, which may choose a generic type when getId() is 1.
        style.setId(styleId);
        // Only templated styles dereference the templates, so a null pointer will do as long as
        // none of them are read.
        if constexpr (std::is_same_v<Style, CTemplatedStyle>)
            function(style, getMepType(type, style, *templates));
        else if constexpr (requires { getMepType(style); })
            function(style, getMepType(style));
        else
            AEC_FAIL("Pipes, ducts and cables have types of their own");
    });
}

} // namespace

MbCube getStyleBox(const IAecStyleSource& styles, eStyleType type, std::uint32_t styleId)
{
    const auto body = styles.getStyleGeometrySource().getStyleSolid(type, styleId);
    return body ? body->GetGabarit() : MbCube();
}

std::shared_ptr<IfcDistributionElement> CMepTypeExporter::makeOccurrence(eStyleType type, std::uint32_t styleId)
{
    std::shared_ptr<IfcDistributionElement> occurrence;
    readStyle(m_context.getProjectStyles(), m_templates, type, styleId, [&](const auto& style, const MepType& mepType) {
        if (mepType.makeOccurrence)
            occurrence = mepType.makeOccurrence(style.getName());
    });
    return occurrence;
}

void CMepTypeExporter::addOccurrence(eStyleType type, std::uint32_t styleId,
                                     const std::shared_ptr<IfcObject>& occurrence)
{
    // The key holds the style type too, so two styles with id 7 but of different style types get
    // separate relations.
    if (const auto& known = getOrMake(m_types, {type, styleId}, [&] { return exportType(type, styleId); }))
        known->m_RelatedObjects.push_back(occurrence);
}

std::shared_ptr<IfcRelDefinesByType> CMepTypeExporter::exportType(eStyleType type, std::uint32_t styleId)
{
    const IAecStyleSource& styles = m_context.getProjectStyles();
    std::shared_ptr<IfcDistributionElementType> entity;
    readStyle(styles, m_templates, type, styleId, [&]<class Style>(const Style& style, const MepType& mepType) {
        if (!mepType.makeType)
            return;
        entity = mepType.makeType(m_context, style.getName());
        entity->m_Name = style.getName();
        // Templated styles leave this block out at compile time and generic types skip it at run
        // time, so both get only the name and the user attributes.
        if constexpr (!std::is_same_v<Style, CTemplatedStyle>)
            if (!mepType.isGeneric) {
                CMepPropertySets sets(m_context, getStyleBox(styles, type, styleId));
                exportParametrics(style, sets);
                if (sets.getSets().empty())
                    LOG(INFO) << "Empty property set constructed (style \"" << common::toUtf8(style.getName()) << "\")";
                entity->m_HasPropertySets = sets.getSets();
                if (!style.getFileKind().empty()) {
                    // Drops the style name that makeType puts here for a USERDEFINED kind, as the
                    // kind is about to change. A label is written afterwards and wins.
                    entity->m_ElementType = {};
                    ifc::setTypeKind(*entity, style.getFileKind());
                }
                if (!style.getFileLabel().empty())
                    entity->m_ElementType = style.getFileLabel();
            }
        // Appended after the parametric sets, because their assignment replaces the whole list.
        if (const auto set = ifc::makeUserAttributesPropertySet(style.getUserAttributeContainer(), m_context))
            entity->m_HasPropertySets.push_back(set);
    });
    if (!entity)
        return nullptr;
    m_context.insertEntity(entity);
    return ifc::CIfcRelationsMaker(m_context).createRelDefinesByType(entity);
}

} // namespace aec
