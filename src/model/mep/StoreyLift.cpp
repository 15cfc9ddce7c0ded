// Corners of routes, and what sits on them, go up or down as one part where no upright pipe lies between them. The
// first of these that can tell decides how far a part goes:
//
//   the equipment at which it ends
//   the storey in whose height it lies
//   equipment to which an upright pipe leads, where the part hangs under a floor and may belong to either storey
//   the part below it
#include "model/mep/StoreyLift.h"

#include "kernel/Line3D.h"
#include "kernel/LinkedPoints.h"
#include "kernel/Rect.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Level.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/mep/RoutePlaces.h"
#include "model/storage/ITransaction.h"

#include <map>

namespace aec {

namespace {

constexpr double c_underFloor = 500; // so far below a floor things may hang under it
// Floors that are nearer to each other are those of houses side by side, or of the wings of one.
constexpr double c_leastStorey = 2000;

// The heights of its floor.
struct Storey
{
    double before;
    double now;

    double getLift() const { return now - before; }
};

// Whether these are floors of houses side by side. Those of one house keep their order.
bool areBeside(const Storey& a, const Storey& b)
{
    const double before = b.before - a.before, now = b.now - a.now;
    return before * now < 0 || std::max(std::abs(before), std::abs(now)) < c_leastStorey;
}

std::optional<Storey> findStorey(std::uint32_t levelId, const ITransaction& model)
{
    const auto *before = shapeCast<drawing::CLevel>(model.getBaseObject(levelId)),
               *now = shapeCast<drawing::CLevel>(model.get(levelId));
    return before && now ? std::optional(Storey{before->getElevation(), now->getElevation()}) : std::nullopt;
}

// A device that is mounted on nothing, unless it was put elsewhere itself; else null.
const CElectricalObject* findFreeDevice(std::uint32_t id, const ITransaction& model)
{
    const auto *before = dynamic_cast<const CElectricalObject*>(model.getBaseObject(id)),
               *now = dynamic_cast<const CElectricalObject*>(model.get(id));
    const bool isFree = before && now && before->getOwnedIds().empty() && now->getOwnedIds().empty();
    return isFree && before->getPlacement() == now->getPlacement() ? now : nullptr;
}

// The storeys through which a network may run.
class CStoreys
{
public:
    // Those on which its equipment stands, and others that aren't beside these, as in a house next door.
    CStoreys(const CItemIdSet& equipmentIds, const ITransaction& model)
    {
        const IObjectProvider& base = model.getBase();
        CItemIdSet levelIds;
        for (const std::uint32_t id : equipmentIds)
            levelIds.insert(CAltitudeGetter(base).findLevelId(base.get(id)));
        for (const std::uint32_t id : levelIds)
            if (const auto storey = findStorey(id, model))
                m_storeys.push_back(*storey);
        const std::vector<Storey> own = m_storeys;
        for (const std::uint32_t id : base.getIdsByType(drawing::CLevel::c_typeCode)) {
            const auto storey = findStorey(id, model);
            const auto isBeside = [&](const Storey& other) {
                return std::abs(other.before - storey->before) < c_leastStorey;
            };
            if (storey && std::ranges::none_of(own, isBeside))
                m_storeys.push_back(*storey);
        }
    }

    bool areLifted() const
    {
        return std::ranges::any_of(m_storeys, [](const Storey& storey) { return storey.getLift() != 0; });
    }

    // Whether things at these heights may belong to a storey: from under its floor up to the next one.
    bool canHold(const Storey& storey, const MbRect1D& heights, double Storey::*floor = &Storey::before) const
    {
        const auto endsIt = [&](const Storey& next) {
            return next.*floor <= heights.min &&
                   std::max(next.before - storey.before, next.now - storey.now) >= c_leastStorey;
        };
        return storey.*floor <= heights.max + c_underFloor && std::ranges::none_of(m_storeys, endsIt);
    }

    // Whether a storey reaches to its equipment, which may stand in another one when that has come down.
    bool reachesTo(const Storey& storey, MbRect1D equipment) const
    {
        const bool wasThere = canHold(storey, equipment, &Storey::before);
        equipment.Move(storey.getLift());
        return wasThere && canHold(storey, equipment, &Storey::now);
    }

