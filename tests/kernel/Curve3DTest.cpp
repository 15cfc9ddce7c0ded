/*
 * Tests the space curves and the surfaces that carry them, against lengths, points and boxes
 * worked out by hand. It goes from single arcs through contours and curves lifted from a plane to
 * distances, intersections and fillets, and then to surfaces with boundaries. Many tests change an
 * object step by step, so later expectations build on the earlier transforms. The final test
 * places random arcs so that they are known to meet and looks for that meeting point among the
 * results.
 */
#include "kernel/Arc3D.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/CurveBoundedSurface.h"
#include "kernel/Fillet.h"
#include "kernel/Hermit.h"
#include "kernel/Line.h"
#include "kernel/Line3D.h"
#include "kernel/SurfaceCurve.h"

#include <gtest/gtest.h>

#include <numbers>
#include <random>

using std::numbers::pi;

namespace {

// Joins neighbouring points with line segments and needs at least one point. A point given twice
// makes a segment of zero length, which some tests use deliberately.
SPtr<MbContour3D> path(std::initializer_list<MbCartPoint3D> points)
{
    const SPtr<MbContour3D> contour = new MbContour3D;
    for (auto p = points.begin(); p + 1 != points.end(); ++p)
        contour->AddSegment(new MbLineSegment3D(p[0], p[1]));
    return contour;
}

// The tolerance of 1e-7 leaves room for expected values typed with seven decimals, such as
// 7.0710678.
void expectPoint(const MbCartPoint3D& p, double x, double y, double z, const char* what = "")
{
    EXPECT_NEAR(p.x, x, 1e-7) << what;
    EXPECT_NEAR(p.y, y, 1e-7) << what;
    EXPECT_NEAR(p.z, z, 1e-7) << what;
}

} // namespace

TEST(Arc3D, IsMadeInManyWays)
{
    const MbCartPoint3D o, east(10, 0, 0), north(0, 10, 0), up(0, 0, 10);
    const MbPlacement3D upright(MbVector3D::xAxis, MbVector3D::zAxis, MbCartPoint3D(0, 0, 5));
    // The last constructor argument is the sense about the normal: 1 takes the quarter from east
    // to north, 5 pi at radius 10, and -1 the other three quarters, 15 pi. With equal ends, 0
    // makes a full turn. The plane arc has its middle at (-7.07, -7.07) in its own plane; stood up
    // at height 5 that becomes z = 5 - 7.07 = -2.07.
    const struct
    {
        const char* what;
        MbArc3D arc;
        double length;
        MbCartPoint3D start, middle, end;
    } cases[] = {
        {"about a normal", {o, east, north, MbVector3D::zAxis, 1}, 5 * pi, east, {7.0710678, 7.0710678, 0}, north},
        {"against it", {o, east, north, MbVector3D::zAxis, -1}, 15 * pi, east, {-7.0710678, -7.0710678, 0}, north},
        {"a full turn", {o, up, up, MbVector3D::xAxis, 0}, 20 * pi, up, {0, 0, -10}, up},
        {"a plane arc stood up",
         {MbArc({0, 0}, {10, 0}, {0, 10}, -1), upright},
         15 * pi,
         {10, 0, 5},
         {-7.0710678, 0, -2.0710678},
         {0, 0, 15}},
        {"through three points", *MbArc3D::Create(east, up, {-10, 0, 0}), 10 * pi, east, up, {-10, 0, 0}},
        {"a circle through three points",
         *MbArc3D::Create(east, up, {-10, 0, 0}, true),
         20 * pi,
         east,
         {-10, 0, 0},
         east},
    };
    for (const auto& c : cases) {
        EXPECT_NEAR(c.arc.GetMetricLength(), c.length, 1e-8) << c.what;
        // However the arc was made, its frame is right-handed and its parameters increase. A sense
        // of -1 therefore has to show in the direction of the axis, not in falling parameters.
        EXPECT_FALSE(c.arc.GetPlacement().IsLeft()) << c.what;
        EXPECT_TRUE(c.arc.GetPlacement().IsNormal()) << c.what;
        EXPECT_GT(c.arc.GetTrim2(), c.arc.GetTrim1()) << c.what;
        // The table is const and Inverse changes the arc, so a copy is turned round. The second
        // pass expects the ends swapped and the middle unmoved.
        SPtr<MbArc3D> arc = c.arc.Duplicate();
        for (const bool reversed : {false, true}) {
            const MbCartPoint3D &start = reversed ? c.end : c.start, &end = reversed ? c.start : c.end;
            expectPoint(arc->GetLimitPoint(1), start.x, start.y, start.z, c.what);
            expectPoint(arc->PointOn(arc->GetTMid()), c.middle.x, c.middle.y, c.middle.z, c.what);
            expectPoint(arc->GetLimitPoint(2), end.x, end.y, end.z, c.what);
            arc->Inverse();
        }
    }
    // Three points on one line have no circle through them, and the result is null.
    EXPECT_FALSE(MbArc3D::Create(o, east, {20, 0, 0}));
}

