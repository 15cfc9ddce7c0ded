/*
 * Checks plane curves and contours against values worked out by hand. The helpers at the top build
 * the shapes that several tests share. Where a test has a table, one loop runs its cases and
 * prints what identifies the case when a check fails. The figures are chosen so that the answer is
 * a simple formula. Signs matter throughout: a counter-clockwise contour has positive area, a
 * clockwise one negative, and a positive offset goes to the left of the direction of travel. The
 * tests share no state and can run in any order.
 */
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Hermit.h"
#include "kernel/Line.h"

#include <gtest/gtest.h>

#include <numbers>

using std::numbers::pi;

namespace {

SPtr<MbCurve> segment(double x1, double y1, double x2, double y2)
{
    return new MbLineSegment(MbCartPoint(x1, y1), MbCartPoint(x2, y2));
}

// The flag true closes the path, so the last side runs back to the first point and n points give n
// sides. Corners listed counter-clockwise give a positive area.
SPtr<MbContour> polygon(std::initializer_list<MbCartPoint> points)
{
    return MbContour::Polyline(points, true);
}

// 100 wide, 50 high, half circles at both ends: 50 of straight side.
SPtr<MbContour> slot()
{
    // The pieces are added in the order of travel, because AddSegment turns down one that doesn't
    // start where the last one ended. The round is counter-clockwise, and the second arc ends at
    // (25, 0), where the first side starts, which closes the contour.
    SPtr<MbContour> contour = new MbContour;
    contour->AddSegment(segment(25, 0, 75, 0));
    contour->AddSegment(new MbArc(MbCartPoint(75, 25), MbCartPoint(75, 0), MbCartPoint(75, 50), 1));
    contour->AddSegment(segment(75, 50, 25, 50));
    contour->AddSegment(new MbArc(MbCartPoint(25, 25), MbCartPoint(25, 50), MbCartPoint(25, 0), 1));
    return contour;
}

// 100 x 100, the corner at the top right rounded by 10.
SPtr<MbContour> roundedCorner()
{
    SPtr<MbContour> contour = polygon({{0, 100}, {0, 0}, {100, 0}, {100, 90}});
    // Segment 3 is the slanting side from (100, 90) to (0, 100) that closing the polygon made. It
    // has to go first, so that the path ends at (100, 90), where the arc begins.
    contour->DeleteSegment(3);
    contour->AddSegment(new MbArc({90, 90}, {100, 90}, {90, 100}, 1));
    // Adds the side from (90, 100) to (0, 100), which makes five segments.
    contour->CloseByLineSeg();
    return contour;
}

// Compares x and y separately. The default of 1e-7 also suits expected values typed with seven
// decimals, such as 7.0710678 for 10 / √2.
void expectPoint(const MbCartPoint& p, double x, double y, const char* what = "", double eps = 1e-7)
{
    EXPECT_NEAR(p.x, x, eps) << what;
    EXPECT_NEAR(p.y, y, eps) << what;
}

} // namespace

TEST(Arc, RunsTheWayItWasAskedTo)
{
    const MbCartPoint o, east(10, 0), north(0, 10);
    // From (10, 0) to (0, 10) is a quarter turn with sense 1 and three quarters with sense -1; the
    // angle is positive both ways. Equal ends mean a full turn, not an empty arc. In the
    // left-handed placement y points down, so sense 1 leads from (10, 0) to (0, -10).
    const struct
    {
        const char* what;
        MbArc arc;
        double angle;
        MbCartPoint start, middle, end;
    } cases[] = {
        {"counter-clockwise", {o, east, north, 1}, pi / 2, east, {7.0710678, 7.0710678}, north},
        {"clockwise the long way", {o, east, north, -1}, 3 * pi / 2, east, {-7.0710678, -7.0710678}, north},
        {"clockwise", {o, north, east, -1}, pi / 2, north, {7.0710678, 7.0710678}, east},
        {"by angles", {o, 10, pi / 2, 0, -1}, pi / 2, north, {7.0710678, 7.0710678}, east},
        {"one point twice", {o, east, east, 1}, 2 * pi, east, {-10, 0}, east},
        {"left-handed",
         {10, 10, MbPlacement(o, MbDirection(), true), 0, pi / 2, 1},
         pi / 2,
         east,
         {7.0710678, -7.0710678},
         {0, -10}},
    };
    for (const auto& c : cases) {
        EXPECT_NEAR(c.arc.GetAngle(), c.angle, 1e-12) << c.what;
        expectPoint(c.arc.GetStartPoint(), c.start.x, c.start.y, c.what);
        expectPoint(c.arc.GetMiddlePoint(), c.middle.x, c.middle.y, c.what);
        expectPoint(c.arc.GetEndPoint(), c.end.x, c.end.y, c.what);
        EXPECT_NEAR(c.arc.GetMetricLength(), 10 * c.angle, 1e-9) << c.what;
        // Curvature carries a sign: 1 / 10 for this radius, negative when the arc runs clockwise.
        EXPECT_NEAR(c.arc.Curvature(c.arc.GetTMid()), c.arc.IsClockwise() ? -0.1 : 0.1, 1e-12) << c.what;

        // Reversing swaps the ends but must leave the middle in place. An arc that went round the
        // other side would have the right ends and fail at the middle.
        const SPtr<MbCurve> back = c.arc.InverseDuplicate();
        expectPoint(back->GetStartPoint(), c.end.x, c.end.y, c.what);
        expectPoint(back->GetMiddlePoint(), c.middle.x, c.middle.y, c.what);
    }
}

