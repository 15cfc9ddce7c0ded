/*
 * Feeds small IFC texts through the importer and compares the columns, beams, plates and meshes
 * that come out with sizes worked out by hand or with the same body imported as a mesh. One
 * extruded rectangle serves as the pattern, and the tests vary it by swapping pieces of its text
 * before it goes into a fresh project. The type of the resulting shape is itself a result: bodies
 * that fit a native element become one, and others are expected as a CIfcMeshShape. Two of the
 * tests also export a project and import it again, to see that the outcome survives the trip.
 */
#include "aecmath/Solids.h"
#include "kernel/Arc3D.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/elements/Beam.h"
#include "model/elements/Column.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Plate.h"
#include "refhost/ExportedFile.h"
#include "refhost/Measure.h"
#include "refhost/WallText.h"

#include <gmock/gmock.h>

#include <regex>

using namespace aec;
using namespace refhost::test;
using drawing::CBeam;
using drawing::CColumn;
using drawing::CIfcMeshShape;
using drawing::CPlate;
using drawing::MeshValue;

namespace {

// One element of the class: a section, 400 by 200, that goes 2800 along Z.
std::string makeElement(const std::string& ifcClass)
{
    // The class name completes the "IFC" prefix, so it is passed as COLUMN or MEMBER. The low ids,
    // such as #4, #12 and #14, are not defined here and have to come from c_building, while the
    // ids of the element itself start at #100. The tests match pieces of this text literally, so a
    // changed number or space here has to be followed in their replacements.
    return c_building + "#100=IFC" + ifcClass +
           "('4',$,'Element',$,$,#101,#104,$);\n"
           "#101=IFCLOCALPLACEMENT(#7,#5);\n"
           "#104=IFCPRODUCTDEFINITIONSHAPE($,$,(#109));\n"
           "#109=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#110));\n"
           "#110=IFCEXTRUDEDAREASOLID(#111,#114,#12,2800.);\n"
           "#111=IFCRECTANGLEPROFILEDEF(.AREA.,$,#112,400.,200.);\n"
           "#112=IFCAXIS2PLACEMENT2D(#113,$);\n"
           "#113=IFCCARTESIANPOINT((0.,0.));\n"
           "#114=IFCAXIS2PLACEMENT3D(#4,#12,#14);\n"
           "#120=IFCRELCONTAINEDINSPATIALSTRUCTURE('5',$,$,$,(#100),#6);\n";
}

// The opening shares the placement #101, the profile #111 and the position #114 of the element.
// With a depth of 100 it therefore takes the full section away from 0 to 100 and leaves the body
// from 100 to 2800.
const std::string c_void = "#130=IFCOPENINGELEMENT('7',$,$,$,$,#101,#131,$);\n"
                           "#131=IFCPRODUCTDEFINITIONSHAPE($,$,(#132));\n"
                           "#132=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#133));\n"
                           "#133=IFCEXTRUDEDAREASOLID(#111,#114,#12,100.);\n"
                           "#134=IFCRELVOIDSELEMENT('8',$,$,$,#100,#130);\n";

// Gives null unless the project holds exactly one Shape after the import. An element that became
// another type also ends as null, so asserting on the pointer checks the chosen type too. The
// project is the caller's and is kept alive for as long as the pointer is used.
template <class Shape>
const Shape* importOne(refhost::Project& project, const std::string& text)
{
    project.importFromIfc(makeFile(text));
    const auto shapes = project.getAll<Shape>();
    return shapes.size() == 1 ? shapes[0] : nullptr;
}

} // namespace

