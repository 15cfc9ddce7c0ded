/*
 * Turns the segments of a baseline into one chain of curves with round bends. Each segment first
 * becomes a curve led past its vertices at their offsets; curves and segments are then handed on
 * in step. The joining walks along the joints with one open piece, `last`, whose end still waits
 * for the next curve: it tries a fillet where the two meet, then one across the gap, and otherwise
 * leaves both as they are. At the end unusable pieces are dropped and remaining gaps bridged.
 */
#include "model/reinforcement/RebarFilletContour.h"

#include "aecmath/Curves3D.h"
#include "base/Assertion.h"
#include "kernel/Arc3D.h"
#include "kernel/Fillet.h"
#include "kernel/Intersection.h"
#include "kernel/Line3D.h"

namespace aec {

namespace {

using aecmath::isEqual;

// Grows an offset away from zero: with an extra of 5, 20 becomes 25 and -20 becomes -25. One that
// is zero within the tolerance has no side to grow to and stays.
double widen(double offset, double extra)
{
    const aecmath::MetricPrecise precise(offset);
    return precise < 0 ? offset - extra : precise > 0 ? offset + extra : offset;
}

// The straight piece that passes both ends at their offsets. In the plane where X is the way and Y the side of positive
// offsets it touches a circle about each end: its centre lies right of the way for a positive offset.
SPtr<MbCurve3D> makeLine(const RebarSegment& segment, double extraOffset, const MbVector3D& direction,
                         const MbCurve3D* previous)
{
    AEC_ASSERT(segment.size() == 2);
    const MbCartPoint3D from = segment.vertex(0).m_point, to = segment.vertex(1).m_point;
    const double offsets[] = {widen(segment.vertex(0).m_axisOffset, extraOffset),
                              widen(segment.vertex(1).m_axisOffset, extraOffset)};
    const SPtr<MbCurve3D> line = new MbLineSegment3D(from, to);
    // A line along the direction has no side, as the cross product below would be zero. It is
    // shifted as a whole instead, to the end of the previous curve or, if it is the first, along X
    // by its first offset. This goes before the test for zero offsets, so that it follows a
    // shifted neighbour even then.
    if (line->GetLimitTangent(1).Colinear(direction)) {
        line->Move(previous ? previous->GetLimitPoint(2) - from : MbVector3D(offsets[0], 0, 0));
        return line;
    }
    if (isEqual(offsets[0], 0) && isEqual(offsets[1], 0))
        return line;

    const MbVector3D side = (to - from) | direction;
    if (side.IsZero())
        return nullptr;
    const MbPlacement3D plane(to - from, side, from);
    const MbCartPoint ends[] = {{0, 0}, {from.DistanceToPoint(to), 0}};
    const auto tangents = LineTan2Circles(ends[0], std::abs(offsets[0]), ends[1], std::abs(offsets[1]));
    // Without a common tangent, as when one circle lies inside the other (radii 50 and 10 about
    // ends 30 apart), the line stays on its vertices.
    if (tangents.empty())
        return line;
    for (const MbTangentLine& tangent : tangents) {
        // The sign of the offset says on which side of the tangent the end must lie; an end on the
        // line itself, as with an offset of 0, fits either sign. Offsets of 10 and -10 so need a
        // tangent that crosses between the ends.
        const auto fits = [&](int end) {
            const int place = tangent.line.PointRelative(ends[end]);
            return place == 0 || place == (offsets[end] < 0 ? 1 : -1);
        };
        if (fits(0) && fits(1))
            return new MbLineSegment3D(plane.PointOn(tangent.line.GetOrigin()), plane.PointOn(tangent.end));
    }
    return nullptr;
}

// Arcs and circles go through three points that are moved sideways.
SPtr<MbCurve3D> makeArc(const RebarSegment& segment, double extraOffset, const MbVector3D& direction,
                        const MbCurve3D* previous)
{
    const SPtr<MbCurve3D> curve = segment.toCurve();
    const bool isClosed = segment.type() == RebarSegmentType::Circle;
    const double from = curve->GetTMin(), range = curve->GetTMax() - from;
    MbVector3D fallback = isClosed   ? MbVector3D()
                          : previous ? previous->GetLimitPoint(2) - segment.vertex(0).m_point
                                     : MbVector3D::xAxis;
    MbCartPoint3D points[3];
    for (int i = 0; i < 3; ++i) {
        // The end of a circle is its start again, so its points are taken at 0, 1/3 and 2/3 of the
        // range, and all get the offset of the centre vertex. Those of an arc lie at 0, 1/2 and 1,
        // each with the offset of its own vertex.
        const double t = from + range * i / (isClosed ? 3 : 2);
        const double offset = widen(segment.vertex(isClosed ? 1 : i).m_axisOffset, extraOffset);
        MbVector3D side = curve->Tangent(t) | direction;
        if (side.IsZero())
            side = fallback;
        side.Normalize();
        points[i] = curve->PointOn(t) + side * offset;
        if (!isClosed)
            fallback = points[i] - segment.vertex(i).m_point;
    }
    if (SPtr<MbArc3D> arc = MbArc3D::Create(points[0], points[1], points[2], isClosed))
        return arc;
    return curve->IsStraight() ? new MbLineSegment3D(points[0], points[2]) : nullptr; // a very flat arc
}

// --- Joints

using Curves = std::vector<SPtr<MbCurve3D>>;

SPtr<MbCurve3D> named(SPtr<MbCurve3D> curve, size_t name)
{
    curve->SetCurveName(std::uint32_t(name));
    return curve;
}

// Adds what comes before the joint to the done pieces and leaves in `last` what comes after it. False, and nothing
// changed, when the curves can't be joined this way.
bool joinWhereTheyMeet(Curves& done, SPtr<MbCurve3D>& last, const SPtr<MbCurve3D>& next, double t1, double t2,
                       double radius)
{
    if (t1 <= last->GetTMin() || t2 >= next->GetTMax())
        return false;
    const SPtr<MbCurve3D> before = last->Trimmed(last->GetTMin(), t1), after = next->Trimmed(t2, next->GetTMax());
    if (!before || !after)
        return false;
    const SPtr<MbContour3D> corner = CreateContourFillets(MbContour3D({before, after}), {&radius, 1});
    if (!corner || corner->GetSegmentsCount() < 2)
        return false;
    // All but the last piece of the corner are finished: of a line, a bend and a line, the first
    // two go to `done` and the third stays open for the next joint.
    done.insert(done.end(), corner->GetSegments().begin(), corner->GetSegments().end() - 1);
    last = named(corner->GetSegments().back(), next->GetCurveName());
    return true;
}

bool joinAcrossGap(Curves& done, SPtr<MbCurve3D>& last, const SPtr<MbCurve3D>& next, double t1, double t2,
                   double radius)
{
    const auto fillet = FilletCurve(*last, t1, *next, t2, radius);
    if (!fillet)
        return false;
    // Settled before `done` is touched, so that a failure changes nothing. A fillet that reaches
    // the end of `next` leaves no piece to go on from.
    SPtr<MbCurve3D> after = fillet->t2 < next->GetTMax() ? next->Trimmed(fillet->t2, next->GetTMax()) : nullptr;
    if (!after)
        return false;
    if (fillet->t1 > last->GetTMin() + aecmath::ParametricPrecise::epsilon())
        done.push_back(last->Trimmed(last->GetTMin(), fillet->t1));
    done.push_back(named(fillet->arc, last->GetCurveName()));
    last = std::move(after);
    return true;
}

bool isBad(const MbCurve3D& curve)
{
    const auto isLost = [](const MbCartPoint3D& p) {
        // Negated so that NaN, for which <= is false, counts as far too.
        const auto isFar = [](double c) { return !(std::abs(c) <= aecmath::Constants::MAXIMAL_LENGTH); };
        return isFar(p.x) || isFar(p.y) || isFar(p.z);
    };
    return isLost(curve.GetLimitPoint(1)) || isLost(curve.GetLimitPoint(2)) || curve.IsDegenerate() || curve.IsClosed();
}

// Leaves out pieces that came out wrong, and closes gaps with straight ones.
SPtr<MbContour3D> cleanUpFilletContour(const Curves& pieces)
{
    const SPtr<MbContour3D> contour = new MbContour3D;
    for (const SPtr<MbCurve3D>& piece : pieces) {
        const bool isFirst = contour->GetSegmentsCount() == 0;
        // A bad piece is kept only if it is the last and none before it was taken, so a list with
        // pieces never gives an empty contour.
        if (isBad(*piece) && !(isFirst && piece == pieces.back()))
            continue;
        if (!isFirst) {
            const MbCartPoint3D end = contour->GetLimitPoint(2), start = piece->GetLimitPoint(1);
            if (!isEqual(end, start))
                contour->AddSegment(named(new MbLineSegment3D(end, start), piece->GetCurveName()));
        }
        contour->AddSegment(piece);
    }
    return contour;
}

} // namespace

MbVector3D rebarPlaneNormal(const CRebarBaselineData& baseline)
{
    // Grows segment by segment and stops at the first plane found, so later segments that leave
    // this plane play no part.
    MbContour3D contour;
    for (const RebarSegment& segment : baseline) {
        if (segment.isDegenerate())
            continue;
        contour.AddSegment(segment.toCurve());
        if (const auto placement = contour.GetPlacement())
            return placement->GetAxisZ();
    }
    return MbVector3D::zAxis;
}

SPtr<MbCurve3D> makeRebarSegmentCurve(const RebarSegment& segment, double extraOffset, const MbVector3D& direction,
                                      const MbCurve3D* previous)
{
    if (segment.isDegenerate())
        return nullptr;
    return segment.type() == RebarSegmentType::LineSegment ? makeLine(segment, extraOffset, direction, previous)
                                                           : makeArc(segment, extraOffset, direction, previous);
}

SPtr<MbContour3D> joinRebarCurvesWithFillets(const std::vector<SPtr<MbCurve3D>>& curves,
                                             const std::vector<RebarSegment>& segments, double barRadius)
{
    AEC_ASSERT(curves.size() <= segments.size());
    if (curves.empty())
        return nullptr;
    if (curves.size() == 1)
        return new MbContour3D(curves);

    Curves pieces;
    // Works on copies, since naming changes a curve in place and the caller's curves must stay as
    // they are.
    SPtr<MbCurve3D> last = named(curves.front()->Duplicate(), 0);
    for (size_t i = 1; i < curves.size(); ++i) {
        const SPtr<MbCurve3D> next = named(curves[i]->Duplicate(), i);
        const RebarVertex& vertex = segments[i].vertex(0);
        const double radius = vertex.m_filletRadius;

        // Where one ends at the start of the other they meet there, wherever else their prolongations cross.
        const bool isJoined = isEqual(last->GetLimitPoint(2), next->GetLimitPoint(1));
        if (isJoined && radius == 0) {
            pieces.push_back(std::exchange(last, next));
            continue;
        }
        // Joined curves meet at their ends. Where no nearest points are found, the huge distance
        // rules out the first way of joining and leaves the fillet across the gap.
        const auto nearest = isJoined ? MbNearestPoints{last->GetTMax(), next->GetTMin(), 0}
                                      : NearestPoints(*last, true, *next, true)
                                            .value_or(MbNearestPoints{last->GetTMax(), next->GetTMin(), MB_MAXDOUBLE});
        if (isEqual(nearest.distance, 0) && joinWhereTheyMeet(pieces, last, next, nearest.t1, nearest.t2, radius))
            continue;

        constexpr double inwards = 0.01; // the fillet is looked for near these places
        // With an axis offset, the bend across a gap is wider by half the bar: a fillet radius of
        // 30 and a diameter of 20 give 40. The attempt above takes the plain radius.
        const double wideRadius = isEqual(vertex.m_axisOffset, 0) ? radius : radius + barRadius;
        if (!joinAcrossGap(pieces, last, next, nearest.t1 - inwards, nearest.t2 + inwards, wideRadius))
            pieces.push_back(std::exchange(last, next));
    }
    pieces.push_back(std::move(last));
    return cleanUpFilletContour(pieces);
}

SPtr<MbContour3D> makeRebarFilletContour(const CRebarBaselineData& baseline, double diameter,
                                         const MbVector3D& direction)
{
    if (baseline.empty())
        return new MbContour3D;
    // Why the minus: for a bar along X that bends towards Y, with the normal Z, the direction -Z
    // gives X x -Z = Y, which is the inner side.
    const MbVector3D normal = direction.IsZero() ? -rebarPlaneNormal(baseline) : direction;
    std::vector<SPtr<MbCurve3D>> curves;
    std::vector<RebarSegment> segments;
    for (const RebarSegment& segment : baseline) {
        const MbCurve3D* previous = curves.empty() ? nullptr : curves.back().get();
        // A segment without a curve drops out of both lists, so that one index means the same
        // segment in each.
        if (SPtr<MbCurve3D> curve = makeRebarSegmentCurve(segment, 0, normal, previous)) {
            curves.push_back(std::move(curve));
            segments.push_back(segment);
        }
    }
    return joinRebarCurvesWithFillets(curves, segments, diameter / 2);
}

} // namespace aec
