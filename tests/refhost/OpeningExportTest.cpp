/*
 * Puts walls with openings into a project and checks the solids of the model and the entities of
 * the exported IFC text against each other and against volumes worked out by hand. The fixture
 * holds a project with one raised level. A test adds walls to it, joins them with connectWalls
 * where corners matter, and then adds openings that name their wall by id, so the walls have to
 * come first. One test uses a new project for each case and reads its file back into a second
 * project to compare volumes.
 */
#include "aecmath/Solids.h"
#include "ifc2x3/IfcBuildingElement.h"
#include "ifc2x3/IfcCircleProfileDef.h"
#include "ifc2x3/IfcEllipseProfileDef.h"
#include "ifc2x3/IfcFacetedBrep.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcRectangleProfileDef.h"
#include "ifc2x3/IfcRelVoidsElement.h"
#include "ifc2x3/IfcWallStandardCase.h"
#include "kernel/Boolean.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/openings/Window.h"
#include "refhost/ExportedFile.h"
#include "refhost/ExportedProducts.h"
#include "refhost/Measure.h"

#include <gmock/gmock.h>

using aec::drawing::CWall;
using aecmath::ArcByCenter;
using aecmath::ePrimitiveForm;
using aecmath::LineSegment;
using namespace refhost::test;

namespace {

// Walls 300 thick and 3000 high on a level at 3000.
struct OpeningExport : testing::Test
{
    // The height isn't set, so the volumes in these tests count on the 3000 that a wall gets by
    // itself: one 5000 long holds 5000 * 300 * 3000 = 4500e6 mm3 before anything is cut from it.
    std::uint32_t addWall(const aecmath::CElement2D& baseline)
    {
        return project.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setThickness(300);
            wall.setGlobalBaseline(baseline);
        });
    }

    // Of all bodies in a project, in mm3.
    static double getVolume(const refhost::Project& project)
    {
        // A wall that was read back may be a wall again or just a mesh. Both kinds count, so that
        // the sum can be compared across an export and an import. An object that is neither adds
        // nothing, and an empty project gives 0.
        double volume = 0;
        for (const std::uint32_t id : project.objects().getAllIds()) {
            const aec::IModelObject* object = project.objects().get(id);
            if (const auto* shape = aec::shapeCast<aec::drawing::CIfcMeshShape>(object))
                volume += aecmath::calculateVolume(*shape->getModel());
            else if (aec::shapeCast<CWall>(object))
                volume += getBody(project, id).GetVolume();
        }
        return volume;
    }

    // Has to stay above level, whose initializer already adds to it: members are initialized in
    // the order of their declaration.
    refhost::Project project;
    std::uint32_t level = project.add<aec::drawing::CLevel>([](auto& upper) { upper.setElevation(3000); });
};

} // namespace

TEST_F(OpeningExport, KeepsJointsAndOpeningsOfWhatChanges)
{
    const std::uint32_t wall = addWall(LineSegment({0, 0}, {5000, 0}));
    addWall(LineSegment({5000, 0}, {5000, 4000}));
    project.connectWalls();
    const std::uint32_t window = project.addOpening({.point = {2000, 0, 0}, .supportWallId = wall},
                                                    {.form = {.height = 1000, .width = 1000}}, 800);

    project.change<CWall>(wall, [](CWall& changed) { changed.setThickness(400); });
    project.change<aec::drawing::CHole>(
        window, [](auto& hole) { hole.setRepresentation({.form = {.height = 1000, .width = 1500}}); });

    // The end of the wall shifts by half the thickness of the other wall, which is still 300: 5000
    // - 150 on the inner side and 5000 + 150 on the outer one. The mean length stays 5000, so the
    // full body has 5000 * 400 * 3000 = 6000e6 mm3, and the window, now 1500 wide, takes 1500 *
    // 1000 * 400 = 600e6 from it.
    const auto& thicker = project.get<CWall>(wall);
    EXPECT_NEAR(thicker.getLeftSide().length(), 4850, 1e-6);
    EXPECT_NEAR(thicker.getRightSide().length(), 5150, 1e-6);
    EXPECT_NEAR(getBody(project, wall).GetVolume(), 6000e6 - 600e6, 1);
}

