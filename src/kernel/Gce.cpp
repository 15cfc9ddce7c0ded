/*
 * Keeps a sketch as a flat list of unknown numbers and turns geometric constraints on it into
 * equations for the solver. Items hold places in that list, so figures that share a point or a
 * centre share its unknowns and need no equation to stay together. Adding a constraint only stores
 * its equations under a new number; GCE_Evaluate and GCE_MovePoint gather them and then call the
 * solver. Where a constraint can be met in several ways, the present position decides when it is
 * added, so the sketch should be near its intended shape by then.
 */
#include "kernel/Gce.h"

#include "kernel/Math.h"
#include "kernel/SketchSolver.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <numbers>
#include <set>

using namespace sketch;

namespace {

// A point has only `from`. A segment runs from point to point, an arc as well, but it has a centre and a radius
// besides, and a circle has nothing else.
struct Item
{
    // Places in Problem::unknowns, not numbers of items; a point's y stands right after its x. -1
    // means that the item has no such part.
    int from = -1, to = -1;
    int centre = -1, radius = -1;
    // The number of the centre's own point item, which callers can constrain like any other point.
    geom_item centreItem = GCE_NULL_G;
    // Holds the ends of an arc on its circle and goes when the arc is removed.
    constraint_item ownConstraint = GCE_NULL_G;

    // A circle has no `from` and an arc has a `to`, so neither passes for a point. An emptied item
    // is of no kind at all.
    bool isPoint() const { return from >= 0 && to < 0; }
    bool isSegment() const { return to >= 0 && radius < 0; }
    bool isRound() const { return radius >= 0; }
    Direction getDirection() const { return {from, to}; }
};

} // namespace

struct GCE_SystemData
{
    Problem problem; // its equations are put together from the constraints when they are needed
    std::vector<Item> items;
    std::map<constraint_item, std::vector<Equation>> constraints; // in the order in which they were made
    // Grows with each constraint and never goes back, so a number isn't given out twice. The order
    // of the map and the reuse of `reduced` both rest on this.
    constraint_item nextConstraint = 0;

    // What was found when dependent constraints were last asked for. It holds as long as the unknowns stay, for all
    // constraints up to the first that has gone.
    struct
    {
        // The values for which `equations` was reduced; a change in any of them makes the rest
        // worthless.
        std::vector<double> unknowns;
        std::vector<constraint_item> constraints;
        // The equations of all listed constraints one after another, without marks between them;
        // the lengths come from GCE_SystemData::constraints.
        std::vector<ReducedEquation> equations;
    } reduced;

    // `ease` has one entry for each unknown at the same place, so the two must grow together.
    int addUnknown(double value)
    {
        problem.unknowns.push_back(value);
        problem.ease.push_back(c_moves);
        return int(problem.unknowns.size()) - 1;
    }

    geom_item addItem(const Item& item)
    {
        items.push_back(item);
        return items.size() - 1;
    }

    constraint_item addConstraint(std::vector<Equation> equations)
    {
        constraints.emplace(nextConstraint, std::move(equations));
        return nextConstraint++;
    }

    // A middle holds nothing back.
    void letFollow(const Item& point)
    {
        for (const int axis : {0, 1})
            problem.ease[point.from + axis] = c_follows;
    }

    // Null for a number out of range as well as for an item of another kind, which lets callers
    // test both at once. The pointer holds until the next item is added.
    const Item* find(geom_item item, bool (Item::*isOfKind)() const) const
    {
        return item < items.size() && (items[item].*isOfKind)() ? &items[item] : nullptr;
    }

    // Both items when they are of one kind.
    std::pair<const Item*, const Item*> find(const GCE_pair& pair, bool (Item::*isOfKind)() const) const
    {
        // Either both are set or both are null, so callers need to test only one of them.
        const Item *first = find(pair.first, isOfKind), *second = find(pair.second, isOfKind);
        return first && second ? std::pair(first, second) : std::pair<const Item*, const Item*>();
    }

