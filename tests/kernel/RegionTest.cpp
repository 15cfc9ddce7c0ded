/*
 * Checks plane geometry from whole regions down to single curves. Regions are combined by
 * BooleanRegions and judged by area, by the number of regions and contours, and by how many
 * segments are left after pieces of one curve are joined. Further tests check where curves meet,
 * how two curves are trimmed to a corner and which lines touch two circles. The last ones look for
 * the room around a point among loose curves. Small helpers build the shapes, and areas are worked
 * out by hand or counted on a grid.
 */
#include "kernel/Region.h"
#include "kernel/Arc.h"
#include "kernel/Graph.h"
#include "kernel/Intersection.h"

#include <gtest/gtest.h>

#include <numbers>
#include <random>

using std::numbers::pi;

namespace {

// The corners run counter-clockwise from the lower left, so the sides come in the order bottom,
// right, top, left. The test of segment names relies on this order.
SPtr<MbContour> rectangle(double left, double bottom, double right, double top)
{
    return MbContour::Polyline(std::vector<MbCartPoint>{{left, bottom}, {right, bottom}, {right, top}, {left, top}},
                               true);
}

SPtr<MbRegion> box(double left, double bottom, double right, double top)
{
    return new MbRegion(rectangle(left, bottom, right, top));
}

// The outline is a single arc that closes on itself. A whole disk therefore counts as one segment
// in the expected results.
SPtr<MbRegion> disk(double x, double y, double radius)
{
    return new MbRegion(SPtr<MbContour>(new MbContour(new MbArc(MbCartPoint(x, y), radius))));
}

// 100 wide, 50 high, with round ends.
SPtr<MbRegion> slot()
{
    const SPtr<MbContour> contour = new MbContour;
    // Each segment starts where the one before it ends, and the last arc returns to (25, 0), so
    // the contour closes. It runs counter-clockwise: bottom, right end, top, left end.
    contour->AddSegment(new MbLineSegment({25, 0}, {75, 0}));
    contour->AddSegment(new MbArc({75, 25}, {75, 0}, {75, 50}, 1));
    contour->AddSegment(new MbLineSegment({75, 50}, {25, 50}));
    contour->AddSegment(new MbArc({25, 25}, {25, 50}, {25, 0}, 1));
    return new MbRegion(contour);
}

using Regions = std::vector<SPtr<MbRegion>>;

double areaOf(const Regions& regions)
{
    double area = 0;
    for (const auto& region : regions)
        area += region->GetArea();
    return area;
}

} // namespace

