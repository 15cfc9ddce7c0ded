#pragma once

#include <vector>

namespace aec::drawing {

class CLinearShape;

// Shapes that meet at a point may stand at different heights, but each has one plan from its bottom to its top. So the
// higher ones are whole, and the lower ones end on them. Differences that come from rounding don't count.

// Whether a shape is higher than another one, or just as high and lower down.
bool isHigher(const CLinearShape& shape, const CLinearShape& other);

// The highest come first; equal ones stay in their order.
void sortByHeight(std::vector<CLinearShape*>& shapes);

// Those that stand beside each other at one height, for all heights. The fewest come first, a single one isn't named.
std::vector<std::vector<CLinearShape*>> splitIntoBands(const std::vector<CLinearShape*>& shapes);

// The bands that aren't part of another one.
std::vector<std::vector<CLinearShape*>> findLargestBands(const std::vector<CLinearShape*>& shapes);

} // namespace aec::drawing
