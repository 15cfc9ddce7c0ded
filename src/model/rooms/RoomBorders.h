#pragma once

#include "kernel/Region.h"

namespace aec::drawing {

// Rooms may share a space, such as a kitchen that is open to its hall. Files give them outlines that touch, and that
// border stays when the walls of the space change.
//
// The part of the space in which the seed of a room lies. The outline is the one that the room had, the others are
// those of its neighbours. All of the space when it touches none of them.
SPtr<MbRegion> cutAtBorders(const SPtr<MbRegion>& space, const MbRegion& outline,
                            std::span<const SPtr<MbRegion>> others, const MbCartPoint& seed);

// Whether two outlines touch along a stretch, from both sides.
bool haveBorder(const MbRegion& a, const SPtr<MbRegion>& b);

} // namespace aec::drawing
