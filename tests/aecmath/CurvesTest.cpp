/*
 * Checks plane elements, curves, contours and regions against results worked out by hand. Many
 * cases sit at the edge of a tolerance, where parts touch, nearly touch or overlap by a hair, so
 * they pin down what still counts as meeting, continuing or being closed. Tables of cases name the
 * situation where a failure would otherwise be hard to place.
 */
#include "aecmath/Curves.h"

#include "aecmath/Contours.h"
#include "kernel/Arc.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aecmath;
using std::numbers::pi;

TEST(Element2D, IsAValueOfItsKind)
{
    const MbCartPoint corners[] = {{0, 0}, {1000, 0}, {1000, 500}};
    // The circle from MbArc(100) has length 200 pi, the one from createCircleContour(100) half of
    // that: the first number is a radius, the second a diameter. The two arcs share their ends,
    // and the flag chooses between the quarter and the other three quarters.
    const struct
    {
        CElement2D element;
        Element2DType type;
        double length;
        bool closed;
    } cases[] = {
        {Empty, Element2DType::Empty, 0, false},
        {CElement2D(), Element2DType::Empty, 0, false},
        {Element2DFromCurve(nullptr), Element2DType::Empty, 0, false},
        {LineSegment({0, 0}, {300, 400}), Element2DType::LineSegment, 500, false},
        {CElement2D(new MbArc(100)), Element2DType::Circle, 200 * pi, true},
        {ArcByCenter({100, 0}, {0, 0}, {0, 100}, true), Element2DType::Arc, 50 * pi, false},
        {ArcByCenter({100, 0}, {0, 0}, {0, 100}, false), Element2DType::Arc, 150 * pi, false},
        {CElement2D(MbContour::Polyline(corners, false)), Element2DType::Contour, 1500, false},
        {CElement2D(createCircleContour(100)), Element2DType::Contour, 100 * pi, true},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.element.type(), c.type);
        EXPECT_NEAR(c.element.length(), c.length, 1e-6);
        EXPECT_EQ(c.element.isClosed(), c.closed);
        // A clone must be equal by content, for empty elements too.
        EXPECT_TRUE(c.element == c.element.clone());
    }
    CElement2D moved = cases[3].element;
    moved.move(10, 0);
    EXPECT_FALSE(moved == cases[3].element);
    // The segment now runs from (10, 0) to (310, 400). Parameter 1.2 gives the new begin, 10 + 360
    // and 480, and 0.2 the new end, 10 + 60 and 80.
    moved.trimm(1.2, 0.2, -1); // prolonged, and turned round
    EXPECT_EQ(moved.beginPoint(), MbCartPoint(370, 480));
    EXPECT_EQ(moved.endPoint(), MbCartPoint(70, 80));
}

TEST(Curves, MeetWhereOneEndsToo)
{
    const CElement2D wall = LineSegment({0, 0}, {5000, 0});
    // Near misses are expected to meet at the end itself, not at the exact crossing: the line at a
    // sharp angle crosses the wall at x = 2000, but its end at 1990 is the meeting. Elements that
    // overlap meet at both ends of the common part.
    const struct
    {
        const char* what;
        CElement2D other;
        std::vector<MbCartPoint> meetings;
        size_t common;
    } cases[] = {
        {"a corner", LineSegment({5000, 0}, {5000, 3000}), {{5000, 0}}, 0},
        {"a tee", LineSegment({2000, 0}, {2000, 3000}), {{2000, 0}}, 0},
        {"a tee that was rounded", LineSegment({2000, 0.015}, {2000, 3000}), {{2000, 0.015}}, 0},
        {"the same at a sharp angle", LineSegment({1990, -0.015}, {4000, 3}), {{1990, -0.015}}, 0},
        {"a crossing", LineSegment({2000, -1000}, {2000, 3000}), {{2000, 0}}, 0},
        {"straight on", LineSegment({5000, 0}, {8000, 0}), {{5000, 0}}, 0},
        {"on top", LineSegment({4000, 0}, {8000, 0}), {{4000, 0}, {5000, 0}}, 1},
        {"nearly on top", LineSegment({4000, 0.01}, {8000, -0.05}), {{4000, 0.01}, {5000, 0}}, 1},
        {"a circle", CElement2D(new MbArc({2000, 0}, 500)), {{1500, 0}, {2500, 0}}, 0},
        {"apart", LineSegment({0, 100}, {5000, 100}), {}, 0},
    };
    for (const auto& [what, other, meetings, common] : cases) {
        EXPECT_EQ(getElement2DIntersections(wall, other, meetingTolerance), meetings) << what;
        EXPECT_EQ(getCommonParts(wall, other, meetingTolerance).size(), common) << what;
        // The quick question must agree with the full computation in every case.
        EXPECT_EQ(hasCommonParts(wall, other, meetingTolerance), common > 0) << what;
    }
    // The arc is a quarter of the same circle, so the common part is the whole arc: 500 times pi /
    // 2.
    const auto above = getCommonParts(CElement2D(new MbArc({0, 0}, 500)),
                                      ArcByCenter({0, 500}, {0, 0}, {500, 0}, false), meetingTolerance);
    ASSERT_EQ(above.size(), 1);
    EXPECT_NEAR(above[0].length(), 250 * pi, 1e-6);
}

