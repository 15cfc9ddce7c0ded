/*
 * Keeps a frame as the three rows of an affine matrix, so that changes of coordinates and
 * transformations are left to MbMatrix. The axes are stored as given and never made normal, so
 * callers that need a right angle or unit length must ask IsNormal().
 */
#pragma once

#include "kernel/Matrix.h"

// A frame in the plane: an origin and two free axes, which may be scaled, skew or left-handed.
class MbPlacement
{
public:
    constexpr MbPlacement() = default;
    // The y axis follows from the x axis: (1, 0) gives (0, 1), or (0, -1) for a left-handed frame.
    explicit MbPlacement(const MbCartPoint& origin, const MbDirection& axisX = {}, bool left = false)
        : m_origin(origin), m_axisX(axisX), m_axisY(left ? -axisX.Perpendicular() : axisX.Perpendicular())
    {}
    MbPlacement(const MbCartPoint& origin, double angle) : MbPlacement(origin, MbDirection(angle)) {}
    explicit constexpr MbPlacement(const MbMatrix& m) : m_origin(m.origin), m_axisX(m.axisX), m_axisY(m.axisY) {}

    constexpr const MbCartPoint& GetOrigin() const { return m_origin; }
    constexpr const MbVector& GetAxisX() const { return m_axisX; }
    constexpr const MbVector& GetAxisY() const { return m_axisY; }
    constexpr void SetOrigin(const MbCartPoint& origin) { m_origin = origin; }
    constexpr void SetAxisX(const MbVector& axis) { m_axisX = axis; }
    constexpr void SetAxisY(const MbVector& axis) { m_axisY = axis; }
    constexpr void InvertAxisY() { m_axisY = -m_axisY; }

    // From the frame's coordinates to the outer ones, and back.
    constexpr MbMatrix GetMatrixFrom() const { return {m_axisX, m_axisY, m_origin}; }
    // Inverted anew at each call, so take the matrix once for many points. Parallel axes have no
    // inverse, and all points then go to (0, 0).
    constexpr MbMatrix GetMatrixInto() const { return GetMatrixFrom().Div(); }
    constexpr void TransformInto(MbCartPoint& point) const { point = point * GetMatrixInto(); }

    // Parallel axes give 0 and don't count as left.
    constexpr bool IsLeft() const { return (m_axisX | m_axisY) < 0; }
    bool IsSingle() const { return GetMatrixFrom().IsSingle(); }
    bool IsNormal() const // two axes of length 1 at a right angle
    {
        // A left-handed frame can pass as well.
        return std::abs(m_axisX.Length() - 1) <= Math::paramEpsilon &&
               std::abs(m_axisY.Length() - 1) <= Math::paramEpsilon && std::abs(m_axisX * m_axisY) <= Math::AngleEps;
    }

    constexpr void Move(const MbVector& v) { m_origin += v; }
    // The matrix acts after the frame and may leave the axes scaled or skew.
    constexpr void Transform(const MbMatrix& m) { *this = MbPlacement(GetMatrixFrom() * m); }
    void Rotate(const MbCartPoint& centre, const MbDirection& turn)
    {
        m_origin.Rotate(centre, turn);
        // Axes are directions, so they turn without the centre: a quarter turn takes (1, 0) to (0,
        // 1) wherever the centre lies.
        const MbMatrix m(turn, turn.Perpendicular(), {});
        m_axisX = m_axisX * m;
        m_axisY = m_axisY * m;
    }
    void Rotate(const MbCartPoint& centre, double angle) { Rotate(centre, MbDirection(angle)); }

    // Equal within the length tolerance, origin and axes.
    friend bool operator==(const MbPlacement& a, const MbPlacement& b)
    {
        return a.m_origin == b.m_origin && a.m_axisX == b.m_axisX && a.m_axisY == b.m_axisY;
    }

private:
    MbCartPoint m_origin;
    MbVector m_axisX{1, 0};
    MbVector m_axisY{0, 1};
};
