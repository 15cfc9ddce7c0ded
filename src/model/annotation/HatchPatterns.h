#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <optional>
#include <string_view>

namespace aec {

// The names of hatches by their numbers; files keep the hatching of materials under them.
inline constexpr std::wstring_view c_hatchPatternNames[] = {
    L"None",        L"Inner", L"Solid",  L"Cross",   L"Dash",    L"Dash2", L"DashDot",
    L"DashDotLine", L"Line",  L"BiLine", L"TriLine", L"TriDots", L"Debug", L"Auto",
};

// Empty for an unknown id.
constexpr std::wstring_view getHatchPatternName(std::uint32_t id)
{
    return id < std::size(c_hatchPatternNames) ? c_hatchPatternNames[id] : std::wstring_view();
}

constexpr std::optional<std::uint32_t> findHatchPattern(std::wstring_view name)
{
    const auto found = std::find(std::begin(c_hatchPatternNames), std::end(c_hatchPatternNames), name);
    if (found == std::end(c_hatchPatternNames))
        return std::nullopt;
    return std::uint32_t(found - std::begin(c_hatchPatternNames));
}

} // namespace aec
