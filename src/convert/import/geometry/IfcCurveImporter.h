#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/RefItem.h"

class MbContour;
class MbCurve;
class MbCurve3D;

namespace aec::ifc {

class CIfcMeasureFactorsProvider;

// The curves of a file, in mm. What can't be converted throws an IfcImportException that names the curve; the answer is
// never null.
class CIfcCurveImporter
{
public:
    // In the plane: circles, ellipses, polylines and trimmed curves. A polyline of two points is a line segment, a
    // longer one a contour. Composite curves are CIfcContourImporter's business.
    static SPtr<MbCurve> convert(const IfcCurve& curve, const CIfcMeasureFactorsProvider& factors);

    // In space: circles, polylines, trimmed and composite curves.
    static SPtr<MbCurve3D> convert3D(const IfcCurve& curve, const CIfcMeasureFactorsProvider& factors);

    // Without the pieces that have no length; the contour may be empty, and is closed only when the last point is the
    // first one.
    static SPtr<MbContour> makePolylineContour(const IfcPolyline& polyline, const CIfcMeasureFactorsProvider& factors);
};

} // namespace aec::ifc
