#include "model/elements/Sandwich.h"
#include "refhost/StyleSource.h"
#include "refhost/house/House.h"

namespace refhost {

std::uint32_t addMaterial(StyleSource& styles, const wchar_t* name, std::uint32_t color, double density)
{
    const aec::MaterialId material = styles.getStyles<aec::Material>().takeNextId();
    const std::uint32_t sandwich = styles.getStyles<aec::Sandwich>().takeNextId();
    styles.getStyles<aec::Material>().addStyles(
        {{material, {.id = material, .name = name, .color = color, .massDensity = density}}});
    styles.getStyles<aec::Sandwich>().addStyles({{sandwich,
                                                  {.id = sandwich,
                                                   ._layers = {{material, std::nullopt}},
                                                   .name = name,
                                                   .sandwichType = aec::Sandwich::c_oneLayerTypes}}});
    return sandwich;
}

} // namespace refhost
