#pragma once

#include "model/core/PlacementBasedShape.h"

namespace aec {

// How the body of a style stands at a terminal: one point of its outline in plan, or its own origin, lies at an offset
// from the placement.
struct TerminalAnchor
{
    int anchor;     // the code of getAnchorPoint
    double offsetX; // in the frame of the placement, in mm
    double offsetY;
    double rotation = 0; // of that frame about its Z axis, in degrees
};

// From the coordinates of the style's body into those of the terminal's level.
MbMatrix3D makeTerminalMatrix(const CPlacementBasedShape& terminal, const TerminalAnchor& anchor);

} // namespace aec
