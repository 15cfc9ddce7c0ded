#pragma once

#include "kernel/Point3D.h"

#include <vector>

namespace aecmath {

// The places at which more than one point lies, within the tolerance along each axis, in a time that grows with the
// number of points. Each names its points in the order of their coordinates.
std::vector<std::vector<std::size_t>> findCoincidentPoints(const std::vector<MbCartPoint3D>& points, double tolerance);

} // namespace aecmath
