/*
 * Builds frames, compares them and answers questions about their XY plane. The constructors that
 * take vectors or points and the Init methods keep the direction of one leading axis, bend a
 * second square to it and get the third as a vector product; unitOr and unitAcross step in where
 * an input gives no direction. The plane queries rest on Normal(), which is worked out afresh from
 * X and Y, so they also hold for scaled or skew axes.
 */
#include "kernel/Placement3D.h"

#include <numbers>

namespace {

// The part of v across the unit vector n, with length 1; a fixed choice when v is zero or parallel to n.
MbVector3D unitAcross(MbVector3D v, const MbVector3D& n)
{
    v.Normalize();
    MbVector3D across = v - n * (v * n);
    if (across.Length() < Math::AngleEps) {
        // Horizontal and square to n: n = (1, 0, 0) gives (0, 1, 0). It vanishes as well when n is
        // vertical, and then the X axis is square to n.
        across = MbVector3D::zAxis | n;
        if (across.Length() < Math::AngleEps)
            return MbVector3D::xAxis;
    }
    across.Normalize();
    // Stretching a short remainder to length 1 also magnifies its rounding error along n;
    // projecting once more takes that out.
    return across - n * (across * n);
}

MbVector3D unitOr(MbVector3D v, const MbVector3D& fallback)
{
    // Negated so that NaN takes the fallback too, as do components so small that their squares
    // underflow to 0.
    if (!(v.Length2() > 0))
        return fallback;
    v.Normalize();
    return v;
}

} // namespace

MbPlacement3D::MbPlacement3D(const MbCartPoint3D& origin, const MbVector3D& axisZ, bool left)
    : MbPlacement3D(origin, axisZ, MbVector3D(), left)
{}

MbPlacement3D::MbPlacement3D(const MbCartPoint3D& origin, const MbVector3D& axisZ, const MbVector3D& axisX, bool left)
    : m_origin(origin), m_axisZ(unitOr(axisZ, MbVector3D::zAxis))
{
    m_axisX = unitAcross(axisX, m_axisZ);
    // Z and X are settled by now, so the handedness can only go into Y: X | Z is the reverse of Z
    // | X.
    m_axisY = left ? m_axisX | m_axisZ : m_axisZ | m_axisX;
}

MbPlacement3D::MbPlacement3D(const MbVector3D& axisX, const MbVector3D& axisY, const MbCartPoint3D& origin)
{
    InitXY(origin, axisX, axisY);
}

MbPlacement3D::MbPlacement3D(const MbCartPoint3D& origin, const MbCartPoint3D& onX, const MbCartPoint3D& inXY,
                             bool left)
{
    InitXY(origin, onX - origin, inXY - origin);
    // Here the points fix X and Y, so it is Z that turns round.
    if (left)
        m_axisZ = -m_axisZ;
}

void MbPlacement3D::InitXY(const MbCartPoint3D& origin, const MbVector3D& axisX, const MbVector3D& axisY)
{
    // Normalize() passes the frame's own members in, so each argument has to be read before the
    // member it may refer to is overwritten.
    m_origin = origin;
    m_axisX = unitOr(axisX, MbVector3D::xAxis);
    m_axisY = unitAcross(axisY, m_axisX);
    m_axisZ = m_axisX | m_axisY;
}

void MbPlacement3D::InitXZ(const MbCartPoint3D& origin, const MbVector3D& axisX, const MbVector3D& axisZ)
{
    m_origin = origin;
    m_axisX = unitOr(axisX, MbVector3D::xAxis);
    m_axisZ = unitAcross(axisZ, m_axisX);
    m_axisY = m_axisZ | m_axisX;
}

void MbPlacement3D::InitYZ(const MbCartPoint3D& origin, const MbVector3D& axisY, const MbVector3D& axisZ)
{
    m_origin = origin;
    m_axisY = unitOr(axisY, MbVector3D::yAxis);
    m_axisZ = unitAcross(axisZ, m_axisY);
    m_axisX = m_axisY | m_axisZ;
}

MbVector3D MbPlacement3D::Normal() const
{
    MbVector3D normal = m_axisX | m_axisY;
    normal.Normalize();
    // Only the side of Z matters, not its exact direction. When X and Y are parallel the result is
    // a zero vector.
    return normal * m_axisZ < 0 ? -normal : normal;
}

