#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/RefItem.h"

class MbContour;

namespace aec::ifc {

class CIfcMeasureFactorsProvider;

// A plain or rational Bezier curve in the plane, in mm, followed within 0.001 mm.
SPtr<MbContour> importBezierCurve(const IfcBezierCurve& curve, const CIfcMeasureFactorsProvider& factors);

} // namespace aec::ifc
