/*
 * Walks the network of routes depth first from one point and collects the straight pieces in
 * reach. Each visit projects its entry point onto a path, finds how far the distance reaches both
 * ways, and goes on through the ends and branches in that stretch. The visited ids and the pieces
 * are shared by all the visits, and the pieces are sorted once the walk is over.
 */
#include "model/mep/NearbyRouteSegmentsGetter.h"

#include "aecmath/Precise.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteEnds.h"
#include "model/mep/RoutePoint.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

class CSearch
{
public:
    CSearch(const IObjectProvider& provider, double distance) : m_provider(provider), m_distance(distance) {}

    void visit(std::uint32_t routeId, const MbCartPoint3D& point, bool mayCrossRoutePoint)
    {
        const CMepRoute* route = findRoute(m_provider, routeId);
        // Routes can lead back to each other, so the visited ids end the recursion. A route met
        // again is skipped, even if the new entry would reach further along it.
        if (!route || !m_visited.insert(routeId).second)
            return;
        const MbContour3D& path = *route->getPath();
        const double t = path.NearPointProjection(point);
        const double start = goAlong(path, t, -1), end = goAlong(path, t, 1);
        // Strict, while goAlong accepts equality: with a distance of 500 and an end exactly 500
        // away, the path is taken up to that end, but nothing beyond it is entered.
        if (m_distance > path.CalculateLength(path.GetTMin(), t))
            visitTerminal(*route, RouteEnd::Source, mayCrossRoutePoint);
        if (m_distance > path.CalculateLength(t, path.GetTMax()))
            visitTerminal(*route, RouteEnd::Target, mayCrossRoutePoint);
        addSegments(*route, t, start, end);
        for (const RouteBranch& branch : getRouteBranches(*route, m_provider))
            if (start <= branch.t && branch.t <= end)
                visit(branch.routeId, getRouteEndPoint(*findRoute(m_provider, branch.routeId), branch.end),
                      mayCrossRoutePoint);
    }

    std::vector<RouteSegment> takeSegments() { return std::move(m_segments); }

private:
    double goAlong(const MbContour3D& path, double t, int sense) const
    {
        const double end = sense < 0 ? path.GetTMin() : path.GetTMax();
        if (m_distance >= path.CalculateLength(std::min(t, end), std::max(t, end)))
            return end;
        path.DistanceAlong(t, m_distance, sense);
        return t;
    }

    void visitTerminal(const CMepRoute& route, RouteEnd end, bool mayCrossRoutePoint)
    {
        const std::uint32_t id = getRouteTerminal(route, end).itemId;
        const auto* point = shapeCast<CRoutePoint>(m_provider.get(id));
        if (!point)
            return visit(id, getRouteEndPoint(route, end), mayCrossRoutePoint);
        CItemIdSet others = point->getRouteIds();
        others.erase(route.getId());
        // Passing false makes the next route point on this way stop the walk. Just the first of
        // the other routes is entered.
        if (mayCrossRoutePoint && !others.empty())
            visit(*others.begin(), getRouteEndPoint(route, end), false);
    }

    void addSegments(const CMepRoute& route, double t, double start, double end)
    {
        const MbContour3D& path = *route.getPath();
        const auto add = [&](const MbCartPoint3D& from, const MbCartPoint3D& to) {
            if (!from.IsSame(to))
                m_segments.push_back({from, to, route.getId()});
        };
        // The segment that holds t is split there into two pieces that both lead away. With t in
        // segment 1 of 0 to 2, segment 0 is given from its end back to its start, and segment 2
        // from start to end.
        const std::size_t here = path.FindSegment(t).first;
        for (std::size_t i = path.FindSegment(start).first; i <= path.FindSegment(end).first; ++i) {
            const MbCartPoint3D from = path.GetSegment(i)->GetLimitPoint(1), to = path.GetSegment(i)->GetLimitPoint(2);
            if (i == here) {
                add(path.PointOn(t), from);
                add(path.PointOn(t), to);
            } else {
                add(i < here ? to : from, i < here ? from : to);
            }
        }
    }

    const IObjectProvider& m_provider;
    double m_distance;
    CItemIdSet m_visited;
    std::vector<RouteSegment> m_segments;
};

} // namespace

std::vector<RouteSegment> getNearbyRouteSegments(const IObjectProvider& provider, std::uint32_t routeId,
                                                 const MbCartPoint3D& point, double distance)
{
    CSearch search(provider, distance);
    search.visit(routeId, point, true);
    std::vector<RouteSegment> segments = search.takeSegments();
    // The distance is the straight one from the point, not the length along the routes. Ties go by
    // route id, then by the order of discovery, which the stable sort keeps.
    std::ranges::stable_sort(segments, {}, [&](const RouteSegment& segment) {
        const double nearest = std::min(point.DistanceToPoint(segment.start), point.DistanceToPoint(segment.end));
        // Rounded, so that noise decides nothing.
        return std::pair(std::round(nearest / aecmath::MetricPrecise::epsilon()), segment.routeId);
    });
    return segments;
}

} // namespace aec
