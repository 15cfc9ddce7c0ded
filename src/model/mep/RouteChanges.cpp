#include "model/mep/RouteChanges.h"

#include "aecmath/Curves3D.h"
#include "kernel/LinkedPoints.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/storage/ITransaction.h"

#include <map>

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

MbMatrix3D makeMoveMatrix(const MbVector3D& move)
{
    MbMatrix3D matrix;
    matrix.Move(move);
    return matrix;
}

MbVector3D getMove(const MbCartPoint3D& from, const MbCartPoint3D& to)
{
    const MbVector3D move = to - from;
    return move.IsZero(c_leastMove) ? MbVector3D() : move;
}

MbCartPoint3D getCorner(const MbContour3D& path, std::size_t i)
{
    return i == 0 ? path.GetLimitPoint(1) : path.GetSegment(i - 1)->GetLimitPoint(2);
}

} // namespace

RouteChange::RouteChange(const CMepRoute& route, const IObjectProvider& model, RoutePath path,
                         std::vector<MbVector3D> cornerMoves)
    : m_route(&route), m_model(&model), m_path(std::move(path)), m_cornerMoves(std::move(cornerMoves))
{
    const std::size_t count = getOldPath().GetSegmentsCount();
    if (m_cornerMoves.empty() && m_path.curve->GetSegmentsCount() == count)
        for (std::size_t i = 0; i <= count; ++i)
            m_cornerMoves.push_back(getMove(getCorner(getOldPath(), i), getCorner(*m_path.curve, i)));
}

std::optional<MbVector3D> RouteChange::getRigidMove() const
{
    const auto isFirst = [&](const MbVector3D& move) { return (move - m_cornerMoves[0]).Length2() == 0; };
    return hasSameCorners() && std::ranges::all_of(m_cornerMoves, isFirst) ? std::optional(m_cornerMoves[0])
                                                                           : std::nullopt;
}

bool RouteChange::hasOwnPlace(const CRouteBasedShape& shape) const
{
    const auto* before = shapeCast<CRouteBasedShape>(m_model->get(shape.getId()));
    return before && before != &shape && !aecmath::isEqual(before->getPlacement(), shape.getPlacement());
}

bool RouteChange::isCorner(double t) const
{
    const PathPlace place = getPathPlace(*m_route, t);
    return hasSameCorners() && (place.isAtStart() || place.isAtEnd());
}

MbVector3D RouteChange::getMoveAt(double t) const
{
    if (!hasSameCorners())
        return findMoveToPath(t);
    const PathPlace place = getPathPlace(*m_route, t);
    const MbVector3D &atStart = m_cornerMoves[place.segment], &atEnd = m_cornerMoves[place.segment + 1];
    if (place.isAtStart() || place.isAtEnd())
        return place.isAtStart() ? atStart : atEnd;
    if ((atEnd - atStart).Length2() == 0 || touchesCorner(t, place.segment))
        return atStart;
    if (touchesCorner(t, place.segment + 1))
        return atEnd;
    const MbVector3D along = getSegmentVector(*m_route, place.segment);
    if ((atStart * along) * (atEnd * along) < 0)
        return atStart.NormalComponent(along); // the segment shrinks or grows on both sides of it
    return atStart.Length2() < atEnd.Length2() ? atStart : atEnd;
}

// Whether fittings sit one at the other from a place to a corner, without a pipe between.
bool RouteChange::touchesCorner(double t, std::size_t corner) const
{
    const MbContour3D& path = getOldPath();
    if (!m_stretches) {
        m_stretches.emplace();
        for (const std::uint32_t id : m_model->getCarriedIds({getRouteId()}))
            if (const auto* shape = shapeCast<CRouteBasedShape>(m_model->get(id));
                shape && shape->getRoutePlacement() == eRoutePlacement::Attached)
                if (const auto stretch = getRouteStretch(*shape, path))
                    m_stretches->push_back(*stretch);
    }
    const double place = path.CalculateLength(path.GetTMin(), t);
    RouteStretch row{place, place};
    const auto isNext = [&](const RouteStretch& other) {
        return (other.first < row.first || other.last > row.last) && other.last > row.first - c_leastPipe &&
               other.first < row.last + c_leastPipe;
    };
    for (auto next = std::ranges::find_if(*m_stretches, isNext); next != m_stretches->end();
         next = std::ranges::find_if(*m_stretches, isNext))
        row = {std::min(row.first, next->first), std::max(row.last, next->last)};
    const double length = path.CalculateLength(path.GetTMin(), double(corner));
    return row.first < length + c_leastPipe && row.last > length - c_leastPipe;
}

// To a path with other corners: from a corner to the next of these, from anywhere else to the next piece that runs the
// same way, if there is one.
MbVector3D RouteChange::findMoveToPath(double t) const
{
    const MbContour3D& path = *m_path.curve;
    const MbCartPoint3D point = getOldPath().PointOn(t);
    const PathPlace place = getPathPlace(*m_route, t);
    const MbVector3D along = getSegmentVector(*m_route, place.segment);
    const bool isCorner = (place.isAtStart() && place.segment > 0) ||
                          (place.isAtEnd() && place.segment + 1 < getOldPath().GetSegmentsCount());
    std::vector<MbCartPoint3D> places;
    for (std::size_t i = 0; i < path.GetSegmentsCount(); ++i) {
        const MbCurve3D& piece = *path.GetSegment(i);
        if (isCorner && i > 0)
            places.push_back(piece.GetLimitPoint(1));
        if (!isCorner && piece.GetLimitTangent(1).Colinear(along, linked::c_parallel))
            places.push_back(piece.PointOn(piece.NearPointProjection(point)));
    }
    if (places.empty())
        places.push_back(path.PointOn(path.NearPointProjection(point)));
    // A piece beside it comes before the end of a nearer one.
    const auto isElsewhere = [&](const MbCartPoint3D& p) {
        return std::abs((p - point) * along) > c_onRoute * along.Length();
    };
    if (!isCorner && !std::ranges::all_of(places, isElsewhere))
        std::erase_if(places, isElsewhere);
    return getMove(
        point, *std::ranges::min_element(places, {}, [&](const MbCartPoint3D& p) { return point.DistanceToPoint(p); }));
}

RouteChange makeRigidChange(const CMepRoute& route, const MbVector3D& move, const IObjectProvider& model)
{
    const SPtr<MbContour3D> moved = route.getPath()->Duplicate();
    moved->Move(move);
    RoutePath path = route.getRoutePath();
    path.curve = moved;
    return {route, model, path, std::vector(moved->GetSegmentsCount() + 1, move)};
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
        const std::uint32_t id = change.getRouteId();
        moved.push_back(id);
        const std::unique_ptr<IModelObject> route = transaction.get(id)->clone();
        if (static_cast<CMepRoute&>(*route).getPath() == change.getPath().curve)
            continue; // it was drawn anew
        static_cast<CMepRoute&>(*route).setRoutePath(change.getPath());
        if (const auto move = change.getRigidMove())
            transaction.transform(*route, makeMoveMatrix(*move));
        else
            transaction.modify(id, *route);
    }
    return CItemIdSet(moved.begin(), moved.end());
}

} // namespace aec
