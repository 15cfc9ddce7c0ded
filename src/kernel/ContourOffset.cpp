#include "kernel/Arc.h"
#include "kernel/Arrangement.h"
#include "kernel/Intersection.h"

// Each segment is moved sideways, and neighbours are trimmed or prolonged to their new corner. That is the answer
// unless a segment was used up on the way or the result crosses itself.
//
// Then the area decides, for a closed contour: what its segments sweep on their way sideways is taken from the area
// inside or added to it. Where two sides overlap, the sweeps are strung together through the old corner. The whole
// chain winds once round a point inside, less or more for each sweep that covers it, and the answer is the boundary of
// what it winds round at least once. An open contour has no area; there the pieces that lie nearer to the contour than
// the distance are dropped.

namespace {

// Parallels of lines and circles are exact, others are followed.
bool isExact(const MbContour& contour)
{
    return std::all_of(contour.GetSegments().begin(), contour.GetSegments().end(), [](const auto& segment) {
        return segment->IsStraight() || (segment->IsA() == pt_Arc && static_cast<const MbArc&>(*segment).IsCircle());
    });
}

// A segment and its parallel; null when the segment was used up on the way.
struct Side
{
    const MbCurve* segment;
    SPtr<MbCurve> curve;

    MbCartPoint from(double distance) const
    {
        return segment->GetStartPoint() + segment->Normal(segment->GetTMin()) * distance;
    }
    MbCartPoint to(double distance) const
    {
        return segment->GetEndPoint() + segment->Normal(segment->GetTMax()) * distance;
    }
};

// Trims or prolongs two sides to their corner. False when they have none, or only one that is far off.
bool joinAtCorner(Side& before, Side& after, double distance)
{
    if (!before.curve || !after.curve)
        return false;
    const MbCartPoint end = before.curve->GetEndPoint(), start = after.curve->GetStartPoint();
    if (end.IsSame(start, Math::LengthEps))
        return true;
    SPtr<MbCurve> a = before.curve, b = after.curve;
    if (a->IsA() == pt_LineSegment && b->IsA() == pt_LineSegment && a->Tangent(0) * b->Tangent(0) > 0 &&
        a->Tangent(0).Colinear(b->Tangent(0))) {
        // They go on nearly straight and have no corner that is worth computing.
        const MbCartPoint middle = (end + start) * 0.5;
        before.curve = new MbLineSegment(a->GetStartPoint(), middle);
        after.curve = new MbLineSegment(middle, b->GetEndPoint());
        before.curve->SetCurveName(a->GetCurveName());
        after.curve->SetCurveName(b->GetCurveName());
        return true;
    }
    const double farthest = std::abs(distance) * (a->IsStraight() && b->IsStraight() ? 1000 : 4);
    if (!Corner(a, b, end, start) || a->GetEndPoint().DistanceToPoint(end) > farthest)
        return false;
    before.curve = std::move(a);
    after.curve = std::move(b);
    return true;
}

// Corners have moved a side so far along its curve that nothing of it is left where it was.
bool isUsedUp(const Side& side, const Side& joined)
{
    const MbCurve& curve = *side.curve;
    return joined.curve != side.curve &&
           (curve.PointProjection(joined.curve->GetEndPoint(), true) <= curve.GetTMin() ||
            curve.PointProjection(joined.curve->GetStartPoint(), true) >= curve.GetTMax());
}

// What else leads from one side to the next: the way round their corner.
SPtr<MbCurve> linkBetween(const Side& before, const Side& after, double distance)
{
    SPtr<MbCurve> link = new MbArc(before.segment->GetEndPoint(), std::abs(distance), before.to(distance),
                                   after.from(distance), distance > 0 ? -1 : 1);
    link->SetCurveName(before.segment->GetCurveName());
    return link;
}

// The sides overlap at their corner instead of leaving a gap. Where the contour turns back on itself in a cusp, the two
// are told apart a little way off.
bool overlaps(const Side& before, const Side& after, double distance)
{
    const MbCurve &a = *before.segment, &b = *after.segment;
    MbVector in = a.GetLimitTangent(2), out = b.GetLimitTangent(1);
    if (in * out < 0 && std::abs(in | out) < 0.01) {
        const double way = std::min(a.GetMetricLength(), b.GetMetricLength()) / 4;
        double t1 = a.GetTMax(), t2 = b.GetTMin();
        a.DistanceAlong(t1, -way);
        b.DistanceAlong(t2, way);
        in = a.GetEndPoint() - a.PointOn(t1);
        out = b.PointOn(t2) - b.GetStartPoint();
    }
    return (in | out) * distance > 0;
}

// The sides strung together, through the old corner where they overlap.
std::vector<SPtr<MbCurve>> stringTogether(std::vector<Side> sides, double distance, bool closed)
{
    std::vector<SPtr<MbCurve>> chain;
    const auto lineTo = [&](const MbCartPoint& from, const MbCartPoint& to) {
        if (!(from == to))
            chain.push_back(new MbLineSegment(from, to));
    };
    const size_t corners = closed ? sides.size() : sides.size() - 1;
    std::vector<bool> joined(corners); // with the next
    for (size_t i = 0; i < corners; ++i) {
        Side &before = sides[i], &after = sides[(i + 1) % sides.size()];
        joined[i] = !overlaps(before, after, distance) && joinAtCorner(before, after, distance);
    }
    for (size_t i = 0; i < sides.size(); ++i) {
        const Side &side = sides[i], &after = sides[(i + 1) % sides.size()];
        if (side.curve) {
            chain.push_back(side.curve);
        } else {
            // An arc sweeps no farther than to its centre.
            const auto centre = side.segment->GetCentre();
            const MbCartPoint start = side.segment->GetStartPoint(), end = side.segment->GetEndPoint();
            lineTo(side.from(distance), start);
            lineTo(start, centre.value_or(start));
            lineTo(centre.value_or(start), end);
            lineTo(end, side.to(distance));
        }
        if (i >= corners || joined[i])
            continue;
        if (overlaps(side, after, distance)) {
            const MbCartPoint corner = side.segment->GetEndPoint();
            lineTo(side.to(distance), corner);
            lineTo(corner, after.from(distance));
        } else if (!(side.to(distance) == after.from(distance))) {
            chain.push_back(linkBetween(side, after, distance));
        }
    }
    return chain;
}

std::vector<SPtr<MbContour>> outlineOfRest(const std::vector<SPtr<MbCurve>>& chain, int sense)
{
    const auto isLeft = [&](const MbArrangement::Turns& turns) { return sense * turns[0] >= 1; };
    std::vector<SPtr<MbContour>> result = OutlinePlaces(chain, chain.size(), isLeft);
    if (sense < 0)
        for (const auto& outline : result)
            outline->Inverse();
    return result;
}

// The circles round the ends of the contour only cut.
std::vector<SPtr<MbContour>> dropNearPieces(std::vector<SPtr<MbCurve>> chain, const MbContour& contour, double distance)
{
    const size_t count = chain.size();
    for (const MbCartPoint& end : {contour.GetStartPoint(), contour.GetEndPoint()})
        chain.push_back(new MbArc(end, std::abs(distance)));
    const MbArrangement arrangement(chain, Math::LengthEps);
    const double least = std::abs(distance) - (isExact(contour) ? 2 * Math::LengthEps : 2e-3);
    std::vector<MbArrangement::Half> halves;
    for (size_t i = 0; i < arrangement.GetEdges().size(); ++i) {
        const MbArrangement::Edge& edge = arrangement.GetEdges()[i];
        if (edge.uses.front().source < count && contour.DistanceToPoint(edge.Middle()) >= least)
            halves.push_back({i, edge.uses.front().sameSense});
    }
    std::vector<SPtr<MbContour>> result;
    for (const auto& loop : arrangement.Link(halves))
        result.push_back(arrangement.ToContour(loop));
    return result;
}

} // namespace

