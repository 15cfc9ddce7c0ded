/*
 * Checks where axes and sections appear as upright lines on section, facade and projection views.
 * The fixture builds the objects from plan points and turns the resulting curves into a short
 * string, so each table row can state its expected lines as text. On sections and facades a line's
 * x is its place along the view and its y is a height taken from the box.
 */
#include "model/annotation/AxesAndSectionsOnViews.h"

#include "aecmath/Views.h"
#include "kernel/Contour.h"
#include "model/TestAttributes.h"
#include "model/annotation/EmbeddedShapes.h"
#include "model/annotation/WorkplaneShapes.h"

#include <gtest/gtest.h>

#include <numbers>
#include <sstream>

using namespace aec;
using namespace aec::drawing;

namespace {

using Points = std::vector<MbCartPoint>;

struct OnViews : testing::Test
{
    // The objects reach their attributes through the host, which keeps the address of this map;
    // both have to outlive every object the helpers return.
    test::TestAttributes attributes{{{eAttribute::AxisLabel, L"A"},
                                     {eAttribute::AxisHeadOffset, 0.},
                                     {eAttribute::SectionName, L"1-1"},
                                     {eAttribute::SectionEndOffset, 0.},
                                     {eAttribute::FacadeName, L"North"},
                                     {eAttribute::EmbeddedViewObjectId, int(CEmbeddedView::c_noObject)},
                                     {eAttribute::EmbeddedViewText, L""},
                                     {eAttribute::EmbeddedViewProjectionType, 0},
                                     {eAttribute::EmbeddedViewOrientation, 0},
                                     {eAttribute::EmbeddedViewViewDirection, 0},
                                     {eAttribute::EmbeddedViewScale, 0},
                                     {eAttribute::EmbeddedViewValue130, 0},
                                     {eAttribute::EmbeddedViewStyleId, 1},
                                     {eAttribute::EmbeddedViewFilterId, L""}}};
    ObjectHost host{.attributeDescriptionMap = &attributes};
    // Only its heights matter here: each line must run between -100 and 3000.
    MbCube box{{0, 0, -100}, {0, 0, 3000}};

    CAxis axis(const MbCartPoint& from, const MbCartPoint& to) const
    {
        CAxis axis(host);
        axis.setElement(aecmath::LineSegment(from, to));
        return axis;
    }
    CSection section(const Points& points, bool isStepped = false) const
    {
        CSection section(host);
        section.setElement(aecmath::CElement2D(MbContour::Polyline(points, false)));
        section.setStepped(isStepped);
        return section;
    }

    // "1000 2000-" for an upright line at 1000 and a reversed one at 2000.
    std::string read(const ViewLines& lines) const
    {
        std::ostringstream text;
        for (const SPtr<MbCurve>& line : lines) {
            // A line drawn from top to bottom stands for the opposite direction. Its ends are
            // swapped for the height checks, and the minus sign keeps the direction visible in the
            // text.
            const bool isReversed = line->GetStartPoint().y > line->GetEndPoint().y;
            EXPECT_EQ(line->GetLimitPoint(isReversed ? 2 : 1).y, box.pmin.z);
            EXPECT_EQ(line->GetLimitPoint(isReversed ? 1 : 2).y, box.pmax.z);
            // Rounding hides small numerical differences in x; the space is written only between
            // entries.
            text << (text.tellp() > 0 ? " " : "") << std::round(line->GetStartPoint().x) << (isReversed ? "-" : "");
        }
        return text.str();
    }
};

} // namespace

TEST_F(OnViews, AxesStandUprightOnSections)
{
    // The straight section starts at 1000, yet a crossing at plan x 3000 reads 3000 and not 2000,
    // so positions aren't counted from the section's first point.
    const Points straight = {{1000, 0}, {5000, 0}}, bent = {{0, 0}, {4000, 0}, {4000, 3000}},
                 jogged = {{0, 0}, {4000, 0}, {4000, 1500}, {9000, 1500}};
    // About 17.5 sideways over a length of 1000, which is one degree and already too much for the
    // axis to show.
    const double slant = 1000 * std::tan(std::numbers::pi / 180);
    const struct
    {
        const char* name;
        Points view;
        bool isStepped;
        // The axis counts as endless: the one from y = 500 to 900 doesn't reach the section at y =
        // 0 and is still expected. The section's outer pieces go on too, hence -700 and 6000, but
        // not past an inner corner, hence nothing at 4500 on the bent one.
        MbCartPoint from, to;
        // Along the bent section the second piece continues the count: 4000 + 1000 = 5000. On the
        // jogged one the step of 1500 adds length only if the section isn't stepped: 4000 + 300 =
        // 4300 against 4000 + 1500 + 300 = 5800. Likewise the step itself shows a crossing, at
        // 4000 + 700, only when not stepped.
        const char* lines;
    } cases[] = {
        {"crosses at a right angle", straight, false, {3000, -500}, {3000, 500}, "3000"},
        {"ends before the section", straight, false, {3000, 500}, {3000, 900}, "3000"},
        {"runs along it", straight, false, {0, 500}, {5000, 500}, ""},
        {"leans by a degree", straight, false, {3000, 0}, {3000 + slant, 1000}, ""},
        {"crosses before the first piece", straight, false, {-700, -500}, {-700, 500}, "-700"},
        {"crosses beyond the last piece", straight, false, {6000, -500}, {6000, 500}, "6000"},
        {"crosses beyond the end of the first of two", bent, false, {4500, -500}, {4500, 500}, ""},
        {"crosses the second of two", bent, false, {3000, 1000}, {5000, 1000}, "5000"},
        {"crosses behind a step", jogged, true, {4300, 0}, {4300, 500}, "4300"},
        {"crosses only the step", jogged, true, {3000, 700}, {5000, 700}, ""},
        {"crosses the step of a section that cuts it", jogged, false, {3000, 700}, {5000, 700}, "4700"},
        {"crosses behind such a step", jogged, false, {4300, 0}, {4300, 500}, "5800"},
    };
    for (const auto& row : cases) {
        const CAxis line = axis(row.from, row.to);
        const CSection view = section(row.view, row.isStepped);
        EXPECT_EQ(read(calculateAxisOnSectionView(&line, &view, box)), row.lines) << row.name;
    }
}

