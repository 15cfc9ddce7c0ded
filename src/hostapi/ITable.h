#pragma once

#include "hostapi/TableLength.h"

#include <compare>
#include <cstdint>

namespace aec {

enum class eCellSide : std::uint32_t
{
    Left = 0,
    Right = 1,
    Top = 2,
    Bottom = 3,
};

// A cell by row and column, from the top left corner.
struct CellIndex
{
    std::uint32_t row = 0;
    std::uint32_t col = 0;

    friend auto operator<=>(const CellIndex&, const CellIndex&) = default;
};

// A table of the host, as sheets show it.
class ITable
{
public:
    virtual ~ITable() = default;

    virtual std::uint32_t getRowCount() const = 0;
    virtual std::uint32_t getColumnCount() const = 0;
    virtual TableLength getRowHeight(std::uint32_t row) const = 0; // on the sheet
    virtual TableLength getColumnWidth(std::uint32_t column) const = 0;

    // 1 and 2 are two kinds of lines, any other number is none.
    virtual std::uint32_t getBorderKind(const CellIndex& cell, eCellSide side) const = 0;
    // How many rows and columns a cell covers, itself included.
    virtual std::uint32_t getRowSpan(const CellIndex& cell) const = 0;
    virtual std::uint32_t getColumnSpan(const CellIndex& cell) const = 0;
};

} // namespace aec
