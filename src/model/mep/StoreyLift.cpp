#include "model/mep/StoreyLift.h"

#include "kernel/Line3D.h"
#include "kernel/LinkedPoints.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Level.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MovesWithRoutes.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteContents.h"
#include "model/storage/ITransaction.h"

#include <map>

namespace aec {

namespace {

// So near to the floor of a storey things may belong to it or to the one below, as what hangs under a ceiling.
constexpr double c_underFloor = 1000, c_overFloor = 300;

// A corner of a route, or what sits on one. Those without an upright pipe between them are joined, and go equally far.
struct Place
{
    Place* whole = nullptr; // one of those that it is joined to, which speaks for all
    bool isAlone = true;
    std::optional<double> lift{};
    bool isHeld = false; // by equipment
};

// By id, and by number for a corner.
using Places = std::map<std::pair<std::uint32_t, std::optional<std::size_t>>, Place>;

Place& getWhole(Place& place)
{
    return place.whole ? *(place.whole = &getWhole(*place.whole)) : place;
}

void join(Place& a, Place& b)
{
    Place &first = getWhole(a), &second = getWhole(b);
    if (&first == &second)
        return;
    first.whole = &second;
    first.isAlone = second.isAlone = false;
}

std::optional<double> getHeight(const IObjectProvider& objects, const Places::key_type& key)
{
    const auto& [id, corner] = key;
    if (const auto* shape = shapeCast<CRouteBasedShape>(objects.get(id)))
        return shape->getPlacement().GetOrigin().z;
    const CMepRoute* route = findRoute(objects, id);
    return route && corner <= route->getPath()->GetSegmentsCount()
               ? std::optional(route->getPath()->PointOn(double(*corner)).z)
               : std::nullopt;
}

struct UprightPipe
{
    Place* lower;
    Place* upper;
    double room;                     // by which it can become shorter
    std::pair<double, double> order; // by the length of its run, the straight piece of the route, and upwards on that

    double getShortage() const { return *getWhole(*lower).lift - *getWhole(*upper).lift - room; }
};

class CNetworkLift
{
public:
    CNetworkLift(const MepNetwork& network, const RouteEndMoves& ports, const ITransaction& model) : m_model(model)
    {
        const CRouteContents contents(model, network.routes);
        for (const std::uint32_t id : network.routes)
            if (const CMepRoute* route = findRoute(model, id))
                addRoute(*route, contents.getRouteBasedShapes({id}));
        addStoreys(getStoreys(network.terminals));
        for (const auto& [end, move] : ports) {
            Place& place = getWhole(getCorner(*findRoute(model, end.first), end.second));
            m_isSound &= !place.isHeld || std::abs(*place.lift - move.z) <= c_onRoute;
            place.lift = move.z;
            place.isHeld = true;
        }
    }

    // False when not all can stay joined.
    bool solve()
    {
        spread();
        makeRoom(&UprightPipe::upper, 1);
        makeRoom(&UprightPipe::lower, -1);
        return m_isSound && std::ranges::none_of(m_pipes, isShort);
    }

    double getLift(std::uint32_t id, std::optional<std::size_t> corner = {})
    {
        return getWhole(m_places[{id, corner}]).lift.value_or(0);
    }

private:
    Place& getCorner(const CMepRoute& route, RouteEnd end)
    {
        return m_places[{route.getId(), getEndCorner(route, end)}];
    }

    void addRoute(const CMepRoute& route, const CItemIdSet& shapeIds)
    {
        struct Stop
        {
            double first;
            double last;
            Place* place;
            std::size_t segment = 0; // that leads on from a corner
        };
        const MbContour3D& path = *route.getPath();
        std::vector<Stop> stops;
        const auto add = [&](double t, Place& place, std::size_t segment = 0) {
            const double length = path.CalculateLength(path.GetTMin(), t);
            stops.push_back({length, length, &place, segment});
        };
        for (std::size_t i = 0; i <= path.GetSegmentsCount(); ++i)
            add(double(i), m_places[{route.getId(), i}], std::min(i, path.GetSegmentsCount() - 1));
        for (const RouteBranch& branch : getRouteBranches(route, m_model))
            add(branch.t, getCorner(*findRoute(m_model, branch.routeId), branch.end));
        for (const std::uint32_t id : shapeIds)
            if (const auto stretch = getRouteStretch(*shapeCast<CRouteBasedShape>(m_model.get(id)), path))
                stops.push_back({stretch->first, stretch->last, &m_places[{id, {}}]});
        std::ranges::stable_sort(stops, {}, &Stop::first);

        Stop last = stops.front();
        for (const Stop& stop : stops) {
            const MbVector3D along = getSegmentVector(route, last.segment);
            const double gap = stop.first - last.last;
            const double room = gap - 2 * c_leastPipe;
            if (gap <= c_leastPipe || !along.Colinear(MbVector3D::zAxis, linked::c_parallel))
                join(*last.place, *stop.place);
            else if (along.z > 0)
                m_pipes.push_back({last.place, stop.place, room, {along.Length(), stop.first}});
            else
                m_pipes.push_back({stop.place, last.place, room, {along.Length(), -stop.first}});
            const std::size_t segment = std::max(last.segment, stop.segment);
            if (stop.last >= last.last)
                last = stop;
            last.segment = segment;
        }
    }

