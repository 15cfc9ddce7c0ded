/*
 * Keeps the ids for each type code as a set plus a list of pending notes. Adding or removing an
 * object only appends notes; getIds works them into the set on reading. With a base, a code
 * without an entry is answered by the base itself, and an entry takes over the base's set once,
 * before its notes are applied.
 */
#include "model/storage/ShapeTypeIndex.h"

#include "model/core/ModelObject.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

// Leaves the last note of each id, in ascending order.
void tidy(std::vector<std::pair<std::uint32_t, bool>>& notes)
{
    // Reversing puts the latest note of an id first, the stable sort keeps it first among its
    // equals, and unique keeps just that one. Notes 5 added, 3 added, 5 removed become 3 added, 5
    // removed.
    std::reverse(notes.begin(), notes.end());
    std::stable_sort(notes.begin(), notes.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    notes.erase(
        std::unique(notes.begin(), notes.end(), [](const auto& a, const auto& b) { return a.first == b.first; }),
        notes.end());
}

} // namespace

void CShapeTypeIndex::clear()
{
    m_entries.clear();
    m_pBase = nullptr;
}

void CShapeTypeIndex::note(const IModelObject* object, bool isAdded)
{
    if (!object)
        return;
    for (const std::uint64_t typeCode : object->getTypeList()) {
        Entry& entry = m_entries[typeCode];
        entry.notes.emplace_back(object->getId(), isAdded);
        // Nobody may ever read this code, while objects come and go.
        if (entry.notes.size() >= entry.tidyAt) {
            takeBaseIds(typeCode, entry);
            tidy(entry.notes);
            // Drops notes that would change nothing: an added id that the set has, or a removed
            // one that it lacks.
            std::erase_if(entry.notes, [&](const auto& note) { return entry.ids.has(note.first) == note.second; });
            // The limit grows with what is left, so that tidying doesn't run on every further
            // note: 300 remaining notes put it at 1600.
            entry.tidyAt = 1000 + 2 * entry.notes.size();
        }
    }
}

void CShapeTypeIndex::takeBaseIds(std::uint64_t typeCode, Entry& entry) const
{
    if (m_pBase && !entry.hasBaseIds) {
        entry.ids = m_pBase->getIdsByType(typeCode);
        entry.hasBaseIds = true;
    }
}

void CShapeTypeIndex::settle(std::uint64_t typeCode, Entry& entry) const
{
    takeBaseIds(typeCode, entry);
    if (entry.notes.size() < 10) {
        for (const auto& [id, isAdded] : entry.notes)
            isAdded ? static_cast<void>(entry.ids.insert(id)) : static_cast<void>(entry.ids.erase(id));
    } else {
        // After tidying, an id is in either added or removed but not both, so the order of the two
        // set operations doesn't matter.
        tidy(entry.notes);
        CItemIdSet added, removed;
        for (const auto& [id, isAdded] : entry.notes)
            (isAdded ? added : removed).insert(id);
        entry.ids -= removed;
        entry.ids |= added;
    }
    entry.notes.clear();
}

const CItemIdSet& CShapeTypeIndex::getIds(std::uint64_t typeCode) const
{
    static const CItemIdSet none;
    const auto it = m_entries.find(typeCode);
    if (it == m_entries.end())
        return m_pBase ? m_pBase->getIdsByType(typeCode) : none;
    if (!it->second.notes.empty())
        settle(typeCode, it->second);
    return it->second.ids;
}

std::vector<std::uint64_t> CShapeTypeIndex::getTypeCodes() const
{
    std::vector<std::uint64_t> codes;
    if (m_pBase)
        codes = m_pBase->getTypeCodes();
    for (const auto& entry : m_entries)
        codes.push_back(entry.first);
    std::sort(codes.begin(), codes.end());
    codes.erase(std::unique(codes.begin(), codes.end()), codes.end());
    return codes;
}

void CShapeTypeIndex::assignFrom(const IObjectProvider& base)
{
    m_entries.clear();
    m_pBase = &base;
}

void CShapeTypeIndex::detach()
{
    if (!m_pBase)
        return;
    // Also makes entries for codes that were never noted, whose ids would be lost with the base.
    // The pointer is reset last because settle still reads the base through it.
    for (const std::uint64_t typeCode : m_pBase->getTypeCodes())
        settle(typeCode, m_entries[typeCode]);
    m_pBase = nullptr;
}

} // namespace aec
