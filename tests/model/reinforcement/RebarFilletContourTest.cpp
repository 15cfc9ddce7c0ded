/*
 * Checks how a baseline becomes the contour of a bar's axis: corners are rounded, the axis is led
 * past its vertices at an offset, gaps are closed and pieces without length dropped. Baselines
 * come from bar or are put together by hand, and makeRebarFilletContour turns them into a contour.
 * Its length, box and curve names are then compared with values worked out by hand.
 */
#include "model/reinforcement/RebarFilletContour.h"

#include "aecmath/Precise.h"
#include "kernel/Arc3D.h"
#include "kernel/Contour3D.h"
#include "kernel/Line3D.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aec;
using std::numbers::pi;

namespace {

// The way through the points, each a bend of the given radius about which the axis runs at the given offset.
CRebarBaselineData bar(const std::vector<MbCartPoint3D>& points, double filletRadius, double axisOffset = 0)
{
    // Neighbouring segments repeat their common vertex, so both carry the same radius and offset
    // there. Fewer than two points give an empty baseline.
    CRebarBaselineData baseline;
    for (size_t i = 1; i < points.size(); ++i)
        baseline.append(RebarSegment(RebarVertex{points[i - 1], filletRadius, axisOffset},
                                     RebarVertex{points[i], filletRadius, axisOffset}));
    return baseline;
}

// A curve name tells which baseline segment a piece came from; a rounded bend carries that of the
// segment before it, so one right angle gives 0, 0, 1.
std::vector<std::uint32_t> names(const MbContour3D& contour)
{
    std::vector<std::uint32_t> names;
    for (const auto& piece : contour.GetSegments())
        names.push_back(piece->GetCurveName());
    return names;
}

void expectBox(const MbCube& box, const MbCartPoint3D& min, const MbCartPoint3D& max)
{
    EXPECT_TRUE(aecmath::isEqual(box.pmin, min, 1e-4)) << box.pmin.x << " " << box.pmin.y << " " << box.pmin.z;
    EXPECT_TRUE(aecmath::isEqual(box.pmax, max, 1e-4)) << box.pmax.x << " " << box.pmax.y << " " << box.pmax.z;
}

} // namespace

TEST(RebarFilletContour, RoundsEveryBend)
{
    const MbCartPoint3D start(0, 0, 0), corner(1000, 0, 0), up(1000, 0, 500), on(2000, 0, 0), aside(1000, 300, 500);
    // The bend takes 20 off each leg and puts back a quarter circle, 10 * pi, so the sum is
    // negative, about -8.6.
    const double bend = 20 * (pi / 2 - 2); // what a right angle of this radius adds to the length
    // A bend of 600 would need 600 of a leg that has 500, so the corner stays sharp and the length
    // is the full 1500.
    const struct
    {
        const char* what;
        std::vector<MbCartPoint3D> points;
        double radius, length;
        std::vector<std::uint32_t> names;
    } cases[] = {
        {"a right angle", {start, corner, up}, 20, 1500 + bend, {0, 0, 1}},
        {"two, in different planes", {start, corner, up, aside}, 20, 1800 + 2 * bend, {0, 0, 1, 1, 2}},
        {"a sharp corner", {start, corner, up}, 0, 1500, {0, 1}},
        {"straight on", {start, corner, on}, 20, 2000, {0, 1}},
        {"a bend that doesn't fit", {start, corner, up}, 600, 1500, {0, 1}},
    };
    for (const auto& c : cases) {
        const auto contour = makeRebarFilletContour(bar(c.points, c.radius), 12);
        ASSERT_TRUE(contour) << c.what;
        EXPECT_NEAR(contour->GetMetricLength(), c.length, 1e-3) << c.what;
        EXPECT_EQ(names(*contour), c.names) << c.what;
        EXPECT_TRUE(contour->GetLimitPoint(1) == c.points.front() && contour->GetLimitPoint(2) == c.points.back());
        // Two pieces mean that nothing was rounded, and such a contour is smooth only when it goes
        // straight on.
        EXPECT_EQ(contour->IsSmoothConnected(), contour->GetSegmentsCount() != 2 || c.points.back() == on) << c.what;
    }
}

