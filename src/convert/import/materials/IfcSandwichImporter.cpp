/*
 * Leads from an object to its layer set or material, and from there to the id of a sandwich. Where
 * one layer is wanted, the main material is brought into the project and its one-layer sandwich
 * looked up; otherwise the layers are copied into a new sandwich, unless a known one divides the
 * thickness alike. Results that depend on no colour are kept by entity and use.
 */
#include "convert/import/materials/IfcSandwichImporter.h"

#include "convert/import/IfcImportContext.h"
#include "hostapi/IMui.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcObjectDefinition.h"

#include <glog/logging.h>

namespace aec {

CIfcSandwichImporter::CIfcSandwichImporter(const CIfcImportContext& context, const IAecStyleSource& styles,
                                           const IMui& texts)
    : m_context(context), m_texts(texts), m_project(styles, texts), m_materials(context, texts, m_project)
{}

std::uint32_t CIfcSandwichImporter::getSandwichId(std::uint32_t use, const std::shared_ptr<IfcObjectDefinition>& object)
{
    const auto layerSet = ifc::findLayerSet(*object, m_context.getMeasureFactors());
    if (!layerSet) {
        LOG(INFO) << "Import from IFC: relation to material not found (object #" << object->m_entity_id
                  << ") - importing as empty sandwich.";
        return c_emptyStyleId;
    }
    const bool isSingle = layerSet->layers.size() == 1;
    // A single layer for any use goes this way too, and so shares the sandwich of its material
    // with the one-layer objects.
    if (use & Sandwich::c_oneLayerTypes || (use == SandwichUse::Any && isSingle)) {
        if (!isSingle)
            LOG(INFO) << "Import from IFC: multilayer material not supported for this object type (object #"
                      << object->m_entity_id << ") - importing as its main material.";
        return getMaterialSandwichId(layerSet->getMainMaterial());
    }
    // The use belongs to the key because it becomes the type of the sandwich and helps to decide
    // which layers are variable.
    const auto [place, isNew] = m_sandwichIds.try_emplace({layerSet->entityId, use}, c_emptyStyleId);
    if (isNew)
        place->second = makeSandwich(use, *layerSet);
    return place->second;
}

std::uint32_t CIfcSandwichImporter::getSandwichId(const std::shared_ptr<IfcObjectDefinition>& object, MbColor color)
{
    // This result isn't kept in m_sandwichIds, whose key has no place for the colour.
    const auto layerSet = ifc::findLayerSet(*object, m_context.getMeasureFactors());
    return m_project.getOneLayerSandwichId(
        m_materials.getMaterialId(layerSet ? layerSet->getMainMaterial() : nullptr, color));
}

std::uint32_t CIfcSandwichImporter::getMaterialSandwichId(const std::shared_ptr<IfcMaterial>& material)
{
    if (!material)
        return c_emptyStyleId;
    const auto [place, isNew] =
        m_sandwichIds.try_emplace({material->m_entity_id, SandwichUse::OneLayer}, c_emptyStyleId);
    // The material has to be fetched first: that brings it into the project, and only then can its
    // sandwich be found.
    if (isNew)
        place->second = m_project.getOneLayerSandwichId(m_materials.getMaterialId(*material));
    return place->second;
}

// The first layer takes what the others leave of an element's thickness. A list has no thicknesses, where it may.
std::uint32_t CIfcSandwichImporter::makeSandwich(std::uint32_t use, const AbstractIfcLayerSet& layerSet)
{
    Sandwich sandwich;
    sandwich.name = layerSet.name.empty() ? m_texts.getText(122) : layerSet.name;
    sandwich.sandwichType = use;
    for (const auto& layer : layerSet.layers) {
        // Layers of 115, 60 and 240 become a variable one, 60 and 240. From a list for any use,
        // all three are variable.
        const bool isVariable = sandwich._layers.empty() || (use == SandwichUse::Any && layerSet.isList);
        sandwich._layers.push_back({layer.material ? m_materials.getMaterialId(*layer.material) : c_emptyMaterialId,
                                    isVariable ? std::nullopt : std::optional(layer.thickness)});
    }
    // A list gives no thickness to compare at, so it goes straight to addSandwich, which still
    // finds an equal one.
    const auto known = layerSet.isList ? std::nullopt : m_project.findSandwich(sandwich, layerSet.getThickness());
    return known ? *known : m_project.addSandwich(std::move(sandwich));
}

} // namespace aec
