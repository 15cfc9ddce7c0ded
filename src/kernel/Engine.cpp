/*
 * Translates curves and surfaces between the kernel's classes and those of Open CASCADE, and
 * implements the spline curve and the curved surface, which wrap an engine object. Going out, each
 * kernel type is matched to an engine type along with its parameter range; coming in, straight and
 * flat shapes are recognised first, and whatever has no simpler counterpart stays wrapped. The
 * wrapped objects are held through shared holders. A change therefore works on a copy and puts a
 * new holder in place of the old one, so that others who share the old geometry don't see it move.
 */
#include "kernel/Engine.h"

#include "kernel/Arc3D.h"
#include "kernel/CurveBoundedSurface.h"
#include "kernel/EngineShape.h"
#include "kernel/Line3D.h"
#include "kernel/Numeric.h"
#include "kernel/Spline3D.h"
#include "kernel/SurfaceCurve.h"

#include <GeomAPI_ProjectPointOnSurf.hxx>
#include <GeomConvert.hxx>
#include <GeomLib_IsPlanarSurface.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BezierCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <Precision.hxx>
#include <Standard_Failure.hxx>
#include <gp_GTrsf2d.hxx>

#include <numbers>

// The engine scales surfaces equally in all directions. Whatever else is done to one comes after it, as the stretch.
struct MbCurvedSurface::Engine
{
    Handle(Geom_Surface) surface;
    // Applied to points after the engine has evaluated them. While it is the identity, the
    // engine's surface alone is the whole truth.
    MbMatrix3D stretch{};
};

struct MbSpline3D::Engine
{
    // Unbounded by the piece in use: the range lies in m_tMin and m_tMax of the spline, so several
    // pieces can share one curve.
    Handle(Geom_Curve) curve;
};

gp_Pnt engine::ToPoint(const MbCartPoint3D& p)
{
    return {p.x, p.y, p.z};
}
gp_Vec engine::ToVector(const MbVector3D& v)
{
    return {v.x, v.y, v.z};
}
// gp_Dir scales to unit length and throws on a zero vector, so degenerate input must be sorted out
// before.
gp_Dir engine::ToDirection(const MbVector3D& v)
{
    return {v.x, v.y, v.z};
}
MbCartPoint3D engine::FromPoint(const gp_Pnt& p)
{
    return {p.X(), p.Y(), p.Z()};
}
MbVector3D engine::FromVector(const gp_Vec& v)
{
    return {v.X(), v.Y(), v.Z()};
}

// The engine multiplies from the left.
gp_Trsf engine::ToTransformation(const MbMatrix3D& m)
{
    gp_Trsf result;
    // SetValues wants rows, while the axes of the matrix are its columns here, hence the x of all
    // axes first. A gp_Trsf holds only one scale for all directions; both callers make sure of
    // that with IsIsotropic.
    result.SetValues(m.axisX.x, m.axisY.x, m.axisZ.x, m.origin.x, m.axisX.y, m.axisY.y, m.axisZ.y, m.origin.y,
                     m.axisX.z, m.axisY.z, m.axisZ.z, m.origin.z);
    return result;
}

