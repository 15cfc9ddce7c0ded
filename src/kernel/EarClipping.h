#pragma once

#include "kernel/Point.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

// Triangles that fill a polygon with holes; they keep its orientation and use no other corners. Loop i covers the
// points [loopEnds[i - 1], loopEnds[i]); the outline runs counter-clockwise, holes clockwise.
std::vector<std::array<std::uint32_t, 3>> triangulatePolygon(std::span<const MbCartPoint> points,
                                                             std::span<const std::uint32_t> loopEnds);
