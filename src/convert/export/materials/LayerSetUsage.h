#pragma once

#include "ifc2x3/Forward.h"

#include <memory>

namespace aec {

class CProjectExportContext;

// Where the layers of an element lie. The first one begins at the offset, which counts along the axis from the
// element's reference line or plane; the others follow in the sense of the axis (1) or against it (-1). The axis is
// AXIS2, across a wall, or AXIS3, through a slab.
std::shared_ptr<IfcMaterialLayerSetUsage> createLayerSetUsage(CProjectExportContext& context,
                                                              const std::shared_ptr<IfcMaterialLayerSet>& layerSet,
                                                              const IfcLayerSetDirectionEnum& axis, int sense,
                                                              double offset);

} // namespace aec
