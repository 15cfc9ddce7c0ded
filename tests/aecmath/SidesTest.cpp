/*
 * Joins bands that run along wall baselines and checks that they meet without overlap or gap. A
 * band is made from a curve and its distances to the left and right; the linker then reshapes the
 * end at the joint, of both bands at a corner, or of one band that ends on others. Where more than
 * two meet, the bands to end on have to be joined first. Several tests sweep over angles and
 * shapes and let expectFlush compare the union with the single areas. Others recover bands from
 * outlines, measure the butt of a joint or enclose a room.
 */
#include "aecmath/Sides.h"

#include "aecmath/Contours.h"
#include "aecmath/Curves.h"
#include "kernel/Arc.h"
#include "kernel/Graph.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aecmath;
using std::numbers::pi;

namespace {

const MbCartPoint joint(1000, 2000);

// A wall's centre line that leaves the joint in a direction: straight, or an arc that turns left (1) or right (-1).
SPtr<MbCurve> leaving(double degrees, int turn, double length = 4000, double radius = 20000)
{
    const MbDirection along(degrees * pi / 180);
    if (turn == 0)
        return new MbLineSegment(joint, joint + along * length);
    // The centre lies to the left of the starting direction for a turn of 1 and to the right for
    // -1. The end is the joint turned about it by length / radius, 4000 / 20000 = 0.2 rad by
    // default, with the sign of the turn.
    const MbCartPoint centre = joint + along.Perpendicular() * (turn * radius);
    MbCartPoint end = joint;
    end.Rotate(centre, turn * length / radius);
    return new MbArc(centre, joint, end, turn);
}

double areaOf(const CSides& sides)
{
    return sides.getContour()->GetArea();
}

// The bands touch each other all along their joint and share no area: together they are one region, as large as the sum
// of them, without holes unless there is a room between them.
void expectFlush(const std::vector<CSides>& bands, const std::string& what, size_t holes = 0)
{
    // Where bands overlap, their union is smaller than this sum; a gap splits the union into
    // several regions or leaves a hole in it. So the checks on the union belong together.
    double sum = 0;
    std::vector<SPtr<MbRegion>> regions;
    for (const CSides& band : bands) {
        const SPtr<MbContour> contour = band.getContour();
        EXPECT_TRUE(contour->IsClosedContinuousC0()) << what;
        EXPECT_FALSE(contour->IsSelfIntersect()) << what;
        EXPECT_TRUE(band.isValid()) << what;
        sum += contour->GetArea();
        regions.push_back(new MbRegion(contour));
    }
    const auto whole = unionRegions(regions);
    // A failure here leaves only this helper; the calling test goes on with its next case.
    ASSERT_EQ(whole.size(), 1) << what;
    EXPECT_EQ(whole[0]->GetContoursCount(), 1 + holes) << what;
    EXPECT_NEAR(regionsArea(whole), sum, 0.01) << what;
}

const struct
{
    const char* name;
    int first, second;
} shapes[] = {
    {"straight and straight", 0, 0}, {"straight and arc", 0, 1},         {"straight and arc to the right", 0, -1},
    {"arcs to the left", 1, 1},      {"arcs to different sides", 1, -1},
};

} // namespace

TEST(Sides, RunRoundTheirBand)
{
    const MbLineSegment wall({0, 0}, {5000, 0});
    CSides sides(wall, 100, 200);
    EXPECT_EQ(sides.getRightCurve()->GetStartPoint(), MbCartPoint(0, -200));
    // The contour runs along the right side with the wall and comes back along the left one, which
    // therefore starts at the far end.
    EXPECT_EQ(sides.getLeftCurve()->GetStartPoint(), MbCartPoint(5000, 100));
    EXPECT_NEAR(areaOf(sides), 5000 * 300, 1e-3);
    EXPECT_EQ(CElement2D(sides.getContour()).getContourSegment(CSides::toSimpleName(0))->GetStartPoint(),
              MbCartPoint(5000, 100));
    // Part 1 is the right side, 200 from the wall's line; 50 inwards from it is 150.
    EXPECT_EQ(sides.getOffsetFromEdge(1, 50)->GetStartPoint(), MbCartPoint(0, -150));

    EXPECT_TRUE(CSides(MbArc(5000), 100, 100).isValid());
    EXPECT_NEAR(areaOf(CSides(MbArc(5000), 100, 100)), 2 * pi * 5000 * 200, 1);
    const SPtr<MbRegion> ring = new MbRegion(CSides(MbArc(5000), 100, 100).getContour());
    EXPECT_EQ(unionRegions({&ring, 1}).front()->GetContoursCount(), 2);
    EXPECT_FALSE(CSides(MbArc(90), 100, 100).initialized()); // no room for the inner side
    // The baseline comes back at a distance of 100 from itself, while the band needs 100 on either
    // side of it, so its two legs would cover each other.
    const MbCartPoint back[] = {{0, 0}, {4000, 0}, {4000, 100}, {1000, 100}};
    EXPECT_FALSE(CSides(*MbContour::Polyline(back, false), 100, 100).initialized());
    EXPECT_FALSE(CSides(wall, -100, -100).isValid());
    EXPECT_FALSE(CSides(wall, 0, 0).isValid());
    EXPECT_FALSE(CSides().isValid());
}

