#pragma once

#include "model/openings/FillingStyle.h"

#include <optional>
#include <vector>

namespace aec {

class IMui;

// How a leaf opens. Stored in the host's files.
enum class eDoorLeafKind : std::uint32_t
{
    Folding = 0,
    Revolving = 1,
    Swinging = 2,
    Sliding = 3,
    RollingUp = 4,
    DoubleActing = 5, // swings both ways
    Undefined = 6,
    UserDefined = 7,
};

std::wstring getLeafKindName(const IMui& texts, eDoorLeafKind kind);

struct DoorLeafDesc
{
    double start = 0; // across the opening, as fractions of its width
    double end = 1;
    std::uint32_t side = 0; // 0 or 1, the hand; the opening side of the door exchanges them
    std::uint32_t flag = 1; // 0 for a leaf that parameters can't describe to others
    eDoorLeafKind kind = eDoorLeafKind::Undefined;

    friend bool operator==(const DoorLeafDesc& a, const DoorLeafDesc& b);
};

// A door style. All lengths are in mm; an absent one is unknown.
class CDoorStyleDesc : public CFillingStyle
{
public:
    using Length = std::optional<double>;

    struct Leaf
    {
        Length depth = 50;
        Length depthAddition = 0;
    };
    struct Lining
    {
        bool isPresent = false;
        Length thickness = 35;
        Length depth = 75;
    };
    struct Threshold
    {
        bool isPresent = false;
        Length thickness = 35;
    };
    struct Casing
    {
        enum Kind : std::uint32_t
        {
            None = 0,
            Described = 3, // the one whose sizes files know
        };
        std::uint32_t kind = None;
        Length depth = 10;
        Length thickness = 70;
    };
    struct Transom
    {
        enum Kind : std::uint32_t
        {
            None = 1,
            Straight = 2,
            Special = 3, // one that parameters can't describe to others
        };
        std::uint32_t kind = None;
        Length offset = 300; // from the top of the opening down
        Length thickness = 35;
    };

    CDoorStyleDesc() : CFillingStyle(eStyleType::eDoorStyle) {}

    Leaf leaf;
    Lining lining;
    Threshold threshold;
    Casing casing;
    Transom transom;

    // Ordered by their starts. A leaf that starts where another one does is left out.
    const std::vector<DoorLeafDesc>& getLeafs() const { return m_leafs; }
    void setLeafs(const std::vector<DoorLeafDesc>& leafs);

    // That of the only leaf, or of two that open towards different sides; else nothing.
    std::optional<eDoorLeafKind> getCommonLeafKind() const;

    // Whatever the id and the GUID are.
    friend bool operator==(const CDoorStyleDesc& a, const CDoorStyleDesc& b);

private:
    std::vector<DoorLeafDesc> m_leafs;
};

// Folding and sliding leaves, which stand on the other side of the wall than those that swing.
constexpr bool hasLeafKind0or3(const std::optional<eDoorLeafKind>& kind)
{
    return kind == eDoorLeafKind::Folding || kind == eDoorLeafKind::Sliding;
}

} // namespace aec
