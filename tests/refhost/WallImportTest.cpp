/*
 * Takes walls through IFC text and checks what comes back. Some tests write the entities by hand,
 * edit single numbers with replaced and import them. Others build a Project, export it and import
 * the text into a second one, often after moving an axis end or turning one wall into a mesh.
 * Imported walls are then changed and changed back, since an end or joint that was only copied
 * from the file would be lost there. Walls are matched by their index in getAll, and most shapes
 * are judged by contour area, where a mitre leaves thickness times axis length.
 */
#include "aecmath/Solids.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Roof.h"
#include "model/elements/Wall.h"
#include "model/openings/Window.h"
#include "refhost/ExportedFile.h"
#include "refhost/WallText.h"
#include "refhost/house/House.h"

#include <gmock/gmock.h>

#include <regex>

using namespace aec;
using namespace refhost::test;
using drawing::CIfcMeshShape;
using drawing::CWall;
using drawing::ePointConnectionType;
using refhost::Project;

TEST(WallImport, MakesNativeWalls)
{
    // Attached to wall #100, this makes the same centred body, from -125 to 125, come in with
    // alignment 2 and offset 125 instead of alignment 1 and offset 0.
    const std::string baselineOffset = "#130=IFCRELDEFINESBYPROPERTIES('7',$,$,$,(#100),#131);\n"
                                       "#131=IFCPROPERTYSET('8',$,'PS_TUVEL_WallBaselineOffset',$,(#132));\n"
                                       "#132=IFCPROPERTYSINGLEVALUE('BaselineOffset',$,IFCINTEGER(2),$);\n";
    // The first two arguments of makeWall are the faces of the body beside its axis, left being
    // positive. The third selects the material: with 0, 20, 27 or 28 in place of 24 the body is
    // the same, but the import decides differently.
    const struct
    {
        const char* name;
        std::string text;
        // Taken from the body, not from the layers: material 24 serves a body of 250 as well as
        // one of 300.
        double thickness;
        // 2 for a body on the left of its baseline, 1 for a centred one, 0 for one on the right.
        // Turning the wall upside down swaps the sides, so the faces 0 and 250 give 0 there.
        int alignment;
        // With alignment 2 this is minus the position of the right face: a body from 50 to 300
        // gives -50, one that begins at -125 gives 125.
        double offset;
        // Materials 24 and 25 run in opposite directions. Like the alignment, the direction turns
        // round when the wall stands upside down.
        int layerDirection;
        // Lowest height of the body. A wall that is extruded downwards or stands upside down
        // reaches from -3000 to 0, so its height stays 3000 and only this value tells the
        // difference.
        double bottom;
    } cases[] = {
        {"left of the axis", makeWall(0, 250, 24), 250, 2, 0, 2, 0},
        {"right of the axis", makeWall(-250, 0, 25), 250, 0, 0, 1, 0},
        {"centred", makeWall(-125, 125, 26), 250, 1, 0, 2, 0},
        {"centred, with a baseline on its right side", makeWall(-125, 125, 26) + baselineOffset, 250, 2, 125, 2, 0},
        {"beside the axis", makeWall(50, 300, 24), 250, 2, -50, 2, 0},
        {"without layers", makeWall(-150, 150, 20), 300, 1, 0, 1, 0},
        {"thicker than its layers", makeWall(0, 300, 24), 300, 2, 0, 2, 0},
        {"upside down", replaced(makeWall(0, 250, 24), "(#4,#12,#14)", "(#4,#13,#14)"), 250, 0, 0, 1, -3000},
        {"extruded downwards", replaced(makeWall(0, 250, 24), "#12,3000.", "#13,3000."), 250, 2, 0, 2, -3000},
        {"a body above its wall",
         replaced(makeWall(0, 250, 24), "#114=IFCAXIS2PLACEMENT3D(#4", "#114=IFCAXIS2PLACEMENT3D(#11"), 250, 2, 0, 2,
         6000},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Project project;
        // Stands before the import, so that it holds the errors which that reports.
        const Log log;
        project.importFromIfc(makeFile(c_building + expected.text));
        EXPECT_EQ(log.errors, std::vector<std::string>());
        const auto walls = project.getAll<CWall>();
        ASSERT_EQ(walls.size(), 1u);
        EXPECT_NEAR(walls[0]->getThickness(), expected.thickness, 1e-6);
        EXPECT_EQ(walls[0]->getAlignment(), expected.alignment);
        EXPECT_NEAR(walls[0]->getOffset(), expected.offset, 1e-6);
        EXPECT_EQ(walls[0]->getLayerDirection(), expected.layerDirection);
        EXPECT_NEAR(walls[0]->getVerticalExtent().min, expected.bottom, 1e-6);
        EXPECT_NEAR(walls[0]->getHeight(), 3000, 1e-6);
        EXPECT_NEAR(walls[0]->getGlobalBaseline().length(), 5000, 1e-6);
        // The plan is a plain rectangle, as no other wall is there to cut its ends: 5000 * 250 =
        // 1250000 mm2 for the first case.
        EXPECT_NEAR(walls[0]->getContour()->GetArea(), 5000 * expected.thickness, 1e-3);
        EXPECT_TRUE(walls[0]->isMaterialSet());
    }
}

