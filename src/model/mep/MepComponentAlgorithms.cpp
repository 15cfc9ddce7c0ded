/*
 * Finds routes, terminals and hosts by following ids through the provider, and keeps nothing
 * between calls. One walk goes down from a route to those in its own route ids. The other spreads
 * both ways, from a route to the items at its two ends and from an item to the routes it names.
 * Both remember what they have met, so that rings come to an end. The type lists below settle what
 * the filters let through and what a network lists as a terminal.
 */
#include "model/mep/MepComponentAlgorithms.h"

#include "aecmath/Curves3D.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteEnds.h"
#include "model/storage/IObjectProvider.h"
#include "model/storage/ObjectSet.h"

#include <unordered_set>

namespace aec {

namespace {

const std::vector<TypeCode> c_placedTypes{ShapeTypes::RoutePoint.code, ShapeTypes::PlumbingFixture.code,
                                          ShapeTypes::MepEquipment2.code, ShapeTypes::AirEquipment.code};
const std::vector<TypeCode> c_electricalTypes{ShapeTypes::LightFixture.code, ShapeTypes::WiringAccessory.code,
                                              ShapeTypes::DistributionBoard.code};
const std::vector<TypeCode> c_hostTypes{ShapeTypes::Wall.code, ShapeTypes::Floor.code, ShapeTypes::Column.code,
                                        ShapeTypes::Beam.code};

// Adds the routes and all that branch off them.
void collectWithChildren(const CItemIdSet& routeIds, const IObjectProvider& provider, CItemIdSet& collected)
{
    // The insert records a route and also stops the descent at one that was met before. It has to
    // come before the recursion, or a ring would never end. A route that is already in the set
    // gets no second descent, so its branches are not added again from there.
    for (const std::uint32_t id : routeIds)
        if (const auto* route = shapeCast<CMepRoute>(provider.get(id)); route && collected.insert(id).second)
            collectWithChildren(route->getRouteIds(), provider, collected);
}

} // namespace

bool isRouteTerminalKind(const IModelObject& object)
{
    const TypeCode type = object.getTypeCode();
    return std::ranges::count(c_placedTypes, type) > 0 || std::ranges::count(c_electricalTypes, type) > 0;
}

CItemIdSet filterPlacedTerminals(const CItemIdSet& ids, const IObjectProvider& provider)
{
    return filterByTypes(provider, ids, c_placedTypes).getIds();
}

CItemIdSet filterElectricalObjects(const CItemIdSet& ids, const IObjectProvider& provider)
{
    return filterByTypes(provider, ids, c_electricalTypes).getIds();
}

CItemIdSet filterRouteTerminals(const CItemIdSet& ids, const IObjectProvider& provider)
{
    return filterPlacedTerminals(ids, provider) | filterElectricalObjects(ids, provider);
}

CItemIdSet collectTerminalRouteIds(const CItemIdSet& ids, const IObjectProvider& provider)
{
    CItemIdSet routes;
    // The interface is asked for, not a type from the lists, so an object of another kind leads on
    // to its routes as well.
    for (const std::uint32_t id : ids)
        if (const auto* terminal = dynamic_cast<const IRouteTerminal*>(provider.get(id)))
            routes |= terminal->getRouteIds();
    return routes;
}

CItemIdSet collectRouteWithChildren(std::uint32_t routeId, const IObjectProvider& provider)
{
    CItemIdSet routes;
    collectWithChildren({routeId}, provider, routes);
    return routes;
}

CItemIdSet collectAttachedRoutes(const CItemIdSet& ids, const IObjectProvider& provider)
{
    CItemIdSet routes;
    collectWithChildren(collectTerminalRouteIds(ids, provider), provider, routes);
    return routes;
}

MepNetwork collectNetwork(std::uint32_t startId, const IObjectProvider& provider)
{
    // The start goes in unchecked. If the provider doesn't know it, the loop runs once and the
    // network comes out empty, without free ends.
    std::vector<std::uint32_t> terminals, routes, next{startId};
    std::unordered_set<std::uint32_t> visited{startId};
    const auto visit = [&](std::uint32_t id) {
        // An id is marked when it is queued, not when it is taken out, so one that is reached from
        // two sides is still handled once.
        if (provider.get(id) && visited.insert(id).second)
            next.push_back(id);
    };
    bool hasFreeEnds = false;
    while (!next.empty()) {
        const std::uint32_t id = next.back();
        next.pop_back();
        const IModelObject* object = provider.get(id);
        if (const auto* route = shapeCast<CMepRoute>(object)) {
            routes.push_back(id);
            for (const RouteEnd end : c_routeEnds) {
                const std::uint32_t itemId = getRouteTerminal(*route, end).itemId;
                // One end without a known item is enough to set this for the whole network, and
                // later routes can't clear it.
                hasFreeEnds |= !provider.get(itemId);
                visit(itemId);
            }
        } else if (object && isRouteTerminalKind(*object)) {
            terminals.push_back(id);
        }
        // This runs for whatever was taken out. An object that is neither a route nor of a
        // terminal kind is thus passed through, though it is listed nowhere.
        for (const std::uint32_t routeId : collectTerminalRouteIds({id}, provider))
            visit(routeId);
    }
    return {{terminals.begin(), terminals.end()}, {routes.begin(), routes.end()}, hasFreeEnds};
}

CItemIdSet collectConnectedTerminals(std::uint32_t startId, const IObjectProvider& provider)
{
    // The start is added whatever it is, so the id of a route comes back among the terminals too.
    return collectNetwork(startId, provider).terminals | CItemIdSet{startId};
}

std::optional<std::uint32_t> findRouteByEnd(std::uint32_t itemId, std::uint64_t pointIndex, const CItemIdSet& routeIds,
                                            const IObjectProvider& provider)
{
    // Item and port must both match, at either end. Where several routes end at the same port, the
    // first in the order of the set is taken.
    const RouteTerminal wanted{itemId, pointIndex};
    for (const std::uint32_t id : routeIds)
        if (const auto* route = shapeCast<CMepRoute>(provider.get(id)))
            if (route->getTerminals().source == wanted || route->getTerminals().target == wanted)
                return id;
    return std::nullopt;
}

CItemIdSet collectHostElements(const CItemIdSet& ids, const IObjectProvider& provider)
{
    CItemIdSet owned;
    // Hosts are looked for among the ids that an object owns, and the filter by type drops the
    // rest of these.
    for (const std::uint32_t id : ids)
        if (const IModelObject* object = provider.get(id))
            owned |= object->getOwnedIds();
    return filterByTypes(provider, owned, c_hostTypes).getIds();
}

CItemIdSet filterNotHostedWithin(const CItemIdSet& ids, const CItemIdSet& hostIds, const IObjectProvider& provider)
{
    CItemIdSet result;
    // An object leaves the result only if all its hosts are in the given set. With hosts 3 and 5
    // it stays when only 3 is given, and goes when both are.
    for (const std::uint32_t id : ids)
        if (const CItemIdSet hosts = collectHostElements({id}, provider); hosts.empty() || !hostIds.includes(hosts))
            result.insert(id);
    return result;
}

std::vector<MbCartPoint> getVerticalCrossingPoints(const MbContour3D* path, double z)
{
    // A piece 3000 long may lean by less than 9.3 in plan. That is why its start can stand for the
    // point where it crosses.
    constexpr double greatestSlant = 0.0031; // of the length
    std::vector<MbCartPoint> points;
    if (!path)
        return points;
    for (const SPtr<MbCurve3D>& piece : path->GetSegments()) {
        const MbCartPoint3D start = piece->GetLimitPoint(1), end = piece->GetLimitPoint(2);
        // Both comparisons are strict. A piece from 0 to 3000 passes 1500, but neither 0 nor 3000,
        // and a level piece passes no height.
        const bool passes = std::min(start.z, end.z) < z && z < std::max(start.z, end.z);
        if (passes && piece->IsStraight() &&
            std::hypot(end.x - start.x, end.y - start.y) < greatestSlant * piece->GetMetricLength())
            points.emplace_back(start.x, start.y);
    }
    return points;
}

} // namespace aec
