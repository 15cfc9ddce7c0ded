/*
 * Checks how an opening finds its place in walls and what it cuts out of them. couple sets the
 * cutting mode and has the opening work out its base data, a row of segments along the walls'
 * centre lines; from these come the hole infos with thicknesses to the left and right, and from
 * the infos the solids and contours. Walls have to be connected before couple is called if the
 * opening is to continue from one into the next. Further tests cover the walls above, the form as
 * attributes, and comparison.
 */
#include "base/Exceptions.h"
#include "kernel/Contour.h"
#include "kernel/Solid.h"
#include "model/BuildingTest.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/openings/HoleContour.h"
#include "model/openings/HoleInfo.h"
#include "model/openings/WallHoleCoupling.h"
#include "model/openings/Window.h"

using namespace aec;
using namespace aec::drawing;
using aecmath::ArcByCenter;
using aecmath::CElement2D;
using aecmath::ePrimitiveForm;
using aecmath::LineSegment;

namespace {

// An opening 1000 wide and 2100 high, and the walls of a building.
struct Hole : test::BuildingTest
{
    // One opening serves a whole test, so whatever is set on it stays for the following calls of
    // couple.
    CWindow hole{host};

    void couple(std::uint32_t wallId, const MbCartPoint& point, eCuttingMode mode, double offset = 0)
    {
        // Changes the mode alone and keeps the size. The representation has to be set before the
        // base data, which are worked out from it.
        CHoleParametricRepresentation representation = hole.getRepresentation();
        representation.cuttingMode = mode;
        hole.setRepresentation(representation);
        // The height is that of the opening's own placement, so a test that raises the opening
        // must set the placement before it calls couple.
        hole.updateBaseData(
            {.point = {point.x, point.y, hole.getPlacementZ()}, .offset = offset, .supportWallId = wallId}, model);
    }

    // "0: 4500..5000, 1 back: 0..500, 1 beyond": wall by wall, in the order of their creation, in mm along the centre
    // line.
    std::string place(const std::vector<std::uint32_t>& walls) const
    {
        std::string text;
        for (const auto& segment : hole.getBaseData().getSegments()) {
            const MbCurve& line = *segment.centerline.curve();
            // Lengths count from the start of the segment's own line, not of the whole wall, so
            // they begin at 0 again behind a corner within a wall. A parameter before the start
            // gives a negative length, as in \"-300..700\".
            const auto lengthTo = [&](double t) {
                const double length = line.CalculateLength(line.GetTMin(), t);
                return std::to_string(std::lround(t < line.GetTMin() ? -length : length));
            };
            // The position in the list given by the test, so the texts don't depend on the ids the
            // model hands out.
            const auto wall = std::find(walls.begin(), walls.end(), segment.wallId) - walls.begin();
            text += (text.empty() ? "" : ", ") + std::to_string(wall) + (segment.isReversed ? " back" : "") +
                    (segment.isExtension ? " beyond" : "") + ": " + lengthTo(segment.startParam) + ".." +
                    lengthTo(segment.endParam);
        }
        return text;
    }
};

constexpr eCuttingMode straight = eCuttingMode::Straight, along = eCuttingMode::Along;

} // namespace

TEST_F(Hole, KeepsItsArchWithinItsHeight)
{
    // The first form parameter is the height. An arc can't rise higher than the opening, so at a
    // height of 150 the change to the arc form leaves an arc of 150.
    hole.setAttributes({{eAttribute::WindowFirstFormParameter, 150.}});
    hole.setAttributes({{eAttribute::WindowForm, int(ePrimitiveForm::Arc)}});
    EXPECT_EQ(hole.getRepresentation().form.arcHeight, 150);
    hole.setAttributes({{eAttribute::WindowFirstFormParameter, 900.}});
    EXPECT_EQ(hole.getFormHeight(), 900);
    // The height was 150 for a while, yet this stays at 300: a limit applies to the measure that
    // the present form uses.
    EXPECT_EQ(hole.getRepresentation().form.trapezeHeight, 300); // waits for a form that has one
}