TEST(Sides, CornersMeetFlush)
{
    for (const auto& shape : shapes)
        for (int angle = 15; angle <= 165; angle += 15)
            for (const bool reversed : {false, true}) {
                const std::string what = std::string(shape.name) + " at " + std::to_string(angle);
                const SPtr<MbCurve> first = leaving(10, shape.first), second = leaving(10 + angle, shape.second);
                // The wall now runs towards the joint, so it is its End that is linked below.
                if (reversed)
                    second->Inverse();
                CSides a(*first, 100, 100), b(*second, 100, 100);
                ASSERT_TRUE(CSidesLinker::linkSides(a, eEndPoints::Begin, b,
                                                    reversed ? eEndPoints::End : eEndPoints::Begin, joint))
                    << what;
                expectFlush({a, b}, what);
            }
}

TEST(Sides, CornersOfUnequalAndAlignedWallsMeetFlush)
{
    const struct
    {
        const char* name;
        double leftA, rightA, leftB, rightB;
    } widths[] = {
        {"two widths", 150, 150, 50, 50},
        {"baselines on the outer faces", 0, 300, 200, 0},
        {"baselines on opposite faces", 0, 300, 0, 200},
        {"a baseline outside its wall", 300, -100, 100, 100},
    };
    for (const auto& w : widths)
        for (const auto& shape : shapes)
            for (int angle = 30; angle <= 330; angle += 5) {
                // Two walls that leave in opposite directions have the left of one beside the
                // right of the other, hence the crossed pairs. For 0/300 and 0/200 this is min(0,
                // 200) + min(300, 0) = 0: they have no width in common to meet on, and angles less
                // than 45 degrees from straight are skipped.
                const double shared = std::min(w.leftA, w.rightB) + std::min(w.rightA, w.leftB); // going straight on
                if (std::abs(angle - 180) < 45 && shared <= 0)
                    continue;
                const std::string what = std::string(w.name) + ", " + shape.name + " at " + std::to_string(angle);
                CSides a(*leaving(0, shape.first), w.leftA, w.rightA),
                    b(*leaving(angle, shape.second), w.leftB, w.rightB);
                ASSERT_TRUE(CSidesLinker::linkSides(a, eEndPoints::Begin, b, eEndPoints::Begin, joint)) << what;
                expectFlush({a, b}, what);
            }
}

TEST(Sides, TeesMeetFlush)
{
    for (const auto& shape : shapes)
        for (int angle = 15; angle <= 165; angle += 15)
            for (const double side : {1, -1}) {
                const std::string what = std::string(shape.name) + " at " + std::to_string(side * angle);
                // The through wall runs on to both sides of the joint.
                const SPtr<MbCurve> through = leaving(0, shape.first), ending = leaving(side * angle, shape.second);
                // Extending the wall backwards by its own parameter range puts the joint in its
                // middle. The target is const: linking shapes only the wall that ends on it.
                const double range = through->GetTMax() - through->GetTMin();
                const CSides target(*through->Trimmed(through->GetTMin() - range, through->GetTMax()), 100, 100);
                CSides s(*ending, 100, 100);
                ASSERT_TRUE(CSidesLinker::linkToSides(s, eEndPoints::Begin, target, joint)) << what;
                expectFlush({target, s}, what);
            }
}

