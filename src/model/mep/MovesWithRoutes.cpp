/*
 * Moves objects or pieces of routes and works out how the joined routes follow. Moves of objects
 * are first translated into moves of route ends; CMepRouteMoveVectors then tells which ways these
 * can go, and CMepRouteModifier reshapes the paths. Where both are used, attachToParentRoutes()
 * comes before the vectors are read or the modifier solves, since an end that slides along its
 * parent has more ways to go. In the results nullopt means that no solution was found, while an
 * empty list of changes is a success.
 */
#include "model/mep/MovesWithRoutes.h"

#include "hostapi/IConnectorsProvider.h"
#include "model/elements/AltitudeGetter.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MepRouteModifier.h"
#include "model/mep/RoutePlaces.h"
#include "model/mep/RoutePoint.h"
#include "model/mepstyles/Connector.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

// A route with both ends at the object is visited twice, once for each end.
template <class Visit>
void forEachEndAt(std::uint32_t id, const IObjectProvider& provider, const Visit& visit)
{
    for (const std::uint32_t routeId : collectTerminalRouteIds({id}, provider))
        if (const CMepRoute* route = findRoute(provider, routeId))
            for (const RouteEnd end : c_routeEnds)
                if (getRouteTerminal(*route, end).itemId == id)
                    visit(*route, end);
}

RouteEndMoves getRouteEndMoves(const std::map<std::uint32_t, MbVector3D>& moves, const IObjectProvider& provider)
{
    RouteEndMoves ends;
    for (const auto& [id, move] : moves)
        forEachEndAt(id, provider, [&, by = move](const CMepRoute& route, RouteEnd end) {
            // An end has one terminal, so two objects never compete for the same key.
            ends.emplace(std::pair(std::uint32_t(route.getId()), end), by);
        });
    return ends;
}

} // namespace

std::optional<MovesWithRoutes> moveWithRoutes(std::map<std::uint32_t, MbVector3D> moves, const CItemIdSet& carriedIds,
                                              const IObjectProvider& provider)
{
    // An object that goes less far may hold back others, so the moves are looked at until all are allowed.
    for (std::size_t round = 0; round < 2 * moves.size() + 2; ++round) {
        // Each round starts from the moves as the last one cut them down, so everything is built
        // anew. If a route lets an object go along x only, (3, 4, 0) becomes (3, 0, 0) in the
        // first round, and the second finds it allowed.
        const RouteEndMoves ends = getRouteEndMoves(moves, provider);
        CMepRouteMoveVectors vectors(ends, provider);
        CMepRouteModifier modifier(ends, provider);
        modifier.attachToParentRoutes(vectors);
        bool areAllowed = true;
        for (auto& [id, move] : moves) {
            // Carried objects are not cut down, but their moves still count in `ends` and so
            // affect the others.
            if (carriedIds.has(id))
                continue;
            // An object without routes gets free movement here and keeps its move.
            const MbVector3D allowed = vectors.getMoveVectors(collectTerminalRouteIds({id}, provider)).project(move);
            if ((allowed - move).IsZero(c_leastMove))
                continue;
            move = allowed.IsZero(c_leastMove) ? MbVector3D() : allowed;
            areAllowed = false;
        }
        // `ends` and the modifier still hold the moves from before the cut, so solving waits for a
        // round that changes nothing.
        if (!areAllowed)
            continue;
        auto changes = modifier.solve(ends);
        return changes ? std::optional(MovesWithRoutes{std::move(moves), std::move(*changes)}) : std::nullopt;
    }
    // The moves have not settled within the limit, 8 rounds for 3 objects, and are refused.
    return std::nullopt;
}

CMoveVectors getMoveVectors(std::uint32_t id, const IObjectProvider& provider)
{
    // The ends at one object share its move, so a zero move is enough to find the ways, whatever
    // the distance.
    const RouteEndMoves ends = getRouteEndMoves({{id, MbVector3D()}}, provider);
    CMepRouteMoveVectors vectors(ends, provider);
    // The modifier is needed just for what it adds to the vectors; nothing is solved.
    CMepRouteModifier(ends, provider).attachToParentRoutes(vectors);
    return vectors.getMoveVectors(collectTerminalRouteIds({id}, provider));
}

