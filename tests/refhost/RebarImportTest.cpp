/*
 * Bars are written as IFC text, imported into an empty project and compared with what the text
 * says. A single solid disk swept along a curve has to become a native bar; other bodies stay
 * meshes that keep their IFC attributes for the next export. The later tests make the bar a part
 * of a wall, slab, column, beam or footing and follow it while that whole is moved, reshaped or
 * removed. The texts are put together from pieces that refer to each other by number, and the
 * cases vary them by replacing exact substrings, so a change to a piece has to keep those
 * substrings and numbers.
 */
#include "aecmath/Curves3D.h"
#include "ifc2x3/IfcReinforcingBar.h"
#include "ifc2x3/IfcRelFillsElement.h"
#include "kernel/Arc3D.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "model/activities/GabaritCalculator.h"
#include "model/elements/BaselineBasedShape.h"
#include "model/elements/Beam.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/reinforcement/Rebar.h"
#include "refhost/ExportedFile.h"
#include "refhost/WallText.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aec;
using namespace refhost::test;
using drawing::CIfcMeshShape;
using drawing::CRebar;
using refhost::Project;

namespace {

// A bar of radius 6 along #205, on the ground floor.
const std::string c_bar = "#200=IFCREINFORCINGBAR('r1',$,'Bar',$,$,#7,#201,$,'A500',12.,113.,3000.,.MAIN.,$);\n"
                          "#201=IFCPRODUCTDEFINITIONSHAPE($,$,(#202));\n"
                          "#202=IFCSHAPEREPRESENTATION($,'Body','AdvancedSweptSolid',(#203));\n"
                          "#203=IFCSWEPTDISKSOLID(#205,6.,$,0.,1.);\n"
                          "#204=IFCRELCONTAINEDINSPATIALSTRUCTURE('r2',$,$,$,(#200),#6);\n"
                          "#205=IFCPOLYLINE((#4,#206));\n"
                          "#206=IFCCARTESIANPOINT((3000.,0.,0.));\n"
                          "#207=IFCCARTESIANPOINT((3000.,500.,0.));\n"
                          "#208=IFCAXIS2PLACEMENT3D(#4,#14,#12);\n"
                          "#209=IFCCIRCLE(#208,100.);\n";

// Takes the place of #202 and reaches the same solid #203 through a mapped item. The operator
// turns the x axis of the bar to #12, which points upwards, and puts its origin at (3000, 0, 0),
// so a bar 3000 long in x comes out 3000 high.
const std::string c_mapped = "#202=IFCSHAPEREPRESENTATION($,'Body','MappedRepresentation',(#210));\n"
                             "#210=IFCMAPPEDITEM(#211,#212);\n"
                             "#211=IFCREPRESENTATIONMAP(#5,#213);\n"
                             "#212=IFCCARTESIANTRANSFORMATIONOPERATOR3D(#12,$,#206,$,#14);\n"
                             "#213=IFCSHAPEREPRESENTATION($,'Body','AdvancedSweptSolid',(#203));\n";

// In place of #205: a bend of 10 km radius, whose centre is rounded so that it begins before the straight piece ends.
const std::string c_flatBend = "#205=IFCCOMPOSITECURVE((#220,#221,#222),.U.);\n"
                               "#220=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#223);\n"
                               "#221=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#224);\n"
                               "#222=IFCCOMPOSITECURVESEGMENT(.DISCONTINUOUS.,.T.,#225);\n"
                               "#223=IFCPOLYLINE((#226,#4));\n"
                               "#224=IFCTRIMMEDCURVE(#227,(IFCPARAMETERVALUE(0.)),(IFCPARAMETERVALUE(0.0003)),.T.,"
                               ".PARAMETER.);\n"
                               "#225=IFCPOLYLINE((#230,#231));\n"
                               "#226=IFCCARTESIANPOINT((-1000.,0.,0.));\n"
                               "#227=IFCCIRCLE(#228,10000000.);\n"
                               "#228=IFCAXIS2PLACEMENT3D(#229,#12,#232);\n"
                               "#229=IFCCARTESIANPOINT((-0.00001,10000000.,0.));\n"
                               "#230=IFCCARTESIANPOINT((2999.999955,0.45,0.));\n"
                               "#231=IFCCARTESIANPOINT((3999.99991,0.75,0.));\n"
                               "#232=IFCDIRECTION((0.,-1.,0.));\n";

} // namespace

