/*
 * Checks profile and plate outlines from independent sides: area against plates added up by hand
 * and against tabulated sections, the box and its centre, and points that lie inside a shape but
 * outside its mirror image. Area and box alone can't tell a shape from its reflection, which is
 * what the point test adds. Hollow shapes come as regions with an inner contour, and dimensions
 * that give no shape must yield an empty result.
 */
#include "aecmath/Profiles.h"

#include "kernel/Region.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aecmath;
using std::numbers::pi;

namespace {

// What rounding takes off a right corner, or adds to an inner one.
double corner(double radius)
{
    // A square on the radius less the quarter circle in it: for 20 that is 400 - 314.16 = 85.84.
    return radius * radius * (1 - pi / 4);
}

constexpr double slope = 0.1; // of flanges, as a tangent
const double angle = std::atan(slope);

} // namespace

TEST(Profiles, HaveTheAreaAndTheBoxOfTheirDimensions)
{
    const struct
    {
        const char* name;
        // Several creators take the height first: an L of {200, 100, ...} is 100 wide and 200
        // high. The Z is as wide as both flanges less the web they share, 2 * 80 - 10 = 150.
        SPtr<MbContour> contour;
        double area, width, height;
    } cases[] = {
        {"rectangle", createRectangleShapeContour({300, 200}), 300 * 200, 300, 200},
        {"rounded rectangle", createRoundedRectangleShapeContour({300, 200, 20}), 300 * 200 - 4 * corner(20), 300, 200},
        {"all round", createRoundedRectangleShapeContour({200, 200, 100}), pi * 100 * 100, 200, 200},
        {"circle", createEllipseShapeContour({100, 100}), pi * 50 * 50, 100, 100},
        {"ellipse", createEllipseShapeContour({200, 100}), pi * 100 * 50, 200, 100},
        {"I", createIShapeContour({300, 400, 10, 20, 15}), 2 * 300 * 20 + 360 * 10 + 4 * corner(15), 300, 400},
        {"two flanges", createAsymmetricIShapeContour({400, 10, 300, 200, 20, 15, 12, 8}),
         300 * 20 + 200 * 15 + 365 * 10 + 2 * corner(12) + 2 * corner(8), 300, 400},
        {"L", createLShapeContour({200, 100, 10, 12, 5, 0}), 200 * 10 + 90 * 10 + corner(12) - 2 * corner(5), 100, 200},
        {"U", createUShapeContour({200, 80, 8, 11, 10, 5, 0}), 200 * 8 + 2 * 72 * 11 + 2 * corner(10) - 2 * corner(5),
         80, 200},
        // A flange of 60 x 80 whose thickness of 10 is that at x = 0: the mean is that half way from web to edge.
        {"sloped U", createUShapeContour({200, 80, 20, 10, 0, 0, angle}), 200 * 20 + 2 * 60 * (10 - slope * 10), 80,
         200},
        {"T", createTShapeContour({200, 100, 10, 12, 8, 4, 3, 0, 0}),
         100 * 12 + 188 * 10 + 2 * corner(8) - 2 * corner(4) - 2 * corner(3), 100, 200},
        {"sloped T", createTShapeContour({200, 100, 20, 10, 0, 0, 0, 0, angle}), 200 * 20 + 2 * 40 * (10 - slope * 5),
         100, 200},
        {"C", createCShapeContour({200, 80, 4, 20, 5}),
         200 * 4 + 2 * 76 * 4 + 2 * 16 * 4 + 4 * corner(5) - 4 * corner(9), 80, 200},
        {"Z", createZShapeContour({200, 80, 10, 12, 8, 4}), 200 * 10 + 2 * 70 * 12 + 2 * corner(8) - 2 * corner(4), 150,
         200},
        {"trapezium", createTrapeziumShapeContour({300, 200, 300, -50}), 250 * 300, 350, 300},
        {"crane rail A", createCraneRailAShapeContour({100, 200, 0, 60, 30, 34, 30, 80, 8, 11, 15}),
         (8 + 11) * 60 + (11 + 15) * 25 + 30 * 100 + (30 + 34) * 15, 200, 100},
        {"crane rail F", createCraneRailFShapeContour({80, 100, 5, 20, 24, 60, 15, 19}),
         80 * 60 + (20 + 24) * 20 + (15 + 19) * 20 - 2 * corner(5), 100, 80},
        {"triangle", createTriangleShapeContour({300, 200}), 300 * 200 / 2, 300, 200},
        {"one bevel", createOneBevelGussetPlateContour({}), 500 * 400 - 400 * 300 / 2, 500, 400},
        {"two bevels", createTwoBevelGussetPlateContour({}), 300 * 500 - 200 * 150, 300, 500},
        {"four bevels", createFourBevelGussetPlateContour({}), 600 * 500 - 2 * 200 * 150, 600, 500},
    };
    for (const auto& [name, contour, area, width, height] : cases) {
        ASSERT_TRUE(contour) << name;
        EXPECT_NEAR(contour->GetArea(), area, 1e-6 * area) << name;
        EXPECT_TRUE(contour->IsClosedContinuousC0() && !contour->IsSelfIntersect()) << name;
        const MbRect box = contour->GetGabarit();
        EXPECT_NEAR(box.Width(), width, 1e-6) << name;
        EXPECT_NEAR(box.Height(), height, 1e-6) << name;
        // Shapes are centred by their box, not by their centre of gravity, which differs for the L
        // or the T.
        EXPECT_EQ(box.GetCenter(), MbCartPoint()) << name;
    }
}

