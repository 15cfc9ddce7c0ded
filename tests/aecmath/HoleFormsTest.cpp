/*
 * Builds hole outlines such as rectangles, arcs and gables and checks what is done with them:
 * recognising the form again from a bare contour, cutting a contour by two verticals, and finding
 * its extent on one vertical. The table of forms feeds the first two tests, which compare each
 * contour's box, and then the recognised kind, parameter and angle, with its row. The later tests
 * build contours of their own.
 */
#include "aecmath/HoleForms.h"

#include "kernel/Arc.h"
#include "kernel/Line.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aecmath;
using std::numbers::pi;

namespace {

const struct Form
{
    const char* name;
    ePrimitiveForm kind;
    SPtr<MbContour> contour;
    // For the arcs this is the rise of the top: 450 is half the width of 900 and gives a half
    // circle, 700 is more than that, and 300 on a height of 300 leaves no straight jambs.
    double parameter;
    // How many readings recognition returns. A rectangle or an ellipse turned by a quarter is
    // again one with its sides swapped, so four angles fit; the other forms have one way up.
    int ways;
} forms[] = {
    {"rectangle", ePrimitiveForm::Rectangle, createRectContour(900, 2100, 100), 0, 4},
    {"ellipse", ePrimitiveForm::Ellipse, createEllipticalContour(900, 2100, 100), 0, 4},
    {"arc", ePrimitiveForm::Arc, createArcContour(900, 2100, 300, 100), 300, 1},
    {"half circle on top", ePrimitiveForm::Arc, createArcContour(900, 2100, 450, 100), 450, 1},
    {"high arc", ePrimitiveForm::Arc, createArcContour(900, 2100, 700, 100), 700, 1},
    {"arc on the ground", ePrimitiveForm::Arc, createArcContour(900, 300, 300, 100), 300, 1},
    {"left half arc", ePrimitiveForm::LeftHalfArc, createSemiArcContour(900, 2100, 300, 100, true), 300, 1},
    {"right half arc", ePrimitiveForm::RightHalfArc, createSemiArcContour(900, 2100, 300, 100, false), 300, 1},
    {"gable", ePrimitiveForm::Trapeze, createTrapezeContour(900, 2100, 300, 100), 300, 1},
    {"left half gable", ePrimitiveForm::LeftTrapeze, createHalfTrapezeContour(900, 2100, 300, 100, true), 300, 1},
    {"right half gable", ePrimitiveForm::RightTrapeze, createHalfTrapezeContour(900, 2100, 300, 100, false), 300, 1},
};

} // namespace

TEST(HoleForms, FillTheirBox)
{
    for (const Form& form : forms) {
        const MbRect box = form.contour->GetGabarit();
        EXPECT_TRUE(form.contour->IsClosedContinuousC0() && form.contour->GetSense() == 1) << form.name;
        EXPECT_NEAR(box.left, 0, 1e-6) << form.name;
        EXPECT_NEAR(box.bottom, 100, 1e-6) << form.name;
        EXPECT_NEAR(box.right, 900, 1e-6) << form.name;
    }
    using Names = std::vector<std::uint32_t>;
    EXPECT_EQ(createRectContour(900, 2100, 0)->GetSegmentsNames(), Names({1, 2, 3, 4}));
    // Five segments but four names: both slopes are called 3, so the jambs and the bottom keep the
    // names they have in a rectangle.
    EXPECT_EQ(createTrapezeContour(900, 2100, 300, 0)->GetSegmentsNames(), Names({1, 2, 3, 3, 4}));
    EXPECT_FALSE(createRectContour(0, 2100, 0));
}

TEST(HoleForms, AreRecognisedInAnyRotation)
{
    for (const Form& form : forms)
        for (const double turn : {0.0, 0.4, pi / 2, 2.5, 4.0})
            for (const bool reversed : {false, true}) {
                // A copy, because turning and inverting happen in place and the table's contour
                // serves the next round too.
                SPtr<MbContour> contour = form.contour->Duplicate();
                contour->Rotate({300, -200}, MbDirection(turn));
                if (reversed)
                    contour->Inverse();
                const auto found = tryToFindPrimitiveForm(*contour);
                ASSERT_EQ(found.size(), form.ways) << form.name << ' ' << turn;
                bool upright = false;
                for (const FormAnalysisResult& result : found) {
                    EXPECT_EQ(result.kind, form.kind) << form.name << ' ' << turn;
                    EXPECT_NEAR(result.parameter, form.parameter, 1e-3) << form.name << ' ' << turn;
                    // One of the readings must give the very turn applied, without a whole turn
                    // added or taken off: for 4.0 an answer of 4.0 - 2 pi fails.
                    upright |= std::abs(result.angle - turn) < 1e-6;
                }
                EXPECT_TRUE(upright) << form.name << ' ' << turn;
                EXPECT_LE(found.front().angle, found.back().angle);
            }
}

