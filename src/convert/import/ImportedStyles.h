#pragma once

#include "convert/import/UniqueName.h"
#include "hostapi/IAecStyleSource.h"

#include <algorithm>

namespace aec {

// For a new style. The project may count from the styles that it has, without those that were added here.
template <class Style>
std::uint32_t takeNextId(IStyles<Style>& project, const std::map<std::uint32_t, Style>& added)
{
    return std::max(project.takeNextId(), added.empty() ? 0 : added.rbegin()->first + 1);
}

// The styles of one kind that a project has, while an import adds its own to them. Nothing reaches the project before
// the commit.
template <class Style>
class CImportedStyles
{
public:
    explicit CImportedStyles(IStyles<Style>& project) : m_project(project), m_styles(project.getStyles())
    {
        for (const auto& [id, style] : m_styles)
            m_idsByName.emplace(style.name, id);
    }

    const std::map<std::uint32_t, Style>& getStyles() const { return m_styles; }

    // The id of the style. It takes the first of "Name", "Name (1)", "Name (2)" that none of its rivals has; when one
    // that stands on the way there is the same, that one serves instead, so that a second import of a file adds
    // nothing.
    template <class IsRival, class IsSame>
    std::uint32_t add(Style style, IsRival isRival, IsSame isSame)
    {
        const std::wstring wanted = style.name;
        for (int number = 0;; ++number) {
            style.name = makeNumberedName(wanted, number, true);
            bool isFree = true;
            const auto [first, last] = m_idsByName.equal_range(style.name);
            for (auto found = first; found != last; ++found) {
                const Style& other = m_styles.at(found->second);
                if (!isRival(style, other))
                    continue;
                if (isSame(style, other))
                    return found->second;
                isFree = false;
            }
            if (isFree)
                break;
        }
        style.id = takeNextId(m_project, m_added);
        m_idsByName.emplace(style.name, style.id);
        m_added.emplace(style.id, style);
        return m_styles.emplace(style.id, std::move(style)).first->first;
    }

    void commit()
    {
        if (!m_added.empty())
            m_project.addStyles(m_added);
        m_added.clear();
    }

private:
    IStyles<Style>& m_project;
    std::map<std::uint32_t, Style> m_styles, m_added;
    std::multimap<std::wstring, std::uint32_t> m_idsByName;
};

} // namespace aec
