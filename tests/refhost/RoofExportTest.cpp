/*
 * Checks the bodies that roofs get and the cuts they make in walls, both in the model and in the
 * IFC text written from it. Tests fill a project with roofs, walls and openings, measure the
 * solids, then export and read the entities back; some import the text into a second project.
 * Figures worked out by hand rest on slopes of 45 degrees, whose underside rises as far as it runs
 * inward. Bodies reflect the project at the moment they are measured, so the order of adding,
 * connecting and measuring matters.
 */
#include "aecmath/Solids.h"
#include "ifc2x3/IfcBooleanClippingResult.h"
#include "ifc2x3/IfcMaterialLayer.h"
#include "ifc2x3/IfcPolygonalBoundedHalfSpace.h"
#include "ifc2x3/IfcQuantityArea.h"
#include "ifc2x3/IfcRelVoidsElement.h"
#include "ifc2x3/IfcRoof.h"
#include "ifc2x3/IfcWallStandardCase.h"
#include "kernel/Arc.h"
#include "kernel/Line.h"
#include "kernel/Model.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Roof.h"
#include "model/elements/Wall.h"
#include "refhost/ExportedFile.h"
#include "refhost/ExportedProducts.h"
#include "refhost/Floors.h"
#include "refhost/Measure.h"

#include <gmock/gmock.h>

using namespace refhost::test;
using aec::drawing::CIfcMeshShape;
using aec::drawing::CRoof;
using aec::drawing::CWall;
using aec::drawing::SlopeInfo;
using testing::Contains;
using testing::HasSubstr;

namespace {

// At 45 degrees two slopes over a depth of 4000 meet 2000 inward and 2000 up. A slab of 200 then
// measures 200 * sqrt(2), about 283, upright.
constexpr SlopeInfo c_eave{45, 0, 0};
// Without an angle the edge has no slope, so the neighbouring slopes run on to an upright end.
constexpr SlopeInfo c_gable{std::nullopt, 0, std::nullopt};

struct RoofExport : testing::Test
{
    // Over 10 by 4 metres; the slopes begin with that of the southern edge.
    std::uint32_t addRoof(std::vector<SlopeInfo> slopes, double elevation = 0)
    {
        return project.add<CRoof>([&](CRoof& roof) {
            const MbCartPoint corners[] = {{0, 0}, {10000, 0}, {10000, 4000}, {0, 4000}};
            roof.setLevelId(level);
            roof.setElevationOffset(elevation);
            roof.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, true)));
            roof.setSlopesInfo(slopes);
        });
    }
    // The thickness stays at its default; the expected volumes need it to be 200.
    std::uint32_t addWall(const aecmath::CElement2D& baseline, double height)
    {
        return project.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setHeight(height);
            wall.setGlobalBaseline(baseline);
        });
    }
    double getVolume(std::uint32_t id) const { return getBody(project, id).GetVolume(); }

    refhost::Project project;
    // Declared after `project` because its initialiser already adds a level there.
    std::uint32_t level = project.add<aec::drawing::CLevel>([](auto& upper) { upper.setElevation(3000); });
};

} // namespace

