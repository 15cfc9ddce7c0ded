#pragma once

#include "model/core/ItemIdSet.h"

#include <map>

namespace aec {

// What became of a set of objects that were copied: each with its copy, and what else the copying reports.
class CShapesCopyResult
{
public:
    // The later copy of an object takes the place of an earlier one.
    void addCopy(std::uint32_t sourceId, std::uint32_t copyId);
    void addExtraId(std::uint32_t id) { m_extraIds.insert(id); }

    const std::map<std::uint32_t, std::uint32_t>& getCopies() const { return m_copies; } // by their sources
    // ReservedItemId::ItemNoName for an object that wasn't copied, or one that is no copy.
    std::uint32_t getCopyId(std::uint32_t sourceId) const;
    std::uint32_t getCopiedId(std::uint32_t copyId) const;
    CItemIdSet getCopyIds() const;
    CItemIdSet getCopyIds(const CItemIdSet& sourceIds) const;
    CItemIdSet getCopiedIds() const;
    const CItemIdSet& getExtraIds() const { return m_extraIds; }
    bool isEmpty() const { return m_copies.empty(); }

    void removeCopies(const CItemIdSet& copyIds); // from the extra ids, too
    void clear() { *this = {}; }
    void merge(const CShapesCopyResult& other); // where both have a copy of an object, this one's stays

private:
    std::map<std::uint32_t, std::uint32_t> m_copies;
    CItemIdSet m_extraIds;
};

} // namespace aec