// However the axis is described, the result has to be one native bar and no logged error. The
// cases cover polylines, a composite curve, a full circle and a mapped body.
TEST(RebarImport, MakesNativeBars)
{
    const struct
    {
        const char* what;
        std::string text;
        // Measured along the axis. The stirrup runs 3000 + 500 + 3000 + 500 and then its first
        // side again, 10000 in all. The flat bend has 1000 on either side of an arc of 10000000 *
        // 0.0003 = 3000. The ring has 2 * pi * 100.
        double length;
        MbCartPoint3D size; // of the axis
    } cases[] = {
        {"straight", c_bar, 3000, {3000, 0, 0}},
        {"bent", replaced(c_bar, "(#4,#206)", "(#4,#206,#207)"), 3500, {3000, 500, 0}},
        {"a stirrup whose ends lie on each other",
         replaced(c_bar, "(#4,#206)", "(#4,#206,#207,#210,#4,#206)") + "#210=IFCCARTESIANPOINT((0.,500.,0.));\n",
         10000,
         {3000, 500, 0}},
        {"its last point twice", replaced(c_bar, "(#4,#206)", "(#4,#206,#206)"), 3000, {3000, 0, 0}},
        {"hardly bent",
         replaced(c_bar, "#205=IFCPOLYLINE((#4,#206));\n", c_flatBend),
         5000,
         {3999.99991 + 1000, 0.75, 0}},
        {"an upright ring",
         replaced(c_bar, "#203=IFCSWEPTDISKSOLID(#205", "#203=IFCSWEPTDISKSOLID(#209"),
         200 * std::numbers::pi,
         {0, 200, 200}},
        {"mapped upright",
         replaced(c_bar, "#202=IFCSHAPEREPRESENTATION($,'Body','AdvancedSweptSolid',(#203));\n", c_mapped),
         3000,
         {0, 0, 3000}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const Log log;
        // A new project for each case, so that the count of one bar below isn't mixed with bars of
        // earlier cases.
        Project project;
        project.importFromIfc(makeFile(c_building + c.text));
        EXPECT_EQ(log.errors, std::vector<std::string>());
        const auto bars = project.getAll<CRebar>();
        // Fatal, as the next line takes the first bar.
        ASSERT_EQ(bars.size(), 1u);
        const CRebar& bar = *bars[0];
        EXPECT_EQ(bar.getDiameter(), 12);
        // The steel grade of the IFC bar is found again as the name of its reinforcement class.
        EXPECT_EQ(project.styles().getReinforcementClassName(bar.getReinforcementClassId()), L"A500");
        EXPECT_NEAR(bar.getFilletCurveLength(), c.length, 1e-6);
        EXPECT_FALSE(bar.getAttributePair());
        const MbCube box = bar.getFilletCurve()->GetGabarit();
        // Adding the diagonal of the box to the origin makes a point of it, which can be compared
        // with the size. Only the extent is checked here, not where the bar lies.
        EXPECT_TRUE(aecmath::isEqual(MbCartPoint3D() + (box.pmax - box.pmin), c.size, 1e-6))
            << box.GetLengthX() << " " << box.GetLengthY() << " " << box.GetLengthZ();
    }
}

// Two solids, a tube with an inner radius of 4 and an extruded circle aren't one full disk along
// one curve. They come in as a mesh that remembers its IFC class, and nothing is logged.
TEST(RebarImport, KeepsOtherBarsAsTheyAre)
{
    const struct
    {
        const char* what;
        std::string text;
        size_t errors;
    } cases[] = {
        {"two pieces",
         replaced(c_bar, "(#203)", "(#203,#220)") + "#220=IFCSWEPTDISKSOLID(#221,6.,$,0.,1.);\n"
                                                    "#221=IFCPOLYLINE((#206,#207));\n",
         0},
        {"a tube", replaced(c_bar, "6.,$,0.", "6.,4.,0."), 0},
        {"an extrusion",
         replaced(c_bar, "#203=IFCSWEPTDISKSOLID(#205,6.,$,0.,1.)", "#203=IFCEXTRUDEDAREASOLID(#220,#5,#12,3000.)") +
             "#220=IFCCIRCLEPROFILEDEF(.AREA.,$,#221,6.);\n#221=IFCAXIS2PLACEMENT2D(#222,$);\n"
             "#222=IFCCARTESIANPOINT((0.,0.));\n",
         0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const Log log;
        Project project;
        project.importFromIfc(makeFile(c_building + c.text));
        EXPECT_EQ(log.errors.size(), c.errors);
        EXPECT_TRUE(project.getAll<CRebar>().empty());
        const auto shapes = project.getAll<CIfcMeshShape>();
        ASSERT_EQ(shapes.size(), 1u);
        EXPECT_EQ(shapes[0]->getClassName(), L"IfcReinforcingBar");
        // Goes through a whole export, as the point is what other programs get to read; at()
        // throws if the bar is missing there.
        const auto bar = ExportedFile(project).get<IfcReinforcingBar>().at(0);
        EXPECT_EQ(bar->m_NominalDiameter, 12.0);
        // Carried over from the text and not measured: in the case of two pieces the axes add up
        // to 3500, yet the bar still leaves with 3000.
        EXPECT_EQ(bar->m_BarLength, 3000.0);
        EXPECT_EQ(bar->m_SteelGrade, L"A500");
        EXPECT_EQ(bar->m_BarRole, IfcReinforcingBarRoleEnum::MAIN);
    }

    // A bar without any length costs only itself.
    const Log log;
    Project project;
    // Both points of the axis are #4, so there is nothing to sweep along. The error has to be
    // logged, and the wall in the same file has to arrive all the same.
    project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + replaced(c_bar, "(#4,#206)", "(#4,#4)")));
    EXPECT_FALSE(log.errors.empty());
    EXPECT_EQ(project.getAll<drawing::CWall>().size(), 1u);
    EXPECT_TRUE(project.getAll<CRebar>().empty());
}

