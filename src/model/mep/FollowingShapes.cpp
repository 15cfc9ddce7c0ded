// A shape goes with its place on a route that changes. How it stands is fixed by two directions, and it turns as these
// do. The first is that of the piece in which it sits in line, the second that of another piece that meets this one
// there, at a corner or from a branch. What only sits in line stands as the section of its pipe does.
#include "model/mep/FollowingShapes.h"

#include "kernel/LinkedPoints.h"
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

class CShapesOnRoutes
{
public:
    CShapesOnRoutes(const std::vector<RouteChange>& changes, const IObjectProvider& provider)
        : m_provider(provider),
          m_changedIds(getRouteIds(changes)),
          m_touchedIds(getRoutesAtFittings(m_changedIds, provider)),
          m_contents(provider, m_touchedIds)
    {
        for (const RouteChange& change : changes)
            m_routes.emplace(change.getRouteId(), change);
        const IObjectProvider& model = changes.front().getModel();
        for (const std::uint32_t id : m_touchedIds - m_changedIds)
            if (const CMepRoute* before = findRoute(model, id), *now = findRoute(provider, id); before && now)
                m_routes.emplace(id, RouteChange(*before, model, now->getRoutePath()));
    }

    FollowingShapes follow()
    {
        if (const auto move = findCommonMove())
            return followAlike(*move);
        for (const std::uint32_t id : getShapesOn(m_changedIds))
            if (const auto move = findMoveOf(getShape(id)))
                m_result.moves.emplace(id, *move);
        for (const auto& [id, change] : m_routes)
            findLost(change);
        return std::move(m_result);
    }

private:
    // What a shape takes of its route, or where the route ends.
    struct Place
    {
        RouteStretch before;
        RouteStretch now;
        const CRouteBasedShape* shape = nullptr;

        std::size_t countRoutes() const { return shape ? shape->getRouteIds().size() : std::size_t(-1); }
    };

    const CRouteBasedShape& getShape(std::uint32_t id) const
    {
        return *shapeCast<CRouteBasedShape>(m_provider.get(id));
    }

    // When all routes, those that share a fitting with changed ones too, move alike.
    std::optional<MbVector3D> findCommonMove() const
    {
        const auto common = m_routes.begin()->second.getRigidMove();
        const auto goesAlong = [&](const auto& route) {
            const auto move = route.second.getRigidMove();
            return move && (*move - *common).IsZero(c_leastMove);
        };
        return common && std::ranges::all_of(m_routes, goesAlong) ? common : std::nullopt;
    }

    // Nothing turns then, and all keeps its place.
    FollowingShapes followAlike(const MbVector3D& move) const
    {
        FollowingShapes result;
        MbMatrix3D matrix;
        matrix.Move(move);
        const auto isOnRoutes = [&](const CRouteBasedShape& shape) {
            return std::ranges::any_of(shape.getRouteIds().intersection(m_changedIds), [&](std::uint32_t routeId) {
                return findPlace(shape, m_routes.at(routeId)).has_value();
            });
        };
        if (move.Length2() > 0)
            for (const std::uint32_t id : getShapesOn(m_changedIds))
                if (isOnRoutes(getShape(id)))
                    result.moves.emplace(id, matrix);
        return result;
    }

    CItemIdSet getShapesOn(const CItemIdSet& routeIds) const
    {
        std::vector<std::uint32_t> ids;
        for (const std::uint32_t id : m_contents.getRouteBasedShapes(routeIds))
            if (getShape(id).getRoutePlacement() == eRoutePlacement::Attached)
                ids.push_back(id);
        return {ids.begin(), ids.end()};
    }

    // Where a shape was on a route; nothing when it was put elsewhere by itself.
    static std::optional<double> findPlace(const CRouteBasedShape& shape, const RouteChange& change)
    {
        return change.hasOwnPlace(shape) ? std::nullopt
                                         : findOnRoute(change.getOldPath(), shape.getPlacement().GetOrigin());
    }

    // Nothing for a shape that stays as it is.
    std::optional<MbMatrix3D> findMoveOf(const CRouteBasedShape& shape) const
    {
        std::optional<MbVector3D> move;
        for (const std::uint32_t id : shape.getRouteIds().intersection(m_changedIds)) {
            const RouteChange& change = m_routes.at(id);
            const auto t = findPlace(shape, change);
            if (!t)
                continue;
            move = change.getMoveAt(*t);
            if (change.isCorner(*t))
                break; // whatever else passes there comes along
        }
        if (!move)
            return std::nullopt;
        MbMatrix3D matrix;
        matrix.Move(*move);
        const std::vector<TurnedPiece> pieces = getPiecesAt(shape);
        const TurnedPiece& along = pieces.front();
        const auto aside = std::ranges::find_if(pieces, [&](const TurnedPiece& piece) {
            constexpr double least = 0.1; // the sine of the angle between both
            return !piece.before.Colinear(along.before, least) && !piece.now.Colinear(along.now, least);
        });
        if (aside != pieces.end() && (along.isTurned() || aside->isTurned())) {
            const MbCartPoint3D from = shape.getPlacement().GetOrigin();
            return MbPlacement3D(along.before, aside->before, from).GetMatrixInto() *
                   MbPlacement3D(along.now, aside->now, from * matrix).GetMatrixFrom();
        }
        return move->Length2() > 0 ? std::optional(matrix) : std::nullopt;
    }

