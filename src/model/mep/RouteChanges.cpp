#include "model/mep/RouteChanges.h"

#include "aecmath/Curves3D.h"
#include "kernel/LinkedPoints.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/mep/RoutePlaces.h"
#include "model/storage/ITransaction.h"

#include <map>

namespace aec {

namespace {

CItemIdSet getRouteIds(const std::vector<RouteChange>& changes)
{
    std::vector<std::uint32_t> ids;
    for (const RouteChange& change : changes)
        ids.push_back(change.routeId);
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
            m_changes.emplace(change.routeId, &change);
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

    // Whether fittings sit one at the other from a shape to a corner of its route, without a pipe between.
    bool touchesCorner(const CRouteBasedShape& shape, const CMepRoute& route, std::size_t corner)
    {
        const MbContour3D& path = *route.getPath();
        const auto [known, isNew] = m_stretches.try_emplace(route.getId());
        if (isNew)
            for (const std::uint32_t id : getShapesOn({route.getId()}))
                if (const auto stretch = getRouteStretch(getShape(id), path))
                    known->second.push_back(*stretch);
        RouteStretch row = getRouteStretch(shape, path).value_or(RouteStretch());
        const auto isNext = [&](const RouteStretch& other) {
            return (other.first < row.first || other.last > row.last) && other.last > row.first - c_leastPipe &&
                   other.first < row.last + c_leastPipe;
        };
        for (auto next = std::ranges::find_if(known->second, isNext); next != known->second.end();
             next = std::ranges::find_if(known->second, isNext))
            row = {std::min(row.first, next->first), std::max(row.last, next->last)};
        const double length = path.CalculateLength(path.GetTMin(), double(corner));
        return row.first < length + c_leastPipe && row.last > length - c_leastPipe;
    }

    MbVector3D getMoveOf(const CRouteBasedShape& shape)
    {
        MbVector3D move;
        for (const std::uint32_t id : shape.getRouteIds()) {
            const auto change = m_changes.find(id);
            const CMepRoute* route = findRoute(m_provider, id);
            if (change == m_changes.end() || !route)
                continue;
            const auto t = findOnRoute(*route->getPath(), shape.getPlacement().GetOrigin());
            if (!t)
                continue;
            if (change->second->cornerMoves.empty()) {
                move = findMoveToPath(*route, *t, *change->second->path.curve);
                continue;
            }
            const PathPlace place = getPathPlace(*route, *t);
            const MbVector3D& atStart = change->second->cornerMoves[place.segment];
            const MbVector3D& atEnd = change->second->cornerMoves[place.segment + 1];
            if (place.isAtStart() || place.isAtEnd())
                return place.isAtStart() ? atStart : atEnd;
            if ((atEnd - atStart).Length2() == 0 || touchesCorner(shape, *route, place.segment))
                move = atStart;
            else if (touchesCorner(shape, *route, place.segment + 1))
                move = atEnd;
            else if (const MbVector3D along = getSegmentVector(*route, place.segment);
                     (atStart * along) * (atEnd * along) < 0)
                move = atStart.NormalComponent(along); // the segment shrinks or grows on both sides of it
            else
                move = atStart.Length2() < atEnd.Length2() ? atStart : atEnd;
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
        const auto found = m_changes.find(routeId);
        const RouteChange* change = found == m_changes.end() ? nullptr : found->second;
        const bool isRigid = !change || change->isRigid();
        const MbVector3D move = change && isRigid ? change->cornerMoves.front() : MbVector3D();
        const CItemIdSet shapes = getShapesOn({routeId});
        if (isRigid &&
            std::ranges::all_of(shapes, [&](std::uint32_t id) { return (getOwnMove(id) - move).Length2() == 0; }))
            return true;

        const MbCurve3D &before = *route->getPath(), &after = change ? *change->path.curve : before;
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
    std::map<std::uint32_t, std::vector<RouteStretch>> m_stretches; // of the shapes on a route
};

MbMatrix3D makeMoveMatrix(const MbVector3D& move)
{
    MbMatrix3D matrix;
    matrix.Move(move);
    return matrix;
}

} // namespace

bool RouteChange::isRigid() const
{
    return !cornerMoves.empty() && std::ranges::all_of(cornerMoves, [&](const MbVector3D& move) {
        return move.x == cornerMoves[0].x && move.y == cornerMoves[0].y && move.z == cornerMoves[0].z;
    });
}

MbVector3D findMoveToPath(const CMepRoute& route, double t, const MbContour3D& path)
{
    const MbCartPoint3D point = route.getPath()->PointOn(t);
    const PathPlace place = getPathPlace(route, t);
    const bool isCorner = (place.isAtStart() && place.segment > 0) ||
                          (place.isAtEnd() && place.segment + 1 < route.getPath()->GetSegmentsCount());
    std::vector<MbCartPoint3D> places;
    for (std::size_t i = 0; i < path.GetSegmentsCount(); ++i) {
        const MbCurve3D& piece = *path.GetSegment(i);
        if (isCorner && i > 0)
            places.push_back(piece.GetLimitPoint(1));
        if (!isCorner && piece.GetLimitTangent(1).Colinear(getSegmentVector(route, place.segment), linked::c_parallel))
            places.push_back(piece.PointOn(piece.NearPointProjection(point)));
    }
    if (places.empty())
        places.push_back(path.PointOn(path.NearPointProjection(point)));
    // A piece beside it comes before the end of a nearer one.
    const MbVector3D along = getSegmentVector(route, place.segment);
    const auto isElsewhere = [&](const MbCartPoint3D& p) {
        return std::abs((p - point) * along) > c_onRoute * along.Length();
    };
    if (!isCorner && !std::ranges::all_of(places, isElsewhere))
        std::erase_if(places, isElsewhere);
    return *std::ranges::min_element(places, {}, [&](const MbCartPoint3D& p) { return point.DistanceToPoint(p); }) -
           point;
}

RouteChange makeRigidChange(const CMepRoute& route, const MbVector3D& move)
{
    RouteChange change{route.getId(), route.getRoutePath(), {}};
    const SPtr<MbContour3D> moved = route.getPath()->Duplicate();
    moved->Move(move);
    change.path.curve = moved;
    change.cornerMoves.assign(moved->GetSegmentsCount() + 1, move);
    return change;
}

std::optional<CItemIdSet> changeRoutes(const std::vector<RouteChange>& changes, ITransaction& transaction)
{
    if (changes.empty())
        return CItemIdSet();
    const CFollowingShapes shapes(changes, transaction);
    if (!shapes.keepTheirPlaces())
        return std::nullopt;

    std::vector<std::uint32_t> moved;
    for (const auto& [id, move] : shapes.getMoves()) {
        const std::unique_ptr<IModelObject> shape = transaction.get(id)->clone();
        MbPlacement3D placement = static_cast<CRouteBasedShape&>(*shape).getPlacement();
        placement.Move(move);
        static_cast<CRouteBasedShape&>(*shape).setPlacement(placement);
        transaction.transform(*shape, makeMoveMatrix(move));
        moved.push_back(id);
    }
    for (const RouteChange& change : changes) {
        const std::unique_ptr<IModelObject> route = transaction.get(change.routeId)->clone();
        static_cast<CMepRoute&>(*route).setRoutePath(change.path);
        if (change.isRigid())
            transaction.transform(*route, makeMoveMatrix(change.cornerMoves.front()));
        else
            transaction.modify(change.routeId, *route);
        moved.push_back(change.routeId);
    }
    return CItemIdSet(moved.begin(), moved.end());
}

} // namespace aec
