/*
 * Derives general answers about a plane curve from the points, derivatives and projections that
 * concrete curves supply. Arcs and contours have branches of their own, chosen by IsA() before the
 * cast. To tell inside from outside, PointLocation first tries the bounding box and the curve
 * itself, then adds up signed crossings of a ray: CountCrossings cuts a curve into steadily
 * running pieces, and crossings judges one piece at a time.
 */
#include "kernel/Curve.h"

#include "kernel/Arc.h"
#include "kernel/Contacts.h"
#include "kernel/Contour.h"
#include "kernel/Numeric.h"

SPtr<MbCurve> MbCurve::InverseDuplicate() const
{
    SPtr<MbCurve> copy = Duplicate();
    copy->Inverse();
    return copy;
}

double MbCurve::CorrectParameter(double t) const
{
    const double from = GetTMin(), to = GetTMax();
    if (t >= from && t <= to)
        return t;
    if (!IsClosed())
        return std::clamp(t, from, to);
    // Takes off whole periods; floor makes this work below the range too. For 0..4, 9.5 loses two
    // periods and becomes 1.5, while -1 gains one and becomes 3. The clamp catches rounding just
    // past an end.
    return std::clamp(t - std::floor((t - from) / (to - from)) * (to - from), from, to);
}

double MbCurve::Curvature(double t) const
{
    const MbVector first = FirstDer(t);
    const double speed = first.Length();
    return speed > 0 ? (first | SecondDer(t)) / (speed * speed * speed) : 0;
}

MbCartPoint MbCurve::GetMiddlePoint() const
{
    double t = GetTMin();
    return DistanceAlong(t, GetMetricLength() / 2) ? PointOn(t) : GetStartPoint();
}

std::optional<MbCartPoint> MbCurve::GetCentre() const
{
    if (IsA() != pt_Arc)
        return std::nullopt;
    return static_cast<const MbArc&>(*this).GetCentre();
}

double MbCurve::GetRadius() const
{
    return IsA() == pt_Arc ? static_cast<const MbArc&>(*this).GetRadius() : 0;
}

double MbCurve::CalculateLength(double t1, double t2) const
{
    return std::abs(numeric::Integrate([this](double t) { return FirstDer(t).Length(); }, t1, t2));
}

bool MbCurve::DistanceAlong(double& t, double length, int sense) const
{
    return numeric::WalkAlong(*this, t, sense > 0 ? length : -length);
}

std::optional<double> MbCurve::SmallestPerpendicular(const MbCartPoint& point) const
{
    std::optional<double> best;
    double least = MB_MAXDOUBLE;
    const auto tryFoot = [&](const MbCurve& curve, double t, double own) {
        const MbVector away = point - curve.PointOn(t);
        // A point on the curve has no direction to its foot, so it passes without the angle test.
        // A nearest point that is merely an end usually fails it.
        if (away.Length() < least && (away.IsDegenerate() || away.Orthogonal(curve.FirstDer(t)))) {
            least = away.Length();
            best = own;
        }
    };
    if (IsA() == pt_Contour) {
        const auto& contour = static_cast<const MbContour&>(*this);
        for (size_t i = 0; i < contour.GetSegmentsCount(); ++i)
            if (const auto t = contour.GetSegment(i)->SmallestPerpendicular(point))
                tryFoot(*contour.GetSegment(i), *t, contour.GetContourParameter(i, *t));
        return best;
    }
    const double t = PointProjection(point);
    tryFoot(*this, t, t);
    if (!best && IsA() == pt_Arc) { // the far side of the circle
        // Mirroring the point through the centre turns the projection to the opposite side. With
        // radius 5 round the origin and only the left half present, (2, 0) becomes (-2, 0) and the
        // foot is (-5, 0).
        const double far = PointProjection(*GetCentre() + (*GetCentre() - point));
        tryFoot(*this, far, far);
    }
    return best;
}

bool MbCurve::IsSpaceNear(const MbCurve& other, double distance) const
{
    if (IsA() == pt_Contour) {
        const auto& segments = static_cast<const MbContour&>(*this).GetSegments();
        return std::all_of(segments.begin(), segments.end(),
                           [&](const auto& segment) { return segment->IsSpaceNear(other, distance); });
    }
    const int steps = 16;
    const double from = GetTMin(), step = (GetTMax() - from) / steps;
    for (int i = 0; i <= steps; ++i)
        if (!other.IsPointOn(PointOn(from + i * step), distance))
            return false;
    return true;
}

