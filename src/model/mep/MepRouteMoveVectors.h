#pragma once

#include "model/core/ItemIdSet.h"
#include "model/mep/MoveVectors.h"
#include "model/mep/RouteEnds.h"

#include <map>
#include <optional>

namespace aec {

// The ends of routes that go along with moved objects, and how far.
using RouteEndMoves = std::map<std::pair<std::uint32_t, RouteEnd>, MbVector3D>;

// The move of a route that goes as a whole: everything that holds it, at last through other routes, moves alike.
std::optional<MbVector3D> getWholeMove(const CMepRoute& route, const RouteEndMoves& moves,
                                       const IObjectProvider& provider);

// The segments between a corner and an end that may stretch when the corner is moved: the nearest ones that lead out of
// the ways that it has without them, and out of each other's.
std::vector<std::size_t> getStretchingSegments(const CMepRoute& route, std::size_t corner, RouteEnd end,
                                               CMoveVectors ways = {});
std::size_t getEndCorner(const CMepRoute& route, RouteEnd end);

// Which ways the moved ends of routes can go, since segments keep their directions. Routes that branch off a moved one
// are looked at, too.
class CMepRouteMoveVectors
{
public:
    CMepRouteMoveVectors(const RouteEndMoves& moves, const IObjectProvider& provider);

    CMoveVectors* find(std::uint32_t routeId);                     // null for a route that no move reaches
    CMoveVectors getMoveVectors(const CItemIdSet& routeIds) const; // that all of them allow

private:
    void add(const CMepRoute& route, RouteEnd end, const std::optional<MbVector3D>& alongParent);

    const RouteEndMoves& m_moves;
    const IObjectProvider& m_provider;
    std::map<std::uint32_t, CMoveVectors> m_vectors; // of each route
};

} // namespace aec