TEST_F(OnViews, SectionsShowWhereTheyCross)
{
    const CSection view = section({{0, 0}, {10000, 0}});
    const struct
    {
        const char* name;
        // A single piece extends both ways, so one from y = 2000 to 5000 still meets the view at y
        // = 0. In the row with two upright pieces, the one at 6000 leads away from the view and
        // adds nothing.
        Points points;
        const char* lines;
    } cases[] = {
        {"crosses upwards", {{3000, -500}, {3000, 500}}, "3000"},
        {"crosses downwards", {{3000, 500}, {3000, -500}}, "3000-"},
        {"a single piece goes on both ways", {{3000, 2000}, {3000, 5000}}, "3000"},
        {"runs along", {{3000, 500}, {5000, 500}}, ""},
        {"one piece crosses, another stands apart", {{3000, -500}, {3000, 2000}, {6000, 2000}, {6000, 4000}}, "3000"},
        {"a slanted piece crosses, so none shows", {{0, 1000}, {2000, -2000}, {4000, -2000}, {4000, -3000}}, ""},
    };
    for (const auto& row : cases) {
        const CSection shown = section(row.points);
        EXPECT_EQ(read(calculateSectionOnSectionView(&shown, &view, box)), row.lines) << row.name;
    }
    // A section leaves no line on its own view.
    EXPECT_TRUE(calculateSectionOnSectionView(&view, &view, box).empty());
    EXPECT_THROW(calculateSectionOnSectionView(nullptr, &view, box), std::runtime_error);
}

TEST_F(OnViews, FacadesShowWhatLiesBehindTheirLine)
{
    // Seen from the south: x as in plan.
    CFacade south(host);
    // The facade's line lies at y = 1000, and what has a larger y is behind it. The point's x of
    // 500 doesn't shift the result: 3000 in plan stays 3000.
    south.setPoint({500, 1000});
    const struct
    {
        const char* name;
        // Unlike on sections, nothing is extended here: an axis that ends at y = 900 stays hidden.
        // Touching the line is enough, even when rounding leaves the end 1e-12 short of it.
        MbCartPoint from, to;
        // Both show at the same place, but only the section keeps its direction and gets the minus
        // sign.
        const char *axis, *section;
    } cases[] = {
        {"behind", {3000, 2000}, {3000, 5000}, "3000", "3000"},
        {"coming towards the viewer", {3000, 5000}, {3000, 2000}, "3000", "3000-"},
        {"from the line on", {3000, 1000}, {3000, 0}, "3000", "3000-"},
        {"up to the line, but for rounding", {3000, 0}, {3000, 1000 - 1e-12}, "3000", "3000"},
        {"before", {3000, 0}, {3000, 900}, "", ""},
        {"along", {0, 3000}, {4000, 3000}, "", ""},
    };
    for (const auto& row : cases) {
        const CAxis line = axis(row.from, row.to);
        const CSection shown = section({row.from, row.to});
        EXPECT_EQ(read(calculateAxisOnFacadeView(&line, &south, box)), row.axis) << row.name;
        EXPECT_EQ(read(calculateSectionOnFacadeView(&shown, &south, box)), row.section) << row.name;
    }
}

TEST_F(OnViews, ProjectionsShowThePlanFromTheirSide)
{
    CEmbeddedView view(host);
    const CAxis line = axis({100, 200}, {300, 400});
    const CSection shown = section({{100, 200}, {300, 400}, {300, 900}}, true);
    // Calculates anew on each call, so it picks up the orientation set in between.
    const auto start = [&] { return calculateAxisOnProjectionView(line, view)[0]->GetStartPoint(); };
    EXPECT_EQ(start(), MbCartPoint(100, 200));
    view.setOrientation(aecmath::e_Right);
    // From the right, plan y becomes the view's x and the height in the view is 0: (100, 200)
    // gives (200, 0).
    EXPECT_EQ(start(), MbCartPoint(200, 0));
    const auto lines = calculateSectionOnProjectionView(shown, view);
    // Two pieces give one line. Stops the test on a wrong count, because the next check reads the
    // first element.
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_EQ(lines[0]->GetEndPoint(), MbCartPoint(900, 0));
}
