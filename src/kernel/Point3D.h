#pragma once

#include "kernel/Point.h"

struct MbCartPoint3D;
struct MbAxis3D;
struct MbMatrix3D;
class MbPlacement3D;

// A 3D vector. a * b is the scalar product, a | b the vector product (right-handed).
struct MbVector3D
{
    double x = 0;
    double y = 0;
    double z = 0;

    constexpr MbVector3D() = default;
    constexpr MbVector3D(double vx, double vy, double vz) : x(vx), y(vy), z(vz) {}
    constexpr MbVector3D(const MbCartPoint3D& from, const MbCartPoint3D& to);
    MbVector3D(const MbVector& v, const MbPlacement3D& placement); // v laid along the placement's X and Y axes

    double Length() const { return std::sqrt(Length2()); }
    constexpr double Length2() const { return x * x + y * y + z * z; }
    double MaxFactor() const { return std::max({std::abs(x), std::abs(y), std::abs(z)}); }
    bool IsZero(double eps = Math::lengthEpsilon) const { return MaxFactor() < eps; }

    // A zero vector stays zero.
    void Normalize()
    {
        if (const double length = Length(); length > 0)
            *this = {x / length, y / length, z / length};
    }

    // The angle between two vectors, 0..pi, exact near both ends.
    double Angle(const MbVector3D& v) const;

    // Parallel, either way. A zero vector is colinear with every other.
    bool Colinear(const MbVector3D& v, double eps = Math::angleRegion) const;
    bool Orthogonal(const MbVector3D& v, double eps = Math::angleRegion) const;

    // The part along another vector and the part normal to it; the other need not have length 1.
    constexpr MbVector3D TangentComponent(const MbVector3D& along) const;
    constexpr MbVector3D NormalComponent(const MbVector3D& along) const;

    // Turns and scales; a translation has no effect.
    void Transform(const MbMatrix3D& matrix);
    void Rotate(const MbAxis3D& axis, double angle);

    constexpr MbVector3D& operator+=(const MbVector3D& v) { return *this = {x + v.x, y + v.y, z + v.z}; }
    constexpr MbVector3D& operator-=(const MbVector3D& v) { return *this = {x - v.x, y - v.y, z - v.z}; }
    constexpr MbVector3D& operator*=(double f) { return *this = {x * f, y * f, z * f}; }

    static const MbVector3D xAxis;
    static const MbVector3D yAxis;
    static const MbVector3D zAxis;
};

inline constexpr MbVector3D MbVector3D::xAxis{1, 0, 0};
inline constexpr MbVector3D MbVector3D::yAxis{0, 1, 0};
inline constexpr MbVector3D MbVector3D::zAxis{0, 0, 1};

