#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Point3D.h"

#include <vector>

namespace aec::ifc {

class CIfcMeasureFactorsProvider;

// The corners of a face's boundary, in mm, none twice in a row. Curved edges come as many short ones.
std::vector<MbCartPoint3D> importLoop(const IfcLoop& loop, const CIfcMeasureFactorsProvider& factors);

} // namespace aec::ifc