TEST(RebarFilletContour, LeadsTheAxisPastItsVertices)
{
    // Round a square of longitudinal bars: 16 to the outside, the bends about the bars.
    const std::vector<MbCartPoint3D> square = {{0, 0, 0}, {300, 0, 0}, {300, 200, 0}, {0, 200, 0}, {0, 100, 0}};
    const auto outside = makeRebarFilletContour(bar(square, 16, -16), 8);
    ASSERT_TRUE(outside);
    EXPECT_EQ(names(*outside), (std::vector<std::uint32_t>{0, 0, 1, 1, 2, 2, 3}));
    expectBox(outside->GetGabarit(), {-16, -16, 0}, {316, 216, 0});
    EXPECT_NEAR(outside->GetMetricLength(), 300 + 200 + 300 + 100 + 3 * 16 * pi / 2, 1e-3);

    // The sides follow the given direction when there is one: y = x | z here, with a positive offset.
    const auto line = makeRebarFilletContour(bar({{0, 0, 0}, {100, 0, 0}}, 0, 10), 8, -MbVector3D::zAxis);
    expectBox(line->GetGabarit(), {0, 10, 0}, {100, 10, 0});

    // From one side of the way to the other.
    CRebarBaselineData crossing;
    // The offsets lie on opposite sides, so the axis is the inner tangent of two circles of radius
    // 30, whose centres are 100 apart.
    crossing.append(RebarSegment(RebarVertex{{0, 0, 0}, 0, 30}, RebarVertex{{100, 0, 0}, 0, -30}));
    const auto tangent = makeRebarFilletContour(crossing, 8, -MbVector3D::zAxis);
    EXPECT_NEAR(tangent->GetMetricLength(), 80, 1e-6); // sqrt(100^2 - 60^2)
    EXPECT_GT(tangent->GetLimitPoint(1).y, 0);

    const MbCartPoint3D from(100, 0, 0), middle(0, 100, 0), to(-100, 0, 0);
    CRebarBaselineData arc;
    // An offset of 10 makes the radius 90 instead of 100, and the half circle 90 * pi long.
    arc.append(RebarSegment({from, 0, 10}, {middle, 0, 10}, {to, 0, 10}));
    EXPECT_NEAR(makeRebarFilletContour(arc, 8)->GetMetricLength(), 90 * pi, 1e-6); // inwards
}

TEST(RebarFilletContour, ClosesWhatDoesNotMeet)
{
    CRebarBaselineData gap = bar({{0, 0, 0}, {100, 0, 0}}, 10);
    // The first side grows from 100 to 120 and the second from 170 to 200 before the corner
    // between them is rounded with radius 10.
    gap.append(RebarSegment(RebarVertex{{120, 30, 0}, 10}, RebarVertex{{120, 200, 0}}));
    const auto corner = makeRebarFilletContour(gap, 8); // prolonged to their crossing at (120, 0)
    EXPECT_NEAR(corner->GetMetricLength(), 120 + 200 + 10 * (pi / 2 - 2), 1e-3);

    CRebarBaselineData parallel = bar({{0, 0, 0}, {100, 0, 0}}, 10);
    // Parallel sides have no crossing, so a straight piece of 50 joins their ends: 100 + 50 + 100
    // = 250. It carries the name of the later segment, and its corners stay sharp despite the
    // radius of 10.
    parallel.append(RebarSegment(RebarVertex{{100, 50, 0}, 10}, RebarVertex{{200, 50, 0}}));
    const auto bridged = makeRebarFilletContour(parallel, 8);
    EXPECT_EQ(names(*bridged), (std::vector<std::uint32_t>{0, 1, 1}));
    EXPECT_NEAR(bridged->GetMetricLength(), 250, 1e-6);
}

TEST(RebarFilletContour, LeavesOutWhatHasNoLength)
{
    // An empty baseline gives a contour without segments, whereas one that holds nothing but a
    // segment without length gives null.
    EXPECT_EQ(makeRebarFilletContour({}, 8)->GetSegmentsCount(), 0u);

    CRebarBaselineData baseline;
    baseline.append(RebarSegment());
    EXPECT_FALSE(makeRebarFilletContour(baseline, 8));
    const MbLineSegment3D point({100, 0, 0}, {100, 0, 0});
    baseline.appendCurve(&point);
    for (const RebarSegment& segment : bar({{0, 0, 0}, {100, 0, 0}, {100, 100, 0}}, 20))
        baseline.append(segment);
    // The two segments without length take no number: the names start at 0 with the first real
    // side.
    EXPECT_EQ(names(*makeRebarFilletContour(baseline, 8)), (std::vector<std::uint32_t>{0, 0, 1}));
}
