/*
 * Pairs a set of ids with the provider that turns them into objects. Objects are fetched when an
 * iterator is dereferenced, so the provider must outlive the set. Construction from ids drops
 * those that the provider doesn't know, and so do the binary operators and filterByTypes, which
 * build their results that way. The members that change a set in place don't check, so iteration
 * can yield null.
 */
#include "model/storage/ObjectSet.h"

#include "model/core/ModelObject.h"
#include "model/storage/IObjectProvider.h"

#include <algorithm>

namespace aec {

namespace {

CItemIdSet idsOfTypes(const IObjectProvider& provider, const std::vector<TypeCode>& types)
{
    // An object found under several of the codes is in the union once.
    CItemIdSet ids;
    for (const TypeCode type : types)
        ids |= provider.getIdsByType(type);
    return ids;
}

} // namespace

const IModelObject* CObjectSet::const_iterator::operator*() const
{
    return m_provider->get(*m_id);
}

CObjectSet::CObjectSet(const IObjectProvider& provider, Content content) : m_provider(&provider)
{
    if (content == Content::All)
        m_ids = provider.getAllIds();
}

CObjectSet::CObjectSet(const IObjectProvider& provider, Content content, const std::vector<TypeCode>& types)
    : m_provider(&provider)
{
    if (content == Content::All)
        m_ids = idsOfTypes(provider, types);
}

CObjectSet::CObjectSet(const IObjectProvider& provider, const CItemIdSet& ids) : m_provider(&provider)
{
    const auto isKnown = [&](std::uint32_t id) { return provider.get(id) != nullptr; };
    // The check comes first so that the usual case copies the set as a whole. If the provider
    // lacks 5, then 3, 5 and 8 become 3 and 8.
    if (std::all_of(ids.begin(), ids.end(), isKnown)) // nearly always
        m_ids = ids;
    else
        std::copy_if(ids.begin(), ids.end(), std::inserter(m_ids, m_ids.end()), isKnown);
}

std::vector<std::uint32_t> CObjectSet::getIdsOrderedByOrdinal() const
{
    std::vector<std::pair<common::COrdinalId, std::uint32_t>> order;
    order.reserve(size());
    // Null turns up for an id that was inserted unchecked or that the provider has lost since.
    for (const IModelObject* object : *this)
        if (object)
            order.emplace_back(object->getOrdinalId(), object->getId());
    // Pairs compare by ordinal first and by item id when ordinals are equal: (2, 9), (1, 12), (2,
    // 4) gives the ids 12, 4, 9.
    std::sort(order.begin(), order.end());

    std::vector<std::uint32_t> ids;
    ids.reserve(order.size());
    for (const auto& [ordinalId, id] : order)
        ids.push_back(id);
    return ids;
}

CObjectSet& CObjectSet::insert(std::uint32_t id)
{
    m_ids.insert(id);
    return *this;
}

CObjectSet& CObjectSet::erase(std::uint32_t id)
{
    m_ids.erase(id);
    return *this;
}

CObjectSet& CObjectSet::operator|=(const CItemIdSet& ids)
{
    m_ids |= ids;
    return *this;
}

CObjectSet& CObjectSet::operator-=(const CItemIdSet& ids)
{
    m_ids -= ids;
    return *this;
}

CObjectSet operator|(const CObjectSet& set, const CItemIdSet& ids)
{
    return {*set.m_provider, set.m_ids | ids};
}

CObjectSet operator-(const CObjectSet& set, const CItemIdSet& ids)
{
    return {*set.m_provider, set.m_ids - ids};
}

CObjectSet filterByTypes(const IObjectProvider& provider, const CItemIdSet& candidates,
                         const std::vector<TypeCode>& types)
{
    // Starts empty, so an empty list of types yields no objects rather than all candidates.
    CItemIdSet ids;
    for (const TypeCode type : types)
        ids |= candidates.intersection(provider.getIdsByType(type));
    return {provider, ids};
}

} // namespace aec
