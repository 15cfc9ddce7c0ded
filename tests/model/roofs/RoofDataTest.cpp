/*
 * Checks the roof that is calculated from an outline whose edges carry slopes. Edges with an angle
 * raise planes, which are cut against each other into faces, and a text names the fault when no
 * roof is possible. Some tests compare known roofs with worked areas, heights and lines; others
 * draw random outlines and check only that the faces close up over them. Helpers turn corner lists
 * into slopes, or turn and round the corners first, so that the same expectations can be put to
 * inexact input.
 */
#include "model/roofs/RoofData.h"

#include "base/Exceptions.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"
#include "model/roofs/RoofOverhangAlgorithm.h"

#include <random>

using namespace aec;
using namespace aec::drawing;

namespace {

// The three values are the angle in degrees, the overhang and the height of the eave. An edge
// without an angle is a gable.
constexpr SlopeInfo c_gable{std::nullopt, 0, std::nullopt};

std::vector<Slope> makeSlopes(const std::vector<MbCartPoint>& corners, const std::vector<SlopeInfo>& infos)
{
    std::vector<Slope> slopes;
    // The infos repeat round the outline, so one serves every edge and two alternate between the
    // long and short sides of an oblong.
    for (std::size_t i = 0; i < corners.size(); ++i)
        slopes.emplace_back(infos[i % infos.size()], new MbLineSegment(corners[i], corners[(i + 1) % corners.size()]),
                            i);
    return slopes;
}

double getArea(const CRoofData& roof)
{
    double area = 0;
    // A face's contour lies in its own tilted plane, so this is the area of the slope and not of
    // its plan: 10000 by 4000 under 45 degrees gives 40,000,000 times the root of 2, or
    // 56,568,542.
    for (const auto& face : roof.faces)
        area += face->GetContours().front()->GetArea();
    return area;
}

std::size_t countCorners(const CRoofData& roof)
{
    std::size_t count = 0;
    for (const auto& face : roof.faces)
        count += face->GetContours().front()->GetSegmentsCount();
    return count;
}

bool hasLine(const CRoofData& roof, const MbCartPoint& a, const MbCartPoint& b)
{
    return std::any_of(roof.planLines.begin(), roof.planLines.end(), [&](const SPtr<const MbCurve>& line) {
        return (line->GetStartPoint() == a && line->GetEndPoint() == b) ||
               (line->GetStartPoint() == b && line->GetEndPoint() == a);
    });
}

// As a program leaves a turned house that rounds its corners.
std::vector<MbCartPoint> turnOnGrid(std::vector<MbCartPoint> corners, double grid)
{
    // After a turn by 0.7 radians each coordinate goes to the nearest multiple of grid, which may
    // move it by half of that. Edges that were parallel or in one line are then so only roughly.
    // The grid must not be 0, as it divides.
    for (MbCartPoint& corner : corners) {
        corner.Rotate({}, MbDirection(0.7));
        corner = {std::round(corner.x / grid) * grid, std::round(corner.y / grid) * grid};
    }
    return corners;
}

const std::vector<MbCartPoint> c_oblong{{0, 0}, {10000, 0}, {10000, 4000}, {0, 4000}};
const std::vector<MbCartPoint> c_angle{{0, 0}, {10000, 0}, {10000, 4000}, {6000, 4000}, {6000, 10000}, {0, 10000}};

} // namespace

