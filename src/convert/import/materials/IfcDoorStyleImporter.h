#pragma once

#include "ifc2x3/Forward.h"
#include "model/openings/DoorStyleDesc.h"

namespace aec {

class ElementImport;

// What a file says of the style of a door, and what a style has no place for. All lengths are in mm.
struct ImportedDoorStyle
{
    CDoorStyleDesc style;
    std::optional<double> transomOffset; // from the lower edge of the opening up
    std::optional<double> liningOffset;
};

// Its body is left to the caller. For what makes it parametric see importWindowStyle.
ImportedDoorStyle importDoorStyle(const ElementImport& run, const std::shared_ptr<IfcDoor>& door,
                                  bool mayBeParametric = true);

} // namespace aec
