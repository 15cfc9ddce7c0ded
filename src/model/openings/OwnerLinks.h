#pragma once

#include "model/core/ModelObject.h"
#include "model/storage/ITransaction.h"

namespace aec::drawing {

// An opening and what carries it own the ids of each other. Gives the opening these owners and no others; ids without
// an object are left out of account.
inline void setOwners(std::uint32_t openingId, const CItemIdSet& owners, ITransaction& transaction)
{
    const CItemIdSet before = transaction.get(openingId)->getOwnedIds();
    if (before == owners)
        return;
    transaction.getForModify(openingId)->setOwnedIds(owners);
    for (const std::uint32_t id : before - owners)
        if (IModelObject* owner = transaction.getForModify(id))
            owner->removeOwnedId(openingId);
    for (const std::uint32_t id : owners - before)
        if (IModelObject* owner = transaction.getForModify(id))
            owner->addOwnedId(openingId);
}

} // namespace aec::drawing
