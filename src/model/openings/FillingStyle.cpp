#include "model/openings/FillingStyle.h"

#include "aecmath/Precise.h"
#include "hostapi/IAecStyleSource.h"

namespace aec {

void CFillingStyle::setParametric(bool isParametric)
{
    m_isParametric = isParametric;
    if (isParametric)
        m_modelId = NoModelId;
}

bool CFillingStyle::isSame(const CFillingStyle& other) const
{
    return name == other.name && materialId == other.materialId && glassColor == other.glassColor &&
           userAttributes == other.userAttributes && m_isParametric == other.m_isParametric &&
           m_modelId == other.m_modelId && aecmath::isEqual(modelPlacement, other.modelPlacement, 1e-6);
}

std::uint32_t getPlaceholderColor(std::uint32_t materialId, const IAecStyleSource& styles, std::uint32_t defaultColor)
{
    if (materialId == c_emptyStyleId)
        return defaultColor;
    const Sandwich sandwich = styles.getSandwich(materialId);
    const auto isVariable = [](const SandwichLayer& layer) { return !layer.thickness; };
    const auto layer = std::find_if(sandwich._layers.begin(), sandwich._layers.end(), isVariable);
    return layer == sandwich._layers.end() || layer->materialId == c_emptyMaterialId
               ? defaultColor
               : styles.getMaterial(layer->materialId).color;
}

} // namespace aec
