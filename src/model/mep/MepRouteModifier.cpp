/*
 * Turns moves of route ends into constraints, has the editor solve them and reads back the new
 * paths. The constructor takes in the moved routes and, from there, the branches that hang on
 * them; pull() does the same for a route whose segment is moved aside. attachToParentRoutes()
 * belongs after these and before solve(), because it goes through the routes taken in so far and
 * ties their remaining ends. The points and segments in m_routes are the handles by which the
 * steps refer to the same geometry in m_editor.
 */
#include "model/mep/MepRouteModifier.h"

#include "model/mep/Equipment.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

CMepRouteModifier::CMepRouteModifier(const RouteEndMoves& moves, const IObjectProvider& provider)
    : m_moves(moves), m_provider(provider)
{
    for (const auto& [end, move] : moves)
        if (const CMepRoute* route = findRoute(provider, end.first))
            addRoute(*route, end.second);
}

cce::CPoint CMepRouteModifier::getEndPoint(std::uint32_t routeId, RouteEnd end) const
{
    const cce::CRoute& route = m_routes.at(routeId);
    return end == RouteEnd::Source ? route.getFirstPoint() : route.getLastPoint();
}

// `end` is the one by which the route is pulled.
cce::CPoint CMepRouteModifier::addRoute(const CMepRoute& route, RouteEnd end)
{
    const std::size_t corner = getEndCorner(route, end);
    addRoute(route, corner, corner);
    return getEndPoint(route.getId(), end);
}

// All between the two corners moves alike.
void CMepRouteModifier::addRoute(const CMepRoute& route, std::size_t firstCorner, std::size_t lastCorner)
{
    const std::uint32_t id = route.getId();
    // A route is entered before its branches are followed, so routes that branch off each other in
    // a ring end here.
    if (m_routes.contains(id))
        return;
    const cce::CRoute& edited = m_routes.emplace(id, m_editor.createRoute(route.getRoutePath())).first->second;

    std::vector<std::size_t> stretching;
    // A route that goes as a whole keeps its lengths. Otherwise the search runs outwards from both
    // corners; for a moved source end both are corner 0, so nothing lies towards the source and up
    // to three segments stretch towards the target.
    if (!getWholeMove(route, m_moves, m_provider)) {
        stretching = getStretchingSegments(route, firstCorner, RouteEnd::Source);
        std::ranges::copy(getStretchingSegments(route, lastCorner, RouteEnd::Target), std::back_inserter(stretching));
    }
    for (const std::size_t segment : stretching)
        m_editor.setStretchable(edited.segments[segment], true);

    // A free end may come along, and an end at an item other than a route is fixed. An end on
    // another route is left open here: addBranch() ties it if that route is edited too,
    // attachToParentRoutes() if it stays.
    for (const RouteEnd side : c_routeEnds) {
        const IModelObject* item = m_provider.get(getRouteTerminal(route, side).itemId);
        const std::size_t segment = side == RouteEnd::Source ? 0 : edited.segments.size() - 1;
        // A pipe leaves equipment the way the port looks.
        if (dynamic_cast<const CEquipment*>(item) && std::ranges::count(stretching, segment) > 0)
            m_editor.addSegmentDirectionConstraint(edited.segments[segment]);
        if (!item)
            m_editor.movePointIfPossible(getEndPoint(id, side), {});
        else if (!shapeCast<CMepRoute>(item))
            m_editor.fix(getEndPoint(id, side));
    }
    for (const RouteBranch& branch : getRouteBranches(route, m_provider))
        addBranch(route, firstCorner, branch);
}

void CMepRouteModifier::pull(const CMepRoute& route, std::size_t segment, const MbVector3D& move)
{
    // Segment 2 lies between corners 2 and 3, so stretching is sought from segment 1 downwards and
    // from segment 3 upwards.
    addRoute(route, segment, segment + 1);
    const cce::CRoute& edited = m_routes.at(route.getId());
    m_editor.pull(edited.segments[segment], move);
    for (const auto& [corner, end] : {std::pair(segment, RouteEnd::Source), std::pair(segment + 1, RouteEnd::Target)}) {
        // The direction of the pulled segment counts as present from the start, so parallel
        // neighbours are passed over and the first one that leads aside stretches. The vectors are
        // kept for attachToParentRoutes(), which prefers them to those of the whole route.
        CMoveVectors vectors({getSegmentVector(route, segment)});
        for (const std::size_t stretching : getStretchingSegments(route, corner, end, vectors)) {
            m_editor.setStretchable(edited.segments[stretching], true);
            vectors.add(getSegmentVector(route, stretching));
        }
        m_pulledVectors[{route.getId(), end}] = vectors;
    }
}

