/*
 * Checks the frames, shared stretches and route queries of space curves on straight segments and
 * contours made of them. The expected parameters follow from lengths: within a segment they run
 * from 0 to 1, and in a contour the whole part is the index of the segment.
 */
#include "aecmath/Curves3D.h"

#include "kernel/Contour.h"
#include "kernel/Line3D.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aecmath;

namespace {

SPtr<MbCurve3D> segment(const MbCartPoint3D& from, const MbCartPoint3D& to)
{
    return new MbLineSegment3D(from, to);
}

} // namespace

TEST(Curves3D, SectionsStandUprightAgainstTheirAxis)
{
    const MbVector3D x = MbVector3D::xAxis, y = MbVector3D::yAxis, z = MbVector3D::zAxis;
    const struct
    {
        const char* what;
        MbCartPoint3D end;
        MbVector3D x, y, z;
    } cases[] = {
        {"a beam along x", {1000, 0, 0}, -y, z, -x},
        {"a column, from top to bottom", {0, 0, -1000}, x, y, z},
        {"a column, upwards", {0, 0, 1000}, -x, y, -z},
    };
    for (const auto& c : cases) {
        // The frame's z axis is expected to point against the direction of the curve. For the
        // beam, the frame's y axis points up.
        const MbPlacement3D frame = calculateTangentPlacement(*segment({}, c.end));
        EXPECT_TRUE(isEqual(frame, MbPlacement3D(MbMatrix3D(c.x, c.y, c.z, {})))) << c.what;
    }

    // A section that is turned in plan stays as it lies in plan on an axis that runs down.
    const MbPlacement section(MbCartPoint(10, 20), std::numbers::pi / 2);
    // The section's offset (10, 20) is added to the start (5, 5, 0), giving (15, 25, 0), and its
    // quarter turn brings the x axis onto y.
    const MbPlacement3D placed = calculateShapeSectionProfilePlacement(*segment({5, 5, 0}, {5, 5, -100}), 0, section);
    EXPECT_EQ(placed.GetOrigin(), MbCartPoint3D(15, 25, 0));
    EXPECT_EQ(placed.GetAxisX(), y);
    EXPECT_EQ(placed.GetAxisZ(), z);
}

TEST(Curves3D, FindWhatTheyShare)
{
    const auto bar = segment({0, 0, 0}, {1000, 0, 0}), back = segment({1500, 0, 0}, {400, 0, 0});
    // The second segment runs the other way and covers x from 400 to 1000 of the bar, so the
    // common part starts at 0.4. What remains is 0 to 400 of the bar and 1000 to 1500 of the
    // other.
    const CommonIntervals parts = calculateCurves3DCommonIntervals(*bar, *back, 1e-7);
    ASSERT_EQ(parts.common.size(), 1);
    EXPECT_NEAR(parts.common[0].min, 0.4, 1e-9);
    EXPECT_EQ(parts.onlyFirst.size(), 1);
    EXPECT_EQ(parts.onlySecond.size(), 1);
    // A crossing shares a point but no stretch.
    EXPECT_TRUE(calculateCurves3DCommonIntervals(*bar, *segment({500, -10, 0}, {500, 10, 0}), 1e-7).common.empty());

    // Two pieces that cover the bar from its end to its start: neither direction nor division may
    // leave a remainder.
    const SPtr<MbCurve3D> reversed[] = {segment({1000, 0, 0}, {300, 0, 0}), segment({300, 0, 0}, {0, 0, 0})};
    const CommonIntervals same = calculateCurves3DCommonIntervals(*bar, *createContour3D(reversed), 1e-7);
    EXPECT_TRUE(same.onlyFirst.empty() && same.onlySecond.empty());

    // The second piece runs back over the last half of the bar.
    const SPtr<MbCurve3D> folded[] = {bar, segment({1000, 0, 0}, {500, 0, 0})};
    EXPECT_TRUE(hasOverlapedParts(*createContour3D(folded)));
    EXPECT_FALSE(hasOverlapedParts(*createContour3D(reversed)));
}

TEST(Curves3D, RoutesTurnTheirFramesAtRisers)
{
    const SPtr<MbCurve3D> pieces[] = {segment({0, 0, 0}, {1000, 0, 0}), segment({1000, 0, 0}, {1000, 0, 500}),
                                      segment({1000, 0, 500}, {1000, 0, 900}),
                                      segment({1000, 0, 900}, {1000, 800, 900})};
    const SPtr<MbContour3D> route = createContour3D(pieces);
    const MbCartPoint3D onRiser(1000, 0, 200);
    // The point at height 200 lies on the lower riser, segment 1 of 0 to 3.
    EXPECT_EQ(findContourSegment(*route, onRiser), 1);
    EXPECT_FALSE(findContourSegment(*route, {0, 0, 1}));
    // Both searches must pass over vertical pieces: the next one skips the upper riser, segment 2,
    // and finds segment 3.
    EXPECT_EQ(findPrevNonVertical(onRiser, *route), pieces[0]);
    EXPECT_EQ(findNextNonVertical(onRiser, *route), pieces[3]);
    // The two risers continue each other and become one, so four pieces make three.
    EXPECT_EQ(joinStraightCurves(pieces).size(), 3);

    const MbPlacement3D run = createRoutePlacement({1, 0, 0});
    EXPECT_EQ(run.GetAxisZ(), MbVector3D::xAxis);
    EXPECT_EQ(run.GetAxisY(), MbVector3D::zAxis);
    // The riser takes its y axis from the run before it: the turn that brings x to z brings the
    // run's y axis from z to -x.
    const MbPlacement3D riser = tuneRouteVerticalPlace(createRoutePlacement({0, 0, 1}), run);
    EXPECT_EQ(riser.GetAxisZ(), MbVector3D::zAxis);
    EXPECT_EQ(riser.GetAxisY(), -MbVector3D::xAxis);

    // One whole segment plus 200 of the 500 of the riser.
    EXPECT_NEAR(*getCurveT(*route, onRiser), 1.4, 1e-9);
    EXPECT_FALSE(getCurveT(*route, {0, 10, 0}));
    const SPtr<MbCurve3D> loop[] = {pieces[0], segment({1000, 0, 0}, {0, 0, 0})};
    // The loop passes x = 250 on its way out at 0.25 and on its way back at 1.75; the hint 2.0
    // picks the nearer one.
    EXPECT_NEAR(*getCurveT(*createContour3D(loop), {250, 0, 0}, 2.0), 1.75, 1e-9);
}
