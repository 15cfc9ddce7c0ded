/*
 * Checks the area a room has between walls and other elements, and how rooms come in from IFC and
 * go out to it. The first test builds a model and lets the project find the room around a seed
 * point. The import tests put spaces from `makeSpace` behind a common building, import the text
 * and look at the rooms that result. Areas in the model are in square millimetres and are scaled
 * by 1e-6 where a test counts in square metres.
 */
#include "model/elements/Room.h"
#include "aecmath/Contours.h"
#include "ifc2x3/IfcQuantityArea.h"
#include "ifc2x3/IfcRelAggregates.h"
#include "ifc2x3/IfcRelDefinesByProperties.h"
#include "ifc2x3/IfcSpace.h"
#include "kernel/Region.h"
#include "model/core/StyleTypes.h"
#include "model/elements/Column.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Wall.h"
#include "model/profiles/ParameterizedSectionProfile.h"
#include "model/profiles/SectionStyleDescription.h"
#include "refhost/ExportedFile.h"
#include "refhost/ExportedProducts.h"
#include "refhost/WallText.h"

#include <gmock/gmock.h>

using namespace aec;
using namespace aec::drawing;
using namespace refhost::test;
using refhost::Project;

namespace {

// A space of 4000 by 5000 on the ground floor; its entities have the numbers from `id` on.
std::string makeSpace(int id, const std::string& body, const std::string& storey = "#6")
{
    // A single `@` becomes `id` and `@5` becomes `id` + 5, so `body` has to name the solid by its
    // final number: #205 for an `id` of 200. Numbers up to `id` + 9 are taken; additions start at
    // `id` + 10. A storey other than #6 is placed at #9. The profile's middle is (2000, 2500),
    // which puts the room's corner in the origin.
    return numbered(id, "@=IFCSPACE('@a',$,'101',$,$,@1,@3,'Office',.ELEMENT.,.INTERNAL.,$);\n"
                        "@1=IFCLOCALPLACEMENT(" +
                            std::string(storey == "#6" ? "#7" : "#9") +
                            ",@2);\n"
                            "@2=IFCAXIS2PLACEMENT3D(#4,#12,#14);\n"
                            "@3=IFCPRODUCTDEFINITIONSHAPE($,$,(@4));\n"
                            "@4=IFCSHAPEREPRESENTATION($,'Body'," +
                            body +
                            ");\n"
                            "@5=IFCEXTRUDEDAREASOLID(@6,@2,#12,3000.);\n"
                            "@6=IFCRECTANGLEPROFILEDEF(.AREA.,$,@7,4000.,5000.);\n"
                            "@7=IFCAXIS2PLACEMENT2D(@8,$);\n"
                            "@8=IFCCARTESIANPOINT((2000.,2500.));\n"
                            "@9=IFCRELAGGREGATES('@b',$,$,$," +
                            storey + ",(@));\n");
}

} // namespace

