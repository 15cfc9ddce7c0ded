/*
 * Keeps a set of ids as a sorted vector, so that a lookup is a binary search and most set
 * operations are one walk over two sorted ranges. All of this rests on the vector being strictly
 * ascending. Ids are appended directly only where their order is already sure.
 */
#include "model/core/ItemIdSet.h"

#include <algorithm>
#include <iterator>

// Then looking up each of the few beats walking both.
static bool isMuchSmaller(const CItemIdSet& few, const CItemIdSet& many)
{
    // With 160 ids in many, few may have up to 9. Below 16 ids in many the quotient is 0 and the
    // answer is no.
    return few.size() < many.size() / 16;
}

std::pair<CItemIdSet::const_iterator, bool> CItemIdSet::insert(std::uint32_t id)
{
    // New ids are mostly the greatest.
    if (m_ids.empty() || m_ids.back() < id) {
        m_ids.push_back(id);
        return {m_ids.end() - 1, true};
    }
    const auto place = std::lower_bound(m_ids.begin(), m_ids.end(), id);
    // place can't be the end: the last id is at least as great as this one, or the branch above
    // would have taken it.
    if (*place == id)
        return {place, false};
    return {m_ids.insert(place, id), true};
}

CItemIdSet::const_iterator CItemIdSet::insert(const_iterator, std::uint32_t id)
{
    // The hint goes unused. The place follows from the id alone, so a wrong hint can't disturb the
    // order.
    return insert(id).first;
}

std::size_t CItemIdSet::erase(std::uint32_t id)
{
    const auto place = std::lower_bound(m_ids.begin(), m_ids.end(), id);
    // lower_bound gives the first id that isn't smaller, which may be a greater one or the end.
    if (place == m_ids.end() || *place != id)
        return 0;
    m_ids.erase(place);
    return 1;
}

bool CItemIdSet::has(std::uint32_t id) const
{
    return std::binary_search(m_ids.begin(), m_ids.end(), id);
}

bool CItemIdSet::includes(const CItemIdSet& other) const
{
    if (isMuchSmaller(other, *this))
        return std::all_of(other.begin(), other.end(), [this](std::uint32_t id) { return has(id); });
    return std::includes(begin(), end(), other.begin(), other.end());
}

bool CItemIdSet::intersects(const CItemIdSet& other) const
{
    // Looks up the ids of the smaller set whatever the ratio of sizes, and stops at the first hit.
    const CItemIdSet& few = size() < other.size() ? *this : other;
    const CItemIdSet& many = size() < other.size() ? other : *this;
    return std::any_of(few.begin(), few.end(), [&](std::uint32_t id) { return many.has(id); });
}

CItemIdSet CItemIdSet::intersection(const CItemIdSet& other) const
{
    CItemIdSet result;
    if (isMuchSmaller(other, *this) || isMuchSmaller(*this, other)) {
        const CItemIdSet& few = size() < other.size() ? *this : other;
        const CItemIdSet& many = size() < other.size() ? other : *this;
        // copy_if keeps the order of few, so the result is ascending without a sort.
        std::copy_if(few.begin(), few.end(), std::back_inserter(result.m_ids),
                     [&](std::uint32_t id) { return many.has(id); });
        return result;
    }
    std::set_intersection(begin(), end(), other.begin(), other.end(), std::back_inserter(result.m_ids));
    return result;
}

CItemIdSet& CItemIdSet::operator|=(const CItemIdSet& other)
{
    if (other.empty())
        return *this;
    // When all new ids lie above the old ones, appending keeps the order: {1, 4} and {7, 9} give
    // {1, 4, 7, 9}. The check for an empty other must come first, since front() needs an element.
    if (empty() || m_ids.back() < other.m_ids.front()) {
        m_ids.insert(m_ids.end(), other.begin(), other.end());
        return *this;
    }
    // Many loops add the few ids of one object after the other.
    if (other.size() > 16)
        return *this = *this | other;
    for (const std::uint32_t id : other)
        insert(id);
    return *this;
}

CItemIdSet& CItemIdSet::operator-=(const CItemIdSet& other)
{
    return other.empty() ? *this : *this = *this - other;
}

CItemIdSet operator|(const CItemIdSet& a, const CItemIdSet& b)
{
    CItemIdSet result;
    result.m_ids.reserve(a.size() + b.size());
    std::set_union(a.begin(), a.end(), b.begin(), b.end(), std::back_inserter(result.m_ids));
    return result;
}

CItemIdSet operator-(const CItemIdSet& a, const CItemIdSet& b)
{
    CItemIdSet result;
    std::set_difference(a.begin(), a.end(), b.begin(), b.end(), std::back_inserter(result.m_ids));
    return result;
}

void CItemIdSet::sortUnique()
{
    // unique drops only equal neighbours, so the sort comes first: 5, 2, 5 becomes 2, 5, 5 and
    // then 2, 5.
    std::sort(m_ids.begin(), m_ids.end());
    m_ids.erase(std::unique(m_ids.begin(), m_ids.end()), m_ids.end());
}