bool MbPlacement3D::IsNormal() const
{
    for (const MbVector3D* axis : {&m_axisX, &m_axisY, &m_axisZ})
        if (std::abs(axis->Length() - 1) > Math::paramEpsilon)
            return false;
    return m_axisX.Orthogonal(m_axisY) && m_axisY.Orthogonal(m_axisZ) && m_axisZ.Orthogonal(m_axisX);
}

bool MbPlacement3D::IsDegenerate(double lengthEps, double angleEps) const
{
    const double x = m_axisX.Length(), y = m_axisY.Length(), z = m_axisZ.Length();
    // Dividing out the lengths leaves the shape alone: square axes of length 10 compare 1000 with
    // angleEps * 1000. The negation makes NaN degenerate.
    return !(std::min({x, y, z}) > lengthEps && std::abs(GetMatrixFrom().Determinant()) > angleEps * x * y * z);
}

bool MbPlacement3D::IsSame(const MbPlacement3D& other, double eps) const
{
    return m_origin.IsSame(other.m_origin, eps) && (m_axisX - other.m_axisX).MaxFactor() <= eps &&
           (m_axisY - other.m_axisY).MaxFactor() <= eps && (m_axisZ - other.m_axisZ).MaxFactor() <= eps;
}

void MbPlacement3D::Rotate(const MbAxis3D& axis, double angle)
{
    m_origin.Rotate(axis, angle);
    for (MbVector3D* row : {&m_axisX, &m_axisY, &m_axisZ})
        row->Rotate(axis, angle);
}

void MbPlacement3D::Normalize()
{
    // Has to be read first, since InitXY leaves a right-handed frame.
    const bool left = IsLeft();
    InitXY(m_origin, m_axisX, m_axisY);
    if (left)
        m_axisZ = -m_axisZ;
}

void MbPlacement3D::Invert()
{
    m_axisY = -m_axisY;
    m_axisZ = -m_axisZ;
}

int MbPlacement3D::PointRelative(const MbCartPoint3D& p, double eps) const
{
    const double distance = DistanceToPoint(p);
    return distance > eps ? 1 : distance < -eps ? -1 : 0;
}

double MbPlacement3D::GetNormalAngle(const MbVector3D& v) const
{
    // Vectors at 30 and at 150 degrees to the normal both give 60. A zero vector gives pi/2.
    return std::abs(std::numbers::pi / 2 - Normal().Angle(v));
}

bool MbPlacement3D::Complanar(const MbPlacement3D& other, double angleEps) const
{
    // The normals may be opposite. The distance has its own default tolerance, which angleEps
    // doesn't change.
    return Normal().Colinear(other.Normal(), angleEps) && PointRelative(other.m_origin) == 0;
}

// The point is the one nearest to the middle of the two origins, so that it stays exact far from (0, 0, 0).
std::optional<MbAxis3D> MbPlacement3D::PlanesIntersection(const MbPlacement3D& other) const
{
    const MbVector3D a = Normal(), b = other.Normal(), along = a | b;
    if (along.Length() <= Math::angleRegion)
        return std::nullopt;
    const MbCartPoint3D middle = (m_origin + other.m_origin) * 0.5;
    const double toA = -DistanceToPoint(middle), toB = -other.DistanceToPoint(middle);
    // Each term moves square to one normal, so it reaches one plane without leaving the other. For
    // the planes z = 3 and x = 5 with origins (0, 0, 3) and (5, 0, 0), the middle (2.5, 0, 1.5)
    // moves by (2.5, 0, 1.5) to (5, 0, 3).
    const MbVector3D step = ((b | along) * toA + (along | a) * toB) / along.Length2();
    return MbAxis3D(middle + step, along);
}

std::optional<MbCartPoint3D> MbPlacement3D::LineIntersectionPoint(const MbCartPoint3D& point,
                                                                  const MbVector3D& direction) const
{
    const MbVector3D normal = Normal();
    const double approach = direction * normal;
    // Scaled by the length, so the test is on the angle alone; a zero direction ends here too.
    if (std::abs(approach) <= Math::angleRegion * direction.Length())
        return std::nullopt;
    return point + direction * ((m_origin - point) * normal / approach);
}
