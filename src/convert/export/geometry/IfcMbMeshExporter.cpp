/*
 * Writes meshes, and host items made of solids and meshes, as items of a representation. A mesh is
 * first made into a solid, so its polygons take the same way through CIfcMbFaceShellExporter as
 * those of other bodies. exportItem gathers its input in a model of its own, moves that by the
 * matrix and hands solids and meshes to their exporters. The functions at the end wrap a finished
 * shell and serve the solid exporter, too.
 */
#include "convert/export/geometry/IfcMbMeshExporter.h"

#include "aecmath/Solids.h"
#include "convert/export/ProjectExportContext.h"
#include "convert/export/geometry/IfcMbFaceShellExporter.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "ifc2x3/IfcClosedShell.h"
#include "ifc2x3/IfcFaceBasedSurfaceModel.h"
#include "ifc2x3/IfcFacetedBrep.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"

namespace aec::ifc {

std::shared_ptr<IfcFaceBasedSurfaceModel> CIfcMbMeshExporter::exportMesh(CProjectExportContext& context,
                                                                         const MbMesh& mesh)
{
    const SPtr<MbSolid> solid = aecmath::createMeshSolid(mesh);
    if (!solid)
        return nullptr;
    // The same colour must go to both calls below: exportFaceShell leaves out the faces that have
    // it, and exportColor then gives it to the surface.
    const std::optional<MbColor> color = getWholeColor(*solid);
    const auto shell = CIfcMbFaceShellExporter::exportFaceShell(context, CalculatePolygons(*solid->GetShell()), color);
    if (!shell)
        return nullptr;
    const auto surface = createIfcFaceBasedSurfaceModel(context, shell);
    exportColor(context, color, {surface});
    return surface;
}

std::vector<std::shared_ptr<IfcRepresentationItem>> exportItem(CProjectExportContext& context, const MbItem& item,
                                                               const MbMatrix3D& matrix)
{
    // Works on duplicates, because Transform changes the model in place and the item belongs to
    // the caller.
    SPtr<MbModel> model(new MbModel);
    if (const auto* several = dynamic_cast<const MbModel*>(&item))
        model = several->Duplicate();
    else
        model->AddItem(item.Duplicate());
    model->Transform(matrix);
    std::vector<std::shared_ptr<IfcRepresentationItem>> items;
    // A solid may give several items, one for each part; a mesh gives one or none.
    for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(*model))
        std::ranges::copy(CIfcMbSolidExporter::exportSolid(context, *solid), std::back_inserter(items));
    for (const SPtr<MbMesh>& mesh : aecmath::getModelMeshes(*model))
        if (const auto surface = CIfcMbMeshExporter::exportMesh(context, *mesh))
            items.push_back(surface);
    return items;
}

std::shared_ptr<IfcFaceBasedSurfaceModel>
createIfcFaceBasedSurfaceModel(CProjectExportContext& context, const std::shared_ptr<IfcConnectedFaceSet>& shell)
{
    auto surface = context.insertEntity<IfcFaceBasedSurfaceModel>();
    surface->m_FbsmFaces = {shell};
    return surface;
}

std::shared_ptr<IfcFacetedBrep> createIfcFacetedBrep(CProjectExportContext& context,
                                                     const std::shared_ptr<IfcClosedShell>& shell)
{
    auto brep = context.insertEntity<IfcFacetedBrep>();
    brep->m_Outer = shell;
    return brep;
}

} // namespace aec::ifc
