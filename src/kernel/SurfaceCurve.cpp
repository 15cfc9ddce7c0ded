/*
 * Gives a plane curve in the parameters of a surface its place in space: a point is found on the
 * curve first and then on the surface, and first derivatives follow by the chain rule. On a plane,
 * whose axes have length 1, lengths, distances and nearest points are left to the plane curve;
 * elsewhere the base class works them out. The contour variant also turns a face boundary into a
 * polygon, and ProjectionCurve makes new curves on flat surfaces.
 */
#include "kernel/SurfaceCurve.h"

#include "kernel/Contour.h"
#include "kernel/Hermit.h"
#include "kernel/Line.h"

namespace {

// The simple curves of a plane curve, in order.
std::vector<SPtr<MbCurve>> partsOf(const SPtr<MbCurve>& curve)
{
    return curve->IsA() == pt_Contour ? static_cast<const MbContour&>(*curve).GetSegments() : std::vector{curve};
}

} // namespace

MbSurfaceCurve::MbSurfaceCurve(SPtr<MbCurve> curve, SPtr<MbSurface> surface)
    : m_curve(std::move(curve)), m_surface(std::move(surface))
{
    // Read from the member, since the parameter has been moved from.
    SetCurveName(m_curve->GetCurveName());
}

MbSurfaceCurve::MbSurfaceCurve(const MbSurfaceCurve& other)
    : MbCurve3D(other), m_curve(other.m_curve->Duplicate()), m_surface(other.m_surface->Duplicate())
{}

void MbSurfaceCurve::Transform(const MbMatrix3D& matrix)
{
    // Other curves may lie on the same surface.
    m_surface = m_surface->Duplicate();
    m_curve = m_curve->Duplicate();
    // The curve must follow its surface: a plane scaled by 2 keeps axes of length 1, so the
    // curve's coordinates double.
    m_curve->Transform(m_surface->TransformParameters(matrix));
}

bool MbSurfaceCurve::IsSame(const MbCurve3D& other, double accuracy) const
{
    if (other.IsA() != IsA())
        return false;
    const auto& curve = static_cast<const MbSurfaceCurve&>(other);
    return m_surface->IsSame(*curve.m_surface, accuracy) && m_curve->IsSame(*curve.m_curve, accuracy);
}

void MbSurfaceCurve::AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const
{
    const auto plane = m_surface->GetPlanePlacement();
    for (const auto& part : partsOf(m_curve)) {
        std::vector<double> params{part->GetTMin(), part->GetTMax()};
        if (plane) {
            const MbVector3D x = plane->GetAxisX() * matrix, y = plane->GetAxisY() * matrix;
            // The mapped x of a point is u * x.x + v * y.x plus a constant, so it is extreme where
            // the curve is extreme along (x.x, y.x); likewise for y and z.
            for (const MbVector& direction : {MbVector(x.x, y.x), MbVector(x.y, y.y), MbVector(x.z, y.z)})
                part->FindExtrema(direction, params);
        } else {
            for (int i = 1; i < 64; ++i)
                params.push_back(params[0] + (params[1] - params[0]) * i / 64);
        }
        for (const double t : params)
            cube |= m_surface->PointOn(part->PointOn(t)) * matrix;
    }
}

bool MbSurfaceCurve::IsClosed() const
{
    // Compared in space: a circle round a cylinder ends at another u than it starts, yet at the
    // same spot. The second test rules out a range of no length.
    return PointOn(GetTMin()) == PointOn(GetTMax()) && GetTMin() < GetTMax();
}

bool MbSurfaceCurve::IsStraight() const
{
    // On a cylinder a straight line in the parameters may be a helix.
    return m_surface->GetPlanePlacement() && m_curve->IsStraight();
}

MbVector3D MbSurfaceCurve::FirstDer(double t) const
{
    const auto [u, v] = m_surface->FirstDer(m_curve->PointOn(t));
    const MbVector along = m_curve->FirstDer(t);
    return u * along.x + v * along.y;
}

MbVector3D MbSurfaceCurve::SecondDer(double t) const
{
    if (const auto plane = m_surface->GetPlanePlacement())
        return plane->VectorOn(m_curve->SecondDer(t));
    // A central difference; at the ends of the range it asks for FirstDer one step outside.
    const double step = (GetTMax() - GetTMin()) * 1e-5;
    return (FirstDer(t + step) - FirstDer(t - step)) / (2 * step);
}

// On a plane the curve itself knows it all.
double MbSurfaceCurve::CalculateLength(double t1, double t2) const
{
    return m_surface->GetPlanePlacement() ? m_curve->CalculateLength(t1, t2) : MbCurve3D::CalculateLength(t1, t2);
}

