/*
 * Checks how a roof is built from a closed outline and a list of slopes, where the name of an edge
 * is the index of its slope. Outline and slopes are set by separate calls, and faces are expected
 * just while the two fit, so the tests read the roof between the calls. Lengths are in millimetres
 * and angles in degrees, mostly on a rectangle of 10000 by 6000 whose heights can be worked out by
 * hand.
 */
#include "model/elements/Roof.h"

#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "model/BuildingTest.h"
#include "model/activities/GabaritCalculator.h"

using namespace aec;
using drawing::CRoof;
using drawing::SlopeInfo;

namespace {

class RoofTest : public test::BuildingTest
{
protected:
    CRoof roof{host};

    // The names are those of the edges, beginning with the southern one.
    static aecmath::CElement2D rectangle(std::vector<std::uint32_t> names = {0, 0, 0, 0})
    {
        // The corners run counter-clockwise from the origin, so the edges come as south, east,
        // north, west.
        const MbCartPoint corners[] = {{0, 0}, {10000, 0}, {10000, 6000}, {0, 6000}};
        const SPtr<MbContour> outline = MbContour::Polyline(corners, true);
        outline->SetSegmentsNames(names);
        return aecmath::CElement2D(outline);
    }

    std::size_t countFaces() const { return roof.getRoofData().faces.size(); }
};

} // namespace

TEST_F(RoofTest, FollowsOutlineAndSlopes)
{
    EXPECT_FALSE(roof.getRoofData().isValid());
    EXPECT_EQ(roof.getHeight(), 300);
    roof.setAreaShapeValue(200);
    roof.setGlobalBaseline(rectangle());
    EXPECT_FALSE(roof.getRoofData().isValid());

    roof.setSlopesInfo(std::vector<SlopeInfo>(4)); // numbers the edges
    EXPECT_EQ(countFaces(), 4);
    // Four eaves, four hips and the ridge. The ridge lies 3000 in from the long edges, so it is
    // 3000 * tan 30 = 1732.1 high, and the thickness of 200, measured upright, adds 200 / cos 30 =
    // 230.9.
    EXPECT_EQ(roof.getRoofData().planLines.size(), 9);
    EXPECT_NEAR(roof.getZRange().min, 0, 1e-6);
    EXPECT_NEAR(roof.getZRange().max, 1732.1 + 230.9, 0.1);

    // Overhangs count when the roof is measured.
    roof.setSlopesInfo(std::vector<SlopeInfo>(4, {30, 500, 0}));
    roof.setPlacement(MbPlacement3D({1000, 0, 100}));
    roof.setElevationOffset(50);
    const MbCube box = getGabaritOnLevel(roof, model);
    // The base is at 100 + 50 = 150. An overhang of 500 goes on down the slope, so the eaves hang
    // 500 * tan 30 = 288.7 below it.
    EXPECT_TRUE(box.pmin.IsSame({500, -500, 150 - 500 * std::tan(std::numbers::pi / 6)}, 1e-6));
    EXPECT_TRUE(box.pmax.IsSame({11500, 6500, 150 + 1732.051 + 230.940}, 0.001));

    // A new outline that doesn't fit the slopes has no roof.
    roof.setGlobalBaseline(rectangle({0, 1, 2, 4}));
    EXPECT_FALSE(roof.getRoofData().isValid());
    EXPECT_FALSE(roof.getRoofDataOutlineGlobal());
    // Name 4 has no slope in a list of four. A list of three is refused, while four slopes number
    // the edges anew, even with unchanged values.
    EXPECT_THROW(roof.setSlopesInfo(std::vector<SlopeInfo>(3)), std::runtime_error);
    roof.setSlopesInfo(std::vector<SlopeInfo>(4, {30, 500, 0})); // the same as before
    EXPECT_EQ(countFaces(), 4);
}

TEST_F(RoofTest, SharesSlopesBetweenEdgesThatAreNoNeighbours)
{
    const std::vector<SlopeInfo> slopes{{45, 0, 0}, {std::nullopt, 0, std::nullopt}, {}, {}};
    // South and north take slope 0, east and west slope 1, which has no angle and makes gables.
    // Hence two faces, and the names are kept although four slopes are given.
    roof.setGlobalBaseline(rectangle({0, 1, 0, 1}));
    roof.setSlopesInfo(slopes);
    EXPECT_EQ(countFaces(), 2);
    // East and north are neighbours and would share slope 1.
    roof.setGlobalBaseline(rectangle({0, 1, 1, 2}));
    EXPECT_FALSE(roof.isSlopesFitsBaseline());
    roof.setGlobalBaseline(rectangle({0, 2, 0, 2}));
    EXPECT_EQ(countFaces(), 4);
    // The ends at 30 degrees meet at 5000 * tan 30 = 2886.8, before the long sides at 45 degrees
    // would meet at 3000, so the ridge runs across the house.
    EXPECT_NEAR(roof.getZRange().max, 5000 * std::tan(std::numbers::pi / 6) + 300 / std::cos(std::numbers::pi / 6),
                1e-6);
}

