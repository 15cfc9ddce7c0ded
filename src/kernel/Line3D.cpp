/*
 * Moves, compares, measures, trims and projects straight curves in space. Both the line and the
 * segment trim through one helper and project by dropping the height over the plane, and both hand
 * their curve name on to the result. Where nothing of any length would be left, trimming and
 * projecting give null, so callers have to check.
 */
#include "kernel/Line3D.h"

#include "kernel/Line.h"

namespace {

// Runs from `from` to `to`, so a caller that swaps its two parameters gets the piece reversed.
SPtr<MbCurve3D> piece(const MbCurve3D& source, const MbCartPoint3D& from, const MbCartPoint3D& to)
{
    if (from.DistanceToPoint(to) <= Math::LengthEps)
        return nullptr;
    SPtr<MbCurve3D> result = new MbLineSegment3D(from, to);
    result->SetCurveName(source.GetCurveName());
    return result;
}

// `into` must lead to the plane's own axes; leaving out z is then a projection square to the
// plane.
MbCartPoint planePoint(const MbCartPoint3D& p, const MbMatrix3D& into)
{
    const MbCartPoint3D local = p * into;
    return {local.x, local.y};
}

} // namespace

void MbLine3D::Transform(const MbMatrix3D& matrix)
{
    m_axis = MbAxis3D(m_axis.origin * matrix, m_axis.direction * matrix);
}

bool MbLine3D::IsSame(const MbCurve3D& other, double accuracy) const
{
    if (other.IsA() != st_Line3D)
        return false;
    const auto& line = static_cast<const MbLine3D&>(other);
    // The origins may differ along the line: along x, origins (0, 0, 0) and (5, 0, 0) are the same
    // line, though parameters differ by 5. Opposite directions are not the same.
    return (m_axis.direction - line.m_axis.direction).MaxFactor() <= accuracy &&
           m_axis.PointProjection(line.m_axis.origin).IsSame(line.m_axis.origin, accuracy);
}

SPtr<MbCurve> MbLine3D::GetProjection(const MbPlacement3D& placement) const
{
    const MbMatrix3D into = placement.GetMatrixInto();
    const MbVector3D along = m_axis.direction * into;
    // A line square to the plane shrinks to a point and has no direction there.
    if (MbVector(along.x, along.y).IsDegenerate())
        return nullptr;
    // Parameters don't carry over: with a direction of (0.6, 0, 0.8) in the plane's axes, 10 along
    // the line is only 6 in the projection.
    SPtr<MbCurve> result = new MbLine(planePoint(m_axis.origin, into), MbDirection(along.x, along.y));
    result->SetCurveName(GetCurveName());
    return result;
}

SPtr<MbCurve3D> MbLine3D::Trimmed(double t1, double t2, int) const
{
    return piece(*this, PointOn(t1), PointOn(t2));
}

MbLineSegment3D::MbLineSegment3D(const MbLineSegment& segment, const MbPlacement3D& placement)
    : m_point1(placement.PointOn(segment.GetPoint1())), m_point2(placement.PointOn(segment.GetPoint2()))
{}

void MbLineSegment3D::Transform(const MbMatrix3D& matrix)
{
    m_point1.Transform(matrix);
    m_point2.Transform(matrix);
}

bool MbLineSegment3D::IsSame(const MbCurve3D& other, double accuracy) const
{
    if (other.IsA() != st_LineSegment3D)
        return false;
    const auto& segment = static_cast<const MbLineSegment3D&>(other);
    // Ends are compared in order, so a reversed segment counts as different.
    return m_point1.IsSame(segment.m_point1, accuracy) && m_point2.IsSame(segment.m_point2, accuracy);
}

void MbLineSegment3D::AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const
{
    cube |= m_point1 * matrix;
    cube |= m_point2 * matrix;
}

MbCartPoint3D MbLineSegment3D::PointOn(double t) const
{
    // The end is returned as stored, because adding the difference back can miss it by rounding,
    // and curves that should meet there wouldn't quite. Values outside 0 to 1 run on past the
    // ends.
    return t == 1 ? m_point2 : m_point1 + (m_point2 - m_point1) * t;
}

double MbLineSegment3D::CalculateLength(double t1, double t2) const
{
    return std::abs(t2 - t1) * m_point1.DistanceToPoint(m_point2);
}

bool MbLineSegment3D::DistanceAlong(double& t, double length, int sense) const
{
    const double whole = m_point1.DistanceToPoint(m_point2);
    if (whole == 0)
        return false;
    // The length becomes a share of the whole: 5 on a segment of 20 adds 0.25. Nothing is clamped,
    // so t can leave 0 to 1.
    t += (sense > 0 ? length : -length) / whole;
    return true;
}

double MbLineSegment3D::NearPointProjection(const MbCartPoint3D& point, bool extended) const
{
    const MbVector3D way = m_point2 - m_point1;
    // Without length the division below would give NaN; the start is as near as any other point.
    if (way.Length2() == 0)
        return 0;
    // From (0, 0, 0) to (10, 0, 0), the point (15, 2, 0) gives 150 / 100 = 1.5, which is cut to 1
    // unless extended.
    const double t = (point - m_point1) * way / way.Length2();
    return extended ? t : std::clamp(t, 0.0, 1.0);
}

SPtr<MbCurve> MbLineSegment3D::GetProjection(const MbPlacement3D& placement) const
{
    const MbMatrix3D into = placement.GetMatrixInto();
    const MbCartPoint from = planePoint(m_point1, into), to = planePoint(m_point2, into);
    if (from == to)
        return nullptr;
    SPtr<MbCurve> result = new MbLineSegment(from, to);
    result->SetCurveName(GetCurveName());
    return result;
}

SPtr<MbCurve3D> MbLineSegment3D::Trimmed(double t1, double t2, int) const
{
    return piece(*this, PointOn(t1), PointOn(t2));
}
