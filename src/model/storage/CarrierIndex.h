#pragma once

#include "model/core/ItemIdSet.h"

#include <unordered_map>

namespace aec {

class IModelObject;
class IObjectProvider;

bool isCarriedByAny(const IModelObject* object, const CItemIdSet& carrierIds); // null is carried by none

// The objects of a provider that lie on each other one. It is read from the provider at the first question and follows
// the changes from then on, so that a model that nobody asks about pays nothing.
class CCarrierIndex
{
public:
    void add(const IModelObject& object);
    void remove(const IModelObject& object);
    void replace(const IModelObject& before, const IModelObject& after);

    CItemIdSet getCarriedIds(const CItemIdSet& carrierIds, const IObjectProvider& provider) const;

private:
    mutable std::unordered_map<std::uint32_t, CItemIdSet> m_carriedIds; // by carrier
    mutable bool m_isRead = false;
};

} // namespace aec
