#pragma once

#include "ifc2x3/Forward.h"

#include <memory>

class MbCurve;
class MbCurve3D;

namespace aec {

class CProjectExportContext;

namespace ifc {

// Kernel curves as curves of a file: a line segment becomes a polyline, an arc a circle, an ellipse or a trimmed piece
// of one, a contour a composite curve, and a free curve of the plane a polyline close to it. All entities are inserted.
// Other curves throw an AecException.
class CIfcCurveExporter
{
public:
    static std::shared_ptr<IfcCurve> convert(CProjectExportContext& context, const MbCurve& curve);
    // Contours on a plane or a cylinder, too.
    static std::shared_ptr<IfcCurve> convert(CProjectExportContext& context, const MbCurve3D& curve);
};

} // namespace ifc
} // namespace aec
