// Networks of routes, branches, bypasses, fittings and equipment, made at random, from which random objects are moved.
// Whatever is moved, what was joined stays joined, pieces of routes stay parallel to what they were, and a refused move
// changes nothing.
#include "aecmath/Curves3D.h"
#include "model/mep/Equipment.h"
#include "model/mep/RouteEnds.h"
#include "model/mep/RoutePoint.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "refhost/Network.h"

#include <gtest/gtest.h>

#include <random>

using namespace aec;

namespace {

constexpr std::uint32_t c_valve = 2;
constexpr double c_eps = 1e-5;

class CRandomNetwork
{
public:
    explicit CRandomNetwork(unsigned seed) : m_random(seed)
    {
        m_project.styles().getStyles<CPipeAccessoryStyle>().addStyles(
            {{c_valve, CPipeAccessoryStyle(ePipeAccessoryCategory::Valve)}});
        for (int i = draw(2, 7); i > 0; --i)
            addObject(drawPoint());
        for (int i = draw(1, 6); i > 0; --i)
            addRoute();
        for (int i = draw(0, 8); i > 0; --i)
            addValve();
    }

    int draw(int from, int to) { return std::uniform_int_distribution(from, to)(m_random); }
    refhost::Project& project() { return m_project; }
    const std::vector<std::uint32_t>& objects() const { return m_objects; }
    const std::vector<std::uint32_t>& routes() const { return m_routes; }

    MbVector3D drawMove()
    {
        const auto part = [&] { return draw(0, 2) == 0 ? 0. : 50. * draw(-10, 10) + 0.1 * draw(0, 9); };
        return {part(), part(), part()};
    }

private:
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
        const int kind = draw(0, 9);
        if (kind == 0)
            return {ReservedItemId::ItemNoName, drawPoint()};
        if (kind < 5 && !m_routes.empty()) {
            const std::uint32_t route = m_routes[std::size_t(draw(0, int(m_routes.size()) - 1))];
            const MbContour3D& path = *findRoute(m_project.objects(), route)->getPath();
            return {route, path.PointOn(path.GetTMax() * draw(0, 8) / 8)};
        }
        const std::uint32_t id = m_objects[std::size_t(draw(0, int(m_objects.size()) - 1))];
        const MbVector3D toPort(100. * draw(0, 3), 0, 100);
        return {id, shapeCast<CPlacementBasedShape>(m_project.objects().get(id))->getPlacement().GetOrigin() + toPort};
    }

    void addRoute()
    {
        const End from = drawEnd(), to = drawEnd();
        std::vector<MbCartPoint3D> points{from.point};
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
        if (points.size() < 2)
            return;
        const std::uint32_t route = m_water.addRoute(points);
        if (m_project.objects().get(from.itemId))
            m_water.join(route, &RouteTerminals::source, from.itemId);
        if (m_project.objects().get(to.itemId))
            m_water.join(route, &RouteTerminals::target, to.itemId, 1);
        m_routes.push_back(route);
    }

    void addValve()
    {
        if (m_routes.empty())
            return;
        const std::uint32_t route = m_routes[std::size_t(draw(0, int(m_routes.size()) - 1))];
        const MbContour3D& path = *findRoute(m_project.objects(), route)->getPath();
        const MbCurve3D& piece = *path.GetSegment(std::size_t(draw(0, int(path.GetSegmentsCount()) - 1)));
        const MbVector3D along = piece.GetLimitTangent(1);
        m_project.add<CPipeAccessory>([&](CPipeAccessory& valve) {
            valve.setStyleId(c_valve);
            valve.setRoutes({route}, eRoutePlacement::Attached);
            valve.setPlacement(MbPlacement3D(along, MbVector3D::zAxis | along, piece.PointOn(draw(1, 9) / 10.)));
        });
    }

    std::mt19937 m_random;
    refhost::Project m_project;
    refhost::Network m_water{m_project, eSystemType::ColdWater};
    std::vector<std::uint32_t> m_objects;
    std::vector<std::uint32_t> m_routes;
};

MbCartPoint3D placeOf(const IModelObject& object)
{
    const auto* shape = shapeCast<CRouteBasedShape>(&object);
    return shape ? shape->getPlacement().GetOrigin()
                 : shapeCast<CPlacementBasedShape>(&object)->getPlacement().GetOrigin();
}

bool isSameToTheLastBit(const MbCartPoint3D& a, const MbCartPoint3D& b)
{
    return a.x == b.x && a.y == b.y && a.z == b.z;
}

using Snapshot = std::map<std::uint32_t, std::unique_ptr<IModelObject>>;

Snapshot takeSnapshot(const IObjectProvider& objects)
{
    Snapshot snapshot;
    for (const std::uint32_t id : objects.getAllIds())
        snapshot.emplace(id, objects.get(id)->clone());
    return snapshot;
}

// Where an end lies, measured from what it is joined to.
MbVector3D getJoint(const CMepRoute& route, RouteEnd end, const IModelObject& item)
{
    const MbCartPoint3D point = getRouteEndPoint(route, end);
    if (const auto* parent = shapeCast<CMepRoute>(&item)) {
        const MbContour3D& path = *parent->getPath();
        return point - path.PointOn(path.NearPointProjection(point));
    }
    return point - placeOf(item);
}

