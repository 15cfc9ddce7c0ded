#pragma once

#include "kernel/Point3D.h"

#include <utility>
#include <vector>

namespace aecmath {

// The pairs of points that lie at one place, within the tolerance along each axis, in a time that grows with their
// number. Of three points at a place, the first is paired with the second and the second with the third, in the order
// of their coordinates.
std::vector<std::pair<std::size_t, std::size_t>> findCoincidentPoints(const std::vector<MbCartPoint3D>& points,
                                                                      double tolerance);

} // namespace aecmath
