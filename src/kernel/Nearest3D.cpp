/*
 * Searches two space curves for their nearest points and, with the same search, for their
 * crossings. Contours are broken into simple parts with parameter ranges, each pair of parts
 * yields candidate pairs with measured distances, and their parameters are turned back into those
 * of the whole curves. A candidate needn't be a minimum: NearestPoints takes the least distance
 * and CurveCurveIntersection drops what is farther apart than its tolerance, so a superfluous one
 * does no harm. Curves in one plane are crossed in 2D instead.
 */
#include "kernel/Contour3D.h"
#include "kernel/Intersection.h"

#include <numbers>

// Two simple space curves are nearest where the way between them stands at a right angle on both, or at an end. For two
// lines that is one equation; else one curve is sampled, and Newton's steps go on from every sample that is nearer than
// its neighbours.

namespace {

// A simple curve and the parameters at which it may be used.
struct Part
{
    // Not owned: the curve, or the contour that holds it, must outlive the part.
    const MbCurve3D* curve;
    // The number of the segment in its contour, 0 for a curve that stands alone.
    size_t index;
    double from;
    double to;

    double Nearest(const MbCartPoint3D& p) const
    {
        // The projection may go beyond the curve as soon as one end is prolonged. The first
        // segment of a contour is prolonged only at its start, so the clamp brings back a foot
        // that lies past its other end.
        const double t = curve->NearPointProjection(p, from < curve->GetTMin() || to > curve->GetTMax());
        return std::clamp(t, from, to);
    }
};

std::vector<Part> partsOf(const MbCurve3D& curve, bool extended)
{
    const auto part = [](const MbCurve3D& c, size_t index, bool before, bool after) {
        // An arc is whole after one turn; a line goes on for ever.
        const double beyond = c.IsStraight()                         ? MB_MAXDOUBLE
                              : c.IsA() == st_Arc3D && !c.IsClosed() ? 2 * std::numbers::pi
                                                                     : 0;
        return Part{&c, index, c.GetTMin() - (before ? beyond : 0), c.GetTMax() + (after ? beyond : 0)};
    };
    if (curve.IsA() != st_Contour3D)
        return {part(curve, 0, extended, extended)};
    std::vector<Part> parts;
    const auto& segments = static_cast<const MbContour3D&>(curve).GetSegments();
    // A closed contour has no free ends; in an open one only the outer ends of the first and last
    // segments are prolonged.
    extended &= !curve.IsClosed();
    for (size_t i = 0; i < segments.size(); ++i)
        parts.push_back(part(*segments[i], i, extended && i == 0, extended && i + 1 == segments.size()));
    return parts;
}

MbNearestPoints pairAt(const Part& a, double t1, const Part& b, double t2)
{
    return {t1, t2, a.curve->PointOn(t1).DistanceToPoint(b.curve->PointOn(t2))};
}

// Newton's steps for two equations: the gap must be at a right angle to both tangents, f = 0 and g
// = 0. For the lines (t, 0, 0) and (0, s, 1) from t = 3, s = 2, the gap is (3, -2, -1), f = 3, g =
// -2, mixed = 0 and d = 1, so one step leads to t = 0, s = 0.
MbNearestPoints refined(const Part& a, double t1, const Part& b, double t2)
{
    for (int i = 0; i < 30; ++i) {
        const MbVector3D gap = a.curve->PointOn(t1) - b.curve->PointOn(t2);
        const MbVector3D u = a.curve->FirstDer(t1), v = b.curve->FirstDer(t2);
        const double f = gap * u, g = gap * v, mixed = u * v;
        const double uu = u * u + gap * a.curve->SecondDer(t1), vv = v * v - gap * b.curve->SecondDer(t2);
        const double d = uu * vv - mixed * mixed;
        // With nearly parallel tangents the equations have no single solution and a step could be
        // huge, so the parameters reached so far stay. The bound is relative to be independent of
        // the curves' speeds.
        if (std::abs(d) <= 1e-12 * std::abs(uu * vv))
            break;
        // The clamp keeps both parameters in their ranges; both new values are computed before
        // either is stored, as they belong to the same step.
        const double next1 = std::clamp(t1 - (f * vv - g * mixed) / d, a.from, a.to);
        const double next2 = std::clamp(t2 - (f * mixed - g * uu) / d, b.from, b.to);
        const bool done = std::abs(next1 - t1) <= 1e-14 && std::abs(next2 - t2) <= 1e-14;
        t1 = next1;
        t2 = next2;
        if (done)
            break;
    }
    return pairAt(a, t1, b, t2);
}

// Where two curves can meet at all: on the line that their planes share, or where a straight one goes through the plane
// of the other.
std::vector<MbCartPoint3D> placesToMeet(const MbCurve3D& a, const MbCurve3D& b)
{
    const auto planeA = a.GetPlaneCurve(), planeB = b.GetPlaneCurve();
    std::vector<MbCartPoint3D> places;
    if (planeA && planeB) {
        // Planes without a common line give no places. Otherwise the line is written in the
        // coordinates of the first plane and crossed with the first curve only; the caller looks
        // for the matching point on the second.
        const auto line = planeA->placement.PlanesIntersection(planeB->placement);
        if (!line)
            return places;
        const MbCartPoint3D origin = planeA->placement.GetPointInto(line->origin);
        const MbVector along = planeA->placement.VectorProjection(line->direction);
        for (const auto& crossing : IntersectTwoCurves(*planeA->curve, MbLine(MbCartPoint(origin.x, origin.y), along)))
            places.push_back(planeA->placement.PointOn(crossing.p));
    } else if (planeA || planeB) {
        const MbCurve3D& other = planeA ? b : a;
        // The tangent line stands for the whole curve only if that curve is straight, hence the
        // second condition.
        if (const auto place =
                (planeA ? planeA : planeB)->placement.LineIntersectionPoint(other.PointOn(0), other.Tangent(0));
            place && other.IsStraight())
            places.push_back(*place);
    }
    return places;
}

void addNearest(const Part& a, const Part& b, std::vector<MbNearestPoints>& found)
{
    // At an end the right angle isn't needed, so refined() alone could miss the minimum there.
    // Ends near 1e300 stand for an endless line and are no real points.
    for (const double t : {a.from, a.to})
        if (std::abs(t) < MB_MAXDOUBLE / 2)
            found.push_back(pairAt(a, t, b, b.Nearest(a.curve->PointOn(t))));
    for (const double t : {b.from, b.to})
        if (std::abs(t) < MB_MAXDOUBLE / 2)
            found.push_back(pairAt(a, a.Nearest(b.curve->PointOn(t)), b, t));

    if (a.curve->IsStraight() && b.curve->IsStraight()) {
        const double t1 = std::clamp(a.curve->GetTMid(), a.from, a.to), t2 = b.Nearest(a.curve->PointOn(t1));
        // Between parallel lines the distance is the same wherever they run side by side, so the
        // projected pair will do, and the equations would have no single solution.
        found.push_back(a.curve->Tangent(t1).Colinear(b.curve->Tangent(t2)) ? pairAt(a, t1, b, t2)
                                                                            : refined(a, t1, b, t2));
        return;
    }
    // Crossings get starting points of their own, since the samples may step over one.
    for (const MbCartPoint3D& place : placesToMeet(*a.curve, *b.curve))
        found.push_back(refined(a, a.Nearest(place), b, b.Nearest(place)));

    // At least one curve is bent here. That one is sampled, because a prolonged line reaches to
    // about 1e300 and evenly spaced samples on it would be of no use.
    const bool sampleFirst = !a.curve->IsStraight();
    const Part &sampled = sampleFirst ? a : b, &other = sampleFirst ? b : a;
    constexpr int count = 64;
    std::vector<MbNearestPoints> samples;
    for (int i = 0; i <= count; ++i) {
        // A quarter arc prolonged at both ends spans 4.5 pi, so its 64 steps are about 0.22
        // radians each.
        const double t = sampled.from + (sampled.to - sampled.from) * i / count;
        samples.push_back(pairAt(sampled, t, other, other.Nearest(sampled.curve->PointOn(t))));
    }
    // Equal neighbours pass too, so a flat stretch isn't lost; the first and last samples have one
    // neighbour to beat. In a sample t1 belongs to the sampled curve, so the two change places
    // when that is b.
    for (int i = 0; i <= count; ++i)
        if ((i == 0 || samples[i].distance <= samples[i - 1].distance) &&
            (i == count || samples[i].distance <= samples[i + 1].distance))
            found.push_back(sampleFirst ? refined(a, samples[i].t1, b, samples[i].t2)
                                        : refined(a, samples[i].t2, b, samples[i].t1));
}

double ownParameter(const MbCurve3D& curve, const Part& part, double t)
{
    // A part that isn't the curve itself is a segment of a contour, which makes the cast valid.
    if (part.curve != &curve)
        return static_cast<const MbContour3D&>(curve).GetContourParameter(part.index, t);
    // A prolonged arc comes to every point from both ends; the nearer one counts.
    return curve.IsA() == st_Arc3D ? curve.NearPointProjection(curve.PointOn(t), true) : t;
}

std::vector<MbNearestPoints> allNearest(const MbCurve3D& first, bool extended1, const MbCurve3D& second, bool extended2)
{
    std::vector<MbNearestPoints> all, found;
    all.reserve(8);
    found.reserve(8);
    for (const Part& a : partsOf(first, extended1))
        for (const Part& b : partsOf(second, extended2)) {
            found.clear();
            addNearest(a, b, found);
            for (const MbNearestPoints& pair : found)
                all.push_back({ownParameter(first, a, pair.t1), ownParameter(second, b, pair.t2), pair.distance});
        }
    return all;
}

// The plane of both curves, if there is one.
std::optional<MbPlacement3D> commonPlane(const MbCurve3D& a, const MbCurve3D& b)
{
    auto plane = a.GetPlacement();
    if (!plane)
        plane = b.GetPlacement();
    // Two lines without a plane of their own span one if their directions differ.
    if (!plane) {
        const MbVector3D u = a.Tangent(0), v = b.Tangent(0);
        if (!a.IsStraight() || !b.IsStraight() || u.Colinear(v))
            return std::nullopt;
        plane = MbPlacement3D(u, v, a.PointOn(0));
    }
    for (const MbCurve3D* curve : {&a, &b}) {
        const bool endless = curve->IsA() == st_Line3D;
        // Two points settle a straight curve; a bent one is tested at 17. An endless line has no
        // usable limits, so 0 and 16 serve.
        const int count = curve->IsStraight() ? 1 : 16;
        const double from = endless ? 0 : curve->GetTMin(), to = endless ? 16 : curve->GetTMax();
        for (int i = 0; i <= count; ++i)
            if (plane->PointRelative(curve->PointOn(from + (to - from) / count * i)) != 0)
                return std::nullopt;
    }
    return plane;
}

} // namespace