namespace {

using engine::FromPoint, engine::FromVector, engine::ToDirection, engine::ToPoint, engine::ToTransformation;

// Serves gp_Ax2 and gp_Ax3 alike. Y is read instead of being derived from X and Z, because a
// gp_Ax3 may be left-handed.
template <class Position>
MbPlacement3D fromPosition(const Position& position)
{
    return {FromVector(position.XDirection()), FromVector(position.YDirection()), FromPoint(position.Location())};
}

// A spline of cubic pieces that has the points and derivatives of the curve, within 0.0001 mm of it.
Handle(Geom_Curve) followCurve(const MbCurve3D& curve)
{
    const double from = curve.GetTMin(), range = curve.GetTMax() - from;
    for (int count = 8;; count *= 2) {
        // Cubic pieces in Bezier form would need 3 * count + 1 poles. Double inner knots leave out
        // the joints, which lie midway between their neighbouring poles: 8 pieces take 18 poles,
        // and the multiplicities add up to 22, the poles plus degree plus 1.
        TColgp_Array1OfPnt poles(1, 2 * count + 2);
        TColStd_Array1OfReal knots(1, count + 1);
        TColStd_Array1OfInteger multiplicities(1, count + 1);
        const double step = range / count;
        poles(1) = ToPoint(curve.PointOn(from));
        for (int i = 0; i <= count; ++i) {
            const double t = from + i * step;
            const MbCartPoint3D p = curve.PointOn(t);
            // A cubic piece leaves its end with three times the vector to the next pole, per
            // piece, so a third of the derivative times the step places that pole.
            const MbVector3D lever = curve.FirstDer(t) * (step / 3);
            if (i > 0)
                poles(2 * i + 1) = ToPoint(p - lever);
            if (i < count)
                poles(2 * i + 2) = ToPoint(p + lever);
            else
                poles(2 * i + 2) = ToPoint(p);
            // The knots are the curve's own parameters, so the caller's first and last hold for
            // the spline as well.
            knots(i + 1) = t;
            multiplicities(i + 1) = i == 0 || i == count ? 4 : 2;
        }
        const Handle(Geom_BSplineCurve) spline = new Geom_BSplineCurve(poles, knots, multiplicities, 3);
        double worst = 0;
        for (int i = 0; i < count; ++i)
            for (const double part : numeric::probes) {
                const double t = from + (i + part) * step;
                worst = std::max(worst, FromPoint(spline->Value(t)).DistanceToPoint(curve.PointOn(t)));
            }
        // Doubling stops at 1024 pieces whatever the distance, which bounds the work on curves
        // that are hard to follow.
        if (worst <= 1e-4 || count >= 1024)
            return Handle(Geom_Curve)(spline);
    }
}

// Affine maps with unequal scale make splines of lines, too.
template <class Spline>
bool isStraight(const Spline& spline)
{
    // A spline stays within the hull of its poles, so it is straight if they all lie on the chord.
    // Where the end poles coincide there is no chord to speak of, and the answer is no.
    const MbCartPoint3D first = FromPoint(spline.Pole(1)), last = FromPoint(spline.Pole(spline.NbPoles()));
    const MbLineSegment3D chord(first, last);
    for (int i = 2; i < spline.NbPoles(); ++i)
        if (!chord.IsPointOn(FromPoint(spline.Pole(i))))
            return false;
    return !(first == last);
}

} // namespace