TEST(Profiles, HaveTheAreasOfSteelTables)
{
    const double two = std::atan(0.02), eight = std::atan(0.08);
    const struct
    {
        const char* name;
        SPtr<MbContour> contour;
        double area; // cm2
    } cases[] = {
        {"HEB 200", createIShapeContour({200, 200, 9, 15, 18}), 78.1},
        {"U 200", createUShapeContour({200, 75, 8.5, 11.5, 11.5, 6, eight}), 32.2},
        {"L 100 x 10", createLShapeContour({100, 100, 10, 12, 6, 0}), 19.2},
        {"T 100", createTShapeContour({100, 100, 11, 11, 11, 5.5, 3, two, two}), 20.9},
        {"Z 200", createZShapeContour({200, 80, 10, 13, 13, 6.5}), 38.7},
    };
    // Contours are in mm, hence the division by 100. Half a percent is 0.39 cm2 for the first row,
    // more than the rounding of the listed values to one decimal.
    for (const auto& [name, contour, area] : cases)
        EXPECT_NEAR(contour->GetArea() / 100, area, 0.005 * area) << name;
}

TEST(Profiles, LookAsTheSchemaDrawsThem)
{
    // Each has a place that it covers, and whose mirror image it doesn't.
    const struct
    {
        const char* name;
        SPtr<MbContour> contour;
        // For the two flanges the lower one is 300 wide and reaches x = 150, the upper one is 200
        // wide and ends at 100, so x = 140 is covered below and free above.
        MbCartPoint covered, free;
    } cases[] = {
        {"two flanges", createAsymmetricIShapeContour({400, 10, 300, 200, 20, 15, 0, 0}), {140, -190}, {140, 190}},
        {"L, its upright leg", createLShapeContour({200, 100, 10, 0, 0, 0}), {-45, 90}, {45, 90}},
        {"L, its lying leg", createLShapeContour({200, 100, 10, 0, 0, 0}), {45, -95}, {45, 95}},
        {"U", createUShapeContour({200, 80, 8, 11, 0, 0, 0}), {-36, 0}, {36, 0}},
        {"T", createTShapeContour({200, 100, 10, 12, 0, 0, 0, 0, 0}), {45, 95}, {45, -95}},
        {"C", createCShapeContour({200, 80, 4, 20, 0}), {-38, 0}, {38, 0}},
        {"Z", createZShapeContour({200, 80, 10, 12, 0, 0}), {70, -95}, {70, 95}},
        {"trapezium", createTrapeziumShapeContour({300, 200, 300, 0}), {-140, 140}, {140, 140}},
        {"crane rail A",
         createCraneRailAShapeContour({95, 200, 10, 100, 45.5, 40, 60, 108, 23, 16.5, 12}),
         {95, -45},
         {95, 45}},
        {"crane rail F", createCraneRailFShapeContour({80, 100, 5, 20, 24, 60, 15, 19}), {45, 22}, {45, -22}},
    };
    for (const auto& [name, contour, covered, free] : cases) {
        EXPECT_EQ(contour->PointLocation(covered), loc_InItem) << name;
        EXPECT_EQ(contour->PointLocation(free), loc_OutOfItem) << name;
    }
}

TEST(Profiles, HollowOnesHaveAHole)
{
    const auto circle = createHollowCircleShapeContour({50, 5});
    // Here 50 is a radius and the wall goes inwards to 45, whereas createEllipseShapeContour takes
    // full widths.
    EXPECT_NEAR(circle->GetArea(), pi * (50 * 50 - 45 * 45), 1e-6);
    const auto box = createHollowRectangleShapeContour({200, 100, 10, 5, 15});
    // The 5 rounds the hole and so gives area back, the 15 rounds the outside and takes it off.
    EXPECT_NEAR(box->GetArea(), 200 * 100 - 180 * 80 + 4 * corner(5) - 4 * corner(15), 1e-6);
    EXPECT_EQ(box->GetContoursCount(), 2);

    // Unless their walls leave no room for one.
    EXPECT_NEAR(createHollowCircleShapeContour({50, 50})->GetArea(), pi * 50 * 50, 1e-6);
    EXPECT_NEAR(createHollowRectangleShapeContour({200, 100, 60, 0, 0})->GetArea(), 200 * 100, 1e-6);
}

TEST(Profiles, SlopedLegsMeetInTheCorner)
{
    // Both legs are 20 thick in their middle and thinner towards their ends.
    const auto contour = createLShapeContour({200, 200, 20, 0, 0, angle});
    const MbCartPoint inner = contour->GetSegment(3)->GetStartPoint();
    EXPECT_NEAR(inner.x, inner.y, 1e-9);
    // The lower leg's inner face is 20 above its bottom at x = 0. Where x = y this gives 1.1 * x =
    // -80, so the corner is near -72.7 and the leg is thicker there than 20.
    EXPECT_NEAR(inner.y, -100 + 20 - slope * inner.x, 1e-9);
    EXPECT_NEAR(contour->GetSegment(1)->GetMetricLength(), 20 - slope * 100, 1e-9);
}

TEST(Profiles, AnswerNothingForWhatIsNoShape)
{
    EXPECT_FALSE(createRectangleShapeContour({0, 100}));
    EXPECT_FALSE(createRoundedRectangleShapeContour({100, 100, 60}));
    // Two flanges of 20 use up the height of 40 and leave nothing for the web.
    EXPECT_FALSE(createIShapeContour({300, 40, 10, 20, 0}));
    EXPECT_FALSE(createCShapeContour({200, 80, 45, 50, 0}));
    EXPECT_FALSE(createHollowCircleShapeContour({50, 0}));
    EXPECT_FALSE(createTwoBevelGussetPlateContour({200, 300, 300, 500}));
    // The tangent of 0.5 is 0.546: from 11 at x = 0 the flange would thin out to nothing near x =
    // 20, well before its edge at x = 40.
    EXPECT_FALSE(createUShapeContour({200, 80, 8, 11, 10, 5, 0.5}));
}