TEST_F(OpeningExport, TakesOpeningsOutOfTheFinishedBodyOnly)
{
    const std::uint32_t wall = addWall(LineSegment({0, 0}, {5000, 0}));
    const std::uint32_t door =
        project.addOpening({.point = {1000, 0, 0}, .supportWallId = wall}, {.form = {.height = 2100, .width = 900}});
    project.addOpening({.point = {3000, 0, 0}, .supportWallId = wall}, {.form = {.height = 1000, .width = 1000}}, 800);

    const refhost::GeometrySource& geometry = project.geometry();
    const aec::IShapeGeometry& body = *geometry.findShapeGeometry(wall);
    // getSolid gives the wall before its openings, getPrimarySolid the finished one. The door
    // takes 900 * 2100 * 300 = 567e6 and the window 1000 * 1000 * 300 = 300e6.
    EXPECT_NEAR(body.getSolid()->GetVolume(), 4500e6, 1);
    EXPECT_NEAR(body.getPrimarySolid()->GetVolume(), 4500e6 - 567e6 - 300e6, 1);
    EXPECT_NEAR(geometry.findShapeGeometry(door)->getSolid()->GetVolume(), 567e6, 1);
    EXPECT_EQ(geometry.getRelatedShapeIds(door), CItemIdSet({wall}));
}

// Openings that run past the end of a round wall once spoiled the body from which they were taken.
TEST_F(OpeningExport, LeavesTheUncutBodyAlone)
{
    const auto pointAt = [](double angle) { return MbCartPoint(4000 * std::cos(angle), 4000 * std::sin(angle)); };
    // From 5.4 to 7.3 radians the arc is 1.9 * 4000 = 7600 long. The opening is centred at 7.2,
    // which leaves 0.1 * 4000 = 400 to the end, while half its width is 800, so it runs well past
    // the wall.
    const std::uint32_t wall = addWall(ArcByCenter(pointAt(5.4), {0, 0}, pointAt(7.3), true));
    const MbCartPoint middle = pointAt(7.2);
    const std::uint32_t opening = project.addOpening({.point = {middle.x, middle.y, 0}, .supportWallId = wall},
                                                     {{.height = 1500, .width = 1600}});
    const SPtr<const MbSolid> body = project.geometry().findShapeGeometry(wall)->getSolid(),
                              hole = project.geometry().findShapeGeometry(opening)->getSolid();
    // With the baseline in the middle of the thickness, the volume is the mean length times the
    // section. What the hole shares with the wall is measured, since the wall's end cuts it short.
    const double whole = 1.9 * 4000 * 300 * 3000, common = UnionResult(*body, *hole, bo_Intersect)->GetVolume();
    EXPECT_NEAR(UnionResult(*body, *hole, bo_Difference)->GetVolume(), whole - common, 1e-6 * whole);
    // Has to come after the two Boolean operations, since it checks that neither of them changed
    // the body they were given.
    EXPECT_NEAR(body->GetVolume(), whole, 1e-6 * whole);
}

TEST_F(OpeningExport, VoidsTheWall)
{
    // The wall stands at y 1000, so an opening placed in global coordinates would show up in the
    // numbers expected below.
    const std::uint32_t wallId = addWall(LineSegment({0, 1000}, {5000, 1000}));
    project.addOpening({.point = {1000, 1000, 0}, .supportWallId = wallId}, {{.height = 2100, .width = 900}}, 50);
    const ExportedFile file(project);
    EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());

    const auto voids = file.get<IfcRelVoidsElement>();
    ASSERT_EQ(voids.size(), 1u);
    const auto wall = voids[0]->m_RelatingBuildingElement;
    const auto opening = std::dynamic_pointer_cast<IfcOpeningElement>(voids[0]->m_RelatedOpeningElement);
    ASSERT_TRUE(opening);
    EXPECT_EQ(opening->m_Name, L"Opening 900 mm x 2100 mm");
    EXPECT_EQ(opening->m_ObjectType, L"Opening");
    EXPECT_NEAR(getNumbers(*wall).at(L"NetVolume"), 3933e6, 1); // the body in the file is the whole wall
    EXPECT_NEAR(getExtrusion(*wall)->GetVolume(), 4500e6, 1);

    // At the start of the hole, on the face of the wall, whose own placement is on the baseline.
    const auto placement = std::dynamic_pointer_cast<IfcLocalPlacement>(opening->m_ObjectPlacement);
    EXPECT_EQ(placement->m_PlacementRelTo, wall->m_ObjectPlacement);
    const auto place = std::dynamic_pointer_cast<IfcAxis2Placement3D>(placement->m_RelativePlacement);
    // The hole is 900 wide around x 1000, so it starts at 550. The face of the wall is half of 300
    // away from the baseline, at y -150, and the opening begins 50 above the floor.
    EXPECT_THAT(place->m_Location->m_Coordinates, testing::ElementsAre(550, -150, 50));

    const auto body = std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(
        opening->m_Representation->m_Representations.at(0)->m_Items.at(0));
    const auto profile = std::dynamic_pointer_cast<IfcRectangleProfileDef>(body->m_SweptArea);
    ASSERT_TRUE(profile);
    EXPECT_EQ(profile->m_XDim->m_value, 900);
    EXPECT_EQ(profile->m_YDim->m_value, 2100);
    // The body starts 5 before the face and is 300 + 2 * 5 deep, so that it sticks out on both
    // sides and its ends don't coincide with the faces of the wall.
    EXPECT_EQ(body->m_Depth->m_value, 310);
    EXPECT_THAT(body->m_Position->m_Location->m_Coordinates, testing::ElementsAre(0, -5, 0));
}

