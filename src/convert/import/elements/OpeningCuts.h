#pragma once

#include "kernel/Region.h"

#include <cstdint>
#include <span>

namespace aec {

class IObjectProvider;

namespace drawing {
class CHole;
}

// A wall in the model that an opening of the file cuts.
struct CutWall
{
    std::uint32_t id;
    SPtr<MbRegion> plan;
    SPtr<MbRegion> opening{}; // in plan, where the file gives each wall an opening of its own
};

// Whether an opening that is coupled with its only wall takes the same out of it as the file's, which covers the given
// part of the level.
bool cutsTheSame(const drawing::CHole& laid, const IObjectProvider& walls, const SPtr<MbRegion>& opening,
                 const SPtr<MbRegion>& wallPlan);

// The same for several walls, which are joined. The openings of some files go far beyond the faces of the walls, and so
// into their neighbours.
bool cutsTheSame(const drawing::CHole& laid, const IObjectProvider& walls, const SPtr<MbRegion>& opening,
                 std::span<const CutWall> cutWalls, bool mayReachFar);

} // namespace aec
