#pragma once

#include "kernel/Point3D.h"

#include <utility>
#include <vector>

namespace aecmath {

// The pairs of points that lie at one place, to a millionth of a millimetre, in a time that grows with their number. Of
// three points at a place, the first is paired with the second and the second with the third, in the order of their
// coordinates.
std::vector<std::pair<std::size_t, std::size_t>> findCoincidentPoints(const std::vector<MbCartPoint3D>& points);

} // namespace aecmath
