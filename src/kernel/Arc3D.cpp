/*
 * Places circles and ellipses in space by pairing a plane arc with an orthonormal frame. Lengths,
 * projections and trimming are worked out on the plane arc from ToPlane, which shares the
 * parameters, and the results are carried back through the frame. Whatever may skew, scale or
 * reverse the arc goes through the constructor from a plane arc, which rebuilds frame, radii and
 * angles together. ToPlane doesn't pass on the curve name, so methods that return or rebuild a
 * curve set it themselves.
 */
#include "kernel/Arc3D.h"

#include "kernel/Line.h"

#include <numbers>

namespace {

constexpr double fullTurn = 2 * std::numbers::pi;

MbArc3D circleThrough(const MbCartPoint3D& centre, const MbCartPoint3D& from, const MbCartPoint3D& to,
                      MbVector3D normal, int sense)
{
    // Turning the normal over lets the arc run counter-clockwise for either sense.
    if (sense < 0)
        normal = -normal;
    const MbPlacement3D placement(centre, normal, from - centre);
    const MbCartPoint3D end = placement.GetPointInto(to);
    const double radius = centre.DistanceToPoint(from);
    const MbCartPoint start(radius, 0);
    // Giving the start twice asks MbArc for a full circle. Otherwise the last point fixes just the
    // end angle: its height over the plane is dropped and its distance from the centre ignored.
    return {MbArc(MbCartPoint(), start, sense == 0 || from == to ? start : MbCartPoint(end.x, end.y), 1), placement};
}

} // namespace

// The two radii as they stand in space fix the frame; a skew pair is brought to the main axes by a plane arc.
MbArc3D::MbArc3D(const MbArc& arc, const MbPlacement3D& placement)
{
    SetCurveName(arc.GetCurveName());
    const MbPlacement own = arc.GetPlacement();
    const MbVector3D u = placement.VectorOn(own.GetAxisX()) * arc.GetRadiusA();
    // The sense goes into v, so a clockwise arc gets a frame that faces the other way and runs
    // counter-clockwise in it.
    const MbVector3D v = placement.VectorOn(own.GetAxisY()) * (arc.GetSense() * arc.GetRadiusB());
    m_placement.InitXY(placement.PointOn(arc.GetCentre()), u, v);
    const MbPlacement inFrame(MbMatrix({u * m_placement.GetAxisX(), 0}, m_placement.VectorProjection(v), {}));
    // The radii are 1 because the lengths are in the axes of the frame already. MbArc finds the
    // main axes, and the space frame then turns by the same angle so that the radii lie along it
    // again.
    const MbArc main(1, 1, inFrame, arc.GetTMin(), arc.GetTMax(), 1);
    if (const double turn = main.GetMajorAxisAngle(); turn != 0)
        m_placement.Rotate({m_placement.GetOrigin(), m_placement.GetAxisZ()}, turn);
    m_radiusA = main.GetRadiusA();
    m_radiusB = main.GetRadiusB();
    m_trim1 = main.GetTrim1();
    m_trim2 = main.GetTrim2();
}

// An angle of -90 degrees gives a quarter turn the other way, stored as 0 to 90 in a turned-over
// frame. Angle 0 gives the full ellipse.
MbArc3D::MbArc3D(const MbPlacement3D& placement, double radiusA, double radiusB, double angle)
    : MbArc3D(MbArc(radiusA, radiusB, MbPlacement(), 0, angle, angle < 0 ? -1 : 1), placement)
{}

MbArc3D::MbArc3D(const MbCartPoint3D& centre, const MbCartPoint3D& from, const MbCartPoint3D& to,
                 const MbVector3D& normal, int sense)
    : MbArc3D(circleThrough(centre, from, to, normal, sense))
{}

SPtr<MbArc3D> MbArc3D::Create(const MbCartPoint3D& p1, const MbCartPoint3D& p2, const MbCartPoint3D& p3, bool closed)
{
    const MbVector3D a = p2 - p1, b = p3 - p1, normal = a | b;
    // The first test compares the sine of the angle at p1 with 1e-9, so it doesn't depend on the
    // size of the figure.
    if (normal.Length() <= 1e-9 * a.Length() * b.Length() || a.IsZero() || b.IsZero() || p2 == p3)
        return nullptr;
    // The centre of the circle round the triangle. For (0, 0), (2, 0) and (0, 2) it gives (32, 32)
    // / 32 = (1, 1). About this normal the way from p1 meets p2 before p3, so sense 1 is right for
    // all three points.
    const MbVector3D toCentre = ((normal | a) * b.Length2() + (b | normal) * a.Length2()) / (2 * normal.Length2());
    return new MbArc3D(p1 + toCentre, p1, closed ? p1 : p3, normal, 1);
}

void MbArc3D::Transform(const MbMatrix3D& matrix)
{
    const std::uint32_t name = GetCurveName();
    MbPlacement3D placement = m_placement;
    placement.Transform(matrix);
    *this = MbArc3D(ToPlane(), placement);
    SetCurveName(name);
}

bool MbArc3D::IsSame(const MbCurve3D& other, double accuracy) const
{
    if (other.IsA() != st_Arc3D)
        return false;
    const auto& arc = static_cast<const MbArc3D&>(other);
    if (!GetCentre().IsSame(arc.GetCentre(), accuracy))
        return false;
    // Comparing in running order also tells directions apart: a full circle and its reverse agree
    // at 0, 0.5 and 1 but not at 0.2 and 0.7.
    for (const double part : {0.0, 0.2, 0.5, 0.7, 1.0})
        if (!PointOn(m_trim1 + GetAngle() * part).IsSame(arc.PointOn(arc.m_trim1 + arc.GetAngle() * part), accuracy))
            return false;
    return true;
}

