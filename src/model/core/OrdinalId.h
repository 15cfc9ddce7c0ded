#pragma once

#include "base/Guid.h"

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace common {

// Puts objects in the order of their creation: a running number, and a random part that keeps apart the ids of
// different sources. The default is the id of an object that is in no model yet.
class COrdinalId
{
public:
    constexpr COrdinalId() = default;
    constexpr COrdinalId(std::uint64_t integer, std::uint64_t fractional) : m_integer(integer), m_fractional(fractional)
    {}

    void next();       // the following number with a new random part
    void nextMiddle(); // the following number in the middle of its range

    // 32 hexadecimal digits, whose order as text is that of the ids.
    std::string toString() const;
    static COrdinalId fromString(std::string_view text);

    friend constexpr auto operator<=>(const COrdinalId&, const COrdinalId&) = default;

private:
    std::uint64_t m_integer = 0;
    std::uint64_t m_fractional = 0;
};

// From now on the random parts come from a deterministic device with this seed. Not synchronised with making ids.
void setOrdinalIdRandomDevice(const aec::Guid& seed);

} // namespace common
