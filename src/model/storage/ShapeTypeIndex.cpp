#include "model/storage/ShapeTypeIndex.h"

#include "model/core/ModelObject.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

void CShapeTypeIndex::clear()
{
    m_entries.clear();
    m_pBase = nullptr;
}

void CShapeTypeIndex::note(const IModelObject* object, bool isAdded)
{
    if (!object)
        return;
    for (const uint64_t typeCode : object->getTypeList()) {
        Entry& entry = m_entries[typeCode];
        entry.notes.emplace_back(object->getId(), isAdded);
        // Nobody may ever read this code; working the notes in now and then keeps them few at no cost worth telling.
        if (entry.notes.size() > 1000 + entry.ids.size())
            settle(typeCode, entry);
    }
}

void CShapeTypeIndex::settle(uint64_t typeCode, Entry& entry) const
{
    if (m_pBase && !entry.hasBaseIds) {
        entry.ids = m_pBase->getIdsByType(typeCode);
        entry.hasBaseIds = true;
    }
    if (entry.notes.size() < 10) {
        for (const auto& [id, isAdded] : entry.notes)
            isAdded ? static_cast<void>(entry.ids.insert(id)) : static_cast<void>(entry.ids.erase(id));
    } else {
        std::stable_sort(entry.notes.begin(), entry.notes.end(),
                         [](const auto& a, const auto& b) { return a.first < b.first; });
        CItemIdSet added, removed;
        for (size_t i = 0; i < entry.notes.size(); ++i) {
            const auto [id, isAdded] = entry.notes[i];
            if (i + 1 == entry.notes.size() || entry.notes[i + 1].first != id)
                (isAdded ? added : removed).insert(id);
        }
        entry.ids -= removed;
        entry.ids |= added;
    }
    entry.notes.clear();
}

const CItemIdSet& CShapeTypeIndex::getIds(uint64_t typeCode) const
{
    static const CItemIdSet none;
    const auto it = m_entries.find(typeCode);
    if (it == m_entries.end())
        return m_pBase ? m_pBase->getIdsByType(typeCode) : none;
    if (!it->second.notes.empty())
        settle(typeCode, it->second);
    return it->second.ids;
}

std::vector<uint64_t> CShapeTypeIndex::getTypeCodes() const
{
    std::vector<uint64_t> codes;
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
    for (const uint64_t typeCode : m_pBase->getTypeCodes())
        settle(typeCode, m_entries[typeCode]);
    m_pBase = nullptr;
}

} // namespace aec