    // The pieces of all its routes that meet at a shape, that first in which it sits in line, and the section there.
    std::vector<TurnedPiece> getPiecesAt(const CRouteBasedShape& shape) const
    {
        std::vector<TurnedPiece> pieces;
        TurnedPiece section;
        for (const std::uint32_t id : shape.getRouteIds()) {
            const CMepRoute* now = findRoute(m_provider, id);
            const auto route = m_routes.find(id);
            if (!now || route == m_routes.end())
                continue;
            // What has followed another route already stands as this one runs now.
            const RouteChange& change =
                route->second.hasOwnPlace(shape) ? RouteChange(*now, m_provider, now->getRoutePath()) : route->second;
            const auto t = findOnRoute(change.getOldPath(), shape.getPlacement().GetOrigin());
            if (!t)
                continue;
            const bool isInLine =
                aecmath::ParametricPrecise(*t) > 0 && aecmath::ParametricPrecise(*t) < change.getOldPath().GetTMax();
            if (isInLine || pieces.empty())
                section = change.getSectionAt(*t);
            const std::vector<TurnedPiece> own = change.getPiecesAt(*t);
            pieces.insert(isInLine ? pieces.begin() : pieces.end(), own.begin(), own.end());
        }
        pieces.push_back(section);
        return pieces;
    }

    void findLost(const RouteChange& change)
    {
        const std::uint32_t routeId = change.getRouteId();
        const auto rigidMove = change.getRigidMove();
        if (!m_changedIds.has(routeId) && !(rigidMove && rigidMove->Length2() == 0))
            return; // it was drawn anew itself, and its turn comes
        const MbContour3D &before = change.getOldPath(), &now = *change.getPath().curve;
        std::vector<Place> places{{}};
        for (const std::uint32_t id : getShapesOn({routeId})) {
            const CRouteBasedShape& shape = getShape(id);
            const auto t = findPlace(shape, change);
            if (!t)
                continue;
            const auto found = m_result.moves.find(id);
            const MbMatrix3D move = found == m_result.moves.end() ? MbMatrix3D() : found->second;
            const RouteStretch old = *getRouteStretch(shape, before);
            const auto stretch = getRouteStretch(shape, now, move);
            const auto keeps = [&](std::size_t port) {
                return std::ranges::count(stretch->ports, port) > 0 ||
                       looksAside(getConnectorPlacements(&shape)[port].GetAxisZ() * shape.getMatrix(), move,
                                  change.getPiecesAt(*t));
            };
            if (stretch && std::ranges::all_of(old.ports, keeps))
                places.push_back({old, *stretch, &shape});
            else
                m_result.lost.insert(id);
        }
        const double length = before.GetMetricLength(), lengthNow = now.GetMetricLength();
        places.push_back({{length, length}, {lengthNow, lengthNow}});
        std::ranges::stable_sort(places, {}, [](const Place& place) { return place.before.first; });
        loseBroken(places, findRoute(m_provider, routeId)->getPath() == change.getPath().curve);
    }

    // Whether a port no longer looks along its piece, as that of a bend whose corner has got another angle.
    static bool looksAside(const MbVector3D& port, const MbMatrix3D& move, const std::vector<TurnedPiece>& pieces)
    {
        const auto getAngle = [&](const TurnedPiece& piece) { return (port | piece.before).Length(); };
        const TurnedPiece own = *std::ranges::min_element(pieces, {}, getAngle);
        return (port * move | own.now).Length() > getAngle(own) + linked::c_parallel;
    }

    // Where a pipe between two places would lose all its length, or fittings without one would part, the one that joins
    // fewer routes is lost. On a route that was drawn anew there will be a pipe between fittings that part.
    void loseBroken(std::vector<Place>& places, bool canPart)
    {
        const auto isBroken = [&](const Place& left, const Place& right) {
            const double gap = right.before.first - left.before.last, gapNow = right.now.first - left.now.last;
            return gap > c_leastPipe ? gapNow <= c_leastPipe
                                     : gapNow < gap - c_onRoute || (!canPart && gapNow > gap + c_onRoute);
        };
        for (auto left = places.begin(); (left = std::ranges::adjacent_find(places, isBroken)) != places.end();) {
            const auto weaker = left[0].countRoutes() < left[1].countRoutes() ? left : left + 1;
            if (!weaker->shape)
                return; // there is nothing on the route
            m_result.lost.insert(weaker->shape->getId());
            places.erase(weaker);
        }
    }

    const IObjectProvider& m_provider;
    const CItemIdSet m_changedIds;
    const CItemIdSet m_touchedIds;
    const CRouteContents m_contents;
    std::map<std::uint32_t, RouteChange> m_routes;
    FollowingShapes m_result;
};

} // namespace

FollowingShapes findFollowingShapes(const std::vector<RouteChange>& changes, const IObjectProvider& provider)
{
    return CShapesOnRoutes(changes, provider).follow();
}

} // namespace aec
