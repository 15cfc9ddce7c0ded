#pragma once

#include "kernel/Point3D.h"
#include "model/core/ItemIdSet.h"

namespace aec {

class CMepRouteFinder;
class CRouteBasedShape;
class IObjectProvider;
class ITransaction;

// Puts a shape onto the routes at a point, in the way that its placement index names. Where it fits on none, it comes
// to the point as it stands, without routes, and the answer is false.
bool placeOnRoutes(CRouteBasedShape& shape, const MbCartPoint3D& point, const CMepRouteFinder& routes,
                   const IObjectProvider& provider);

// Finds the index again for a shape that sits on its routes, after these have changed.
void refreshPlacementIndex(CRouteBasedShape& shape, const IObjectProvider& provider);

// Cuts the pipes, ducts and cables that run through a fitting or an accessory, so that they end at it.
void splitFlowSegmentsAtShape(std::uint32_t shapeId, ITransaction& transaction);

} // namespace aec