    GCE_point getPoint(int place) const { return {problem.unknowns[place], problem.unknowns[place + 1]}; }

    double getLength(const Direction& direction) const
    {
        const GCE_point from = getPoint(direction.from), to = getPoint(direction.to);
        return std::hypot(to.x - from.x, to.y - from.y);
    }

    // The list mustn't be empty. Of equal errors the first wins, and the result refers into the
    // list passed in.
    const Equation& getLeastError(const std::vector<Equation>& equations) const
    {
        return *std::min_element(equations.begin(), equations.end(), [&](const Equation& a, const Equation& b) {
            return std::abs(getError(a, problem.unknowns)) < std::abs(getError(b, problem.unknowns));
        });
    }

    void collectEquations()
    {
        // Built anew each time, so that adding or removing a constraint needs no upkeep of the
        // problem.
        problem.equations.clear();
        for (const auto& [id, equations] : constraints)
            problem.equations.insert(problem.equations.end(), equations.begin(), equations.end());
        // The ends of segments and arcs; the set drops points shared by neighbours and gives a
        // fixed order.
        std::set<int> corners;
        for (const Item& item : items)
            if (item.to >= 0)
                corners.insert({item.from, item.to});
        problem.corners.assign(corners.begin(), corners.end());
    }
};

namespace {

// How far the second point lies from the first along a direction.
SumEquation makeStep(int from, int to, double direction, double value)
{
    // For a quarter turn the cosine comes out as about 6e-17 instead of 0. Taken as 0, it leaves x
    // out of the equation altogether.
    const double x = std::abs(std::cos(direction)) < 1e-15 ? 0 : std::cos(direction), y = std::sin(direction);
    SumEquation equation{{}, {}, value};
    // The terms add up to x * (to.x - from.x) + y * (to.y - from.y), the step measured along the
    // direction.
    for (const auto& [unknown, factor] : {std::pair(0, x), std::pair(1, y)})
        if (factor != 0)
            equation.terms.insert(equation.terms.end(), {{to + unknown, factor}, {from + unknown, -factor}});
    return equation;
}

SumEquation makeValue(int unknown, double value)
{
    return {{}, {{unknown, 1}}, value};
}

// The distance from the centre to the point, less the radius, is to be 0. The radius is an unknown
// here, so the circle may grow to reach the point.
SumEquation makeOnCircle(const Item& circle, int point)
{
    return {{{{circle.centre, point}, 1}}, {{circle.radius, -1}}, 0};
}

// Two places for each point the item has and one for a radius: 2 for a point, 4 for a segment, 3
// for a circle, 7 for an arc.
std::vector<int> getUnknowns(const Item& item)
{
    std::vector<int> unknowns;
    for (const int point : {item.from, item.to, item.centre})
        if (point >= 0)
            unknowns.insert(unknowns.end(), {point, point + 1});
    if (item.radius >= 0)
        unknowns.push_back(item.radius);
    return unknowns;
}

} // namespace

GCE_system GCE_CreateSystem()
{
    return new GCE_SystemData;
}

void GCE_RemoveSystem(GCE_system system)
{
    delete system;
}

geom_item GCE_AddPoint(GCE_system system, const GCE_point& point)
{
    // The y has to be added right after the x, since the rest of the code finds it at place + 1.
    const int place = system->addUnknown(point.x);
    system->addUnknown(point.y);
    return system->addItem({.from = place});
}

geom_item GCE_AddLineSeg(GCE_system system, const GCE_pair& ends)
{
    // The segment takes over the places of its end points and adds no unknowns, so it moves with
    // them.
    const auto [from, to] = system->find(ends, &Item::isPoint);
    return from ? system->addItem({.from = from->from, .to = to->from}) : GCE_NULL_G;
}