// Such a wall must not get lost: it becomes exactly one mesh with the full volume of its body, and
// an error is logged only for some of the reasons.
TEST(WallImport, KeepsOtherWallsAsMeshes)
{
    const std::string wall = makeWall(0, 250, 24);
    // The opening is 200 deep in a wall of 250, so it is a niche that does not go through.
    const std::string opening = "#130=IFCRELVOIDSELEMENT('7',$,$,$,#100,#131);\n"
                                "#131=IFCOPENINGELEMENT('8',$,$,$,$,#101,#132,$);\n"
                                "#132=IFCPRODUCTDEFINITIONSHAPE($,$,(#133));\n"
                                "#133=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#134));\n"
                                "#134=IFCEXTRUDEDAREASOLID(#135,#114,#12,2100.);\n"
                                "#135=IFCRECTANGLEPROFILEDEF(.AREA.,$,#112,900.,200.);\n";
    const struct
    {
        const char* name;
        std::string text;
        // The plain body has 5 * 0.25 * 3 = 3.75 m3. The slanted one is extruded by 3000 along (0,
        // 0.6, 0.8) and rises only 2400, which leaves 5 * 0.25 * 2.4 = 3.
        double volume; // m3
        // Part of the one message that is expected. An empty text means that the log must stay
        // empty.
        const char* error;
    } cases[] = {
        {"with a cavity", wall + opening, 3.75 - 0.9 * 0.2 * 2.1, ""},
        {"thinner than its second layer", makeWall(0, 140, 24), 2.1, ""},
        {"no standard case", replaced(wall, "IFCWALLSTANDARDCASE", "IFCWALL"), 3.75, ""},
        {"without axis", replaced(wall, "'Axis'", "'FootPrint'"), 3.75, ""},
        {"without material", makeWall(0, 250, 0), 3.75, "No material for wall"},
        {"without layers", makeWall(0, 250, 28), 3.75, "No material for wall"},
        {"layers along the height", makeWall(0, 250, 27), 3.75, "Not supported material layer usage for wall"},
        {"an axis in pieces", replaced(wall, "(#106)", "(#106,#140)") + "#140=IFCPOLYLINE((#108,#107));\n", 3.75,
         "No baseline for wall"},
        {"lying", replaced(wall, "(#4,#12,#14)", "(#4,#14,#12)"), 3.75, "Unsupported orientation of local placement."},
        {"slanted", replaced(wall, "#12,3000.", "#140,3000.") + "#140=IFCDIRECTION((0.,0.6,0.8));\n", 3,
         "Unexpected extrusion direction"},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Project project;
        const Log log;
        project.importFromIfc(makeFile(c_building + expected.text));
        EXPECT_EQ(project.getAll<CWall>().size(), 0u);
        const auto meshes = project.getAll<CIfcMeshShape>();
        ASSERT_EQ(meshes.size(), 1u);
        // The volume is computed from the triangles and also read from the stored value below, so
        // the two cannot drift apart. The factor turns mm3 into m3.
        EXPECT_NEAR(aecmath::calculateVolume(*meshes[0]->getModel()) * 1e-9, expected.volume, 1e-6);
        EXPECT_NEAR(*meshes[0]->getValue(drawing::MeshValue::Volume) * 1e-9, expected.volume, 1e-6);
        if (*expected.error)
            EXPECT_THAT(log.errors, testing::ElementsAre(testing::HasSubstr(expected.error)));
        else
            EXPECT_THAT(log.errors, testing::IsEmpty());
    }
}