TEST(Arc, BecomesAnEllipseWhenScaledUnequally)
{
    SPtr<MbArc> arc = new MbArc(MbCartPoint(), MbCartPoint(10, 0), MbCartPoint(0, 10), 1);
    MbMatrix matrix;
    // The order counts. Scaling x leaves the end (0, 10) alone, and the turn by 30° takes it to
    // (-10 · sin 30°, 10 · cos 30°) = (-5, 8.66). If the circle were turned first and scaled
    // afterwards, the major axis would stay along x.
    matrix.Scale(3, 1);
    matrix.Rotate(pi / 6);
    arc->Transform(matrix);
    EXPECT_FALSE(arc->IsCircle());
    EXPECT_NEAR(arc->GetRadiusA(), 30, 1e-9);
    EXPECT_NEAR(arc->GetRadiusB(), 10, 1e-9);
    EXPECT_NEAR(arc->GetMajorAxisAngle(), pi / 6, 1e-12);
    expectPoint(arc->GetEndPoint(), -5, 8.6602540378);

    // A sheared circle keeps its area, a mirrored one turns round.
    MbContour circle(new MbArc(10.0));
    // The determinant is 1 · 1 - 0 · 0.7 = 1, so the area stays 100π. The mirror below has
    // determinant -1, which changes only the sign.
    circle.Transform(MbMatrix({1, 0}, {0.7, 1}, {5, 5}));
    EXPECT_NEAR(circle.GetArea(), 100 * pi, 1e-8);
    circle.Transform(MbMatrix({-1, 0}, {0, 1}, {}));
    EXPECT_NEAR(circle.GetArea(), -100 * pi, 1e-8);

    const MbArc ellipse(30, 10, MbPlacement());
    EXPECT_NEAR(ellipse.GetMetricLength(), 133.6489, 1e-4);
    // The sine is compared because 0 and 2π are the same point of the ellipse, and either may come
    // back.
    const double t = ellipse.PointProjection({100, 0});
    EXPECT_NEAR(std::sin(t), 0, 1e-7);
}

TEST(Arc, HasExactExtents)
{
    const MbArc arc({100, 100}, {110, 100}, {90, 100}, 1); // the upper half
    // The top is the circle's highest point, 100 + 10, which is no end of the arc. The bottom is
    // the height of the two ends, since the circle's lowest point, at 90, isn't on the arc.
    const MbRect rect = arc.GetGabarit();
    EXPECT_DOUBLE_EQ(rect.top, 110);
    EXPECT_DOUBLE_EQ(rect.bottom, 100);

    MbMatrix turn;
    turn.Rotate(pi / 4);
    MbRect turned;
    // A turned circle keeps its extents. Turning the corners of its box instead would give 10 ·
    // √2, about 14.1.
    MbArc(MbCartPoint(), 10).AddYourGabaritMtr(turned, turn);
    EXPECT_NEAR(turned.right, 10, 1e-12);
}

