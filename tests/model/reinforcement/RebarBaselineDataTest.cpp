/*
 * Checks the segments that make up the baseline of a bar and the container that gathers them. A
 * segment is built from vertices and turned into a curve to measure it, while the container takes
 * contours, surface curves and contours on surfaces apart into lines, arcs and circles. Lengths
 * are compared after this round trip, so a lost or misread piece shows up.
 */
#include "model/reinforcement/RebarBaselineData.h"

#include "kernel/Arc3D.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Line.h"
#include "kernel/Line3D.h"
#include "kernel/SurfaceCurve.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aec;
using std::numbers::pi;

TEST(RebarSegment, KeepsTheMiddleOfItsArc)
{
    // The given point (1, 5, 0) only fixes the arc; the stored middle vertex moves to halfway
    // between the ends, at x = 10, and the curve still runs through the given point.
    const RebarSegment arc(RebarVertex{{0, 0, 0}}, RebarVertex{{1, 5, 0}}, RebarVertex{{20, 0, 0}});
    const MbCartPoint3D middle = arc.vertex(1).m_point;
    EXPECT_NEAR(middle.x, 10, 1e-9);
    EXPECT_NEAR(arc.toCurve()->DistanceToPoint({1, 5, 0}), 0, 1e-9);

    EXPECT_THROW(RebarSegment(RebarVertex{{0, 0, 0}}, RebarVertex{{0, 0, 1e-7}}), std::runtime_error);
    EXPECT_THROW(arc.vertex(3), std::out_of_range);

    // The radius is the full distance between the two vertices, sqrt(10^2 + 5^2), and the checked
    // point lies at the height of the second one.
    const RebarSegment circle(RebarVertex{{10, 0, 5}}, RebarVertex{{0, 0, 0}}, false);
    EXPECT_NEAR(circle.toCurve()->GetMetricLength(), 2 * pi * std::sqrt(125), 1e-9);
    EXPECT_NEAR(circle.toCurve()->PointOn(1).z, 0, 1e-9);
}

TEST(RebarSegment, IsTrimmedAndProlonged)
{
    const MbCartPoint3D from(100, 0, 0), middle(0, 100, 0), to(-100, 0, 0);
    // A negative length prolongs: the line of 200 becomes 170 or 230. The arc changes along its
    // own circle, and the end that isn't trimmed must stay exactly where it was.
    for (const double length : {30., -30.}) {
        for (const bool atStart : {true, false}) {
            RebarSegment line(RebarVertex{from}, RebarVertex{to}), arc({from}, {middle}, {to});
            line.trim(length, atStart);
            arc.trim(length, atStart);
            EXPECT_NEAR(line.toCurve()->GetMetricLength(), 200 - length, 1e-6);
            EXPECT_NEAR(arc.toCurve()->GetMetricLength(), 100 * pi - length, 1e-6);
            EXPECT_EQ(arc.vertex(2).m_point == to, atStart);
            EXPECT_EQ(line.vertex(1).m_point == to, atStart);
        }
    }
}

TEST(RebarBaselineData, TakesCurvesOfManyKinds)
{
    const SPtr<MbContour3D> nested = new MbContour3D({new MbLineSegment3D({0, 0, 0}, {10, 0, 0})});
    nested->AddSegment(MbArc3D::Create({10, 0, 0}, {15, 5, 0}, {10, 10, 0}));
    CRebarBaselineData data;
    data.appendCurve(nested.get());
    // The contour is taken apart into its line and its half circle of radius 5.
    ASSERT_EQ(data.size(), 2u);
    EXPECT_EQ(data.back().type(), RebarSegmentType::Arc);
    EXPECT_TRUE(data.frontPoint().m_point == MbCartPoint3D(0, 0, 0));
    EXPECT_TRUE(data.backPoint().m_point == MbCartPoint3D(10, 10, 0));
    EXPECT_NEAR(data.toContour()->GetMetricLength(), 10 + 5 * pi, 1e-9);

    // On a cylinder of radius 100: up along it, a quarter round it, once round it.
    const SPtr<MbSurface> cylinder = MbCurvedSurface::Cylinder(MbPlacement3D(), 100);
    // Across the cylinder's parameters the first is an angle, the second a height. A straight line
    // there becomes an arc of 100 * pi / 2 = 50 * pi for a quarter turn.
    const struct
    {
        MbCartPoint to;
        RebarSegmentType type;
        double length;
    } cases[] = {{{0, 50}, RebarSegmentType::LineSegment, 50},
                 {{pi / 2, 0}, RebarSegmentType::Arc, 50 * pi},
                 {{2 * pi, 0}, RebarSegmentType::Circle, 200 * pi}};
    for (const auto& c : cases) {
        const MbSurfaceCurve curve(new MbLineSegment({0, 0}, c.to), cylinder);
        CRebarBaselineData onCylinder;
        onCylinder.appendCurve(&curve);
        ASSERT_EQ(onCylinder.size(), 1u);
        EXPECT_EQ(onCylinder.front().type(), c.type);
        EXPECT_NEAR(onCylinder.toContour()->GetMetricLength(), c.length, 1e-6);
    }

    // Three corners, closed, give three sides.
    const std::vector<MbCartPoint> corners = {{0, 0}, {10, 0}, {10, 10}};
    const MbContourOnSurface square(MbContour::Polyline(corners, true),
                                    new MbPlane(MbPlacement3D(MbCartPoint3D(0, 0, 7))));
    CRebarBaselineData flat;
    flat.appendCurve(&square);
    EXPECT_EQ(flat.size(), 3u);
    EXPECT_EQ(flat.frontPoint().m_point.z, 7);
    // The order must be strict, as sorted containers need it.
    EXPECT_TRUE(data < flat && !(flat < data) && !(data < data));
}
