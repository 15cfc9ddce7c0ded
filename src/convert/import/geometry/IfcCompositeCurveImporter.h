#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/RefItem.h"

class MbContour;

namespace aec::ifc {

class CIfcMeasureFactorsProvider;

// In the plane, the small gaps between its segments closed. Throws an IfcImportException for a curve that falls apart,
// crosses itself without saying so, or isn't closed although its last segment says so.
SPtr<MbContour> importCompositeCurve(const IfcCompositeCurve& curve, const CIfcMeasureFactorsProvider& factors);

} // namespace aec::ifc
