/*
 * Computes the joint block, the overlap and shifts of rectangular blocks of cells. Both corners
 * belong to a block, so the comparisons include equality, and corners are written row first, then
 * column.
 */
#include "model/annotation/CellIndexesRange.h"

#include "base/Assertion.h"

#include <algorithm>

namespace aec {

CellIndexesRange::CellIndexesRange(const CellIndex& topLeft, const CellIndex& bottomRight)
    : m_topLeft(topLeft), m_bottomRight(bottomRight)
{
    AEC_ASSERT(topLeft.col <= bottomRight.col);
    AEC_ASSERT(topLeft.row <= bottomRight.row);
}

// Cells of neither block can be in the result: rows 1 to 2 and rows 5 to 6 give rows 1 to 6.
CellIndexesRange CellIndexesRange::extend(const CellIndexesRange& other) const
{
    return {{std::min(getTopRow(), other.getTopRow()), std::min(getLeftColumn(), other.getLeftColumn())},
            {std::max(getBottomRow(), other.getBottomRow()), std::max(getRightColumn(), other.getRightColumn())}};
}

void CellIndexesRange::shiftDown(std::uint32_t rows)
{
    m_topLeft.row += rows;
    m_bottomRight.row += rows;
}

void CellIndexesRange::shiftRight(std::uint32_t columns)
{
    m_topLeft.col += columns;
    m_bottomRight.col += columns;
}

// Sharing a single row or column is enough: columns 0 to 2 meet 2 to 4, but not 3 to 4.
bool CellIndexesRange::intersects(const CellIndexesRange& other) const
{
    return getLeftColumn() <= other.getRightColumn() && getRightColumn() >= other.getLeftColumn() &&
           getTopRow() <= other.getBottomRow() && getBottomRow() >= other.getTopRow();
}

std::optional<CellIndexesRange> CellIndexesRange::intersection(const CellIndexesRange& other) const
{
    // Has to come first: for columns 0 to 1 and 3 to 4 the corners below would be left 3 and right
    // 1, which the constructor asserts against.
    if (!intersects(other))
        return std::nullopt;
    return CellIndexesRange(
        {std::max(getTopRow(), other.getTopRow()), std::max(getLeftColumn(), other.getLeftColumn())},
        {std::min(getBottomRow(), other.getBottomRow()), std::min(getRightColumn(), other.getRightColumn())});
}

} // namespace aec
