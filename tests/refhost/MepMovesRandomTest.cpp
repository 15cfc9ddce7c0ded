// Networks of routes, branches, bypasses, fittings, pipes and equipment, made at random, of which random parts are
// moved. Whatever is moved, what was joined stays joined, pieces of routes stay parallel to what they were, what has
// nothing to do with it stays as it is, and a refused move changes nothing at all.
#include "aecmath/Curves3D.h"
#include "model/AllowingValidator.h"
#include "model/activities/AfterChange.h"
#include "model/activities/ObjectChanges.h"
#include "model/activities/ShapesMover.h"
#include "model/mep/Equipment.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mep/RouteBasedShapePlacer.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/mep/RoutePlaces.h"
#include "model/mep/RoutePoint.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/ShapeEvents.h"
#include "refhost/house/Lines.h"

#include <gtest/gtest.h>

#include <random>

using namespace aec;

namespace {

// The ids under which the constructor registers the styles; addValve and addFitting refer to the
// styles by these numbers alone.
constexpr std::uint32_t c_valve = 2, c_bend = 3, c_tee = 4;
constexpr double c_eps = 1e-5;

// From one fitting on a route to the next.
struct Gap
{
    // Either id may belong to no object. removeIfTight asks for less room in that case.
    std::uint32_t startId;
    std::uint32_t endId;
    double length; // less than 0 where they overlap
};

// Takes the stops of a route in order and pairs each with the one before, so n stops give n - 1
// gaps. If one fitting ends at 1200 along the path and the next begins at 1500, the gap is 300; if
// it begins at 1150, the gap is -50. The route has to exist.
std::vector<Gap> findGaps(std::uint32_t routeId, const IObjectProvider& objects)
{
    const MbContour3D& path = *findRoute(objects, routeId)->getPath();
    const auto getStretch = [&](const RouteStop& stop) {
        const double length = path.CalculateLength(path.GetTMin(), stop.t);
        const auto* shape = shapeCast<CRouteBasedShape>(objects.get(stop.itemId));
        // A stop that is not a route-based shape, or has no stretch on this path, counts as a mere
        // point: its first and last are both its length from the start of the path.
        return (shape ? getRouteStretch(*shape, path) : std::nullopt).value_or(RouteStretch{length, length});
    };
    std::vector<Gap> gaps;
    const auto stops = getRouteStops(routeId, CRouteContents(objects));
    for (std::size_t i = 1; i < stops.size(); ++i)
        gaps.push_back(
            {stops[i - 1].itemId, stops[i].itemId, getStretch(stops[i]).first - getStretch(stops[i - 1]).last});
    return gaps;
}

// Builds a network from a seed, and then draws the parts and moves to try on it. One generator
// serves both, so an additional draw anywhere changes what comes after it for that seed. The steps
// of construction build on one another: routes need objects to end at, valves and fittings need
// routes, and pipes fill what room is left between them.
class CRandomNetwork
{
public:
    explicit CRandomNetwork(unsigned seed) : m_random(seed)
    {
        m_project.styles().getStyles<CPipeAccessoryStyle>().addStyles(
            {{c_valve, CPipeAccessoryStyle(ePipeAccessoryCategory::Valve)}});
        m_project.styles().getStyles<CPipeComponentStyle>().addStyles(
            {{c_bend, CPipeComponentStyle(ePipeComponentCategory::Bend)},
             {c_tee, CPipeComponentStyle(ePipeComponentCategory::Tee)}});
        // At least two objects, so that drawEnd and drawParts have something to pick from in
        // m_objects.
        for (int i = draw(2, 7); i > 0; --i)
            addObject(drawPoint());
        for (int i = draw(1, 6); i > 0; --i)
            addRoute();
        for (int i = draw(0, 8); i > 0; --i)
            addValve();
        // Fittings wait until the last route is there, because a branch may have been joined to a
        // route drawn much earlier.
        for (const std::uint32_t route : m_routes)
            addFittings(route);
        for (const std::uint32_t route : m_routes)
            addPipes(route);
    }

    int draw(int from, int to) { return std::uniform_int_distribution(from, to)(m_random); }
    refhost::Project& project() { return m_project; }

    // Mostly one or two objects, else a handful of anything.
    CItemIdSet drawParts()
    {
        // Half of the time the choice is from the whole model, pipes, fittings and routes
        // included, otherwise from equipment and route points alone.
        const CItemIdSet all = m_project.objects().getAllIds();
        const bool isAnything = draw(0, 1) == 0;
        const std::vector<std::uint32_t>& parts = isAnything ? all.toVector() : m_objects;
        CItemIdSet drawn;
        // The inner draw favours small sets: with a limit of 1 to 6 drawn first, a single pick
        // comes up about 41 times in 100. The same id may be drawn twice, and the set then holds
        // fewer parts than picks.
        for (int i = draw(1, isAnything ? draw(1, 6) : 2); i > 0; --i)
            drawn.insert(parts[std::size_t(draw(0, int(parts.size()) - 1))]);
        return drawn;
    }