TEST(Curve, IsTrimmedBothWaysRound)
{
    const MbArc circle(10.0);
    const struct
    {
        const char* what;
        double t1, t2;
        int sense;
        double length;
    } cases[] = {
        {"a quarter", 0, pi / 2, 1, 5 * pi},
        {"the rest, against the circle", 0, pi / 2, -1, 15 * pi},
        {"through the seam", 3 * pi / 2, pi / 2, 1, 10 * pi},
        {"the whole", 0, 2 * pi, 1, 20 * pi},
    };
    for (const auto& c : cases) {
        // Sense 1 runs with the circle and -1 against it: from 0 to π/2 that is 10 · π/2 = 5π one
        // way and the remaining 15π the other. The ends are the same for both.
        const SPtr<MbCurve> piece = circle.Trimmed(c.t1, c.t2, c.sense);
        ASSERT_TRUE(piece) << c.what;
        EXPECT_NEAR(piece->GetMetricLength(), c.length, 1e-9) << c.what;
        EXPECT_TRUE(piece->GetStartPoint() == circle.PointOn(c.t1)) << c.what;
        EXPECT_TRUE(piece->GetEndPoint() == circle.PointOn(c.t2)) << c.what;
    }
    // Equal parameters give no curve, whereas 0 and 2π, though one point, give the whole circle.
    EXPECT_FALSE(circle.Trimmed(1, 1, 1));

    // A segment's parameter runs from 0 to 1 and carries on past the ends: -1 is x = -10 and 3 is
    // x = 30, which makes a length of 40.
    const SPtr<MbCurve> line = segment(0, 0, 10, 0)->Trimmed(-1, 3, 1);
    EXPECT_DOUBLE_EQ(line->GetMetricLength(), 40);

    // The whole part of a contour's parameter is the index of the segment and the fraction is the
    // place in it, so 3.5 is (0, 50) and 0.5 is (50, 0). Forward over the seam that is 50 + 50,
    // backward the other 300.
    const SPtr<MbContour> square = polygon({{0, 0}, {100, 0}, {100, 100}, {0, 100}});
    square->GetSegment(3)->SetCurveName(7);
    const SPtr<MbCurve> seam = square->Trimmed(3.5, 0.5, 1), rest = square->Trimmed(3.5, 0.5, -1);
    EXPECT_NEAR(seam->GetMetricLength(), 100, 1e-9);
    EXPECT_NEAR(rest->GetMetricLength(), 300, 1e-9);
    expectPoint(rest->GetStartPoint(), 0, 50);
    expectPoint(rest->GetEndPoint(), 50, 0);
    // A piece keeps the name of the segment it was cut from, and this one begins on segment 3.
    EXPECT_EQ(static_cast<MbContour&>(*seam).GetSegment(0)->GetCurveName(), 7u);
    // Both parameters lie in segment 1, so a plain segment comes back rather than a contour
    // holding one.
    EXPECT_EQ(square->Trimmed(1.2, 1.7, 1)->IsA(), pt_LineSegment);
}

TEST(Curve, IsWalkedAlongPastItsEnds)
{
    const SPtr<MbContour> path = MbContour::Polyline(std::vector<MbCartPoint>{{0, 0}, {100, 0}, {100, 50}}, false);
    const MbArc circle(10.0), ellipse(30, 10, MbPlacement());
    // DistanceAlong moves the parameter it is given. Sense 0 goes backwards, and so does a
    // negative length with sense 1. Past its ends the path runs on straight: 80 back from (50, 0)
    // is (-30, 0). On the circle 25π is a turn and a quarter, and the parameter must not be
    // brought back into one turn, because the length between the two parameters has to be 25π as
    // well.
    const struct
    {
        const char* what;
        const MbCurve& curve;
        double from, length;
        int sense;
        MbCartPoint to;
    } cases[] = {
        {"round a corner", *path, 0, 120, 1, {100, 20}},
        {"beyond the end", *path, 2, 30, 1, {100, 80}},
        {"before the start", *path, 0.5, 80, 0, {-30, 0}},
        {"a negative length", *path, 0.5, -80, 1, {-30, 0}},
        {"round the circle", circle, 0, 25 * pi, 1, {0, 10}},
        {"half an ellipse", ellipse, 0, ellipse.GetMetricLength() / 2, 1, {-30, 0}},
    };
    for (const auto& c : cases) {
        double t = c.from;
        EXPECT_TRUE(c.curve.DistanceAlong(t, c.length, c.sense)) << c.what;
        expectPoint(c.curve.PointOn(t), c.to.x, c.to.y, c.what);
        EXPECT_NEAR(c.curve.CalculateLength(c.from, t), std::abs(c.length), 1e-7) << c.what;
    }
    const SPtr<MbCurve> flat =
        MbArc(1000, 20, MbPlacement(), 0, 4.7, 1).Offset(-200); // turns at once and runs straight
    const SPtr<MbCurve> wide = new MbArc(5e6, 2.5e6, MbPlacement());
    // The lengths go from 1000 to 1e7, so the tolerance is a share of the length: 1e-6 for the
    // shortest, 1e-2 for the longest.
    for (const auto& [curve, length] : {std::pair(flat, 1000.0), {flat, 2500.0}, {flat, 2700.0}, {wide, 1e7}}) {
        double t = curve->GetTMin();
        EXPECT_TRUE(curve->DistanceAlong(t, length));
        EXPECT_NEAR(curve->CalculateLength(curve->GetTMin(), t), length, 1e-9 * length);
    }
    // A segment without length has no direction to walk in. The call reports false and must leave
    // t as it was.
    double t = 0.25;
    EXPECT_FALSE(segment(5, 5, 5, 5)->DistanceAlong(t, 10, 1));
    EXPECT_DOUBLE_EQ(t, 0.25);
}

