#pragma once

#include "convert/core/ElementImport.h"
#include "model/openings/Hole.h"
#include "model/openings/WallHoleCoupling.h"

#include <optional>

class MbRegion;

namespace aec {

namespace drawing {
class CWall;
}

// An opening of a file as an opening of the model. It becomes one when it is coupled with its wall at the position.
struct ImportedHole
{
    std::shared_ptr<IfcOpeningElement> source;
    std::unique_ptr<drawing::CHole> hole; // a door when a door fills it, else a window
    drawing::HolePositionParam position;
};

// For a wall that isn't in the model yet and covers the given plan. Nothing when the model has no opening that takes
// the same out of the wall.
std::optional<ImportedHole> importHole(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& opening,
                                       const drawing::CWall& wall, const SPtr<MbRegion>& plan);

} // namespace aec
