#pragma once

#include "kernel/Point.h"
#include "model/roofs/Slopes.h"

#include <cstdint>

namespace aec::drawing {

// A straight line along which two faces of a roof meet, in plan: a ridge, a hip, a valley, or the edge of a gable. Seen
// from `begin`, the face over the edge `left` lies to the left of it.
struct SkeletonArc
{
    std::uint32_t begin, end; // points of the skeleton
    std::uint32_t left, right;
};

struct Skeleton
{
    std::vector<MbCartPoint> points;
    std::vector<SkeletonArc> arcs;
};

// For prepared slopes whose outline doesn't cross itself. Lines begin where the roof begins to rise between two edges:
// at the corners of the outline, or on an edge that lies higher than its neighbour. Throws MathException with the
// reason when there is no such roof.
Skeleton calculateSkeleton(const std::vector<Slope>& slopes);

} // namespace aec::drawing