TEST(RoofData, CoversOutlinesOfAllKinds)
{
    using Outline = std::vector<MbCartPoint>;
    using Slopes = std::vector<SlopeInfo>;
    using Ridge = std::pair<MbCartPoint, MbCartPoint>;
    const SlopeInfo eave{45, 0, 0}, higher{45, 0, 1000}, wideEave{45, 500, 0}, wideGable{std::nullopt, 300, {}};
    const Outline square{{0, 0}, {4000, 0}, {4000, 4000}, {0, 4000}};
    const Outline divided{{0, 0}, {3000, 0}, {10000, 0}, {10000, 4000}, {0, 4000}};
    const struct
    {
        const char* name;
        Outline corners;
        Slopes slopes;
        // Four eaves make 9 lines: the eaves, four hips and a ridge. In the tent the ridge shrinks
        // to a point and 8 are left. A gable's edge counts as one line although the ridge ends on
        // it, so the gabled house has 2 eaves, 2 gable edges and a ridge. The corner cut off by
        // 0.3 each way leaves an edge only 0.42 long, which gets no face: 4, not 5.
        std::size_t faces, lines;
        // Overhangs count: the gabled house covers 10000 + 2 * 300 by 4000 + 2 * 500, which is
        // 53,000,000 in plan and 74,953,319 along the slope.
        double area;
        MbRect1D heights;
        // An eave that starts higher gets to the ridge sooner: the high side begins at 1000 and
        // reaches 2000 after 1000 more, so its ridge ends at x = 9000 and not at 8000.
        Ridge ridge;
    } cases[] = {
        {"hipped", c_oblong, {eave}, 4, 9, 56'568'542, {0, 2000}, {{2000, 2000}, {8000, 2000}}},
        {"gabled", c_oblong, {wideEave, wideGable}, 2, 5, 74'953'319, {-500, 2000}, {{-300, 2000}, {10300, 2000}}},
        {"tent", square, {eave}, 4, 8, 22'627'417, {0, 2000}, {{0, 0}, {2000, 2000}}},
        {"angle", c_angle, {eave}, 6, 15, 107'480'231, {0, 3000}, {{4000, 2000}, {8000, 2000}}},
        {"its wing", c_angle, {eave}, 6, 15, 107'480'231, {0, 3000}, {{3000, 3000}, {3000, 7000}}},
        {"its wing lower",
         c_angle,
         {higher, higher, higher, eave, eave, higher},
         6,
         15,
         107'480'231,
         {0, 3500},
         {{2500, 2500}, {2500, 6500}}},
        {"lean-to", c_oblong, {eave, c_gable, c_gable, c_gable}, 1, 4, 56'568'542, {0, 4000}, {{0, 0}, {10000, 0}}},
        {"corner",
         {{0, 0}, {9000, 0}, {1000, 4000}},
         {eave, c_gable, c_gable},
         1,
         3,
         25'455'844,
         {0, 4000},
         {{0, 0}, {9000, 0}}},
        {"eave beside a gable",
         divided,
         {eave, c_gable, eave, eave, eave},
         4,
         10,
         56'568'542,
         {0, 2000},
         {{2000, 2000}, {8000, 2000}}},
        {"gable beside an eave",
         divided,
         {c_gable, eave, eave, eave, eave},
         4,
         10,
         56'568'542,
         {0, 2000},
         {{2000, 2000}, {8000, 2000}}},
        {"eave in two", divided, {eave}, 5, 11, 56'568'542, {0, 2000}, {{2000, 2000}, {3000, 2000}}},
        {"high side", c_oblong, {eave, higher, eave, eave}, 4, 9, 56'568'542, {0, 2000}, {{2000, 2000}, {9000, 2000}}},
        {"wing of other slopes",
         {{5000, 3000},
          {11000, 3000},
          {11000, 8000},
          {9000, 8000},
          {9000, 11000},
          {6000, 11000},
          {6000, 8000},
          {5000, 8000}},
         {eave, {60, 0, 0}, {55, 0, 0}, {25, 0, 300}, {20, 0, 0}, {60, 0, 0}, {60, 0, 0}, {30, 0, 0}},
         8,
         21,
         53'035'811,
         {0, 1500 * std::numbers::sqrt3},
         {{6000, 8000}, {6500, 7500}}},
        {"corner house",
         {{2000, 7000},
          {6000, 7000},
          {6000, 5000},
          {7000, 5000},
          {7000, 4000},
          {11000, 4000},
          {11000, 11000},
          {6000, 11000},
          {6000, 9000},
          {2000, 9000}},
         {eave},
         10,
         25,
         42'000'000 * std::numbers::sqrt2,
         {0, 2500},
         {{3000, 8000}, {7000, 8000}}},
        {"eaves in line beside a wing",
         {{0, 0}, {1000, 0}, {1000, -3000}, {5000, -3000}, {5000, 0}, {6000, 0}, {6000, 6000}, {0, 6000}},
         {{30, 0, 0}, eave, eave, {60, 0, 0}, {60, 0, 0}, eave, eave, eave},
         8,
         21,
         69'295'700,
         {0, 2500},
         {{3500, -500}, {3500, 3500}}},
        {"short eave with a wide overhang",
         {{0, 0}, {9000, 0}, {9000, 3000}, {10000, 3000}, {10000, 9000}, {0, 9000}},
         {wideEave, {15, 500, 0}, wideEave, wideEave, wideEave, wideEave},
         6,
         15,
         142'601'224,
         {-500, 3000},
         {{3000, 6000}, {7000, 6000}}},
        {"corner cut off by a hair",
         {{0, 0}, {9999.7, 0}, {10000, 0.3}, {10000, 4000}, {0, 4000}},
         {eave},
         4,
         9,
         56'568'542,
         {0, 2000},
         {{2000, 2000}, {8000, 2000}}},
        {"flat", c_oblong, {wideGable}, 1, 0, 10600. * 4600, {0, 0}, {}},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        std::vector<Slope> slopes = makeSlopes(test.corners, test.slopes);
        const CRoofData roof = calculateRoofData(slopes);
        ASSERT_EQ(roof.fault, L"");
        EXPECT_EQ(roof.faces.size(), test.faces);
        EXPECT_EQ(roof.planLines.size(), test.lines);
        EXPECT_NEAR(getArea(roof), test.area, 1);
        EXPECT_NEAR(roof.getZRange().min, test.heights.min, 1e-6);
        EXPECT_NEAR(roof.getZRange().max, test.heights.max, 1e-6);
        EXPECT_EQ(hasLine(roof, test.ridge.first, test.ridge.second), test.lines > 0);

        // The same when the outline runs clockwise.
        std::reverse(slopes.begin(), slopes.end());
        // Reversing the list alone would leave curves that no longer join end to start, so each
        // one is turned round as well.
        for (Slope& slope : slopes)
            slope.curve = slope.curve->InverseDuplicate();
        EXPECT_NEAR(getArea(calculateRoofData(slopes)), test.area, 1);

        // And when the house is turned.
        for (const double grid : {1., 1e-3, 1e-5}) {
            const CRoofData turned = calculateRoofData(makeSlopes(turnOnGrid(test.corners, grid), test.slopes));
            EXPECT_EQ(turned.fault, L"") << grid;
            EXPECT_NEAR(getArea(turned) / test.area, 1, 1e-3) << grid;
            // Rounding to whole units can really part lines that met in one point, so the corners
            // are compared for the finer grids only.
            if (grid < 1) {
                EXPECT_EQ(countCorners(turned), countCorners(roof)) << grid; // no slivers
            }
        }
    }
}

