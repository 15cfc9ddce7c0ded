/*
 * Reads IFC text into a project and checks which walls, openings, doors and windows the model
 * holds afterwards, where they sit and how much they cut away. The helpers at the top write
 * fragments of a file whose entities refer to each other by fixed numbers, so a fragment needs the
 * wall or the opening that it names in the same text. Other tests build a project, export it and
 * read the text back, at times after editing it. What the model can't hold as an opening has to
 * survive as a mesh, which is why so many checks compare volumes.
 */
#include "aecmath/Curves.h"
#include "aecmath/Solids.h"
#include "ifc2x3/IfcDoor.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcRelFillsElement.h"
#include "ifc2x3/IfcWallStandardCase.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/Window.h"
#include "model/openings/WindowStyleDesc.h"
#include "refhost/ExportedFile.h"
#include "refhost/ExportedProducts.h"
#include "refhost/Measure.h"
#include "refhost/WallText.h"

#include <gmock/gmock.h>

#include <regex>

using namespace aec;
using namespace refhost::test;
using aecmath::ePrimitiveForm;
using drawing::CIfcMeshShape;
using drawing::CWall;
using drawing::CWindow;
using refhost::Project;

namespace {

// An opening in the wall, a profile extruded from a point in the wall's coordinates.
std::string makeOpening(const char* point, const char* axis, const char* axisX, const char* depth, const char* profile)
{
    // Uses numbers from 130 to 143 and leans on the text around it for the wall #100, its
    // placement #101, and #12 and #114. The profile goes last because it may bring entities of its
    // own. It has to come without a final semicolon, which is added here.
    std::ostringstream out;
    out << "#130=IFCRELVOIDSELEMENT('7',$,$,$,#100,#131);\n"
        << "#131=IFCOPENINGELEMENT('8',$,$,$,$,#132,#134,$);\n"
        << "#132=IFCLOCALPLACEMENT(#101,#114);\n"
        << "#134=IFCPRODUCTDEFINITIONSHAPE($,$,(#135));\n"
        << "#135=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#136));\n"
        << "#136=IFCEXTRUDEDAREASOLID(#140,#137,#12," << depth << ");\n"
        << "#137=IFCAXIS2PLACEMENT3D(#138,#139,#141);\n"
        << "#138=IFCCARTESIANPOINT(" << point << ");\n"
        << "#139=IFCDIRECTION(" << axis << ");\n"
        << "#141=IFCDIRECTION(" << axisX << ");\n"
        << "#142=IFCAXIS2PLACEMENT2D(#143,$);\n"
        << "#143=IFCCARTESIANPOINT((0.,0.));\n"
        << "#140=" << profile << ";\n";
    return out.str();
}

// In front of the wall, looking at it; upwards the profile's Y axis points up.
std::string makeOpeningAt(const char* point, const char* profile)
{
    // The extrusion runs towards smaller y. With Z as (0, -1, 0) and X as (1, 0, 0) the cross
    // product gives (0, 0, 1) for Y. From a point at y 300 a depth of 400 ends at -100, right
    // through a wall that covers 0 to 250.
    return makeOpening(point, "(0.,-1.,0.)", "(1.,0.,0.)", "400.", profile);
}

// The profile is centred on its placement, so a door of 2100 stands on the floor when its point is
// at z 1050.
constexpr const char* c_door = "IFCRECTANGLEPROFILEDEF(.AREA.,$,#142,900.,2100.)";

// A box of faces, in the wall's coordinates.
std::string makeOpeningOfFaces(const MbCartPoint3D& low, const MbCartPoint3D& high)
{
    std::ostringstream out;
    // Fixed notation writes 1050 as 1050.000000. Reals in such a file need their decimal point,
    // which the default format would leave out.
    out << std::fixed
        << replaced(makeOpeningAt("(0.,0.,0.)", c_door), "IFCEXTRUDEDAREASOLID(#140,#137,#12,400.)",
                    "IFCFACETEDBREP(#180)")
        << "#180=IFCCLOSEDSHELL((#200,#203,#206,#209,#212,#215));\n";
    // The bits of i pick the coordinates: bit 0 is for x, bit 1 for y and bit 2 for z. Corner 5,
    // binary 101, is high in x, low in y and high in z.
    for (int i = 0; i < 8; ++i)
        out << "#" << 190 + i << "=IFCCARTESIANPOINT((" << (i & 1 ? high : low).x << "," << (i & 2 ? high : low).y
            << "," << (i & 4 ? high : low).z << "));\n";
    // Each row goes counterclockwise as seen from outside, so that the normals of the faces point
    // out of the box. The first row is the bottom, seen from below.
    constexpr int corners[][4] = {{0, 2, 3, 1}, {4, 5, 7, 6}, {0, 1, 5, 4}, {2, 6, 7, 3}, {0, 4, 6, 2}, {1, 3, 7, 5}};
    for (int face = 0; face < 6; ++face) {
        const auto& [a, b, c, d] = corners[face];
        // A face takes three numbers, for itself, its bound and its loop: 200 to 202, then 203 to
        // 205. That is why the shell lists every third number from 200 to 215.
        out << numbered(200 + 3 * face, "@=IFCFACE((@1));\n@1=IFCFACEOUTERBOUND(@2,.T.);\n@2=IFCPOLYLOOP((#") << 190 + a
            << ",#" << 190 + b << ",#" << 190 + c << ",#" << 190 + d << "));\n";
    }
    return out.str();
}

// A closed outline through these points.
std::string makePolygon(std::initializer_list<const char*> points)
{
    // The list of numbers and the points themselves grow together from #150 on. The list ends with
    // a comma, after which #150 is named once more to close the outline. The last semicolon and
    // line break of the text are cut off, since whoever uses the profile ends the record.
    std::string list, text;
    int id = 150;
    for (const char* point : points) {
        list += "#" + std::to_string(id) + ",";
        text += "#" + std::to_string(id++) + "=IFCCARTESIANPOINT(" + point + ");\n";
    }
    return "IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#149);\n#149=IFCPOLYLINE((" + list + "#150));\n" +
           text.substr(0, text.size() - 2);
}

// A door in the opening, 900 wide, with this X axis.
std::string makeFilling(const char* axisX)
{
    // Goes with the text of makeOpening: the door fills #131, stands in its placement #132 and
    // starts at the same point #138. Tests turn it into a window by replacing IFCDOOR. The X axis
    // decides to which side it looks.
    return std::string("#170=IFCRELFILLSELEMENT('9',$,$,$,#131,#171);\n"
                       "#171=IFCDOOR('10',$,'Door',$,$,#172,#174,$,$,$);\n"
                       "#172=IFCLOCALPLACEMENT(#132,#173);\n"
                       "#173=IFCAXIS2PLACEMENT3D(#138,#12,#175);\n"
                       "#175=IFCDIRECTION(") +
           axisX +
           ");\n#174=IFCPRODUCTDEFINITIONSHAPE($,$,(#176));\n"
           "#176=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#177));\n"
           "#177=IFCEXTRUDEDAREASOLID(#178,#114,#12,2100.);\n"
           "#178=IFCRECTANGLEPROFILEDEF(.AREA.,$,#142,900.,50.);\n";
}

// The volume of the only window when a wall has become thicker.
double measureWindowAfterChange(Project& project)
{
    // The last wall gets 60 thicker, so that the window has to follow a wall other than the one it
    // was read with. Each call changes the project again, so whatever needs the walls as they were
    // read must be checked before.
    project.change<CWall>(project.getAll<CWall>().back()->getId(),
                          [](CWall& wall) { wall.setThickness(wall.getThickness() + 60); });
    MbMatrix3D matrix;
    const auto body = project.geometry().getPlaceholderGeometry(project.getAll<CWindow>().at(0)->getId(), matrix);
    double volume = 0;
    for (const auto& solids : body->groups)
        for (const auto& solid : solids)
            volume += solid->GetVolume();
    return volume;
}

} // namespace

