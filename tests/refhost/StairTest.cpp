/*
 * Checks stairs and railings: the solids built from their lines, the IFC entities written for
 * them, and the meshes that come back when that text is imported into a second project. Stairs are
 * laid along a line by addStair on a level from addUpperFloor, and a railing either has a line of
 * its own or refers to a stair by id, segment name and side. Stairs and railings return from an
 * import as CIfcMeshShape, so those checks compare class names, stored values and bounding boxes.
 * Boxes are compared by their differences, which leaves open where the import puts the whole.
 */
#include "aecmath/Precise.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcCartesianTransformationOperator3D.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcRailing.h"
#include "ifc2x3/IfcRelAggregates.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcStair.h"
#include "ifc2x3/IfcStairFlight.h"
#include "kernel/Contour.h"
#include "kernel/Solid.h"
#include "model/activities/GabaritCalculator.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Railing.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/Stairway.h"
#include "refhost/ExportedFile.h"
#include "refhost/Measure.h"
#include "refhost/WallText.h"
#include "refhost/bodies/Run.h"

#include <gmock/gmock.h>

#include <cmath>

using namespace aec;
using namespace refhost::test;
using drawing::CIfcMeshShape;
using drawing::CRailing;
using drawing::CRailingByObject;
using drawing::CStairway;
using refhost::Project;

namespace {

// Ten steps of 300 by 450 along these points.
std::uint32_t addStair(Project& project, std::uint32_t level, const std::vector<MbCartPoint>& points)
{
    return project.add<CStairway>([&](CStairway& stairway) {
        stairway.setLevelId(level);
        stairway.setHeight(3000);
        stairway.setStepCount(10);
        stairway.setWidth(1000);
        const SPtr<MbContour> line = MbContour::Polyline(points, false);
        // An open line of n points has n - 1 segments, and each needs a name. Railings find their
        // side of the stair by this 7, so it has to agree with their host references.
        line->SetSegmentsNames(std::vector<std::uint32_t>(points.size() - 1, 7));
        stairway.setGlobalBaseline(aecmath::CElement2D(line));
    });
}

std::uint32_t addUpperFloor(Project& project)
{
    return project.add<drawing::CLevel>([](drawing::CLevel& level) { level.setElevation(3000); });
}

} // namespace

TEST(Stair, SharesItsBodyWithEqualOnes)
{
    Project project(L"House");
    const std::uint32_t level = addUpperFloor(project);
    addStair(project, level, {{0, 0}, {4500, 0}});
    // Equal to the first stair but turned by 90 degrees, so sharing works only if the body is
    // written apart from its placement.
    addStair(project, level, {{8000, 0}, {8000, 4500}});
    const ExportedFile file(project);
    // One body, used twice by way of mapped items.
    EXPECT_EQ(file.get<IfcRepresentationMap>().size(), 1u);
    EXPECT_EQ(file.get<IfcMappedItem>().size(), 2u);
    EXPECT_TRUE(file.findUnsetAttributes().empty());
    ASSERT_EQ(file.get<IfcStairFlight>().size(), 2u);
    for (const auto& flight : file.get<IfcStairFlight>()) {
        EXPECT_EQ(*flight->m_NumberOfRiser, 10);
        EXPECT_NEAR(flight->m_RiserHeight->m_value, 300, 1e-9);
        EXPECT_NEAR(flight->m_TreadLength->m_value, 450, 1e-9);
    }

    // An import brings both back to where they stood, with their steps.
    Project copy;
    importText(copy, file.text);
    const auto stairs = copy.getAll<CIfcMeshShape>();
    // Each stair comes back as one mesh. Its flight does not show up as an object of its own.
    ASSERT_EQ(stairs.size(), 2u);
    EXPECT_EQ(stairs[0]->getClassName(), L"IfcStair");
    EXPECT_EQ(stairs[0]->getUIntValue(drawing::MeshValue::RiserCount), 10u);
    EXPECT_EQ(stairs[0]->getValue(drawing::MeshValue::TreadLength), 450);
    const MbCube first = calculateGabarit(*stairs[0], copy.objects()),
                 second = calculateGabarit(*stairs[1], copy.objects());
    EXPECT_TRUE(aecmath::isEqual((first.pmax - first.pmin), MbVector3D(4500, 1000, 3000), 0.01));
    // The first box starts at (0, -500) and the second at (7500, 0), as the width of 1000 lies
    // half on either side of the line. The difference is (7500, 500).
    EXPECT_TRUE(aecmath::isEqual((second.pmin - first.pmin), MbVector3D(7500, 500, 0), 0.01));
    EXPECT_TRUE(aecmath::isEqual((second.pmax - first.pmin), MbVector3D(8500, 5000, 3000), 0.01));
}