CMoveVectors getMoveVectors(const RouteRun& run, const IObjectProvider& provider)
{
    const CMepRoute* route = findRoute(provider, run.routeId);
    const MbVector3D along = route ? getSegmentVector(*route, run.segment) : MbVector3D();
    if (along.IsZero())
        return {};
    CMoveVectors common = CMoveVectors::getFreeMoveVectors();
    for (const auto& [corner, end] :
         {std::pair(run.segment, RouteEnd::Source), std::pair(run.segment + 1, RouteEnd::Target)}) {
        if (!provider.get(getRouteTerminal(*route, end).itemId))
            continue; // the end comes along
        // Starting with the run's own direction makes the search pick neighbours that lead out of
        // it. The run can go where both sides allow, hence the intersection.
        CMoveVectors vectors({along});
        for (const std::size_t stretching : getStretchingSegments(*route, corner, end, vectors))
            vectors.add(getSegmentVector(*route, stretching));
        if (const MbCurve3D* under = findSegmentUnderEnd(*route, end, provider))
            vectors.add(under->GetLimitPoint(2) - under->GetLimitPoint(1));
        common = common.intersect(vectors);
    }
    // Shifting a run along itself is no sideways move, so that part is taken off. For a run along
    // (1, 1, 0) with free ends, x and y both leave the same line and the second is dropped; with
    // z, a plane remains.
    CMoveVectors aside;
    for (const MbVector3D& vector : common.getVectors())
        if (const MbVector3D part = vector.NormalComponent(along); !part.IsZero())
            aside.add(part);
    return aside;
}

std::optional<std::vector<RouteChange>> pullRuns(const std::set<RouteRun>& runs, const MbVector3D& by,
                                                 const IObjectProvider& provider)
{
    const RouteEndMoves none;
    CMepRouteModifier modifier(none, provider);
    RouteEndMoves pulled;
    for (const RouteRun& run : runs) {
        const MbVector3D move = getMoveVectors(run, provider).project(by);
        // A run whose route isn't found has no ways to go and ends here, so the pointer from
        // findRoute() can be used below.
        if (move.IsZero(c_leastMove))
            continue;
        modifier.pull(*findRoute(provider, run.routeId), run.segment, move);
        // The zero move only makes CMepRouteMoveVectors reach this route and its branches, so that
        // attachToParentRoutes() finds their entries. Several runs of one route share the entry.
        pulled.emplace(std::pair(run.routeId, RouteEnd::Source), MbVector3D());
    }
    CMepRouteMoveVectors vectors(pulled, provider);
    modifier.attachToParentRoutes(vectors);
    return modifier.solve(none);
}

std::optional<std::vector<RouteChange>> followEnds(const RouteEndMoves& ends, const IObjectProvider& provider)
{
    // The comparison with zero is exact, which fits findMovesToPorts(), where tiny moves are
    // stored as plain zero.
    if (std::ranges::all_of(ends, [](const auto& end) { return end.second.Length2() == 0; }))
        return std::vector<RouteChange>();
    CMepRouteMoveVectors vectors(ends, provider);
    CMepRouteModifier modifier(ends, provider);
    modifier.attachToParentRoutes(vectors);
    return modifier.solve(ends);
}

RouteEndMoves findMovesToPorts(const CItemIdSet& ids, const IConnectorsProvider& connectors,
                               const IObjectProvider& provider)
{
    RouteEndMoves ends;
    for (const std::uint32_t id : ids) {
        const IModelObject* object = provider.get(id);
        if (!object || collectTerminalRouteIds({id}, provider).empty())
            continue;
        const auto* routePoint = shapeCast<CRoutePoint>(object); // has one place for all
        const std::vector<Connector> ports = routePoint ? std::vector<Connector>() : connectors.getConnectors(*object);
        const MbMatrix3D matrix = CAltitudeGetter(provider).getMatrix(*object);
        forEachEndAt(id, provider, [&](const CMepRoute& route, RouteEnd end) {
            const auto index = getRouteTerminal(route, end).pointIndex;
            // An end that names no port, or one beyond the list, gets no move: index 2 needs at
            // least three ports. A route point does without an index.
            if (!routePoint && (!index || *index >= ports.size()))
                return;
            const MbCartPoint3D place = routePoint
                                            ? routePoint->getPlacement().GetPointInto(routePoint->getConnectionPoint())
                                            : ports[*index].placement.GetOrigin();
            // The path is in model coordinates, so the port is brought there before the present
            // end is subtracted.
            const MbVector3D move = place * matrix - getRouteEndPoint(route, end);
            // A zero move is stored, not left out, because getWholeMove() takes an end without an
            // entry as one that doesn't go along.
            ends.emplace(std::pair(std::uint32_t(route.getId()), end), move.IsZero(c_leastMove) ? MbVector3D() : move);
        });
    }
    return ends;
}

} // namespace aec