// The second wall begins at the end of the first one's axis and turns left. In the file it ends on the side of the
// first one, where the model would mitre both.
TEST(WallImport, JoinsWallsButKeepsTheirShape)
{
    // Gives the second wall its own entities by turning #100 to #199 into #200 to #299. Shared
    // ones such as #4, #12 and #14 have fewer digits and keep their numbers.
    std::string second = std::regex_replace(makeWall(-125, 125, 26), std::regex("#1(\\d\\d)"), "#2$1");
    // Puts the origin of the second wall at (5000, 0, 0) and its x axis along the global y, which
    // is the left turn.
    second = replaced(second, "#202=IFCAXIS2PLACEMENT3D(#4,#12,#14)", "#202=IFCAXIS2PLACEMENT3D(#231,#12,#230)");
    // The body loses 125, half the thickness of the first wall. Its middle then has to move to 125
    // + 4875 / 2 = 2562.5, or it would begin inside the first wall.
    second = replaced(second, "#212,5000.", "#212,4875.");
    second = replaced(second, "((2500.,", "((2562.5,");
    Project project;
    project.importFromIfc(makeFile(c_building + makeWall(-125, 125, 26) + second +
                                   "#230=IFCDIRECTION((0.,1.,0.));\n#231=IFCCARTESIANPOINT((5000.,0.,0.));\n"));

    const auto walls = project.getAll<CWall>();
    ASSERT_EQ(walls.size(), 2u);
    const double lengths[] = {5000, 4875};
    for (int i = 0; i < 2; ++i) {
        ASSERT_EQ(walls[i]->getPointConnections().size(), 1u);
        EXPECT_EQ(walls[i]->getPointConnections()[0].shapeId, walls[1 - i]->getId());
        EXPECT_EQ(walls[i]->getPointConnections()[0].type, ePointConnectionType::e_Corner);
        const aecmath::CElement2D baseline = walls[i]->getGlobalBaseline();
        // The first wall is joined at its end and the second at its beginning. The comparison is
        // exact, so the joint must carry the very end of the baseline.
        EXPECT_EQ(walls[i]->getPointConnections()[0].point, i == 0 ? baseline.endPoint() : baseline.beginPoint());
        // A mitre would give the second wall 250 * 5000. Only 250 * 4875 shows that the square end
        // from the file was kept in spite of the joint.
        EXPECT_NEAR(walls[i]->getContour()->GetArea(), 250 * lengths[i], 1e-3);
        // The centreline follows the body, whereas the baseline below goes on to the corner and
        // stays 5000 long for both walls.
        EXPECT_NEAR(walls[i]->getCenterline().length(), lengths[i], 1e-6);
        EXPECT_NEAR(walls[i]->getGlobalBaseline().length(), 5000, 1e-6);
    }
}

// Other programs draw the axes of mitred walls to their outer faces.
TEST(WallImport, MakesTheCornersOfAFileAgain)
{
    Project project, copy;
    const std::uint32_t level = project.add<drawing::CLevel>([](auto&) {});
    // Both walls run towards (5000, 0), so the corner is at the end of each axis. In its own
    // coordinates that is 5000 for one and 4000 for the other.
    for (const MbCartPoint& from : {MbCartPoint(0, 0), MbCartPoint(5000, 4000)})
        project.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setThickness(300);
            wall.setGlobalBaseline(aecmath::LineSegment(from, {5000, 0}));
        });
    project.connectWalls();
    // Only the axes in the text are lengthened, by 150 or half the thickness. The bodies keep
    // their mitres, so axis and body disagree about where the wall ends.
    std::string text = exportText(project);
    for (const auto& [from, to] :
         {std::pair("((5000.,0.))", "((5150.,0.))"), std::pair("((4000.,0.))", "((4150.,0.))")})
        text = replaced(text, from, to);
    importText(copy, text);

    const std::uint32_t changed = copy.getAll<CWall>().front()->getId();
    // Going to 400 and back to 300 makes the corner anew from the joint, which must not use the
    // lengthened axes.
    for (const double thickness : {400, 300})
        copy.change<CWall>(changed, [&](CWall& wall) { wall.setThickness(thickness); });
    for (const CWall* wall : copy.getAll<CWall>()) {
        ASSERT_EQ(wall->getPointConnections().size(), 1u);
        EXPECT_EQ(wall->getPointConnections()[0].type, ePointConnectionType::e_Corner);
        // At a mitre the outer face is 150 longer and the inner one 150 shorter than the axis, so
        // the areas are 300 * 5000 and 300 * 4000 again.
        EXPECT_NEAR(wall->getContour()->GetArea(), 300 * (wall->getId() == changed ? 5000 : 4000), 1e-3);
    }
}

