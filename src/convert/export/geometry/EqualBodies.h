#pragma once

#include "kernel/Placement3D.h"
#include "kernel/RefItem.h"

#include <span>
#include <vector>

class MbSolid;

namespace aec::ifc {

// A body, and the placements that carry it to all places where it stands; the first one is its own.
struct EqualBodies
{
    SPtr<const MbSolid> body;
    std::vector<MbPlacement3D> places{MbPlacement3D()};
};

// Finds bodies that are one another moved or turned, such as the bars of a mat, in the order of their first ones. Only
// those of many flat faces are compared, for which it pays to write them once.
std::vector<EqualBodies> findEqualBodies(std::span<const SPtr<MbSolid>> solids);

} // namespace aec::ifc
