/*
 * Answers questions about one face of a shell while keeping only the shell and the face's index.
 * The geometry is read afresh on each call by one of two paths: from corner points if the shell
 * holds polygons, else from the engine's shape. GetSurface builds on the other queries, using the
 * loops and the normal to describe a plane face as a bounded piece of plane. An index is good only
 * while the shell keeps its faces as they are.
 */
#include "kernel/Face.h"

#include "kernel/Contour.h"
#include "kernel/CurveBoundedSurface.h"
#include "kernel/Engine.h"
#include "kernel/EngineShape.h"
#include "kernel/FaceShell.h"
#include "kernel/Line3D.h"

#include <BRepAdaptor_Surface.hxx>
#include <BRepTools_WireExplorer.hxx>
#include <BRep_Tool.hxx>
#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <Standard_Failure.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Wire.hxx>

MbOrientedEdge::MbOrientedEdge(const MbCartPoint3D& begin, const MbCartPoint3D& end) : m_begin(begin), m_end(end) {}
MbOrientedEdge::MbOrientedEdge(const MbCartPoint3D& begin, const MbCartPoint3D& end, SPtr<MbCurve3D> curve)
    : m_begin(begin), m_end(end), m_curve(std::move(curve))
{}
MbOrientedEdge::MbOrientedEdge(const MbOrientedEdge&) = default;
MbOrientedEdge::~MbOrientedEdge() = default;

// A null m_curve means straight, and then each call makes a new segment. A curved edge hands out
// the curve it holds.
SPtr<MbCurve3D> MbOrientedEdge::GetCurve() const
{
    return m_curve ? m_curve : SPtr<MbCurve3D>(new MbLineSegment3D(m_begin, m_end));
}

MbFace::MbFace(SPtr<MbFaceShell> shell, size_t index) : m_shell(std::move(shell)), m_index(index) {}
MbFace::~MbFace() = default;

const MbFaceTag& MbFace::GetTag() const
{
    return std::as_const(*m_shell).GetTag(m_index);
}

MbFaceTag& MbFace::SetTag()
{
    return m_shell->SetTag(m_index);
}

size_t MbFace::GetLoopsCount() const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons())
        return polygons->faces[m_index].loopsCount;
    return engine::ListWires(TopoDS::Face(*m_shell->GetFaceShape(m_index))).size();
}

// The index must be below GetLoopsCount(), as it isn't checked here.
MbLoop MbFace::GetLoop(size_t index) const
try {
    std::vector<MbOrientedEdge> edges;
    if (const MbPolygonShell* polygons = m_shell->GetPolygons()) {
        // The loops of all faces stand in one list, where this face's begin at firstLoop.
        const auto corners = polygons->GetLoop(polygons->faces[m_index].firstLoop + std::uint32_t(index));
        // The remainder closes the loop: of 4 corners, the last edge runs from corner 3 back to
        // corner 0.
        for (size_t i = 0; i < corners.size(); ++i)
            edges.emplace_back(polygons->points[corners[i]], polygons->points[corners[(i + 1) % corners.size()]]);
        return MbLoop(std::move(edges));
    }

    const TopoDS_Face& face = TopoDS::Face(*m_shell->GetFaceShape(m_index));
    for (BRepTools_WireExplorer it(engine::ListWires(face)[index], face); it.More(); it.Next()) {
        const TopoDS_Edge& edge = it.Current();
        // Such an edge is a single point, like the tip of a cone, and has no curve in space to
        // evaluate below.
        if (BRep_Tool::Degenerated(edge))
            continue;
        double first = 0, last = 0;
        const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, first, last);
        // A reversed edge is run through against its curve, so it begins at the last parameter and
        // ends at the first.
        const bool isReversed = edge.Orientation() == TopAbs_REVERSED;
        const MbCartPoint3D begin = engine::FromPoint(curve->Value(isReversed ? last : first));
        const MbCartPoint3D end = engine::FromPoint(curve->Value(isReversed ? first : last));
        SPtr<MbCurve3D> own = engine::FromEngine(curve, first, last, isReversed);
        // Without a curve of our own kind, the edge is kept as the straight line between its ends.
        if (!own || own->IsStraight())
            edges.emplace_back(begin, end);
        else
            edges.emplace_back(begin, end, std::move(own));
    }
    // The engine walks along the surface, which may look into the body.
    if (face.Orientation() == TopAbs_REVERSED && edges.size() > 1 &&
        !(edges[0].GetEndPoint() == edges[1].GetBegPoint()))
        std::reverse(edges.begin(), edges.end());
    return MbLoop(std::move(edges));
} catch (const Standard_Failure& failure) {
    engine::Rethrow(failure);
}