void MbCurve::AddYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const
{
    rect |= GetStartPoint() * matrix;
    rect |= GetEndPoint() * matrix;
    std::vector<double> extrema;
    // A point's dot product with this direction gives its transformed x, apart from the shift; the
    // next call does the same for y. The box therefore fits the curve after the transformation.
    FindExtrema({matrix.axisX.x, matrix.axisY.x}, extrema);
    FindExtrema({matrix.axisX.y, matrix.axisY.y}, extrema);
    for (const double t : extrema)
        rect |= PointOn(t) * matrix;
}

namespace {

// How often a piece of curve that rises or falls steadily in x and in y crosses the ray from p towards growing x: +1
// upwards, -1 downwards. The lower end belongs to the piece, the upper one to the next.
int crossings(const MbCurve& curve, double t1, MbCartPoint a, double t2, MbCartPoint b, const MbCartPoint& p)
{
    const bool up = a.y < b.y;
    if (a.y == b.y || p.y < std::min(a.y, b.y) || p.y >= std::max(a.y, b.y) || p.x > std::max(a.x, b.x))
        return 0;
    // The cross product is positive when p lies left of the way from a to b. For (4, 0) to (4, 2)
    // and p = (1, 1) it is 6, so the count is +1.
    if (curve.IsStraight())
        return (((b - a) | (p - a)) > 0) == up ? (up ? 1 : -1) : 0;
    // Each halving keeps the part whose heights enclose p. Once p is left of that part's box the
    // ray must cross it, once right of it cannot; what 60 halvings leave undecided counts as a
    // crossing.
    for (int i = 0; i < 60 && p.x >= std::min(a.x, b.x); ++i) {
        const double t = (t1 + t2) / 2;
        const MbCartPoint middle = curve.PointOn(t);
        if ((middle.y <= p.y) == up) {
            a = middle;
            t1 = t;
        } else {
            b = middle;
            t2 = t;
        }
        if (p.x > std::max(a.x, b.x))
            return 0;
    }
    return up ? 1 : -1;
}

} // namespace

// The caller gives the end points so that neighbouring segments share exactly the same joint. A
// tiny difference in height there could lose a crossing or count it twice.
int CountCrossings(const MbCurve& curve, const MbCartPoint& start, const MbCartPoint& end, const MbCartPoint& point)
{
    std::vector<double> cuts;
    if (!curve.IsStraight()) {
        curve.FindExtrema(MbVector::xAxis, cuts);
        curve.FindExtrema(MbVector::yAxis, cuts);
        std::sort(cuts.begin(), cuts.end());
    }
    int count = 0;
    double t = curve.GetTMin();
    MbCartPoint from = start;
    for (const double cut : cuts) {
        const MbCartPoint to = curve.PointOn(cut);
        count += crossings(curve, t, from, cut, to, point);
        t = cut;
        from = to;
    }
    return count + crossings(curve, t, from, curve.GetTMax(), end, point);
}

MbeLocation MbCurve::PointLocation(const MbCartPoint& point, double eps) const
{
    const bool closed = IsClosed();
    if (closed && !GetGabarit().Contains(point, eps))
        return loc_OutOfItem;
    // Must come before the counting, which gives no dependable answer for points on the curve
    // itself.
    if (IsPointOn(point, eps))
        return loc_OnItem;
    if (!closed)
        return IsDegenerate() ? loc_OutOfItem : loc_Undefined;

    int turns = 0;
    if (IsA() == pt_Contour) {
        const auto& segments = static_cast<const MbContour&>(*this).GetSegments();
        for (size_t i = 0; i < segments.size(); ++i)
            turns += CountCrossings(*segments[i], segments[i]->GetStartPoint(),
                                    segments[(i + 1) % segments.size()]->GetStartPoint(), point);
    } else {
        turns = CountCrossings(*this, GetStartPoint(), GetStartPoint(), point);
    }
    // The sign only tells which way the curve runs, so -1 is inside as well.
    return turns != 0 ? loc_InItem : loc_OutOfItem;
}
