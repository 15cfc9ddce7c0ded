/*
 * Looks up routes by a point on their centre line. The constructor reads the routes once, in order
 * of creation, and puts the box of each path piece into a tree; m_pieceRoutes leads from a piece
 * back to its route. A search takes the pieces whose boxes are near the point and then tests the
 * path itself. The finder keeps plain pointers to the routes, so these must outlive it.
 */
#include "model/mep/MepRouteFinder.h"

#include "model/mep/MepRoute.h"
#include "model/mep/RoutePlaces.h"
#include "model/storage/IObjectProvider.h"
#include "model/storage/ObjectSet.h"

namespace aec {

CMepRouteFinder::CMepRouteFinder(const IObjectProvider& provider)
    : CMepRouteFinder(provider, provider.getIdsByType(CMepRoute::c_typeCode))
{}

CMepRouteFinder::CMepRouteFinder(const IObjectProvider& provider, const CItemIdSet& routeIds)
{
    std::vector<MbCube> boxes;
    for (const std::uint32_t id : CObjectSet(provider, routeIds).getIdsOrderedByOrdinal()) {
        const auto* route = shapeCast<CMepRoute>(provider.get(id));
        if (!route)
            continue;
        // A route without a path gets no boxes, so no point finds it, but getRoutesOfGroup() still
        // lists it.
        if (route->getPath())
            for (const SPtr<MbCurve3D>& piece : route->getPath()->GetSegments()) {
                boxes.push_back(piece->GetGabarit());
                // The route itself is pushed after its pieces, so size() is already its place:
                // routes of 3 and 2 pieces give 0, 0, 0, 1, 1.
                m_pieceRoutes.push_back(m_routes.size());
            }
        m_routes.push_back(route);
    }
    m_pieces = aecmath::BoxTree(std::move(boxes));
}

std::vector<const CMepRoute*> CMepRouteFinder::getRoutesOfGroup(eSystemTypeGroup group) const
{
    std::vector<const CMepRoute*> routes;
    std::ranges::copy_if(m_routes, std::back_inserter(routes),
                         [&](const CMepRoute* route) { return route->getSystemTypeGroup() == group; });
    return routes;
}

std::vector<std::size_t> CMepRouteFinder::find(eSystemTypeGroup group, const MbCartPoint3D& point) const
{
    std::vector<std::size_t> found;
    m_pieces.forEachAt(point, c_onRoute, [&](std::size_t piece) {
        const std::size_t index = m_pieceRoutes[piece];
        // Two pieces that meet at the point lead to the same route, which is listed once. The box
        // of a slanting piece covers far more than the piece, so findOnRoute() has the last word.
        if (m_routes[index]->getSystemTypeGroup() == group && std::ranges::find(found, index) == found.end() &&
            findOnRoute(*m_routes[index]->getPath(), point))
            found.push_back(index);
    });
    // Places in m_routes follow the order of creation, so after sorting the front is the oldest
    // route, as findRouteIdByPoint() needs.
    std::ranges::sort(found);
    return found;
}

CItemIdSet CMepRouteFinder::findRouteIdsByPoint(eSystemTypeGroup group, const MbCartPoint3D& point) const
{
    CItemIdSet ids;
    for (const std::size_t index : find(group, point))
        ids.insert(m_routes[index]->getId());
    return ids;
}

std::uint32_t CMepRouteFinder::findRouteIdByPoint(eSystemTypeGroup group, const MbCartPoint3D& point) const
{
    const std::vector<std::size_t> found = find(group, point);
    return found.empty() ? std::uint32_t(ReservedItemId::ItemNoName) : std::uint32_t(m_routes[found.front()]->getId());
}

} // namespace aec
