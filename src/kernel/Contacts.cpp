/*
 * Finds where two plane curves meet, and also prolongs a curve or joins two into one. FindContacts
 * gives both curves to a Finder, which appends to the caller's list. Run first settles whether
 * they are parts of one curve, as this changes which ends count and which contacts are duplicates,
 * and then picks a method by the kinds of curve. The methods for crossings only propose points:
 * AddCrossing checks them against the real, bounded curves and works out the parameters, and Add
 * drops repeats.
 */
#include "kernel/Contacts.h"

#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"

#include <array>
#include <numbers>

// First the ends: an end of one curve that lies on the other is a contact. Then, unless the two curves are parts of one
// and the same line or circle, the places where they cross: exactly for lines and circles, by Newton's steps from the
// pieces that come near each other for all else.

namespace {

constexpr double fullTurn = 2 * std::numbers::pi;

class Finder
{
public:
    // The tolerance is raised to the rounding where a lies: at x = 6e9 that is 6e-6, so an eps of
    // 1e-7 would become 6e-6.
    Finder(const MbCurve& a, const MbCurve& b, double eps, MbContacts& contacts)
        : m_a(a),
          m_b(b),
          m_eps(std::max(eps, GetRounding(a.PointOn(0)))),
          m_contacts(contacts),
          m_first(contacts.size())
    {}

    // The order counts: AddEnds and Add read m_sameCurve, and MarkCommon works on the contacts
    // that AddEnds has left.
    void Run()
    {
        m_sameCurve = OnSameCurve();
        AddEnds();
        if (m_sameCurve)
            return MarkCommon();
        // LineArc may get the curves swapped, since it passes on points and AddCrossing finds t1
        // on a and t2 on b by itself. Two arcs of which one is an ellipse go to Numeric.
        if (m_a.IsStraight() && m_b.IsStraight())
            LineLine();
        else if (IsCircle(m_a) && IsCircle(m_b))
            CircleCircle();
        else if (m_a.IsStraight() && m_b.IsA() == pt_Arc)
            LineArc(m_a, static_cast<const MbArc&>(m_b));
        else if (m_b.IsStraight() && m_a.IsA() == pt_Arc)
            LineArc(m_b, static_cast<const MbArc&>(m_a));
        else
            Numeric();
    }

private:
    // In national coordinates, numbers of millimetres are more than 1e-7 apart. Some of them may lie between what is
    // computed in two ways.
    static double GetRounding(const MbCartPoint& p) { return 1e-15 * std::max(std::abs(p.x), std::abs(p.y)); }

    static bool AreNear(const MbCartPoint& a, const MbCartPoint& b, double eps)
    {
        return a.DistanceToPoint2(b) <= eps * eps;
    }

    static bool IsCircle(const MbCurve& curve)
    {
        return curve.IsA() == pt_Arc && static_cast<const MbArc&>(curve).IsCircle(0);
    }

    // Where the curves touch, they are within the tolerance of each other for a while: that is one contact.
    void Add(const MbCartPoint& p, double t1, double t2)
    {
        // The same contact found from either curve may differ by the tolerance on both sides,
        // hence twice the tolerance. On one common curve RunTogether is left out: it would drop
        // the far end of a shared stretch, which MarkCommon needs.
        for (size_t i = m_first; i < m_contacts.size(); ++i) {
            const MbContact& known = m_contacts[i];
            if (AreNear(known.p, p, 2 * m_eps) || (!m_sameCurve && RunTogether(known.t1, t1)))
                return;
        }
        m_contacts.push_back({p, t1, t2});
    }

    // Looks at one spot of a, halfway between the parameters. On a closed curve the short way may
    // pass the seam: for 0.1 and 6.2 on a circle the plain middle 3.15 is on the far side, and
    // half a period more gives 6.29, just past the seam.
    bool RunTogether(double from, double to) const
    {
        double middle = (from + to) / 2;
        if (const double period = m_a.GetPeriod(); period > 0 && std::abs(to - from) > period / 2)
            middle += period / 2;
        return m_b.IsPointOn(m_a.PointOn(middle), m_eps);
    }

