#pragma once

#include "ifc2x3/Types.h"
#include "model/openings/WindowStyleDesc.h"

#include <array>
#include <span>

// The nine ways in which files can divide a window, as one table for both directions.
namespace aec {

// The edges of the frame, and the mullions and transoms from the left and from the bottom.
enum class eFrameLine
{
    Start,
    End,
    FirstMullion,
    SecondMullion,
    FirstTransom,
    SecondTransom,
};

// Where they lie, as fractions of the frame. Nothing for those that a window doesn't have.
class FrameLines
{
public:
    FrameLines() = default;
    explicit FrameLines(const CWindowStyleDesc& style);

    std::optional<double>& operator[](eFrameLine line) { return m_lines[std::size_t(line)]; }
    const std::optional<double>& operator[](eFrameLine line) const { return m_lines[std::size_t(line)]; }

private:
    std::array<std::optional<double>, 6> m_lines{0., 1.};
};

struct WindowLayout
{
    struct Impost
    {
        eFrameLine position, start, end;

        ImpostDesc place(const FrameLines& lines) const { return {*lines[position], *lines[start], *lines[end]}; }
    };
    struct Panel
    {
        IfcWindowPanelPositionEnum::Value position;
        eFrameLine left, bottom, right, top;

        MbRect getRect(const FrameLines& lines) const
        {
            return {*lines[left], *lines[bottom], *lines[right], *lines[top]};
        }
    };

    IfcWindowStyleOperationEnum::Value operation;
    std::vector<Impost> mullions, transoms;
    std::vector<Panel> panels; // in the order in which they are written
};

// Null when no layout belongs to the operation.
const WindowLayout* findWindowLayout(const IfcWindowStyleOperationEnum& operation);

// The layout that the imposts of a style make; null when it is none of them.
const WindowLayout* windowLayoutKind(const CWindowStyleDesc& style);

IfcWindowPanelOperationEnum getPanelOperation(eSashType type, eSashOrientation orientation);
// Undefined for what the model has no sash for.
std::pair<eSashType, eSashOrientation> convertPanelOperationType(const IfcWindowPanelOperationEnum& operation);

} // namespace aec