std::size_t countPortsOnRoutes(const CRouteBasedShape& shape, const IObjectProvider& objects)
{
    std::size_t count = 0;
    for (const MbPlacement3D& port : getConnectorPlacements(&shape))
        for (const std::uint32_t id : shape.getRouteIds())
            count += findRoute(objects, id)->getPath()->IsPointOn(port.GetOrigin() * shape.getMatrix(), c_eps);
    return count;
}

void expectParallel(const CMepRoute& before, const CMepRoute& after)
{
    const auto& ids = before.getRoutePath().pointIds;
    const auto cornerOf = [&](std::size_t i) {
        return std::size_t(std::ranges::find(ids, after.getRoutePath().pointIds.at(i)) - ids.begin());
    };
    const std::size_t count = after.getPath()->GetSegmentsCount();
    ASSERT_EQ(after.getRoutePath().pointIds.size(), count + 1);
    for (std::size_t i = 0; i < count; ++i) {
        bool isParallel = false;
        const std::size_t last = i + 1 == count ? ids.size() - 1 : cornerOf(i + 1);
        for (std::size_t old = cornerOf(i); old < last; ++old)
            isParallel |= getSegmentVector(before, old).Colinear(getSegmentVector(after, i), 1e-3);
        EXPECT_TRUE(isParallel) << "segment " << i << " of route " << after.getId().getItemId();
    }
}

void checkMove(const Snapshot& before, const IObjectProvider& objects)
{
    for (const auto& [id, old] : before) {
        const auto* route = shapeCast<CMepRoute>(old.get());
        if (!route)
            continue;
        const CMepRoute& now = *findRoute(objects, id);
        for (const RouteEnd end : c_routeEnds) {
            const auto item = before.find(getRouteTerminal(*route, end).itemId);
            if (item == before.end())
                continue;
            const MbVector3D joint = getJoint(now, end, *objects.get(item->first));
            EXPECT_LT((joint - getJoint(*route, end, *item->second)).Length(), c_eps)
                << "end " << int(end) << " of route " << id << " at " << item->first;
        }
        expectParallel(*route, now);
    }
}

std::map<std::uint32_t, std::size_t> countPorts(const IObjectProvider& objects)
{
    std::map<std::uint32_t, std::size_t> ports;
    for (const std::uint32_t id : objects.getIdsByType(CRouteBasedShape::c_typeCode))
        ports[id] = countPortsOnRoutes(*shapeCast<CRouteBasedShape>(objects.get(id)), objects);
    return ports;
}

bool isSameToTheLastBit(const Snapshot& before, const IObjectProvider& objects, const MbVector3D& by = {})
{
    return std::ranges::all_of(before, [&](const auto& entry) {
        const IModelObject &old = *entry.second, &now = *objects.get(entry.first);
        const auto* route = shapeCast<CMepRoute>(&old);
        if (!route)
            return isSameToTheLastBit(placeOf(old) + by, placeOf(now));
        const MbContour3D &a = *route->getPath(), &b = *findRoute(objects, entry.first)->getPath();
        bool isSame = a.GetSegmentsCount() == b.GetSegmentsCount();
        for (std::size_t i = 0; isSame && i < a.GetSegmentsCount(); ++i)
            for (const int end : {1, 2})
                isSame &=
                    isSameToTheLastBit(a.GetSegment(i)->GetLimitPoint(end) + by, b.GetSegment(i)->GetLimitPoint(end));
        return isSame;
    });
}

} // namespace

TEST(MepMovesRandom, KeepJoinedWhatIsJoined)
{
    for (unsigned seed = 0; seed < 500 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        CRandomNetwork network(seed);
        refhost::Project& project = network.project();
        const IObjectProvider& objects = project.objects();
        for (int round = 0; round < 3; ++round) {
            CItemIdSet moved;
            for (int i = network.draw(1, 2); i > 0; --i)
                moved.insert(network.objects()[std::size_t(network.draw(0, int(network.objects().size()) - 1))]);
            const Snapshot before = takeSnapshot(objects);
            const auto ports = countPorts(objects);
            if (project.move(moved, network.drawMove())) {
                checkMove(before, objects);
                for (const auto& [id, count] : countPorts(objects))
                    EXPECT_GE(count, ports.at(id)) << "valve " << id;
            } else {
                EXPECT_TRUE(isSameToTheLastBit(before, objects));
            }
        }
    }
}

TEST(MepMovesRandom, MoveEverythingRigidly)
{
    for (unsigned seed = 0; seed < 300; ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        CRandomNetwork network(seed);
        for (const MbVector3D& by : {MbVector3D(), MbVector3D(1234.5, -0.1, 1e5)}) {
            const Snapshot before = takeSnapshot(network.project().objects());
            EXPECT_TRUE(network.project().move(network.project().objects().getAllIds(), by));
            EXPECT_TRUE(isSameToTheLastBit(before, network.project().objects(), by));
        }
    }
}
