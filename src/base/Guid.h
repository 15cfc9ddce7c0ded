#pragma once

#include <array>
#include <compare>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace aec {

// 16 bytes as the files and hosts of this system lay them out: a 32-bit field and two 16-bit fields, each with its
// least significant byte first, then eight bytes in the order of the text. GUIDs are ordered by these bytes.
struct Guid
{
    std::array<std::uint8_t, 16> bytes{};

    friend constexpr auto operator<=>(const Guid&, const Guid&) = default;
};

// A new random GUID: from the installed device, else a version 4 one from the operating system. Installing a device
// isn't synchronised with making GUIDs.
Guid createGuid();

// From now on all GUIDs come from a deterministic device with this seed, so that equal runs make equal files.
void setGuidRandomDevice(const Guid& seed);

// The 36 characters 8-4-4-4-12, lower case, without braces.
std::string guidToString(const Guid& guid);
std::wstring guidToWString(const Guid& guid);

// Reads the 36 characters in either case, with or without braces. Any other text gives the nil GUID. Usable for
// constants.
constexpr Guid guidFromString(std::string_view text);
constexpr Guid guidFromWString(std::wstring_view text);

constexpr bool isNilGuid(const Guid& guid)
{
    return guid == Guid{};
}

// Adds n to the first field, which wraps around.
Guid offsetGuid(Guid guid, std::uint32_t n);

Guid xorGuids(Guid a, const Guid& b);

namespace detail {

// Place in Guid::bytes of each byte of the text.
inline constexpr std::uint8_t GuidTextOrder[16] = {3, 2, 1, 0, 5, 4, 7, 6, 8, 9, 10, 11, 12, 13, 14, 15};

constexpr bool hasHyphenBefore(std::size_t byte)
{
    return byte == 4 || byte == 6 || byte == 8 || byte == 10;
}

template <class Char>
constexpr Guid parseGuid(std::basic_string_view<Char> text)
{
    if (text.starts_with(Char('{')))
        text.remove_prefix(1);
    if (text.ends_with(Char('}')))
        text.remove_suffix(1);
    if (text.size() != 36)
        return {};

    Guid guid;
    auto next = text.begin();
    for (std::size_t i = 0; i < 16; ++i) {
        if (hasHyphenBefore(i) && *next++ != Char('-'))
            return {};
        int value = 0;
        for (int digit = 0; digit < 2; ++digit) {
            const Char c = *next++;
            if (c >= '0' && c <= '9')
                value = value * 16 + (c - '0');
            else if (c >= 'a' && c <= 'f')
                value = value * 16 + (c - 'a' + 10);
            else if (c >= 'A' && c <= 'F')
                value = value * 16 + (c - 'A' + 10);
            else
                return {};
        }
        guid.bytes[GuidTextOrder[i]] = static_cast<std::uint8_t>(value);
    }
    return guid;
}

} // namespace detail

constexpr Guid guidFromString(std::string_view text)
{
    return detail::parseGuid(text);
}

constexpr Guid guidFromWString(std::wstring_view text)
{
    return detail::parseGuid(text);
}

} // namespace aec
