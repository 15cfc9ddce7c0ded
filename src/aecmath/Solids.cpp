/*
 * Builds, joins, cuts and measures kernel bodies. Measuring and plan functions walk the solids of
 * a model or the faces of a solid and add up what they find. Making and Boolean functions prepare
 * copies or placements, hand them to a kernel operation and then deal with its null result: some
 * pass it on, others turn it into a MathException. No state is kept between calls except the solid
 * and cutters in CRigidCutter and the curves in CWireframe.
 */
#include "aecmath/Solids.h"

#include "base/Exceptions.h"
#include "kernel/Arc.h"
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
#include "kernel/Curve3D.h"
#include "kernel/Line.h"
#include "kernel/Model.h"
#include "kernel/Region.h"
#include "kernel/Sweep.h"

namespace aecmath {

namespace {

// Goes depth first: the items of a nested model take that model's place in the order, so the index
// of a solid stays the same from call to call on an unchanged model. Items of other kinds are
// dropped.
template <class Item>
std::vector<SPtr<Item>> itemsOf(const MbModel& model)
{
    std::vector<SPtr<Item>> items;
    for (size_t i = 0; i < model.ItemsCount(); ++i)
        if (auto* item = dynamic_cast<Item*>(model.GetItem(i).get()))
            items.push_back(item);
        else if (const auto* inner = dynamic_cast<const MbModel*>(model.GetItem(i).get()))
            std::ranges::copy(itemsOf<Item>(*inner), std::back_inserter(items));
    return items;
}

// Lets null through, so a kernel result can be wrapped without checking it first.
SPtr<MbSolid> named(SPtr<MbSolid> solid, SimpleName name)
{
    for (size_t i = 0; solid && i < solid->GetFacesCount(); ++i)
        solid->GetFace(i)->SetName(MbName(name));
    return solid;
}

// What a face covers, seen from above; null for an upright one.
SPtr<MbRegion> getPlan(const MbFace& face)
{
    // With a unit normal, 1e-3 is a tilt of about 0.06 degrees from upright. The absolute value
    // lets undersides count as well as tops.
    if (!face.IsPlanar() || std::abs(face.GetNormal().z) < 1e-3)
        return nullptr;
    // Each loop becomes a contour of its own, so holes in the face stay holes in the region. Edges
    // without a projection are left out.
    std::vector<SPtr<MbContour>> contours;
    for (size_t i = 0; i < face.GetLoopsCount(); ++i) {
        const MbLoop loop = face.GetLoop(i);
        contours.push_back(new MbContour);
        for (size_t k = 0; k < loop.GetEdgesCount(); ++k)
            if (const SPtr<MbCurve> piece = loop.GetOrientedEdge(k).GetCurve()->GetProjection({}))
                contours.back()->SegmentsAdd(piece);
    }
    SPtr<MbRegion> plan = new MbRegion(std::move(contours));
    plan->SetCorrect();
    return plan;
}

} // namespace

double calculateVolume(const MbModel& model)
{
    double volume = 0;
    for (const auto& solid : getModelSolids(model))
        volume += solid->GetVolume();
    return volume;
}

double calculateMass(const MbModel& model, std::span<const double> densities)
{
    const auto solids = getModelSolids(model);
    double mass = 0;
    // Densities pair with solids by the order of getModelSolids. With three solids and two
    // densities the third solid adds no mass; surplus densities are ignored.
    for (size_t i = 0; i < std::min(solids.size(), densities.size()); ++i)
        mass += solids[i]->GetVolume() * densities[i];
    return mass;
}

// Entries must not be null. Top and bottom of a box give the same outline twice, and the union
// counts it once.
std::vector<SPtr<MbRegion>> calculatePlan(std::span<const SPtr<MbSolid>> solids)
{
    std::vector<SPtr<MbRegion>> faces;
    for (const SPtr<MbSolid>& solid : solids)
        for (size_t i = 0; i < solid->GetFacesCount(); ++i)
            if (const SPtr<MbRegion> face = getPlan(*solid->GetFace(i)))
                faces.push_back(face);
    return BooleanRegions(faces, {}, bo_Union);
}

std::vector<SPtr<MbSolid>> getModelSolids(const MbModel& model)
{
    return itemsOf<MbSolid>(model);
}
std::vector<SPtr<MbMesh>> getModelMeshes(const MbModel& model)
{
    return itemsOf<MbMesh>(model);
}

bool isEqualModels(const MbModel* a, const MbModel* b)
{
    if (a == b || !a || !b)
        return a == b;
    if (a->ItemsCount() != b->ItemsCount())
        return false;
    // Compares the items themselves, not their geometry: equal shapes in separate objects differ,
    // and so do the same items in another order.
    for (size_t i = 0; i < a->ItemsCount(); ++i)
        if (a->GetItem(i) != b->GetItem(i) || a->GetItemName(i) != b->GetItemName(i))
            return false;
    return true;
}

SPtr<MbSolid> stitchToOneSheetSolid(std::span<const SPtr<MbSolid>> sheets, bool joinFaces, double tolerance)
{
    // One sheet without polygons sends all of them through the general sewing. Null sheets don't
    // affect the choice.
    const bool flat = std::all_of(sheets.begin(), sheets.end(),
                                  [](const auto& sheet) { return !sheet || sheet->GetShell()->GetPolygons(); });
    SPtr<MbSolid> solid;
    if (flat) {
        MbPolygonShell polygons;
        for (const auto& sheet : sheets)
            if (sheet)
                polygons.Append(*sheet->GetShell()->GetPolygons());
        solid = SewPolygons(std::move(polygons), tolerance, joinFaces);
    } else {
        // SewPolygons takes joinFaces itself; here joining is a separate step that needs the sewn
        // shell.
        solid = SewSolids(sheets, tolerance);
        if (solid && joinFaces)
            solid->GetShell()->UnifyOwnComplanarFaces();
    }
    if (!solid)
        AEC_THROW(aec::MathException, L"The faces can't be sewn to a body");
    return solid;
}

SPtr<MbSolid> createMeshSolid(const MbMesh& mesh)
{
    MbPolygonShell polygons;
    for (size_t i = 0; i < mesh.GridsCount(); ++i) {
        const MbGrid& grid = *mesh.GetGrid(i);
        // Triangle indices count from the start of their own grid. If four points are already
        // there, the triangle 0, 1, 2 becomes 4, 5, 6. The offset must be taken before the grid's
        // points are appended.
        const auto first = std::uint32_t(polygons.points.size());
        polygons.points.insert(polygons.points.end(), grid.points.begin(), grid.points.end());
        for (const auto& [a, b, c] : grid.triangles)
            polygons.AddFace({first + a, first + b, first + c}).tag.color = grid.color;
    }
    const SPtr<MbSolid> solid = SewPolygons(std::move(polygons), 0.01, false);
    if (solid)
        solid->SetColor(mesh.GetColor());
    return solid;
}

SPtr<MbSolid> createExtrusionSolid(const MbContour& profile, const MbCurve& guide, double left, double right,
                                   SimpleName name, std::span<const SPtr<MbContour>> holes)
{
    // Moving changes a contour, so the caller's outline and holes are duplicated first.
    std::vector<SPtr<MbContour>> standing{profile.Duplicate()};
    for (const SPtr<MbContour>& hole : holes)
        standing.push_back(hole->Duplicate());
    // Holes move by the outline's left edge, not their own, to keep their place in it: with an
    // outline from 200 to 1100, a hole starting at 300 ends up at 100.
    for (const SPtr<MbContour>& contour : standing)
        contour->Move({-profile.GetGabarit().left, 0});
    if (guide.IsA() == pt_Arc)
        return named(
            BentSolid(*standing[0], static_cast<const MbArc&>(guide), left, right, std::span(standing).subspan(1)),
            name);
    if (!guide.IsStraight())
        AEC_THROW(aec::BadCurveException, L"An opening follows only straight and round walls");

    const MbCartPoint start = guide.GetStartPoint();
    const MbDirection along = guide.GetLimitTangent(1);
    const MbPlacement3D wall(MbVector3D(along.x, along.y, 0), MbVector3D::zAxis, // Z to the right
                             MbCartPoint3D(start.x, start.y, 0));
    // The first length runs along the Z axis, the second against it. For a guide along +X at y = 0
    // with left 100 and right 200, Z is -Y and the body spans y from -200 to 100.
    return named(ExtrusionSolid({wall, standing}, wall.GetAxisZ(), {right, left}), name);
}

SPtr<MbSolid> createExtrusionSolid(const MbContour& plan, double height, double bottom, SimpleName name)
{
    // The base lies at `bottom` and `height` is measured from there: bottom 300 and height 2700
    // end at 3000.
    const MbPlacement3D level(MbCartPoint3D(0, 0, bottom));
    return named(ExtrusionSolid({level, plan.Duplicate()}, MbVector3D::zAxis, {height, 0}), name);
}

SPtr<MbSolid> uniteSolids(std::span<const SPtr<MbSolid>> solids)
{
    const auto first = std::find_if(solids.begin(), solids.end(), [](const auto& solid) { return solid != nullptr; });
    if (first == solids.end())
        return nullptr;
    const std::span<const SPtr<MbSolid>> rest(first + 1, solids.end());
    // A lone solid comes back as the same object, not a copy, so changing the result changes the
    // input.
    if (std::all_of(rest.begin(), rest.end(), [](const auto& solid) { return !solid; }))
        return *first;
    return UnionResult(**first, rest, bo_Union);
}

SPtr<MbSolid> cutSolidBySurface(const MbSolid& solid, const MbSurface& surface, int side)
{
    SPtr<MbSolid> rest = CutSolid(solid, surface, side);
    if (!rest)
        AEC_THROW(aec::MathException, L"Nothing is left of the body behind the cut");
    return rest;
}

SPtr<MbSolid> subtractShellFromShell(const MbSolid& body, const MbSolid& cutBody)
{
    SPtr<MbSolid> lost = UnionResult(body, cutBody, bo_Difference);
    if (!lost)
        AEC_THROW(aec::MathException, L"The cut takes nothing from the body");
    return lost;
}

SPtr<MbSolid> CRigidCutter::process() const
{
    // Members stay as they are, so more cutters can be added and the cut repeated from the uncut
    // solid.
    return m_solid ? UnionResult(*m_solid, m_cutters, bo_Difference) : nullptr;
}

// These members are defined here because the header only declares MbCurve3D, while this file
// includes its definition. Copies of a wireframe share their curves.
CWireframe::CWireframe(std::vector<SPtr<const MbCurve3D>> curves) : m_curves(std::move(curves)) {}
CWireframe::CWireframe(const CWireframe&) = default;
CWireframe& CWireframe::operator=(const CWireframe&) = default;
CWireframe::~CWireframe() = default;

MbCube CWireframe::calculateBoundingBox(const MbMatrix3D& matrix) const
{
    // The matrix is applied curve by curve, which can give a tighter box than transforming a
    // finished one.
    MbCube cube;
    for (const auto& curve : m_curves)
        curve->AddYourGabaritMtr(cube, matrix);
    return cube;
}

SPtr<MbMesh> unionMeshes(std::span<const SPtr<MbMesh>> meshes)
{
    SPtr<MbMesh> result = new MbMesh;
    for (const auto& mesh : meshes) {
        // The grids are taken from a duplicate, so the result doesn't share them with the source
        // mesh.
        const SPtr<MbMesh> copy = mesh->Duplicate();
        for (size_t i = 0; i < copy->GridsCount(); ++i)
            result->AddGrid(copy->SetGrid(i));
    }
    return result;
}

} // namespace aecmath

namespace {

// Stays empty until a face qualifies, which keeps "no such face" apart from an area of 0.
std::optional<double> areaOfPlanes(const MbSolid& solid, double leastUp)
{
    std::optional<double> area;
    for (size_t i = 0; i < solid.GetFacesCount(); ++i)
        if (const auto face = solid.GetFace(i); face->IsPlanar() && face->GetNormal().z > leastUp)
            area = area.value_or(0) + face->GetArea();
    return area;
}

} // namespace

std::optional<double> CMeasurement::calculateFaceUpPlanarFacesArea(const MbSolid& solid)
{
    // For small angles the sine equals the angle, so this bound drops upright faces and those
    // leaning less than AngleEps upwards.
    return areaOfPlanes(solid, Math::AngleEps);
}

std::optional<double> CMeasurement::calculateHorizontalFaceUpPlanarFacesArea(const MbSolid& solid)
{
    // A normal within AngleEps of the vertical has at least this z. The small allowance lets an
    // exactly level face pass the strict comparison even if the cosine rounds to 1.
    return areaOfPlanes(solid, std::cos(Math::AngleEps) - 1e-12);
}