TEST(Curve, FindsTheNearestPoint)
{
    const SPtr<MbCurve> line = segment(0, 0, 10, 0);
    // The answer normally stays within the curve. With true it may lie on the extension, here at
    // -5 / 10 = -0.5.
    EXPECT_DOUBLE_EQ(line->PointProjection({-5, 3}), 0);
    EXPECT_DOUBLE_EQ(line->PointProjection({-5, 3}, true), -0.5);

    const MbArc quarter(MbCartPoint(), MbCartPoint(10, 0), MbCartPoint(0, 10), 1);
    expectPoint(quarter.PointOn(quarter.PointProjection({20, -1})), 10, 0);
    // Past an end the parameter carries on from that end, so a point just below (10, 0) gives a
    // value slightly under 0 and not one near 2π.
    EXPECT_LT(quarter.PointProjection({20, -1}, true), 0);
    EXPECT_GT(quarter.PointProjection({-1, 20}, true), pi / 2);

    // A perpendicular needs its foot on the curve, and x = -5 is off the segment. From (-3, -3)
    // the line through the centre does reach the quarter, at π/4.
    EXPECT_FALSE(line->SmallestPerpendicular({-5, 3}));
    EXPECT_NEAR(*quarter.SmallestPerpendicular({-3, -3}), pi / 4, 1e-12); // the far side
    EXPECT_NEAR(slot()->DistanceToPoint({110, 25}), 10, 1e-9);
}

TEST(Hermit, GoesThroughItsPoints)
{
    // The lists are parameters, points and derivatives. The curve leaves (0, 0) level and reaches
    // (100, 0) climbing, so it comes from below in between; a box round the given points alone
    // would have its bottom at 0.
    const SPtr<MbHermit> curve =
        MbHermit::Create({0, 100, 200}, {{0, 0}, {100, 0}, {200, 100}}, {{1, 0}, {1, 0.5}, {0, 1}});
    ASSERT_TRUE(curve);
    expectPoint(curve->PointOn(100), 100, 0);
    EXPECT_LT(curve->GetGabarit().bottom, -1); // it dips before it climbs
    EXPECT_NEAR(curve->Trimmed(50, 150, 1)->GetMetricLength(), curve->CalculateLength(50, 150), 1e-6);
    EXPECT_NEAR(curve->Offset(5)->DistanceToPoint(curve->PointOn(60)), 5, 2e-3);
    // Two equal parameters leave a piece with no span, so Create gives null.
    EXPECT_FALSE(MbHermit::Create({0, 0}, {{0, 0}, {1, 0}}, {{1, 0}, {1, 0}}));

    // An arch whose highest point is one of those that it was made from.
    const SPtr<MbHermit> arch =
        MbHermit::Create({0, 100, 200}, {{0, 0}, {100, 75}, {200, 0}}, {{1, 1.5}, {1, 0}, {1, -1.5}});
    EXPECT_NEAR(arch->GetGabarit().top, 75, 1e-9);

    // In a loop the nearest branch isn't always the one with the nearest sample.
    const SPtr<MbHermit> loop = MbHermit::Create({0, 100}, {{0, 0}, {40, 20}}, {{-3, -4}, {2, 1}});
    // The points come from the curve itself, both ends included, so IsPointOn has to accept them.
    for (int t = 0; t <= 100; ++t)
        EXPECT_TRUE(loop->IsPointOn(loop->PointOn(t))) << t;
}