// A wall shows its end above a parapet, which ends on it. For a file that might be a tee.
TEST(WallImport, KnowsCornersOfWallsThatDifferInHeight)
{
    // The parapet leaves the corner at a right angle, at an obtuse one of about 117 degrees and at
    // a sharp one of about 53.
    for (const MbCartPoint& to : {MbCartPoint(5000, 4000), {7000, 4000}, {2000, 4000}}) {
        Project project, copy;
        const std::uint32_t level = project.add<drawing::CLevel>([](auto&) {});
        for (const auto& [from, height] : {std::pair(MbCartPoint(0, 0), 3000.), {to, 1000.}})
            project.add<CWall>([&](CWall& wall) {
                wall.setLevelId(level);
                wall.setThickness(300);
                wall.setHeight(height);
                wall.setGlobalBaseline(aecmath::LineSegment(from, {5000, 0}));
            });
        project.connectWalls();
        importText(copy, exportText(project));
        const auto before = project.getAll<CWall>();
        // Used after each step with the same expectations: one partner for either wall, a corner
        // and not a tee, and the plan that the first project has.
        const auto check = [&](const char* when) {
            SCOPED_TRACE(when);
            const auto after = copy.getAll<CWall>();
            ASSERT_EQ(after.size(), 2u);
            for (int i = 0; i < 2; ++i) {
                EXPECT_EQ(after[i]->getConnectedShapeIds(), CItemIdSet{after[1 - i]->getId()});
                EXPECT_EQ(after[i]->getPointConnections()[0].type, ePointConnectionType::e_Corner);
                EXPECT_NEAR(after[i]->getGlobalBaseline().length(), before[i]->getGlobalBaseline().length(), 1e-6);
                EXPECT_NEAR(after[i]->getContour()->GetArea(), before[i]->getContour()->GetArea(), 1);
            }
        };
        check("imported");
        // Looking for joints again must find the same ones, not add a second joint or turn the
        // corner into a tee.
        copy.connectWalls();
        check("joined anew");
        const std::uint32_t higher = copy.getAll<CWall>().front()->getId();
        // With 500 it is lower than the parapet of 1000, so the two change roles at the corner and
        // this one has to give way.
        copy.change<CWall>(higher, [](CWall& wall) { wall.setHeight(500); });
        // Shows that the height really decides who gives way. Otherwise the last check would pass
        // even if changing the height had no effect.
        EXPECT_LT(copy.get<CWall>(higher).getContour()->GetArea(), before[0]->getContour()->GetArea() - 1000);
        copy.change<CWall>(higher, [](CWall& wall) { wall.setHeight(3000); });
        check("lower than the parapet, and higher again");
    }
}

// Many programs end the axis of a wall where its body ends, at the face of the wall that it meets.
TEST(WallImport, JoinsWallsWhoseAxesEndAtAFace)
{
    Project project, copy;
    const std::uint32_t level = project.add<drawing::CLevel>([](auto&) {});
    // The first wall passes through the point where the second ends, so this is a tee with 4000 up
    // to the axis.
    for (const auto& [from, to] : {std::pair(MbCartPoint(0, 0), MbCartPoint(9000, 0)), {{5000, 4000}, {5000, 0}}})
        project.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setThickness(300);
            wall.setGlobalBaseline(aecmath::LineSegment(from, to));
        });
    project.connectWalls();
    // The exported axis now stops at 4000 - 300 / 2 = 3850, on the face of the through wall, and
    // no longer touches the other axis.
    importText(copy, replaced(exportText(project), "((4000.,0.))", "((3850.,0.))"));

    const auto walls = copy.getAll<CWall>();
    ASSERT_EQ(walls.size(), 2u);
    EXPECT_NEAR(walls[1]->getContour()->GetArea(), 300 * 3850, 1e-3);
    const std::uint32_t through = walls[0]->getId(), ending = walls[1]->getId();
    // Half of 400 is 200, so the joined wall must draw back from 3850 to 3800. Without a joint it
    // would keep its length.
    copy.change<CWall>(through, [](CWall& wall) { wall.setThickness(400); });
    EXPECT_NEAR(copy.get<CWall>(ending).getContour()->GetArea(), 300 * 3800, 1e-3);
}

