#pragma once

#include "model/core/ItemIdSet.h"
#include "model/core/ObjectIdentity.h"

#include <functional>

namespace aec {

// Who takes the place of an object where others name it: its copy, or nobody, ReservedItemId::ItemNoName, for one that
// is gone.
using IdMap = std::function<std::uint32_t(std::uint32_t)>;

inline CItemIdSet mapIds(const CItemIdSet& ids, const IdMap& map)
{
    CItemIdSet mapped;
    for (const std::uint32_t id : ids)
        if (const std::uint32_t other = map(id); other != ReservedItemId::ItemNoName)
            mapped.insert(other);
    return mapped;
}

} // namespace aec
