#pragma once

#include "base/Guid.h"

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace common {

class IRandomDevice;

// A place in an order: between any two there is always another one, so that nothing else has to be renumbered.
//
// It is a binary fraction 0.b1b2b3..., its bits in bytes, the first one highest. The last byte is never 0, which makes
// the order of the bytes that of the fractions. The empty index stands before all others; the middle one is a half.
class CFractionalIndex
{
public:
    CFractionalIndex() = default;
    // Somewhere between the two, so that two users who insert at one place hardly ever get the same index.
    CFractionalIndex(const CFractionalIndex& left, const CFractionalIndex& right);
    CFractionalIndex(const CFractionalIndex& left, const CFractionalIndex& right, IRandomDevice& device);

    static const CFractionalIndex& getEmptyIndex();
    static const CFractionalIndex& getMiddleIndex();

    // Always the same one. All who make an index between two others fail unless the left one is less.
    static CFractionalIndex between(const CFractionalIndex& left, const CFractionalIndex& right);
    // Ascending. The middle one is drawn first, then the upper half, then the lower.
    static std::vector<CFractionalIndex> generateBetween(const CFractionalIndex& left, const CFractionalIndex& right,
                                                         int count);
    static std::vector<CFractionalIndex> generateBetween(const CFractionalIndex& left, const CFractionalIndex& right,
                                                         int count, IRandomDevice& device);

    // Base64. Text that isn't fails and leaves the index as it was.
    std::string toString() const;
    void fromString(std::string_view text);

    // From the first bit to the last that is set.
    std::uint64_t getBitCount() const;
    // In the range from which indices are made: nothing, or above 0 and up to a half.
    bool isValid() const;

    friend auto operator<=>(const CFractionalIndex&, const CFractionalIndex&) = default;

private:
    explicit CFractionalIndex(std::vector<std::uint8_t> bytes) : m_bytes(std::move(bytes)) {}

    std::vector<std::uint8_t> m_bytes;
};

// Indices are drawn from now on as this seed wants it. Not synchronised with those who draw.
void setFractionalIndexRandomDevice(const aec::Guid& seed);

} // namespace common
