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

// What one part of a body is an extrusion of, if it is one. A box is one upwards.
std::optional<ExtrudedBody> findExtrusion(const MbSolid& part);

} // namespace aec::ifc
