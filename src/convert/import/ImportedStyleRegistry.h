#pragma once

#include "convert/import/ImportedStyles.h"
#include "convert/import/StyleLikeness.h"
#include "convert/import/UniqueName.h"
#include "convert/import/geometry/BodyLooks.h"
#include "hostapi/IAecStyleSource.h"

#include <set>

namespace aec {

// The styles of one kind of equipment, of doors or of windows that a project has, while an import adds its own to them.
//
// Many products of a file may have one type, and each a body of its own: these become styles of one name with numbers
// behind it. A style that the project has is found again by its name without numbers, by the look of its body and by
// all that the file says of it. Nothing reaches the project before the commit.
template <class Style>
class CImportedStyleRegistry
{
public:
    explicit CImportedStyleRegistry(const IAecStyleSource& source)
        : m_source(source), m_project(source.getStyles<Style>())
    {
        for (const auto& [id, style] : m_project.getStyles()) {
            const std::wstring name = getName(style), unique = makeUniqueName(name);
            if (name != unique && needsOwnName(style))
                change(id, style, unique);
            m_unread[withoutNumbers(name)].push_back({id, style, true});
        }
    }

    // The id of an equal style, else of this one.
    std::uint32_t add(const Style& style)
    {
        const std::wstring stem = withoutNumbers(getName(style));
        if (auto unread = m_unread.extract(stem))
            for (Known& known : unread.mapped())
                m_known[{stem, getLook(known.style, known.id)}].push_back(std::move(known));

        std::vector<Known>& known = m_known[{stem, getLook(style, c_emptyStyleId)}];
        const Known* equal = nullptr;
        for (Likeness best = Likeness::None; const Known& other : known) {
            const Likeness likeness = compareStyles(style, other.style);
            // What one file names apart stays apart.
            if (likeness > best && (other.isOfProject || likeness == Likeness::Same)) {
                best = likeness;
                equal = &other;
            }
        }
        if (equal)
            return equal->id;
        const std::uint32_t id = takeNextId(m_project, m_changed);
        known.push_back({id, style, false});
        change(id, style, makeUniqueName(getName(style)));
        return id;
    }

    // Whether an id is that of a style which the project had before.
    bool isOfProject(std::uint32_t id) const { return !m_changed.contains(id); }

    void commit()
    {
        if (!m_changed.empty())
            m_project.addStyles(m_changed);
        m_changed.clear();
    }

private:
    struct Known
    {
        std::uint32_t id;
        Style style; // as it came
        bool isOfProject;
    };

    std::size_t getLook(const Style& style, std::uint32_t id)
    {
        return m_looks.getNumber(getBody(style, id, m_source), getBodyPlacement(style));
    }

    void change(std::uint32_t id, Style style, const std::wstring& name)
    {
        setIdentity(style, id, name);
        m_changed.emplace(id, std::move(style));
    }

    std::wstring makeUniqueName(const std::wstring& wanted)
    {
        for (int& number = m_nextNumbers[wanted];; ++number)
            if (std::wstring name = makeNumberedName(wanted, number, true); m_names.insert(name).second)
                return name;
    }

    const IAecStyleSource& m_source;
    IStyles<Style>& m_project;
    std::map<std::wstring, std::vector<Known>> m_unread; // styles of the project, by name without numbers
    std::map<std::pair<std::wstring, std::size_t>, std::vector<Known>> m_known; // the others, also by look
    BodyLooks m_looks;
    std::map<std::uint32_t, Style> m_changed;
    std::set<std::wstring> m_names;
    std::map<std::wstring, int> m_nextNumbers; // that may be free behind a name
};

} // namespace aec
