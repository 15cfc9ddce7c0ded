#pragma once

#include "kernel/Curve.h"
#include "kernel/Rect.h"

#include <vector>

namespace aecmath {
class CSidesChain;
}

namespace aec {

namespace drawing {
class CStairway;
}

// The extents of a stairway in plan, seen through a matrix from the level's coordinates.
struct StairwayGabarit
{
    MbRect outline; // of its flights
    MbRect full;    // with the turns between flights that aren't joined
};
StairwayGabarit calculateStairwayGabarit(const drawing::CStairway& stairway, const MbMatrix& matrix);

// The centre line of a linked chain as people walk it: round the inner corners in arcs of half the width, or in one
// smooth curve where arcs overlap.
struct RoundedCenterline
{
    std::vector<SPtr<MbCurve>> pieces; // of the flights' centre lines, between the turns
    std::vector<SPtr<MbCurve>> linkedTurns;
    std::vector<SPtr<MbCurve>> unlinkedTurns; // between flights that the chain didn't join
};
RoundedCenterline createRoundedCenterline(const aecmath::CSidesChain& chain, double width);

} // namespace aec
