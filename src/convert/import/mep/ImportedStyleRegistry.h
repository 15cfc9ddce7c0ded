#pragma once

#include "base/Guid.h"
#include "convert/import/UniqueName.h"
#include "hostapi/IAecStyleSource.h"

#include <set>

namespace aec {

// The styles of one kind of equipment that a project has, while an import adds its own to them. In the end no two of
// them have the same name. Nothing reaches the project before the commit.
template <class Style>
class CImportedStyleRegistry
{
public:
    explicit CImportedStyleRegistry(IStyles<Style>& project) : m_project(project)
    {
        for (const auto& [id, style] : project.getStyles())
            if (const std::wstring name = keep(id, style); name != style.getName())
                change(id, style, name);
    }

    // The id of an equal style, else of this one.
    std::uint32_t add(const Style& style)
    {
        for (const auto& [id, other] : m_styles[getKey(style)])
            if (other == style)
                return id;
        const std::uint32_t id = m_project.takeNextId();
        change(id, style, keep(id, style));
        return id;
    }

    void commit()
    {
        if (!m_changed.empty())
            m_project.addStyles(m_changed);
        m_changed.clear();
    }

private:
    // Many products of a file may have one type, and each a body of its own.
    using Key = std::pair<std::wstring, Guid>;
    static Key getKey(const Style& style) { return {style.getName(), style.getGeometryId()}; }

    // Keeps the style as it came, and gives the name that it will have.
    std::wstring keep(std::uint32_t id, const Style& style)
    {
        m_styles[getKey(style)].emplace_back(id, style);
        for (int& number = m_nextNumbers[style.getName()];; ++number)
            if (const std::wstring name = makeNumberedName(style.getName(), number, true); m_names.insert(name).second)
                return name;
    }

    void change(std::uint32_t id, Style style, const std::wstring& name)
    {
        style.setId(id);
        style.setName(name);
        m_changed.emplace(id, std::move(style));
    }

    IStyles<Style>& m_project;
    std::map<Key, std::vector<std::pair<std::uint32_t, Style>>> m_styles;
    std::map<std::uint32_t, Style> m_changed;
    std::set<std::wstring> m_names;
    std::map<std::wstring, int> m_nextNumbers; // that may be free behind the name
};

} // namespace aec