TEST(Arc3D, IsTransformedAndSeenFromAnySide)
{
    MbArc3D arc({0, 0, 0}, {10, 0, 0}, {0, 10, 0}, MbVector3D::zAxis, 1);
    MbMatrix3D mirror;
    mirror.Scale(1, -1, 1);
    arc.Transform(mirror);
    expectPoint(arc.GetLimitPoint(2), 0, -10, 0);
    expectPoint(arc.PointOn(arc.GetTMid()), 7.0710678, -7.0710678, 0);

    // Works on the arc already mirrored: its end goes from (0, -10) to (0, -30), while the half
    // axis along x stays 10, so it is an ellipse now.
    MbMatrix3D stretch;
    stretch.Scale(1, 3, 1);
    arc.Transform(stretch);
    EXPECT_FALSE(arc.IsCircle());
    expectPoint(arc.GetLimitPoint(2), 0, -30, 0);

    // A quarter circle in the xz plane, seen from above, collapses into a straight segment from
    // (10, 0) to the origin.
    const MbArc3D upright({0, 0, 0}, {10, 0, 0}, {0, 0, 10}, -MbVector3D::yAxis, 1);
    const SPtr<MbCurve> plan = upright.GetProjection(MbPlacement3D::global);
    ASSERT_EQ(plan->IsA(), pt_LineSegment);
    EXPECT_TRUE(plan->GetEndPoint() == MbCartPoint());

    MbCube cube;
    // Both ends have y = 0, so a box made from the ends alone would be flat. The half circle rises
    // to one side in its tilted plane, as far as 10 / sqrt(2) in y.
    MbArc3D({0, 0, 0}, {10, 0, 0}, {-10, 0, 0}, MbVector3D(0, 1, 1), 1).AddYourGabaritTo(cube);
    EXPECT_NEAR(cube.GetLengthY(), 10 / std::numbers::sqrt2, 1e-9);
    EXPECT_NEAR(cube.GetLengthX(), 20, 1e-9);
}

