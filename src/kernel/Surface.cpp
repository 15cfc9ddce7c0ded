/*
 * Derives normals from the first derivatives, and transforms, compares and projects onto planes.
 */
#include "kernel/Surface.h"

MbVector3D MbSurface::Normal(const MbCartPoint& uv) const
{
    const auto [u, v] = FirstDer(uv);
    MbVector3D normal = u | v;
    normal.Normalize();
    return normal;
}

MbMatrix MbPlane::TransformParameters(const MbMatrix3D& matrix)
{
    const MbVector3D u = m_placement.GetAxisX() * matrix, v = m_placement.GetAxisY() * matrix;
    m_placement.InitXY(m_placement.GetOrigin() * matrix, u, v);
    // Mirrored in its own plane, a plane keeps X and Y and so the Z built from them, though its
    // front has changed sides.
    if (matrix.Determinant() < 0)
        m_placement.Invert();
    // Measured in the final axes: after scaling by 2, the parameters (1, 0) become (2, 0).
    return {m_placement.VectorProjection(u), m_placement.VectorProjection(v), {}};
}

bool MbPlane::IsSame(const MbSurface& other, double accuracy) const
{
    if (other.IsA() != st_Plane)
        return false;
    const MbPlacement3D& placement = static_cast<const MbPlane&>(other).m_placement;
    return (m_placement.GetAxisZ() - placement.GetAxisZ()).MaxFactor() <= accuracy &&
           std::abs(m_placement.DistanceToPoint(placement.GetOrigin())) <= accuracy;
}

MbCartPoint MbPlane::PointProjection(const MbCartPoint3D& point) const
{
    const MbVector uv = m_placement.VectorProjection(point - m_placement.GetOrigin());
    return {uv.x, uv.y};
}