    MbVector3D drawMove()
    {
        // A third of the draws give 0 outright, so moves along one axis or in one plane are
        // common, and a move may be zero altogether. Otherwise 3 and 7 give 150.7, and the range
        // is -500 to 500.9.
        const auto part = [&] { return draw(0, 2) == 0 ? 0. : 50. * draw(-10, 10) + 0.1 * draw(0, 9); };
        return {part(), part(), part()};
    }

private:
    // The coarse grid makes objects line up often in y and z. In x up to 99 / 7, about 14.1, is
    // added, so that two of them may be very nearly in line and routes get short steps.
    MbCartPoint3D drawPoint() { return {1000. * draw(0, 9) + draw(0, 99) / 7., 1000. * draw(0, 9), 500. * draw(0, 6)}; }

    std::uint32_t addObject(const MbCartPoint3D& point)
    {
        const auto place = [&](auto& object) { object.setPlacement(MbPlacement3D(point)); };
        m_objects.push_back(draw(0, 3) == 0 ? m_project.add<CRoutePoint>(place) : m_project.add<CMepEquipment2>(place));
        return m_objects.back();
    }

    struct End
    {
        std::uint32_t itemId;
        MbCartPoint3D point;
    };

    // An object, a point of another route, or nothing.
    End drawEnd()
    {
        // Of ten draws one gives a loose end, four a point of an earlier route and five an object.
        // While there are no routes, those four go to objects as well.
        const int kind = draw(0, 9);
        if (kind == 0)
            return {ReservedItemId::ItemNoName, drawPoint()};
        if (kind < 5 && !m_routes.empty()) {
            const std::uint32_t route = m_routes[std::size_t(draw(0, int(m_routes.size()) - 1))];
            const MbContour3D& path = *findRoute(m_project.objects(), route)->getPath();
            // The eighths of the parameter range include 8 / 8, so a branch may also start at the
            // very end of another route.
            return {route, path.PointOn(path.GetTMax() * draw(0, 8) / 8)};
        }
        const std::uint32_t id = m_objects[std::size_t(draw(0, int(m_objects.size()) - 1))];
        // The end lies beside and above the origin of the object, not on it. That is why getJoint
        // measures an offset and does not expect the points to meet.
        const MbVector3D toPort(100. * draw(0, 3), 0, 100);
        return {id, m_project.get<CPlacementBasedShape>(id).getPlacement().GetOrigin() + toPort};
    }

    void addRoute()
    {
        // Both ends are drawn before the route exists, so it cannot branch off itself, but both
        // may lie on one earlier route, which makes a bypass.
        const End from = drawEnd(), to = drawEnd();
        std::vector<MbCartPoint3D> points{from.point};
        // The route goes to its target one coordinate at a time, in shuffled order. From (0, 0, 0)
        // to (1000, 0, 500) in the order z, x, y it passes (0, 0, 500) and reaches the target with
        // x; y adds no point, as it already agrees.
        std::vector<double MbCartPoint3D::*> axes{&MbCartPoint3D::x, &MbCartPoint3D::y, &MbCartPoint3D::z};
        std::ranges::shuffle(axes, m_random);
        if (draw(0, 4) == 0)
            axes.pop_back(); // the last piece runs aslant
        if (draw(0, 2) == 0)
            points.push_back(points.back() + MbVector3D(0, 0, 700));
        for (const auto axis : axes) {
            MbCartPoint3D next = points.back();
            next.*axis = to.point.*axis;
            if (!next.IsSame(points.back()))
                points.push_back(next);
        }
        if (!to.point.IsSame(points.back()))
            points.push_back(to.point);
        // Both vectors start at the middle point, so going straight on gives an angle of pi and
        // turning back gives 0. A rise to z 700 followed by a descent to z 500 is such a case, and
        // the route is dropped.
        for (std::size_t i = 2; i < points.size(); ++i)
            if ((points[i] - points[i - 1]).Angle(points[i - 2] - points[i - 1]) < 1e-6)
                return; // it would run back on itself
        if (points.size() < 2)
            return;
        const std::uint32_t route = m_water.addRoute(points);
        // A loose end carries an id with no object behind it and is left unjoined.
        if (m_project.objects().get(from.itemId))
            m_water.join(route, &RouteTerminals::source, from.itemId);
        if (m_project.objects().get(to.itemId))
            m_water.join(route, &RouteTerminals::target, to.itemId, 1);
        m_routes.push_back(route);
    }

