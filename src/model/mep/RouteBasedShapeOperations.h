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

// Cuts the pipes, ducts and cables that run through a fitting or an accessory, so that they end at it. The ignored
// shapes don't sit on their routes yet.
void splitFlowSegmentsAtShape(std::uint32_t shapeId, ITransaction& transaction, const CItemIdSet& ignoredIds = {});

// Makes one of the two that end at a fitting or an accessory, before it is taken away. Afterwards, the model before
// that still has it in its place.
void joinFlowSegmentsAtShapes(const CItemIdSet& shapeIds, ITransaction& transaction);
void joinFlowSegmentsAtShapes(const CItemIdSet& shapeIds, const IObjectProvider& before, ITransaction& transaction);

} // namespace aec