TEST(Region, IsCombined)
{
    const SPtr<MbRegion> square = box(0, 0, 100, 100);
    // Both contours run counter-clockwise here. The region has to tell from their position which
    // one is the hole, which leaves 10000 - 3600 = 6400.
    const SPtr<MbRegion> ring = new MbRegion({rectangle(0, 0, 100, 100), rectangle(20, 20, 80, 80)});
    // Two circles of radius 10 whose centres are 10 apart share this lens.
    const double lens = 200 * pi / 3 - 50 * std::sqrt(3);
    const struct
    {
        const char* what;
        Regions a, b;
        OperationType operation;
        double area;
        // Pieces that continue each other count as one segment. Two boxes side by side have 4, as
        // their long sides join. Where only part of a side is shared, the right side of the square
        // stays in two pieces and the smaller box adds three, so there are 3 + 2 + 3 = 8.
        size_t regions, contours, segments; // contours and segments of the first region
    } cases[] = {
        {"an L of two overlapping boxes", {box(0, 0, 100, 20)}, {box(0, 0, 20, 100)}, bo_Union, 3600, 1, 1, 6},
        {"boxes side by side", {square}, {box(100, 0, 200, 100)}, bo_Union, 20000, 1, 1, 4},
        {"boxes that share part of a side", {square}, {box(100, 30, 200, 60)}, bo_Union, 13000, 1, 1, 8},
        {"boxes that touch at a corner", {square}, {box(100, 100, 200, 200)}, bo_Union, 20000, 2, 1, 4},
        {"boxes apart", {square}, {box(300, 0, 400, 100)}, bo_Union, 20000, 2, 1, 4},
        {"the same box twice", {square}, {square}, bo_Union, 10000, 1, 1, 4},
        {"a box less itself", {square}, {square}, bo_Difference, 0, 0, 0, 0},
        {"a hole", {square}, {box(20, 20, 80, 80)}, bo_Difference, 6400, 1, 2, 4},
        {"a hole that touches the outline", {square}, {box(0, 20, 50, 80)}, bo_Difference, 7000, 1, 1, 8},
        {"a box cut in two", {square}, {box(40, -10, 60, 110)}, bo_Difference, 8000, 2, 1, 4},
        {"a hole filled", {ring}, {box(20, 20, 80, 80)}, bo_Union, 10000, 1, 1, 4},
        {"a hole half filled", {ring}, {box(20, 20, 50, 80)}, bo_Union, 8200, 1, 2, 4},
        {"an island in a hole", {ring}, {box(40, 40, 60, 60)}, bo_Union, 6800, 2, 2, 4},
        {"nothing in common", {ring}, {box(20, 20, 80, 80)}, bo_Intersect, 0, 0, 0, 0},
        {"a frame of four walls",
         {box(0, 0, 100, 10), box(90, 0, 100, 100), box(0, 90, 100, 100), box(0, 0, 10, 100)},
         {},
         bo_Union,
         3600,
         1,
         2,
         4},
        {"two disks", {disk(0, 0, 10)}, {disk(10, 0, 10)}, bo_Union, 200 * pi - lens, 1, 1, 2},
        {"the lens between them", {disk(0, 0, 10)}, {disk(10, 0, 10)}, bo_Intersect, lens, 1, 1, 2},
        {"disks that touch", {disk(0, 0, 10)}, {disk(20, 0, 10)}, bo_Union, 200 * pi, 2, 1, 1},
        {"a disk in a disk that touches it", {disk(0, 0, 10)}, {disk(5, 0, 5)}, bo_Difference, 75 * pi, 1, 2, 1},
        {"holes that touch in a point",
         {square},
         {box(20, 20, 50, 50), box(50, 50, 80, 80)},
         bo_Difference,
         8200,
         1,
         3,
         4},
        {"the same disk twice", {disk(0, 0, 10)}, {disk(0, 0, 10)}, bo_Union, 100 * pi, 1, 1, 1},
        {"a disk on the round end of a slot", {disk(75, 25, 25)}, {slot()}, bo_Intersect, 625 * pi, 1, 1, 1},
        {"a round hole", {square}, {disk(50, 50, 20)}, bo_Difference, 10000 - 400 * pi, 1, 2, 4},
        {"a bite", {square}, {disk(100, 50, 20)}, bo_Difference, 10000 - 200 * pi, 1, 1, 6},
    };
    for (const auto& c : cases) {
        const Regions result = BooleanRegions(c.a, c.b, c.operation);
        EXPECT_NEAR(areaOf(result), c.area, 1e-6) << c.what;
        // The number of regions has to be right before the first one is read below, so a
        // difference ends the test here.
        ASSERT_EQ(result.size(), c.regions) << c.what;
        if (result.empty())
            continue;
        EXPECT_EQ(result[0]->GetContoursCount(), c.contours) << c.what;
        EXPECT_EQ(result[0]->GetOutContour()->GetSegmentsCount(), c.segments) << c.what;
        // In a result the outline runs counter-clockwise and the holes clockwise, whichever way
        // the contours ran before. The ring above goes in with a hole that runs the other way.
        for (const auto& region : result)
            for (const auto& contour : region->GetContours())
                EXPECT_EQ(contour->GetSense(), contour == region->GetOutContour() ? 1 : -1) << c.what;
    }
}

