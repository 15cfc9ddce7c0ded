/*
 * Wraps one plane curve as a value: copying an element duplicates its curve, so changing one copy
 * leaves the other alone. An element without a curve is allowed, and its methods then answer with
 * zero, null or a default, or do nothing. The typed getters hand out the held curve itself, not a
 * copy. Small makers build elements from points and angles, and the rectangle computes its corners
 * and outline from position, size and angle.
 */
#include "aecmath/Element2D.h"

#include "aecmath/Precise.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"

namespace aecmath {

namespace {
SPtr<MbCurve> copyOf(const SPtr<MbCurve>& curve)
{
    return curve ? curve->Duplicate() : nullptr;
}

template <class Curve>
SPtr<Curve> curveAs(const SPtr<MbCurve>& curve, MbePlaneType type)
{
    // The static cast is valid only because the type has been compared first. The result shares
    // the curve.
    return curve && curve->IsA() == type ? boost::static_pointer_cast<Curve>(curve) : nullptr;
}
} // namespace

// Keeps the very curve it is given, so other holders of the pointer see later changes.
// Element2DFromCurve makes a copy instead.
CElement2D::CElement2D(SPtr<MbCurve> curve) : m_curve(std::move(curve)) {}
CElement2D::CElement2D(const CElement2D& other) : m_curve(copyOf(other.m_curve)) {}

CElement2D& CElement2D::operator=(const CElement2D& other)
{
    // The copy is complete before the old curve is let go, so assigning an element to itself
    // works.
    m_curve = copyOf(other.m_curve);
    return *this;
}

Element2DType CElement2D::type() const
{
    if (!m_curve)
        return Element2DType::Empty;
    switch (m_curve->IsA()) {
    case pt_LineSegment:
        return Element2DType::LineSegment;
    case pt_Arc:
        // The kernel has one type for both; being closed is what makes a circle.
        return m_curve->IsClosed() ? Element2DType::Circle : Element2DType::Arc;
    case pt_Contour:
        return Element2DType::Contour;
    default:
        return Element2DType::Other;
    }
}

bool CElement2D::isClosed() const
{
    return m_curve && m_curve->IsClosed();
}

SPtr<MbLineSegment> CElement2D::asLineSegment() const
{
    return curveAs<MbLineSegment>(m_curve, pt_LineSegment);
}
SPtr<MbArc> CElement2D::asArc() const
{
    return curveAs<MbArc>(m_curve, pt_Arc);
}
// Gives an open arc as well; type() tells the two apart.
SPtr<MbArc> CElement2D::asCircle() const
{
    return asArc();
}
SPtr<MbContour> CElement2D::asContour() const
{
    return curveAs<MbContour>(m_curve, pt_Contour);
}

// Looks only at the contour's direct segments and returns the first with that name, or null if
// there is none or the curve isn't a contour.
SPtr<MbCurve> CElement2D::getContourSegment(std::uint32_t name) const
{
    if (const auto contour = asContour())
        for (const auto& segment : contour->GetSegments())
            if (segment->GetCurveName() == name)
                return segment;
    return nullptr;
}

double CElement2D::length() const
{
    return m_curve ? m_curve->GetMetricLength() : 0;
}
double CElement2D::tBegin() const
{
    return m_curve ? m_curve->GetTMin() : 0;
}
double CElement2D::tEnd() const
{
    return m_curve ? m_curve->GetTMax() : 0;
}

MbCartPoint CElement2D::limitPoint(eEndPoints end) const
{
    // The default point looks like a real one, so callers who care have to ask isEmpty() first.
    if (!m_curve)
        return {};
    return end == eEndPoints::Begin ? m_curve->GetStartPoint() : m_curve->GetEndPoint();
}

bool CElement2D::isPointOn(const MbCartPoint& point) const
{
    return m_curve && m_curve->IsPointOn(point, MetricPrecise::epsilon());
}

// The extents are those the curve would have after the matrix; the curve itself isn't moved.
MbRect CElement2D::getGabarit(const MbMatrix& matrix) const
{
    MbRect rect;
    if (m_curve)
        m_curve->AddYourGabaritMtr(rect, matrix);
    return rect;
}

// Changes the curve in place, so pointers taken from the element earlier follow, as they do with
// move, rotate and inverse.
void CElement2D::transform(const MbMatrix& matrix)
{
    if (m_curve)
        m_curve->Transform(matrix);
}
void CElement2D::move(const MbVector& v)
{
    if (m_curve)
        m_curve->Move(v);
}
void CElement2D::rotate(double angle, const MbCartPoint& centre)
{
    if (m_curve)
        m_curve->Rotate(centre, MbDirection(angle));
}
void CElement2D::inverse()
{
    if (m_curve)
        m_curve->Inverse();
}
void CElement2D::trimm(double from, double to, int sense)
{
    if (m_curve)
        m_curve = m_curve->Trimmed(from, to, sense);
}

bool operator==(const CElement2D& a, const CElement2D& b)
{
    // Two empty elements are equal, an empty and a filled one are not. Comparing types first keeps
    // a circle apart from an open arc.
    return a.m_curve && b.m_curve ? a.type() == b.type() && a.m_curve->IsSame(*b.m_curve) : !a.m_curve && !b.m_curve;
}

CElement2D Element2DFromCurve(const SPtr<MbCurve>& curve)
{
    return CElement2D(copyOf(curve));
}

CElement2D LineSegment(const MbCartPoint& from, const MbCartPoint& to)
{
    return CElement2D(new MbLineSegment(from, to));
}
CElement2D Line(const MbCartPoint& point, double angle)
{
    return CElement2D(new MbLine(point, MbDirection(angle)));
}
CElement2D ArcByCenter(const MbCartPoint& from, const MbCartPoint& centre, const MbCartPoint& to, bool direction)
{
    return CElement2D(new MbArc(centre, from, to, direction ? 1 : -1));
}
SPtr<MbContour> PointContour(const MbCartPoint& point)
{
    // One segment without length: it marks a place, but getCombinedContour would drop it.
    return new MbContour({SPtr<MbCurve>(new MbLineSegment(point, point))});
}

std::array<MbCartPoint, 4> CRectangle::toPoints() const
{
    const MbDirection x(m_angle);
    const MbVector along = x * m_width, up = x.Perpendicular() * m_height;
    // The corners go round from the position. At the origin with angle 0, width 4 and height 2
    // they are (0, 0), (4, 0), (4, 2) and (0, 2).
    return {m_position, m_position + along, m_position + along + up, m_position + up};
}

SPtr<MbContour> CRectangle::toContour() const
{
    return MbContour::Polyline(toPoints(), true);
}

bool operator==(const CRectangle& a, const CRectangle& b)
{
    // Compares the description, not the outline: 4 by 2 at (0, 0) with angle 0 and 2 by 4 at (4,
    // 0) turned by 90 degrees cover the same area but aren't equal.
    return isEqual(a.m_position, b.m_position) && isEqual(a.m_width, b.m_width) && isEqual(a.m_height, b.m_height) &&
           AnglePrecise(a.m_angle) == b.m_angle;
}

} // namespace aecmath