    // A crossing of the prolonged curves counts where both curves have it.
    void AddCrossing(const MbCartPoint& p)
    {
        const double t1 = m_a.PointProjection(p), t2 = m_b.PointProjection(p);
        if (AreNear(m_a.PointOn(t1), p, m_eps) && AreNear(m_b.PointOn(t2), p, m_eps))
            Add(p, t1, t2);
    }

    void AddEnds()
    {
        const auto ends = [](const MbCurve& curve) -> std::array<double, 2> {
            return {curve.GetTMin(), curve.GetTMax()};
        };
        // The seam of a circle is no end, unless the other runs over it.
        if (m_a.IsA() != pt_Line && (m_sameCurve || !m_a.IsClosed()))
            for (const double t1 : ends(m_a)) {
                const MbCartPoint p = m_a.PointOn(t1);
                if (const double t2 = m_b.PointProjection(p); AreNear(m_b.PointOn(t2), p, m_eps))
                    Add(p, t1, t2);
            }
        // Both passes are needed, as an end of b may lie in the middle of a. Where ends of both
        // curves coincide, Add drops the second.
        if (m_b.IsA() != pt_Line && (m_sameCurve || !m_b.IsClosed()))
            for (const double t2 : ends(m_b)) {
                const MbCartPoint p = m_b.PointOn(t2);
                if (const double t1 = m_a.PointProjection(p); AreNear(m_a.PointOn(t1), p, m_eps))
                    Add(p, t1, t2);
            }
    }

    bool OnSameCurve() const
    {
        if (m_a.IsStraight() != m_b.IsStraight() || m_a.IsA() == pt_Hermit || m_b.IsA() == pt_Hermit)
            return false;
        if (m_a.IsStraight()) {
            // The longer curve gives the line, because a small error in a short one's direction
            // grows with distance: 0.001 off over a length of 1 is 1 off at 1000.
            const MbCurve &longer = Length(m_a) >= Length(m_b) ? m_a : m_b, &other = &longer == &m_a ? m_b : m_a;
            const MbLine line(longer.PointOn(0), longer.Tangent(0));
            // An unbounded line counts as the longest, so the other is one only if both are.
            // Having no ends to test, it is compared by a point and its direction.
            if (other.IsA() == pt_Line)
                return line.PointRelative(other.PointOn(0), m_eps) == 0 &&
                       line.GetDirection().Colinear(other.Tangent(0));
            return line.PointRelative(other.GetStartPoint(), m_eps) == 0 &&
                   line.PointRelative(other.GetEndPoint(), m_eps) == 0;
        }
        const auto &a = static_cast<const MbArc&>(m_a), &b = static_cast<const MbArc&>(m_b);
        if (!a.GetCentre().IsSame(b.GetCentre(), m_eps))
            return false;
        for (const double angle : {0.0, 1.0, 2.0}) // with the centre, three points fix an ellipse
            if (b.PointOn(b.PointProjection(a.PointOn(angle), true)).DistanceToPoint(a.PointOn(angle)) > m_eps)
                return false;
        return true;
    }

    static double Length(const MbCurve& curve)
    {
        return curve.IsA() == pt_Line ? MB_MAXDOUBLE : curve.GetMetricLength();
    }

    // Between neighbouring contacts the curves either run together or apart.
    void MarkCommon()
    {
        // Every end that lies on the other curve is already a contact, so nothing changes between
        // neighbours and one look at the middle is enough. On a closed curve the last pairs with
        // the first, one period on: contacts at 1 and 5 of a circle are tested at 3 and at (5 +
        // 7.28) / 2 = 6.14. A single contact is tested half a period away.
        const auto first = m_contacts.begin() + std::ptrdiff_t(m_first);
        std::sort(first, m_contacts.end(), [](const MbContact& a, const MbContact& b) { return a.t1 < b.t1; });
        const size_t count = m_contacts.size() - m_first;
        for (size_t i = 0; i < count; ++i) {
            MbContact &here = first[std::ptrdiff_t(i)], &next = first[std::ptrdiff_t((i + 1) % count)];
            double to = next.t1;
            if (i + 1 == count) {
                if (!m_a.IsClosed())
                    break;
                to += m_a.GetPeriod();
            }
            if (m_b.IsPointOn(m_a.PointOn((here.t1 + to) / 2), 2 * m_eps))
                here.common = next.common = true;
        }
    }

