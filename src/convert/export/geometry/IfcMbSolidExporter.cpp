#include "convert/export/geometry/IfcMbSolidExporter.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "convert/core/IfcCommonAlgo.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/core/ProjectExportContext.h"
#include "convert/export/geometry/IfcMbFaceShellExporter.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "ifc2x3/IfcAxis1Placement.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcClosedShell.h"
#include "ifc2x3/IfcDirection.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcFaceBasedSurfaceModel.h"
#include "ifc2x3/IfcFacetedBrep.h"
#include "ifc2x3/IfcProfileDef.h"
#include "ifc2x3/IfcRevolvedAreaSolid.h"
#include "kernel/Solid.h"
#include "kernel/Triangulation.h"

namespace aec::ifc {

namespace {

// The colour of the body, or that of all its faces when they agree.
std::optional<MbColor> getWholeColor(const MbPolygonShell& polygons, const std::optional<MbColor>& bodyColor)
{
    if (bodyColor || polygons.faces.empty())
        return bodyColor;
    const std::optional<MbColor>& first = polygons.faces.front().tag.color;
    const bool agree = std::all_of(polygons.faces.begin(), polygons.faces.end(),
                                   [&](const MbPolygonShell::Face& face) { return face.tag.color == first; });
    return agree ? first : std::nullopt;
}

// Null when no face is left.
std::shared_ptr<IfcRepresentationItem> exportPart(CProjectExportContext& context, const MbPolygonShell& polygons,
                                                  const std::optional<MbColor>& bodyColor)
{
    const std::optional<MbColor> color = getWholeColor(polygons, bodyColor);
    const auto shell = CIfcMbFaceShellExporter::exportFaceShell(context, polygons, color);
    if (!shell)
        return nullptr;
    std::shared_ptr<IfcRepresentationItem> item;
    if (const auto closed = std::dynamic_pointer_cast<IfcClosedShell>(shell)) {
        auto brep = context.insertEntity<IfcFacetedBrep>();
        brep->m_Outer = closed;
        item = brep;
    } else {
        auto surface = context.insertEntity<IfcFaceBasedSurfaceModel>();
        surface->m_FbsmFaces = {shell};
        item = surface;
    }
    if (color)
        CIfcStyledItemExporter(context).createStyledItem(*color, item);
    return item;
}

} // namespace

CIfcMbSolidExporter::Items CIfcMbSolidExporter::exportSolid(CProjectExportContext& context, const MbSolid& solid)
{
    Items items;
    for (const SPtr<MbSolid>& part : DetachParts(solid))
        if (auto item = exportPart(context, CalculatePolygons(*part->GetShell()), solid.GetColor()))
            items.push_back(std::move(item));
    return items;
}

CIfcMbSolidExporter::Items CIfcMbSolidExporter::exportMesh(CProjectExportContext& context, const MbMesh& mesh)
{
    const SPtr<MbSolid> solid = CreateMeshSolid(mesh);
    return solid ? exportSolid(context, *solid) : Items();
}

std::shared_ptr<IfcExtrudedAreaSolid>
CIfcMbSolidExporter::createExtrudedAreaSolid(CProjectExportContext& context,
                                             const std::shared_ptr<IfcProfileDef>& profile, double depth,
                                             const MbVector3D& direction)
{
    const auto position = createIfcAxis2Placement3D(context);
    const auto ifcDirection = makeIfcDirection3D(context, direction);
    auto solid = context.insertEntity<IfcExtrudedAreaSolid>();
    solid->m_SweptArea = profile;
    solid->m_Position = position;
    solid->m_ExtrudedDirection = ifcDirection;
    solid->m_Depth = depth;
    return solid;
}

std::shared_ptr<IfcRevolvedAreaSolid> CIfcMbSolidExporter::createRevolvedAreaSolid(
    CProjectExportContext& context, const std::shared_ptr<IfcProfileDef>& profile, const MbVector3D& axisDirection,
    const MbCartPoint3D& revolutionAxisPoint, double angle)
{
    AEC_ASSERT(aecmath::MetricPrecise(revolutionAxisPoint.z) == aecmath::MetricPrecise(0));
    auto axis = std::make_shared<IfcAxis1Placement>();
    axis->m_Location = makeIfcCartesianPoint3D(context, {revolutionAxisPoint.x, revolutionAxisPoint.y, 0});
    axis->m_Axis = makeIfcDirection3D(context, axisDirection);
    context.insertEntity(axis);

    const auto position = createIfcAxis2Placement3D(context);
    auto solid = context.insertEntity<IfcRevolvedAreaSolid>();
    solid->m_SweptArea = profile;
    solid->m_Position = position;
    solid->m_Axis = axis;
    solid->m_Angle = angle;
    return solid;
}

} // namespace aec::ifc