void MbArc3D::AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const
{
    const MbArc arc = ToPlane();
    const MbVector3D x = m_placement.GetAxisX() * matrix, y = m_placement.GetAxisY() * matrix;
    std::vector<double> extrema{m_trim1, m_trim2};
    // Each coordinate of the transformed point is, up to a constant, the plane point times one of
    // these vectors, so its extremes are those of the plane arc in that direction.
    for (const MbVector& direction : {MbVector(x.x, y.x), MbVector(x.y, y.y), MbVector(x.z, y.z)})
        arc.FindExtrema(direction, extrema);
    for (const double t : extrema)
        cube |= PointOn(t) * matrix;
}

bool MbArc3D::IsClosed() const
{
    return ToPlane().IsClosed();
}

MbCartPoint3D MbArc3D::PointOn(double t) const
{
    return m_placement.PointOn({m_radiusA * std::cos(t), m_radiusB * std::sin(t)});
}

MbVector3D MbArc3D::FirstDer(double t) const
{
    return m_placement.VectorOn({-m_radiusA * std::sin(t), m_radiusB * std::cos(t)});
}

MbVector3D MbArc3D::SecondDer(double t) const
{
    return GetCentre() - PointOn(t);
}

double MbArc3D::CalculateLength(double t1, double t2) const
{
    return ToPlane().CalculateLength(t1, t2);
}

bool MbArc3D::DistanceAlong(double& t, double length, int sense) const
{
    return ToPlane().DistanceAlong(t, length, sense);
}

double MbArc3D::NearPointProjection(const MbCartPoint3D& point, bool extended) const
{
    // The height over the plane adds the same to the squared distance of every point of the arc,
    // so it can be left out.
    const MbCartPoint3D local = m_placement.GetPointInto(point);
    return ToPlane().PointProjection({local.x, local.y}, extended);
}

std::optional<MbPlaneCurve> MbArc3D::GetPlaneCurve() const
{
    SPtr<MbCurve> arc = new MbArc(ToPlane());
    arc->SetCurveName(GetCurveName());
    return MbPlaneCurve{std::move(arc), m_placement};
}

SPtr<MbCurve> MbArc3D::GetProjection(const MbPlacement3D& placement) const
{
    const MbMatrix3D into = m_placement.GetMatrixToPlace(placement);
    const MbMatrix view({into.axisX.x, into.axisX.y}, {into.axisY.x, into.axisY.y}, {into.origin.x, into.origin.y});
    SPtr<MbCurve> result = new MbArc(ToPlane());
    // Near 0 when the arc's plane is seen edge-on, where an ellipse would collapse. A negative
    // value mirrors the arc, which Transform handles.
    if (std::abs(view.Determinant()) > Math::angleRegion) {
        result->Transform(view);
    } else { // seen from the side: as far as it reaches, from the start towards the end
        const MbVector x = view.axisX * m_radiusA, y = view.axisY * m_radiusB;
        const MbDirection along = x.Length() > y.Length() ? x : y;
        std::vector<double> params{m_trim1, m_trim2};
        // An arc may reach beyond its ends: radius 5 from 0 to 135 degrees, seen along its X axis,
        // ends at 3.54 but reaches 5 at 90, so the line goes from 0 to 5.
        result->FindExtrema({view.axisX * along, view.axisY * along}, params);
        const auto reach = [&](double t) { return (result->PointOn(t) * view - view.origin) * along; };
        auto [least, most] =
            std::minmax_element(params.begin(), params.end(), [&](double a, double b) { return reach(a) < reach(b); });
        if (reach(m_trim2) < reach(m_trim1))
            std::swap(least, most);
        const MbCartPoint from = result->PointOn(*least) * view, to = result->PointOn(*most) * view;
        if (from == to)
            return nullptr;
        result = new MbLineSegment(from, to);
    }
    result->SetCurveName(GetCurveName());
    return result;
}

// Seen from behind the arc runs the other way: the frame is turned over about its X axis.
void MbArc3D::Inverse()
{
    // The old end becomes the start, and turning the frame over makes each angle negative: 30 to
    // 120 degrees becomes 240 to 330. One subtraction is enough, as the second angle stays below
    // two turns.
    const double start = m_trim2 >= fullTurn ? m_trim2 - fullTurn : m_trim2, sweep = GetAngle();
    m_placement.Invert();
    m_trim1 = start > 0 ? fullTurn - start : 0;
    m_trim2 = m_trim1 + sweep;
}

SPtr<MbCurve3D> MbArc3D::Trimmed(double t1, double t2, int sense) const
{
    const SPtr<MbCurve> piece = ToPlane().Trimmed(t1, t2, sense);
    if (!piece)
        return nullptr;
    // A piece cut against the arc's direction is clockwise in the plane, and the constructor turns
    // the frame over for it: from 90 back to 30 degrees becomes 270 to 330.
    SPtr<MbCurve3D> result = new MbArc3D(static_cast<const MbArc&>(*piece), m_placement);
    result->SetCurveName(GetCurveName());
    return result;
}
