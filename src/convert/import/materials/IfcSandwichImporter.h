#pragma once

#include "convert/import/materials/IIfcAecMaterialSource.h"
#include "convert/import/materials/IfcMaterialAssociation.h"
#include "convert/import/materials/IfcMaterialImporter.h"
#include "convert/import/materials/IfcSandwichImportContext.h"

namespace aec {

// Finds what imported objects are made of, and makes the materials and sandwiches for it. Objects that share a layer
// set or material share the sandwich. The project gets all of them with the commit.
class CIfcSandwichImporter final : public IIfcAecMaterialSource
{
public:
    CIfcSandwichImporter(const CIfcImportContext& context, const IAecStyleSource& styles, const IMui& texts);

    std::uint32_t getSandwichId(std::uint32_t use, const std::shared_ptr<IfcObjectDefinition>& object) override;
    std::uint32_t getSandwichId(const std::shared_ptr<IfcObjectDefinition>& object, MbColor color) override;
    std::uint32_t getColor(std::uint32_t sandwichId) const override { return m_project.getColor(sandwichId); }

    void commit() { m_project.commit(); }

private:
    std::uint32_t getMaterialSandwichId(const std::shared_ptr<IfcMaterial>& material);
    std::uint32_t makeSandwich(std::uint32_t use, const AbstractIfcLayerSet& layerSet);

    const CIfcImportContext& m_context;
    const IMui& m_texts;
    CIfcSandwichImportContext m_project;
    CIfcMaterialImporter m_materials;
    std::map<std::pair<int, std::uint32_t>, std::uint32_t> m_sandwichIds; // by entity and use
};

} // namespace aec