TEST(RoofData, MeetsOverTheMiddleOfACircle)
{
    const MbCartPoint left(-3000, 0), right(3000, 0);
    const std::vector<Slope> halves{{{}, new MbArc({}, right, left, 1), 0}, {{}, new MbArc({}, left, right, 1), 1}};
    const std::vector<Slope> whole{{{}, new MbArc(3000), 0}};
    for (const auto& [slopes, faces] : {std::pair(halves, 40), std::pair(whole, 19)}) {
        const CRoofData roof = calculateRoofData(slopes);
        ASSERT_EQ(roof.fault, L"");
        // Arcs are cut into pieces that get a slope and a face each, so the roof has more slopes
        // than were passed in.
        EXPECT_EQ(roof.slopes.size(), faces);
        EXPECT_EQ(roof.faces.size(), faces);
        // This is 3000 times the tangent of 30 degrees, so the pieces must keep the full radius
        // from the middle. Forty chords between points of the circle would come within 2990.8 of
        // it and peak at 1726.7.
        EXPECT_NEAR(roof.getZRange().max, 1732.05, 0.01);
    }
}

// Arcs that run on from straight eaves, over a house that was turned.
TEST(RoofData, MeetsOverRoundEnds)
{
    const SlopeInfo eave{45, 300, 0};
    for (double length = 1000; length < 6000; length += 250) {
        const double radius = 2000 + length / 2;
        const std::vector<MbCartPoint> drawn{{0, 0}, {length, 0}, {length, 2 * radius}, {0, 2 * radius}};
        std::vector<double> areas;
        for (const double grid : {0., 1., 1e-2, 1e-4}) {
            const std::vector<MbCartPoint> corners = grid > 0 ? turnOnGrid(drawn, grid) : drawn;
            // The centre is taken anew as the middle of the two corners, so both lie at one
            // distance from it even after rounding.
            const auto makeEnd = [](const MbCartPoint& from, const MbCartPoint& to) {
                return new MbArc(from + (to - from) * 0.5, from, to, 1);
            };
            const CRoofData roof = calculateRoofData({{eave, new MbLineSegment(corners[0], corners[1]), 0},
                                                      {eave, makeEnd(corners[1], corners[2]), 1},
                                                      {eave, new MbLineSegment(corners[2], corners[3]), 2},
                                                      {eave, makeEnd(corners[3], corners[0]), 3}});
            EXPECT_EQ(roof.fault, L"") << length << " " << grid;
            areas.push_back(getArea(roof));
            EXPECT_NEAR(areas.back() / areas.front(), 1, 1e-3) << length << " " << grid;
        }
    }
}