TEST_F(RoofExport, WritesTheBodyAboutItsMiddle)
{
    const std::uint32_t id = addRoof(std::vector(4, c_eave), 100);
    const ExportedFile file(project);
    EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());
    const auto roof = file.get<IfcRoof>().at(0);
    EXPECT_EQ(roof->m_ShapeType, IfcRoofTypeEnum::FREEFORM);

    // From the eaves at 100 to the ridge, and the slab of 200 upright on it.
    const double top = 2000 + 200 * std::numbers::sqrt2;
    const auto placement = std::dynamic_pointer_cast<IfcLocalPlacement>(roof->m_ObjectPlacement)->m_RelativePlacement;
    const auto& location = std::dynamic_pointer_cast<IfcAxis2Placement3D>(placement)->m_Location->m_Coordinates;
    // This is the middle of the body's height, 100 + 2282.8 / 2, about 1241.4. The level's 3000 is
    // missing because the placement is relative.
    EXPECT_TRUE(MbCartPoint3D(location[0], location[1], location[2]).IsSame({5000, 2000, 100 + top / 2}, 1e-3));
    // Plan area times upright thickness, which holds because the slab is cut upright at its edges.
    EXPECT_NEAR(getVolume(id), 4e7 * 200 * std::numbers::sqrt2, 1e3);

    const auto area = file.get<IfcQuantityArea>().at(0);
    EXPECT_EQ(textOf(area->m_Name), L"TotalSurfaceArea");
    EXPECT_NEAR(area->m_AreaValue->m_value, 56'568'542, 1);

    refhost::Project copy;
    importText(copy, file.text);
    const CItemIdSet& imported = copy.objects().getIdsByType(CIfcMeshShape::c_typeCode);
    ASSERT_EQ(imported.size(), 1);
    const auto& shape = copy.get<CIfcMeshShape>(*imported.begin());
    EXPECT_EQ(shape.getClassName(), L"IfcRoof");
    EXPECT_NEAR(aecmath::calculateVolume(*shape.findModel()), getVolume(id), 1e3);
    EXPECT_NEAR(shape.getValue(aec::drawing::MeshValue::Area).value_or(0), 56'568'542, 1);
}

TEST_F(RoofExport, HasNoLayersWithoutThickness)
{
    // Zero is still a valid thickness, unlike the negative one in a later test, but it leaves no
    // layer to write.
    project.change<CRoof>(addRoof(std::vector(4, c_eave)), [](CRoof& roof) { roof.setAreaShapeValue(0); });
    const ExportedFile file(project);
    EXPECT_EQ(file.get<IfcRoof>().size(), 1u);
    EXPECT_TRUE(file.get<IfcMaterialLayer>().empty());
}

TEST_F(RoofExport, KeepsItsSlopesWhenItIsDrawnAnew)
{
    const std::uint32_t id = addRoof(std::vector(4, c_eave));
    // Only the baseline changes. It keeps four edges, so the slopes set before must apply to the
    // new ones, over 12000 * 4000 = 4.8e7.
    project.change<CRoof>(id, [](CRoof& roof) {
        const MbCartPoint corners[] = {{0, 0}, {12000, 0}, {12000, 4000}, {0, 4000}};
        roof.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, true)));
    });
    EXPECT_NEAR(getVolume(id), 4.8e7 * 200 * std::numbers::sqrt2, 1e3);
}

// Two ridges that cross, over a house that was turned and has its corners in thousandths of a millimetre.
TEST_F(RoofExport, HasNoInnerFacesWhereCornersWereRounded)
{
    // The second outline is the first turned clockwise by about 31 degrees: its first edge
    // (4622.622, -2810.598) is still 5410 long. Both roofs should therefore have the same surface.
    const std::vector<MbCartPoint> outlines[] = {
        {{0, 0},
         {5410, 0},
         {5410, -3130},
         {12090, -3130},
         {12090, 0},
         {13070, 0},
         {13070, 9180},
         {12090, 9180},
         {12090, 11430},
         {5410, 11430},
         {5410, 9180},
         {0, 9180}},
        {{0, 0},
         {4622.622, -2810.598},
         {2996.527, -5485.055},
         {8704.312, -8955.442},
         {10330.407, -6280.986},
         {11167.777, -6790.115},
         {15936.962, 1053.817},
         {15099.593, 1562.946},
         {16268.511, 3485.478},
         {10560.726, 6955.866},
         {9391.808, 5033.334},
         {4769.185, 7843.932}},
    };
    std::vector<double> areas;
    // Area shows a face left inside the body; the volume would hardly change.
    for (const std::vector<MbCartPoint>& corners : outlines)
        areas.push_back(getBody(project, project.add<CRoof>([&](CRoof& roof) {
                            const SlopeInfo eave{37, 100, 0}, gable{std::nullopt, 300, std::nullopt};
                            std::vector<SlopeInfo> slopes;
                            // Edges 2, 5, 8 and 11 are the outer ends of the cross's four arms, so
                            // both ridges run out to gables.
                            for (std::size_t i = 0; i < corners.size(); ++i)
                                slopes.push_back(i % 3 == 2 ? gable : eave);
                            roof.setLevelId(level);
                            roof.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, true)));
                            roof.setSlopesInfo(slopes);
                        })).GetArea());
    EXPECT_NEAR(areas[1], areas[0], 1e4);
}

