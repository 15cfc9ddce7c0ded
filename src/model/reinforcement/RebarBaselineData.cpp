/*
 * Turns kernel curves into bar segments and back into a contour. appendCurve takes contours and
 * curves on surfaces apart, calling itself until lines and arcs are left, which become segments in
 * the order they are met. surfaceLineToCurve3D helps it by bringing a line from a surface's
 * parameters into space.
 */
#include "model/reinforcement/RebarBaselineData.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "kernel/Arc3D.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Line3D.h"
#include "kernel/SurfaceCurve.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace aec {

const RebarVertex& CRebarBaselineData::frontPoint() const
{
    AEC_ASSERT(!empty());
    return front().vertex(0);
}

const RebarVertex& CRebarBaselineData::backPoint() const
{
    AEC_ASSERT(!empty());
    return back().vertex(back().size() - 1);
}

void CRebarBaselineData::move(const MbVector3D& shift)
{
    for (RebarSegment& segment : m_segments)
        segment.move(shift);
}

void CRebarBaselineData::transform(const MbMatrix3D& matrix)
{
    for (RebarSegment& segment : m_segments)
        segment.transform(matrix);
}

CRebarBaselineData CRebarBaselineData::transformed(const MbMatrix3D& matrix) const
{
    // The change is made on a copy, so this also works for a baseline that bars share as const.
    CRebarBaselineData copy = *this;
    copy.transform(matrix);
    return copy;
}

SPtr<MbContour3D> CRebarBaselineData::toContour() const
{
    // An empty baseline gives a contour without segments, not null.
    const SPtr<MbContour3D> contour = new MbContour3D;
    for (const RebarSegment& segment : m_segments)
        contour->AddSegment(segment.toCurve());
    return contour;
}

bool operator<(const CRebarBaselineData& a, const CRebarBaselineData& b)
{
    if (a.size() != b.size())
        return a.size() < b.size();
    // Positions don't count: vertex counts 2, 2, 3 come before 2, 3, 2. Baselines with equal
    // counts are equivalent, so a set sorted by this would keep one of them.
    return std::ranges::lexicographical_compare(a, b, {}, &RebarSegment::size, &RebarSegment::size);
}

void CRebarBaselineData::appendCurve(const MbCurve3D* pCurve)
{
    AEC_ASSERT(pCurve);
    switch (pCurve->IsA()) {
    case st_LineSegment3D:
    case st_Arc3D:
        m_segments.emplace_back(pCurve);
        break;
    case st_Contour3D:
        // Contours within contours are flattened in order. When a later piece throws, the segments
        // appended before it stay.
        for (const SPtr<MbCurve3D>& segment : static_cast<const MbContour3D&>(*pCurve).GetSegments())
            appendCurve(segment.get());
        break;
    case st_ContourOnSurface: {
        const auto& contour = static_cast<const MbContourOnSurface&>(*pCurve);
        const MbSurface& surface = *contour.GetSurface();
        if (surface.IsA() == st_Plane) {
            const auto plane = contour.GetPlaneCurve();
            AEC_ASSERT(plane);
            // The planar contour becomes one curve in space, which the nested call then takes
            // apart by its own type.
            appendCurve(MakeCurve3D(*plane->curve, plane->placement).get());
        } else if (surface.IsA() == st_CylinderSurface) {
            // Segments are converted singly, as surfaceLineToCurve3D asserts that it gets a
            // straight line in the parameters.
            for (const SPtr<MbCurve>& segment : contour.GetContour().GetSegments())
                appendCurve(surfaceLineToCurve3D(surface, *segment).get());
        } else {
            throw std::logic_error("Unsupported surface type");
        }
        break;
    }
    case st_SurfaceCurve: {
        const auto& curve = static_cast<const MbSurfaceCurve&>(*pCurve);
        appendCurve(surfaceLineToCurve3D(*curve.GetSurface(), *curve.GetCurve()).get());
        break;
    }
    default:
        AEC_FAIL("");
    }
}

SPtr<MbCurve3D> surfaceLineToCurve3D(const MbSurface& surface, const MbCurve& line)
{
    AEC_ASSERT(line.IsA() == pt_LineSegment);
    const MbCartPoint3D from = surface.PointOn(line.GetStartPoint()), to = surface.PointOn(line.GetEndPoint());
    const MbCartPoint3D middle = surface.PointOn(line.PointOn(line.GetTMid()));
    const SPtr<MbCurve3D> straight = new MbLineSegment3D(from, to);
    // On a cylinder, a line along the axis has its middle on the chord and stays straight; one
    // around the axis bows away from it and becomes an arc.
    if (straight->IsPointOn(middle, aecmath::MetricPrecise::epsilon()))
        return straight;
    if (!aecmath::isEqual(from, to))
        return MbArc3D::Create(from, middle, to);
    // After a full turn start and end coincide, and with the middle they are just two distinct
    // points, too few for a circle. A point at a quarter is the third: for parameters 0 to 8, the
    // points at 0, 2 and 4 are used.
    const MbCartPoint3D quarter = surface.PointOn(line.PointOn(std::lerp(line.GetTMin(), line.GetTMax(), 0.25)));
    return MbArc3D::Create(from, quarter, middle, true);
}

} // namespace aec