    void addValve()
    {
        // addRoute may give up, so there may be no route at all.
        if (m_routes.empty())
            return;
        const std::uint32_t route = m_routes[std::size_t(draw(0, int(m_routes.size()) - 1))];
        const MbContour3D& path = *findRoute(m_project.objects(), route)->getPath();
        const MbCurve3D& piece = *path.GetSegment(std::size_t(draw(0, int(path.GetSegmentsCount()) - 1)));
        const MbVector3D along = piece.GetLimitTangent(1);
        // The valve goes into the model first, because the room around it is measured there, and
        // is taken out again if it does not fit.
        removeIfTight(m_project.add<CPipeAccessory>([&](CPipeAccessory& valve) {
            valve.setStyleId(c_valve);
            valve.setRoutes({route}, eRoutePlacement::Attached);
            // From one to nine tenths along the piece, so a valve does not start out on a corner.
            valve.setPlacement(MbPlacement3D(along, MbVector3D::zAxis | along, piece.PointOn(draw(1, 9) / 10.)));
        }));
    }

    // A fitting at a corner or a branch, if it has a way to sit there.
    void addFitting(std::uint32_t route, const MbCartPoint3D& point, std::uint32_t style)
    {
        const std::uint32_t id = m_water.add<CPipeComponent>(route, point, style);
        m_project.edit([&](ITransaction& model) {
            auto& fitting = *shapeCast<CPipeComponent>(model.getForModify(id));
            // The candidates are worked out for a fitting that is already in the model. The first
            // one decides both its placement and its routes; with none, the fitting is removed,
            // and removeIfTight then finds no shape and returns.
            if (const auto ways = getPlacementCandidates(point, fitting, route, model); ways.empty()) {
                model.remove(id);
            } else {
                fitting.setPlacement(ways.front().placement);
                fitting.setRoutes(ways.front().routeIds, eRoutePlacement::Attached);
            }
        });
        removeIfTight(id);
    }

    // A fitting sits on its routes, with pipes between it and the next.
    void removeIfTight(std::uint32_t id)
    {
        const IObjectProvider& objects = m_project.objects();
        const auto* shape = shapeCast<CRouteBasedShape>(objects.get(id));
        const auto isTight = [&](std::uint32_t route) {
            // A shape with no stretch on one of its routes goes too, as findGaps would take it for
            // a mere point there.
            return !getRouteStretch(*shape, *findRoute(objects, route)->getPath()) ||
                   std::ranges::any_of(findGaps(route, objects), [&](const Gap& gap) {
                       // Between two objects there must be room for the shortest pipe. Where one
                       // side has no object, it is enough that nothing overlaps. All gaps of the
                       // route are looked at, not just those beside the new shape.
                       return gap.length < (objects.get(gap.startId) && objects.get(gap.endId) ? c_leastPipe : 0);
                   });
        };
        if (!shape || std::ranges::none_of(shape->getRouteIds(), isTight))
            return;
        m_project.edit([&](ITransaction& model) { model.remove(id); });
    }

    void addFittings(std::uint32_t id)
    {
        const CMepRoute& route = *findRoute(m_project.objects(), id);
        // Tees go in before bends, so where a corner is too close to a branch it is the bend that
        // gives way.
        for (const RouteBranch& branch : getRouteBranches(route, m_project.objects()))
            if (draw(0, 2) > 0)
                addFitting(id, route.getPath()->PointOn(branch.t), c_tee);
        // The start of segment i is the corner between i - 1 and i. Starting at 1 leaves out the
        // start of the route, and a route of one segment gets no bends.
        for (std::size_t i = 1; i < route.getPath()->GetSegmentsCount(); ++i)
            if (draw(0, 2) == 0)
                addFitting(id, route.getPath()->GetSegment(i)->GetLimitPoint(1), c_bend);
    }

    void addPipes(std::uint32_t route)
    {
        // The gaps are found once, before the first pipe is added. A gap of exactly c_leastPipe
        // passes removeIfTight but gets no pipe, which agrees with hasRoom in expectPipesInGaps.
        for (const Gap& gap : findGaps(route, m_project.objects()))
            if (gap.length > c_leastPipe)
                m_water.addSegment<CMepPipe>(route, gap.startId, gap.endId);
    }

