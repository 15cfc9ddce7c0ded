#pragma once

#include "kernel/Placement3D.h"

#include <cstdint>

namespace aec {

class IObjectProvider;

// How sockets, lamps and boards stand on what they are mounted on: Z points out of the surface, X is level on a wall or
// a column, runs along a beam, and is the world's on a slab.
class CElectricalObjectPlacementCalculator
{
public:
    explicit CElectricalObjectPlacementCalculator(const IObjectProvider& provider) : m_provider(provider) {}

    // In the coordinates of the model. ReservedItemId::ItemNoName for no host gives the axes of the world; fails for a
    // host that is gone, or on which nothing can be mounted.
    MbPlacement3D calculate(const MbCartPoint3D& point, std::uint32_t hostId, const MbVector3D& normal) const;

private:
    const IObjectProvider& m_provider;
};

} // namespace aec
