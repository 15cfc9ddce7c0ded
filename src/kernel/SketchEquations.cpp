/*
 * Works out how far each kind of sketch equation is from true and, on request, how that error
 * changes with each unknown. The public getError hands the equation to the overload for its kind,
 * and these share getRay for the direction and length between two points. Slopes are only
 * appended, so a caller that reuses a gradient must clear it, and must add up entries for the same
 * unknown.
 */
#include "kernel/SketchEquations.h"

#include "kernel/Point.h"

namespace sketch {

namespace {

struct Ray
{
    MbVector unit;
    double length;
};

// Points that lie on each other may part in any direction.
Ray getRay(const Direction& direction, std::span<const double> x)
{
    const MbVector way(x[direction.to] - x[direction.from], x[direction.to + 1] - x[direction.from + 1]);
    const double length = way.Length();
    // The made-up unit vector avoids a division by 0 and still gives coinciding points a slope
    // along which they can part.
    return length > 0 ? Ray{way * (1 / length), length} : Ray{MbVector(1, 0), 0};
}

// What moving one end of a direction by a vector adds, and the other end takes away.
void addEnds(Gradient& gradient, const Direction& direction, const MbVector& way)
{
    gradient.insert(
        gradient.end(),
        {{direction.to, way.x}, {direction.to + 1, way.y}, {direction.from, -way.x}, {direction.from + 1, -way.y}});
}

double getError(const SumEquation& equation, std::span<const double> x, Gradient* gradient)
{
    // Points (0, 0) and (3, 4) with factor 1 and value 4 give an error of 1, and slopes of 0.6 and
    // 0.8 at the far end.
    double sum = -equation.value;
    for (const auto& [direction, factor] : equation.distances) {
        const Ray ray = getRay(direction, x);
        sum += factor * ray.length;
        if (gradient)
            addEnds(*gradient, direction, ray.unit * factor);
    }
    for (const auto& [unknown, factor] : equation.terms) {
        sum += factor * x[unknown];
        if (gradient)
            gradient->emplace_back(unknown, factor);
    }
    return sum;
}

double getError(const TurnEquation& equation, std::span<const double> x, Gradient* gradient)
{
    const Ray first = getRay(equation.first, x), second = getRay(equation.second, x);
    const auto turn = [&](const Direction& direction, const Ray& ray, double factor) {
        // Moving an end sideways turns the direction by that move over the length; the lower bound
        // keeps the slope finite for coinciding points.
        const double length = std::max(ray.length, 1e-9);
        addEnds(*gradient, direction, MbVector(-ray.unit.y, ray.unit.x) * (factor / length));
    };
    if (gradient) {
        turn(equation.first, first, -1);
        turn(equation.second, second, 1);
    }
    const double angle = std::atan2(first.unit | second.unit, first.unit * second.unit);
    // Brings the error to within half a period of 0. With a period of a full turn, -179 degrees
    // against a wanted 179 is off by 2, not -358.
    return std::remainder(angle - equation.angle, equation.period);
}

double getError(const TouchEquation& equation, std::span<const double> x, Gradient* gradient)
{
    const Ray line = getRay(equation.line, x);
    const MbVector left(-line.unit.y * equation.side, line.unit.x * equation.side);
    const MbVector toCentre(x[equation.centre] - x[equation.line.from],
                            x[equation.centre + 1] - x[equation.line.from + 1]);
    if (gradient) {
        // The line's ends share the sideways move by this fraction. On a line from (0, 0) to (10,
        // 0), a centre at (4, 3) gives 0.4, so the start has the slope -0.6 across the line and
        // the end -0.4.
        const double foot =
            toCentre * line.unit / std::max(line.length, 1e-9); // 0 at the start of the line, 1 at its end
        gradient->insert(gradient->end(), {{equation.centre, left.x},
                                           {equation.centre + 1, left.y},
                                           {equation.line.from, (foot - 1) * left.x},
                                           {equation.line.from + 1, (foot - 1) * left.y},
                                           {equation.line.to, -foot * left.x},
                                           {equation.line.to + 1, -foot * left.y},
                                           {equation.radius, -1}});
    }
    // The distance has a sign: a centre on the wrong side counts as negative and is pushed across
    // the line.
    return toCentre * left - x[equation.radius];
}

} // namespace

double getError(const Equation& equation, std::span<const double> unknowns, Gradient* gradient)
{
    // A new kind of equation needs an overload of its own above; without one it would convert back
    // to Equation and this call would repeat without end.
    return std::visit([&](const auto& one) { return getError(one, unknowns, gradient); }, equation);
}

} // namespace sketch