TEST(Sides, GoStraightOnWithAStep)
{
    // Half a degree off a straight line the faces are nearly parallel and would meet far away. The
    // joint has to be a step instead, which keeps the end of the thick wall close to its width of
    // 300.
    CSides thick(*leaving(0, 0), 150, 150), thin(*leaving(180.5, 0), 50, 50);
    ASSERT_TRUE(CSidesLinker::linkSides(thick, eEndPoints::Begin, thin, eEndPoints::Begin, joint));
    expectFlush({thick, thin}, "two widths");
    EXPECT_LT(thick.getBeginCurve()->GetMetricLength(), 301);

    // An arc that leaves a straight wall without a corner.
    CSides straight(*leaving(0, 0), 100, 100), arc(*leaving(180, 1), 100, 100);
    ASSERT_TRUE(CSidesLinker::linkSides(straight, eEndPoints::Begin, arc, eEndPoints::Begin, joint));
    expectFlush({straight, arc}, "tangent");
    EXPECT_NEAR(straight.getBeginCurve()->GetMetricLength(), 200, 0.01);
}

TEST(Sides, StayWhereNoJointIsPossible)
{
    const struct
    {
        const char* what;
        // At 60 degrees the inner faces meet 100 / tan(30) = 173 along the walls, so a wall of 100
        // ends before the joint does.
        SPtr<MbCurve> first, second;
    } cases[] = {
        {"one on the other", leaving(0, 0), leaving(0, 0)},
        {"a wall shorter than the joint", leaving(0, 0), leaving(60, 0, 100)},
        {"a sharp angle with a tight arc", leaving(0, 0), leaving(15, 1, 4000, 6000)},
    };
    for (const auto& [what, first, second] : cases) {
        CSides a(*first, 100, 100), b(*second, 100, 100);
        // A refused link must leave both walls as they were, so copies are kept to compare with.
        const CSides wasA = a, wasB = b;
        EXPECT_FALSE(CSidesLinker::linkSides(a, eEndPoints::Begin, b, eEndPoints::Begin, joint)) << what;
        EXPECT_TRUE(a == wasA && b == wasB) << what;
    }
    CSides a(*leaving(0, 0), 100, 100);
    // The target only continues the wall in the same line: its sides run parallel to it and offer
    // no face to end on.
    EXPECT_FALSE(CSidesLinker::linkToSides(a, eEndPoints::Begin, CSides(*leaving(180, 0), 100, 100), joint));
}

TEST(Sides, AnEndIsSquareAgainAfterReset)
{
    for (const int turn : {0, 1}) {
        const CSides plain(*leaving(0, turn), 100, 100);
        CSides a = plain, b(*leaving(60, 0), 100, 100);
        ASSERT_TRUE(CSidesLinker::linkSides(a, eEndPoints::Begin, b, eEndPoints::Begin, joint));
        // Shows that the link did change the end; otherwise the comparison after the reset would
        // prove nothing.
        EXPECT_FALSE(a == plain);
        EXPECT_TRUE(CSidesLinker::resetSidesEnd(a, eEndPoints::Begin, joint));
        EXPECT_TRUE(a == plain);
    }
}

