#pragma once

#include "kernel/PolygonShell.h"
#include "kernel/Types.h"

#include <optional>

// Booleans of flat-faced bodies: the first body together with, without, or shared with all that the tools fill; tools
// may overlap. Points closer than the tolerance become one, faces of one plane, name and colour are joined. The shells
// must be closed and look outwards. No faces: nothing is left. No value: the result would not be closed, because the
// input wasn't sound.
std::optional<MbPolygonShell> combinePolygons(const MbPolygonShell& first, std::span<const MbPolygonShell* const> tools,
                                              OperationType type, double tolerance);
