/*
 * Finds what an object is made of and brings the different forms of a material to one layer set.
 * findLayerSet asks the object, then its type, then its aggregated parts, and stops at the first
 * source with content. readLayerSet does the conversion and never returns a set without layers,
 * which getMainMaterial relies on.
 */
#include "convert/import/materials/IfcMaterialAssociation.h"

#include "convert/core/IfcMeasureFactorsProvider.h"
#include "convert/import/IfcObjectRelations.h"
#include "ifc2x3/IfcElementComponent.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcMaterialLayer.h"
#include "ifc2x3/IfcMaterialLayerSet.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcMaterialList.h"
#include "ifc2x3/IfcObject.h"
#include "ifc2x3/IfcReinforcingElement.h"
#include "ifc2x3/IfcTypeObject.h"

#include <algorithm>
#include <numeric>

namespace aec {

double AbstractIfcLayerSet::getThickness() const
{
    // The start value has to be 0.0: accumulate sums in its type, and an int would cut off
    // fractions.
    return std::accumulate(layers.begin(), layers.end(), 0.0,
                           [](double sum, const Layer& layer) { return sum + layer.thickness; });
}

// Needs at least one layer, as the result of max_element is dereferenced. Among equals the first
// wins: of 100, 200 and 200 the second layer, and of a list, where all are 0, the first entry.
std::shared_ptr<IfcMaterial> AbstractIfcLayerSet::getMainMaterial() const
{
    return std::max_element(layers.begin(), layers.end(),
                            [](const Layer& a, const Layer& b) { return a.thickness < b.thickness; })
        ->material;
}

namespace ifc {

namespace {

std::optional<AbstractIfcLayerSet> readLayerSet(IfcMaterialSelect material, const CIfcMeasureFactorsProvider& factors)
{
    // Unwrapped before the id is taken, so objects with usages of their own but a common layer set
    // get the same entityId. The usage may lack its set, hence the null test afterwards.
    if (const auto usage = std::dynamic_pointer_cast<IfcMaterialLayerSetUsage>(material))
        material = usage->m_ForLayerSet;
    if (!material)
        return std::nullopt;

    AbstractIfcLayerSet result;
    result.entityId = material->m_entity_id;
    const auto addLayer = [&](const IfcMaterialLayer& layer) {
        // A missing or negative thickness becomes 0, but the layer stays in its place.
        const bool hasThickness = layer.m_LayerThickness != nullptr;
        result.layers.push_back(
            {layer.m_Material, hasThickness ? std::max(0.0, factors.getLength(layer.m_LayerThickness)) : 0});
    };
    if (const auto single = std::dynamic_pointer_cast<IfcMaterial>(material)) {
        result.name = textOf(single->m_Name);
        result.layers = {{single}};
    } else if (const auto layerSet = std::dynamic_pointer_cast<IfcMaterialLayerSet>(material)) {
        result.name = textOf(layerSet->m_LayerSetName);
        for (const auto& layer : layerSet->m_MaterialLayers)
            addLayer(*layer);
    } else if (const auto list = std::dynamic_pointer_cast<IfcMaterialList>(material)) {
        result.isList = true;
        for (const auto& entry : list->m_Materials)
            result.layers.push_back({entry});
    } else if (const auto layer = std::dynamic_pointer_cast<IfcMaterialLayer>(material)) {
        addLayer(*layer);
    }
    // Empty sets and lists, and kinds that no branch knows, count as no material, so that the
    // search goes on.
    return result.layers.empty() ? std::nullopt : std::optional(std::move(result));
}

// The object's own, otherwise that of its type.
std::optional<AbstractIfcLayerSet> findOwnLayerSet(const IfcObjectDefinition& object,
                                                   const CIfcMeasureFactorsProvider& factors)
{
    if (auto own = readLayerSet(getAssociatedMaterial(object), factors))
        return own;
    // Only an IfcObject has a type to ask; for other definitions the search ends here.
    const auto* typed = dynamic_cast<const IfcObject*>(&object);
    const auto type = typed ? getRelatingType(*typed) : nullptr;
    return type ? readLayerSet(getAssociatedMaterial(*type), factors) : std::nullopt;
}

// Railings, bars and fittings are only added to what the others make up.
bool isAddition(const IfcObjectDefinition& part)
{
    return part.m_entity_enum == IFCRAILING || dynamic_cast<const IfcReinforcingElement*>(&part) ||
           dynamic_cast<const IfcElementComponent*>(&part);
}

} // namespace

std::optional<AbstractIfcLayerSet> findLayerSet(const IfcObjectDefinition& object,
                                                const CIfcMeasureFactorsProvider& factors)
{
    if (auto own = findOwnLayerSet(object, factors))
        return own;
    std::optional<AbstractIfcLayerSet> shared;
    // Additions and parts without a material are passed over and don't prevent a common result.
    for (const auto& part : getAggregatedParts(object))
        if (auto ofPart = isAddition(*part) ? std::nullopt : findOwnLayerSet(*part, factors)) {
            // Entities are compared, not contents: parts with the ids 12, 12 and 15 give nothing,
            // even if set 15 has the same layers as 12.
            if (shared && shared->entityId != ofPart->entityId)
                return std::nullopt;
            shared = std::move(ofPart);
        }
    return shared;
}

} // namespace ifc
} // namespace aec
