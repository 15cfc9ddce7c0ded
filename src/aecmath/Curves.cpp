/*
 * Answers questions about plane curves mainly by projecting points onto them, and builds new
 * curves as copies, so the arguments stay as they are. Meetings past the ends are looked for on
 * the copies that createExtendedCurve makes and then expressed in parameters of the originals.
 * Meetings of elements start from the ends that lie on the other curve, and computed crossings are
 * added where they tell something new. Shared stretches come from splitByCommonParts. No state is
 * kept between calls.
 */
#include "aecmath/Curves.h"

#include "aecmath/CommonIntervals.h"
#include "kernel/Arc.h"
#include "kernel/Contacts.h"
#include "kernel/Contour.h"

#include <numbers>

namespace aecmath {

namespace {
constexpr double longLine = 1e6; // mm
}

// A tie goes to the beginning, so a closed curve, whose ends coincide, gives Begin for any point.
eEndPoints getEndByPoint(const MbCurve& curve, const MbCartPoint& point)
{
    return curve.GetStartPoint().DistanceToPoint2(point) <= curve.GetEndPoint().DistanceToPoint2(point)
               ? eEndPoints::Begin
               : eEndPoints::End;
}

double distanceBetween2Points(const MbCurve& curve, const MbCartPoint& p, const MbCartPoint& q)
{
    return curve.CalculateLength(curve.PointProjection(p, true), curve.PointProjection(q, true));
}

double getOffsetFromCurve(const MbCurve& curve, const MbCartPoint& point)
{
    const double foot = curve.PointProjection(point, true);
    // The sign comes from the normal, which looks left: over a segment along +X, (3, 2) gives 2
    // and (3, -2) gives -2.
    return (point - curve.PointOn(foot)) * curve.Normal(foot);
}

double shiftParamOnCurve(const MbCurve& curve, double t, double length, int direction)
{
    if (length < 0) {
        length = -length;
        direction = -direction;
    }
    const double limit = direction > 0 ? curve.GetTMax() : curve.GetTMin();
    // This has to come before the length test. From a parameter already past the end,
    // CalculateLength would measure the way back to the limit, and a long way back would let the
    // point move on outwards. Closed curves skip both tests, as they have no end to stop at.
    if (!curve.IsClosed() && (direction > 0 ? t >= limit : t <= limit))
        return limit;
    if (!curve.IsClosed() && curve.CalculateLength(t, limit) <= length)
        return limit;
    curve.DistanceAlong(t, length, direction);
    return t;
}

std::pair<double, double> curveOnCurveProjection(const MbCurve& curve, const MbCurve& base)
{
    if (curve.IsClosed() && base.IsClosed())
        return {base.GetTMin(), base.GetTMax()};
    // The pair isn't sorted: where the curve runs against an open base, the first value is the
    // greater one.
    return {base.PointProjection(curve.GetStartPoint()), base.PointProjection(curve.GetEndPoint())};
}

MbPlacement getCurvePlacement(const MbCurve& curve, double t)
{
    return MbPlacement(curve.PointOn(t), curve.Tangent(t));
}

bool areEqualCurves(const MbCurve* a, const MbCurve* b, bool mayBeReversed, double eps)
{
    if (!a || !b)
        return a == b;
    return a->IsSame(*b, eps) || (mayBeReversed && a->IsSame(*b->InverseDuplicate(), eps));
}

bool areEqualTransformedCurves(const MbCurve* a, const MbCurve* b, double eps)
{
    if (!a || !b)
        return a == b;
    // Each copy is moved into the frame at its own start, so it begins at the origin and leaves
    // along X. Segments (5, 5)-(5, 9) and (0, 0)-(4, 0) both become (0, 0)-(4, 0). Mirror images
    // stay different, and so do equal closed outlines that begin at different corners.
    const auto atOrigin = [](const MbCurve& curve) {
        SPtr<MbCurve> copy = curve.Duplicate();
        copy->Transform(getCurvePlacement(curve, curve.GetTMin()).GetMatrixInto());
        return copy;
    };
    return a->IsA() == b->IsA() && atOrigin(*a)->IsSame(*atOrigin(*b), eps);
}

bool curvesAreSimilar(const MbCurve& a, const MbCurve& b)
{
    if (a.IsStraight() && b.IsStraight())
        return a.GetLimitTangent(1).Colinear(b.GetLimitTangent(1));
    // Radii aren't compared, and a curve without a centre is similar to no curve that isn't
    // straight.
    const auto centreA = a.GetCentre(), centreB = b.GetCentre();
    return centreA && centreB && *centreA == *centreB;
}

bool isAcuteAngle(const MbVector& a, const MbVector& b)
{
    return a * b > 0;
}

// The point only chooses the place on the curve. The normal looks left there, whichever side the
// point is on.
bool isAcuteAngleWithCurve(const MbVector& direction, const MbCurve& curve, const MbCartPoint& point)
{
    return isAcuteAngle(direction, curve.Normal(curve.PointProjection(point)));
}

bool isSameDirection(const MbCurve& a, const MbCurve& b)
{
    // The middle of a contour may be a corner, where it has no direction.
    const double t = a.IsA() == pt_Contour ? std::floor(a.GetTMid()) + 0.5 : a.GetTMid();
    return isAcuteAngle(a.Tangent(t), b.Tangent(b.PointProjection(a.PointOn(t))));
}

double getCurvesAngle(const MbCurve& a, eEndPoints endA, const MbCurve& b, eEndPoints endB)
{
    // The tangent follows the run of the curve, so at one of the ends it has to be turned round to
    // point away from the joint.
    const auto leaving = [](const MbCurve& curve, eEndPoints end) {
        return curve.Tangent(getLimitParam(curve, end)) * -outsideDirectionByTip(end);
    };
    const MbVector u = leaving(a, endA), v = leaving(b, endB);
    // The absolute value drops the sense of the turn, which keeps the result between 0 and pi: (1,
    // 0) and (0, -1) give pi/2. Unlike an arc cosine, this stays accurate close to 0 and pi.
    return std::atan2(std::abs(u | v), u * v);
}

std::vector<MbCrossPoint> intersectionCurvesContinued(const MbCurve& a, const MbCurve& b)
{
    if (a.IsStraight() && b.IsStraight() && a.GetLimitTangent(1).Colinear(b.GetLimitTangent(1)))
        return {};
    std::vector<MbCrossPoint> crossings = IntersectTwoCurves(*createExtendedCurve(a), *createExtendedCurve(b));
    // The parameters found belong to the prolonged copies. Projecting again gives those of the
    // originals, outside their range where the crossing is past an end: for a segment (0, 0)-(10,
    // 0), a crossing at (20, 0) gets 2. Sorting has to wait for this.
    for (MbCrossPoint& crossing : crossings) {
        crossing.t1 = a.PointProjection(crossing.p, true);
        crossing.t2 = b.PointProjection(crossing.p, true);
    }
    std::sort(crossings.begin(), crossings.end(), [](const auto& x, const auto& y) { return x.t1 < y.t1; });
    return crossings;
}

std::vector<MbCartPoint> getElement2DIntersections(const CElement2D& a, const CElement2D& b, double eps)
{
    if (a.isEmpty() || b.isEmpty())
        return {};
    const MbCurve &first = *a.curve(), &second = *b.curve();
    std::vector<MbCrossPoint> ends;
    // Takes an end that lies on the other curve, unless one within twice the tolerance is already
    // known, as when two curves join end to end. A closed curve has no ends to offer. The second
    // parameter stays 0 because nothing below reads it.
    const auto addEnd = [&](const MbCurve& curve, const MbCurve& other, const MbCartPoint& end) {
        const auto same = [&](const MbCrossPoint& known) { return known.p.DistanceToPoint(end) <= 2 * eps; };
        if (!curve.IsClosed() && other.IsPointOn(end, eps) && std::ranges::none_of(ends, same))
            ends.push_back({end, first.PointProjection(end), 0});
    };
    for (const int number : {1, 2}) {
        addEnd(first, second, first.GetLimitPoint(number));
        addEnd(second, first, second.GetLimitPoint(number));
    }

    // Where a curve ends just past the other one, it has crossed that: far from its end where the angle is sharp.
    std::vector<MbCrossPoint> meetings = IntersectTwoCurves(first, second);
    // A crossing goes if it is close to a known end, or if the first curve halfway between the two
    // still lies on the second. With a tolerance of 0.1 and a slope of 1 in 100, an end 0.1 past
    // the line has its crossing 10 back; halfway the distance is 0.05, so only the end remains.
    std::erase_if(meetings, [&](const MbCrossPoint& crossing) {
        return std::ranges::any_of(ends, [&](const MbCrossPoint& end) {
            return crossing.p.DistanceToPoint(end.p) <= 2 * eps ||
                   second.IsPointOn(first.PointOn((crossing.t1 + end.t1) / 2), eps);
        });
    });
    meetings.insert(meetings.end(), ends.begin(), ends.end());
    std::sort(meetings.begin(), meetings.end(), [](const auto& x, const auto& y) { return x.t1 < y.t1; });

    std::vector<MbCartPoint> points;
    points.reserve(meetings.size());
    for (const MbCrossPoint& meeting : meetings)
        points.push_back(meeting.p);
    return points;
}

std::vector<CElement2D> getCommonParts(const CElement2D& a, const CElement2D& b, double eps)
{
    std::vector<CElement2D> parts;
    if (a.isEmpty() || b.isEmpty())
        return parts;
    std::vector<MbRect1D> common;
    // The ranges are parameters of the first curve, which is why the pieces are cut from that one.
    splitByCommonParts(*a.curve(), *b.curve(), eps, common);
    for (const MbRect1D& range : common)
        parts.emplace_back(a.curve()->Trimmed(range.min, range.max));
    return parts;
}

bool hasCommonParts(const CElement2D& a, const CElement2D& b, double eps)
{
    if (a.isEmpty() || b.isEmpty())
        return false;
    std::vector<MbRect1D> common;
    splitByCommonParts(*a.curve(), *b.curve(), eps, common);
    return !common.empty();
}

SPtr<MbCurve> createExtendedCurve(const MbCurve& curve)
{
    // Besides curves without ends, this keeps out those without length, by which the code below
    // divides.
    if (curve.IsClosed() || curve.IsDegenerate() || curve.IsA() == pt_Line)
        return curve.Duplicate();
    const double from = curve.GetTMin(), to = curve.GetTMax();
    if (curve.IsA() == pt_Arc)
        return curve.Trimmed(from, from + 2 * std::numbers::pi);
    if (curve.IsA() == pt_LineSegment) {
        // A segment's parameter grows by 1 over its length, so 500 mm needs 2000 more at each end
        // to go on by longLine.
        const double beyond = longLine / curve.GetMetricLength();
        return curve.Trimmed(from - beyond, to + beyond);
    }
    if (curve.IsA() != pt_Contour)
        return curve.Duplicate();

    // The end segments go on in their own way; an arc half the way round to its other end.
    const auto& contour = static_cast<const MbContour&>(curve);
    // In units of the contour's parameter, 1 per segment. A quarter circle gives (pi - pi/4) /
    // (pi/2) = 1.5, that is 135 degrees, half of the 270 that are missing.
    const auto beyond = [](const MbCurve& segment) {
        const double range = segment.GetTMax() - segment.GetTMin();
        return segment.IsA() == pt_Arc ? (std::numbers::pi - range / 2) / range : longLine / segment.GetMetricLength();
    };
    // A lone segment is prolonged as a simple curve, so an arc becomes a full circle from its own
    // start and the result is no contour.
    if (contour.GetSegmentsCount() == 1)
        return createExtendedCurve(*contour.GetSegment(0));
    return curve.Trimmed(from - beyond(*contour.GetSegments().front()), to + beyond(*contour.GetSegments().back()));
}

std::vector<SPtr<MbCurve>> getSimpleCurves(const MbCurve& curve)
{
    if (curve.IsA() != pt_Contour)
        return {curve.Duplicate()};
    std::vector<SPtr<MbCurve>> curves;
    // Contours may hold contours, hence the recursion. What comes out are copies, which callers
    // may change freely.
    for (const auto& segment : static_cast<const MbContour&>(curve).GetSegments())
        for (auto& simple : getSimpleCurves(*segment))
            curves.push_back(std::move(simple));
    return curves;
}

SPtr<MbContour> getCombinedContour(const MbCurve& curve)
{
    const bool closed = curve.IsClosed();
    std::vector<SPtr<MbCurve>> segments;
    for (auto& segment : getSimpleCurves(curve)) {
        if (segment->IsDegenerate())
            continue;
        // Each segment is tried against the piece joined so far, so a whole run collapses: 0-1,
        // 1-3 and 3-6 on one line become 0-3, then 0-6. Segments without length are skipped first,
        // so that they don't keep their neighbours apart.
        if (SPtr<MbCurve> both = segments.empty() ? nullptr : Joined(*segments.back(), *segment))
            segments.back() = std::move(both);
        else
            segments.push_back(std::move(segment));
    }
    // A closed contour may begin in the middle of a side. A rectangle of five such segments ends
    // up with four, and its start moves to a corner. A single segment must not be joined with
    // itself.
    if (closed && segments.size() > 1)
        if (SPtr<MbCurve> both = Joined(*segments.back(), *segments.front())) {
            segments.front() = std::move(both);
            segments.pop_back();
        }
    return new MbContour(std::move(segments));
}

} // namespace aecmath
