#pragma once

#include "convert/import/ElementImport.h"
#include "kernel/Region.h"
#include "model/openings/Hole.h"
#include "model/openings/WallHoleCoupling.h"

#include <optional>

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
    SPtr<MbRegion> plan; // what the file's opening covers of the level
};

// For a wall that isn't in the model yet and covers the given plan. Nothing when the model has no opening that takes
// the same out of the wall.
std::optional<ImportedHole> importHole(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& opening,
                                       const drawing::CWall& wall, const SPtr<MbRegion>& plan);

// Whether the opening, laid at its place among joined walls, takes the same out of this one of them as in the file.
bool cutsTheSame(const ImportedHole& opening, const drawing::CHole& laid, const IObjectProvider& walls,
                 std::uint32_t wallId, const SPtr<MbRegion>& plan);

} // namespace aec
