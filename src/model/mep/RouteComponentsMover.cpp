/*
 * Moves components by one vector, and looks for a route at each new place. findTarget does that
 * search for shapes and pipes alike. moveRouteComponents first tries to pull whole runs aside; if
 * that changes routes, it starts again with what is left, and otherwise the shapes and then the
 * pipes move one by one. The targets of the pipes are found before the shapes move, while the room
 * for pipes is judged afterwards.
 */
#include "model/mep/RouteComponentsMover.h"

#include "aecmath/Curves3D.h"
#include "aecmath/Precise.h"
#include "kernel/Matrix3D.h"
#include "model/mep/FlowSegmentAxis.h"
#include "model/mep/MepRoute.h"
#include "model/mep/MepRouteFinder.h"
#include "model/mep/MovesWithRoutes.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteBasedShapeOperations.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"

#include <set>

namespace aec {

namespace {

// Where a move leads what lies on routes.
struct Target
{
    MbCartPoint3D point;
    std::uint32_t routeId; // ReservedItemId::ItemNoName beside all routes
};

// Drains fall a little, and moves in plan don't: they lead on along the own route.
Target findTarget(const MbCartPoint3D& point, const MbVector3D& by, eSystemTypeGroup group,
                  const CItemIdSet& ownRouteIds, const CMepRouteFinder& routes, const IObjectProvider& provider)
{
    const MbCartPoint3D target = point + by;
    const std::uint32_t routeId = routes.findRouteIdByPoint(group, target);
    // The height may differ by as much as a sloping route falls over the length of the move: if
    // the sine were 0.02, a move of 1000 would allow 20. Here ownRouteIds are the routes of the
    // component itself.
    const double greatestFall = by.Length() * aecmath::Constants::ROUTE_PORT_ANGLE_PRECISION_SIN;
    if (routeId == ReservedItemId::ItemNoName)
        for (const std::uint32_t id : ownRouteIds)
            if (const CMepRoute* route = findRoute(provider, id))
                if (const auto found = findOnRouteInPlan(*route->getPath(), target, greatestFall))
                    return {*found, id};
    return {target, routeId};
}

// Onto the routes at its new place, or off all routes.
void moveShape(const CRouteBasedShape& shape, const MbVector3D& by, const CMepRouteFinder& routes,
               ITransaction& transaction)
{
    const std::unique_ptr<IModelObject> copy = shape.clone();
    auto& moved = static_cast<CRouteBasedShape&>(*copy);
    const eRoutePlacement before = shape.getRoutePlacement();
    refreshPlacementIndex(moved, transaction);
    const Target target = findTarget(shape.getPlacement().GetOrigin(), by, shape.getSystemTypeGroup(),
                                     shape.getRouteIds(), routes, transaction);
    // A free shape isn't put onto routes, even where one passes.
    if (before != eRoutePlacement::Free && placeOnRoutes(moved, target.point, routes, transaction))
        return transaction.modify(shape.getId(), moved);

    // Starts from the shape's own placement, whatever the attempt above has left in the copy.
    MbPlacement3D placement = shape.getPlacement();
    placement.Move(by);
    moved.setPlacement(placement);
    if (before == eRoutePlacement::Attached)
        return transaction.modify(shape.getId(), moved);
    // A shape that wasn't attached keeps its routes and its kind of placement, and only shifts.
    moved.setRoutes(shape.getRouteIds(), before);
    MbMatrix3D matrix;
    matrix.Move(by);
    transaction.transform(moved, matrix);
}

struct SegmentTarget
{
    // Points at the provider's object, and is read again after the shapes have moved.
    const CFlowSegment* segment;
    Target middle;
};

std::vector<SegmentTarget> findTargets(const CItemIdSet& ids, const MbVector3D& by, const CMepRouteFinder& routes,
                                       const IObjectProvider& provider)
{
    std::vector<SegmentTarget> targets;
    for (const std::uint32_t id : ids) {
        const auto* segment = shapeCast<CFlowSegment>(provider.get(id));
        const auto centre = segment && segment->hasPosition() ? getFlowSegmentCenter(*segment, provider) : std::nullopt;
        if (!centre)
            continue; // it is gone, or its route
        targets.push_back({segment, findTarget(*centre, by, segment->getSystemTypeGroup(), segment->getCarrierIds(),
                                               routes, provider)});
    }
    return targets;
}

void moveSegments(const std::vector<SegmentTarget>& targets, ITransaction& transaction)
{
    CItemIdSet routeIds;
    for (const SegmentTarget& target : targets)
        routeIds.insert(target.middle.routeId);
    const CRouteContents contents(transaction, routeIds); // with the shapes where they are now
    // The contents don't list pipes that this loop puts onto a route, so their places are noted
    // here as route, start item and end item.
    std::set<std::tuple<std::uint32_t, std::uint32_t, std::uint32_t>> taken;
    for (const auto& [segment, middle] : targets) {
        const auto& [point, routeId] = middle;
        if (segment->isRouted() && routeId == ReservedItemId::ItemNoName)
            continue; // its route holds it, and nowhere else is one
        const std::uint32_t id = segment->getId();
        const std::unique_ptr<IModelObject> copy = segment->clone();
        auto& moved = static_cast<CFlowSegment&>(*copy);
        if (routeId == ReservedItemId::ItemNoName) {
            moved.setDummyPosition(point);
        } else {
            const auto [start, end] = getAdjacentRouteItems(routeId, point, contents);
            moved.setRoutedPosition(routeId, start, end);
            const CItemIdSet others = contents.getFlowSegmentsBetween(routeId, start, end) - CItemIdSet{id};
            // The claim comes last, so a pipe that fails the other tests takes no place. If two
            // pipes land between items 7 and 8 of route 3, the first claims (3, 7, 8) and the
            // second stays where it was.
            if (!getRoutedFlowSegmentAxis(moved, transaction).curve || !others.empty() ||
                !taken.emplace(routeId, start, end).second)
                continue; // it has no room, or another one lies there
        }
        if (!moved.isEqual(*segment))
            transaction.modify(id, moved);
    }
}

// The runs on which the middles of routes lie, and those of pipes that would come off their routes.
std::set<RouteRun> findPulledRuns(const CItemIdSet& routeIds, const std::vector<SegmentTarget>& segments,
                                  const MbVector3D& by, const IObjectProvider& provider)
{
    // A set, so several pipes on one run pull it once.
    std::set<RouteRun> runs;
    const auto add = [&](std::uint32_t routeId, const MbCartPoint3D& point) {
        const CMepRoute* route = findRoute(provider, routeId);
        if (const auto t = route ? findOnRoute(*route->getPath(), point) : std::nullopt)
            runs.insert({routeId, getPathPlace(*route, *t).segment});
    };
    for (const std::uint32_t id : routeIds)
        if (const CMepRoute* route = findRoute(provider, id))
            add(id, aecmath::getMiddlePoint(*route->getPath()));
    // A target without a route is the old centre plus the move, so taking the move off again gives
    // the centre.
    for (const auto& [segment, middle] : segments)
        if (segment->isRouted() && middle.routeId == ReservedItemId::ItemNoName)
            add(segment->getRouteId(), middle.point - by);
    return runs;
}

bool isHeld(const IModelObject& component, const CItemIdSet& routeIds)
{
    // Pipes and attached shapes go by their carriers; a shape placed in another way isn't held,
    // even on one of these routes.
    const auto* shape = shapeCast<CRouteBasedShape>(&component);
    return (!shape || shape->getRoutePlacement() == eRoutePlacement::Attached) &&
           component.getCarrierIds().intersects(routeIds);
}

} // namespace

CItemIdSet moveRouteComponents(const CItemIdSet& ids, const CItemIdSet& ownRouteIds, const MbVector3D& by,
                               ITransaction& transaction)
{
    std::vector<const CRouteBasedShape*> shapes;
    CItemIdSet segmentIds;
    for (const IModelObject* object :
         filterByTypes(transaction, ids, {CRouteBasedShape::c_typeCode, CFlowSegment::c_typeCode}))
        if (isHeld(*object, ownRouteIds))
            continue;
        else if (const auto* shape = shapeCast<CRouteBasedShape>(object))
            shapes.push_back(shape);
        else
            segmentIds.insert(object->getId());
    const CItemIdSet heldRouteIds = filterByTypes(transaction, ids, {CMepRoute::c_typeCode}).getIds();
    if ((shapes.empty() && segmentIds.empty() && heldRouteIds.empty()) || by.Length2() == 0)
        return {};

    CItemIdSet routeIds;
    // Held routes and phantoms are kept from the finder, so nothing is led onto them by it.
    for (const std::uint32_t id : transaction.getIdsByType(CMepRoute::c_typeCode))
        if (!ownRouteIds.has(id) && !transaction.isPhantom(id))
            routeIds.insert(id);
    const CMepRouteFinder routes(transaction, routeIds);
    // The centre of a pipe depends on the items at its ends, so it is taken before moveShape
    // shifts these.
    const auto targets = findTargets(segmentIds, by, routes, transaction);
    // The pulled ids leave the ids to move and join the held routes, so what came along isn't
    // moved twice. If changeRoutes refuses, it has written nothing, and the shapes and targets
    // found above still hold for the steps below.
    if (const auto changes = pullRuns(findPulledRuns(heldRouteIds, targets, by, transaction), by, transaction))
        if (const auto pulled = changeRoutes(*changes, transaction); pulled && !pulled->empty())
            return *pulled | moveRouteComponents(ids - *pulled, ownRouteIds | *pulled, by, transaction);

    // Shapes go first, as moveSegments reads the stops on the routes from where they are then.
    for (const CRouteBasedShape* shape : shapes)
        moveShape(*shape, by, routes, transaction);
    moveSegments(targets, transaction);
    return {};
}

} // namespace aec
