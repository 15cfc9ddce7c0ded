#pragma once

#include "convert/export/materials/IIfcMaterialSource.h"
#include "convert/export/materials/IfcMaterialExporter.h"

namespace aec {

// Writes sandwiches: those of one layer as its material, others as layer sets. Each answer is made once.
class CIfcStylesExporter final : public IIfcMaterialSource
{
public:
    explicit CIfcStylesExporter(CProjectExportContext& context);

    std::shared_ptr<IfcMaterial> exportOneLayerMaterial(std::uint32_t sandwichId) override;
    std::shared_ptr<IfcMaterialLayerSet> exportMultiLayerMaterial(std::uint32_t sandwichId, double thickness) override;
    IfcMaterialSelect exportMaterial(std::uint32_t sandwichId, double thickness) override;

private:
    struct LayerSet
    {
        double thickness;
        std::shared_ptr<IfcMaterialLayerSet> ifcLayerSet;
    };

    // Throws a BrokenProjectException when the project has no such sandwich.
    const Sandwich& getSandwich(std::uint32_t id) const;

    CProjectExportContext& m_context;
    CIfcMaterialExporter m_materials;
    std::map<std::uint32_t, Sandwich> m_sandwiches; // the empty one, too
    std::map<std::uint32_t, std::vector<LayerSet>> m_layerSets;
    std::map<std::uint32_t, std::shared_ptr<IfcMaterialList>> m_lists;
};

} // namespace aec
