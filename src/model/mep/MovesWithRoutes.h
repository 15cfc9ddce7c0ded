#pragma once

#include "model/mep/MepRouteMoveVectors.h"
#include "model/mep/RouteChanges.h"

#include <set>

namespace aec {

class IConnectorsProvider;

// How far objects move, and what becomes of the routes that end at them.
struct MovesWithRoutes
{
    std::map<std::uint32_t, MbVector3D> moves; // by item id
    std::vector<RouteChange> changes;
};

// Moves objects as far as their routes can follow: segments keep their directions, so that a radiator on a straight
// pipe only goes along the pipe. The carried ones go all the way. Nothing when the routes can't follow.
std::optional<MovesWithRoutes> moveWithRoutes(std::map<std::uint32_t, MbVector3D> moves, const CItemIdSet& carriedIds,
                                              const IObjectProvider& provider);

// A straight piece of a route.
struct RouteRun
{
    std::uint32_t routeId;
    std::size_t segment;

    friend auto operator<=>(const RouteRun&, const RouteRun&) = default;
};

// Which ways an object or a run can go when it is moved alone. An object goes anywhere if no routes hold it. A run goes
// aside only: the segments beside it stretch, ends of its route slide along others or come along if they are free, and
// equipment holds them.
CMoveVectors getMoveVectors(std::uint32_t objectId, const IObjectProvider& provider);
CMoveVectors getMoveVectors(const RouteRun& run, const IObjectProvider& provider);

// Pulls runs aside, as far as they can go. Nothing when the routes can't follow.
std::optional<std::vector<RouteChange>> pullRuns(const std::set<RouteRun>& runs, const MbVector3D& by,
                                                 const IObjectProvider& provider);

// What becomes of routes whose ends go somewhere. Nothing when these can't follow.
std::optional<std::vector<RouteChange>> followEnds(const RouteEndMoves& ends, const IObjectProvider& provider);

// How far the ends of routes are from the ports of the objects at which they end.
RouteEndMoves findMovesToPorts(const CItemIdSet& ids, const IConnectorsProvider& connectors,
                               const IObjectProvider& provider);

} // namespace aec
