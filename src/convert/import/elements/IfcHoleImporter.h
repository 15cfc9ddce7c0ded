#pragma once

#include "convert/import/ElementImport.h"
#include "convert/import/elements/OpeningCuts.h"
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

// For an opening that cuts several walls, round their corners too if it may turn. They are joined already. Nothing when
// the model has no opening that takes the same as in the file out of all of them.
std::optional<ImportedHole> importSharedHole(const ElementImport& run,
                                             const std::shared_ptr<IfcOpeningElement>& opening,
                                             const IObjectProvider& walls, std::span<const CutWall> cutWalls,
                                             bool mayTurn);

// Whether the opening takes nothing out of its wall: some files give a wall those of its neighbours, too.
bool passesBy(const ElementImport& run, const IfcOpeningElement& source, const drawing::CWall& wall,
              const SPtr<MbRegion>& plan);

} // namespace aec
