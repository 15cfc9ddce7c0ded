#pragma once

#include "aecmath/Solids.h"
#include "base/Assertion.h"
#include "base/Guid.h"
#include "kernel/Curve.h"
#include "kernel/Curve3D.h"
#include "kernel/Matrix3D.h"

#include <memory>
#include <vector>

// What an object looks like, as a tree: parts within parts, and in each of them bodies and lines. A part that occurs
// several times, such as the posts of a railing, is there once, with an instance for each place.

// One place of a definition, in the coordinates of the part that holds the instance.
template <class Definition>
struct GeometryInstance
{
    explicit GeometryInstance(std::shared_ptr<const Definition> definition, const MbMatrix3D& place = {})
        : m_pDefinition(std::move(definition)), matrix(place)
    {
        AEC_ASSERT(m_pDefinition);
    }

    std::shared_ptr<const Definition> m_pDefinition; // never null
    MbMatrix3D matrix;
};

// Definitions with equal ids stand for the same geometry, also when they are different objects.
struct SolidDefinition
{
    SPtr<const MbSolid> solid; // may be null
    aec::Guid id;
};
struct WireframeDefinition
{
    aecmath::CWireframe wireframe;
    aec::Guid id;
};
struct MeshDefinition
{
    SPtr<const MbMesh> mesh;
    aec::Guid id;
};

// How a column is drawn as lines.
struct SymbolicGeometry
{
    static constexpr std::uint32_t c_withSection = 1;

    std::uint32_t kind = c_withSection; // other kinds have no section that could be laid along the axis
    std::vector<SPtr<const MbCurve>> sectionCurves;
    std::vector<SPtr<const MbCurve3D>> axisCurves;
};

// Whatever else a host hangs into the tree. The library only hands it on.
class IFifthKindGeometry
{
public:
    virtual ~IFifthKindGeometry() = default;
};

struct CompositeGeometry
{
    std::vector<GeometryInstance<CompositeGeometry>> parts;
    std::vector<GeometryInstance<SolidDefinition>> solids;
    std::vector<GeometryInstance<WireframeDefinition>> wireframes;
    std::vector<GeometryInstance<SymbolicGeometry>> symbolics;
    std::vector<GeometryInstance<IFifthKindGeometry>> fifthKind;
    std::vector<GeometryInstance<MeshDefinition>> meshes;
};

using CompositeInstance = GeometryInstance<CompositeGeometry>;
using SolidInstances = std::vector<GeometryInstance<SolidDefinition>>;
using WireframeInstances = std::vector<GeometryInstance<WireframeDefinition>>;
using SymbolicInstances = std::vector<GeometryInstance<SymbolicGeometry>>;
using FifthKindInstances = std::vector<GeometryInstance<IFifthKindGeometry>>;
using MeshInstances = std::vector<GeometryInstance<MeshDefinition>>;
