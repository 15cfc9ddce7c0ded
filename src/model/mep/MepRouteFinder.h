#pragma once

#include "aecmath/BoxTree.h"
#include "kernel/Point3D.h"
#include "model/core/ItemIdSet.h"
#include "model/mepstyles/SystemType.h"

namespace aec {

class CMepRoute;
class IObjectProvider;

// Finds the routes that pass through a point. It reads the routes of a model once; the model must stay as it is.
class CMepRouteFinder
{
public:
    explicit CMepRouteFinder(const IObjectProvider& provider);                    // all routes
    CMepRouteFinder(const IObjectProvider& provider, const CItemIdSet& routeIds); // only these

    // In the order of their creation.
    std::vector<const CMepRoute*> getRoutesOfGroup(eSystemTypeGroup group) const;

    CItemIdSet findRouteIdsByPoint(eSystemTypeGroup group, const MbCartPoint3D& point) const;
    // The oldest, or ReservedItemId::ItemNoName.
    std::uint32_t findRouteIdByPoint(eSystemTypeGroup group, const MbCartPoint3D& point) const;

private:
    // Of the found routes, as places in m_routes, in ascending order.
    std::vector<std::size_t> find(eSystemTypeGroup group, const MbCartPoint3D& point) const;

    std::vector<const CMepRoute*> m_routes; // in the order of their creation
    aecmath::BoxTree m_pieces;              // of their paths
    std::vector<std::size_t> m_pieceRoutes; // the route of each piece
};

} // namespace aec