    std::mt19937 m_random;
    refhost::Project m_project;
    refhost::Network m_water{m_project, eSystemType::ColdWater};
    std::vector<std::uint32_t> m_objects;
    std::vector<std::uint32_t> m_routes;
};

// Objects without a placement of their own read as lying at the origin. Callers therefore deal
// with routes before they come here.
MbCartPoint3D placeOf(const IModelObject& object)
{
    if (const auto* shape = shapeCast<CRouteBasedShape>(&object))
        return shape->getPlacement().GetOrigin();
    const auto* shape = shapeCast<CPlacementBasedShape>(&object);
    return shape ? shape->getPlacement().GetOrigin() : MbCartPoint3D();
}

using Snapshot = std::map<std::uint32_t, std::unique_ptr<IModelObject>>;

Snapshot takeSnapshot(const IObjectProvider& objects)
{
    Snapshot snapshot;
    // Clones, so that a later change to the model leaves the snapshot as it was.
    for (const std::uint32_t id : objects.getAllIds())
        snapshot.emplace(id, objects.get(id)->clone());
    return snapshot;
}

// Whether an object went exactly so far. Pipes go with their routes.
bool hasMoved(const IModelObject& before, const IModelObject& after, const MbVector3D& by)
{
    // Compares without a tolerance: each coordinate has to be the very sum that floating-point
    // addition gives.
    const auto isSame = [&](const MbCartPoint3D& a, const MbCartPoint3D& b) {
        return a.x + by.x == b.x && a.y + by.y == b.y && a.z + by.z == b.z;
    };
    const auto* route = shapeCast<CMepRoute>(&before);
    // A pipe passes if it is equal to what it was, whatever the move. An object without a
    // placement passes only for a zero move, since it reads as the origin both times.
    if (!route)
        return shapeCast<CFlowSegment>(&before) ? before.isEqual(after) : isSame(placeOf(before), placeOf(after));
    const MbContour3D &a = *route->getPath(), &b = *shapeCast<CMepRoute>(&after)->getPath();
    // A route that gained or lost a segment has not simply moved, and its segments are then not
    // compared.
    bool areSame = a.GetSegmentsCount() == b.GetSegmentsCount();
    for (std::size_t i = 0; areSame && i < a.GetSegmentsCount(); ++i)
        for (const int end : {1, 2})
            areSame &= isSame(a.GetSegment(i)->GetLimitPoint(end), b.GetSegment(i)->GetLimitPoint(end));
    return areSame;
}

bool isUntouched(const IModelObject& before, const IModelObject& after)
{
    return hasMoved(before, after, {}) && before.isEqual(after);
}

// All that the parts hang together with, and what lies on it.
CItemIdSet collectReachable(const CItemIdSet& parts, const IObjectProvider& objects)
{
    CItemIdSet reachable = parts;
    for (const std::uint32_t id : parts)
        if (const IModelObject* component = objects.get(id))
            reachable |= component->getCarrierIds();
    // Runs over a copy, because the set grows inside the loop. The carriers added above are what
    // lead from a valve or fitting to its route, and so to the network around it.
    for (const std::uint32_t id : CItemIdSet(reachable)) {
        const MepNetwork network = collectNetwork(id, objects);
        reachable |= network.terminals | network.routes | objects.getCarriedIds(network.routes);
    }
    return reachable;
}

// Where an end lies, measured from what it is joined to.
MbVector3D getJoint(const CMepRoute& route, RouteEnd end, const IModelObject& item)
{
    const MbCartPoint3D point = getRouteEndPoint(route, end);
    if (const auto* parent = shapeCast<CMepRoute>(&item)) {
        // On a parent route the offset is taken to the nearest point of the path. A branch may
        // thus slide along its parent and still count as joined, while one that comes off it does
        // not.
        const MbContour3D& path = *parent->getPath();
        return point - path.PointOn(path.NearPointProjection(point));
    }
    return point - placeOf(item);
}

void expectJoined(const CMepRoute& before, const CMepRoute& after, const Snapshot& snapshot,
                  const IObjectProvider& objects)
{
    for (const RouteEnd end : c_routeEnds) {
        // What an end was joined to is read from the route as it was. A loose end has no entry in
        // the snapshot and is passed over.
        const auto item = snapshot.find(getRouteTerminal(before, end).itemId);
        if (item == snapshot.end())
            continue;
        // Each offset is measured within its own state: the new route against the item as it is
        // now, the old route against its clone.
        const MbVector3D joint = getJoint(after, end, *objects.get(item->first));
        EXPECT_LT((joint - getJoint(before, end, *item->second)).Length(), c_eps)
            << "end " << int(end) << " of route " << before.getId().getItemId() << " at " << item->first;
    }
}

void expectParallel(const CMepRoute& before, const CMepRoute& after, const IObjectProvider& objects)
{
    const auto& ids = before.getRoutePath().pointIds;
    // Corners are matched by id and not by index, because a move may drop some of them and shift
    // the rest.
    const auto cornerOf = [&](std::size_t i) {
        return std::size_t(std::ranges::find(ids, after.getRoutePath().pointIds.at(i)) - ids.begin());
    };
    const std::size_t count = after.getPath()->GetSegmentsCount();
    // A path of n segments needs n + 1 corner ids; without them the lookup below would pair the
    // wrong corners.
    ASSERT_EQ(after.getRoutePath().pointIds.size(), count + 1);
    for (std::size_t i = 0; i < count; ++i) {
        const MbVector3D vector = getSegmentVector(after, i);
        bool isParallel = false;
        // A new segment may stand for several old ones. If the corners were 10, 11, 12, 13 and are
        // now 10, 12, 13, segment 0 covers the old segments 0 and 1 and has to be parallel to one
        // of them. The last segment reaches to the old end, whatever id its own end has.
        const std::size_t last = i + 1 == count ? ids.size() - 1 : cornerOf(i + 1);
        for (std::size_t old = cornerOf(i); old < last; ++old)
            isParallel |= vector.NormalComponent(getSegmentVector(before, old)).Length() < c_eps;
        EXPECT_TRUE(isParallel) << "segment " << i << " of route " << after.getId().getItemId();
    }
    // Pipes still leave equipment the way they did.
    for (const RouteEnd end : c_routeEnds) {
        if (!shapeCast<CMepEquipment2>(objects.get(getRouteTerminal(before, end).itemId)))
            continue;
        // The check above lets a segment turn round to face the other way; this one does not. A
        // product of unit tangents above 0.999 allows about 2.6 degrees. The value of RouteEnd
        // serves as the number of the curve's limit.
        EXPECT_GT(before.getPath()->GetLimitTangent(int(end)) * after.getPath()->GetLimitTangent(int(end)), 0.999)
            << "end " << int(end) << " of route " << after.getId().getItemId();
    }
}

// The ports of all fittings that lie on their routes.
std::map<std::uint32_t, std::size_t> countPorts(const IObjectProvider& objects)
{
    std::map<std::uint32_t, std::size_t> ports;
    for (const std::uint32_t id : objects.getIdsByType(CRouteBasedShape::c_typeCode)) {
        const auto& shape = *shapeCast<CRouteBasedShape>(objects.get(id));
        // Ports are given in the shape's own coordinates, so its matrix brings them into the model
        // before they are held against the paths. A port counts once, even if it lies on two
        // routes.
        for (const MbPlacement3D& port : getConnectorPlacements(&shape))
            ports[id] += std::ranges::any_of(shape.getRouteIds(), [&](std::uint32_t route) {
                return findRoute(objects, route)->getPath()->IsPointOn(port.GetOrigin() * shape.getMatrix(), c_eps);
            });
    }
    return ports;
}

// Every pipe fills a gap of its own. Returns how many gaps are empty, and fittings overlap.
std::size_t expectPipesInGaps(const IObjectProvider& objects)
{
    const CRouteContents contents(objects);
    std::size_t pipes = 0, faults = 0;
    for (const std::uint32_t routeId : objects.getIdsByType(CMepRoute::c_typeCode))
        for (const Gap& gap : findGaps(routeId, objects)) {
            const std::size_t count = contents.getFlowSegmentsBetween(routeId, gap.startId, gap.endId).size();
            const bool hasRoom = gap.length > c_leastPipe;
            // hasRoom counts as 1 or 0 here: at most one pipe where there is room, and none where
            // there is not.
            EXPECT_LE(count, hasRoom) << "pipes on route " << routeId << " after " << gap.startId;
            pipes += count;
            // An empty gap with room is a fault, and so is an overlap deeper than c_onRoute. A
            // small gap without a pipe is neither. Faults are returned and not failed on, so that
            // a caller can compare them with those from before.
            faults += hasRoom ? count == 0 : gap.length < -c_onRoute;
        }
    const CItemIdSet routes = objects.getIdsByType(CMepRoute::c_typeCode);
    // Catches pipes whose two ends are no longer neighbours on a route: they are still in the
    // model, but the loop over the gaps does not meet them.
    EXPECT_EQ(contents.getFlowSegments(routes).size(), pipes) << "some pipes fill no gap";
    return faults;
}

// Hears what is really written.
struct Changes final : ISceneObserver
{
    void onBeforeStorageChanged(const CItemIdSet&, const CItemIdSet&, const CItemIdSet&) override {}
    void onStorageChanged(const CItemIdSet& created, const CItemIdSet& modified, const CItemIdSet& removed) override
    {
        // Keeps the last notification only, so the test empties ids before each move.
        ids = created | modified | removed;
    }
    void onShapesRefreshed(const CItemIdSet&) override {}

