/*
 * Turns small STEP texts into solids and holds the results against figures worked out by hand:
 * volume, number of faces, closedness, colours or the message of an error. A test writes its own
 * instances, solidText adds the shared ones, and importItem converts instance #1, which is
 * therefore the body under test. The pieces of text are simply joined, so their numbers must not
 * meet: low ones belong to the case, #80 to #92 to solidText, those from #100 to the corners of
 * makeShell, those from #200 to generated entities.
 */
#include "convert/StepText.h"
#include "convert/import/geometry/IfcMbSolidImporter.h"
#include "ifc2x3/IfcRepresentationItem.h"
#include "kernel/Solid.h"

using namespace aec;

namespace {

constexpr double pi = std::numbers::pi;

// #80 is the origin, #81 a position there, #82 points up, #83 along X. #90 is a wall of 4000 x 300 x 3000 mm with its
// middle at the origin, #91 a plane at the height 2500, #92 a block of 1000 mm.
StepText solidText(const std::string& text)
{
    // The shared instances come after the text that refers to them, which STEP allows. The profile
    // #86 is centred, so the wall runs from -2000 to 2000 in X and from -150 to 150 in Y. The
    // block #92 has a corner at the origin instead, so the two share 1000 x 150 x 1000 mm, the
    // 0.15 m3 in the cases with both.
    return StepText(text + "#80=IFCCARTESIANPOINT((0.,0.,0.));#81=IFCAXIS2PLACEMENT3D(#80,$,$);"
                           "#82=IFCDIRECTION((0.,0.,1.));#83=IFCDIRECTION((1.,0.,0.));"
                           "#84=IFCCARTESIANPOINT((0.,0.));#85=IFCAXIS2PLACEMENT2D(#84,$);"
                           "#86=IFCRECTANGLEPROFILEDEF(.AREA.,$,#85,4000.,300.);"
                           "#88=IFCCARTESIANPOINT((0.,0.,2500.));#89=IFCAXIS2PLACEMENT3D(#88,$,$);"
                           "#90=IFCEXTRUDEDAREASOLID(#86,#81,#82,3000.);#91=IFCPLANE(#89);"
                           "#92=IFCBLOCK(#81,1000.,1000.,1000.);");
}

SPtr<MbSolid> importItem(const StepText& file, bool keepsFirstOperand = true)
{
    // keepsFirstOperand stays true except in the test of error messages: with it, a cut that would
    // leave nothing is expected to give back the body as it was.
    return ifc::CIfcMbSolidImporter(file.factors, keepsFirstOperand).convert(file.get<IfcRepresentationItem>(1));
}

// A shell whose faces are given by their corners: 0 to 3 are the lower ones of a cube of 1000 mm, 4 to 7 those
// above them, 8 to b a square of 500 mm in the middle of the top, c to f the same in the bottom, g lies on the way from
// 0 to 1, nearly, and h to k half a millimetre beside 4 to 7. A slash divides the loops of a face; an empty face begins
// the next shell, #3.
std::string makeShell(const std::vector<std::string>& faces, const std::string& body = "IFCFACETEDBREP(#2)")
{
    std::string text = "#1=" + body + ";";
    // A surface model consists of open shells, the breps of closed ones, so the name of the body
    // decides the kind. The character at begin[1] is the number of the shell.
    std::string shell,
        begin = body.find("SURFACEMODEL") == std::string::npos ? "#2=IFCCLOSEDSHELL((" : "#2=IFCOPENSHELL((";
    // Counted up before use, so the first entity is #201. A face of one loop takes three numbers,
    // for loop, bound and face, which makes the first face #203 and the second #206.
    int id = 200;
    // Writes the entity out and returns the reference to it, for use one level up: loop into
    // bound, bound into face, face into shell.
    const auto add = [&](const std::string& entity) {
        text += "#" + std::to_string(++id) + "=" + entity + ";";
        return "#" + std::to_string(id);
    };
    for (const std::string& face : faces) {
        // The faces gathered so far become shell #2, and what follows goes into #3. The digit is
        // set to 3 outright, so there can be one empty entry at most.
        if (face.empty()) {
            text += begin + shell + "));";
            begin[1] = '3';
            shell.clear();
            continue;
        }
        std::string bounds, corners;
        // The slash added at the end closes the last loop like the others: "0321/cdef" gives the
        // loops 0321 and cdef, both bounds of the same face.
        for (const char c : face + "/") {
            if (c != '/') {
                // Digits stand for #100 to #109, and letters go on from there: a is #110, g is
                // #116, k is #120, in the order of the points below.
                corners += (corners.empty() ? "#" : ",#") + std::to_string(100 + (c <= '9' ? c - '0' : c - 'a' + 10));
                continue;
            }
            const std::string loop = add("IFCPOLYLOOP((" + corners + "))");
            bounds += (bounds.empty() ? "" : ",") + add("IFCFACEBOUND(" + loop + ",.T.)");
            corners.clear();
        }
        shell += (shell.empty() ? "" : ",") + add("IFCFACE((" + bounds + "))");
    }
    const char* points[] = {"0.,0.,0.",        "1000.,0.,0.",     "1000.,1000.,0.",    "0.,1000.,0.",
                            "0.,0.,1000.",     "1000.,0.,1000.",  "1000.,1000.,1000.", "0.,1000.,1000.",
                            "250.,250.,1000.", "750.,250.,1000.", "750.,750.,1000.",   "250.,750.,1000.",
                            "250.,250.,0.",    "750.,250.,0.",    "750.,750.,0.",      "250.,750.,0.",
                            "500.,0.,0.001",   "0.3,0.4,1000.",   "999.7,0.4,1000.",   "999.7,999.6,1000.",
                            "0.3,999.6,1000."};
    for (int i = 0; i < int(std::size(points)); ++i)
        text += "#" + std::to_string(100 + i) + "=IFCCARTESIANPOINT((" + points[i] + "));";
    return text + begin + shell + "));";
}

// A cube of 1000 mm whose sides fall into squares, each with points of its own.
std::string makeFineCube(int squares)
{
    // Neighbouring squares share no points, so the importer has to find by position which corners
    // belong together. The loops run the same way round on opposite sides, so three of the six
    // sides look inwards and have to be turned.
    std::ostringstream out, faces;
    int id = 200;
    for (int side = 0; side < 6; ++side)
        for (int square = 0; square < squares * squares; ++square) {
            // A square takes seven numbers: four points, then loop, bound and face. The first uses
            // #200 to #206, the next starts at #207.
            const int first = id;
            for (const auto& [u, v] : {std::pair(0, 0), {1, 0}, {1, 1}, {0, 1}}) {
                double p[3];
                // side / 2 is the axis at right angles to the side, side % 2 picks the plane at 0
                // or at 1000. The other two axes follow in a circle: side 3 lies at Y = 1000, with
                // u along Z and v along X.
                p[side / 2] = side % 2 * 1000;
                p[(side / 2 + 1) % 3] = (square % squares + u) * 1000. / squares;
                p[(side / 2 + 2) % 3] = (square / squares + v) * 1000. / squares;
                // STEP tells real numbers by their decimal point, so showpoint is needed to write
                // 1000 as 1000.00; integers such as id are not touched by it.
                out << "#" << id++ << "=IFCCARTESIANPOINT((" << std::showpoint << p[0] << "," << p[1] << "," << p[2]
                    << "));";
            }
            out << "#" << id << "=IFCPOLYLOOP((#" << first << ",#" << first + 1 << ",#" << first + 2 << ",#"
                << first + 3 << "));#" << id + 1 << "=IFCFACEOUTERBOUND(#" << id << ",.T.);#" << id + 2 << "=IFCFACE((#"
                << id + 1 << "));";
            faces << (first == 200 ? "#" : ",#") << id + 2;
            id += 3;
        }
    return out.str() + "#1=IFCFACETEDBREP(#2);#2=IFCCLOSEDSHELL((" + faces.str() + "));";
}

} // namespace

