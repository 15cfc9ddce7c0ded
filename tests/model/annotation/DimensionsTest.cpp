/*
 * Checks the texts, positions and extents of linear, radial, diametral and angular dimensions and
 * of elevation marks on sheets. All are built on one host whose attribute map starts them with
 * measured texts. The tests then set points, directions, scales and text modes in turn on the same
 * object, so most checks depend on the state the lines before them left.
 */
#include "hostapi/IAecStyleSource.h"
#include "model/TestAttributes.h"
#include "model/annotation/AngularDimension.h"
#include "model/annotation/LinearDimension.h"
#include "model/annotation/RoundDimensions.h"
#include "model/annotation/SheetElevationMark.h"

#include "aecmath/Views.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aec;
using namespace aec::drawing;

namespace {

struct Dimensions : testing::Test
{
    test::TestAttributes attributes{{{eAttribute::DimensionTextMode, int(e_MeasuredText)},
                                     {eAttribute::DimensionText, L""},
                                     {eAttribute::DimensionViewScale, int(aecmath::e_1_1)},
                                     {eAttribute::DimensionTextStyleId, 1},
                                     {eAttribute::SheetElevationMarkTextMode, int(e_MeasuredText)},
                                     {eAttribute::SheetElevationMarkText, L""},
                                     {eAttribute::SheetElevationMarkViewScale, int(aecmath::e_1_100)},
                                     {eAttribute::SheetElevationMarkTextStyleId, 1}}};
    // Has to come after the attributes and before the dimensions, since each of them is
    // initialised from it.
    ObjectHost host{.attributeDescriptionMap = &attributes};
    CLinearDimension line{host};
    CRadialDimension radius{host};
    CDiametralDimension diameter{host};
    CAngularDimension angle{host};
    CSheetElevationMark mark{host};
};

} // namespace

TEST_F(Dimensions, WriteWhatTheyMeasure)
{
    EXPECT_EQ(line.getText(), L"0");
    line.setBasePoints({0, 0}, {1000, 0});
    EXPECT_EQ(line.getText(), L"1000");
    line.setViewScale(aecmath::e_1_100); // the points lie on a sheet
    // A length of 1000 on a sheet at 1:100 stands for 100000.
    EXPECT_EQ(line.getText(), L"100000");

    line.setTextMode(e_TypedText);
    line.setText(L"a metre");
    // Moving a point must not overwrite a typed text.
    line.setBasePoint(1, {2000, 0});
    EXPECT_EQ(line.getText(), L"a metre");
    EXPECT_TRUE(line.getConditionalAttributesA().empty());
    EXPECT_EQ(line.getConditionalAttributesB(), AttributeSet{eAttribute::DimensionViewScale});
    line.setTextMode(e_MeasuredText);
    // Going back to the measured mode measures at once, with the point moved meanwhile: 2000 *
    // 100.
    EXPECT_EQ(line.getText(), L"200000");

    line.setViewScaleUsed(false);
    line.resetDimensionAttributes();
    EXPECT_EQ(line.getText(), L"2000");
    EXPECT_EQ(line.getViewScale(), aecmath::e_NoScale);

    // Nothing that can be stored makes it fail.
    line.setViewScaleUsed(true);
    // A scale of zero can't be divided by, so the length is written unscaled.
    line.setScale(0);
    line.updateText();
    EXPECT_EQ(line.getText(), L"2000");
    // 2000 / 1e-9 is far beyond a 32-bit integer; the text stops at the largest one instead of
    // overflowing.
    line.setScale(1e-9);
    line.updateText();
    EXPECT_EQ(line.getText(), L"2147483647");
}