// Whatever the body of an opening is, a reader that takes it out of the walls has to end up with what the host has.
TEST_F(OpeningExport, TakesFromTheWallsWhatTheHoleTakes)
{
    constexpr auto straight = aec::eCuttingMode::Straight, along = aec::eCuttingMode::Along;
    const aecmath::CElement2D east = LineSegment({0, 0}, {5000, 0}), onEast = LineSegment({5000, 0}, {9000, 0}),
                              north = LineSegment({5000, 0}, {5000, 4000}),
                              arc = ArcByCenter({0, 5000}, {0, 0}, {5000, 5000}, true);
    const MbCartPoint inArc = arc.curve()->GetMiddlePoint();
    const SPtr<MbContour> linesAndArc =
        MbContour::Polyline(std::vector<MbCartPoint>{{0, 0}, {5000, 0}, {5000, 4000}}, false);
    // The arc goes on from the end of the second line without a kink. It becomes segment 2, on
    // which inBent relies.
    linesAndArc->AddSegment(ArcByCenter({5000, 4000}, {0, 4000}, {0, 9000}, true).curve());
    const aecmath::CElement2D bent(linesAndArc);
    const MbCartPoint inBent = linesAndArc->GetSegment(2)->GetMiddlePoint();
    const struct
    {
        const char* name;
        std::vector<aecmath::CElement2D> walls;
        MbCartPoint point; // on the first wall
        aec::CHoleParametricRepresentation form;
        // One for each wall that is cut. The opening around 4500 is 1000 wide and ends at 5000,
        // right where the next wall begins, and so counts one. The one around 5000 reaches 500
        // into both walls and counts two.
        std::size_t openings;
        // For an extruded body this is the type of its profile, otherwise the type of the body
        // itself. An ellipse of 800 by 800 has to become a circle, and a rectangle laid round a
        // corner a faceted brep.
        IfcPPEntityEnum body; // or its profile
    } cases[] = {
        {"round", {east}, {2000, 0}, {{ePrimitiveForm::Ellipse, 800, 800}}, 1, IFCCIRCLEPROFILEDEF},
        {"oval", {east}, {2000, 0}, {{ePrimitiveForm::Ellipse, 800, 600}}, 1, IFCELLIPSEPROFILEDEF},
        {"gable", {east}, {2000, 0}, {{ePrimitiveForm::Trapeze, 800, 600, 0, 200}}, 1, IFCARBITRARYCLOSEDPROFILEDEF},
        {"over two walls in line",
         {east, onEast},
         {5000, 0},
         {{ePrimitiveForm::Rectangle, 2000, 1000}, along},
         2,
         IFCRECTANGLEPROFILEDEF},
        {"up to the next wall",
         {east, onEast},
         {4500, 0},
         {{ePrimitiveForm::Rectangle, 2000, 1000}, along},
         1,
         IFCRECTANGLEPROFILEDEF},
        {"round a corner",
         {east, north},
         {5000, 0},
         {{ePrimitiveForm::Rectangle, 2000, 1000}, along},
         2,
         IFCFACETEDBREP},
        {"round a corner of its wall",
         {bent},
         {5000, 0},
         {{ePrimitiveForm::Rectangle, 2000, 1000}, along},
         1,
         IFCFACETEDBREP},
        {"straight in the round part of its wall",
         {bent},
         inBent,
         {{ePrimitiveForm::Rectangle, 2000, 1000}, straight},
         1,
         IFCRECTANGLEPROFILEDEF},
        {"straight in an arc",
         {arc},
         inArc,
         {{ePrimitiveForm::Rectangle, 2000, 1000}, straight},
         1,
         IFCRECTANGLEPROFILEDEF},
        {"along an arc",
         {arc},
         inArc,
         {{ePrimitiveForm::Rectangle, 2000, 1000}, along},
         1,
         IFCARBITRARYCLOSEDPROFILEDEF},
        {"near the end of a nearly straight arc",
         {ArcByCenter({0, 0}, {0, 4e6}, {5000, 0}, true), LineSegment({0, 0}, {0, 4000})},
         {300, 0},
         {{ePrimitiveForm::Rectangle, 2000, 1000}, straight},
         2,
         IFCRECTANGLEPROFILEDEF},
        {"in an arc, on into a wall that stands on its end",
         {ArcByCenter({5000, 0}, {0, 0}, {0, 5000}, true), LineSegment({5000, 0}, {9000, 0})},
         {5000 * std::cos(0.06), 5000 * std::sin(0.06)},
         {{ePrimitiveForm::Rectangle, 2000, 1000}, straight},
         2,
         IFCRECTANGLEPROFILEDEF},
        {"oval along an arc", {arc}, inArc, {{ePrimitiveForm::Ellipse, 800, 600}, along}, 1, IFCFACETEDBREP},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        refhost::Project house;
        std::vector<std::uint32_t> walls;
        for (const aecmath::CElement2D& baseline : c.walls)
            walls.push_back(house.add<CWall>([&](CWall& wall) { wall.setGlobalBaseline(baseline); }));
        house.connectWalls();
        // Measured once the joints have shaped the walls, so that the opening alone makes the
        // difference later.
        const double whole = getVolume(house);
        house.addOpening({.point = {c.point.x, c.point.y, 0}, .supportWallId = walls[0]}, c.form, 500);

        const ExportedFile file(house);
        const auto openings = file.get<IfcOpeningElement>();
        ASSERT_EQ(openings.size(), c.openings);
        const auto item = openings[0]->m_Representation->m_Representations.at(0)->m_Items.at(0);
        const auto extrusion = std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(item);
        EXPECT_EQ(extrusion ? extrusion->m_SweptArea->m_entity_enum : item->m_entity_enum, c.body);

        refhost::Project copy;
        importText(copy, file.text);
        // An opening that cut nothing would pass the next comparison, so at least 50e6 mm3 have to
        // be gone first.
        EXPECT_LT(getVolume(house), whole - 50e6);
        EXPECT_NEAR(getVolume(copy), getVolume(house), 1e-4 * whole);
    }
}

