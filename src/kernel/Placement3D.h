#pragma once

#include "kernel/Matrix3D.h"

#include <optional>

// A frame in space: an origin and three free axes, which may be scaled, skew or left-handed; a frame made from a matrix
// keeps the matrix's axes as they are. The frames made from points and vectors are orthonormal and sound for any input:
// an axis that is zero, or parallel to the one before it, is replaced by a fixed choice.
//
// Mind the order of the arguments: (origin, Z, X) but (X, Y, origin).
class MbPlacement3D
{
public:
    constexpr MbPlacement3D() = default;
    explicit constexpr MbPlacement3D(const MbCartPoint3D& origin) : m_origin(origin) {}
    explicit constexpr MbPlacement3D(const MbMatrix3D& m)
        : m_origin(m.origin), m_axisX(m.axisX), m_axisY(m.axisY), m_axisZ(m.axisZ)
    {}

    // X is horizontal, or the world's X axis when Z is vertical.
    MbPlacement3D(const MbCartPoint3D& origin, const MbVector3D& axisZ, bool left = false);
    MbPlacement3D(const MbCartPoint3D& origin, const MbVector3D& axisZ, const MbVector3D& axisX, bool left = false);
    MbPlacement3D(const MbVector3D& axisX, const MbVector3D& axisY, const MbCartPoint3D& origin);

    // The X axis runs from the origin to the second point, the third lies in the XY plane on the side of Y.
    MbPlacement3D(const MbCartPoint3D& origin, const MbCartPoint3D& onX, const MbCartPoint3D& inXY, bool left = false);

    constexpr void Init() { *this = {}; }
    void InitXY(const MbCartPoint3D& origin, const MbVector3D& axisX, const MbVector3D& axisY);
    void InitXZ(const MbCartPoint3D& origin, const MbVector3D& axisX, const MbVector3D& axisZ);
    void InitYZ(const MbCartPoint3D& origin, const MbVector3D& axisY, const MbVector3D& axisZ);

    constexpr const MbCartPoint3D& GetOrigin() const { return m_origin; }
    constexpr const MbVector3D& GetAxisX() const { return m_axisX; }
    constexpr const MbVector3D& GetAxisY() const { return m_axisY; }
    constexpr const MbVector3D& GetAxisZ() const { return m_axisZ; }
    constexpr void SetOrigin(const MbCartPoint3D& origin) { m_origin = origin; }
    constexpr void SetAxisX(const MbVector3D& axis) { m_axisX = axis; }
    constexpr void SetAxisY(const MbVector3D& axis) { m_axisY = axis; }
    constexpr void SetAxisZ(const MbVector3D& axis) { m_axisZ = axis; }

    // The unit normal of the XY plane, on the side of the Z axis.
    MbVector3D Normal() const;

    // From the frame's coordinates to the outer ones, back, and into those of another frame given in the same outer
    // ones.
    constexpr MbMatrix3D GetMatrixFrom() const { return {m_axisX, m_axisY, m_axisZ, m_origin}; }
    constexpr MbMatrix3D GetMatrixInto() const { return GetMatrixFrom().Div(); }
    constexpr MbMatrix3D GetMatrixToPlace(const MbPlacement3D& other) const
    {
        return GetMatrixFrom() * other.GetMatrixInto();
    }
    constexpr MbCartPoint3D GetPointFrom(const MbCartPoint3D& local) const { return local * GetMatrixFrom(); }
    constexpr MbCartPoint3D GetPointInto(const MbCartPoint3D& outer) const { return outer * GetMatrixInto(); }
    constexpr MbVector3D GetVectorFrom(const MbVector3D& local) const { return local * GetMatrixFrom(); }
    constexpr MbVector3D GetVectorInto(const MbVector3D& outer) const { return outer * GetMatrixInto(); }

    // A point and a vector of the XY plane in space.
    constexpr MbCartPoint3D PointOn(const MbCartPoint& p) const { return m_origin + (m_axisX * p.x + m_axisY * p.y); }
    constexpr MbVector3D VectorOn(const MbVector& v) const { return m_axisX * v.x + m_axisY * v.y; }

    // The components of a vector on the X and Y axes.
    constexpr MbVector VectorProjection(const MbVector3D& v) const { return {v * m_axisX, v * m_axisY}; }

    constexpr bool IsLeft() const { return GetMatrixFrom().Determinant() < 0; }
    bool IsNormal() const; // three axes of length 1 at right angles
    bool IsSingle() const { return GetMatrixFrom().IsSingle(); }
    bool IsDegenerate(double lengthEps = Math::metricRegion, double angleEps = Math::angleRegion) const;
    bool IsSame(const MbPlacement3D& other, double eps = Math::metricNear) const; // origin and axes, per coordinate

    constexpr void Move(const MbVector3D& v) { m_origin += v; }
    void Rotate(const MbAxis3D& axis, double angle); // by the right-hand rule
    constexpr void Transform(const MbMatrix3D& m) { *this = MbPlacement3D(GetMatrixFrom() * m); }
    void Normalize(); // makes the axes orthonormal; X and the handedness stay
    void Invert();    // reverses Z and Y: looks at the plane from behind, right-handed as before

    // The plane of X and Y. Distances are signed, positive on the side of the Z axis.
    double DistanceToPoint(const MbCartPoint3D& p) const { return (p - m_origin) * Normal(); }
    int PointRelative(const MbCartPoint3D& p, double eps = Math::metricRegion) const;         // 1, 0 on the plane, -1
    double Angle(const MbPlacement3D& other) const { return Normal().Angle(other.Normal()); } // of the planes, 0..pi
    double GetNormalAngle(const MbVector3D& v) const; // between the vector and the plane, 0..pi/2
    bool Complanar(const MbPlacement3D& other, double angleEps = Math::angleRegion) const; // one and the same plane
    std::optional<MbAxis3D> PlanesIntersection(const MbPlacement3D& other) const;

    // Where the unbounded line meets the plane. Nothing for a parallel line, one that lies in the plane included.
    std::optional<MbCartPoint3D> LineIntersectionPoint(const MbCartPoint3D& point, const MbVector3D& direction) const;

    friend bool operator==(const MbPlacement3D& a, const MbPlacement3D& b) { return a.IsSame(b); }

    static const MbPlacement3D global;

private:
    MbCartPoint3D m_origin;
    MbVector3D m_axisX{1, 0, 0};
    MbVector3D m_axisY{0, 1, 0};
    MbVector3D m_axisZ{0, 0, 1};
};

inline constexpr MbPlacement3D MbPlacement3D::global{};

// The frame a seen in the outer coordinates of b: a is given in the frame b, the result where b is given.
constexpr MbPlacement3D operator*(const MbPlacement3D& a, const MbPlacement3D& b)
{
    return MbPlacement3D(a.GetMatrixFrom() * b.GetMatrixFrom());
}

inline MbMatrix3D::MbMatrix3D(const MbPlacement3D& placement) : MbMatrix3D(placement.GetMatrixFrom()) {}
inline MbCartPoint3D::MbCartPoint3D(double px, double py, const MbPlacement3D& placement)
    : MbCartPoint3D(placement.PointOn({px, py}))
{}
inline MbVector3D::MbVector3D(const MbVector& v, const MbPlacement3D& placement) : MbVector3D(placement.VectorOn(v)) {}
