/*
 * Checks what the export writes for walls: body, axis, layers, quantities and joints. Each test
 * gets a fresh WallExport with one level, adds walls by their baselines, joins them with
 * connectWalls where joints matter, and reads the entities back from an ExportedFile. Walls are
 * matched with what was added by their order in the file. Coordinates and heights are relative to
 * the storey, so the elevation of 3000 does not show up in them.
 */
#include "ifc2x3/IfcArbitraryProfileDefWithVoids.h"
#include "ifc2x3/IfcBuildingStorey.h"
#include "ifc2x3/IfcCircleHollowProfileDef.h"
#include "ifc2x3/IfcMaterialLayer.h"
#include "ifc2x3/IfcMaterialLayerSet.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcRelAssociatesMaterial.h"
#include "ifc2x3/IfcRelConnectsPathElements.h"
#include "ifc2x3/IfcRelContainedInSpatialStructure.h"
#include "ifc2x3/IfcWallStandardCase.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "refhost/ExportedFile.h"
#include "refhost/ExportedProducts.h"
#include "refhost/Measure.h"

#include <gmock/gmock.h>

#include <numbers>

using aec::drawing::CWall;
using aecmath::LineSegment;
using namespace refhost::test;

namespace {

struct WallExport : testing::Test
{
    // Level and baseline are set before fill runs, so fill may override them. What it leaves alone
    // keeps its default, which for the tests below means centred, 200 thick and 3000 high.
    template <class Fill>
    std::uint32_t addWall(const aecmath::CElement2D& baseline, Fill fill)
    {
        return project.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setGlobalBaseline(baseline);
            fill(wall);
        });
    }
    std::uint32_t addWall(const aecmath::CElement2D& baseline)
    {
        return addWall(baseline, [](CWall&) {});
    }

    // Must stay above the level, whose initializer uses it.
    refhost::Project project;
    std::uint32_t level = project.add<aec::drawing::CLevel>([](auto& upper) { upper.setElevation(3000); });
};

// The box is that of the extruded body as written, before any opening is cut from it.
void expectBox(const IfcProduct& product, const MbCartPoint3D& low, const MbCartPoint3D& high)
{
    MbCube box;
    getExtrusion(product)->CalculateLocalGabarit({}, box);
    refhost::test::expectBox(box, low, high);
}

} // namespace

