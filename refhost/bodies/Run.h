#pragma once

#include "aecmath/SidesChain.h"
#include "kernel/RefItem.h"

#include <functional>
#include <span>
#include <vector>

class MbSolid;

namespace refhost {

// A line across a stair or a ramp, in plan.
struct CrossLine
{
    double way; // along the centre line
    MbCartPoint left, right;
    int stepBefore = 0, stepAfter = 0; // how many risers lie behind one who comes to the line, and who has passed it
};

// From the start to the end, one for each riser and so many more that arcs look round. Turns go round their inner
// corners. None for a run that is too wide for its turns.
std::vector<CrossLine> makeCrossLines(const aecmath::CElement2D& baseline,
                                      const aecmath::LinePositionInObject& position,
                                      std::span<const double> risers = {});

// The body that such a run covers between two heights, which may jump at risers.
using HeightAt = std::function<double(double way, int step)>;
SPtr<MbSolid> makeRunBody(std::span<const CrossLine> lines, const HeightAt& bottom, const HeightAt& top);

} // namespace refhost
