/*
 * Seats shapes on routes and fits the flow segments to them. Placing picks a candidate by the
 * stored index; refreshing goes the other way and finds the index from the placement, so both
 * depend on the order in which getPlacementCandidates lists its results. Splitting starts from the
 * route ids stored in the shape, so these must be set before.
 */
#include "model/mep/RouteBasedShapeOperations.h"

#include "base/Assertion.h"
#include "model/mep/FlowSegmentRelations.h"
#include "model/mep/MepRouteFinder.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteBasedShapePlacer.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RoutePipes.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ValidationResult.h"

namespace aec {

bool placeOnRoutes(CRouteBasedShape& shape, const MbCartPoint3D& point, const CMepRouteFinder& routes,
                   const IObjectProvider& provider)
{
    const std::uint32_t routeId = routes.findRouteIdByPoint(shape.getSystemTypeGroup(), point);
    const std::vector<RoutePlacementCandidate> candidates = getPlacementCandidates(point, shape, routeId, provider);
    if (candidates.empty()) {
        MbPlacement3D placement = shape.getPlacement();
        placement.SetOrigin(point);
        shape.setPlacement(placement);
        shape.setRoutes({}, eRoutePlacement::None);
        return false;
    }
    // The index may run past the list: 5 among 3 candidates picks number 2. The empty list has to
    // be handled earlier, as a remainder by zero is undefined.
    const RoutePlacementCandidate& chosen = candidates[shape.getPlacementIndex() % candidates.size()];
    shape.setPlacement(chosen.placement);
    shape.setRoutes(chosen.routeIds, eRoutePlacement::Attached);
    return true;
}

void refreshPlacementIndex(CRouteBasedShape& shape, const IObjectProvider& provider)
{
    if (shape.getRoutePlacement() != eRoutePlacement::Attached)
        return;
    const MbCartPoint3D point = shape.getPlacement().GetOrigin();
    // Only the routes that the shape already knows are searched, so a foreign route through the
    // same point can't become the starting one.
    const CMepRouteFinder routes(provider, shape.getRouteIds());
    const std::uint32_t routeId = routes.findRouteIdByPoint(shape.getSystemTypeGroup(), point);
    const std::vector<RoutePlacementCandidate> candidates = getPlacementCandidates(point, shape, routeId, provider);
    const auto present = std::ranges::find(candidates, shape.getPlacement(), &RoutePlacementCandidate::placement);
    // Without a match the old index and routes stay.
    if (present == candidates.end())
        return;
    shape.setPlacementIndex(std::uint64_t(present - candidates.begin()));
    shape.setRoutes(present->routeIds, shape.getRoutePlacement());
}

void splitFlowSegmentsAtShape(std::uint32_t shapeId, ITransaction& transaction)
{
    const auto* shape = shapeCast<CRouteBasedShape>(transaction.get(shapeId));
    AEC_ASSERT(shape);
    const CRouteContents contents(transaction, shape->getRouteIds());
    for (const std::uint32_t routeId : shape->getRouteIds()) {
        const std::vector<RouteSeat> seats = getRouteSeats(routeId, contents, {shapeId});
        std::vector<RouteSeat> before = seats;
        // The two lists differ by this shape alone, so fitPipes gets the seats without it and with
        // it.
        std::erase_if(before, [&](const RouteSeat& seat) { return seat.itemId == shapeId; });
        fitPipes(routeId, before, seats, contents.getFlowSegments({routeId}), transaction);
    }
    // Done once all routes are fitted: of the phantoms, those that the validation reports as
    // invalid are removed.
    const CItemIdSet phantoms = transaction.getAllIds() - transaction.getNonPhantomIds();
    for (const std::uint32_t id : CFlowSegmentRelations::validate(phantoms, {}, transaction)->getInvalidObjects())
        transaction.remove(id);
}

} // namespace aec