TEST(Region, CombinesWhatOnlyNearlyMeets)
{
    // A row of boxes turned by a crooked angle, far from the origin, each rounded on its own.
    MbMatrix matrix;
    matrix.Rotate(0.7303);
    matrix.Move({123456.789, -98765.4321});
    Regions row;
    for (int i = 0; i < 50; ++i) {
        // Neighbours get their common side from the same expression, so before the transformation
        // there is no gap between them.
        row.push_back(box(i * 100 / 3.0, 0, (i + 1) * 100 / 3.0, 10));
        row.back()->Transform(matrix);
    }
    const Regions result = BooleanRegions(row, {}, bo_Union);
    ASSERT_EQ(result.size(), 1u);
    EXPECT_EQ(result[0]->GetContoursCount(), 1u);
    // Fifty pieces along each long side have to be joined into one segment, although rounding has
    // left them slightly out of line.
    EXPECT_EQ(result[0]->GetOutContour()->GetSegmentsCount(), 4u);
    EXPECT_NEAR(result[0]->GetArea(), 5000 / 3.0 * 10, 1e-3);

    // The corner of a box lies on a circle near the place where it begins.
    const MbCartPoint top(0, 10);
    // Equal start and end points give the full circle, beginning at (0, 10). The whole box lies
    // above y = 10, so taking it away must leave the disk as it is, even though the corner is
    // almost on the seam.
    const Regions round = {new MbRegion(SPtr<MbContour>(new MbContour(new MbArc({0, 0}, top, top, 1))))};
    EXPECT_NEAR(areaOf(BooleanRegions(round, Regions{box(7.6e-6, 10 + 2e-6, 20, 20)}, bo_Difference)), 100 * pi, 1e-3);
}

// Boxes on a coarse grid share sides and corners in every way there is, and each is off by about the tolerance.
// Counting the cells of the grid gives the area.
TEST(Region, AgreesWithCountedCells)
{
    std::srand(3);
    constexpr int size = 8;
    const auto noise = [] { return 1e-5 * std::rand() / RAND_MAX; };
    for (int i = 0; i < 2000; ++i) {
        SCOPED_TRACE(i);
        Regions sets[2];
        bool covered[2][size][size] = {};
        // The boxes go to the two sets in turn, three to each.
        for (int k = 0; k < 6; ++k) {
            const int x = std::rand() % size, y = std::rand() % size;
            const int right = x + 1 + std::rand() % (size - x), top = y + 1 + std::rand() % (size - y);
            sets[k % 2].push_back(box(x * 10, y * 10, right * 10, top * 10));
            // Each box is shifted on its own, so sides that would coincide on the grid are now up
            // to 1e-5 apart or overlap by as much.
            sets[k % 2].back()->Move({noise(), noise()});
            for (int cell = 0; cell < size * size; ++cell)
                if (cell % size >= x && cell % size < right && cell / size >= y && cell / size < top)
                    covered[k % 2][cell % size][cell / size] = true;
        }
        int cells = 0;
        for (int cell = 0; cell < size * size; ++cell)
            cells += covered[0][cell % size][cell / size] && !covered[1][cell % size][cell / size];
        // A cell measures 10 by 10. A box is at most 320 around, so a shift of 1e-5 in both
        // directions changes its area by at most 0.0032, and six boxes stay below 0.02.
        EXPECT_NEAR(areaOf(BooleanRegions(sets[0], sets[1], bo_Difference)), cells * 100, 0.02);
    }
}

// Thousands of tiles that touch each other are fine; a line drawn to and fro a thousand times is none, and not waited
// for.
TEST(Region, GivesUpOnATangle)
{
    // The tiles fill a square of 50 by 50, each 10 wide. Number 57 is in column 7 of row 1 and
    // covers x from 70 to 80 and y from 10 to 20.
    Regions tiles;
    for (int i = 0; i < 2500; ++i)
        tiles.push_back(box(i % 50 * 10, i / 50 * 10, i % 50 * 10 + 10, i / 50 * 10 + 10));
    const Regions floor = BooleanRegions(tiles, {}, bo_Union);
    EXPECT_EQ(floor.size(), 1u);
    EXPECT_NEAR(areaOf(floor), 250000, 1e-3);

    // The generator starts from its default seed, so the corners are the same in every run.
    std::mt19937 chance;
    std::vector<MbCartPoint> corners;
    for (int i = 0; i < 1000; ++i)
        corners.emplace_back(chance() % 10000, chance() % 10000);
    const Regions tangle{new MbRegion(MbContour::Polyline(corners, true))};
    // The failure has to come as an exception, since an empty result would look like regions that
    // cover nothing.
    EXPECT_THROW(BooleanRegions(tangle, {}, bo_Union), std::length_error);
}