// Compares the volume of each body with the one from its formula. The polygon of the half spaces
// reaches from X = 1000 to 3000 and so covers the last metre of the wall: a level cut takes 1 x
// 0.3 x 0.5 = 0.15 m3 above 2500 and 0.75 below.
TEST(SolidImporterTest, ReadsBodies)
{
    // Half spaces over the last metre of the wall.
    const std::string overEnd = "#1=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#90,#2);#3=IFCPOLYLINE((#4,#5,#6,#7,#4));"
                                "#4=IFCCARTESIANPOINT((1000.,-500.));#5=IFCCARTESIANPOINT((3000.,-500.));"
                                "#6=IFCCARTESIANPOINT((3000.,500.));#7=IFCCARTESIANPOINT((1000.,500.));"
                                "#8=IFCPLANE(#9);#9=IFCAXIS2PLACEMENT3D(#10,#11,#12);#12=IFCDIRECTION((0.,1.,0.));"
                                "#10=IFCCARTESIANPOINT((1500.,0.,2500.));#2=IFCPOLYGONALBOUNDEDHALFSPACE(";
    // The nearly upright plane passes X = 1500 at the height 2500 and moves 100 mm per metre of
    // height, so it meets the floor at 1750 and the top at 1450. Beyond it lie 250 mm of wall at
    // the floor and 550 at the top, 400 on average: 0.4 x 3 x 0.3 = 0.36 m3. The cut must
    // therefore reach down to the floor, far below the place of the polygon.
    const struct
    {
        const char* name;
        std::string text;
        // For the quarter turn this is the profile times the way of its middle: 0.1 x 0.05 x pi /
        // 2 = 0.00785. The circle of the ball lies across the axis, so a whole turn covers the
        // ball twice, and yet it must count once: 4 / 3 x pi x 0.125 = pi / 6.
        double volume; // in m3
    } cases[] = {
        {"extrusion without a place", "#1=IFCEXTRUDEDAREASOLID(#86,$,#82,1000.);", 4 * 0.3},
        {"slanting extrusion", "#1=IFCEXTRUDEDAREASOLID(#86,#81,#2,2000.);#2=IFCDIRECTION((1.,0.,1.));",
         4 * 0.3 * 2 * std::sqrt(0.5)},
        {"quarter turn",
         "#1=IFCREVOLVEDAREASOLID(#2,#81,#5,90.);#2=IFCRECTANGLEPROFILEDEF(.AREA.,$,#3,100.,50.);"
         "#3=IFCAXIS2PLACEMENT2D(#4,$);#4=IFCCARTESIANPOINT((1000.,0.));#5=IFCAXIS1PLACEMENT(#80,#6);"
         "#6=IFCDIRECTION((0.,1.,0.));",
         0.007853982},
        {"ball turned from a whole circle",
         "#1=IFCREVOLVEDAREASOLID(#2,#81,#5,360.);#2=IFCCIRCLEPROFILEDEF(.AREA.,$,#85,500.);"
         "#5=IFCAXIS1PLACEMENT(#80,#6);#6=IFCDIRECTION((0.,1.,0.));",
         pi / 6},
        {"bend given as a piece of a circle", "#1=IFCSWEPTDISKSOLID(#2,50.,$,90.,180.);#2=IFCCIRCLE(#81,1000.);",
         pi * 0.0025 * pi / 2},
        {"bend past the start of its circle", "#1=IFCSWEPTDISKSOLID(#2,50.,$,270.,0.);#2=IFCCIRCLE(#81,1000.);",
         pi * 0.0025 * pi / 2},
        {"tube", "#1=IFCSWEPTDISKSOLID(#2,50.,45.,0.,1.);#2=IFCPOLYLINE((#80,#88));", 2.5 * pi * (0.0025 - 0.002025)},
        {"sphere", "#1=IFCSPHERE(#81,500.);", pi / 6},
        {"cone", "#1=IFCRIGHTCIRCULARCONE(#81,1000.,500.);", pi / 12},
        {"cylinder", "#1=IFCRIGHTCIRCULARCYLINDER(#81,1000.,500.);", pi / 4},
        {"pyramid", "#1=IFCRECTANGULARPYRAMID(#81,1000.,500.,600.);", 0.1},
        {"tree", "#1=IFCCSGSOLID(#2);#2=IFCBOOLEANRESULT(.UNION.,#90,#92);", 3.6 + 1 - 0.15},
        {"common part", "#1=IFCBOOLEANRESULT(.INTERSECTION.,#90,#92);", 0.15},
        {"difference", "#1=IFCBOOLEANRESULT(.DIFFERENCE.,#90,#92);", 3.6 - 0.15},
        // The agreement flag says that the normal points out of what is taken away.
        {"upper end cut off", "#1=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#90,#2);#2=IFCHALFSPACESOLID(#91,.F.);", 3},
        {"lower end cut off", "#1=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#90,#2);#2=IFCHALFSPACESOLID(#91,.T.);", 0.6},
        {"upper end cut off by a half space in a box",
         "#1=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#90,#2);#2=IFCBOXEDHALFSPACE(#91,.F.,#3);"
         "#3=IFCBOUNDINGBOX(#80,9.,9.,9.);",
         3},
        {"upper corner cut off", overEnd + "#91,.F.,#89,#3);", 3.6 - 0.15},
        {"lower corner cut off", overEnd + "#91,.T.,#89,#3);", 3.6 - 0.75},
        {"upper corner cut off at a slant", overEnd + "#8,.F.,#89,#3);#11=IFCDIRECTION((1.,0.,1.));", 3.6 - 0.15},
        {"end cut off nearly upright", overEnd + "#8,.F.,#89,#3);#11=IFCDIRECTION((10.,0.,1.));", 3.6 - 0.36},
        // A bow over its chord, 15 mm thick in the middle.
        {"thin curved plate cut in half",
         "#1=IFCBOOLEANRESULT(.DIFFERENCE.,#2,#10);#2=IFCEXTRUDEDAREASOLID(#3,#81,#82,1000.);"
         "#3=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#4);#4=IFCCOMPOSITECURVE((#5,#6),.F.);"
         "#5=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#7);#6=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#8);"
         "#7=IFCTRIMMEDCURVE(#9,(IFCPARAMETERVALUE(0.)),(IFCPARAMETERVALUE(20.)),.T.,.PARAMETER.);"
         "#8=IFCPOLYLINE((#11,#12));#9=IFCCIRCLE(#13,1000.);#13=IFCAXIS2PLACEMENT2D(#14,$);"
         "#14=IFCCARTESIANPOINT((0.,0.));#11=IFCCARTESIANPOINT((939.692621,342.020143));"
         "#12=IFCCARTESIANPOINT((1000.,0.));#10=IFCBLOCK(#15,200.,500.,900.);#15=IFCAXIS2PLACEMENT3D(#16,$,$);"
         "#16=IFCCARTESIANPOINT((900.,-100.,500.));",
         0.25 * (pi / 9 - std::sin(pi / 9))},
        {"plate with a great hole",
         "#1=IFCBOOLEANRESULT(.DIFFERENCE.,#2,#3);#2=IFCBLOCK(#81,1000.,1000.,10.);"
         "#3=IFCRIGHTCIRCULARCYLINDER(#4,100.,490.);#4=IFCAXIS2PLACEMENT3D(#5,$,$);"
         "#5=IFCCARTESIANPOINT((500.,500.,-50.));",
         0.01 * (1 - 0.2401 * pi)},
        {"what fills the hole",
         "#1=IFCBOOLEANRESULT(.INTERSECTION.,#2,#3);#2=IFCBLOCK(#81,1000.,1000.,10.);"
         "#3=IFCRIGHTCIRCULARCYLINDER(#4,100.,490.);#4=IFCAXIS2PLACEMENT3D(#5,$,$);"
         "#5=IFCCARTESIANPOINT((500.,500.,-50.));",
         0.01 * 0.2401 * pi},
        {"cut that leaves nothing isn't made",
         "#1=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#90,#2);#2=IFCHALFSPACESOLID(#3,.T.);#3=IFCPLANE(#4);"
         "#4=IFCAXIS2PLACEMENT3D(#5,$,$);#5=IFCCARTESIANPOINT((0.,0.,9000.));",
         3.6},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        const SPtr<MbSolid> solid = importItem(solidText(test.text));
        EXPECT_TRUE(solid->IsClosed());
        // The volume comes in mm3. The tolerance is a thousandth of the expected value and not a
        // fixed amount, because the bodies range from 4.45 m3 for the tree down to about 0.0018
        // for the halved bow.
        EXPECT_NEAR(solid->GetVolume() * 1e-9, test.volume, 1e-3 * test.volume);
    }
}