TEST(Curves, CrossWhenProlonged)
{
    const MbLineSegment eave({0, 0}, {100, 0});
    // Neither segment reaches the corner: it lies five lengths along the first, and one length
    // before the begin of the second.
    const auto corner = intersectionCurvesContinued(eave, MbLineSegment({500, 50}, {500, 100}));
    ASSERT_EQ(corner.size(), 1);
    EXPECT_EQ(corner[0].p, MbCartPoint(500, 0));
    EXPECT_NEAR(corner[0].t1, 5, 1e-9);
    EXPECT_NEAR(corner[0].t2, -1, 1e-9);
    // These lines would meet some 5e10 away, so they count as parallel.
    EXPECT_TRUE(intersectionCurvesContinued(eave, MbLineSegment({0, 50}, {100, 50 + 1e-7})).empty());
    // The arc from 1 to 2 radians stays above the line, but its full circle crosses it at x = 200
    // and x = 400.
    EXPECT_EQ(intersectionCurvesContinued(eave, MbArc({300, 0}, 100, 1, 2, 1)).size(), 2);
}

TEST(Curves, LengthsStopAtTheEnds)
{
    const MbLineSegment wall({0, 0}, {1000, 0});
    // 200 of the length 1000 is 0.2 of the parameter; a negative length goes back.
    EXPECT_NEAR(shiftParamOnCurve(wall, 0.5, 200, 1), 0.7, 1e-12);
    EXPECT_NEAR(shiftParamOnCurve(wall, 0.5, -200, 1), 0.3, 1e-12);
    // 800 from the middle would pass the end, so the result stops at 1, or at 0 when the direction
    // is -1.
    EXPECT_EQ(shiftParamOnCurve(wall, 0.5, 800, 1), 1);
    EXPECT_EQ(shiftParamOnCurve(wall, 0.5, 800, -1), 0);
    // The first point lies 5 beside the wall; what counts is the distance along it, from 900 to
    // 200.
    EXPECT_NEAR(distanceBetween2Points(wall, {900, 5}, {200, 0}), 700, 1e-9);
}

TEST(Curves, AnglesBetweenWallsAtAJoint)
{
    const MbLineSegment a({0, 0}, {1000, 0}), b({0, 0}, {-500, 500}), c({700, 0}, {0, 0});
    // Directions are taken away from the joint: (1, 0) and (-1, 1) enclose 135 degrees.
    EXPECT_NEAR(getCurvesAngle(a, eEndPoints::Begin, b, eEndPoints::Begin), 3 * pi / 4, 1e-12);
    // The second wall ends at the joint and so leads away from it along x, like the first,
    // although it is drawn the other way.
    EXPECT_NEAR(getCurvesAngle(a, eEndPoints::Begin, c, eEndPoints::End), 0, 1e-12);
    EXPECT_TRUE(isSameDirection(a, MbLineSegment({10, 0}, {20, 0})));
    EXPECT_FALSE(isSameDirection(a, c));
    // The end of this contour runs partly back against its begin, so comparing the begin of one
    // with the end of the other would give the wrong answer.
    const MbCartPoint sharp[] = {{0, 0}, {100, 0}, {50, 50}};
    const SPtr<MbContour> bent = MbContour::Polyline(sharp, false);
    EXPECT_TRUE(isSameDirection(*bent, *bent));
    EXPECT_FALSE(isSameDirection(*bent, *bent->InverseDuplicate()));
}

TEST(Contours, AreJoinedWhereTheyContinue)
{
    const MbCartPoint bent[] = {{0, 0}, {100, 0}, {300, 0}, {300, 200}};
    // The first two of the three segments lie on one line and become one.
    EXPECT_EQ(getCombinedContour(*MbContour::Polyline(bent, false))->GetSegmentsCount(), 2);
    const MbCartPoint triangle[] = {{100, 0}, {200, 0}, {0, 200}, {0, 0}};
    // The contour starts in the middle of a side, so its last and first segments must be joined
    // across the start: four become three.
    EXPECT_EQ(getCombinedContour(*MbContour::Polyline(triangle, true))->GetSegmentsCount(), 3);
    for (const double excess : {-1e-9, 1e-10, 1e-9}) { // of two halves over the whole circle
        const SPtr<MbCurve> first = new MbArc({0, 0}, 50, 0, pi + excess, 1),
                            second = new MbArc({0, 0}, 50, pi, 2 * pi, 1);
        // Small gaps or overlaps between the halves must not make the joined arc collapse to
        // nearly nothing.
        EXPECT_NEAR(getCombinedContour(MbContour({first, second}))->GetArea(), 2500 * pi, 1e-3) << excess;
    }

    const SPtr<MbContour> a = createRectContour(MbRect(0, 0, 100, 100)),
                          b = createRectContour(MbRect(100, 0, 300, 100)),
                          far = createRectContour(MbRect(500, 0, 600, 100));
    // 100 by 100 plus 200 by 100. Without a shared stretch of border, as in the next cases, there
    // is no single contour and the result is empty.
    EXPECT_NEAR(createUnionContour(a, b)->GetArea(), 30000, 1e-6);
    EXPECT_FALSE(createUnionContour(a, far));
    EXPECT_FALSE(createUnionContour(a, createRectContour(MbRect(100, 100, 200, 200)))); // only a corner in common
    // A slit or an overlap of 5e-7 must vanish without leaving extra short segments: the union is
    // a plain rectangle again.
    for (const double gap : {-5e-7, 5e-7}) {
        const SPtr<MbContour> whole = createUnionContour(a, createRectContour(MbRect(100 + gap, 0, 300, 100)));
        ASSERT_TRUE(whole) << gap;
        EXPECT_EQ(getCombinedContour(*whole)->GetSegmentsCount(), 4) << gap;
    }
    EXPECT_FALSE(createUnionContour(std::span<const SPtr<MbContour>>()));
}