TEST(Contour3D, IsOneCurve)
{
    // Each segment takes up one unit of the contour's parameter, whatever its length.
    const SPtr<MbContour3D> route = path({{0, 0, 0}, {1000, 0, 0}, {1000, 0, 500}, {1000, 800, 500}});
    EXPECT_DOUBLE_EQ(route->GetMetricLength(), 2300);
    double t = 0;
    // 1250 is the first 1000 and then 250 of the next 500, so t is 1.5.
    EXPECT_TRUE(route->DistanceAlong(t, 1250));
    expectPoint(route->PointOn(t), 1000, 0, 250);
    EXPECT_NEAR(route->NearPointProjection({1010, 400, 480}), 2.5, 1e-12);
    // The end of the whole contour, 3, belongs to the last segment, index 2, and not to one after
    // it.
    EXPECT_EQ(route->FindSegment(3).first, 2u);
    EXPECT_FALSE(route->IsStraight());
    EXPECT_FALSE(route->GetPlaneCurve()); // in no plane
    // Half of 1000 and half of 500 make 750. The projection below loses the vertical 500 and keeps
    // 1000 + 800.
    EXPECT_DOUBLE_EQ(route->Trimmed(0.5, 1.5)->GetMetricLength(), 750);
    EXPECT_DOUBLE_EQ(route->GetProjection(MbPlacement3D::global)->GetMetricLength(), 1800);

    // Segments of zero length have no direction. They must neither spoil a straight path nor hide
    // the corner between their neighbours, as in the next check.
    EXPECT_TRUE(path({{0, 0, 0}, {1, 1, 1}, {1, 1, 1}, {3, 3, 3}})->IsStraight());
    EXPECT_FALSE(path({{0, 0, 0}, {9, 0, 0}, {9, 0, 0}, {9, 9, 0}})->IsSmoothConnected());
    const auto flat = path({{0, 0, 0}, {0, 0, 10}, {0, 20, 10}})->GetPlaneCurve();
    ASSERT_TRUE(flat);
    // The normal may point either way along x; the plane is the same.
    EXPECT_TRUE(flat->placement.GetAxisZ().Colinear(MbVector3D::xAxis));
    EXPECT_TRUE(flat->placement.PointOn(flat->curve->PointOn(1.5)) == MbCartPoint3D(0, 10, 10));
}

TEST(MakeCurve3D, KeepsKindsAndNames)
{
    // The true closes the polyline, which adds a third side. Parameter 2 is the corner (10, 5),
    // which the wall frame takes to (10, 7, 5).
    const SPtr<MbContour> outline = MbContour::Polyline(std::vector<MbCartPoint>{{0, 0}, {10, 0}, {10, 5}}, true);
    outline->GetSegment(1)->SetCurveName(4);
    const MbPlacement3D wall(MbVector3D::xAxis, MbVector3D::zAxis, MbCartPoint3D(0, 7, 0));
    const SPtr<MbCurve3D> curve = MakeCurve3D(*outline, wall);
    ASSERT_EQ(curve->IsA(), st_Contour3D);
    EXPECT_EQ(static_cast<MbContour3D&>(*curve).GetSegment(1)->GetCurveName(), 4u);
    expectPoint(curve->PointOn(2), 10, 7, 5);

    const SPtr<MbHermit> wave = MbHermit::Create({0, 100}, {{0, 0}, {100, 0}}, {{1, 1}, {1, 1}});
    MbMatrix3D twice;
    twice.Scale(2);
    // The scaling comes after the wall frame, so the offset of 7 doubles too: (100, 0) goes to
    // (100, 7, 0) and then to (200, 14, 0).
    const SPtr<MbCurve3D> big = MakeCurve3D(*wave, MbPlacement3D(wall.GetMatrixFrom() * twice));
    expectPoint(big->PointOn(100), 200, 14, 0);
    EXPECT_NEAR(big->GetMetricLength(), 2 * wave->GetMetricLength(), 1e-6);
}

