/*
 * Describes a block of table cells by its first and last cell and derives sizes, shifts and
 * overlaps from these two. Questions about a single cell are answered by treating it as a block of
 * one.
 */
#pragma once

#include "hostapi/ITable.h"

#include <optional>

namespace aec {

// A block of cells, both corners included.
class CellIndexesRange
{
public:
    CellIndexesRange(const CellIndex& topLeft, const CellIndex& bottomRight); // fails when they are in wrong order
    explicit CellIndexesRange(const CellIndex& cell) : CellIndexesRange(cell, cell) {}

    // The smallest block that holds both.
    CellIndexesRange extend(const CellIndexesRange& other) const;
    CellIndexesRange extend(const CellIndex& cell) const { return extend(CellIndexesRange(cell)); }

    std::uint32_t getTopRow() const { return m_topLeft.row; }
    std::uint32_t getLeftColumn() const { return m_topLeft.col; }
    std::uint32_t getBottomRow() const { return m_bottomRight.row; }
    std::uint32_t getRightColumn() const { return m_bottomRight.col; }
    // Both ends count, hence the 1: rows 2 to 4 are 3 rows, and a single cell has 1.
    std::uint32_t getRowCount() const { return getBottomRow() - getTopRow() + 1; }
    std::uint32_t getColumnCount() const { return getRightColumn() - getLeftColumn() + 1; }

    const CellIndex& getTopLeft() const { return m_topLeft; }
    const CellIndex& getBottomRight() const { return m_bottomRight; }
    // Unlike the constructor, the setters don't check the order of the corners. When both change,
    // the block may be in wrong order between the two calls.
    void setTopLeft(const CellIndex& cell) { m_topLeft = cell; }
    void setBottomRight(const CellIndex& cell) { m_bottomRight = cell; }

    void shiftDown(std::uint32_t rows);
    // The negated unsigned number wraps around, and so does the sum: row 5 shifted by 2 becomes 3.
    // The shift mustn't exceed the top row.
    void shiftUp(std::uint32_t rows) { shiftDown(-rows); }
    void shiftRight(std::uint32_t columns);
    void shiftLeft(std::uint32_t columns) { shiftRight(-columns); }

    bool contains(const CellIndex& cell) const { return intersects(CellIndexesRange(cell)); }
    bool intersects(const CellIndexesRange& other) const;
    std::optional<CellIndexesRange> intersection(const CellIndexesRange& other) const;

    friend bool operator==(const CellIndexesRange&, const CellIndexesRange&) = default;

private:
    CellIndex m_topLeft;
    CellIndex m_bottomRight;
};

} // namespace aec