TEST_F(Hole, FindsItsPlaceInTheWalls)
{
    // The walls meet at (5000, 0). South covers the same line as north in the other direction, and
    // so reaches the corner with its end.
    const CElement2D east = LineSegment({0, 0}, {5000, 0}), north = LineSegment({5000, 0}, {5000, 4000}),
                     south = LineSegment({5000, 4000}, {5000, 0}), shortNorth = LineSegment({5000, 0}, {5000, 300}),
                     west = LineSegment({5000, 300}, {0, 300});
    const auto polyline = [](std::vector<MbCartPoint> points, bool isClosed) {
        return CElement2D(MbContour::Polyline(points, isClosed));
    };
    // The ring starts at the corner (5000, 0), so the side from (0, 0) is its last one and an
    // opening at 4800 has to go from the end of the curve to its start.
    const CElement2D bent = polyline({{0, 0}, {5000, 0}, {5000, 4000}}, false),
                     ring = polyline({{5000, 0}, {5000, 4000}, {0, 4000}, {0, 0}}, true);
    // The middle lies at x + offset, with 500 to either side: 2000 - 200 gives 1300..2300. The
    // point must stay within the opening, so 500 is the largest offset and 501 finds no place. The
    // parts round corners add up to the width: 400 + 300 + 300. At 4550 the end lies just 50 past
    // the corner, inside the joint with a wall 100 thick to either side, and the opening goes
    // straight on.
    const struct
    {
        const char* name;
        std::vector<CElement2D> baselines;
        double x; // on the first wall
        double offset;
        eCuttingMode mode;
        const char* place;
    } cases[] = {
        {"within a wall", {east}, 2000, 0, straight, "0: 1500..2500"},
        {"beside its point", {east}, 2000, -200, along, "0: 1300..2300"},
        {"up to its point", {east}, 2000, 500, along, "0: 2000..3000"},
        {"too far from its point", {east}, 2000, 501, along, ""},
        {"past a free end, straight", {east}, 200, 0, straight, "0: -300..700"},
        {"past a free end", {east}, 200, 0, along, "0 beyond: -300..0, 0: 0..700"},
        {"wholly past a free end", {east}, 5000, 500, along, ""},
        {"round a corner", {east, north}, 5000, 0, along, "0: 4500..5000, 1: 0..500"},
        {"into a wall that lies a millimetre aside",
         {east, LineSegment({5000, 1}, {9000, 1})},
         5000,
         0,
         along,
         "0: 4500..5000, 1: 0..500"},
        {"round a corner, on a wall that runs back",
         {east, south},
         5000,
         0,
         along,
         "0: 4500..5000, 1 back: 3500..4000"},
        {"straight at a corner", {east, north}, 5000, 0, straight, "0: 4500..5500"},
        {"round a corner, but not out of the joint", {east, north}, 4550, 0, along, "0: 4050..5050"},
        {"round two corners", {east, shortNorth, west}, 5000, 100, along, "0: 4600..5000, 1: 0..300, 2: 0..300"},
        {"round a corner of its wall", {bent}, 4800, 0, along, "0: 4300..5000, 0: 0..300"},
        {"round a corner of its wall, but not out of it", {bent}, 4550, 0, along, "0: 4050..5050"},
        {"straight at a corner of its wall", {bent}, 4800, 0, straight, "0: 4300..5300"},
        {"round the corner where its wall closes", {ring}, 4800, 0, along, "0: 4300..5000, 0: 0..300"},
        {"from a wall round the corner of the next",
         {east, polyline({{5000, 0}, {5000, 300}, {0, 300}}, false)},
         5000,
         100,
         along,
         "0: 4600..5000, 1: 0..300, 1: 0..300"},
        {"over a corner that is none",
         {polyline({{0, 0}, {2000, 0}, {5000, 0}}, false)},
         2000,
         0,
         along,
         "0: 1500..2500"},
    };
    // The place must not depend on the height of the last wall. The opening is 2100 high and fits
    // under each of the three.
    for (const auto& c : cases)
        for (const double lastHeight : {3000, 2500, 3500}) {
            SCOPED_TRACE(testing::Message() << c.name << ", " << lastHeight);
            std::vector<std::uint32_t> walls;
            for (const CElement2D& baseline : c.baselines)
                walls.push_back(addWall(baseline));
            shapeCast<CWall>(model.getForModify(walls.back()))->setHeight(lastHeight);
            // Connects the walls of this round alone, so those of earlier rounds, on the same
            // lines, don't join in.
            connectLinearShapes(set({walls.begin(), walls.end()}), set({}), model);
            couple(walls[0], {c.x, 0}, c.mode, c.offset);
            EXPECT_EQ(place(walls), c.place);
            // An opening without a place is degenerate, and one with a place is not.
            EXPECT_EQ(hole.isDegenerate(), hole.getBaseData().empty());
        }
}

