#pragma once

#include <cstdint>

// A number that marks what a face stands for. It travels with the face through copies, moves and booleans.
using SimpleName = std::uint32_t;
inline constexpr SimpleName UNDEFINED_SNAME = 0xFFFFFFFF;

// The name of a face: none, or a main name.
class MbName
{
public:
    constexpr MbName() = default;
    constexpr explicit MbName(SimpleName mainName) : m_mainName(mainName) {}

    constexpr bool IsEmpty() const { return m_mainName == UNDEFINED_SNAME; }
    constexpr SimpleName GetMainName() const { return m_mainName; }
    constexpr void SetMainName(SimpleName name) { m_mainName = name; }

    friend constexpr bool operator==(const MbName&, const MbName&) = default;

private:
    SimpleName m_mainName = UNDEFINED_SNAME;
};