TEST_F(RoofExport, HasHolesForRoofWindowsAndChimneys)
{
    const std::uint32_t id = addRoof(std::vector(4, c_eave));
    const double whole = getVolume(id);
    project.add<refhost::COpening>([&](refhost::COpening& opening) {
        const MbCartPoint corners[] = {{4000, 500}, {5000, 500}, {5000, 1500}, {4000, 1500}};
        opening.setLevelId(level);
        opening.setPlacement(MbPlacement3D({0, 0, 2500}));
        opening.setAreaShapeValue(2500);
        opening.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, true)));
    });
    project.connectAreaOpenings();
    // The hole is upright, so it removes 1000 * 1000 times the upright thickness, about 2.83e8.
    EXPECT_NEAR(whole - getVolume(id), 1e6 * 200 * std::numbers::sqrt2, 1);
    // Stands within the hole and rises to 4000, though the slope would pass it at about 1000. It
    // must stay whole, as no roof is left above it.
    const std::uint32_t chimney = addWall(aecmath::LineSegment({4200, 1000}, {4800, 1000}), 4000);
    EXPECT_NEAR(getVolume(chimney), 600. * 200 * 4000, 1);

    const ExportedFile file(project);
    const auto voids = file.get<IfcRelVoidsElement>();
    ASSERT_EQ(voids.size(), 1u);
    EXPECT_EQ(voids[0]->m_RelatingBuildingElement, file.get<IfcRoof>().at(0));
}

TEST_F(RoofExport, NamesTheRoofsThatItLeavesOut)
{
    addRoof(std::vector(4, c_eave));
    // Edges count from 0, so the flat one is edge 1 in the message.
    const std::uint32_t id = addRoof({c_eave, {0, 0, 0}, c_eave, c_eave});
    // The negative thickness keeps this third roof out as well, so one of three reaches the file.
    project.change<CRoof>(addRoof(std::vector(4, c_eave)), [](CRoof& roof) { roof.setAreaShapeValue(-100); });
    const Log log;
    const ExportedFile file(project);
    EXPECT_EQ(file.get<IfcRoof>().size(), 1);
    EXPECT_THAT(log.lines, Contains("Export to IFC: Roof (id=" + std::to_string(id) +
                                    ") was skipped because invalid. Edge 1 of its outline doesn't rise."));
}

