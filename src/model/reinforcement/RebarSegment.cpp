/*
 * Keeps one piece of a bar's axis as a short list of vertices whose meaning depends on the type,
 * and converts between that list and kernel curves. Moving and transforming work on the vertices
 * alone, while trimming an arc goes through its curve and back. Users are expected to ask
 * isDegenerate before toCurve, which has no curve for the type None.
 */
#include "model/reinforcement/RebarSegment.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "kernel/Arc3D.h"
#include "kernel/Line3D.h"

#include <numbers>
#include <stdexcept>

namespace aec {

bool operator==(const RebarVertex& a, const RebarVertex& b)
{
    return aecmath::isEqual(a.m_filletRadius, b.m_filletRadius) && aecmath::isEqual(a.m_axisOffset, b.m_axisOffset) &&
           aecmath::isEqual(a.m_point, b.m_point);
}

RebarSegment::RebarSegment(const RebarVertex& p1, const RebarVertex& p2, bool isLine)
    : m_vertices{p1, p2}, m_type(isLine ? RebarSegmentType::LineSegment : RebarSegmentType::Circle)
{
    AEC_ASSERT(!aecmath::isEqual(p1.m_point, p2.m_point));
}

RebarSegment::RebarSegment(const RebarVertex& p1, const RebarVertex& p2, const RebarVertex& p3)
    : m_vertices{p1, p2, p3}, m_type(RebarSegmentType::Arc)
{
    // The given point may lie anywhere on the arc, but the stored one must lie half way. On a
    // quarter circle from 0 to 90 degrees, a second point at 10 degrees is replaced by the one at
    // 45. Its radius and offset stay.
    m_vertices[1].m_point = arcMiddlePoint(p1.m_point, p2.m_point, p3.m_point);
}

RebarSegment::RebarSegment(const MbCurve3D* pSeg, double filletRadius, double axisOffset)
{
    AEC_ASSERT(pSeg);
    const auto addVertex = [&](const MbCartPoint3D& point) { m_vertices.push_back({point, filletRadius, axisOffset}); };
    addVertex(pSeg->GetLimitPoint(1));
    if (pSeg->IsA() == st_LineSegment3D) {
        m_type = RebarSegmentType::LineSegment;
        addVertex(pSeg->GetLimitPoint(2));
    } else if (pSeg->IsA() != st_Arc3D) {
        throw std::logic_error("Unsupported segment type");
    } else if (pSeg->IsClosed()) {
        m_type = RebarSegmentType::Circle;
        addVertex(static_cast<const MbArc3D*>(pSeg)->GetCentre());
    } else {
        m_type = RebarSegmentType::Arc;
        addVertex(pSeg->PointOn(pSeg->GetTMid()));
        addVertex(pSeg->GetLimitPoint(2));
    }
}

std::vector<MbCartPoint3D> RebarSegment::points() const
{
    std::vector<MbCartPoint3D> points;
    for (const RebarVertex& vertex : m_vertices)
        points.push_back(vertex.m_point);
    return points;
}

// The type goes back to None as well, so the segment then counts as degenerate.
void RebarSegment::clear()
{
    *this = RebarSegment();
}

void RebarSegment::move(const MbVector3D& shift)
{
    for (RebarVertex& vertex : m_vertices)
        vertex.m_point += shift;
}

// Only the points change. Fillet radii and axis offsets are plain lengths here, so a matrix that
// scales leaves them as they were.
void RebarSegment::transform(const MbMatrix3D& matrix)
{
    for (RebarVertex& vertex : m_vertices)
        vertex.m_point.Transform(matrix);
}

RebarSegment RebarSegment::transformed(const MbMatrix3D& matrix) const
{
    RebarSegment copy = *this;
    copy.transform(matrix);
    return copy;
}

bool RebarSegment::isDegenerate() const
{
    const auto startsAt = [&](size_t index) { return aecmath::isEqual(vertex(0).m_point, vertex(index).m_point); };
    if (m_vertices.empty())
        return true;
    switch (m_type) {
    case RebarSegmentType::LineSegment:
    case RebarSegmentType::Circle:
        return startsAt(1);
    case RebarSegmentType::Arc:
        // Both must coincide with the start. An arc whose end alone returns to its start isn't
        // degenerate, since its middle point still gives it an extent.
        return startsAt(1) && startsAt(2);
    default:
        return true;
    }
}

SPtr<MbCurve3D> RebarSegment::toCurve() const
{
    switch (m_type) {
    case RebarSegmentType::LineSegment:
        return new MbLineSegment3D(vertex(0).m_point, vertex(1).m_point);
    case RebarSegmentType::Arc:
        if (SPtr<MbArc3D> arc = MbArc3D::Create(vertex(0).m_point, vertex(1).m_point, vertex(2).m_point))
            return arc;
        return new MbLineSegment3D(vertex(0).m_point, vertex(2).m_point);
    case RebarSegmentType::Circle: {
        const MbCartPoint3D centre = vertex(1).m_point;
        const double radius = centre.DistanceToPoint(vertex(0).m_point);
        return new MbArc3D(MbPlacement3D(centre), radius, radius, 2 * std::numbers::pi);
    }
    default:
        AEC_FAIL("");
    }
}

void RebarSegment::trim(double length, bool atStart)
{
    if (m_type == RebarSegmentType::LineSegment) {
        MbCartPoint3D& moved = m_vertices.at(atStart ? 0 : 1).m_point;
        // Points from the moved end to the other, so one formula serves both ends: on a line from
        // 0 to 100, a length of 10 at the end gives 90, and -10 gives 110.
        MbVector3D inwards = m_vertices.at(atStart ? 1 : 0).m_point - moved;
        inwards.Normalize();
        moved += inwards * length;
    } else if (m_type == RebarSegmentType::Arc) {
        const SPtr<MbCurve3D> arc = toCurve();
        double t = atStart ? arc->GetTMin() : arc->GetTMax();
        // Moves t along the curve by the length, forwards from the start or backwards from the
        // end.
        arc->DistanceAlong(t, length, atStart ? 1 : -1);
        const double other = atStart ? arc->GetTMax() : arc->GetTMin();
        m_vertices[atStart ? 0 : 2].m_point = arc->PointOn(t);
        // The old middle point is no longer half way once an end has moved, so it is taken anew
        // from the curve built before the change.
        m_vertices[1].m_point = arc->PointOn((t + other) / 2);
    }
}

MbCartPoint3D arcMiddlePoint(const MbCartPoint3D& p1, const MbCartPoint3D& p2, const MbCartPoint3D& p3)
{
    AEC_ASSERT(!aecmath::isEqual(p1, p2) && !aecmath::isEqual(p1, p3) && !aecmath::isEqual(p2, p3));
    const SPtr<MbArc3D> arc = MbArc3D::Create(p1, p2, p3);
    // Points on one line have no arc through them; the second point then comes back unchanged.
    return arc ? arc->PointOn(arc->GetTMid()) : p2;
}

} // namespace aec