// Five metres along X, 300 thick.
TEST_F(WallExport, PutsBodyAndLayersBesideTheBaseline)
{
    const struct
    {
        const char* name;
        int alignment;
        double offset;
        int layerDirection;
        // Both are relative to the baseline. It runs along X, so its left side is that of greater
        // y. An offset of 100 goes to the right: -150 - 100 = -250 and 150 - 100 = 50.
        double yMin, yMax;
        IfcDirectionSenseEnum::Value sense;
        // Where the layers start. Counted from the left they begin at yMax and go in the negative
        // sense, counted from the right at yMin in the positive one.
        double firstLayer;
    } cases[] = {
        {"right of the baseline", 0, 0, 2, -300, 0, IfcDirectionSenseEnum::POSITIVE, -300},
        {"centred, from the left", 1, 0, 1, -150, 150, IfcDirectionSenseEnum::NEGATIVE, 150},
        {"centred, from the right", 1, 0, 2, -150, 150, IfcDirectionSenseEnum::POSITIVE, -150},
        {"left of the baseline", 2, 0, 1, 0, 300, IfcDirectionSenseEnum::NEGATIVE, 300},
        {"moved to the right", 1, 100, 1, -250, 50, IfcDirectionSenseEnum::NEGATIVE, 50},
    };
    // All the walls lie on one baseline. That does no harm, as connectWalls is not called and so
    // nothing joins or trims them.
    for (const auto& row : cases)
        addWall(LineSegment({1000, 2000}, {6000, 2000}), [&](CWall& wall) {
            wall.setThickness(300);
            wall.setAlignment(row.alignment);
            wall.setOffset(row.offset);
            wall.setLayerDirection(row.layerDirection);
            wall.setElevationOffset(500);
            wall.setMark(L"W-1");
        });

    const ExportedFile file(project);
    EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());
    const auto walls = file.get<IfcWallStandardCase>();
    const auto usages = file.get<IfcMaterialLayerSetUsage>();
    ASSERT_EQ(walls.size(), std::size(cases));
    ASSERT_EQ(usages.size(), std::size(cases));
    for (size_t i = 0; i < std::size(cases); ++i) {
        const auto& row = cases[i];
        const IfcWall& wall = *walls[i];
        SCOPED_TRACE(row.name);
        // The wall is 3000 high and starts 500 above the storey, so it ends at 3500.
        expectBox(wall, {1000, 2000 + row.yMin, 500}, {6000, 2000 + row.yMax, 3500});
        EXPECT_EQ(
            std::static_pointer_cast<IfcRelAssociatesMaterial>(wall.m_HasAssociations.first())->m_RelatingMaterial,
            usages[i]);
        EXPECT_EQ(usages[i]->m_LayerSetDirection, IfcLayerSetDirectionEnum::AXIS2);
        EXPECT_EQ(usages[i]->m_DirectionSense, row.sense);
        EXPECT_EQ(usages[i]->m_OffsetFromReferenceLine->m_value, row.firstLayer);

        // The name comes from the thickness; the mark set above has no part in it.
        EXPECT_EQ(wall.m_Name, L"Wall 300");
        EXPECT_EQ(wall.m_ContainedInStructure.first()->m_RelatingStructure, file.get<IfcBuildingStorey>().at(0));
        // The volume is 5000 * 300 * 3000 = 4.5e9.
        const std::map<std::wstring, double> expected = {{L"NominalHeight", 3000},
                                                         {L"NominalLength", 5000},
                                                         {L"NominalWidth", 300},
                                                         {L"NetVolume", 4.5e9},
                                                         {L"BaselineOffset", row.alignment}};
        // An unexpected name makes at() throw, and the size check below finds a missing one. The
        // tolerance is relative, so a value of 0 has to be exact.
        for (const auto& [name, number] : getNumbers(wall))
            EXPECT_NEAR(number, expected.at(name), 1e-6 * std::abs(number));
        EXPECT_EQ(getNumbers(wall).size(), expected.size());

        // The baseline is the axis.
        const auto& representations = wall.m_Representation->m_Representations;
        ASSERT_EQ(representations.size(), 2u);
        EXPECT_EQ(representations[0]->m_RepresentationIdentifier, L"Axis");
        const auto axis = std::dynamic_pointer_cast<IfcPolyline>(representations[0]->m_Items.at(0));
        ASSERT_EQ(axis->m_Points.size(), 2u);
        // The axis is given in the wall's own coordinates: it starts at 0 and not at 1000.
        EXPECT_EQ(axis->m_Points[0]->m_Coordinates[0], 0.);
        EXPECT_EQ(axis->m_Points[1]->m_Coordinates[0], 5000.);
        EXPECT_EQ(representations[1]->m_RepresentationType, L"SweptSolid");
    }
}

TEST_F(WallExport, MeasuresWallsFromCornerToCorner)
{
    const MbCartPoint inner[] = {{0, 0}, {6000, 0}, {6000, 4000}, {0, 4000}};
    // The corners go round counterclockwise, which puts the right side of each wall on the
    // outside. The remainder leads from the last corner back to the first.
    for (std::size_t i = 0; i < 4; ++i)
        addWall(LineSegment(inner[i], inner[(i + 1) % 4]), [](CWall& wall) {
            wall.setThickness(300);
            wall.setAlignment(0); // outside
        });
    project.connectWalls();
    const ExportedFile file(project);
    std::vector<double> lengths;
    for (const auto& wall : file.get<IfcWallStandardCase>())
        lengths.push_back(getNumbers(*wall).at(L"NominalLength"));
    // The inner side is 6000 long and the outer one 6600. The length is taken between the corners
    // of the centre lines, half a thickness further out at each end: 6000 + 2 * 150.
    EXPECT_THAT(lengths, testing::ElementsAre(6300, 4300, 6300, 4300));
}

