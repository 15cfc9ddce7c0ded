/*
 * Registers a material and wraps it in a sandwich, which needs the material's id and so comes
 * second.
 */
#include "model/elements/Sandwich.h"
#include "refhost/StyleSource.h"
#include "refhost/house/House.h"

namespace refhost {

std::uint32_t addMaterial(StyleSource& styles, const wchar_t* name, std::uint32_t color, double density)
{
    const aec::MaterialId material = styles.add(aec::Material{.name = name, .color = color, .massDensity = density});
    // The layer sets no thickness of its own.
    return styles.add(aec::Sandwich{
        ._layers = {{material, std::nullopt}}, .name = name, .sandwichType = aec::Sandwich::c_oneLayerTypes});
}

} // namespace refhost