TEST(Region, KeepsNamesAndTakesHolesAway)
{
    const SPtr<MbRegion> room = box(0, 0, 100, 50);
    // The names follow the order of the sides: 1 is the bottom, 2 the right, 3 the top and 4 the
    // left.
    room->GetContour(0)->SetSegmentsNames(std::vector<std::uint32_t>{1, 2, 3, 4});
    // The cut removes everything above y = 40 and with it the side named 3. The new top side comes
    // from the box that was taken away, whose sides were given no names, so it reports 0.
    const Regions rest = BooleanRegions(std::span(&room, 1), Regions{box(-5, 40, 105, 60)}, bo_Difference);
    ASSERT_EQ(rest.size(), 1u);
    auto names = rest[0]->GetOutContour()->GetSegmentsNames();
    // Sorting keeps the check independent of the segment at which the resulting contour begins.
    std::sort(names.begin(), names.end());
    EXPECT_EQ(names, (std::vector<std::uint32_t>{0, 1, 2, 4}));

    const MbRegion ring({rectangle(0, 0, 100, 100), rectangle(20, 20, 80, 80)});
    EXPECT_DOUBLE_EQ(ring.GetArea(), 6400);
    EXPECT_EQ(ring.PointLocation({50, 50}), loc_OutOfItem);
    EXPECT_EQ(ring.PointLocation({10, 50}), loc_InItem);
    EXPECT_EQ(ring.PointLocation({20, 50}), loc_OnItem);
}

TEST(Intersection, FindsEveryMeetingOnce)
{
    const SPtr<MbContour> square = rectangle(0, 0, 100, 100);
    const MbArc circle({50, 50}, 50), half({50, 50}, {100, 50}, {0, 50}, 1),
        ellipse(60, 20, MbPlacement({50, 50}, 0.0));
    const MbLineSegment diagonal({-10, -10}, {110, 110}), side({0, 0}, {100, 0}), tangent({0, 100}, {100, 100});
    // The curves are held by reference, and some are temporaries. They live as long as the array
    // only because the struct is an aggregate filled in braces; with a constructor they would be
    // gone before the loop.
    const struct
    {
        const char* what;
        const MbCurve &a, &b;
        size_t count;
        // A corner counts once although two sides end there, so the diagonal gives 2 crossings and
        // not 4. For the ellipse and the circle, measured from their common centre, x² / 3600 + y²
        // / 400 = 1 and x² + y² = 1600 give x² = 1350 and y² = 250, which is the point (86.74,
        // 65.81).
        MbCartPoint first;
    } cases[] = {
        {"through two corners", *square, diagonal, 2, {0, 0}},
        {"a side runs on the line", *square, MbLine(MbCartPoint(0, 0), MbCartPoint(50, 0)), 2, {100, 0}},
        {"a circle touches its square", *square, circle, 4, {50, 0}},
        {"a line touches a circle", tangent, circle, 1, {50, 100}},
        {"the other half is missing", MbLine(MbCartPoint(50, 0), MbCartPoint(50, 1)), half, 1, {50, 100}},
        {"a segment is not prolonged", MbLineSegment({50, 0}, {50, 90}), half, 0, {}},
        {"parallel", side, tangent, 0, {}},
        {"on top of each other", side, MbLineSegment({50, 0}, {200, 0}), 0, {}},
        {"an ellipse and a line", MbLine(MbCartPoint(50, 0), MbCartPoint(50, 1)), ellipse, 2, {50, 30}},
        {"an ellipse and a circle", ellipse, MbArc({50, 50}, 40), 4, {86.7423461, 65.8113883}},
        {"two circles", circle, MbArc({100, 50}, 50), 2, {75, 93.3012702}},
        {"circles that touch", circle, MbArc({150, 50}, 50), 1, {100, 50}},
    };
    for (const auto& c : cases) {
        const auto crossings = IntersectTwoCurves(c.a, c.b);
        ASSERT_EQ(crossings.size(), c.count) << c.what;
        for (const MbCrossPoint& crossing : crossings) {
            // The first parameter belongs to the first curve and the second to the other, and both
            // must lead back to the same point.
            EXPECT_TRUE(c.a.PointOn(crossing.t1) == crossing.p) << c.what;
            EXPECT_TRUE(c.b.PointOn(crossing.t2) == crossing.p) << c.what;
        }
        if (c.count > 0) {
            EXPECT_NEAR(crossings[0].p.x, c.first.x, 1e-6) << c.what;
            EXPECT_NEAR(crossings[0].p.y, c.first.y, 1e-6) << c.what;
        }
    }
    // The projection looks both ways along the direction: the point found lies above (50, 70),
    // although the direction points down. From x = 150 the line misses the arc on either side.
    EXPECT_EQ(DirectPointProjection(half, {50, 70}, MbDirection(0, -1)), MbCartPoint(50, 100));
    EXPECT_FALSE(DirectPointProjection(half, {150, 70}, MbDirection(0, -1)));
}