// The wall runs along X from 0 to 5000; it covers y from 0 to 250 and is 3000 high.
TEST(OpeningImport, TakesOpeningsAlongWithTheirWalls)
{
    // 1000 wide, 1000 high on one side and 1500 on the other: 1.25 m2, which takes 1.25 * 0.25 =
    // 0.3125 m3 from a wall 250 thick.
    const std::string gable = makePolygon({"(0.,0.)", "(1000.,0.)", "(1000.,1500.)", "(0.,1000.)"});
    const struct
    {
        const char* name;
        std::string text;
        ePrimitiveForm kind;
        // Width and height are those of the whole opening, even where a part of it lies beyond the
        // wall. The bottom is its lower edge: a circle of radius 500 around z 1500 begins at 1000.
        double width, height, bottom;
        double middle; // from the wall's start
        // Just what lies in the wall. The door around 4900 begins at 4450 and the wall ends at
        // 5000, so 0.55 of its 0.9 m counts. The two pieces around 1500 and 1900 overlap and form
        // one opening from 1050 to 2350, which takes 0.25 * 2.1 * 1.3 = 0.6825.
        double cut;    // m3
        // An extrusion towards smaller y gives true. One towards larger y, one straight up or down
        // and a box of faces give false. A window in the opening overrules that with its own
        // direction, and the gable then changes from a right to a left one.
        bool isReversed = true;
    } cases[] = {
        {"a door", makeOpeningAt("(1500.,300.,1050.)", c_door), ePrimitiveForm::Rectangle, 900, 2100, 0, 1500, 0.4725},
        {"extruded away from its axis", replaced(makeOpeningAt("(1500.,-50.,1050.)", c_door), "#137,#12", "#137,#13"),
         ePrimitiveForm::Rectangle, 900, 2100, 0, 1500, 0.4725, false},
        {"beyond the wall's end", makeOpeningAt("(4900.,300.,1050.)", c_door), ePrimitiveForm::Rectangle, 900, 2100, 0,
         4900, 0.25 * 2.1 * 0.55},
        {"with its middle beyond the end", makeOpeningAt("(5300.,300.,1050.)", c_door), ePrimitiveForm::Rectangle, 900,
         2100, 0, 5300, 0.25 * 2.1 * 0.15},
        {"a turned circle",
         makeOpening("(2000.,300.,1500.)", "(0.,-1.,0.)", "(1.,0.,1.)", "400.",
                     "IFCCIRCLEPROFILEDEF(.AREA.,$,#142,500.)"),
         ePrimitiveForm::Ellipse, 1000, 1000, 1000, 2000, 0.25 * M_PI / 4},
        {"a half gable, seen from behind", makeOpeningAt("(1000.,300.,500.)", gable.c_str()),
         ePrimitiveForm::RightTrapeze, 1000, 1500, 500, 1500, 0.3125},
        {"the same with a window that looks along the wall",
         makeOpeningAt("(1000.,300.,500.)", gable.c_str()) +
             replaced(makeFilling("(1.,0.,0.)"), "IFCDOOR", "IFCWINDOW"),
         ePrimitiveForm::LeftTrapeze, 1000, 1500, 500, 1500, 0.3125, false},
        {"the same with a door, which looks against its opening",
         makeOpeningAt("(1000.,300.,500.)", gable.c_str()) + makeFilling("(1.,0.,0.)"), ePrimitiveForm::RightTrapeze,
         1000, 1500, 500, 1500, 0.3125},
        {"upwards", makeOpening("(1500.,125.,200.)", "(0.,0.,1.)", "(1.,0.,0.)", "2100.", c_door),
         ePrimitiveForm::Rectangle, 900, 2100, 200, 1500, 0.4725, false},
        {"downwards", makeOpening("(1500.,125.,2300.)", "(0.,0.,-1.)", "(1.,0.,0.)", "2100.", c_door),
         ePrimitiveForm::Rectangle, 900, 2100, 200, 1500, 0.4725, false},
        {"as a box of faces", makeOpeningOfFaces({1050, -50, 200}, {1950, 300, 2300}), ePrimitiveForm::Rectangle, 900,
         2100, 200, 1500, 0.4725, false},
        {"in two pieces",
         replaced(makeOpening("(1500.,125.,200.)", "(0.,0.,1.)", "(1.,0.,0.)", "2100.", c_door), "(#136)",
                  "(#136,#160)") +
             "#160=IFCEXTRUDEDAREASOLID(#140,#161,#12,2100.);\n#161=IFCAXIS2PLACEMENT3D(#162,$,$);\n"
             "#162=IFCCARTESIANPOINT((1900.,125.,200.));\n",
         ePrimitiveForm::Rectangle, 1300, 2100, 200, 1700, 0.6825, false},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Project project;
        const Log log;
        project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + expected.text));
        EXPECT_EQ(log.errors, std::vector<std::string>());
        const auto walls = project.getAll<CWall>();
        const auto holes = project.getAll<drawing::CHole>();
        ASSERT_EQ(walls.size(), 1u);
        ASSERT_EQ(holes.size(), 1u);
        const CHoleParametricForm form = holes[0]->getRepresentation().form;
        EXPECT_EQ(form.kind, expected.kind);
        EXPECT_NEAR(form.width, expected.width, 1e-6);
        EXPECT_NEAR(form.height, expected.height, 1e-6);
        EXPECT_NEAR(holes[0]->getVerticalExtent().min, expected.bottom, 1e-6);
        EXPECT_EQ(holes[0]->getBaseData().getSegments().at(0).isReversed, expected.isReversed);
        // The import may shift the whole model, so the middle counts from the start of the wall
        // and not from the origin of the file.
        const MbCartPoint start = walls[0]->getGlobalBaseline().beginPoint();
        EXPECT_NEAR(holes[0]->getBaseMiddlePoint().x - start.x, expected.middle, 1e-6);
        EXPECT_EQ(walls[0]->getOwnedIds(), CItemIdSet({holes[0]->getId()}));
        EXPECT_NEAR(3.75 - getBody(project, walls[0]->getId()).GetVolume() * 1e-9, expected.cut, 1e-4);
    }
}

