/*
 * Checks the constraint solver from outside: build a system, add constraints, evaluate, then read
 * the coordinates back and measure them. The first tests use one small sketch, made anew for each
 * case so that nothing carries over. The last one makes random figures whose measures are known to
 * fit together and counts how often the solver fails to meet them.
 */
#include "kernel/Gce.h"

#include "kernel/Point.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <memory>
#include <numbers>
#include <random>

namespace {

using std::numbers::pi;

// Two segments that share no point, and a circle, all askew.
struct Sketch
{
    // Members are initialised in the order they are declared, and the later ones use the earlier:
    // the system must exist before the points, and the points before the segments that join them.
    // The owner removes the system when the sketch goes.
    std::unique_ptr<GCE_SystemData, decltype(&GCE_RemoveSystem)> owner{GCE_CreateSystem(), GCE_RemoveSystem};
    GCE_system system = owner.get();
    geom_item a = point(0, 0), b = point(100, 10), c = point(20, 50), d = point(60, 130);
    geom_item first = GCE_AddLineSeg(system, {a, b}), second = GCE_AddLineSeg(system, {c, d});
    geom_item circle = GCE_AddCircle(system, {{200, 40}, 30}), otherCircle = GCE_AddCircle(system, {{290, 60}, 40});

    geom_item point(double x, double y) { return GCE_AddPoint(system, {x, y}); }
    GCE_point at(geom_item item) const { return GCE_GetPointXY(system, item); }
    double distance(geom_item p, geom_item q) const { return std::hypot(at(p).x - at(q).x, at(p).y - at(q).y); }
    double angle(geom_item p, geom_item q) const { return std::atan2(at(q).y - at(p).y, at(q).x - at(p).x); }
    // The remainder brings the difference of two directions into the range from -π to π, so a turn
    // across the ±π seam still compares properly.
    double turn() const { return std::remainder(angle(c, d) - angle(a, b), 2 * pi); }
    double radius(geom_item item) const { return GCE_GetRadius(system, item); }
};

} // namespace

