/*
 * Lays a host's table out on the sheet. calculate() walks the rows and columns from the origin,
 * gives each cell a rectangle of its own, then collects the border lines in two lists by kind. The
 * rectangles stay unturned, while addSide turns both ends of a line about the origin. getCellRect
 * and the line lists give what the last calculation left, so there is nothing in them before the
 * first one. getTableRect asks the table afresh.
 */
#include "model/annotation/TableGeometryWrapper.h"

#include "base/Assertion.h"
#include "base/Exceptions.h"
#include "model/annotation/CellIndexesRange.h"

#include <numbers>
#include <set>
#include <stdexcept>

namespace aec {

namespace {

// The last row or column that a cell covers. Never beyond the table, whatever the host says.
std::uint32_t lastCovered(std::uint32_t first, std::uint32_t span, std::uint32_t count)
{
    // A zero span would give first - 1 below, which wraps round for the first row or column.
    if (span == 0)
        AEC_THROW(InvalidArgException, L"A cell of the table covers nothing");
    // Needs first below count, as the subtraction is unsigned. With first 3, span 5 and count 6
    // this is 3 + 3 - 1 = 5, the last one there.
    return first + std::min(span, count - first) - 1;
}

} // namespace

MbRect TableGeometryWrapper::getTableRect() const
{
    AEC_ASSERT(m_pTable != nullptr);
    MbRect rect(0, 0, 0, 0);
    for (std::uint32_t column = 0; column < m_pTable->getColumnCount(); ++column)
        rect.right += m_pTable->getColumnWidth(column).getValue();
    // Y points up, so rows go below zero: heights of 10 and 15 give a bottom of -25.
    for (std::uint32_t row = 0; row < m_pTable->getRowCount(); ++row)
        rect.bottom -= m_pTable->getRowHeight(row).getValue();
    return rect;
}

MbRect TableGeometryWrapper::getCellRect(const CellIndex& cell) const
{
    const auto found = m_cellRects.find(cell);
    if (found == m_cellRects.end())
        throw std::out_of_range("the table has no cell " + std::to_string(cell.row) + ", " + std::to_string(cell.col));
    return found->second;
}

void TableGeometryWrapper::calculate()
{
    AEC_ASSERT(m_pTable != nullptr);
    const std::uint32_t rows = m_pTable->getRowCount(), columns = m_pTable->getColumnCount();
    // Everything is built in locals and moved to the members at the end, so a throw on the way
    // leaves the former results whole.
    Rects rects;
    MbCartPoint corner = m_origin;
    for (std::uint32_t row = 0; row < rows; ++row) {
        const double height = m_pTable->getRowHeight(row).getValue();
        for (std::uint32_t column = 0; column < columns; ++column) {
            const double width = m_pTable->getColumnWidth(column).getValue();
            rects[{row, column}] = MbRect(corner.x, corner.y - height, corner.x + width, corner.y);
            corner.x += width;
        }
        corner = {m_origin.x, corner.y - height};
    }

    // From the top left corner on: what a neighbour has drawn already is left out, but a merged cell draws all its
    // upper and left sides itself.
    Borders borders;
    std::set<CellIndex> drawn;
    const auto isDrawn = [&](std::uint32_t row, std::uint32_t column) { return drawn.contains({row, column}); };
    for (const auto& [first, rect] : rects) {
        // Covered by an earlier merged cell, so its own spans aren't asked for.
        if (drawn.contains(first))
            continue;
        const CellIndexesRange block(first, {lastCovered(first.row, m_pTable->getRowSpan(first), rows),
                                             lastCovered(first.col, m_pTable->getColumnSpan(first), columns)});
        const bool isMerged = block != CellIndexesRange(first);
        for (std::uint32_t row = block.getTopRow(); row <= block.getBottomRow(); ++row) {
            for (std::uint32_t column = block.getLeftColumn(); column <= block.getRightColumn(); ++column) {
                const CellIndex cell{row, column};
                if (column == block.getRightColumn())
                    addSide(borders, rects, cell, eCellSide::Right);
                if (row == block.getBottomRow())
                    addSide(borders, rects, cell, eCellSide::Bottom);
                // row == 0 has to come before row - 1, which would wrap round; the same goes for
                // the columns.
                if ((isMerged && row == block.getTopRow()) || row == 0 || !isDrawn(row - 1, column))
                    addSide(borders, rects, cell, eCellSide::Top);
                if ((isMerged && column == block.getLeftColumn()) || column == 0 || !isDrawn(row, column - 1))
                    addSide(borders, rects, cell, eCellSide::Left);
                // Marked inside the loops, so that the next cell of the same block finds it: in a
                // block of rows 1 and 2, row 2 sees row 1 drawn and adds no top side.
                drawn.insert(cell);
            }
        }
    }
    m_cellRects = std::move(rects);
    m_borders = std::move(borders);
}

void TableGeometryWrapper::addSide(Borders& borders, const Rects& rects, const CellIndex& cell, eCellSide side) const
{
    const std::uint32_t kind = m_pTable->getBorderKind(cell, side);
    if (kind != 1 && kind != 2)
        return;
    const MbRect& rect = rects.at(cell);
    const bool isVertical = side == eCellSide::Left || side == eCellSide::Right;
    MbCartPoint from(side == eCellSide::Right ? rect.right : rect.left,
                     side == eCellSide::Bottom ? rect.bottom : rect.top);
    MbCartPoint to = isVertical ? MbCartPoint(from.x, rect.bottom) : MbCartPoint(rect.right, from.y);
    const MbDirection turn(m_angle * std::numbers::pi / 180);
    from.Rotate(m_origin, turn);
    to.Rotate(m_origin, turn);
    (kind == 1 ? borders.kind1 : borders.kind2).push_back(new MbLineSegment(from, to));
}

} // namespace aec
