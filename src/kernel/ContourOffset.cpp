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

// Joins the end of one side to the start of the next. False when they have no usable corner.
bool joinSides(SPtr<MbCurve>& before, SPtr<MbCurve>& after, double distance)
{
    const MbCartPoint end = before->GetEndPoint(), start = after->GetStartPoint();
    if (end.IsSame(start, Math::LengthEps))
        return true;
    SPtr<MbCurve> a = before, b = after;
    if (!Corner(a, b, end, start) || a->GetEndPoint().DistanceToPoint(end) > 1000 * std::abs(distance))
        return false;
    before = std::move(a);
    after = std::move(b);
    return true;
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
    std::vector<SPtr<MbCurve>> sides;
    bool complete = true;
    for (const auto& segment : contour.GetSegments()) {
        if (segment->IsDegenerate())
            continue;
        if (SPtr<MbCurve> side = segment->Offset(distance))
            sides.push_back(std::move(side));
        else
            complete = false;
    }
    if (sides.empty())
        return {};

    const bool closed = contour.IsClosed();
    std::vector<SPtr<MbCurve>> chain;
    const size_t joints = closed && sides.size() > 1 ? sides.size() : sides.size() - 1;
    std::vector<SPtr<MbCurve>> links(sides.size());
    for (size_t i = 0; i < joints; ++i) {
        SPtr<MbCurve>&before = sides[i], &after = sides[(i + 1) % sides.size()];
        if (joinSides(before, after, distance))
            continue;
        complete = false;
        links[i] = new MbLineSegment(before->GetEndPoint(), after->GetStartPoint());
        links[i]->SetCurveName(before->GetCurveName());
    }
    for (size_t i = 0; i < sides.size(); ++i) {
        chain.push_back(sides[i]);
        if (links[i])
            chain.push_back(links[i]);
    }
    SPtr<MbContour> raw = new MbContour(std::move(chain));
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
