/*
 * Writes GUIDs as text of 64 different digits, six bits each, for a given GUID or a new one.
 */
#include "ifc2x3/GuidText.h"

void getString64FromGuid(const aec::Guid& guid, char (&buffer)[24])
{
    static constexpr char digits[] = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz_$";
    // The first byte gives two characters, each three bytes after it give four.
    char* out = buffer;
    std::uint32_t bits = 0;
    for (int i = 0; i < 16; ++i) {
        bits = bits << 8 | guid.bytes[aec::detail::GuidTextOrder[i]];
        // Digits are written at i = 0, 3, 6, 9, 12 and 15: two, then five times four, 22 in all.
        if (i % 3 != 0)
            continue;
        for (int shift = i == 0 ? 6 : 18; shift >= 0; shift -= 6)
            *out++ = digits[bits >> shift & 63];
        bits = 0;
    }
    *out = '\0';
}

std::wstring CreateCompressedGuidString22()
{
    char buffer[24];
    getString64FromGuid(aec::createGuid(), buffer);
    return std::wstring(buffer, buffer + 22);
}
