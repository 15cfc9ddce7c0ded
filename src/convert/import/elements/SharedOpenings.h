#pragma once

#include "ifc2x3/Forward.h"

#include <memory>
#include <vector>

namespace aec {

class CIfcImportContext;

// A window cuts all walls that it reaches, and files give each of them an opening for it. These openings share their
// body and its place. The one that is filled comes first.
struct OpeningInWall
{
    std::shared_ptr<IfcOpeningElement> opening;
    int wall; // the entity
};
using SharedOpening = std::vector<OpeningInWall>;

std::vector<SharedOpening> findSharedOpenings(const CIfcImportContext& context);

} // namespace aec
