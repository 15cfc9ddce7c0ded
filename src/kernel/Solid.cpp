/*
 * Holds a solid's faces in one of two forms, polygons or an Open CASCADE shape, and measures,
 * moves, splits, gathers and sews them. The methods ask the shell for polygons first and turn to
 * the engine's shape when there are none. AggregateSolids puts several solids into one shell
 * without joining them, and SewSolids starts from its result. Where shapes are taken apart or put
 * together, the face tags must be kept in the order of the faces, since a tag finds its face by
 * index alone.
 */
#include "kernel/Solid.h"

#include "kernel/Curve3D.h"
#include "kernel/EngineShape.h"
#include "kernel/PolygonTopology.h"

#include <BRepBuilderAPI_Copy.hxx>
#include <BRep_Builder.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS_Compound.hxx>

namespace {

// Only the colour comes from the source; a disk sweep is not passed on to the new solid.
SPtr<MbSolid> makeSolid(SPtr<MbFaceShell> shell, const MbSolid& source)
{
    SPtr<MbSolid> solid = new MbSolid(std::move(shell));
    solid->SetColor(source.GetColor());
    return solid;
}

// Sheets beside closed parts don't count.
double closedVolume(const MbPolygonShell& polygons)
{
    if (polygons.IsClosed())
        return polygons.GetVolume();
    // Reached when the whole is not closed. A closed box of volume 8 beside an open sheet gives 8;
    // a sheet alone gives 0, as a single part is the same open whole again.
    const auto parts = splitParts(polygons);
    double volume = 0;
    for (const MbPolygonShell& part : parts)
        if (parts.size() > 1 && part.IsClosed())
            volume += part.GetVolume();
    return volume;
}

} // namespace

MbSolid::MbSolid(SPtr<MbFaceShell> shell) : m_shell(std::move(shell)) {}
// The shell is copied in depth, but the copied sweep still points to the same way curve.
MbSolid::MbSolid(const MbSolid& other)
    : MbItem(other), m_shell(other.m_shell->Duplicate()), m_diskSweep(other.m_diskSweep)
{}
MbSolid::~MbSolid() = default;

void MbSolid::SetDiskSweep(std::optional<MbDiskSweep> sweep)
{
    m_diskSweep = std::move(sweep);
}

void MbSolid::Transform(const MbMatrix3D& matrix)
{
    m_shell->Transform(matrix);
    // Only a matrix that scales alike in all directions keeps the round section of the sweep;
    // after any other the sweep is forgotten. A scale of 2 turns radii 5 and 3 into 10 and 6.
    if (double scale = 1; m_diskSweep && matrix.IsIsotropic(scale)) {
        // Copies of this solid may share the curve, so a duplicate is moved and theirs stays in
        // place.
        const SPtr<MbCurve3D> way = m_diskSweep->way->Duplicate();
        way->Transform(matrix);
        m_diskSweep = {way, m_diskSweep->radius * scale, m_diskSweep->innerRadius * scale};
    } else {
        m_diskSweep.reset();
    }
}

bool MbSolid::IsMultiSolid() const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons())
        return splitParts(*polygons).size() > 1;
    return engine::ListBodies(*m_shell->GetShape()).size() > 1;
}

double MbSolid::GetVolume() const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons())
        return closedVolume(*polygons);
    return engine::GetVolume(*m_shell->GetShape());
}

double MbSolid::GetArea() const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons())
        return polygons->GetArea();
    return engine::GetArea(*m_shell->GetShape());
}

MbCartPoint3D MbSolid::GetCentre() const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons())
        return polygons->GetCentre();
    MbCartPoint3D centre;
    // Called for the centre it fills in; the volume itself is not used.
    engine::GetVolume(*m_shell->GetShape(), &centre);
    return centre;
}

void MbSolid::CalculateLocalGabarit(const MbMatrix3D& matrix, MbCube& cube) const
{
    // Starts from an empty box, whereas AddYourGabaritMtr widens the one it is given.
    cube = {};
    AddYourGabaritMtr(cube, matrix);
}

void MbSolid::AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons()) {
        // Goes by the corners, not the list of points, so that a point no corner uses can't widen
        // the box.
        for (const auto corner : polygons->corners)
            cube |= polygons->points[corner] * matrix;
        return;
    }
    engine::AddGabarit(*m_shell->GetShape(), matrix, cube);
}

std::vector<SPtr<MbSolid>> DetachParts(const MbSolid& solid)
{
    std::vector<SPtr<MbSolid>> parts;
    const MbFaceShell& shell = *solid.GetShell();
    if (const MbPolygonShell* polygons = shell.GetPolygons()) {
        for (MbPolygonShell& part : splitParts(*polygons))
            parts.push_back(makeSolid(new MbFaceShell(std::move(part)), solid));
        return parts;
    }
    TopTools_IndexedMapOfShape faces;
    // Numbers the faces of the whole shape, so that a face met again in one of its bodies can be
    // traced to its tag.
    TopExp::MapShapes(*shell.GetShape(), TopAbs_FACE, faces);
    for (const TopoDS_Shape& body : engine::ListBodies(*shell.GetShape())) {
        TopTools_IndexedMapOfShape bodyFaces;
        TopExp::MapShapes(body, TopAbs_FACE, bodyFaces);
        std::vector<MbFaceTag> tags;
        // The engine's maps count from 1 and tags from 0: a body's face that is number 4 in the
        // whole shape takes tag 3.
        for (int i = 1; i <= bodyFaces.Extent(); ++i)
            tags.push_back(shell.GetTag(faces.FindIndex(bodyFaces(i)) - 1));
        parts.push_back(makeSolid(new MbFaceShell(body, std::move(tags)), solid));
    }
    return parts;
}

