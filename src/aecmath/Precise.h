#pragma once

#include "kernel/Placement.h"
#include "kernel/Placement3D.h"
#include "kernel/Rect.h"

#include <cmath>
#include <optional>

// How numbers and simple geometry are compared everywhere above the kernel.
namespace aecmath {

// A number that compares within a tolerance: what is equal is neither less nor greater. Such an order isn't transitive,
// so never sort by it or use it as a key: sort exact values and group neighbours afterwards.
template <double Epsilon>
class Precise
{
public:
    constexpr Precise(double value) : m_value(value) {}

    static constexpr double epsilon() { return Epsilon; }
    static constexpr bool equal(double a, double b) { return Precise(a) == b; }

    friend constexpr bool operator==(Precise a, Precise b)
    {
        return a.m_value - b.m_value <= Epsilon && b.m_value - a.m_value <= Epsilon;
    }
    friend constexpr bool operator<(Precise a, Precise b) { return b.m_value - a.m_value > Epsilon; }
    friend constexpr bool operator>(Precise a, Precise b) { return b < a; }
    friend constexpr bool operator<=(Precise a, Precise b) { return a < b || a == b; }
    friend constexpr bool operator>=(Precise a, Precise b) { return b <= a; }

private:
    double m_value;
};

using MetricPrecise = Precise<Math::LengthEps>;        // millimetres
using AnglePrecise = Precise<Math::AngleEps>;          // radians, or degrees
using ParametricPrecise = Precise<Math::paramEpsilon>; // curve parameters and ratios

// The same with a tolerance of the caller's. Made from the tolerance alone it compares pairs; made from a value and a
// tolerance it is itself compared.
class UserPrecise
{
public:
    explicit constexpr UserPrecise(double tolerance) : UserPrecise(0, tolerance) {}
    constexpr UserPrecise(double value, double tolerance) : m_value(value), m_tolerance(tolerance) {}

    // -1 when a is less than b by more than the tolerance, 1 when it is greater, else 0.
    constexpr int sense(double a, double b) const { return a - b > m_tolerance ? 1 : b - a > m_tolerance ? -1 : 0; }
    constexpr bool equal(double a, double b) const { return a - b <= m_tolerance && b - a <= m_tolerance; }
    constexpr bool less(double a, double b) const { return b - a > m_tolerance; }

    friend constexpr bool operator==(UserPrecise a, UserPrecise b) { return a.equal(a.m_value, b.m_value); }
    friend constexpr bool operator<(UserPrecise a, UserPrecise b) { return a.less(a.m_value, b.m_value); }

private:
    double m_value;
    double m_tolerance;
};

// For what is computed from one another, in mm.
inline constexpr double defaultTolerance = MetricPrecise::epsilon();

// For what was drawn apart or comes from a file, in mm: how near to each other it meets. Every coordinate was rounded
// there, and in a turned building hardly one is a round number.
inline constexpr double meetingTolerance = 0.02;    // in general, rounded to hundredths
inline constexpr double wallMeetingTolerance = 1.5; // linear shapes, which plans have in whole millimetres

// Equal within a tolerance, coordinate by coordinate.
constexpr bool isEqual(double a, double b, double eps = defaultTolerance)
{
    return UserPrecise(eps).equal(a, b);
}
inline bool isEqual(const MbCartPoint& a, const MbCartPoint& b, double eps = defaultTolerance)
{
    return a.IsSame(b, eps);
}
inline bool isEqual(const MbVector& a, const MbVector& b, double eps = defaultTolerance)
{
    return (a - b).MaxFactor() <= eps;
}
inline bool isEqual(const MbCartPoint3D& a, const MbCartPoint3D& b, double eps = defaultTolerance)
{
    return a.IsSame(b, eps);
}
inline bool isEqual(const MbVector3D& a, const MbVector3D& b, double eps = defaultTolerance)
{
    return (a - b).MaxFactor() <= eps;
}
inline bool isEqual(const MbRect& a, const MbRect& b, double eps = defaultTolerance)
{
    return isEqual(a.left, b.left, eps) && isEqual(a.bottom, b.bottom, eps) && isEqual(a.right, b.right, eps) &&
           isEqual(a.top, b.top, eps);
}
inline bool isEqual(const MbMatrix& a, const MbMatrix& b, double eps = defaultTolerance)
{
    return isEqual(a.origin, b.origin, eps) && isEqual(a.axisX, b.axisX, eps) && isEqual(a.axisY, b.axisY, eps);
}
inline bool isEqual(const MbMatrix3D& a, const MbMatrix3D& b, double eps = defaultTolerance)
{
    return isEqual(a.origin, b.origin, eps) && isEqual(a.axisX, b.axisX, eps) && isEqual(a.axisY, b.axisY, eps) &&
           isEqual(a.axisZ, b.axisZ, eps);
}
inline bool isEqual(const MbPlacement& a, const MbPlacement& b, double eps = defaultTolerance)
{
    return isEqual(a.GetMatrixFrom(), b.GetMatrixFrom(), eps);
}
inline bool isEqual(const MbPlacement3D& a, const MbPlacement3D& b, double eps = defaultTolerance)
{
    return isEqual(a.GetMatrixFrom(), b.GetMatrixFrom(), eps);
}

// Both absent, or both present and equal.
template <class T>
bool isEqual(const std::optional<T>& a, const std::optional<T>& b, double eps = defaultTolerance)
{
    return a && b ? isEqual(*a, *b, eps) : !a && !b;
}

// Two ranges, of heights for instance, share more than a point.
constexpr bool areRectsOverlapped(const MbRect1D& a, const MbRect1D& b)
{
    return MetricPrecise(a.Intersection(b).GetScale()) > 0;
}

// Rounds to a number of decimals, halves away from 0. Never answers a negative zero.
double roundValue(double value, int decimals);

// Brings a value into 0..period. What lies within the tolerance of the period's end counts as 0.
double clampByPeriod(double value, double period, double tolerance = defaultTolerance);

// An angle in degrees, brought into 0..360.
inline double gradNormalize(double degrees)
{
    return clampByPeriod(degrees, 360);
}

// Whole turns apart is equal.
bool isEqualAngleDegrees(double a, double b, double eps = defaultTolerance);

} // namespace aecmath
