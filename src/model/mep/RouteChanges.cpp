#include "model/mep/RouteChanges.h"

#include "aecmath/Curves3D.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/storage/ITransaction.h"

#include <map>

namespace aec {

namespace {

constexpr double c_onRoute = 1e-3;   // mm; ports of real projects lie on their routes as well as this
constexpr double c_leastPipe = 1e-2; // mm; where there was room for a pipe, so much stays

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
    // What a shape takes of a route, from the first of its ports to the last, in mm from the start.
    struct Stretch
    {
        double first;
        double last;
        std::vector<std::size_t> ports; // the numbers of those that lie on it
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

    MbVector3D getMoveOf(const CRouteBasedShape& shape) const
    {
        MbVector3D move;
        for (const std::uint32_t id : shape.getRouteIds()) {
            const auto change = m_changes.find(id);
            const CMepRoute* route = findRoute(m_provider, id);
            if (change == m_changes.end() || !route)
                continue;
            const auto t = aecmath::getCurveT(*route->getPath(), shape.getPlacement().GetOrigin(), {}, c_onRoute);
            if (!t)
                continue;
            const PathPlace place = getPathPlace(*route, *t);
            const MbVector3D& atStart = change->second->cornerMoves[place.segment];
            const MbVector3D& atEnd = change->second->cornerMoves[place.segment + 1];
            if (place.isAtStart() || place.isAtEnd())
                return place.isAtStart() ? atStart : atEnd;
            move = atStart.Length2() < atEnd.Length2() ? atStart : atEnd;
        }
        return move;
    }

    static std::optional<Stretch> getStretch(const CRouteBasedShape& shape, const MbCurve3D& path,
                                             const MbVector3D& move)
    {
        const auto t = aecmath::getCurveT(path, shape.getPlacement().GetOrigin() + move, {}, c_onRoute);
        if (!t)
            return std::nullopt;
        const auto getLength = [&](double end) { return path.CalculateLength(path.GetTMin(), end); };
        Stretch stretch{getLength(*t), getLength(*t), {}};
        const MbMatrix3D matrix = shape.getMatrix();
        for (std::size_t i = 0; const MbPlacement3D& port : getConnectorPlacements(&shape)) {
            if (const auto at = aecmath::getCurveT(path, port.GetOrigin() * matrix + move, t, c_onRoute)) {
                stretch.first = std::min(stretch.first, getLength(*at));
                stretch.last = std::max(stretch.last, getLength(*at));
                stretch.ports.push_back(i);
            }
            ++i;
        }
        return stretch;
    }

    bool keepTheirPlaces(std::uint32_t routeId) const
    {
        const CMepRoute* route = findRoute(m_provider, routeId);
        if (!route)
            return true;
        const auto change = m_changes.find(routeId);
        const MbCurve3D& before = *route->getPath();
        const MbCurve3D& after = change == m_changes.end() ? before : *change->second->path.curve;
        const MbVector3D move = change == m_changes.end() ? MbVector3D() : change->second->cornerMoves.front();

        std::vector<std::pair<Stretch, Stretch>> stretches;
        bool movesWhole = change == m_changes.end() || change->second->isRigid();
        const CItemIdSet shapes = getShapesOn({routeId});
        for (const std::uint32_t id : shapes) {
            const auto own = m_moves.find(id);
            movesWhole &= ((own == m_moves.end() ? MbVector3D() : own->second) - move).Length2() == 0;
        }
        if (movesWhole)
            return true;
        for (const std::uint32_t id : shapes) {
            const auto old = getStretch(getShape(id), before, {});
            if (!old)
                continue;
            const auto own = m_moves.find(id);
            const auto now = getStretch(getShape(id), after, own == m_moves.end() ? MbVector3D() : own->second);
            if (!now || !std::ranges::includes(now->ports, old->ports))
                return false;
            stretches.emplace_back(*old, *now);
        }
        std::ranges::sort(stretches, {}, [](const auto& stretch) { return stretch.first.first; });
        const auto addEnd = [&](auto place, double was, double is) {
            stretches.insert(place, {Stretch{was, was, {}}, Stretch{is, is, {}}});
        };
        addEnd(stretches.begin(), 0, 0);
        addEnd(stretches.end(), before.GetMetricLength(), after.GetMetricLength());
        for (std::size_t i = 1; i < stretches.size(); ++i) {
            const auto getGap = [&](auto side) { return (stretches[i].*side).first - (stretches[i - 1].*side).last; };
            using Pair = std::pair<Stretch, Stretch>;
            const double was = getGap(&Pair::first), is = getGap(&Pair::second);
            if (was > c_leastPipe ? is <= c_leastPipe : is < was - c_onRoute)
                return false;
        }
        return true;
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

} // namespace

bool RouteChange::isRigid() const
{
    return std::ranges::all_of(cornerMoves, [&](const MbVector3D& move) {
        return move.x == cornerMoves[0].x && move.y == cornerMoves[0].y && move.z == cornerMoves[0].z;
    });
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