TEST_F(OpeningExport, LeavesOutWhatCutsNoWall)
{
    const std::uint32_t low = addWall(LineSegment({0, 0}, {5000, 0}));
    const std::uint32_t tight = addWall(ArcByCenter({0, 5000}, {0, 4500}, {500, 5000}, true));
    // Begins at 3000, exactly at the top of the wall, so that the two touch but share no volume.
    const std::uint32_t above =
        project.addOpening({.point = {1000, 0, 0}, .supportWallId = low}, {{.height = 500, .width = 900}}, 3000);
    const std::uint32_t wide =
        project.addOpening({.point = {353.6, 4646.4, 0}, .supportWallId = tight}, {{.height = 500, .width = 700}});
    const std::uint32_t deleted = addWall(LineSegment({0, 9000}, {5000, 9000}));
    const std::uint32_t orphan =
        project.addOpening({.point = {1000, 9000, 0}, .supportWallId = deleted}, {{.height = 500, .width = 900}});
    // Takes the wall away from its opening, which stays in the project with nothing to cut.
    project.edit([&](aec::ITransaction& model) { model.remove(deleted); });

    const Log log;
    const ExportedFile file(project);
    EXPECT_THAT(file.get<IfcOpeningElement>(), testing::IsEmpty());
    EXPECT_EQ(file.get<IfcWallStandardCase>().size(), 2u);
    // An opening must not be left out in silence: the log has to name each by its id. Openings
    // added without a type go by the name of Window there.
    for (const std::uint32_t id : {above, wide, orphan})
        EXPECT_THAT(log.lines, testing::Contains(testing::HasSubstr("Window (id=" + std::to_string(id) + ")")));
}
