/*
 * Keeps a curve as a row of knots, each with a parameter, a point and a tangent, and works out the
 * cubic between two neighbours on demand. Create, Follow and Trimmed fill the row; its parameters
 * must grow strictly, since Find searches them by halving and divides by the gap. Points and
 * derivatives go through CorrectParameter and Find. Whether the curve is closed is read from its
 * end points, and this decides what happens beyond the ends and which way a trim runs.
 */
#include "kernel/Hermit.h"

#include "kernel/Numeric.h"

SPtr<MbHermit> MbHermit::Create(std::vector<double> params, std::vector<MbCartPoint> points,
                                std::vector<MbVector> tangents, bool closed)
{
    // The first point needn't be repeated if params has one value more, for the way back to it: 3
    // points with parameters 0, 1, 2, 3 get a fourth knot with the point and tangent of the first.
    if (closed && !points.empty() && !(points.front() == points.back()) && params.size() == points.size() + 1) {
        points.push_back(points.front());
        tangents.push_back(tangents.front());
    }
    if (params.size() < 2 || params.size() != points.size() || params.size() != tangents.size())
        return nullptr;
    SPtr<MbHermit> result = new MbHermit;
    for (size_t i = 0; i < params.size(); ++i) {
        // Negated so that NaN is refused along with equal and falling parameters.
        if (i > 0 && !(params[i] > params[i - 1]))
            return nullptr;
        result->m_knots.push_back({params[i], points[i], tangents[i]});
    }
    return result;
}

SPtr<MbHermit> MbHermit::Follow(const std::function<Sample(double)>& at, double t1, double t2)
{
    SPtr<MbHermit> result = new MbHermit;
    for (int pieces = 8;; pieces *= 2) {
        result->m_knots.clear();
        for (int i = 0; i <= pieces; ++i) {
            // The last knot takes t2 itself, as the computed value could be off by rounding.
            const double t = i == pieces ? t2 : t1 + (t2 - t1) * i / pieces;
            const Sample sample = at(t);
            result->m_knots.push_back({t, sample.point, sample.tangent});
        }
        double worst = 0;
        for (int i = 0; i < pieces; ++i)
            for (const double part : numeric::probes) {
                const double t = std::lerp(result->m_knots[i].t, result->m_knots[i + 1].t, part);
                worst = std::max(worst, result->PointOn(t).DistanceToPoint(at(t).point));
            }
        // The pieces double until the probes between the knots are near enough. With 1024 the
        // result is returned whatever its deviation.
        if (worst <= 1e-3 || pieces >= 1024)
            return result;
    }
}

SPtr<MbHermit> MbHermit::Parallel(const MbCurve& curve, double distance)
{
    bool turnsBack = false;
    const auto at = [&](double t) {
        // The parallel's derivative is the source's times this factor: in a left turn of radius
        // 10, a distance of 4 gives 1 - 4 * 0.1 = 0.6, hence radius 6. At 0 or below the parallel
        // stops or runs backwards.
        const double shrink = 1 - distance * curve.Curvature(t);
        turnsBack |= shrink <= 0;
        return Sample{curve.PointOn(t) + curve.Normal(t) * distance, curve.FirstDer(t) * shrink};
    };
    SPtr<MbHermit> result = Follow(at, curve.GetTMin(), curve.GetTMax());
    if (turnsBack)
        return nullptr;
    result->SetCurveName(curve.GetCurveName());
    return result;
}

// The cubic between two knots, written with its values and derivatives at s = 0 and s = 1.
struct MbHermit::Place
{
    const Knot& a;
    const Knot& b;
    double s;

    double Span() const { return b.t - a.t; }
};

MbHermit::Place MbHermit::Find(double t) const
{
    // The first and last knots are left out of the search, so there is a knot on either side even
    // for a parameter at or beyond an end. With knots at 0, 1 and 3, t = 1 gives the piece from 1
    // to 3 with s = 0, and t = 3 the same piece with s = 1.
    auto after = std::upper_bound(m_knots.begin() + 1, m_knots.end() - 1, t,
                                  [](double value, const Knot& knot) { return value < knot.t; });
    const Knot &a = *(after - 1), &b = *after;
    return {a, b, (t - a.t) / (b.t - a.t)};
}

MbCartPoint MbHermit::PointOn(double t) const
{
    const double inside = CorrectParameter(t);
    const auto [a, b, s] = Find(inside);
    const double r = 1 - s, span = b.t - a.t;
    // Tangents are per unit of t, not of s, hence the factor span. Halfway, this is the middle of
    // both points plus (a.tangent - b.tangent) * span / 8.
    const MbCartPoint p =
        a.point + (b.point - a.point) * (s * s * (3 - 2 * s)) + (a.tangent * r - b.tangent * s) * (s * r * span);
    // An open curve goes on straight along its end tangent; inside the range the added term is
    // zero.
    return IsClosed() ? p : p + FirstDer(inside) * (t - inside);
}

MbVector MbHermit::FirstDer(double t) const
{
    const auto [a, b, s] = Find(CorrectParameter(t));
    const double r = 1 - s;
    return (b.point - a.point) * (6 * s * r / (b.t - a.t)) + a.tangent * (r * (1 - 3 * s)) +
           b.tangent * (s * (3 * s - 2));
}

MbVector MbHermit::SecondDer(double t) const
{
    const double inside = CorrectParameter(t);
    // The straight prolongation doesn't bend.
    if (inside != t && !IsClosed())
        return {};
    const auto [a, b, s] = Find(inside);
    const double span = b.t - a.t;
    return ((b.point - a.point) * (6 - 12 * s) / span + a.tangent * (6 * s - 4) + b.tangent * (6 * s - 2)) / span;
}

