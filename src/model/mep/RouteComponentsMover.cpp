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
#include "model/mep/RouteSeats.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"

#include <set>

namespace aec {

namespace {

// A fitting or an accessory on its way to a new place.
struct ShapeMove
{
    const CRouteBasedShape* shape;
    std::unique_ptr<IModelObject> copy;
    bool isRigid = false;

    CRouteBasedShape& getMoved() const { return static_cast<CRouteBasedShape&>(*copy); }
};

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
    const double greatestFall = by.Length() * aecmath::Constants::ROUTE_PORT_ANGLE_PRECISION_SIN;
    if (routeId == ReservedItemId::ItemNoName)
        for (const std::uint32_t id : ownRouteIds)
            if (const CMepRoute* route = findRoute(provider, id))
                if (const auto found = findOnRouteInPlan(*route->getPath(), target, greatestFall))
                    return {*found, id};
    return {target, routeId};
}

ShapeMove makeMove(const CRouteBasedShape& shape, const MbVector3D& by, const CMepRouteFinder& routes,
                   const IObjectProvider& provider)
{
    ShapeMove move{&shape, shape.clone()};
    CRouteBasedShape& moved = move.getMoved();
    const eRoutePlacement before = shape.getRoutePlacement();
    refreshPlacementIndex(moved, provider);
    const Target target = findTarget(shape.getPlacement().GetOrigin(), by, shape.getSystemTypeGroup(),
                                     shape.getRouteIds(), routes, provider);
    if (before != eRoutePlacement::Free && placeOnRoutes(moved, target.point, routes, provider))
        return move;

    MbPlacement3D placement = shape.getPlacement();
    placement.Move(by);
    moved.setPlacement(placement);
    move.isRigid = before != eRoutePlacement::Attached;
    if (move.isRigid)
        moved.setRoutes(shape.getRouteIds(), before);
    return move;
}

CItemIdSet getIds(const std::vector<ShapeMove>& moves)
{
    CItemIdSet ids;
    for (const ShapeMove& move : moves)
        ids.insert(move.shape->getId());
    return ids;
}

// Whether a shape would sit between the others, and on all its routes, not just with a port where two of them meet.
bool hasRoom(const CRouteBasedShape& moved, const CRouteContents& contents, const CItemIdSet& movingIds)
{
    const auto seats = findSeats(moved, contents, movingIds);
    const auto isFree = [](const auto& seat) {
        return std::min(seat.second.roomBefore, seat.second.roomAfter) > -c_onRoute;
    };
    return (seats.size() == moved.getRouteIds().size() || moved.getRoutePlacement() != eRoutePlacement::Attached) &&
           std::ranges::all_of(seats, isFree);
}

void moveShapes(const std::vector<const CRouteBasedShape*>& shapes, const MbVector3D& by, const CMepRouteFinder& routes,
                ITransaction& transaction)
{
    std::vector<ShapeMove> moves;
    CItemIdSet routeIds;
    for (const CRouteBasedShape* shape : shapes) {
        const MbCartPoint3D& point = shape->getPlacement().GetOrigin();
        const CItemIdSet joined = routes.findRouteIdsByPoint(shape->getSystemTypeGroup(), point);
        if (joined.intersection(shape->getRouteIds()).size() > 1)
            continue; // a branch would hang in the air
        moves.push_back(makeMove(*shape, by, routes, transaction));
        routeIds |= shape->getRouteIds() | moves.back().getMoved().getRouteIds();
    }

    // One that stays may be in the way of others.
    const CRouteContents contents(transaction, routeIds);
    CItemIdSet movingIds;
    do
        movingIds = getIds(moves);
    while (std::erase_if(moves, [&](const ShapeMove& move) { return !hasRoom(move.getMoved(), contents, movingIds); }) >
           0);

    CItemIdSet leavingIds;
    for (const ShapeMove& move : moves)
        if (!keepsItsPipes(findSeats(*move.shape, contents, movingIds),
                           findSeats(move.getMoved(), contents, movingIds)))
            leavingIds.insert(move.shape->getId());
    joinFlowSegmentsAtShapes(leavingIds, transaction);
    for (const ShapeMove& move : moves) {
        const std::uint32_t id = move.shape->getId();
        if (move.isRigid) {
            MbMatrix3D matrix;
            matrix.Move(by);
            transaction.transform(move.getMoved(), matrix);
        } else {
            transaction.modify(id, move.getMoved());
        }
        if (leavingIds.erase(id) > 0)
            splitFlowSegmentsAtShape(id, transaction, leavingIds);
    }
}

struct SegmentTarget
{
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
    std::set<RouteRun> runs;
    const auto add = [&](std::uint32_t routeId, const MbCartPoint3D& point) {
        const CMepRoute* route = findRoute(provider, routeId);
        if (const auto t = route ? findOnRoute(*route->getPath(), point) : std::nullopt)
            runs.insert({routeId, getPathPlace(*route, *t).segment});
    };
    for (const std::uint32_t id : routeIds)
        if (const CMepRoute* route = findRoute(provider, id))
            add(id, aecmath::getMiddlePoint(*route->getPath()));
    for (const auto& [segment, middle] : segments)
        if (segment->isRouted() && middle.routeId == ReservedItemId::ItemNoName)
            add(segment->getRouteId(), middle.point - by);
    return runs;
}

bool isHeld(const IModelObject& component, const CItemIdSet& routeIds)
{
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
    for (const std::uint32_t id : transaction.getIdsByType(CMepRoute::c_typeCode))
        if (!ownRouteIds.has(id) && !transaction.isPhantom(id))
            routeIds.insert(id);
    const CMepRouteFinder routes(transaction, routeIds);
    const auto targets = findTargets(segmentIds, by, routes, transaction);
    if (const auto changes = pullRuns(findPulledRuns(heldRouteIds, targets, by, transaction), by, transaction))
        if (const auto pulled = changeRoutes(*changes, transaction); pulled && !pulled->empty())
            return *pulled | moveRouteComponents(ids - *pulled, ownRouteIds | *pulled, by, transaction);

    moveShapes(shapes, by, routes, transaction);
    moveSegments(findTargets(segmentIds, by, routes, transaction), transaction);
    return {};
}

} // namespace aec