// Each half space is one face of a roof that takes something from the wall.
TEST_F(RoofExport, EndsWallsUnderRoofs)
{
    // At y the underside lies min(y, 4000 - y) above the level, for x from 0 to 10000. Walls reach
    // 100 to either side of their baseline.
    addRoof({c_eave, c_gable, c_eave, c_gable});
    using aecmath::LineSegment;
    // The first wall covers y from 1900 to 2100 and its height of 1900 just fits. Under the ridge
    // the top falls from 2000 to 1900 on both sides, 1950 on average. Half outside, the outer 1000
    // keeps its 3000 and the inner part is a triangle of 1000 * 1000 / 2 = 5e5.
    const struct
    {
        const char* name;
        aecmath::CElement2D baseline;
        double height;
        std::size_t halfSpaces;
        // 0 means that no figure is checked.
        double volume;
    } cases[] = {
        {"below", LineSegment({1000, 2000}, {2000, 2000}), 1900, 0, 1000. * 200 * 1900},
        {"under the ridge", LineSegment({3000, 2000}, {4000, 2000}), 4000, 2, 1000. * 200 * 1950},
        {"from eave to eave", LineSegment({5000, 0}, {5000, 4000}), 4000, 2, 200 * 4e6},
        {"under one slope", LineSegment({6000, 1000}, {7000, 1000}), 4000, 1, 1000. * 200 * 1000},
        {"half outside", LineSegment({8000, -1000}, {8000, 1000}), 3000, 1, 200 * (1000 * 3000 + 5e5)},
        {"up to a rounded corner", LineSegment({9000, -0.8}, {9000, 1000}), 3000, 1, 200 * 5e5},
        {"along a rounded gable", LineSegment({9900.6, 0}, {9900.6, 2000}), 3000, 1, 200 * 2e6},
        {"at the end of the roof", LineSegment({10000, 1000}, {10000, 3000}), 4000, 0, 2000. * 200 * 4000},
        {"round", aecmath::ArcByCenter({9000, 1000}, {8500, 1000}, {8500, 1500}, true), 3000, 1, 0},
    };
    // Two of these walls reach 0.8 and 0.6 beyond the roof. Left standing, the first strip would
    // hold 0.8 * 200 * 3000 = 4.8e5, far above the tolerance of 1. The wall at the roof's end has
    // half its thickness outside and is left whole.
    std::vector<std::uint32_t> ids;
    for (const auto& test : cases)
        ids.push_back(addWall(test.baseline, test.height));
    const ExportedFile file(project);
    const auto walls = file.get<IfcWallStandardCase>();
    refhost::Project copy;
    importText(copy, file.text);
    ASSERT_EQ(walls.size(), std::size(cases));
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        SCOPED_TRACE(cases[i].name);
        const auto& body = *walls[i]->m_Representation->m_Representations.back();
        std::size_t halfSpaces = 0;
        // Clippings nest through their first operand. The innermost operand is no clipping, so the
        // cast gives null and ends the count; an uncut wall gives null at once.
        auto item = std::dynamic_pointer_cast<IfcBooleanClippingResult>(body.m_Items.at(0));
        for (; item; item = std::dynamic_pointer_cast<IfcBooleanClippingResult>(item->m_FirstOperand))
            ++halfSpaces;
        EXPECT_EQ(halfSpaces, cases[i].halfSpaces);
        EXPECT_EQ(textOf(body.m_RepresentationType), halfSpaces ? L"Clipping" : L"SweptSolid");
        if (cases[i].volume > 0) {
            EXPECT_NEAR(getVolume(ids[i]), cases[i].volume, 1);
        }
        EXPECT_NEAR(getNumbers(*walls[i])[L"NetVolume"], getVolume(ids[i]), 1);
    }
    // This wall had lost a part to the roof; raised above the ridge, it must regain its full
    // volume.
    project.change<aec::drawing::CWall>(ids[4], [](auto& wall) { wall.setElevationOffset(5000); }); // above the roof
    EXPECT_NEAR(getVolume(ids[4]), 2000. * 200 * 3000, 1);
}

// Corners in whole millimetres put parts of the walls a hair beyond the edges of their roof.
TEST_F(RoofExport, LeavesNothingBesideTheRoofsOfTurnedHouses)
{
    std::vector<double> areas, areasInFile;
    // The angle 0 comes first because its sums are the reference for the others.
    for (const double turn : {0., 0.1, 0.7, 2., 3., 4.5}) {
        std::vector<MbCartPoint> corners{{0, 0}, {9000, 0}, {9000, 4000}, {5000, 4000}, {5000, 8000}, {0, 8000}};
        for (MbCartPoint& corner : corners) {
            corner.Rotate({}, turn);
            corner = {std::round(corner.x), std::round(corner.y)};
        }
        refhost::Project house;
        house.add<aec::drawing::CLevel>([](auto&) {});
        std::vector<std::uint32_t> walls;
        for (std::size_t i = 0; i < corners.size(); ++i)
            walls.push_back(house.add<CWall>([&](CWall& wall) {
                wall.setHeight(6000);
                wall.setThickness(300);
                wall.setAlignment(2);
                wall.setGlobalBaseline(aecmath::LineSegment(corners[i], corners[(i + 1) % corners.size()]));
            }));
        house.connectWalls();
        house.add<CRoof>([&](CRoof& roof) {
            roof.setElevationOffset(3000);
            roof.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, true)));
            roof.setSlopesInfo({c_eave, c_gable, c_eave, c_eave, c_gable, c_eave});
        });
        areas.push_back(0);
        for (const std::uint32_t wall : walls)
            areas.back() += getBody(house, wall).GetArea();

        refhost::Project copy;
        importText(copy, exportText(house));
        areasInFile.push_back(0);
        for (const CIfcMeshShape* shape : copy.getAll<CIfcMeshShape>())
            for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(*shape->findModel()))
                areasInFile.back() += solid->GetArea();
        // A strip left along the edge of 9000, from the eave at 3000 up to 6000, would add two
        // sides of 2.7e7 each, while its volume might be next to nothing.
        EXPECT_NEAR(areas.back(), areas.front(), 1e5) << turn;
        EXPECT_NEAR(areasInFile.back(), areasInFile.front(), 2e5) << turn;
    }
}