TEST(Sides, AreFoundInAnOutline)
{
    for (const auto& shape : shapes)
        for (int angle = 30; angle <= 150; angle += 30) {
            const std::string what = std::string(shape.name) + " at " + std::to_string(angle);
            const SPtr<MbCurve> first = leaving(0, shape.first);
            CSides a(*first, 100, 200), b(*leaving(angle, shape.second), 100, 200);
            ASSERT_TRUE(CSidesLinker::linkSides(a, eEndPoints::Begin, b, eEndPoints::Begin, joint));

            // The outline may begin anywhere and run either way.
            std::vector<SPtr<MbCurve>> segments = a.getContour()->GetSegments();
            // Starts the same outline two segments later, before Inverse() turns it round. Which
            // side is left must follow from the baseline alone, and the unequal widths of 100 and
            // 200 would reveal a swap.
            std::rotate(segments.begin(), segments.begin() + 2, segments.end());
            const SPtr<MbContour> outline = new MbContour(segments);
            outline->Inverse();
            EXPECT_TRUE(CSides::fromRegion(MbRegion(outline), *first) == a) << what;
        }

    const MbLineSegment wall({0, 0}, {5000, 0});
    const auto find = [&](const std::vector<MbCartPoint>& points) {
        return CSides::fromRegion(MbRegion(MbContour::Polyline(points, true)), wall);
    };
    const CSides pointed = find({{0, 300}, {0, 100}, {5000, 100}, {5150, 200}, {5000, 300}});
    // The outline lies wholly to the left of the wall's line, from 100 to 300, so its right side
    // is the one at y = 100.
    EXPECT_EQ(pointed.getRightCurve()->GetStartPoint(), MbCartPoint(0, 100));
    // The tip at (5150, 200) makes this end two edges of hypot(150, 100) = 180.3 each.
    EXPECT_NEAR(pointed.getEndCurve()->GetMetricLength(), 2 * std::hypot(150, 100), 1e-6);

    EXPECT_FALSE(find({{0, 0}, {5000, 0}, {5000, 200}, {0, 300}}).initialized()) << "not parallel";
    EXPECT_FALSE(
        find({{0, 0}, {2000, 0}, {2000, 50}, {3000, 50}, {3000, 0}, {5000, 0}, {5000, 200}, {0, 200}}).initialized())
        << "a recess";
    EXPECT_FALSE(find({{0, 0}, {5000, 0}, {0, 200}}).initialized()) << "a triangle";

    const std::vector<MbCartPoint> corners = {{0, 0}, {4000, 0}, {4000, 3000}, {1000, 3000}};
    for (const bool isClosed : {false, true}) {
        const SPtr<MbContour> along = MbContour::Polyline(corners, isClosed);
        const CSides band(*along, 100, 200);
        // Round a closed baseline the band has a hole, so the whole region is handed over and not
        // a single outline.
        EXPECT_TRUE(CSides::fromRegion(*band.getRegion(), *along) == band) << isClosed;
    }
}

// Two walls of 200 at a right angle: the joint takes 100 mm of the centre line.
TEST(SidesButt, TakesTheJointAndNoMore)
{
    CSides a(MbLineSegment({0, 0}, {5000, 0}), 100, 100), b(MbLineSegment({5000, 0}, {5000, 4000}), 100, 100);
    const CElement2D lineA = LineSegment({0, 0}, {5000, 0}), lineB = LineSegment({5000, 0}, {5000, 4000});
    ASSERT_TRUE(CSidesLinker::linkSides(a, eEndPoints::End, b, eEndPoints::Begin, {5000, 0}));

    EXPECT_NEAR(a.getCleanParams(lineA).min, 0, 1e-9);
    // The mitre runs from (4900, 100) to (5100, -100). The band has its full width up to x = 4900,
    // which is 4900 / 5000 = 0.98 of the line; the other wall is whole from y = 100 on, 100 / 4000
    // = 0.025.
    EXPECT_NEAR(a.getCleanParams(lineA).max, 0.98, 1e-9);
    EXPECT_NEAR(b.getCleanParams(lineB).min, 0.025, 1e-9);

    const CSidesButt buttA(a, eEndPoints::End), buttB(b, eEndPoints::Begin);
    for (const CSidesButt& butt : {buttA, buttB}) {
        // The butt is what lies beyond the clean part: a right triangle with two legs of 200.
        EXPECT_NEAR(butt.getContour()->GetArea(), 200 * 200 / 2, 1e-6);
        EXPECT_NEAR(butt.getDistanceToExternalLimit({5000, 0}), 100, 1e-6);
    }
    EXPECT_NEAR(buttA.getDistanceToInternalLimit({4000, 0}), 900, 1e-6);
    // Negative, because the point at y = 30 already lies within the butt, 70 away from its inner
    // limit at y = 100.
    EXPECT_NEAR(buttB.getDistanceToInternalLimit({5000, 30}), -70, 1e-6);
    EXPECT_NEAR(buttA.getButtBaseline(lineA).length(), 100, 1e-6);
    EXPECT_NEAR(buttB.getParamsOnBaseline(lineB).max, 0.025, 1e-9);

    // The free end is still square, so it has no butt and takes nothing of the baseline.
    EXPECT_EQ(CSidesButt(a, eEndPoints::Begin).getContour()->GetSegmentsCount(), 0);
    EXPECT_TRUE(CSidesButt(a, eEndPoints::Begin).getButtBaseline(lineA).isEmpty());
}