    CItemIdSet ids;
};

} // namespace

TEST(MepMovesRandom, KeepJoinedWhatIsJoined)
{
    int done = 0;
    for (unsigned seed = 0; seed < 500 && !testing::Test::HasFailure(); ++seed) {
        CRandomNetwork network(seed);
        refhost::Project& project = network.project();
        const IObjectProvider& objects = project.objects();
        Changes changes;
        project.scene().getSceneObservers().addListener(&changes);
        for (int round = 0; round < 3; ++round) {
            SCOPED_TRACE(testing::Message() << "seed " << seed << ", round " << round);
            const CItemIdSet parts = network.drawParts();
            // Taken before the move, while the old joints can still be followed. Outside this set
            // nothing may change.
            CItemIdSet reachable = collectReachable(parts, objects);
            const Snapshot before = takeSnapshot(objects);
            const auto ports = countPorts(objects);
            const std::size_t faults = expectPipesInGaps(objects);
            // Moving a pipe itself may leave its gap empty, so new faults are excused for such a
            // move.
            const bool movesPipes = !filterByTypes(objects, parts, {CMepPipe::c_typeCode}).getIds().empty();
            changes.ids = {};
            // A refused move must not reach the observer at all, not even as a write that changes
            // nothing.
            if (!project.move(parts, network.drawMove())) {
                EXPECT_TRUE(changes.ids.empty());
                continue;
            }
            // A move that is accepted but writes nothing, such as a zero one, does not count. Of
            // at most 1500 rounds more than 1000 have to do something, or the test would prove
            // little.
            done += !changes.ids.empty();
            reachable |= collectReachable(parts, objects); // it may have come onto other routes
            for (const auto& [id, object] : before) {
                const IModelObject* now = objects.get(id);
                // Only pipes may disappear. What is still there must either be within reach of the
                // move or be untouched.
                EXPECT_TRUE(now ? reachable.has(id) || isUntouched(*object, *now) : !!shapeCast<CMepPipe>(object.get()))
                    << "object " << id;
                if (const auto* route = shapeCast<CMepRoute>(object.get())) {
                    expectJoined(*route, *findRoute(objects, id), before, objects);
                    expectParallel(*route, *findRoute(objects, id), objects);
                }
            }
            // A fitting that was not moved itself must have at least as many ports on its routes
            // as before; one among the parts may be taken off them.
            for (const auto& [id, count] : countPorts(objects))
                EXPECT_TRUE(parts.has(id) || count >= ports.at(id)) << "fitting " << id;
            // A network without faults must stay without them, unless pipes were among the parts.
            // One that already had some is let off.
            EXPECT_TRUE(expectPipesInGaps(objects) == 0 || faults > 0 || movesPipes);
        }
    }
    EXPECT_GT(done, 1000);
}