    // How far things at these heights go. Nothing when they may belong to several storeys that go unequally far.
    std::optional<double> findLift(const MbRect1D& heights) const
    {
        std::optional<double> lift;
        for (const Storey& storey : m_storeys)
            if (canHold(storey, heights)) {
                if (lift && std::abs(*lift - storey.getLift()) > c_leastMove)
                    return std::nullopt;
                lift = storey.getLift();
            }
        return lift;
    }

    // Whether this is the next floor below a device or above it.
    bool isNextTo(const Storey& storey, double device, double Storey::*floor) const
    {
        return std::ranges::none_of(m_storeys, [&](const Storey& other) {
            const bool isBetween = other.*floor <= device ? other.*floor > storey.*floor : other.*floor < storey.*floor;
            return isBetween && !areBeside(storey, other);
        });
    }

    // Of a device that is mounted on nothing. Any other goes with what carries it. It goes with the floor below it or
    // with the one above, whichever goes less far and keeps it in its storey.
    double findDeviceLift(std::uint32_t id, const ITransaction& model) const
    {
        std::optional<double> lift;
        if (const CElectricalObject* device = findFreeDevice(id, model))
            for (const Storey& storey : m_storeys) {
                const double height = device->getPlacementZ(), by = storey.getLift();
                if (isNextTo(storey, height, &Storey::before) && isNextTo(storey, height + by, &Storey::now) &&
                    (!lift || std::abs(by) < std::abs(*lift)))
                    lift = by;
            }
        return lift.value_or(0);
    }

    // That of a piece of equipment. What stands on none stays at its height, unless it is such a device.
    Storey getStoreyOf(std::uint32_t equipmentId, double height, const ITransaction& model) const
    {
        const IObjectProvider& base = model.getBase();
        const std::uint32_t levelId = CAltitudeGetter(base).findLevelId(base.get(equipmentId));
        const auto storey = findStorey(levelId, model);
        return storey ? *storey : Storey{height, height + findDeviceLift(equipmentId, model)};
    }

private:
    std::vector<Storey> m_storeys;
};

void liftDevices(const CItemIdSet& ids, const CStoreys& storeys, ITransaction& transaction)
{
    for (const std::uint32_t id : filterElectricalObjects(ids, transaction))
        if (const double by = storeys.findDeviceLift(id, transaction); by != 0) {
            auto& device = dynamic_cast<CElectricalObject&>(*transaction.getForModify(id));
            device.setPlacementZ(device.getPlacementZ() + by);
        }
}

struct Part
{
    Part* whole = nullptr; // another one that it is joined to, and that speaks for both
    MbRect1D heights{};    // before; empty when all of it was put at another height
    bool hasCorner = false;
    std::optional<Storey> storey{}; // of the equipment at which it ends
    std::optional<double> lift{};

    bool isPutElsewhere() const { return heights.min > heights.max; }
};

// By id, and by number for the corner of a route.
using Parts = std::map<std::pair<std::uint32_t, std::optional<std::size_t>>, Part>;

Part& getWhole(Part& part)
{
    Part* whole = &part;
    for (; whole->whole; whole = whole->whole)
        if (whole->whole->whole)
            whole->whole = whole->whole->whole; // a shorter way for the next one
    return *whole;
}

void join(Part& a, Part& b)
{
    if (&getWhole(a) != &getWhole(b))
        getWhole(a).whole = &getWhole(b);
}

std::optional<double> getHeight(const IObjectProvider& objects, const Parts::key_type& key)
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
    Part* lower;
    Part* upper;
    double height; // of its lower end
    double room;   // by which it can become shorter

    double getShortage() const { return *getWhole(*lower).lift - *getWhole(*upper).lift - room; }
};

class CNetworkLift
{
public:
    CNetworkLift(const MepNetwork& network, const CRouteContents& contents, const CStoreys& storeys,
                 const ITransaction& model)
        : m_storeys(storeys), m_model(model)
    {
        for (const std::uint32_t id : network.routes)
            if (const CMepRoute* route = findRoute(model, id))
                addRoute(*route, contents.getRouteBasedShapes({id}));
        std::ranges::stable_sort(m_pipes, {}, &UprightPipe::height);
        for (auto& [key, part] : m_parts) {
            Part& whole = getWhole(part);
            whole.hasCorner |= key.second.has_value();
            const auto height = getHeight(model.getBase(), key);
            if (height && std::abs(*height - *getHeight(model, key)) <= c_onRoute)
                whole.heights.Include({*height, *height});
        }
        addEquipment(network);
        decide();
    }