// Without the properties that say the same.
TEST(Stair, CountsTheStepsOfItsFlights)
{
    // The last four values are the number of risers, the number of treads, the riser height and
    // the tread length.
    const auto makeFlight = [](const std::string& id, const std::string& steps) {
        return "#" + id + "=IFCSTAIRFLIGHT('" + id + "',$,$,$,$,#7,#104,$," + steps + ");\n";
    };
    Project project;
    // The stair has neither a shape nor steps of its own and takes them from flights #201 and
    // #202. Flight #203 is not in the aggregation and stands alone.
    project.importFromIfc(makeFile(c_building + makeWall(0, 250, 0) + "#200=IFCSTAIR('20',$,$,$,$,#7,$,$,$);\n" +
                                   makeFlight("201", "9,8,175.,280.") + makeFlight("202", "8,7,175.,280.") +
                                   makeFlight("203", "3,$,170.,0.") +
                                   "#204=IFCRELAGGREGATES('24',$,$,$,#200,(#201,#202));\n"));
    std::map<std::wstring, std::pair<std::optional<unsigned>, std::optional<double>>> steps;
    // Meshes without a riser count are passed over.
    for (const CIfcMeshShape* shape : project.getAll<CIfcMeshShape>())
        if (const auto risers = shape->getUIntValue(drawing::MeshValue::RiserCount))
            steps[shape->getClassName()] = {risers, shape->getValue(drawing::MeshValue::RiserHeight)};
    // 9 + 8 = 17 risers for the stair, all 175 high; the lone flight keeps its 3.
    EXPECT_EQ(steps, (decltype(steps){{L"IfcStair", {17, 175}}, {L"IfcStairFlight", {3, 170}}}));

    std::map<int, double> written;
    for (const auto& flight : ExportedFile(project).get<IfcStairFlight>()) {
        written[*flight->m_NumberOfRiser] = *flight->m_RiserHeight;
        // The third flight came with a tread length of 0. IFC wants a positive length there, so
        // the value has to be left out and not written as 0.
        EXPECT_TRUE(!flight->m_TreadLength || *flight->m_TreadLength > 0);
    }
    // The two flights of the stair go out as a single one with 17 risers.
    EXPECT_EQ(written, (std::map<int, double>{{17, 175}, {3, 170}}));
}

TEST(Stair, HasABodyRoundCorners)
{
    Project project;
    const std::uint32_t level = addUpperFloor(project);
    const std::uint32_t straight = addStair(project, level, {{0, 0}, {4500, 0}});
    const std::uint32_t turning = addStair(project, level, {{0, 0}, {3000, 0}, {3000, 3000}});
    // A quarter circle of radius 2000 about the origin. Level, height and width keep their
    // defaults.
    const std::uint32_t round = project.add<CStairway>([&](CStairway& stairway) {
        stairway.setStepCount(10);
        SPtr<MbContour> line(new MbContour(aecmath::ArcByCenter({2000, 0}, {0, 0}, {0, 2000}, true).curve()));
        stairway.setGlobalBaseline(aecmath::CElement2D(line));
    });
    for (const std::uint32_t id : {straight, turning, round})
        for (const int form : {1, 2, 3, 4}) {
            // The form is changed on the same stair, so each pass also tests that the body is
            // built anew. After the loop all three stairs are left with form 4, on which the
            // checks below rely.
            project.change<CStairway>(id, [&](CStairway& stairway) { stairway.setForm(form); });
            EXPECT_TRUE(getBody(project, id).IsClosed()) << id << " " << form;
            EXPECT_GT(getBody(project, id).GetVolume(), 0) << id << " " << form;
        }
    // In form 4 each step is solid down to the floor. Step k is k * 300 high, and 1 + 2 + ... + 10
    // = 55.
    EXPECT_NEAR(getBody(project, straight).GetVolume(), 450. * 1000 * 300 * 55, 1);
    // The outer edge lies half a width beyond the corner, at 3000 + 500, and the top at 3000 for
    // the level plus 3000 for the stair.
    EXPECT_TRUE(getBody(project, turning).GetGabarit().pmax.IsSame({3500, 3000, 6000}, 1e-6));
}