// A room of 4800 by 3800 between walls, and what stands in it.
TEST(Room, IsWhatStandsInItLeavesFree)
{
    Project project(L"House");
    const MbCartPoint corners[] = {{0, 0}, {5000, 0}, {5000, 4000}, {0, 4000}};
    for (int i = 0; i < 4; ++i)
        project.add<CWall>([&](CWall& wall) {
            wall.setThickness(200);
            wall.setGlobalBaseline(aecmath::LineSegment(corners[i], corners[(i + 1) % 4]));
        });
    project.connectWalls();
    // The walls reach 100 inward from their axes, so 4800 * 3800 = 18.24 m2 are free around this
    // point.
    const std::uint32_t id = project.add<CRoom>([](CRoom& room) { room.setSeedPoint(MbCartPoint(1000, 1000)); });
    const auto getArea = [&] {
        // Rooms are searched anew, so elements added since the last call count.
        project.findRooms();
        return project.get<CRoom>(id).getArea() / 1e6;
    };
    EXPECT_NEAR(getArea(), 18.24, 1e-9);

    const CParametrizedSectionProfile profile(aecmath::ProfileRectangleDesc{400, 400});
    const std::uint32_t post = project.styles()
                                   .getSectionStyles(eStyleType::eColumnStyle)
                                   .registerStyle({getStyleTypeGuid(eStyleType::eColumnStyle), 0, L"Post", profile});
    const auto addColumn = [&](const MbCartPoint3D& foot) {
        return project.add<CColumn>([&](CColumn& column) {
            column.setStyleId(post);
            column.setPlacement(MbPlacement3D(foot));
        });
    };
    addColumn({3000, 2000, 0}); // stands free
    EXPECT_NEAR(getArea(), 18.24, 1e-9);
    // It covers -100 to 300 both ways and the room begins at 100, so 200 * 200 = 0.04 m2 are lost.
    const std::uint32_t column = addColumn({100, 100, 0}); // a quarter of it stands in the room
    // Would take the same from the opposite corner, but stands 3000 lower, under the floor.
    addColumn({4900, 3900, -3000});
    EXPECT_NEAR(getArea(), 18.24 - 0.04, 1e-9);
    // Reaches from -150 to 350 in y, of which 250 lie in the room: 500 * 250 = 0.125 m2.
    const std::uint32_t pad = project.add<CSingleFooting>([](CSingleFooting& footing) {
        footing.setPlacement(MbPlacement3D({2500, 100, 0}));
        footing.setAttributes(
            {{eAttribute::SingleFootingLowerWidth, 500.}, {eAttribute::SingleFootingLowerDepth, 500.}});
    });
    EXPECT_NEAR(getArea(), 18.24 - 0.04 - 0.125, 1e-9);

    // It follows them as it follows walls.
    project.move({pad}, {0, -9000, 0});
    // No search is started here or after the removal: moving and removing must update the room by
    // themselves.
    EXPECT_NEAR(project.get<CRoom>(id).getArea() / 1e6, 18.24 - 0.04, 1e-9);
    project.remove({column});
    EXPECT_NEAR(project.get<CRoom>(id).getArea() / 1e6, 18.24, 1e-9);
}

TEST(Room, KeepsItsNumbersThroughImportAndExport)
{
    const std::string extruded = makeSpace(200, "'SweptSolid',(#205)");
    // The same below a plane that rises from 2000 to 3000 along X.
    const std::string clipped = makeSpace(200, "'Clipping',(#210)") +
                                "#210=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#205,#211);\n"
                                "#211=IFCHALFSPACESOLID(#212,.F.);\n#212=IFCPLANE(#213);\n"
                                "#213=IFCAXIS2PLACEMENT3D(#214,#215,#216);\n#214=IFCCARTESIANPOINT((0.,0.,2000.));\n"
                                "#215=IFCDIRECTION((-1.,0.,4.));\n#216=IFCDIRECTION((4.,0.,1.));\n";
    const std::string footPrint = replaced(makeSpace(200, "'Curve2D',(#210)"), "'Body'", "'FootPrint'") +
                                  "#210=IFCPOLYLINE((#211,#212,#213,#214,#211));\n"
                                  "#211=IFCCARTESIANPOINT((0.,0.));\n#212=IFCCARTESIANPOINT((4000.,0.));\n"
                                  "#213=IFCCARTESIANPOINT((4000.,5000.));\n#214=IFCCARTESIANPOINT((0.,5000.));\n";
    const struct
    {
        const char* name;
        std::string text;
        // For the clipped space the height is a mean. Its plane has the normal (-1, 0, 4), so z =
        // 2000 + x / 4, which over x from 0 to 4000 gives 2500 on average.
        double height, bottom;
    } cases[] = {
        {"upwards", extruded, 3000, 0},
        {"downwards", replaced(extruded, "#12,3000.", "#13,3000."), 3000, -3000},
        {"below a roof", clipped, 2500, 0},
        {"only an outline", footPrint, 0, 0},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Project project;
        project.importFromIfc(makeFile(c_building + expected.text));
        const auto rooms = project.getAll<CRoom>();
        ASSERT_EQ(rooms.size(), 1u);
        EXPECT_EQ(rooms[0]->getNumber() + L" " + rooms[0]->getName(), L"101 Office");
        EXPECT_NEAR(rooms[0]->getVerticalExtent().min, expected.bottom, 1e-6);

        const ExportedFile file(project);
        const auto space = file.get<IfcSpace>().at(0);
        EXPECT_EQ(textOf(space->m_Name) + L" " + textOf(space->m_LongName), L"101 Office");
        EXPECT_EQ(space->m_Decomposes.size(), 1u);
        EXPECT_EQ(file.get<IfcQuantityArea>().at(0)->m_AreaValue->m_value, 2e7);
        // Missing numbers read as 0 from this map, which is also what the bare outline is expected
        // to give.
        auto numbers = getNumbers(*space);
        EXPECT_NEAR(numbers[L"NominalHeight"], expected.height, 1e-6);
        EXPECT_NEAR(numbers[L"GrossVolume"], 2e7 * expected.height, 1);

        // From now on the room is an upright body over its outline, whatever shape it came with:
        // 2e7 * 2000 = 4e10 in all four cases.
        project.change<CRoom>(rooms[0]->getId(), [](CRoom& room) { room.setHeight(2000); });
        EXPECT_NEAR(getNumbers(*ExportedFile(project).get<IfcSpace>().at(0))[L"GrossVolume"], 4e10, 1);
    }
}