TEST(Curve3D, MeetsOthers)
{
    const MbLineSegment3D east({0, 0, 0}, {100, 0, 0}), north({150, -50, 0}, {150, 50, 0}),
        above({50, -50, 30}, {50, 50, 30});
    // The flag after each curve lets it go on past its ends. Extended, east reaches x = 150 at t =
    // 1.5; held to its ends, it stays 50 away.
    auto pair = NearestPoints(east, true, north, true);
    EXPECT_NEAR(pair->distance, 0, 1e-9);
    EXPECT_NEAR(pair->t1, 1.5, 1e-9);
    EXPECT_NEAR(NearestPoints(east, false, north, false)->distance, 50, 1e-9);
    EXPECT_NEAR(NearestPoints(east, false, above, false)->distance, 30, 1e-9);
    // Parallel lines have no single nearest pair, so just the distance is checked.
    EXPECT_NEAR(NearestPoints(east, true, MbLineSegment3D({500, 40, 0}, {900, 40, 0}), true)->distance, 40, 1e-9);

    const MbArc3D bend({100, 50, 0}, {100, 0, 0}, {150, 50, 0}, MbVector3D::zAxis, 1); // goes on from the first
    pair = NearestPoints(east, true, bend, true);
    EXPECT_NEAR(pair->distance, 0, 1e-9);
    // The bend leaves the line along its tangent, so the distance grows very slowly near the joint
    // and t is found less sharply than the distance.
    EXPECT_NEAR(pair->t1, 1, 1e-6);
    // A full circle around the line: each point of it is 10 away, so no pair is nearer than
    // another.
    const MbArc3D hoop({50, 0, 0}, {50, 10, 0}, {50, 10, 0}, MbVector3D::xAxis, 0);
    EXPECT_NEAR(NearestPoints(east, false, hoop, false)->distance, 10, 1e-9);

    EXPECT_TRUE(CurveCurveIntersection(east, above).empty());
    // Their extensions would meet at x = 150, but an intersection has to lie within both segments.
    EXPECT_TRUE(CurveCurveIntersection(east, north).empty());
    EXPECT_EQ(CurveCurveIntersection(east, MbLine3D({30, 5, 0}, {0, 1, 0})).size(), 1u);
    // Two lines that pass each other by a rounding error, far from the origin.
    const auto meeting =
        CurveCurveIntersection(MbLine3D({1e5, 1e5, 2e-7}, {1, 0, 0.5}), MbLine3D({1e5, 1e5, 0}, {1, 1, 0.7}));
    ASSERT_EQ(meeting.size(), 1u);
    EXPECT_NEAR(meeting[0].first, 0, 1e-5);
    // The line goes through the hoop at the point where the hoop both starts and ends. That is one
    // meeting, not two.
    EXPECT_EQ(CurveCurveIntersection(hoop, MbLineSegment3D({0, 10, 0}, {100, 10, 0})).size(), 1u);
}

TEST(Fillet, RoundsCorners)
{
    const double radii[] = {20, 20, 20, 20};
    const SPtr<MbContour3D> bar = path({{0, 0, 0}, {1000, 0, 0}, {1000, 0, 500}});
    const SPtr<MbContour3D> bent = CreateContourFillets(*bar, radii);
    ASSERT_TRUE(bent);
    EXPECT_EQ(bent->GetSegmentsCount(), 3u);
    // The corner takes 20 off each side, leaving 980 and 480, and puts in a quarter circle of 20 *
    // pi / 2 = 10 pi.
    EXPECT_NEAR(bent->GetMetricLength(), 980 + 480 + 10 * pi, 1e-8);
    EXPECT_TRUE(bent->IsSmoothConnected());

    const SPtr<MbContour> plate =
        MbContour::Polyline(std::vector<MbCartPoint>{{0, 0}, {100, 0}, {100, 60}, {0, 60}}, true);
    const SPtr<MbContour> rounded = CreateContourFillets(*plate, radii);
    ASSERT_TRUE(rounded);
    // Each corner loses a square of 20 by 20 less a quarter disk, 400 - 100 pi; four of them make
    // (4 - pi) * 400.
    EXPECT_NEAR(rounded->GetArea(), 6000 - (4 - pi) * 400, 1e-8);
    EXPECT_EQ(rounded->GetSegmentsCount(), 8u);
    EXPECT_FALSE(CreateContourFillets(*plate, std::vector<double>{40, 40}));

    // The ends needn't meet: the arc goes from one line to the other all the same.
    const auto fillet =
        FilletCurve(MbLineSegment3D({0, 0, 0}, {70, 0, 0}), 1, MbLineSegment3D({100, 40, 0}, {100, 90, 0}), 0, 20);
    ASSERT_TRUE(fillet);
    expectPoint(fillet->arc->GetLimitPoint(1), 80, 0, 0);
    expectPoint(fillet->arc->GetLimitPoint(2), 100, 20, 0);
    // Raising one end by 5 takes the two lines out of a common plane, so no arc can touch both.
    EXPECT_FALSE(
        FilletCurve(MbLineSegment3D({0, 0, 0}, {70, 0, 0}), 1, MbLineSegment3D({100, 40, 5}, {100, 90, 0}), 0, 20));
}