    // How far storeys go, by their heights before. Where others stand beside those of the equipment, as in a house next
    // door, they don't count.
    std::map<double, double> getStoreys(const CItemIdSet& terminalIds) const
    {
        const IObjectProvider& base = m_model.getBase();
        std::map<double, double> storeys;
        const auto add = [&](std::uint32_t levelId, double distance) {
            const auto *before = shapeCast<drawing::CLevel>(base.get(levelId)),
                       *now = shapeCast<drawing::CLevel>(m_model.get(levelId));
            if (!before || !now)
                return;
            const double height = before->getElevation();
            if (const auto next = storeys.lower_bound(height - distance);
                next == storeys.end() || next->first > height + distance)
                storeys.emplace(height, now->getElevation() - height);
        };
        for (const std::uint32_t id : terminalIds)
            add(CAltitudeGetter(base).findLevelId(base.get(id)), 0);
        for (const std::uint32_t id : base.getIdsByType(drawing::CLevel::c_typeCode))
            add(id, c_underFloor);
        return storeys;
    }

    // What is in the height of a storey goes with it, unless it was put elsewhere. Near to a floor, and at the free end
    // of an upright pipe, that is left to what is next to it.
    void addStoreys(const std::map<double, double>& storeys)
    {
        const auto find = [&](double height) {
            const auto above = storeys.upper_bound(height);
            return above == storeys.begin() ? above : std::prev(above);
        };
        for (auto& [key, place] : m_places) {
            const auto height = getHeight(m_model.getBase(), key);
            if (!height || std::abs(*height - *getHeight(m_model, key)) > c_onRoute || (key.second && place.isAlone))
                continue;
            if (const auto storey = find(*height - c_overFloor);
                storey != storeys.end() && storey == find(*height + c_underFloor))
                getWhole(place).lift = storey->second;
        }
    }

    // From what knows its way to what doesn't, along the shortest runs first, and from below on each.
    void spread()
    {
        std::ranges::sort(m_pipes, {}, &UprightPipe::order);
        const auto isNext = [](const UprightPipe& pipe) {
            return getWhole(*pipe.lower).lift.has_value() != getWhole(*pipe.upper).lift.has_value();
        };
        for (auto next = m_pipes.begin(); (next = std::ranges::find_if(m_pipes, isNext)) != m_pipes.end();) {
            auto &lower = getWhole(*next->lower).lift, &upper = getWhole(*next->upper).lift;
            (lower ? upper : lower) = lower ? lower : upper;
        }
        for (auto& [key, place] : m_places)
            if (!place.lift)
                place.lift = 0;
    }

    static bool isShort(const UprightPipe& pipe) { return pipe.getShortage() > c_leastMove; }

    // Lets one end of the pipes that would lose their length give way, and what is next to it then.
    void makeRoom(Place* UprightPipe::*end, double way)
    {
        const auto isNext = [&](const UprightPipe& pipe) { return isShort(pipe) && !getWhole(*(pipe.*end)).isHeld; };
        for (std::size_t round = 0; round < m_pipes.size() && std::ranges::any_of(m_pipes, isNext); ++round)
            for (const UprightPipe& pipe : m_pipes)
                if (isNext(pipe))
                    *getWhole(*(pipe.*end)).lift += way * pipe.getShortage();
    }

    const ITransaction& m_model;
    Places m_places;
    std::vector<UprightPipe> m_pipes;
    bool m_isSound = true;
};

} // namespace

bool liftNetwork(const MepNetwork& network, const IConnectorsProvider& connectors, ITransaction& transaction)
{
    CNetworkLift lift(network, findMovesToPorts(network.terminals, connectors, transaction), transaction);
    if (!lift.solve())
        return false;
    for (const std::uint32_t id : CRouteContents(transaction, network.routes).getRouteBasedShapes(network.routes))
        if (const double by = lift.getLift(id); by != 0) {
            auto& shape = *shapeCast<CRouteBasedShape>(transaction.getForModify(id));
            MbPlacement3D placement = shape.getPlacement();
            placement.Move({0, 0, by});
            shape.setPlacement(placement);
        }
    for (const std::uint32_t id : network.routes) {
        const CMepRoute* route = findRoute(transaction, id);
        if (!route)
            continue;
        const RoutePath path = route->getRoutePath();
        std::vector<SPtr<MbCurve3D>> pieces;
        for (std::size_t i = 0; i < path.curve->GetSegmentsCount(); ++i) {
            const MbCurve3D& piece = *path.curve->GetSegment(i);
            pieces.emplace_back(
                new MbLineSegment3D(piece.GetLimitPoint(1) + MbVector3D(0, 0, lift.getLift(id, i)),
                                    piece.GetLimitPoint(2) + MbVector3D(0, 0, lift.getLift(id, i + 1))));
            pieces.back()->SetCurveName(piece.GetCurveName());
        }
        if (const RoutePath lifted(new MbContour3D(std::move(pieces)), path.pointIds); !(lifted == path))
            shapeCast<CMepRoute>(transaction.getForModify(id))->setRoutePath(lifted);
    }
    return true;
}

} // namespace aec
