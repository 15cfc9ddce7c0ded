/*
 * Builds the axis of a closed stirrup with two hooks at the lower right corner, either flat or
 * with a step in its upper side that brings the second hook one bar diameter higher. Both ways
 * work in the stirrup's own plane and apply its placement last. The given rectangle is the inner
 * face of the bar, so the axis runs one bar radius outside it. Dimensions without room for the
 * bends give an empty baseline.
 */
#include "model/reinforcement/Stirrup.h"

#include <numbers>

namespace aec {

namespace {

constexpr double c_quarter = std::numbers::pi / 2;

// Both bends of a side must fit next to each other. With a width of 200 and a radius of 20 the
// centres lie at 20 and 180; at a width of 40 they meet, which is still allowed.
bool hasRoom(const Stirrup& s)
{
    const double bottom = s.bottomBendRadius, top = s.topBendRadius;
    return s.xMin + bottom <= s.xMax - bottom && s.xMin + top <= s.xMax - top && s.yMin + bottom <= s.yMax - top;
}

// A piece that two of its points leave without length is left out.
void appendLine(CRebarBaselineData& baseline, const RebarVertex& from, const RebarVertex& to)
{
    if (!(from == to))
        baseline.append(RebarSegment(from, to));
}

void appendArc(CRebarBaselineData& baseline, const MbCartPoint3D& a, const MbCartPoint3D& b, const MbCartPoint3D& c)
{
    if (!(a == b) && !(b == c) && !(a == c))
        baseline.append(RebarSegment(RebarVertex{a}, RebarVertex{b}, RebarVertex{c}));
}

// The axis runs outside a bar in a corner.
RebarVertex makeCorner(const MbCartPoint3D& centre, double bendRadius, double barRadius)
{
    // The bend radius belongs to the inner face: with 20 and a bar radius of 5 the axis has a
    // radius of 25.
    return {centre, barRadius + bendRadius, -(barRadius + bendRadius)};
}

MbCartPoint3D rotated(MbCartPoint3D point, const MbCartPoint3D& centre, const MbVector3D& axis, double angle)
{
    point.Rotate(MbAxis3D(centre, axis), angle);
    return point;
}

} // namespace

CRebarBaselineData makeStirrupBaseline(const Stirrup& s)
{
    CRebarBaselineData baseline;
    if (!hasRoom(s))
        return baseline;
    const double bottom = s.bottomBendRadius, top = s.topBendRadius, r = s.barRadius;
    const auto corner = [&](double x, double y, double radius) { return makeCorner({x, y, 0}, radius, r); };
    // The way runs from hook to hook and passes the lower right corner twice. For a rectangle from
    // (0, 0) to (200, 400), bend radii of 20 and a bar radius of 5 it starts at (100, 50), goes
    // round (180, 20), (20, 20), (20, 380), (180, 380) and (180, 20) again, and ends at (150,
    // 100).
    const RebarVertex way[] = {
        {{s.xMax - 5 * bottom, s.yMin + 2 * bottom + 2 * r, 0}}, // hook
        corner(s.xMax - bottom, s.yMin + bottom, bottom),
        corner(s.xMin + bottom, s.yMin + bottom, bottom),
        corner(s.xMin + top, s.yMax - top, top),
        corner(s.xMax - top, s.yMax - top, top),
        corner(s.xMax - bottom, s.yMin + bottom, bottom),
        {{s.xMax - 2 * bottom - 2 * r, s.yMin + 5 * bottom, 0}}, // hook
    };
    for (size_t i = 1; i < std::size(way); ++i)
        appendLine(baseline, way[i - 1], way[i]);
    baseline.transform(s.placement.GetMatrixFrom());
    return baseline;
}

CRebarBaselineData makeJoggledStirrupBaseline(const Stirrup& s)
{
    const double bottom = s.bottomBendRadius, top = s.topBendRadius, r = s.barRadius;
    const double topLength = s.xMax - s.xMin - 2 * top;
    CRebarBaselineData baseline;
    // A top shorter than 2 * r would give asin an argument above 1. The test for 0 matters when r
    // is 0, too, where the slope would be 0 / 0.
    if (!hasRoom(s) || topLength < 2 * r || topLength == 0)
        return baseline;

    // Round the upper corners, and from one height to the other between them: two arcs of the bar's radius, and the
    // straight piece that touches both.
    const MbCartPoint3D leftCentre(s.xMin + top, s.yMax - top, 0), rightCentre(s.xMax - top, s.yMax - top, 2 * r);
    // Angle 0 is the outermost point at the side, and a quarter turn leads to the top of the
    // corner; roundRight mirrors this at the upper height.
    const auto roundLeft = [&](double angle) {
        return rotated({s.xMin - r, leftCentre.y, 0}, leftCentre, MbVector3D::zAxis, -angle);
    };
    const auto roundRight = [&](double angle) {
        return rotated({s.xMax + r, rightCentre.y, 2 * r}, rightCentre, MbVector3D::zAxis, angle);
    };
    // Each arc shifts its end by r * sin(slope) inwards and by r - r * cos(slope) in height. The
    // line between them is tangent to both exactly when sin(slope) = 2 * r / topLength. For a top
    // of 160 and r = 5 that is asin(0.0625), about 3.6 degrees.
    const double slope = std::asin(2 * r / topLength);
    // The centre lies at the height r, halfway between the two levels. The left end is below it
    // and the right end above, so the same turn moves both towards the middle.
    const auto joggle = [&](const MbCartPoint3D& end, double angle) {
        return rotated(end, {end.x, end.y, r}, MbVector3D::yAxis, -angle);
    };
    const MbCartPoint3D left = roundLeft(c_quarter), right = roundRight(c_quarter);

    const RebarVertex lowerRight = makeCorner({s.xMax - bottom, s.yMin + bottom, 0}, bottom, r);
    const RebarVertex lowerLeft = makeCorner({s.xMin + bottom, s.yMin + bottom, 0}, bottom, r);
    // The same corner as lowerRight, but 2 * r higher, so the two passes of the bar lie against
    // each other instead of in one place.
    const RebarVertex raised = makeCorner({s.xMax - bottom, s.yMin + bottom, 2 * r}, bottom, r);
    appendLine(baseline, {{s.xMax - 5 * bottom, s.yMin + 2 * bottom + 2 * r, 0}}, lowerRight);
    appendLine(baseline, lowerRight, lowerLeft);
    appendLine(baseline, lowerLeft, {roundLeft(0)});
    appendArc(baseline, roundLeft(0), roundLeft(c_quarter / 2), left);
    // If r is 0, there is no step: the three points coincide, and appendArc leaves the piece out.
    appendArc(baseline, left, joggle(left, slope / 2), joggle(left, slope));
    appendLine(baseline, {joggle(left, slope)}, {joggle(right, slope)});
    appendArc(baseline, joggle(right, slope), joggle(right, slope / 2), right);
    appendArc(baseline, right, roundRight(c_quarter / 2), roundRight(0));
    appendLine(baseline, {roundRight(0)}, raised);
    appendLine(baseline, raised, {{s.xMax - 2 * bottom - 2 * r, s.yMin + 5 * bottom, 2 * r}});
    // This comes last, since all the points and turns above are in the stirrup's own coordinates.
    baseline.transform(s.placement.GetMatrixFrom());
    return baseline;
}

} // namespace aec
