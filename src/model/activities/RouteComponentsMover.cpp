#include "model/activities/RouteComponentsMover.h"

#include "kernel/Matrix3D.h"
#include "model/activities/MepRouteFinder.h"
#include "model/core/ObjectSet.h"
#include "model/mep/FlowSegmentAxis.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteBasedShapeOperations.h"
#include "model/mep/RouteContents.h"
#include "model/storage/ITransaction.h"

namespace aec {

namespace {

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
    moved.setRoutes(shape.getRouteIds(), before);
    MbMatrix3D matrix;
    matrix.Move(by);
    transaction.transform(moved, matrix);
}

void moveSegment(const CFlowSegment& segment, const MbVector3D& by, const CMepRouteFinder& routes,
                 const CRouteContents& contents, ITransaction& transaction)
{
    const auto centre = segment.hasPosition() ? getFlowSegmentCenter(segment, transaction) : std::nullopt;
    if (!centre)
        return; // its route is gone
    const MbCartPoint3D target = *centre + by;
    const auto group = static_cast<eSystemTypeGroup>(segment.getSegmentKind());
    const std::uint32_t routeId = routes.findRouteIdByPoint(group, target);
    const std::unique_ptr<IModelObject> copy = segment.clone();
    auto& moved = static_cast<CFlowSegment&>(*copy);
    if (routeId == ReservedItemId::ItemNoName) {
        moved.setDummyPosition(target);
    } else {
        const auto [start, end] = getAdjacentRouteItems(routeId, target, contents);
        moved.setRoutedPosition(routeId, start, end);
    }
    if (!moved.isEqual(segment))
        transaction.modify(segment.getId(), moved);
}

} // namespace

void moveRouteComponents(const CItemIdSet& ids, const CItemIdSet& ownRouteIds, const MbVector3D& by,
                         ITransaction& transaction)
{
    std::vector<const CRouteBasedShape*> shapes;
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

    const CMepRouteFinder routes(transaction, transaction.getNonPhantomIds() - ownRouteIds);
    for (const CRouteBasedShape* shape : shapes)
        moveShape(*shape, by, routes, transaction);
    if (segments.empty())
        return;
    const CRouteContents contents(transaction); // with the shapes where they are now
    for (const CFlowSegment* segment : segments)
        moveSegment(*segment, by, routes, contents, transaction);
}

} // namespace aec
