#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement3D.h"

#include <memory>
#include <vector>

namespace aec {

class IModelObject;
struct ElementExport;

// What the roofs over a wall or column leave of its body, which is given as it is without them: the body itself where
// none cuts it. Else it is clipped by the undersides of the roofs where that is exact, or less the piece that they take
// away, or written face by face. The placement is that of the body in the coordinates of the model, upright, without
// the move of an assembly instance.
std::vector<std::shared_ptr<IfcRepresentationItem>> cutByRoofs(const ElementExport& run, const IModelObject& shape,
                                                               const MbPlacement3D& placement,
                                                               const std::shared_ptr<IfcSweptAreaSolid>& body);

} // namespace aec
