/*
 * Turns short STEP texts into kernel curves and contours and compares them with points, lengths
 * and areas worked out by hand. In the tables each row's text defines #1, a helper adds the
 * instances that the rows share, StepText reads the whole, and the importer converts #1 with the
 * factors of that text. The geometric cases of single curves are converted in the plane and then
 * again in space. Failures are compared through the message from importError, which is empty when
 * nothing was thrown.
 */
#include "convert/StepText.h"
#include "convert/import/geometry/IfcContourImporter.h"
#include "convert/import/geometry/IfcCurveImporter.h"
#include "ifc2x3/IfcCurve.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"

using namespace aec;

namespace {

constexpr double pi = std::numbers::pi;

// Instances that the cases share: #90 is the position (100, 0), #91 a circle of radius 10 there, #92 an ellipse 20 x
// 10, #93 the line x = 0, y = t * 4. Points are written as (x,y@), which becomes 2D or 3D.
std::string curveText(std::string text, bool inSpace)
{
    // Only the magnitude 4 of #83 sets the step along #93, not the length 5 of the direction #82:
    // parameter 3 lies at y = 12, not at 60.
    text += "#80=IFCCARTESIANPOINT((100.,0.@));"
            "#81=IFCCARTESIANPOINT((0.,0.@));#82=IFCDIRECTION((0.,5.@));#83=IFCVECTOR(#82,4.);"
            "#91=IFCCIRCLE(#90,10.);#92=IFCELLIPSE(#90,20.,10.);#93=IFCLINE(#81,#83);";
    // The placement must have the same dimension as the points, since conversion in the plane
    // rejects a 3D position.
    text += inSpace ? "#90=IFCAXIS2PLACEMENT3D(#80,$,$);" : "#90=IFCAXIS2PLACEMENT2D(#80,$);";
    // Replaces one mark per pass and ends when none is left, so the replacement must not contain
    // the mark. In space (100.,0.@) becomes (100.,0.,0.), in the plane (100.,0.).
    for (size_t at; (at = text.find('@')) != std::string::npos;)
        text.replace(at, 1, inSpace ? ",0." : "");
    return text;
}

TEST(CurveImporterTest, ConvertsAndTrimsCurvesInThePlaneAndInSpace)
{
    // The perimeter of an ellipse has no elementary formula, so the number is written out. Half of
    // it is expected between 90 and 270 degrees, the ends of the short axis.
    const double ellipseLength = 96.8844822; // of the semi-axes 20 and 10
    // Angles are in degrees. With .T. a trim runs counterclockwise, with .F. clockwise: from 0 to
    // 90 the first covers a quarter, 5 pi, the second the other three quarters, 15 pi. If the
    // start is greater than the end the arc passes through 0, so 270 to 90 is a half circle. A
    // sweep of 360.0001 degrees counts as the whole circle, 20 pi, and not as the remainder of
    // 0.0001.
    const struct
    {
        const char* name;
        // A trim may give a point, a parameter or both. With .CARTESIAN. the point wins, so the 7
        // and 8 beside points have no effect, but a parameter serves if there is no point. A point
        // off the curve is moved onto it: (100, 30) becomes (100, 10) on the circle, (1, -8)
        // becomes (0, -8) on the line.
        const char* text; // the curve is #1
        // The middle lies halfway by length, also on a polyline: from (50, 0) over (100, 0) to
        // (100, 100) it is 75 along, at (100, 25). It tells two half circles between the same ends
        // apart, which the length can't do.
        MbCartPoint from, middle, to;
        // Polyline parameters count the points, repeated ones included: in (#81,#80,#80,#3) the
        // value 2.5 is halfway along the third stretch, at (100, 50). With three points, 50 and
        // 1000 are out of that range and are read as lengths: the curve starts at (50, 0) and
        // stops at the end of the polyline, which leaves 200 - 50 = 150.
        double length;
    } cases[] = {
        {"segment",
         "#1=IFCPOLYLINE((#2,#3));#2=IFCCARTESIANPOINT((1.,2.@));#3=IFCCARTESIANPOINT((5.,5.@));",
         {1, 2},
         {3, 3.5},
         {5, 5},
         5},
        {"repeated points",
         "#1=IFCPOLYLINE((#2,#2,#3,#3,#4));#2=IFCCARTESIANPOINT((0.,0.@));#3=IFCCARTESIANPOINT((9.,0.@));"
         "#4=IFCCARTESIANPOINT((9.,9.@));",
         {0, 0},
         {9, 0},
         {9, 9},
         18},
        {"circle", "#1=IFCCIRCLE(#90,10.);", {110, 0}, {90, 0}, {110, 0}, 20 * pi},
        {"ellipse", "#1=IFCELLIPSE(#90,20.,10.);", {120, 0}, {80, 0}, {120, 0}, ellipseLength},
        {"quarter by degrees",
         "#1=IFCTRIMMEDCURVE(#91,(IFCPARAMETERVALUE(0.)),(IFCPARAMETERVALUE(90.)),.T.,.PARAMETER.);",
         {110, 0},
         {100 + 10 * std::sqrt(0.5), 10 * std::sqrt(0.5)},
         {100, 10},
         5 * pi},
        {"the rest of it, clockwise",
         "#1=IFCTRIMMEDCURVE(#91,(IFCPARAMETERVALUE(0.)),(IFCPARAMETERVALUE(90.)),.F.,.PARAMETER.);",
         {110, 0},
         {100 - 10 * std::sqrt(0.5), -10 * std::sqrt(0.5)},
         {100, 10},
         15 * pi},
        {"through the start of the circle",
         "#1=IFCTRIMMEDCURVE(#91,(IFCPARAMETERVALUE(270.)),(IFCPARAMETERVALUE(90.)),.T.,.PARAMETER.);",
         {100, -10},
         {110, 0},
         {100, 10},
         10 * pi},
        {"the whole circle, in coarse degrees",
         "#1=IFCTRIMMEDCURVE(#91,(IFCPARAMETERVALUE(90.)),(IFCPARAMETERVALUE(450.0001)),.T.,.PARAMETER.);",
         {100, 10},
         {100, -10},
         {100, 10},
         20 * pi},
        {"the whole circle, from a point to itself",
         "#1=IFCTRIMMEDCURVE(#91,(#2),(#2),.F.,.CARTESIAN.);#2=IFCCARTESIANPOINT((100.,10.@));",
         {100, 10},
         {100, -10},
         {100, 10},
         20 * pi},
        {"by points off the circle, beside parameters that don't count",
         "#1=IFCTRIMMEDCURVE(#91,(IFCPARAMETERVALUE(7.),#2),(#3,IFCPARAMETERVALUE(8.)),.F.,.CARTESIAN.);"
         "#2=IFCCARTESIANPOINT((100.,30.@));#3=IFCCARTESIANPOINT((100.,-5.@));",
         {100, 10},
         {110, 0},
         {100, -10},
         10 * pi},
        {"by parameters, though it prefers points",
         "#1=IFCTRIMMEDCURVE(#91,(IFCPARAMETERVALUE(270.)),(IFCPARAMETERVALUE(90.)),.T.,.CARTESIAN.);",
         {100, -10},
         {110, 0},
         {100, 10},
         10 * pi},
        {"half an ellipse",
         "#1=IFCTRIMMEDCURVE(#92,(IFCPARAMETERVALUE(90.)),(IFCPARAMETERVALUE(270.)),.T.,.PARAMETER.);",
         {100, 10},
         {80, 0},
         {100, -10},
         ellipseLength / 2},
        {"steps of a line",
         "#1=IFCTRIMMEDCURVE(#93,(IFCPARAMETERVALUE(0.25)),(IFCPARAMETERVALUE(3.)),.T.,.PARAMETER.);",
         {0, 1},
         {0, 6.5},
         {0, 12},
         11},
        {"against a line",
         "#1=IFCTRIMMEDCURVE(#93,(#2),(#81),.F.,.CARTESIAN.);#2=IFCCARTESIANPOINT((1.,-8.@));",
         {0, -8},
         {0, -4},
         {0, 0},
         8},
        {"round the corner of a polyline with a point given twice",
         "#1=IFCTRIMMEDCURVE(#2,(IFCPARAMETERVALUE(0.5)),(IFCPARAMETERVALUE(2.5)),.T.,.PARAMETER.);"
         "#2=IFCPOLYLINE((#81,#80,#80,#3));#3=IFCCARTESIANPOINT((100.,100.@));",
         {50, 0},
         {100, 0},
         {100, 50},
         100},
        {"by lengths, beyond the end of a polyline",
         "#1=IFCTRIMMEDCURVE(#2,(IFCPARAMETERVALUE(50.)),(IFCPARAMETERVALUE(1000.)),.T.,.PARAMETER.);"
         "#2=IFCPOLYLINE((#81,#80,#3));#3=IFCCARTESIANPOINT((100.,100.@));",
         {50, 0},
         {100, 25},
         {100, 100},
         150},
        {"nothing of a line", "#1=IFCTRIMMEDCURVE(#93,(#81),(#81),.T.,.CARTESIAN.);", {0, 0}, {0, 0}, {0, 0}, 0},
    };
    for (const auto& test : cases) {
        // Puts the name of the row into the message of a failed check, since all rows run through
        // the same lines.
        SCOPED_TRACE(test.name);
        const StepText plane(curveText(test.text, false));
        const SPtr<MbCurve> curve = ifc::CIfcCurveImporter::convert(plane.get<IfcCurve>(1), plane.factors);
        EXPECT_TRUE(curve->GetStartPoint().IsSame(test.from));
        EXPECT_TRUE(curve->GetMiddlePoint().IsSame(test.middle, 1e-4));
        EXPECT_TRUE(curve->GetEndPoint().IsSame(test.to));
        EXPECT_NEAR(curve->GetMetricLength(), test.length, 1e-5);

        // The same text with a third coordinate of 0 must give the same curve, so the expected
        // points serve again with z = 0.
        const StepText space(curveText(test.text, true));
        const SPtr<MbCurve3D> curve3D = ifc::CIfcCurveImporter::convert3D(space.get<IfcCurve>(1), space.factors);
        EXPECT_TRUE(curve3D->GetLimitPoint(1).IsSame({test.from.x, test.from.y, 0}));
        EXPECT_TRUE(curve3D->GetLimitPoint(2).IsSame({test.to.x, test.to.y, 0}));
        // This shows only that the middle is on the curve, not that it is halfway. It is enough to
        // reject the wrong half circle, as the one through (90, 0) doesn't contain (110, 0).
        EXPECT_TRUE(curve3D->IsPointOn({test.middle.x, test.middle.y, 0}, 1e-4));
        EXPECT_NEAR(curve3D->GetMetricLength(), test.length, 1e-5);
    }
}

// With 1000 mm to the unit the step of 4 in #83 becomes 4000, while the parameter 2 stays 2, which
// puts the end at 8000. Scaling the parameter as well would give 8000000.
TEST(CurveImporterTest, ScalesLengthsButNotDirectionsOrSteps)
{
    const StepText metres(
        curveText("#1=IFCTRIMMEDCURVE(#93,(IFCPARAMETERVALUE(0.)),(IFCPARAMETERVALUE(2.)),.T.,.PARAMETER.);", false),
        1000);
    const SPtr<MbCurve> line = ifc::CIfcCurveImporter::convert(metres.get<IfcCurve>(1), metres.factors);
    EXPECT_EQ(line->GetEndPoint(), MbCartPoint(0, 8000));
    EXPECT_DOUBLE_EQ(ifc::CIfcCurveImporter::convert(metres.get<IfcCurve>(91), metres.factors)->GetRadius(), 10000);
}

TEST(CurveImporterTest, NamesWhatIsWrongWithACurve)
{
    // A plain line, which has no ends, is refused, though a trimmed curve may rest on one. A
    // trimmed curve is no valid basis for another, so the one that names itself ends with an error
    // about the type.
    const struct
    {
        // A circle without a position and one with a position in space give the same message here,
        // while a missing radius counts as a missing attribute.
        const char* text;
        const wchar_t* message;
    } cases[] = {
        {"#1=IFCPOLYLINE((#81));", L"Invalid points count"},
        {"#1=IFCPOLYLINE(());", L"Invalid points count"},
        {"#1=IFCCIRCLE(#90,$);", L"A required attribute is missing"},
        {"#1=IFCCIRCLE($,5.);", L"Unexpected curve position"},
        {"#1=IFCCIRCLE(#2,5.);#2=IFCAXIS2PLACEMENT3D(#3,$,$);#3=IFCCARTESIANPOINT((0.,0.,0.));",
         L"Unexpected curve position"},
        {"#1=IFCLINE(#81,#83);", L"This type of curve is not supported"},
        {"#1=IFCTRIMMEDCURVE($,(#81),(#81),.T.,.CARTESIAN.);", L"A required attribute is missing"},
        {"#1=IFCTRIMMEDCURVE(#1,(#81),(#81),.T.,.CARTESIAN.);", L"Base curve type is not supported"},
        {"#1=IFCTRIMMEDCURVE(#91,(#81),(),.T.,.CARTESIAN.);", L"Unexpected trim parameters."},
    };
    for (const auto& test : cases) {
        const StepText file(curveText(test.text, false));
        // The curve is dropped, as only the error matters. The rows have no names, so a failure
        // prints their text instead.
        EXPECT_EQ(importError([&] { ifc::CIfcCurveImporter::convert(file.get<IfcCurve>(1), file.factors); }),
                  test.message)
            << test.text;
    }
}

// The corners (0, 0), (100, 0), (100, 50), (0, 50) are #11 to #14; #21 to #24 are the sides between them, #25 is the
// upper side as a half circle about (50, 50), #26 and #27 are the diagonals. Segments #31 and so on follow a side, #41
// and so on run against it; #39 is broken off at its end.
std::string sidesText()
{
    // The arc #25 runs counterclockwise from (100, 50) over (50, 100) to (0, 50), so it can take
    // the place of #23 and adds half of a circle of radius 50, 1250 pi.
    std::string text = "#11=IFCCARTESIANPOINT((0.,0.));#12=IFCCARTESIANPOINT((100.,0.));"
                       "#13=IFCCARTESIANPOINT((100.,50.));#14=IFCCARTESIANPOINT((0.,50.));"
                       "#21=IFCPOLYLINE((#11,#12));#22=IFCPOLYLINE((#12,#13));#23=IFCPOLYLINE((#13,#14));"
                       "#24=IFCPOLYLINE((#14,#11));#26=IFCPOLYLINE((#11,#13));#27=IFCPOLYLINE((#14,#12));"
                       "#25=IFCTRIMMEDCURVE(#50,(#13),(#14),.T.,.CARTESIAN.);#50=IFCCIRCLE(#51,50.);"
                       "#51=IFCAXIS2PLACEMENT2D(#52,$);#52=IFCCARTESIANPOINT((50.,50.));"
                       "#39=IFCCOMPOSITECURVESEGMENT(.DISCONTINUOUS.,.T.,#24);";
    // The digit is appended to #2, #3 and #4: side 3 gives #33 and #43, both on #23. The range has
    // to match the curves #21 to #27, and 9 is already used by #39.
    for (int side = 1; side <= 7; ++side) {
        const std::string number = std::to_string(side);
        text += "#3" + number + "=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#2" + number + ");";
        text += "#4" + number + "=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.F.,#2" + number + ");";
    }
    return text;
}

TEST(ContourImporterTest, JoinsCompositeCurves)
{
    // The ends of the pieces decide how they are joined, not their flags: #41 and #43 claim to run
    // backwards but fit only forwards, and are taken so. A gap between two pieces is bridged, even
    // where the whole right side of 50 is missing, but a missing last side leaves the contour
    // open.
    const struct
    {
        // Pieces without length add nothing. This includes the arc from #14 to itself: converted
        // alone, such a trim gives a whole circle, which would bring 2500 pi into the area here.
        const char* name;
        const char* text;
        double area; // 0 for an open contour
        // An empty message stands for success. The eight fails because its diagonals cross at (50,
        // 25).
        const wchar_t* error;
    } cases[] = {
        {"rectangle", "#1=IFCCOMPOSITECURVE((#31,#32,#33,#34),.F.);", 5000, L""},
        {"of the class for planes", "#1=IFC2DCOMPOSITECURVE((#31,#32,#33,#34),.F.);", 5000, L""},
        {"arched top", "#1=IFCCOMPOSITECURVE((#31,#32,#35,#34),.F.);", 5000 + 1250 * pi, L""},
        {"one side runs backwards",
         "#1=IFCCOMPOSITECURVE((#31,#32,#2,#34),.F.);#2=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.F.,#3);"
         "#3=IFCPOLYLINE((#14,#13));",
         5000, L""},
        {"two sides say that they run backwards, but don't", "#1=IFCCOMPOSITECURVE((#41,#32,#43,#34),.F.);", 5000, L""},
        {"a small gap",
         "#1=IFCCOMPOSITECURVE((#31,#32,#2,#34),.F.);#2=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#3);"
         "#3=IFCPOLYLINE((#4,#14));#4=IFCCARTESIANPOINT((100.,50.01));",
         5000.5, L""},
        {"closed with a small gap, but said to be open",
         "#1=IFCCOMPOSITECURVE((#31,#32,#33,#2),.F.);#2=IFCCOMPOSITECURVESEGMENT(.DISCONTINUOUS.,.T.,#3);"
         "#3=IFCPOLYLINE((#14,#4));#4=IFCCARTESIANPOINT((0.003,0.));",
         5000, L""},
        {"pieces without length",
         "#1=IFCCOMPOSITECURVE((#31,#2,#32,#33,#4,#34),.F.);#2=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#3);"
         "#3=IFCPOLYLINE((#12,#12));#4=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#5);"
         "#5=IFCTRIMMEDCURVE(#50,(#14),(#14),.T.,.CARTESIAN.);",
         5000, L""},
        {"a composite curve in another",
         "#1=IFCCOMPOSITECURVE((#2,#33,#34),.F.);#2=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#3);"
         "#3=IFCCOMPOSITECURVE((#31,#4),.F.);#4=IFCCOMPOSITECURVESEGMENT(.DISCONTINUOUS.,.T.,#22);",
         5000, L""},
        {"a parabola on top", // which fills a third of 100 x 60
         "#1=IFCCOMPOSITECURVE((#31,#32,#2,#34),.F.);#2=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#3);"
         "#3=IFCBEZIERCURVE(2,(#13,#4,#14),.UNSPECIFIED.,.F.,.F.);#4=IFCCARTESIANPOINT((50.,110.));",
         5000 + 100 * 60 / 3., L""},
        {"a half circle of two rational arcs on top",
         "#1=IFCCOMPOSITECURVE((#31,#32,#2,#34),.F.);#2=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#3);"
         "#3=IFCRATIONALBEZIERCURVE(2,(#13,#4,#5,#6,#14),.CIRCULAR_ARC.,.F.,.F.,(1.,0.70710678,1.,0.70710678,1.));"
         "#4=IFCCARTESIANPOINT((100.,100.));#5=IFCCARTESIANPOINT((50.,100.));#6=IFCCARTESIANPOINT((0.,100.));",
         5000 + 1250 * pi, L""},
        {"open", "#1=IFCCOMPOSITECURVE((#32,#33,#39),.F.);", 0, L""},
        {"the last side is missing", "#1=IFCCOMPOSITECURVE((#31,#32,#33),.F.);", 0, L""},
        {"a side within is missing", "#1=IFCCOMPOSITECURVE((#31,#33,#34),.F.);", 5000, L""},
        {"said to be broken, but whole", "#1=IFCCOMPOSITECURVE((#39,#31,#32,#33),.F.);", 5000, L""},
        {"an eight", "#1=IFCCOMPOSITECURVE((#36,#33,#37,#41),.U.);", 0,
         L"Contour build failed! Selfintersect contour."},
        {"contains itself", "#1=IFCCOMPOSITECURVE((#2,#33),.F.);#2=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#1);", 0,
         L"The entity contains itself or is nested too deeply"},
        {"without a curve", "#1=IFCCOMPOSITECURVE((#2),.F.);#2=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,$);", 0,
         L"A required attribute is missing"},
        {"without segments", "#1=IFCCOMPOSITECURVE((),.F.);", 0, L"A required attribute is missing"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        const StepText file(sidesText() + test.text);
        // Assigned inside the lambda, so it stays null when convert throws.
        SPtr<MbContour> contour;
        EXPECT_EQ(importError([&] { contour = CIfcContourImporter::convert(file.get<IfcCurve>(1), file.factors); }),
                  test.error);
        if (*test.error)
            continue;
        // Leaves the whole test on failure, because the lines below use the pointer; later rows
        // are then not run.
        ASSERT_TRUE(contour);
        EXPECT_EQ(contour->IsClosed(), test.area > 0);
        if (test.area > 0) {
            // The direction of the contour isn't checked, only the size of its area. The tolerance
            // lets the end pass that misses the start by 0.003, which is worth at most 0.003 * 50
            // / 2 = 0.075, but it would notice if the 0.01 * 100 / 2 = 0.5 of the small gap were
            // lost.
            EXPECT_NEAR(std::abs(contour->GetArea()), test.area, 0.1);
        }
    }
}

TEST(ContourImporterTest, JoinsCompositeCurvesInSpace)
{
    // The first segment rises by 10. The second is drawn from (0, 7, 10) to (0, 0, 10) and turned
    // round by .F., so it goes on from the end of the first for another 7, which makes 17. Taken
    // as drawn, it would end at (0, 0, 10).
    const StepText file("#1=IFCCOMPOSITECURVE((#2,#3),.F.);#2=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#4);"
                        "#3=IFCCOMPOSITECURVESEGMENT(.DISCONTINUOUS.,.F.,#5);#4=IFCPOLYLINE((#6,#7));"
                        "#5=IFCPOLYLINE((#8,#7));#6=IFCCARTESIANPOINT((0.,0.,0.));#7=IFCCARTESIANPOINT((0.,0.,10.));"
                        "#8=IFCCARTESIANPOINT((0.,7.,10.));");
    const SPtr<MbCurve3D> curve = ifc::CIfcCurveImporter::convert3D(file.get<IfcCurve>(1), file.factors);
    EXPECT_TRUE(curve->GetLimitPoint(2).IsSame({0, 7, 10}));
    EXPECT_NEAR(curve->GetMetricLength(), 17, 1e-9);
}

} // namespace