// The baseline of a file may go on beyond the wall.
TEST(OpeningImport, KeepsOpeningsNearTheEndsOfWalls)
{
    // Here the wall lies on the other side of its X axis, from y -250 to 0. The openings below
    // therefore start at y 50 and end, 400 further, at -350.
    const std::string wall = makeWall(-250, 0, 24);
    const struct
    {
        const char* name;
        std::string text;
        // In the first case the axis goes on to 5300 but the body ends at 5000, so the door, which
        // begins at 4650, cuts 0.35 m of it. In the second the end slants from x 5000 to 4750 and
        // the opening begins at 4800: it meets just a triangle with two sides of 0.2 m, over a
        // height of 2.1 m.
        double volume; // m3
    } cases[] = {
        {"its middle past the end",
         replaced(wall, "#108=IFCCARTESIANPOINT((5000.", "#108=IFCCARTESIANPOINT((5300.") +
             makeOpeningAt("(5100.,50.,1050.)", c_door),
         3.75 - 0.25 * 2.1 * 0.35},
        // At the baseline the wall ends at 4750, before the opening begins.
        {"in the point of a slanted end",
         replaced(wall, "IFCRECTANGLEPROFILEDEF(.AREA.,$,#112,5000.,250.000000)",
                  makePolygon({"(0.,-250.)", "(5000.,-250.)", "(4750.,0.)", "(0.,0.)"})) +
             makeOpeningAt("(5000.,50.,1050.)", "IFCRECTANGLEPROFILEDEF(.AREA.,$,#142,400.,2100.)"),
         4.875 * 0.25 * 3 - 0.2 * 0.2 / 2 * 2.1},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Project project;
        project.importFromIfc(makeFile(c_building + expected.text));
        const auto walls = project.getAll<CWall>();
        ASSERT_EQ(walls.size(), 1u);
        EXPECT_NEAR(getBody(project, walls[0]->getId()).GetVolume() * 1e-9, expected.volume, 1e-6);
    }
}

// What the model can't hold stays as it is, cut out of a mesh.
TEST(OpeningImport, LeavesOtherOpeningsInMeshes)
{
    const std::string door = makeOpeningAt("(1500.,300.,1050.)", c_door);
    const struct
    {
        const char* name;
        std::string text;
        // The niche starts at y 300 and is 200 deep, so it ends at y 100 and takes 0.15 of the
        // 0.25 m. The slanted cut is longer along the wall: with a cosine of 0.8 its width of 0.9
        // becomes 0.9 / 0.8 = 1.125 m. The recess goes right through, as a door would, and differs
        // by its object type alone.
        double volume; // of the wall, in m3
    } cases[] = {
        {"a recess", replaced(door, "'8',$,$,$,$", "'8',$,$,$,'Recess'"), 3.2775},
        {"a niche", replaced(door, "400.", "200."), 3.75 - 0.9 * 2.1 * 0.15},
        {"not at a right angle", makeOpening("(1500.,700.,1050.)", "(0.6,-0.8,0.)", "(0.8,0.6,0.)", "1500.", c_door),
         3.75 - 0.9 / 0.8 * 2.1 * 0.25},
        {"turned in the wall", replaced(makeOpeningAt("(1500.,300.,1500.)", c_door), "(1.,0.,0.)", "(0.8,0.,0.6)"),
         3.2775},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Project project;
        const Log log;
        project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + expected.text));
        EXPECT_THAT(log.errors, testing::IsEmpty());
        EXPECT_EQ(project.getAll<CWall>().size() + project.getAll<CWindow>().size(), 0u);
        const auto meshes = project.getAll<CIfcMeshShape>();
        ASSERT_EQ(meshes.size(), 1u);
        EXPECT_NEAR(aecmath::calculateVolume(*meshes[0]->getModel()) * 1e-9, expected.volume, 1e-6);
    }
}

// The second wall has no axis, so that it stays a mesh.
TEST(OpeningImport, CutsAllWallsThatNameAnOpening)
{
    // #90 shares the placement #101, the body #109 and the opening #131 with the first wall. The
    // opening becomes one window in the wall that can hold it and is cut from the mesh as well,
    // which leaves 3.75 - 0.4725 = 3.2775 m3.
    Project project;
    project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + makeOpeningAt("(1500.,300.,1050.)", c_door) +
                                   "#90=IFCWALLSTANDARDCASE('9',$,$,$,$,#101,#91,$);\n"
                                   "#91=IFCPRODUCTDEFINITIONSHAPE($,$,(#109));\n"
                                   "#92=IFCRELVOIDSELEMENT('10',$,$,$,#90,#131);\n"));
    EXPECT_EQ(project.getAll<CWall>().size(), 1u);
    EXPECT_EQ(project.getAll<CWindow>().size(), 1u);
    EXPECT_NEAR(aecmath::calculateVolume(*project.getAll<CIfcMeshShape>().at(0)->getModel()) * 1e-9, 3.2775, 1e-6);
}

// Above the wall, and in front of its face.
TEST(OpeningImport, LeavesOutWhatTakesNothingAway)
{
    // Around z 5000 the door reaches from 3950 to 6050, above a wall of 3000. From y -10 it is
    // extruded towards smaller y, away from the face at y 0. Either way the wall stays a wall and
    // gets no window.
    for (const char* place : {"(1500.,300.,5000.)", "(1500.,-10.,1050.)"}) {
        SCOPED_TRACE(place);
        Project project;
        project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + makeOpeningAt(place, c_door)));
        EXPECT_EQ(project.getAll<CWall>().size(), 1u);
        EXPECT_EQ(project.getAll<CWindow>().size(), 0u);
    }
}