geom_item GCE_AddCircle(GCE_system system, const GCE_circle& circle)
{
    // The centre becomes a point item of its own, so a circle takes up two numbers, the centre's
    // first.
    const geom_item centre = GCE_AddPoint(system, circle.centre);
    const int radius = system->addUnknown(circle.radius);
    system->problem.radii.push_back(radius);
    return system->addItem({.centre = system->items[centre].from, .radius = radius, .centreItem = centre});
}

geom_item GCE_AddBoundedCurve(GCE_system system, geom_item circle, const GCE_pair& ends)
{
    const Item* whole = system->find(circle, &Item::isRound);
    const auto [from, to] = system->find(ends, &Item::isPoint);
    if (!whole || !from)
        return GCE_NULL_G;
    system->problem.ease[whole->radius] = c_holdsBack; // what is rounded grows without its rounding
    // The arc keeps the centre and radius of its circle: a change of radius is one for both.
    // Copying the item also lets GCE_CentreOf work for the arc.
    Item arc = *whole;
    arc.from = from->from;
    arc.to = to->from;
    arc.ownConstraint = system->addConstraint({makeOnCircle(arc, arc.from), makeOnCircle(arc, arc.to)});
    return system->addItem(arc);
}

void GCE_RemoveGeom(GCE_system system, geom_item item)
{
    if (item >= system->items.size())
        return;
    // Points, segments and circles have no constraint of their own, and erasing a number that
    // isn't in the map does nothing.
    GCE_RemoveConstraint(system, system->items[item].ownConstraint);
    // The place is emptied rather than erased, because the numbers of later items are their
    // positions. The unknowns stay too, so a segment still has its coordinates after its end point
    // is removed.
    system->items[item] = {};
}

geom_item GCE_CentreOf(GCE_system system, geom_item curve)
{
    const Item* round = system->find(curve, &Item::isRound);
    return round ? round->centreItem : GCE_NULL_G;
}

GCE_point GCE_GetPointXY(GCE_system system, geom_item point)
{
    // For a segment or an arc this is the start. A number out of range throws.
    return system->getPoint(system->items.at(point).from);
}

double GCE_GetRadius(GCE_system system, geom_item curve)
{
    // The curve must be a circle or an arc; an arc gives the radius of its circle.
    return system->problem.unknowns[system->items.at(curve).radius];
}

constraint_item GCE_AddDistance2P(GCE_system system, const GCE_pair& points, double value)
{
    const auto [a, b] = system->find(points, &Item::isPoint);
    // A distance between two points has no sign, so that of the value is dropped.
    return a ? system->addConstraint({SumEquation{{{{a->from, b->from}, 1}}, {}, std::abs(value)}}) : GCE_NULL_G;
}

constraint_item GCE_AddDirectedDistance(GCE_system system, const GCE_pair& points, double value, double direction)
{
    const auto [a, b] = system->find(points, &Item::isPoint);
    if (!a)
        return GCE_NULL_G;
    SumEquation equation = makeStep(a->from, b->from, direction, 0);
    // With a value of 0 the error is the present step itself. Points at x = 10 and x = 4 measured
    // along x give -6, so a value of 8 becomes -8 and the second point stays on its side. A
    // negative value sends it across.
    const bool isBehind = getError(equation, system->problem.unknowns) < -Math::LengthEps;
    equation.value = isBehind ? -value : value;
    return system->addConstraint({equation});
}

constraint_item GCE_AddAlignPoints(GCE_system system, const GCE_pair& points, double direction)
{
    const auto [a, b] = system->find(points, &Item::isPoint);
    // The step across the direction is to be 0; for direction 0 that leaves equal y and free x.
    return a ? system->addConstraint({makeStep(a->from, b->from, direction + std::numbers::pi / 2, 0)}) : GCE_NULL_G;
}