TEST(Intersection, FindsAllInNationalCoordinates)
{
    // Near 5.5e9 neighbouring doubles are about 1e-6 apart, so differences between such
    // coordinates carry errors that do not occur near the origin. The circles clearly cross in
    // each round, and both points have to be found.
    const MbCartPoint place(3.5e8, 5.5e9);
    for (int i = 0; i < 100; ++i)
        EXPECT_EQ(IntersectTwoCurves(MbArc(place, 4000 + 1.7 * i), MbArc(place + MbVector(3000, 7.3 * i), 5000)).size(),
                  2)
            << i;
}

TEST(Corner, TrimsAndProlongs)
{
    SPtr<MbCurve> a = new MbLineSegment({0, 0}, {90, 0}), b = new MbLineSegment({100, -20}, {100, 50});
    // The two curves are changed in place, and the points tell which of their ends are to be
    // joined. The first is prolonged from x = 90 to 100, while the second loses its part below y =
    // 0.
    ASSERT_TRUE(Corner(a, b, {90, 0}, {100, -20}));
    EXPECT_TRUE(a->GetEndPoint() == MbCartPoint(100, 0));
    EXPECT_TRUE(b->GetStartPoint() == MbCartPoint(100, 0));

    SPtr<MbCurve> arc = new MbArc({0, 0}, {100, 0}, {0, 100}, 1), line = new MbLineSegment({-50, 80}, {-200, 80});
    // The circle reaches y = 80 at x = 60 and at x = -60. The second is wanted: the arc is
    // prolonged beyond its end at the top, and the line gives up the piece from -50 to -60.
    ASSERT_TRUE(Corner(arc, line, {0, 100}, {-50, 80}));
    EXPECT_TRUE(arc->GetEndPoint() == MbCartPoint(-60, 80));
    EXPECT_TRUE(line->GetStartPoint() == MbCartPoint(-60, 80));

    SPtr<MbCurve> parallel = new MbLineSegment({0, 10}, {90, 10});
    EXPECT_FALSE(Corner(a, parallel, {90, 0}, {90, 10}));
}

TEST(LineTan2Circles, GivesTheOuterOnesFirst)
{
    const auto lines = LineTan2Circles({0, 0}, 10, {100, 0}, 10);
    ASSERT_EQ(lines.size(), 4u);
    EXPECT_TRUE(lines[0].line.GetOrigin() == MbCartPoint(0, 10));
    EXPECT_TRUE(lines[0].end == MbCartPoint(100, 10));
    EXPECT_TRUE(lines[1].end == MbCartPoint(100, -10));
    // The origin of each line is its touching point on the first circle, and end is the one on the
    // second. Both distances must equal the radius, and end must lie on the line.
    for (const auto& [line, end] : lines) {
        EXPECT_NEAR(line.DistanceToPoint({0, 0}), 10, 1e-9);
        EXPECT_NEAR(line.DistanceToPoint({100, 0}), 10, 1e-9);
        EXPECT_EQ(line.PointRelative(end), 0);
    }
    // A radius of 0 stands for a point. From a point two lines touch a circle, through two points
    // there is just one, and a circle inside another has none in common with it.
    EXPECT_EQ(LineTan2Circles({0, 0}, 0, {100, 0}, 10).size(), 2u);
    EXPECT_EQ(LineTan2Circles({0, 0}, 0, {100, 0}, 0).size(), 1u);
    EXPECT_TRUE(LineTan2Circles({0, 0}, 50, {10, 0}, 10).empty());
}