// An opening that stops a hair before the far side must go right through, while a real niche keeps
// its back and a mere touch cuts nothing. The number of faces tells these apart: a box has 6, a
// hole through it adds 4, a niche 5.
TEST(SolidImporterTest, LeavesNoSkinsInOpenings)
{
    // A block of 500 x 500 mm goes into the wall from the front, or touches a sheet of a millimetre from below.
    const std::string wall = "#90", sheet = "#3";
    const struct
    {
        const char* name;
        // The back of the wall is at Y = 150. The window ends at -200 + 349.4 = 149.4, and the 0.6
        // mm left must go; the niche ends at 130, and its 20 mm stay. The block under the sheet
        // ends at 0, just touching it, or at 0.999, a thousandth of a millimetre below the top.
        std::string body, corner, size;
        size_t faces;
    } cases[] = {
        {"a window that ends just before the back", wall, "500.,-200.,1000.", "500.,349.4,500.", 10},
        {"a niche", wall, "500.,-200.,1000.", "500.,330.,500.", 11},
        {"a door that begins just above the floor", wall, "500.,-200.,0.5", "500.,400.,2000.", 10},
        {"a sheet that isn't cut", sheet, "500.,500.,-100.", "500.,500.,100.", 6},
        {"a sheet that is", sheet, "500.,500.,-100.", "500.,500.,100.999", 10},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        const SPtr<MbSolid> solid = importItem(
            solidText("#1=IFCBOOLEANRESULT(.DIFFERENCE.," + test.body +
                      ",#4);#3=IFCBLOCK(#81,2000.,2000.,1.);"
                      "#4=IFCBLOCK(#5," +
                      test.size + ");#5=IFCAXIS2PLACEMENT3D(#6,$,$);#6=IFCCARTESIANPOINT((" + test.corner + "));"));
        EXPECT_EQ(solid->GetFacesCount(), test.faces);
        EXPECT_TRUE(solid->IsClosed());
    }
}

