#pragma once

#include "aecmath/Precise.h"
#include "base/Guid.h"
#include "model/mepstyles/Connector.h"

#include <numbers>
#include <vector>

// What the parameter records of MEP styles are made of.
//
// A record is a plain struct whose members say all that others ask of it: the type how it compares, the initialiser
// what a new style has. So a defaulted operator== is right for every record, and whoever writes or reads a field
// elsewhere names it by its member pointer.
namespace aec {

// A number that is a double but for comparing within a tolerance.
template <class Precise>
class TolerantNumber
{
public:
    constexpr TolerantNumber(double value = 0) : m_value(value) {}
    constexpr operator double() const { return m_value; }

    friend constexpr bool operator==(TolerantNumber a, TolerantNumber b)
    {
        return Precise::equal(a.m_value, b.m_value);
    }

private:
    double m_value;
};

using Length = TolerantNumber<aecmath::MetricPrecise>; // mm
using Angle = TolerantNumber<aecmath::AnglePrecise>;   // degrees

// A member by which records don't differ.
template <class T>
struct Uncompared
{
    T value{};

    constexpr Uncompared() = default;
    constexpr Uncompared(const T& v) : value(v) {}
    constexpr operator const T&() const { return value; }

    friend constexpr bool operator==(const Uncompared&, const Uncompared&) { return true; }
};

// The body of a style that has no parameters of its own, or none but a few: a 3D model that the host stores.
inline constexpr Guid DefaultGeometryId = guidFromString("8F8BADB2-FD72-4BFD-8C7C-C6985ADCB5CA");
inline constexpr Guid NoGeometryId = guidFromString("C3229D06-9B71-4525-9B98-6FD179F357D2");

// A record that is nothing but such a body.
struct BodyParametrics
{
    Guid geometryId = DefaultGeometryId;

    friend bool operator==(const BodyParametrics&, const BodyParametrics&) = default;
};

// The section of a body that always has one.
using BodySection = std::variant<Diameter, RectSides>;

using Placements = std::vector<MbPlacement3D>;

// The ends of what sits in a straight run along X. Both lengths are measured from the origin.
inline Placements placeInRun(double inletLength, double outletLength)
{
    return {{{-inletLength, 0, 0}, -MbVector3D::xAxis}, {{outletLength, 0, 0}, MbVector3D::xAxis}};
}

// What stands on a pipe turns about its own vertical axis, all else about the pipe: the X axis of such a placement.
inline MbPlacement3D standingOnPipe()
{
    return {-MbVector3D::zAxis, MbVector3D::xAxis, MbCartPoint3D()};
}

// A port in the XY plane, at a distance from the origin in a direction counted from X in degrees.
inline MbPlacement3D placeAtAngle(double length, double angle)
{
    const double a = angle * std::numbers::pi / 180;
    const MbVector3D direction(std::cos(a), std::sin(a), 0);
    return {MbCartPoint3D() + direction * length, direction};
}

} // namespace aec
