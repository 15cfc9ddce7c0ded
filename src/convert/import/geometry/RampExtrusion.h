#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement3D.h"
#include "kernel/Point.h"

namespace aec {

class CIfcMappedSweptSolid;

namespace drawing {
enum class eRampFormType : int;
}

namespace ifc {
class CIfcMeasureFactorsProvider;
}

// What a ramp is, as far as its body says: its centre line from the low end to the high one, in plan; how high its
// surface starts above the level, and how far it rises; in mm.
struct RampExtrusion
{
    drawing::eRampFormType form;
    MbCartPoint begin, end;
    double elevation;
    double height;
    double width;
    double thickness; // vertical
};

// Reads a wedge or a sloped slab with upright ends, whether it was extruded across the ramp from its side view or
// vertically from a sloped rectangle. Any other body throws an IfcImportException that names the product, which stands
// at the placement on its level.
RampExtrusion readRampExtrusion(const IfcProduct& product, const CIfcMappedSweptSolid& solid,
                                const MbPlacement3D& productOnLevel, const ifc::CIfcMeasureFactorsProvider& factors);

} // namespace aec
