/*
 * Computes points, derivatives, lengths, nearest points and trimmed or parallel pieces of plane
 * circles and ellipses. The parameter is the sense times the angle, so it grows along the arc
 * whichever way it turns. Arcs built from a placement and transformed arcs pass through Init,
 * which restores the right-angled frame that the other methods count on. Circles, told by exactly
 * equal radii, get closed formulas; ellipses are sampled here or left to MbCurve and MbHermit.
 */
#include "kernel/Arc.h"

#include "kernel/Hermit.h"
#include "kernel/Numeric.h"

#include <numbers>

namespace {

constexpr double fullTurn = 2 * std::numbers::pi;

// Into 0..2 pi. What lies a rounding error below 0 counts as 0.
double normalized(double angle)
{
    angle -= std::floor(angle / fullTurn) * fullTurn;
    return fullTurn - angle < 1e-12 ? 0 : angle;
}

// How far an arc turns between two angles, above 0 and up to a full turn.
double sweepBetween(double angle1, double angle2, int sense)
{
    // From 350 to 10 degrees is 20 degrees at sense 1 and 340 at sense -1. Equal angles give a
    // full turn, so a caller that means an empty piece must sort it out first, as Trimmed does.
    const double sweep = normalized(sense > 0 ? angle2 - angle1 : angle1 - angle2);
    return sweep < 1e-12 ? fullTurn : sweep;
}

// The angles at which the ellipse with these radii about (0, 0) is nearest to a point, or nearer than to both sides:
// there the derivative of the squared distance rises through 0. The tips of a thin ellipse need more samples than its
// sides, so half of them are spread by the direction of the normal.
std::vector<double> nearestAngles(double a, double b, const MbVector& p)
{
    const auto slope = [&](double angle) {
        const double c = std::cos(angle), s = std::sin(angle);
        return (b * s - p.y) * b * c - (a * c - p.x) * a * s;
    };
    constexpr int count = 24;
    std::vector<double> samples;
    for (int i = 0; i < count; ++i) {
        const double angle = fullTurn * (i + 0.5) / count;
        samples.push_back(angle);
        // For radii 10 and 1 a normal at 52.5 degrees belongs to the angle 7.4, so these samples
        // crowd at the tips.
        samples.push_back(normalized(std::atan2(b * std::sin(angle), a * std::cos(angle))));
    }
    std::sort(samples.begin(), samples.end());
    samples.push_back(samples.front() + fullTurn);
    std::vector<double> nearest;
    for (size_t i = 0; i + 1 < samples.size(); ++i) {
        double from = samples[i], to = samples[i + 1];
        // A slope of exactly 0 at a shared sample counts for the interval that begins there, so no
        // minimum is found twice.
        if (slope(from) > 0 || slope(to) <= 0)
            continue;
        // Halving keeps the slope at most 0 at one end and above 0 at the other. The result can
        // exceed 2 pi in the last interval; PointProjection brings it back.
        for (int k = 0; k < 60 && to - from > 1e-16 * to; ++k) {
            const double middle = (from + to) / 2;
            (slope(middle) <= 0 ? from : to) = middle;
        }
        nearest.push_back(to);
    }
    return nearest;
}

} // namespace

MbArc::MbArc(const MbCartPoint& centre, double radius)
    : m_centre(centre), m_radiusA(radius), m_radiusB(radius), m_sweep(fullTurn)
{}

MbArc::MbArc(double radiusA, double radiusB, const MbPlacement& placement)
    : MbArc(radiusA, radiusB, placement, 0, fullTurn, 1)
{}

MbArc::MbArc(const MbCartPoint& centre, double radius, double angle1, double angle2, int sense)
    : MbArc(radius, radius, MbPlacement(centre), angle1, angle2, sense)
{}

MbArc::MbArc(double radiusA, double radiusB, const MbPlacement& placement, double angle1, double angle2, int sense)
    : m_centre(placement.GetOrigin())
{
    Init(placement.GetAxisX() * radiusA, placement.GetAxisY() * radiusB, angle1, sweepBetween(angle1, angle2, sense),
         sense);
}