TEST(Contour, KnowsItsAreaAndCentre)
{
    const SPtr<MbContour> contour = slot();
    EXPECT_TRUE(contour->IsClosed());
    // The middle is 50 by 50, and the two half circles of radius 25 make one whole circle of 625π.
    EXPECT_NEAR(contour->GetArea(), 50 * 50 + 625 * pi, 1e-8);
    expectPoint(contour->GetWeightCentre(), 50, 25);
    // The sense is 1 for counter-clockwise, -1 for clockwise and 0 for a contour that isn't
    // closed.
    EXPECT_EQ(contour->GetSense(), 1);
    contour->Inverse();
    EXPECT_EQ(contour->GetSense(), -1);

    const SPtr<MbContour> triangle = polygon({{1e6, 1e6}, {1e6 + 30, 1e6}, {1e6, 1e6 + 60}}); // far away, still exact
    // The area is 30 · 60 / 2, and the centre lies a third of the way along both legs. Products of
    // three coordinates measured from the origin would be near 1e18, more than a double holds to
    // the unit.
    EXPECT_DOUBLE_EQ(triangle->GetArea(), 900);
    expectPoint(triangle->GetWeightCentre(), 1e6 + 10, 1e6 + 20);
    EXPECT_EQ(MbContour(segment(0, 0, 5, 0)).GetSense(), 0);
}

TEST(Contour, RefusesWhatDoesNotFit)
{
    // A start at x = 11 leaves a gap of 1 after the end at x = 10, so it is refused. The polygon
    // starts and ends at (10, 0), so it fits and brings its three sides: 1 + 3 = 4 segments.
    MbContour contour;
    EXPECT_FALSE(contour.AddSegment(nullptr));
    EXPECT_TRUE(contour.AddSegment(segment(0, 0, 10, 0)));
    EXPECT_FALSE(contour.AddSegment(segment(11, 0, 20, 0)));
    EXPECT_TRUE(contour.AddSegment(polygon({{10, 0}, {10, 10}, {0, 0}})));
    EXPECT_EQ(contour.GetSegmentsCount(), 4u);
    contour.SegmentsAdd(segment(11, 0, 20, 0));
    EXPECT_FALSE(contour.IsClosedContinuousC0());

    // The sides come in mixed directions. The second only fits behind when it is reversed, the
    // third ends at (0, 0) and goes in front, and the fourth closes the ring. The area is +81
    // because the first side sets the direction, counter-clockwise.
    MbContour ring;
    for (auto [x1, y1, x2, y2] : {std::array{0., 0., 9., 0.}, {9., 9., 9., 0.}, {0., 9., 0., 0.}, {9., 9., 0., 9.}})
        EXPECT_TRUE(ring.AddCurveWithRuledCheck(segment(x1, y1, x2, y2)));
    EXPECT_TRUE(ring.IsClosedContinuousC0());
    EXPECT_NEAR(ring.GetArea(), 81, 1e-12);

    // Contours give their segments, in front as well as behind.
    MbContour angle(std::vector<SPtr<MbCurve>>{segment(9, 9, 0, 9)});
    const MbCartPoint corners[] = {{0, 0}, {9, 0}, {9, 9}};
    // The polyline ends at (9, 9), where the contour starts, so its two segments go in front in
    // their own order and the contour now starts at (0, 0).
    EXPECT_TRUE(angle.AddCurveWithRuledCheck(MbContour::Polyline(corners, false)));
    EXPECT_EQ(angle.GetSegmentsCount(), 3u);
    EXPECT_EQ(angle.GetStartPoint(), corners[0]);
}

