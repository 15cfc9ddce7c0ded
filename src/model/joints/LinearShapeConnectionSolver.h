#pragma once

#include "kernel/Point.h"

#include <cstdint>
#include <vector>

class CItemIdSet;

namespace aec {

class CObjectSet;

namespace drawing {

// Linear shapes of one storey that are to be joined at a point. Not all of them need to share a height. They are in the
// order of their creation, so that a joint doesn't depend on what was added last.
struct LinearShapesJoint
{
    MbCartPoint point;
    std::vector<std::uint32_t> shapes;
};

// The joints in which shapes of the first set take part, with each other or with shapes of the second one. What stands
// above all others at a point is a joint of its own.
std::vector<LinearShapesJoint> solveConnections(const CObjectSet& first, const CObjectSet& second);

// What is left of the joints of these shapes without them, of which some may be gone already. The partners are those
// with which any of them was joined. A shape that remains alone is a joint too.
std::vector<LinearShapesJoint> solveDisconnections(const CObjectSet& shapes, CItemIdSet partners);

} // namespace drawing
} // namespace aec
