#pragma once

#include "kernel/Point3D.h"

#include <cstdint>
#include <vector>

class MbCurve3D;

// How the ends of routes are joined to each other. Every function takes a damaged model: what is gone joins nothing.
namespace aec {

class CMepRoute;
class IObjectProvider;
struct RouteTerminal;

enum class RouteEnd
{
    Source = 1, // numbered as the limit points of the path
    Target = 2
};
inline constexpr RouteEnd c_routeEnds[] = {RouteEnd::Source, RouteEnd::Target};

constexpr RouteEnd getOtherEnd(RouteEnd end)
{
    return end == RouteEnd::Source ? RouteEnd::Target : RouteEnd::Source;
}

// Null for an id that names no route, or one without a path.
const CMepRoute* findRoute(const IObjectProvider& provider, std::uint32_t id);

const RouteTerminal& getRouteTerminal(const CMepRoute& route, RouteEnd end);
MbCartPoint3D getRouteEndPoint(const CMepRoute& route, RouteEnd end);

// The end of another route that lies on this one.
struct RouteBranch
{
    std::uint32_t routeId;
    RouteEnd end;
    double t; // on the path of this one
};

// In the order of their ids. A bypass has both its ends here.
std::vector<RouteBranch> getRouteBranches(const CMepRoute& route, const IObjectProvider& provider);

// The segment of a path that holds a parameter, and where on it: 0..1.
struct PathPlace
{
    std::size_t segment;
    double fraction;

    bool isAtStart() const;
    bool isAtEnd() const;
};
PathPlace getPathPlace(const CMepRoute& route, double t);
MbVector3D getSegmentVector(const CMepRoute& route, std::size_t segment); // from its start to its end

// The segment of another route on which an end lies and may slide. Null at a corner, where it is held.
const MbCurve3D* findSegmentUnderEnd(const CMepRoute& route, RouteEnd end, const IObjectProvider& provider);

} // namespace aec
