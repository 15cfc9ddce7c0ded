/*
 * Checks the lines and rectangles computed for a table, and the arithmetic on cell blocks and
 * lengths. Table describes a small grid from a Layout, and TableGeometryWrapper turns it into
 * border lines and cell rectangles once calculate() has run. Origin and angle are set before that
 * call.
 */
#include "model/annotation/CellIndexesRange.h"
#include "model/annotation/EmbeddedShapes.h"
#include "model/annotation/TableGeometryWrapper.h"

#include <gtest/gtest.h>

using namespace aec;

namespace {

// Kept apart from Table as a plain aggregate, so a case can name just the fields it changes, which
// a class with a constructor and virtual functions doesn't allow.
struct Layout
{
    std::uint32_t rows = 2, columns = 2, kind = 1, rowSpan = 1, columnSpan = 1;
};

// Cells of 10 by 5, all with lines of one kind, the first one merged with its neighbours.
struct Table : ITable, Layout
{
    Table(const Layout& layout) : Layout(layout) {}

    std::uint32_t getRowCount() const override { return rows; }
    std::uint32_t getColumnCount() const override { return columns; }
    // Height and width use different units on purpose: 1 cm has to come out as 10 next to the 5
    // mm.
    TableLength getRowHeight(std::uint32_t) const override { return {5, eTableUnit::Millimetre}; }
    TableLength getColumnWidth(std::uint32_t) const override { return {1, eTableUnit::Centimetre}; }
    std::uint32_t getBorderKind(const CellIndex&, eCellSide) const override { return kind; }
    std::uint32_t getRowSpan(const CellIndex& cell) const override { return cell == CellIndex() ? rowSpan : 1; }
    std::uint32_t getColumnSpan(const CellIndex& cell) const override { return cell == CellIndex() ? columnSpan : 1; }
};

} // namespace

TEST(TableGeometry, DrawsEachLineOnce)
{
    // Shared edges count once: a 2 by 2 grid has 3 rows of 2 horizontal pieces and 3 columns of 2
    // vertical ones, 12 and not 16. Merging all four cells removes the 4 inner pieces and leaves
    // 8. Spans beyond the table give the same 8, even the largest 32-bit value, where adding to an
    // index could wrap around.
    const struct
    {
        const char* name;
        Layout table;
        std::size_t kind1, kind2;
    } cases[] = {
        {"empty", {.rows = 0, .columns = 0}, 0, 0},
        {"one cell", {.rows = 1, .columns = 1}, 4, 0},
        {"four cells", {}, 12, 0},
        {"another kind", {.kind = 2}, 0, 12},
        {"no lines", {.kind = 0}, 0, 0},
        {"one merged cell", {.rowSpan = 2, .columnSpan = 2}, 8, 0},
        {"merged beyond the table", {.rowSpan = 0xFFFFFFFF, .columnSpan = 9}, 8, 0},
    };
    for (const auto& [name, layout, kind1, kind2] : cases) {
        const Table table(layout);
        TableGeometryWrapper geometry(&table);
        geometry.calculate();
        EXPECT_EQ(geometry.getBorderLinesOfKind1().size(), kind1) << name;
        EXPECT_EQ(geometry.getBorderLinesOfKind2().size(), kind2) << name;
    }
    // A span of 0 is refused by calculate(), and no cell rectangle can be read afterwards.
    const Table broken({.rowSpan = 0});
    TableGeometryWrapper geometry(&broken);
    EXPECT_ANY_THROW(geometry.calculate());
    EXPECT_THROW(geometry.getCellRect({0, 0}), std::out_of_range);
}

TEST(TableGeometry, TurnsAboutItsCorner)
{
    const Table table({.rows = 1, .columns = 1});
    TableGeometryWrapper geometry(&table);
    geometry.setOrigin({100, 100});
    geometry.setAngle(90);
    geometry.calculate();
    const MbLineSegment& top = *geometry.getBorderLinesOfKind1()[2];
    // Unturned, the top line would run from (100, 100) to (110, 100); a quarter turn about the
    // origin takes its end to (100, 110).
    EXPECT_EQ(top.GetPoint1(), MbCartPoint(100, 100));
    EXPECT_EQ(top.GetPoint2(), MbCartPoint(100, 110));
    // The cell rectangle ignores the angle: it extends 10 to the right of the origin and 5 below
    // it.
    EXPECT_TRUE(aecmath::isEqual(geometry.getCellRect({0, 0}), MbRect(100, 95, 110, 100)));
    // The frame adds 4 on each side of the 10 by 5 cell, so X runs from -4 to 14 and Y from -9 to
    // 4.
    EXPECT_TRUE(aecmath::isEqual(makeTableFrame(table), MbRect(-4, -9, 14, 4)));
}

TEST(TableGeometry, CountsInBlocks)
{
    const CellIndexesRange block({0, 0}, {2, 3});
    // Both corners belong to the block, so rows 0 to 2 make 3.
    EXPECT_EQ(block.getRowCount(), 3u);
    EXPECT_EQ(block.getColumnCount(), 4u);
    EXPECT_TRUE(block.contains({2, 3}) && !block.contains({3, 0}));
    EXPECT_EQ(block.intersection({{2, 3}, {5, 5}}), CellIndexesRange({2, 3}));
    EXPECT_FALSE(block.intersection({{3, 0}, {4, 4}}));
    // Extending never shrinks: row 5 is taken in, while the last column stays 3 although the cell
    // lies in column 1.
    EXPECT_EQ(block.extend({5, 1}), CellIndexesRange({0, 0}, {5, 3}));
    EXPECT_THROW(CellIndexesRange({1, 0}, {0, 0}), std::runtime_error);

    const TableLength inch(1, eTableUnit::Inch);
    EXPECT_DOUBLE_EQ(inch.getValue(eTableUnit::Centimetre), 2.54);
    // Lengths are compared with a tolerance after conversion, so a difference of 0.0000005 mm
    // doesn't count.
    EXPECT_TRUE(inch == TableLength(25.4000005, eTableUnit::Millimetre));
    EXPECT_TRUE(inch < TableLength(25.5, eTableUnit::Millimetre));
}