MbArc::MbArc(const MbCartPoint& centre, const MbCartPoint& from, const MbCartPoint& to, int sense)
    : MbArc(centre, centre.DistanceToPoint(from), from, to, sense)
{}

MbArc::MbArc(const MbCartPoint& centre, double radius, const MbCartPoint& from, const MbCartPoint& to, int sense)
    : m_centre(centre),
      m_radiusA(radius),
      m_radiusB(radius),
      m_trim1(normalized((from - centre).DirectionAngle())),
      m_sense(sense < 0 ? -1 : 1)
{
    // Just the directions of the points count: with a given radius the ends lie on the rays
    // through them.
    m_sweep = from == to ? fullTurn : sweepBetween(m_trim1, (to - centre).DirectionAngle(), sense);
}

void MbArc::Init(MbVector u, MbVector v, double angle1, double sweep, int sense)
{
    m_sense = sense < 0 ? -1 : 1;
    // A left-handed pair: v and the angle change sign together, which leaves every point where it
    // was, and the sense flips because the angle now runs the other way.
    if ((u | v) < 0) {
        v = -v;
        angle1 = -angle1;
        m_sense = -m_sense;
    }
    if (std::abs(u * v) > 1e-13 * u.Length() * v.Length()) { // to the main axes
        // Turning both radii by the shift makes them perpendicular, the longer one first, and the
        // same points then have angles smaller by the shift. For u = (1, 0) and v = (1, 1) the
        // shift is 58.3 degrees and the radii become 1.618 and 0.618. A pair that is perpendicular
        // already keeps its order, so radius A may be the shorter.
        const double shift = std::atan2(2 * (u * v), u * u - v * v) / 2, c = std::cos(shift), s = std::sin(shift);
        const MbVector main = u * c + v * s;
        v = v * c - u * s;
        u = main;
        angle1 -= shift;
    }
    m_radiusA = u.Length();
    m_radiusB = v.Length();
    // Other methods tell a circle by exact equality, so rounding must not leave the radii apart.
    if (std::abs(m_radiusA - m_radiusB) <= 1e-12 * m_radiusA)
        m_radiusB = m_radiusA;
    m_axisX = m_radiusA > 0 ? MbDirection(u) : -MbDirection(v).Perpendicular();
    m_trim1 = normalized(angle1);
    m_sweep = sweep;
}

void MbArc::Transform(const MbMatrix& matrix)
{
    m_centre.Transform(matrix);
    // A mirror changes the parameters, too: a counter-clockwise arc from 30 degrees, mirrored in
    // its X axis, starts at 330 with sense -1, so its parameter begins at -330.
    Init(m_axisX * m_radiusA * matrix, m_axisX.Perpendicular() * m_radiusB * matrix, m_trim1, m_sweep, m_sense);
}

bool MbArc::IsSame(const MbPlaneItem& other, double accuracy) const
{
    if (other.IsA() != pt_Arc)
        return false;
    const auto& arc = static_cast<const MbArc&>(other);
    if (m_sense != arc.m_sense || !m_centre.IsSame(arc.m_centre, accuracy))
        return false;
    for (const double part : {0.0, 0.2, 0.5, 0.7, 1.0}) // five points fix an ellipse
        if (!PointOn(GetTMin() + m_sweep * part).IsSame(arc.PointOn(arc.GetTMin() + arc.m_sweep * part), accuracy))
            return false;
    return true;
}

void MbArc::FindExtrema(const MbVector& direction, std::vector<double>& params) const
{
    // In the frame, the reach along the direction is a cosine plus a sine term, greatest at this
    // angle and least opposite. The ends are left out and the caller adds them. On an arc from 350
    // over 20 degrees the extreme at angle 0 comes out as 360, within the arc's range.
    const double angle = std::atan2(m_axisX.Perpendicular() * direction * m_radiusB, m_axisX * direction * m_radiusA);
    for (const double extreme : {angle, angle + std::numbers::pi})
        if (const double after = normalized(m_sense * (extreme - m_trim1)); after > 0 && after < m_sweep)
            params.push_back(GetTMin() + after);
}