TEST(Gce, EveryConstraintHoldsWhenItIsSolved)
{
    // A case adds its constraint and gives an error that is zero when the constraint holds. The
    // error is worked out from the solved coordinates, independently of what GCE_IsSatisfied says.
    const struct
    {
        const char* name;
        std::function<constraint_item(Sketch&)> add;
        std::function<double(const Sketch&)> error;
    } cases[] = {
        {"distance",
         [](Sketch& s) {
             return GCE_AddDistance2P(s.system, {s.a, s.d}, 80);
         },
         [](const Sketch& s) { return s.distance(s.a, s.d) - 80; }},
        {"distance along x, to the left as now",
         [](Sketch& s) {
             // The distance is given without a sign, and the side is taken from the drawing: c
             // starts at x = 20, left of b at 100, so the difference must become -30 and not +30.
             return GCE_AddDirectedDistance(s.system, {s.b, s.c}, 30, 0);
         },
         [](const Sketch& s) { return s.at(s.c).x - s.at(s.b).x + 30; }},
        {"distance along y",
         [](Sketch& s) {
             // Here c starts above b, 50 against 10, so the difference stays positive.
             return GCE_AddDirectedDistance(s.system, {s.b, s.c}, 30, pi / 2);
         },
         [](const Sketch& s) { return s.at(s.c).y - s.at(s.b).y - 30; }},
        {"aligned",
         [](Sketch& s) {
             return GCE_AddAlignPoints(s.system, {s.a, s.d}, 0);
         },
         [](const Sketch& s) { return s.at(s.a).y - s.at(s.d).y; }},
        {"aligned upright",
         [](Sketch& s) {
             return GCE_AddAlignPoints(s.system, {s.a, s.d}, pi / 2);
         },
         [](const Sketch& s) { return s.at(s.a).x - s.at(s.d).x; }},
        {"horizontal", [](Sketch& s) { return GCE_AddUnaryConstraint(s.system, GCE_HORIZONTAL, s.second); },
         [](const Sketch& s) { return s.at(s.c).y - s.at(s.d).y; }},
        {"vertical", [](Sketch& s) { return GCE_AddUnaryConstraint(s.system, GCE_VERTICAL, s.second); },
         [](const Sketch& s) { return s.at(s.c).x - s.at(s.d).x; }},
        {"parallel",
         [](Sketch& s) {
             // The sine is zero for a turn of 0 or π, so the segments may point the same way or
             // opposite ways. The cosine in the next case likewise allows a quarter turn to either
             // side.
             return GCE_AddParallel(s.system, {s.first, s.second});
         },
         [](const Sketch& s) { return std::sin(s.turn()); }},
        {"perpendicular",
         [](Sketch& s) {
             return GCE_AddPerpendicular(s.system, {s.first, s.second});
         },
         [](const Sketch& s) { return std::cos(s.turn()); }},
        {"angle",
         [](Sketch& s) {
             // Unlike parallel, the angle has a direction: the turn from first to second must be
             // +π/6 itself.
             return GCE_AddAngle(s.system, {s.first, s.second}, pi / 6);
         },
         [](const Sketch& s) { return s.turn() - pi / 6; }},
        {"equal length",
         [](Sketch& s) {
             return GCE_AddEqualLength(s.system, {s.first, s.second});
         },
         [](const Sketch& s) { return s.distance(s.a, s.b) - s.distance(s.c, s.d); }},
        {"equal radius",
         [](Sketch& s) {
             return GCE_AddEqualRadius(s.system, {s.circle, s.otherCircle});
         },
         [](const Sketch& s) { return s.radius(s.circle) - s.radius(s.otherCircle); }},
        {"radius", [](Sketch& s) { return GCE_AddRadiusDimension(s.system, s.circle, 55); },
         [](const Sketch& s) { return s.radius(s.circle) - 55; }},
        {"diameter", [](Sketch& s) { return GCE_AddDiameter(s.system, s.circle, 55); },
         [](const Sketch& s) { return s.radius(s.circle) - 27.5; }},
        {"point on circle", [](Sketch& s) { return GCE_AddCoincidence(s.system, s.circle, s.d); },
         [](const Sketch& s) { return s.distance(GCE_CentreOf(s.system, s.circle), s.d) - s.radius(s.circle); }},
        {"circles touch",
         [](Sketch& s) {
             // The circles touch from outside, so the distance between the centres equals the sum
             // of the radii. They start about 92.2 apart with radii of 30 and 40, a gap of about
             // 22.2.
             return GCE_AddTangent(s.system, {s.circle, s.otherCircle});
         },
         [](const Sketch& s) {
             return s.distance(GCE_CentreOf(s.system, s.circle), GCE_CentreOf(s.system, s.otherCircle)) -
                    s.radius(s.circle) - s.radius(s.otherCircle);
         }},
        {"circle touches line",
         [](Sketch& s) {
             return GCE_AddTangent(s.system, {s.first, s.circle});
         },
         [](const Sketch& s) {
             const geom_item centre = GCE_CentreOf(s.system, s.circle);
             // This is the centre's distance from the line through a and b: the length from a to
             // the centre times the sine of the angle between the two directions. The absolute
             // value allows the circle on either side.
             return std::abs(s.distance(s.a, centre) * std::sin(s.angle(s.a, centre) - s.angle(s.a, s.b))) -
                    s.radius(s.circle);
         }},
        {"length kept",
         [](Sketch& s) {
             // Making the segment vertical forces it to move; otherwise its length would be kept
             // without any work. The length to keep is the one at the time of the call, √(100² +
             // 10²).
             GCE_AddUnaryConstraint(s.system, GCE_VERTICAL, s.first);
             return GCE_FixLength(s.system, s.first);
         },
         [](const Sketch& s) { return s.distance(s.a, s.b) - std::hypot(100, 10); }},
        {"point fixed",
         [](Sketch& s) {
             // The vertical constraint again forces a change, and as b is fixed at (100, 10), a
             // has to give way.
             GCE_AddUnaryConstraint(s.system, GCE_VERTICAL, s.first);
             return GCE_FixGeom(s.system, s.b);
         },
         [](const Sketch& s) { return std::hypot(s.at(s.b).x - 100, s.at(s.b).y - 10); }},
    };
    for (const auto& [name, add, error] : cases) {
        Sketch sketch;
        const constraint_item constraint = add(sketch);
        // A refused constraint ends the test here, since the checks below mean nothing without it.
        ASSERT_NE(constraint, GCE_NULL_G) << name;
        EXPECT_EQ(GCE_Evaluate(sketch.system), GCE_RESULT_Ok) << name;
        EXPECT_NEAR(error(sketch), 0, 1e-9) << name;
        EXPECT_TRUE(GCE_IsSatisfied(sketch.system, constraint)) << name;
        // A single constraint, or two independent ones, must not be reported as depending on
        // others.
        EXPECT_TRUE(GCE_CollectLinearDependedConstrains(sketch.system).empty()) << name;
    }
}

