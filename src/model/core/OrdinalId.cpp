#include "model/core/OrdinalId.h"

#include "base/Assertion.h"
#include "base/RandomDevice.h"

#include <boost/algorithm/hex.hpp>

#include <iterator>
#include <memory>

namespace common {

namespace {
std::unique_ptr<IRandomDevice> installedDevice;
} // namespace

void COrdinalId::next()
{
    IRandomDevice& device = installedDevice ? *installedDevice : getRandomDevice();
    ++m_integer;
    m_fractional = 0;
    for (int bit = 0; bit < 64; bit += 8)
        m_fractional |= std::uint64_t(device.draw() & 0xFF) << bit;
}

void COrdinalId::nextMiddle()
{
    ++m_integer;
    m_fractional = 0x7FFFFFFFFFFFFFFF;
}

std::string COrdinalId::toString() const
{
    std::string text;
    for (const std::uint64_t part : {m_integer, m_fractional})
        for (int bit = 60; bit >= 0; bit -= 4)
            text += "0123456789ABCDEF"[part >> bit & 0xF];
    return text;
}

COrdinalId COrdinalId::fromString(std::string_view text)
{
    std::string data;
    boost::algorithm::unhex(text, std::back_inserter(data));

    COrdinalId id;
    AEC_ASSERT(sizeof(m_integer) + sizeof(m_fractional) == data.size());
    for (std::size_t i = 0; i < data.size(); ++i) {
        std::uint64_t& part = i < sizeof(m_integer) ? id.m_integer : id.m_fractional;
        part = part << 8 | static_cast<std::uint8_t>(data[i]);
    }
    return id;
}

void setOrdinalIdRandomDevice(const aec::Guid& seed)
{
    installedDevice = std::make_unique<CDeterministicRandomDevice>(seed);
}

} // namespace common