TEST(EncloseContoursBuilder, FindsTheRoomAroundAPoint)
{
    // Four walls as loose lines that overrun each other, a stub that sticks in, and obstacles run clockwise.
    std::vector<SPtr<MbCurve>> curves;
    const auto add = [&](double x1, double y1, double x2, double y2, std::uint32_t name) {
        curves.push_back(new MbLineSegment({x1, y1}, {x2, y2}));
        curves.back()->SetCurveName(name);
    };
    // The walls run counter-clockwise around the room, and each reaches 10 beyond the corners. The
    // builder has to cut them where they cross.
    add(-10, 0, 410, 0, 1);
    add(400, -10, 400, 310, 1);
    add(410, 300, -10, 300, 1);
    add(0, 310, 0, -10, 1);
    add(0, 150, 50, 150, 1);
    const SPtr<MbContour> column = rectangle(100, 100, 120, 120);
    for (const auto& segment : column->GetSegments()) {
        // The copies run the other way round, so the column is clockwise in the list while its own
        // contour is left unchanged.
        curves.push_back(segment->InverseDuplicate());
        curves.back()->SetCurveName(2);
    }
    add(110, 110, 115, 115, 3); // inside the column
    curves.push_back(new MbArc({300, 150}, 20));

    const MpGraph room = EncloseContoursBuilder(curves, {200, 50});
    // The first loop is the outline, and the other two are the column and the round obstacle. The
    // stub and the short line inside the column enclose nothing and add no loop.
    ASSERT_EQ(room.GetLoopsCount(), 3u);
    EXPECT_NEAR(room.GetLoop(0).GetContour()->GetArea(), 400 * 300, 1e-6);
    EXPECT_EQ(room.GetLoop(0).GetContour()->GetSegmentsCount(), 4u);
    double holes = 0;
    for (size_t i = 1; i < 3; ++i)
        holes += room.GetLoop(i).GetContour()->GetArea();
    // Holes run clockwise and so have negative areas: 20 * 20 for the column and 20² * pi for the
    // circle.
    EXPECT_NEAR(holes, -400 - 400 * pi, 1e-6);
    for (size_t i = 0; i < room.GetLoop(0).GetEdgesCount(); ++i)
        EXPECT_TRUE(room.GetLoop(0).GetEdge(i).sameSense);

    // From inside the column its sides are the outline of the room. The loop runs
    // counter-clockwise with a positive area, against the direction of the curves it is made of.
    const MpGraph inside = EncloseContoursBuilder(curves, {105, 115});
    ASSERT_EQ(inside.GetLoopsCount(), 1u);
    EXPECT_NEAR(inside.GetLoop(0).GetContour()->GetArea(), 400, 1e-6);
    EXPECT_EQ(inside.GetLoop(0).GetContour()->GetSegment(0)->GetCurveName(), 2u);
    EXPECT_FALSE(inside.GetLoop(0).GetEdge(0).sameSense); // the obstacle runs the other way

    // A point that nothing encloses gives a graph without loops, not an error, and so does an
    // empty list.
    EXPECT_EQ(EncloseContoursBuilder(curves, {500, 50}).GetLoopsCount(), 0u);
    EXPECT_EQ(EncloseContoursBuilder({}, {500, 50}).GetLoopsCount(), 0u);
}

TEST(EncloseContoursBuilder, ClosesGapsWithinTheTolerance)
{
    // The ends miss each other by 0.5 at both ends of the arc, and by about 0.7 at the lower left,
    // where (0, 0) faces (0.5, 0.5).
    const std::vector<SPtr<MbCurve>> curves{
        new MbLineSegment({0, 0}, {400, 0}), new MbArc({400, 150}, MbCartPoint(400, 0.5), MbCartPoint(400, 299.5), 1),
        new MbLineSegment({400, 300}, {0, 300}), new MbLineSegment({0.5, 300}, {0.5, 0.5})};
    EXPECT_EQ(EncloseContoursBuilder(curves, {200, 50}).GetLoopsCount(), 0u);
    const MpGraph room = EncloseContoursBuilder(curves, {200, 50}, 1);
    ASSERT_EQ(room.GetLoopsCount(), 1u);
    EXPECT_TRUE(room.GetLoop(0).GetContour()->IsClosedContinuousC0());
    // The arc has a radius of 149.5 instead of 150, which can cost about 235, and the strip left
    // of x = 0.5 another 150. The allowance of 600 covers both.
    EXPECT_NEAR(room.GetLoop(0).GetContour()->GetArea(), 400 * 300 + pi * 150 * 150 / 2, 600);
}
