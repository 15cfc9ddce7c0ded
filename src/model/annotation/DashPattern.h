#pragma once

#include <array>

namespace aec {

// Dashes and gaps in turn, in mm on the sheet; the rest is 0. One dash without a gap is a solid line.
using DashPattern = std::array<float, 8>;

// The patterns of line types 1 to 7; no dashes for any other number.
const DashPattern& getDashPattern(unsigned lineType);

// 2, 3 or 4 for exactly these patterns, 1 for any other.
unsigned findLineType(const DashPattern& pattern);

} // namespace aec
