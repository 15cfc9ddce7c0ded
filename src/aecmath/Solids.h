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

// Making, cutting and measuring bodies. What is given stays unchanged. Failures of the geometry are aec::MathException.
//
// What the kernel answers isn't repeated here: volumes, boxes, DetachParts, AggregateSolids and SewPolygons of Solid.h,
// UnionResult and CutSolid of Boolean.h, SweptDiskSolid of Sweep.h, CalculateGrid of Triangulation.h.
namespace aecmath {

// --- Measuring

double calculateVolume(const MbModel& model); // of all solids, in mm3

// One density for each solid of the model, in kg/mm3.
double calculateMass(const MbModel& model, std::span<const double> densities);

// --- Models: everything in their own order

std::vector<SPtr<MbSolid>> getModelSolids(const MbModel& model);
std::vector<SPtr<MbMesh>> getModelMeshes(const MbModel& model);

// The same items under the same names.
bool isEqualModels(const MbModel* a, const MbModel* b);

// --- Making

// The body that the triangles of a mesh enclose: near corners joined, all faces looking outwards. Null without
// triangles.
SPtr<MbSolid> createMeshSolid(const MbMesh& mesh);

// What an outline seen on a wall cuts out of it. The outline stands on a segment or an arc in plan, its smallest x at
// the start, lengths counted along the curve, y upwards; the body reaches from `left` on the curve's left side to
// `right` on its right one. All faces get the name.
SPtr<MbSolid> createExtrusionSolid(const MbContour& profile, const MbCurve& guide, double left, double right,
                                   SimpleName name);

// A plan contour from the bottom up.
SPtr<MbSolid> createExtrusionSolid(const MbContour& plan, double height, double bottom, SimpleName name);

// --- Booleans

// Null entries are skipped, one solid is returned as it is. Null when nothing is left.
SPtr<MbSolid> uniteSolids(std::span<const SPtr<MbSolid>> solids);

// What a body has lost: the body less what is left of it. Throws when that is nothing.
SPtr<MbSolid> subtractShellFromShell(const MbSolid& body, const MbSolid& cutBody);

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