TEST_F(Hole, CutsThroughAWall)
{
    const std::uint32_t wallId = addWall(LineSegment({0, 0}, {5000, 0}));
    shapeCast<CWall>(model.getForModify(wallId))->setThickness(300);
    // The second form parameter is the width. It is set before coupling, as a place for the old
    // width would no longer fit.
    hole.setAttributeAndNotify(eAttribute::WindowSecondFormParameter, 900.);
    for (const eCuttingMode mode : {straight, along}) {
        couple(wallId, {2500, 0}, mode);
        // The 5 is added on both sides of the wall: 300 + 10 = 310 thick, and 900 * 310 * 2100 =
        // 585.9e6. In a straight wall both modes give the same solid.
        const SPtr<MbSolid> solid = makeHoleSolid(createHullInfo(hole, model, 5), 0);
        EXPECT_NEAR(solid->GetVolume(), 585.9e6, 1);
        // The corner is at 2500 - 450 along the wall and 150 + 5 to its right.
        EXPECT_EQ(solid->GetGabarit().pmin, MbCartPoint3D(2050, -155, 0));
    }
}

TEST_F(Hole, CutsThroughAThickerWallInLine)
{
    const MbCartPoint bent[] = {{5000, 0}, {9000, 1}, {9000, 4000}}; // as in a turned house
    const std::uint32_t wallId = addWall(LineSegment({0, 0}, {5000, 0})),
                        nextId = addWall(CElement2D(MbContour::Polyline(bent, false)));
    auto* next = shapeCast<CWall>(model.getForModify(nextId));
    // With 400 of thickness moved by 100, the wall has 300 on its left and 100 on its right, where
    // it lines up with the first one.
    next->setThickness(400);
    next->setOffset(-100); // flush on the right
    connectLinearShapes(all(), set({}), model);
    // At 4500 the opening ends at 5000, where the thicker wall begins, and keeps the 100 on the
    // left. At 4800 it reaches to 5300 and must cut through the full 300. The slight bend of a
    // millimetre in 4000 doesn't count as a corner, so both modes agree.
    for (const eCuttingMode mode : {straight, along})
        for (const auto& [x, left] : {std::pair(4500, 100), {4800, 300}}) {
            couple(wallId, {double(x), 0}, mode);
            const CSegmentCommonInfo band = createHullInfo(hole, model).back().commonInfo;
            EXPECT_EQ(band.leftThickness, left);
            EXPECT_EQ(band.rightThickness, 100);
        }
}

TEST_F(Hole, RunsRoundACorner)
{
    const std::vector<std::uint32_t> walls = {addWall(LineSegment({0, 0}, {5000, 0})),
                                              addWall(LineSegment({5000, 0}, {5000, 4000}))};
    connectLinearShapes(all(), set({}), model);
    // The joint takes up 4900 to 5100 on the first wall. From 4300 the opening ends at 4800,
    // before it; from 4450 it ends at 4950, within it.
    couple(walls[0], {4300, 0}, along);
    EXPECT_TRUE(hole.getBaseData().getButtWallIds().empty());
    couple(walls[0], {4450, 0}, along); // ends in the joint, and so cuts the other wall
    EXPECT_EQ(hole.getBaseData().getButtWallIds(), CItemIdSet({walls[1]}));
    couple(walls[0], {5000, 0}, along);

    const HoleInfo info = createHullInfo(hole, model, 5);
    ASSERT_EQ(info.size(), 2);
    // The butts are at the corner: the end of the first piece and the start of the second. The
    // outer ends are free.
    EXPECT_FALSE(info[0].firstButtInfo);
    ASSERT_TRUE(info[0].secondButtInfo && info[1].firstButtInfo);
    EXPECT_FALSE(info[1].secondButtInfo);
    EXPECT_EQ(info[0].secondButtInfo->height, 2100);
    // The clean part stops where the other wall's band begins, half a thickness of 100 and the
    // margin of 5 before the corner.
    EXPECT_NEAR(info[0].cleanPartInfo->baseline.length(), 500 - 105, 1e-6);

    const SPtr<MbSolid> solid = makeHoleSolid(info, 3000);
    ASSERT_TRUE(solid);
    // The corner square is counted once: 605 * 210 for the first wall and 395 * 210 for the second
    // make 210000 in plan, times 2100 of height.
    EXPECT_NEAR(solid->GetVolume(), 441e6, 1);
    EXPECT_EQ(solid->GetGabarit().pmin, MbCartPoint3D(4500, -105, 3000));
    // The second argument of makeHoleSolid is the bottom of the solid, so it reaches from 3000 to
    // 3000 + 2100.
    EXPECT_EQ(solid->GetGabarit().pmax, MbCartPoint3D(5105, 500, 5100));

    // The 10 gives the same band of 210 across as the 5 passed to createHullInfo above.
    const CHoleContour contour = createHullContour(hole, model, 10);
    EXPECT_FALSE(contour.hasGaps());
    EXPECT_NEAR(contour.getRegionContour()->GetArea(), 210e3, 1e-3);
    // The walls turn left, so the left side is the inner one: 500 - 105 on each wall, against 500
    // + 105 on the right.
    EXPECT_NEAR(contour.getFullLeftSide()->GetMetricLength(), 2 * 395, 1e-6);
    EXPECT_NEAR(contour.getFullRightSide()->GetMetricLength(), 2 * 605, 1e-6);
}