TEST_F(RoofTest, HasOneEaveOverACircle)
{
    roof.setGlobalBaseline(rectangle());
    roof.setSlopesInfo(std::vector<SlopeInfo>(4, {30, 0, 700}));
    EXPECT_EQ(roof.getSingleEdgeSlopeElevation(), 0);

    const SPtr<MbContour> circle = new MbContour;
    circle->SegmentsAdd(new MbArc(3000));
    roof.setGlobalBaseline(aecmath::CElement2D(circle));
    // The circle has a single edge, which takes the first of the four slopes that are still set.
    EXPECT_EQ(roof.getSingleEdgeSlopeElevation(), 700);
    EXPECT_NEAR(roof.getZRange().min, 700, 1e-6);

    const SPtr<MbContour> named = circle->Duplicate();
    named->GetSegment(0)->SetCurveName(1); // as in the outline of a room
    roof.setGlobalBaseline(aecmath::CElement2D(named));
    // Name 1 is out of range for one slope, so the edge has to be numbered again to get its 800.
    roof.setSlopesInfo({SlopeInfo(30, 0, 800)});
    EXPECT_EQ(roof.getSingleEdgeSlopeElevation(), 800);
}

TEST_F(RoofTest, EditsTheSlopeOfAnEdge)
{
    roof.applyCurrentSlope(); // of no edge yet
    EXPECT_EQ(roof.getCurrentSlope()->oAngle, 30);
    roof.setGlobalBaseline(rectangle({3, 2, 1, 0}));
    roof.setSlopesInfo({{}, {}, {40, 0, 0}, {}});

    // The northern edge begins in the same corner and has slope 1, so 40 shows that the edge that
    // ends there is taken.
    roof.selectSlopeAtPoint({10000, 6000}); // where the eastern edge ends
    EXPECT_EQ(roof.getCurrentSlope()->oAngle, 40);
    EXPECT_EQ(roof.getAttribute(eAttribute::RoofSlopeAngle).asDouble(), 40);
    EXPECT_TRUE(roof.getConditionalAttributesB().empty());

    roof.setAttributes({{eAttribute::RoofSlopeKind, 2}});
    EXPECT_EQ(roof.getConditionalAttributesB().size(), 2);
    // Attributes change the current slope alone. The roof keeps its four faces until the slope is
    // applied.
    EXPECT_EQ(countFaces(), 4);
    roof.applyCurrentSlope();
    EXPECT_EQ(countFaces(), 3);
    EXPECT_TRUE(roof.getSlopesInfo()[2].isGable());

    roof.setAttributes({{eAttribute::RoofSlopeKind, 1}, {eAttribute::RoofSlopeAngle, 50.}});
    roof.applyCurrentSlope();
    EXPECT_EQ(roof.getSlopesInfo()[2], SlopeInfo(50, 0, 0));

    EXPECT_TRUE(roof.attributeExists(eAttribute::RoofSlopeAngle));
    roof.clearCurrentSlope();
    EXPECT_FALSE(roof.attributeExists(eAttribute::RoofSlopeAngle));
    EXPECT_FALSE(roof.getAttributes().contains(eAttribute::RoofSlopeKind));
}

TEST_F(RoofTest, ComparesAndCopies)
{
    roof.setGlobalBaseline(rectangle({0, 1, 2, 3}));
    roof.setSlopesInfo(std::vector<SlopeInfo>(4));
    const auto copy = roof.cloneData();
    EXPECT_TRUE(copy->isEqualIgnoringIds(roof));
    EXPECT_EQ(shapeCast<CRoof>(copy.get())->getRoofData().faces.size(), 4);
    roof.setSlopesInfo({{}, {}, {}, {45, 0, 0}});
    EXPECT_FALSE(copy->isEqualIgnoringIds(roof));
    // The thickness belongs to the type of a roof, its slopes don't.
    EXPECT_TRUE(copy->isSameType(roof));
    roof.setAreaShapeValue(250);
    EXPECT_FALSE(copy->isSameType(roof));
}