TEST(OpeningImport, KeepsAWallWhoseOpeningHasNoDepth)
{
    Project project;
    const Log log;
    project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) +
                                   replaced(makeOpeningAt("(1500.,300.,1050.)", c_door), "400.", "1.E-9")));
    // A body 1e-9 deep can't be cut out. That is reported once, and the wall comes in as a mesh
    // with its full 3.75 m3.
    EXPECT_EQ(log.errors.size(), 1u);
    const auto meshes = project.getAll<CIfcMeshShape>();
    ASSERT_EQ(meshes.size(), 1u);
    EXPECT_NEAR(aecmath::calculateVolume(*meshes[0]->getModel()) * 1e-9, 3.75, 1e-6);
}

// Out and in again, in a straight wall and in a round one.
TEST(OpeningImport, BringsBackWhatWasExported)
{
    Project first;
    // Looks up the first level at each call, so the levels have to be in the project before the
    // first wall is added.
    const auto addWall = [&](const aecmath::CElement2D& baseline) {
        return first.add<CWall>([&](CWall& wall) {
            wall.setLevelId(first.objects().getIdsByType(drawing::CLevel::c_typeCode).toVector().front());
            wall.setThickness(300);
            wall.setGlobalBaseline(baseline);
        });
    };
    for (const double elevation : {0., 3000.})
        first.add<drawing::CLevel>([&](auto& level) { level.setElevation(elevation); });
    const std::uint32_t straight = addWall(aecmath::LineSegment({0, 0}, {0, 20000}));
    const std::uint32_t round = addWall(aecmath::ArcByCenter({10000, 0}, {5000, 0}, {5000, 5000}, true));
    // The forms 1 to 8 stand 2000 apart with a width of 1000, so they don't touch each other, and
    // their directions alternate. The opening added after them is 1600 wide around 2300 and begins
    // at 1500, as does the first one, which is 1000 wide around 2000. These two overlap and must
    // still come back as two.
    for (int kind = 1; kind <= 8; ++kind)
        first.addOpening({.point = {0, kind * 2000., 0},
                          .direction = kind % 2 ? aecmath::e_Forward : aecmath::e_Backward,
                          .supportWallId = straight},
                         {.form = {ePrimitiveForm(kind), 1500, 1000, 400, 400}}, 500);
    // It begins at the corner of the first one.
    first.addOpening({.point = {0, 2300, 0}, .supportWallId = straight}, {{.height = 600, .width = 1600}}, 500);
    // The vector (3000, 4000) is 5000 long, the radius of the round wall, so the point lies
    // exactly on its baseline.
    const MbCartPoint onArc = MbCartPoint(5000, 0) + MbVector(3000, 4000);
    first.addOpening({.point = {onArc.x, onArc.y, 0}, .supportWallId = round}, {{.height = 2100, .width = 900}});
    first.addOpening({.point = {10000, 0, 0}, .offset = 1500, .supportWallId = round},
                     {{.height = 700, .width = 3000}, eCuttingMode::Along}, 2200);

    Project second;
    const Log log;
    importText(second, exportText(first));
    EXPECT_THAT(log.errors, testing::IsEmpty());
    EXPECT_EQ(second.getAll<CWall>().size(), 2u);
    const auto before = first.getAll<CWindow>(), after = second.getAll<CWindow>();
    ASSERT_EQ(after.size(), before.size());
    // The first wall began at the origin, so the point where it begins now is the shift of the
    // whole model. Baselines have to be moved by it before they can be compared, while the
    // outlines of the forms are compared as they are.
    const MbVector shift = second.getAll<CWall>()[0]->getGlobalBaseline().beginPoint() - MbCartPoint();
    for (size_t i = 0; i < before.size(); ++i) {
        SCOPED_TRACE(i);
        const CHoleParametricForm a = before[i]->getRepresentation().form, b = after[i]->getRepresentation().form;
        EXPECT_EQ(b.kind, a.kind);
        EXPECT_EQ(after[i]->getCuttingMode(), before[i]->getCuttingMode());
        EXPECT_TRUE(
            aecmath::areEqualCurves(after[i]->getFormContour().get(), before[i]->getFormContour().get(), false, 1e-3));
        const SPtr<MbContour> baseline = before[i]->getCuttingBaseline();
        baseline->Move(shift);
        EXPECT_TRUE(aecmath::areEqualCurves(after[i]->getCuttingBaseline().get(), baseline.get(), false, 1e-3));
    }
}