TEST(Surface, CarriesItsBoundary)
{
    MbPlacement3D slope;
    slope.Rotate(MbAxis3D::xAxis, pi / 4);
    const SPtr<MbContour> plan =
        MbContour::Polyline(std::vector<MbCartPoint>{{0, 0}, {100, 0}, {100, 50}, {0, 50}}, true);
    // On the slope z equals y, so the corner (100, 50) is lifted to z = 50 and the area grows by
    // sqrt(2).
    const SPtr<MbSurfaceCurve> lifted =
        ProjectionCurve(MbPlane(slope), *MakeCurve3D(*plan, MbPlacement3D::global), MbVector3D::zAxis);
    ASSERT_TRUE(lifted);
    expectPoint(lifted->PointOn(2), 100, 50, 50);
    EXPECT_NEAR(static_cast<MbContour&>(*lifted->GetCurve()).GetArea(), 5000 * std::numbers::sqrt2, 1e-8);
    // The direction (0, 1, 1) runs along the slope itself, so projecting that way never settles on
    // a point.
    EXPECT_FALSE(ProjectionCurve(MbPlane(slope), *lifted, {0, 1, 1}));

    SPtr<MbCurveBoundedSurface> face =
        new MbCurveBoundedSurface(new MbPlane(slope), {new MbContour(lifted->GetCurve())});
    // Taken before the face is transformed; the box checked further down shows that the copy
    // didn't move along with it.
    const SPtr<MbCurveBoundedSurface> copy = face->Duplicate();
    EXPECT_TRUE(copy->IsSame(*face));
    MbMatrix3D matrix;
    // Scaling comes first, then the quarter turn: (100, 50, 50) goes to (200, 100, 100) and then
    // to (-100, 200, 100), which gives the limits of the box.
    matrix.Scale(2);
    matrix.Rotate(MbAxis3D::zAxis, pi / 2);
    face->Transform(matrix);
    MbCube cube = face->GetGabarit();
    expectPoint(cube.pmin, -100, 0, 0);
    expectPoint(cube.pmax, 0, 200, 100);
    cube = copy->GetGabarit();
    expectPoint(cube.pmax, 100, 50, 50);
    EXPECT_EQ(copy->GetCurve(0)->CalculatePolygon().size(), 5u);

    const SPtr<MbCurvedSurface> cylinder = MbCurvedSurface::Cylinder(MbPlacement3D(), 10);
    EXPECT_EQ(cylinder->IsA(), st_CylinderSurface);
    // The parameters of the cylinder are the angle and the height: a quarter turn at height 7 is
    // (0, 10, 7).
    expectPoint(cylinder->PointOn({pi / 2, 7}), 0, 10, 7);
    // A straight line in the parameters, from angle 0 to pi at one height, is half a circle in
    // space. Its length has to be measured there, as 10 pi, not as pi.
    MbSurfaceCurve hoop(new MbLineSegment({0, 5}, {pi, 5}), cylinder);
    EXPECT_NEAR(hoop.GetMetricLength(), 10 * pi, 1e-8);
    hoop.Transform(matrix);
    EXPECT_NEAR(hoop.GetMetricLength(), 20 * pi, 1e-8);
    expectPoint(hoop.PointOn(0), 0, 20, 10);
}