TEST_F(WallExport, BuildsWallsDownwards)
{
    addWall(LineSegment({0, 0}, {5000, 0}), [](CWall& wall) { wall.setHeight(-1000); });
    const ExportedFile file(project);
    const auto wall = file.get<IfcWallStandardCase>().at(0);
    // A negative height turns the body downwards from the baseline, while the quantity below stays
    // positive.
    expectBox(*wall, {0, -100, -1000}, {5000, 100, 0});
    EXPECT_EQ(getNumbers(*wall).at(L"NominalHeight"), 1000);
}

TEST_F(WallExport, SharesLayerSetsOfOneThickness)
{
    // The layer without a thickness takes what the others leave: 300 - 20 - 10 = 270.
    project.styles().getStyles<aec::Sandwich>().addStyles(
        {{7, {.id = 7, ._layers = {{1, 20}, {1, std::nullopt}, {1, 10}}, .name = L"Layers"}}});
    for (const double thickness : {300., 250., 300.})
        addWall(LineSegment({0, 0}, {5000, 0}), [&](CWall& wall) {
            wall.setThickness(thickness);
            wall.setMaterialId(7);
        });
    const ExportedFile file(project);
    const auto usages = file.get<IfcMaterialLayerSetUsage>();
    // Three walls but two thicknesses. A set holds fixed layer thicknesses, so walls can share one
    // only if they are equally thick.
    ASSERT_EQ(file.get<IfcMaterialLayerSet>().size(), 2u);
    EXPECT_EQ(usages.at(0)->m_ForLayerSet, usages.at(2)->m_ForLayerSet);
    EXPECT_EQ(usages.at(0)->m_ForLayerSet->m_MaterialLayers.at(1)->m_LayerThickness->m_value, 270);
    EXPECT_EQ(usages.at(1)->m_ForLayerSet->m_LayerSetName, L"Layers 250");
}

TEST_F(WallExport, KeepsRoundWalls)
{
    addWall(aecmath::ArcByCenter({5000, 0}, {0, 0}, {0, 5000}, true)); // 200 thick
    // Start and end are the same point, which makes a full circle.
    addWall(aecmath::ArcByCenter({5000, 0}, {0, 0}, {5000, 0}, true));
    const ExportedFile file(project);
    EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());

    const auto arc = file.get<IfcWallStandardCase>();
    // Finds the full circle alone, although the other wall's class derives from IfcWall: get goes
    // by the exact class.
    const auto circle = file.get<IfcWall>();
    ASSERT_EQ(arc.size(), 1u);
    ASSERT_EQ(circle.size(), 1u);
    EXPECT_EQ(file.get<IfcCircleHollowProfileDef>().size(), 1u);
    // The area between radii 4900 and 5100 is exactly 2 * pi * 5000 * 200, so the quarter has to
    // give 0.25 of this and the full circle 1.
    const double ring = 2 * std::numbers::pi * 5000 * 200 * 3000;
    EXPECT_NEAR(getNumbers(*arc[0]).at(L"NetVolume") / ring, 0.25, 1e-6);
    EXPECT_NEAR(getNumbers(*circle[0]).at(L"NetVolume") / ring, 1, 1e-6);
    EXPECT_EQ(circle[0]->m_Representation->m_Representations.size(), 1u); // no axis
}

