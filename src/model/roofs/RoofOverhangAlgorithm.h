#pragma once

#include "model/roofs/Slopes.h"

class MbContour;

namespace aec::drawing {

// Moves the edges of a prepared outline outwards by their overhangs and joins them again. Where two neighbours run
// along one line and move by different distances, an edge between them closes the gap. Both throw MathException when
// the overhangs leave no sound outline.

// The outline with the overhangs of its gables only. The others are still to come: they are eaves, and lie lower.
std::vector<Slope> applyGableOverhangs(const std::vector<Slope>& slopes);

// The outline with all overhangs.
SPtr<MbContour> buildOverhangContour(const std::vector<Slope>& slopes);

} // namespace aec::drawing
