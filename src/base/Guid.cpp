/*
 * Makes GUIDs, writes them as text and does arithmetic on their bytes. Only createGuid depends on
 * state: it draws from the device that setGuidRandomDevice installed, or else asks the operating
 * system.
 */
#include "base/Guid.h"

#include "base/Assertion.h"
#include "base/RandomDevice.h"
#include "base/Text.h"

#include <memory>

#include <unistd.h>

namespace aec {

namespace {
std::unique_ptr<common::IRandomDevice> installedDevice;
} // namespace

Guid createGuid()
{
    Guid guid;
    if (installedDevice) {
        // Each byte is the low end of one draw, so a GUID uses up 16 numbers. No version is set
        // here.
        for (std::uint8_t& byte : guid.bytes)
            byte = static_cast<std::uint8_t>(installedDevice->draw());
        return guid;
    }
    AEC_ASSERT(getentropy(guid.bytes.data(), guid.bytes.size()) == 0);
    // The third field has its least significant byte first, so the version is in byte 7, not 6.
    guid.bytes[7] = (guid.bytes[7] & 0x0F) | 0x40; // version 4
    guid.bytes[8] = (guid.bytes[8] & 0x3F) | 0x80; // the usual variant
    return guid;
}

void setGuidRandomDevice(const Guid& seed)
{
    installedDevice = std::make_unique<common::CDeterministicRandomDevice>(seed);
}

std::string guidToString(const Guid& guid)
{
    constexpr char digits[] = "0123456789abcdef";
    std::string text;
    text.reserve(36);
    for (std::size_t i = 0; i < 16; ++i) {
        if (detail::hasHyphenBefore(i))
            text += '-';
        const std::uint8_t byte = guid.bytes[detail::GuidTextOrder[i]];
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

std::wstring guidToWString(const Guid& guid)
{
    return common::toWide(guidToString(guid));
}

Guid offsetGuid(Guid guid, std::uint32_t n)
{
    // The sum carries from byte to byte: FF 00 00 00 plus 1 gives 00 01 00 00. A carry out of the
    // fourth byte is dropped.
    std::uint64_t sum = n;
    for (int i = 0; i < 4; ++i) {
        sum += std::uint64_t(guid.bytes[i]) << 8 * i;
        guid.bytes[i] = static_cast<std::uint8_t>(sum >> 8 * i);
    }
    return guid;
}

Guid xorGuids(Guid a, const Guid& b)
{
    for (std::size_t i = 0; i < 16; ++i)
        a.bytes[i] ^= b.bytes[i];
    return a;
}

} // namespace aec