std::vector<SPtr<MbContour>> OffsetContour(const MbContour& contour, double distance)
{
    std::vector<Side> sides;
    for (const auto& segment : contour.GetSegments())
        if (!segment->IsDegenerate())
            sides.push_back({segment.get(), segment->Offset(distance)});
    if (sides.empty())
        return {};

    const bool closed = contour.IsClosed();
    std::vector<Side> joined = sides;
    bool complete = std::all_of(sides.begin(), sides.end(), [](const Side& side) { return side.curve; });
    for (size_t i = 0; complete && i < (closed && sides.size() > 1 ? sides.size() : sides.size() - 1); ++i)
        complete = joinAtCorner(joined[i], joined[(i + 1) % joined.size()], distance);
    // Between straight sides such a one still makes the right corners.
    if (closed && contour.IsAnyCurvilinear())
        for (size_t i = 0; complete && i < sides.size(); ++i)
            complete = !isUsedUp(sides[i], joined[i]);
    if (complete) {
        SPtr<MbContour> whole = new MbContour;
        for (const Side& side : joined)
            whole->SegmentsAdd(side.curve);
        whole->SetCurveName(contour.GetCurveName());
        if (!whole->IsSelfIntersect() && (!closed || whole->GetSense() == contour.GetSense()))
            return {whole};
    }
    const std::vector<SPtr<MbCurve>> chain = stringTogether(std::move(sides), distance, closed);
    return closed ? outlineOfRest(chain, contour.GetSense()) : dropNearPieces(chain, contour, distance);
}

SPtr<MbCurve> MbContour::Offset(double distance) const
{
    const auto contours = OffsetContour(*this, distance);
    return contours.size() == 1 ? contours.front() : nullptr;
}
