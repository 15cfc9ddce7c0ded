#pragma once

#include "model/core/ItemIdSet.h"

#include <cstdint>
#include <unordered_map>
#include <utility>
#include <vector>

namespace aec {

class IModelObject;
class IObjectProvider;

// The ids of a provider's objects for each type code. An object stands under every code of its type list, so code 0
// has them all.
//
// Changes are only noted and worked into the sorted sets when somebody reads them, and an index over another provider
// reads the provider's own sets until a code changes. So changing a few objects of a big model costs little, and so
// does an index that nobody reads. A set that somebody walks stays as it is until it is asked for again, whatever is
// added or removed on the way.
class CShapeTypeIndex
{
public:
    // The object must be whole. Null changes nothing.
    void add(const IModelObject* object) { note(object, true); }
    void remove(const IModelObject* object) { note(object, false); }
    void clear();

    const CItemIdSet& getIds(std::uint64_t typeCode) const;
    // Ascending, with the codes whose objects are all gone.
    std::vector<std::uint64_t> getTypeCodes() const;

    // Starts again from what the provider has. The provider must stay.
    void assignFrom(const IObjectProvider& base);
    // Keeps what the provider has now, so that its changes don't show any more.
    void detach();

private:
    struct Entry
    {
        CItemIdSet ids;
        std::vector<std::pair<std::uint32_t, bool>> notes; // id, added or removed; the last one of an id counts
        std::size_t tidyAt = 1000;                         // that many notes
        bool hasBaseIds = false;
    };

    void note(const IModelObject* object, bool isAdded);
    void takeBaseIds(std::uint64_t typeCode, Entry& entry) const;
    void settle(std::uint64_t typeCode, Entry& entry) const;

    mutable std::unordered_map<std::uint64_t, Entry> m_entries;
    const IObjectProvider* m_pBase = nullptr;
};

} // namespace aec
