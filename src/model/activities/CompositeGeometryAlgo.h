#pragma once

#include "hostapi/CompositeGeometry.h"

// Composite geometry as plain lists, for hosts that draw or measure it. An export needs few of these. A matrix that is
// given leads on from where the instance stands, such as from an object into the model.
namespace aec {

// Adds every instance of the tree to the list of its kind, with the matrix of its whole way up: first those of a part
// itself, then those of the parts in it. Kinds without a list are left out.
void collectDuplicatedData(const CompositeInstance& root, const MbMatrix3D& start, SolidInstances* solids,
                           WireframeInstances* wireframes = nullptr, MeshInstances* meshes = nullptr,
                           SymbolicInstances* symbolics = nullptr, FifthKindInstances* fifthKind = nullptr);

SolidInstances collectSolidInstances(const CompositeInstance& root, const MbMatrix3D& start);
WireframeInstances collectWireframeInstances(const CompositeInstance& root, const MbMatrix3D& start);
SymbolicInstances collectSymbolicInstances(const CompositeInstance& root, const MbMatrix3D& start);
FifthKindInstances collectFifthKindInstances(const CompositeInstance& root, const MbMatrix3D& start);
MeshInstances collectMeshInstances(const CompositeInstance& root, const MbMatrix3D& start);

struct SolidWithMatrix
{
    SPtr<const MbSolid> solid;
    std::shared_ptr<MbMatrix3D> matrix;
};
void collectSolidsWithMatrices(const CompositeInstance& root, const MbMatrix3D& start,
                               std::vector<SolidWithMatrix>& solids);

// One record for each definition, with all its places, in the order in which they first occur.
std::vector<aecmath::ConstSolidDuplicatedData> makeConstSolidDuplicatedData(const SolidInstances& instances);
std::vector<aecmath::MeshDuplicatedData> makeMeshDuplicatedData(const MeshInstances& instances);
std::vector<aecmath::WireframeDuplicatedData> makeWireframeDuplicatedData(const WireframeInstances& instances);

// Solids and wireframes count.
void calculateCompositeBoundingBox(const CompositeInstance& root, const MbMatrix3D& start, MbCube& box);
void addInstanceBoundingBox(const GeometryInstance<SolidDefinition>& instance, const MbMatrix3D& start, MbCube& box);
void addInstanceBoundingBox(const GeometryInstance<WireframeDefinition>& instance, const MbMatrix3D& start,
                            MbCube& box);

// The curves where the instance stands. Those of an instance that isn't moved are its definition's own.
std::vector<SPtr<const MbCurve3D>> getTransformedCurves(const GeometryInstance<WireframeDefinition>& instance);
std::vector<SPtr<const MbCurve3D>> getAllTransformedCurves(const WireframeInstances& instances);
double calculateWireframeLength(const GeometryInstance<WireframeDefinition>& instance); // in mm
double calculateWireframesLength(const WireframeInstances& instances);

SPtr<MbMesh> getTransformedMesh(const GeometryInstance<MeshDefinition>& instance);
std::vector<SPtr<MbMesh>> getTransformedMeshes(const MeshInstances& instances);
SPtr<MbMesh> unionMeshInstances(const MeshInstances& instances);

} // namespace aec