constexpr MbVector3D operator+(const MbVector3D& a, const MbVector3D& b)
{
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr MbVector3D operator-(const MbVector3D& a, const MbVector3D& b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr MbVector3D operator-(const MbVector3D& a)
{
    return {-a.x, -a.y, -a.z};
}
constexpr MbVector3D operator*(const MbVector3D& a, double f)
{
    return {a.x * f, a.y * f, a.z * f};
}
constexpr MbVector3D operator*(double f, const MbVector3D& a)
{
    return a * f;
}
constexpr MbVector3D operator/(const MbVector3D& a, double f)
{
    return {a.x / f, a.y / f, a.z / f};
}
constexpr double operator*(const MbVector3D& a, const MbVector3D& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr MbVector3D operator|(const MbVector3D& a, const MbVector3D& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

// Equal within the length tolerance, coordinate by coordinate.
inline bool operator==(const MbVector3D& a, const MbVector3D& b)
{
    return (a - b).MaxFactor() <= Math::LengthEps;
}

inline double MbVector3D::Angle(const MbVector3D& v) const
{
    return std::atan2((*this | v).Length(), *this * v);
}
inline bool MbVector3D::Colinear(const MbVector3D& v, double eps) const
{
    return (*this | v).Length() <= eps * Length() * v.Length();
}
inline bool MbVector3D::Orthogonal(const MbVector3D& v, double eps) const
{
    return std::abs(*this * v) <= eps * Length() * v.Length();
}
constexpr MbVector3D MbVector3D::TangentComponent(const MbVector3D& along) const
{
    const double length2 = along.Length2();
    return length2 > 0 ? along * (*this * along / length2) : MbVector3D();
}
constexpr MbVector3D MbVector3D::NormalComponent(const MbVector3D& along) const
{
    return *this - TangentComponent(along);
}

// A 3D point.
struct MbCartPoint3D
{
    double x = 0;
    double y = 0;
    double z = 0;

    constexpr MbCartPoint3D() = default;
    constexpr MbCartPoint3D(double px, double py, double pz) : x(px), y(py), z(pz) {}
    MbCartPoint3D(double px, double py, const MbPlacement3D& placement); // a point of the placement's XY plane

    double DistanceToPoint(const MbCartPoint3D& p) const { return std::sqrt(DistanceToPoint2(p)); }
    constexpr double DistanceToPoint2(const MbCartPoint3D& p) const { return MbVector3D(*this, p).Length2(); }
    bool IsSame(const MbCartPoint3D& p, double eps = Math::LengthEps) const
    {
        return MbVector3D(*this, p).MaxFactor() <= eps;
    }

    constexpr void Move(const MbVector3D& v) { *this = {x + v.x, y + v.y, z + v.z}; }
    void Transform(const MbMatrix3D& matrix);
    void Rotate(const MbAxis3D& axis, double angle); // by the right-hand rule

    constexpr MbCartPoint3D& operator+=(const MbVector3D& v) { return *this = {x + v.x, y + v.y, z + v.z}; }
    constexpr MbCartPoint3D& operator-=(const MbVector3D& v) { return *this = {x - v.x, y - v.y, z - v.z}; }
};

constexpr MbVector3D operator-(const MbCartPoint3D& a, const MbCartPoint3D& b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr MbCartPoint3D operator+(const MbCartPoint3D& p, const MbVector3D& v)
{
    return {p.x + v.x, p.y + v.y, p.z + v.z};
}
constexpr MbCartPoint3D operator-(const MbCartPoint3D& p, const MbVector3D& v)
{
    return {p.x - v.x, p.y - v.y, p.z - v.z};
}
constexpr MbCartPoint3D operator+(const MbCartPoint3D& a, const MbCartPoint3D& b)
{
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr MbCartPoint3D operator*(const MbCartPoint3D& p, double f)
{
    return {p.x * f, p.y * f, p.z * f};
}

// Equal within the length tolerance, coordinate by coordinate.
inline bool operator==(const MbCartPoint3D& a, const MbCartPoint3D& b)
{
    return a.IsSame(b);
}

// By x, then y, then z, exactly: a strict order for sorting and for keys.
constexpr bool operator<(const MbCartPoint3D& a, const MbCartPoint3D& b)
{
    return a.x != b.x ? a.x < b.x : a.y != b.y ? a.y < b.y : a.z < b.z;
}

constexpr MbVector3D::MbVector3D(const MbCartPoint3D& from, const MbCartPoint3D& to)
    : x(to.x - from.x), y(to.y - from.y), z(to.z - from.z)
{}

// A directed line in space, to turn things about. Its direction has length 1 (or 0, made from a zero vector).
struct MbAxis3D
{
    MbCartPoint3D origin;
    MbVector3D direction = MbVector3D::zAxis;

    constexpr MbAxis3D() = default;
    MbAxis3D(const MbCartPoint3D& point, const MbVector3D& along) : origin(point), direction(along)
    {
        direction.Normalize();
    }
    MbAxis3D(const MbCartPoint3D& from, const MbCartPoint3D& to) : MbAxis3D(from, to - from) {}

    // The foot of the perpendicular.
    constexpr MbCartPoint3D PointProjection(const MbCartPoint3D& p) const
    {
        return origin + direction * ((p - origin) * direction);
    }

    static const MbAxis3D xAxis;
    static const MbAxis3D yAxis;
    static const MbAxis3D zAxis;
};

inline const MbAxis3D MbAxis3D::xAxis{MbCartPoint3D(), MbVector3D::xAxis};
inline const MbAxis3D MbAxis3D::yAxis{MbCartPoint3D(), MbVector3D::yAxis};
inline const MbAxis3D MbAxis3D::zAxis{MbCartPoint3D(), MbVector3D::zAxis};

inline void MbVector3D::Rotate(const MbAxis3D& axis, double angle)
{
    const MbVector3D& d = axis.direction;
    const double c = std::cos(angle);
    *this = *this * c + (d | *this) * std::sin(angle) + d * (*this * d * (1 - c));
}

inline void MbCartPoint3D::Rotate(const MbAxis3D& axis, double angle)
{
    MbVector3D arm = *this - axis.origin;
    arm.Rotate(axis, angle);
    *this = axis.origin + arm;
}
