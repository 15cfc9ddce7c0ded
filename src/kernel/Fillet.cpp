/*
 * Rounds the corners between curves and rebuilds a contour with the arcs put in. The geometry is
 * solved in two dimensions by filletBetween; FilletCurve brings curves in space into a common
 * plane, solves there and carries the arc and its touching points back. Both CreateContourFillets
 * hand their segments to roundJoints, which first finds the arcs and then cuts each segment once,
 * from the limits gathered for its two ends. One fillet that can't be made gives up the whole
 * contour.
 */
#include "kernel/Fillet.h"

#include "kernel/Arc3D.h"
#include "kernel/Contacts.h"
#include "kernel/Intersection.h"

// The centre of a fillet lies as far from both curves as its radius is long: where their parallels meet, on the side to
// which the way turns.

namespace {

// `from` lies on the first curve and `to` on the second, both in coordinates of the plane.
struct PlaneFillet
{
    SPtr<MbCurve> arc;
    MbCartPoint from;
    MbCartPoint to;
};

// Between the curves as they run near the points p and q, prolonged where needed.
std::optional<PlaneFillet> filletBetween(const MbCurve& first, const MbCartPoint& p, const MbCurve& second,
                                         const MbCartPoint& q, double radius)
{
    const SPtr<MbCurve> a = Prolonged(first, p), b = Prolonged(second, q);
    // The sign of the turn picks the side of both parallels and the sense of the arc. With the
    // first curve along x, the second going up from (10, 0) and a radius of 2, the parallels y = 2
    // and x = 8 meet at (8, 2), and the arc runs from (8, 0) to (10, 2).
    const double turn = a->Tangent(a->PointProjection(p)) | b->Tangent(b->PointProjection(q));
    // Parallel or opposite directions have no inner side on which a centre could lie.
    if (radius <= 0 || std::abs(turn) <= Math::AngleEps)
        return std::nullopt;
    const double side = turn > 0 ? radius : -radius;
    const SPtr<MbCurve> parallelA = a->Offset(side), parallelB = b->Offset(side);
    if (!parallelA || !parallelB)
        return std::nullopt;

    std::optional<PlaneFillet> best;
    double shortest = MB_MAXDOUBLE;
    for (const MbCrossPoint& centre : IntersectTwoCurves(*parallelA, *parallelB)) {
        const MbCartPoint from = a->PointOn(a->PointProjection(centre.p)),
                          to = b->PointOn(b->PointProjection(centre.p));
        // Curved parallels can meet more than once; the centre whose touching points lie nearest
        // to p and q, taken together, wins.
        const double way = from.DistanceToPoint(p) + to.DistanceToPoint(q);
        if (way >= shortest || from == to)
            continue;
        shortest = way;
        best = {new MbArc(centre.p, from, to, turn > 0 ? 1 : -1), from, to};
    }
    return best;
}

// The segments cut back to their fillets, with the arcs between them. `filletAt` rounds the way from t1 on one curve to
// t2 on the next.
template <class Curve, class FilletAt>
std::optional<std::vector<SPtr<Curve>>> roundJoints(const std::vector<SPtr<Curve>>& segments, bool closed,
                                                    std::span<const double> radii, const FilletAt& filletAt)
{
    // Four segments have three joints when open and four when closed, the last leading back to
    // segment 0. The test for 0 keeps the unsigned count - 1 from wrapping round.
    const size_t count = segments.size(), joints = closed || count == 0 ? count : count - 1;
    std::vector<SPtr<Curve>> arcs(count); // after each segment
    // The parameters between which each segment is kept; an end without a fillet keeps its limit.
    std::vector<double> from, to;
    for (const auto& segment : segments) {
        from.push_back(segment->GetTMin());
        to.push_back(segment->GetTMax());
    }
    // Surplus radii are passed over, and joints without a radius stay as they are.
    for (size_t i = 0; i < std::min(joints, radii.size()); ++i) {
        const size_t next = (i + 1) % count;
        const Curve &a = *segments[i], &b = *segments[next];
        // A smooth joint has to be skipped here, since filletBetween finds nothing between
        // parallel directions and the whole contour would be lost.
        if (radii[i] == 0 || a.GetLimitTangent(2).Colinear(b.GetLimitTangent(1)))
            continue;
        auto fillet = filletAt(a, a.GetTMax(), b, b.GetTMin(), radii[i]);
        if (!fillet)
            return std::nullopt;
        arcs[i] = std::move(fillet->arc);
        arcs[i]->SetCurveName(a.GetCurveName());
        to[i] = fillet->t1;
        from[next] = fillet->t2;
    }
    std::vector<SPtr<Curve>> result;
    for (size_t i = 0; i < count; ++i) {
        const double eps = Math::paramEpsilon;
        // Fillets at both ends may overlap: a segment from 0 to 10 that loses 6 at each end has
        // from = 6 and to = 4. A limit outside the segment means that the arc touches only its
        // prolongation.
        if (from[i] > to[i] + eps || from[i] < segments[i]->GetTMin() - eps || to[i] > segments[i]->GetTMax() + eps)
            return std::nullopt; // the segment is too short
        // When the fillets use up the segment exactly, nothing of it is left and its arcs follow
        // one another directly.
        if (SPtr<Curve> rest = from[i] < to[i] ? segments[i]->Trimmed(from[i], to[i]) : nullptr)
            result.push_back(std::move(rest));
        if (arcs[i])
            result.push_back(arcs[i]);
    }
    return result;
}

} // namespace

