/*
 * Looks up routes, their ends and the routes that branch off them, and turns a path parameter into
 * a segment and a fraction of it. Lookups by id pass through findRoute, so what follows can use
 * the path and its segments without checking. The tests for the ends of a segment build on
 * getPathPlace.
 */
#include "model/mep/RouteEnds.h"

#include "aecmath/Precise.h"
#include "model/mep/MepRoute.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

const CMepRoute* findRoute(const IObjectProvider& provider, std::uint32_t id)
{
    const auto* route = shapeCast<CMepRoute>(provider.get(id));
    return route && route->getPath() && route->getPath()->GetSegmentsCount() > 0 ? route : nullptr;
}

const RouteTerminal& getRouteTerminal(const CMepRoute& route, RouteEnd end)
{
    return end == RouteEnd::Source ? route.getTerminals().source : route.getTerminals().target;
}

MbCartPoint3D getRouteEndPoint(const CMepRoute& route, RouteEnd end)
{
    // The values of RouteEnd have to match the 1 and 2 that GetLimitPoint takes for start and end.
    return route.getPath()->GetLimitPoint(static_cast<int>(end));
}

std::vector<RouteBranch> getRouteBranches(const CMepRoute& route, const IObjectProvider& provider)
{
    std::vector<RouteBranch> branches;
    // A branch joined here with both ends is listed twice, once for each.
    for (const std::uint32_t id : route.getRouteIds())
        if (const CMepRoute* branch = findRoute(provider, id))
            for (const RouteEnd end : c_routeEnds)
                if (getRouteTerminal(*branch, end).itemId == route.getId())
                    branches.push_back({id, end, route.getPath()->NearPointProjection(getRouteEndPoint(*branch, end))});
    return branches;
}

bool PathPlace::isAtStart() const
{
    return aecmath::ParametricPrecise(fraction) <= 0;
}

bool PathPlace::isAtEnd() const
{
    return aecmath::ParametricPrecise(fraction) >= 1;
}

PathPlace getPathPlace(const CMepRoute& route, double t)
{
    const auto [segment, parameter] = route.getPath()->FindSegment(t);
    const MbCurve3D& curve = *route.getPath()->GetSegment(segment);
    // On a segment with parameters from 0 to 4, a parameter of 1 gives the fraction 0.25.
    return {segment, (parameter - curve.GetTMin()) / (curve.GetTMax() - curve.GetTMin())};
}

MbVector3D getSegmentVector(const CMepRoute& route, std::size_t segment)
{
    const MbCurve3D& curve = *route.getPath()->GetSegment(segment);
    return curve.GetLimitPoint(2) - curve.GetLimitPoint(1);
}

const MbCurve3D* findSegmentUnderEnd(const CMepRoute& route, RouteEnd end, const IObjectProvider& provider)
{
    const CMepRoute* parent = findRoute(provider, getRouteTerminal(route, end).itemId);
    if (!parent)
        return nullptr;
    const PathPlace place = getPathPlace(*parent, parent->getPath()->NearPointProjection(getRouteEndPoint(route, end)));
    // An end can slide only within a segment; at a corner or an end of the parent, or on a segment
    // without length, the answer is null.
    const bool slides = !place.isAtStart() && !place.isAtEnd() && !getSegmentVector(*parent, place.segment).IsZero();
    return slides ? parent->getPath()->GetSegment(place.segment).get() : nullptr;
}

} // namespace aec
