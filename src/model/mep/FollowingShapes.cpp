#include "model/mep/FollowingShapes.h"

#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteChanges.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

CItemIdSet getRouteIds(const std::vector<RouteChange>& changes)
{
    std::vector<std::uint32_t> ids;
    for (const RouteChange& change : changes)
        ids.push_back(change.getRouteId());
    return {ids.begin(), ids.end()};
}

// These, and those that share a fitting with them.
CItemIdSet getRoutesAtFittings(const CItemIdSet& routeIds, const IObjectProvider& provider)
{
    std::vector<std::uint32_t> ids(routeIds.begin(), routeIds.end());
    for (const std::uint32_t id : provider.getCarriedIds(routeIds))
        if (const auto* shape = shapeCast<CRouteBasedShape>(provider.get(id)))
            ids.insert(ids.end(), shape->getRouteIds().begin(), shape->getRouteIds().end());
    return {ids.begin(), ids.end()};
}

class CFollowingShapes
{
public:
    CFollowingShapes(const std::vector<RouteChange>& changes, const IObjectProvider& provider)
        : m_provider(provider),
          m_touchedRoutes(getRoutesAtFittings(getRouteIds(changes), provider)),
          m_contents(provider, m_touchedRoutes)
    {
        for (const RouteChange& change : changes)
            m_changes.emplace(change.getRouteId(), &change);
        for (const std::uint32_t id : getShapesOn(getRouteIds(changes)))
            if (const MbVector3D move = getMoveOf(getShape(id)); move.Length2() > 0)
                m_moves.emplace(id, move);
    }

    const std::map<std::uint32_t, MbVector3D>& getMoves() const { return m_moves; }

    bool keepTheirPlaces() const
    {
        return std::ranges::all_of(m_touchedRoutes, [this](std::uint32_t id) { return keepTheirPlaces(id); });
    }

private:
    // What a shape takes of its route, or where the route ends.
    struct Place
    {
        RouteStretch before;
        RouteStretch after;
    };

    const CRouteBasedShape& getShape(std::uint32_t id) const
    {
        return *shapeCast<CRouteBasedShape>(m_provider.get(id));
    }

    CItemIdSet getShapesOn(const CItemIdSet& routeIds) const
    {
        std::vector<std::uint32_t> ids;
        for (const std::uint32_t id : m_contents.getRouteBasedShapes(routeIds))
            if (getShape(id).getRoutePlacement() == eRoutePlacement::Attached)
                ids.push_back(id);
        return {ids.begin(), ids.end()};
    }

    const RouteChange* findChange(std::uint32_t routeId) const
    {
        const auto found = m_changes.find(routeId);
        return found == m_changes.end() ? nullptr : found->second;
    }

    MbVector3D getMoveOf(const CRouteBasedShape& shape) const
    {
        MbVector3D move;
        for (const std::uint32_t id : shape.getRouteIds()) {
            const RouteChange* change = findChange(id);
            const auto t = change && !change->hasOwnPlace(shape)
                               ? findOnRoute(change->getOldPath(), shape.getPlacement().GetOrigin())
                               : std::nullopt;
            if (!t)
                continue;
            move = change->getMoveAt(*t);
            if (change->isCorner(*t))
                break; // whatever else passes there comes along
        }
        return move;
    }

    MbVector3D getOwnMove(std::uint32_t shapeId) const
    {
        const auto found = m_moves.find(shapeId);
        return found == m_moves.end() ? MbVector3D() : found->second;
    }

    bool keepTheirPlaces(std::uint32_t routeId) const
    {
        const CMepRoute* route = findRoute(m_provider, routeId);
        if (!route)
            return true;
        const RouteChange* change = findChange(routeId);
        CItemIdSet shapes = getShapesOn({routeId});
        if (change)
            for (const std::uint32_t id : CItemIdSet(shapes))
                if (change->hasOwnPlace(getShape(id)))
                    shapes.erase(id);
        if (const auto move = change ? change->getRigidMove() : MbVector3D();
            move &&
            std::ranges::all_of(shapes, [&](std::uint32_t id) { return (getOwnMove(id) - *move).Length2() == 0; }))
            return true;

        const MbCurve3D &before = change ? change->getOldPath() : *route->getPath(),
                        &after = change ? *change->getPath().curve : before;
        std::vector<Place> places;
        for (const std::uint32_t id : shapes) {
            const auto old = getRouteStretch(getShape(id), before);
            if (!old)
                continue;
            const auto now = getRouteStretch(getShape(id), after, getOwnMove(id));
            if (!now || !std::ranges::includes(now->ports, old->ports))
                return false;
            places.push_back({*old, *now});
        }
        std::ranges::sort(places, {}, [](const Place& place) { return place.before.first; });
        const double lengthBefore = before.GetMetricLength(), lengthAfter = after.GetMetricLength();
        places.insert(places.begin(), Place{});
        places.push_back({{lengthBefore, lengthBefore, {}}, {lengthAfter, lengthAfter, {}}});
        return std::ranges::adjacent_find(places, isBroken) == places.end();
    }

    // Whether a pipe between two places would lose all its length, or fittings without one would part.
    static bool isBroken(const Place& left, const Place& right)
    {
        const double before = right.before.first - left.before.last, after = right.after.first - left.after.last;
        return before > c_leastPipe ? after <= c_leastPipe : std::abs(after - before) > c_onRoute;
    }

    const IObjectProvider& m_provider;
    const CItemIdSet m_touchedRoutes;
    const CRouteContents m_contents;
    std::map<std::uint32_t, const RouteChange*> m_changes;
    std::map<std::uint32_t, MbVector3D> m_moves;
};

} // namespace

std::optional<std::map<std::uint32_t, MbVector3D>> findFollowingShapes(const std::vector<RouteChange>& changes,
                                                                       const IObjectProvider& provider)
{
    const CFollowingShapes shapes(changes, provider);
    return shapes.keepTheirPlaces() ? std::optional(shapes.getMoves()) : std::nullopt;
}

} // namespace aec
