#pragma once

#include "kernel/Placement3D.h"
#include "model/core/ItemIdSet.h"

#include <set>
#include <vector>

namespace aec {

class CRouteBasedShape;
class IObjectProvider;
struct RouteSegment;

// A way for a fitting or an accessory to sit at a point: each port looks along a piece of a route.
struct ShapePlacementCandidate
{
    std::set<std::size_t> segments; // those that hold the ports
    MbPlacement3D placement;
};

// All of them, each placement once. What has no ports lies along any of the segments.
std::vector<ShapePlacementCandidate> computeRouteBasedShapePlacements(const std::vector<MbPlacement3D>& ports,
                                                                      const std::vector<RouteSegment>& segments,
                                                                      const MbCartPoint3D& point);

struct RoutePlacementCandidate
{
    CItemIdSet routeIds;
    MbPlacement3D placement;
};

// The ways for a shape to sit at a point of a route. Empty for a route of another kind of network. What sits in line on
// a riser faces the run next to it.
std::vector<RoutePlacementCandidate> getPlacementCandidates(const MbCartPoint3D& point, const CRouteBasedShape& shape,
                                                            std::uint32_t routeId, const IObjectProvider& provider);

} // namespace aec