namespace {

// Moves the solid's colour down to those faces that have none of their own, on a copy, so that the
// solid can join others of a different colour and look the same.
SPtr<MbSolid> withColorOnFaces(const MbSolid& solid)
{
    const SPtr<MbSolid> copy = solid.Duplicate();
    copy->SetColor(std::nullopt);
    for (size_t face = 0; face < copy->GetFacesCount(); ++face)
        if (std::optional<MbColor>& own = copy->GetShell()->SetTag(face).color; !own)
            own = solid.GetColor();
    return copy;
}

} // namespace

SPtr<MbSolid> AggregateSolids(std::span<const SPtr<MbSolid>> solids)
{
    // Null entries are skipped. With none left the answer is null, and a single solid is returned
    // as a copy, never as the caller's own object.
    std::vector<const MbSolid*> parts;
    for (const SPtr<MbSolid>& solid : solids)
        if (solid)
            parts.push_back(solid.get());
    if (parts.empty())
        return nullptr;
    if (parts.size() == 1)
        return parts.front()->Duplicate();

    // Owns the recoloured copies while parts points to them, so it must live until the end of the
    // function. After recolouring the first part has no colour, and neither has the result; when
    // all colours agree, the result takes the common one.
    std::vector<SPtr<MbSolid>> colored;
    if (std::any_of(parts.begin(), parts.end(),
                    [&](auto* part) { return part->GetColor() != parts.front()->GetColor(); }))
        for (const MbSolid*& part : parts)
            part = colored.emplace_back(withColorOnFaces(*part)).get();

    // One part without polygons is enough to send all of them through the engine's form below.
    if (std::all_of(parts.begin(), parts.end(), [](auto* part) { return part->GetShell()->GetPolygons(); })) {
        MbPolygonShell all;
        for (const MbSolid* part : parts)
            all.Append(*part->GetShell()->GetPolygons());
        return makeSolid(new MbFaceShell(std::move(all)), *parts.front());
    }
    BRep_Builder builder;
    TopoDS_Compound compound;
    builder.MakeCompound(compound);
    std::vector<MbFaceTag> tags;
    TopTools_IndexedMapOfShape added;
    for (const MbSolid* part : parts) {
        const engine::TaggedShape tagged = engine::ToShape(*part->GetShell());
        // The engine counts a shape that stands in the compound twice as one.
        const bool isNew = !added.Contains(*tagged.shape);
        added.Add(*tagged.shape);
        // A solid passed in twice goes in once as it is and once as a copy with a shape of its
        // own.
        builder.Add(compound, isNew ? *tagged.shape : BRepBuilderAPI_Copy(*tagged.shape).Shape());
        // Tags are appended in the order in which the shapes are added, and a repeated shape
        // brings its tags again, as its copy has faces of its own.
        tags.insert(tags.end(), tagged.tags.begin(), tagged.tags.end());
    }
    return makeSolid(new MbFaceShell(compound, std::move(tags)), *parts.front());
}

SPtr<MbSolid> SewPolygons(MbPolygonShell polygons, double tolerance, bool joinFaces)
{
    // The polygons came by value, so the steps may change them in place. Welding comes first, as
    // the later steps work on the points it leaves.
    weldPoints(polygons, tolerance);
    arrangeLoops(polygons);
    closeSeams(polygons, tolerance);
    // Checked once the loops and seams are done, since nothing may be left to make a solid of.
    if (polygons.faces.empty())
        return nullptr;
    orientFaces(polygons);
    if (joinFaces)
        joinCoplanarFaces(polygons, tolerance);
    // Comes last, when no further step can put a point out of use.
    polygons.RemoveUnusedPoints();
    return new MbSolid(std::move(polygons));
}

SPtr<MbSolid> SewSolids(std::span<const SPtr<MbSolid>> solids, double tolerance)
{
    const SPtr<MbSolid> all = AggregateSolids(solids);
    if (!all)
        return nullptr;
    // False keeps coplanar faces apart, so sewing solids doesn't merge their faces.
    if (const MbPolygonShell* polygons = all->GetShell()->GetPolygons())
        return SewPolygons(*polygons, tolerance, false);

    const MbFaceShell& shell = *all->GetShell();
    std::vector<TopoDS_Shape> faces;
    std::vector<MbFaceTag> tags;
    // Faces and tags are collected side by side, so that entry i of one belongs to entry i of the
    // other.
    for (size_t i = 0; i < shell.GetFacesCount(); ++i) {
        faces.push_back(*shell.GetFaceShape(i));
        tags.push_back(shell.GetTag(i));
    }
    const SPtr<MbFaceShell> sewn = engine::Try([&] { return engine::Sew(faces, tags, tolerance); });
    // When the engine can't sew, the caller still gets the gathered solids, unsewn; null means
    // only that there was nothing to sew or that no polygon faces were left.
    return sewn ? SPtr<MbSolid>(new MbSolid(sewn)) : all;
}