TEST(ColumnImport, KeepsSectionAndPlace)
{
    const std::string column = makeElement("COLUMN");
    // Each case swaps one piece of text, and the first swaps it for itself. Case two points the X
    // direction #14 to (0,-1), which is 270 degrees counted from (1,0). Case three moves the
    // centre of the profile to (100,50), which must come back as offsets and not as an angle or
    // another insert point.
    const struct
    {
        const char *name, *from, *to;
        double angle, offsetX, offsetY;
    } cases[] = {
        {"as it is", "#112=", "#112=", 0, 0, 0},
        {"turned", "#14=IFCDIRECTION((1.,0.,0.))", "#14=IFCDIRECTION((0.,-1.,0.))", 270, 0, 0},
        {"beside its axis", "#113=IFCCARTESIANPOINT((0.,0.))", "#113=IFCCARTESIANPOINT((100.,50.))", 0, 100, 50},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        refhost::Project project;
        const auto* shape = importOne<CColumn>(project, replaced(column, c.from, c.to));
        ASSERT_TRUE(shape);
        EXPECT_EQ(shape->getHeight(), 2800);
        EXPECT_NEAR(shape->getAttribute(eAttribute::ColumnAngle).asDouble(), c.angle, 1e-9);
        EXPECT_EQ(shape->getInsertPointPlacement(), 1);
        EXPECT_NEAR(shape->getOffsetX(), c.offsetX, 1e-9);
        EXPECT_NEAR(shape->getOffsetY(), c.offsetY, 1e-9);
        EXPECT_EQ(shape->getProfileWidth(), 400);
    }

    // In metres.
    refhost::Project project;
    // Without the MILLI prefix the unit is the metre, so the numbers in the text shrink by 1000:
    // 2.8 must be read as 2800, and 0.2 as 200. The points need no change because their
    // coordinates in this element are zero. The conversion can round, hence the tolerance.
    const std::string metres = replaced(replaced(column, ".LENGTHUNIT.,.MILLI.", ".LENGTHUNIT.,$"), "2800.", "2.8");
    const auto* shape = importOne<CColumn>(project, replaced(metres, "400.,200.", "0.4,0.2"));
    ASSERT_TRUE(shape);
    EXPECT_NEAR(shape->getHeight(), 2800, 1e-9);
    EXPECT_NEAR(shape->getProfileHeight(), 200, 1e-9);
}

TEST(ColumnImport, TakesBodiesThatAreStretchedToTheirLength)
{
    refhost::Project project;
    // The solid is only 1 high here, and the operator scales X and Y by 1 and Z by 2800. The text
    // takes the place of the end of #109, so the body reaches #110 by way of the mapped item and
    // its map #133.
    const std::string mapped = "'MappedRepresentation',(#130));\n#130=IFCMAPPEDITEM(#131,#132);\n"
                               "#131=IFCREPRESENTATIONMAP(#5,#133);\n"
                               "#132=IFCCARTESIANTRANSFORMATIONOPERATOR3DNONUNIFORM($,$,#4,1.,$,1.,2800.);\n"
                               "#133=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#110));\n";
    const auto* shape = importOne<CColumn>(
        project, replaced(replaced(makeElement("COLUMN"), "#12,2800.", "#12,1."), "'SweptSolid',(#110));\n", mapped));
    ASSERT_TRUE(shape);
    EXPECT_NEAR(shape->getHeight(), 2800, 1e-9);
    // The volume shows that the stretch went into the length alone: 400 * 200 * 2800 is 224000000,
    // and a scaled section would give another number.
    EXPECT_NEAR(getBody(project, shape->getId()).GetVolume(), 400. * 200 * 2800, 1);
}