std::optional<MbNearestPoints> NearestPoints(const MbCurve3D& first, bool extended1, const MbCurve3D& second,
                                             bool extended2)
{
    // No pairs come out when a contour has no segments.
    const auto all = allNearest(first, extended1, second, extended2);
    if (all.empty())
        return std::nullopt;
    double least = MB_MAXDOUBLE;
    for (const MbNearestPoints& pair : all)
        least = std::min(least, pair.distance);

    // Of equally near places the one on the way from the first curve to the second.
    const auto detour = [&](const MbNearestPoints& pair) {
        // With an endless line the detour is 0 for each pair, and the first of the equally near
        // ones stays.
        const bool endless = first.IsA() == st_Line3D || second.IsA() == st_Line3D;
        return endless ? 0
                       : first.PointOn(pair.t1).DistanceToPoint(first.GetLimitPoint(2)) +
                             second.PointOn(pair.t2).DistanceToPoint(second.GetLimitPoint(1));
    };
    const MbNearestPoints* best = nullptr;
    // The allowance of 1e-8 treats rounding differences as equal, so the result may be that much
    // farther apart than the least distance.
    for (const MbNearestPoints& pair : all)
        if (pair.distance <= least + 1e-8 && (!best || detour(pair) < detour(*best)))
            best = &pair;
    return *best;
}