// Sets first and last to the range in the engine's parameters, which may differ from the curve's
// own. Null means that the curve has no counterpart, and then the range is of no use.
Handle(Geom_Curve) engine::ToEngine(const MbCurve3D& curve, double& first, double& last)
{
    first = curve.GetTMin();
    last = curve.GetTMax();
    switch (curve.IsA()) {
    case st_Line3D:
        first = -Precision::Infinite();
        last = Precision::Infinite();
        return new Geom_Line(ToPoint(curve.PointOn(0)), ToDirection(curve.Tangent(0)));
    case st_LineSegment3D:
        // Without length there is no direction to build a line from.
        if (curve.IsDegenerate())
            return nullptr;
        // Geom_Line has a unit direction, so its parameter is the distance from the origin.
        last = curve.GetMetricLength();
        return new Geom_Line(ToPoint(curve.PointOn(0)), ToDirection(curve.Tangent(0)));
    case st_Arc3D: {
        const auto& arc = static_cast<const MbArc3D&>(curve);
        const MbPlacement3D& placement = arc.GetPlacement();
        const gp_Ax2 position(ToPoint(arc.GetCentre()), ToDirection(placement.GetAxisZ()),
                              ToDirection(placement.GetAxisX()));
        if (arc.IsCircle(0)) {
            if (arc.IsClosed()) // begins where its face is sewn up
                return new Geom_Circle(position, arc.GetRadius());
            const gp_Dir origin(angleOrigin[0], angleOrigin[1], angleOrigin[2]);
            // The angle from the arc's X axis to the fixed origin direction, as seen in the arc's
            // plane. Turning the axes by it and taking it off both ends leaves every point in
            // place: with a turn of 0.5, an arc from 1 to 2 runs from 0.5 to 1.5.
            const double turn = std::atan2(origin.Dot(position.YDirection()), origin.Dot(position.XDirection()));
            first -= turn;
            last -= turn;
            return new Geom_Circle(position.Rotated(position.Axis(), turn), arc.GetRadius());
        }
        if (arc.GetRadiusA() > arc.GetRadiusB())
            return new Geom_Ellipse(position, arc.GetRadiusA(), arc.GetRadiusB());
        // With Y as the new X axis, the angle counts from there. The point at pi / 2, on the old Y
        // axis, gets the parameter 0.
        first -= std::numbers::pi / 2; // the engine wants the greater radius on X
        last -= std::numbers::pi / 2;
        return new Geom_Ellipse({position.Location(), position.Direction(), position.YDirection()}, arc.GetRadiusB(),
                                arc.GetRadiusA());
    }
    case st_Spline3D:
        // The spline's own handle, not a copy: whoever alters it alters the spline.
        return static_cast<const MbSpline3D&>(curve).GetEngine().curve;
    case st_SurfaceCurve: {
        const auto& onSurface = static_cast<const MbSurfaceCurve&>(curve);
        const auto plane = onSurface.GetSurface()->GetPlanePlacement();
        // On a plane the curve can be lifted into space as a line, arc or the like, and the second
        // call sets the range anew. Elsewhere it is followed by a spline, which keeps the range
        // set above.
        if (plane && onSurface.GetCurve()->IsA() != pt_Hermit)
            return ToEngine(*MakeCurve3D(*onSurface.GetCurve(), *plane), first, last);
        return onSurface.GetCurve()->IsA() == pt_Contour ? nullptr : followCurve(curve);
    }
    default:
        return nullptr;
    }
}

// Expects first and last in the parameters of the engine's curve. The result may have others: a
// straight piece becomes a segment with its own range.
SPtr<MbCurve3D> engine::FromEngine(const Handle(Geom_Curve) & curve, double first, double last, bool reversed)
{
    if (curve.IsNull())
        return nullptr;
    // A trimmed curve shares the parameters of its basis, so the range holds unchanged.
    if (const auto trimmed = Handle(Geom_TrimmedCurve)::DownCast(curve))
        return FromEngine(trimmed->BasisCurve(), first, last, reversed);

    SPtr<MbCurve3D> result;
    const auto spline = Handle(Geom_BSplineCurve)::DownCast(curve);
    const auto bezier = Handle(Geom_BezierCurve)::DownCast(curve);
    if (curve->IsKind(STANDARD_TYPE(Geom_Line)) || (!spline.IsNull() && isStraight(*spline)) ||
        (!bezier.IsNull() && isStraight(*bezier))) {
        result = new MbLineSegment3D(FromPoint(curve->Value(first)), FromPoint(curve->Value(last)));
    } else if (const auto circle = Handle(Geom_Circle)::DownCast(curve)) {
        // The flat arc lies at the origin of its own plane and the placement carries it into
        // space, so the engine's angles can be used as they are.
        result = new MbArc3D(MbArc(circle->Radius(), circle->Radius(), MbPlacement(), first, last, 1),
                             fromPosition(circle->Position()));
    } else if (const auto ellipse = Handle(Geom_Ellipse)::DownCast(curve)) {
        result = new MbArc3D(MbArc(ellipse->MajorRadius(), ellipse->MinorRadius(), MbPlacement(), first, last, 1),
                             fromPosition(ellipse->Position()));
    } else {
        result = new MbSpline3D(std::make_shared<MbSpline3D::Engine>(MbSpline3D::Engine{curve}), first, last);
    }
    // The curve is first built in the engine's direction and then turned, as first and last refer
    // to that direction.
    if (reversed)
        result->Inverse();
    return result;
}

