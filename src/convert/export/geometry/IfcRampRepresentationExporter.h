#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement3D.h"

#include <memory>
#include <optional>

namespace aec {

class CProjectExportContext;

namespace drawing {
class CRamp;
}

// The body of a straight ramp, as one extruded solid in a frame of its own on the ramp's level.
struct RampBody
{
    MbPlacement3D placement;
    std::shared_ptr<IfcExtrudedAreaSolid> solid;
};

class CIfcRampRepresentationExporter
{
public:
    // Nothing for a ramp on an arc, one that doesn't rise or has no extent, or one of a form that the library doesn't
    // know.
    static std::optional<RampBody> exportStraightRamp(CProjectExportContext& context, const drawing::CRamp& ramp);

    // A sloped rectangle that goes straight down: X runs up the slope, Z looks down from it.
    static MbPlacement3D getThickenedRampPlacement(const drawing::CRamp& ramp);
    // A triangle that goes across, from the left edge to the right one: X runs along the ramp, Y up.
    static MbPlacement3D getSolidRampPlacement(const drawing::CRamp& ramp);
};

} // namespace aec
