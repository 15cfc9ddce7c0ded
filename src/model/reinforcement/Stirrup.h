#pragma once

#include "model/reinforcement/RebarBaselineData.h"

namespace aec {

// A closed stirrup round a rectangle of longitudinal bars, with a hook at either end about the lower right corner. The
// sides are those of the inner face of the stirrup, in the XY plane of the placement.
struct Stirrup
{
    double xMin, xMax, yMin, yMax;
    double bottomBendRadius, topBendRadius; // of the bars in the corners
    double barRadius;                       // of the stirrup itself
    MbPlacement3D placement;
};

// In one plane, the hooks on top of each other. Empty for a rectangle that has no room for the corners.
CRebarBaselineData makeStirrupBaseline(const Stirrup& stirrup);

// As it is really bent: the second half lies a bar's thickness higher, so that the hooks lie side by side.
CRebarBaselineData makeJoggledStirrupBaseline(const Stirrup& stirrup);

} // namespace aec