    void LineLine()
    {
        const MbCartPoint p = m_a.PointOn(0), q = m_b.PointOn(0);
        const MbVector u = m_a.Tangent(0), v = m_b.Tangent(0);
        const double cross = u | v;
        // Unbounded lines meet anywhere, so nearly parallel ones count as parallel.
        if (std::abs(cross) <= (m_a.IsA() == pt_Line || m_b.IsA() == pt_Line ? Math::AngleEps : 0))
            return;
        // From p + u * s = q + v * r, the product with v removes r. With p = (0, 0), u = (1, 0), q
        // = (3, -1) and v = (0, 1), s is 3 / 1 and the crossing (3, 0). For nearly parallel
        // segments it may be far off, where AddCrossing rejects it.
        AddCrossing(p + u * (((q - p) | v) / cross));
    }

    void CircleCircle()
    {
        const auto &a = static_cast<const MbArc&>(m_a), &b = static_cast<const MbArc&>(m_b);
        const double ra = a.GetRadius(), rb = b.GetRadius(), distance = a.GetCentre().DistanceToPoint(b.GetCentre());
        // Circles with one centre, too far apart, or one well inside the other have no crossing;
        // the first check also keeps the division by distance below from failing.
        if (distance == 0 || distance > ra + rb + m_eps || distance < std::abs(ra - rb) - m_eps)
            return;
        const MbDirection way(a.GetCentre(), b.GetCentre());
        // The foot of the common chord, measured from the centre of a. Radii 3 and 4 at distance 5
        // give 18 / 10 = 1.8 and a height of sqrt(9 - 3.24) = 2.4 to either side.
        const double along = (distance * distance + ra * ra - rb * rb) / (2 * distance);
        const double height2 = ra * ra - along * along;
        // Touching circles give one point on the line of centres. It lies away from b's centre
        // when a is the smaller one inside: radii 1 and 3 at distance 2 give along = -1.
        if (distance > ra + rb - m_eps || distance < std::abs(ra - rb) + m_eps || height2 <= 0)
            return AddCrossing(a.GetCentre() + way * std::copysign(ra, along));
        const MbCartPoint foot = a.GetCentre() + way * along;
        AddCrossing(foot + way.Perpendicular() * std::sqrt(height2));
        AddCrossing(foot - way.Perpendicular() * std::sqrt(height2));
    }

    // In coordinates that make the ellipse a circle of radius 1.
    void LineArc(const MbCurve& line, const MbArc& arc)
    {
        const MbVector x = arc.GetPlacement().GetAxisX(), y = arc.GetPlacement().GetAxisY();
        const double ra = arc.GetRadiusA(), rb = arc.GetRadiusB();
        if (ra <= 0 || rb <= 0)
            return Numeric();
        const MbVector from = line.PointOn(0) - arc.GetCentre(), along = line.Tangent(0);
        // Scaling keeps the line's parameter, so what is found here is used on the real line
        // below. For radii 2 and 1 and the line y = 0.6 from x = 0 with direction (1, 0), v is
        // (0.5, 0), the distance 0.6 and half 0.8 / 0.5 = 1.6, so the crossings are at x = -1.6
        // and 1.6.
        const MbVector p(from * x / ra, from * y / rb), v(along * x / ra, along * y / rb);
        const double speed = v.Length();
        if (speed == 0)
            return;
        const double middle = -(p * v) / (speed * speed), distance = std::abs(p | v) / speed;
        // The line is this much of the radius there nearer than the tangent beside it.
        const double touch = m_eps / std::min(ra, rb);
        if (distance > 1 + touch)
            return;
        // Within the tolerance of touching, both crossings become one; this also keeps the root
        // from a negative number when the distance is slightly above 1.
        const double half = distance > 1 - touch ? 0 : std::sqrt(1 - distance * distance) / speed;
        AddCrossing(line.PointOn(0) + along * (middle - half));
        if (half > 0)
            AddCrossing(line.PointOn(0) + along * (middle + half));
    }