constraint_item GCE_AddMiddlePoint(GCE_system system, geom_item start, geom_item end, geom_item middle)
{
    const auto [a, b] = system->find({start, end}, &Item::isPoint);
    const Item* m = system->find(middle, &Item::isPoint);
    if (!a || !m)
        return GCE_NULL_G;
    system->letFollow(*m);
    std::vector<Equation> equations;
    // For each axis, middle - start / 2 - end / 2 = 0: ends at 2 and 10 put the middle at 6.
    for (const int axis : {0, 1})
        equations.push_back(SumEquation{{}, {{m->from + axis, 1}, {a->from + axis, -0.5}, {b->from + axis, -0.5}}, 0});
    return system->addConstraint(std::move(equations));
}

constraint_item GCE_AddEqualDistance(GCE_system system, const GCE_pair& ends, geom_item middle)
{
    const auto [a, b] = system->find(ends, &Item::isPoint);
    const Item* m = system->find(middle, &Item::isPoint);
    if (!a || !m)
        return GCE_NULL_G;
    system->letFollow(*m);
    // One equation for two coordinates: the point may still slide along the line that halves the
    // ends at right angles.
    return system->addConstraint({SumEquation{{{{a->from, m->from}, 1}, {{b->from, m->from}, -1}}, {}, 0}});
}

constraint_item GCE_AddCoincidence(GCE_system system, geom_item curve, geom_item point)
{
    const Item *round = system->find(curve, &Item::isRound), *line = system->find(curve, &Item::isSegment),
               *p = system->find(point, &Item::isPoint);
    // For an arc this is its full circle; the point may lie outside the arc's ends.
    if (p && round)
        return system->addConstraint({makeOnCircle(*round, p->from)});
    // The way from the segment's start to the point has to run along the segment. A half turn
    // counts as no turn, so the point may lie beyond either end.
    if (p && line)
        return system->addConstraint({TurnEquation{line->getDirection(), {line->from, p->from}, 0, std::numbers::pi}});
    return GCE_NULL_G;
}

constraint_item GCE_AddPointOnPercent(GCE_system system, geom_item circle, geom_item point, double part)
{
    const Item *round = system->find(circle, &Item::isRound), *p = system->find(point, &Item::isPoint);
    if (!round || !p)
        return GCE_NULL_G;
    // `part` is a share of the full turn, not a number out of a hundred: 0.25 puts the point one
    // radius from the centre along y.
    const double angle = 2 * std::numbers::pi * part;
    const auto onAxis = [&](int axis, double factor) {
        // Tied to the centre and the radius by plain factors, the point follows when the circle
        // moves or grows.
        return SumEquation{{}, {{p->from + axis, 1}, {round->centre + axis, -1}, {round->radius, -factor}}, 0};
    };
    return system->addConstraint({onAxis(0, std::cos(angle)), onAxis(1, std::sin(angle))});
}

constraint_item GCE_AddUnaryConstraint(GCE_system system, constraint_type type, geom_item segment)
{
    const Item* line = system->find(segment, &Item::isSegment);
    if (!line)
        return GCE_NULL_G;
    // A horizontal segment has equal y at both ends; every other type is taken as vertical and
    // gets equal x.
    const int axis = type == GCE_HORIZONTAL ? 1 : 0;
    return system->addConstraint({SumEquation{{}, {{line->to + axis, 1}, {line->from + axis, -1}}, 0}});
}

constraint_item GCE_AddParallel(GCE_system system, const GCE_pair& segments)
{
    const auto [a, b] = system->find(segments, &Item::isSegment);
    // The turn is counted in half turns, so segments that point opposite ways are parallel too.
    return a ? system->addConstraint({TurnEquation{a->getDirection(), b->getDirection(), 0, std::numbers::pi}})
             : GCE_NULL_G;
}

constraint_item GCE_AddPerpendicular(GCE_system system, const GCE_pair& segments)
{
    const auto [a, b] = system->find(segments, &Item::isSegment);
    return a ? system->addConstraint(
                   {TurnEquation{a->getDirection(), b->getDirection(), std::numbers::pi / 2, std::numbers::pi}})
             : GCE_NULL_G;
}

