#include "kernel/Solid.h"

#include "kernel/EngineShape.h"
#include "kernel/PolygonTopology.h"

#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_Copy.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepGProp.hxx>
#include <BRepLib.hxx>
#include <BRep_Builder.hxx>
#include <Bnd_Box.hxx>
#include <GProp_GProps.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Solid.hxx>

namespace {

// The bodies of a shape: its solids, and shells and faces that belong to none.
std::vector<TopoDS_Shape> listBodies(const TopoDS_Shape& shape)
{
    std::vector<TopoDS_Shape> bodies;
    for (TopExp_Explorer it(shape, TopAbs_SOLID); it.More(); it.Next())
        bodies.push_back(it.Current());
    for (TopExp_Explorer it(shape, TopAbs_SHELL, TopAbs_SOLID); it.More(); it.Next())
        bodies.push_back(it.Current());
    for (TopExp_Explorer it(shape, TopAbs_FACE, TopAbs_SHELL); it.More(); it.Next())
        bodies.push_back(it.Current());
    return bodies;
}

GProp_GProps getProperties(const TopoDS_Shape& shape)
{
    GProp_GProps properties;
    BRepGProp::VolumeProperties(shape, properties, true);
    return properties;
}

SPtr<MbSolid> makeSolid(SPtr<MbFaceShell> shell, const MbSolid& source)
{
    SPtr<MbSolid> solid = new MbSolid(std::move(shell));
    solid->SetColor(source.GetColor());
    return solid;
}

} // namespace

bool MbSolid::IsMultiSolid() const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons())
        return splitParts(*polygons).size() > 1;
    return listBodies(*m_shell->GetShape()).size() > 1;
}

double MbSolid::GetVolume() const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons())
        return polygons->IsClosed() ? polygons->GetVolume() : 0;
    return getProperties(*m_shell->GetShape()).Mass();
}

double MbSolid::GetArea() const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons())
        return polygons->GetArea();
    GProp_GProps properties;
    BRepGProp::SurfaceProperties(*m_shell->GetShape(), properties);
    return properties.Mass();
}

MbCartPoint3D MbSolid::GetCentre() const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons())
        return polygons->GetCentre();
    const gp_Pnt centre = getProperties(*m_shell->GetShape()).CentreOfMass();
    return {centre.X(), centre.Y(), centre.Z()};
}

void MbSolid::CalculateLocalGabarit(const MbMatrix3D& matrix, MbCube& cube) const
{
    cube = {};
    AddYourGabaritMtr(cube, matrix);
}

void MbSolid::AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons()) {
        for (const auto corner : polygons->corners)
            cube |= polygons->points[corner] * matrix;
        return;
    }
    auto shape = std::make_shared<const TopoDS_Shape>(*m_shell->GetShape());
    if (!matrix.IsSingle())
        shape = engine::Transform(*shape, matrix);
    Bnd_Box box;
    if (shape)
        BRepBndLib::AddOptimal(*shape, box, false, false);
    if (box.IsVoid())
        return;
    const gp_Pnt from = box.CornerMin(), to = box.CornerMax();
    cube |= MbCube({from.X(), from.Y(), from.Z()}, {to.X(), to.Y(), to.Z()});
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
    TopExp::MapShapes(*shell.GetShape(), TopAbs_FACE, faces);
    for (const TopoDS_Shape& body : listBodies(*shell.GetShape())) {
        TopTools_IndexedMapOfShape bodyFaces;
        TopExp::MapShapes(body, TopAbs_FACE, bodyFaces);
        std::vector<MbFaceTag> tags;
        for (int i = 1; i <= bodyFaces.Extent(); ++i)
            tags.push_back(shell.GetTag(faces.FindIndex(bodyFaces(i)) - 1));
        parts.push_back(makeSolid(new MbFaceShell(body, std::move(tags)), solid));
    }
    return parts;
}

SPtr<MbSolid> AggregateSolids(std::span<const SPtr<MbSolid>> solids)
{
    std::vector<const MbSolid*> parts;
    for (const SPtr<MbSolid>& solid : solids)
        if (solid)
            parts.push_back(solid.get());
    if (parts.empty())
        return nullptr;
    if (parts.size() == 1)
        return parts.front()->Duplicate();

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
        builder.Add(compound, isNew ? *tagged.shape : BRepBuilderAPI_Copy(*tagged.shape).Shape());
        tags.insert(tags.end(), tagged.tags.begin(), tagged.tags.end());
    }
    return makeSolid(new MbFaceShell(compound, std::move(tags)), *parts.front());
}

SPtr<MbSolid> SewPolygons(MbPolygonShell polygons, double tolerance, bool joinFaces)
{
    weldPoints(polygons, tolerance);
    closeSeams(polygons, tolerance);
    if (polygons.faces.empty())
        return nullptr;
    orientFaces(polygons);
    if (joinFaces)
        joinCoplanarFaces(polygons, tolerance);
    polygons.RemoveUnusedPoints();
    return new MbSolid(std::move(polygons));
}

SPtr<MbSolid> SewSolids(std::span<const SPtr<MbSolid>> solids, double tolerance)
{
    const SPtr<MbSolid> all = AggregateSolids(solids);
    if (!all)
        return nullptr;
    if (const MbPolygonShell* polygons = all->GetShell()->GetPolygons())
        return SewPolygons(*polygons, tolerance, false);

    const SPtr<MbFaceShell> sewn = engine::Try([&]() -> SPtr<MbFaceShell> {
        BRepBuilderAPI_Sewing sewing(tolerance);
        const MbFaceShell& shell = *all->GetShell();
        for (size_t i = 0; i < shell.GetFacesCount(); ++i)
            sewing.Add(*shell.GetFaceShape(i));
        sewing.Perform();

        // A closed shell becomes a solid that looks outwards.
        BRep_Builder builder;
        TopoDS_Compound compound;
        builder.MakeCompound(compound);
        for (const TopoDS_Shape& body : listBodies(sewing.SewedShape())) {
            if (body.ShapeType() != TopAbs_SHELL || !body.Closed()) {
                builder.Add(compound, body);
                continue;
            }
            TopoDS_Solid solid;
            builder.MakeSolid(solid);
            builder.Add(solid, body);
            BRepLib::OrientClosedSolid(solid);
            builder.Add(compound, solid);
        }
        TopTools_IndexedMapOfShape faces;
        TopExp::MapShapes(compound, TopAbs_FACE, faces);
        std::vector<MbFaceTag> tags(faces.Extent());
        for (size_t i = 0; i < shell.GetFacesCount(); ++i) {
            const int index = faces.FindIndex(sewing.Modified(*shell.GetFaceShape(i)));
            if (index > 0)
                tags[index - 1] = shell.GetTag(i);
        }
        return new MbFaceShell(compound, std::move(tags));
    });
    return sewn ? SPtr<MbSolid>(new MbSolid(sewn)) : all;
}