// Square to its slopes the slab is 200 thick: 230.9 high over 30 degrees, 400 over 60.
TEST(RoofData, HasItsSteepEavesFurtherInForOneThickness)
{
    const SlopeInfo gentle{30, 500, 0}, steep{60, 0, 0};
    const std::vector<Slope> slopes = makeSlopes(c_oblong, {gentle, steep, gentle, c_gable});
    const std::vector<Slope> aligned = alignSlopeThickness(slopes, 200);
    ASSERT_EQ(aligned.size(), 4u);
    // The slab takes the smaller upright thickness, 230.9, so the steep eave has 169.1 too much
    // and moves in by 169.1 / tan 60 = 97.6. The gentle eaves and the gable stay where they are.
    const double inwards = (400 - 200 / std::cos(std::numbers::pi / 6)) / std::tan(std::numbers::pi / 3);
    const MbCartPoint corners[] = {{0, 0}, {10000 - inwards, 0}, {10000 - inwards, 4000}, {0, 4000}};
    for (std::size_t i = 0; i < 4; ++i) {
        EXPECT_TRUE(findSlope(aligned, i).curve->GetStartPoint().IsSame(corners[i], 1e-6)) << i;
        EXPECT_EQ(static_cast<const SlopeInfo&>(aligned[i]), slopes[i]);
    }
    EXPECT_THROW(findSlope(aligned, 4), InvalidArgException);
    // With a thickness a hundred times as large, both steep ends would move in by 9761, which uses
    // up the length of 10000.
    EXPECT_THROW(alignSlopeThickness(makeSlopes(c_oblong, {gentle, steep}), 20000), MathException);
}

TEST(RoofData, SaysWhyThereIsNoRoof)
{
    const SlopeInfo eave{45, 0, 0};
    const struct
    {
        std::vector<MbCartPoint> corners;
        std::vector<SlopeInfo> slopes;
        // The texts count edges from 0. An eave at 3000 on the oblong gets no face because the
        // planes of the long sides end at 2000, below its start. Two overhangs of 600 don't fit
        // into a notch 1000 wide, and the edge named is the one at its bottom.
        const wchar_t* fault;
    } cases[] = {
        {c_oblong, {eave, eave, {0, 0, 0}, eave}, L"Edge 2 of its outline doesn't rise."},
        {c_oblong, {eave, eave, {90, 0, 0}, eave}, L"Edge 2 of its outline doesn't rise."},
        {{{0, 0}, {9000, 0}, {0, 4000}, {9000, 4000}}, {eave}, L"Its outline isn't closed, or crosses itself."},
        {{{0, 0}, {9000, 0}}, {eave}, L"Its outline isn't closed, or crosses itself."},
        {c_angle,
         {eave, eave, eave, c_gable, eave, eave},
         L"An eave and a gable meet in an inner corner, after edge 2 of its outline."},
        {{{0, 0}, {3000, 0}, {10000, 0}, {10000, 4000}, {0, 4000}},
         {eave, {45, 0, 500}, eave, eave, eave},
         L"Eaves of two heights meet in one line, after edge 0 of its outline."},
        {{{0, 0}, {3000, 0}, {10000, 0}, {10000, 4000}, {0, 4000}},
         {eave, {30, 0, 0}, eave, eave, eave},
         L"Eaves of two slopes meet in one line, after edge 0 of its outline."},
        {c_oblong, {eave, {45, 0, 3000}, eave, eave}, L"No face is left over edge 1 of its outline."},
        {{{0, 0}, {10000, 0}, {10000, 5000}, {9000, 5000}, {9000, 4000}, {8000, 4000}, {8000, 5000}, {0, 5000}},
         {{45, 600, 0}},
         L"Its overhangs are too wide for edge 4 of its outline."},
    };
    for (const auto& test : cases) {
        const CRoofData roof = calculateRoofData(makeSlopes(test.corners, test.slopes));
        EXPECT_FALSE(roof.isValid());
        EXPECT_EQ(roof.fault, test.fault);
        EXPECT_TRUE(roof.faces.empty());
        // Corners on whole units are up to half a unit off in each direction, so the check for
        // eaves in one line needs a tolerance to give the same text.
        EXPECT_EQ(calculateRoofData(makeSlopes(turnOnGrid(test.corners, 1), test.slopes)).fault, test.fault);
    }
}

