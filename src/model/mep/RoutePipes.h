#pragma once

#include "model/core/ItemIdSet.h"

namespace aec {

class CRouteContents;
class ITransaction;

// What a fitting or an accessory takes of a route, in mm from its start.
struct RouteSeat
{
    std::uint32_t itemId;
    double first;
    double last;
};

// From the start of a route to its end, which have seats without an item and without length: so each item has a seat
// before it and one behind it. None for a route that is gone. Phantoms count when they are named.
std::vector<RouteSeat> getRouteSeats(std::uint32_t routeId, const CRouteContents& contents,
                                     const CItemIdSet& phantomIds = {});

// Joins the pipes, ducts and cables of a route that ended at what has left its seat, and cuts them where something sits
// now.
void fitPipes(std::uint32_t routeId, const std::vector<RouteSeat>& seatsBefore, const std::vector<RouteSeat>& seats,
              const CItemIdSet& pipeIds, ITransaction& transaction);

} // namespace aec
