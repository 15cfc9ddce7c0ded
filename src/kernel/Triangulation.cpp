/*
 * Breaks contours into polygons and covers faces and plane regions with triangles. Curved segments
 * are halved until their chords keep to the limits of the step. Faces of a polygon shell are
 * triangulated directly, those of other shells by way of the facets that the shell makes for the
 * step. The grid functions append to what a grid holds, so they shift the indices of new triangles
 * by the number of points already there.
 */
#include "kernel/Triangulation.h"

#include "kernel/Contour.h"
#include "kernel/EarClipping.h"
#include "kernel/Numeric.h"
#include "kernel/PlaneRegion.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"

namespace {

// The triangles of one polygon; corners get numbers of their own.
void addTriangles(const MbPolygonShell& polygons, const MbPolygonShell::Face& face, MbGrid& grid)
{
    // The corners are flattened along the face's area vector for the triangulation only; the grid
    // keeps the points in space.
    const PlaneView view(polygons.GetAreaVector(face));
    const auto first = std::uint32_t(grid.points.size());
    std::vector<MbCartPoint> plane;
    std::vector<std::uint32_t> ends;
    for (auto loop = face.firstLoop; loop < face.firstLoop + face.loopsCount; ++loop) {
        for (const auto corner : polygons.GetLoop(loop)) {
            grid.AddPoint(polygons.points[corner]);
            plane.push_back(view(polygons.points[corner]));
        }
        // Ends count on over all loops: an outline of 4 corners and a hole of 3 give 4 and 7.
        ends.push_back(std::uint32_t(plane.size()));
    }
    // With 10 points in the grid before, the triangle 0, 1, 2 becomes 10, 11, 12.
    for (const auto& [a, b, c] : triangulatePolygon(plane, ends))
        grid.AddTriangle({first + a, first + b, first + c});
}

// The points of a curve after t1 and up to t2.
void addPoints(const MbCurve& curve, double t1, double t2, const MbStepData& step, int depth,
               std::vector<MbCartPoint>& points)
{
    const MbCartPoint from = curve.PointOn(t1), to = curve.PointOn(t2);
    const MbVector along1 = curve.FirstDer(t1), along2 = curve.FirstDer(t2);
    // The angle between the tangents at both ends, from 0 to pi. A full turn looks like none,
    // which is one reason to halve the first levels regardless.
    const double turn = std::abs(std::atan2(along1 | along2, along1 * along2));
    const auto isBeside = [&](double part) {
        // Compares the curve with its chord at the same share of the parameter, so uneven speed
        // along the curve also counts as distance.
        return curve.PointOn(std::lerp(t1, t2, part)).DistanceToPoint(from + (to - from) * part) > step.sag;
    };
    // From depth 10 the levels 10 and 9 are halved in any case, and depth 0 ends it, so a segment
    // gives 4 to 1024 pieces. An S-shaped curve can cross its chord at the middle, hence the
    // second probe.
    if (depth > 0 && (depth > 8 || turn > step.angle || isBeside(0.5) || isBeside(numeric::probes[0]))) {
        addPoints(curve, t1, (t1 + t2) / 2, step, depth - 1, points);
        addPoints(curve, (t1 + t2) / 2, t2, step, depth - 1, points);
    } else {
        // Only the end is added; the start is there from the piece before or from the caller.
        points.push_back(to);
    }
}

} // namespace

std::vector<MbCartPoint> CalculatePolygon(const MbContour& contour, const MbStepData& step)
{
    std::vector<MbCartPoint> points;
    for (const SPtr<MbCurve>& segment : contour.GetSegments()) {
        // The start is added only where it differs from the last point, so a gap between segments
        // becomes a side of the polygon.
        if (points.empty() || !(points.back() == segment->GetStartPoint()))
            points.push_back(segment->GetStartPoint());
        if (segment->IsStraight())
            points.push_back(segment->GetEndPoint());
        else
            addPoints(*segment, segment->GetTMin(), segment->GetTMax(), step, 10, points); // at least 4 pieces
    }
    points.erase(std::unique(points.begin(), points.end()), points.end());
    // Drops the closing point, but leaves one point of a contour that has shrunk to it.
    while (points.size() > 1 && points.back() == points.front())
        points.pop_back();
    return points;
}

void CalculateGrid(const MbFace& face, const MbStepData& step, MbGrid& grid)
{
    grid.color = face.GetColor();
    const MbFaceShell& shell = face.GetShell();
    if (const MbPolygonShell* polygons = shell.GetPolygons()) {
        addTriangles(*polygons, polygons->faces[face.GetIndex()], grid);
        return;
    }
    const auto facets = shell.GetFacets(step);
    // Facets of a face end where those of the next begin: with 0, 6, 7 face 0 has facets 0 to 5
    // and face 1 has facet 6. The list therefore needs one entry more than there are faces.
    for (size_t i = facets->firstPolygons[face.GetIndex()]; i < facets->firstPolygons[face.GetIndex() + 1]; ++i)
        addTriangles(facets->polygons, facets->polygons.faces[i], grid);
}

void CalculateGrid(const MbRegion& region, const MbStepData& step, MbPlanarGrid& grid)
{
    const auto first = std::uint32_t(grid.points.size());
    std::vector<std::uint32_t> ends;
    // The first contour counts as the outline and those after it as holes; `ends` is empty only
    // for the first.
    for (const SPtr<MbContour>& contour : region.GetContours()) {
        const size_t begin = grid.points.size();
        for (const MbCartPoint& point : CalculatePolygon(*contour, step))
            grid.points.push_back(point);
        // The outline counter-clockwise, holes clockwise.
        if ((contour->GetSense() > 0) != ends.empty())
            std::reverse(grid.points.begin() + begin, grid.points.end());
        ends.push_back(std::uint32_t(grid.points.size()) - first);
    }
    // An outline with fewer than 3 corners gives no triangles, though its points stay in the grid.
    if (ends.empty() || ends.front() < 3)
        return;
    for (const auto& [a, b, c] : triangulatePolygon(std::span(grid.points).subspan(first), ends))
        grid.triangles.push_back({first + a, first + b, first + c});
}

SPtr<MbMesh> CalculateMesh(const MbSolid& solid, const MbStepData& step)
{
    SPtr<MbMesh> mesh = new MbMesh;
    for (size_t i = 0; i < solid.GetFacesCount(); ++i) {
        SPtr<MbGrid> grid = new MbGrid;
        CalculateGrid(*solid.GetFace(i), step, *grid);
        mesh->AddGrid(std::move(grid));
    }
    mesh->SetColor(solid.GetColor());
    mesh->SetRefItem(solid.GetShell());
    return mesh;
}
