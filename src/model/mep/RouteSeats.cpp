/*
 * Measures, for each route of a shape, the free room up to its neighbours, and compares two such
 * results. A caller takes the seats before and after a move and passes both maps to keepsItsPipes.
 */
#include "model/mep/RouteSeats.h"

#include "aecmath/Curves3D.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

std::map<std::uint32_t, RouteSeat> findSeats(const CRouteBasedShape& shape, const CRouteContents& contents,
                                             const CItemIdSet& movingIds)
{
    const IObjectProvider& provider = contents.getProvider();
    std::map<std::uint32_t, RouteSeat> seats;
    for (const std::uint32_t routeId : shape.getRouteIds()) {
        const CMepRoute* route = findRoute(provider, routeId);
        // A route that is gone, or whose path the shape doesn't lie on, gets no entry in the
        // result.
        const auto own = route ? getRouteStretch(shape, *route->getPath()) : std::nullopt;
        if (!own)
            continue;
        const MbContour3D& path = *route->getPath();
        const auto [before, after] =
            getAdjacentRouteItems(routeId, shape.getPlacement().GetOrigin(), contents, {.excluded = movingIds});
        const auto getStretch = [&](std::uint32_t id) {
            const auto* item = shapeCast<CRouteBasedShape>(provider.get(id));
            return item ? getRouteStretch(*item, path) : std::nullopt;
        };
        // Without a stretch for a neighbour, the room reaches to the end of the path. On a path of
        // 5000 with the shape at 2000 to 2300, nothing before it and a neighbour that begins at
        // 4000, the rooms are 2000 and 1700. Overlapping neighbours give a negative room.
        const double start = getStretch(before).value_or(RouteStretch{}).last, length = path.GetMetricLength(),
                     end = getStretch(after).value_or(RouteStretch{length}).first;
        seats.emplace(routeId, RouteSeat{before, after, own->first - start, end - own->last});
    }
    return seats;
}

bool keepsItsPipes(const std::map<std::uint32_t, RouteSeat>& before, const std::map<std::uint32_t, RouteSeat>& after)
{
    // Both maps are sorted by route id, so entries pair up by route. Different counts give false,
    // two empty maps true.
    return std::ranges::equal(before, after, [](const auto& a, const auto& b) {
        return a.first == b.first && a.second.before == b.second.before && a.second.after == b.second.after &&
               a.second.hasPipes() && b.second.hasPipes();
    });
}

} // namespace aec
