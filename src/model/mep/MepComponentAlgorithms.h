#pragma once

#include "kernel/Point.h"
#include "model/core/ItemIdSet.h"

#include <optional>
#include <vector>

class MbContour3D;

// Questions about the network of routes and the objects at which they end. Ids that the provider doesn't know count for
// nothing, and routes may run in rings.
namespace aec {

class IModelObject;
class IObjectProvider;

// Equipment, fixtures, electrical devices and route points.
bool isRouteTerminalKind(const IModelObject& object);
CItemIdSet filterPlacedTerminals(const CItemIdSet& ids, const IObjectProvider& provider); // all but electrical devices
CItemIdSet filterElectricalObjects(const CItemIdSet& ids, const IObjectProvider& provider);
CItemIdSet filterRouteTerminals(const CItemIdSet& ids, const IObjectProvider& provider);

CItemIdSet collectTerminalRouteIds(const CItemIdSet& ids, const IObjectProvider& provider); // that end at the objects
CItemIdSet collectRouteWithChildren(std::uint32_t routeId, const IObjectProvider& provider);
CItemIdSet collectAttachedRoutes(const CItemIdSet& ids, const IObjectProvider& provider); // with all that branch off

// All that hangs together by routes.
struct MepNetwork
{
    CItemIdSet terminals;
    CItemIdSet routes;
    bool hasFreeEnds = false;
};
MepNetwork collectNetwork(std::uint32_t startId, const IObjectProvider& provider);
CItemIdSet collectConnectedTerminals(std::uint32_t startId, const IObjectProvider& provider); // the start included

// The route among these that ends at a port of an object.
std::optional<std::uint32_t> findRouteByEnd(std::uint32_t itemId, std::uint64_t pointIndex, const CItemIdSet& routeIds,
                                            const IObjectProvider& provider);

// The walls, slabs, columns and beams that objects are mounted on.
CItemIdSet collectHostElements(const CItemIdSet& ids, const IObjectProvider& provider);
// Those that are mounted on nothing, or on something else, too.
CItemIdSet filterNotHostedWithin(const CItemIdSet& ids, const CItemIdSet& hostIds, const IObjectProvider& provider);

// Where, in plan, the vertical pieces of a path pass a height. Those that only touch it don't.
std::vector<MbCartPoint> getVerticalCrossingPoints(const MbContour3D* path, double z);

} // namespace aec
