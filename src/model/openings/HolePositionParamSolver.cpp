/*
 * Works out positions for coupling an opening with its walls again: a point on a wall, a direction
 * against the wall's line, and the signed distance from that point to the middle of the opening.
 * The sources differ: walls that were moved, a point that is given, the walls that stand at the
 * middle now, or the base data as stored. applyHolePosition then takes such a position, sets the
 * level and has the base data collected anew.
 */
#include "model/openings/HolePositionParamSolver.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "kernel/Contour.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Wall.h"
#include "model/openings/Hole.h"
#include "model/openings/PlaceOnWall.h"
#include "model/openings/WallLegs.h"
#include "model/storage/IObjectProvider.h"

namespace aec::drawing {

using CSegment = CHoleSpreadingData::CSegment;

namespace {

// A position at a point of the opening that lies on one of its segments.
HolePositionParam makePosition(const CHole& hole, const CSegment& segment, const MbCartPoint& pointOfHole,
                               const MbCartPoint3D& point)
{
    const SPtr<MbContour> baseline = hole.getBaseData().createFullBaseline();
    // For an opening 1000 long and a point 300 from its start, the middle is 200 further on. The
    // sense of the segment turns this into a distance along the wall's line: -200 where the sense
    // is -1.
    const double toPoint = baseline->CalculateLength(baseline->GetTMin(), baseline->PointProjection(pointOfHole));
    return {.point = point,
            .direction = segment.isReversed ? aecmath::e_Backward : aecmath::e_Forward,
            .offset = (baseline->GetMetricLength() / 2 - toPoint) * segment.getSense(),
            .supportWallId = segment.wallId};
}

// The leg that still runs where the opening did, or else the one that has its place in the wall.
std::size_t findLeg(const std::vector<aecmath::CElement2D>& legs, const CSegment& segment)
{
    const auto found = std::ranges::find_if(legs, [&](const aecmath::CElement2D& leg) {
        return aecmath::hasCommonParts(leg, segment.centerline, aecmath::wallMeetingTolerance);
    });
    // The stored index may be past the end when the wall has lost legs: index 3 in a wall that now
    // has two becomes 1. The wall must have at least one leg.
    return found == legs.end() ? std::min(segment.leg, legs.size() - 1) : std::size_t(found - legs.begin());
}

} // namespace

std::optional<HolePositionParam> CHolePositionParamSolver::calculateForMovedWalls(const CHole& hole,
                                                                                  const CItemIdSet& movedWallIds) const
{
    const CHoleSpreadingData& data = hole.getBaseData();
    // Distance from the start of the current segment to the middle of the opening, negative once
    // the middle has been passed. Segments of 400 and 600 give 500 for the first and 100 for the
    // second.
    double toMiddle = data.empty() ? 0 : data.createFullBaseline()->GetMetricLength() / 2; // from each segment
    std::optional<HolePositionParam> best;
    for (const CSegment& segment : data.getSegments()) {
        const double length = segment.centerline.curve()->CalculateLength(segment.startParam, segment.endParam);
        const auto* wall = movedWallIds.has(segment.wallId) && !segment.isExtension
                               ? shapeCast<CWall>(m_provider.get(segment.wallId))
                               : nullptr;
        if (wall && !wall->getCenterline().isEmpty()) {
            const MbCurve& before = *segment.centerline.curve();
            const WallLegs legs(*wall);
            // Places are measured on the original legs, while the actual legs below only tell how
            // much of the wall is left.
            const std::size_t leg = findLeg(legs.original, segment);
            const MbCurve& now = *legs.original[leg].curve();
            const PlaceOnWall place(before, now);
            // Both are distances along the new line. The start can be greater than the end, so the
            // steps below compare the two before they choose a sign.
            const auto [start, end] =
                place(getDistance(before, segment.startParam), getDistance(before, segment.endParam));
            const auto [from, to] = aecmath::curveOnCurveProjection(*legs.actual[leg].curve(), now);
            // The part of the opening's stretch that the wall still has. A wall without such a
            // part can't carry the position.
            const MbRect1D rest =
                MbRect1D(start, end, true).Intersection({getDistance(now, from), getDistance(now, to), true});
            if (!rest.IsDegenert()) {
                // A reversed segment is entered at its end, so the middle is counted back from
                // there. With a stretch from 200 to 1100 and 100 left to the middle, it lies at
                // 300, or at 1000 if reversed.
                const double middle = segment.isReversed ? end + (start < end ? -toMiddle : toMiddle)
                                                         : start + (start < end ? toMiddle : -toMiddle);
                // The point must lie on what is left of the wall; the offset keeps the remainder.
                // A middle at 650 with a rest from 700 to 1100 gives the point 700 and the offset
                // -50.
                const double nearest = std::clamp(middle, rest.min, rest.max);
                // The wall with the smallest offset wins, and the earlier segment if two are
                // equal.
                if (!best || std::abs(middle - nearest) < std::abs(best->offset)) {
                    double t = now.GetTMin();
                    now.DistanceAlong(t, nearest);
                    const MbCartPoint point = now.PointOn(t);
                    // A reversed segment on a line that now runs the other way is forward again,
                    // so the two reversals cancel out.
                    best = HolePositionParam{.point = {point.x, point.y, hole.getPlacementZ()},
                                             .direction = segment.isReversed == (start < end) ? aecmath::e_Backward
                                                                                              : aecmath::e_Forward,
                                             .offset = middle - nearest,
                                             .supportWallId = segment.wallId};
                }
            }
        }
        // Runs for skipped segments too, since their length also lies between the start and the
        // middle.
        toMiddle -= length;
    }
    return best;
}

HolePositionParam CHolePositionParamSolver::calculateAtPoint(const CHole& hole, const MbCartPoint3D& point,
                                                             std::uint32_t wallId) const
{
    // Only the plan decides whether the point is on a segment; its height is passed on unchanged.
    // Extensions aren't searched, so the point has to lie on a real stretch of this wall.
    for (const CSegment& segment : hole.getBaseData().getSegmentsForWall(wallId))
        if (segment.getElement().isPointOn({point.x, point.y}))
            return makePosition(hole, segment, {point.x, point.y}, point);
    AEC_FAIL("the opening has no such wall at the point");
}

HolePositionParam CHolePositionParamSolver::calculateFromPlacement(const CHole& hole) const
{
    const MbCartPoint middle = hole.getBaseMiddlePoint();
    HolePositionParam position{.point = {middle.x, middle.y, hole.getPlacementZ()}};
    const MbRect1D heights = getAbsoluteVerticalExtent(hole, m_provider);
    const CWall *ofStorey = nullptr, *ofOther = nullptr;
    for (const std::uint32_t id : m_provider.getIdsByType(CWall::c_typeCode)) {
        const auto& wall = *shapeCast<CWall>(m_provider.get(id));
        if (wall.getCenterline().isEmpty() ||
            !wall.getCenterline().curve()->IsPointOn(middle, aecmath::wallMeetingTolerance))
            continue;
        // A wall of another storey may just reach into this one.
        const bool isOfStorey = wall.getLevelId() == hole.getLevelId();
        // On its own storey a wall needs just some common height with the opening, on another one
        // more than half of the opening's. An opening from 1000 to 3000 must share over 1000 with
        // such a wall.
        const double least = isOfStorey ? 0 : heights.GetScale() / 2;
        if (getAbsoluteVerticalExtent(wall, m_provider).Intersection(heights).GetScale() >
            least + aecmath::defaultTolerance)
            (isOfStorey ? ofStorey : ofOther) = &wall;
    }
    const CWall* wall = ofStorey ? ofStorey : ofOther;
    if (!wall)
        return position;
    const CAltitudeGetter altitudes(m_provider);
    // Keeps the absolute height while the reference changes to the wall's: z = 100 at an altitude
    // of 3000 becomes 300 at one of 2800.
    position.point.z += altitudes.getAltitude(hole) - altitudes.getAltitude(*wall);
    position.supportWallId = wall->getId();
    const SPtr<MbContour> baseline = hole.getBaseData().createFullBaseline();
    const MbVector normal = baseline->Normal(baseline->PointProjection(middle));
    // The wall's line may run against the opening, which shows in the normal of the opening's
    // baseline at the middle.
    if (!aecmath::isAcuteAngleWithCurve(normal, *wall->getCenterline().curve(), middle))
        position.direction = aecmath::e_Backward;
    return position;
}

std::optional<HolePositionParam> CHolePositionParamSolver::calculateFromBaseData(const CHole& hole,
                                                                                 const MbVector& move) const
{
    if (hole.getBaseData().empty())
        return std::nullopt;
    const MbCartPoint middle = hole.getBaseMiddlePoint();
    const CSegment* segment = hole.getBaseData().findSegmentAt(middle);
    const auto* wall = segment ? shapeCast<CWall>(m_provider.get(segment->wallId)) : nullptr;
    if (!wall || wall->getCenterline().isEmpty())
        return std::nullopt;
    // The middle may lie beyond the end of the wall.
    const MbCurve& curve = *wall->getCenterline().curve();
    // CorrectParameter brings the parameter back into the range of the wall's line, and what was
    // cut off becomes the offset.
    const double t = curve.PointProjection(middle + move, move == MbVector()), onWall = curve.CorrectParameter(t);
    const MbCartPoint point = curve.PointOn(onWall);
    // On a wall 3000 long, a middle at 3200 gives the point 3000 and the offset 200; one 150
    // before the start gives the start and -150.
    const double length = curve.CalculateLength(onWall, t);
    return HolePositionParam{.point = {point.x, point.y, hole.getPlacementZ()},
                             .direction = segment->isReversed ? aecmath::e_Backward : aecmath::e_Forward,
                             .offset = t < onWall ? -length : length,
                             .supportWallId = segment->wallId};
}

void applyHolePosition(CHole& hole, const std::optional<HolePositionParam>& position, const IObjectProvider& provider)
{
    if (const auto* wall = position ? shapeCast<CWall>(provider.get(position->supportWallId)) : nullptr)
        hole.setLevelId(wall->getLevelId()); // first, since it decides which walls the opening reaches
    // A position without a support wall leaves the level as it is but is still handed to the
    // coupling.
    hole.setBaseData(position ? CWallHoleCoupling(provider).recollect(hole, *position) : CHoleSpreadingData());
}

} // namespace aec::drawing
