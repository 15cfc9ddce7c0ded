#pragma once

#include "hostapi/ITable.h"
#include "kernel/Line.h"

#include <map>
#include <vector>

namespace aec {

// The geometry of a host's table: a rectangle for each cell, and the lines round the cells, each drawn once. A merged
// cell has no lines inside.
class TableGeometryWrapper
{
public:
    using Lines = std::vector<SPtr<MbLineSegment>>;

    explicit TableGeometryWrapper(const ITable* table) : m_pTable(table) {} // must outlive this

    // The top left corner on the sheet, and the angle in degrees by which the lines are turned about it. They count
    // from the next calculation on.
    const MbCartPoint& getOrigin() const { return m_origin; }
    void setOrigin(const MbCartPoint& origin) { m_origin = origin; }
    double getAngle() const { return m_angle; }
    void setAngle(double angle) { m_angle = angle; }

    // Fails, and changes nothing, when the table has a cell that covers no row or no column.
    void calculate();

    MbRect getTableRect() const;                     // its top left corner at (0, 0), without a calculation
    MbRect getCellRect(const CellIndex& cell) const; // not turned; std::out_of_range for a cell that isn't there
    const Lines& getBorderLinesOfKind1() const { return m_borders.kind1; }
    const Lines& getBorderLinesOfKind2() const { return m_borders.kind2; }

private:
    struct Borders
    {
        Lines kind1;
        Lines kind2;
    };
    using Rects = std::map<CellIndex, MbRect>;

    void addSide(Borders& borders, const Rects& rects, const CellIndex& cell, eCellSide side) const;

    const ITable* m_pTable;
    MbCartPoint m_origin;
    double m_angle = 0;
    Rects m_cellRects;
    Borders m_borders;
};

} // namespace aec
