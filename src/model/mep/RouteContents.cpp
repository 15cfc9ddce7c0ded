/*
 * Tells which shapes and pipes lie on which route, and in what order the shapes follow along its
 * path. The constructors sort ids into one entry for each route through add(), and the getters
 * collect from these entries. For stops, the origin of each shape is projected onto the path, the
 * results are sorted and the two path ends put around them; neighbours are then read off that row.
 */
#include "model/mep/RouteContents.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "model/mep/FlowSegment.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RoutePlaces.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

constexpr std::uint32_t c_noItem = ReservedItemId::ItemNoName;

// By parameter. Items at one place follow each other by id.
void sortStops(std::vector<RouteStop>& stops)
{
    // Two steps, because being equal within a tolerance isn't transitive and can't serve as the
    // order for one sort. Ids 9, 4 and 7 at parameters 1, 1 and 2 come out as 4, 9, 7.
    const auto byParameter = [](const RouteStop& a, const RouteStop& b) { return a.t < b.t; };
    const auto byId = [](const RouteStop& a, const RouteStop& b) { return a.itemId < b.itemId; };
    std::ranges::sort(stops, byParameter);
    for (auto first = stops.begin(); first != stops.end();) {
        // Finds the first neighbours that are clearly apart: last still belongs to the group, and
        // next begins the following one.
        const auto last = std::adjacent_find(first, stops.end(), [](const RouteStop& a, const RouteStop& b) {
            return aecmath::ParametricPrecise(a.t) < b.t;
        });
        const auto next = last == stops.end() ? last : last + 1;
        std::sort(first, next, byId);
        first = next;
    }
}

} // namespace

CRouteContents::CRouteContents(const IObjectProvider& provider) : m_provider(provider)
{
    for (const TypeCode type : {CRouteBasedShape::c_typeCode, CFlowSegment::c_typeCode})
        for (const std::uint32_t id : provider.getIdsByType(type))
            add(provider.get(id));
}

CRouteContents::CRouteContents(const IObjectProvider& provider, const CItemIdSet& routeIds) : m_provider(provider)
{
    for (const std::uint32_t id : provider.getCarriedIds(routeIds))
        add(provider.get(id));
    // A fitting on routes 3 and 5 is also entered for 5 when only 3 was asked for, and 5 would
    // then seem to hold nothing else.
    std::erase_if(m_routes, [&](const auto& route) { return !routeIds.has(route.first); }); // known in part only
}

void CRouteContents::add(const IModelObject* object)
{
    const auto* shape = shapeCast<CRouteBasedShape>(object);
    if (shape && shape->getRoutePlacement() != eRoutePlacement::None)
        for (const std::uint32_t routeId : shape->getRouteIds())
            m_routes[routeId].shapes.push_back(shape->getId());
    const auto* segment = shapeCast<CFlowSegment>(object);
    if (segment && segment->isRouted())
        m_routes[segment->getRouteId()].segments.push_back(segment->getId());
}

CItemIdSet CRouteContents::collect(const CItemIdSet& routeIds, std::vector<std::uint32_t> Route::*items) const
{
    // Routes without an entry add nothing, and a fitting on two of the routes comes out once.
    std::vector<std::uint32_t> ids;
    for (const std::uint32_t routeId : routeIds)
        if (const auto route = m_routes.find(routeId); route != m_routes.end())
            ids.insert(ids.end(), (route->second.*items).begin(), (route->second.*items).end());
    return {ids.begin(), ids.end()};
}

CItemIdSet CRouteContents::getRouteBasedShapes(const CItemIdSet& routeIds) const
{
    return collect(routeIds, &Route::shapes);
}

CItemIdSet CRouteContents::getFlowSegments(const CItemIdSet& routeIds) const
{
    return collect(routeIds, &Route::segments);
}

CItemIdSet CRouteContents::getFlowSegmentsBetween(std::uint32_t routeId, std::uint32_t startItemId,
                                                  std::uint32_t endItemId) const
{
    CItemIdSet between;
    for (const std::uint32_t id : getFlowSegments({routeId})) {
        // The ids date from the constructor, but the object is fetched now, so the items compared
        // are those it has at this call. Their order counts: a pipe from 8 to 7 isn't between 7
        // and 8.
        const auto* segment = shapeCast<CFlowSegment>(m_provider.get(id));
        if (segment && segment->isRouted() && segment->getStartItemId() == startItemId &&
            segment->getEndItemId() == endItemId)
            between.insert(id);
    }
    return between;
}

std::deque<RouteStop> getRouteStops(std::uint32_t routeId, const CRouteContents& contents,
                                    const RouteStopFilter& filter)
{
    const IObjectProvider& provider = contents.getProvider();
    const auto* pRoute = shapeCast<CMepRoute>(provider.get(routeId));
    AEC_ASSERT(pRoute);
    const SPtr<const MbContour3D>& pRoutePath = pRoute->getPath();
    AEC_ASSERT(pRoutePath);

    std::vector<RouteStop> stops;
    for (const std::uint32_t id : contents.getRouteBasedShapes({routeId})) {
        const auto* shape = shapeCast<CRouteBasedShape>(provider.get(id));
        // An id that is in both lists of the filter stays out.
        if (!shape || filter.excluded.has(id) || (provider.isPhantom(id) && !filter.includedPhantoms.has(id)))
            continue;
        stops.push_back({pRoutePath->NearPointProjection(shape->getPlacement().GetOrigin()), id});
    }
    sortStops(stops);
    std::deque<RouteStop> result(stops.begin(), stops.end());
    // Added after sorting, so the ends stay outermost even with a shape right at them. The row
    // thus has at least two stops.
    result.push_front({pRoutePath->GetTMin(), c_noItem});
    result.push_back({pRoutePath->GetTMax(), c_noItem});
    return result;
}

std::pair<std::uint32_t, std::uint32_t> getAdjacentRouteItems(std::uint32_t routeId, const MbCartPoint3D& point,
                                                              const CRouteContents& contents,
                                                              const RouteStopFilter& filter)
{
    const auto* route = shapeCast<CMepRoute>(contents.getProvider().get(routeId));
    const auto t = route && route->getPath() ? findOnRoute(*route->getPath(), point) : std::nullopt;
    if (!t)
        return {c_noItem, c_noItem};
    const std::deque<RouteStop> stops = getRouteStops(routeId, contents, filter);
    // The search leaves out both ends, so there is a stop before next, and a miss yields the end
    // of the path. With items 7 and 8 at 2.5 and 4, a point at 3 gives 7 and 8, one at 5 gives 8
    // and none, and one at 2.5 gives none and 7.
    const auto next =
        std::find_if(stops.begin() + 1, stops.end() - 1, [&](const RouteStop& stop) { return stop.t >= *t; });
    return {std::prev(next)->itemId, next->itemId};
}

std::uint32_t getNextRouteItem(std::uint32_t routeId, std::uint32_t itemId, const CRouteContents& contents,
                               const RouteStopFilter& filter)
{
    const std::deque<RouteStop> stops = getRouteStops(routeId, contents, filter);
    // ItemNoName matches the start of the path first, so asking for it gives the first item on the
    // route.
    const auto item = std::ranges::find(stops, itemId, &RouteStop::itemId);
    return item == stops.end() || item + 1 == stops.end() ? c_noItem : item[1].itemId;
}

} // namespace aec