// Gives the unbounded carrier: the contours of a bounded surface are left out. Null means that a
// stretch stands in the way, which the engine's surface can't express.
Handle(Geom_Surface) engine::ToEngine(const MbSurface& surface)
{
    // Asked first, because a bounded surface on a plane answers as well and needs no unwrapping.
    // Whatever is neither flat nor bounded must be an MbCurvedSurface for the cast below.
    if (const auto plane = surface.GetPlanePlacement())
        return new Geom_Plane(
            gp_Ax3(ToPoint(plane->GetOrigin()), ToDirection(plane->GetAxisZ()), ToDirection(plane->GetAxisX())));
    if (surface.IsA() == st_CurveBoundedSurface)
        return ToEngine(*static_cast<const MbCurveBoundedSurface&>(surface).GetSurface());
    const MbCurvedSurface::Engine& curved = static_cast<const MbCurvedSurface&>(surface).GetEngine();
    return curved.stretch.IsSingle() ? curved.surface : Handle(Geom_Surface)();
}

SPtr<MbSurface> engine::FromEngine(const Handle(Geom_Surface) & surface)
{
    if (surface.IsNull())
        return nullptr;
    if (const auto trimmed = Handle(Geom_RectangularTrimmedSurface)::DownCast(surface))
        return FromEngine(trimmed->BasisSurface());
    if (const auto plane = Handle(Geom_Plane)::DownCast(surface))
        return new MbPlane(fromPosition(plane->Position()));
    // Cylinders, cones, spheres and tori can't be flat, so only other kinds are tested. The plane
    // found has axes of its own; parameters of the old surface need not fit it.
    if (!surface->IsKind(STANDARD_TYPE(Geom_ElementarySurface)))
        if (const GeomLib_IsPlanarSurface flat(surface, Math::LengthEps); flat.IsPlanar())
            return new MbPlane(fromPosition(flat.Plan().Position()));
    return new MbCurvedSurface(std::make_shared<MbCurvedSurface::Engine>(MbCurvedSurface::Engine{surface}));
}

SPtr<MbCurvedSurface> MbCurvedSurface::Cylinder(const MbPlacement3D& placement, double radius)
{
    // Written this way round, the test turns away NaN as well as zero and negative radii.
    if (!(radius > 0))
        return nullptr;
    const gp_Ax3 position(ToPoint(placement.GetOrigin()), ToDirection(placement.GetAxisZ()),
                          ToDirection(placement.GetAxisX()));
    return new MbCurvedSurface(std::make_shared<Engine>(Engine{new Geom_CylindricalSurface(position, radius)}));
}

MbeSpaceType MbCurvedSurface::IsA() const
{
    const Handle(Geom_Surface)& surface = m_engine->surface;
    // A stretched cylinder need not be round any more, so a stretch hides the engine's type. Code
    // that asks for a type can then count on its usual shape.
    return !m_engine->stretch.IsSingle()                             ? st_SplineSurface
           : surface->IsKind(STANDARD_TYPE(Geom_CylindricalSurface)) ? st_CylinderSurface
           : surface->IsKind(STANDARD_TYPE(Geom_ConicalSurface))     ? st_ConeSurface
           : surface->IsKind(STANDARD_TYPE(Geom_SphericalSurface))   ? st_SphereSurface
           : surface->IsKind(STANDARD_TYPE(Geom_ToroidalSurface))    ? st_TorusSurface
                                                                     : st_SplineSurface;
}

