#pragma once

#include "kernel/Cube.h"
#include "kernel/Matrix3D.h"
#include "kernel/Mesh.h"
#include "kernel/Solid.h"

#include <optional>
#include <span>
#include <vector>

class MbContour;
class MbCurve;
class MbCurve3D;
class MbModel;
class MbRegion;
class MbSurface;

// Making, cutting and measuring bodies. What is given stays unchanged. Failures of the geometry are aec::MathException.
//
// What the kernel answers isn't repeated here: volumes, boxes, DetachParts, AggregateSolids and SewPolygons of Solid.h,
// UnionResult of Boolean.h, CalculateGrid of Triangulation.h.
namespace aecmath {

// --- Measuring

double calculateVolume(const MbModel& model); // of all solids, in mm3

// One density for each solid of the model, in kg/mm3.
double calculateMass(const MbModel& model, std::span<const double> densities);

// What the bodies cover together, seen from above. Curved faces don't count: flat ones lie above or below most of them.
std::vector<SPtr<MbRegion>> calculatePlan(std::span<const SPtr<MbSolid>> solids);

// --- Models: everything in their own order

std::vector<SPtr<MbSolid>> getModelSolids(const MbModel& model);
std::vector<SPtr<MbMesh>> getModelMeshes(const MbModel& model);

// The same items under the same names.
bool isEqualModels(const MbModel* a, const MbModel* b);

// --- Making

// Sews sheets and bodies whose edges lie within the tolerance of each other, and joins faces that lie in one plane if
// asked to. Throws when nothing comes of it.
SPtr<MbSolid> stitchToOneSheetSolid(std::span<const SPtr<MbSolid>> sheets, bool joinFaces, double tolerance = 0.01);

// A disk along the whole curve; a tube when the wall is above 0. Along a contour it has flat faces and keeps the volume
// of the round body; the solid remembers what it is (MbSolid::GetDiskSweep). Null where it can't be made.
SPtr<MbSolid> createSweptDiskSolid(double radius, double wall, const MbCurve3D& directrix);

// The body that the triangles of a mesh enclose: near corners joined, all faces looking outwards. Null without
// triangles.
SPtr<MbSolid> createMeshSolid(const MbMesh& mesh);

// What an outline seen on a wall cuts out of it. The outline stands on a segment or an arc in plan, its smallest x at
// the start, lengths counted along the curve, y upwards; the body reaches from `left` on the curve's left side to
// `right` on its right one. All faces get the name. Holes lie within the outline.
SPtr<MbSolid> createExtrusionSolid(const MbContour& profile, const MbCurve& guide, double left, double right,
                                   SimpleName name, std::span<const SPtr<MbContour>> holes = {});

// A plan contour from the bottom up.
SPtr<MbSolid> createExtrusionSolid(const MbContour& plan, double height, double bottom, SimpleName name);

// --- Booleans

// Null entries are skipped, one solid is returned as it is. Null when nothing is left.
SPtr<MbSolid> uniteSolids(std::span<const SPtr<MbSolid>> solids);

// The part on the side to which the normal points (1) or the other (-1). Throws when nothing is left.
SPtr<MbSolid> cutSolidBySurface(const MbSolid& solid, const MbSurface& surface, int side);

// What a body has lost: the body less what is left of it. Throws when that is nothing.
SPtr<MbSolid> subtractShellFromShell(const MbSolid& body, const MbSolid& cutBody);

// Cuts openings out of one body, all at once.
class CRigidCutter
{
public:
    void setRigidSolid(SPtr<MbSolid> solid) { m_solid = std::move(solid); }
    void addCuttingSolid(SPtr<MbSolid> solid) { m_cutters.push_back(std::move(solid)); }

    // Null when nothing is left or the cut fails.
    SPtr<MbSolid> process() const;

private:
    SPtr<MbSolid> m_solid;
    std::vector<SPtr<MbSolid>> m_cutters;
};

// --- One geometry at several places

class CWireframe
{
public:
    CWireframe() = default;
    explicit CWireframe(std::vector<SPtr<const MbCurve3D>> curves);
    CWireframe(const CWireframe&);
    CWireframe& operator=(const CWireframe&);
    ~CWireframe();

    const std::vector<SPtr<const MbCurve3D>>& curves() const { return m_curves; }
    MbCube calculateBoundingBox(const MbMatrix3D& matrix) const;

private:
    std::vector<SPtr<const MbCurve3D>> m_curves;
};

struct ConstSolidDuplicatedData
{
    std::vector<MbMatrix3D> matrices;
    SPtr<const MbSolid> solid;
};
struct MeshDuplicatedData
{
    std::vector<MbMatrix3D> matrices;
    SPtr<const MbMesh> mesh;
};
struct WireframeDuplicatedData
{
    std::vector<MbMatrix3D> matrices;
    CWireframe wireframe;
};

// One mesh with copies of all grids.
SPtr<MbMesh> unionMeshes(std::span<const SPtr<MbMesh>> meshes);

} // namespace aecmath

// Areas as quantity lists ask for them, in mm2. Nothing when the solid has no such face.
class CMeasurement
{
public:
    static std::optional<double> calculateFaceUpPlanarFacesArea(const MbSolid& solid); // sloped ones, too
    static std::optional<double> calculateHorizontalFaceUpPlanarFacesArea(const MbSolid& solid);
};
