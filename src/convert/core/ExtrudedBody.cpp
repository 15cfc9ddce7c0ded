/*
 * Tells whether one part of a body is a flat figure carried along a straight line, and finds the
 * figure, its placement and the height. A part with a polygon shell goes to findPrism, which picks
 * a single face as the likely floor; other parts go to findCurvedExtrusion, which tries one face
 * after another. Both let raiseFace build a body from the face and then hold the whole part
 * against it, with isPrism or isUpright, since raiseFace itself knows only the face and the
 * extents of the part.
 */
#include "convert/core/ExtrudedBody.h"

#include "kernel/CurveBoundedSurface.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"

#include <algorithm>

namespace aec::ifc {

namespace {

bool isLineOrArc(const SPtr<MbCurve>& segment)
{
    return segment->IsA() == pt_LineSegment || segment->IsA() == pt_Arc;
}

// Files have no profile for other outlines.
bool isPlain(const SPtr<MbContour>& contour)
{
    return std::all_of(contour->GetSegments().begin(), contour->GetSegments().end(), isLineOrArc) &&
           contour->IsClosed() && !contour->IsSelfIntersect();
}

// The body that the face would be the floor of, and as high as the part. Nothing for a face that isn't plane.
std::optional<ExtrudedBody> raiseFace(const MbSolid& part, size_t face)
{
    const auto surface = boost::dynamic_pointer_cast<MbCurveBoundedSurface>(part.GetFace(face)->GetSurface());
    if (!part.GetFace(face)->IsPlanar() || !surface)
        return std::nullopt;
    ExtrudedBody body;
    // Z has to point from the face into the part, so the plane's placement is turned over. The
    // contours are in the coordinates of the plane and follow with a change of sign in Y: (2, 3)
    // becomes (2, -3).
    body.placement = *surface->GetPlanePlacement();
    body.placement.Invert();
    const SPtr<MbRegion> figure = new MbRegion(surface->GetContours(), false);
    figure->Transform(MbMatrix({1, 0}, {0, -1}, {}));
    figure->SetCorrect();
    body.figure = figure;
    // The extents are taken along the axes of the new placement. A part from 0 to 3000 stands on
    // the face and is 3000 high. One from -200 to 3000 reaches below the face, which is then no
    // floor.
    MbCube cube;
    part.CalculateLocalGabarit(body.placement.GetMatrixInto(), cube);
    body.height = cube.GetLengthZ();
    const bool isFloor = std::abs(cube.pmin.z) < Math::bodyPrecision;
    return isFloor && std::all_of(figure->GetContours().begin(), figure->GetContours().end(), isPlain)
               ? std::optional(body)
               : std::nullopt;
}

using FaceLoops = std::vector<MbLoop>;

FaceLoops readLoops(const MbFace& face)
{
    FaceLoops loops;
    for (size_t i = 0, count = face.GetLoopsCount(); i < count; ++i)
        loops.push_back(face.GetLoop(i));
    return loops;
}

// Whether the part has a floor, a ceiling, upright faces between them, and no corner elsewhere. Loops that aren't known
// yet are read.
bool isUpright(const MbSolid& part, std::vector<FaceLoops>& loops, const ExtrudedBody& body)
{
    constexpr double eps = Math::bodyPrecision;
    const MbVector3D up = body.placement.Normal();
    size_t levelFaces = 0;
    for (size_t i = 0; i < part.GetFacesCount(); ++i) {
        const auto face = part.GetFace(i);
        if (loops[i].empty())
            loops[i] = readLoops(*face);
        for (const MbLoop& loop : loops[i]) {
            for (size_t n = 0; n < loop.GetEdgesCount(); ++n) {
                // The first corner of each edge is enough, because its last one is the first of
                // the next edge in the loop.
                const double z = body.placement.DistanceToPoint(loop.GetOrientedEdge(n).GetBegPoint());
                if (std::abs(z) > eps && std::abs(z - body.height) > eps)
                    return false;
            }
        }
        if (face->IsPlanar()) {
            // This is 1 for a level face and 0 for an upright one. What it lacks to the nearer of
            // these is multiplied by the height, to be compared as a length: 0.001 at a height of
            // 3000 counts as 3.
            const double slope = std::abs(face->GetNormal() * up);
            levelFaces += slope > 0.5;
            if (std::min(slope, 1 - slope) * body.height > eps)
                return false;
            continue;
        }
        const SPtr<MbSurface> surface = face->GetSurface(); // drawn along lines that must be upright
        for (const MbCartPoint& uv : {MbCartPoint(0.1, 0.1), MbCartPoint(0.7, 0.2), MbCartPoint(0.4, 0.9)}) {
            MbVector3D line = static_cast<const MbCurvedSurface&>(*surface).FirstDer(uv).second;
            // The cross product of two unit vectors is as long as the sine of their angle, so the
            // test limits how far the line strays sideways over the whole height.
            line.Normalize();
            if ((line | up).Length() * body.height > eps)
                return false;
        }
    }
    return levelFaces == 2 && part.IsClosed();
}

std::optional<ExtrudedBody> findCurvedExtrusion(const MbSolid& part)
{
    std::vector<FaceLoops> loops(part.GetFacesCount()); // each is read once, since the engine takes long to tell it
    for (size_t i = 0; i < loops.size(); ++i) {
        const auto face = part.GetFace(i);
        if (loops[i].empty() && face->IsPlanar())
            loops[i] = readLoops(*face);
        // In a box with 6 faces the floor has 4 edges, and 4 + 2 is enough. A side of a six-sided
        // prism has 4 edges too, but among 8 faces it is passed over before the costly checks.
        // Whether the face is plane is asked again because isUpright may have read the loops of
        // curved faces for an earlier candidate.
        size_t edges = 0;
        for (const MbLoop& loop : loops[i])
            edges += loop.GetEdgesCount();
        // The floor has one for every upright face.
        if (edges == 0 || edges + 2 < loops.size() || !face->IsPlanar())
            continue;
        if (const auto body = raiseFace(part, i); body && isUpright(part, loops, *body))
            return body;
    }
    return std::nullopt;
}

// An extrusion has a floor, a ceiling and upright faces between them, and no corner elsewhere.
bool isPrism(const MbPolygonShell& shell, const ExtrudedBody& body)
{
    constexpr double eps = Math::bodyPrecision;
    const double height = body.height;
    const MbVector3D up = body.placement.Normal();
    for (const MbCartPoint3D& point : shell.points) {
        const double z = body.placement.DistanceToPoint(point);
        if (std::abs(z) > eps && std::abs(z - height) > eps)
            return false;
    }
    size_t levelFaces = 0;
    for (const MbPolygonShell::Face& face : shell.faces) {
        const MbVector3D normal = shell.GetAreaVector(face);
        const double size = normal.Length();
        // The area vector isn't of unit length, so its size stands on the other side of both
        // comparisons in place of a division, which would fail for a face without area.
        if ((normal | up).Length() * height <= eps * size)
            ++levelFaces;
        else if (std::abs(normal * up) * height > eps * size)
            return false;
    }
    return levelFaces == 2 && shell.IsClosed();
}

std::optional<ExtrudedBody> findPrism(const MbSolid& part, const MbPolygonShell& shell)
{
    size_t floor = 0, mostCorners = 0;
    bool isLevel = false;
    for (size_t i = 0; i < shell.faces.size(); ++i) {
        const MbPolygonShell::Face& face = shell.faces[i];
        size_t corners = 0;
        for (MbPolygonShell::Index loop = 0; loop < face.loopsCount; ++loop)
            corners += shell.GetLoop(face.firstLoop + loop).size();
        const MbVector3D normal = shell.GetAreaVector(face);
        const bool isFaceLevel = std::abs(normal.z) > normal.Length() / 2;
        // Pairs compare the corners first and the level second, so in a box, where all faces have
        // 4 corners, a level one wins and the box is extruded along the vertical. Among equals the
        // first face stays.
        if (std::pair(corners, isFaceLevel) > std::pair(mostCorners, isLevel)) {
            mostCorners = corners;
            isLevel = isFaceLevel;
            floor = i;
        }
    }
    // The floor of a prism has a corner for every upright face.
    if (mostCorners + 2 < shell.faces.size())
        return std::nullopt;
    // The index comes from the shell but is used for the part, so both must number their faces
    // alike.
    const auto body = raiseFace(part, floor);
    return body && isPrism(shell, *body) ? body : std::nullopt;
}

} // namespace

std::optional<ExtrudedBody> findExtrusion(const MbSolid& part)
{
    const MbPolygonShell* polygons = part.GetShell()->GetPolygons();
    return polygons ? findPrism(part, *polygons) : findCurvedExtrusion(part);
}

} // namespace aec::ifc