// The neighbour of a wall may have come in as a mesh, or not at all. A changed wall still ends where it did.
TEST(WallImport, KeepsEndsWithoutJointsWhenAWallChanges)
{
    Project project;
    // A body that begins 200 behind the start of its axis, with a square end there. The other end
    // is slanted and crosses the axis at 5000: 5125 on one face and 4875 on the other.
    const std::string slanted = "#111=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#112);\n"
                                "#112=IFCPOLYLINE((#113,#115,#116,#117,#113));\n"
                                "#113=IFCCARTESIANPOINT((200.,-125.));\n"
                                "#115=IFCCARTESIANPOINT((5125.,-125.));\n"
                                "#116=IFCCARTESIANPOINT((4875.,125.));\n"
                                "#117=IFCCARTESIANPOINT((200.,125.));\n";
    // The expression takes out the old profile, its placement and its centre, whose numbers the
    // new outline uses again. The dot does not match a line break, so each match ends with its own
    // line.
    project.importFromIfc(
        makeFile(c_building + std::regex_replace(makeWall(-125, 125, 26), std::regex("#11[123]=.*\n"), "") + slanted));
    ASSERT_EQ(project.getAll<CWall>().size(), 1u);
    const std::uint32_t id = project.getAll<CWall>().front()->getId();
    for (const double thickness : {350, 250}) {
        project.change<CWall>(id, [&](CWall& wall) { wall.setThickness(thickness); });
        const auto& wall = project.get<CWall>(id);
        MbRect box;
        wall.getContour()->AddYourGabaritMtr(box, MbMatrix());
        // The slant runs at 45 degrees through the axis, so the longer face sticks out by half the
        // thickness: 4975 for 350 and 4925 for 250. A squared end would give 4800.
        EXPECT_NEAR(box.Width(), 4800 + thickness / 2, 1e-6);
        // What the slant adds on one side of the axis it takes from the other, so the area depends
        // on the length of 4800 alone.
        EXPECT_NEAR(wall.getContour()->GetArea(), 4800 * thickness, 1e-3);
        EXPECT_NEAR(wall.getCenterline().length(), 4800, 1e-6);
    }
    // A wall with a slanted end that no joint explains must still equal a clone of its own data.
    EXPECT_TRUE(project.get<CWall>(id).isEqualData(*project.get<CWall>(id).cloneData()));
    project.change<CWall>(id, [](CWall& wall) { // shorter at its square end
        // The limit points are the ends of the body on the axis, at 200 and 5000, not those of the
        // baseline. The new wall is therefore 4800 - 1000 = 3800 long there.
        const MbCartPoint from = wall.getLimitPoint(aecmath::eEndPoints::Begin);
        wall.setGlobalBaseline(
            aecmath::LineSegment({from.x + 1000, from.y}, wall.getLimitPoint(aecmath::eEndPoints::End)));
    });
    EXPECT_NEAR(project.get<CWall>(id).getContour()->GetGabarit().Width(), 3800 + 250. / 2, 1e-6);
    // The end point stays the same but the wall now comes from beyond it. The old slant does not
    // apply in that direction, so the end is square and the width exactly 3000.
    project.change<CWall>(id, [](CWall& wall) { // to the other side of its slanted end
        const MbCartPoint to = wall.getLimitPoint(aecmath::eEndPoints::End);
        wall.setGlobalBaseline(aecmath::LineSegment({to.x + 3000, to.y}, to));
    });
    EXPECT_NEAR(project.get<CWall>(id).getContour()->GetGabarit().Width(), 3000, 1e-6);
}