// Many programs make the bars parts of what they strengthen.
TEST(RebarImport, LeavesTheBodyOfTheWholeAlone)
{
    // Makes the bar #200 a part of #100, the element that makeWall writes.
    const std::string parts = "#230=IFCRELAGGREGATES('r3',$,$,$,#100,(#200));\n";
    // The same body under five classes. The footing is expected as a mesh, the others as native
    // shapes.
    const std::pair<const char*, TypeCode> cases[] = {{"IFCWALLSTANDARDCASE", ShapeTypes::Wall.code},
                                                      {"IFCSLAB", ShapeTypes::Floor.code},
                                                      {"IFCCOLUMN", ShapeTypes::Column.code},
                                                      {"IFCBEAM", ShapeTypes::Beam.code},
                                                      {"IFCFOOTING", CIfcMeshShape::c_typeCode}};
    // Replaced in the text of the wall before the bar is appended, because the bar's own points
    // and length contain "3000." as well.
    const std::string wall = replaced(makeWall(0, 250, 20), "3000.", "6000."); // higher than wide, as beams have to be
    for (const auto& [ifcClass, type] : cases) {
        Project project;
        project.importFromIfc(makeFile(c_building + replaced(wall, "IFCWALLSTANDARDCASE", ifcClass) + c_bar + parts));
        EXPECT_EQ(project.objects().getIdsByType(type).size(), 1) << ifcClass;
        EXPECT_EQ(project.getAll<CRebar>().size(), 1u) << ifcClass;
        // The whole, its bar and two levels: neither of them may come in twice or bring a further
        // shape along.
        EXPECT_EQ(project.objects().getAllIds().size(), 4) << ifcClass; // with two levels
    }
}

