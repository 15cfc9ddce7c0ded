/*
 * Answers which IFC material stands for a sandwich, given its id and, for layered ones, the
 * thickness of the element. A single layer gives its plain material, a list type gives an
 * IfcMaterialList, and the rest give a layer set for the thickness asked for. The materials
 * themselves come from the material exporter that this class owns, so they are shared between
 * sandwiches. Layer sets and lists are kept by sandwich id, and layer sets by thickness as well.
 */
#include "convert/export/materials/IfcStylesExporter.h"

#include "aecmath/Precise.h"
#include "base/Exceptions.h"
#include "convert/export/ProjectExportContext.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IMui.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcMaterialLayer.h"
#include "ifc2x3/IfcMaterialLayerSet.h"
#include "ifc2x3/IfcMaterialList.h"
#include "values/Locale.h"

namespace aec {

// The project's sandwiches are copied, so that one for the empty id can be added. It has a single
// layer of the empty material without a thickness, which lets elements without a sandwich take the
// same paths as the others and end at the default material.
CIfcStylesExporter::CIfcStylesExporter(CProjectExportContext& context)
    : m_context(context),
      m_materials(context),
      m_sandwiches(context.getProjectStyles().getStyles<Sandwich>().getStyles())
{
    Sandwich empty;
    empty.id = c_emptyStyleId;
    empty.name = context.getNameProvider().getText(80);
    empty._layers = {{c_emptyMaterialId, std::nullopt}};
    empty.sandwichType = Sandwich::c_oneLayerTypes;
    m_sandwiches[c_emptyStyleId] = std::move(empty);
}

const Sandwich& CIfcStylesExporter::getSandwich(std::uint32_t id) const
{
    const auto found = m_sandwiches.find(id);
    if (found == m_sandwiches.end())
        AEC_THROW(BrokenProjectException, L"Finding sandwich by id failed! (id=" + std::to_wstring(id) + L')');
    return found->second;
}

std::shared_ptr<IfcMaterial> CIfcStylesExporter::exportOneLayerMaterial(std::uint32_t sandwichId)
{
    const std::vector<SandwichLayer>& layers = getSandwich(sandwichId)._layers;
    // The core is the first layer without a thickness of its own. With layers of 20, none and 50
    // it is the second; if all have a thickness, the first layer stands in, and without layers the
    // default material.
    const auto core = std::find_if(layers.begin(), layers.end(), [](const auto& layer) { return !layer.thickness; });
    return m_materials.exportMaterial(core != layers.end() ? core->materialId
                                      : layers.empty()     ? c_emptyMaterialId
                                                           : layers.front().materialId);
}

std::shared_ptr<IfcMaterialLayerSet> CIfcStylesExporter::exportMultiLayerMaterial(std::uint32_t sandwichId,
                                                                                  double thickness)
{
    const Sandwich& sandwich = getSandwich(sandwichId);
    std::vector<LayerSet>& known = m_layerSets[sandwichId];
    // Thicknesses are compared with a tolerance, so rounding noise in an element's geometry
    // doesn't produce another set.
    for (const LayerSet& layerSet : known)
        if (aecmath::MetricPrecise::equal(layerSet.thickness, thickness))
            return layerSet.ifcLayerSet;

    std::vector<std::shared_ptr<IfcMaterialLayer>> layers;
    const auto addLayer = [&](MaterialId materialId, double layerThickness) {
        // The material goes first, so that its entities are inserted before the layer that refers
        // to it.
        const auto material = m_materials.exportMaterial(materialId);
        layers.push_back(m_context.insertEntity<IfcMaterialLayer>());
        layers.back()->m_Material = material;
        layers.back()->m_LayerThickness = layerThickness;
    };
    // Layers for which the element is too thin are left out, but a set must have one.
    const std::vector<double> thicknesses = sandwich.getLayerThicknesses(thickness);
    // The thicknesses run parallel to the layers, so the index serves both. Skipping a thin layer
    // must not shift it.
    for (size_t i = 0; i < thicknesses.size(); ++i)
        if (aecmath::MetricPrecise(thicknesses[i]) > 0)
            addLayer(sandwich._layers[i].materialId, thicknesses[i]);
    // The first layer then takes the whole thickness. A sandwich without any layers gets the
    // default material instead.
    if (layers.empty())
        addLayer(thicknesses.empty() ? c_emptyMaterialId : sandwich._layers.front().materialId, thickness);

    auto layerSet = m_context.insertEntity<IfcMaterialLayerSet>();
    const double size = aecmath::roundValue(thickness, 1);
    // The first set bears the plain name, and later ones add their thickness to tell them apart: a
    // sandwich asked for at 200 and then at 300 has the number only in the second name. Names thus
    // depend on the order of export.
    layerSet->m_LayerSetName = known.empty() ? sandwich.name : sandwich.name + L' ' + CLocale::system().format(size);
    layerSet->m_MaterialLayers = std::move(layers);
    known.push_back({thickness, layerSet});
    return layerSet;
}

IfcMaterialSelect CIfcStylesExporter::exportMaterial(std::uint32_t sandwichId, double thickness)
{
    const Sandwich& sandwich = getSandwich(sandwichId);
    // One layer is answered before the type is looked at, so even a list type with a single layer
    // gives a plain material.
    if (sandwich._layers.size() == 1)
        return m_materials.exportMaterial(sandwich._layers.front().materialId);
    if (!sandwich.isList())
        return exportMultiLayerMaterial(sandwichId, thickness);
    // A list holds no thicknesses, so one entity serves the sandwich whatever thickness is passed.
    std::shared_ptr<IfcMaterialList>& list = m_lists[sandwichId];
    if (!list) {
        std::vector<std::shared_ptr<IfcMaterial>> materials;
        for (const SandwichLayer& layer : sandwich._layers)
            materials.push_back(m_materials.exportMaterial(layer.materialId));
        list = m_context.insertEntity<IfcMaterialList>();
        list->m_Materials = std::move(materials);
    }
    return list;
}

} // namespace aec