// Of three walls in a corner, the thin one that goes on behind the first stays a mesh. Two others meet that alone: one
// ends on it, one makes a corner with it.
TEST(WallImport, LetsWallsEndOnThoseThatStayMeshes)
{
    Project project, copy;
    const std::uint32_t level = project.add<drawing::CLevel>([](auto&) {});
    // The thin wall that becomes the mesh must stay last, as it is picked from the text by the
    // last native entity.
    const struct
    {
        MbCartPoint from, to;
        double thickness;
    } lines[] = {{{0, 0}, {5000, 0}, 300},
                 {{5000, 4000}, {5000, 0}, 300},
                 {{7000, 3000}, {7000, 0}, 120},
                 {{9000, 0}, {9000, 3000}, 120},
                 {{9000, 0}, {5000, 0}, 120}};
    for (const auto& line : lines)
        project.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setThickness(line.thickness);
            wall.setGlobalBaseline(aecmath::LineSegment(line.from, line.to));
        });
    project.connectWalls();
    std::string text = exportText(project);
    const std::string native = "IFCWALLSTANDARDCASE";
    // A plain IFCWALL comes in as a mesh. The text is changed in place, and what replace returns
    // is that same text.
    importText(copy, text.replace(text.rfind(native), native.size(), "IFCWALL"));

    // Holds the complete state after the import and is repeated after each pair of changes that
    // cancel out.
    const auto check = [&](const char* when) {
        const auto walls = copy.getAll<CWall>();
        ASSERT_EQ(walls.size(), 4u);
        EXPECT_NEAR(walls[0]->getContour()->GetArea(), 300 * 5000, 1e-3) << when;
        // The half beside the first wall stops at its face, 150 before the axis, and the other
        // half at the face of the mesh, 60 before it: 150 * 3850 + 150 * 3940 = 1168500.
        EXPECT_NEAR(walls[1]->getContour()->GetArea(), 150 * (4000 - 150) + 150 * (4000 - 60), 1e-3) << when;
        // This one ends squarely on the face of the mesh, half of its 120 before the axis.
        EXPECT_NEAR(walls[2]->getContour()->GetArea(), 120 * (3000 - 60), 1e-3) << when;
        // The corner with the mesh goes round to its outer face, 60 beyond the axis.
        EXPECT_NEAR(walls[3]->getContour()->GetGabarit().Height(), 3000 + 60, 1e-3) << when;
    };
    check("imported");
    copy.connectWalls();
    check("joined anew");
    for (const CWall* wall : copy.getAll<CWall>()) {
        const std::uint32_t id = wall->getId();
        const double thickness = wall->getThickness();
        const aecmath::CElement2D baseline = wall->getGlobalBaseline();
        // Thicker walls meet their neighbours and the mesh elsewhere. When the old thickness
        // returns, the ends must follow from the mesh again and not from the state between.
        copy.change<CWall>(id, [&](CWall& changed) { changed.setThickness(thickness + 100); });
        copy.change<CWall>(id, [&](CWall& changed) { changed.setThickness(thickness); });
        check("thicker and thinner again");
        // Far from the others all contacts are gone, so putting the old baseline back has to find
        // both the joints and the end at the mesh anew.
        copy.change<CWall>(id, [&](CWall& changed) {
            changed.setGlobalBaseline(aecmath::LineSegment({0, 9000}, {3000, 9000}));
        });
        copy.change<CWall>(id, [&](CWall& changed) { changed.setGlobalBaseline(baseline); });
        check("drawn elsewhere and back");
        // The second way brings the free end of one to the mesh.
        for (const MbVector3D& way : {MbVector3D(700, 0, 0), MbVector3D(1500, -3970, 0)}) {
            copy.move({id}, way);
            copy.move({id}, way * -1);
            check("moved away and back");
        }
    }
    const std::uint32_t mesh = copy.getAll<CIfcMeshShape>().front()->getId();
    // Now the walls stand still and the mesh moves, so the change has to reach those that end on
    // it.
    copy.move({mesh}, {0, 1000, 0});
    copy.move({mesh}, {0, -1000, 0});
    check("the mesh moved away and back");
    copy.remove({mesh});
    // With the mesh gone only the first wall is left at the corner, so both halves of this end
    // form one mitre again: 300 * 4000.
    EXPECT_NEAR(copy.getAll<CWall>()[1]->getContour()->GetArea(), 300 * 4000, 1e-3); // a mitre
}

// A house that was drawn along its inner faces.
TEST(WallImport, ClosesCornersOnlyWhenAMeshIsGone)
{
    Project project, copy;
    const std::uint32_t level = project.add<drawing::CLevel>([](auto&) {});
    // The corners go round counterclockwise, so the bodies lie on the right of their baselines,
    // outside the inner outline.
    const MbCartPoint inner[] = {{0, 0}, {6000, 0}, {6000, 4000}, {0, 4000}};
    for (std::size_t i = 0; i < 4; ++i)
        project.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setThickness(300);
            wall.setAlignment(0); // outside
            wall.setGlobalBaseline(aecmath::LineSegment(inner[i], inner[(i + 1) % 4]));
        });
    project.connectWalls();
    std::string text = exportText(project);
    const std::string native = "IFCWALLSTANDARDCASE";
    // The last wall, from (0, 4000) to (0, 0), becomes the mesh. It was the neighbour of the first
    // and the third.
    importText(copy, text.replace(text.rfind(native), native.size(), "IFCWALL"));

    // Takes the mean length of the two walls that touch the mesh. The one opposite has mitres at
    // both ends throughout, (4000 + 4600) / 2 = 4300.
    const auto check = [&](double length) {
        std::vector<double> areas;
        for (const CWall* wall : copy.getAll<CWall>())
            areas.push_back(wall->getContour()->GetArea());
        EXPECT_THAT(areas, testing::Pointwise(testing::DoubleNear(1e-3), {300 * length, 300. * 4300, 300 * length}));
    };
    const std::uint32_t mesh = copy.getAll<CIfcMeshShape>().front()->getId();
    // Away by 50 and back again. The mitred ends at the mesh must survive this.
    for (const double way : {50, -50})
        copy.move({mesh}, {way, 0, 0});
    // Inner face 6000, outer face 6600, with 300 more at each mitre, which makes 6300 on average.
    check(6300);
    copy.remove({mesh});
    // The outer face is now longer at one end only: (6000 + 6300) / 2 = 6150.
    check(6150); // a mitre and a square end
}