    // A range of parameters with a box around the curve there, used to choose the starts for
    // Newton.
    struct Piece
    {
        double from, to;
        MbRect rect;
    };

    static std::vector<Piece> Pieces(const MbCurve& curve)
    {
        if (curve.IsStraight()) {
            MbRect rect;
            curve.AddYourGabaritTo(rect);
            return {{curve.GetTMin(), curve.GetTMax(), rect}};
        }
        constexpr int count = 64;
        std::vector<Piece> pieces;
        const double from = curve.GetTMin(), step = (curve.GetTMax() - from) / count;
        MbCartPoint a = curve.GetStartPoint();
        for (int i = 0; i < count; ++i) {
            const double t = from + i * step;
            const MbCartPoint b = curve.PointOn(t + step);
            Piece piece{t, t + step, {}};
            piece.rect |= a;
            piece.rect |= b;
            // On a full circle a piece turns by 0.098, and the arc rises about 0.012 of the chord
            // above it, far below the 0.125 added here.
            piece.rect.Enlarge(a.DistanceToPoint(b) / 8); // the arc leaves its chord by less
            pieces.push_back(piece);
            a = b;
        }
        return pieces;
    }

    void Numeric()
    {
        const bool endless = m_a.IsA() == pt_Line || m_b.IsA() == pt_Line;
        // These pointers own the segments that a and b refer to, so they must live until the loops
        // end. The contacts still get parameters of the original lines, because AddCrossing
        // projects on m_a and m_b.
        const SPtr<MbCurve> boundedA = endless ? Bounded(m_a, m_b) : nullptr,
                            boundedB = endless ? Bounded(m_b, m_a) : nullptr;
        const MbCurve &a = boundedA ? *boundedA : m_a, &b = boundedB ? *boundedB : m_b;
        const std::vector<Piece> other = Pieces(b);
        // Several pairs of pieces may lead to the same crossing, which Add then keeps once.
        for (const Piece& pa : Pieces(a))
            for (const Piece& pb : other)
                if (pa.rect.IsIntersect(pb.rect, m_eps))
                    Newton(a, pa, b, pb);
    }

    // An unbounded line as the piece of it that can meet the other curve.
    SPtr<MbCurve> Bounded(const MbCurve& line, const MbCurve& other) const
    {
        if (line.IsA() != pt_Line)
            return nullptr;
        const MbRect rect = other.GetGabarit();
        // No point of the other curve is farther from the box's centre than half the diagonal, and
        // projecting on the line doesn't lengthen that. A diagonal of 10 needs 5 either way and
        // gets 11; the 1 keeps the segment from shrinking to a point. The parameter of the line
        // has to be a length for this.
        const double middle = line.PointProjection(rect.GetCenter()), half = rect.GetDiagonal() + 1;
        return new MbLineSegment(line.PointOn(middle - half), line.PointOn(middle + half));
    }

    void Newton(const MbCurve& a, const Piece& pa, const MbCurve& b, const Piece& pb)
    {
        double t1 = (pa.from + pa.to) / 2, t2 = (pb.from + pb.to) / 2;
        // A straight curve is one long piece whose middle may be far from the crossing, so it
        // starts opposite the other curve's point instead.
        if (a.IsStraight())
            t1 = a.PointProjection(b.PointOn(t2));
        if (b.IsStraight())
            t2 = b.PointProjection(a.PointOn(t1));
        for (int i = 0; i < 30; ++i) {
            const MbVector gap = b.PointOn(t2) - a.PointOn(t1), u = a.FirstDer(t1), v = b.FirstDer(t2);
            if (gap.Length() <= m_eps * 1e-3)
                break;
            const double cross = u | v;
            // Along parallel tangents the step would grow without bound. Stopping here still
            // leaves the current pair to the check after the loop, so a touch can be found.
            if (std::abs(cross) < 1e-12 * u.Length() * v.Length())
                break;
            // Both steps use the gap from before either moved. With u = (1, 0), v = (0, 1) and gap
            // (2, -3), t1 grows by 2 and t2 by 3, which closes it. The limits are those of the
            // whole curve, so a search may leave its piece.
            t1 = std::clamp(t1 + (gap | v) / cross, a.GetTMin(), a.GetTMax());
            t2 = std::clamp(t2 + (gap | u) / cross, b.GetTMin(), b.GetTMax());
        }
        if (a.PointOn(t1).DistanceToPoint(b.PointOn(t2)) <= m_eps)
            AddCrossing(a.PointOn(t1));
    }