TEST(ColumnImport, KeepsOthersAsMeshesWithTheirSizes)
{
    const std::string column = makeElement("COLUMN");
    // The second case swaps the axis and the reference direction, so the local Z along which the
    // section is extruded becomes the X direction #14 and the column lies on its side.
    const std::string cases[] = {
        replaced(column, "#111,#114,#12,2800.", "#111,#114,#13,2800."),                                   // downwards
        replaced(column, "#114=IFCAXIS2PLACEMENT3D(#4,#12,#14)", "#114=IFCAXIS2PLACEMENT3D(#4,#14,#12)"), // lying
        column + c_void,
    };
    for (const std::string& text : cases) {
        refhost::Project project;
        const auto* shape = importOne<CIfcMeshShape>(project, text);
        ASSERT_TRUE(shape);
        EXPECT_EQ(shape->getClassName(), L"IfcColumn");
        // The sizes are those of the section in all three cases. For the lying column this differs
        // from its outline seen from above, which would be 2800 by 200. The area is 400 * 200 =
        // 80000.
        EXPECT_EQ(shape->getValue(MeshValue::Width), 400);
        EXPECT_EQ(shape->getValue(MeshValue::Length), 200); // columns keep the height of their section here
        EXPECT_EQ(shape->getValue(MeshValue::Area), 80000);
    }

    // One that was cut to its length stays a mesh on the next trip, where nothing shows that any more.
    const std::string cut = "'CSG',(#130));\n#130=IFCBOOLEANRESULT(.DIFFERENCE.,#110,#131);\n"
                            "#131=IFCEXTRUDEDAREASOLID(#132,#114,#12,100.);\n"
                            "#132=IFCRECTANGLEPROFILEDEF(.AREA.,$,#112,500.,500.);\n";
    refhost::Project first, second;
    // The inner replacement puts the cut in place of the swept body, the outer one makes the
    // section round. Only the result of the second import is checked, since the first project
    // still had the boolean operation to go by.
    first.importFromIfc(makeFile(replaced(replaced(column, "'SweptSolid',(#110));\n", cut),
                                          "#111=IFCRECTANGLEPROFILEDEF(.AREA.,$,#112,400.,200.)",
                                          "#111=IFCCIRCLEPROFILEDEF(.AREA.,$,#112,200.)")));
    importText(second, exportText(first));
    ASSERT_EQ(second.getAll<CIfcMeshShape>().size(), 1u);
    EXPECT_EQ(second.getAll<CIfcMeshShape>()[0]->getName(), L"Element");
}

TEST(BeamImport, FollowsItsAxis)
{
    const std::string beam = makeElement("BEAM");
    const struct
    {
        // Point 1 of the baseline is the upper end in both cases. An extrusion up from 0 to 2800
        // gives a line from 2800 to 0, against the extrusion, and one down to -2800 gives 0 to
        // -2800, along with it.
        const char *name, *direction;
        double from, to;
    } cases[] = {{"along Z", "#12", 2800, 0}, {"against it", "#13", 0, -2800}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        refhost::Project project;
        const auto* shape =
            importOne<CBeam>(project, replaced(beam, "#111,#114,#12", std::string("#111,#114,") + c.direction));
        ASSERT_TRUE(shape);
        EXPECT_NEAR(shape->getBaseline3D()->GetLimitPoint(1).z, c.from, 1e-9);
        EXPECT_NEAR(shape->getBaseline3D()->GetLimitPoint(2).z, c.to, 1e-9);
        EXPECT_NEAR(shape->getRotationAngle(), 0, 1e-9);
    }

    // A quarter turn about an upright axis, 4000 away.
    const std::string arc = replaced(replaced(beam, "#110=IFCEXTRUDEDAREASOLID(#111,#114,#12,2800.)",
                                              "#110=IFCREVOLVEDAREASOLID(#111,#114,#115,1.5707963267948966)"),
                                     "#114=IFCAXIS2PLACEMENT3D(#4,#12,#14)",
                                     "#114=IFCAXIS2PLACEMENT3D(#4,#14,#118);\n#115=IFCAXIS1PLACEMENT(#116,#117);\n"
                                     "#116=IFCCARTESIANPOINT((4000.,0.,0.));\n#117=IFCDIRECTION((0.,1.,0.));\n"
                                     "#118=IFCDIRECTION((0.,1.,0.))");
    refhost::Project project;
    const auto* shape = importOne<CBeam>(project, arc);
    ASSERT_TRUE(shape);
    EXPECT_EQ(shape->getBaseline3D()->IsA(), st_Arc3D);
    // A quarter of a circle with radius 4000 is 4000 * pi / 2 = 6283.185307.
    EXPECT_NEAR(shape->getBaseline3D()->GetMetricLength(), 6283.185307, 1e-6);

    // One that goes up in a curve stays a mesh, and the log says why.
    Log log;
    refhost::Project upright;
    // The local X is horizontal, so turning about it lifts the beam. The match includes "#117="
    // because #118 holds the same three numbers and must stay as it is.
    const std::string up = replaced(arc, "#117=IFCDIRECTION((0.,1.,0.))", "#117=IFCDIRECTION((1.,0.,0.))");
    EXPECT_TRUE(importOne<CIfcMeshShape>(upright, replaced(up, "(4000.,0.,0.)", "(0.,4000.,0.)")));
    // ElementsAre accepts exactly one message, so a further error would fail the test as well.
    EXPECT_THAT(log.errors, testing::ElementsAre(testing::HasSubstr("orientation of revolution axis")));
}

