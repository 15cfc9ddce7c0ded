#pragma once

#include "kernel/Item.h"

#include <array>
#include <cstdint>
#include <vector>

// Three points by number, counter-clockwise seen from outside.
struct MbTriangle
{
    std::uint32_t a, b, c;
};

// Triangles over shared points.
class MbGrid : public MbRefItem
{
public:
    std::vector<MbCartPoint3D> points;
    std::vector<MbTriangle> triangles;
    std::optional<MbColor> color;

    void AddPoint(const MbCartPoint3D& point) { points.push_back(point); }
    void AddTriangle(const MbTriangle& triangle) { triangles.push_back(triangle); }

    bool IsComplete() const { return !triangles.empty(); }
    size_t TrianglesCount() const { return triangles.size(); }
    std::array<MbCartPoint3D, 3> GetTrianglePoints(size_t index) const
    {
        const auto& [a, b, c] = triangles[index];
        return {points[a], points[b], points[c]};
    }
};

// Triangles in a plane, counter-clockwise.
struct MbPlanarGrid
{
    std::vector<MbCartPoint> points;
    std::vector<MbTriangle> triangles;

    size_t TrianglesCount() const { return triangles.size(); }
    std::array<MbCartPoint, 3> GetTrianglePoints(size_t index) const
    {
        const auto& [a, b, c] = triangles[index];
        return {points[a], points[b], points[c]};
    }
};

// A body made of triangles, one grid for each part or face. Copies have grids of their own.
class MbMesh final : public MbItem
{
public:
    MbMesh() = default;
    MbMesh(const MbMesh& other);

    SPtr<MbMesh> Duplicate() const { return Clone(); }

    size_t GridsCount() const { return m_grids.size(); }
    const MbGrid* GetGrid(size_t index) const { return m_grids[index].get(); }
    MbGrid* SetGrid(size_t index) { return m_grids[index].get(); }
    void AddGrid(SPtr<MbGrid> grid) { m_grids.push_back(std::move(grid)); }

    // What the mesh was made from: a face shell, or null.
    const SPtr<const MbRefItem>& GetRefItem() const { return m_source; }
    void SetRefItem(SPtr<const MbRefItem> source) { m_source = std::move(source); }

    void Transform(const MbMatrix3D& matrix) override;
    void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const override;

protected:
    MbMesh* Clone() const override { return new MbMesh(*this); }

private:
    std::vector<SPtr<MbGrid>> m_grids;
    SPtr<const MbRefItem> m_source;
};
