#pragma once

#include "kernel/FaceShell.h"

#include <functional>
#include <optional>

class TopoDS_Shape;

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

// Runs an operation of the engine, whose failures are exceptions of several kinds: they end here, and the answer is
// null.
SPtr<MbFaceShell> Try(const std::function<SPtr<MbFaceShell>()>& operation);

// The faces of a shape as polygons: flat ones with straight edges as they are, others as triangles. Without
// names and colours.
MbFaceShell::Facets CalculateFacets(const TopoDS_Shape& shape, const MbStepData& step);

// Null for a matrix that flattens the shape.
std::shared_ptr<const TopoDS_Shape> Transform(const TopoDS_Shape& shape, const MbMatrix3D& matrix);

// The shape is sound and its closed parts look outwards.
bool IsValid(const TopoDS_Shape& shape);

// Of the closed parts.
double GetVolume(const TopoDS_Shape& shape, MbCartPoint3D* centre = nullptr);

} // namespace engine
