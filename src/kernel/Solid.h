#pragma once

#include "kernel/FaceShell.h"
#include "kernel/Item.h"

#include <utility>

class MbCurve3D;

// A disk, or a tube when the inner radius is above 0, carried along a curve.
struct MbDiskSweep
{
    SPtr<const MbCurve3D> way;
    double radius = 0;
    double innerRadius = 0;
};

// A body: one or more closed parts, or sheets whose faces enclose nothing. Flat-faced bodies are polygons (see
// MbPolygonShell), and all questions below cost no more than a walk over the corners; other bodies ask the engine.
class MbSolid final : public MbItem
{
public:
    explicit MbSolid(SPtr<MbFaceShell> shell);

    // Takes the faces as they are; see SewPolygons for faces that aren't connected yet.
    explicit MbSolid(MbPolygonShell polygons) : MbSolid(new MbFaceShell(std::move(polygons))) {}

    MbSolid(const MbSolid& other);
    ~MbSolid() override;

    SPtr<MbSolid> Duplicate() const { return Clone(); }

    MbFaceShell* GetShell() { return m_shell.get(); }
    const MbFaceShell* GetShell() const { return m_shell.get(); }
    size_t GetFacesCount() const { return m_shell->GetFacesCount(); }
    SPtr<MbFace> GetFace(size_t index) { return m_shell->GetFace(index); }
    SPtr<const MbFace> GetFace(size_t index) const { return std::as_const(*m_shell).GetFace(index); }

    bool IsEmpty() const { return GetFacesCount() == 0; }
    bool IsClosed() const { return m_shell->IsClosed(); }
    bool IsMultiSolid() const; // more than one part; see DetachParts

    double GetVolume() const;        // of the closed parts
    double GetArea() const;          // of all faces
    MbCartPoint3D GetCentre() const; // of mass

    // The box of the solid under the matrix; the given box is overwritten.
    void CalculateLocalGabarit(const MbMatrix3D& matrix, MbCube& cube) const;

    // What a bar or a pipe really is, since its faces may be flat. Copies keep it, and transformations under which it
    // stays round; who makes other changes to the faces resets it.
    const std::optional<MbDiskSweep>& GetDiskSweep() const { return m_diskSweep; }
    void SetDiskSweep(std::optional<MbDiskSweep> sweep);

    void Transform(const MbMatrix3D& matrix) override;
    void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const override;

protected:
    MbSolid* Clone() const override { return new MbSolid(*this); }

private:
    SPtr<MbFaceShell> m_shell;
    std::optional<MbDiskSweep> m_diskSweep;
};

// The parts of a solid that don't hang together, in a stable order; a void stays with the part around it. A connected
// solid answers a copy of itself, one without faces nothing.
std::vector<SPtr<MbSolid>> DetachParts(const MbSolid& solid);

// One solid of copies of the given ones. Nothing is united. Where their colours differ, the faces have them. Null
// entries are skipped; null when nothing is left.
SPtr<MbSolid> AggregateSolids(std::span<const SPtr<MbSolid>> solids);

// A body of faces that lie side by side but aren't connected, as files hold them: the loops of a face may come in any
// order and sense, faces may look either way. Joins corners nearer than the tolerance and, if asked to, faces of one
// plane, name and colour. Gaps leave an open sheet. Null when no face is left.
SPtr<MbSolid> SewPolygons(MbPolygonShell polygons, double tolerance = 0.01, bool joinFaces = true);

// The same for any solids, curved faces included.
SPtr<MbSolid> SewSolids(std::span<const SPtr<MbSolid>> solids, double tolerance = 0.01);