// Whatever becomes of the whole and of its bar, and however the whole comes to another place.
TEST(RebarImport, LetsBarsGoWithTheirWhole)
{
    // With five classes and two relations this makes twenty runs, in which a native bar and a mesh
    // have to behave alike.
    const std::string bars[] = {c_bar, replaced(c_bar, "6.,$,0.", "6.,4.,0.")}; // the second stays a mesh
    const std::string relations[] = {"#230=IFCRELAGGREGATES('r3',$,$,$,#100,(#200));\n",
                                     "#230=IFCRELAGGREGATES('r3',$,$,$,#100,(#231));\n" // a layer, which has the bar
                                     "#231=IFCBUILDINGELEMENTPART('r4',$,$,$,$,#101,#232,$);\n"
                                     "#232=IFCPRODUCTDEFINITIONSHAPE($,$,(#109));\n"
                                     "#233=IFCRELAGGREGATES('r5',$,$,$,#231,(#200));\n"};
    const std::string wall = replaced(makeWall(0, 250, 20), "3000.", "6000."); // higher than wide, as beams have to be
    // Runs through one life of a whole and its part. The steps build on each other: the places
    // expected are counted from the start, so each step includes what the earlier ones did.
    const auto check = [&](const std::string& ifcClass, const std::string& bar, const std::string& relation) {
        SCOPED_TRACE(ifcClass + "\n" + bar + relation);
        Project project;
        project.importFromIfc(makeFile(c_building + replaced(wall, "IFCWALLSTANDARDCASE", ifcClass) + bar + relation));
        const CItemIdSet levels = project.objects().getIdsByType(drawing::CLevel::c_typeCode);
        const CItemIdSet ids = project.objects().getAllIds() - levels;
        ASSERT_GE(ids.size(), 2u);
        // Relies on the set giving the whole first and its bar next, so on the import making them
        // in that order.
        const std::uint32_t whole = *ids.begin(), part = *std::next(ids.begin());
        const auto getPlace = [&](std::uint32_t id) {
            return calculateGabarit(*project.objects().get(id), project.objects()).pmin;
        };
        // Read before anything moves; each later check adds the total way to these two.
        const MbCartPoint3D from = getPlace(whole), partFrom = getPlace(part);
        const auto expectMoved = [&](const MbVector3D& by, const MbVector3D& partBy) {
            EXPECT_TRUE(aecmath::isEqual(getPlace(whole), from + by)) << getPlace(whole).x << " " << getPlace(whole).y;
            EXPECT_TRUE(aecmath::isEqual(getPlace(part), partFrom + partBy))
                << getPlace(part).x << " " << getPlace(part).y;
        };
        EXPECT_TRUE(project.move({whole}, {700, 0, 50}));
        expectMoved({700, 0, 50}, {700, 0, 50});
        // The bar may leave its whole by 30, and the whole stays. The difference has to last
        // through the following steps, which is why the bar is later expected at 430 while the
        // whole is at 400.
        EXPECT_TRUE(project.move({part}, {0, 30, 0})); // alone
        expectMoved({700, 0, 50}, {700, 30, 50});
        // Changes the shape itself instead of calling move, so the bar has to follow from the
        // change of place alone.
        project.change<CLevelBasedShape>(whole, [](CLevelBasedShape& shape) {
            // A beam is shifted through its 3D baseline, the other shapes through their placement.
            if (auto* beam = shapeCast<drawing::CBeam>(&shape))
                return beam->setBaseline3D(aecmath::makeOffset(*beam->getBaseline3D(), {0, 400, 0}));
            MbPlacement3D place = shape.getPlacement();
            place.Move({0, 400, 0});
            shape.setPlacement(place);
        });
        expectMoved({700, 400, 50}, {700, 430, 50});
        // The second level lies 6000 above the first. The height within the level stays 50, so
        // both end up at 6050, and the bar has to change its level along with the whole.
        project.change<CLevelBasedShape>(whole, [&](auto& shape) { shape.setLevelId(*std::next(levels.begin())); });
        expectMoved({700, 400, 6050}, {700, 430, 6050});
        EXPECT_EQ(project.get<CLevelBasedShape>(part).getLevelId(), *std::next(levels.begin()));
        // The tie between the bar and its whole mustn't leave as the filling of an opening.
        EXPECT_TRUE(ExportedFile(project).get<IfcRelFillsElement>().empty());
        // Only the whole is named; its bar, and a layer between them if there is one, have to go
        // with it, so that nothing but the levels is left.
        project.remove({whole});
        EXPECT_EQ(project.objects().getAllIds(), levels);
    };
    for (const char* ifcClass : {"IFCWALLSTANDARDCASE", "IFCSLAB", "IFCCOLUMN", "IFCBEAM", "IFCFOOTING"})
        for (const std::string& bar : bars)
            for (const std::string& relation : relations)
                check(ifcClass, bar, relation);
}

