#include "kernel/Arc.h"
#include "kernel/Arrangement.h"
#include "kernel/Intersection.h"

// Each segment is moved sideways, and neighbours are trimmed or prolonged to their new corner. That is the answer
// unless a segment was used up on the way or the result crosses itself. Then the result is cut at its crossings, and
// the pieces that lie nearer to the contour than the distance are dropped.

namespace {

// Parallels of lines and circles are exact, others are followed.
bool isExact(const MbContour& contour)
{
    return std::all_of(contour.GetSegments().begin(), contour.GetSegments().end(), [](const auto& segment) {
        return segment->IsStraight() || (segment->IsA() == pt_Arc && static_cast<const MbArc&>(*segment).IsCircle());
    });
}

// A segment moved sideways, and where the segment itself began and ended.
struct Side
{
    SPtr<MbCurve> curve;
    MbCartPoint from;
    MbCartPoint to;
    bool usedUp = false;
};

Side sideOf(const MbCurve& segment, double distance)
{
    const MbCartPoint from = segment.GetStartPoint(), to = segment.GetEndPoint();
    if (SPtr<MbCurve> curve = segment.Offset(distance))
        return {std::move(curve), from, to};
    return {new MbLineSegment(from + segment.Normal(segment.GetTMin()) * distance,
                              to + segment.Normal(segment.GetTMax()) * distance),
            from, to, true};
}

// Trims or prolongs two sides to their corner. False when they have none, or only one that is far off.
bool joinAtCorner(Side& before, Side& after, double distance)
{
    const MbCartPoint end = before.curve->GetEndPoint(), start = after.curve->GetStartPoint();
    if (end.IsSame(start, Math::LengthEps))
        return true;
    if (before.usedUp || after.usedUp)
        return false;
    SPtr<MbCurve> a = before.curve, b = after.curve;
    const double farthest = std::abs(distance) * (a->IsStraight() && b->IsStraight() ? 1000 : 4);
    if (!Corner(a, b, end, start) || a->GetEndPoint().DistanceToPoint(end) > farthest)
        return false;
    before.curve = std::move(a);
    after.curve = std::move(b);
    return true;
}

// What else leads from one side to the next: the way round their corner.
SPtr<MbCurve> linkBetween(const Side& before, const Side& after, double distance)
{
    SPtr<MbCurve> link = new MbArc(before.to, std::abs(distance), before.curve->GetEndPoint(),
                                   after.curve->GetStartPoint(), distance > 0 ? -1 : 1);
    link->SetCurveName(before.curve->GetCurveName());
    return link;
}

std::vector<SPtr<MbContour>> dropNearPieces(const MbContour& raw, const MbContour& contour, double distance)
{
    const MbArrangement arrangement(raw.GetSegments(), Math::LengthEps);
    const double least = std::abs(distance) - (isExact(contour) ? 2 * Math::LengthEps : 2e-3);
    std::vector<MbArrangement::Half> halves;
    for (size_t i = 0; i < arrangement.GetEdges().size(); ++i) {
        const MbArrangement::Edge& edge = arrangement.GetEdges()[i];
        if (contour.DistanceToPoint(edge.Middle()) >= least)
            halves.push_back({i, edge.uses.front().sameSense});
    }
    const bool closed = contour.IsClosed();
    std::vector<SPtr<MbContour>> result;
    for (const auto& loop : arrangement.Link(halves))
        if (SPtr<MbContour> piece = arrangement.ToContour(loop); piece->IsClosed() || !closed)
            result.push_back(std::move(piece));
    return result;
}

} // namespace

std::vector<SPtr<MbContour>> OffsetContour(const MbContour& contour, double distance)
{
    std::vector<Side> sides;
    bool complete = true;
    for (const auto& segment : contour.GetSegments()) {
        if (segment->IsDegenerate())
            continue;
        sides.push_back(sideOf(*segment, distance));
        complete &= !sides.back().usedUp;
    }
    if (sides.empty())
        return {};

    const bool closed = contour.IsClosed();
    std::vector<SPtr<MbCurve>> links(sides.size()); // after each side
    for (size_t i = 0; i < (closed && sides.size() > 1 ? sides.size() : sides.size() - 1); ++i) {
        Side &before = sides[i], &after = sides[(i + 1) % sides.size()];
        if (joinAtCorner(before, after, distance))
            continue;
        links[i] = linkBetween(before, after, distance);
        complete = false;
    }
    std::vector<SPtr<MbCurve>> chain;
    for (size_t i = 0; i < sides.size(); ++i) {
        chain.push_back(sides[i].curve);
        if (links[i])
            chain.push_back(links[i]);
    }
    const SPtr<MbContour> raw = new MbContour(std::move(chain));
    raw->SetCurveName(contour.GetCurveName());
    if (complete && !raw->IsSelfIntersect() && (!closed || raw->GetSense() == contour.GetSense()))
        return {raw};
    return dropNearPieces(*raw, contour, distance);
}

SPtr<MbCurve> MbContour::Offset(double distance) const
{
    const auto contours = OffsetContour(*this, distance);
    return contours.size() == 1 ? contours.front() : nullptr;
}
