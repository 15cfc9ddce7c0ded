/*
 * Checks contour offsetting against plain distance measurements instead of stored outlines.
 * Hand-made awkward shapes and random stars are offset by random distances, and sample points are
 * then tested for being inside the result exactly when their distance to the source contour says
 * so. Corners that may be filled out beyond the distance are left out of the comparison. A
 * separate test covers an open contour, whose result is known exactly.
 */
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"

#include <gtest/gtest.h>

#include <numbers>
#include <random>

using std::numbers::pi;

namespace {

// The fixed seed repeats the same sequence on each run. All random values here come from this one
// generator, so an added or removed draw changes every case after it.
std::mt19937 random_(7);

double pick(double from, double to)
{
    return std::uniform_real_distribution(from, to)(random_);
}

// Corners all round the origin; every third side or so is an arc that bulges in or out.
SPtr<MbContour> star()
{
    std::vector<MbCartPoint> corners;
    const int count = int(pick(3, 12));
    // The random part stays below 0.8 of a step, so the corners keep their order around the
    // origin. With 4 corners, corner 1 lies between 90 and 162 degrees, and corner 2 starts at
    // 180.
    for (int i = 0; i < count; ++i)
        corners.push_back(MbCartPoint() + MbDirection(2 * pi * (i + pick(0, 0.8)) / count) * pick(5, 60));
    SPtr<MbContour> result = new MbContour;
    for (int i = 0; i < count; ++i) {
        const MbCartPoint a = corners[i], b = corners[(i + 1) % count];
        // The sign picks the side of the centre and the sense of the arc together. A larger size
        // moves the centre away from the chord and flattens the arc.
        const double bulge = pick(0.3, 3) * (pick(-1, 1) > 0 ? 1 : -1);
        if (pick(0, 3) < 1)
            result->AddSegment(new MbArc((a + b) * 0.5 + (b - a).Perpendicular() * bulge, a, b, bulge > 0 ? 1 : -1));
        else
            result->AddSegment(new MbLineSegment(a, b));
    }
    return result;
}

// A corner that opens to the side of the offset may be filled out farther than the distance.
bool isAtOpenCorner(const MbContour& contour, const MbCartPoint& p, double distance)
{
    const size_t count = contour.GetSegmentsCount();
    for (size_t i = 0; i < count; ++i) {
        const MbCurve &before = *contour.GetSegment(i), &after = *contour.GetSegment((i + 1) % count);
        // The operator | is the cross product and * the dot product. A positive distance goes to
        // the left, so a left turn such as (1, 0) to (0, 1), with cross product 1, closes on that
        // side and is skipped.
        const MbVector in = before.GetLimitTangent(2), out = after.GetLimitTangent(1), away = p - before.GetEndPoint();
        if ((in | out) * distance > 1e-6)
            continue;
        // Beside an arc, a plain radius of 7 distances is left out. Between lines the exact mitre
        // is tested: past the end of one, before the start of the other, and within the distance
        // of both lines. For a right turn from (1, 0) to (0, -1) and distance 10, the point (9, 9)
        // off the corner gives 0.9 for both lines and counts, though it is 12.7 away.
        if (!before.IsStraight() || !after.IsStraight()) {
            if (away.Length() < 7 * std::abs(distance))
                return true;
        } else if (away * in > -1e-3 && away * out < 1e-3 && (in | away) / distance < 1.001 &&
                   (out | away) / distance < 1.001) {
            return true;
        }
    }
    return false;
}

// What lies within the distance of a contour is added to the area inside, or taken from it.
void expectAgreesWithDistances(const MbContour& contour, double distance)
{
    const auto result = OffsetContour(contour, distance);
    MbRect rect = contour.GetGabarit();
    rect.Enlarge(std::abs(distance));
    for (int i = 0; i < 50; ++i) {
        // Anywhere, or near the new outline.
        const MbCurve& side = *contour.GetSegment(i % contour.GetSegmentsCount());
        const double t = pick(side.GetTMin(), side.GetTMax());
        const MbCartPoint p = i % 2 ? side.PointOn(t) + side.Normal(t) * (distance * pick(0.97, 1.03))
                                    : MbCartPoint(pick(rect.left, rect.right), pick(rect.bottom, rect.top));
        const double away = contour.DistanceToPoint(p);
        // On the old or the new outline, rounding would decide between inside and outside, so such
        // points say nothing.
        if (std::abs(away - std::abs(distance)) < 1e-4 || away < 1e-4)
            continue;
        // Left is the inner side of a counter-clockwise contour, so it grows with a negative
        // distance and a clockwise one with a positive distance.
        const bool swept = away < std::abs(distance), grows = distance * contour.GetSense() < 0;
        if (!swept && isAtOpenCorner(contour, p, distance))
            continue;
        // Swept points on both sides of the old outline end up inside when growing and outside
        // when shrinking. The others stay as they were.
        const bool isInside = swept ? grows : contour.PointLocation(p) == loc_InItem;
        // Parts that run like the source count 1 and holes, which run the other way, count -1. A
        // point in a hole gives 1 - 1 = 0, and overlapping parts would give 2 and fail.
        int turns = 0;
        for (const auto& part : result)
            turns += part->PointLocation(p) == loc_InItem ? part->GetSense() * contour.GetSense() : 0;
        // A failed ASSERT leaves just this function; the caller goes on with its next distance or
        // shape.
        ASSERT_EQ(turns, int(isInside)) << "at " << p.x << ' ' << p.y << ", offset by " << distance;
    }
}

// Adds the straight side from the last end back to the start, so the shapes below can leave it
// out.
SPtr<MbContour> closed(std::vector<SPtr<MbCurve>> segments)
{
    SPtr<MbContour> result = new MbContour(std::move(segments));
    result->CloseByLineSeg();
    return result;
}

} // namespace

