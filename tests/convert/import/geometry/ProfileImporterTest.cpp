/*
 * Builds profiles from STEP texts and checks the regions, and for some also the single contour,
 * that the importer makes of them. Each case supplies the profile #1, and profileText adds a
 * common set of placements, points and outlines. Expected areas are put together from simple
 * shapes and corrected by corner() for each rounding, while bounding boxes show position, turn and
 * scale. Errors are compared by their message, and an empty one means success.
 */
#include "convert/StepText.h"
#include "convert/import/geometry/IfcProfileDefImporter.h"
#include "ifc2x3/IfcArbitraryProfileDefWithVoids.h"
#include "kernel/Region.h"

using namespace aec;

namespace {

constexpr double pi = std::numbers::pi;

// What rounding takes off a right corner, or adds to an inner one.
double corner(double radius)
{
    // A square of side r less the quarter circle in it: radius 20 gives 400 - 314.16 = 85.84.
    return radius * radius * (1 - pi / 4);
}

// #90 is the position (1000, 0) with X pointing up, #91 the origin; #81 to #88 are points.
StepText profileText(const std::string& text, double mmPerUnit = 1)
{
    // The case comes first and may refer to instances that are defined after it. #93 is a
    // rectangle of 100 x 50, #94 a triangle inside it, and #95 has the one as its outline and the
    // other as its hole. Of the direction (0, 3) only the way it points matters, not its length.
    return StepText(text + "#90=IFCAXIS2PLACEMENT2D(#80,#92);#91=IFCAXIS2PLACEMENT2D(#81,$);#92=IFCDIRECTION((0.,3.));"
                           "#80=IFCCARTESIANPOINT((1000.,0.));#81=IFCCARTESIANPOINT((0.,0.));"
                           "#82=IFCCARTESIANPOINT((100.,0.));#83=IFCCARTESIANPOINT((100.,50.));"
                           "#84=IFCCARTESIANPOINT((0.,50.));#85=IFCCARTESIANPOINT((10.,10.));"
                           "#86=IFCCARTESIANPOINT((20.,10.));#87=IFCCARTESIANPOINT((20.,30.));"
                           "#93=IFCPOLYLINE((#81,#82,#83,#84,#81));#94=IFCPOLYLINE((#85,#86,#87,#85));"
                           "#95=IFCARBITRARYPROFILEDEFWITHVOIDS(.AREA.,$,#93,(#94));"
                           "#96=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#93);",
                    mmPerUnit);
}

// The area of a region is net of its holes, so #95 adds 5000 - 100 = 4900. A piece that came out
// twice would be counted twice and so be noticed.
double areaOf(const std::vector<SPtr<MbRegion>>& regions)
{
    double area = 0;
    for (const SPtr<MbRegion>& region : regions)
        area += region->GetArea();
    return area;
}

// Fillets in inner corners add area and rounded edges take some off. The L shape of 200 x 100 with
// legs 10 thick has 200 * 10 + 90 * 10, plus corner(12) for its fillet, less corner(5) for each of
// its two edges.
TEST(ProfileDefImporterTest, ReadsTheStandardProfiles)
{
    // In the U shape with a slope of 5 degrees the flange is 10 thick at half of the width, 40
    // from the back. Its free part reaches from 20 to 80, so the mean thickness is the one at 50,
    // which is smaller by 10 * tan(5 degrees).
    const struct
    {
        // The loop adds the instance number and the IFC prefix in front and the semicolon behind.
        const char* text;
        // Width and height are those before the quarter turn. In the C shape the bends have radius
        // 5 inside and, with the wall of 4, 9 outside. A lip of 20 includes the wall and adds 16;
        // a lip no longer than the wall drops out together with its bends.
        double area, width, height;
        bool hollow = false;
        // One trapezium needs this: its bottom runs from 0 to 300 and its top from -50 to 150, so
        // the outline is centred on 125. The origin is at the middle of the bottom, 150, which
        // gives -25.
        double middle = 0; // of the outline, from the origin
    } cases[] = {
        {"CIRCLEPROFILEDEF(.AREA.,$,#90,50.)", 2500 * pi, 100, 100},
        {"ELLIPSEPROFILEDEF(.AREA.,$,#90,50.,20.)", 1000 * pi, 100, 40},
        {"RECTANGLEPROFILEDEF(.AREA.,$,#90,300.,200.)", 60000, 300, 200},
        {"ROUNDEDRECTANGLEPROFILEDEF(.AREA.,$,#90,300.,200.,20.)", 60000 - 4 * corner(20), 300, 200},
        {"ISHAPEPROFILEDEF(.AREA.,$,#90,200.,400.,10.,20.,$)", 2 * 200 * 20 + 360 * 10, 200, 400},
        {"ASYMMETRICISHAPEPROFILEDEF(.AREA.,$,#90,200.,400.,10.,20.,12.,100.,30.,8.,$)",
         200 * 20 + 100 * 30 + 350 * 10 + 2 * corner(12) + 2 * corner(8), 200, 400},
        {"ASYMMETRICISHAPEPROFILEDEF(.AREA.,$,#90,200.,400.,10.,20.,$,100.,$,$,$)", 300 * 20 + 360 * 10, 200, 400},
        {"LSHAPEPROFILEDEF(.AREA.,$,#90,200.,100.,10.,12.,5.,$,$,$)", 200 * 10 + 90 * 10 + corner(12) - 2 * corner(5),
         100, 200},
        {"LSHAPEPROFILEDEF(.AREA.,$,#90,200.,$,10.,$,$,$,$,$)", 200 * 10 + 190 * 10, 200, 200},
        {"USHAPEPROFILEDEF(.AREA.,$,#90,200.,80.,8.,11.,10.,5.,$,$)",
         200 * 8 + 2 * 72 * 11 + 2 * corner(10) - 2 * corner(5), 80, 200},
        {"USHAPEPROFILEDEF(.AREA.,$,#90,200.,80.,20.,10.,$,$,5.,$)", 200 * 20 + 2 * 60 * (10 - 10 * std::tan(pi / 36)),
         80, 200},
        {"TSHAPEPROFILEDEF(.AREA.,$,#90,200.,100.,10.,12.,8.,4.,3.,$,$,$)",
         100 * 12 + 188 * 10 + 2 * corner(8) - 2 * corner(4) - 2 * corner(3), 100, 200},
        {"CSHAPEPROFILEDEF(.AREA.,$,#90,200.,80.,4.,20.,5.,$)",
         200 * 4 + 2 * 76 * 4 + 2 * 16 * 4 + 4 * corner(5) - 4 * corner(9), 80, 200},
        {"CSHAPEPROFILEDEF(.AREA.,$,#90,200.,80.,4.,4.,5.,$)", // without lips
         200 * 4 + 2 * 76 * 4 + 2 * corner(5) - 2 * corner(9), 80, 200},
        {"CSHAPEPROFILEDEF(.AREA.,$,#90,200.,80.,4.,1.,$,$)", 200 * 4 + 2 * 76 * 4, 80, 200},
        {"ZSHAPEPROFILEDEF(.AREA.,$,#90,200.,80.,10.,12.,8.,4.)",
         200 * 10 + 2 * 70 * 12 + 2 * corner(8) - 2 * corner(4), 150, 200},
        {"TRAPEZIUMPROFILEDEF(.AREA.,$,#90,300.,200.,100.,-50.)", 250 * 100, 350, 100, false, -25},
        {"CRANERAILASHAPEPROFILEDEF(.AREA.,$,#90,100.,200.,$,60.,30.,34.,30.,80.,8.,11.,15.,$)",
         (8 + 11) * 60 + (11 + 15) * 25 + 30 * 100 + (30 + 34) * 15, 200, 100},
        {"CRANERAILFSHAPEPROFILEDEF(.AREA.,$,#90,80.,100.,5.,20.,24.,60.,15.,19.,$)",
         80 * 60 + (20 + 24) * 20 + (15 + 19) * 20 - 2 * corner(5), 100, 80},
        {"RECTANGLEHOLLOWPROFILEDEF(.AREA.,$,#90,200.,100.,10.,5.,15.)",
         200 * 100 - 180 * 80 + 4 * corner(5) - 4 * corner(15), 200, 100, true},
        {"CIRCLEHOLLOWPROFILEDEF(.AREA.,$,#90,50.,5.)", 475 * pi, 100, 100, true},
        // Roundings that are greater than their corners.
        {"LSHAPEPROFILEDEF(.AREA.,$,#90,200.,100.,10.,12.,11.,$,$,$)", 200 * 10 + 90 * 10 + corner(12), 100, 200},
        {"ROUNDEDRECTANGLEPROFILEDEF(.AREA.,$,#90,300.,200.,101.)", 60000 - 4 * corner(100), 300, 200},
        {"RECTANGLEHOLLOWPROFILEDEF(.AREA.,$,#90,200.,100.,10.,41.,51.)",
         200 * 100 - 180 * 80 + 4 * corner(40) - 4 * corner(50), 200, 100, true},
        // The corners of the hole would stand outside.
        {"RECTANGLEHOLLOWPROFILEDEF(.AREA.,$,#90,200.,100.,10.,$,45.)",
         200 * 100 - 180 * 80 + 4 * corner(35) - 4 * corner(45), 200, 100, true},
        {"TRAPEZIUMPROFILEDEF(.AREA.,$,#90,300.,0.,200.,150.)", 30000, 300, 200},
    };
    // Roundings that don't fit are treated in two ways. The L shape drops an edge radius of 11 on
    // legs 10 thick, while rectangles take the largest that fits: 101 becomes 100 at a height of
    // 200. A hollow rectangle with wall 10 and outer radius 45, but no inner one, gets 45 - 10 =
    // 35 inside.
    for (const auto& test : cases) {
        SCOPED_TRACE(test.text);
        const StepText file = profileText(std::string("#1=IFC") + test.text + ";");
        const auto& profile = file.get<IfcProfileDef>(1);
        const std::vector<SPtr<MbRegion>> regions =
            CIfcProfileDefImporter::importIfcProfileAsRegions(profile, file.factors);
        ASSERT_EQ(regions.size(), 1);
        // The tolerance is relative, for example 0.06 for an area of 60000.
        EXPECT_NEAR(regions[0]->GetArea(), test.area, 1e-6 * test.area);
        EXPECT_EQ(regions[0]->GetContoursCount(), test.hollow ? 2 : 1);

        // A quarter turn to the left, then aside. Nearly all have their origin in the middle.
        const MbRect box = regions[0]->GetGabarit();
        // X of the profile points up, so its height lies along the X axis here and its width along
        // Y. For the same reason an offset of the outline appears in Y of the centre.
        EXPECT_NEAR(box.Width(), test.height, 1e-6);
        EXPECT_NEAR(box.Height(), test.width, 1e-6);
        EXPECT_EQ(box.GetCenter(), MbCartPoint(1000, test.middle));

        // A single contour can't describe a hole, so hollow profiles are refused here although
        // they were read as regions above.
        EXPECT_EQ(importError([&] { CIfcProfileDefImporter::importIfcProfileAsContour(profile, file.factors); }),
                  test.hollow ? L"This type of parameterized profile is not supported." : L"");
    }
}

// Small faults in an outline are put right: missing last sides are closed, a slit that leads to a
// hole disappears, and a tiny crossing beside the origin does no harm. A hole or a piece that is
// named twice counts once.
TEST(ProfileDefImporterTest, ReadsOtherProfiles)
{
    const double triangle = 100;
    const struct
    {
        // Bands reach half of the thickness to each side, with sharp corners and ends cut square.
        // The open path of 100 + 50 gives 150 * 10 = 1500, the closed one 110 * 60 - 90 * 40 =
        // 3000.
        const char* name;
        const char* text;
        double area;
        size_t regions;
        // The box shows what the area can't. Widening to 200 x 50 and then turning fills -50 to 0
        // by 0 to 200; turning first and then widening would give 100 x 100, which has the same
        // area of 10000.
        MbRect box;
    } cases[] = {
        {"outline", "#1=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#93);", 5000, 1, {0, 0, 100, 50}},
        {"hole", "#1=IFCARBITRARYPROFILEDEFWITHVOIDS(.AREA.,$,#93,(#94));", 5000 - triangle, 1, {0, 0, 100, 50}},
        {"a hole given twice",
         "#1=IFCARBITRARYPROFILEDEFWITHVOIDS(.AREA.,$,#93,(#94,#94));",
         5000 - triangle,
         1,
         {0, 0, 100, 50}},
        {"no place", "#1=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,40.,20.);", 800, 1, {-20, -10, 20, 10}},
        {"the last sides are missing",
         "#1=IFCARBITRARYPROFILEDEFWITHVOIDS(.AREA.,$,#2,(#3));#2=IFCPOLYLINE((#81,#82,#83,#84));"
         "#3=IFCPOLYLINE((#85,#86,#87));",
         5000 - triangle,
         1,
         {0, 0, 100, 50}},
        {"a slit leads to the hole",
         "#1=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#2);"
         "#2=IFCPOLYLINE((#81,#82,#83,#84,#81,#85,#87,#86,#85,#81));",
         5000 - triangle,
         1,
         {0, 0, 100, 50}},
        {"crosses itself by a rounding error",
         "#1=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#2);#2=IFCPOLYLINE((#81,#82,#83,#84,#3,#81));"
         "#3=IFCCARTESIANPOINT((0.002,-0.001));",
         5000,
         1,
         {0, 0, 100, 50}},
        {"two pieces",
         "#1=IFCCOMPOSITEPROFILEDEF(.AREA.,$,(#2,#95),$);#2=IFCRECTANGLEPROFILEDEF(.AREA.,$,#90,40.,20.);",
         5800 - triangle,
         2,
         {0, -20, 1010, 50}},
        {"one piece named twice",
         "#1=IFCCOMPOSITEPROFILEDEF(.AREA.,$,(#95,#95),$);",
         5000 - triangle,
         1,
         {0, 0, 100, 50}},
        {"twice as large, and moved",
         "#1=IFCDERIVEDPROFILEDEF(.AREA.,$,#95,#2,$);#2=IFCCARTESIANTRANSFORMATIONOPERATOR2D($,$,#82,2.);",
         4 * (5000 - triangle),
         1,
         {100, 0, 300, 100}},
        {"mirrored",
         "#1=IFCDERIVEDPROFILEDEF(.AREA.,$,#95,#2,$);#2=IFCCARTESIANTRANSFORMATIONOPERATOR2D(#3,#92,#81,$);"
         "#3=IFCDIRECTION((-1.,0.));",
         5000 - triangle,
         1,
         {-100, 0, 0, 50}},
        {"first twice as wide, then turned",
         "#1=IFCDERIVEDPROFILEDEF(.AREA.,$,#2,#3,$);#3=IFCCARTESIANTRANSFORMATIONOPERATOR2D(#92,$,#81,$);"
         "#2=IFCDERIVEDPROFILEDEF(.AREA.,$,#96,#4,$);"
         "#4=IFCCARTESIANTRANSFORMATIONOPERATOR2DNONUNIFORM($,$,#81,2.,1.);",
         10000,
         1,
         {-50, 0, 0, 200}},
        {"band",
         "#1=IFCCENTERLINEPROFILEDEF(.AREA.,$,#2,10.);#2=IFCPOLYLINE((#81,#82,#83));",
         1500,
         1,
         {0, -5, 105, 50}},
        {"closed band", "#1=IFCCENTERLINEPROFILEDEF(.AREA.,$,#93,10.);", 3000, 1, {-5, -5, 105, 55}},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        const StepText file = profileText(test.text);
        const auto regions =
            CIfcProfileDefImporter::importIfcProfileAsRegions(file.get<IfcProfileDef>(1), file.factors);
        ASSERT_EQ(regions.size(), test.regions);
        EXPECT_NEAR(areaOf(regions), test.area, 0.1);
        // Grows to take in each region in turn, as a profile of two pieces has one expected box
        // for both.
        MbRect box;
        for (const SPtr<MbRegion>& region : regions) {
            region->AddYourGabaritTo(box);
            // Mirroring reverses the direction of an outline, so this also checks that the
            // importer brings it back to sense 1.
            EXPECT_EQ(region->GetOutContour()->GetSense(), 1);
        }
        // Vertices 0 and 2 are the lower left and the upper right corner. The tolerance leaves
        // room for the point (0.002, -0.001).
        EXPECT_TRUE(box.GetVertex(0).IsSame({test.box.left, test.box.bottom}, 0.01));
        EXPECT_TRUE(box.GetVertex(2).IsSame({test.box.right, test.box.top}, 0.01));
    }
}

TEST(ProfileDefImporterTest, ReadsMetres)
{
    // Lengths grow by the factor 1000 and the area by its square, from 0.06 to 60000.
    const StepText file = profileText("#1=IFCRECTANGLEPROFILEDEF(.AREA.,$,#91,0.3,0.2);", 1000);
    const auto contour = CIfcProfileDefImporter::importIfcProfileAsContour(file.get<IfcProfileDef>(1), file.factors);
    EXPECT_NEAR(contour->GetArea(), 300 * 200, 1e-6);
}

TEST(ProfileDefImporterTest, NamesWhatIsWrongWithAProfile)
{
    // The message depends on the part that fails: a bad outline makes the contour invalid, a hole
    // without area or a wall of 0 the region. The outline that crosses itself here does so at full
    // size and is not repaired, unlike one that is off by a rounding error. A profile that leads
    // back to itself, through the list of a composite or the parent of a derived one, must end in
    // an error and not recurse for ever.
    const struct
    {
        const char* text;
        const wchar_t* message;
    } cases[] = {
        {"#1=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,$);", L"A required attribute is missing"},
        {"#1=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#2);#2=IFCPOLYLINE((#81,#82));", L"Profile contour is not valid."},
        {"#1=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#2);#2=IFCPOLYLINE((#81,#83,#82,#84,#81));",
         L"Profile contour is not valid."},
        {"#1=IFCARBITRARYPROFILEDEFWITHVOIDS(.AREA.,$,#93,(#2));#2=IFCPOLYLINE((#85,#86));",
         L"Profile region is not valid."},
        {"#1=IFCARBITRARYOPENPROFILEDEF(.CURVE.,$,#93);", L"This type of parameterized profile is not supported."},
        {"#1=IFCRECTANGLEPROFILEDEF(.AREA.,$,#91,$,5.);", L"A required attribute is missing"},
        {"#1=IFCRECTANGLEPROFILEDEF(.AREA.,$,#91,0.,5.);", L"Profile contour is not valid."},
        {"#1=IFCCIRCLEHOLLOWPROFILEDEF(.AREA.,$,#91,5.,0.);", L"Profile region is not valid."},
        {"#1=IFCDERIVEDPROFILEDEF(.AREA.,$,#95,$,$);", L"A required attribute is missing"},
        {"#1=IFCDERIVEDPROFILEDEF(.AREA.,$,#95,#2,$);#2=IFCCARTESIANTRANSFORMATIONOPERATOR2D($,$,#81,0.);",
         L"The scale is out of range"},
        {"#1=IFCCOMPOSITEPROFILEDEF(.AREA.,$,(#95,#1),$);", L"The entity contains itself or is nested too deeply"},
        {"#1=IFCDERIVEDPROFILEDEF(.AREA.,$,#1,#2,$);#2=IFCCARTESIANTRANSFORMATIONOPERATOR2D($,$,#81,$);",
         L"The entity contains itself or is nested too deeply"},
    };
    for (const auto& test : cases) {
        const StepText file = profileText(test.text);
        EXPECT_EQ(importError([&] {
                      CIfcProfileDefImporter::importIfcProfileAsRegions(file.get<IfcProfileDef>(1), file.factors);
                  }),
                  test.message)
            << test.text;
    }
}

} // namespace
