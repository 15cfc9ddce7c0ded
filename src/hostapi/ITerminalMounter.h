#pragma once

#include "kernel/Point3D.h"

#include <cstdint>
#include <optional>

namespace activity {

struct TerminalMounting
{
    std::uint32_t hostId; // a wall, column, slab or beam
    MbVector3D faceNormal;
};

// Finds what a device at a point is mounted on.
class ITerminalMounter
{
public:
    virtual ~ITerminalMounter() = default;
    virtual std::optional<TerminalMounting> mount(const MbCartPoint3D& position) const = 0;
};

} // namespace activity