bool MbSurfaceCurve::DistanceAlong(double& t, double length, int sense) const
{
    return m_surface->GetPlanePlacement() ? m_curve->DistanceAlong(t, length, sense)
                                          : MbCurve3D::DistanceAlong(t, length, sense);
}

double MbSurfaceCurve::NearPointProjection(const MbCartPoint3D& point, bool extended) const
{
    // The offset square to the plane is the same for the whole curve, so what is nearest to the
    // projected point is nearest to the point itself.
    return m_surface->GetPlanePlacement() ? m_curve->PointProjection(m_surface->PointProjection(point), extended)
                                          : MbCurve3D::NearPointProjection(point, extended);
}

std::optional<MbPlaneCurve> MbSurfaceCurve::GetPlaneCurve() const
{
    const auto plane = m_surface->GetPlanePlacement();
    if (!plane || m_curve->IsStraight())
        return std::nullopt;
    return MbPlaneCurve{m_curve->Duplicate(), *plane};
}

SPtr<MbCurve> MbSurfaceCurve::GetProjection(const MbPlacement3D& placement) const
{
    // The determinant tells how areas shrink in the view: 0.5 for a plane tilted by 60 degrees
    // against an orthonormal placement. Near 0 the plane is seen edge-on, and the curve is
    // followed in space instead.
    if (const auto plane = m_surface->GetPlanePlacement())
        if (const MbMatrix3D view = plane->GetMatrixToPlace(placement);
            std::abs(view.axisX.x * view.axisY.y - view.axisX.y * view.axisY.x) > Math::angleRegion) {
            SPtr<MbCurve> result = m_curve->Duplicate();
            result->Transform(
                {{view.axisX.x, view.axisX.y}, {view.axisY.x, view.axisY.y}, {view.origin.x, view.origin.y}});
            return result;
        }
    return FollowProjection(*this, placement);
}

SPtr<MbCurve3D> MbSurfaceCurve::Trimmed(double t1, double t2, int sense) const
{
    SPtr<MbCurve> piece = m_curve->Trimmed(t1, t2, sense);
    // The piece shares the surface, which Transform replaces rather than alters.
    return piece ? new MbSurfaceCurve(std::move(piece), m_surface) : nullptr;
}

MbContourOnSurface::MbContourOnSurface(SPtr<MbContour> contour, SPtr<MbSurface> surface)
    : MbSurfaceCurve(std::move(contour), std::move(surface))
{}

const MbContour& MbContourOnSurface::GetContour() const
{
    // The cast holds because the constructor takes nothing but a contour.
    return static_cast<const MbContour&>(*GetCurve());
}

std::vector<MbCartPoint3D> MbContourOnSurface::CalculatePolygon(double sag) const
{
    std::vector<MbCartPoint3D> polygon;
    const auto add = [&](const MbCartPoint3D& p) {
        if (polygon.empty() || !(polygon.back() == p))
            polygon.push_back(p);
    };
    for (size_t i = 0; i < GetContour().GetSegmentsCount(); ++i) {
        const double from = double(i);
        add(PointOn(from));
        if (!(GetContour().GetSegment(i)->IsStraight() && GetSurface()->GetPlanePlacement())) {
            // An arc of length l and radius r leaves a chord by about l * l / 8r.
            const double length = CalculateLength(from, from + 1), bend = Curvature(from + 0.5);
            // With n chords the gap falls to 1 / n² of that. A quarter circle of radius 100 has
            // length 157 and bend 0.01; a sag of 1 gives 5.55, so 6 chords. No bend gives 0,
            // raised to 1.
            const int count = int(std::clamp(std::ceil(length * std::sqrt(bend / (8 * sag))), 1.0, 1000.0));
            for (int k = 1; k < count; ++k)
                add(PointOn(from + double(k) / count));
        }
    }
    if (!polygon.empty())
        add(PointOn(GetTMax()));
    return polygon;
}

// In a frame whose third axis is the direction, the other two coordinates are what is left after the projection.
SPtr<MbSurfaceCurve> ProjectionCurve(const MbSurface& surface, const MbCurve3D& curve, const MbVector3D& direction)
{
    auto plane = surface.GetPlanePlacement();
    if (!plane || plane->GetNormalAngle(direction) <= Math::angleRegion)
        return nullptr;
    // Made before the Z axis changes, since the result lies on the plane as it is.
    const SPtr<MbSurface> target = new MbPlane(*plane);
    // On the XY plane with the direction (1, 0, 1), the point (5, 0, 2) is 3 along X plus 2 times
    // the direction, so it lands at (3, 0).
    plane->SetAxisZ(direction);
    SPtr<MbCurve> flat = curve.GetProjection(*plane);
    return flat ? new MbSurfaceCurve(std::move(flat), target) : nullptr;
}