namespace {

// Something else for each class, written without a look at what hangs on it.
void changeAlone(IModelObject& object, CRandomNetwork& network)
{
    const MbVector3D by = network.drawMove();
    const auto move = [&](auto& shape) {
        MbPlacement3D placement = shape.getPlacement();
        placement.Move(by);
        shape.setPlacement(placement);
    };
    if (auto* shape = shapeCast<CRouteBasedShape>(&object))
        move(*shape);
    else if (auto* terminal = shapeCast<CPlacementBasedShape>(&object))
        move(*terminal);
    else if (auto* route = shapeCast<CMepRoute>(&object)) {
        // The pieces come from a duplicate, so the route's own path stays whole until setPath.
        std::vector<SPtr<MbCurve3D>> pieces = route->getPath()->Duplicate()->GetSegments();
        const std::size_t drawn = std::size_t(network.draw(0, int(pieces.size()) - 1));
        for (std::size_t i = drawn; i < pieces.size(); ++i)
            pieces[i]->Move(by);
        // Closes the break between the pieces that stayed and those that moved. With three pieces,
        // 1 drawn and a move of 50 up, pieces 1 and 2 rise and a riser of 50 goes in before them,
        // which makes four. If piece 0 is drawn, the whole path moves and nothing breaks; a zero
        // move would give a piece without length.
        if (drawn > 0 && !by.IsZero())
            pieces.insert(pieces.begin() + std::ptrdiff_t(drawn),
                          new MbLineSegment3D(pieces[drawn - 1]->GetLimitPoint(2), pieces[drawn]->GetLimitPoint(1)));
        route->setPath(new MbContour3D(pieces));
    }
}

void expectSame(const Snapshot& before, const IObjectProvider& objects)
{
    // The count shows objects that were added; the loop shows those that are gone or different.
    EXPECT_EQ(before.size(), objects.getAllIds().size());
    for (const auto& [id, object] : before) {
        const IModelObject* now = objects.get(id);
        EXPECT_TRUE(now && isUntouched(*object, *now)) << "object " << id;
    }
}

} // namespace

