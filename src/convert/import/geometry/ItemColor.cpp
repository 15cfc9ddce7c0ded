/*
 * Looks up surface colours by walking from an item or a material to its styled items and through
 * their styles. Both searches end in the same helper and stop at the first colour in file order,
 * so later styles have no say. Nothing found is an ordinary outcome and gives an empty optional.
 */
#include "convert/import/geometry/ItemColor.h"

#include "ifc2x3/IfcBooleanResult.h"
#include "ifc2x3/IfcColourRgb.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcMaterialDefinitionRepresentation.h"
#include "ifc2x3/IfcPresentationStyleAssignment.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcStyledItem.h"
#include "ifc2x3/IfcSurfaceStyle.h"
#include "ifc2x3/IfcSurfaceStyleRendering.h"

#include <algorithm>
#include <cmath>

namespace aec::ifc {

namespace {

// Clamping comes before the conversion, since 1.2 would otherwise become 306 and wrap round to 50.
// Halves round up: 0.5 gives 127.5 and so 128.
std::uint8_t toByte(const IfcPPOptional<IfcNormalisedRatioMeasure>& ratio)
{
    return std::uint8_t(std::lround(std::clamp<double>(*ratio, 0, 1) * 255));
}

std::optional<MbColor> getStyleColor(const IfcStyledItem& styledItem)
{
    for (const auto& assignment : styledItem.m_Styles)
        for (const auto& select : assignment->m_Styles)
            if (const auto style = std::dynamic_pointer_cast<IfcSurfaceStyle>(select))
                for (const auto& element : style->m_Styles)
                    if (const auto shading = std::dynamic_pointer_cast<IfcSurfaceStyleShading>(element))
                        if (const auto& rgb = shading->m_SurfaceColour) {
                            // A rendering is a shading with more attributes, so the cast above
                            // finds both, but only a rendering brings a transparency. The fourth
                            // value grows with transparency: 0.25 gives 64, and a plain shading
                            // gets 0.
                            const auto* rendering = dynamic_cast<const IfcSurfaceStyleRendering*>(shading.get());
                            return MbColor(toByte(rgb->m_Red), toByte(rgb->m_Green), toByte(rgb->m_Blue),
                                           rendering ? toByte(rendering->m_Transparency) : 0);
                        }
    return std::nullopt;
}

} // namespace

std::optional<MbColor> getItemColor(const IfcRepresentationItem& item)
{
    // Booleans may stand in one another, and a broken file may let them do so in a ring.
    const IfcRepresentationItem* current = &item;
    for (int depth = 0; current && depth < 1000; ++depth) {
        // The style of the outer item wins over that of the body it was cut from.
        for (const auto& styledItem : current->m_StyledByItem)
            if (const auto color = getStyleColor(*styledItem))
                return color;
        // Only first operands are followed. For (A - B) - C without styles of its own the colour
        // of A counts, never that of B or C. An operand that is no representation item ends the
        // walk.
        const auto* result = dynamic_cast<const IfcBooleanResult*>(current);
        current = result ? dynamic_cast<const IfcRepresentationItem*>(result->m_FirstOperand.get()) : nullptr;
    }
    return std::nullopt;
}

// The styled items stand directly among the items of the material's representations; other items
// there are skipped.
std::optional<MbColor> getMaterialColor(const IfcMaterial& material)
{
    for (const auto& definition : material.m_HasRepresentation)
        for (const auto& representation : definition->m_Representations)
            for (const auto& item : representation->m_Items)
                if (const auto styledItem = std::dynamic_pointer_cast<IfcStyledItem>(item))
                    if (const auto color = getStyleColor(*styledItem))
                        return color;
    return std::nullopt;
}

} // namespace aec::ifc
