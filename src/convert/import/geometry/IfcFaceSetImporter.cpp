/*
 * Gathers the faces of a shell as polygons and sews them into a solid. Each face is read on its
 * own: its loops are projected along the normal of the greatest one, sorted into outlines and
 * holes, and added as a flat face or as triangles. The polygons share no corners until sewing
 * merges them, which is tried at a fine tolerance first and at coarser ones only when the gaps
 * look like slits. Breps and groups of shells are built from the same two steps, and a result may
 * still be open.
 */
#include "convert/import/geometry/IfcFaceSetImporter.h"

#include "convert/import/IfcImportLogger.h"
#include "convert/import/geometry/IfcLoopImporter.h"
#include "convert/import/geometry/ItemColor.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "convert/import/geometry/ShellGaps.h"
#include "ifc2x3/IfcClosedShell.h"
#include "ifc2x3/IfcFace.h"
#include "ifc2x3/IfcFaceBound.h"
#include "ifc2x3/IfcFacetedBrepWithVoids.h"
#include "ifc2x3/IfcLoop.h"
#include "kernel/EarClipping.h"
#include "kernel/EdgeTable.h"
#include "kernel/Line3D.h"
#include "kernel/PlaneRegion.h"
#include "kernel/Rect.h"
#include "kernel/Solid.h"

#include <set>

