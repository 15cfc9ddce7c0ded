#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>

namespace aec {

// The pieces of a contour's segment that constraints can name. The end of a segment is the start of the next one.
enum eProfileItemKind : std::int32_t
{
    e_NoItem = -1,
    e_StartPoint = 0,
    e_CentrePoint = 1, // of an arc or circle
    e_Curve = 2,       // the segment itself
    e_LineMiddlePoint = 3,
    e_CirclePoint0 = 4, // of a full circle, at this many degrees
    e_CirclePoint90 = 5,
    e_CirclePoint180 = 6,
    e_CirclePoint270 = 7,
    e_ArcMiddlePoint = 8,
};

constexpr bool isArcPointKind(std::int32_t kind)
{
    return kind == e_CentrePoint || (kind >= e_CirclePoint0 && kind <= e_ArcMiddlePoint);
}
constexpr bool isPointKind(std::int32_t kind)
{
    return kind == e_StartPoint || kind == e_LineMiddlePoint || isArcPointKind(kind);
}

// A piece of a drawn section. A new one names nothing and comes after all others.
struct ProfileItemRef
{
    std::uint64_t contourList = 2; // 0: outer contours, 1: inner contours, 2: none
    std::uint64_t contourIndex = ~std::uint64_t(0);
    std::uint64_t segmentIndex = ~std::uint64_t(0);
    std::int32_t itemKind = e_NoItem;

    ProfileItemRef with(eProfileItemKind kind) const { return {contourList, contourIndex, segmentIndex, kind}; }
    auto operator<=>(const ProfileItemRef&) const = default;
};

// A piece of an object of the model.
struct ConstraintShapeItem
{
    std::uint32_t objectId = 0;
    std::int32_t segmentIndex = 0;
    std::int32_t itemKind = e_NoItem;

    auto operator<=>(const ConstraintShapeItem&) const = default;
};

} // namespace aec
