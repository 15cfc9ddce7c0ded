#pragma once

#include "kernel/FaceShell.h"

#include <functional>
#include <optional>

class Standard_Failure;
class TopoDS_Face;
class TopoDS_Shape;
class TopoDS_Wire;

// Between bodies and shapes of the modelling engine. For the .cpp files of the kernel.
namespace engine {

// A shape and what its faces carry, in the order in which the engine lists them.
struct TaggedShape
{
    std::shared_ptr<const TopoDS_Shape> shape;
    std::vector<MbFaceTag> tags;
};

// A solid for each closed part, a shell for each open one; a compound of them when there are several.
TaggedShape ToShape(const MbFaceShell& shell);

// Nothing when a face is curved or an edge is not straight.
std::optional<MbPolygonShell> ReadPolygons(const TopoDS_Shape& shape, const std::vector<MbFaceTag>& tags);

// Joins faces whose edges lie within the tolerance. Closed shells become solids that look outwards. The tags belong to
// the faces, in their order.
SPtr<MbFaceShell> Sew(const std::vector<TopoDS_Shape>& faces, const std::vector<MbFaceTag>& tags, double tolerance);

// The bodies of a shape: its solids, and the shells and faces that belong to none.
std::vector<TopoDS_Shape> ListBodies(const TopoDS_Shape& shape);

// The outline of a face, then its holes.
std::vector<TopoDS_Wire> ListWires(const TopoDS_Face& face);

// A shell around a closed shape, turned so that it looks outwards. Null for one without volume.
SPtr<MbFaceShell> ToOutwardBody(const TopoDS_Shape& shape);

// Runs an operation of the engine, whose failures are exceptions of several kinds: they end here, and the answer is
// null.
SPtr<MbFaceShell> Try(const std::function<SPtr<MbFaceShell>()>& operation);

// For callers that don't know the engine: its failure goes on as a std::runtime_error.
[[noreturn]] void Rethrow(const Standard_Failure& failure);

// The faces of a shape as polygons without names and colours: flat faces as they are, with points between the ends of
// curved edges, curved faces as flat pieces.
MbFaceShell::Facets CalculateFacets(const TopoDS_Shape& shape, const MbStepData& step);

// The same without the engine's own way to triangles, which is a hundred times slower; nothing for faces that need it.
std::optional<MbFaceShell::Facets> CalculateQuickFacets(const TopoDS_Shape& shape, const MbStepData& step);

// Null for a matrix that flattens the shape, or when the engine fails.
std::shared_ptr<const TopoDS_Shape> Transform(const TopoDS_Shape& shape, const MbMatrix3D& matrix);

// Grows the box by the exact extents of the shape, seen through the matrix.
void AddGabarit(const TopoDS_Shape& shape, const MbMatrix3D& matrix, MbCube& cube);

// Gives the edges of plane faces their curves in the plane. The engine makes them anew each time it needs one
// otherwise, which takes a good part of every boolean and check.
void AddPlaneCurves(const TopoDS_Shape& shape);

// The shape is sound and its closed parts look outwards.
bool IsValid(const TopoDS_Shape& shape);

// Of the closed parts.
double GetVolume(const TopoDS_Shape& shape, MbCartPoint3D* centre = nullptr);

// Of all faces.
double GetArea(const TopoDS_Shape& shape);

} // namespace engine
