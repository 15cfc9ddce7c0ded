#pragma once

#include <span>
#include <utility>
#include <variant>
#include <vector>

// What ties the points and radii of a sketch together. The unknowns are one list of numbers; a point is named by the
// place of its x, and its y follows.
namespace sketch {

struct Direction
{
    int from, to; // points
};

// Distances between points and single unknowns, each with a factor, add up to a value.
struct SumEquation
{
    std::vector<std::pair<Direction, double>> distances;
    std::vector<std::pair<int, double>> terms;
    double value = 0;
};

// The second direction is the first one, turned by an angle. With a period of pi, either way round.
struct TurnEquation
{
    Direction first, second;
    double angle;
    double period;
};

// A circle touches the line through two points, on its left side for 1 and on its right for -1.
struct TouchEquation
{
    Direction line;
    int centre, radius;
    int side;
};

using Equation = std::variant<SumEquation, TurnEquation, TouchEquation>;
using Gradient = std::vector<std::pair<int, double>>; // an unknown may stand in it more than once

// How far the equation is from true, in mm or radians. Adds the derivatives to the gradient, when there is one.
double getError(const Equation& equation, std::span<const double> unknowns, Gradient* gradient = nullptr);

} // namespace sketch