std::vector<std::pair<double, double>> CurveCurveIntersection(const MbCurve3D& first, const MbCurve3D& second,
                                                              double eps)
{
    std::vector<std::pair<double, double>> crossings;
    if (const auto plane = commonPlane(first, second)) {
        const SPtr<MbCurve> a = first.GetProjection(*plane), b = second.GetProjection(*plane);
        if (!a || !b)
            return crossings;
        for (const MbCrossPoint& crossing : IntersectTwoCurves(*a, *b, eps)) {
            // The crossing goes back into space and is projected onto each curve, so the
            // parameters are those of the given curves and not of their projections.
            const MbCartPoint3D p = plane->PointOn(crossing.p);
            crossings.emplace_back(first.NearPointProjection(p), second.NearPointProjection(p));
        }
        return crossings;
    }
    if (first.IsStraight() && second.IsStraight()) {
        MbVector3D across = first.Tangent(0) | second.Tangent(0);
        across.Normalize();
        // The product with the unit normal is the distance between two skew lines: for the x axis
        // and a parallel of the y axis at height 1 it is 1. Parallel lines have no such normal and
        // count as not crossing.
        if (first.Tangent(0).Colinear(second.Tangent(0)) ||
            std::abs((second.PointOn(0) - first.PointOn(0)) * across) > eps)
            return crossings;
    }
    std::vector<MbCartPoint3D> places;
    for (const MbNearestPoints& pair : allNearest(first, false, second, false)) {
        const MbCartPoint3D p = first.PointOn(pair.t1);
        // Several candidates often end at one crossing; the first is kept. With eps = 1e-6 places
        // within 1e-4 are one, with eps = 1e-3 those within 2e-3.
        if (pair.distance > eps || std::any_of(places.begin(), places.end(), [&](const auto& known) {
                return known.DistanceToPoint(p) <= std::max(2 * eps, 1e-4);
            }))
            continue;
        places.push_back(p);
        crossings.emplace_back(pair.t1, pair.t2);
    }
    // Ordered by the parameter on the first curve, then on the second.
    std::sort(crossings.begin(), crossings.end());
    return crossings;
}
