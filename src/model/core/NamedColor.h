#pragma once

#include <cstdint>
#include <string>

namespace aec {

// A colour that the host offers, under its name or, for one that a user mixed, under its components.
struct NamedColor
{
    std::uint32_t color = 0; // alpha in the highest byte, then red, green, blue
    std::wstring name{};
    bool isGivenName = false;

    NamedColor() = default;
    NamedColor(std::uint32_t argb, std::wstring givenName) : color(argb), name(std::move(givenName)), isGivenName(true)
    {}
    explicit NamedColor(std::uint32_t argb); // "255, 128, 0"
};

} // namespace aec