// What follows a change does so at once, and is left alone from then on.
TEST(MepMovesRandom, SettleOnce)
{
    const aec::test::AllowingValidator validator;
    int followed = 0;
    for (unsigned seed = 0; seed < 200 && !testing::Test::HasFailure(); ++seed) {
        CRandomNetwork network(seed);
        const IConnectorsProvider& connectors = *network.project().getServices().connectorsProvider;
        for (int round = 0; round < 10; ++round) {
            SCOPED_TRACE(testing::Message() << "seed " << seed << ", round " << round);
            const auto model = network.project().scene().createTransaction();
            const CItemIdSet parts = network.drawParts();
            // Even rounds go through the mover, odd ones change objects directly. If the mover
            // refuses, the round ends without a commit and the next one starts from the last
            // committed state.
            if (round % 2 == 0) {
                if (!moveObjects(parts, network.drawMove(), CShapesMover(validator), *model))
                    continue;
            } else {
                for (const std::uint32_t id : parts)
                    if (model->get(id))
                        changeAlone(*model->getForModify(id), network);
            }
            const std::size_t changed = (model->getModifiedIds() | model->getMovedIds()).size();
            updateAfterChange({}, connectors, *model);
            // Counts the odd rounds in which the update touched more objects than the lone changes
            // had, as proof that there was something to follow.
            followed += round % 2 == 1 && (model->getModifiedIds() | model->getMovedIds()).size() > changed;
            expectPipesInGaps(*model);
            const Snapshot settled = takeSnapshot(*model);
            // The second update gets the same model with nothing new changed, so it must leave
            // each object as the first one did.
            updateAfterChange({}, connectors, *model);
            expectSame(settled, *model);
            network.project().scene().commitTransaction(nullptr, *model);
        }
    }
    EXPECT_GT(followed, 200);
}

TEST(MepMovesRandom, MoveEverythingRigidly)
{
    for (unsigned seed = 0; seed < 300; ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        CRandomNetwork network(seed);
        const IObjectProvider& objects = network.project().objects();
        // The second move mixes large and small values that do not add up evenly in binary. As
        // hasMoved allows no tolerance, each point must be shifted by one addition and not
        // recomputed from its neighbours.
        for (const MbVector3D& by : {MbVector3D(), MbVector3D(1234.5, -0.1, 1e5)}) {
            const Snapshot before = takeSnapshot(objects);
            EXPECT_TRUE(network.project().move(objects.getAllIds(), by));
            for (const auto& [id, object] : before)
                EXPECT_TRUE(hasMoved(*object, *objects.get(id), by)) << "object " << id;
        }
    }
}

