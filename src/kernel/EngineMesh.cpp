/*
 * Turns shapes of the modelling engine into polygons, and moves or stretches such shapes by a
 * matrix. CalculateFacets takes the quick way when there is one. Otherwise the engine triangulates
 * the shape, and each face adds either its own outline and holes or its triangles. The faces enter
 * their points in one table, so neighbours can refer to the same numbers. A face's number travels
 * as a temporary name on its polygons while seams are closed, and is read back to find where each
 * face begins.
 */
#include "kernel/Engine.h"
#include "kernel/EngineShape.h"
#include "kernel/PointTable.h"
#include "kernel/PolygonTopology.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepBuilderAPI_GTransform.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepMesh_IncrementalMesh.hxx>
#include <BRepTools.hxx>
#include <BRepTools_WireExplorer.hxx>
#include <BRep_Tool.hxx>
#include <Poly_Triangulation.hxx>
#include <Standard_Failure.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>

namespace {

using Index = MbPolygonShell::Index;

bool isPolygon(const TopoDS_Face& face)
{
    if (BRepAdaptor_Surface(face, false).GetType() != GeomAbs_Plane)
        return false;
    for (TopExp_Explorer it(face, TopAbs_EDGE); it.More(); it.Next())
        if (BRepAdaptor_Curve(TopoDS::Edge(it.Current())).GetType() != GeomAbs_Line)
            return false;
    return true;
}

// A face as it is. False when the engine's edges don't make one.
bool addPolygon(const TopoDS_Face& face, PointTable& points, MbPolygonShell& polygons)
{
    // The polygon has a point list of its own, so its corners get new numbers from the shared
    // table. Nothing is added before the test below, so addTriangles can still take over a refused
    // face.
    const auto polygon = engine::ReadPolygons(face, {});
    if (!polygon)
        return false;
    for (Index loop = 0; loop < polygon->faces.front().loopsCount; ++loop) {
        std::vector<Index> corners;
        for (const Index corner : polygon->GetLoop(loop))
            corners.push_back(points.Add(polygon->points[corner]));
        loop == 0 ? void(polygons.AddFace(corners)) : polygons.AddHole(corners);
    }
    return true;
}

// Those that the engine has made of a face.
void addTriangles(const TopoDS_Face& face, PointTable& points, MbPolygonShell& polygons)
{
    TopLoc_Location location;
    const Handle(Poly_Triangulation) mesh = BRep_Tool::Triangulation(face, location);
    // A face without a mesh adds nothing; its range in firstPolygons is then empty.
    if (mesh.IsNull())
        return;
    std::vector<Index> numbers;
    for (int node = 1; node <= mesh->NbNodes(); ++node)
        numbers.push_back(points.Add(engine::FromPoint(mesh->Node(node).Transformed(location.Transformation()))));
    for (int triangle = 1; triangle <= mesh->NbTriangles(); ++triangle) {
        int a, b, c;
        mesh->Triangle(triangle).Get(a, b, c);
        // The mesh follows the surface, not the face. On a reversed face 1, 2, 3 becomes 1, 3, 2,
        // so that the polygon looks the way the face does.
        if (face.Orientation() == TopAbs_REVERSED)
            std::swap(b, c);
        const Index corners[] = {numbers[a - 1], numbers[b - 1], numbers[c - 1]};
        // Nodes close together may share a number; a triangle such as 4, 4, 9 has no area left.
        if (corners[0] != corners[1] && corners[1] != corners[2] && corners[2] != corners[0])
            polygons.AddFace(corners);
    }
}

} // namespace

namespace engine {

MbFaceShell::Facets CalculateFacets(const TopoDS_Shape& shape, const MbStepData& step)
try {
    if (auto facets = CalculateQuickFacets(shape, step))
        return std::move(*facets);

    // Triangles of an earlier call with other steps would be kept otherwise.
    BRepTools::Clean(shape);
    // Bodies of kilometres get no more triangles than large buildings.
    MbCube box;
    AddGabarit(shape, MbMatrix3D(), box);
    // A diagonal of 1,000,000 makes the sag at least 10, even when the step asks for 1.
    const double leastSag = 1e-5 * box.GetDiagonal();
    BRepMesh_IncrementalMesh(shape, std::max(step.sag, leastSag), false, step.angle, false);

    MbFaceShell::Facets result{step, {}, {}};
    PointTable points(1e-4);
    TopTools_IndexedMapOfShape faces;
    TopExp::MapShapes(shape, TopAbs_FACE, faces);
    for (int i = 1; i <= faces.Extent(); ++i) {
        const TopoDS_Face& face = TopoDS::Face(faces(i));
        const size_t first = result.polygons.faces.size();
        if (!isPolygon(face) || !addPolygon(face, points, result.polygons))
            addTriangles(face, points, result.polygons);
        // Seams may be closed by splitting or dropping some.
        for (size_t k = first; k < result.polygons.faces.size(); ++k)
            result.polygons.faces[k].tag.name = MbName(SimpleName(i - 1));
    }
    result.polygons.points = points.GetPoints();
    closeSeams(result.polygons, 1e-4);

    // The count relies on polygons still being grouped by face, in rising order. Face i owns those
    // from firstPolygons[i] up to firstPolygons[i + 1]: one polygon for face 0 and twelve for face
    // 1 give 0, 1, 13.
    size_t polygon = 0;
    for (int i = 0; i < faces.Extent(); ++i) {
        result.firstPolygons.push_back(polygon);
        while (polygon < result.polygons.faces.size() &&
               result.polygons.faces[polygon].tag.name.GetMainName() == SimpleName(i))
            result.polygons.faces[polygon++].tag = {};
    }
    result.firstPolygons.push_back(polygon);
    return result;
} catch (const Standard_Failure& failure) {
    Rethrow(failure);
}

std::shared_ptr<const TopoDS_Shape> Transform(const TopoDS_Shape& shape, const MbMatrix3D& m)
try {
    if (m.Determinant() == 0)
        return nullptr;
    // A rigid move with an even scale keeps cylinders cylinders; the general transform below may
    // turn surfaces into splines.
    if (double factor; m.IsIsotropic(factor))
        return std::make_shared<TopoDS_Shape>(BRepBuilderAPI_Transform(shape, ToTransformation(m)).Shape());
    // gp_Mat is filled row by row, so the axes of the matrix become its columns.
    const gp_GTrsf stretch(
        gp_Mat(m.axisX.x, m.axisY.x, m.axisZ.x, m.axisX.y, m.axisY.y, m.axisZ.y, m.axisX.z, m.axisY.z, m.axisZ.z),
        gp_XYZ(m.origin.x, m.origin.y, m.origin.z));
    return std::make_shared<TopoDS_Shape>(BRepBuilderAPI_GTransform(shape, stretch).Shape());
} catch (const Standard_Failure&) {
    return nullptr;
}

} // namespace engine
