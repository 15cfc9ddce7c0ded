#pragma once

#include "convert/import/ImportedStyles.h"
#include "model/elements/Sandwich.h"

namespace aec {

class IMui;

// The materials and sandwiches of the project while an import adds to them. What the project has already is used again.
class CIfcSandwichImportContext
{
public:
    CIfcSandwichImportContext(const IAecStyleSource& styles, const IMui& texts);

    // Materials that differ only in their colour are the same, unless the colour matters. But one of the project serves
    // one colour of the file: two that the file gives other colours stay two.
    MaterialId addMaterial(Material material, bool isColorFree = true);
    // Only sandwiches for the same kinds of elements compete for names.
    std::uint32_t addSandwich(Sandwich sandwich);
    // One that divides an element of this thickness into the same layers, whichever of them is variable.
    std::optional<std::uint32_t> findSandwich(const Sandwich& sandwich, double thickness) const;
    // The first sandwich of this material alone; the empty one when there is none.
    std::uint32_t getOneLayerSandwichId(MaterialId materialId) const;
    // As getPlaceholderColor has it; 0 without one.
    std::uint32_t getColor(std::uint32_t sandwichId) const;

    // What the file calls elements without layers, in the language of the host that wrote it.
    void addEmptyName(const std::wstring& name) { m_emptyNames.push_back(name); }

    // Gives the project what was added.
    void commit();

private:
    bool isEmpty(const Sandwich& sandwich) const;
    void noteOneLayer(std::uint32_t id, const Sandwich& sandwich);

    CImportedStyles<Material> m_materials;
    CImportedStyles<Sandwich> m_sandwiches;
    std::map<MaterialId, std::uint32_t> m_colors;      // that the file gives them
    std::map<MaterialId, std::uint32_t> m_oneLayerIds; // the first sandwich of each material alone
    std::vector<std::wstring> m_emptyNames;            // of elements without layers
};

} // namespace aec