std::optional<MbCurveFillet> FilletCurve(const MbCurve3D& first, double t1, const MbCurve3D& second, double t2,
                                         double radius)
{
    auto plane = first.GetPlacement();
    if (!plane)
        plane = second.GetPlacement();
    const MbCartPoint3D p = first.PointOn(t1), q = second.PointOn(t2);
    // Without a plane from either curve, the two tangents span one through p, which takes
    // directions that aren't parallel.
    if (!plane) {
        const MbVector3D u = first.Tangent(t1), v = second.Tangent(t2);
        if (u.Colinear(v))
            return std::nullopt;
        plane = MbPlacement3D(u, v, p);
    }
    // The plane may come from one curve alone, so start, middle and end of both are tested against
    // it.
    for (const MbCurve3D* curve : {&first, &second})
        for (const double t : {curve->GetTMin(), curve->GetTMid(), curve->GetTMax()})
            if (plane->PointRelative(curve->PointOn(t)) != 0)
                return std::nullopt;

    const SPtr<MbCurve> a = first.GetProjection(*plane), b = second.GetProjection(*plane);
    if (!a || !b)
        return std::nullopt;
    const MbCartPoint3D inP = plane->GetPointInto(p), inQ = plane->GetPointInto(q);
    const auto fillet = filletBetween(*a, {inP.x, inP.y}, *b, {inQ.x, inQ.y}, radius);
    if (!fillet)
        return std::nullopt;
    // The parameters may lie outside the curves' own ranges; roundJoints then refuses the fillet.
    return MbCurveFillet{MakeCurve3D(*fillet->arc, *plane),
                         first.NearPointProjection(plane->PointOn(fillet->from), true),
                         second.NearPointProjection(plane->PointOn(fillet->to), true)};
}

SPtr<MbContour> CreateContourFillets(const MbContour& contour, std::span<const double> radii)
{
    // Has the member names of MbCurveFillet, so that roundJoints can treat both kinds alike.
    struct Fillet
    {
        SPtr<MbCurve> arc;
        double t1, t2;
    };
    const auto filletAt = [](const MbCurve& a, double t1, const MbCurve& b, double t2, double radius) {
        const auto fillet = filletBetween(a, a.PointOn(t1), b, b.PointOn(t2), radius);
        return fillet ? std::optional(Fillet{fillet->arc, a.PointProjection(fillet->from, true),
                                             b.PointProjection(fillet->to, true)})
                      : std::nullopt;
    };
    auto segments = roundJoints(contour.GetSegments(), contour.IsClosed(), radii, filletAt);
    return segments ? new MbContour(std::move(*segments)) : nullptr;
}

SPtr<MbContour3D> CreateContourFillets(const MbContour3D& contour, std::span<const double> radii)
{
    auto segments = roundJoints(contour.GetSegments(), contour.IsClosed(), radii, FilletCurve);
    return segments ? new MbContour3D(std::move(*segments)) : nullptr;
}
