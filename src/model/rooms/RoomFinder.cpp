#include "model/rooms/RoomFinder.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "kernel/Graph.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Room.h"
#include "model/storage/IObjectProvider.h"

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

std::vector<SPtr<MbCurve>> getCurves(const RoomObstacle& obstacle)
{
    const Source name = obstacle.shape->castTo(CRoom::c_typeCode) ? DrawnRoom : Obstacle;
    std::vector<SPtr<MbCurve>> curves;
    for (const SPtr<MbRegion>& region : obstacle.getPlan()) {
        region->SetCorrect();
        for (const SPtr<MbContour>& contour : region->GetContours())
            for (const SPtr<MbCurve>& segment : contour->GetSegments()) {
                curves.push_back(segment->InverseDuplicate());
                curves.back()->SetCurveName(name);
            }
    }
    return curves;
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

// What is left of a space around the seed when walls meet that end a little apart.
SPtr<MbRegion> closeGaps(const SPtr<MbRegion>& space, const MbCartPoint& seed)
{
    std::vector<SPtr<MbCurve>> edges;
    double length = 0;
    for (const SPtr<MbContour>& contour : space->GetContours()) {
        edges.push_back(contour);
        length += contour->GetMetricLength();
    }
    const SPtr<MbRegion> rest = EncloseContoursBuilder(edges, seed, aecmath::wallMeetingTolerance).GetRegion();
    // What the tolerance does to corners is no reason to take it.
    return rest && space->GetArea() - rest->GetArea() > aecmath::wallMeetingTolerance * length ? rest : space;
}

} // namespace

// The spaces between walls, whose ends a file or a plan may have rounded: those that come near each other meet. Only
// where that makes a difference the outlines are as rough.
class RoomFinder::Spaces
{
public:
    explicit Spaces(std::vector<SPtr<MbCurve>> curves)
        : m_curves(std::move(curves)), m_spaces(m_curves, aecmath::meetingTolerance)
    {}

    SPtr<MbRegion> find(const MbCartPoint& seed)
    {
        if (const SPtr<MbRegion> space = findSpace(m_spaces, seed))
            return closeGaps(space, seed);
        if (!m_roughSpaces)
            m_roughSpaces.emplace(m_curves, aecmath::wallMeetingTolerance);
        return findSpace(*m_roughSpaces, seed);
    }

private:
    std::vector<SPtr<MbCurve>> m_curves;
    MbEnclosures m_spaces;
    std::optional<MbEnclosures> m_roughSpaces;
};

// What stands at a height.
struct RoomFinder::Cut
{
    struct Part
    {
        const RoomObstacle* obstacle;
        MbRect box;
        std::vector<SPtr<MbCurve>> curves; // when somebody has asked for them
    };
    std::vector<Part> parts;
    std::optional<Spaces> all; // likewise

    std::size_t countParts(const MbRect& area) const
    {
        return std::ranges::count_if(parts, [&](const Part& part) { return part.box.IsIntersect(area); });
    }
    Spaces findSpaces(const MbRect& area)
    {
        std::vector<SPtr<MbCurve>> curves;
        for (Part& part : parts)
            if (part.box.IsIntersect(area)) {
                if (part.curves.empty())
                    part.curves = getCurves(*part.obstacle);
                curves.insert(curves.end(), part.curves.begin(), part.curves.end());
            }
        return Spaces(std::move(curves));
    }
};

RoomFinder::RoomFinder(const IObjectProvider& objects) : m_objects(objects) {}
RoomFinder::~RoomFinder() = default;

RoomFinder::Cut& RoomFinder::getCut(double height)
{
    using aecmath::MetricPrecise;
    if (m_cuts.empty())
        for (const ShapeType* type : c_roomObstacleTypes)
            for (const std::uint32_t id : m_objects.getIdsByType(type->code))
                if (const auto obstacle = findRoomObstacle(*m_objects.get(id), m_objects);
                    obstacle && !m_objects.isPhantom(id))
                    m_obstacles.push_back(*obstacle);
    const auto [found, isNew] = m_cuts.try_emplace(std::llround(height / 1e-6));
    if (isNew)
        for (const RoomObstacle& obstacle : m_obstacles) {
            const double step = shapeCast<CRoom>(obstacle.shape) ? c_floorStep : 0;
            if (!(MetricPrecise(obstacle.heights.min - step) > height) && MetricPrecise(obstacle.heights.max) > height)
                found->second.parts.push_back({&obstacle, obstacle.getBox(), {}});
        }
    return found->second;
}

SPtr<MbRegion> RoomFinder::findRegion(std::uint32_t levelId, const MbCartPoint& seed, double height, const MbRect& area,
                                      std::size_t roomCount)
{
    Cut& cut = getCut(CAltitudeGetter(m_objects).getLevelElevation(levelId) + height);
    // Many rooms cost less when all spaces are found at once.
    if (!cut.all && !area.IsEmpty() && roomCount * cut.countParts(area) < 2 * cut.parts.size()) {
        const SPtr<MbRegion> region = cut.findSpaces(area).find(seed);
        const MbRect box = region ? region->GetGabarit() : MbRect();
        if (region && area.Contains(box.GetVertex(0)) && area.Contains(box.GetVertex(2)))
            return region;
    }
    if (!cut.all)
        cut.all = cut.findSpaces({-MB_MAXDOUBLE, -MB_MAXDOUBLE, MB_MAXDOUBLE, MB_MAXDOUBLE});
    return cut.all->find(seed);
}

std::vector<SPtr<MbRegion>> RoomFinder::getObstacles(std::uint32_t levelId, double height, const MbRect& area)
{
    std::vector<SPtr<MbRegion>> plans;
    for (const Cut::Part& part : getCut(CAltitudeGetter(m_objects).getLevelElevation(levelId) + height).parts)
        if (part.box.IsIntersect(area))
            std::ranges::move(part.obstacle->getPlan(), std::back_inserter(plans));
    return plans;
}

} // namespace aec::drawing
