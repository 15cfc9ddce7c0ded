#pragma once

#include "model/core/ItemIdSet.h"
#include "model/mep/RoutePlaces.h"

#include <map>

namespace aec {

class CRouteContents;

// Where a fitting or an accessory sits on a route.
struct RouteSeat
{
    std::uint32_t before; // the items next to it
    std::uint32_t after;
    double roomBefore; // up to these, in mm
    double roomAfter;

    bool hasPipes() const { return std::min(roomBefore, roomAfter) > c_leastPipe; }
};

// By route. The shape needn't be what the contents know under its id.
std::map<std::uint32_t, RouteSeat> findSeats(const CRouteBasedShape& shape, const CRouteContents& contents,
                                             const CItemIdSet& movingIds = {});

// Whether the pipes on both sides of a shape that goes from one seat to another just change their lengths.
bool keepsItsPipes(const std::map<std::uint32_t, RouteSeat>& before, const std::map<std::uint32_t, RouteSeat>& after);

} // namespace aec
