/*
 * Joins walls in plan and checks the result mainly by area: the sum of the single walls is
 * compared with what they cover together, so an overlap shows as a difference and a gap as an
 * extra outline or a wrong total. Walls are added without joints, get them from
 * connectLinearShapes, and are then changed, validated or disconnected to see which joints remain.
 * A joint is recorded on both partners and can cut their sides and centre lines, so walls are read
 * from the model again after a call. Lengths are in millimetres, the areas of a plan in square
 * metres.
 */
#include "model/joints/LinearShapeConnections.h"

#include "aecmath/Contours.h"
#include "model/BuildingTest.h"
#include "model/joints/StackedWalls.h"
#include "model/storage/ValidationResult.h"

#include <numbers>

using namespace aec;
using namespace aec::drawing;
using aecmath::ArcByCenter;
using aecmath::CElement2D;
using aecmath::eEndPoints;
using aecmath::LineSegment;

namespace {

// Tests use drawPlan for the shape of the joined walls and typesOf for the recorded joints. Both
// look just at the walls they are asked about, so walls that a loop has left at the same place in
// the model don't disturb them.
class LinearShapeConnections : public test::BuildingTest
{
protected:
    struct Plan
    {
        double sum = 0;   // of the walls' areas, in m2
        double whole = 0; // what they cover together
        std::size_t outlines = 0;
        std::size_t corners = 0; // of the first one
    };

    // Adds up the areas of the walls, then unites their regions and measures again. Two walls 200
    // thick that cross uncut give a sum that is 0.2 * 0.2 = 0.04 larger than the whole. Holes
    // count as outlines too, so a closed ring of walls has two.
    Plan drawPlan(const CItemIdSet& ids) const
    {
        Plan plan;
        std::vector<SPtr<MbRegion>> regions;
        for (const std::uint32_t id : ids) {
            regions.push_back(wall(id).getSides().getRegion());
            EXPECT_FALSE(wall(id).isDegenerate());
        }
        plan.sum = aecmath::regionsArea(regions) / 1e6;
        const auto whole = aecmath::unionRegions(regions);
        plan.whole = aecmath::regionsArea(whole) / 1e6;
        for (const auto& region : whole)
            plan.outlines += region->GetContoursCount();
        // If the walls fall apart into several regions, the number stays 0, and a test that
        // expects corners fails.
        if (whole.size() == 1)
            plan.corners = whole[0]->GetOutContour()->GetSegmentsCount();
        return plan;
    }

    // "corner,tee": the types of the connections of a wall, as recorded; they must stand on the partner too.
    std::string typesOf(std::uint32_t id) const
    {
        std::string types;
        for (const PointConnection& connection : wall(id).getPointConnections()) {
            // Indexed by the value of the connection type, so the order must be that of the
            // enumeration.
            const char* const names[] = {"corner", "tee", "cross", "indirect"};
            types += (types.empty() ? "" : ",") + std::string(names[int(connection.type)]);
            EXPECT_TRUE(hasConnection(wall(connection.shapeId), wall(id), connection.point, connection.type));
        }
        return types;
    }
};

// The first four have one end in the origin, while eastWest and northSouth run through it. That
// decides whether walls meet as a corner, a tee or a cross.
const CElement2D east = LineSegment({0, 0}, {5000, 0}), north = LineSegment({0, 0}, {0, 4000}),
                 west = LineSegment({-3000, 0}, {0, 0}), south = LineSegment({0, -3000}, {0, 0}),
                 eastWest = LineSegment({-3000, 0}, {5000, 0}), northSouth = LineSegment({0, 4000}, {0, -3000});

const MbCartPoint corners[] = {{0, 0}, {5000, 0}, {5000, 4000}, {0, 4000}};
// The bent one has its corner at (5000, 0), with a leg to the west and one to the north. The
// closed one begins and ends at (0, 0), so its seam is where the wall to the west meets it.
const CElement2D bent(MbContour::Polyline(std::span(corners, 3), false)), closed(MbContour::Polyline(corners, true));

} // namespace