    double getLift(std::uint32_t id, std::optional<std::size_t> corner = {})
    {
        const auto part = m_parts.find({id, corner});
        return part == m_parts.end() ? 0 : *getWhole(part->second).lift;
    }

private:
    Part& getEnd(const CMepRoute& route, RouteEnd end)
    {
        return m_parts[{route.getId(), end == RouteEnd::Source ? 0 : route.getPath()->GetSegmentsCount()}];
    }

    void addRoute(const CMepRoute& route, const CItemIdSet& shapeIds)
    {
        struct Stop
        {
            double first; // in mm from the start of the route
            double last;
            Part* part;
        };
        const MbContour3D& path = *route.getPath();
        const auto makeStop = [&](double t, Part& part) {
            const double length = path.CalculateLength(path.GetTMin(), t);
            return Stop{length, length, &part};
        };
        std::vector<Stop> stops;
        for (const RouteBranch& branch : getRouteBranches(route, m_model))
            stops.push_back(makeStop(branch.t, getEnd(*findRoute(m_model, branch.routeId), branch.end)));
        for (const std::uint32_t id : shapeIds)
            if (const auto stretch = getRouteStretch(*shapeCast<CRouteBasedShape>(m_model.get(id)), path))
                stops.push_back({stretch->first, stretch->last, &m_parts[{id, {}}]});
        std::ranges::stable_sort(stops, {}, &Stop::first);

        const bool isCable = route.getSystemTypeGroup() == eSystemTypeGroup::Electrical;
        for (std::size_t i = 0; i < path.GetSegmentsCount(); ++i) {
            const Stop start = makeStop(double(i), m_parts[{route.getId(), i}]),
                       end = makeStop(double(i + 1), m_parts[{route.getId(), i + 1}]);
            const MbVector3D along = getSegmentVector(route, i);
            const double height = path.GetSegment(i)->GetLimitPoint(1).z;
            const auto isHere = [&](const Stop& stop) {
                return stop.last >= start.first - c_leastPipe && stop.first <= end.last + c_leastPipe;
            };
            const bool isUpright = along.Colinear(MbVector3D::zAxis, linked::c_parallel),
                       canLean = isCable && !isUpright && std::abs(along.z) > c_leastPipe &&
                                 std::ranges::none_of(stops, isHere);
            if (canLean || along.IsZero()) { // an upright one may have lost its length
                m_pipes.push_back({start.part, end.part, height, MB_MAXDOUBLE});
                continue;
            }
            Stop last = start;
            const auto lead = [&](const Stop& stop) {
                const double gap = stop.first - last.last, room = std::max(gap - 2 * c_leastPipe, 0.);
                if (!isUpright || gap <= c_leastPipe)
                    join(*last.part, *stop.part);
                else if (along.z > 0)
                    m_pipes.push_back({last.part, stop.part, height + last.last - start.first, room});
                else
                    m_pipes.push_back({stop.part, last.part, height - stop.first + start.first, room});
                if (stop.last > last.last)
                    last = stop;
            };
            for (const Stop& stop : stops)
                if (isHere(stop))
                    lead(stop);
            lead(end);
        }
    }

    // Where a part ends at several pieces that go unequally far, it goes with most of them.
    void addEquipment(const MepNetwork& network)
    {
        std::map<Part*, std::vector<Storey>> storeys;
        for (const std::uint32_t id : network.routes)
            if (const CMepRoute* route = findRoute(m_model, id))
                for (const RouteEnd end : c_routeEnds)
                    if (const std::uint32_t itemId = getRouteTerminal(*route, end).itemId;
                        network.terminals.has(itemId))
                        storeys[&getWhole(getEnd(*route, end))].push_back(
                            m_storeys.getStoreyOf(itemId, getRouteEndPoint(*route, end).z, m_model));
        for (auto& [part, all] : storeys) {
            std::ranges::sort(all, {}, [](const Storey& storey) { return std::abs(storey.getLift()); });
            part->storey = all[(all.size() - 1) / 2];
            part->lift = part->storey->getLift();
        }
    }

