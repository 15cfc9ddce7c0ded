/*
 * Moves route components by a vector while their routes stay where they are. Components that
 * belong to one of the caller's own routes are sorted out first. Shapes are then moved one by one,
 * onto a route if one can be found and otherwise freely. Segments follow: their targets are all
 * worked out before the first is changed, and each is set between two items of the route it meets,
 * or beside all routes.
 */
#include "model/activities/RouteComponentsMover.h"

#include "kernel/Matrix3D.h"
#include "model/activities/MepRouteFinder.h"
#include "model/core/ObjectSet.h"
#include "model/mep/FlowSegmentAxis.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteBasedShapeOperations.h"
#include "model/mep/RouteContents.h"
#include "model/storage/ITransaction.h"

namespace aec {

namespace {

// Works on a clone and hands that to the transaction. Placing on a route is tried first, except
// for shapes that are free; the plain shift below is for those that found no route.
void moveShape(const CRouteBasedShape& shape, const MbVector3D& by, const CMepRouteFinder& routes,
               ITransaction& transaction)
{
    const std::unique_ptr<IModelObject> copy = shape.clone();
    auto& moved = static_cast<CRouteBasedShape&>(*copy);
    const eRoutePlacement before = shape.getRoutePlacement();
    refreshPlacementIndex(moved, transaction);
    if (before != eRoutePlacement::Free &&
        placeOnRoutes(moved, shape.getPlacement().GetOrigin() + by, routes, transaction))
        return transaction.modify(shape.getId(), moved);

    MbPlacement3D placement = shape.getPlacement();
    placement.Move(by);
    moved.setPlacement(placement);
    if (before == eRoutePlacement::Attached)
        return transaction.modify(shape.getId(), moved);
    // A shape that wasn't attached gets the routes and the kind of placement of the original
    // again, whatever the attempt above did to them.
    moved.setRoutes(shape.getRouteIds(), before);
    MbMatrix3D matrix;
    matrix.Move(by);
    transaction.transform(moved, matrix);
}

// Where the middle of a segment comes to lie.
struct SegmentTarget
{
    const CFlowSegment* segment;
    MbCartPoint3D point;
    std::uint32_t routeId; // ReservedItemId::ItemNoName beside all routes
};

// Computes every target while all segments are still unchanged, so no result depends on the order
// of the segments.
std::vector<SegmentTarget> findTargets(const std::vector<const CFlowSegment*>& segments, const MbVector3D& by,
                                       const CMepRouteFinder& routes, const IObjectProvider& provider)
{
    std::vector<SegmentTarget> targets;
    for (const CFlowSegment* segment : segments) {
        const auto centre = segment->hasPosition() ? getFlowSegmentCenter(*segment, provider) : std::nullopt;
        if (!centre)
            continue; // its route is gone
        const auto group = static_cast<eSystemTypeGroup>(segment->getSegmentKind());
        // The route is sought at the shifted middle and within the segment's own group. A middle
        // at (1000, 0, 2800) moved by (0, 500, 0) is looked up at (1000, 500, 2800).
        targets.push_back({segment, *centre + by, routes.findRouteIdByPoint(group, *centre + by)});
    }
    return targets;
}

void moveSegments(const std::vector<SegmentTarget>& targets, ITransaction& transaction)
{
    CItemIdSet routeIds;
    for (const SegmentTarget& target : targets)
        routeIds.insert(target.routeId);
    // Built once for all target routes, as several segments may come onto the same one.
    const CRouteContents contents(transaction, routeIds); // with the shapes where they are now
    for (const auto& [segment, point, routeId] : targets) {
        const std::unique_ptr<IModelObject> copy = segment->clone();
        auto& moved = static_cast<CFlowSegment&>(*copy);
        if (routeId == ReservedItemId::ItemNoName) {
            moved.setDummyPosition(point);
        } else {
            // The segment stores no point on a route, only the two items that its new middle lies
            // between.
            const auto [start, end] = getAdjacentRouteItems(routeId, point, contents);
            moved.setRoutedPosition(routeId, start, end);
        }
        // A pipe pushed along its route may end up between the same two items; then nothing is
        // written.
        if (!moved.isEqual(*segment))
            transaction.modify(segment->getId(), moved);
    }
}

} // namespace

void moveRouteComponents(const CItemIdSet& ids, const CItemIdSet& ownRouteIds, const MbVector3D& by,
                         ITransaction& transaction)
{
    std::vector<const CRouteBasedShape*> shapes;
    // Only an attached shape can stay behind with its route. One with another placement is moved
    // even if it names an own route.
    for (const IModelObject* object : filterByTypes(transaction, ids, {CRouteBasedShape::c_typeCode}))
        if (const auto* shape = shapeCast<CRouteBasedShape>(object);
            shape->getRoutePlacement() != eRoutePlacement::Attached || !shape->getRouteIds().intersects(ownRouteIds))
            shapes.push_back(shape);
    std::vector<const CFlowSegment*> segments;
    for (const IModelObject* object : filterByTypes(transaction, ids, {CFlowSegment::c_typeCode}))
        if (const auto* segment = shapeCast<CFlowSegment>(object);
            !segment->isRouted() || !ownRouteIds.has(segment->getRouteId()))
            segments.push_back(segment);
    if ((shapes.empty() && segments.empty()) || by.Length2() == 0)
        return;

    // Own routes and phantoms are no targets, so nothing can be placed on them.
    CItemIdSet routeIds;
    for (const std::uint32_t id : transaction.getIdsByType(CMepRoute::c_typeCode))
        if (!ownRouteIds.has(id) && !transaction.isPhantom(id))
            routeIds.insert(id);
    const CMepRouteFinder routes(transaction, routeIds);
    // Shapes go first, because the segments look for their neighbours among the shapes at their
    // new places.
    for (const CRouteBasedShape* shape : shapes)
        moveShape(*shape, by, routes, transaction);
    moveSegments(findTargets(segments, by, routes, transaction), transaction);
}

} // namespace aec