// Each of them covers one half of the wall between the houses.
TEST_F(RoofExport, EndsWallsUnderTheRoofsOfTwinHouses)
{
    project.copy({addRoof({c_eave, c_gable, c_eave, c_gable})}, {10000, 0, 0});
    const std::uint32_t wall = addWall(aecmath::LineSegment({10000, 0}, {10000, 4000}), 3000);
    // Each roof covers 100 of the wall's thickness with the same triangle, 4000 wide and 2000
    // high. Under one roof alone such a wall stays whole.
    EXPECT_NEAR(getVolume(wall), 4000. * 2000 / 2 * 200, 1);
    const ExportedFile file(project);
    EXPECT_NEAR(getNumbers(*file.get<IfcWallStandardCase>().at(0))[L"NetVolume"], getVolume(wall), 1);
}

// A roof of the same height stands round the corner.
TEST_F(RoofExport, LeavesWallsOverRoofsThatEndOnThem)
{
    // The copy spans x from 10000 to 20000 and y from -4000 to 0, so it meets the first roof only
    // in the corner (10000, 0).
    project.copy({addRoof({c_eave, c_gable, c_eave, c_gable})}, {10000, -4000, 0});
    const std::uint32_t wall = addWall(aecmath::LineSegment({0, 0}, {10000, 0}), 3000);
    // Half the thickness lies under the first roof's eave and nothing covers the other half, so
    // the wall isn't cut.
    EXPECT_NEAR(getVolume(wall), 10000. * 3000 * 200, 1);
}

// The second roof reaches under the first one, a cone.
TEST_F(RoofExport, EndsRoundWallsUnderTwoRoofs)
{
    const MbCartPoint centre, east(9000, 0), west(-9000, 0);
    const SPtr<MbContour> circle(new MbContour);
    // Two half circles give the outline two edges, hence the two slopes for it below.
    circle->SegmentsAdd(new MbArc(centre, east, west, 1));
    circle->SegmentsAdd(new MbArc(centre, west, east, 1));
    const std::uint32_t wall = addWall(aecmath::ArcByCenter(east, centre, west, true), 4500);
    project.change<CWall>(wall, [](CWall& round) { round.setThickness(400); });
    const auto add = [&](const SPtr<MbContour>& outline, double elevation, const std::vector<SlopeInfo>& slopes) {
        project.add<CRoof>([&](CRoof& roof) {
            roof.setLevelId(level);
            roof.setAreaShapeValue(250);
            roof.setElevationOffset(elevation);
            roof.setGlobalBaseline(aecmath::CElement2D(outline));
            roof.setSlopesInfo(slopes);
        });
    };
    const MbCartPoint corners[] = {{8000, -3000}, {20000, -3000}, {20000, 5000}, {8000, 5000}};
    const SlopeInfo eave{20, 500, 0};
    add(circle, 4600, {{28, 500, 0}, {28, 500, 0}});
    add(MbContour::Polyline(corners, true), 3700, {eave, eave, eave, c_gable});
    const ExportedFile file(project);
    // No figure is worked out for this shape; the file must state the volume that the model's body
    // has.
    EXPECT_NEAR(getNumbers(*file.get<IfcWallStandardCase>().at(0))[L"NetVolume"], getVolume(wall), 1);
}
