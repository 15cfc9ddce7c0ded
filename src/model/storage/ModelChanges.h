#pragma once

#include "model/core/ItemIdSet.h"
#include "model/core/ModelObject.h"

namespace aec {

class ITransaction;

// A model before and after a step of changes, for those who take the consequences. These go into the same transaction,
// and all answers speak of it as it is at the moment.
class CModelChanges
{
public:
    // These count as made in this step, too, if it hasn't changed them: others have added them without consequences.
    CModelChanges(ITransaction& transaction, const CItemIdSet& addedIds);

    ITransaction& now;
    CItemIdSet liftedIds; // of what stands on levels that have another height than before

    // Null for an object that is new, or gone, or of another class.
    template <class Shape>
    const Shape* getBefore(std::uint32_t id) const
    {
        return m_addedIds.has(id) ? nullptr : shapeCast<Shape>(findBefore(id));
    }
    template <class Shape>
    const Shape* getNow(std::uint32_t id) const
    {
        return shapeCast<Shape>(findNow(id));
    }

    // Those of a class that were made, changed or moved, and are there.
    CItemIdSet getChangedIds(TypeCode type) const;
    // Those of them that were moved and not changed otherwise, with all that they hang on or are joined to, or without.
    CItemIdSet getMovedIds() const;
    CItemIdSet getRemovedIds(TypeCode type) const;

private:
    const IModelObject* findBefore(std::uint32_t id) const;
    const IModelObject* findNow(std::uint32_t id) const;

    CItemIdSet m_addedIds;
};

} // namespace aec
