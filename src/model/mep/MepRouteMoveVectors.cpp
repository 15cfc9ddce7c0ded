/*
 * Works out which ways moved route ends can go when segments may change their length but not their
 * direction. The constructor starts at the moved ends, and add() goes on to the branches, leaving
 * a set of vectors for each route it reaches. getMoveVectors() intersects such sets, both for
 * callers and for a whole route that has to heed its branches.
 */
#include "model/mep/MepRouteMoveVectors.h"

#include "model/mep/MepRoute.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

// Routes that hold each other in a ring move with what else holds them; `visited` are those on the way here.
bool isMovedWhole(const CMepRoute& route, const RouteEndMoves& moves, const IObjectProvider& provider,
                  CItemIdSet& visited, std::optional<MbVector3D>& move)
{
    // A route met before adds no condition of its own, as its ends are looked at where it was
    // first met.
    if (!visited.insert(route.getId()).second)
        return true;
    for (const RouteEnd end : c_routeEnds) {
        if (const CMepRoute* parent = findRoute(provider, getRouteTerminal(route, end).itemId)) {
            if (!isMovedWhole(*parent, moves, provider, visited, move))
                return false;
            continue;
        }
        const auto found = moves.find({route.getId(), end});
        // The ends must move by exactly the same vector: (1, 0, 0) at both makes the route whole,
        // while (1, 0, 0) and (2, 0, 0), or an end without an entry, do not.
        if (found == moves.end() || (move && (found->second - *move).Length2() > 0))
            return false;
        move = found->second;
    }
    return true;
}

} // namespace

std::optional<MbVector3D> getWholeMove(const CMepRoute& route, const RouteEndMoves& moves,
                                       const IObjectProvider& provider)
{
    CItemIdSet visited;
    std::optional<MbVector3D> move;
    // A ring that nothing else holds passes the test without setting a move, so the result is
    // empty for it, too.
    return isMovedWhole(route, moves, provider, visited, move) ? move : std::nullopt;
}

std::size_t getEndCorner(const CMepRoute& route, RouteEnd end)
{
    // Corners are counted from 0, so the last has the number of segments as its index. The route
    // must have a path.
    return end == RouteEnd::Source ? 0 : route.getPath()->GetSegmentsCount();
}

std::vector<std::size_t> getStretchingSegments(const CMepRoute& route, std::size_t corner, RouteEnd end,
                                               CMoveVectors ways)
{
    std::vector<std::size_t> segments;
    const std::size_t last = getEndCorner(route, end);
    // Towards the source, corner 3 leads to segments 2, 1, 0; towards the target, to 3, 4 and so
    // on. Segments along x, x, y, z seen from corner 0 give 0, 2 and 3, since the second adds no
    // new way. Three vectors span space, so the search stops there.
    while (corner != last && ways.getVectors().size() < 3) {
        const std::size_t segment = end == RouteEnd::Source ? --corner : corner++;
        if (const MbVector3D vector = getSegmentVector(route, segment); !vector.IsZero() && ways.add(vector))
            segments.push_back(segment);
    }
    return segments;
}

CMepRouteMoveVectors::CMepRouteMoveVectors(const RouteEndMoves& moves, const IObjectProvider& provider)
    : m_moves(moves), m_provider(provider)
{
    for (const auto& [end, move] : moves)
        if (const CMepRoute* route = findRoute(provider, end.first))
            add(*route, end.second, {});
}

void CMepRouteMoveVectors::add(const CMepRoute& route, RouteEnd end, const std::optional<MbVector3D>& alongParent)
{
    // The entry is made before the branches are followed, which ends the recursion in a ring.
    // References into a map stay valid while the recursion inserts others.
    const auto [entry, isNew] = m_vectors.try_emplace(route.getId());
    CMoveVectors& vectors = entry->second;
    if (isNew) {
        const bool isWhole = getWholeMove(route, m_moves, m_provider).has_value();
        const std::uint32_t otherItem = getRouteTerminal(route, getOtherEnd(end)).itemId;
        const bool isOtherEndFree = !m_provider.get(otherItem); // it comes along
        if (isWhole || isOtherEndFree)
            vectors = CMoveVectors::getFreeMoveVectors();
        else
            for (const std::size_t segment : getStretchingSegments(route, getEndCorner(route, end), getOtherEnd(end)))
                vectors.add(getSegmentVector(route, segment));

        CItemIdSet branchIds;
        for (const RouteBranch& branch : getRouteBranches(route, m_provider)) {
            const CMepRoute& child = *findRoute(m_provider, branch.routeId);
            // A branch can slide along the segment it sits on, so the direction of that segment
            // widens its ways.
            const MbCurve3D* under = findSegmentUnderEnd(child, branch.end, m_provider);
            add(child, branch.end,
                under ? std::optional(under->GetLimitPoint(2) - under->GetLimitPoint(1)) : std::nullopt);
            branchIds.insert(branch.routeId);
        }
        // A whole route goes where its branches let it, so their entries must be complete by now.
        // Without branches the result is free movement.
        if (isWhole)
            vectors = getMoveVectors(branchIds);
    }
    // This comes last because the set may have been replaced above, and it also applies to a route
    // reached a second time.
    if (alongParent)
        vectors.add(*alongParent);
}

CMoveVectors* CMepRouteMoveVectors::find(std::uint32_t routeId)
{
    const auto found = m_vectors.find(routeId);
    return found == m_vectors.end() ? nullptr : &found->second;
}

CMoveVectors CMepRouteMoveVectors::getMoveVectors(const CItemIdSet& routeIds) const
{
    CMoveVectors common = CMoveVectors::getFreeMoveVectors();
    // A route without an entry sets no limit, and an empty set of ids gives free movement.
    for (const std::uint32_t id : routeIds)
        if (const auto found = m_vectors.find(id); found != m_vectors.end())
            common = common.intersect(found->second);
    return common;
}

} // namespace aec
