/*
 * Moves the ends of imported wall baselines so that walls which touch also meet in the model.
 * endBaselines gathers a Place for each wall, links those of one level whose boxes meet, and lets
 * withFittingEnd settle each end from these neighbours. The decisions rest on baselines taken
 * before any wall is changed.
 */
#include "convert/import/elements/ImportedBaselines.h"

#include "aecmath/Curves.h"
#include "kernel/Contour.h"
#include "model/elements/Wall.h"
#include "model/joints/JointHeights.h"

#include <algorithm>

namespace aec {

namespace {

using aecmath::eEndPoints;

// Neighbours are plain pointers into the vector in endBaselines, so places must not move once they
// are linked.
struct Place
{
    ImportedWall source;
    aecmath::CElement2D baseline; // of the file
    SPtr<MbContour> outline;
    MbRect box;
    std::vector<const Place*> neighbours{};

    bool covers(const MbCartPoint& point) const
    {
        // The box rejects distant points before the outline is tested; a point on the border still
        // counts.
        return box.Contains(point, aecmath::meetingTolerance) &&
               (outline->PointLocation(point) != loc_OutOfItem || outline->IsPointOn(point, aecmath::meetingTolerance));
    }
};

// With one end moved to where the baseline meets a line, both prolonged.
aecmath::CElement2D endOn(const MbCurve& line, const aecmath::CElement2D& baseline, eEndPoints end)
{
    const MbContour target(aecmath::createExtendedCurve(line));
    return aecmath::CElement2D(aecmath::pullCurveToSidesContour(*baseline.curve(), end, target));
}

aecmath::CElement2D withFittingEnd(const aecmath::CElement2D& baseline, eEndPoints end, const Place& place)
{
    const aecmath::CSides& sides = *place.source.sides;
    const MbCurve& cut = end == eEndPoints::Begin ? *sides.getBeginCurve() : *sides.getEndCurve();
    std::vector<const Place*> touched;
    std::ranges::copy_if(place.neighbours, std::back_inserter(touched),
                         [&](const Place* other) { return other->covers(cut.GetMiddlePoint()); });
    const MbCartPoint inFile = baseline.limitPoint(end);
    // No neighbour covers the middle of the end face. The end then stays only where it meets a
    // neighbour's end point and isHigher holds for this wall against that one; otherwise it goes
    // to the end of the body.
    if (touched.empty()) {
        const auto isPassed = [&](const Place* other) {
            return drawing::isHigher(*place.source.wall, *other->source.wall) &&
                   aecmath::isEndPoint(other->baseline, inFile, aecmath::wallMeetingTolerance);
        };
        return std::ranges::any_of(place.neighbours, isPassed) ? baseline : endOn(cut, baseline, end);
    }

    const auto isMet = [&](const Place* other) {
        return other->baseline.curve()->IsPointOn(inFile, aecmath::wallMeetingTolerance);
    };
    if (std::ranges::any_of(touched, isMet))
        return baseline;
    // The first neighbour whose baseline can be reached wins. The limit keeps walls at a flat
    // angle from being prolonged far: against a wall 200 thick, the end moves 400 at most.
    for (const Place* other : touched) {
        const aecmath::CElement2D ended = endOn(*other->baseline.curve(), baseline, end);
        const MbCartPoint meeting = ended.limitPoint(end);
        if (other->covers(meeting) && meeting.DistanceToPoint(inFile) <= 2 * other->source.wall->getThickness())
            return ended;
    }
    return baseline;
}

} // namespace

void endBaselines(const std::vector<ImportedWall>& walls)
{
    std::vector<Place> places;
    for (const ImportedWall& source : walls) {
        const SPtr<MbContour> outline = source.sides->getContour();
        places.push_back({source, source.wall->getGlobalBaseline(), outline, outline->GetGabarit()});
    }
    // Sorted by left edge, the inner loop can stop at the first box that begins beyond the right
    // edge of this one.
    std::ranges::stable_sort(places, {}, [](const Place& place) { return place.box.left; });
    for (auto a = places.begin(); a != places.end(); ++a)
        for (auto b = a + 1; b != places.end() && b->box.left <= a->box.right + aecmath::meetingTolerance; ++b)
            if (a->source.wall->getLevelId() == b->source.wall->getLevelId() &&
                a->box.IsIntersect(b->box, aecmath::meetingTolerance)) {
                a->neighbours.push_back(&*b);
                b->neighbours.push_back(&*a);
            }
    for (const Place& place : places) {
        if (place.baseline.isClosed())
            continue;
        aecmath::CElement2D baseline = place.baseline;
        // The second end starts from the result of the first, so both changes are kept.
        for (const eEndPoints end : {eEndPoints::Begin, eEndPoints::End})
            baseline = withFittingEnd(baseline, end, place);
        if (!aecmath::areEqualCurves(baseline.curve().get(), place.baseline.curve().get(), false,
                                     aecmath::meetingTolerance))
            place.source.wall->setGlobalBaseline(baseline);
    }
}

} // namespace aec