constraint_item GCE_AddAngle(GCE_system system, const GCE_pair& segments, double angle)
{
    const auto [a, b] = system->find(segments, &Item::isSegment);
    if (!a)
        return GCE_NULL_G;
    // Counted in full turns, unlike parallel and perpendicular, so the directions in which the
    // segments were drawn matter.
    TurnEquation equation{a->getDirection(), b->getDirection(), 0, 2 * std::numbers::pi};
    // Brings the angle into 0 to pi: 270 degrees becomes -90 and then 90. The sign then comes from
    // the present turn, so that the second segment doesn't flip to the other side of the first.
    const double between = std::abs(std::remainder(angle, 2 * std::numbers::pi));
    equation.angle = getError(equation, system->problem.unknowns) < 0 ? -between : between;
    return system->addConstraint({equation});
}

constraint_item GCE_AddEqualLength(GCE_system system, const GCE_pair& segments)
{
    const auto [a, b] = system->find(segments, &Item::isSegment);
    return a ? system->addConstraint({SumEquation{{{a->getDirection(), 1}, {b->getDirection(), -1}}, {}, 0}})
             : GCE_NULL_G;
}

constraint_item GCE_AddEqualRadius(GCE_system system, const GCE_pair& curves)
{
    const auto [a, b] = system->find(curves, &Item::isRound);
    return a ? system->addConstraint({SumEquation{{}, {{a->radius, 1}, {b->radius, -1}}, 0}}) : GCE_NULL_G;
}

constraint_item GCE_AddRadiusDimension(GCE_system system, geom_item curve, double value)
{
    const Item* round = system->find(curve, &Item::isRound);
    return round ? system->addConstraint({makeValue(round->radius, value)}) : GCE_NULL_G;
}

constraint_item GCE_AddDiameter(GCE_system system, geom_item curve, double value)
{
    return GCE_AddRadiusDimension(system, curve, value / 2);
}

constraint_item GCE_AddTangent(GCE_system system, const GCE_pair& curves)
{
    if (std::max(curves.first, curves.second) >= system->items.size() || curves.first == curves.second)
        return GCE_NULL_G;
    // From here `a` is the round curve and `b` a segment or another round one; points and emptied
    // items are refused.
    const Item *a = &system->items[curves.first], *b = &system->items[curves.second];
    if (!a->isRound())
        std::swap(a, b);
    if (!a->isRound() || b->isPoint() || (!b->isRound() && !b->isSegment()))
        return GCE_NULL_G;

    std::vector<Equation> ways;
    // At a shared end, being tangent is a matter of direction: the radii to that end lie in one
    // line, or the radius stands square to the segment. The test for -1 keeps two full circles
    // from seeming to share an end.
    for (const int end : {a->from, a->to})
        if (end >= 0 && (end == b->from || end == b->to))
            ways.push_back(
                b->isRound()
                    ? TurnEquation{{a->centre, end}, {b->centre, end}, 0, std::numbers::pi}
                    : TurnEquation{{a->centre, end}, b->getDirection(), std::numbers::pi / 2, std::numbers::pi});
    // The distance of the centres equals the sum of the radii when the curves touch from outside,
    // or one radius less the other when one lies within the other. For radii 5 and 3 and a
    // distance of 7.5 the errors are -0.5, 5.5 and 9.5, so they touch from outside.
    if (ways.empty() && b->isRound())
        for (const auto& [first, second] : {std::pair(-1, -1), std::pair(-1, 1), std::pair(1, -1)})
            ways.push_back(SumEquation{
                {{{a->centre, b->centre}, 1}}, {{a->radius, double(first)}, {b->radius, double(second)}}, 0});
    // A segment may touch on either side of the centre.
    if (ways.empty())
        for (const int side : {1, -1})
            ways.push_back(TouchEquation{b->getDirection(), a->centre, a->radius, side});
    // The candidates are of one kind by now, so their errors can be compared. The choice is stored
    // and isn't made again when the sketch moves.
    return system->addConstraint({system->getLeastError(ways)});
}