// Files give each wall that a window cuts an opening of its own, with the same body. Walls beside each other aren't
// joined, so that no window of the model cuts both.
TEST(OpeningImport, ReadsWhatCutsSeveralWallsOnce)
{
    const struct
    {
        const char* name;
        aecmath::CElement2D second;
        // The bottom is that of the second wall. Above 0 it is also the height of the first one,
        // so that the second stands on it: the window from 900 to 900 + 1300 = 2200 then reaches
        // 200 into the upper wall, which starts at 2000.
        double bottom, x, width;
        // In one line the window ends at 4900 + 450 = 5350, well inside the second wall, and round
        // the corner at 4870, just 20 past its inner face at 4850. Both have to be read as a
        // single window. Beside each other, each wall keeps a window of its own.
        std::size_t windows;
    } cases[] = {
        {"round a corner", aecmath::LineSegment({5000, 0}, {5000, 4000}), 0, 4420, 900, 1},
        {"in one line", aecmath::LineSegment({5000, 0}, {9000, 0}), 0, 4900, 900, 1},
        {"above each other", aecmath::LineSegment({0, 0}, {5000, 0}), 2000, 2500, 900, 1},
        {"beside each other", aecmath::LineSegment({0, 350}, {5000, 350}), 0, 2500, 900, 2},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Project first;
        const std::uint32_t level = first.add<drawing::CLevel>([](auto&) {});
        first.add<drawing::CLevel>([](auto& upper) { upper.setElevation(6000); });
        const auto addWall = [&](const aecmath::CElement2D& baseline, double bottom, double height) {
            return first.add<CWall>([&](CWall& wall) {
                wall.setLevelId(level);
                wall.setThickness(300);
                wall.setHeight(height);
                wall.setElevationOffset(bottom);
                wall.setGlobalBaseline(baseline);
            });
        };
        const std::uint32_t wall =
            addWall(aecmath::LineSegment({0, 0}, {5000, 0}), 0, expected.bottom > 0 ? expected.bottom : 3000);
        addWall(expected.second, expected.bottom, 3000);
        first.connectWalls();
        CWindowStyleDesc style;
        first.addOpening({.point = {expected.x, 0, 0}, .supportWallId = wall},
                         {{.height = 1300, .width = expected.width}, eCuttingMode::Along}, 900,
                         {CWindow::c_typeCode, first.styles().add(style), 60});
        ExportedFile before(first);
        // The export has just one opening here, so the text is edited to give the second wall one
        // too. The body gets a depth of 1000 to go through both walls, and a new opening with the
        // same placement and body is tied to the second wall. Its records go in right before the
        // end of the data section.
        if (expected.windows == 2) {
            const auto opening = before.get<IfcOpeningElement>().at(0);
            const auto number = [](const auto& entity) { return "#" + std::to_string(entity->m_entity_id); };
            before.text = replaced(before.text, ",310.);", ",1000.);"); // how deep it is
            before.text =
                replaced(before.text, "ENDSEC;\nEND-",
                         "#90000=IFCOPENINGELEMENT('1',$,$,$,$," + number(opening->m_ObjectPlacement) + "," +
                             number(opening->m_Representation) + ",$);\n#90001=IFCRELVOIDSELEMENT('2',$,$,$," +
                             number(before.get<IfcWallStandardCase>().at(1)) + ",#90000);\nENDSEC;\nEND-");
        }

        Project second;
        importText(second, before.text);
        EXPECT_EQ(second.getAll<CWall>().size(), 2u);
        EXPECT_EQ(second.getAll<CWindow>().size(), expected.windows);
        const ExportedFile after(second);
        // Each wall has its own opening again in the new file, but there is one filling: a window
        // must not be doubled because two openings describe it.
        EXPECT_EQ(after.get<IfcOpeningElement>().size(), 2u);
        EXPECT_EQ(after.get<IfcRelFillsElement>().size(), 1u);
        if (expected.windows == 2) // no volume to compare with: the first project knows nothing of the added opening
            continue;
        for (std::size_t i = 0; i < 2; ++i) {
            EXPECT_NEAR(getNumbers(*after.get<IfcWallStandardCase>().at(i)).at(L"NetVolume"),
                        getNumbers(*before.get<IfcWallStandardCase>().at(i)).at(L"NetVolume"), 1e3);
        }
    }
}

// The first wall loses no more than a bit of its end.
TEST(OpeningImport, ReadsWhatReachesIntoTheCornerOfItsWall)
{
    Project first, second;
    const std::uint32_t level = first.add<drawing::CLevel>([](auto&) {});
    std::uint32_t last = 0;
    for (const auto& baseline : {aecmath::LineSegment({0, 0}, {5000, 0}), aecmath::LineSegment({0, 4000}, {0, 0})})
        last = first.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setThickness(300);
            wall.setGlobalBaseline(baseline);
        });
    first.connectWalls();
    // Around y 600 with a width of 1300 the opening runs from -50 to 1250. It passes the corner at
    // y 0 by 50 and so gets into the first wall too, yet it has to stay one opening.
    first.addOpening({.point = {0, 600, 0}, .supportWallId = last}, {{.height = 1300, .width = 1300}}, 900);
    importText(second, exportText(first));
    EXPECT_EQ(second.getAll<CWall>().size(), 2u);
    EXPECT_EQ(second.getAll<drawing::CHole>().size(), 1u);
}

// Two leaves of a wall share the body of their openings, which ends above them. One leaf has no axis.
TEST(OpeningImport, LeavesTheWallAboveWhole)
{
    // The opening is centred at z 2000 and reaches from 950 to 3050, which is 50 into the wall
    // that stands on top at 3000. #80 is the leaf without an axis: it shares placement and body
    // with the first wall and has its own opening #82 around the same shape. No relation names an
    // opening of #90.
    Project project;
    project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + makeOpeningAt("(1500.,300.,2000.)", c_door) +
                                   "#80=IFCWALLSTANDARDCASE('9',$,$,$,$,#101,#81,$);\n"
                                   "#81=IFCPRODUCTDEFINITIONSHAPE($,$,(#109));\n"
                                   "#82=IFCOPENINGELEMENT('10',$,$,$,$,#132,#134,$);\n"
                                   "#83=IFCRELVOIDSELEMENT('11',$,$,$,#80,#82);\n"
                                   "#90=IFCWALLSTANDARDCASE('12',$,'Above',$,$,#91,#104,$);\n"
                                   "#91=IFCLOCALPLACEMENT(#7,#92);\n"
                                   "#92=IFCAXIS2PLACEMENT3D(#93,$,$);\n"
                                   "#93=IFCCARTESIANPOINT((0.,0.,3000.));\n"
                                   "#94=IFCRELASSOCIATESMATERIAL('13',$,$,$,(#90),#24);\n"));
    const ExportedFile file(project);
    const auto walls = file.get<IfcWallStandardCase>();
    ASSERT_EQ(walls.size(), 2u);
    // The wall above comes first in the file and is whole. The lower one loses what lies below its
    // top, 3000 - 950 = 2050 high.
    EXPECT_NEAR(getNumbers(*walls[0]).at(L"NetVolume"), 3.75e9, 1e3);
    EXPECT_NEAR(getNumbers(*walls[1]).at(L"NetVolume"), 3.75e9 - 900. * 2050 * 250, 1e3);
}

