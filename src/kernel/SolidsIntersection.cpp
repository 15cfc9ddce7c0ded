// Where bodies, and faces, meet.
#include "kernel/Boolean.h"
#include "kernel/Curve3D.h"
#include "kernel/Engine.h"
#include "kernel/EngineShape.h"
#include "kernel/PolygonTopology.h"
#include "kernel/Solid.h"
#include "kernel/Surface.h"

#include <BRepAlgoAPI_Section.hxx>
#include <BRep_Tool.hxx>
#include <Geom_Curve.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <numbers>

namespace {

// Used as a length: what two bodies share must be thicker than about this to count as meeting.
constexpr double Near = Math::bodyPrecision;

// Whether a spot lies in the body and not near any of its faces. May say no for one that does.
bool isWellInside(const MbPolygonShell& body, const MbCartPoint3D& spot, double near)
{
    // Seen from inside a closed body the faces fill the whole sphere, 4 pi; from outside their
    // signed angles cancel to 0. The limit lies halfway.
    double view = 0;
    for (const MbPolygonShell::Face& face : body.faces) {
        MbVector3D normal = body.GetAreaVector(face);
        for (auto loop = face.firstLoop; loop < face.firstLoop + face.loopsCount; ++loop)
            view += getSolidAngle(body.points, body.GetLoop(loop), normal, spot);
        // The distance below needs length 1. It is measured to the unbounded plane of the face, so
        // in an L-shaped body a spot level with an inner wall is refused even far from that wall.
        normal.Normalize();
        if (std::abs((spot - body.points[body.GetOutline(face)[0]]) * normal) < near)
            return false;
    }
    return view > 2 * std::numbers::pi;
}

// Looks for a spot inside both bodies, which mostly costs far less than cutting them. It tries the middle of the box
// that they share, and more spots for curved bodies, which may bend round the middle. May miss a small one.
bool haveSpotInCommon(const MbSolid& solid1, const MbSolid& solid2, const MbCube& shared)
{
    const MbPolygonShell *flat1 = solid1.GetShell()->GetPolygons(), *flat2 = solid2.GetShell()->GetPolygons();
    const bool areFlat = flat1 && flat2;
    // False only means that nothing was found; the caller then cuts the bodies.
    if (areFlat && flat1->faces.size() + flat2->faces.size() >= 100)
        return false;
    const MbStepData step;
    const MbPolygonShell facets1 = flat1 ? MbPolygonShell() : CalculatePolygons(*solid1.GetShell(), step),
                         facets2 = flat2 ? MbPolygonShell() : CalculatePolygons(*solid2.GetShell(), step);
    const MbPolygonShell &polygons1 = flat1 ? *flat1 : facets1, &polygons2 = flat2 ? *flat2 : facets2;
    // The sum of angles tells inside from outside only where the faces enclose something.
    if (!polygons1.IsClosed() || !polygons2.IsClosed())
        return false;
    // Facets stray from a curved face by up to about the sag, so a spot has to keep further away
    // from them.
    const double near = areFlat ? 100 * Near : 2 * step.sag;
    const MbVector3D size = shared.pmax - shared.pmin;
    // Flat pairs try just 0.5, the middle; others try up to 27 mixes. On an axis from 0 to 10 the
    // spots lie at 5, 1.5 and 8.5.
    constexpr double steps[] = {0.5, 0.15, 0.85};
    const std::span tried(steps, areFlat ? 1 : std::size(steps));
    for (const double x : tried)
        for (const double y : tried)
            for (const double z : tried) {
                const MbCartPoint3D spot = shared.pmin + MbVector3D(x * size.x, y * size.y, z * size.z);
                if (isWellInside(polygons2, spot, near) && isWellInside(polygons1, spot, near))
                    return true;
            }
    return false;
}

TopoDS_Shape toShape(const MbFace& face)
{
    if (const TopoDS_Shape* shape = face.GetShell().GetFaceShape(face.GetIndex()))
        return *shape;
    const MbPolygonShell& polygons = *face.GetShell().GetPolygons();
    MbPolygonShell single;
    // All points come along so that the corner indices of the copied face still fit; the unused
    // ones go afterwards.
    single.points = polygons.points;
    copyFace(polygons, polygons.faces[face.GetIndex()], single);
    single.RemoveUnusedPoints();
    return *engine::ToShape(MbFaceShell(std::move(single))).shape;
}

} // namespace

// Goes from cheap to dear: the boxes, then a spot in common, then the cut itself.
bool IsSolidsIntersection(const MbSolid& solid1, const MbMatrix3D& matrix1, const MbSolid& solid2,
                          const MbMatrix3D& matrix2)
{
    MbCube cube1, cube2;
    solid1.CalculateLocalGabarit(matrix1, cube1);
    solid2.CalculateLocalGabarit(matrix2, cube2);
    if (cube1.IsEmpty() || cube2.IsEmpty() || !cube1.IsIntersect(cube2, -Near))
        return false;
    // Transform changes an item in place, so the given solids are left alone and duplicates moved.
    const SPtr<MbSolid> moved1 = solid1.Duplicate(), moved2 = solid2.Duplicate();
    moved1->Transform(matrix1);
    moved2->Transform(matrix2);
    MbCube sharedBox;
    for (double MbCartPoint3D::*axis : {&MbCartPoint3D::x, &MbCartPoint3D::y, &MbCartPoint3D::z}) {
        sharedBox.pmin.*axis = std::max(cube1.pmin.*axis, cube2.pmin.*axis);
        sharedBox.pmax.*axis = std::min(cube1.pmax.*axis, cube2.pmax.*axis);
    }
    if (haveSpotInCommon(*moved1, *moved2, sharedBox))
        return true;
    MbeBooleanCode code = bc_Failure;
    const SPtr<MbSolid> shared = UnionResult(*moved1, std::span(&moved2, 1), bo_Intersect, &code);
    // A cut that fails counts as meeting. Otherwise the volume is weighed against the area: a
    // shared plate of 1000 by 1000 and thickness h has a volume of 1e6 * h and an area of about
    // 2e6, so it counts when h is above twice Near.
    return code == bc_Failure || (shared && shared->GetVolume() > Near * shared->GetArea());
}

std::vector<SPtr<MbCurve3D>> IntersectionCurve(const MbFace& face1, const MbFace& face2)
{
    const auto plane1 = face1.GetSurface()->GetPlanePlacement(), plane2 = face2.GetSurface()->GetPlanePlacement();
    // Parallel planes, coincident ones too, give no curves.
    if (plane1 && plane2 && plane1->Normal().Colinear(plane2->Normal()))
        return {};
    std::vector<SPtr<MbCurve3D>> curves;
    engine::Try([&]() -> SPtr<MbFaceShell> {
        BRepAlgoAPI_Section section(toShape(face1), toShape(face2), true);
        for (TopExp_Explorer it(section.Shape(), TopAbs_EDGE); it.More(); it.Next()) {
            double first = 0, last = 0;
            const Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(it.Current()), first, last);
            if (SPtr<MbCurve3D> own = engine::FromEngine(curve, first, last))
                curves.push_back(std::move(own));
        }
        // The curves leave through the captured vector, so there is no shell to hand back.
        return nullptr;
    });
    return curves;
}
