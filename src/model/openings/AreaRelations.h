#pragma once

#include "model/storage/ObjectSet.h"

#include <utility>
#include <vector>

namespace aec::drawing {

// Which openings lie in which floors and roofs: those with which they share a part of the plan and of the height.
// Touching isn't enough, and shapes without a sound outline lie nowhere.
struct OpeningHostRelations
{
    CItemIdSet openings;                                        // that lie in at least one host
    CItemIdSet hosts;                                           // with at least one opening
    std::vector<std::pair<std::uint32_t, std::uint32_t>> pairs; // an opening and a host, by ascending ids
};

// All objects of both sets are area shapes, known to one provider.
OpeningHostRelations relateOpenings(const CObjectSet& openings, const CObjectSet& hosts);

// The openings that lie in a floor or in a roof.
CObjectSet findHostedOpenings(const CObjectSet& openings, const CObjectSet& floors, const CObjectSet& roofs);

// The areas that no other candidate equals, encloses or lies in, at heights that overlap. The areas themselves are
// candidates, too, when asked for.
CObjectSet findSolitaryAreaShapes(const CObjectSet& areas, const CObjectSet& others, bool includeAreas);

} // namespace aec::drawing