// A wall in two pieces, each with an opening for all that stands in either. The window fills that of the wrong piece.
TEST(OpeningImport, LeavesWindowsToTheWallThatTheyCut)
{
    Project first;
    const std::uint32_t level = first.add<drawing::CLevel>([](auto&) {});
    std::uint32_t wall = 0;
    for (const double x : {0., 5000.})
        wall = first.add<CWall>([&](CWall& piece) {
            piece.setLevelId(level);
            piece.setGlobalBaseline(aecmath::LineSegment({x, 0}, {x + 5000, 0}));
        });
    first.addOpening({.point = {7000, 0, 0}, .supportWallId = wall}, {{.height = 1300, .width = 900}}, 900,
                     {CWindow::c_typeCode, first.styles().add(CWindowStyleDesc()), 60});
    const ExportedFile file(first);
    const auto number = [](const auto& entity) { return "#" + std::to_string(entity->m_entity_id); };
    const auto opening = file.get<IfcOpeningElement>().at(0);
    const auto walls = file.get<IfcWallStandardCase>();
    // The relation ends with its wall, a comma and its opening. Matching these together makes the
    // replacement below hit that record and no other mention of the wall.
    const std::string isIn = "," + number(opening) + ");";
    // A second opening with the same placement and body, tied to the piece in which the window
    // stands. The original one, which the window fills, goes to the first piece, where a body
    // around x 7000 cuts nothing.
    const std::string other = "#90000=IFCOPENINGELEMENT('1',$,'Opening 900 mm x 1300 mm',$,$," +
                              number(opening->m_ObjectPlacement) + "," + number(opening->m_Representation) +
                              ",$);\n#90001=IFCRELVOIDSELEMENT('2',$,$,$," + number(walls.at(1)) + ",#90000);\n";

    Project second;
    importText(second, replaced(replaced(file.text, number(walls.at(1)) + isIn, number(walls.at(0)) + isIn),
                                "ENDSEC;\nEND-", other + "ENDSEC;\nEND-"));
    const auto windows = second.getAll<CWindow>();
    // The empty opening in the right piece and the filled one in the wrong piece have to become
    // one window, which has its filling and belongs to the second wall.
    ASSERT_EQ(windows.size(), 1u);
    EXPECT_TRUE(windows[0]->hasPlaceholder());
    EXPECT_EQ(windows[0]->getOwnedIds(), CItemIdSet{second.getAll<CWall>().at(1)->getId()});
}

// Out, in and out again: one opening, laid along all its walls as it was, and the same shapes. A window follows its
// walls as one that was drawn here.
TEST(OpeningImport, BringsBackWhatTurnsCorners)
{
    struct Wall
    {
        aecmath::CElement2D baseline;
        double thickness = 300;
        int alignment = 1;
    };
    const Wall east{aecmath::LineSegment({0, 0}, {5000, 0})}, north{aecmath::LineSegment({5000, 0}, {5000, 4000})};
    // The closed wall starts and ends at (5000, 0), so an opening around x 4800 on its last side
    // runs across the point where the baseline closes. The bent wall turns at the same point in
    // the middle of its baseline.
    const std::vector<MbCartPoint> corners{{5000, 0}, {5000, 4000}, {0, 4000}, {0, 0}};
    const Wall bent{aecmath::CElement2D(MbContour::Polyline(std::vector{corners[3], corners[0], corners[1]}, false))},
        closed{aecmath::CElement2D(MbContour::Polyline(corners, true))};
    const struct
    {
        const char* name;
        std::vector<Wall> walls;
        double x, width; // on the first wall
        aecmath::eBypassDirection direction;
        TypeCode type;
        bool isFilled = true;
        std::size_t pieces = 2;
        bool isKnownOnlyFromThisSystem = false; // which cuts a little deeper than the walls, and rounder ones more
    } cases[] = {
        {"a corner window", {east, north}, 5000, 2000, aecmath::e_Forward, ShapeTypes::Window.code},
        {"against the walls", {east, north}, 4600, 2000, aecmath::e_Backward, ShapeTypes::Window.code},
        {"a door", {east, north}, 4800, 2400, aecmath::e_Forward, ShapeTypes::Door.code},
        {"an empty opening", {east, north}, 4800, 2400, aecmath::e_Forward, ShapeTypes::Window.code, false},
        {"an obtuse corner of unlike walls",
         {east, {aecmath::LineSegment({8000, 2000}, {5000, 0}), 200, 2}},
         4800,
         2000,
         aecmath::e_Forward,
         ShapeTypes::Window.code},
        {"an acute corner",
         {east, {aecmath::LineSegment({5000, 0}, {2000, 3000})}},
         4600,
         2500,
         aecmath::e_Forward,
         ShapeTypes::Window.code},
        {"a corner that is too sharp for a mitre",
         {{aecmath::LineSegment({0, 0}, {5000, 0}), 500}, {aecmath::LineSegment({5000, 0}, {3670, 1827}), 100}},
         3949,
         2800,
         aecmath::e_Forward,
         ShapeTypes::Window.code,
         true,
         2,
         true},
        {"two corners",
         {east, {aecmath::LineSegment({5000, 0}, {5000, 1500})}, {aecmath::LineSegment({5000, 1500}, {0, 1500})}},
         4800,
         4000,
         aecmath::e_Forward,
         ShapeTypes::Window.code,
         true,
         3},
        {"up into the next corner",
         {east, {aecmath::LineSegment({5000, 0}, {5000, 1500})}, {aecmath::LineSegment({5000, 1500}, {0, 1500})}},
         5000,
         2 * 1355,
         aecmath::e_Forward,
         ShapeTypes::Window.code},
        {"from a straight wall into a round one",
         {east, {aecmath::ArcByCenter({5000, 0}, {5000, 3000}, {8000, 3000}, true)}},
         4800,
         2000,
         aecmath::e_Forward,
         ShapeTypes::Window.code,
         true,
         2,
         true},
        {"a corner of one bent wall", {bent}, 4800, 2000, aecmath::e_Backward, ShapeTypes::Window.code},
        {"the corner where a wall closes", {closed}, 4800, 2400, aecmath::e_Forward, ShapeTypes::Door.code},
        {"beside a wall that it grazes",
         {east, north, {aecmath::LineSegment({4000, 0}, {4000, -2000})}},
         4950,
         1850,
         aecmath::e_Forward,
         ShapeTypes::Window.code},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Project first;
        for (const double elevation : {0., 3000.})
            first.add<drawing::CLevel>([&](auto& level) { level.setElevation(elevation); });
        for (const Wall& source : expected.walls)
            first.add<CWall>([&](CWall& wall) {
                wall.setLevelId(first.getAll<drawing::CLevel>()[0]->getId());
                wall.setThickness(source.thickness);
                wall.setAlignment(source.alignment);
                wall.setGlobalBaseline(source.baseline);
            });
        first.connectWalls();
        // An opening without a filling gets the empty style and so no placeholder, yet it keeps
        // its type.
        const std::uint32_t style = !expected.isFilled                       ? c_emptyStyleId
                                    : expected.type == ShapeTypes::Door.code ? first.styles().add(CDoorStyleDesc())
                                                                             : first.styles().add(CWindowStyleDesc());
        first.addOpening({.point = {expected.x, 0, 0},
                          .direction = expected.direction,
                          .supportWallId = first.getAll<CWall>()[0]->getId()},
                         {{.height = 1300, .width = expected.width}, eCuttingMode::Along}, 900,
                         {expected.type, style, 60});

        const ExportedFile before(first);
        std::vector<double> volumes;
        // In the second round the name of the program in the text is replaced, so that the file
        // seems to come from elsewhere. Cases that can be read only by knowing how far this system
        // cuts past the walls are skipped there.
        for (const bool isOwn : {true, false}) {
            SCOPED_TRACE(isOwn ? "from this system" : "from another program");
            if (!isOwn && expected.isKnownOnlyFromThisSystem)
                continue;
            Project second;
            importText(second, isOwn ? before.text : replaced(before.text, "Tuvel Reference Host", "Other"));
            EXPECT_EQ(second.getAll<CWall>().size(), expected.walls.size());
            const auto a = first.getAll<drawing::CHole>(), b = second.getAll<drawing::CHole>();
            ASSERT_EQ(b.size(), 1u);
            EXPECT_EQ(b[0]->getTypeCode(), expected.type);
            EXPECT_EQ(b[0]->hasPlaceholder(), expected.isFilled);
            EXPECT_EQ(b[0]->getBaseData().size(), expected.pieces);
            const SPtr<MbContour> way = a[0]->getCuttingBaseline();
            way->Move(second.getAll<CWall>()[0]->getGlobalBaseline().beginPoint() -
                      first.getAll<CWall>()[0]->getGlobalBaseline().beginPoint());
            EXPECT_TRUE(aecmath::areEqualCurves(b[0]->getCuttingBaseline().get(), way.get(), !expected.isFilled, 1e-2));
            EXPECT_NEAR(b[0]->getVerticalExtent().min, 900, 1e-3);
            EXPECT_NEAR(b[0]->getFormHeight(), 1300, 1e-3);

            const ExportedFile after(second);
            EXPECT_EQ(after.get<IfcOpeningElement>().size(), before.get<IfcOpeningElement>().size());
            // The bool counts as 0 or 1: a filled opening has one relation, however many walls it
            // cuts, and an empty one has none.
            EXPECT_EQ(after.get<IfcRelFillsElement>().size(), expected.isFilled);
            for (std::size_t i = 0; i < expected.walls.size(); ++i)
                EXPECT_NEAR(getNumbers(*after.get<IfcWallStandardCase>().at(i)).at(L"NetVolume"),
                            getNumbers(*before.get<IfcWallStandardCase>().at(i)).at(L"NetVolume"), 1e3);
            // Has to be the last step of a round, because it makes a wall of the second project
            // thicker.
            if (expected.isFilled && expected.type == ShapeTypes::Window.code)
                volumes.push_back(measureWindowAfterChange(second));
        }
        // The first project is changed only here, after both rounds have compared the second one
        // with it. Doors and empty openings leave the list empty and skip this.
        if (!volumes.empty()) {
            EXPECT_THAT(volumes, testing::Each(testing::DoubleNear(measureWindowAfterChange(first), 1e3)));
        }
    }
}