TEST_F(LinearShapeConnections, JoinWallsWhereTheirBaselinesMeet)
{
    const struct
    {
        const char* name;
        std::vector<CElement2D> baselines;
        // In the order in which the wall records them. In the T of three ends, east and west lie
        // in one line and are a corner to each other, while north ends on both and has two tees.
        // Two walls that end on opposite faces are connected indirectly.
        std::vector<std::string> types; // of each wall
        // Joined walls share no area, except in a cross, where both run on and the common square
        // counts twice. The walls that are apart are not cut: the one that begins 3 above the
        // origin still covers 100 by 97 of the other, which is 0.0097. A distance of 1.4, as
        // rounding to whole millimetres leaves, is joined.
        double overlap;                 // m2
        // An L has 6, a T 8 and an X 12. A sliver left at a joint would raise the number while its
        // area is still within the tolerance.
        std::size_t corners;            // of the common outline
    } cases[] = {
        {"L", {east, north}, {"corner", "corner"}, 0, 6},
        {"L, one wall turned round", {LineSegment({5000, 0}, {0, 0}), north}, {"corner", "corner"}, 0, 6},
        {"T", {eastWest, north}, {"tee", "tee"}, 0, 8},
        {"T of three ends", {east, north, west}, {"corner,tee", "tee,tee", "corner,tee"}, 0, 8},
        {"X", {eastWest, northSouth}, {"cross", "cross"}, 0.04, 12},
        {"X of four ends",
         {east, north, west, south},
         {"corner,tee,tee", "tee,tee,indirect", "corner,tee,tee", "tee,tee,indirect"},
         0,
         12},
        {"X of a wall and two ends", {eastWest, north, south}, {"tee,tee", "tee,indirect", "tee,indirect"}, 0, 12},
        {"an arc that goes on from a wall",
         {east, ArcByCenter({5000, 0}, {5000, 3000}, {8000, 3000}, true)},
         {"corner", "corner"},
         0,
         6},
        {"an arc that meets a wall at an angle",
         {east, ArcByCenter({5000, 0}, {2000, 0}, {2000, 3000}, true)},
         {"corner", "corner"},
         0,
         6},
        {"an arc that leaves along a wall",
         {north, ArcByCenter({0, 0}, {-8000, 0}, {-8000, 8000}, true)},
         {"indirect", "indirect"},
         0,
         7},
        {"a piece that ends at the face of the wall that it meets",
         {eastWest, LineSegment({0, 0}, {0, 100}), LineSegment({0, 100}, {0, 4000})},
         {"tee", "tee,indirect", "indirect"},
         0,
         8},
        {"a corner of one bent wall", {bent, LineSegment({5000, 0}, {8000, -2000})}, {"tee", "tee"}, 0, 9},
        {"the seam of a closed one", {closed, west}, {"tee", "tee"}, 0, 6},
        {"T in whole millimetres, short of the wall",
         {eastWest, LineSegment({0, 1.4}, {0, 4000})},
         {"tee", "tee"},
         0,
         8},
        {"T in whole millimetres, beyond it", {eastWest, LineSegment({0, -1.4}, {0, 4000})}, {"tee", "tee"}, 0, 8},
        {"the same at a sharp angle", {eastWest, LineSegment({-2, -1}, {4000, 2000})}, {"tee", "tee"}, 0, 8},
        {"at a sharper one", {eastWest, LineSegment({-6, -1}, {4200, 700})}, {"tee", "tee"}, 0, 8},
        {"apart", {east, LineSegment({0, 3}, {0, 4000})}, {"", ""}, 0.0097, 8},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        std::vector<std::uint32_t> ids;
        for (const CElement2D& baseline : c.baselines)
            ids.push_back(addWall(baseline));
        const CItemIdSet walls(ids.begin(), ids.end());
        // The first set holds the walls to join, the second those that are there already. It is
        // empty, so walls of earlier cases, which stay in the model at the same place, are left
        // out.
        connectLinearShapes(set(walls), set({}), model);

        for (std::size_t i = 0; i < ids.size(); ++i)
            EXPECT_EQ(typesOf(ids[i]), c.types[i]) << i;
        const Plan plan = drawPlan(walls);
        EXPECT_NEAR(plan.sum - plan.whole, c.overlap, 1e-6);
        EXPECT_EQ(plan.corners, c.corners);
    }
}

// Drawn there and back along their common face, in a turned house in whole millimetres.
TEST_F(LinearShapeConnections, LetTwoSkinsOfAWallEndBesideEachOther)
{
    // The inner one runs back from the end of the outer one at an angle of 1 in 2000. Both lie to
    // the right of their direction, so one body is below the common line and the other above it.
    const std::uint32_t outer = addWall(LineSegment({0, 0}, {5000, 0})),
                        inner = addWall(LineSegment({5000, 0}, {3000, 1}));
    for (const std::uint32_t id : {outer, inner})
        shapeCast<CWall>(model.getForModify(id))->setAlignment(0);
    connectLinearShapes(all(), set({}), model);
    // A mitre at so small an angle would run along the walls for metres. Both must end about
    // square instead: 1000 in area is 5 in length at a thickness of 200.
    EXPECT_NEAR(wall(outer).getContour()->GetArea(), 200 * 5000, 1000);
    EXPECT_NEAR(wall(inner).getContour()->GetArea(), 200 * 2000, 1000);
}

// Two walls along X, the second one moved sideways, and a short one between them.
TEST_F(LinearShapeConnections, FollowFacadesThatStepBack)
{
    // The steps lie on both sides of the thickness of 200, where the short wall changes from one
    // that disappears within the thickness of the others to one that stands out between them.
    for (const double step : {50., 100., 100.5, 150., 199., 200., 250., 600.})
        for (const int alignment : {0, 1, 2})
            for (const int side : {-1, 1})
                for (const std::vector<int>& order : {std::vector{0, 1, 2}, {2, 0, 1}, {1, 2, 0}}) {
                    SCOPED_TRACE(testing::Message() << step * side << ", alignment " << alignment);
                    const double y = step * side;
                    const CElement2D baselines[] = {LineSegment({0, 0}, {3000, 0}), LineSegment({3000, 0}, {3000, y}),
                                                    LineSegment({3000, y}, {6000, y})};
                    CItemIdSet ids;
                    // Ids are given in the order of adding, so the three orders change the
                    // sequence in which the same joints are worked out.
                    for (const int i : order) {
                        const std::uint32_t id = addWall(baselines[i]);
                        shapeCast<CWall>(model.getForModify(id))->setAlignment(alignment);
                        ids.insert(id);
                    }
                    connectLinearShapes(set(ids), set({}), model);
                    const Plan plan = drawPlan(ids);
                    // For a step of 50 that is 0.2 * 6.05 = 1.21. What a mitre takes from a wall
                    // on one face it has to give back on the other.
                    EXPECT_NEAR(plan.sum, 0.2 * (6 + step / 1000), 1e-6); // as long as their baselines
                    EXPECT_NEAR(plan.sum, plan.whole, 1e-6);
                    // Two at both ends and two at both faces of the step. One more would be a
                    // notch or a spur.
                    EXPECT_EQ(plan.corners, 8);
                    // The centre line has to be cut together with the sides, so that its length
                    // times the thickness is still the area.
                    for (const std::uint32_t id : ids)
                        EXPECT_NEAR(wall(id).getCenterline().length(), wall(id).getContour()->GetArea() / 200, 1e-6);
                }
}

