#pragma once

#include "kernel/Point.h"

// An affine map of the plane. Points are rows: (x, y, 1) * M, so A * B applies A first, and the rows of M are the
// images of the x axis, the y axis and the origin. Move, Scale, ScaleX and Rotate append to what the matrix does.
struct MbMatrix
{
    MbVector axisX{1, 0};
    MbVector axisY{0, 1};
    MbCartPoint origin;

    constexpr MbMatrix() = default;
    constexpr MbMatrix(const MbVector& x, const MbVector& y, const MbCartPoint& o) : axisX(x), axisY(y), origin(o) {}

    constexpr void Init() { *this = {}; } // the identity
    constexpr void Move(const MbVector& v) { origin += v; }
    constexpr void SetOrigin(const MbCartPoint& p) { origin = p; }
    constexpr void Scale(double factor) { Scale(factor, factor); }
    constexpr void ScaleX(double factor) { Scale(factor, 1); }
    constexpr void ScaleY(double factor) { Scale(1, factor); }
    constexpr void Scale(double fx, double fy);
    void Rotate(double angle); // counter-clockwise about (0, 0)

    // Negative when the matrix mirrors; the area of a figure grows by its absolute value.
    constexpr double Determinant() const { return axisX | axisY; }

    bool IsSingle() const { return axisX == MbVector::xAxis && axisY == MbVector::yAxis && origin == MbCartPoint(); }

    // Turns, moves, mirrors and scales equally in all directions: circles stay circles.
    bool IsIsotropic() const;

    // The inverse. A matrix that flattens the plane has none and gives all zeros.
    constexpr MbMatrix Div() const;
};

constexpr MbVector operator*(const MbVector& v, const MbMatrix& m)
{
    return m.axisX * v.x + m.axisY * v.y;
}
constexpr MbCartPoint operator*(const MbCartPoint& p, const MbMatrix& m)
{
    return m.origin + m.axisX * p.x + m.axisY * p.y;
}
constexpr MbMatrix operator*(const MbMatrix& a, const MbMatrix& b)
{
    return {a.axisX * b, a.axisY * b, a.origin * b};
}

inline void MbVector::Transform(const MbMatrix& matrix)
{
    *this = *this * matrix;
}
inline void MbDirection::Transform(const MbMatrix& matrix)
{
    *this = MbDirection(*this * matrix);
}
inline void MbCartPoint::Transform(const MbMatrix& matrix)
{
    *this = *this * matrix;
}

constexpr void MbMatrix::Scale(double fx, double fy)
{
    *this = *this * MbMatrix({fx, 0}, {0, fy}, {});
}

inline void MbMatrix::Rotate(double angle)
{
    const MbDirection x(angle);
    *this = *this * MbMatrix(x, x.Perpendicular(), {});
}

inline bool MbMatrix::IsIsotropic() const
{
    const double x = axisX.Length(), y = axisY.Length();
    return std::abs(x - y) <= Math::paramEpsilon * x && std::abs(axisX * axisY) <= Math::paramEpsilon * x * y;
}

constexpr MbMatrix MbMatrix::Div() const
{
    const double d = Determinant();
    if (d == 0)
        return {{}, {}, {}};
    const MbMatrix turn({axisY.y / d, -axisX.y / d}, {-axisY.x / d, axisX.x / d}, {});
    return {turn.axisX, turn.axisY, MbCartPoint() - MbVector(origin.x, origin.y) * turn};
}
