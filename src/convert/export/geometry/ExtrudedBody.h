#pragma once

#include "kernel/Placement3D.h"
#include "kernel/RefItem.h"

#include <optional>

class MbRegion;
class MbSolid;

namespace aec::ifc {

// A figure of lines, circles and ellipses in the XY plane of an orthonormal placement, carried along Z.
struct ExtrudedBody
{
    MbPlacement3D placement;
    SPtr<const MbRegion> figure;
    double height = 0;
};

// Bodies with no more faces than this leave as these faces: any program reads them, and they are short enough.
inline constexpr size_t c_fewFaces = 24;

// What one part with curved or with many faces is an extrusion of, if it is one. A round column then stays round in a
// file, and a wall with round holes takes a fifth of the space.
std::optional<ExtrudedBody> findExtrusion(const MbSolid& part);

} // namespace aec::ifc
