#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Color.h"

#include <memory>
#include <optional>
#include <vector>

class MbSolid;

namespace aec {

class CProjectExportContext;
class IAecStyleSource;

// From the colour of a material: red in the third byte, green in the second, blue in the lowest. The highest is 255 for
// an opaque material, and less when light passes; 0 stands for opaque, too.
constexpr MbColor toKernelColor(std::uint32_t argb)
{
    const auto alpha = std::uint8_t(argb >> 24), transparency = std::uint8_t(alpha == 0 ? 0 : 255 - alpha);
    return {std::uint8_t(argb >> 16), std::uint8_t(argb >> 8), std::uint8_t(argb), transparency};
}

// The colour of the body, or that of all its faces when they agree.
std::optional<MbColor> getWholeColor(const MbSolid& body);

// Colours representation items. Equal colours share their style. All entities are inserted.
class CIfcStyledItemExporter
{
public:
    explicit CIfcStyledItemExporter(CProjectExportContext& context) : m_context(context) {}

    // A null item is left out, as the colour of a material wants it.
    std::shared_ptr<IfcStyledItem> createStyledItem(MbColor color,
                                                    const std::shared_ptr<IfcRepresentationItem>& item) const;
    // As materials have it.
    std::shared_ptr<IfcStyledItem> createStyledItem(std::uint32_t argb,
                                                    const std::shared_ptr<IfcRepresentationItem>& item) const
    {
        return createStyledItem(toKernelColor(argb), item);
    }

    // For the panes of doors.
    std::shared_ptr<IfcStyledItem> createGlazingStyledItem(MbColor color,
                                                           const std::shared_ptr<IfcRepresentationItem>& item) const;

private:
    CProjectExportContext& m_context;
};

// Colours all of them, if there is a colour.
void exportColor(CProjectExportContext& context, const std::optional<MbColor>& color,
                 const std::vector<std::shared_ptr<IfcRepresentationItem>>& items);

// The colours of a sandwich's layers as materials have them; the default one where no material was chosen, and alone
// for the empty sandwich.
std::vector<std::uint32_t> getLayeredMaterialColors(std::uint32_t sandwichId, const IAecStyleSource& styles,
                                                    std::uint32_t defaultColor);

} // namespace aec
