/*
 * Answers from the transaction's state at each call, with the added ids, settled at construction,
 * counted among the changes.
 */
#include "model/storage/ModelChanges.h"

#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"

namespace aec {

// Ids that the transaction has modified or moved by now leave the set, so getBefore still finds
// their earlier state instead of answering null.
CModelChanges::CModelChanges(ITransaction& transaction, const CItemIdSet& addedIds)
    : now(transaction), m_addedIds(addedIds - transaction.getModifiedIds() - transaction.getMovedIds())
{}

CItemIdSet CModelChanges::getChangedIds(TypeCode type) const
{
    const CItemIdSet changed = now.getCreatedIds() | now.getModifiedIds() | now.getMovedIds() | m_addedIds;
    return filterByTypes(now, changed, {type}).getIds();
}

CItemIdSet CModelChanges::getMovedIds() const
{
    return now.getMovedIds() - m_addedIds;
}

CItemIdSet CModelChanges::getRemovedIds(TypeCode type) const
{
    // The types are looked up in the base, since the transaction no longer shows what it removed.
    return filterByTypes(now.getBase(), now.getRemovedIds(), {type}).getIds();
}

const IModelObject* CModelChanges::findBefore(std::uint32_t id) const
{
    return now.getBaseObject(id);
}

const IModelObject* CModelChanges::findNow(std::uint32_t id) const
{
    return now.get(id);
}

} // namespace aec
