/*
 * Finds where plane curves meet, and builds on this the projection along a direction and the
 * making of corners. Both curves are split into simple parts, the contacts of each pair of parts
 * are gathered, and their parameters are turned back into those of the whole curves. Corner
 * intersects the prolonged curves, picks one crossing and cuts the given curves to it. The common
 * tangents of two circles are computed on their own, from the centres and radii.
 */
#include "kernel/Intersection.h"

#include "kernel/Contacts.h"
#include "kernel/Contour.h"

#include <numbers>

namespace {

// The simple curves of a curve, each with its extents.
struct Part
{
    // Borrowed from the curve that was split, which must outlive the part.
    const MbCurve* curve;
    size_t index;
    MbRect rect;
};

using Parts = boost::container::small_vector<Part, 4>;

Parts partsOf(const MbCurve& curve)
{
    Parts parts;
    if (curve.IsA() != pt_Contour) {
        parts.push_back({&curve, 0, curve.GetGabarit()});
        return parts;
    }
    const auto& segments = static_cast<const MbContour&>(curve).GetSegments();
    parts.reserve(segments.size());
    for (size_t i = 0; i < segments.size(); ++i)
        parts.push_back({segments[i].get(), i, segments[i]->GetGabarit()});
    return parts;
}

double ownParameter(const MbCurve& curve, const Part& part, double t)
{
    // A part that is the curve itself already has the right parameter; otherwise it is a segment
    // of a contour, found by its index.
    return part.curve == &curve ? t : static_cast<const MbContour&>(curve).GetContourParameter(part.index, t);
}

} // namespace

std::vector<MbCrossPoint> IntersectTwoCurves(const MbCurve& first, const MbCurve& second, double eps)
{
    std::vector<MbCrossPoint> crossings;
    MbContacts contacts;
    const Parts parts = partsOf(second);
    for (const Part& a : partsOf(first))
        for (const Part& b : parts) {
            // An endless line adds nothing to a rectangle, so the quick test by extents would
            // wrongly rule it out.
            const bool bounded = a.curve->IsA() != pt_Line && b.curve->IsA() != pt_Line;
            if (bounded && !a.rect.IsIntersect(b.rect, eps))
                continue;
            contacts.clear();
            FindContacts(*a.curve, *b.curve, eps, contacts);
            for (const MbContact& contact : contacts) {
                // A corner of a contour lies on two segments and is found with both. The first
                // find stays, with its parameters, and later ones within 2 * eps are dropped.
                const auto same = [&](const MbCrossPoint& c) { return c.p.DistanceToPoint(contact.p) <= 2 * eps; };
                if (!contact.common && std::none_of(crossings.begin(), crossings.end(), same))
                    crossings.push_back(
                        {contact.p, ownParameter(first, a, contact.t1), ownParameter(second, b, contact.t2)});
            }
        }
    std::sort(crossings.begin(), crossings.end(),
              [](const MbCrossPoint& a, const MbCrossPoint& b) { return a.t1 < b.t1; });
    return crossings;
}

std::optional<MbCartPoint> DirectPointProjection(const MbCurve& curve, const MbCartPoint& point,
                                                 const MbDirection& direction)
{
    std::optional<MbCartPoint> nearest;
    // The line is endless, so places behind the point count as well. Of two equally near, the one
    // with the smaller parameter on the curve wins.
    for (const MbCrossPoint& crossing : IntersectTwoCurves(curve, MbLine(point, direction)))
        if (!nearest || crossing.p.DistanceToPoint2(point) < nearest->DistanceToPoint2(point))
            nearest = crossing.p;
    return nearest;
}

