/*
 * Builds the solid that arises when a flat profile, with length along x and height along y, is
 * bent round an arc and given thickness to both sides of it. BentSolid turns the profile's lengths
 * into angles, draws the result on two cylinders about the arc's centre and joins matching edges
 * of the two drawings by side faces. toCurve supplies the engine's form of a segment, makeFlatFace
 * the plane side faces. The faces are then sewn, and only a closed shell becomes a solid.
 */
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Engine.h"
#include "kernel/EngineShape.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepFill.hxx>
#include <BRepLib.hxx>
#include <GCE2d_MakeSegment.hxx>
#include <Geom2dAPI_Interpolate.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <Geom2d_Ellipse.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <TColgp_HArray1OfPnt2d.hxx>
#include <TopExp.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Wire.hxx>

namespace {

gp_Pnt2d toPoint(const MbCartPoint& p)
{
    return {p.x, p.y};
}

// A curve in the parameters of a surface.
Handle(Geom2d_Curve) toCurve(const MbCurve& curve)
{
    if (curve.IsStraight())
        return Handle(Geom2d_Curve)(
            GCE2d_MakeSegment(toPoint(curve.GetStartPoint()), toPoint(curve.GetEndPoint())).Value());
    if (const auto* arc = dynamic_cast<const MbArc*>(&curve)) {
        const MbDirection x = arc->GetPlacement().GetAxisX();
        const bool isCircleLike = arc->GetRadiusA() >= arc->GetRadiusB();
        // The engine wants the greater radius first.
        const MbDirection major = isCircleLike ? x : x.Perpendicular();
        // Parameters count from the major axis. When that is the arc's second axis, they are a
        // quarter turn less: what is at pi/2 on the arc is at 0 on the ellipse.
        const double shift = isCircleLike ? 0 : -std::numbers::pi / 2;
        const Handle(Geom2d_Ellipse) ellipse = new Geom2d_Ellipse(
            gp_Ax22d(toPoint(arc->GetCentre()), gp_Dir2d(major.x, major.y), true),
            std::max(arc->GetRadiusA(), arc->GetRadiusB()), std::min(arc->GetRadiusA(), arc->GetRadiusB()));
        const bool isForward = arc->GetSense() > 0;
        // The ellipse runs counter-clockwise, so a clockwise arc is taken from its second trim and
        // reversed afterwards, which keeps the segment's own start and end.
        const double from = (isForward ? arc->GetTrim1() : arc->GetTrim2()) + shift;
        const Handle(Geom2d_TrimmedCurve) piece = new Geom2d_TrimmedCurve(ellipse, from, from + arc->GetAngle());
        if (!isForward)
            piece->Reverse();
        return Handle(Geom2d_Curve)(piece);
    }
    // Other curves are interpolated through 17 points at 16 equal steps of the parameter, both
    // ends included, so that neighbours in the wire still meet.
    constexpr int count = 17;
    const Handle(TColgp_HArray1OfPnt2d) points = new TColgp_HArray1OfPnt2d(1, count);
    for (int i = 0; i < count; ++i)
        points->SetValue(
            i + 1, toPoint(curve.PointOn(curve.GetTMin() + (curve.GetTMax() - curve.GetTMin()) * i / (count - 1))));
    Geom2dAPI_Interpolate spline(points, false, Math::LengthEps);
    spline.Perform();
    return Handle(Geom2d_Curve)(spline.Curve());
}

// The plane face between two edges that lie level or upright, one above the other as seen from the axis.
TopoDS_Face makeFlatFace(const TopoDS_Edge& inner, const TopoDS_Edge& outer)
{
    BRepBuilderAPI_MakeWire wire(inner);
    // The links reuse the end vertices of the given edges, so that the wire hangs together.
    wire.Add(BRepBuilderAPI_MakeEdge(TopExp::LastVertex(inner), TopExp::LastVertex(outer)));
    wire.Add(outer);
    wire.Add(BRepBuilderAPI_MakeEdge(TopExp::FirstVertex(outer), TopExp::FirstVertex(inner)));
    return BRepBuilderAPI_MakeFace(wire, true);
}

} // namespace

