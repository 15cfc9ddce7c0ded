/*
 * Implements the endless line and the segment between two points. A line's parameter is a length
 * from its origin, while a segment's runs from 0 to 1 whatever its length. Both trim through one
 * helper, which refuses pieces without length, and both make an offset by moving a duplicate
 * sideways.
 */
#include "kernel/Line.h"

namespace {

// The piece of line between two points, named like the curve it comes from.
SPtr<MbCurve> piece(const MbCurve& source, const MbCartPoint& from, const MbCartPoint& to)
{
    if (from.DistanceToPoint(to) <= Math::LengthEps)
        return nullptr;
    SPtr<MbCurve> result = new MbLineSegment(from, to);
    result->SetCurveName(source.GetCurveName());
    return result;
}

} // namespace

int MbLine::PointRelative(const MbCartPoint& point, double eps) const
{
    // The direction has unit length, so the product is the distance from the line, signed by the
    // side.
    const double distance = m_direction | (point - m_origin);
    return distance > eps ? 1 : distance < -eps ? -1 : 0;
}

void MbLine::Transform(const MbMatrix& matrix)
{
    m_origin.Transform(matrix);
    m_direction.Transform(matrix);
}

bool MbLine::IsSame(const MbPlaneItem& other, double accuracy) const
{
    if (other.IsA() != pt_Line)
        return false;
    const auto& line = static_cast<const MbLine&>(other);
    // The origins may lie anywhere along the line, but opposite directions count as different.
    return PointRelative(line.m_origin, accuracy) == 0 && (m_direction - line.m_direction).MaxFactor() <= accuracy;
}

void MbLine::AddYourGabaritMtr(MbRect&, const MbMatrix&) const {}

bool MbLine::DistanceAlong(double& t, double length, int sense) const
{
    t += sense > 0 ? length : -length;
    return true;
}

SPtr<MbCurve> MbLine::Trimmed(double t1, double t2, int) const
{
    return piece(*this, PointOn(t1), PointOn(t2));
}

SPtr<MbCurve> MbLine::Offset(double distance) const
{
    SPtr<MbCurve> result = Duplicate();
    result->Move(m_direction.Perpendicular() * distance);
    return result;
}

void MbLineSegment::Transform(const MbMatrix& matrix)
{
    m_point1.Transform(matrix);
    m_point2.Transform(matrix);
}

bool MbLineSegment::IsSame(const MbPlaneItem& other, double accuracy) const
{
    if (other.IsA() != pt_LineSegment)
        return false;
    const auto& segment = static_cast<const MbLineSegment&>(other);
    return m_point1.IsSame(segment.m_point1, accuracy) && m_point2.IsSame(segment.m_point2, accuracy);
}

void MbLineSegment::AddYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const
{
    rect |= m_point1 * matrix;
    rect |= m_point2 * matrix;
}

MbCartPoint MbLineSegment::PointOn(double t) const
{
    // The end is returned as stored, since adding the difference to the start can miss it by
    // rounding.
    return t == 1 ? m_point2 : m_point1 + (m_point2 - m_point1) * t;
}

double MbLineSegment::CalculateLength(double t1, double t2) const
{
    return std::abs(t2 - t1) * std::sqrt(m_point1.DistanceToPoint2(m_point2)); // quicker than hypot
}

bool MbLineSegment::DistanceAlong(double& t, double length, int sense) const
{
    const double whole = m_point1.DistanceToPoint(m_point2);
    // Without length no step can be turned into a parameter, and t stays as it was.
    if (whole == 0)
        return false;
    // A step of 5 on a segment of length 20 adds 0.25; the result may pass the ends.
    t += (sense > 0 ? length : -length) / whole;
    return true;
}

double MbLineSegment::PointProjection(const MbCartPoint& point, bool extended) const
{
    const MbVector way = m_point2 - m_point1;
    if (way.Length2() == 0)
        return 0;
    const double t = (point - m_point1) * way / way.Length2();
    return extended ? t : std::clamp(t, 0.0, 1.0);
}

SPtr<MbCurve> MbLineSegment::Trimmed(double t1, double t2, int) const
{
    // The parameters aren't clamped, so values outside 0 to 1 prolong the segment, which
    // cutToCorner relies on. With t2 < t1 the piece runs backwards.
    return piece(*this, PointOn(t1), PointOn(t2));
}

SPtr<MbCurve> MbLineSegment::Offset(double distance) const
{
    SPtr<MbCurve> result = Duplicate();
    result->Move(GetDirection().Perpendicular() * distance);
    return result;
}