TEST(Contour, PlacesPoints)
{
    const SPtr<MbContour> contour = slot();
    // The points (1, 1) and (99, 49) are inside the bounding box but outside the round ends. (90,
    // 5) is exactly on the arc, since from the centre (75, 25) it is 15 across and 20 down, and
    // √(225 + 400) = 25.
    const struct
    {
        MbCartPoint p;
        MbeLocation location;
    } cases[] = {
        {{50, 25}, loc_InItem},   {{1, 25}, loc_InItem},      {{0, 25}, loc_OnItem},    {{-1, 25}, loc_OutOfItem},
        {{99, 25}, loc_InItem},   {{101, 25}, loc_OutOfItem}, {{1, 1}, loc_OutOfItem},  {{99, 49}, loc_OutOfItem},
        {{50, 50}, loc_OnItem},   {{75, 25}, loc_InItem},     {{25, 49.9}, loc_InItem}, {{90, 5}, loc_OnItem},
        {{95, 5}, loc_OutOfItem},
    };
    for (const bool reversed : {false, true}) {
        for (const auto& c : cases)
            EXPECT_EQ(contour->PointLocation(c.p), c.location) << c.p.x << ' ' << c.p.y << ' ' << reversed;
        // The answers must not depend on the direction of the contour. The second pass turns it
        // back again.
        contour->Inverse();
    }
    // A ray through corners counts them once.
    const SPtr<MbContour> diamond = polygon({{0, 0}, {10, -10}, {20, 0}, {10, 10}});
    // At y = 0 a level ray meets the corners at x = 0 and x = 20, and at y = 10 it only touches
    // the top one. Counting a corner for both of its sides, or for neither, could turn inside into
    // outside.
    EXPECT_EQ(diamond->PointLocation({5, 0}), loc_InItem);
    EXPECT_EQ(diamond->PointLocation({-5, 0}), loc_OutOfItem);
    EXPECT_EQ(diamond->PointLocation({5, 10}), loc_OutOfItem);
    // An open contour has no inside, hence loc_Undefined. The segment from (3, 3) to itself ends
    // where it starts and is treated as closed, but it encloses nothing.
    EXPECT_EQ(MbContour(segment(0, 0, 5, 0)).PointLocation({2, 2}), loc_Undefined);
    EXPECT_EQ(MbContour(segment(3, 3, 3, 3)).PointLocation({2, 2}), loc_OutOfItem);
}

