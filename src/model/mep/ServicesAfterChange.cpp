#include "model/mep/ServicesAfterChange.h"

#include "model/elements/AltitudeGetter.h"
#include "model/mep/FlowSegment.h"
#include "model/mep/FollowingBranches.h"
#include "model/mep/FollowingShapes.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MovesWithRoutes.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RoutePipes.h"
#include "model/mep/StoreyLift.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ModelChanges.h"
#include "model/storage/ObjectSet.h"

namespace aec {

namespace {

using RouteChangesById = std::map<std::uint32_t, RouteChange>;

RouteChangesById findRouteChanges(const CItemIdSet& changedIds, const ITransaction& transaction)
{
    RouteChangesById changes;
    for (const std::uint32_t id : filterByTypes(transaction, changedIds, {CMepRoute::c_typeCode}).getIds())
        if (auto change = findRouteChange(id, transaction))
            changes.emplace(id, std::move(*change));
    return changes;
}

// Leaves pipes, and what the route is joined to, in their places when that was only drawn the other way round.
bool turnRoute(const RouteChange& change, ITransaction& transaction)
{
    const SPtr<MbContour3D> back = change.getOldPath().Duplicate();
    back->Inverse();
    if (!(RoutePath(back) == change.getPath()))
        return false;
    const std::uint32_t id = change.getRouteId();
    for (const std::uint32_t segmentId : CRouteContents(transaction, {id}).getFlowSegments({id})) {
        const IModelObject* before = transaction.getBaseObject(segmentId);
        if (!before || !before->isEqual(*transaction.get(segmentId)))
            continue; // it is turned already
        auto& segment = *shapeCast<CFlowSegment>(transaction.getForModify(segmentId));
        segment.setRoutedPosition(id, segment.getEndItemId(), segment.getStartItemId());
        segment.setReversed(!segment.isReversed());
    }
    const RouteTerminals ends = findRoute(transaction, id)->getTerminals();
    if (ends == findRoute(transaction.getBase(), id)->getTerminals())
        shapeCast<CMepRoute>(transaction.getForModify(id))->setTerminals({ends.target, ends.source});
    return true;
}

void followRoute(const RouteChange& change, bool hasLeftShapes, ITransaction& transaction)
{
    std::vector<RouteChange> changes;
    const auto follow = [&](bool canTeesSlide) {
        changes = followMain(change, canTeesSlide, transaction);
        return (changes.size() == 1 && !hasLeftShapes) || changeRoutes(changes, transaction);
    };
    if (follow(true) || follow(false))
        return;
    // Where some have left the routes, the others may be able to.
    for (CItemIdSet lost; !(lost = findFollowingShapes(changes, transaction).lost).empty();)
        for (const std::uint32_t id : lost)
            shapeCast<CRouteBasedShape>(transaction.getForModify(id))->setRoutes({}, eRoutePlacement::None);
    changeRoutes(changes, transaction);
}

// What sits on routes that were drawn anew, and what branches off them, goes along.
void followRoutes(const CItemIdSet& changedIds, ITransaction& transaction)
{
    const RouteChangesById changes = findRouteChanges(changedIds, transaction);
    CItemIdSet changedRoutes, haveLeftShapes; // those that have left something behind
    for (const auto& [id, change] : changes)
        changedRoutes.insert(id);
    if (!changes.empty())
        for (const std::uint32_t id : transaction.getCarriedIds(changedRoutes))
            if (const auto* shape = shapeCast<CRouteBasedShape>(transaction.get(id)))
                for (const std::uint32_t routeId : shape->getRouteIds().intersection(changedRoutes))
                    if (!changes.at(routeId).hasOwnPlace(*shape))
                        haveLeftShapes.insert(routeId);
    for (const std::uint32_t id : changedRoutes) {
        const auto change = findRouteChange(id, transaction); // others may have pulled it meanwhile
        if (!change || turnRoute(*change, transaction))
            continue;
        followRoute(*change, haveLeftShapes.has(id), transaction);
    }
}

// Whether a shape only went along with its routes, and so has its pipes still.
bool isCarriedAlong(const CRouteBasedShape& before, const CRouteBasedShape& now, const RouteChangesById& changes)
{
    const MbCartPoint3D from = before.getPlacement().GetOrigin(), to = now.getPlacement().GetOrigin();
    const auto carries = [&](std::uint32_t routeId) {
        const auto found = changes.find(routeId);
        if (found == changes.end())
            return to.IsSame(from, c_onRoute);
        const RouteChange& change = found->second;
        if (const auto move = change.getRigidMove())
            return to.IsSame(from + *move, c_onRoute);
        const auto t = findOnRoute(change.getOldPath(), from);
        return t && to.IsSame(from + change.getMoveAt(*t), c_onRoute);
    };
    return before.getRouteIds() == now.getRouteIds() && std::ranges::all_of(now.getRouteIds(), carries);
}

bool hasRoom(const CRouteBasedShape& shape, const CRouteContents& contents)
{
    return std::ranges::all_of(shape.getRouteIds(), [&](std::uint32_t routeId) {
        const std::vector<RouteSeat> seats = getRouteSeats(routeId, contents);
        const auto seat = std::ranges::find(seats, std::uint32_t(shape.getId()), &RouteSeat::itemId);
        return seat == seats.end() || std::min(seat->first - seat[-1].last, seat[1].first - seat->last) > -c_onRoute;
    });
}

// A fitting or an accessory leaves the routes beside which it was put. It goes back where another one has its new
// place, and where a branch would lose it. True when it was put back.
bool placeOrPutBack(const CRouteBasedShape& before, const CRouteContents& contents, ITransaction& transaction)
{
    const auto findRoutesAt = [&](const CRouteBasedShape& shape) {
        CItemIdSet found;
        for (const std::uint32_t id : shape.getRouteIds())
            if (const CMepRoute* route = findRoute(transaction, id))
                if (findOnRoute(*route->getPath(), shape.getPlacement().GetOrigin()))
                    found.insert(id);
        return found;
    };
    const auto& shape = *shapeCast<CRouteBasedShape>(transaction.get(before.getId()));
    const CItemIdSet old = findRoutesAt(before), routes = findRoutesAt(shape);
    const bool isBack = !old.empty() && ((old.size() > 1 && !routes.includes(old)) || !hasRoom(shape, contents));
    if (!isBack && (shape.getRoutePlacement() != eRoutePlacement::Attached || routes == shape.getRouteIds()))
        return false;
    auto& changed = *shapeCast<CRouteBasedShape>(transaction.getForModify(before.getId()));
    if (isBack)
        changed.setPlacement(before.getPlacement());
    const CItemIdSet& left = isBack ? old : routes;
    changed.setRoutes(left, left.empty() ? eRoutePlacement::None : eRoutePlacement::Attached);
    return isBack;
}

// What was put elsewhere, or removed, leaves a gap to the pipes on both sides of it. It cuts those at its new place, as
// does what is new.
void settleShapes(const CItemIdSet& changedIds, const CModelChanges& model)
{
    ITransaction& transaction = model.now;
    const IObjectProvider& base = transaction.getBase();
    const RouteChangesById changes = findRouteChanges(changedIds, transaction);
    std::vector<const CRouteBasedShape*> moved; // as they were
    CItemIdSet routeIds;
    for (const auto& [id, change] : changes)
        if (!change.getRigidMove())
            routeIds.insert(id); // it may end beyond a fitting that was at its end
    for (const IModelObject* object : filterByTypes(base, changedIds, {CRouteBasedShape::c_typeCode})) {
        const auto *before = shapeCast<CRouteBasedShape>(object),
                   *now = shapeCast<CRouteBasedShape>(transaction.get(object->getId()));
        if (now && isCarriedAlong(*before, *now, changes))
            continue;
        routeIds |= before->getRouteIds();
        if (now) {
            routeIds |= now->getRouteIds();
            moved.push_back(before);
        }
    }
    for (const std::uint32_t id : model.getChangedIds(CRouteBasedShape::c_typeCode))
        if (!model.getBefore<CRouteBasedShape>(id))
            routeIds |= model.getNow<CRouteBasedShape>(id)->getRouteIds();
    for (std::size_t count = 0; count != moved.size();) { // one that goes back may be in the way of others
        const CRouteContents contents(transaction, routeIds);
        count = moved.size();
        std::erase_if(moved,
                      [&](const CRouteBasedShape* before) { return placeOrPutBack(*before, contents, transaction); });
    }
    const CRouteContents contents(transaction, routeIds), contentsBefore(base, routeIds);
    for (const std::uint32_t id : routeIds) {
        const std::vector<RouteSeat> seats = getRouteSeats(id, contents);
        std::vector<RouteSeat> seatsBefore = getRouteSeats(id, contentsBefore);
        if (seatsBefore.empty() && !seats.empty())
            seatsBefore = {seats.front(), seats.back()}; // the ends of a new route
        fitPipes(id, seatsBefore, seats, contents.getFlowSegments({id}), transaction);
    }
}

// Whether the routes that end at an object have gone with it, however it was moved or turned.
bool hasItsRoutes(std::uint32_t id, const ITransaction& transaction)
{
    const IObjectProvider& base = transaction.getBase();
    const IModelObject *before = base.get(id), *now = transaction.get(id);
    if (!before || !before->isSameType(*now))
        return false; // it may have other ports
    const MbMatrix3D from = CAltitudeGetter(base).getMatrix(*before), to = CAltitudeGetter(transaction).getMatrix(*now),
                     move = MbPlacement3D(from).GetMatrixInto() * to;
    return std::ranges::all_of(collectTerminalRouteIds({id}, transaction), [&](std::uint32_t routeId) {
        const CMepRoute *routeBefore = findRoute(base, routeId), *route = findRoute(transaction, routeId);
        return !route ||
               (routeBefore && std::ranges::all_of(c_routeEnds, [&](RouteEnd end) {
                    return getRouteTerminal(*route, end).itemId != id ||
                           getRouteEndPoint(*route, end).IsSame(getRouteEndPoint(*routeBefore, end) * move, c_onRoute);
                }));
    });
}

// Brings routes to the ports of what was changed.
void followPorts(const CItemIdSet& changedIds, const IConnectorsProvider& connectors, const CModelChanges& changes)
{
    ITransaction& transaction = changes.now;
    const CItemIdSet changed = filterRouteTerminals(changedIds | changes.liftedIds, transaction);
    const auto follow = [&](const CItemIdSet& terminals) {
        const auto routes = followEnds(findMovesToPorts(terminals, connectors, transaction), transaction);
        return routes && changeRoutes(*routes, transaction);
    };
    // Network by network, so that one that can't follow doesn't hold up the others.
    CItemIdSet done;
    for (const std::uint32_t id : changed) {
        if (done.has(id) || hasItsRoutes(id, transaction))
            continue;
        const CItemIdSet terminals = collectConnectedTerminals(id, transaction).intersection(changed);
        if (!follow(terminals)) // then those that can
            for (const std::uint32_t terminal : terminals)
                follow({terminal});
        done |= terminals;
    }
}

} // namespace

void settleServices(const IConnectorsProvider& connectors, const CModelChanges& changes)
{
    ITransaction& transaction = changes.now;
    const auto getChangedIds = [&] { return transaction.getModifiedIds() | transaction.getMovedIds(); };
    followRoutes(getChangedIds(), transaction);
    liftServices(transaction);
    followPorts(getChangedIds(), connectors, changes);
    settleShapes(getChangedIds() | transaction.getRemovedIds(), changes);
}

} // namespace aec
