/*
 * Turns a contour into one composite curve or one polyline. For the composite, each segment is
 * converted by CIfcCurveExporter, which may come back here for a nested contour, and gets a code
 * for how smoothly it meets the next. One template serves contours of the plane and of space.
 * Parts are inserted before the whole that refers to them.
 */
#include "convert/export/geometry/IfcContourExporter.h"

#include "aecmath/Precise.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/ProjectExportContext.h"
#include "convert/export/geometry/IfcCurveExporter.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcCompositeCurve.h"
#include "ifc2x3/IfcCompositeCurveSegment.h"
#include "ifc2x3/IfcPolyline.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"

namespace aec::ifc {

namespace {

// How smoothly a segment runs into the next one.
template <class Curve>
IfcTransitionCode getTransitionCode(const Curve& segment, const Curve& next)
{
    // Limit 2 is the end of this segment and limit 1 the start of the next. Curvature matters only
    // where the tangents agree: two lines in one direction have 0 on both sides and get the
    // strongest code.
    if (!segment.GetLimitTangent(2).Colinear(next.GetLimitTangent(1)))
        return IfcTransitionCode::CONTINUOUS;
    const double curvature = std::abs(segment.Curvature(segment.GetTMax()));
    const double nextCurvature = std::abs(next.Curvature(next.GetTMin()));
    return aecmath::MetricPrecise::equal(curvature, nextCurvature) ? IfcTransitionCode::CONTSAMEGRADIENTSAMECURVATURE
                                                                   : IfcTransitionCode::CONTSAMEGRADIENT;
}

template <class Curve, class Contour>
std::shared_ptr<IfcCompositeCurve> exportSegments(CProjectExportContext& context, const Contour& contour)
{
    std::vector<SPtr<Curve>> segments;
    for (const SPtr<Curve>& segment : contour.GetSegments()) {
        // A closed arc would be converted to a bare circle or ellipse, but IFC wants a bounded
        // curve as the parent of a composite segment. The halves come out as trimmed curves.
        if (segment->IsClosed()) {
            segments.push_back(segment->Trimmed(segment->GetTMin(), segment->GetTMid()));
            segments.push_back(segment->Trimmed(segment->GetTMid(), segment->GetTMax()));
        } else {
            segments.push_back(segment);
        }
    }
    // No entity has been made so far, so an empty contour leaves nothing behind.
    if (segments.empty())
        return nullptr;

    auto composite = context.makeEntity<IfcCompositeCurve>();
    for (size_t i = 0; i < segments.size(); ++i) {
        auto segment = context.makeEntity<IfcCompositeCurveSegment>();
        segment->m_ParentCurve = CIfcCurveExporter::convert(context, *segments[i]);
        segment->m_SameSense = true;
        // Only an open contour has an end without a successor. In a closed one of 4 segments,
        // segment 3 is compared with segment (3 + 1) % 4 = 0.
        if (i + 1 == segments.size() && !contour.IsClosed())
            segment->m_Transition = IfcTransitionCode::DISCONTINUOUS;
        else
            segment->m_Transition = getTransitionCode(*segments[i], *segments[(i + 1) % segments.size()]);
        context.insertEntity(segment);
        composite->m_Segments.push_back(segment);
    }
    context.insertEntity(composite);
    return composite;
}

} // namespace

std::shared_ptr<IfcCompositeCurve> CIfcContourExporter::exportCompositeCurve(CProjectExportContext& context,
                                                                             const MbContour& contour)
{
    return exportSegments<MbCurve>(context, contour);
}

std::shared_ptr<IfcCompositeCurve> CIfcContourExporter::exportCompositeCurve(CProjectExportContext& context,
                                                                             const MbContour3D& contour)
{
    return exportSegments<MbCurve3D>(context, contour);
}

std::shared_ptr<IfcPolyline> CIfcContourExporter::exportPolyline(CProjectExportContext& context,
                                                                 const MbContour3D& contour)
{
    if (contour.GetSegmentsCount() == 0)
        return nullptr;
    auto line = context.makeEntity<IfcPolyline>();
    // After this start only ends are added, so each segment must begin where the one before it
    // stopped. Three segments give four points, and a closed contour repeats its first point as
    // the last.
    line->m_Points = {makeIfcCartesianPoint3D(context, contour.GetSegment(0)->GetLimitPoint(1))};
    for (const SPtr<MbCurve3D>& segment : contour.GetSegments())
        line->m_Points.push_back(makeIfcCartesianPoint3D(context, segment->GetLimitPoint(2)));
    context.insertEntity(line);
    return line;
}

} // namespace aec::ifc