TEST(Contour, TellsWhenItMeetsItself)
{
    // Touching counts as meeting, even at a single point or back along the same line as in the
    // spike. The joint between neighbouring sides does not count, nor does a side of about 7e-6
    // that runs slightly backwards.
    const struct
    {
        const char* what;
        std::vector<MbCartPoint> points;
        bool closed, crosses;
    } cases[] = {
        {"a rectangle", {{0, 0}, {10, 0}, {10, 5}, {0, 5}}, true, false},
        {"a figure eight", {{0, 0}, {10, 10}, {10, 0}, {0, 10}}, true, true},
        {"a corner on another side", {{0, 0}, {10, 0}, {10, 10}, {5, 0}, {0, 10}}, true, true},
        {"two corners at one place", {{0, 0}, {5, 5}, {10, 0}, {10, 10}, {5, 5}, {0, 10}}, true, true},
        {"a spike", {{0, 0}, {10, 0}, {10, 10}, {10, 20}, {10, 10}, {0, 10}}, true, true},
        {"a corner in the middle of a side", {{0, 0}, {5, 0}, {10, 0}, {10, 5}, {0, 5}}, true, false},
        {"a gap closed backwards", {{0, 0}, {10, 0}, {10 - 5e-6, -5e-6}, {9, 10}, {0, 10}}, true, false},
        {"an open path", {{0, 0}, {10, 0}, {10, 10}}, false, false},
        {"an open path that crosses itself", {{0, 0}, {10, 0}, {10, 10}, {5, -5}}, false, true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(MbContour::Polyline(c.points, c.closed)->IsSelfIntersect(), c.crosses) << c.what;
    EXPECT_FALSE(slot()->IsSelfIntersect());
    // The start and end of a full circle are one point, and that joint is no crossing either.
    EXPECT_FALSE(MbContour(new MbArc(5.0)).IsSelfIntersect());
}

TEST(Contour, IsOffsetToTheLeft)
{
    const SPtr<MbContour> house = polygon({{0, 0}, {100, 0}, {100, 60}, {50, 110}, {0, 60}});
    const SPtr<MbContour> corner = polygon({{0, 0}, {100, 0}, {100, 40}, {40, 40}, {40, 100}, {0, 100}});
    // These contours run counter-clockwise, so left is inwards: a positive distance shrinks and a
    // negative one grows. Corners stay sharp, which is why the grown rectangle has the full 120 ·
    // 70. Arcs keep their centre, so the slot's radius of 25 becomes 20 or 30.
    const struct
    {
        const char* what;
        SPtr<MbContour> contour;
        double distance, area;
        size_t segments;
    } cases[] = {
        {"a rectangle grown", polygon({{0, 0}, {100, 0}, {100, 50}, {0, 50}}), -10, 120 * 70, 4},
        {"a rectangle shrunk", polygon({{0, 0}, {100, 0}, {100, 50}, {0, 50}}), 10, 80 * 30, 4},
        {"an angle shrunk", corner, 10, 80 * 20 + 20 * 60, 6},
        {"an angle grown", corner, -10, 120 * 60 + 60 * 60, 6},
        {"a slot shrunk", slot(), 5, 50 * 40 + 400 * pi, 4},
        {"a slot grown", slot(), -5, 50 * 60 + 900 * pi, 4},
        // The round corner is used up; the straight sides then meet at a corner of their own.
        {"a round corner lost", roundedCorner(), 20, 60 * 60, 4},
        // The short side at the top right is used up; what is left is a rectangle.
        {"a side lost", polygon({{0, 0}, {100, 0}, {100, 90}, {90, 100}, {0, 100}}), 40, 400, 4},
    };
    for (const auto& c : cases) {
        // Segment 1 survives in these cases, and its name must turn up on exactly one segment of
        // the result.
        c.contour->GetSegment(1)->SetCurveName(5);
        const auto result = OffsetContour(*c.contour, c.distance);
        ASSERT_EQ(result.size(), 1u) << c.what;
        EXPECT_NEAR(result[0]->GetArea(), c.area, 1e-6) << c.what;
        EXPECT_EQ(result[0]->GetSegmentsCount(), c.segments) << c.what;
        const auto names = result[0]->GetSegmentsNames();
        EXPECT_EQ(std::count(names.begin(), names.end(), 5u), 1) << c.what;
    }
    // The house is 100 wide. Moving both walls in by 60 takes them past each other, so nothing is
    // left.
    EXPECT_TRUE(OffsetContour(*house, 60).empty());

    // A dumb-bell with a neck 10 wide falls in two.
    const SPtr<MbContour> bell = polygon({{0, 0},
                                          {40, 0},
                                          {40, 15},
                                          {80, 15},
                                          {80, 0},
                                          {120, 0},
                                          {120, 40},
                                          {80, 40},
                                          {80, 25},
                                          {40, 25},
                                          {40, 40},
                                          {0, 40}});
    // The neck loses 8 from both sides and closes. The 40 by 40 ends keep 40 - 16 = 24 each way.
    const auto parts = OffsetContour(*bell, 8);
    ASSERT_EQ(parts.size(), 2u);
    for (const auto& part : parts)
        EXPECT_NEAR(part->GetArea(), 24 * 24, 1e-6);

    // A narrow notch, 1 aside for 10 down, makes so long a corner that it cuts the rest in two.
    const auto halves =
        OffsetContour(*polygon({{0, 0}, {100, 0}, {100, 100}, {55, 100}, {50, 50}, {45, 100}, {0, 100}}), 5);
    // The notch's sides shift sideways by 5 · √1.01, about 5.025, and would meet near y = 50 -
    // 50.25 = -0.25, below the moved bottom side at y = 5, so the halves part. Both are 90 high,
    // and their mean width is the one at half height, y = 50.
    ASSERT_EQ(halves.size(), 2u);
    for (const auto& half : halves)
        EXPECT_NEAR(half->GetArea(), 90 * (50 - 5 - 5 * std::sqrt(1.01)), 1e-6);

    // The left of a counter-clockwise circle is its inside: 10 leaves no radius and gives null,
    // and -5 makes 15. Once reversed, its left is outside, so -5 makes 5.
    EXPECT_FALSE(MbArc(10.0).Offset(10));
    EXPECT_DOUBLE_EQ(MbArc(10.0).Offset(-5)->GetRadius(), 15);
    EXPECT_DOUBLE_EQ(MbArc(10.0).InverseDuplicate()->Offset(-5)->GetRadius(), 5);
    expectPoint(segment(0, 0, 10, 0)->Offset(3)->GetStartPoint(), 0, 3);
}