namespace aec::ifc {

namespace {

using Factors = CIfcMeasureFactorsProvider;
using Index = MbPolygonShell::Index;

// In mm. Corners nearer than this are one, and faces that leave their plane by more are no plane.
constexpr double Near = 0.01;

// One boundary of a face.
struct Bound
{
    std::vector<MbCartPoint3D> points;
    std::vector<MbCartPoint> plane; // the same, seen against the normal of the face
    MbRect box;                     // of these
    MbVector3D areaVector;          // its length is twice the area
    int depth = 0;                  // even for outlines, odd for holes
    size_t outline = 0;             // of a hole
};

MbVector3D calculateAreaVector(const std::vector<MbCartPoint3D>& points)
{
    // Cross products of a fan about the first point; in a concave loop the parts outside cancel
    // out. A square with side 2 gives 4 + 4 = 8, twice its area. Fewer than three points give
    // zero.
    MbVector3D sum;
    for (size_t i = 2; i < points.size(); ++i)
        sum += (points[i - 1] - points[0]) | (points[i] - points[0]);
    return sum;
}

// Most of the inner boundary: the rest may lie on the outer one.
bool liesInside(const Bound& inner, const Bound& outer)
{
    if (!outer.box.IsIntersect(inner.box, 0))
        return false;
    // Middles of edges are tested, because corners are what boundaries tend to share. The first
    // edge is the closing one, from the last point to the first. More than half must be inside: of
    // four edges, three.
    size_t count = 0;
    MbCartPoint a = inner.plane.back();
    for (const MbCartPoint& b : inner.plane) {
        count += isInside((a + b) * 0.5, outer.plane);
        a = b;
    }
    return 2 * count > inner.plane.size();
}

// Finds out from the geometry which boundaries are outlines and which are holes of which; files often get it wrong.
// The outlines run counter-clockwise about the normal, the holes clockwise.
void arrangeBounds(std::vector<Bound>& bounds, const MbVector3D& normal)
{
    // After this, whatever can surround a boundary comes before it, so its depth is known when it
    // is needed.
    std::stable_sort(bounds.begin(), bounds.end(),
                     [](const Bound& a, const Bound& b) { return a.areaVector.Length2() > b.areaVector.Length2(); });
    for (size_t i = 0; i < bounds.size(); ++i) {
        Bound& bound = bounds[i];
        bound.outline = i;
        // Going back from i meets the smallest surrounding boundary first. For an outline, a hole
        // in it and an island in the hole, the depths are 0, 1 and 2, and the island is an outline
        // of its own.
        for (size_t around = i; around-- > 0;)
            if (liesInside(bound, bounds[around])) {
                bound.depth = bounds[around].depth + 1;
                bound.outline = bound.depth % 2 ? around : i;
                break;
            }
        if ((bound.areaVector * normal > 0) != (bound.depth % 2 == 0)) {
            // Both lists turn together, since addPolygon relies on equal positions in them.
            std::reverse(bound.points.begin(), bound.points.end());
            std::reverse(bound.plane.begin(), bound.plane.end());
        }
    }
}

// An outline with its holes: one face, or triangles when it isn't flat.
void addPolygon(std::span<const Bound* const> bounds, const MbVector3D& normal, MbPolygonShell& shell)
{
    const auto first = Index(shell.points.size());
    const MbCartPoint3D& origin = bounds[0]->points[0];
    bool isFlat = true;
    for (const Bound* bound : bounds)
        for (const MbCartPoint3D& p : bound->points) {
            // Measured from the plane through the first corner of the outline.
            isFlat &= std::abs((p - origin) * normal) <= Near;
            shell.points.push_back(p);
        }
    if (!isFlat) {
        std::vector<MbCartPoint> plane;
        std::vector<Index> ends;
        // The triangles index one list of all corners, in the order in which they went into the
        // shell, hence the added first. The ends add up: an outline of 4 and a hole of 3 give 4
        // and 7.
        for (const Bound* bound : bounds) {
            plane.insert(plane.end(), bound->plane.begin(), bound->plane.end());
            ends.push_back(Index(plane.size()));
        }
        for (const auto& [a, b, c] : triangulatePolygon(plane, ends))
            shell.AddFace({first + a, first + b, first + c});
        return;
    }
    std::vector<Index> corners;
    auto next = first;
    for (const Bound* bound : bounds) {
        corners.resize(bound->points.size());
        for (Index& corner : corners)
            corner = next++;
        // The outline has to come first, because a hole belongs to a face that is already there.
        bound == bounds[0] ? void(shell.AddFace(corners)) : shell.AddHole(corners);
    }
}

void addFace(const IfcFace& face, const Factors& factors, MbPolygonShell& shell)
{
    std::vector<Bound> bounds;
    for (const auto& entity : face.m_Bounds) {
        Bound bound;
        bound.points = importLoop(required(*entity, entity->m_Bound), factors);
        bound.areaVector = calculateAreaVector(bound.points);
        // Loops without area have no normal and bound nothing.
        if (bound.points.size() > 2 && bound.areaVector.Length() > 0)
            bounds.push_back(std::move(bound));
    }
    if (bounds.empty())
        IFC_IMPORT_THROW(face, L"Outer contour not found.");

    const auto greatest = std::max_element(bounds.begin(), bounds.end(), [](const Bound& a, const Bound& b) {
        return a.areaVector.Length2() < b.areaVector.Length2();
    });
    // The greatest loop sets the side that the face looks to. Nothing surrounds it, so
    // arrangeBounds leaves its direction as it is.
    MbVector3D normal = greatest->areaVector;
    normal.Normalize();
    const PlaneView view(normal);
    for (Bound& bound : bounds)
        for (const MbCartPoint3D& p : bound.points)
            bound.box |= bound.plane.emplace_back(view(p));
    if (bounds.size() > 1)
        arrangeBounds(bounds, normal);

    // One face may become several outlines or many triangles; all from here on get its color.
    const size_t firstFace = shell.faces.size();
    std::vector<const Bound*> polygon;
    for (size_t i = 0; i < bounds.size(); ++i) {
        if (bounds[i].depth % 2)
            continue;
        polygon.assign(1, &bounds[i]);
        // Holes are never greater than their outline, so after the sorting they stand behind it.
        for (size_t hole = i + 1; hole < bounds.size(); ++hole)
            if (bounds[hole].depth % 2 && bounds[hole].outline == i)
                polygon.push_back(&bounds[hole]);
        addPolygon(polygon, normal, shell);
    }
    if (const auto color = getItemColor(face))
        for (size_t i = firstFace; i < shell.faces.size(); ++i)
            shell.faces[i].tag.color = color;
}

void addFaces(const IfcConnectedFaceSet& faceSet, const Factors& factors, MbPolygonShell& shell)
{
    for (const auto& face : faceSet.m_CfsFaces)
        try {
            // All loops are read before the shell is touched, so one that can't be read leaves no
            // half face behind.
            addFace(*face, factors, shell);
        } catch (const std::exception& error) {
            CIfcImportLogger::logImportError(error, *face);
        }
    // Comes after the faces, so that their own colors win.
    if (const auto color = getItemColor(faceSet))
        for (MbPolygonShell::Face& face : shell.faces)
            if (!face.tag.color)
                face.tag.color = color;
}

// Whether all gaps may be slits of this width. The longest open edge tells: another one has to run beside it.
bool hasSlitsOnly(const MbPolygonShell& shell, double width)
{
    std::vector<MbLineSegment3D> edges;
    const EdgeTable table(shell);
    for (Index corner = 0; corner < shell.corners.size(); ++corner)
        if (table.isOpen(corner))
            edges.emplace_back(shell.points[table.fromOf(corner)], shell.points[table.toOf(corner)]);
    // In a missing side of 1000 by 500 mm, the middle of the longest edge is 500 mm from the
    // nearest other one, so that is no slit. Without open edges the answer is no.
    const auto longest = std::ranges::max_element(edges, {}, &MbLineSegment3D::GetMetricLength);
    return std::ranges::any_of(edges, [&](const MbLineSegment3D& edge) {
        return &edge != &*longest && edge.DistanceToPoint(longest->PointOn(0.5)) <= width;
    });
}

// Some programs write faces twice. Answers whether there were any.
bool dropRepeatedFaces(MbPolygonShell& shell)
{
    std::set<std::vector<Index>> known;
    return std::erase_if(shell.faces, [&](const MbPolygonShell::Face& face) {
        std::vector<Index> corners;
        for (Index loop = face.firstLoop; loop < face.firstLoop + face.loopsCount; ++loop)
            corners.insert(corners.end(), shell.GetLoop(loop).begin(), shell.GetLoop(loop).end());
        // Sorted, so that neither the starting corner nor the direction matters. This needs
        // corners that are already merged, so it works on sewn polygons only.
        std::ranges::sort(corners);
        return !known.insert(std::move(corners)).second;
    });
}

// In a file of little precision, corners that should be one lie further apart. A shell that isn't meant to be closed
// only loses gaps that nobody sees.
SPtr<MbSolid> sew(const MbPolygonShell& faces, bool isMeantClosed)
{
    constexpr double tolerances[] = {10 * Near, 100 * Near};
    SPtr<MbSolid> solid = SewPolygons(faces, Near);
    if (!solid)
        return nullptr;
    // Tried on a copy even when the solid is closed. If the shell doesn't close without the
    // repeats, they stay.
    if (MbPolygonShell once = *solid->GetShell()->GetPolygons(); dropRepeatedFaces(once))
        if (SPtr<MbSolid> closed = SewPolygons(once, Near); closed && closed->IsClosed())
            return closed;
    if (solid->IsClosed())
        return solid;
    // The finer tolerance comes first, to move corners no more than needed. Each attempt starts
    // from the unsewn faces.
    if (hasSlitsOnly(*solid->GetShell()->GetPolygons(), 4 * tolerances[1])) // both sides move, and their corners
        for (const double tolerance : tolerances)
            if (SPtr<MbSolid> closed = SewPolygons(faces, tolerance); closed && closed->IsClosed())
                return closed;
    fillGaps(*solid->GetShell()->SetPolygons(), isMeantClosed ? 1 : 0.003);
    return solid;
}

} // namespace

SPtr<MbSolid> importFaceSet(const IfcConnectedFaceSet& faceSet, const Factors& factors)
{
    MbPolygonShell faces;
    addFaces(faceSet, factors, faces);
    return sew(faces, faceSet.m_entity_enum == IFCCLOSEDSHELL);
}

SPtr<MbSolid> importFaceSets(const std::vector<std::shared_ptr<IfcConnectedFaceSet>>& faceSets, const Factors& factors)
{
    std::vector<SPtr<MbSolid>> closed, open;
    MbPolygonShell openFaces;
    for (const auto& faceSet : faceSets) {
        MbPolygonShell faces;
        addFaces(*faceSet, factors, faces);
        const SPtr<MbSolid> part = sew(faces, faceSet->m_entity_enum == IFCCLOSEDSHELL);
        if (!part)
            continue;
        (part->IsClosed() ? closed : open).push_back(part);
        // The unsewn faces are kept, without the gap filling that their own solid went through.
        if (!part->IsClosed())
            openFaces.Append(faces);
    }
    // A single open shell has had its try. Several replace their parts only when together they
    // close; otherwise each stays a part of its own.
    if (open.size() > 1)
        if (SPtr<MbSolid> whole = sew(openFaces, false); whole && whole->IsClosed())
            open = {whole};
    closed.insert(closed.end(), open.begin(), open.end());
    return AggregateSolids(closed);
}

SPtr<MbSolid> importBrep(const IfcManifoldSolidBrep& brep, const Factors& factors)
{
    SPtr<MbSolid> solid = importFaceSet(required(brep, brep.m_Outer), factors);
    if (const auto* hollow = dynamic_cast<const IfcFacetedBrepWithVoids*>(&brep); hollow && solid)
        for (const auto& shell : hollow->m_Voids)
            if (const SPtr<MbSolid> filled = importFaceSet(*shell, factors)) {
                // Nothing is subtracted: the void is read as a filled body, its faces are turned
                // round and they join the outer shell as further faces.
                MbPolygonShell faces = *filled->GetShell()->GetPolygons();
                faces.Invert();
                solid->GetShell()->SetPolygons()->Append(faces);
            }
    return solid;
}

} // namespace aec::ifc