TEST(Room, StandsOnAnotherButNotInIt)
{
    const std::string room = makeSpace(200, "'SweptSolid',(#205)"), upper = makeSpace(300, "'SweptSolid',(#305)", "#8"),
                      equal = makeSpace(100, "'SweptSolid',(#105)"),
                      larger = replaced(equal, "4000.,5000.", "6000.,7000.");
    // The ring's outer size is 6000 by 7000 about the same middle, and `width` comes off on both
    // sides. With 900 the hole is 4200 by 5200 and leaves 100 around the room; with 1000.4 it is
    // 3999.2 by 4999.2 and the room still counts as inside it; with 1100 the room reaches 100 into
    // the ring and is dropped.
    const auto makeRing = [&](const char* width) {
        return replaced(replaced(equal, "RECTANGLEPROFILEDEF", "RECTANGLEHOLLOWPROFILEDEF"), "4000.,5000.",
                        std::string("6000.,7000.,") + width + ",$,$");
    };
    const struct
    {
        const char* name;
        std::string text;
        // Of two equal rooms one remains. An apartment that has a part gives way to it, even where
        // it is 3999 wide and the part 4000: only the part's 20 is expected.
        std::vector<double> areas; // m2
    } cases[] = {
        {"below another storey", room + upper, {20, 20}},
        {"a little higher than its storey", replaced(room, "#12,3000.", "#12,3001.") + upper, {20, 20}},
        {"in another", room + equal, {20}},
        {"in the hole of another", room + makeRing("900."), {20, 42 - 4.2 * 5.2}},
        {"in a hole that is rounded", room + makeRing("1000.4"), {20, 42 - 3.9992 * 4.9992}},
        {"reaching out of that hole", room + makeRing("1100."), {42 - 3.8 * 4.8}},
        {"a part of an apartment", replaced(room, "#6,(#200)", "#100,(#200)") + larger, {20}},
        {"a part of an apartment that doesn't quite enclose it",
         replaced(room, "#6,(#200)", "#100,(#200)") + replaced(larger, "6000.,7000.", "3999.,7000."),
         {20}},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Project project;
        const Log log;
        project.importFromIfc(makeFile(replaced(c_building, "6000.", "3000.") + expected.text));
        std::vector<double> areas;
        for (const CRoom* shape : project.getAll<CRoom>())
            areas.push_back(shape->getArea() * 1e-6);
        // Compared without regard to order, to 1e-6 m2, which is 1 mm2.
        EXPECT_THAT(areas, testing::UnorderedPointwise(testing::DoubleNear(1e-6), expected.areas));
        EXPECT_THAT(log.errors, testing::IsEmpty());
    }
}

TEST(Room, IsLeftOutWithoutAnArea)
{
    Project project(L"House");
    const auto addRoom = [&](const std::vector<MbCartPoint>& corners, bool isClosed) {
        project.add<CRoom>(
            [&](CRoom& room) { room.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, isClosed))); });
    };
    // The outline crosses itself, and its two triangles run in opposite directions, so their
    // signed areas add up to 0. The next one isn't closed, so only the last triangle makes a
    // space.
    addRoom({{0, 0}, {5000, 4000}, {5000, 0}, {0, 4000}}, true);
    addRoom({{0, 0}, {5000, 0}, {5000, 4000}}, false);
    addRoom({{0, 0}, {5000, 0}, {5000, 4000}}, true);
    const ExportedFile file(project);
    EXPECT_EQ(file.get<IfcSpace>().size(), 1u);
}
