/*
 * Makes indices that lie strictly between two others and turns them into text and back. Both the
 * constructor and `between` walk the bytes of the two bounds side by side, keep the left one's up
 * to the first difference, pick a byte there that stays below the right one's, and end on a byte
 * other than 0. The constructor fills in random bits, `between` fixed ones. Batches go through
 * `generate`, which uses each new index as a bound for the next.
 */
#include "base/FractionalIndex.h"

#include "base/Assertion.h"
#include "base/Exceptions.h"
#include "base/RandomDevice.h"

#include <boost/archive/iterators/base64_from_binary.hpp>
#include <boost/archive/iterators/binary_from_base64.hpp>
#include <boost/archive/iterators/transform_width.hpp>

#include <bit>
#include <memory>

namespace common {

namespace {

constexpr int c_randomBytes = 6;

// Null until a seed is set. From then on all threads share this device, whereas getRandomDevice
// has one for each thread.
std::unique_ptr<IRandomDevice> g_device;

IRandomDevice& currentDevice()
{
    return g_device ? *g_device : getRandomDevice();
}

// Trailing zeros don't change a fraction, so an index reads as 0 past its end and bounds of
// different length can be walked together.
std::uint8_t byteAt(const std::vector<std::uint8_t>& bytes, std::size_t i)
{
    return i < bytes.size() ? bytes[i] : 0;
}

// The bits below the lowest one in which two bytes differ. Whatever they become, the lower byte stays below the other.
std::uint8_t freeBits(std::uint8_t a, std::uint8_t b)
{
    // For 0x40 and 0x80 the XOR is 0xC0, which ends in six zeros and gives 0x3F: the lower byte
    // can become 0x40 to 0x7F. The bytes must differ.
    return std::uint8_t((1 << std::countr_zero(std::uint8_t(a ^ b))) - 1);
}

// Fills the places strictly between low and high, where left and right stand. With -1 and 3 the
// order is 1, 2, 0; another order would give other indices for the same seed. The result needs its
// full size beforehand, since references to its elements go down the recursion.
void generate(std::vector<CFractionalIndex>& result, int low, int high, const CFractionalIndex& left,
              const CFractionalIndex& right, IRandomDevice& device)
{
    if (low + 1 >= high)
        return;
    const int middle = low + (high - low) / 2;
    result[middle] = CFractionalIndex(left, right, device);
    generate(result, middle, high, result[middle], right, device);
    generate(result, low, middle, left, result[middle], device);
}

} // namespace

CFractionalIndex::CFractionalIndex(const CFractionalIndex& left, const CFractionalIndex& right)
    : CFractionalIndex(left, right, currentDevice())
{}

// Copies the left index up to the first difference and goes on with random bits. Where these happen to raise nothing
// the left index is the beginning of the new one, which is greater all the same since it goes on.
CFractionalIndex::CFractionalIndex(const CFractionalIndex& left, const CFractionalIndex& right, IRandomDevice& device)
{
    AEC_ASSERT(left < right);
    const auto draw = [&] { return std::uint8_t(device.draw()); };
    m_bytes = left.m_bytes;
    m_bytes.resize(std::max(left.m_bytes.size(), right.m_bytes.size()));
    bool isDifferent = false, isRaised = false;
    int drawn = 0;
    for (std::size_t i = 0; i < m_bytes.size() && drawn < c_randomBytes; ++i) {
        const std::uint8_t a = byteAt(left.m_bytes, i), b = byteAt(right.m_bytes, i);
        if (a == b)
            continue;
        // The new index is already above the left one and below the right one, so this byte may be
        // anything. Only such full draws count towards c_randomBytes.
        if (isRaised) {
            m_bytes[i] = draw();
            ++drawn;
            continue;
        }
        // The first difference keeps the result below the right index. Later bytes just mustn't
        // fall below the left one's, which the OR ensures.
        m_bytes[i] = a | (draw() & (isDifferent ? 0xFF : freeBits(a, b)));
        isDifferent = true;
        isRaised = m_bytes[i] != a;
    }
    for (; drawn < c_randomBytes; ++drawn)
        m_bytes.push_back(draw());
    while (m_bytes.back() == 0)
        m_bytes.push_back(draw());
}

const CFractionalIndex& CFractionalIndex::getEmptyIndex()
{
    static const CFractionalIndex index;
    return index;
}

const CFractionalIndex& CFractionalIndex::getMiddleIndex()
{
    static const CFractionalIndex index(std::vector<std::uint8_t>{0x80});
    return index;
}

CFractionalIndex CFractionalIndex::between(const CFractionalIndex& left, const CFractionalIndex& right)
{
    AEC_ASSERT(left < right);
    std::vector<std::uint8_t> bytes = left.m_bytes;
    bytes.resize(std::max(left.m_bytes.size(), right.m_bytes.size()));
    bool isDifferent = false;
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        const std::uint8_t a = byteAt(left.m_bytes, i), b = byteAt(right.m_bytes, i);
        if (a == b)
            continue;
        // 0x40 and 0x80 give 0x7F, and the 0x80 appended below makes the result greater than the
        // left index even where no bit was free.
        bytes[i] = isDifferent ? 0xFF : a | freeBits(a, b);
        isDifferent = true;
    }
    bytes.push_back(0x80);
    return CFractionalIndex(std::move(bytes));
}