TEST(BeamImport, KnowsBeamsThatAreDrawnFromTheirSide)
{
    // A depth of 8 under a section of 400 by 200 means that the drawn rectangle is the side view.
    // The length is then 400, taken from the section, and the extrusion gives the width of 8. The
    // cross section is 8 * 200 = 1600.
    const std::string strip = replaced(makeElement("BEAM"), "2800.", "8.");
    refhost::Project strips, stubs;
    const auto* mesh = importOne<CIfcMeshShape>(strips, strip);
    ASSERT_TRUE(mesh);
    EXPECT_EQ(mesh->getValue(MeshValue::Length), 400);
    EXPECT_EQ(mesh->getValue(MeshValue::Width), 8);
    EXPECT_EQ(mesh->getValue(MeshValue::Height), 200);
    EXPECT_EQ(mesh->getValue(MeshValue::Area), 8 * 200);

    // Nobody draws an I from its side, however short it is.
    EXPECT_TRUE(importOne<CBeam>(stubs, replaced(strip, "RECTANGLEPROFILEDEF(.AREA.,$,#112,400.,200.)",
                                                 "ISHAPEPROFILEDEF(.AREA.,$,#112,200.,300.,10.,15.,18.)")));
}

// Equal sections are one style, however the file turns them; the bodies stay.
TEST(BeamImport, KnowsTurnedSectionsAgain)
{
    // The text replaces the profile inside "#111=IFC...;", so it starts without the prefix and its
    // last entity leaves out the semicolon. It draws an L with legs of 300 and 100, both 20 thick.
    const std::string ell =
        "ARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#140);\n#141=IFCCARTESIANPOINT((0.,0.));\n"
        "#142=IFCCARTESIANPOINT((300.,0.));\n#143=IFCCARTESIANPOINT((300.,20.));\n"
        "#144=IFCCARTESIANPOINT((20.,20.));\n#145=IFCCARTESIANPOINT((20.,100.));\n"
        "#146=IFCCARTESIANPOINT((0.,100.));\n#140=IFCPOLYLINE((#141,#142,#143,#144,#145,#146,#141))";
    // Each point (x,y) of the L became (-y,x), a quarter turn to the left: (300,20) is now
    // (-20,300). The polyline also starts at its third point instead of its first.
    const std::string turned =
        "ARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#140);\n#141=IFCCARTESIANPOINT((0.,0.));\n"
        "#142=IFCCARTESIANPOINT((0.,300.));\n#143=IFCCARTESIANPOINT((-20.,300.));\n"
        "#144=IFCCARTESIANPOINT((-20.,20.));\n#145=IFCCARTESIANPOINT((-100.,20.));\n"
        "#146=IFCCARTESIANPOINT((-100.,0.));\n#140=IFCPOLYLINE((#143,#144,#145,#146,#141,#142,#143))";
    // Only half of the mirroring: the leg along X shrinks to 100 here, and the case "others"
    // stretches the leg along Y to 300. The finished L is a mirror image that no turn brings back
    // to the first, so it needs a style of its own.
    const std::string mirrored = replaced(replaced(ell, "(300.,0.)", "(100.,0.)"), "(300.,20.)", "(100.,20.)");
    const struct
    {
        const char* name;
        std::string first, second;
        size_t styles;
    } cases[] = {
        {"rectangle", "RECTANGLEPROFILEDEF(.AREA.,$,#112,400.,200.)", "RECTANGLEPROFILEDEF(.AREA.,$,#112,200.,400.)",
         1},
        {"drawn, from another corner", ell, turned, 1},
        {"others", ell, replaced(replaced(mirrored, "(20.,100.)", "(20.,300.)"), "(0.,100.)", "(0.,300.)"), 2},
        {"of another name", "RECTANGLEPROFILEDEF(.AREA.,'A',#112,400.,200.)",
         "RECTANGLEPROFILEDEF(.AREA.,'B',#112,200.,400.)", 2},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto makeTwo = [&](const char* ifcClass) {
            const std::string element = makeElement(ifcClass).substr(c_building.size());
            const auto with = [&](const std::string& profile) {
                return replaced(element, "RECTANGLEPROFILEDEF(.AREA.,$,#112,400.,200.)", profile);
            };
            // The building may appear only once, so it is cut off the element and put in front of
            // both. The second copy gets new ids, #111 becoming #211. The pattern wants three
            // digits, so shared ids such as #12 stay and both copies refer to the same ones.
            return c_building + with(c.first) + std::regex_replace(with(c.second), std::regex("#1(\\d\\d)"), "#2$1");
        };
        // The same two bodies are imported as beams and as members. Members come in as meshes and
        // serve as the measure for what the file describes.
        refhost::Project beams, members;
        beams.importFromIfc(makeFile(makeTwo("BEAM")));
        members.importFromIfc(makeFile(makeTwo("MEMBER")));
        const auto kept = beams.getAll<CBeam>();
        const auto meshes = members.getAll<CIfcMeshShape>();
        ASSERT_TRUE(kept.size() == 2 && meshes.size() == 2);
        EXPECT_EQ(kept[0]->getStyleId() == kept[1]->getStyleId(), c.styles == 1);
        // Taken from the first pair and used for both. The second beam thus has to lie in the same
        // place relative to the first as its mesh does, and a style shared with a wrong turn or
        // offset would show.
        MbVector3D shift; // of the import
        for (size_t i = 0; i < 2; ++i) {
            const MbSolid& body = getBody(beams, kept[i]->getId());
            const auto mesh = aecmath::getModelSolids(*meshes[i]->getModel()).at(0);
            if (i == 0)
                shift = body.GetGabarit().pmin - mesh->GetGabarit().pmin;
            EXPECT_TRUE(body.GetCentre().IsSame(mesh->GetCentre() + shift, 1e-6)) << i;
            expectBox(body.GetGabarit(), mesh->GetGabarit().pmin + shift, mesh->GetGabarit().pmax + shift);
        }
    }
}

