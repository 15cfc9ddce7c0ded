#pragma once

#include "kernel/PolygonShell.h"
#include "kernel/Types.h"

#include <optional>

// Booleans of flat-faced bodies: the first body together with, without, or shared with all that the tools fill; tools
// may overlap. Points closer than the tolerance become one, faces of one plane, name and colour are joined. The shells
// must look outwards and be closed; the first may have gaps, which the result then has, too. No faces: nothing is left.
// No value: the result would have other gaps, because the input wasn't sound.
std::optional<MbPolygonShell> combinePolygons(const MbPolygonShell& first, std::span<const MbPolygonShell* const> tools,
                                              OperationType type, double tolerance);

// Faces that enclose nothing, without (bo_Difference) or only with (bo_Intersect) what lies in the tools.
std::optional<MbPolygonShell> cutSheet(const MbPolygonShell& sheet, std::span<const MbPolygonShell* const> tools,
                                       OperationType type, double tolerance);