// The profile is drawn on two cylinders, in their parameters angle and height. Plane faces join the two drawings where
// they can, ruled ones elsewhere: booleans often fail on those.
SPtr<MbSolid> BentSolid(const MbContour& profile, const MbArc& guide, double left, double right)
{
    const double radius = guide.GetRadius();
    const int sense = guide.GetSense();
    // Left of a counter-clockwise arc is towards its centre: with radius 1000, left 100 and right
    // 200 the radii are 900 and 1200, for a clockwise arc 1100 and 800.
    const double radii[] = {radius - sense * left, radius + sense * right};
    if (std::abs(radii[0] - radii[1]) <= Math::LengthEps || std::min(radii[0], radii[1]) <= Math::LengthEps ||
        std::abs(profile.GetArea()) <= Math::LengthEps)
        return nullptr;

    const SPtr<MbContour> drawing = profile.Duplicate();
    drawing->CloseByLineSeg();
    MbMatrix toParameters;
    // On a radius of 1000, an x of 500 becomes an angle of 0.5 from the guide's start, or -0.5 on
    // a clockwise guide. The start is measured from the direction that the cylinders below get as
    // their zero angle.
    toParameters.ScaleX(sense / radius);
    const gp_Dir origin(engine::angleOrigin[0], engine::angleOrigin[1], 0);
    toParameters.Move({guide.GetTrim1() - std::atan2(origin.Y(), origin.X()), 0});
    drawing->Transform(toParameters);

    const SPtr<MbFaceShell> shell = engine::Try([&]() -> SPtr<MbFaceShell> {
        std::vector<TopoDS_Shape> faces;
        std::vector<TopoDS_Edge> edges[2];
        std::vector<bool> areFlat; // the faces between them
        for (const int side : {0, 1}) {
            const Handle(Geom_Surface) cylinder = new Geom_CylindricalSurface(
                gp_Ax3(gp_Pnt(guide.GetCentre().x, guide.GetCentre().y, 0), gp::DZ(), origin), radii[side]);
            BRepBuilderAPI_MakeWire wire;
            for (const SPtr<MbCurve>& segment : drawing->GetSegments()) {
                // Skipped in both passes alike, so that equal indices in edges[0] and edges[1]
                // stem from the same segment.
                if (segment->IsDegenerate())
                    continue;
                const Handle(Geom2d_Curve) curve = toCurve(*segment);
                const TopoDS_Edge edge =
                    BRepBuilderAPI_MakeEdge(curve, cylinder, curve->FirstParameter(), curve->LastParameter()).Edge();
                // An edge made from a curve on a surface has no curve in space until this call.
                BRepLib::BuildCurves3d(edge);
                edges[side].push_back(edge);
                const MbVector way = segment->GetEndPoint() - segment->GetStartPoint();
                // The x of the way is an angle, which the radius turns back into a length for the
                // comparison. Both passes append the same flags, and the loop below reads the
                // first half.
                areFlat.push_back(segment->IsStraight() &&
                                  std::min(std::abs(way.x) * radius, std::abs(way.y)) <= Math::LengthEps);
                wire.Add(edge);
            }
            faces.push_back(BRepBuilderAPI_MakeFace(cylinder, wire.Wire()).Face());
        }
        for (size_t i = 0; i < edges[0].size(); ++i)
            faces.push_back(areFlat[i] ? makeFlatFace(edges[0][i], edges[1][i])
                                       : BRepFill::Face(edges[0][i], edges[1][i]));
        return engine::Sew(faces, {}, Math::bodyPrecision);
    });
    return shell && shell->IsClosed() ? new MbSolid(shell) : nullptr;
}