// Whatever a profile becomes, the beam has the body that the file gives it.
TEST(BeamImport, TakesEveryStandardProfile)
{
    // In the last groups, the trapezium with a top of 0 is a triangle, and the tube with radius 50
    // and wall 50 is a full disc. The core of radius 45 exactly fills a tube with radius 50 and
    // wall 5. The round hole has its centre 50 above the lower edge and a radius of 50, so it
    // touches the outline at (100,0).
    const std::string profiles[] = {
        "RECTANGLEPROFILEDEF(.AREA.,$,#112,300.,200.)",
        "ROUNDEDRECTANGLEPROFILEDEF(.AREA.,$,#112,300.,200.,20.)",
        "CIRCLEPROFILEDEF(.AREA.,$,#112,100.)",
        "ELLIPSEPROFILEDEF(.AREA.,$,#112,100.,60.)",
        "ISHAPEPROFILEDEF(.AREA.,$,#112,200.,300.,10.,15.,18.)",
        "ASYMMETRICISHAPEPROFILEDEF(.AREA.,$,#112,200.,300.,10.,15.,18.,150.,12.,15.,$)",
        "LSHAPEPROFILEDEF(.AREA.,$,#112,150.,100.,12.,10.,5.,0.05,$,$)",
        "USHAPEPROFILEDEF(.AREA.,$,#112,200.,75.,8.5,11.5,11.5,6.,0.08,$)",
        "TSHAPEPROFILEDEF(.AREA.,$,#112,150.,150.,10.,15.,12.,5.,2.,0.03,0.03,$)",
        "CSHAPEPROFILEDEF(.AREA.,$,#112,200.,80.,4.,20.,6.,$)",
        "ZSHAPEPROFILEDEF(.AREA.,$,#112,200.,80.,8.,12.,10.,5.)",
        "TRAPEZIUMPROFILEDEF(.AREA.,$,#112,300.,150.,200.,40.)",
        "CRANERAILASHAPEPROFILEDEF(.AREA.,$,#112,105.,200.,12.,75.,45.,38.,45.,160.,12.,18.,28.,$)",
        "CRANERAILFSHAPEPROFILEDEF(.AREA.,$,#112,80.,100.,8.,25.,35.,50.,12.,20.,$)",
        "RECTANGLEHOLLOWPROFILEDEF(.AREA.,$,#112,200.,100.,8.,8.,16.)",
        "CIRCLEHOLLOWPROFILEDEF(.AREA.,$,#112,50.,5.)",
        // No place, no top, and no room inside.
        "RECTANGLEPROFILEDEF(.AREA.,$,$,300.,200.)",
        "TRAPEZIUMPROFILEDEF(.AREA.,$,#112,300.,0.,200.,150.)",
        "CIRCLEHOLLOWPROFILEDEF(.AREA.,$,#112,50.,50.)",
        // A tube with a core, and a hole that touches the outline.
        "COMPOSITEPROFILEDEF(.AREA.,$,(#140,#141),$);\n#140=IFCCIRCLEHOLLOWPROFILEDEF(.AREA.,$,#112,50.,5.);\n"
        "#141=IFCCIRCLEPROFILEDEF(.AREA.,$,#112,45.)",
        "ARBITRARYPROFILEDEFWITHVOIDS(.AREA.,$,#140,(#141));\n#140=IFCPOLYLINE((#142,#143,#144,#142));\n"
        "#141=IFCCIRCLE(#145,50.);\n#142=IFCCARTESIANPOINT((0.,0.));\n#143=IFCCARTESIANPOINT((400.,0.));\n"
        "#144=IFCCARTESIANPOINT((0.,300.));\n#145=IFCAXIS2PLACEMENT2D(#146,$);\n#146=IFCCARTESIANPOINT((100.,50.))",
    };
    for (const std::string& profile : profiles) {
        SCOPED_TRACE(profile);
        refhost::Project beams, members;
        const auto setProfile = [&](const char* ifcClass) {
            // The profile takes the place of the rectangle in #111. Moving #113 to (50,20) sets
            // those that use the placement #112 off the axis; the drawn outline and the profile
            // without a place are not moved by it.
            return replaced(replaced(makeElement(ifcClass), "RECTANGLEPROFILEDEF(.AREA.,$,#112,400.,200.)", profile),
                            "#113=IFCCARTESIANPOINT((0.,0.))", "#113=IFCCARTESIANPOINT((50.,20.))");
        };
        const auto* beam = importOne<CBeam>(beams, setProfile("BEAM"));
        const auto* member = importOne<CIfcMeshShape>(members, setProfile("MEMBER"));
        ASSERT_TRUE(beam && member);
        // The member brings the same profile in as a mesh, so no volumes have to be worked out by
        // hand. The tolerance is relative because the sections differ much in size.
        const double expected = aecmath::calculateVolume(*member->getModel());
        EXPECT_NEAR(getBody(beams, beam->getId()).GetVolume(), expected, 1e-6 * expected);
        // What was exported must be recognised as a beam again, whatever form its profile took on
        // the way.
        refhost::Project again;
        importText(again, exportText(beams));
        EXPECT_EQ(again.getAll<CBeam>().size(), 1);
    }
}

TEST(PlateImport, GrowsAlongItsNormal)
{
    const std::string plate = makeElement("PLATE");
    // The placement is the lower face either way. Extruded upwards the plate fills 0 to 20 and
    // sits at 0; extruded along #13 it fills -20 to 0 and sits at -20, with a thickness that stays
    // positive.
    for (const bool isAgainst : {false, true}) {
        refhost::Project project;
        const auto* shape =
            importOne<CPlate>(project, isAgainst ? replaced(plate, "#111,#114,#12,2800.", "#111,#114,#13,20.")
                                                 : replaced(plate, "2800.", "20."));
        ASSERT_TRUE(shape);
        EXPECT_NEAR(shape->getThickness(), 20, 1e-9);
        EXPECT_NEAR(shape->getPlacementZ(), isAgainst ? -20 : 0, 1e-9);
    }
    refhost::Project slanting;
    // The direction (0.3,0,1) leans about 17 degrees from the normal, so the sides are not square
    // to the faces and the body is kept as a mesh.
    EXPECT_TRUE(importOne<CIfcMeshShape>(slanting, replaced(plate, "#111,#114,#12,2800.", "#111,#114,#19,20.") +
                                                       "#19=IFCDIRECTION((0.3,0.,1.));\n"));
}
