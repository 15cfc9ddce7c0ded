/*
 * Maps each source id to its copy's id and keeps a separate set of extra ids. Looking up by source
 * uses the map's key, while looking up by copy walks the whole map, which makes removeCopies
 * slower the more copies there are.
 */
#include "model/storage/ShapesCopyResult.h"

#include "base/Assertion.h"
#include "model/core/ObjectIdentity.h"

#include <algorithm>

namespace aec {

void CShapesCopyResult::addCopy(std::uint32_t sourceId, std::uint32_t copyId)
{
    AEC_ASSERT(copyId != ReservedItemId::ItemNoName);
    m_copies.insert_or_assign(sourceId, copyId);
}

std::uint32_t CShapesCopyResult::getCopyId(std::uint32_t sourceId) const
{
    const auto found = m_copies.find(sourceId);
    return found == m_copies.end() ? ReservedItemId::ItemNoName : found->second;
}

std::uint32_t CShapesCopyResult::getCopiedId(std::uint32_t copyId) const
{
    const auto found =
        std::find_if(m_copies.begin(), m_copies.end(), [&](const auto& entry) { return entry.second == copyId; });
    return found == m_copies.end() ? ReservedItemId::ItemNoName : found->first;
}

CItemIdSet CShapesCopyResult::getCopyIds() const
{
    return getCopyIds(getCopiedIds());
}

CItemIdSet CShapesCopyResult::getCopyIds(const CItemIdSet& sourceIds) const
{
    std::vector<std::uint32_t> ids;
    // Sources without a copy are passed over, so the result can be smaller than the set asked for.
    for (const std::uint32_t id : sourceIds)
        if (const auto copy = m_copies.find(id); copy != m_copies.end())
            ids.push_back(copy->second);
    return {ids.begin(), ids.end()};
}

CItemIdSet CShapesCopyResult::getCopiedIds() const
{
    CItemIdSet ids;
    // The map runs in ascending order of sources, so the end is the right hint for each insertion.
    for (const auto& [source, copy] : m_copies)
        ids.insert(ids.end(), source);
    return ids;
}

void CShapesCopyResult::removeCopies(const CItemIdSet& copyIds)
{
    for (const std::uint32_t id : copyIds)
        m_copies.erase(getCopiedId(id));
    m_extraIds -= copyIds;
}

void CShapesCopyResult::merge(const CShapesCopyResult& other)
{
    // insert leaves existing keys alone: with 4 to 10 here and 4 to 12 in the other, 4 to 10
    // remains.
    m_copies.insert(other.m_copies.begin(), other.m_copies.end());
    m_extraIds |= other.m_extraIds;
}

} // namespace aec
