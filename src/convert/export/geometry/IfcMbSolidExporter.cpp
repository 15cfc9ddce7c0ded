/*
 * Writes solids as swept disks, extrusions or faces, and builds swept solids from ready profiles
 * and curves. exportSolid first tries the disk sweep that the solid carries; otherwise it detaches
 * the parts, and exportPart chooses between an extrusion and faces for each. exportFaces then
 * separates voids and picks a brep, a brep with voids or a surface model. Colours steer the
 * choice: a sweep or an extrusion takes one style as a whole, so a body with faces in other
 * colours leaves as faces.
 */
#include "convert/export/geometry/IfcMbSolidExporter.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "convert/core/ExtrudedBody.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/ProjectExportContext.h"
#include "convert/export/geometry/IfcCurveExporter.h"
#include "convert/export/geometry/IfcMbFaceShellExporter.h"
#include "convert/export/geometry/IfcMbMeshExporter.h"
#include "convert/export/geometry/IfcProfileDefExporter.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "ifc2x3/IfcAxis1Placement.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcClosedShell.h"
#include "ifc2x3/IfcCurve.h"
#include "ifc2x3/IfcDirection.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcFaceBasedSurfaceModel.h"
#include "ifc2x3/IfcFacetedBrep.h"
#include "ifc2x3/IfcFacetedBrepWithVoids.h"
#include "ifc2x3/IfcProfileDef.h"
#include "ifc2x3/IfcRevolvedAreaSolid.h"
#include "ifc2x3/IfcSweptDiskSolid.h"
#include "kernel/Contour3D.h"
#include "kernel/PolygonTopology.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"

