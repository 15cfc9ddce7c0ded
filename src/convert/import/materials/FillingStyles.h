#pragma once

#include "convert/core/ElementImport.h"
#include "convert/core/ImportedStyles.h"
#include "ifc2x3/IfcTypeObject.h"

#include <optional>

// What the imports of door and window styles have in common.
namespace aec {

// The lining of a style, or null, and all of its panels.
template <class Lining, class Panel>
struct FillingProperties
{
    std::shared_ptr<Lining> lining;
    std::vector<std::shared_ptr<Panel>> panels;

    explicit FillingProperties(const IfcTypeObject& style)
    {
        for (const auto& set : style.m_HasPropertySets) {
            if (auto found = std::dynamic_pointer_cast<Lining>(set))
                lining = std::move(found);
            if (auto found = std::dynamic_pointer_cast<Panel>(set))
                panels.push_back(std::move(found));
        }
    }
};

// In mm.
template <class Length>
std::optional<double> readLength(const IfcPPOptional<Length>& length, const CIfcImportContext& context)
{
    return length ? std::optional(context.getMeasureFactors().getLength(length)) : std::nullopt;
}

// The styles of the imported doors or windows. They reach the project when the whole import succeeds. An equal style of
// the same name is used again, whichever import it came with.
template <class Style>
class FillingStyles
{
public:
    explicit FillingStyles(ElementImport& run)
        : m_styles(std::make_shared<CImportedStyles<Style>>(run.services.styleSource->getStyles<Style>()))
    {
        run.commitAtEnd([styles = m_styles] { styles->commit(); });
    }

    std::uint32_t registerStyle(Style style)
    {
        const auto isRival = [](const Style&, const Style&) { return true; };
        return m_styles->add(std::move(style), isRival, std::equal_to<Style>());
    }

private:
    std::shared_ptr<CImportedStyles<Style>> m_styles;
};

} // namespace aec
