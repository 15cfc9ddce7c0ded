/*
 * Works out which devices and routes go with storeys about to be removed, and trims routes that
 * also run elsewhere. Devices and routes lying wholly there are gathered first, then routes whose
 * related objects are lost, and last the remaining routes are cut at their ends. Lost ids go back
 * to the caller, while cuts happen in the transaction at once. The levels must still be in it,
 * since heights are matched against them.
 */
#include "model/mep/StoreyServices.h"

#include "model/core/PlacementBasedShape.h"
#include "model/elements/LevelIndex.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/storage/ITransaction.h"

namespace aec {

namespace {

// Frees the end of a route that another one has lost.
void freeEnd(const RouteBranch& branch, ITransaction& transaction)
{
    auto& route = *shapeCast<CMepRoute>(transaction.getForModify(branch.routeId));
    RouteTerminals ends = route.getTerminals();
    (branch.end == RouteEnd::Source ? ends.source : ends.target) = {};
    route.setTerminals(ends);
}

// Leaves the route its pieces from one up to another.
void cutRoute(std::uint32_t id, std::size_t first, std::size_t last, ITransaction& transaction)
{
    const RoutePath path = findRoute(transaction, id)->getRoutePath();
    const std::vector<SPtr<MbCurve3D>>& pieces = path.curve->GetSegments();
    // Pieces from first up to, but without, last stay. Of 5 pieces with first 1 and last 4, pieces
    // 1 to 3 stay, and what sits below 1.001 or above 3.999 is lost.
    const bool losesSource = first > 0, losesTarget = last < pieces.size();
    const auto isLost = [&](double t) {
        constexpr double slack = 1e-3; // what sits on the corner goes, too
        return (losesSource && t < double(first) + slack) || (losesTarget && t > double(last) - slack);
    };
    // Branches and items are sought before the path changes, as their places are measured on the
    // old one.
    for (const RouteBranch& branch : getRouteBranches(*findRoute(transaction, id), transaction))
        if (isLost(branch.t))
            freeEnd(branch, transaction);
    for (const std::uint32_t item : CRouteContents(transaction, {id}).getRouteBasedShapes({id}))
        if (const auto& place = shapeCast<CRouteBasedShape>(transaction.get(item))->getPlacement();
            isLost(path.curve->NearPointProjection(place.GetOrigin())))
            transaction.remove(item);

    auto& route = *shapeCast<CMepRoute>(transaction.getForModify(id));
    // A path has one point more than it has pieces: pieces 1 to 3 keep points 1 to 4.
    route.setRoutePath({new MbContour3D({pieces.begin() + first, pieces.begin() + last}),
                        {path.pointIds.begin() + first, path.pointIds.begin() + last + 1}});
    const RouteTerminals ends = route.getTerminals();
    route.setTerminals({losesSource ? RouteTerminal() : ends.source, losesTarget ? RouteTerminal() : ends.target});
}

} // namespace

CItemIdSet takeServicesOfStoreys(const CItemIdSet& levelIds, const CItemIdSet& lostIds, ITransaction& transaction)
{
    const CLevelIndex levels(transaction);
    // Whether all storeys go that have these heights. One may stand beside another.
    const auto goes = [&](double bottom, double top) {
        const double lowest = levels.findLevel(bottom).elevation;
        // Starting 1 lower keeps the found level itself in the range. If the bottom is found on
        // 3000, a piece from 3500 to 6500 asks for 2999 to 6500, so a storey at 6000 has to go as
        // well.
        return std::ranges::all_of(levels.getLevelsBetween(lowest - 1, std::max(lowest, top)),
                                   [&](const CLevelIndex::Level& level) { return levelIds.has(level.id); });
    };
    const auto isThere = [&](const SPtr<MbCurve3D>& piece) {
        const auto [bottom, top] = std::minmax({piece->GetLimitPoint(1).z, piece->GetLimitPoint(2).z});
        return goes(bottom, top);
    };
    CItemIdSet lost = lostIds, routes;
    for (const std::uint32_t id : filterElectricalObjects(transaction.getAllIds(), transaction))
        if (const auto& device = *shapeCast<CPlacementBasedShape>(transaction.get(id));
            device.getOwnedIds().empty() && goes(device.getPlacementZ(), device.getPlacementZ()))
            lost.insert(id);
    for (const std::uint32_t id : transaction.getIdsByType(CMepRoute::c_typeCode))
        if (const CMepRoute* route = findRoute(transaction, id))
            (std::ranges::all_of(route->getPath()->GetSegments(), isThere) ? lost : routes).insert(id);
    // One lost route can strand another, so passes repeat until one adds nothing. If route 7
    // relates to route 8 and a lost device, and 8 to that device alone, the first pass takes 8 and
    // the second 7.
    for (std::size_t count = 0; count != lost.size();) {
        count = lost.size();
        for (const std::uint32_t id : routes)
            if (lost.includes(findRoute(transaction, id)->getRelatedObjectIds()))
                lost.insert(id);
    }
    for (const std::uint32_t id : routes - lost) {
        const SPtr<const MbContour3D> path = findRoute(transaction, id)->getPath();
        const std::vector<SPtr<MbCurve3D>>& pieces = path->GetSegments();
        // At least one piece is not there, or the route would be lost already, so first lies
        // before last. Pieces there that lie between two staying ones are kept.
        const auto first = std::ranges::find_if_not(pieces, isThere);
        const auto last = std::find_if_not(pieces.rbegin(), pieces.rend(), isThere).base();
        if (first != pieces.begin() || last != pieces.end())
            cutRoute(id, std::size_t(first - pieces.begin()), std::size_t(last - pieces.begin()), transaction);
    }
    return lost - lostIds;
}

} // namespace aec