// The inner wall ends on the facade, which runs on through the step.
TEST_F(LinearShapeConnections, EndInnerWallsWhereAFacadeStepsBack)
{
    // The step goes down, away from the inner wall, which starts at the upper corner and goes
    // straight up or, for x = 1500, aslant over the first wall.
    for (const double step : {50., 100., 200., 250.})
        for (const int alignment : {0, 1, 2})
            for (const double thickness : {100., 240.})
                for (const double x : {3000., 1500.})
                    for (const std::vector<int>& order : {std::vector{0, 1, 2, 3}, {3, 2, 0, 1}, {1, 3, 2, 0}}) {
                        SCOPED_TRACE(testing::Message()
                                     << step << ", alignment " << alignment << ", " << thickness << " to " << x);
                        const CElement2D baselines[] = {
                            LineSegment({0, 0}, {3000, 0}), LineSegment({3000, 0}, {3000, -step}),
                            LineSegment({3000, -step}, {6000, -step}), LineSegment({3000, 0}, {x, 4000})};
                        CItemIdSet ids;
                        for (const int i : order) {
                            const std::uint32_t id = addWall(baselines[i]);
                            auto* wall = shapeCast<CWall>(model.getForModify(id));
                            // Only the facade changes its alignment. The inner wall stays centred,
                            // so its faces meet the corner of the step at different places.
                            wall->setAlignment(i < 3 ? alignment : 1);
                            wall->setThickness(i < 3 ? 200 : thickness);
                            ids.insert(id);
                        }
                        connectLinearShapes(set(ids), set({}), model);
                        // The plan is drawn before the validation of a wall. The first pass thus
                        // checks the joints as they were made, and a later one what the validation
                        // before it has left.
                        for (const std::uint32_t changed : ids) {
                            const Plan plan = drawPlan(ids);
                            EXPECT_NEAR(plan.sum, plan.whole, 1e-6);
                            EXPECT_EQ(plan.outlines, 1u);
                            validateLinearShapes({changed}, ids, model);
                        }
                    }
}

// No mitre fits where a facade steps back by less than it gets thinner or thicker.
TEST_F(LinearShapeConnections, PartWhereNoJointFits)
{
    for (const double step : {50., 100.})
        for (const auto& [first, second] : {std::pair{200., 300.}, {200., 365.}, {365., 200.}})
            for (const std::vector<int>& order : {std::vector{0, 1, 2}, {2, 0, 1}, {1, 2, 0}}) {
                SCOPED_TRACE(testing::Message() << step << ", " << first << " and " << second);
                const CElement2D baselines[] = {LineSegment({0, 0}, {3000, 0}), LineSegment({3000, 0}, {3000, -step}),
                                                LineSegment({3000, -step}, {6000, -step})};
                // The short wall is as thick as the thicker neighbour. With 200 and 300 and a step
                // of 50, the upper faces of the long walls are both at 100, so there is nothing on
                // that side for a mitre to cut.
                const double thicknesses[] = {first, std::max(first, second), second};
                CItemIdSet ids;
                for (const int i : order) {
                    const std::uint32_t id = addWall(baselines[i]);
                    shapeCast<CWall>(model.getForModify(id))->setThickness(thicknesses[i]);
                    ids.insert(id);
                }
                connectLinearShapes(set(ids), set({}), model);
                const Plan plan = drawPlan(ids);
                EXPECT_NEAR(plan.sum, plan.whole, 1e-6);
                // Two walls of 3 m, for 200 and 300 that is 1.5. The tolerance leaves room for the
                // short piece, but not for a long spike at a joint.
                EXPECT_NEAR(plan.whole, 3 * (first + second) / 1000, 0.1); // nothing stands out
                EXPECT_EQ(plan.outlines, 1u);

                // The same after one of them was taken out and came back.
                for (const std::uint32_t id : ids) {
                    disconnectLinearShapes(set({id}), model);
                    // The second set contains the wall itself, which must not be joined to itself.
                    connectLinearShapes(set({id}), set(ids), model);
                    const Plan again = drawPlan(ids);
                    EXPECT_NEAR(again.sum, plan.sum, 1e-6);
                    EXPECT_NEAR(again.whole, plan.whole, 1e-6);
                }
            }
}

// In whole millimetres, where no two faces are quite flush.
TEST_F(LinearShapeConnections, JoinStepsOfTurnedFacadesAlike)
{
    // Steps small and large against the thickness, also between walls of different heights. A
    // negative step goes to the other side.
    const struct
    {
        double step;
        double thicknesses[3], heights[3];
    } cases[] = {
        {50, {365, 365, 200}, {3000, 3000, 3000}},   {50, {365, 240, 150}, {3000, 3000, 3000}},
        {-120, {365, 365, 365}, {1000, 1000, 2000}}, {-190, {300, 300, 300}, {1000, 1000, 3000}},
        {290, {365, 200, 365}, {2000, 1000, 3000}},
    };
    for (const auto& c : cases) {
        double whole = 0;
        // The turn of 0 has to come first, as it gives the area with which the others are
        // compared.
        for (const double turn : {0, 30, 120, 200, 300}) {
            SCOPED_TRACE(testing::Message() << c.step << ", " << c.thicknesses[0] << ", turned by " << turn);
            std::vector<MbCartPoint> points{{0, 0}, {3000, 0}, {3000, c.step}, {7000, c.step}};
            for (MbCartPoint& point : points) {
                const double angle = turn * std::numbers::pi / 180;
                // Rounding moves a point by up to half a millimetre in both directions, so walls
                // that were parallel or flush are so no more. The joints must come out alike all
                // the same.
                point = {std::round(std::cos(angle) * point.x - std::sin(angle) * point.y),
                         std::round(std::sin(angle) * point.x + std::cos(angle) * point.y)};
            }
            CItemIdSet ids;
            for (int i = 0; i < 3; ++i) {
                // No storey, the bottom at 0 and the height of the case.
                const std::uint32_t id = addWall(LineSegment(points[std::size_t(i)], points[std::size_t(i) + 1]),
                                                 ReservedItemId::ItemNoName, 0, c.heights[i]);
                shapeCast<CWall>(model.getForModify(id))->setThickness(c.thicknesses[i]);
                ids.insert(id);
            }
            connectLinearShapes(set(ids), set({}), model);
            const Plan plan = drawPlan(ids);
            EXPECT_NEAR(plan.sum, plan.whole, 1e-3);
            // Without a turn the plan is compared with itself. The tolerance is wider than that
            // for overlaps, since rounding changes the lengths of the walls as well.
            EXPECT_NEAR(plan.whole, turn == 0 ? plan.whole : whole, 5e-3);
            if (turn == 0)
                whole = plan.whole;
        }
    }
}

