#pragma once

#include "kernel/Math.h"

#include <algorithm>
#include <cmath>

struct MbMatrix;

// A 2D vector. a * b is the scalar product, a | b the cross product a.x * b.y - a.y * b.x.
struct MbVector
{
    double x = 0;
    double y = 0;

    constexpr MbVector() = default;
    constexpr MbVector(double vx, double vy) : x(vx), y(vy) {}
    constexpr MbVector(const struct MbCartPoint& from, const struct MbCartPoint& to);

    double Length() const { return std::hypot(x, y); }
    constexpr double Length2() const { return x * x + y * y; }

    // The largest absolute component.
    double MaxFactor() const { return std::max(std::abs(x), std::abs(y)); }
    bool IsDegenerate(double eps = Math::LengthEps) const { return MaxFactor() < eps; }

    // A zero vector stays zero.
    void Normalize()
    {
        if (const double length = Length(); length > 0)
            *this = {x / length, y / length};
    }

    // The angle from the x axis, -pi..pi.
    double DirectionAngle() const { return std::atan2(y, x); }

    // A quarter turn counter-clockwise.
    constexpr MbVector Perpendicular() const { return {-y, x}; }

    // Parallel, either way. A zero vector is colinear with every other.
    bool Colinear(const MbVector& v, double eps = Math::AngleEps) const
    {
        return std::abs(x * v.y - y * v.x) <= eps * Length() * v.Length();
    }
    bool Orthogonal(const MbVector& v, double eps = Math::AngleEps) const
    {
        return std::abs(x * v.x + y * v.y) <= eps * Length() * v.Length();
    }

    // Turns and scales; a translation has no effect.
    void Transform(const MbMatrix& matrix);

    constexpr MbVector& operator+=(const MbVector& v) { return *this = {x + v.x, y + v.y}; }
    constexpr MbVector& operator-=(const MbVector& v) { return *this = {x - v.x, y - v.y}; }
    constexpr MbVector& operator*=(double f) { return *this = {x * f, y * f}; }

    static const MbVector xAxis;
    static const MbVector yAxis;
};

inline constexpr MbVector MbVector::xAxis{1, 0};
inline constexpr MbVector MbVector::yAxis{0, 1};

constexpr MbVector operator+(const MbVector& a, const MbVector& b)
{
    return {a.x + b.x, a.y + b.y};
}
constexpr MbVector operator-(const MbVector& a, const MbVector& b)
{
    return {a.x - b.x, a.y - b.y};
}
constexpr MbVector operator-(const MbVector& a)
{
    return {-a.x, -a.y};
}
constexpr MbVector operator*(const MbVector& a, double f)
{
    return {a.x * f, a.y * f};
}
constexpr MbVector operator*(double f, const MbVector& a)
{
    return a * f;
}
constexpr MbVector operator/(const MbVector& a, double f)
{
    return {a.x / f, a.y / f};
}
constexpr double operator*(const MbVector& a, const MbVector& b)
{
    return a.x * b.x + a.y * b.y;
}
constexpr double operator|(const MbVector& a, const MbVector& b)
{
    return a.x * b.y - a.y * b.x;
}

// Equal within the length tolerance, coordinate by coordinate.
inline bool operator==(const MbVector& a, const MbVector& b)
{
    return (a - b).MaxFactor() <= Math::LengthEps;
}

// A 2D vector of length 1, or of length 0 when it was made from a zero vector or from one point twice.
struct MbDirection : MbVector
{
    constexpr MbDirection() : MbVector(1, 0) {}
    MbDirection(double vx, double vy) : MbVector(vx, vy) { Normalize(); }
    explicit MbDirection(double angle) : MbVector(std::cos(angle), std::sin(angle)) {}
    MbDirection(const MbVector& v) : MbDirection(v.x, v.y) {}
    MbDirection(const MbCartPoint& from, const MbCartPoint& to);

    MbDirection Perpendicular() const { return {-y, x}; }
    void Transform(const MbMatrix& matrix);
};

inline MbDirection operator-(const MbDirection& a)
{
    return {-a.x, -a.y};
}

// A 2D point.
struct MbCartPoint
{
    double x = 0;
    double y = 0;

    constexpr MbCartPoint() = default;
    constexpr MbCartPoint(double px, double py) : x(px), y(py) {}

    double DistanceToPoint(const MbCartPoint& p) const { return std::hypot(p.x - x, p.y - y); }
    constexpr double DistanceToPoint2(const MbCartPoint& p) const // the square of the distance
    {
        return (p.x - x) * (p.x - x) + (p.y - y) * (p.y - y);
    }
    bool IsSame(const MbCartPoint& p, double eps = Math::LengthEps) const
    {
        return std::abs(p.x - x) <= eps && std::abs(p.y - y) <= eps;
    }

    constexpr void Move(const MbVector& v) { *this = {x + v.x, y + v.y}; }
    void Transform(const MbMatrix& matrix);

    // Counter-clockwise about the centre, by an angle or by the angle of a direction.
    constexpr void Rotate(const MbCartPoint& centre, const MbDirection& turn)
    {
        const double dx = x - centre.x, dy = y - centre.y;
        *this = {centre.x + dx * turn.x - dy * turn.y, centre.y + dx * turn.y + dy * turn.x};
    }
    void Rotate(const MbCartPoint& centre, double angle) { Rotate(centre, MbDirection(angle)); }

    constexpr MbCartPoint& operator+=(const MbVector& v) { return *this = {x + v.x, y + v.y}; }
    constexpr MbCartPoint& operator-=(const MbVector& v) { return *this = {x - v.x, y - v.y}; }
};

constexpr MbVector operator-(const MbCartPoint& a, const MbCartPoint& b)
{
    return {a.x - b.x, a.y - b.y};
}
constexpr MbCartPoint operator+(const MbCartPoint& p, const MbVector& v)
{
    return {p.x + v.x, p.y + v.y};
}
constexpr MbCartPoint operator-(const MbCartPoint& p, const MbVector& v)
{
    return {p.x - v.x, p.y - v.y};
}
constexpr MbCartPoint operator+(const MbCartPoint& a, const MbCartPoint& b)
{
    return {a.x + b.x, a.y + b.y};
}
constexpr MbCartPoint operator*(const MbCartPoint& p, double f)
{
    return {p.x * f, p.y * f};
}

// Equal within the length tolerance, coordinate by coordinate.
inline bool operator==(const MbCartPoint& a, const MbCartPoint& b)
{
    return a.IsSame(b);
}

// By x, then by y, exactly: a strict order for sorting and for keys.
constexpr bool operator<(const MbCartPoint& a, const MbCartPoint& b)
{
    return a.x != b.x ? a.x < b.x : a.y < b.y;
}

constexpr MbVector::MbVector(const MbCartPoint& from, const MbCartPoint& to) : x(to.x - from.x), y(to.y - from.y) {}
inline MbDirection::MbDirection(const MbCartPoint& from, const MbCartPoint& to) : MbDirection(to - from) {}
