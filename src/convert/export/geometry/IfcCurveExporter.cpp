/*
 * Writes curves of the plane and of space as IFC curves, chosen by their kind tag. Contours go to
 * CIfcContourExporter, which calls convert again for each segment, so the two classes work
 * recursively. Curves on a surface are first made into space curves and then sent through convert
 * once more. Templates hold what plane and space have in common, and overloads on the point or arc
 * type supply the rest. A kind without a case throws.
 */
#include "convert/export/geometry/IfcCurveExporter.h"

#include "base/Exceptions.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/ProjectExportContext.h"
#include "convert/export/geometry/IfcContourExporter.h"
#include "ifc2x3/IfcAxis2Placement2D.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcCircle.h"
#include "ifc2x3/IfcCompositeCurve.h"
#include "ifc2x3/IfcEllipse.h"
#include "ifc2x3/IfcPolyline.h"
#include "ifc2x3/IfcTrimmedCurve.h"
#include "kernel/Arc.h"
#include "kernel/Arc3D.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Line.h"
#include "kernel/Line3D.h"
#include "kernel/Numeric.h"
#include "kernel/SurfaceCurve.h"

#include <numbers>

namespace aec::ifc {

namespace {

std::shared_ptr<IfcCartesianPoint> makePoint(CProjectExportContext& context, const MbCartPoint& point)
{
    return makeIfcCartesianPoint2D(context, point);
}

std::shared_ptr<IfcCartesianPoint> makePoint(CProjectExportContext& context, const MbCartPoint3D& point)
{
    return makeIfcCartesianPoint3D(context, point);
}

template <class Curve>
std::shared_ptr<IfcPolyline> exportLineSegment(CProjectExportContext& context, const Curve& segment)
{
    auto line = context.makeEntity<IfcPolyline>();
    line->m_Points = {makePoint(context, segment.GetLimitPoint(1)), makePoint(context, segment.GetLimitPoint(2))};
    context.insertEntity(line);
    return line;
}

// Files know no other curves, so they leave as lines that stay within a tenth of a millimetre.
std::shared_ptr<IfcPolyline> exportFreeCurve(CProjectExportContext& context, const MbCurve& curve)
{
    constexpr double maxGap = 0.1;
    const double from = curve.GetTMin(), length = curve.GetTMax() - from;
    // Curve and chord are compared at the same parameter, not at their shortest distance, so the
    // test is at least as strict as the true gap at the probed points.
    const auto isClose = [&](int pieces) {
        for (int i = 0; i < pieces; ++i) {
            // The length is multiplied first, in floating point. With i / pieces in brackets the
            // division would be one of whole numbers and give 0.
            const MbCartPoint a = curve.PointOn(from + length * i / pieces),
                              b = curve.PointOn(from + length * (i + 1) / pieces);
            for (const double part : numeric::probes)
                if (curve.PointOn(from + length * (i + part) / pieces).DistanceToPoint(a + (b - a) * part) > maxGap)
                    return false;
        }
        return true;
    };
    // Doubling ends at 1024 pieces, which are taken without a further test, so a sharp bend cannot
    // make the line grow without end. That limit means 1025 points.
    int pieces = 4;
    while (pieces < 1024 && !isClose(pieces))
        pieces *= 2;
    auto line = context.makeEntity<IfcPolyline>();
    for (int i = 0; i <= pieces; ++i)
        line->m_Points.push_back(makePoint(context, curve.PointOn(from + length * i / pieces)));
    context.insertEntity(line);
    return line;
}

// The frame of a plane arc is one of the plane, that of a space arc one of space.
IfcAxis2Placement exportPlacement(CProjectExportContext& context, const MbArc& arc)
{
    return createIfcAxis2Placement2D(context, arc.GetPlacement());
}

IfcAxis2Placement exportPlacement(CProjectExportContext& context, const MbArc3D& arc)
{
    return createIfcAxis2Placement3D(context, arc.GetPlacement());
}

// The whole circle or ellipse on which the arc lies.
template <class Arc>
std::shared_ptr<IfcConic> exportConic(CProjectExportContext& context, const Arc& arc)
{
    std::shared_ptr<IfcConic> conic;
    if (arc.IsCircle()) {
        auto circle = context.makeEntity<IfcCircle>();
        circle->m_Radius = arc.GetRadius();
        conic = circle;
    } else {
        auto ellipse = context.makeEntity<IfcEllipse>();
        ellipse->m_SemiAxis1 = arc.GetRadiusA();
        ellipse->m_SemiAxis2 = arc.GetRadiusB();
        conic = ellipse;
    }
    // The trims in exportArc are angles in this frame, so both must come from the same arc.
    conic->m_Position = exportPlacement(context, arc);
    context.insertEntity(conic);
    return conic;
}

bool isClockwise(const MbArc& arc)
{
    return arc.IsClockwise();
}

bool isClockwise(const MbArc3D&)
{
    // Makes the sense agreement true for each space arc: it is taken to run from its first trim to
    // its second in the positive sense of its own frame.
    return false;
}

double toFullTurn(double angle)
{
    const double turn = 2 * std::numbers::pi;
    // floor goes down for negative angles too: a quarter turn backwards gives -1 and becomes three
    // quarters forwards, while one and a quarter turns become a quarter.
    return angle - std::floor(angle / turn) * turn;
}

template <class Arc>
std::shared_ptr<IfcCurve> exportArc(CProjectExportContext& context, const Arc& arc)
{
    const auto conic = exportConic(context, arc);
    // A closed arc has no ends, and its trims, a full turn apart, would fall on one angle after
    // toFullTurn.
    if (arc.IsClosed())
        return conic;
    auto trimmed = context.makeEntity<IfcTrimmedCurve>();
    trimmed->m_BasisCurve = conic;
    // An arc through angle zero, say from three quarters of a turn to one quarter, has a first
    // trim larger than the second. That is valid on a periodic curve, where the sense tells which
    // way round to go. The angles stay in radians here.
    trimmed->m_Trim1 = {IfcParameterValue(toFullTurn(arc.GetTrim1()))};
    trimmed->m_Trim2 = {IfcParameterValue(toFullTurn(arc.GetTrim2()))};
    trimmed->m_SenseAgreement = !isClockwise(arc);
    trimmed->m_MasterRepresentation = IfcTrimmingPreference::PARAMETER;
    context.insertEntity(trimmed);
    return trimmed;
}

template <class Contour>
std::shared_ptr<IfcCurve> exportContour(CProjectExportContext& context, const Contour& contour)
{
    // A full circle that is a contour by itself leaves whole this way; the composite curve would
    // cut it into halves.
    if (contour.GetSegmentsCount() == 1 && contour.IsClosed())
        return CIfcCurveExporter::convert(context, *contour.GetSegment(0));
    return CIfcContourExporter::exportCompositeCurve(context, contour);
}

// What a straight piece in the parameters of a cylinder is in space: a line, or a part of a circle.
SPtr<MbCurve3D> convertSurfaceSegment(const MbSurface& surface, const MbCurve& segment)
{
    const auto pointAt = [&](double t) { return surface.PointOn(segment.PointOn(t)); };
    // Counts on the parameter of a line segment running from 0 to 1.
    const MbCartPoint3D from = pointAt(0), middle = pointAt(0.5), to = pointAt(1);
    // Once round the cylinder the ends meet, and the start and the middle alone fix no circle. The
    // points at one and two thirds do.
    if (from == to)
        return MbArc3D::Create(from, pointAt(1. / 3), pointAt(2. / 3), true);
    // Three points in a line, as on a piece along the axis, give no arc, and the line below takes
    // over.
    if (SPtr<MbArc3D> arc = MbArc3D::Create(from, middle, to))
        return arc;
    return new MbLineSegment3D(from, to);
}

SPtr<MbCurve3D> convertSurfaceContour(const MbContourOnSurface& curve)
{
    // A plane curve is carried over whole, so its segments may be of kinds that would throw
    // further down.
    if (const auto plane = curve.GetPlaneCurve())
        return MakeCurve3D(*plane->curve, plane->placement);
    if (curve.GetSurface()->IsA() != st_CylinderSurface)
        AEC_THROW(AecException, L"Unsupported surface type");
    const SPtr<MbContour3D> contour = new MbContour3D;
    for (const SPtr<MbCurve>& segment : curve.GetContour().GetSegments()) {
        if (segment->IsA() != pt_LineSegment)
            AEC_THROW(AecException, L"Unknown curve type");
        contour->AddSegment(convertSurfaceSegment(*curve.GetSurface(), *segment));
    }
    return contour;
}

} // namespace

std::shared_ptr<IfcCurve> CIfcCurveExporter::convert(CProjectExportContext& context, const MbCurve& curve)
{
    switch (curve.IsA()) {
    case pt_LineSegment:
        return exportLineSegment(context, curve);
    case pt_Arc:
        return exportArc(context, static_cast<const MbArc&>(curve));
    case pt_Contour:
        return exportContour(context, static_cast<const MbContour&>(curve));
    case pt_Hermit:
        return exportFreeCurve(context, curve);
    default:
        AEC_THROW(AecException, L"Unknown curve type");
    }
}

std::shared_ptr<IfcCurve> CIfcCurveExporter::convert(CProjectExportContext& context, const MbCurve3D& curve)
{
    switch (curve.IsA()) {
    case st_LineSegment3D:
        return exportLineSegment(context, curve);
    case st_Arc3D:
        return exportArc(context, static_cast<const MbArc3D&>(curve));
    case st_Contour3D:
        return exportContour(context, static_cast<const MbContour3D&>(curve));
    case st_ContourOnSurface:
        // The temporary pointer keeps the new space curve alive until the inner convert has
        // returned.
        return convert(context, *convertSurfaceContour(static_cast<const MbContourOnSurface&>(curve)));
    default:
        AEC_THROW(AecException, L"Unknown curve type");
    }
}

} // namespace aec::ifc
