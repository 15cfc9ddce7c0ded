#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement3D.h"

#include <memory>
#include <vector>

namespace aec {

struct ElementExport;

namespace drawing {
class CHole;
}

struct IfcHoleOpening
{
    std::shared_ptr<IfcOpeningElement> opening;
    bool isInHostWall;       // one along which the hole runs, not one that it only reaches
    MbPlacement3D placement; // on the level of the hole
};

// Writes the opening that a hole makes in each exported wall that it really cuts. Walls come first, therefore. Empty
// when it cuts none. Throws an AecException for a hole without a shape.
std::vector<IfcHoleOpening> exportHole(const ElementExport& run, const drawing::CHole& hole);

} // namespace aec