TEST(Stair, KeepsItsTreadsRoundCorners)
{
    const std::vector<MbCartPoint> corner{{0, 0}, {3000, 0}, {3000, 3000}};
    const aecmath::CElement2D way(MbContour::Polyline(corner, false));
    // Distances along the line, 300 before and 300 after the corner at 3000.
    const std::vector<double> risers{2700, 3300};
    std::vector<MbCartPoint> middles;
    // A cross line with the same step on both sides is no riser, so it is left out here.
    for (const refhost::CrossLine& line : refhost::makeCrossLines(way, {0, 1000}, risers))
        if (line.stepBefore != line.stepAfter)
            middles.push_back((line.left + line.right) * 0.5);
    ASSERT_EQ(middles.size(), 2u);
    // The middle of each riser must stay on the line at its own distance: 3300 is 3000 to the
    // corner and then 300 up the second leg.
    EXPECT_TRUE(middles[0].IsSame({2700, 0}, 1e-6));
    EXPECT_TRUE(middles[1].IsSame({3000, 300}, 1e-6));
}

TEST(Railing, WritesItsPostOnce)
{
    Project project(L"House");
    project.add<CRailing>([&](CRailing& railing) {
        // The level is added from within the add of the railing, so add has to bear such nesting.
        railing.setLevelId(addUpperFloor(project));
        railing.setHeight(900);
        railing.setSpacing(500);
        railing.setGlobalBaseline(aecmath::LineSegment({1000, 1000}, {1000, 5500}));
    });
    const ExportedFile file(project);
    EXPECT_EQ(file.get<IfcRepresentationMap>().size(), 2u); // a post and the rail
    // A length of 4500 at a spacing of 500 has 9 gaps and therefore 10 posts; the 1 is the rail.
    EXPECT_EQ(file.get<IfcMappedItem>().size(), 10u + 1u);
    EXPECT_TRUE(file.findUnsetAttributes().empty());

    Project copy;
    importText(copy, file.text);
    const auto railings = copy.getAll<CIfcMeshShape>();
    ASSERT_EQ(railings.size(), 1u);
    EXPECT_EQ(railings[0]->getValue(drawing::MeshValue::Height), 900);
    const MbCube box = calculateGabarit(*railings[0], copy.objects());
    // The rail is 70 wide. The end posts are 40 thick and stand on the ends of the line, so each
    // one sticks out by 20: 4500 + 40 = 4540.
    EXPECT_TRUE(aecmath::isEqual((box.pmax - box.pmin), MbVector3D(70, 4540, 900), 0.01));
}

// As on a balcony that ends in a point.
TEST(Railing, KeepsItsRailAtASharpCorner)
{
    Project project;
    const std::uint32_t id = project.add<CRailing>([&](CRailing& railing) {
        railing.setLevelId(addUpperFloor(project));
        railing.setHeight(900);
        // Longer than the whole line of about 8123, so there are posts at the two ends only.
        railing.setSpacing(1e4);
        const MbCartPoint points[] = {{4000, 0}, {0, 0}, {4000, 1000}};
        railing.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(points, false)));
    });
    // The posts are 850 high and the rail of 50 lies on top, which makes 900. Section times length
    // is right for the rail only if both legs run on to a full mitre; a corner cut short would
    // lose volume.
    const double posts = 2 * 40 * 40 * 850, rail = 70 * 50 * (4000 + std::hypot(4000, 1000));
    EXPECT_NEAR(getBody(project, id).GetVolume(), posts + rail, 1);
}

// Its posts go down into the treads, and its end rises above the upper floor.
TEST(Railing, FollowsAStair)
{
    Project project(L"House");
    const std::uint32_t stair = addStair(project, addUpperFloor(project), {{0, 0}, {4500, 0}});
    const std::uint32_t id = project.add<CRailingByObject>([&](CRailingByObject& railing) {
        // Stair, name of the segment and side. Side 2 is the right one when going up.
        railing.setHostReference({stair, 7, 2});
        railing.setHeight(900);
        railing.setOffset(50);
    });
    const MbCube body = getBody(project, id).GetGabarit();
    // Half the width less the offset: 500 - 50 = 450, to the right of the line.
    EXPECT_NEAR((body.pmin.y + body.pmax.y) / 2, -450, 1e-6);
    EXPECT_NEAR(body.pmin.z, 3000, 1e-6);
    // The rail rises with the slope of the stair from one riser above the floor, so at the end it
    // is one riser above the last step, plus its own height. The tolerance leaves room for the
    // thickness of the sloping rail.
    EXPECT_NEAR(body.pmax.z, 3000 + 3000 + 300 + 900, 50);
    const MbCube box = calculateGabarit(*project.objects().get(id), project.objects());
    // This box is flat and differs from that of the body: it starts on the first step at 3300 and
    // ends 900 above the last one at 6000.
    expectBox(box, {0, -450, 3300}, {4500, -450, 6900});

    const ExportedFile file(project);
    const auto railing = file.get<IfcRailing>().at(0);
    // The railing belongs to the storey through its stair. Being listed in the storey as well
    // would give it two places in the tree.
    EXPECT_TRUE(railing->m_ContainedInStructure.empty());
    EXPECT_EQ(railing->m_Decomposes.first()->m_RelatingObject, file.get<IfcStair>().at(0));
    EXPECT_EQ(railing->m_Decomposes.first()->m_RelatedObjects.size(), 2u); // with the flight

    Project copy;
    importText(copy, file.text);
    const auto shapes = copy.getAll<CIfcMeshShape>();
    ASSERT_EQ(shapes.size(), 2u);
    const MbCube back = calculateGabarit(*shapes[1], copy.objects()),
                 stairBox = calculateGabarit(*shapes[0], copy.objects());
    // The stair starts at (0, -500, 3000) in the first project, so both sides give the place of
    // the railing relative to its stair.
    EXPECT_TRUE(aecmath::isEqual(back.pmin - stairBox.pmin, body.pmin - MbCartPoint3D(0, -500, 3000), 0.01));
    EXPECT_EQ(shapes[1]->getStringValue(drawing::MeshValue::RailingHost), L"StairwayParent");
}

