#pragma once

#include "ifc2x3/Forward.h"

#include <memory>

class MbContour;
class MbContour3D;

namespace aec {

class CProjectExportContext;

namespace ifc {

// Contours as one curve of a file, its entities inserted.
class CIfcContourExporter
{
public:
    // A segment for each of the contour's; a full circle or ellipse becomes two halves. Null for an empty contour.
    static std::shared_ptr<IfcCompositeCurve> exportCompositeCurve(CProjectExportContext& context,
                                                                   const MbContour& contour);
    static std::shared_ptr<IfcCompositeCurve> exportCompositeCurve(CProjectExportContext& context,
                                                                   const MbContour3D& contour);

    // Straight from one end of a segment to the next, whatever the segment is. Null for an empty contour.
    static std::shared_ptr<IfcPolyline> exportPolyline(CProjectExportContext& context, const MbContour3D& contour);
};

} // namespace ifc
} // namespace aec