namespace {

// Every edge of a face is that of a neighbour at the same height, or lies on the outline.
void expectClosed(const CRoofData& roof)
{
    struct Edge
    {
        MbCartPoint3D from, to;
    };
    std::vector<Edge> open;
    double area = 0;
    for (const auto& face : roof.faces) {
        const SPtr<MbContour> boundary = face->GetContours().front();
        for (std::size_t i = 0; i < boundary->GetSegmentsCount(); ++i) {
            const Edge edge{face->PointOn(boundary->GetSegment(i)->GetStartPoint()),
                            face->PointOn(boundary->GetSegment(i)->GetEndPoint())};
            // This is the edge's share of the area in plan. Two neighbours walk their common edge
            // in opposite ways, so their shares cancel and the sum comes to the area inside the
            // outline; a hole or an overlap would change it. The boundaries have to run
            // counterclockwise for that.
            area += (edge.from.x * edge.to.y - edge.from.y * edge.to.x) / 2;
            // Because a neighbour runs the other way, its end is compared with this start. The
            // comparison is in space, so a step in height between two faces leaves both edges
            // open.
            const auto other = std::find_if(open.begin(), open.end(), [&](const Edge& known) {
                return edge.from.IsSame(known.to, 1e-4) && edge.to.IsSame(known.from, 1e-4);
            });
            if (other == open.end())
                open.push_back(edge);
            else
                open.erase(other);
        }
    }
    EXPECT_NEAR(area, roof.outline->GetArea(), 1);
    // The middle is tested because an edge across the roof can have both ends on the outline and
    // still lie inside.
    for (const auto& [from, to] : open)
        EXPECT_LE(roof.outline->DistanceToPoint({(from.x + to.x) / 2, (from.y + to.y) / 2}), 1e-4);
}

class Chance
{
public:
    // The standard fixes the sequence of this engine but leaves the results of its distributions
    // to the library, so the numbers are scaled by hand. The divisor is the engine's greatest
    // value, which lets the result reach both ends of the range.
    double between(double from, double to) { return from + (to - from) * double(m_engine()) / 4294967295.; }
    int upTo(int last) { return int(m_engine() % std::uint32_t(last + 1)); }

private:
    std::mt19937 m_engine{20};
};

// Corners at random distances around a point.
std::vector<MbCartPoint> drawStar(Chance& chance)
{
    std::vector<MbCartPoint> corners;
    const int count = 3 + chance.upTo(30);
    // Corner i lies between i and i + 0.9 steps round the point, so the angles keep rising. From
    // four corners on no gap reaches half a turn (1.9 / 4 of 360 is 171 degrees), so the edges
    // can't cross, and those of a triangle can't anyway.
    for (int i = 0; i < count; ++i)
        corners.push_back(MbCartPoint() + MbDirection(2 * std::numbers::pi * (i + chance.between(0, 0.9)) / count) *
                                              chance.between(2000, 15000));
    return corners;
}

// Towers a metre wide side by side, perhaps turned: many corners of their roof meet at once.
std::vector<MbCartPoint> drawSkyline(Chance& chance)
{
    const int count = 2 + chance.upTo(12);
    std::vector<MbCartPoint> corners{{0, 0}, {1000. * count, 0}};
    for (int i = count, height = 0; i > 0; --i) {
        // The step is 1 to 4 in a cycle of 5, so it can't come back to the same height: from 3, a
        // draw of 2 gives 6 % 5 = 1. Equal neighbours would put two eaves in one line, which is a
        // fault when their slopes differ.
        height = (height + 1 + chance.upTo(3)) % 5; // another one than before
        corners.emplace_back(1000. * i, 1000. * (height + 1));
        corners.emplace_back(1000. * (i - 1), 1000. * (height + 1));
    }
    const MbDirection turn(chance.upTo(1) * chance.between(0, 3));
    for (MbCartPoint& corner : corners)
        corner.Rotate({}, turn);
    return corners;
}

} // namespace