TEST(ContourOffset, AgreesWithDistances)
{
    const auto line = [](double x1, double y1, double x2, double y2) -> SPtr<MbCurve> {
        return new MbLineSegment({x1, y1}, {x2, y2});
    };
    const auto arc = [](const MbCartPoint& from, const MbCartPoint& to, double bulge) -> SPtr<MbCurve> {
        return new MbArc((from + to) * 0.5 + (to - from).Perpendicular() * bulge, from, to, bulge > 0 ? 1 : -1);
    };
    // Puts (-mouth, -10) on the pocket's circle of radius 15 about the origin: 125 + 100 = 225.
    // The gap between the two ends of the arc is then about 1.67 wide.
    const double mouth = std::sqrt(125);
    const struct
    {
        const char* what;
        SPtr<MbContour> contour;
    } shapes[] = {
        {"two cusps", closed({line(10, 10, 0, 10), line(0, 10, 0, 0), new MbArc({10, 0}, {0, 0}, {10, 10}, -1)})},
        {"a round pocket with a narrow mouth",
         closed({line(-40, -10, -mouth, -10), new MbArc({}, {-mouth, -10}, {-10, -mouth}, -1),
                 line(-10, -mouth, -10, -40), line(-10, -40, 40, -40), line(40, -40, 40, 40), line(40, 40, -40, 40)})},
        {"a disk with a notch",
         closed({line(-7, 24, 0, 23), line(0, 23, 7, 24), new MbArc({}, {7, 24}, {-7, 24}, -1)})},
        {"a short side between a hollow and a bulge",
         closed({line(-3.7, -14.4, -3.7, -3.8), arc({-3.7, -3.8}, {-1.4, 5.7}, 2.5), line(-1.4, 5.7, 3.5, 6),
                 arc({3.5, 6}, {1.2, 37.1}, -0.42), line(1.2, 37.1, 60, 37), line(60, 37, 60, -40),
                 line(60, -40, -4, -40)})},
        {"a key", closed({new MbArc({}, {6, -8}, {-6, -8}, 1), line(-6, -8, -6, -30), line(-6, -30, 6, -30)})},
    };
    for (const auto& shape : shapes)
        for (int i = 0; i < 100; ++i) {
            SCOPED_TRACE(shape.what);
            expectAgreesWithDistances(*shape.contour, pick(-20, 20));
        }
    for (int i = 0; i < 3000; ++i) {
        SCOPED_TRACE(i);
        const SPtr<MbContour> contour = star();
        // A contour that crosses itself has no clear inside to compare with, so it is passed over.
        if (!contour->IsSelfIntersect())
            expectAgreesWithDistances(*contour, pick(-30, 30));
    }
}

TEST(ContourOffset, KeepsOpenContoursAtADistance)
{
    // The first side is shorter than the distance.
    const MbCartPoint corners[] = {{0, 0}, {10, 0}, {10, 60}};
    // The side x = 10 moves left to x = -10. Its part nearer than 20 to the start (0, 0) has to
    // go, which leaves it beginning at y = sqrt(300), as 100 + 300 = 20 squared. Nothing is left
    // of the short first side.
    const auto result = OffsetContour(*MbContour::Polyline(corners, false), 20);
    ASSERT_EQ(result.size(), 1u);
    EXPECT_TRUE(result[0]->GetStartPoint() == MbCartPoint(-10, std::sqrt(300)));
    EXPECT_TRUE(result[0]->GetEndPoint() == MbCartPoint(-10, 60));
    EXPECT_TRUE(result[0]->IsStraight());
}