TEST(Sides, PullTheCentreLineToTheOutline)
{
    const CSides through(MbLineSegment({0, 0}, {5000, 0}), 100, 100);
    const MbLineSegment centre({2000, 0}, {2000, 3000});
    CSides ending(centre, 100, 100);
    ASSERT_TRUE(CSidesLinker::linkToSides(ending, eEndPoints::Begin, through, {2000, 0}));
    const auto pulled = pullCurveToSidesContour(centre, eEndPoints::Begin, *ending.getContour());
    // The centre line began on that of the through wall and is cut back to its face at y = 100;
    // the far end stays.
    EXPECT_EQ(pulled->GetStartPoint(), MbCartPoint(2000, 100));
    EXPECT_EQ(pulled->GetEndPoint(), MbCartPoint(2000, 3000));

    // Along a step in the end, whatever the last digit of its corners is.
    for (const double y : {-0.005, 0., 0.005}) {
        const MbCartPoint corners[] = {{50, -100}, {3000, -100}, {3000, 100}, {150, 100}, {150, y}, {50, y}};
        const auto stepped = pullCurveToSidesContour(MbLineSegment({0, 0}, {3000, 0}), eEndPoints::Begin,
                                                     *MbContour::Polyline(corners, true));
        // With y = -0.005 the centre line strictly runs in the upper half, which begins only at
        // 150. A step this close must count as lying on the line, so that the start is 50 in each
        // case.
        EXPECT_NEAR(stepped->GetStartPoint().x, 50, 1e-6) << y;
    }

    CSides cut(centre, 100, 100);
    ASSERT_TRUE(CSidesLinker::linkToLine(cut, eEndPoints::End, MbLine({2000, 2500}, MbDirection(1, 1)), {2000, 2500}));
    // The cut at 45 degrees ends the left side at 2400 and the right one at 2600, 2500 on average.
    EXPECT_NEAR(areaOf(cut), 2500 * 200, 1e-3);
    EXPECT_EQ(cut.getLeftCurve()->GetStartPoint(), MbCartPoint(1900, 2400));
}

// What lies between joined walls is found from their sides: a room of 5000 x 4000 between the middle lines.
TEST(Sides, EncloseRooms)
{
    const MbCartPoint corners[] = {{0, 0}, {5000, 0}, {5000, 4000}, {0, 4000}};
    std::vector<CSides> walls;
    for (int i = 0; i < 4; ++i)
        walls.emplace_back(MbLineSegment(corners[i], corners[(i + 1) % 4]), 100, 100);
    for (int i = 0; i < 4; ++i)
        ASSERT_TRUE(CSidesLinker::linkSides(walls[i], eEndPoints::End, walls[(i + 1) % 4], eEndPoints::Begin,
                                            corners[(i + 1) % 4]));
    // One more wall comes in at a corner, from outside, and one stands in the room.
    walls.emplace_back(MbLineSegment(corners[2], {7000, 6000}), 100, 100);
    // The wall comes in where the end of wall 1 meets the beginning of wall 2, so it is given
    // both. They have to be linked already, as it ends on the sides which that link gave them.
    ASSERT_TRUE(CSidesLinker::linkToSides(walls.back(), eEndPoints::Begin, walls[1], eEndPoints::End, walls[2],
                                          eEndPoints::Begin, corners[2]));
    // It stops against the faces of two walls, so its end is a chain of segments instead of one
    // line.
    EXPECT_EQ(walls.back().getBeginCurve()->IsA(), pt_Contour);
    walls.emplace_back(MbLineSegment({2500, 0}, {2500, 1100}), 100, 100);
    ASSERT_TRUE(CSidesLinker::linkToSides(walls.back(), eEndPoints::Begin, walls[0], {2500, 0}));
    expectFlush(walls, "room", 1);

    // The sides run with their own band on the left. Reversed, they have the room on that side.
    std::vector<SPtr<MbCurve>> curves;
    for (const CSides& wall : walls)
        for (const auto& curve : {wall.getLeftCurve(), wall.getEndCurve(), wall.getRightCurve(), wall.getBeginCurve()})
            curves.push_back(curve->InverseDuplicate());
    const MpGraph room = EncloseContoursBuilder(curves, {1000, 2000});
    ASSERT_EQ(room.GetLoopsCount(), 1);
    // The room is 5000 x 4000 less 100 at each side. The standing wall is 1100 long from the
    // centre line, and 1000 of that is inside.
    EXPECT_NEAR(room.GetLoop(0).GetContour()->GetArea(), 4800 * 3800 - 1000 * 200, 1e-3);
}