// A main with valves and branches, one corner of which is drawn a little aside, or all of which is turned. Afterwards
// all sits on it as before, and drawn back it is what it was.
TEST(MepMovesRandom, FollowWhatIsDrawnAside)
{
    for (unsigned seed = 0; seed < 200 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        std::mt19937 random(seed);
        const auto draw = [&](int from, int to) { return std::uniform_int_distribution(from, to)(random); };
        refhost::Project project;
        const IObjectProvider& objects = project.objects();
        const std::uint32_t pipe = project.styles().add(CMepPipeStyleDescription(0, L"Pipe", {})),
                            tee = project.styles().add(CPipeComponentStyle(ePipeComponentCategory::Tee)),
                            valve = project.styles().add(CPipeAccessoryStyle(ePipeAccessoryCategory::Valve));
        refhost::Lines<CMepPipe, CPipeComponent> lines(project, eSystemType::ColdWater);
        std::vector<MbCartPoint3D> corners{{0, 0, 0}, {8000, 0, 0}, {8000, 0, 6000}, {8000, 9000, 6000}};
        // Two to four corners, so the main has one to three pieces, which run along x, z and y in
        // turn.
        corners.resize(std::size_t(draw(2, 4)));
        const std::uint32_t main = lines.add({}, corners, {}, pipe);
        std::vector<std::pair<std::uint32_t, MbCartPoint3D>> held;
        for (std::size_t i = 1; i < corners.size(); ++i) {
            const MbVector3D vector = corners[i] - corners[i - 1], along = vector / vector.Length();
            // Rotating the coordinates of a unit vector along an axis gives the two other axes:
            // (1, 0, 0) yields (0, 0, 1) and (0, 1, 0). This holds only because each piece of the
            // main runs along an axis.
            const MbVector3D sides[] = {{along.y, along.z, along.x}, {along.z, along.x, along.y}};
            // The first item sits 1000 from the corner, the next ones 800 to 2000 further on, and
            // the last more than 900 before the end, which leaves room for fittings and pipes.
            for (double length = 1000; length < vector.Length() - 900; length += draw(8, 20) * 100) {
                const MbCartPoint3D point = corners[i - 1] + along * length;
                if (draw(0, 1) == 0) {
                    lines.addAccessory<CPipeAccessory>(main, point, valve);
                    continue;
                }
                const int side = draw(0, 1);
                std::vector<MbCartPoint3D> way{point, point + sides[side] * draw(10, 30) * 100};
                if (draw(0, 1) == 0)
                    way.push_back(way.back() + sides[1 - side] * draw(10, 30) * 100);
                const std::uint32_t branch = lines.add({}, way, {}, pipe);
                lines.addTee(main, branch, point, tee);
                // Two thirds of the branches get a route point at their far end, which has to stay
                // where it is when the main moves. The others end loose.
                if (draw(0, 2) > 0)
                    held.emplace_back(branch, way.back());
            }
        }
        lines.finish();
        for (const auto& [branch, end] : held)
            refhost::Network(project, eSystemType::ColdWater)
                .join(branch, &RouteTerminals::target,
                      project.add<CRoutePoint>([&, at = end](CRoutePoint& point) { point.setPosition(at); }));

        // Adds up, for each shape, the ports on every route it lies on, so a tee collects those on
        // the main and on its branch. A shape that has come off a route loses those ports from its
        // sum.
        const auto countPipeEnds = [&] {
            std::map<std::uint32_t, std::size_t> ends; // by shape
            for (const std::uint32_t route : objects.getIdsByType(CMepRoute::c_typeCode))
                for (const std::uint32_t id : CRouteContents(objects).getRouteBasedShapes({route}))
                    if (const auto stretch = getRouteStretch(*shapeCast<CRouteBasedShape>(objects.get(id)),
                                                             *findRoute(objects, route)->getPath()))
                        ends[id] += stretch->ports.size();
            return ends;
        };
        const Snapshot before = takeSnapshot(objects);
        const auto ends = countPipeEnds();
        // Kept to draw the main back exactly, corner ids included, and not just through the same
        // points.
        const RoutePath path = findRoute(objects, main)->getRoutePath();
        if (draw(0, 3) == 0) {
            MbMatrix3D turn;
            // At most 0.05 radians, about 2.9 degrees, around the start of the main. A corner 8000
            // away then shifts by up to about 400.
            turn.Rotate(MbAxis3D::zAxis, draw(-50, 50) / 1000.);
            for (MbCartPoint3D& corner : corners)
                corner = corner * turn;
        } else {
            const auto part = [&] { return double(draw(-300, 300)); };
            // May also pick the first or last corner, so that an end of the main is drawn aside.
            corners[std::size_t(draw(0, int(corners.size()) - 1))].Move({part(), part(), part()});
        }
        std::vector<SPtr<MbCurve3D>> pieces;
        for (std::size_t i = 1; i < corners.size(); ++i)
            pieces.emplace_back(new MbLineSegment3D(corners[i - 1], corners[i]));
        project.change<CMepRoute>(main, [&](CMepRoute& route) { route.setPath(new MbContour3D(pieces)); });
        EXPECT_EQ(countPipeEnds(), ends);
        // The lines were built without tight spots, so here no fault is excused, unlike in the
        // random networks.
        EXPECT_EQ(expectPipesInGaps(objects), 0u);
        for (const auto& [branch, end] : held)
            EXPECT_TRUE(getRouteEndPoint(*findRoute(objects, branch), RouteEnd::Target).IsSame(end, 1e-3));

        project.change<CMepRoute>(main, [&](CMepRoute& route) { route.setRoutePath(path); });
        // Shapes and routes have been recomputed twice and are compared within 1e-3. Anything else
        // must be equal to its clone, and nothing may have been lost on the way.
        for (const auto& [id, object] : before) {
            const IModelObject* now = objects.get(id);
            ASSERT_TRUE(now) << id;
            if (const auto* shape = shapeCast<CRouteBasedShape>(object.get()))
                EXPECT_TRUE(
                    aecmath::isEqual(shape->getPlacement(), shapeCast<CRouteBasedShape>(now)->getPlacement(), 1e-3))
                    << "shape " << id;
            else if (const auto* route = shapeCast<CMepRoute>(object.get()))
                EXPECT_TRUE(route->getPath()->IsSame(*findRoute(objects, id)->getPath(), 1e-3)) << "route " << id;
            else
                EXPECT_TRUE(object->isEqual(*now)) << id;
        }
    }
}
