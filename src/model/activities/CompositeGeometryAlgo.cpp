/*
 * Flattens a tree of composite geometry into lists of instances by kind, and works on such lists.
 * The recursive walk multiplies the matrices on its way down, so an entry of a list no longer
 * depends on the tree. Grouped records, boxes, lengths and moved copies are then made from the
 * lists. Definitions are shared between instances, so geometry is duplicated before it is
 * transformed.
 */
#include "model/activities/CompositeGeometryAlgo.h"

#include <map>

namespace aec {

namespace {

template <class Definition>
using Instances = std::vector<GeometryInstance<Definition>>;

// The left factor of a product acts first: the instance's own matrix, then that of the part around
// it. Swapped, they would turn the instance about the wrong origin. A null list means that the
// kind isn't wanted.
template <class Definition>
void addPlaced(const Instances<Definition>& instances, const MbMatrix3D& matrix, Instances<Definition>* placed)
{
    if (placed)
        for (const auto& instance : instances)
            placed->emplace_back(instance.m_pDefinition, instance.matrix * matrix);
}

// One record for each definition: the index of its first instance, and all places.
struct Occurrences
{
    // Counts in the list that was grouped, so it is of use only with that list.
    size_t first;
    std::vector<MbMatrix3D> matrices;
};

// Instances of A, B, A give two groups: A with first = 0 and two matrices, B with first = 1 and
// one. Definitions are compared by id, not by address.
template <class Definition>
std::vector<Occurrences> groupByDefinition(const Instances<Definition>& instances)
{
    std::vector<Occurrences> groups;
    std::map<Guid, size_t> groupOf;
    for (size_t i = 0; i < instances.size(); ++i) {
        // The size is read before the insertion, so a new definition gets the index at which
        // push_back is about to put its group; a known one keeps its index.
        const auto [group, isNew] = groupOf.try_emplace(instances[i].m_pDefinition->id, groups.size());
        if (isNew)
            groups.push_back({i, {}});
        groups[group->second].matrices.push_back(instances[i].matrix);
    }
    return groups;
}

template <class Record, class Definition, class Geometry>
std::vector<Record> makeDuplicatedData(const Instances<Definition>& instances, Geometry Definition::*geometry)
{
    std::vector<Record> records;
    // The groups are temporary, so their matrices can be moved out. The geometry is that of the
    // group's first instance.
    for (Occurrences& group : groupByDefinition(instances))
        records.push_back({std::move(group.matrices), *instances[group.first].m_pDefinition.*geometry});
    return records;
}

} // namespace

// Appends without clearing, so several roots can share the lists. Each level hands its product
// down as the next start: a solid in a part of the root gets solid * part * root * start.
void collectDuplicatedData(const CompositeInstance& root, const MbMatrix3D& start, SolidInstances* solids,
                           WireframeInstances* wireframes, MeshInstances* meshes, SymbolicInstances* symbolics,
                           FifthKindInstances* fifthKind)
{
    const MbMatrix3D matrix = root.matrix * start;
    const CompositeGeometry& composite = *root.m_pDefinition;
    addPlaced(composite.solids, matrix, solids);
    addPlaced(composite.wireframes, matrix, wireframes);
    addPlaced(composite.meshes, matrix, meshes);
    addPlaced(composite.symbolics, matrix, symbolics);
    addPlaced(composite.fifthKind, matrix, fifthKind);
    for (const CompositeInstance& part : composite.parts)
        collectDuplicatedData(part, matrix, solids, wireframes, meshes, symbolics, fifthKind);
}

SolidInstances collectSolidInstances(const CompositeInstance& root, const MbMatrix3D& start)
{
    SolidInstances instances;
    collectDuplicatedData(root, start, &instances);
    return instances;
}
WireframeInstances collectWireframeInstances(const CompositeInstance& root, const MbMatrix3D& start)
{
    WireframeInstances instances;
    // The position of the pointer chooses the kind, so the nulls must follow the order of the
    // parameters.
    collectDuplicatedData(root, start, nullptr, &instances);
    return instances;
}
SymbolicInstances collectSymbolicInstances(const CompositeInstance& root, const MbMatrix3D& start)
{
    SymbolicInstances instances;
    collectDuplicatedData(root, start, nullptr, nullptr, nullptr, &instances);
    return instances;
}
FifthKindInstances collectFifthKindInstances(const CompositeInstance& root, const MbMatrix3D& start)
{
    FifthKindInstances instances;
    collectDuplicatedData(root, start, nullptr, nullptr, nullptr, nullptr, &instances);
    return instances;
}
MeshInstances collectMeshInstances(const CompositeInstance& root, const MbMatrix3D& start)
{
    MeshInstances instances;
    collectDuplicatedData(root, start, nullptr, nullptr, &instances);
    return instances;
}

// Each record gets a matrix of its own, so changing one moves no other solid.
void collectSolidsWithMatrices(const CompositeInstance& root, const MbMatrix3D& start,
                               std::vector<SolidWithMatrix>& solids)
{
    for (const auto& instance : collectSolidInstances(root, start))
        solids.push_back({instance.m_pDefinition->solid, std::make_shared<MbMatrix3D>(instance.matrix)});
}

std::vector<aecmath::ConstSolidDuplicatedData> makeConstSolidDuplicatedData(const SolidInstances& instances)
{
    return makeDuplicatedData<aecmath::ConstSolidDuplicatedData>(instances, &SolidDefinition::solid);
}
std::vector<aecmath::MeshDuplicatedData> makeMeshDuplicatedData(const MeshInstances& instances)
{
    return makeDuplicatedData<aecmath::MeshDuplicatedData>(instances, &MeshDefinition::mesh);
}
std::vector<aecmath::WireframeDuplicatedData> makeWireframeDuplicatedData(const WireframeInstances& instances)
{
    return makeDuplicatedData<aecmath::WireframeDuplicatedData>(instances, &WireframeDefinition::wireframe);
}

// --- Boxes

void calculateCompositeBoundingBox(const CompositeInstance& root, const MbMatrix3D& start, MbCube& box)
{
    SolidInstances solids;
    WireframeInstances wireframes;
    // The collected matrices already contain the start, hence the identity below; giving the start
    // again would apply it twice. The box grows and isn't reset.
    collectDuplicatedData(root, start, &solids, &wireframes);
    for (const auto& solid : solids)
        addInstanceBoundingBox(solid, {}, box);
    for (const auto& wireframe : wireframes)
        addInstanceBoundingBox(wireframe, {}, box);
}

void addInstanceBoundingBox(const GeometryInstance<SolidDefinition>& instance, const MbMatrix3D& start, MbCube& box)
{
    // A definition without a solid leaves the box as it was.
    if (const auto& solid = instance.m_pDefinition->solid)
        solid->AddYourGabaritMtr(box, instance.matrix * start);
}
void addInstanceBoundingBox(const GeometryInstance<WireframeDefinition>& instance, const MbMatrix3D& start, MbCube& box)
{
    box |= instance.m_pDefinition->wireframe.calculateBoundingBox(instance.matrix * start);
}

// --- Wireframes

std::vector<SPtr<const MbCurve3D>> getTransformedCurves(const GeometryInstance<WireframeDefinition>& instance)
{
    std::vector<SPtr<const MbCurve3D>> curves = instance.m_pDefinition->wireframe.curves();
    if (!instance.matrix.IsSingle())
        for (auto& curve : curves) {
            // Other instances share the definition's curves, so a copy is moved and only the
            // pointer in the local list is replaced.
            const SPtr<MbCurve3D> copy = curve->Duplicate();
            copy->Transform(instance.matrix);
            curve = copy;
        }
    return curves;
}

std::vector<SPtr<const MbCurve3D>> getAllTransformedCurves(const WireframeInstances& instances)
{
    std::vector<SPtr<const MbCurve3D>> all;
    for (const auto& instance : instances) {
        const auto curves = getTransformedCurves(instance);
        all.insert(all.end(), curves.begin(), curves.end());
    }
    return all;
}

// Uniform scaling stretches all curves alike, so the definition's own are measured without
// copying: 1000 and 500 at a scale of 2 give 1500 * 2 = 3000. Otherwise moved copies are measured,
// and scale must still be 1.
double calculateWireframeLength(const GeometryInstance<WireframeDefinition>& instance)
{
    double length = 0, scale = 1;
    const bool isScaled = instance.matrix.IsIsotropic(scale);
    for (const auto& curve : isScaled ? instance.m_pDefinition->wireframe.curves() : getTransformedCurves(instance))
        length += curve->GetMetricLength();
    return length * scale;
}

double calculateWireframesLength(const WireframeInstances& instances)
{
    double length = 0;
    for (const auto& instance : instances)
        length += calculateWireframeLength(instance);
    return length;
}

// --- Meshes

SPtr<MbMesh> getTransformedMesh(const GeometryInstance<MeshDefinition>& instance)
{
    // Copied even under an identity matrix, so that the caller may change the result without
    // touching the definition.
    const SPtr<MbMesh> mesh = instance.m_pDefinition->mesh->Duplicate();
    mesh->Transform(instance.matrix);
    return mesh;
}

std::vector<SPtr<MbMesh>> getTransformedMeshes(const MeshInstances& instances)
{
    std::vector<SPtr<MbMesh>> meshes;
    for (const auto& instance : instances)
        meshes.push_back(getTransformedMesh(instance));
    return meshes;
}

SPtr<MbMesh> unionMeshInstances(const MeshInstances& instances)
{
    // The union is given no matrices, so the meshes must be in common coordinates before.
    return aecmath::unionMeshes(getTransformedMeshes(instances));
}

} // namespace aec
