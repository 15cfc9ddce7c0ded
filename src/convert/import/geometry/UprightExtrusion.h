#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement3D.h"
#include "kernel/Region.h"

#include <optional>

namespace aec {

class CIfcMappedSweptSolid;

namespace ifc {
class CIfcMeasureFactorsProvider;
}

// A plan that is carried straight up, or down; in the coordinates of the level.
struct UprightExtrusion
{
    SPtr<MbRegion> plan; // null for several pieces
    double bottom;
    double height;

    double getTop() const { return bottom + height; }
};

// The body of a product that stands at a placement on its level. Nothing for an extrusion in another direction.
std::optional<UprightExtrusion> readUprightExtrusion(const IfcProduct& product, const CIfcMappedSweptSolid& solid,
                                                     const MbPlacement3D& productOnLevel,
                                                     const ifc::CIfcMeasureFactorsProvider& factors);

} // namespace aec
