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

class CurvesCollectorVisitor final : public IConstShapeVisitor
{
public:
    CurvesCollectorVisitor(const IObjectProvider& objects, const MbRect& area, double cutHeight)
        : m_altitudes(objects), m_area(area), m_cutHeight(cutHeight)
    {}

    const std::vector<SPtr<MbCurve>>& getCurves() const { return m_curves; }

    void visit(const CLinearShape& shape) override
    {
        if (isNear(shape.getSides()) && isCut(shape, shape.getHeight()))
            addObstacle(shape);
    }
    void visit(const CColumn& column) override
    {
        if (isCut(column, column.getHeight()))
            addObstacle(column);
    }
    void visit(const CSingleFooting& footing) override
    {
        if (isCut(footing, footing.getHeight()))
            addObstacle(footing);
    }
    void visit(const CRoom& room) override
    {
        if (!room.isAutomaticRoom() && room.getContour() && isCut(room, room.getHeight()))
            add(new MbRegion(room.getContour()->Duplicate()), DrawnRoom);
    }

private:
    bool isNear(const aecmath::CSides& sides) const
    {
        MbRect box;
        for (const auto& curve :
             {sides.getLeftCurve(), sides.getRightCurve(), sides.getBeginCurve(), sides.getEndCurve()})
            if (curve)
                box |= curve->GetGabarit();
        return box.IsIntersect(m_area);
    }
    bool isCut(const CLevelBasedShape& shape, double height) const
    {
        using aecmath::MetricPrecise;
        const double bottom = m_altitudes.getAbsoluteBaseElevation(shape);
        return !(MetricPrecise(bottom) > m_cutHeight) && MetricPrecise(bottom + height) > m_cutHeight;
    }

    void addObstacle(const IModelObject& object)
    {
        for (const SPtr<MbRegion>& region : getRoomObstacle(object).plan)
            add(region, Obstacle);
    }
    // A shape without a sound outline has no region.
    void add(const SPtr<MbRegion>& region, Source name)
    {
        if (!region || !region->GetGabarit().IsIntersect(m_area))
            return;
        const SPtr<MbRegion> plan = region->Duplicate();
        plan->SetCorrect();
        for (const SPtr<MbContour>& contour : plan->GetContours())
            for (const SPtr<MbCurve>& segment : contour->GetSegments()) {
                m_curves.push_back(segment->InverseDuplicate());
                m_curves.back()->SetCurveName(name);
            }
    }

    CAltitudeGetter m_altitudes;
    const MbRect m_area;
    double m_cutHeight;
    std::vector<SPtr<MbCurve>> m_curves;
};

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

RoomFinder::RoomFinder(const IObjectProvider& objects, const MbRect& area) : m_objects(objects), m_area(area) {}
RoomFinder::~RoomFinder() = default;

const MbEnclosures& RoomFinder::getEnclosures(double cutHeight)
{
    auto& enclosures = m_enclosures[std::llround(cutHeight / 1e-6)];
    if (!enclosures) {
        CurvesCollectorVisitor visitor(m_objects, m_area, cutHeight);
        for (const IModelObject* object : CObjectSet(m_objects, m_objects.getNonPhantomIds()))
            object->accept(visitor);
        enclosures = std::make_unique<MbEnclosures>(visitor.getCurves());
    }
    return *enclosures;
}

SPtr<MbRegion> RoomFinder::findRegion(std::uint32_t levelId, const MbCartPoint& seed, double height)
{
    const MbEnclosures& enclosures = getEnclosures(CAltitudeGetter(m_objects).getLevelElevation(levelId) + height);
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

} // namespace aec::drawing