// Out and in again: the sample house, and a few walls that say more of themselves.
TEST(WallImport, BringsBackWhatWasExported)
{
    Project first;
    const std::uint32_t level = first.add<drawing::CLevel>([](auto& top) { top.setElevation(-9000); });
    const MbCartPoint corners[] = {{0, 0}, {6000, 1000}, {7000, 5000}, {-1000, 4000}};
    // The values differ from wall to wall, so that a mix-up shows: thickness 200 to 500, offset 0
    // to 30, each alignment and both layer directions.
    for (int i = 0; i < 4; ++i)
        first.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setGlobalBaseline(aecmath::LineSegment(corners[i], corners[(i + 1) % 4]));
            wall.setThickness(200 + i * 100);
            wall.setHeight(2500 + i);
            wall.setElevationOffset(100);
            wall.setAlignment(i % 3);
            wall.setOffset(i * 10);
            wall.setLayerDirection(1 + i % 2);
            wall.setMark(L"W-" + std::to_wstring(i));
            if (i == 1)
                wall.setBodyColor(MbColor(200, 100, 51), {});
        });
    const std::vector<MbCartPoint> yard = {{10000, 0}, {14000, 0}, {14000, 3000}, {10000, 3000}};
    // The same outline twice: once open with three sides, once closed with four and 3000 higher,
    // so that the two do not meet in height.
    for (const bool isClosed : {false, true})
        first.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setAlignment(2);
            wall.setElevationOffset(isClosed ? 3000 : 0);
            wall.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(yard, isClosed)));
        });
    first.add<CWall>([&](CWall& wall) { // from the corner of the bent one
        wall.setLevelId(level);
        wall.setAlignment(2);
        wall.setGlobalBaseline(aecmath::LineSegment(yard[1], {17000, -2000}));
    });
    const refhost::House house = addShell(first); // joins all walls
    addOpenings(house);
    addRoof(house);

    Project second;
    const Log log;
    importText(second, exportText(first));
    EXPECT_THAT(log.errors, testing::IsEmpty());
    // Walls that end under the roof come back as they look, with the openings in them.
    auto before = first.getAll<CWall>(), after = second.getAll<CWall>();
    // Walls with related shapes are those cut by the roof. They return as meshes and are left out
    // of the comparison wall by wall.
    const auto isCut = [&](const CWall* wall) { return first.geometry().hasRelatedShapes(wall->getId()); };
    CItemIdSet cutWalls;
    std::size_t cutOpenings = 0;
    for (const CWall* wall : before)
        if (isCut(wall)) {
            cutWalls.insert(wall->getId());
            cutOpenings += wall->getOwnedIds().size();
        }
    EXPECT_EQ(cutWalls.size(), 5);
    // After this both lists hold the same walls in the same order, so one index serves for both
    // below.
    std::erase_if(before, isCut);
    // Roofs, cut walls and the openings in these walls account for all meshes. The same openings
    // are missing from the windows below.
    EXPECT_EQ(second.getAll<CIfcMeshShape>().size(),
              first.getAll<drawing::CRoof>().size() + cutWalls.size() + cutOpenings);
    EXPECT_EQ(second.getAll<drawing::CWindow>().size(), first.getAll<drawing::CWindow>().size() - cutOpenings);
    ASSERT_EQ(after.size(), before.size());
    // The import may place the building elsewhere in plan. The first pair of walls gives the shift
    // that must then fit all the others.
    const MbVector shift = after[0]->getGlobalBaseline().beginPoint() - before[0]->getGlobalBaseline().beginPoint();
    for (size_t i = 0; i < before.size(); ++i) {
        // Works on a clone, as the original still serves the comparisons of later walls and must
        // not be moved.
        const std::unique_ptr<IModelObject> copy = before[i]->clone();
        auto& moved = *shapeCast<CWall>(copy.get());
        MbPlacement3D placement = moved.getPlacement();
        placement.Move({shift.x, shift.y, moved.getElevationOffset()}); // imported walls have their height there
        moved.setPlacement(placement);
        moved.setElevationOffset(0);
        // Its partner is a mesh now, so that joint cannot come back and the data would differ.
        // Only the shape is compared, to 1 mm2.
        const bool isJoinedToCut = moved.getConnectedShapeIds().intersects(cutWalls); // which is no wall any more
        if (isJoinedToCut) {
            EXPECT_NEAR(after[i]->getContour()->GetArea(), moved.getContour()->GetArea(), 1) << i;
        } else {
            const std::unique_ptr<IModelObject> imported = after[i]->clone();
            auto& found = *shapeCast<CWall>(imported.get());
            // Takes the same connections from both clones, those with walls beside the cut ones,
            // since these joints may differ after the import. What is left must be equal.
            for (size_t j = 0; j < before.size(); ++j) // lower walls end where the cut ones do
                if (before[j]->getConnectedShapeIds().intersects(cutWalls)) {
                    moved.removeCurveConnectionsWith(before[j]->getId());
                    found.removeCurveConnectionsWith(after[j]->getId());
                }
            EXPECT_TRUE(found.isEqualData(moved)) << i;
        }
        const auto layers = before[i]->getLayeredMaterial();
        ASSERT_EQ(after[i]->isMaterialSet(), layers.has_value());
        if (layers) {
            // Both are asked for the layers at the same total thickness, so layers that adapt to
            // the wall are compared as they are built.
            EXPECT_EQ(after[i]->getLayeredMaterial()->getLayerThicknesses(moved.getThickness()),
                      layers->getLayerThicknesses(moved.getThickness()));
        }
    }
}