TEST(Gce, RefusesConstraintsBetweenWrongItems)
{
    Sketch s;
    // Wrong kinds of item, one circle given twice and a null item are refused when the constraint
    // is added, with GCE_NULL_G and not with a later failure to solve.
    for (const constraint_item constraint :
         {GCE_AddTangent(s.system, {s.first, s.second}), GCE_AddTangent(s.system, {s.circle, s.circle}),
          GCE_AddParallel(s.system, {s.first, s.circle}), GCE_AddDistance2P(s.system, {s.a, s.first}, 1),
          GCE_AddRadiusDimension(s.system, s.first, 1), GCE_AddEqualRadius(s.system, {s.circle, GCE_NULL_G}),
          GCE_FixGeom(s.system, GCE_NULL_G)})
        EXPECT_EQ(constraint, GCE_NULL_G);
}

TEST(Gce, AContradictionLeavesTheGeometry)
{
    Sketch s;
    GCE_AddDistance2P(s.system, {s.a, s.b}, 50);
    // One pair of points can't be 50 and 60 apart. Adding the second distance is accepted, and
    // only evaluating fails.
    const constraint_item second = GCE_AddDistance2P(s.system, {s.a, s.b}, 60);
    EXPECT_EQ(GCE_Evaluate(s.system), GCE_RESULT_Failed);
    // The comparison is exact, because a failed evaluation must leave the coordinates untouched,
    // not merely close. Once the second distance is removed, the same system can be solved again.
    EXPECT_EQ(s.at(s.b).x, 100);
    GCE_RemoveConstraint(s.system, second);
    EXPECT_EQ(GCE_Evaluate(s.system), GCE_RESULT_Ok);
    EXPECT_NEAR(s.distance(s.a, s.b), 50, 1e-9);
}

// A point on an arm of 100 goes to where the arm points to its target.
TEST(Gce, ADraggedPointGoesAsNearAsItCan)
{
    Sketch s;
    GCE_FixGeom(s.system, s.a);
    GCE_AddDistance2P(s.system, {s.a, s.b}, 100);
    // The target is 500 from a, so it can't be reached. The nearest place on the arm is 100 ·
    // (300, 400) / 500 = (60, 80).
    ASSERT_EQ(GCE_MovePoint(s.system, s.b, {300, 400}), GCE_RESULT_Ok);
    EXPECT_NEAR(s.at(s.b).x, 60, 1e-4);
    EXPECT_NEAR(s.at(s.b).y, 80, 1e-4);
    // Nothing constrains d, so it reaches its target exactly, up to rounding.
    ASSERT_EQ(GCE_MovePoint(s.system, s.d, {-300, 40}), GCE_RESULT_Ok);
    EXPECT_NEAR(s.at(s.d).x, -300, 1e-6);
}

