#pragma once

#include "kernel/Placement3D.h"
#include "kernel/RefItem.h"

#include <optional>

class MbContour3D;
class MbRegion;
class MbSolid;

namespace aec::ifc {

// How one part of a body with curved faces was swept, if it was: what has round faces then stays round in a file, and
// takes a few lines there.

// A figure of lines, circles and ellipses in the XY plane of an orthonormal placement, carried along Z.
struct ExtrudedBody
{
    MbPlacement3D placement;
    SPtr<const MbRegion> figure;
    double height = 0;
};
std::optional<ExtrudedBody> findExtrusion(const MbSolid& part);

// A disk carried along lines and arcs.
struct RoundBar
{
    SPtr<const MbContour3D> axis;
    double radius = 0;
};
std::optional<RoundBar> findRoundBar(const MbSolid& part);

} // namespace aec::ifc
