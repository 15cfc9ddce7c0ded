#pragma once

#include "kernel/Point3D.h"
#include "model/core/ItemIdSet.h"

#include <deque>
#include <optional>
#include <unordered_map>

class MbCurve3D;

namespace aec {

class CRouteBasedShape;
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

// What a fitting or an accessory takes of a route, from the first of its ports to the last, in mm from the start.
struct RouteStretch
{
    double first = 0;
    double last = 0;
    std::vector<std::size_t> ports{}; // the numbers of those that lie on the route
};

constexpr double c_onRoute = 1e-2;   // mm; hosts and files round where things stand
constexpr double c_leastPipe = 1e-2; // mm; less is no room for a pipe

// How far a port may lie beside its route, more if it is far from the centre of its component: drains fall a little,
// and their tees are square.
double getRouteTolerance(const MbPlacement3D& port, const MbCartPoint3D& centre = {});

// Nothing for a shape that isn't on the path.
std::optional<RouteStretch> getRouteStretch(const CRouteBasedShape& shape, const MbCurve3D& path,
                                            const MbVector3D& move = {});

} // namespace aec