// The order of the operations counts. A piece that is cut, filled and partly cut again leaves 1000
// - 20 = 980 mm; making all cuts at the end would leave 950. In the last case the first cut
// removes the whole beam and the second would remove the added piece too, so that one isn't made
// and 100 mm stay.
TEST(SolidImporterTest, FollowsChainsOfBooleans)
{
    // A beam of a metre, and blocks of the same section that are added or taken away one after the other.
    struct Block
    {
        const char* operation;
        // Millimetres along the beam, which itself runs from 0 to 1000: {cut, 300.1, 100} takes
        // away 300.1 to 400.1. The hole before it ends at 300, and the expected 699.9 says that
        // the slice of 0.1 mm between them goes too.
        double from, length;
    };
    const char *add = ".UNION.", *cut = ".DIFFERENCE.";
    const struct
    {
        const char* name;
        std::vector<Block> blocks;
        double length; // of what comes out
    } cases[] = {
        {"a hole that ends just before another one", {{cut, 200, 100}, {cut, 500, 100}, {cut, 300.1, 100}}, 699.9},
        {"overlapping pieces", {{add, 900, 200}, {add, 1050, 200}, {add, 1200, 100}}, 1300},
        {"a hole that is filled and cut again", {{cut, 100, 50}, {add, 100, 50}, {cut, 100, 20}}, 980},
        {"cuts that would leave nothing together", {{add, 2000, 100}, {cut, -10, 1020}, {cut, 1990, 120}}, 100},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        std::ostringstream text;
        text << std::showpoint << std::setprecision(9) << "#2=IFCBLOCK(#81,1000.,100.,100.);";
        int last = 2, id = 200;
        for (const auto& [operation, from, length] : test.blocks) {
            // The binding refers into the vector, so equal addresses mean the last block, and its
            // result gets #1, where importItem begins. With a copy of the element the addresses
            // would not match and #1 would be missing. The list must not be empty for the same
            // reason.
            const int result = &operation == &test.blocks.back().operation ? 1 : id + 3;
            text << "#" << id << "=IFCCARTESIANPOINT((" << from << ",0.,0.));#" << id + 1 << "=IFCAXIS2PLACEMENT3D(#"
                 << id << ",$,$);#" << id + 2 << "=IFCBLOCK(#" << id + 1 << "," << length << ",100.,100.);#" << result
                 << "=IFCBOOLEANRESULT(" << operation << ",#" << last << ",#" << id + 2 << ");";
            // The result is the first operand of the next operation. A block uses four numbers,
            // #200 to #202 for point, place and block and #203 for its result, unless that is the
            // last.
            last = result;
            id += 4;
        }
        const SPtr<MbSolid> solid = importItem(solidText(text.str()));
        EXPECT_TRUE(solid->IsClosed());
        // The section is 100 x 100 mm, so the volume divided by 10000 is the length left. The
        // tolerance of 0.01 mm tells 699.9 from 700.
        EXPECT_NEAR(solid->GetVolume() / 10000, test.length, 0.01);
    }
}