// Its outer face goes round the end of the arc in a piece that lies on the inner one as a mere corner.
TEST(WallImport, KeepsTheThicknessOfAWallOfLinesAndArcs)
{
    const SPtr<MbContour> baseline = new MbContour;
    baseline->AddSegment(new MbLineSegment({0, 0}, {4000, 0}));
    // Start and end are equally far from the centre, about 1806.2, since 1350² + 1200² = 150² +
    // 1800². The arc therefore joins both lines without a gap.
    baseline->AddSegment(aecmath::ArcByCenter({4000, 0}, {5350, 1200}, {5200, 3000}, false).curve());
    baseline->AddSegment(new MbLineSegment({5200, 3000}, {1000, 4100}));
    Project first, second;
    first.add<CWall>([&](CWall& wall) {
        wall.setThickness(365);
        wall.setAlignment(0);
        wall.setGlobalBaseline(aecmath::CElement2D(baseline));
    });
    importText(second, exportText(first));
    ASSERT_EQ(second.getAll<CWall>().size(), 1u);
    // The thickness has to be found from the outline of the body, where the piece around the
    // corner must not count as a distance between the faces.
    EXPECT_NEAR(second.getAll<CWall>()[0]->getThickness(), 365, 1e-3);
    EXPECT_EQ(second.getAll<CWall>()[0]->getAlignment(), 0);
}

// The ends of round walls follow from rounded centres and angles.
TEST(WallImport, KeepsJointsHoweverOftenItTravels)
{
    Project first;
    const std::uint32_t level = first.add<drawing::CLevel>([](auto&) {});
    const auto addWall = [&](const aecmath::CElement2D& baseline) {
        first.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setGlobalBaseline(baseline);
        });
    };
    // Twenty pairs with odd radii and positions, so that the written numbers have to be rounded.
    // The angle turns by 0.3 from pair to pair.
    for (int i = 0; i < 20; ++i) {
        // The first arc of a pair is 4000 long whatever its radius, as the turn is 4000 divided by
        // the radius.
        const double angle = 0.3 * i, radius = 5000 + 1234.5678 * i, turn = 4000 / radius;
        const MbCartPoint corner(10000. / 3 * i, 40000. / 7 * i);
        const MbVector toCorner = MbVector(std::cos(angle), std::sin(angle)) * radius,
                       toStart = MbVector(std::cos(angle - turn), std::sin(angle - turn)) * radius;
        const MbCartPoint centre = corner - toCorner;
        // Both centres lie on one line through the corner, on opposite sides of it. The arcs meet
        // there without a kink, where small errors in the angles show least in direction but still
        // part the ends.
        addWall(aecmath::ArcByCenter(centre + toStart, centre, corner, true));
        addWall(aecmath::ArcByCenter(corner, corner + toCorner * 0.7, corner + toCorner * 0.7 + toStart, false));
    }
    first.connectWalls();

    std::string file = exportText(first);
    for (int journey = 1; journey <= 3; ++journey) {
        Project next;
        importText(next, file);
        // The comparison is always with the first project and not with the journey before, so a
        // slow loss cannot hide.
        const auto before = first.getAll<CWall>(), after = next.getAll<CWall>();
        ASSERT_EQ(after.size(), before.size());
        for (size_t i = 0; i < before.size(); ++i) {
            // Without this the test would also pass if no joints had been made at all.
            ASSERT_GT(before[i]->getPointConnections().size(), 0u);
            EXPECT_EQ(after[i]->getPointConnections().size(), before[i]->getPointConnections().size())
                << "wall " << i << ", journey " << journey;
        }
        // The next journey starts from what was just imported, so the rounding adds up over three
        // rounds.
        file = exportText(next);
    }
}