TEST(HoleForms, OthersHaveNoForm)
{
    const MbCartPoint ell[] = {{0, 0}, {900, 0}, {900, 500}, {400, 500}, {400, 2000}, {0, 2000}};
    const MbCartPoint leaning[] = {{0, 0}, {900, 0}, {1000, 500}, {100, 500}};
    EXPECT_TRUE(tryToFindPrimitiveForm(*MbContour::Polyline(ell, true)).empty());
    EXPECT_TRUE(tryToFindPrimitiveForm(*MbContour::Polyline(leaning, true)).empty());
    EXPECT_TRUE(tryToFindPrimitiveForm(*MbContour::Polyline(ell, false)).empty());

    // A rectangle drawn with more points than it has corners, a circle of two halves.
    const MbCartPoint dotted[] = {{0, 0}, {300, 0}, {900, 0}, {900, 500}, {0, 500}, {0, 200}};
    // The points (300, 0) and (0, 200) lie on straight sides, so four real corners remain.
    EXPECT_EQ(tryToFindPrimitiveForm(*MbContour::Polyline(dotted, true)).size(), 4);
    MbContour halves;
    halves.AddSegment(new MbArc({0, 0}, 50, 0, pi, 1));
    halves.AddSegment(new MbArc({0, 0}, 50, pi, 2 * pi, 1));
    EXPECT_EQ(tryToFindPrimitiveForm(halves).front().kind, ePrimitiveForm::Ellipse);
}

// A door of 900 x 2100 over three pieces of wall.
TEST(HoleForms, AreCutByVerticals)
{
    const SPtr<MbContour> door = createRectContour(900, 2100, 0);
    // The last argument decides where the piece lands. With true its left edge moves to x = 0, as
    // for the last piece, cut from 500 on; with false it keeps its place, as the middle one does
    // at 300.
    const CCuttedContour first = verticallyCutContourPart(*door, 0, 300, true),
                         middle = verticallyCutContourPart(*door, 300, 500, false),
                         last = verticallyCutContourPart(*door, 500, 900, true);
    EXPECT_NEAR(first.getContour()->GetArea(), 300 * 2100, 1e-3);
    EXPECT_NEAR(middle.getContour()->GetGabarit().left, 300, 1e-9);
    EXPECT_NEAR(last.getContour()->GetGabarit().left, 0, 1e-9);

    // The ends keep their jamb, the middle has a piece above and one below.
    ASSERT_EQ(first.getCuttedSegments().size(), 1);
    // Bottom, jamb and top come as one chain, 300 + 2100 + 300 = 2700; the cut itself isn't part
    // of it.
    EXPECT_NEAR(first.getCuttedSegments()[0]->GetMetricLength(), 300 + 2100 + 300, 1e-6);
    ASSERT_EQ(last.getCuttedSegments().size(), 1);
    EXPECT_EQ(last.getCuttedSegments()[0]->GetStartPoint(), MbCartPoint(0, 0));
    ASSERT_EQ(middle.getCuttedSegments().size(), 2);
    for (const auto& piece : middle.getCuttedSegments())
        EXPECT_NEAR(piece->GetMetricLength(), 200, 1e-6);

    ASSERT_EQ(verticallyCutContourPart(*door, 0, 900, true).getCuttedSegments().size(), 1);
    EXPECT_TRUE(verticallyCutContourPart(*door, 900, 1200, true).empty());
    EXPECT_EQ(
        verticallyCutContourPart(*createEllipticalContour(900, 900, 0), 300, 500, true).getCuttedSegments().size(), 2);
}

TEST(HoleForms, HaveAHeightOnEveryVertical)
{
    const SPtr<MbContour> gable = createTrapezeContour(900, 2100, 300, 100);
    // The gable stands at 100 and peaks at 100 + 2100 = 2200 in the middle. With a rise of 300 the
    // jambs end at 1900, and half way up the slope, at x = 225, the top is 2050.
    for (const auto& [x, top] : {std::pair(0.0, 1900.0), {450.0, 2200.0}, {225.0, 2050.0}, {900.0, 1900.0}}) {
        const MbRect1D range = verticallyLinePartInContour(*gable, x);
        EXPECT_NEAR(range.min, 100, 1e-6);
        EXPECT_NEAR(range.max, top, 1e-6);
    }
    EXPECT_TRUE(verticallyLinePartInContour(*gable, 901).IsDegenert());
}
