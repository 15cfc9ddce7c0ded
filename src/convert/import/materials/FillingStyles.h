#pragma once

#include "convert/import/ElementImport.h"
#include "convert/import/ImportedStyles.h"
#include "ifc2x3/IfcTypeObject.h"

#include <map>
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
        if (!style.hasModel())
            return m_styles->add(std::move(style), isRival, std::equal_to<Style>());

        // Only one with the same body can be equal. Programs give each door of a type a body of its own.
        int& next = m_nextNumbers[style.name];
        const auto [first, isNew] = m_firstNumbers.try_emplace({style.name, style.getModelId()}, next);
        int number = first->second;
        const std::uint32_t id = m_styles->add(std::move(style), isRival, std::equal_to<Style>(), number);
        if (isNew)
            first->second = number;
        next = std::max(next, number + 1);
        return id;
    }

private:
    std::shared_ptr<CImportedStyles<Style>> m_styles;
    std::map<std::wstring, int> m_nextNumbers;                   // that may be free behind a name
    std::map<std::pair<std::wstring, Guid>, int> m_firstNumbers; // of the styles with a body, behind their name
};

} // namespace aec