void CMepRouteModifier::addBranch(const CMepRoute& route, std::size_t firstCorner, const RouteBranch& branch)
{
    // The branch must be taken in first, since its end point has to exist before it can be tied.
    // If it is there already, the call just returns that point.
    const cce::CPoint point = addRoute(*findRoute(m_provider, branch.routeId), branch.end);
    const PathPlace place = getPathPlace(route, branch.t);
    const cce::CSegment& segment = m_routes.at(route.getId()).segments[place.segment];
    // A branch at a corner stays on that corner. Elsewhere it may shift along the segment: with
    // firstCorner 2, a branch on segment 1 is measured from that segment's start, one on segment 2
    // from its end.
    if (place.isAtStart())
        m_editor.addCoincidence(point, segment.start);
    else if (place.isAtEnd())
        m_editor.addCoincidence(point, segment.end);
    else // it keeps its distance from the side that isn't pulled
        m_editor.addPointOnSegmentConstraint(point, segment, place.segment < firstCorner ? segment.start : segment.end);
}

void CMepRouteModifier::attachToParentRoutes(CMepRouteMoveVectors& vectors)
{
    for (const auto& [id, edited] : m_routes)
        for (const RouteEnd end : c_routeEnds) {
            const CMepRoute& route = *findRoute(m_provider, id);
            const std::uint32_t parentId = getRouteTerminal(route, end).itemId;
            // Moved ends get their place in solve(), and a parent that is edited itself holds the
            // end through addBranch(). What remains are ends on routes that stay.
            if (m_moves.contains({id, end}) || m_routes.contains(parentId) ||
                !shapeCast<CMepRoute>(m_provider.get(parentId)))
                continue;
            // The entry in `vectors` is used without a check, so `vectors` must come from moves
            // that reach the routes taken in here, apart from ends next to a pulled segment.
            const auto pulled = m_pulledVectors.find({id, end});
            attachToParentRoute(route, end, pulled == m_pulledVectors.end() ? *vectors.find(id) : pulled->second);
        }
}

void CMepRouteModifier::attachToParentRoute(const CMepRoute& route, RouteEnd end, CMoveVectors& vectors)
{
    const cce::CPoint point = getEndPoint(route.getId(), end);
    const MbCurve3D* segment = findSegmentUnderEnd(route, end, m_provider);
    // Sliding is allowed only if it gains a direction. A route that can go along x gains y from a
    // parent along y, and its end slides; from a parent along x it gains nothing, and the end is
    // fixed.
    if (!segment || !vectors.add(segment->GetLimitPoint(2) - segment->GetLimitPoint(1)))
        return m_editor.fix(point);
    m_editor.putOnSegment(point, *segment);
}

std::optional<std::vector<RouteChange>> CMepRouteModifier::solve(const RouteEndMoves& moves)
{
    for (const auto& [end, move] : moves)
        if (m_routes.contains(end.first))
            m_editor.movePoint(getEndPoint(end.first, end.second), move);
    // No solution gives nullopt, whereas an empty list means that the routes can stay as they are.
    if (!m_editor.solve())
        return std::nullopt;
    std::vector<RouteChange> changes;
    for (const auto& [id, route] : m_routes) {
        const RoutePath path = m_editor.toPath(route);
        if (path.curve == route.path.curve)
            continue;
        std::vector<MbVector3D> cornerMoves;
        // There is one corner more than segments, so three segments give four moves.
        for (std::size_t i = 0; i <= route.segments.size(); ++i)
            cornerMoves.push_back(m_editor.getMove(route.getCorner(i)));
        changes.emplace_back(*findRoute(m_provider, id), m_provider, path, std::move(cornerMoves));
    }
    return changes;
}

} // namespace aec
