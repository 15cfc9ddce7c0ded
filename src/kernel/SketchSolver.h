#pragma once

#include "kernel/SketchEquations.h"

#include <cstddef>
#include <span>

namespace sketch {

// How willingly an unknown changes.
constexpr double c_stays = 0, c_holdsBack = 0.0001, c_moves = 1, c_follows = 1000;

// The unknowns of a sketch and what must hold for them, in the order in which it was asked for.
struct Problem
{
    std::vector<double> unknowns;
    std::vector<int> radii;   // unknowns that must stay above 0
    std::vector<double> ease; // one of the above for each unknown
    std::vector<int> corners; // points that go with those near them when they can, so that what is thin stays thin
    std::vector<Equation> equations;
};

// Changes the unknowns as little as it can until all equations hold, to 1e-9 of the sketch's size. Equations that
// follow from others do no harm. False when they can't all hold; the unknowns are then as they were.
bool solve(Problem& problem);

// Brings a point as near to a place as the equations allow, moving the others only where they must. False as above.
bool movePoint(Problem& problem, int point, double x, double y);

// The slopes of an equation, as the sketch stands, without what the equations before it say.
struct ReducedEquation
{
    int pivot = -1;  // the unknown with the steepest slope, -1 when the equation follows from those before it
    Gradient slopes; // 1 at the pivot

    bool isDependent() const { return pivot < 0; }
};
ReducedEquation reduce(const Equation& equation, std::span<const ReducedEquation> before,
                       const std::vector<double>& unknowns);

} // namespace sketch