// The cube must come out closed and in its exact size although faces are doubled, missing, turned,
// too small or degenerate. Where there is a shaft of 500 x 500 mm through it, 1 - 0.25 = 0.75 m3
// remain.
TEST(SolidImporterTest, ReadsFacesHoweverDirty)
{
    const std::vector<std::string> walls = {"0154", "1265", "2376", "3047"};
    const struct
    {
        const char* name;
        // With "1g032" a normal taken from the first three points would be wrong: 1, g and 0 span
        // a sliver in the plane of the front wall, Y = 0, so it would lie level instead of
        // pointing down.
        std::vector<std::string> faces; // beside the walls of the cube
        double volume;                  // in m3
        const char* body = "IFCFACETEDBREP(#2)";
    } cases[] = {
        {"cube", {"0321", "4567"}, 1},
        {"a loop turned round", {"0123", "4567"}, 1},
        {"points twice in a row", {"0032110", "4456677"}, 1},
        {"a hole of two points", {"0321", "4567/89"}, 1},
        {"a face of two points", {"0321", "4567", "01"}, 1},
        {"a missing face", {"0321"}, 1},
        {"each face twice", {"0321", "4567", "0154", "1265", "2376", "3047", "0321", "4567"}, 1},
        {"a lid a little too small", {"0321", "hijk"}, 1},
        {"the first three points nearly in line", {"1g032", "4567", "01g"}, 1},
        {"a shaft through it, its hole given first", {"0321/cdef", "89ab/4567", "cd98", "dea9", "efba", "fc8b"}, 0.75},
        {"the same shaft as a void",
         {"0321", "4567", "", "89ab", "cdef", "cd98", "dea9", "efba", "fc8b"},
         0.75,
         "IFCFACETEDBREPWITHVOIDS(#2,(#3))"},
        {"a box and its lid", {"0321", "", "4567"}, 1, "IFCSHELLBASEDSURFACEMODEL((#2,#3))"},
        {"a box named twice", {"0321", "4567"}, 1, "IFCSHELLBASEDSURFACEMODEL((#2,#2))"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        // The walls go in first and so belong to shell #2; an empty entry among the faces of the
        // case starts #3. The box and its lid are thus a shell of five faces and one of a single
        // face.
        std::vector<std::string> faces = walls;
        faces.insert(faces.end(), test.faces.begin(), test.faces.end());
        const SPtr<MbSolid> solid = importItem(solidText(makeShell(faces, test.body)));
        EXPECT_TRUE(solid->IsClosed());
        // 1000 mm3 of tolerance is narrow enough for the lid that is too small: drawing the walls
        // in to its corners would cost about 0.0007 m3.
        EXPECT_NEAR(solid->GetVolume() * 1e-9, test.volume, 1e-6);
    }
    // Six sides of 16 x 16 squares make 1536 faces with 6144 points.
    const SPtr<MbSolid> fine = importItem(solidText(makeFineCube(16)));
    EXPECT_TRUE(fine->IsClosed());
    EXPECT_NEAR(fine->GetVolume() * 1e-9, 1, 1e-6);
}

// A face takes its own colour first, then that of its shell. Face #206 is red inside the black
// shell #2, #203 has just the black of the shell, and the face in #3 has no style at all.
TEST(SolidImporterTest, ColoursFacesLikeTheirShell)
{
    // The id is the front part of five numbers: "50" gives #500 to #504, a chain from the styled
    // item down to the colour.
    const auto makeColor = [](const std::string& id, const std::string& item, const std::string& rgb) {
        return "#" + id + "0=IFCSTYLEDITEM(" + item + ",(#" + id + "1),$);#" + id +
               "1=IFCPRESENTATIONSTYLEASSIGNMENT((#" + id + "2));#" + id + "2=IFCSURFACESTYLE($,.BOTH.,(#" + id +
               "3));#" + id + "3=IFCSURFACESTYLESHADING(#" + id + "4);#" + id + "4=IFCCOLOURRGB($," + rgb + ");";
    };
    // Two faces in the first shell, #203 and #206, and one in the second.
    StepText file = solidText(makeShell({"0321", "4567", "", "0154"}, "IFCSHELLBASEDSURFACEMODEL((#2,#3))") +
                              makeColor("50", "#2", "0.,0.,0.") + makeColor("51", "#206", "1.,0.,0."));
    // The styled item refers to the shell or face and not the other way round, so the way from a
    // face to its colour leads through inverse attributes, which have to be there before the
    // import.
    file.model.resolveInverseAttributes();
    const SPtr<MbSolid> solid = importItem(file);
    // The three faces look down, sideways and up, so the Z of the normal tells them apart in
    // whatever order the solid holds them.
    std::map<double, std::optional<MbColor>> colors; // by how far a face looks up
    for (size_t i = 0; i < solid->GetFacesCount(); ++i)
        colors[solid->GetFace(i)->GetNormal().z] = solid->GetFace(i)->GetColor();
    EXPECT_EQ(colors, (decltype(colors){{-1, MbColor(0, 0, 0)}, {0, std::nullopt}, {1, MbColor(255, 0, 0)}}));
}

// The message must match exactly. A boolean that has itself as an operand, on either side, must
// end with a message and not in endless recursion.
TEST(SolidImporterTest, NamesWhatIsWrongWithABody)
{
    const struct
    {
        std::string text;
        const wchar_t* message;
    } cases[] = {
        {"#1=IFCEXTRUDEDAREASOLID(#86,#81,#82,0.);", L"The depth of an extrusion must be positive"},
        {"#1=IFCEXTRUDEDAREASOLID(#86,#81,$,5.);", L"A required attribute is missing"},
        {"#1=IFCREVOLVEDAREASOLID(#86,#81,$,5.);", L"A required attribute is missing"},
        {"#1=IFCSURFACECURVESWEPTAREASOLID(#86,#81,$,0.,1.,#91);", L"Not implemented"},
        {"#1=IFCSWEPTDISKSOLID($,$,$,0.,1.);", L"No directrix"},
        {"#1=IFCSWEPTDISKSOLID(#2,5.,$,0.,1.);#2=IFCPOLYLINE((#80,#80));", L"No baseline"},
        {"#1=IFCSWEPTDISKSOLID(#2,$,$,0.,1.);#2=IFCPOLYLINE((#80,#88));", L"No radius"},
        {"#1=IFCSWEPTDISKSOLID(#2,5.,6.,0.,1.);#2=IFCPOLYLINE((#80,#88));", L"Incorrect inner radius"},
        {"#1=IFCFACETEDBREP($);", L"A required attribute is missing"},
        {makeShell({"01", "22"}), L"Couldn't create solid"},
        {"#1=IFCBOOLEANRESULT(.UNION.,$,#90);", L"A required attribute is missing"},
        {"#1=IFCBOOLEANRESULT($,#90,#92);", L"A required attribute is missing"},
        {"#1=IFCBOOLEANRESULT(.UNION.,#90,#2);#2=IFCHALFSPACESOLID(#91,.F.);",
         L"A half space can't be added to a body"},
        {"#1=IFCBOOLEANRESULT(.UNION.,#1,#90);", L"The entity contains itself or is nested too deeply"},
        {"#1=IFCBOOLEANRESULT(.UNION.,#90,#1);", L"The entity contains itself or is nested too deeply"},
    };
    for (const auto& test : cases) {
        const StepText file = solidText(test.text);
        // Keeping the first operand is turned off here, unlike in the other tests. The cases have
        // no names, so the text of the body is printed when a message differs.
        EXPECT_EQ(importError([&] { importItem(file, false); }), test.message) << test.text;
    }
}
