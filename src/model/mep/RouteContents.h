#pragma once

#include "kernel/Point3D.h"
#include "model/core/ItemIdSet.h"

#include <deque>
#include <unordered_map>

namespace aec {

class IModelObject;
class IObjectProvider;

// What lies on the routes of a model, read once. Later changes of the model don't show.
class CRouteContents
{
public:
    explicit CRouteContents(const IObjectProvider& provider);                    // all routes
    CRouteContents(const IObjectProvider& provider, const CItemIdSet& routeIds); // only these

    const IObjectProvider& getProvider() const { return m_provider; }

    CItemIdSet getRouteBasedShapes(const CItemIdSet& routeIds) const; // fittings and accessories
    CItemIdSet getFlowSegments(const CItemIdSet& routeIds) const;
    CItemIdSet getFlowSegmentsBetween(std::uint32_t routeId, std::uint32_t startItemId, std::uint32_t endItemId) const;

private:
    struct Route
    {
        std::vector<std::uint32_t> shapes;
        std::vector<std::uint32_t> segments;
    };

    void add(const IModelObject* object);
    CItemIdSet collect(const CItemIdSet& routeIds, std::vector<std::uint32_t> Route::*items) const;

    const IObjectProvider& m_provider;
    std::unordered_map<std::uint32_t, Route> m_routes;
};

struct RouteStop
{
    double t;             // on the path of the route
    std::uint32_t itemId; // ReservedItemId::ItemNoName for the two ends of the path
};

// Which of the shapes on a route count. Phantoms don't, unless they are named.
struct RouteStopFilter
{
    CItemIdSet excluded{};
    CItemIdSet includedPhantoms{};
};

// The start of a route, its fittings and accessories in order, its end. Fails for a route that isn't there or has no
// path.
std::deque<RouteStop> getRouteStops(std::uint32_t routeId, const CRouteContents& contents,
                                    const RouteStopFilter& filter = {});

// The items before and after a point. ItemNoName stands for none, on both sides when the point isn't on the route.
std::pair<std::uint32_t, std::uint32_t> getAdjacentRouteItems(std::uint32_t routeId, const MbCartPoint3D& point,
                                                              const CRouteContents& contents,
                                                              const RouteStopFilter& filter = {});
// The one after an item.
std::uint32_t getNextRouteItem(std::uint32_t routeId, std::uint32_t itemId, const CRouteContents& contents,
                               const RouteStopFilter& filter = {});

} // namespace aec
