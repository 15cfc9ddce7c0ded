#pragma once

#include <cstdint>

struct MbCube;

namespace aec {

// Knows what the host shows in its views.
class IDisplayBufferManager
{
public:
    virtual ~IDisplayBufferManager() = default;
    // The extents of the part of the building that a section or facade shows. Only the heights count.
    virtual MbCube getContentBox(std::uint32_t sectionOrFacadeId) const = 0;
};

} // namespace aec