// Each of the walls that meet in a corner has an opening with a body of its own, and a window fills the first.
TEST(OpeningImport, ReadsOpeningsThatOverlapInACornerOnce)
{
    const struct
    {
        const char* name;
        double width;  // of the opening in the second wall, from the corner
        // Mitred walls each lose half of the corner square, 0.25 * 0.25 / 2 = 0.03125 m2, both
        // from their plan and from what the opening takes.
        bool isMitred; // or both walls fill the corner
        std::size_t pieces;
        // Along the middle of the walls. Each opening reaches 1000 from the outer corner, and the
        // middle lines meet 125 further in, which leaves 875 on either side.
        double length;
        double cuts[2]; // in m2
    } cases[] = {
        {"up to the end of the first wall", 250, false, 1, 1000, {0.25, 0.0625}},
        {"round the corner", 1000, true, 2, 2 * 875, {0.25 - 0.03125, 0.25 - 0.03125}},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        const auto makeWallWithOpening = [&](bool isFirst) {
            const double width = isFirst ? 1000 : expected.width, middle = isFirst ? 5000 - width / 2 : width / 2;
            std::string wall = makeWall(0, 250, 24);
            // The dot doesn't match a line break, so the pattern stays within one record. It runs
            // before the opening is added, which has a rectangle too, and thus hits the profile of
            // the wall alone.
            if (expected.isMitred)
                wall = std::regex_replace(
                    wall, std::regex("IFCRECTANGLEPROFILEDEF.*;"),
                    isFirst ? makePolygon({"(0.,0.)", "(5000.,0.)", "(4750.,250.)", "(0.,250.)"}) + ";"
                            : makePolygon({"(0.,0.)", "(5000.,0.)", "(5000.,250.)", "(250.,250.)"}) + ";");
            return wall +
                   makeOpeningAt(("(" + std::to_string(middle) + ",300.,1550.)").c_str(),
                                 ("IFCRECTANGLEPROFILEDEF(.AREA.,$,#142," + std::to_string(width) + ",1300.)").c_str());
        };
        // Turns #1xx into #3xx, so that the second wall and its opening don't collide with the
        // first. Shorter numbers such as #12 don't match and go on pointing to the shared part.
        const std::string second = std::regex_replace(makeWallWithOpening(false), std::regex("#1(\\d\\d)"), "#3$1");
        Project project;
        // #302 is now the placement of the second wall. It gets a point at the corner and an X
        // axis along y, so that its thickness lies towards smaller x and both walls, unless
        // mitred, cover the corner square.
        project.importFromIfc(makeFile(
            c_building + makeWallWithOpening(true) + replaced(makeFilling("(1.,0.,0.)"), "IFCDOOR", "IFCWINDOW") +
            replaced(second, "#302=IFCAXIS2PLACEMENT3D(#4,#12,#14)", "#302=IFCAXIS2PLACEMENT3D(#390,#12,#391)") +
            "#390=IFCCARTESIANPOINT((5000.,0.,0.));\n#391=IFCDIRECTION((0.,1.,0.));\n"));
        const auto walls = project.getAll<CWall>();
        ASSERT_EQ(walls.size(), 2u);
        const auto holes = project.getAll<drawing::CHole>();
        ASSERT_EQ(holes.size(), 1u);
        EXPECT_TRUE(holes[0]->hasPlaceholder());
        EXPECT_EQ(holes[0]->getBaseData().size(), expected.pieces);
        EXPECT_NEAR(holes[0]->getFormWidth(), expected.length, 1e-3);
        EXPECT_EQ(holes[0]->getOwnedIds(), CItemIdSet({walls[0]->getId(), walls[1]->getId()}));
        for (std::size_t i = 0; i < 2; ++i) {
            // Each body is its plan times a height of 3 m, less the area cut times the 1.3 m of
            // the opening. For the first wall without a mitre that is 3 * 1.25 - 1.3 * 0.25 =
            // 3.425 m3.
            const double plan = 1.25 - (expected.isMitred ? 0.03125 : 0);
            EXPECT_NEAR(getBody(project, walls[i]->getId()).GetVolume() * 1e-9, 3 * plan - 1.3 * expected.cuts[i],
                        2e-3);
        }
    }
}

