/*
 * Copies, moves and measures a mesh grid by grid; a copy gets new grids but shares the source
 * item.
 */
#include "kernel/Mesh.h"

MbMesh::MbMesh(const MbMesh& other) : MbItem(other), m_source(other.m_source)
{
    for (const SPtr<MbGrid>& grid : other.m_grids)
        m_grids.emplace_back(new MbGrid(*grid));
}

void MbMesh::Transform(const MbMatrix3D& matrix)
{
    const bool isMirrored = matrix.Determinant() < 0;
    for (const SPtr<MbGrid>& grid : m_grids) {
        for (MbCartPoint3D& point : grid->points)
            point.Transform(matrix);
        // A mirroring matrix, such as a scale by (-1, 1, 1) with determinant -1, would leave the
        // corners clockwise seen from outside, so two change places.
        if (isMirrored)
            for (MbTriangle& triangle : grid->triangles)
                std::swap(triangle.b, triangle.c);
    }
}

void MbMesh::AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const
{
    // Points that no triangle uses don't widen the extent.
    for (const SPtr<MbGrid>& grid : m_grids)
        for (const MbTriangle& triangle : grid->triangles)
            for (const std::uint32_t corner : {triangle.a, triangle.b, triangle.c})
                cube |= grid->points[corner] * matrix;
}
