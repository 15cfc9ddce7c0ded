#include "model/rooms/RoomFinder.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "aecmath/Rotation.h"
#include "kernel/Graph.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Column.h"
#include "model/elements/Room.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Wall.h"
#include "model/elements/WallFooting.h"
#include "model/storage/IObjectProvider.h"
#include "model/storage/ObjectSet.h"

// Every outline goes into the search the wrong way round, so that the free space lies on the left of all curves. A
// space with an edge that runs the other way is the inside of something.
namespace aec::drawing {

namespace {

// The names of the curves.
enum Source : std::uint32_t
{
    DrawnRoom = 0,
    Obstacle = 1,
};

constexpr MbRect c_everywhere{-MB_MAXDOUBLE, -MB_MAXDOUBLE, MB_MAXDOUBLE, MB_MAXDOUBLE};

// Tells how high what bounds rooms is.
class CHeightVisitor final : public IConstShapeVisitor
{
public:
    std::optional<double> height;

    void visit(const CLinearShape& shape) override { height = shape.getHeight(); }
    void visit(const CColumn& column) override { height = column.getHeight(); }
    void visit(const CSingleFooting& footing) override { height = footing.getHeight(); }
    void visit(const CRoom& room) override
    {
        if (!room.isAutomaticRoom() && room.getContour())
            height = room.getHeight();
    }
};

bool isNear(const IModelObject& object, const MbRect& area)
{
    const auto* shape = shapeCast<CLinearShape>(&object);
    if (!shape)
        return true;
    const aecmath::CSides& sides = shape->getSides();
    MbRect box;
    for (const auto& curve : {sides.getLeftCurve(), sides.getRightCurve(), sides.getBeginCurve(), sides.getEndCurve()})
        if (curve)
            box |= curve->GetGabarit();
    return box.IsIntersect(area);
}

void addCurves(const IModelObject& object, const MbRect& area, std::vector<SPtr<MbCurve>>& curves)
{
    const auto* room = shapeCast<CRoom>(&object);
    const auto regions =
        room ? std::vector{SPtr(new MbRegion(room->getContour()->Duplicate()))} : getRoomObstacle(object).plan;
    for (const SPtr<MbRegion>& region : regions) {
        // A shape without a sound outline has no region.
        if (!region || !region->GetGabarit().IsIntersect(area))
            continue;
        const SPtr<MbRegion> plan = region->Duplicate();
        plan->SetCorrect();
        for (const SPtr<MbContour>& contour : plan->GetContours())
            for (const SPtr<MbCurve>& segment : contour->GetSegments()) {
                curves.push_back(segment->InverseDuplicate());
                curves.back()->SetCurveName(room ? DrawnRoom : Obstacle);
            }
    }
}

// Whether an island in a room is a hole, and not just one body that stands free.
bool isHole(const MbContour& island, const MbEnclosures& enclosures)
{
    const auto& segments = island.GetSegments();
    if (std::any_of(segments.begin(), segments.end(),
                    [](const SPtr<MbCurve>& segment) { return segment->GetCurveName() == DrawnRoom; }))
        return true;
    const auto place = aecmath::getAnyPointInsideContour(island);
    if (!place)
        return false;
    const MpGraph inside = enclosures.Find(*place);
    // The place may lie on an edge between two bodies.
    if (inside.GetLoopsCount() != 1)
        return true;
    const double difference = std::abs(island.GetArea()) - inside.GetLoop(0).GetContour()->GetArea();
    return std::abs(difference) > 1e-6 * island.GetMetricLength();
}

SPtr<MbRegion> findSpace(const MbEnclosures& enclosures, const MbCartPoint& seed)
{
    const MpGraph space = enclosures.Find(seed);
    if (space.GetLoopsCount() == 0)
        return nullptr;
    const MpLoop& outline = space.GetLoop(0);
    for (std::size_t i = 0; i < outline.GetEdgesCount(); ++i)
        if (!outline.GetEdge(i).sameSense)
            return nullptr;
    std::vector<SPtr<MbContour>> contours{outline.GetContour()};
    for (std::size_t i = 1; i < space.GetLoopsCount(); ++i)
        if (const SPtr<MbContour>& island = space.GetLoop(i).GetContour(); isHole(*island, enclosures))
            contours.push_back(island);
    return new MbRegion(std::move(contours), false);
}

} // namespace

RoomObstacle getRoomObstacle(const IModelObject& object)
{
    if (shapeCast<CWall>(&object) || shapeCast<CWallFooting>(&object)) { // railings bound nothing
        const auto& shape = *shapeCast<CLinearShape>(&object);
        return {{shape.getSides().getRegion()}, shape.getHeight()};
    }
    if (const auto* footing = shapeCast<CSingleFooting>(&object))
        return {{new MbRegion(footing->getLowerContour())}, footing->getHeight()};
    const auto* column = shapeCast<CColumn>(&object);
    if (!column)
        return {};
    RoomObstacle obstacle{{}, column->getHeight()};
    const SweptSection section = column->getSweptSection();
    for (const SPtr<const MbRegion>& part : section.profile->getRegions()) {
        obstacle.plan.push_back(part->Duplicate());
        obstacle.plan.back()->Transform(aecmath::toMatrix2D(section.frame.GetMatrixFrom()));
    }
    return obstacle;
}

RoomFinder::RoomFinder(const IObjectProvider& objects, std::map<std::uint32_t, MbRect> areas)
    : m_objects(objects), m_areas(std::move(areas))
{
    const CAltitudeGetter altitudes(objects);
    for (const IModelObject* object : CObjectSet(objects, objects.getNonPhantomIds())) {
        CHeightVisitor visitor;
        object->accept(visitor);
        if (!visitor.height)
            continue;
        const double bottom = altitudes.getAbsoluteBaseElevation(*shapeCast<CLevelBasedShape>(object));
        m_bounds.push_back({object, bottom, bottom + *visitor.height});
    }
}
RoomFinder::~RoomFinder() = default;

const MbEnclosures& RoomFinder::getEnclosures(double cutHeight, const MbRect& area)
{
    using aecmath::MetricPrecise;
    auto& enclosures = m_enclosures[{std::llround(cutHeight / 1e-6), &area}];
    if (!enclosures) {
        std::vector<SPtr<MbCurve>> curves;
        for (const auto& [object, bottom, top] : m_bounds)
            if (!(MetricPrecise(bottom) > cutHeight) && MetricPrecise(top) > cutHeight && isNear(*object, area))
                addCurves(*object, area, curves);
        enclosures = std::make_unique<MbEnclosures>(curves);
    }
    return *enclosures;
}

SPtr<MbRegion> RoomFinder::findRegion(std::uint32_t levelId, const MbCartPoint& seed, double height)
{
    const double cutHeight = CAltitudeGetter(m_objects).getLevelElevation(levelId) + height;
    if (const auto area = m_areas.find(levelId); area != m_areas.end()) {
        const SPtr<MbRegion> region = findSpace(getEnclosures(cutHeight, area->second), seed);
        const MbRect box = region ? region->GetGabarit() : MbRect();
        if (region && area->second.Contains(box.GetVertex(0)) && area->second.Contains(box.GetVertex(2)))
            return region;
    }
    return findSpace(getEnclosures(cutHeight, c_everywhere), seed);
}

} // namespace aec::drawing