TEST(Contours, TellInsideFromBeside)
{
    const SPtr<MbContour> room = createRectContour(MbRect(0, 0, 4000, 3000));
    EXPECT_TRUE(isCurveInContour(*room, *room));
    // Shared borders don't prevent being inside. The cases that follow lie beside the room, partly
    // in it, and around it.
    EXPECT_TRUE(isCurveInContour(*createRectContour(MbRect(0, 0, 1000, 3000)), *room));
    EXPECT_FALSE(isCurveInContour(*createRectContour(MbRect(4000, 0, 5000, 3000)), *room));
    EXPECT_FALSE(isCurveInContour(*createRectContour(MbRect(3000, 1000, 5000, 2000)), *room));
    EXPECT_FALSE(isCurveInContour(*createRectContour(MbRect(-100, -100, 5000, 4000)), *room));

    const SPtr<MbRegion> regions[] = {new MbRegion(room),
                                      new MbRegion(createRectContour(MbRect(3999.985, 0, 5000, 3000))),
                                      new MbRegion(createRectContour(MbRect(3999, 0, 5000, 3000)))};
    // The first two overlap by 0.015, which is still taken for touching; the third overlaps the
    // room by 1.
    EXPECT_FALSE(areRegionsIntersected(std::span(regions, 2)));
    EXPECT_TRUE(areRegionsIntersected(regions));

    // The legs are 100 wide, so the middle of the bounding box, (450, 1000), lies outside the
    // contour and can't serve as the answer.
    const MbCartPoint ell[] = {{0, 0}, {900, 0}, {900, 100}, {100, 100}, {100, 2000}, {0, 2000}};
    const SPtr<MbContour> thin = MbContour::Polyline(ell, true);
    EXPECT_EQ(thin->PointLocation(*getAnyPointInsideContour(*thin)), loc_InItem);
    EXPECT_FALSE(getAnyPointInsideContour(*PointContour({5, 5})));
}

TEST(Contours, CloseTheirGaps)
{
    // Here gap shifts the start of the second side away from the corner, and end is the height at
    // which the last side stops short of the origin.
    const auto square = [](double gap, double end) {
        return SPtr<MbContour>(new MbContour(std::vector<SPtr<MbCurve>>{
            new MbLineSegment({0, 0}, {1000, 0}), new MbLineSegment({1000, gap}, {1000, 1000}),
            new MbLineSegment({1000, 1000}, {0, 1000}), new MbLineSegment({0, 1000}, {0, end})}));
    };
    SPtr<MbContour> contour = square(0.01, 0.01);
    removeContourGaps(*contour, true);
    EXPECT_TRUE(contour->IsClosedContinuousC0(1e-12));
    // These openings are too wide to be taken for inaccuracy, so the contour must stay open.
    for (const double end : {1.2, 300.}) {
        contour = square(0, end);
        removeContourGaps(*contour, true);
        EXPECT_FALSE(contour->IsClosed()) << end;
    }
    contour = square(0, 0.01);
    // With false the opening between the last and the first side stays, even one that would be
    // closed with true.
    removeContourGaps(*contour, false);
    EXPECT_FALSE(contour->IsClosed());
}

TEST(Regions, HolesCount)
{
    // The hole touches the left border, so it becomes a notch in the outline.
    const SPtr<MbContour> outer[] = {createRectContour(MbRect(0, 0, 100, 50))},
                          inner[] = {createRectContour(MbRect(0, 10, 20, 30))};
    const auto regions = regionDifference(outer, inner);
    ASSERT_EQ(regions.size(), 1);
    EXPECT_NEAR(regionsArea(regions), 5000 - 400, 1e-6);
    // The hole counts with negative weight: its centre is at x = 10 and that of the full rectangle
    // at 50, which gives about 53.48.
    EXPECT_NEAR(calculateRegionsCenterOfMass(regions).x, (5000 * 50 - 400 * 10) / 4600.0, 1e-9);
    // The notch leaves the corners in place, so the bounding box stays that of the full rectangle.
    EXPECT_TRUE(isEqual(getRegionsGabarit(regions), MbRect(0, 0, 100, 50)));
    EXPECT_TRUE(getRegionsGabarit({}).IsEmpty());
}
