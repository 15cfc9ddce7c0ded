#pragma once

#include "kernel/Point3D.h"

#include <cstdint>
#include <vector>

namespace aec {

class IObjectProvider;

// A straight piece of a route. It leads away from where the search came onto its route.
struct RouteSegment
{
    MbCartPoint3D start;
    MbCartPoint3D end;
    std::uint32_t routeId;

    MbVector3D getVector() const { return end - start; }
};

// The pieces round a point of a route that can be reached within a distance along the routes, the nearest first. The
// search goes on where routes branch off or end on others, and past one route point. Each route is measured anew from
// where it is entered, and pieces aren't cut.
std::vector<RouteSegment> getNearbyRouteSegments(const IObjectProvider& provider, std::uint32_t routeId,
                                                 const MbCartPoint3D& point, double distance);

} // namespace aec