// The speed is smooth only between the knots.
double MbHermit::CalculateLength(double t1, double t2) const
{
    if (t2 < t1)
        std::swap(t1, t2);
    double length = 0, from = t1;
    for (const Knot& knot : m_knots)
        if (knot.t > from && knot.t < t2) {
            // The base class is named because a plain call would come back to this override.
            length += MbCurve::CalculateLength(from, knot.t);
            from = knot.t;
        }
    return length + MbCurve::CalculateLength(from, t2);
}

bool MbHermit::IsClosed() const
{
    return m_knots.front().point == m_knots.back().point;
}

void MbHermit::Transform(const MbMatrix& matrix)
{
    for (Knot& knot : m_knots) {
        knot.point.Transform(matrix);
        knot.tangent.Transform(matrix);
    }
}

bool MbHermit::IsSame(const MbPlaneItem& other, double accuracy) const
{
    if (other.IsA() != pt_Hermit)
        return false;
    const auto& hermit = static_cast<const MbHermit&>(other);
    // Parameters aren't compared, but the number and order of knots count, so a reversed curve
    // differs.
    return std::equal(m_knots.begin(), m_knots.end(), hermit.m_knots.begin(), hermit.m_knots.end(),
                      [&](const Knot& a, const Knot& b) {
                          return a.point.IsSame(b.point, accuracy) && (a.tangent - b.tangent).MaxFactor() <= accuracy;
                      });
}

void MbHermit::FindExtrema(const MbVector& direction, std::vector<double>& params) const
{
    for (size_t i = 0; i + 1 < m_knots.size(); ++i) {
        // The derivative along the direction is a s^2 + b s + c.
        const double span = m_knots[i + 1].t - m_knots[i].t;
        const double way = (m_knots[i + 1].point - m_knots[i].point) * direction / span;
        const double m0 = m_knots[i].tangent * direction, m1 = m_knots[i + 1].tangent * direction;
        const double a = 3 * (m0 + m1 - 2 * way), b = 6 * way - 4 * m0 - 2 * m1, c = m0;
        const double root = b * b - 4 * a * c;
        if (root < 0)
            continue;
        // This form of the solution avoids subtracting nearly equal numbers, and it still works
        // when a is 0. With m0 = 1, m1 = -1 and way = 0, a = 0, b = -2 and c = 1 give q = 2, and c
        // / q = 0.5 is the top of the arch. A root that doesn't exist becomes -1 and drops out
        // below.
        const double q = -(b + std::copysign(std::sqrt(root), b)) / 2;
        for (const double s : {a != 0 ? q / a : -1, q != 0 ? c / q : -1})
            if (s >= 0 && s <= 1)
                params.push_back(m_knots[i].t + s * span);
    }
}

double MbHermit::PointProjection(const MbCartPoint& point, bool extended) const
{
    double t = numeric::NearestParameter(*this, GetTMin(), GetTMax(), point, 16 * int(m_knots.size()));
    if (!extended || IsClosed())
        return t;
    for (const double end : {GetTMin(), GetTMax()}) {
        const MbVector along = FirstDer(end);
        // The way past the end, in units of the parameter: with a tangent of length 2, a point 3
        // ahead lies at 3 * 2 / 4 = 1.5. A tangent of zero gives 0, which adds no candidate.
        const double beyond = along.Length2() > 0 ? (point - PointOn(end)) * along / along.Length2() : 0;
        if ((end == GetTMin() ? beyond < 0 : beyond > 0) &&
            PointOn(end + beyond).DistanceToPoint2(point) < PointOn(t).DistanceToPoint2(point))
            t = end + beyond;
    }
    return t;
}

void MbHermit::Inverse()
{
    // Mirrors the parameters within their range, so that they grow again after the reversal: in a
    // range from 2 to 5, 3 becomes 4.
    const double sum = GetTMin() + GetTMax();
    std::reverse(m_knots.begin(), m_knots.end());
    for (Knot& knot : m_knots)
        knot = {sum - knot.t, knot.point, -knot.tangent};
}

SPtr<MbCurve> MbHermit::Trimmed(double t1, double t2, int sense) const
{
    // A backward piece is cut forwards and then reversed. On a closed curve the sense decides, as
    // t2 < t1 may also mean a way across the seam.
    if (IsClosed() ? sense < 0 : t2 < t1) {
        SPtr<MbCurve> result = Trimmed(t2, t1, 1);
        if (result)
            result->Inverse();
        return result;
    }
    const double period = GetPeriod();
    while (period > 0 && t2 < t1)
        t2 += period;
    // Equal parameters end here too, so on a closed curve they give null and not a full turn.
    if (CalculateLength(t1, t2) <= Math::LengthEps)
        return nullptr;
    SPtr<MbHermit> result = new MbHermit;
    result->SetCurveName(GetCurveName());
    // Part of a cubic is fixed by the points and tangents at its own ends, so the piece lies on
    // the source and keeps its parameters.
    const auto add = [&](double t) { result->m_knots.push_back({t, PointOn(t), FirstDer(t)}); };
    add(t1);
    for (double turn = 0; turn <= period; turn += std::max(period, 1.0))
        for (const Knot& knot : m_knots)
            if (knot.t + turn > result->m_knots.back().t && knot.t + turn < t2)
                add(knot.t + turn);
    add(t2);
    return result;
}