TEST_F(Dimensions, LeadBothEndsToOneLine)
{
    line.setBasePoints({0, 0}, {1000, 300});
    // An offset has no meaning until there is a direction to measure it in.
    EXPECT_THROW(line.setOffset(0, 500, true), std::runtime_error);
    EXPECT_FALSE(line.getOffset(0) || line.getDirection(0));

    line.setDirection(0, {0, 2}, true); // without a length both get the direction
    EXPECT_EQ(line.getDirection(1), MbVector(0, 1));
    line.setOffset(0, 500, true);
    // Both ends must meet the line at y = 500, and the second point already lies at 300: 500 - 300
    // = 200.
    EXPECT_EQ(line.getOffset(1), 200);
    EXPECT_EQ(line.getDimensionLinePoint(1), MbCartPoint(1000, 500));
    line.updateText();
    // Measured across the direction, not from point to point, which would give about 1044.
    EXPECT_EQ(line.getText(), L"1000");
    line.resetTextPosition();
    EXPECT_EQ(line.getTextPosition(), MbCartPoint(500, 500));
    // 0.000009 off the centre still counts as centred, 0.00002 doesn't. The second shift runs
    // along the line, so the text remains on it.
    line.setTextPosition({500.000009, 500});
    EXPECT_TRUE(line.isTextAtCentre() && line.isTextOnDimensionLine());
    line.setTextPosition({500.00002, 500});
    EXPECT_TRUE(!line.isTextAtCentre() && line.isTextOnDimensionLine());

    line.setOffset(0, 300, true); // the other point lies on the line
    EXPECT_EQ(line.getOffset(1), 0);
    line.setDirection(1, {1, 0}, true); // measures the height
    EXPECT_EQ(line.getText(), L"300");
    // The points reach up to y = 300 only; the 500 comes from the text, which stayed where it was
    // put.
    EXPECT_EQ(line.getGabarit().pmax, MbCartPoint3D(1000, 500, 0)); // with the text

    line.removeBasePoint(1);
    // With one point left, the offset and direction of the remaining end go as well, and there is
    // nothing to centre a text on.
    EXPECT_FALSE(line.getOffset(0) || line.getDirection(0));
    EXPECT_EQ(line.getText(), L"0");
    line.resetTextPosition();
    EXPECT_FALSE(line.getTextPosition());
    EXPECT_THROW(line.getBasePoint(2), std::runtime_error);
}

TEST_F(Dimensions, MeasureCircles)
{
    EXPECT_TRUE(radius.getGabarit().IsEmpty() && diameter.getGabarit().IsEmpty());
    EXPECT_TRUE(radius.isEqual(CRadialDimension(host)) && angle.isEqual(CAngularDimension(host)));
    // Unlike the linear dimension, which returns an empty position, this one throws.
    EXPECT_THROW(radius.getTextPosition(), std::runtime_error);

    radius.setCenter({0, 0});
    radius.setRadiusVector({500, 0});
    EXPECT_TRUE(radius.isDegenerate());
    EXPECT_EQ(radius.getLeaderEnd(), MbCartPoint(0, 0));
    // The direction is reduced to unit length: the leader ends at 500 + 300 = 800, not at 500 +
    // 600. The text goes halfway, to 650.
    radius.setLeaderDirection({2, 0});
    radius.setLeaderLength(300);
    radius.resetTextPosition();
    EXPECT_EQ(radius.getText(), L"R500");
    EXPECT_EQ(radius.getArrowPoint(), MbCartPoint(500, 0));
    EXPECT_EQ(radius.getLeaderEnd(), MbCartPoint(800, 0));
    EXPECT_EQ(radius.getTextPosition(), MbCartPoint(650, 0));
    EXPECT_TRUE(radius.isTextOnDimensionLine() && !radius.isDegenerate());
    radius.setRadiusVector({0.6, 0});
    EXPECT_EQ(radius.getText(), L"R1");

    // On a turned placement the whole dimension turns.
    diameter.setCenter({100, 100});
    diameter.setRadiusVector(1, {-250, 0});
    EXPECT_EQ(diameter.getText(), L"\u2300500");
    // Setting one end places the other opposite to it: 100 + 250 = 350 and 100 - 250 = -150.
    EXPECT_EQ(diameter.getEndPoint(0), MbCartPoint(350, 100));
    EXPECT_EQ(diameter.getEndPoint(1), MbCartPoint(-150, 100));
    // A quarter turn that takes (x, y) to (-y, x), so the end at (350, 100) comes to (-100, 350).
    diameter.setPlacement({MbVector3D::yAxis, -MbVector3D::xAxis, {}});
    EXPECT_EQ(diameter.getCenter(), MbCartPoint(-100, 100));
    EXPECT_EQ(diameter.getEndPoint(0), MbCartPoint(-100, 350));
}

