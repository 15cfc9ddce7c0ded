/*
 * Takes in materials and sandwiches one by one and answers with the id of an equal known style or
 * of a new one. Materials come first, since the layers of a sandwich name them by id and getColor
 * looks those ids up. Two maps grow along with the styles: the colour that each material was first
 * asked for with, and the first one-layer sandwich of each material, which starts with what the
 * project has. The commit keeps the same order, materials before sandwiches.
 */
#include "convert/import/materials/IfcSandwichImportContext.h"

#include "aecmath/Precise.h"
#include "hostapi/IMui.h"
#include "values/Locale.h"

#include <tuple>

namespace aec {

CIfcSandwichImportContext::CIfcSandwichImportContext(const IAecStyleSource& styles, const IMui& texts)
    : m_materials(styles.getStyles<Material>()),
      m_sandwiches(styles.getStyles<Sandwich>()),
      m_emptyNames{texts.getText(79), texts.getText(80)}
{
    for (const auto& [id, sandwich] : m_sandwiches.getStyles())
        noteOneLayer(id, sandwich);
}

MaterialId CIfcSandwichImportContext::addMaterial(Material material, bool isColorFree)
{
    const auto isRival = [](const Material&, const Material&) { return true; };
    const auto isSame = [&](const Material& a, const Material& b) {
        const auto data = [](const Material& m) {
            return std::tie(m.hatchingStyle, m.hatchingScale, m.hatchingAngle, m.massDensity, m.thermalConductivity);
        };
        const auto served = m_colors.find(b.id);
        // Here b is the known material. While it has served no colour, it fits whatever colour a
        // has; once it has served red, only a red a fits, and a blue one becomes a material of its
        // own.
        const bool isSameColor = !isColorFree               ? a.color == b.color
                                 : served != m_colors.end() ? a.color == served->second
                                                            : true;
        return data(a) == data(b) && isSameColor;
    };
    const std::uint32_t color = material.color;
    const MaterialId id = m_materials.add(std::move(material), isRival, isSame);
    // The id may be that of a known material with another colour. An entry that is there already
    // stays, so the first colour served remains the one to compare with.
    m_colors.emplace(id, color);
    return id;
}

std::uint32_t CIfcSandwichImportContext::addSandwich(Sandwich sandwich)
{
    if (isEmpty(sandwich))
        return c_emptyStyleId;
    // Types are sets of bits, and sharing one makes rivals. The equality is for type 0, which
    // shares no bit even with itself: 0 and 0 compete, 0 and 4 don't.
    const auto isRival = [](const Sandwich& a, const Sandwich& b) {
        return (a.sandwichType & b.sandwichType) || a.sandwichType == b.sandwichType;
    };
    const std::uint32_t id = m_sandwiches.add(std::move(sandwich), isRival, std::equal_to<Sandwich>());
    noteOneLayer(id, m_sandwiches.getStyles().at(id));
    return id;
}

std::optional<std::uint32_t> CIfcSandwichImportContext::findSandwich(const Sandwich& sandwich, double thickness) const
{
    const std::wstring size = L' ' + CLocale::system().format(aecmath::roundValue(thickness, 1));
    // The layers as they come out at this thickness, without those that vanish. At 240, a variable
    // layer before one of 100 and one of 140 before a variable one both give 140 and 100, and so
    // are equal if the materials are.
    const auto getLayers = [&](const Sandwich& of) {
        std::vector<SandwichLayer> layers;
        const std::vector<double> thicknesses = of.getLayerThicknesses(thickness);
        for (std::size_t i = 0; i < thicknesses.size(); ++i)
            if (aecmath::MetricPrecise(thicknesses[i]) > 0)
                layers.push_back({of._layers[i].materialId, aecmath::roundValue(thicknesses[i], 2)});
        return layers;
    };
    const auto layers = getLayers(sandwich);
    if (layers.empty())
        return std::nullopt;
    // A sandwich for all types is only kept until one of the very type turns up, which ends the
    // search.
    std::optional<std::uint32_t> result;
    for (const auto& [id, known] : m_sandwiches.getStyles()) {
        const bool isForAll = known.sandwichType == 0, isForSame = known.sandwichType == sandwich.sandwichType;
        // Files have a set for each thickness, the others with that behind their name.
        if ((isForSame || (isForAll && !result)) &&
            (known.name == sandwich.name || known.name + size == sandwich.name) && getLayers(known) == layers) {
            result = id;
            if (isForSame)
                break;
        }
    }
    return result;
}

void CIfcSandwichImportContext::noteOneLayer(std::uint32_t id, const Sandwich& sandwich)
{
    if (sandwich.sandwichType & Sandwich::c_oneLayerTypes && sandwich._layers.size() == 1)
        m_oneLayerIds.emplace(sandwich._layers.front().materialId, id);
}

// Elements without a sandwich leave with the default material itself, or under a name to which their thickness may be
// added. Older files have that of the material within it, beginning with a small letter.
bool CIfcSandwichImportContext::isEmpty(const Sandwich& sandwich) const
{
    // The first letter is left out, so that its case doesn't matter: for "Default", "efault" is
    // sought anywhere in the name. A name of one letter would leave nothing to seek, which every
    // name contains.
    const auto isInName = [&](const std::wstring& name) {
        return name.size() > 1 && sandwich.name.find(name.substr(1)) != sandwich.name.npos;
    };
    return sandwich._layers == std::vector<SandwichLayer>{{c_emptyMaterialId, std::nullopt}} &&
           std::ranges::any_of(m_emptyNames, isInName);
}

std::uint32_t CIfcSandwichImportContext::getOneLayerSandwichId(MaterialId materialId) const
{
    const auto found = m_oneLayerIds.find(materialId);
    return found == m_oneLayerIds.end() ? c_emptyStyleId : found->second;
}

std::uint32_t CIfcSandwichImportContext::getColor(std::uint32_t sandwichId) const
{
    if (sandwichId == c_emptyStyleId)
        return 0;
    const SandwichLayer* layer = m_sandwiches.getStyles().at(sandwichId).findVariableLayer();
    return layer && layer->materialId != c_emptyMaterialId ? m_materials.getStyles().at(layer->materialId).color : 0;
}

void CIfcSandwichImportContext::commit()
{
    m_materials.commit();
    m_sandwiches.commit();
}

} // namespace aec
