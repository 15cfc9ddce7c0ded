#pragma once

#include "kernel/Rect.h"
#include "model/openings/FillingStyle.h"

#include <optional>
#include <vector>

namespace aec {

class IMui;

// How a sash opens. Stored in the host's files.
enum class eSashType : std::uint32_t
{
    Undefined = 0,
    Fixed = 1,
    SideHung = 2,
    TiltAndTurn = 3,
    Other = 4,
    TopHung = 5,
    BottomHung = 6,
    PivotHorizontal = 7, // about a horizontal axis
    PivotVertical = 8,
    SlidingHorizontal = 9,
    SlidingVertical = 10,
};

enum class eSashOrientation : std::uint32_t
{
    RightHand = 0,
    LeftHand = 1,
};

std::wstring getSashTypeName(const IMui& texts, eSashType type);

// Places in a window are fractions of its frame: 0 at the left or the bottom, 1 at the right or the top.

// The part of the frame that a sash takes.
struct SashDesc
{
    MbRect rect;
    eSashType type = eSashType::Undefined;
    eSashOrientation orientation = eSashOrientation::RightHand;

    bool opens() const { return type != eSashType::Fixed && type != eSashType::Undefined; }

    friend bool operator==(const SashDesc& a, const SashDesc& b);
};

// A mullion, which stands at a position across the frame, or a transom, which lies at a height.
struct ImpostDesc
{
    double position = 0;
    double start = 0;
    double end = 0;

    friend bool operator==(const ImpostDesc& a, const ImpostDesc& b);
};

// A window style. All lengths are in mm; an absent one is unknown.
class CWindowStyleDesc : public CFillingStyle
{
public:
    using Length = std::optional<double>;

    CWindowStyleDesc() : CFillingStyle(eStyleType::eWindowStyle) {}

    std::vector<ImpostDesc> verticalImposts;
    std::vector<ImpostDesc> horizontalImposts;
    std::vector<SashDesc> sashes;
    Length liningThickness = 50;
    Length liningDepth = 50;
    Length frameThickness = 50;
    Length frameDepth = 50;
    Length mullionThickness = 50;
    Length transomThickness = 50;

    // A style that stops being parametric loses its imposts and sashes.
    void setParametric(bool isParametric);

    CWindowStyleDesc makeMirroredStyle() const; // left and right exchanged

    // Whatever the id and the GUID are, and the order of imposts and sashes.
    friend bool operator==(const CWindowStyleDesc& a, const CWindowStyleDesc& b);
};

} // namespace aec