constraint_item GCE_FixGeom(GCE_system system, geom_item item)
{
    if (item >= system->items.size())
        return GCE_NULL_G;
    std::vector<Equation> equations;
    // Holds the present values by one equation for each unknown. Unlike GCE_FreezeGeom, this can
    // be undone by removing the constraint.
    for (const int unknown : getUnknowns(system->items[item]))
        equations.push_back(makeValue(unknown, system->problem.unknowns[unknown]));
    return system->addConstraint(std::move(equations));
}

constraint_item GCE_FixLength(GCE_system system, geom_item segment)
{
    const Item* line = system->find(segment, &Item::isSegment);
    if (!line)
        return GCE_NULL_G;
    // The length is measured now and kept as a number; the segment may still move and turn.
    return system->addConstraint(
        {SumEquation{{{line->getDirection(), 1}}, {}, system->getLength(line->getDirection())}});
}

void GCE_RemoveConstraint(GCE_system system, constraint_item constraint)
{
    system->constraints.erase(constraint);
}

void GCE_FreezeGeom(GCE_system system, geom_item item)
{
    // Marks the unknowns themselves and adds no equation, so there is no constraint number to
    // remove later.
    for (const int unknown : getUnknowns(system->items.at(item)))
        system->problem.ease[unknown] = c_stays;
}

GCE_result GCE_Evaluate(GCE_system system)
{
    system->collectEquations();
    return solve(system->problem) ? GCE_RESULT_Ok : GCE_RESULT_Failed;
}

GCE_result GCE_MovePoint(GCE_system system, geom_item point, const GCE_point& target)
{
    const Item* p = system->find(point, &Item::isPoint);
    // The equations must be gathered before the solver is called, or it would work with those of
    // an earlier call.
    system->collectEquations();
    return p && movePoint(system->problem, p->from, target.x, target.y) ? GCE_RESULT_Ok : GCE_RESULT_Failed;
}

bool GCE_IsSatisfied(GCE_system system, constraint_item constraint)
{
    const auto found = system->constraints.find(constraint);
    // A number that isn't in the map counts as not satisfied; otherwise each equation of the
    // constraint must hold.
    return found != system->constraints.end() &&
           std::all_of(found->second.begin(), found->second.end(), [&](const Equation& equation) {
               return std::abs(getError(equation, system->problem.unknowns)) <= Math::LengthEps;
           });
}

std::vector<constraint_item> GCE_CollectLinearDependedConstrains(GCE_system system)
{
    auto& [unknowns, constraints, equations] = system->reduced;
    // The reduction depends on the values of the unknowns, so none of it can be kept once they
    // have changed.
    if (unknowns != system->problem.unknowns) {
        unknowns = system->problem.unknowns;
        constraints.clear();
    }
    std::vector<constraint_item> dependent;
    std::size_t place = 0, equation = 0;
    for (const auto& [id, ownEquations] : system->constraints) {
        // Up to here the kept constraints match the present ones. The first difference drops
        // everything behind it, since each equation was reduced by those before it. With 1, 2, 3,
        // 4 kept and 2 removed, the work for 1 stays and that for 3 and 4 is done again.
        if (place == constraints.size() || constraints[place] != id) {
            constraints.resize(place);
            constraints.push_back(id);
            equations.resize(equation);
            // Reduced against all equations before it, including earlier ones of the same
            // constraint; of two that say the same, the later is therefore the dependent one.
            for (const Equation& own : ownEquations)
                equations.push_back(reduce(own, equations, unknowns));
        }
        ++place;
        // Taken after the equations were added, since growing the vector would make it invalid.
        const auto first = equations.begin() + equation;
        equation += ownEquations.size();
        // A constraint counts as dependent when none of its equations adds anything; one that does
        // is enough to keep it off the list.
        if (std::all_of(first, equations.begin() + equation, std::mem_fn(&ReducedEquation::isDependent)))
            dependent.push_back(id);
    }
    return dependent;
}