std::vector<CFractionalIndex> CFractionalIndex::generateBetween(const CFractionalIndex& left,
                                                                const CFractionalIndex& right, int count)
{
    return generateBetween(left, right, count, currentDevice());
}

std::vector<CFractionalIndex> CFractionalIndex::generateBetween(const CFractionalIndex& left,
                                                                const CFractionalIndex& right, int count,
                                                                IRandomDevice& device)
{
    AEC_ASSERT(count >= 0);
    std::vector<CFractionalIndex> result(count);
    generate(result, -1, count, left, right, device);
    return result;
}

std::string CFractionalIndex::toString() const
{
    using namespace boost::archive::iterators;
    using Encoder = base64_from_binary<transform_width<const std::uint8_t*, 6, 8>>;
    std::string text(Encoder(m_bytes.data()), Encoder(m_bytes.data() + m_bytes.size()));
    text.resize((text.size() + 3) / 4 * 4, '=');
    return text;
}

void CFractionalIndex::fromString(std::string_view text)
{
    using namespace boost::archive::iterators;
    using Decoder = transform_width<binary_from_base64<const char*>, 8, 6>;
    while (text.ends_with('='))
        text.remove_suffix(1);
    // A single character left over holds six bits, too few for a byte.
    if (text.size() % 4 == 1)
        AEC_THROW(aec::InvalidArgException, L"This is not the text of an index");
    // The decoder reads whole groups of four.
    std::string groups(text);
    groups.resize((text.size() + 3) / 4 * 4, 'A');
    std::vector<std::uint8_t> bytes(Decoder(groups.data()), Decoder(groups.data() + groups.size()));
    // Cuts off what the filling added: two characters give one byte, three give two.
    bytes.resize(text.size() * 3 / 4);
    // Text may encode zeros at the end, but the order and getBitCount rely on a last byte that
    // isn't 0.
    while (!bytes.empty() && bytes.back() == 0)
        bytes.pop_back();
    m_bytes = std::move(bytes);
}

std::uint64_t CFractionalIndex::getBitCount() const
{
    // 0x7F 0x80 has 16 bits and ends in seven zeros, which makes 9.
    return m_bytes.empty() ? 0 : m_bytes.size() * 8 - std::countr_zero(m_bytes.back());
}

bool CFractionalIndex::isValid() const
{
    return m_bytes.empty() || m_bytes[0] < 0x80 || *this == getMiddleIndex();
}

void setFractionalIndexRandomDevice(const aec::Guid& seed)
{
    g_device = std::make_unique<CDeterministicRandomDevice>(seed);
}

} // namespace common