TEST_F(LinearShapeConnections, LeaveNeitherGapNorOverlapWhereManyMeet)
{
    // A wall that starts in the origin at an angle in degrees.
    struct Arm
    {
        double angle, thickness;
        int alignment = 1; // 0 right of the baseline, 1 centred, 2 left of it
    };
    const struct
    {
        const char* name;
        std::vector<Arm> arms;
        // Its thickness is 0 unless a case gives one, which means that there is no such wall.
        Arm throughWall = {};
    } cases[] = {
        {"five equal walls", {{0, 200}, {72, 200}, {144, 200}, {216, 200}, {288, 200}}},
        {"two side by side on a third", {{60, 200}, {100, 200}}, {0, 200}},
        {"two that cover each other at the joint", {{90, 340, 0}, {60, 60, 2}}, {0, 90, 0}},
        {"a step between the main pair", {{63, 200}, {37, 240}, {219, 100}}},
        {"a thin one between thick ones", {{6, 170}, {136, 160}, {277, 395}, {305, 340}, {250, 60}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        CItemIdSet ids;
        // The through wall begins at -5000 and so passes the origin, the others begin there. The
        // line is laid along X first and then turned about the origin.
        const auto add = [&](const Arm& arm, double from) {
            CElement2D baseline = LineSegment({from, 0}, {5000, 0});
            baseline.rotate(arm.angle * std::numbers::pi / 180, {});
            const std::uint32_t id = addWall(baseline);
            auto* wall = shapeCast<CWall>(model.getForModify(id));
            wall->setThickness(arm.thickness);
            wall->setAlignment(arm.alignment);
            ids.insert(id);
        };
        if (c.throughWall.thickness > 0)
            add(c.throughWall, -5000);
        for (const Arm& arm : c.arms)
            add(arm, 0);
        connectLinearShapes(set(ids), set({}), model);
        const Plan plan = drawPlan(ids);
        EXPECT_NEAR(plan.sum, plan.whole, 1e-6);
        // A gap in the middle, closed in by the walls around it, would not show as an overlap, but
        // it would be a second outline.
        EXPECT_EQ(plan.outlines, 1u);
    }
}

// What stands at a height covers there all that it does without the walls that don't reach it. No two walls cover the
// same.
TEST_F(LinearShapeConnections, AreCompleteAtEachHeight)
{
    // Here a wall also has a bottom and a top, so two arms can have the same angle and stand on
    // each other.
    struct Arm
    {
        double angle, bottom, top, thickness = 300;
        double length = 4000;
    };
    const struct
    {
        const char* name;
        std::vector<Arm> arms;
    } cases[] = {
        {"a parapet beside a wall", {{0, 0, 3000}, {90, 0, 1000}}},
        {"a thin one", {{0, 0, 3000}, {90, 0, 1000, 100}}},
        {"a thick one", {{0, 0, 3000}, {90, 0, 1000, 500}}},
        {"at a sharp corner", {{0, 0, 3000}, {50, 0, 1000}}},
        {"at an obtuse corner", {{0, 0, 3000}, {140, 0, 1000}}},
        {"a parapet that goes on from a corner", {{180, 0, 1000}, {0, 0, 3000}, {90, 0, 3000}}},
        {"three heights", {{180, 0, 1000}, {0, 0, 3000}, {90, 0, 2000}}},
        {"a wall across parapets", {{90, 0, 1000}, {270, 0, 1000}, {0, 0, 3000}, {180, 0, 3000}}},
        {"a corner between parapets", {{90, 0, 3000}, {270, 0, 1000}, {0, 0, 3000}, {180, 0, 2000}}},
        {"a thin wall on a thick one", {{0, 0, 3000}, {90, 0, 1000, 500}, {90, 1000, 3000, 100}}},
        {"a thick wall on a thin one", {{90, 0, 1000, 100}, {90, 1000, 3000, 500}, {0, 0, 3000}}},
        {"one goes on below, another one above", {{0, 0, 3000}, {90, 1000, 3000}, {180, 0, 1000}}},
        {"corners on corners", {{0, 0, 1000, 500}, {90, 0, 1000, 500}, {0, 1000, 3000}, {90, 1000, 3000}}},
    };
    for (const auto& c : cases)
        for (const double turn : {0., 33.})
            for (const int side : {1, -1}) {
                SCOPED_TRACE(testing::Message() << c.name << ", " << turn << ", " << side);
                const auto add = [&](const Arm& arm, double bottom, double top) {
                    const double angle = (turn + side * arm.angle) * std::numbers::pi / 180;
                    // Ends are rounded to a hundredth of a millimetre. At 33 degrees the cosine
                    // gives 3354.68 for a length of 4000, so the turned walls are not exactly
                    // square to each other.
                    const auto round = [&](double value) { return std::round(value * arm.length * 100) / 100; };
                    const std::uint32_t id =
                        addWall(LineSegment({0, 0}, {round(std::cos(angle)), round(std::sin(angle))}),
                                ReservedItemId::ItemNoName, bottom, top - bottom);
                    shapeCast<CWall>(model.getForModify(id))->setThickness(arm.thickness);
                    return id;
                };
                std::vector<std::uint32_t> ids;
                for (const Arm& arm : c.arms)
                    ids.push_back(add(arm, arm.bottom, arm.top));
                const CItemIdSet walls(ids.begin(), ids.end());
                connectLinearShapes(set(walls), set({}), model);
                // The validation at the end of a pass must leave all joints as complete as before,
                // which the next pass checks at the three heights.
                for (const std::uint32_t changed : ids) {
                    // The bottoms and tops are at multiples of 1000, so these heights lie between
                    // them, and no wall begins or ends at a height that is checked.
                    for (const double height : {500, 1500, 2500}) {
                        // The walls of the case that reach this height, and copies of them that
                        // are joined among themselves.
                        CItemIdSet there, alone;
                        for (std::size_t i = 0; i < ids.size(); ++i)
                            if (c.arms[i].bottom < height && height < c.arms[i].top) {
                                there.insert(ids[i]);
                                // A copy stands from 0 to 3000. All copies share their full
                                // height, so differences in height can't affect their joints, and
                                // they show what the plan should be.
                                alone.insert(add(c.arms[i], 0, 3000));
                            }
                        connectLinearShapes(set(alone), set({}), model);
                        const Plan plan = drawPlan(there);
                        EXPECT_NEAR(plan.sum, plan.whole, 1e-6) << height;
                        // Uniting both plans adds nothing, so the walls cover at least what their
                        // copies do. A corner that was left open for a lower wall would show here.
                        EXPECT_NEAR(drawPlan(there | alone).whole, plan.whole, 1e-6) << height;
                    }
                    validateLinearShapes({changed}, walls, model);
                }
            }
}

// Its faces run past each other far from the joint.
TEST_F(LinearShapeConnections, EndWhereAHigherThinWallGoesNearlyStraightOn)
{
    // The second wall turns off by about 5 degrees and is more than three times as thick, but
    // lower. At that angle the faces of the two meet far away from the joint.
    const std::uint32_t thin = addWall(LineSegment({-4000, 0}, {0, 0}), ReservedItemId::ItemNoName, 0, 3000),
                        thick = addWall(LineSegment({0, 0}, {1100, 100}), ReservedItemId::ItemNoName, 0, 1000);
    shapeCast<CWall>(model.getForModify(thin))->setThickness(100);
    shapeCast<CWall>(model.getForModify(thick))->setThickness(345);
    connectLinearShapes(all(), set({}), model);
    // The wall keeps its length of about 1104.5. The tolerance of 1000 is about 3 in length at a
    // thickness of 345.
    EXPECT_NEAR(shapeCast<CWall>(model.get(thick))->getContour()->GetArea(), 345 * std::hypot(1100, 100), 1e3);

    addWall(LineSegment({0, 0}, {-1000, -3000}), ReservedItemId::ItemNoName, 0, 3000); // in a corner with the thin one
    connectLinearShapes(all(), set({}), model);
    // The corner above may take a little more from the wall, about 87 in length.
    EXPECT_NEAR(shapeCast<CWall>(model.get(thick))->getContour()->GetArea(), 345 * std::hypot(1100, 100), 3e4);
}

TEST_F(LinearShapeConnections, LeaveWallsWholeThatLiePartlyOnLowerOnes)
{
    // The walls lie on one line and overlap from 7000 to 9000. They share the height up to 1000,
    // and above that the high one stands alone.
    const std::uint32_t parapet = addWall(LineSegment({0, 0}, {9000, 0}), ReservedItemId::ItemNoName, 0, 1000),
                        high = addWall(LineSegment({7000, 0}, {12000, 0}), ReservedItemId::ItemNoName, 0, 3000);
    connectLinearShapes(all(), set({}), model);
    // The high wall must not be cut where the parapet is, or there would be a hole above the
    // parapet. The parapet has to give way.
    EXPECT_NEAR(wall(high).getContour()->GetArea(), 5000 * wall(high).getThickness(), 1);
    // From 0 to 12000 without a gap.
    EXPECT_NEAR(drawPlan({parapet, high}).whole, 12 * wall(high).getThickness() / 1e3, 1e-6);

    // What ends on the parapet there leaves room, too.
    const std::uint32_t low = addWall(LineSegment({7000, 0}, {7000, -4000}), ReservedItemId::ItemNoName, 0, 1000);
    // Wider than the parapet by 100 on both sides, so the low wall has to end at the face of the
    // high one and not at that of the parapet.
    shapeCast<CWall>(model.getForModify(high))->setThickness(400);
    connectLinearShapes(all(), set({}), model);
    const Plan plan = drawPlan({parapet, high, low});
    EXPECT_NEAR(wall(high).getContour()->GetArea(), 5000 * 400, 1);
    EXPECT_NEAR(plan.sum, plan.whole, 1e-6);
}

// However it is turned, as joints are made in an order.
TEST_F(LinearShapeConnections, KeepTheBodyOfAWallThatGetsWiderThanTheOneOnWhichItLies)
{
    for (const double turn : {0., 180.}) {
        // Turns a wall of the plan about the origin. The walls and their ids stay the same while
        // the directions are reversed.
        const auto add = [&](const MbCartPoint& from, const MbCartPoint& to) {
            CElement2D baseline = LineSegment(from, to);
            baseline.rotate(turn * std::numbers::pi / 180, {});
            return addWall(baseline);
        };
        // The elements of a braced list are evaluated from left to right, so the ids rise in the
        // order written.
        const CItemIdSet others = {add({0, 8600}, {0, 0}), add({4300, 0}, {4300, 8900}), add({0, 4200}, {4300, 4200})};
        // Lies on the third wall from 500 on and ends with it at the same wall.
        const std::uint32_t id = add({500, 4200}, {4300, 4200});
        connectLinearShapes(set(others | CItemIdSet{id}), set({}), model);
        // It was as thick as the wall below and now stands out by 75 on both sides, so the joints
        // have to be worked out again by the validation.
        shapeCast<CWall>(model.getForModify(id))->setThickness(350);
        validateLinearShapes({id}, others, model);
        // A cut that is made for the narrower wall could cross the faces of the wider one and turn
        // its contour over.
        EXPECT_FALSE(wall(id).getContour()->IsSelfIntersect()) << turn;
    }
}

// From inside and from outside, also walls that are wider than what they meet.
TEST_F(LinearShapeConnections, EndWallsOnACornerOfAnother)
{
    MbContour half(*bent.asContour());
    half.DeleteSegment(1);
    // Replaces the straight leg by a quarter circle about (2000, 0). It leaves the corner to the
    // north as the straight one does, so the same angles can be tried on it.
    half.AddSegment(ArcByCenter({5000, 0}, {2000, 0}, {2000, 3000}, true).curve());
    const struct
    {
        const char* name;
        CElement2D baseline; // with legs to the west and to the north of its corner
        // A closed wall has an inner and an outer outline. The ending wall is 1500 long and
        // doesn't reach the other side, so it adds none.
        std::size_t outlines;
    } walls[] = {{"bent", bent, 1},
                 {"bent, turned round", CElement2D(bent.curve()->InverseDuplicate()), 1},
                 {"with a round leg", CElement2D(half.Duplicate()), 1},
                 {"closed", closed, 2},
                 {"closed in this corner",
                  CElement2D(MbContour::Polyline(std::vector{corners[1], corners[2], corners[3], corners[0]}, true)),
                  2}};
    for (const auto& target : walls)
        for (const double angle : {0, 30, 60, 120, 150, 210, 240, 270, 300, 330})
            for (const double thickness : {100, 200, 400}) {
                // The angles 90 and 180 are missing from the list, as the legs of the target leave
                // the corner there.
                SCOPED_TRACE(testing::Message() << target.name << ", " << angle << ", " << thickness);
                CElement2D baseline = LineSegment({0, 0}, {1500, 0});
                // It is turned about its beginning in the origin and then moved with it to the
                // corner. The other way round it would swing away from there.
                baseline.rotate(angle * std::numbers::pi / 180, {});
                baseline.move(5000, 0);
                const std::uint32_t ending = addWall(baseline);
                shapeCast<CWall>(model.getForModify(ending))->setThickness(thickness);
                const CItemIdSet ids = {addWall(target.baseline), ending};
                connectLinearShapes(set(ids), set({}), model);
                // A corner within one wall counts as a place on that wall and not as an end, even
                // if the seam of a closed one is there.
                EXPECT_EQ(typesOf(ending), "tee");
                const Plan plan = drawPlan(ids);
                EXPECT_NEAR(plan.sum, plan.whole, 1e-6);
                EXPECT_EQ(plan.outlines, target.outlines);
            }
}

TEST_F(LinearShapeConnections, JoinOnlyWhatSharesAStoreyAndAHeight)
{
    const std::uint32_t ground = addLevel(0), upper = addLevel(3000);
    // The tall wall shares a height with the low one, from 0 to 2000, and with the high one, from
    // 2000 to 3000. These two merely touch at 2000, so they are not joined. The wall above would
    // overlap with the tall one from 3000 to 4000, but it belongs to another storey.
    const std::uint32_t low = addWall(east, ground, 0, 2000), tall = addWall(north, ground, 0, 4000),
                        high = addWall(west, ground, 2000, 1000), above = addWall(east, upper);
    connectLinearShapes(all(), set({}), model);
    EXPECT_EQ(wall(low).getConnectedShapeIds(), CItemIdSet({tall}));
    EXPECT_EQ(typesOf(low), "corner");
    // One corner below and another above, with partners that don't know of each other.
    EXPECT_EQ(typesOf(tall), "corner,corner");
    EXPECT_EQ(typesOf(high), "corner");
    EXPECT_EQ(typesOf(above), "");
}

TEST_F(LinearShapeConnections, DontDependOnTheOrderOfJoining)
{
    const std::uint32_t first = addWall(east), second = addWall(north), third = addWall(west);
    connectLinearShapes(set({second, third}), set({}), model);
    EXPECT_EQ(typesOf(second), "corner");
    connectLinearShapes(set({first}), set({second, third}), model);
    // The corner was right while there were two walls. The third one completes a straight line
    // with the wall to the west, so the joint that exists already has to change its type.
    EXPECT_EQ(typesOf(second), "tee,tee");
    EXPECT_EQ(typesOf(third), "corner,tee");

    const std::unique_ptr<IModelObject> before = wall(second).clone();
    connectLinearShapes(set({first, second, third}), set({}), model);
    // Joining again what is joined must neither add a connection nor cut a second time.
    EXPECT_TRUE(wall(second).isEqual(*before));

    // With nothing to join, the walls in the second set are left as they are.
    connectLinearShapes(set({}), all(), model);
    EXPECT_TRUE(wall(second).isEqual(*before));
}

TEST_F(LinearShapeConnections, EndCentreLinesInTheCorner)
{
    const std::uint32_t first = addWall(east), second = addWall(north),
                        ending = addWall(LineSegment({2000, 0}, {2000, 3000}));
    addWall(LineSegment({0, 4000}, {5000, 4000})); // which is joined to the other end of the second one
    for (const std::uint32_t id : {first, second})
        shapeCast<CWall>(model.getForModify(id))->setAlignment(0); // right of the baseline: below and to the right
    connectLinearShapes(all(), set({}), model);
    // The first body lies between y = -200 and 0, the second between x = 0 and 200. Their middles
    // cross at (100, -100), although both baselines begin in the origin.
    EXPECT_EQ(wall(first).getCenterline().beginPoint(), MbCartPoint(100, -100));
    EXPECT_EQ(wall(second).getCenterline().beginPoint(), MbCartPoint(100, -100));
    EXPECT_EQ(wall(ending).getCenterline().beginPoint(), MbCartPoint(2000, 0)); // on the face of the other wall
}

TEST_F(LinearShapeConnections, MoveWithTheWalls)
{
    const std::uint32_t first = addWall(east), second = addWall(north);
    connectLinearShapes(all(), set({}), model);
    const Plan before = drawPlan({first, second});
    for (const std::uint32_t id : {first, second}) {
        auto* shape = shapeCast<CWall>(model.getForModify(id));
        MbPlacement3D placement = shape->getPlacement();
        // The walls are moved one after the other and not joined again, so sides and joints have
        // to follow the placement of their own wall.
        placement.Move({1000, -500, 300});
        shape->setPlacement(placement);
    }
    const Plan after = drawPlan({first, second});
    EXPECT_NEAR(after.whole, before.whole, 1e-9);
    EXPECT_EQ(after.corners, 6);
    EXPECT_EQ(typesOf(first), "corner");
    // The recorded point has moved as well. If it had stayed behind in the origin, the end of the
    // wall would no longer be found as connected.
    EXPECT_EQ(wall(first).getPointConnections()[0].point, wall(first).getLimitPoint(eEndPoints::Begin));
    EXPECT_EQ(wall(first).getConnectedShapeAtEnd(eEndPoints::Begin), second);
    EXPECT_EQ(wall(first).getConnectedShapeAtEnd(eEndPoints::End), ReservedItemId::ItemNoName);
}

TEST_F(LinearShapeConnections, LeaveTheOthersJoined)
{
    const std::uint32_t first = addWall(east), second = addWall(north), third = addWall(west),
                        far = addWall(LineSegment({5000, 0}, {5000, 4000}));
    connectLinearShapes(all(), set({}), model);

    disconnectLinearShapes(set({first}), model);
    // The wall itself is restored to a full rectangle of 5000 by 200, as if it had not been
    // joined.
    EXPECT_TRUE(wall(first).getConnectedShapeIds().empty());
    EXPECT_NEAR(wall(first).getContour()->GetArea(), 5000 * 200, 1e-6);
    // The two that remain had a straight partner before and were a tee. Now they are an L and have
    // to be joined anew, with 6 corners.
    EXPECT_EQ(typesOf(second), "corner");
    EXPECT_EQ(typesOf(third), "corner");
    EXPECT_EQ(drawPlan({second, third}).corners, 6);
    EXPECT_EQ(typesOf(far), "");
    EXPECT_NEAR(wall(far).getContour()->GetArea(), 4000 * 200, 1e-6);
    // This wall was joined to the removed one alone, so its centre line gets back to the baseline,
    // too.
    EXPECT_EQ(wall(far).getCenterline(), LineSegment({5000, 0}, {5000, 4000}));

    disconnectLinearShapes(all(), model);
    EXPECT_EQ(typesOf(second), "");
    EXPECT_NEAR(wall(second).getContour()->GetArea(), 4000 * 200, 1e-6);
}

TEST_F(LinearShapeConnections, ConnectWallsThatStandOnEachOther)
{
    const std::uint32_t ground = addLevel(0), upper = addLevel(3000);
    // The upper wall runs the other way and lies on both lower ones: from 2000 to 5000 on the
    // first and from 5000 to 7000 on the other.
    const std::uint32_t lower = addWall(east, ground), beside = addWall(LineSegment({5000, 0}, {8000, 0}), ground),
                        standing = addWall(LineSegment({7000, 0}, {2000, 0}), upper);
    addWall(east, upper, 1);                          // a millimetre above
    addWall(LineSegment({0, 10}, {5000, 10}), upper); // a centimetre beside
    for (int i = 0; i < 2; ++i)                       // the second time nothing is new
        connectLinearShapes(set({standing}), all(), model);

    // One for each wall below it. The two that are slightly too high or beside the line are not
    // counted.
    ASSERT_EQ(wall(standing).getCurveConnections().size(), 2);
    ASSERT_EQ(wall(lower).getCurveConnections().size(), 1);
    const CurveConnection& connection = wall(lower).getCurveConnections()[0];
    // The common piece, in the direction of the wall that records it. The upper wall runs from
    // 7000 to 2000.
    EXPECT_EQ(connection.curve, LineSegment({2000, 0}, {5000, 0}));
    EXPECT_EQ(connection.shapeId, standing);
    EXPECT_EQ(connection.type, eCurveConnectionType::e_ShapeAbove);
    EXPECT_EQ(wall(standing).getCurveConnections()[0].type, eCurveConnectionType::e_ShapeBelow);
    EXPECT_EQ(getCurveConnectedShapeIds(wall(standing)), CItemIdSet({lower, beside}));

    disconnectLinearShapes(set({lower}), model);
    EXPECT_TRUE(wall(lower).getCurveConnections().empty());
    // The removed wall is taken out of the records of its partner, and the other connection stays.
    EXPECT_EQ(wall(standing).getConnectedShapeIds(), CItemIdSet({beside}));
}

TEST_F(LinearShapeConnections, FollowHeights)
{
    const std::uint32_t lower = addWall(east), upper = addWall(east, ReservedItemId::ItemNoName, 3000),
                        beside = addWall(north);
    connectLinearShapes(all(), set({}), model);
    // Returns the walls whose connections have changed. The one beside is passed as well but not
    // reported, since its corner doesn't depend on the height.
    const auto setHeight = [&](double height) {
        shapeCast<CWall>(model.getForModify(lower))->setHeight(height);
        return updateStackedWalls({lower, beside}, model);
    };
    EXPECT_TRUE(setHeight(3000).empty());
    // At 2900 there is a gap of 100 below the upper wall, so both lose the connection. The corner
    // with the neighbour is kept.
    EXPECT_EQ(setHeight(2900), CItemIdSet({lower, upper}));
    EXPECT_TRUE(getCurveConnectedShapeIds(wall(upper)).empty());
    EXPECT_EQ(typesOf(lower), "corner");
    EXPECT_EQ(setHeight(3000), CItemIdSet({lower, upper}));
    EXPECT_EQ(getCurveConnectedShapeIds(wall(upper)), CItemIdSet({lower}));
    EXPECT_EQ(getCurveConnectedShapeIds(wall(lower)), CItemIdSet({upper}));

    const double top = 3000 + wall(upper).getHeight();
    // The lower wall is lifted to 6000, onto the top of the other one. Both are still connected,
    // now with their roles exchanged.
    shapeCast<CWall>(model.getForModify(lower))->setElevationOffset(top); // they change places
    updateStackedWalls({lower, upper}, model);
    EXPECT_EQ(getCurveConnectedShapeIds(wall(lower)), CItemIdSet({upper}));
}

TEST_F(LinearShapeConnections, ComeBackWhenAWallLeavesTheirPlace)
{
    // The two visitors lie on the baseline of the wall that is tested, one for its full length and
    // one for a part of it. They are joined one at a time later on.
    const std::uint32_t visitor = addWall(east), shortVisitor = addWall(LineSegment({0, 0}, {4000, 0})),
                        own = addWall(east), neighbour = addWall(northSouth);
    connectLinearShapes(set({own, neighbour}), set({}), model);
    // Copies of the sides and the centre line, as both are worked out anew while a visitor is
    // there.
    const aecmath::CSides sides = wall(own).getSides();
    const CElement2D centerline = wall(own).getCenterline();
    for (const std::uint32_t id : {visitor, shortVisitor}) {
        connectLinearShapes(set({id}), set({own, neighbour}), model);
        disconnectLinearShapes(set({id}), model);
        EXPECT_EQ(typesOf(own), "tee");
        // The visitor must leave nothing behind: the same cut at the neighbour, the same centre
        // line and a single tee.
        EXPECT_TRUE(wall(own).getSides() == sides);
        EXPECT_EQ(wall(own).getCenterline(), centerline);
        EXPECT_EQ(typesOf(id), "");
    }
    // The same where two walls end.
    shapeCast<CWall>(model.getForModify(neighbour))->setGlobalBaseline(north);
    // The neighbour now begins in the origin instead of running through it. The validation turns
    // the tee into a corner, which must survive a visit just as well.
    validateLinearShapes({neighbour}, {own}, model);
    connectLinearShapes(set({visitor}), set({own, neighbour}), model);
    disconnectLinearShapes(set({visitor}), model);
    EXPECT_EQ(typesOf(own), "corner");
}

TEST_F(LinearShapeConnections, LeaveDegenerateOnesAlone)
{
    const std::uint32_t first = addWall(east), second = addWall(north), stump = addWall(south);
    connectLinearShapes(all(), set({}), model);
    // A wall of half a millimetre is degenerate. Its joints from before are recorded on the others
    // as well and have to go.
    shapeCast<CWall>(model.getForModify(stump))->setGlobalBaseline(LineSegment({0, 0}, {0, 0.5}));
    const auto result = validateLinearShapes({stump, first}, {second}, model);
    // The result tells of the walls in the first set. The second one is there to be joined with
    // and is not listed.
    EXPECT_EQ(result->getValidObjects(), CItemIdSet({first}));
    EXPECT_EQ(result->getDegenerateObjects(), CItemIdSet({stump}));
    EXPECT_TRUE(wall(stump).getConnectedShapeIds().empty());
    // The healthy walls keep their own joint when the degenerate one is left out.
    EXPECT_EQ(wall(first).getConnectedShapeIds(), CItemIdSet({second}));
}

TEST_F(LinearShapeConnections, MeasureWhatStandsOnAWall)
{
    const std::uint32_t base = addWall(east), upper = addWall(east), turned = addWall(LineSegment({5000, 0}, {0, 0}));
    for (const std::uint32_t id : {upper, turned}) {
        auto* shape = shapeCast<CWall>(model.getForModify(id));
        shape->setThickness(300);
        // A thickness of 300 reaches 150 to both sides, and the shift makes it 200 to the left and
        // 100 to the right of the wall's own direction.
        shape->setOffset(-50); // to the left
    }
    // The interval is measured from the baseline of the lower wall and in its direction.
    const auto expect = [&](const CItemIdSet& uppers, double left, double right) {
        const LinearShapesInterval interval = getUpperLinearShapesInterval(base, uppers, model);
        EXPECT_NEAR(interval.left, left, 1e-9);
        EXPECT_NEAR(interval.right, right, 1e-9);
    };
    // With nothing on it, the wall's own halves of 200 count.
    expect({}, 100, 100);
    expect({upper}, 200, 100);
    // This wall runs the other way, so its left is the right of the lower one and the two numbers
    // change places.
    expect({turned}, 100, 200);
    // The larger distance is taken for each side by itself, so the two may come from different
    // walls.
    expect({upper, turned}, 200, 200);
    // A wall can't stand on itself, and asking for that is an error.
    EXPECT_THROW(getUpperLinearShapesInterval(base, {base}, model), std::runtime_error);
}