TEST_F(WallExport, ConnectsWalls)
{
    addWall(LineSegment({4000, 0}, {4000, 4000}));
    addWall(LineSegment({0, 0}, {4000, 0}));           // ends where the first one starts
    addWall(LineSegment({4000, 2000}, {8000, 2000}));  // starts on the first one
    addWall(LineSegment({1000, -1000}, {1000, 1000})); // crosses the second one
    project.connectWalls();

    const ExportedFile file(project);
    const auto walls = file.get<IfcWallStandardCase>();
    ASSERT_EQ(walls.size(), 4u);
    const auto joints = file.get<IfcRelConnectsPathElements>();
    // Two joints for four walls, as a mere crossing is not a joint. The fourth wall must not turn
    // up here.
    ASSERT_EQ(joints.size(), 2u);
    // The index of the wall and the end by which it meets the first one, in the order of the
    // joints.
    const std::pair<int, IfcConnectionTypeEnum::Value> related[] = {{1, IfcConnectionTypeEnum::ATEND},
                                                                    {2, IfcConnectionTypeEnum::ATSTART}};
    const IfcConnectionTypeEnum::Value relating[] = {IfcConnectionTypeEnum::ATSTART, IfcConnectionTypeEnum::ATPATH};
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(joints[i]->m_RelatingElement, walls[0]);
        EXPECT_EQ(joints[i]->m_RelatingConnectionType, relating[i]);
        EXPECT_EQ(joints[i]->m_RelatedElement, walls[related[i].first]);
        EXPECT_EQ(joints[i]->m_RelatedConnectionType, related[i].second);
    }

    // The corner is a mitre, and the third wall ends on the side of the first: no overlap, no gap.
    EXPECT_NEAR(getExtrusion(*walls[0])->GetVolume(), 4000. * 200 * 3000, 1);
    // The mitre adds on the outer side what it takes away on the inner one, so the volume is still
    // that of the baseline's length.
    EXPECT_NEAR(getExtrusion(*walls[1])->GetVolume(), 4000. * 200 * 3000, 1);
    expectBox(*walls[0], {3900, -100, 0}, {4100, 4000, 3000});
    // It starts at 4100, on the face of the first wall, half a thickness from that wall's
    // baseline.
    expectBox(*walls[2], {4100, 1900, 0}, {8000, 2100, 3000});
}

// Walls 200 thick along several segments. The last one turns back on itself, where no wall has room.
TEST_F(WallExport, FollowsContours)
{
    // An open angle, a ring that is closed below, and a way back only 100 beside the way there,
    // where a wall 200 thick would overlap itself.
    const std::vector<MbCartPoint> ways[] = {{{0, 0}, {4000, 0}, {4000, 3000}},
                                             {{0, 0}, {4000, 0}, {4000, 3000}, {0, 3000}},
                                             {{0, 0}, {4000, 0}, {4000, 100}, {1000, 100}}};
    std::vector<std::uint32_t> ids;
    for (int i = 0; i < 3; ++i)
        ids.push_back(addWall(aecmath::CElement2D(MbContour::Polyline(ways[i], i == 1))));
    // An empty baseline. This wall is left out without a word, as the log below has no line for
    // it.
    addWall({});
    const Log log;
    const ExportedFile file(project);
    const auto walls = file.get<IfcWallStandardCase>();
    ASSERT_EQ(walls.size(), 2u);
    EXPECT_NEAR(getNumbers(*walls[0]).at(L"NetVolume"), 7000. * 200 * 3000, 1);
    // The ring measures 2 * (4000 + 3000) = 14000 along its baseline, closing segment included.
    EXPECT_NEAR(getNumbers(*walls[1]).at(L"NetVolume"), 14000. * 200 * 3000, 1);
    // Only the closed ring needs a profile with a hole in it.
    EXPECT_EQ(file.get<IfcArbitraryProfileDefWithVoids>().size(), 1u);
    EXPECT_THAT(log.lines, testing::ElementsAre(testing::HasSubstr("Wall (id=" + std::to_string(ids[2]) + ")"),
                                                testing::HasSubstr("no sound outline")));
}