namespace {

// The curve with the end that is nearer to `end` moved to the corner, which lies on the curve or on its prolongation.
// Null when nothing is left, or when an arc would have to run over its own other end to get there.
SPtr<MbCurve> cutToCorner(const MbCurve& curve, const MbCartPoint& end, const MbCartPoint& corner, double shortest)
{
    double from = curve.GetTMin(), to = curve.GetTMax();
    // Extended, so the parameter may lie outside the range of the curve.
    const double at = curve.PointProjection(corner, true);
    const bool atStart = curve.GetStartPoint().DistanceToPoint2(end) < curve.GetEndPoint().DistanceToPoint2(end);
    // Positive when the curve is trimmed, negative when it is prolonged: for a segment from 0 to 1
    // with the corner at 1.25 beyond its end, 1 - 1.25 = -0.25.
    const double cutOff = atStart ? at - from : to - at;
    if (curve.IsA() == pt_Arc && !curve.IsClosed() && cutOff > std::numbers::pi)
        return nullptr;
    (atStart ? from : to) = at;
    // The rest is measured straight from the corner to the other end, and is 0 when the cut has
    // passed that end. With `shortest` at 0 this branch isn't taken, and such a curve gives null
    // below.
    if (const double rest = from < to ? corner.DistanceToPoint(curve.PointOn(atStart ? to : from)) : 0; rest < shortest)
        return new MbLineSegment(corner, corner);
    return from < to ? curve.Trimmed(from, to) : nullptr;
}

} // namespace

bool Corner(SPtr<MbCurve>& first, SPtr<MbCurve>& second, const MbCartPoint& end1, const MbCartPoint& end2,
            double shortest)
{
    const MbCrossPoint* best = nullptr;
    const auto crossings = IntersectTwoCurves(*Prolonged(*first, end1), *Prolonged(*second, end2));
    // Curves may cross more than once; the crossing with the smallest sum of distances to both
    // chosen ends is the corner.
    const auto way = [&](const MbCartPoint& p) { return p.DistanceToPoint(end1) + p.DistanceToPoint(end2); };
    for (const MbCrossPoint& crossing : crossings)
        if (!best || way(crossing.p) < way(best->p))
            best = &crossing;
    if (!best)
        return false;
    // Both cuts are made before either curve is replaced, so a failure leaves the two as they
    // were.
    SPtr<MbCurve> cut1 = cutToCorner(*first, end1, best->p, shortest),
                  cut2 = cutToCorner(*second, end2, best->p, shortest);
    if (!cut1 || !cut2)
        return false;
    first = std::move(cut1);
    second = std::move(cut2);
    return true;
}

// A line touches a circle when the centre is a radius to its left or to its right. With the distances e1 and e2 (left
// is positive), the unit normal n of the line satisfies n * (centre2 - centre1) = e2 - e1.
std::vector<MbTangentLine> LineTan2Circles(const MbCartPoint& centre1, double radius1, const MbCartPoint& centre2,
                                           double radius2)
{
    std::vector<MbTangentLine> lines;
    const double r1 = std::abs(radius1), r2 = std::abs(radius2), distance = centre1.DistanceToPoint(centre2);
    if (distance <= Math::LengthEps || distance < std::abs(r1 - r2))
        return lines;
    const MbDirection way(centre1, centre2);
    // This order gives the order of the result: outer left, outer right, then the inner ones.
    const struct
    {
        double e1, e2;
    } sides[] = {{-r1, -r2}, {r1, r2}, {-r1, r2}, {r1, -r2}};
    for (const auto& [e1, e2] : sides) {
        // The share of the normal that points along the way between the centres. Radii 3 and 1 at
        // distance 4 give (-1 + 3) / 4 = 0.5 for the first side. Beyond 1 there is no such
        // tangent, as for the inner ones of circles that overlap.
        const double along = (e2 - e1) / distance;
        if (std::abs(along) > 1)
            continue;
        const MbVector normal = way * along + way.Perpendicular() * std::sqrt(1 - along * along);
        const MbCartPoint from = centre1 - normal * e1, to = centre2 - normal * e2;
        const auto same = [&](const MbTangentLine& l) { return l.line.GetOrigin() == from && l.end == to; };
        // Two sides give the same line when a radius is 0 or the circles touch. The direction
        // comes from the normal because both touching points may then coincide.
        if (std::none_of(lines.begin(), lines.end(), same))
            lines.push_back({MbLine(from, MbDirection(normal.y, -normal.x)), to});
    }
    return lines;
}
