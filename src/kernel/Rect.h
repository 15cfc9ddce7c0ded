#pragma once

#include "kernel/Matrix.h"

// A range of heights or of curve parameters. The default is empty.
struct MbRect1D
{
    double min = MB_MAXDOUBLE;
    double max = -MB_MAXDOUBLE;

    constexpr MbRect1D() = default;
    constexpr MbRect1D(double from, double to, bool normalize = false) : min(from), max(to)
    {
        if (normalize && min > max)
            std::swap(min, max);
    }

    constexpr double GetScale() const { return max - min; }

    // Empty, or shorter than 1e-9.
    constexpr bool IsDegenert() const { return max - min < 1e-9; }

    constexpr void Move(double by) { *this = {min + by, max + by}; }

    // Grows to hold the other range, which may run backwards. An empty one changes nothing.
    constexpr void Include(const MbRect1D& other)
    {
        if (other.min == MB_MAXDOUBLE)
            return;
        min = std::min({min, other.min, other.max});
        max = std::max({max, other.min, other.max});
    }

    friend constexpr bool operator==(const MbRect1D&, const MbRect1D&) = default;

    // The common part. IsDegenert tells that there is none; ranges that only touch have none.
    constexpr MbRect1D Intersection(const MbRect1D& other) const
    {
        return {std::max(min, other.min), std::min(max, other.max)};
    }
};

// A rectangle along the axes. The default is empty, its minimum above its maximum.
struct MbRect
{
    double left = MB_MAXDOUBLE;
    double bottom = MB_MAXDOUBLE;
    double right = -MB_MAXDOUBLE;
    double top = -MB_MAXDOUBLE;

    constexpr MbRect() = default;
    constexpr MbRect(double l, double b, double r, double t) : left(l), bottom(b), right(r), top(t) {}

    constexpr double Width() const { return right - left; }
    constexpr double Height() const { return top - bottom; }
    double GetDiagonal() const { return IsEmpty() ? 0 : std::hypot(Width(), Height()); }
    constexpr MbCartPoint GetCenter() const { return {(left + right) / 2, (bottom + top) / 2}; }
    constexpr bool IsEmpty() const { return left > right || bottom > top; }
    constexpr bool IsDegenerateX(double eps = Math::LengthEps) const { return right - left < eps; }
    constexpr bool IsDegenerateY(double eps = Math::LengthEps) const { return top - bottom < eps; }

    // 0..3, counter-clockwise from the lower left corner.
    constexpr MbCartPoint GetVertex(int index) const
    {
        return {index == 1 || index == 2 ? right : left, index >= 2 ? top : bottom};
    }

    constexpr bool Contains(const MbCartPoint& p, double eps = 0) const
    {
        return p.x >= left - eps && p.x <= right + eps && p.y >= bottom - eps && p.y <= top + eps;
    }
    constexpr bool IsIntersect(const MbRect& r, double eps = 0) const // touching counts
    {
        return r.left <= right + eps && r.right >= left - eps && r.bottom <= top + eps && r.top >= bottom - eps;
    }

    // An empty rectangle changes nothing.
    constexpr MbRect& operator|=(const MbCartPoint& p)
    {
        return *this = {std::min(left, p.x), std::min(bottom, p.y), std::max(right, p.x), std::max(top, p.y)};
    }
    constexpr MbRect& operator|=(const MbRect& r)
    {
        return r.IsEmpty() ? *this : (*this |= MbCartPoint(r.left, r.bottom)) |= MbCartPoint(r.right, r.top);
    }

    // Moves every side outwards.
    constexpr void Enlarge(double dx, double dy) { *this = {left - dx, bottom - dy, right + dx, top + dy}; }
    constexpr void Enlarge(double d) { Enlarge(d, d); }
    constexpr void Move(const MbVector& v) { *this = {left + v.x, bottom + v.y, right + v.x, top + v.y}; }

    // The rectangle of the transformed corners.
    constexpr void Transform(const MbMatrix& m)
    {
        if (IsEmpty())
            return;
        MbRect result;
        for (int i = 0; i < 4; ++i)
            result |= GetVertex(i) * m;
        *this = result;
    }
};