bool MbArc::IsClosed() const
{
    return (fullTurn - m_sweep) * std::max(m_radiusA, m_radiusB) <= Math::LengthEps;
}

MbCartPoint MbArc::PointOn(double t) const
{
    return m_centre + m_axisX * (m_radiusA * std::cos(t)) +
           m_axisX.Perpendicular() * (m_sense * m_radiusB * std::sin(t));
}

MbVector MbArc::FirstDer(double t) const
{
    return m_axisX.Perpendicular() * (m_sense * m_radiusB * std::cos(t)) - m_axisX * (m_radiusA * std::sin(t));
}

MbVector MbArc::SecondDer(double t) const
{
    return m_centre - PointOn(t);
}

double MbArc::CalculateLength(double t1, double t2) const
{
    return m_radiusA == m_radiusB ? m_radiusA * std::abs(t2 - t1) : MbCurve::CalculateLength(t1, t2);
}

bool MbArc::DistanceAlong(double& t, double length, int sense) const
{
    if (m_radiusA != m_radiusB)
        return MbCurve::DistanceAlong(t, length, sense);
    if (m_radiusA == 0)
        return false;
    t += (sense > 0 ? length : -length) / m_radiusA;
    return true;
}

double MbArc::PointProjection(const MbCartPoint& point, bool extended) const
{
    const double from = GetTMin(), to = GetTMax();
    const MbVector away = point - m_centre, local(away * m_axisX, away * m_axisX.Perpendicular());
    // Off the arc's end by less than by its start, or the other way round.
    const auto place = [&](double angle) {
        const double t = from + normalized(m_sense * angle - from);
        // On an arc from 0 to 90 degrees, a point at 300 becomes -60, so that clamping yields the
        // start and not the end.
        return t > to && !IsClosed() && from + fullTurn - t < t - to ? t - fullTurn : t;
    };
    if (m_radiusA == m_radiusB) {
        const double t = place(std::atan2(local.y, local.x));
        return extended || IsClosed() ? t : std::clamp(t, from, to);
    }
    std::vector<double> params;
    for (const double angle : nearestAngles(m_radiusA, m_radiusB, local))
        if (const double t = place(angle); extended || IsClosed() || (t >= from && t <= to))
            params.push_back(t);
    // The nearest point of a piece may be an end where the slope isn't 0; the ends also keep the
    // list from being empty.
    if (!extended)
        params.insert(params.end(), {from, to});
    return *std::min_element(params.begin(), params.end(), [&](double a, double b) {
        return PointOn(a).DistanceToPoint2(point) < PointOn(b).DistanceToPoint2(point);
    });
}

void MbArc::Inverse()
{
    // The old end must be read before the sense flips, since GetTrim2 depends on it.
    m_trim1 = normalized(GetTrim2());
    m_sense = -m_sense;
}

SPtr<MbCurve> MbArc::Trimmed(double t1, double t2, int sense) const
{
    const double way = sense > 0 ? t2 - t1 : t1 - t2;
    // Must come before sweepBetween, which would make a full turn of an empty piece. A way of 2 pi
    // passes and gives the whole ellipse.
    if (std::abs(way) * std::max(m_radiusA, m_radiusB) <= Math::LengthEps)
        return nullptr;
    SPtr<MbArc> result = Duplicate();
    result->m_trim1 = normalized(m_sense * t1);
    result->m_sense = sense > 0 ? m_sense : -m_sense;
    result->m_sweep = sweepBetween(t1, t2, sense);
    return result;
}

SPtr<MbCurve> MbArc::Offset(double distance) const
{
    if (m_radiusA != m_radiusB)
        return MbHermit::Parallel(*this, distance);
    // A positive distance lies to the left of the running direction: radius 5 and distance 2 give
    // 3 counter-clockwise and 7 clockwise.
    const double radius = m_radiusA - m_sense * distance;
    if (radius <= Math::LengthEps)
        return nullptr;
    SPtr<MbArc> result = Duplicate();
    result->m_radiusA = result->m_radiusB = radius;
    return result;
}