TEST_F(Hole, GoesStraightOnAtAShortStep)
{
    // The step of 80 is shorter than half a wall's thickness, so the two joints overlap. The
    // opening ends at 5050 or 5100 and stays in its own wall in both cases, though it is to run
    // along the walls.
    const std::uint32_t wallId = addWall(LineSegment({0, 0}, {5000, 0}));
    addWall(LineSegment({5000, 0}, {5000, 80}));
    addWall(LineSegment({5000, 80}, {9000, 80}));
    connectLinearShapes(all(), set({}), model);
    for (const double x : {4550, 4600}) { // out of neither joint, past one and past both
        couple(wallId, {x, 0}, along);
        EXPECT_EQ(hole.getBaseData().getWallIds(), CItemIdSet{wallId});
    }
}

TEST_F(Hole, CutsRoundWalls)
{
    // Counter-clockwise: the inside is on the left.
    const std::uint32_t wallId = addWall(ArcByCenter({5000, 0}, {0, 0}, {0, 5000}, true)),
                        backwards = addWall(ArcByCenter({0, 5000}, {0, 0}, {5000, 0}, false));
    const MbCartPoint middle(5000 / std::sqrt(2.), 5000 / std::sqrt(2.));
    // A straight cut lies on the chord of 1000, which is 4974.937 from the centre, not on the arc.
    couple(wallId, middle, straight);
    EXPECT_FALSE(hole.isDegenerate());
    EXPECT_NEAR(hole.getCuttingBaseline()->GetMetricLength(), 1000, 1e-6);

    const HoleInfo info = createBaseInfo(hole, model);
    ASSERT_EQ(info.size(), 1);
    // The thicknesses count from the chord to the farthest point of a face. The outer face at 5100
    // is farthest in the middle, 5100 - 4974.937 = 125.063. The inner face at 4900 is farthest at
    // the ends, where it lies 4874.42 from the chord's parallel through the centre, which gives
    // 100.514.
    EXPECT_NEAR(info[0].commonInfo.leftThickness, 100.514, 1e-3);
    EXPECT_NEAR(info[0].commonInfo.rightThickness, 125.063, 1e-3);
    const CHoleContour contour = createBaseContour(hole, model);
    // The contour meets the outer face at the ends of the opening, 100.494 from the chord, and
    // leaves out the bulge between them. The solid must go through the bulge and so takes the full
    // 125.063.
    EXPECT_NEAR(contour.getRegionContour()->GetArea(), 1000 * (100.514 + 100.494), 2);
    EXPECT_NEAR(makeHoleSolid(info, 0)->GetVolume(), 1000 * (100.514 + 125.063) * 2100, 1e4);

    couple(backwards, middle, straight);
    EXPECT_NEAR(createBaseInfo(hole, model)[0].commonInfo.leftThickness, 125.063, 1e-3);

    couple(wallId, middle, along);
    EXPECT_NEAR(hole.getCuttingBaseline()->GetMetricLength(), 1000, 1e-6);
    // Along the arc nothing is added for the bulge: the band is as thick as the wall, 200, and
    // 1000 long on the centre line.
    EXPECT_NEAR(makeHoleSolid(createBaseInfo(hole, model), 0)->GetVolume(), 1000. * 200 * 2100, 1e3);

    CHoleParametricRepresentation wide = hole.getRepresentation();
    // The chord of the quarter circle is about 7071 long, so a straight opening of 9800 can't fit.
    wide.form.width = 9800;
    hole.setRepresentation(wide);
    couple(wallId, middle, straight);
    EXPECT_TRUE(hole.getBaseData().empty());
}

