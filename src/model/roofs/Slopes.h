#pragma once

#include "kernel/Curve.h"

#include <cstddef>
#include <optional>
#include <vector>

class MbContour;

namespace aec::drawing {

// How a roof rises from one edge of its outline. Angle and elevation are both there, or both absent.
struct SlopeInfo
{
    std::optional<double> oAngle = 30; // degrees from the horizontal; none for a gable, over which no face rises
    double overhang = 0;               // how far the roof reaches beyond the edge, in plan
    std::optional<double> oElevationRelativeToLevel = 0; // of the edge

    bool isGable() const { return !oAngle; }

    friend bool operator==(const SlopeInfo& a, const SlopeInfo& b);
};

// An edge of a roof's outline with its slope, and its number in the outline.
struct Slope : SlopeInfo
{
    SPtr<MbCurve> curve;
    std::size_t index = 0;

    Slope(const SlopeInfo& info, SPtr<MbCurve> edge, std::size_t number)
        : SlopeInfo(info), curve(std::move(edge)), index(number)
    {}
};

// In radians; a gable stands upright.
double getSlopeAngle(const SlopeInfo& slope);

bool isFlatRoof(const std::vector<Slope>& slopes); // no edge rises

// The edge with this number. Throws InvalidArgException when there is none.
const Slope& findSlope(const std::vector<Slope>& slopes, std::size_t index);

SPtr<MbContour> joinEdges(const std::vector<Slope>& slopes); // the outline, made of their own curves

// The height of a roof slab whose thickness is measured square to its flattest slope.
double getVerticalThickness(const std::vector<Slope>& slopes, double thickness);

// The edges of an outline as roofs are calculated from them: counter-clockwise, numbered from 0, arcs replaced by
// straight edges that touch them from outside, rounded corners put back where they were drawn. Behind this, edges are
// parallel (MbVector::Colinear) or were meant to turn. Throws MathException for other curves.
std::vector<Slope> prepareSlopes(std::vector<Slope> slopes);

} // namespace aec::drawing
