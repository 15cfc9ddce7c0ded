#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/RefItem.h"

class MbContour;

namespace aec {

namespace ifc {
class CIfcMeasureFactorsProvider;
}

// A plane curve of a file as a contour, in mm: composite and Bezier curves, polylines, circles and ellipses. The
// contour is closed only when the curve is. Other curves throw an IfcImportException that names them; the answer is
// never null.
class CIfcContourImporter
{
public:
    static SPtr<MbContour> convert(const IfcCurve& curve, const ifc::CIfcMeasureFactorsProvider& factors);
};

} // namespace aec