TEST_F(Hole, CutsWallsAboveAndBelow)
{
    const std::uint32_t ground = addLevel(0), upper = addLevel(3000);
    const CElement2D line = LineSegment({0, 0}, {5000, 0});
    // The lower wall ends at 3000, where the upper walls begin; the top wall stands 3000 above
    // their level, at 6000. The one beside starts at x = 5000, while the opening ends at 3000, so
    // it must not be cut although it joins the wall above.
    const std::uint32_t lower = addWall(line, ground), standing = addWall(LineSegment({5000, 0}, {0, 0}), upper),
                        beside = addWall(LineSegment({5000, 0}, {8000, 0}), upper), top = addWall(line, upper, 3000);
    shapeCast<CWall>(model.getForModify(standing))->setThickness(300);
    shapeCast<CWall>(model.getForModify(standing))->setAlignment(0); // on the left of the lower wall
    connectLinearShapes(all(), set({}), model);

    // With 2100 of height, a bottom at 500 ends at 2600, within the lower wall. At 900 it ends at
    // 3000 and merely touches the upper wall, which is no cut. At 2500 it reaches 4600, and at
    // 5000 it reaches 7100, past the start of the top wall.
    const struct
    {
        const char* name;
        double bottom;
        CItemIdSet cut;
    } cases[] = {
        {"in the lower wall", 500, {}},
        {"up to its top", 900, {}},
        {"into the upper wall", 2500, {standing}},
        {"through the upper wall", 5000, {standing, top}},
    };
    hole.setLevelId(ground);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // Has to come before couple, which takes the height from the placement.
        hole.setPlacement(MbPlacement3D({0, 0, c.bottom}));
        couple(lower, {2500, 0}, along);
        EXPECT_EQ(hole.getBaseData().getUpperShapeIds(), c.cut);
        EXPECT_FALSE(hole.getBaseData().getAllShapeIds().has(beside));
    }
    // The opening is still in its last, highest place. The hull spans all the walls it cuts, so
    // the left side grows to the 300 of the upper wall, while the base info keeps to the wall that
    // supports it.
    const CSegmentCommonInfo band = createHullInfo(hole, model)[0].commonInfo;
    EXPECT_EQ(band.leftThickness, 300);
    EXPECT_EQ(band.rightThickness, 100);
    EXPECT_EQ(createBaseInfo(hole, model)[0].commonInfo.leftThickness, 100);
}

TEST_F(Hole, CutsWallsAboveTheNextOneInLine)
{
    const std::uint32_t ground = addLevel(0), upper = addLevel(3000);
    // The walls below meet at 5000 and those above at 5200. The opening covers 4400 to 5400 in
    // plan and 2000 to 4100 in height, so it crosses both joints. The last wall runs backwards,
    // and its end is the one that joins.
    const std::uint32_t lower = addWall(LineSegment({0, 0}, {5000, 0}), ground),
                        next = addWall(LineSegment({5000, 0}, {9000, 0}), ground),
                        above = addWall(LineSegment({0, 0}, {5200, 0}), upper),
                        aboveNext = addWall(LineSegment({9000, 0}, {5200, 0}), upper);
    connectLinearShapes(all(), set({}), model);
    hole.setLevelId(ground);
    hole.setPlacement(MbPlacement3D({0, 0, 2000}));
    couple(lower, {4900, 0}, straight);
    EXPECT_EQ(hole.getBaseData().getAllShapeIds(), CItemIdSet({lower, next, above, aboveNext}));

    // Also where the neighbour above reaches a little over the lower wall.
    shapeCast<CWall>(model.getForModify(above))->setGlobalBaseline(LineSegment({0, 0}, {4999, 0}));
    // This wall now starts 2 before the end of the lower one. The search along the neighbours
    // above must not bring the supporting wall back as one of the walls above itself.
    shapeCast<CWall>(model.getForModify(aboveNext))->setGlobalBaseline(LineSegment({9000, 0}, {4998, 0}));
    // The walls were moved, so the connections have to be made again before the opening looks for
    // its place.
    connectLinearShapes(all(), set({}), model);
    couple(lower, {4900, 0}, straight);
    EXPECT_FALSE(hole.getBaseData().getSegments()[0].upperShapeIds.has(lower));
}