bool MbFace::IsPlanar() const
{
    // Goes by the type of the surface, so a spline surface that happens to be flat doesn't count
    // as planar. The false spares the engine from working out the face's bounds, which the type
    // doesn't depend on.
    return m_shell->GetPolygons() ||
           BRepAdaptor_Surface(TopoDS::Face(*m_shell->GetFaceShape(m_index)), false).GetType() == GeomAbs_Plane;
}

SPtr<MbSurface> MbFace::GetSurface() const
{
    std::vector<MbLoop> loops;
    // The count is 0 for a curved face, so loops stays empty and the whole surface is returned
    // below.
    for (size_t i = 0, count = IsPlanar() ? GetLoopsCount() : 0; i < count; ++i)
        loops.push_back(GetLoop(i));
    // Faces without edges come from bodies of absurd sizes.
    if (loops.empty() || loops.front().GetEdgesCount() == 0)
        return engine::FromEngine(BRep_Tool::Surface(TopoDS::Face(*m_shell->GetFaceShape(m_index))));

    // The origin is the first corner of the outline. The holes are projected onto this same
    // placement, which keeps them in position relative to the outline.
    const MbPlacement3D placement(loops.front().GetOrientedEdge(0).GetBegPoint(), GetNormal());
    std::vector<SPtr<MbContour>> contours;
    for (const MbLoop& loop : loops) {
        SPtr<MbContour>& contour = contours.emplace_back(new MbContour);
        for (size_t k = 0; k < loop.GetEdgesCount(); ++k)
            contour->SegmentsAdd(loop.GetOrientedEdge(k).GetCurve()->GetProjection(placement));
    }
    return new MbCurveBoundedSurface(new MbPlane(placement), std::move(contours));
}

MbVector3D MbFace::GetNormal() const
try {
    MbVector3D normal;
    if (const MbPolygonShell* polygons = m_shell->GetPolygons()) {
        // This vector points along the normal and is as long as the area, which is why GetArea can
        // use it too.
        normal = polygons->GetAreaVector(polygons->faces[m_index]);
    } else {
        const TopoDS_Face& face = TopoDS::Face(*m_shell->GetFaceShape(m_index));
        // The true limits the parameters to the range of the face. Without it, the middle taken
        // below would be that of the whole surface, which may be unbounded.
        const BRepAdaptor_Surface surface(face, true);
        gp_Pnt point;
        gp_Vec alongU, alongV;
        surface.D1((surface.FirstUParameter() + surface.LastUParameter()) / 2,
                   (surface.FirstVParameter() + surface.LastVParameter()) / 2, point, alongU, alongV);
        // The cross product follows the surface, not the body, so a reversed face needs the
        // opposite sign.
        normal = engine::FromVector(alongU.Crossed(alongV)) * (face.Orientation() == TopAbs_REVERSED ? -1 : 1);
    }
    normal.Normalize();
    return normal;
} catch (const Standard_Failure& failure) {
    engine::Rethrow(failure);
}

double MbFace::GetArea() const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons())
        return polygons->GetAreaVector(polygons->faces[m_index]).Length();
    return engine::GetArea(*m_shell->GetFaceShape(m_index));
}

// Only widens the cube, so the caller can gather several faces in one.
void MbFace::AddYourGabaritTo(MbCube& cube) const
{
    if (const MbPolygonShell* polygons = m_shell->GetPolygons()) {
        // The outline is enough, as holes lie within it.
        for (const auto corner : polygons->GetOutline(polygons->faces[m_index]))
            cube |= polygons->points[corner];
        return;
    }
    engine::AddGabarit(*m_shell->GetFaceShape(m_index), MbMatrix3D::identity, cube);
}
