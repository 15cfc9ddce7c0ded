#pragma once

#include "ifc2x3/Forward.h"

#include <memory>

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

std::shared_ptr<IfcFaceBasedSurfaceModel> createIfcFaceBasedSurfaceModel(CProjectExportContext& context,
                                                                         const std::shared_ptr<IfcConnectedFaceSet>&);
std::shared_ptr<IfcFacetedBrep> createIfcFacetedBrep(CProjectExportContext& context,
                                                     const std::shared_ptr<IfcClosedShell>& shell);

} // namespace ifc
} // namespace aec
