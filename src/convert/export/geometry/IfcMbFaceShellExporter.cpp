/*
 * Turns the polygons of a body into faces that share their corner points. exportFaceShell first
 * makes one IfcCartesianPoint for each corner of the polygon shell, in the same order, so that the
 * corner indices of the loops lead straight into that list. A face then becomes an outer bound
 * with its holes, and the faces that remain are gathered in a closed or an open shell. Loops that
 * shrink to nothing are dropped on the way: null passes from exportLoop through exportFace, and a
 * shell without faces is null, too.
 */
#include "convert/export/geometry/IfcMbFaceShellExporter.h"

#include "convert/export/PlacementExport.h"
#include "convert/export/ProjectExportContext.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcClosedShell.h"
#include "ifc2x3/IfcFace.h"
#include "ifc2x3/IfcFaceOuterBound.h"
#include "ifc2x3/IfcOpenShell.h"
#include "ifc2x3/IfcPolyLoop.h"
#include "kernel/PolygonShell.h"

#include <algorithm>
#include <set>

namespace aec::ifc {

namespace {

using Points = std::vector<std::shared_ptr<IfcCartesianPoint>>;

// A polygon may not name a point twice. Where it touches itself, the second visit gets a point of its own.
void separateVisits(CProjectExportContext& context, std::vector<std::shared_ptr<IfcCartesianPoint>>& polygon)
{
    // A sorted copy shows whether a pointer repeats; the polygon itself must keep its order.
    std::vector<const IfcCartesianPoint*> sorted;
    for (const auto& point : polygon)
        sorted.push_back(point.get());
    std::sort(sorted.begin(), sorted.end());
    if (std::adjacent_find(sorted.begin(), sorted.end()) == sorted.end())
        return;
    std::set<const IfcCartesianPoint*> visited;
    // In A B C A D E the second A is replaced by a new point with the same coordinates. The first
    // keeps the shared point.
    for (auto& point : polygon)
        if (!visited.insert(point.get()).second) {
            const auto coordinates = point->m_Coordinates;
            point = context.insertEntity<IfcCartesianPoint>();
            point->m_Coordinates = coordinates;
        }
}

// Null for a loop without area: corners that fell together when they were rounded.
std::shared_ptr<IfcPolyLoop> exportLoop(CProjectExportContext& context, const Points& points,
                                        std::span<const MbPolygonShell::Index> corners)
{
    auto loop = context.makeEntity<IfcPolyLoop>();
    auto& polygon = loop->m_Polygon;
    polygon.reserve(corners.size());
    // Points are compared as entities, not by coordinates: neighbours count as one corner when the
    // list holds the same point for both.
    for (const MbPolygonShell::Index corner : corners)
        if (polygon.empty() || polygon.back() != points[corner])
            polygon.push_back(points[corner]);
    // The loop closes by itself, so a last point equal to the first goes: A B C A becomes A B C,
    // while A B A ends as A B and is too short.
    while (polygon.size() > 1 && polygon.back() == polygon.front())
        polygon.pop_back();
    if (polygon.size() < 3)
        return nullptr;
    separateVisits(context, polygon);
    // Inserted only now that the loop is known to have enough corners; a dropped one was merely
    // made.
    context.insertEntity(loop);
    return loop;
}

template <class Bound>
std::shared_ptr<IfcFaceBound> exportBound(CProjectExportContext& context, const std::shared_ptr<IfcPolyLoop>& loop)
{
    auto bound = context.insertEntity<Bound>();
    bound->m_Bound = loop;
    bound->m_Orientation = true;
    return bound;
}

std::shared_ptr<IfcFace> exportFace(CProjectExportContext& context, const Points& points,
                                    const MbPolygonShell& polygons, const MbPolygonShell::Face& face)
{
    const auto outline = exportLoop(context, points, polygons.GetOutline(face));
    if (!outline)
        return nullptr;
    auto result = context.makeEntity<IfcFace>();
    result->m_Bounds = {exportBound<IfcFaceOuterBound>(context, outline)};
    // Starts at 1 because the outline was exported above. A hole without area is left out, and the
    // face stays.
    for (MbPolygonShell::Index loop = 1; loop < face.loopsCount; ++loop)
        if (const auto hole = exportLoop(context, points, polygons.GetLoop(face.firstLoop + loop)))
            result->m_Bounds.push_back(exportBound<IfcFaceBound>(context, hole));
    context.insertEntity(result);
    return result;
}

} // namespace

std::shared_ptr<IfcConnectedFaceSet> CIfcMbFaceShellExporter::exportFaceShell(CProjectExportContext& context,
                                                                              const MbPolygonShell& polygons,
                                                                              const std::optional<MbColor>& wholeColor)
{
    Points points;
    points.reserve(polygons.points.size());
    for (const MbCartPoint3D& point : polygons.points)
        points.push_back(makeIfcCartesianPoint3D(context, point));

    std::shared_ptr<IfcConnectedFaceSet> shell;
    if (polygons.IsClosed())
        shell = context.makeEntity<IfcClosedShell>();
    else
        shell = context.makeEntity<IfcOpenShell>();
    const CIfcStyledItemExporter colors(context);
    for (const MbPolygonShell::Face& face : polygons.faces)
        if (const auto ifcFace = exportFace(context, points, polygons, face)) {
            // With a whole colour, only faces that differ from it get a style here. Without one,
            // each coloured face does.
            if (face.tag.color && face.tag.color != wholeColor)
                colors.createStyledItem(*face.tag.color, ifcFace);
            shell->m_CfsFaces.push_back(ifcFace);
        }
    if (shell->m_CfsFaces.empty())
        return nullptr;
    context.insertEntity(shell);
    return shell;
}

} // namespace aec::ifc