// Returns the map from the old parameters to the new ones, with which curves on the surface have
// to be moved along.
MbMatrix MbCurvedSurface::TransformParameters(const MbMatrix3D& matrix)
{
    const Handle(Geom_Surface) surface = Handle(Geom_Surface)::DownCast(m_engine->surface->Copy());
    MbMatrix3D stretch = m_engine->stretch * matrix;
    MbMatrix change;
    // The engine can take the matrix itself only while nothing has been stretched, since the
    // stretch comes last. Otherwise everything gathers in the stretch and the parameters stay as
    // they were.
    if (double factor; m_engine->stretch.IsSingle() && matrix.IsIsotropic(factor)) {
        const gp_GTrsf2d moved = surface->ParametricTransformation(ToTransformation(matrix));
        // Scaling a cylinder by 2 leaves u, an angle, alone and doubles v, a height. The engine's
        // columns become the axes of the matrix.
        change = {{moved.Value(1, 1), moved.Value(2, 1)}, {moved.Value(1, 2), moved.Value(2, 2)}, {}};
        surface->Transform(ToTransformation(matrix));
        stretch = {};
    }
    // Mirroring turns the normal, the product of the u and v derivatives, to the other side of the
    // shape. Running u backwards turns it back; on a cylinder u becomes 2 pi - u.
    if (matrix.Determinant() < 0) {
        change = change * MbMatrix({-1, 0}, {0, 1}, {surface->UReversedParameter(0), 0});
        surface->UReverse();
    }
    m_engine = std::make_shared<Engine>(Engine{surface, stretch});
    return change;
}

// Compares points at equal parameters, not just the shape: a cylinder turned about its axis fills
// the same place but counts as different.
bool MbCurvedSurface::IsSame(const MbSurface& other, double accuracy) const
{
    if (other.IsA() != IsA())
        return false;
    const auto& surface = static_cast<const MbCurvedSurface&>(other);
    for (const MbCartPoint& uv : {MbCartPoint(0.1, 0.1), MbCartPoint(0.7, 0.2), MbCartPoint(0.4, 0.9)})
        if (!PointOn(uv).IsSame(surface.PointOn(uv), accuracy))
            return false;
    return true;
}

void MbCurvedSurface::AddYourGabaritMtr(MbCube&, const MbMatrix3D&) const {}

MbCartPoint3D MbCurvedSurface::PointOn(const MbCartPoint& uv) const
{
    return FromPoint(m_engine->surface->Value(uv.x, uv.y)) * m_engine->stretch;
}

std::pair<MbVector3D, MbVector3D> MbCurvedSurface::FirstDer(const MbCartPoint& uv) const
{
    gp_Pnt point;
    gp_Vec u, v;
    m_engine->surface->D1(uv.x, uv.y, point, u, v);
    return {FromVector(u) * m_engine->stretch, FromVector(v) * m_engine->stretch};
}

MbCartPoint MbCurvedSurface::PointProjection(const MbCartPoint3D& point) const
try {
    double u = 0, v = 0;
    // The engine knows only the unstretched surface, so the point goes back there first, and
    // distances are measured there too. Without a nearest point the result is (0, 0).
    const gp_Pnt before = ToPoint(point * m_engine->stretch.Div());
    if (const GeomAPI_ProjectPointOnSurf nearest(before, m_engine->surface); nearest.NbPoints() > 0)
        nearest.LowerDistanceParameters(u, v);
    return {u, v};
} catch (const Standard_Failure& failure) {
    // Must not return, because there is no value to give back from here.
    engine::Rethrow(failure);
}

