#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Region.h"

#include <memory>
#include <vector>

namespace aec {

class CIfcImportContext;

// A window cuts all walls that it reaches, and files give each of them an opening for it. These openings share their
// body and its place. The one that is filled comes first.
struct OpeningInWall
{
    std::shared_ptr<IfcOpeningElement> opening;
    int wall;              // the entity
    SPtr<MbRegion> plan{}; // on the level, of one with a body of its own
};
using SharedOpening = std::vector<OpeningInWall>;

std::vector<SharedOpening> findSharedOpenings(const CIfcImportContext& context);

struct ImportedHole;

// Others give each wall at a corner an opening with a body of its own, and the window fills one of them. They are one
// where they overlap. The holes come with the entities of their walls.
std::vector<SharedOpening> findOpeningsInCorners(const std::vector<std::pair<int, const ImportedHole*>>& holes);

} // namespace aec