// Points go where the matrix takes them, and what lies above the surface stays above it.
TEST(Surface, TakesAnyMap)
{
    MbMatrix3D mirror, stretch, both;
    mirror.Scale(-1, 1, 1);
    stretch.Scale(1, 2, 3);
    both.Scale(1, -2, 3);
    both.Rotate(MbAxis3D::xAxis, 1);
    const MbPlacement3D tilted(MbVector3D(1, 2, 0), MbVector3D(0, 1, 5), MbCartPoint3D(7, 8, 9));
    const SPtr<MbSurface> surfaces[] = {new MbPlane(tilted), MbCurvedSurface::Cylinder(tilted, 25)};
    for (const auto& original : surfaces) {
        const SPtr<MbSurface> surface = original->Duplicate();
        // The same surface is changed in each round, so every matrix meets the result of those
        // before it. The mirror comes round again once the surface has been stretched and turned.
        for (const MbMatrix3D& matrix : {mirror, stretch, both, mirror}) {
            const MbCartPoint uv(1, 20);
            // Has to be worked out before TransformParameters, which moves the surface itself and
            // gives back the map from old parameters to new ones.
            const MbCartPoint3D point = surface->PointOn(uv), above = point + surface->Normal(uv);
            const MbCartPoint moved = uv * surface->TransformParameters(matrix);
            EXPECT_TRUE(surface->PointOn(moved) == point * matrix);
            // The mapped offset needn't be perpendicular any more, so just its side is checked.
            // Mirroring must not turn the normal to the other side.
            EXPECT_GT(surface->Normal(moved) * (above * matrix - point * matrix), 0);
            EXPECT_TRUE(surface->PointOn(surface->PointProjection(point * matrix)) == point * matrix);
        }
    }

    const SPtr<MbContour> outline = MbContour::Polyline(std::vector<MbCartPoint>{{0, 0}, {100, 0}, {100, 50}}, true);
    const SPtr<MbSurface> face = new MbCurveBoundedSurface(new MbPlane, {outline});
    face->Transform(mirror);
    // The mirrored triangle keeps its area of 100 * 50 / 2, and the normal stays at +z although x
    // has changed sign.
    EXPECT_NEAR(outline->GetArea(), 2500, 1e-9);
    EXPECT_EQ(face->GetPlanePlacement()->Normal(), MbVector3D::zAxis);
    expectPoint(face->GetGabarit().pmin, -100, 0, 0);
}

// Arcs that are moved so that a point of one lies on the other.
TEST(CurveCurveIntersection, FindsArcsWhereTheyMeet)
{
    // A generator of its own keeps these arcs the same whatever other tests run before.
    std::mt19937 random(5);
    const auto pick = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
    const auto arc = [&] {
        const MbPlacement3D frame(MbCartPoint3D(), {pick(-1, 1), pick(-1, 1), pick(-1, 1)});
        // The two half axes are picked separately, so these are mostly parts of ellipses. The
        // angle goes up to 6.2, just short of a full turn.
        return SPtr<MbArc3D>(new MbArc3D(frame, pick(10, 80), pick(10, 80), pick(0.3, 6.2)));
    };
    for (int i = 0; i < 1000; ++i) {
        const SPtr<MbArc3D> a = arc(), b = arc();
        const double t1 = pick(a->GetTMin(), a->GetTMax()), t2 = pick(b->GetTMin(), b->GetTMax());
        b->Move(a->PointOn(t1) - b->PointOn(t2));
        const auto found = CurveCurveIntersection(*a, *b);
        // The arcs may meet in other places too, so it is enough that one result is the known
        // point. It is compared in space and not by parameter.
        EXPECT_TRUE(std::any_of(found.begin(), found.end(), [&](const auto& place) {
            return a->PointOn(place.first).IsSame(a->PointOn(t1), 1e-4);
        })) << i;
    }
}