// Four walls that end at one point: two are joined, each of the others ends on the two.
TEST(Sides, CrossingsMeetFlush)
{
    for (const auto& shape : shapes)
        for (int angle = 15; angle <= 165; angle += 15) {
            const std::string what = std::string(shape.name) + " at " + std::to_string(angle);
            CSides a(*leaving(0, shape.first), 100, 100), b(*leaving(180, shape.first), 100, 100),
                c(*leaving(angle, shape.second), 100, 100), d(*leaving(angle + 180, shape.second), 100, 100);
            const eEndPoints end = eEndPoints::Begin;
            // This link comes first, because the other two walls end on the sides that it
            // produces.
            ASSERT_TRUE(CSidesLinker::linkSides(a, end, b, end, joint)) << what;
            ASSERT_TRUE(CSidesLinker::linkToSides(c, end, a, end, b, end, joint)) << what;
            ASSERT_TRUE(CSidesLinker::linkToSides(d, end, a, end, b, end, joint)) << what;
            expectFlush({a, b, c, d}, what);
        }
}

// The same with baselines on the faces of the walls: sides then run along the step between the joined two, or through
// its corners.
TEST(Sides, CrossingsOfWallsThatStandFlushDontOverlap)
{
    const struct
    {
        double left, right;
    } widths[] = {{200, 0}, {0, 300}, {120, 120}};
    const eEndPoints end = eEndPoints::Begin;
    // 81 is 3 to the 4th: i is read as four digits in base 3, one choice of widths for each wall.
    // For i = 5 the digits are 2, 1, 0, 0, which gives 120/120, 0/300 and twice 200/0.
    for (int i = 0; i < 81; ++i)
        for (const auto& [angle, turn] : {std::pair(90, 0), {40, 0}, {40, 1}, {140, -1}}) {
            const std::string what = "widths " + std::to_string(i) + ", angle " + std::to_string(angle);
            std::vector<CSides> walls;
            // The directions are 0, 180, angle and angle + 180; only the last two walls get the
            // turn.
            for (int k = 0, rest = i; k < 4; ++k, rest /= 3) // two that go straight on, then the others
                walls.emplace_back(*leaving(k % 2 * 180 + k / 2 * angle, k / 2 * turn), widths[rest % 3].left,
                                   widths[rest % 3].right);
            ASSERT_TRUE(CSidesLinker::linkSides(walls[0], end, walls[1], end, joint)) << what;
            double sum = 0;
            std::vector<SPtr<MbRegion>> regions;
            for (CSides& wall : walls) {
                if (regions.size() >= 2) {
                    ASSERT_TRUE(CSidesLinker::linkToSides(wall, end, walls[0], end, walls[1], end, joint)) << what;
                }
                sum += areaOf(wall);
                regions.push_back(wall.getRegion());
            }
            // Only overlap is checked here, not that the bands form one region: two walls of 200/0
            // that leave in opposite directions lie on different sides of their line and have no
            // width in common.
            EXPECT_NEAR(regionsArea(unionRegions(regions)), sum, 0.01) << what;
        }
}

// The joint with a thick band takes all of a short arc, which must not go round its circle instead.
TEST(Sides, JoinsNoArcThatIsTooShort)
{
    for (const double thickness : {400., 700., 1000.}) {
        const CElement2D arc = ArcByCenter({-300, 0}, {-300, -3000}, {0, -15}, false);
        const MbCartPoint corner = arc.endPoint();
        CSides thin(*arc.curve(), 80, 80);
        CSides thick(*LineSegment(corner, corner + MbVector(0, 3000)).curve(), thickness / 2, thickness / 2);
        // Whether the link succeeds is left open. In either case both sides of the arc must stay
        // short, which they wouldn't if one went the long way round.
        CSidesLinker::linkSides(thin, eEndPoints::End, thick, eEndPoints::Begin, corner);
        EXPECT_LT(thin.getLeftCurve()->GetMetricLength(), 1500);
        EXPECT_LT(thin.getRightCurve()->GetMetricLength(), 1500);
    }
}
