#pragma once

#include "kernel/PolygonShell.h"
#include "kernel/RefItem.h"

class MbCurve3D;
class MbFaceShell;
class MbSurface;

// An edge as one loop of a face runs along it.
class MbOrientedEdge
{
public:
    MbOrientedEdge(const MbCartPoint3D& begin, const MbCartPoint3D& end); // straight
    MbOrientedEdge(const MbCartPoint3D& begin, const MbCartPoint3D& end, SPtr<MbCurve3D> curve);
    MbOrientedEdge(const MbOrientedEdge&);
    ~MbOrientedEdge();

    const MbCartPoint3D& GetBegPoint() const { return m_begin; }
    const MbCartPoint3D& GetEndPoint() const { return m_end; }
    bool IsStraight() const { return !m_curve; }

    // Runs from the begin point to the end point.
    SPtr<MbCurve3D> GetCurve() const;

private:
    MbCartPoint3D m_begin;
    MbCartPoint3D m_end;
    SPtr<MbCurve3D> m_curve;
};

// A closed chain of edges, the face on its left as seen from outside the body.
class MbLoop
{
public:
    explicit MbLoop(std::vector<MbOrientedEdge> edges) : m_edges(std::move(edges)) {}

    size_t GetEdgesCount() const { return m_edges.size(); }
    const MbOrientedEdge& GetOrientedEdge(size_t index) const { return m_edges[index]; }

private:
    std::vector<MbOrientedEdge> m_edges;
};

// One face of a shell, seen as an object. Its name and colour are kept in the shell, and it stands for the same face
// until the shell's faces are changed.
class MbFace : public MbRefItem
{
public:
    MbFace(SPtr<MbFaceShell> shell, size_t index);
    ~MbFace() override;

    const MbFaceShell& GetShell() const { return *m_shell; }
    size_t GetIndex() const { return m_index; }

    // Loop 0 is the outline, the others are holes.
    size_t GetLoopsCount() const;
    MbLoop GetLoop(size_t index) const;

    bool IsPlanar() const;

    // The piece of surface that the face covers: an MbCurveBoundedSurface over a plane whose normal points out of the
    // body, or the whole surface below a curved face.
    SPtr<MbSurface> GetSurface() const;

    // The outward unit normal of a plane face, or of a curved one near its middle.
    MbVector3D GetNormal() const;
    double GetArea() const;
    void AddYourGabaritTo(MbCube& cube) const;

    const MbName& GetName() const { return GetTag().name; }
    const std::optional<MbColor>& GetColor() const { return GetTag().color; }
    void SetName(const MbName& name) { SetTag().name = name; }
    void SetColor(const std::optional<MbColor>& color) { SetTag().color = color; }

private:
    const MbFaceTag& GetTag() const;
    MbFaceTag& SetTag();

    SPtr<MbFaceShell> m_shell;
    size_t m_index;
};