// Figures that are known to exist: their measures are taken, the drawing is disturbed, and solving must find a figure
// with all these measures. Some sides are upright, and a circle touches the first two.
TEST(Gce, FindsKnownFiguresAgain)
{
    int lost = 0;
    // The fixed seed repeats the same figures from run to run.
    std::mt19937 random(7);
    const auto draw = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
    for (int round = 0; round < 300; ++round) {
        // The number of corners goes from 3 to 26 and starts over every 24 rounds.
        const int corners = 3 + round % 24;
        std::vector<GCE_point> figure;
        std::vector<bool> isUpright(corners);
        for (int i = 0; i < corners; ++i) {
            // The angle strays by at most 0.3 of a step, so neighbouring corners stay at least 0.4
            // of a step apart and keep their order round the origin.
            const double angle = 2 * pi * (i + draw(-0.3, 0.3)) / corners, radius = draw(60, 100);
            figure.push_back({radius * std::cos(angle), radius * std::sin(angle)});
            // isUpright[i] belongs to the side from corner i - 1 to corner i, which is why corner
            // 0 is left out. Taking over the x of the corner before makes the side upright, and a
            // height of more than 10 keeps it from being too short.
            isUpright[i] = i > 0 && draw(0, 1) < 0.3 && std::abs(figure[i].y - figure[i - 1].y) > 10;
            if (isUpright[i])
                figure[i].x = figure[i - 1].x;
        }
        const std::unique_ptr<GCE_SystemData, decltype(&GCE_RemoveSystem)> owner(GCE_CreateSystem(), GCE_RemoveSystem);
        GCE_system system = owner.get();
        std::vector<geom_item> points, sides;
        // The solver is given corners moved by up to 1 in x and in y, while the measures further
        // down are taken from the undisturbed figure.
        for (const GCE_point& corner : figure)
            points.push_back(GCE_AddPoint(system, {corner.x + draw(-1, 1), corner.y + draw(-1, 1)}));
        for (int i = 0; i < corners; ++i)
            sides.push_back(GCE_AddLineSeg(system, {points[i], points[(i + 1) % corners]}));
        const geom_item circle = GCE_AddCircle(system, {{draw(-20, 20), draw(-20, 20)}, 10});
        // The two calls name side and circle in opposite order, and both orders must be accepted.
        std::vector<constraint_item> constraints{GCE_AddTangent(system, {sides[0], circle}),
                                                 GCE_AddTangent(system, {circle, sides[1]})};
        // Each side gets one measure: its width along x, its angle to the next side, or else its
        // length. A width is used only above 3: the ends move by at most 1 each, so the difference
        // changes by at most 2 and keeps its sign in the drawing. Angles likewise need sides
        // longer than 8 and a turn that is well away from 0 and π.
        for (int i = 0; i < corners; ++i) {
            const int next = (i + 1) % corners;
            const GCE_point &a = figure[i], &b = figure[next], &c = figure[(i + 2) % corners];
            const MbVector way(b.x - a.x, b.y - a.y), onward(c.x - b.x, c.y - b.y);
            // The two products are proportional to the sine and cosine of the turn, so atan2 gives
            // it with its sign, positive to the left.
            const double turn = std::atan2(way | onward, way * onward);
            if (isUpright[i])
                constraints.push_back(GCE_AddUnaryConstraint(system, GCE_VERTICAL, sides[i - 1]));
            // Signs go by the drawing, so only where it shows them clearly.
            if (const double kind = draw(0, 3); kind < 1 && std::abs(way.x) > 3)
                constraints.push_back(GCE_AddDirectedDistance(system, {points[i], points[next]}, std::abs(way.x), 0));
            else if (kind < 2 && way.Length() > 8 && onward.Length() > 8 && std::abs(turn) > 0.6 &&
                     std::abs(turn) < pi - 0.6)
                constraints.push_back(GCE_AddAngle(system, {sides[i], sides[next]}, turn));
            else
                constraints.push_back(GCE_AddDistance2P(system, {points[i], points[next]}, way.Length()));
        }
        // A result of Ok isn't enough: each constraint is also asked whether it holds.
        const bool isFound = GCE_Evaluate(system) == GCE_RESULT_Ok &&
                             std::all_of(constraints.begin(), constraints.end(), [&](constraint_item constraint) {
                                 return GCE_IsSatisfied(system, constraint);
                             });
        lost += !isFound;
    }
    EXPECT_LE(lost, 1); // where a side that nothing holds shrinks away
}