TEST_F(Hole, KeepsItsFormAsAttributes)
{
    // Sets the values even if the check refuses them, to show that a refused change has no effect.
    // This name hides the fixture's function of the same name within the test.
    const auto set = [&](AttributeMap changes) {
        const bool can = hole.canSetAttributes(changes);
        hole.setAttributes(changes);
        return can;
    };
    // With nothing in the opening there is no placeholder to offset. The set holds the attributes
    // that have no use in the present state.
    EXPECT_TRUE(hole.getConditionalAttributesC().contains(eAttribute::WindowPlaceholderOffset));
    hole.setStyleId(eStyleType::eWindowStyle, 2); // now something stands in it
    EXPECT_EQ(hole.getConditionalAttributesC(),
              AttributeSet({eAttribute::WindowThirdFormParameter, eAttribute::WindowFourthFormParameter}));
    // The left half arc uses the third parameter as its arc height, so that one leaves the set.
    EXPECT_TRUE(set(
        {{eAttribute::WindowForm, int(ePrimitiveForm::LeftHalfArc)}, {eAttribute::WindowFirstFormParameter, 1500.}}));
    EXPECT_EQ(hole.getConditionalAttributesC(), AttributeSet({eAttribute::WindowFourthFormParameter}));
    // An arc of 1501 is higher than the opening of 1500. The elevation in the same call would be
    // fine by itself, but the change is refused whole, as the elevation of 0 below shows.
    EXPECT_FALSE(set({{eAttribute::WindowThirdFormParameter, 1501.}, {eAttribute::WindowElevation, 900.}}));
    EXPECT_FALSE(set({{eAttribute::WindowForm, 9}}));
    EXPECT_FALSE(set({{eAttribute::WindowCuttingMode, 3u}}));
    EXPECT_EQ(hole.getElevationOffset(), 0);

    hole.setElevationOffset(900);
    hole.setPlacement(MbPlacement3D({0, 0, 100}));
    const SPtr<MbContour> form = hole.getFormContour();
    // The bottom is the elevation of 900 plus the placement of 100, and the top lies 1500 above
    // it.
    EXPECT_TRUE(aecmath::isEqual(form->GetGabarit(), {0, 1000, 1000, 2500}));
    // The left edge ends 200 below the top because the half arc rises from there. Mirroring moves
    // this lower edge to x = 1000.
    EXPECT_NEAR(aecmath::verticallyLinePartInContour(*form, 0).max, 2300, 1e-6);
    hole.mirrorForm();
    EXPECT_NEAR(aecmath::verticallyLinePartInContour(*hole.getFormContour(), 1000).max, 2300, 1e-6);

    // This way of setting skips the check, so the bad form is stored and shows up when the contour
    // is asked for.
    hole.setAttributeAndNotify(eAttribute::WindowForm, 0); // what a host might have stored
    EXPECT_THROW(hole.getFormContour(), InvalidArgException);
}

TEST_F(Hole, IsComparedWithOthers)
{
    const std::uint32_t wallId = addWall(LineSegment({0, 0}, {5000, 0}));
    EXPECT_TRUE(hole.isDegenerate());
    couple(wallId, {2500, 0}, straight);
    const std::unique_ptr<IModelObject> copy = hole.cloneData();
    auto& other = *shapeCast<CWindow>(copy.get());
    EXPECT_TRUE(hole.isEqual(other));
    // A parameter that the present form doesn't use is left out of the comparison, so leftovers
    // from another form make no difference.
    other.setAttributeAndNotify(eAttribute::WindowThirdFormParameter, 5.); // a rectangle has no arc
    EXPECT_TRUE(hole.isEqual(other));
    // Moving by 100 changes the place but not the type: isSameType looks at the form, isEqual also
    // at the position.
    other.updateBaseData({.point = {2600, 0, 0}, .supportWallId = wallId}, model);
    EXPECT_TRUE(hole.isSameType(other));
    EXPECT_FALSE(hole.isEqual(other));
    // Brings the copy back to the place of the original, so the width is what differs next.
    other.assign(hole);
    // The base data are not updated after this, so the place is still 1000 wide and too narrow for
    // 1100.
    other.setAttributeAndNotify(eAttribute::WindowSecondFormParameter, 1100.);
    EXPECT_FALSE(hole.isSameType(other));
    EXPECT_FALSE(hole.isEqual(other));
    EXPECT_TRUE(other.isDegenerate()); // wider than its place
}