namespace aec::ifc {

namespace {

// Faces without a colour of their own don't count. When no colour is given, a single coloured face
// is enough for true.
bool hasOtherColors(const MbSolid& part, const std::optional<MbColor>& color)
{
    for (size_t i = 0; i < part.GetFacesCount(); ++i)
        if (const auto& own = part.GetShell()->GetTag(i).color; own && own != color)
            return true;
    return false;
}

// Calls itself for the segments, since these may be contours again. A contour without segments
// passes, as all_of holds for an empty range.
bool isOfLinesAndArcs(const MbCurve3D& curve)
{
    if (const auto* contour = dynamic_cast<const MbContour3D*>(&curve))
        return std::all_of(contour->GetSegments().begin(), contour->GetSegments().end(),
                           [](const SPtr<MbCurve3D>& segment) { return isOfLinesAndArcs(*segment); });
    return curve.IsA() == st_LineSegment3D || curve.IsA() == st_Arc3D;
}

// The figure is passed as a span of one region and carried along the z axis of the body's
// placement.
std::shared_ptr<IfcRepresentationItem> exportExtrusion(CProjectExportContext& context, const ExtrudedBody& body)
{
    const auto profile = CIfcProfileDefExporter::exportRegionsProfile(context, {&body.figure, 1});
    return CIfcMbSolidExporter::createExtrudedAreaSolid(context, profile, body.height, MbVector3D::zAxis,
                                                        body.placement);
}

// A hollow body as its outside followed by its voids; any other body as it is.
std::vector<MbPolygonShell> separateVoids(MbPolygonShell part)
{
    std::vector<MbPolygonShell> shells = splitParts(part, false);
    // The sign of the volume tells the shells apart: an outside is above 0, while a void, whose
    // faces are turned the other way, is below.
    const auto isOutside = [](const MbPolygonShell& shell) { return shell.GetVolume() > 0; };
    // Hollow means several shells, closed throughout, with exactly one outside. The partition also
    // moves that one to the front: volumes of -2, 10 and -1 leave 10 first and return begin + 1.
    // Two solid pieces side by side would return begin + 2 and don't count as hollow. It comes
    // last in the condition because it reorders the shells.
    const bool isHollow = shells.size() > 1 &&
                          std::all_of(shells.begin(), shells.end(), std::mem_fn(&MbPolygonShell::IsClosed)) &&
                          std::partition(shells.begin(), shells.end(), isOutside) == shells.begin() + 1;
    // The result is never empty: it is either the outside followed by its voids or the part alone.
    // exportFaces relies on this when it takes the front.
    if (!isHollow)
        shells = {std::move(part)};
    return shells;
}

// Null when no face is left.
std::shared_ptr<IfcRepresentationItem> exportFaces(CProjectExportContext& context, const MbSolid& part,
                                                   const std::optional<MbColor>& color)
{
    const std::vector<MbPolygonShell> shells = separateVoids(CalculatePolygons(*part.GetShell()));
    const auto outside = CIfcMbFaceShellExporter::exportFaceShell(context, shells.front(), color);
    // exportFaceShell shows by the type of its result whether the shell is closed. An open one
    // can't bound a brep and becomes a surface model.
    const auto closed = std::dynamic_pointer_cast<IfcClosedShell>(outside);
    if (!closed)
        return outside ? createIfcFaceBasedSurfaceModel(context, outside) : nullptr;

    std::vector<std::shared_ptr<IfcClosedShell>> voids;
    // The static cast holds because separateVoids splits only when each shell is closed, and
    // exportFaceShell makes an IfcClosedShell of such a shell. A void that lost its faces is
    // skipped.
    for (const MbPolygonShell& shell : std::span(shells).subspan(1))
        if (const auto hollow = CIfcMbFaceShellExporter::exportFaceShell(context, shell, color))
            voids.push_back(std::static_pointer_cast<IfcClosedShell>(hollow));
    // A body without voids ends here, and so does a hollow one whose voids left no faces.
    if (voids.empty())
        return createIfcFacetedBrep(context, closed);
    auto brep = context.insertEntity<IfcFacetedBrepWithVoids>();
    brep->m_Outer = closed;
    brep->m_Voids = std::move(voids);
    return brep;
}

std::shared_ptr<IfcRepresentationItem> exportPart(CProjectExportContext& context, const MbSolid& part)
{
    const std::optional<MbColor> color = getWholeColor(part);
    const MbPolygonShell* polygons = part.GetShell()->GetPolygons();
    // A flat body of up to 24 faces, such as a box with 6, stays as faces without a search for an
    // extrusion, and so does a body in several colours. One with 25 faces, or one that has no
    // ready polygons, is searched.
    const bool leavesAsFaces = (polygons && polygons->faces.size() <= c_fewFaces) || hasOtherColors(part, color);
    const auto extrusion = leavesAsFaces ? std::nullopt : findExtrusion(part);
    const auto item = extrusion ? exportExtrusion(context, *extrusion) : exportFaces(context, part, color);
    // The item gets the colour of the whole; faces that differ have got theirs in exportFaceShell.
    if (item && color)
        CIfcStyledItemExporter(context).createStyledItem(*color, item);
    return item;
}

} // namespace

CIfcMbSolidExporter::Items CIfcMbSolidExporter::exportSolid(CProjectExportContext& context, const MbSolid& solid)
{
    const std::optional<MbColor> color = getWholeColor(solid);
    // A sweep covers the whole solid in one item, before parts are detached. Its way must consist
    // of lines and arcs, for which createSweptDiskSolid can add up the parameters.
    if (const auto& sweep = solid.GetDiskSweep();
        sweep && isOfLinesAndArcs(*sweep->way) && !hasOtherColors(solid, color)) {
        const auto item = createSweptDiskSolid(context, *sweep->way, sweep->radius, sweep->innerRadius);
        exportColor(context, color, {item});
        return {item};
    }
    Items items;
    // A part without faces gives null and is left out, so the list may be empty.
    for (const SPtr<MbSolid>& part : DetachParts(solid))
        if (auto item = exportPart(context, *part))
            items.push_back(std::move(item));
    return items;
}

std::shared_ptr<IfcExtrudedAreaSolid>
CIfcMbSolidExporter::createExtrudedAreaSolid(CProjectExportContext& context,
                                             const std::shared_ptr<IfcProfileDef>& profile, double depth,
                                             const MbVector3D& direction, const MbPlacement3D& placement)
{
    // To extrude downwards, turn the direction; the depth itself must stay above 0.
    AEC_ASSERT(depth > 0);
    const auto position = createIfcAxis2Placement3D(context, placement);
    const auto ifcDirection = makeIfcDirection3D(context, direction);
    auto solid = context.insertEntity<IfcExtrudedAreaSolid>();
    solid->m_SweptArea = profile;
    solid->m_Position = position;
    solid->m_ExtrudedDirection = ifcDirection;
    solid->m_Depth = depth;
    return solid;
}

std::shared_ptr<IfcExtrudedAreaSolid> CIfcMbSolidExporter::createExtrudedAreaSolid(CProjectExportContext& context,
                                                                                   const MbRegion& plan,
                                                                                   const MbPlacement& placement,
                                                                                   double height)
{
    // The duplicate keeps the caller's plan unchanged. The profile is given in the coordinates of
    // the placement, and the solid gets the default position, so the caller has to place the
    // result at that same placement.
    const SPtr<MbRegion> seen = plan.Duplicate();
    seen->Transform(placement.GetMatrixInto());
    const SPtr<const MbRegion> regions[] = {seen};
    return createExtrudedAreaSolid(context, CIfcProfileDefExporter::exportRegionsProfile(context, regions), height);
}

std::shared_ptr<IfcRevolvedAreaSolid> CIfcMbSolidExporter::createRevolvedAreaSolid(
    CProjectExportContext& context, const std::shared_ptr<IfcProfileDef>& profile, const MbVector3D& axisDirection,
    const MbCartPoint3D& revolutionAxisPoint, double angle)
{
    // The location below is written with z = 0, so a point off the plane would be shifted onto it.
    // The comparison allows for the metric tolerance.
    AEC_ASSERT(aecmath::MetricPrecise(revolutionAxisPoint.z) == aecmath::MetricPrecise(0));
    auto axis = context.makeEntity<IfcAxis1Placement>();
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

std::shared_ptr<IfcSweptDiskSolid> CIfcMbSolidExporter::createSweptDiskSolid(CProjectExportContext& context,
                                                                             const MbCurve3D& way, double radius,
                                                                             double innerRadius)
{
    // The parameters of a composite curve: 1 for each line, and for an arc its angle.
    const SPtr<MbContour3D> axis = new MbContour3D;
    // Wrapped in a contour, even a single line leaves as a composite curve; by itself it would
    // become a polyline, and the sum below is meant for the composite.
    axis->AddSegment(way.Duplicate());
    double parameter = 0;
    // A line, a quarter arc and another line give 1 + 1.571 + 1, about 3.571, which is the end
    // parameter of the whole way.
    for (const SPtr<MbCurve3D>& segment : axis->GetSegments())
        parameter += segment->GetTMax() - segment->GetTMin();
    const auto directrix = CIfcCurveExporter::convert(context, *axis);
    auto solid = context.insertEntity<IfcSweptDiskSolid>();
    solid->m_Directrix = directrix;
    solid->m_Radius = radius;
    // Radii of 50 and 40 make a tube. With an inner radius of 0, or one not below the outer, the
    // attribute stays unset and the disk is full.
    if (innerRadius > 0 && innerRadius < radius)
        solid->m_InnerRadius = innerRadius;
    solid->m_StartParam = 0.;
    solid->m_EndParam = parameter;
    return solid;
}

} // namespace aec::ifc
