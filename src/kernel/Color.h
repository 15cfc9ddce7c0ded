#pragma once

#include <cstdint>

// A colour of kernel objects: red in the lowest byte, then green, then blue. The highest byte says how much light
// passes: 0 for an opaque object, 255 for one that can't be seen.
class MbColor
{
public:
    constexpr MbColor() = default;
    explicit constexpr MbColor(std::uint32_t color) : m_color(color) {}
    constexpr MbColor(std::uint8_t red, std::uint8_t green, std::uint8_t blue, std::uint8_t transparency = 0)
        : m_color(red | std::uint32_t(green) << 8 | std::uint32_t(blue) << 16 | std::uint32_t(transparency) << 24)
    {}

    constexpr std::uint32_t Color() const { return m_color; }
    constexpr std::uint8_t Red() const { return std::uint8_t(m_color); }
    constexpr std::uint8_t Green() const { return std::uint8_t(m_color >> 8); }
    constexpr std::uint8_t Blue() const { return std::uint8_t(m_color >> 16); }
    constexpr std::uint8_t Transparency() const { return std::uint8_t(m_color >> 24); }

    friend constexpr bool operator==(MbColor, MbColor) = default;

private:
    std::uint32_t m_color = 0;
};