// Ten steps of 600 by 300. On the outer side the railing passes the end of the centre line by 450.
TEST(Railing, KeepsItsHeightBesideCorners)
{
    Project project;
    const std::uint32_t stair = addStair(project, addUpperFloor(project), {{0, 0}, {3000, 0}, {3000, 3000}});
    const auto getTop = [&](int side) {
        const std::uint32_t id = project.add<CRailingByObject>([&](CRailingByObject& railing) {
            railing.setHostReference({stair, 7, side});
            railing.setHeight(900);
            railing.setOffset(50);
        });
        return getBody(project, id).GetGabarit().pmax.z;
    };
    // The outer side is 450 longer, but its height stops at that of the corner: five steps, or
    // 1500.
    EXPECT_NEAR(getTop(2), 3000 + 1500 + 300 + 900, 10);
    // The inner side ends 450 earlier, at 2550, and a slope of 300 to 600 makes that 1275 high.
    EXPECT_NEAR(getTop(0), 3000 + 2550 / 2 + 300 + 900, 10);
}

// Two stairs, the second one of which has no depth, with a railing each.
TEST(Railing, GoesWithItsStair)
{
    std::string text = c_building + "#40=IFCRECTANGLEPROFILEDEF(.AREA.,$,#41,100.,100.);\n"
                                    "#41=IFCAXIS2PLACEMENT2D(#42,$);\n"
                                    "#42=IFCCARTESIANPOINT((0.,0.));\n";
    // An @ with a digit stands for an entity number counted from id, so one text serves for both
    // stairs. It uses the numbers id to id + 9, and the ids must lie at least 10 apart.
    const auto add = [&](int id, const std::string& depth) {
        text += numbered(id, "@=IFCSTAIR('a',$,$,$,$,#7,@2,$,.NOTDEFINED.);\n"
                             "@1=IFCRAILING('b',$,$,$,$,#7,@5,$,.NOTDEFINED.);\n"
                             "@2=IFCPRODUCTDEFINITIONSHAPE($,$,(@3));\n"
                             "@3=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(@4));\n"
                             "@4=IFCEXTRUDEDAREASOLID(#40,#5,#12," +
                                 depth +
                                 ");\n"
                                 "@5=IFCPRODUCTDEFINITIONSHAPE($,$,(@6));\n"
                                 "@6=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(@7));\n"
                                 "@7=IFCEXTRUDEDAREASOLID(#40,#5,#12,1000.);\n"
                                 "@8=IFCRELAGGREGATES('c',$,$,$,@,(@1));\n"
                                 "@9=IFCRELCONTAINEDINSPATIALSTRUCTURE('d',$,$,$,(@),#6);\n");
    };
    add(100, "200.");
    // An extrusion of no depth gives no body. The railing of this stair is sound by itself but
    // must stay out along with it.
    add(200, "0.");
    Project project;
    const Log log;
    project.importFromIfc(makeFile(text));
    std::vector<std::wstring> classes;
    for (const CIfcMeshShape* shape : project.getAll<CIfcMeshShape>())
        classes.push_back(shape->getClassName());
    EXPECT_THAT(classes, testing::ElementsAre(L"IfcStair", L"IfcRailing"));
    // Needed beside the next check, as Each also holds for an empty list.
    EXPECT_THAT(log.errors, testing::Not(testing::IsEmpty()));
    // Matches the numbers 200 to 209, so nothing may be reported about the first stair.
    EXPECT_THAT(log.errors, testing::Each(testing::HasSubstr("Object id: 20")));

    // The first mesh is the stair, as checked above, and its railing goes with it.
    project.remove({project.getAll<CIfcMeshShape>().at(0)->getId()});
    EXPECT_TRUE(project.getAll<CIfcMeshShape>().empty());
}