    void decide()
    {
        forEachWhole([&](Part& part) {
            if (part.isPutElsewhere())
                part.lift = 0;
        });
        followEquipment([&](const Part& equipment, const Part&) {
            return !equipment.isPutElsewhere() && !m_storeys.reachesTo(*equipment.storey, equipment.heights);
        });
        forEachWhole([&](Part& part) {
            if (!part.lift)
                part.lift = m_storeys.findLift(part.heights);
        });
        followEquipment([&](const Part& equipment, const Part& part) {
            return part.hasCorner && m_storeys.canHold(*equipment.storey, part.heights);
        });
        followNeighbours();
        makeRoom(&UprightPipe::lower, -1);
        makeRoom(&UprightPipe::upper, 1);
    }

    template <class Visit>
    void forEachWhole(const Visit& visit)
    {
        for (auto& [key, part] : m_parts)
            if (!part.whole)
                visit(part);
    }

    // Along upright pipes.
    template <class Condition>
    void followEquipment(const Condition& isCarried)
    {
        for (const UprightPipe& pipe : m_pipes)
            for (const auto& [end, other] : {std::pair(pipe.lower, pipe.upper), std::pair(pipe.upper, pipe.lower)}) {
                const Part& equipment = getWhole(*end);
                Part& part = getWhole(*other);
                if (equipment.storey && !part.lift && isCarried(equipment, part))
                    part.lift = equipment.storey->getLift();
            }
    }

    // From below on.
    void followNeighbours()
    {
        const auto isNext = [](const UprightPipe& pipe) {
            return getWhole(*pipe.lower).lift.has_value() != getWhole(*pipe.upper).lift.has_value();
        };
        for (auto next = m_pipes.begin(); (next = std::ranges::find_if(m_pipes, isNext)) != m_pipes.end();) {
            auto &lower = getWhole(*next->lower).lift, &upper = getWhole(*next->upper).lift;
            (lower ? upper : lower) = lower ? lower : upper;
        }
        forEachWhole([](Part& part) { part.lift = part.lift.value_or(0); });
    }

    // Lets one end of the pipes that would lose their length give way, and what is next to it then.
    void makeRoom(Part* UprightPipe::*end, double way)
    {
        bool isDone = false;
        for (std::size_t round = 0; !isDone && round < m_pipes.size(); ++round) {
            isDone = true;
            for (const UprightPipe& pipe : m_pipes)
                if (Part& part = getWhole(*(pipe.*end)); !part.storey && pipe.getShortage() > c_leastMove) {
                    *part.lift += way * pipe.getShortage();
                    isDone = false;
                }
        }
    }

    const CStoreys& m_storeys;
    const ITransaction& m_model;
    Parts m_parts;
    std::vector<UprightPipe> m_pipes;
};

void liftNetwork(const MepNetwork& network, const CRouteContents& contents, ITransaction& transaction)
{
    const CStoreys storeys(network.terminals, transaction);
    if (!storeys.areLifted())
        return;
    CNetworkLift lift(network, contents, storeys, transaction);
    for (const std::uint32_t id : contents.getRouteBasedShapes(network.routes))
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
    liftDevices(network.terminals, storeys, transaction);
}

} // namespace

void liftServices(ITransaction& transaction)
{
    const auto isLifted = [&](std::uint32_t levelId) {
        const auto storey = findStorey(levelId, transaction);
        return storey && storey->getLift() != 0;
    };
    if (std::ranges::none_of(transaction.getIdsByType(drawing::CLevel::c_typeCode), isLifted))
        return;
    const CRouteContents contents(transaction);
    CItemIdSet done;
    for (const std::uint32_t id : transaction.getIdsByType(CMepRoute::c_typeCode)) {
        if (done.has(id))
            continue;
        const MepNetwork network = collectNetwork(id, transaction);
        liftNetwork(network, contents, transaction);
        done |= network.routes | network.terminals;
    }
    liftDevices(transaction.getAllIds() - done, CStoreys({}, transaction), transaction);
}

} // namespace aec
