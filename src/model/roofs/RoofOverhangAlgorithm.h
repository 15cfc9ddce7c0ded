#pragma once

#include "model/roofs/Slopes.h"

class MbContour;

namespace aec::drawing {

// Moves the edges of a prepared outline and joins them again. Where two neighbours run along one line and move by
// different distances, an edge between them closes the gap. All throw MathException when that leaves no sound outline.

// The outline with the overhangs of its gables only. The others are still to come: they are eaves, and lie lower.
std::vector<Slope> applyGableOverhangs(const std::vector<Slope>& slopes);

// The outline with all overhangs.
SPtr<MbContour> buildOverhangContour(const std::vector<Slope>& slopes);

// The outline for a slab that is equally thick square to each of its slopes. Its steeper slopes are higher than the
// flattest, so their eaves move inwards until the upper sides meet as they do over a slab of one height.
std::vector<Slope> alignSlopeThickness(const std::vector<Slope>& slopes, double thickness);

} // namespace aec::drawing
