#pragma once

#include "kernel/Matrix3D.h"

// A box along the axes. The default is empty, its minimum above its maximum.
struct MbCube
{
    MbCartPoint3D pmin{MB_MAXDOUBLE, MB_MAXDOUBLE, MB_MAXDOUBLE};
    MbCartPoint3D pmax{-MB_MAXDOUBLE, -MB_MAXDOUBLE, -MB_MAXDOUBLE};

    constexpr MbCube() = default;

    // The corners are taken as they stand, unless they are to be put in order.
    constexpr MbCube(const MbCartPoint3D& from, const MbCartPoint3D& to, bool normalize = false) : pmin(from), pmax(to)
    {
        if (normalize) {
            *this = {};
            *this |= from;
            *this |= to;
        }
    }

    constexpr bool IsEmpty() const { return pmin.x > pmax.x || pmin.y > pmax.y || pmin.z > pmax.z; }

    // Extents; 0 for an empty box.
    constexpr double GetLengthX() const { return IsEmpty() ? 0 : pmax.x - pmin.x; }
    constexpr double GetLengthY() const { return IsEmpty() ? 0 : pmax.y - pmin.y; }
    constexpr double GetLengthZ() const { return IsEmpty() ? 0 : pmax.z - pmin.z; }
    double GetDiagonal() const { return IsEmpty() ? 0 : pmin.DistanceToPoint(pmax); }

    constexpr MbCartPoint3D Centre() const { return (pmin + pmax) * 0.5; }

    // 0..3 run around the bottom, counter-clockwise from the lowest corner, 4..7 stand above them.
    constexpr MbCartPoint3D GetVertex(int index) const
    {
        const int i = index % 4;
        return {i == 1 || i == 2 ? pmax.x : pmin.x, i >= 2 ? pmax.y : pmin.y, index >= 4 ? pmax.z : pmin.z};
    }

    // 0 least x, 1 greatest x, 2 least y, 3 greatest y, 4 bottom, 5 top.
    constexpr MbCartPoint3D GetFaceCentre(int face) const
    {
        MbCartPoint3D centre = Centre();
        const MbCartPoint3D& side = face % 2 ? pmax : pmin;
        (face < 2 ? centre.x : face < 4 ? centre.y : centre.z) = face < 2 ? side.x : face < 4 ? side.y : side.z;
        return centre;
    }

    constexpr bool Contains(const MbCartPoint3D& p, double eps = 0) const
    {
        return p.x >= pmin.x - eps && p.x <= pmax.x + eps && p.y >= pmin.y - eps && p.y <= pmax.y + eps &&
               p.z >= pmin.z - eps && p.z <= pmax.z + eps;
    }
    constexpr bool IsIntersect(const MbCube& c, double eps = 0) const // touching counts
    {
        return c.pmin.x <= pmax.x + eps && c.pmax.x >= pmin.x - eps && c.pmin.y <= pmax.y + eps &&
               c.pmax.y >= pmin.y - eps && c.pmin.z <= pmax.z + eps && c.pmax.z >= pmin.z - eps;
    }

    // An empty box changes nothing.
    constexpr MbCube& operator|=(const MbCartPoint3D& p)
    {
        pmin = {std::min(pmin.x, p.x), std::min(pmin.y, p.y), std::min(pmin.z, p.z)};
        pmax = {std::max(pmax.x, p.x), std::max(pmax.y, p.y), std::max(pmax.z, p.z)};
        return *this;
    }
    constexpr MbCube& operator|=(const MbCube& c) { return c.IsEmpty() ? *this : (*this |= c.pmin) |= c.pmax; }

    // Moves every side outwards.
    constexpr void Enlarge(double d)
    {
        pmin -= MbVector3D(d, d, d);
        pmax += MbVector3D(d, d, d);
    }
    constexpr void Move(const MbVector3D& v)
    {
        pmin += v;
        pmax += v;
    }

    // The box of the transformed corners; an empty one stays empty.
    constexpr void Transform(const MbMatrix3D& m)
    {
        if (IsEmpty())
            return;
        MbCube result;
        for (int i = 0; i < 8; ++i)
            result |= GetVertex(i) * m;
        *this = result;
    }
};