// Its body reaches round the corner, but the other wall isn't cut.
TEST(OpeningImport, MakesNoShorterOpeningOfOneThatTurnsACorner)
{
    Project first;
    for (const aecmath::CElement2D& baseline :
         {aecmath::LineSegment({0, 0}, {5000, 0}), aecmath::LineSegment({5000, 0}, {5000, 4000})})
        first.add<CWall>([&](CWall& wall) {
            wall.setThickness(300);
            wall.setGlobalBaseline(baseline);
        });
    first.connectWalls();
    first.addOpening({.point = {5000, 0, 0}, .supportWallId = first.getAll<CWall>()[0]->getId()},
                     {{.height = 1300, .width = 2000}, eCuttingMode::Along}, 900);
    std::string text = exportText(first);
    // Goes back from the last of these relations to the start of its line and erases the record
    // with the line break before it. The opening and its body stay in the text, but one wall is no
    // longer said to be cut.
    const auto relation = text.rfind("\n#", text.rfind("IFCRELVOIDSELEMENT"));
    text.erase(relation, text.find('\n', relation + 1) - relation);

    Project second;
    importText(second, text);
    EXPECT_EQ(second.getAll<CWall>().size(), 1u);
    EXPECT_EQ(second.getAll<CWindow>().size(), 0u);
    const auto meshes = second.getAll<CIfcMeshShape>();
    ASSERT_EQ(meshes.size(), 1u);
    // The mesh must lack just what the wall lost in the first project. An opening cut short at the
    // corner would have been a wall with a window instead.
    EXPECT_NEAR(aecmath::calculateVolume(*meshes[0]->getModel()),
                getBody(first, first.getAll<CWall>()[0]->getId()).GetVolume(), 1e3);
}

TEST(OpeningImport, KeepsDoorsInTheirOpenings)
{
    Project project;
    project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + makeOpeningAt("(1500.,300.,1050.)", c_door) +
                                   makeFilling("(1.,0.,0.)")));
    const ExportedFile file(project);
    EXPECT_NEAR(getNumbers(*file.get<IfcWallStandardCase>().at(0)).at(L"NetVolume"), 3277.5e6, 1);
    const auto fillings = file.get<IfcRelFillsElement>();
    ASSERT_EQ(fillings.size(), 1u);
    EXPECT_EQ(fillings[0]->m_RelatedBuildingElement, file.get<IfcDoor>().at(0));
    EXPECT_EQ(fillings[0]->m_RelatingOpeningElement, file.get<IfcOpeningElement>().at(0));
    EXPECT_THAT(file.text,
                testing::Not(testing::HasSubstr("IFCCOLOURRGB($,0.,0.,0.)"))); // without a material it isn't black
}

// Also where the wall or a filling stays a mesh, and after a trip through a file.
TEST(OpeningImport, LetsFillingsGoWithTheirWall)
{
    // The side light has the placement and the body of the door and fills the same opening, so
    // #131 has two fillings.
    const std::string door = makeOpeningAt("(1500.,300.,1050.)", c_door) + makeFilling("(1.,0.,0.)"),
                      sideLight = "#181=IFCWINDOW('12',$,'Side light',$,$,#172,#174,$,$,$);\n"
                                  "#182=IFCRELFILLSELEMENT('13',$,$,$,#131,#181);\n";
    const struct
    {
        const char* name;
        std::string text;
    } cases[] = {
        {"a door and its side light in one opening", door + sideLight},
        {"a wall that stays a mesh", replaced(door, "'8',$,$,$,$", "'8',$,$,$,'Recess'") + sideLight},
        {"what stands before the wall, which has no opening", replaced(door, "(1500.,300.", "(1500.,-10.") + sideLight},
    };
    const auto getPlaces = [](const Project& project) {
        // One point for each object: the origin of a mesh, the middle of an opening or the start
        // of a wall. Going by id lets the test follow a part without asking in which of these
        // shapes it came in.
        std::map<std::uint32_t, MbCartPoint> places;
        for (const CIfcMeshShape* shape : project.getAll<CIfcMeshShape>())
            places[shape->getId()] = {shape->getPlacement().GetOrigin().x, shape->getPlacement().GetOrigin().y};
        for (const drawing::CHole* hole : project.getAll<drawing::CHole>())
            places[hole->getId()] = hole->getBaseMiddlePoint();
        for (const CWall* wall : project.getAll<CWall>())
            places[wall->getId()] = wall->getGlobalBaseline().beginPoint();
        return places;
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Project first, second;
        first.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + expected.text));
        importText(second, exportText(first));
        for (Project* project : {&first, &second}) {
            const auto before = getPlaces(*project);
            // The wall, the door and its side light. The wall is taken to have the lowest id,
            // which comes first in the map.
            ASSERT_EQ(before.size(), 3u);
            const std::uint32_t wall = before.begin()->first;
            // First the wall is moved by 700 along x, then its own data is changed to put it 400
            // further along y. Neither step names the fillings, which have to follow both.
            EXPECT_TRUE(project->move({wall}, {700, 0, 0}));
            if (project->getAll<CWall>().empty())
                project->change<CIfcMeshShape>(wall, [](CIfcMeshShape& shape) {
                    MbPlacement3D place = shape.getPlacement();
                    place.Move({0, 400, 0});
                    shape.setPlacement(place);
                });
            else
                project->change<CWall>(wall, [](CWall& shape) {
                    const aecmath::CElement2D line = shape.getGlobalBaseline();
                    const MbVector way(0, 400);
                    shape.setGlobalBaseline(aecmath::LineSegment(line.beginPoint() + way, line.endPoint() + way));
                });
            // The two shifts add up to (700, 400), and a filling must get each of them exactly
            // once.
            for (const auto& [id, place] : getPlaces(*project))
                EXPECT_EQ(place, before.at(id) + MbVector(700, 400));
            // Each project tries one way to take the wall out of these lists, by removing it or by
            // putting it into an assembly. Just the wall is named, and its fillings have to go
            // with it.
            if (project == &first)
                project->remove({wall});
            else
                project->makeAssembly(L"Part", {wall});
            EXPECT_TRUE(getPlaces(*project).empty());
        }
    }
}