    const MbCurve& m_a;
    const MbCurve& m_b;
    const double m_eps;
    MbContacts& m_contacts;
    // Contacts before this index were in the list already; they are neither compared nor sorted.
    const size_t m_first;
    bool m_sameCurve = false;
};

} // namespace

void FindContacts(const MbCurve& a, const MbCurve& b, double eps, MbContacts& contacts)
{
    Finder(a, b, eps, contacts).Run();
}

// A segment becomes an unbounded line and an arc a full turn; near matters only for a contour,
// which is prolonged from its end segment on that side. Other curves, segments without length and
// empty contours come back as copies.
SPtr<MbCurve> Prolonged(const MbCurve& curve, const MbCartPoint& near)
{
    switch (curve.IsA()) {
    case pt_LineSegment:
        if (curve.IsDegenerate())
            break;
        return new MbLine(curve.GetStartPoint(), curve.GetEndPoint());
    case pt_Arc: {
        // The full turn starts where the arc does and keeps its sense: from 1 with sense -1 it
        // runs to 1 - 6.28 = -5.28.
        const auto& arc = static_cast<const MbArc&>(curve);
        return new MbArc(arc.GetRadiusA(), arc.GetRadiusB(), arc.GetPlacement(), arc.GetTrim1(),
                         arc.GetTrim1() + arc.GetSense() * fullTurn, arc.GetSense());
    }
    case pt_Contour: {
        const auto& segments = static_cast<const MbContour&>(curve).GetSegments();
        if (segments.empty())
            break;
        const bool atStart = curve.GetStartPoint().DistanceToPoint2(near) < curve.GetEndPoint().DistanceToPoint2(near);
        return Prolonged(atStart ? *segments.front() : *segments.back(), near);
    }
    default:
        break;
    }
    return curve.Duplicate();
}

// Gives one curve in place of a followed by b, or null where they don't continue each other. The
// order matters: only the end of a is compared with the start of b.
SPtr<MbCurve> Joined(const MbCurve& a, const MbCurve& b, double eps)
{
    if (a.IsA() != b.IsA() || !a.GetEndPoint().IsSame(b.GetStartPoint(), eps))
        return nullptr;
    SPtr<MbCurve> result;
    if (a.IsA() == pt_LineSegment) {
        const MbLine whole(a.GetStartPoint(), b.GetEndPoint());
        // The directions must agree too: 0 to 10 followed by 10 to 4 lies on one line, but a
        // segment from 0 to 4 would lose the part beyond.
        if (whole.PointRelative(a.GetEndPoint(), eps) == 0 && a.FirstDer(0) * b.FirstDer(0) > 0)
            result = new MbLineSegment(a.GetStartPoint(), b.GetEndPoint());
    } else if (a.IsA() == pt_Arc) {
        // The rest is what both sweeps leave of a full turn: 4 and 2 leave 0.28, which gives a
        // longer arc, while 4 and 3 overlap by 0.72 and give null.
        const double end = a.GetTMax(), sweep = b.GetTMax() - b.GetTMin(),
                     rest = fullTurn - (end - a.GetTMin()) - sweep;
        // Walking on past the end of a must meet b at the same parameters, which rules out another
        // radius, centre or sense.
        for (const double part : {0.3, 0.6, 1.0})
            if (!a.PointOn(end + part * sweep).IsSame(b.PointOn(b.GetTMin() + part * sweep), eps))
                return nullptr;
        // The gap is compared as a length, not an angle, so a large arc closes only when its ends
        // really meet.
        if (std::abs(rest) * a.GetRadius() <= eps)
            result = Prolonged(a, a.GetStartPoint());
        else if (rest > 0)
            result = a.Trimmed(a.GetTMin(), end + sweep);
    }
    if (result)
        result->SetCurveName(a.GetCurveName());
    return result;
}
