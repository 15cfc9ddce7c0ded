#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/RefItem.h"

class MbCurve;
class MbCurve3D;

namespace aec::ifc {

class CIfcMeasureFactorsProvider;

// The curves of a file, in mm: circles, ellipses, polylines and pieces of them; in space composite curves, too. A
// polyline of two points is a line segment, a longer one a contour. Pieces without length are left out, but a line
// segment may have none. Other curves throw an IfcImportException that names them; the answer is never null.
class CIfcCurveImporter
{
public:
    static SPtr<MbCurve> convert(const IfcCurve& curve, const CIfcMeasureFactorsProvider& factors);
    static SPtr<MbCurve3D> convert3D(const IfcCurve& curve, const CIfcMeasureFactorsProvider& factors);
};

} // namespace aec::ifc
