#pragma once

#include "kernel/Point3D.h"

// An affine map of space. Points are rows: (x, y, z, 1) * M, so A * B applies A first, and the rows of M are the images
// of the three axes and of the origin. Move, Scale and Rotate append to what the matrix does.
struct MbMatrix3D
{
    MbVector3D axisX{1, 0, 0};
    MbVector3D axisY{0, 1, 0};
    MbVector3D axisZ{0, 0, 1};
    MbCartPoint3D origin;

    constexpr MbMatrix3D() = default;
    constexpr MbMatrix3D(const MbVector3D& x, const MbVector3D& y, const MbVector3D& z, const MbCartPoint3D& o)
        : axisX(x), axisY(y), axisZ(z), origin(o)
    {}
    explicit MbMatrix3D(const MbPlacement3D& placement); // from the placement's coordinates to the outer ones

    constexpr void Init() { *this = {}; } // the identity
    constexpr void Move(const MbVector3D& v) { origin += v; }
    constexpr void SetOrigin(const MbCartPoint3D& p) { origin = p; }
    constexpr void Scale(double factor) { Scale(factor, factor, factor); }
    constexpr void Scale(double fx, double fy, double fz);
    void Rotate(const MbAxis3D& axis, double angle); // by the right-hand rule
    constexpr void Multiply(const MbMatrix3D& m);    // this, then m

    double GetScaleX() const { return axisX.Length(); }
    double GetScaleY() const { return axisY.Length(); }
    double GetScaleZ() const { return axisZ.Length(); }

    // Gives the axes length 1; their directions stay.
    void Normalize();

    // Negative when the matrix mirrors; the volume of a body grows by its absolute value.
    constexpr double Determinant() const { return (axisX | axisY) * axisZ; }

    bool IsSingle() const;

    // Turns, moves, mirrors and scales equally in all directions. The factor is written only then.
    bool IsIsotropic(double& factor) const;

    // The inverse. A matrix that flattens space has none and gives all zeros.
    constexpr MbMatrix3D Div() const;

    static const MbMatrix3D identity;
};

inline constexpr MbMatrix3D MbMatrix3D::identity{};

constexpr MbVector3D operator*(const MbVector3D& v, const MbMatrix3D& m)
{
    return m.axisX * v.x + m.axisY * v.y + m.axisZ * v.z;
}
constexpr MbCartPoint3D operator*(const MbCartPoint3D& p, const MbMatrix3D& m)
{
    return m.origin + (m.axisX * p.x + m.axisY * p.y + m.axisZ * p.z);
}
constexpr MbMatrix3D operator*(const MbMatrix3D& a, const MbMatrix3D& b)
{
    return {a.axisX * b, a.axisY * b, a.axisZ * b, a.origin * b};
}

inline void MbVector3D::Transform(const MbMatrix3D& matrix)
{
    *this = *this * matrix;
}
inline void MbCartPoint3D::Transform(const MbMatrix3D& matrix)
{
    *this = *this * matrix;
}

constexpr void MbMatrix3D::Scale(double fx, double fy, double fz)
{
    *this = *this * MbMatrix3D({fx, 0, 0}, {0, fy, 0}, {0, 0, fz}, {});
}

constexpr void MbMatrix3D::Multiply(const MbMatrix3D& m)
{
    *this = *this * m;
}

inline void MbMatrix3D::Rotate(const MbAxis3D& axis, double angle)
{
    for (MbVector3D* row : {&axisX, &axisY, &axisZ})
        row->Rotate(axis, angle);
    origin.Rotate(axis, angle);
}

inline void MbMatrix3D::Normalize()
{
    for (MbVector3D* row : {&axisX, &axisY, &axisZ})
        row->Normalize();
}

inline bool MbMatrix3D::IsSingle() const
{
    return axisX == MbVector3D::xAxis && axisY == MbVector3D::yAxis && axisZ == MbVector3D::zAxis &&
           origin == MbCartPoint3D();
}

inline bool MbMatrix3D::IsIsotropic(double& factor) const
{
    const double x = GetScaleX(), eps = Math::paramEpsilon * x;
    if (std::abs(GetScaleY() - x) > eps || std::abs(GetScaleZ() - x) > eps || std::abs(axisX * axisY) > eps * x ||
        std::abs(axisY * axisZ) > eps * x || std::abs(axisZ * axisX) > eps * x)
        return false;
    factor = x;
    return true;
}

constexpr MbMatrix3D MbMatrix3D::Div() const
{
    const double d = Determinant();
    if (d == 0)
        return {{}, {}, {}, {}};
    const MbVector3D a = (axisY | axisZ) / d, b = (axisZ | axisX) / d, c = (axisX | axisY) / d;
    const MbVector3D o(origin.x, origin.y, origin.z);
    return {{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {-(o * a), -(o * b), -(o * c)}};
}