TEST_F(Dimensions, MeasureAngles)
{
    const auto ray = [](double degrees) {
        const double radians = degrees * std::numbers::pi / 180;
        return MbVector(std::cos(radians), std::sin(radians));
    };
    const struct
    {
        double first, second;
        // Chooses between the two arcs, 90 or 270 degrees; without a choice the text is 0.
        std::optional<int> side;
        const wchar_t* text;
    } cases[] = {
        {0, 90, 1, L"90"},   {0, 90, 0, L"270"},    {0, 90, {}, L"0"},
        {0, 180, 1, L"180"}, {0, 44.496, 1, L"45"}, {0, 44.494, 1, L"44"}, // by way of 44.50 and 44.49
    };
    angle.setRadius(1000);
    for (const auto& [first, second, side, text] : cases) {
        // All rows share one dimension, so the side chosen by the row before has to go first.
        angle.resetArcSide();
        if (side)
            angle.setArcSide(*side);
        angle.setDirection(0, ray(first));
        angle.setDirection(1, ray(second));
        angle.setCenter({0, 0});
        // The attribute holds the bare number; the degree sign is added for display.
        EXPECT_EQ(angle.getAttribute(eAttribute::DimensionText).asString(), text);
        EXPECT_FALSE(angle.isDegenerate());
    }

    angle.setDirection(1, ray(90));
    angle.resetTextPosition();
    // Halfway along the arc from 0 to 90 degrees: 1000 * cos 45° = 707.1068 in both coordinates.
    EXPECT_TRUE(angle.getTextPosition().IsSame({707.1068, 707.1068}, 1e-3));
    EXPECT_TRUE(angle.isTextOnArc());
    EXPECT_EQ(angle.getDisplayText(), L"90\u00B0");
    angle.setTextMode(e_TypedText); // starts from what was measured
    angle.setDirection(1, ray(0));
    EXPECT_EQ(angle.getDisplayText(), L"90\u00B0");
    // Both directions now coincide, while the typed text keeps its 90.
    EXPECT_TRUE(angle.isDegenerate());
}

TEST_F(Dimensions, MeasureHeightsOnSheets)
{
    const struct
    {
        double first, second;
        // Sheet millimetres at 1:100, written in metres: (40 - 10) * 100 = 3000 gives +3,000. The
        // last row differs by -0.4 mm, which rounds to zero and must not keep a minus sign.
        const wchar_t* text;
    } cases[] = {{10, 40, L"+3,000"}, {40, 10, L"-3,000"}, {10, 10, L"0,000"}, {10, 9.996, L"0,000"}};
    for (const auto& [first, second, text] : cases) {
        mark.setFirstPoint({0, first});
        mark.setSecondPoint({5, second});
        EXPECT_EQ(mark.getText(), text);
    }
    EXPECT_EQ(mark.getShelfEnd(), MbCartPoint(5, 9.996));
    mark.setShelfLength(20);
    // The shelf reaches 5 + 20 = 25 to the right, while the top of 10 comes from the first point.
    EXPECT_EQ(mark.getGabarit().pmax, MbCartPoint3D(25, 10, 0));
}

TEST_F(Dimensions, KeepTheirTextsWhenAllAttributesAreSet)
{
    line.setBasePoints({0, 0}, {1000, 0});
    // Resetting the text alone must not blank it: in measured mode it is the measured length
    // again.
    line.resetAttributes({eAttribute::DimensionText});
    EXPECT_EQ(line.getText(), L"1000");

    mark.setTextMode(e_TypedText);
    mark.setText(L"eaves");
    mark.setViewScale(aecmath::e_1_50);
    CSheetElevationMark other(host);
    // Mode, text and scale arrive together; neither the new scale nor the measured mode the mark
    // started in may replace the typed text.
    other.setAttributes(mark.getAttributes());
    EXPECT_EQ(other.getText(), L"eaves");
}

TEST(TextStyle, KeepsTheTextOfDrawingsReadable)
{
    EXPECT_EQ(scaleTextStyle({.height = 2.5}, 100).height, 250);
    // A height of 250 is taken as already scaled and isn't multiplied again to 25000.
    EXPECT_EQ(scaleTextStyle({.height = 250}, 100).height, 250);
}