void MbSpline3D::Transform(const MbMatrix3D& matrix)
try {
    Handle(Geom_Curve) curve;
    if (double factor; matrix.IsIsotropic(factor)) {
        const gp_Trsf transformation = ToTransformation(matrix);
        curve = Handle(Geom_Curve)::DownCast(m_engine->curve->Transformed(transformation));
        // Some curves, such as parabolas, change their parameters with the scale. The old curve is
        // asked for this, so the holder is replaced last.
        m_tMin = m_engine->curve->TransformedParameter(m_tMin, transformation);
        m_tMax = m_engine->curve->TransformedParameter(m_tMax, transformation);
    } else {
        // A gp_Trsf can't hold unequal scales, but an affine map of a spline is the same map of
        // its poles. Only the piece in use is converted, and its range is then that of the new
        // spline.
        const Handle(Geom_BSplineCurve) spline =
            GeomConvert::CurveToBSplineCurve(new Geom_TrimmedCurve(m_engine->curve, m_tMin, m_tMax));
        for (int i = 1; i <= spline->NbPoles(); ++i)
            spline->SetPole(i, ToPoint(FromPoint(spline->Pole(i)) * matrix));
        m_tMin = spline->FirstParameter();
        m_tMax = spline->LastParameter();
        curve = spline;
    }
    m_engine = std::make_shared<Engine>(Engine{curve});
} catch (const Standard_Failure& failure) {
    engine::Rethrow(failure);
}

// Compares 17 points at equal parts of both ranges. The ranges may differ, but the same curve run
// backwards or at another pace is not the same.
bool MbSpline3D::IsSame(const MbCurve3D& other, double accuracy) const
{
    if (other.IsA() != st_Spline3D)
        return false;
    const auto& curve = static_cast<const MbSpline3D&>(other);
    for (int i = 0; i <= 16; ++i)
        if (!PointOn(m_tMin + (m_tMax - m_tMin) * i / 16)
                 .IsSame(curve.PointOn(curve.m_tMin + (curve.m_tMax - curve.m_tMin) * i / 16), accuracy))
            return false;
    return true;
}

void MbSpline3D::AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const
{
    constexpr int steps = 256;
    // The points are moved, not a finished box, so that turning the curve doesn't swell the
    // result.
    for (int i = 0; i <= steps; ++i)
        cube |= PointOn(m_tMin + (m_tMax - m_tMin) * i / steps) * matrix;
}

bool MbSpline3D::IsClosed() const
{
    // Only the ends of the piece have to meet; their tangents may differ.
    return PointOn(m_tMin) == PointOn(m_tMax);
}

MbCartPoint3D MbSpline3D::PointOn(double t) const
{
    return FromPoint(m_engine->curve->Value(t));
}
MbVector3D MbSpline3D::FirstDer(double t) const
{
    return FromVector(m_engine->curve->DN(t, 1));
}
MbVector3D MbSpline3D::SecondDer(double t) const
{
    return FromVector(m_engine->curve->DN(t, 2));
}

SPtr<MbCurve> MbSpline3D::GetProjection(const MbPlacement3D& placement) const
{
    return FollowProjection(*this, placement);
}

void MbSpline3D::Inverse()
{
    const Handle(Geom_Curve) reversed = m_engine->curve->Reversed();
    // The ends change places: on a spline from 0 to 10, the piece from 2 to 5 becomes 5 to 8. The
    // new start is kept aside because the old one is still needed for the new end.
    const double from = m_engine->curve->ReversedParameter(m_tMax);
    m_tMax = m_engine->curve->ReversedParameter(m_tMin);
    m_tMin = from;
    m_engine = std::make_shared<Engine>(Engine{reversed});
}

// The order of t1 and t2 gives the direction; the sense is ignored. Pieces no longer than the
// length tolerance come back as null, which callers such as CurveChain::Trimmed leave out.
SPtr<MbCurve3D> MbSpline3D::Trimmed(double t1, double t2, int) const
{
    if (CalculateLength(t1, t2) <= Math::LengthEps)
        return nullptr;
    SPtr<MbSpline3D> result = Clone();
    result->m_tMin = std::min(t1, t2);
    result->m_tMax = std::max(t1, t2);
    // Only now, as the parameters set above belong to the curve before it is reversed.
    if (t2 < t1)
        result->Inverse();
    return result;
}