// A wall that is made longer at its beginning, and a slab that loses a corner, have gone nowhere; one that turns has.
TEST(RebarImport, LeavesBarsWhereTheirWholeStays)
{
    // Each case shifts the corners of the whole and says what becomes of the bar. Shifting the
    // start of the wall by -900 makes it longer, and the bar stays. Shifting its end by (-5000,
    // 5000) turns it by a right angle, and a bar of 3000 along x then runs along y. A slab whose
    // four corners all go by 90 has moved, even though its size is the same.
    const struct
    {
        const char* ifcClass;
        // One for each corner, in the order of the contour: two for the ends of a wall, four for a
        // slab. The ways that lead a corner to the next one's place leave the outline as it was
        // and change only where it begins.
        std::vector<MbVector> ways; // of the corners
        MbVector3D size;            // of the bar's axis
        bool isMoved;
    } cases[] = {
        {"IFCWALLSTANDARDCASE", {{-900, 0}, {0, 0}}, {3000, 0, 0}, false},
        {"IFCWALLSTANDARDCASE", {{0, 0}, {-5000, 5000}}, {0, 3000, 0}, true},
        {"IFCSLAB", {{-900, 0}, {0, 0}, {0, 0}, {0, 0}}, {3000, 0, 0}, false},
        {"IFCSLAB", {{0, 90}, {0, 90}, {0, 0}, {0, 0}}, {3000, 0, 0}, false},
        {"IFCSLAB", {{5000, 0}, {0, 250}, {-5000, 0}, {0, -250}}, {3000, 0, 0}, false},   // from its next corner on
        {"IFCSLAB", {{0, 0}, {-5000, 250}, {0, 0}, {5000, -250}}, {3000, 0, 0}, false},   // the other way round
        {"IFCSLAB", {{0, 0}, {-5000, 250}, {900, 0}, {5900, -250}}, {3000, 0, 0}, false}, // and longer
        {"IFCSLAB", {{0, 90}, {0, 90}, {0, 90}, {0, 90}}, {3000, 0, 0}, true},
    };
    for (const auto& c : cases) {
        // The position in the array is added because several cases share a class.
        SCOPED_TRACE(c.ifcClass + testing::PrintToString(&c - cases));
        Project project;
        project.importFromIfc(makeFile(c_building + replaced(makeWall(0, 250, 20), "IFCWALLSTANDARDCASE", c.ifcClass) +
                                       c_bar + "#230=IFCRELAGGREGATES('r3',$,$,$,#100,(#200));\n"));
        const CRebar& bar = *project.getAll<CRebar>().at(0);
        // The bar holds the id of its whole, so the whole is found from here. Both ids are taken
        // before the change, and the bar is fetched anew by its id afterwards.
        const std::uint32_t id = bar.getId(), whole = *bar.getOwnedIds().begin();
        const MbCube before = bar.getFilletCurve()->GetGabarit();
        project.change<drawing::CBaselineBasedShape>(whole, [&](drawing::CBaselineBasedShape& shape) {
            const SPtr<const MbContour> line = shape.getContour();
            std::vector<MbCartPoint> corners;
            // A whole parameter i of a contour is the start of its segment i, and the last one is
            // the end. So 0 and 1 give both ends of a wall, and 0 to 3 the corners of a slab.
            for (std::size_t i = 0; i < c.ways.size(); ++i)
                corners.push_back(line->PointOn(double(i)) + c.ways[i]);
            // More than two corners make a closed outline, as a slab needs it; the two of a wall
            // make an open line.
            shape.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, corners.size() > 2)));
        });
        const MbCube box = project.get<CRebar>(id).getFilletCurve()->GetGabarit();
        EXPECT_TRUE(aecmath::isEqual(box.pmax - box.pmin, c.size));
        // Both corners are compared, as a bar that turns about its start may keep one of them.
        EXPECT_EQ(!aecmath::isEqual(box.pmin, before.pmin) || !aecmath::isEqual(box.pmax, before.pmax), c.isMoved);
    }
}