TEST(RoofData, ClosesOverAnyOutline)
{
    Chance chance;
    for (int i = 0; i < 400; ++i) {
        SCOPED_TRACE(i);
        // Together with the parity of i this makes four kinds of 100 rounds each: skylines and
        // stars, with one slope or with mixed ones. All draw from one Chance, so a failing round
        // can't be repeated without those before it.
        const bool isMixed = i % 4 >= 2;
        std::vector<Slope> slopes = makeSlopes(i % 2 ? drawStar(chance) : drawSkyline(chance), {{35, 0, 0}});
        // The remainder is taken after the product, so the mixed angles go from 15 to 70 in steps
        // of 5 and start again at edge 12.
        for (Slope& slope : slopes)
            if (isMixed)
                slope.oAngle = 15 + 5 * slope.index % 60;
        const CRoofData roof = calculateRoofData(slopes);
        ASSERT_EQ(roof.fault, L"");
        ASSERT_EQ(roof.faces.size(), slopes.size());
        expectClosed(roof);
    }
}

// The eaves meet those of the bay farther out, where its first pieces no longer reach.
TEST(RoofData, ClosesOverRoundBays)
{
    const SlopeInfo eave{35, 500, 0};
    for (const double radius : {600., 1000., 3000.}) {
        SCOPED_TRACE(radius);
        const MbCartPoint left(5000 - radius, 0), right(5000 + radius, 0);
        std::vector<Slope> slopes = makeSlopes({{0, 0}, left, right, {10000, 0}, {10000, 8000}, {0, 8000}}, {eave});
        slopes[1].curve = new MbArc({5000, 0}, left, right, 1);
        const CRoofData roof = calculateRoofData(slopes);
        ASSERT_EQ(roof.fault, L"");
        expectClosed(roof);
        EXPECT_NEAR(roof.outline->GetGabarit().bottom, -radius - 500, 20);
    }
}

TEST(RoofData, ClosesWhereHipsMeetOnTheEaves)
{
    const SlopeInfo flat{30, 500, 0}, steep{60, 500, 0};
    const std::vector<MbCartPoint> corners{{0, 0}, {1000, 0}, {1000, 9000}, {-5000, 9000}, {-5000, -5000}, {0, -5000}};
    // The overhanging eaves of edges 0 and 1 cross at (1500, -500), at a height of -866. The plane
    // of edge 5, which is 1500 away under 30 degrees, is at -866 there too, so a valley ends
    // exactly where a hip begins.
    const CRoofData roof = calculateRoofData(makeSlopes(corners, {steep, steep, flat, flat, flat, flat}));
    ASSERT_EQ(roof.fault, L"");
    expectClosed(roof);
}

// The planes over a stair of three eaves, each flatter than the one before, come into one line at a height of 2000.
TEST(RoofData, ClosesWhereThreePlanesMeetInOneLine)
{
    const auto rise = [](double tangent) { return SlopeInfo{std::atan(tangent) * 180 / std::numbers::pi, 0, 0}; };
    const std::vector<MbCartPoint> corners{{0, 0},        {4000, 0},      {4000, -1000}, {8000, -1000},
                                           {8000, -3000}, {16000, -3000}, {16000, 9000}, {0, 9000}};
    // At y = 1000 the planes of edges 0, 2 and 4 stand at 2 * 1000, 1 * 2000 and 0.5 * 4000.
    const CRoofData roof = calculateRoofData(
        makeSlopes(corners, {rise(2), rise(1), rise(1), rise(1), rise(0.5), rise(1), rise(1), rise(1)}));
    ASSERT_EQ(roof.fault, L"");
    expectClosed(roof);
}
