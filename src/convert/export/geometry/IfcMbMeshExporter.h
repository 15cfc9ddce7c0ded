#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Matrix3D.h"

#include <memory>
#include <vector>

class MbItem;
class MbMesh;

namespace aec {

class CProjectExportContext;

namespace ifc {

// Triangles as a surface, whether they enclose a body or not.
class CIfcMbMeshExporter
{
public:
    // With its colours, or with those of its grids. Null for a mesh without triangles. All entities are inserted.
    static std::shared_ptr<IfcFaceBasedSurfaceModel> exportMesh(CProjectExportContext& context, const MbMesh& mesh);
};

// A body that the host has as solids, meshes or both, as items of a representation. The matrix leads into their
// coordinates.
std::vector<std::shared_ptr<IfcRepresentationItem>> exportItem(CProjectExportContext& context, const MbItem& item,
                                                               const MbMatrix3D& matrix = {});

std::shared_ptr<IfcFaceBasedSurfaceModel> createIfcFaceBasedSurfaceModel(CProjectExportContext& context,
                                                                         const std::shared_ptr<IfcConnectedFaceSet>&);
std::shared_ptr<IfcFacetedBrep> createIfcFacetedBrep(CProjectExportContext& context,
                                                     const std::shared_ptr<IfcClosedShell>& shell);

} // namespace ifc
} // namespace aec
