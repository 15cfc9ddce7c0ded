/*
 * Keeps a chain of plane curves and answers for it as for a single curve. Questions about a
 * parameter, a length or a projection go to a CurveChain built on the spot from the segments and
 * IsClosed, area and weight centre come from going round the boundary, and self-intersection from
 * comparing segments in pairs. Changes act on the segments themselves, so whoever shares them sees
 * a Transform or an Inverse too; the copy constructor duplicates them instead. The order of the
 * segments is the direction of the chain, but the constructors, SegmentsAdd and InsertSegment
 * don't check that the ends meet.
 */
#include "kernel/Contour.h"

#include "kernel/Arc.h"
#include "kernel/Contacts.h"
#include "kernel/CurveChain.h"
#include "kernel/Line.h"
#include "kernel/Numeric.h"

namespace {

// Ends that are this near count as joined. Contours come from files and from sketches whose corners were rounded.
constexpr double jointEps = 0.0005;

} // namespace

// A null curve leaves the contour empty, as SegmentsAdd passes over it.
MbContour::MbContour(SPtr<MbCurve> curve, bool same)
{
    SegmentsAdd(same || !curve ? std::move(curve) : curve->Duplicate());
}

// Takes the list as it is: contours in it stay nested, unlike those that go through InsertSegment,
// and no entry may be null.
MbContour::MbContour(std::vector<SPtr<MbCurve>> segments) : m_segments(std::move(segments)) {}

MbContour::MbContour(const MbContour& other) : MbCurve(other)
{
    m_segments.reserve(other.m_segments.size());
    for (const auto& segment : other.m_segments)
        m_segments.push_back(segment->Duplicate());
}

SPtr<MbContour> MbContour::Polyline(std::span<const MbCartPoint> points, bool closed)
{
    SPtr<MbContour> result = new MbContour;
    if (points.empty())
        return result;
    result->m_segments.reserve(points.size());
    // The last point that was kept, not the last one given, so a run of equal points yields no
    // segment without length. The points A, B, B, A give A-B and B-A, and closing adds nothing
    // more because the chain is already back at A.
    MbCartPoint last = points.front();
    const auto lineTo = [&](const MbCartPoint& p) {
        if (p == last)
            return;
        result->m_segments.push_back(new MbLineSegment(last, p));
        last = p;
    };
    std::for_each(points.begin() + 1, points.end(), lineTo);
    if (closed)
        lineTo(points.front());
    return result;
}

CurveChain<MbCurve> MbContour::Chain() const
{
    return {m_segments, IsClosed()};
}

std::pair<size_t, double> MbContour::FindSegment(double t) const
{
    return Chain().Find(t);
}

double MbContour::GetContourParameter(size_t index, double segmentParameter) const
{
    return Chain().Parameter(index, segmentParameter);
}

bool MbContour::AddSegment(SPtr<MbCurve> curve)
{
    // The test for an empty contour has to come before GetEndPoint, so that the first curve is
    // accepted wherever it begins.
    if (!curve || (!m_segments.empty() && !GetEndPoint().IsSame(curve->GetStartPoint(), jointEps)))
        return false;
    SegmentsAdd(std::move(curve));
    return true;
}

void MbContour::SegmentsAdd(SPtr<MbCurve> curve)
{
    if (curve)
        InsertSegment(m_segments.size(), std::move(curve));
}

// Tries the end of the chain before its start, so a curve that fits both and closes the contour is
// appended. Turning round is done on the given curve itself, which its other holders will notice.
bool MbContour::AddCurveWithRuledCheck(SPtr<MbCurve> curve, double eps)
{
    if (!curve)
        return false;
    for (const auto& segment : m_segments)
        if (segment->IsSame(*curve, eps))
            return true;
    if (m_segments.empty() || GetEndPoint().IsSame(curve->GetStartPoint(), eps)) {
        SegmentsAdd(std::move(curve));
    } else if (GetEndPoint().IsSame(curve->GetEndPoint(), eps)) {
        curve->Inverse();
        SegmentsAdd(std::move(curve));
    } else if (GetStartPoint().IsSame(curve->GetEndPoint(), eps)) {
        // The curve already runs towards the start of the chain, so it goes in front without being
        // turned.
        InsertSegment(0, std::move(curve));
    } else if (GetStartPoint().IsSame(curve->GetStartPoint(), eps)) {
        curve->Inverse();
        InsertSegment(0, std::move(curve));
    } else {
        return false;
    }
    return true;
}

// The curve must not be null, and the index may be at most the number of segments, which appends.
void MbContour::InsertSegment(size_t index, SPtr<MbCurve> curve)
{
    const auto place = m_segments.begin() + std::ptrdiff_t(index);
    if (curve->IsA() != pt_Contour) {
        m_segments.insert(place, std::move(curve));
        return;
    }
    // A copy of the list, because the curve may be this very contour, and a vector can't insert a
    // range of its own elements.
    const std::vector<SPtr<MbCurve>> others = static_cast<const MbContour&>(*curve).m_segments;
    m_segments.insert(place, others.begin(), others.end());
}

void MbContour::DeleteSegment(size_t index)
{
    m_segments.erase(m_segments.begin() + std::ptrdiff_t(index));
}

void MbContour::CloseByLineSeg()
{
    // IsClosed allows a gap of 0.0005, so a smaller one gets no segment here; RemoveGaps can deal
    // with it.
    if (!m_segments.empty() && !IsClosed())
        m_segments.push_back(new MbLineSegment(GetEndPoint(), GetStartPoint()));
}

// Moves an end to where the neighbour ends. Straight pieces can do that without further changes; between two curved
// ones a short straight piece closes the gap.
void MbContour::RemoveGaps(double largest, bool closed)
{
    for (size_t i = 0; i < m_segments.size(); ++i) {
        const bool last = i + 1 == m_segments.size();
        if (last && !closed)
            return;
        const size_t next = last ? 0 : i + 1;
        // Held by pointers of their own, since replace and InsertSegment below change the list.
        const SPtr<MbCurve> before = m_segments[i], after = m_segments[next];
        const MbCartPoint from = before->GetEndPoint(), to = after->GetStartPoint();
        const double gap = from.DistanceToPoint(to);
        if (gap == 0 || gap > largest)
            continue;
        // Puts a new segment in the place of the old one instead of moving it, so others who share
        // the old one keep it unchanged. The name has to be carried over by hand.
        const auto replace = [&](size_t index, const MbCartPoint& p1, const MbCartPoint& p2) {
            const std::uint32_t name = m_segments[index]->GetCurveName();
            m_segments[index] = new MbLineSegment(p1, p2);
            m_segments[index]->SetCurveName(name);
        };
        // The order of choice matters: the end of a straight piece is moved first, then the start
        // of a straight follower. A gap between two curved ones of no more than LengthEps is left
        // alone.
        if (before->IsA() == pt_LineSegment)
            replace(i, before->GetStartPoint(), to);
        else if (after->IsA() == pt_LineSegment)
            replace(next, from, after->GetEndPoint());
        else if (gap > Math::LengthEps)
            InsertSegment(++i, new MbLineSegment(from, to));
    }
}

std::vector<std::uint32_t> MbContour::GetSegmentsNames() const
{
    std::vector<std::uint32_t> names;
    names.reserve(m_segments.size());
    for (const auto& segment : m_segments)
        names.push_back(segment->GetCurveName());
    return names;
}

void MbContour::SetSegmentsNames(std::span<const std::uint32_t> names)
{
    // Surplus names are ignored, and segments beyond the last name keep theirs.
    for (size_t i = 0; i < std::min(names.size(), m_segments.size()); ++i)
        m_segments[i]->SetCurveName(names[i]);
}

bool MbContour::IsClosed() const
{
    // A single segment judges for itself; comparing its ends here would make any piece shorter
    // than 0.0005 closed.
    if (m_segments.size() == 1)
        return m_segments.front()->IsClosed();
    return !m_segments.empty() &&
           m_segments.front()->GetStartPoint().IsSame(m_segments.back()->GetEndPoint(), jointEps);
}

bool MbContour::IsClosedContinuousC0(double eps) const
{
    for (size_t i = 1; i < m_segments.size(); ++i)
        if (!m_segments[i - 1]->GetEndPoint().IsSame(m_segments[i]->GetStartPoint(), eps))
            return false;
    // An open contour without gaps passes as well. For a closed one the last joint is measured
    // again, as IsClosed has accepted it with 0.0005 and eps may be stricter.
    return !IsClosed() || GetStartPoint().IsSame(m_segments.back()->GetEndPoint(), eps);
}

bool MbContour::IsAnyCurvilinear() const
{
    return std::any_of(m_segments.begin(), m_segments.end(),
                       [](const auto& segment) { return !segment->IsStraight(); });
}

bool MbContour::IsStraight() const
{
    if (m_segments.empty() || IsAnyCurvilinear())
        return false;
    // One line through the start, in the direction of the first segment, serves for all. Each end
    // has to lie on it, and no segment may run backwards; a tangent of zero gives the product 0
    // and passes.
    const MbLine line(GetStartPoint(), m_segments.front()->GetLimitTangent(1));
    return std::all_of(m_segments.begin(), m_segments.end(), [&](const auto& segment) {
        const MbCartPoint end = segment->GetEndPoint();
        return line.PointRelative(end) == 0 && segment->GetLimitTangent(1) * line.GetDirection() >= 0;
    });
}

namespace {

// Area and its first moments about a point, by going round the boundary.
struct Moments
{
    double area = 0;
    MbVector first;

    void AddTriangle(const MbVector& a, const MbVector& b) // with the point itself as third corner
    {
        // The cross product, twice the signed area. The centroid lies at (a + b) / 3, so the
        // moment is that times twice / 2. For a = (1, 0) and b = (0, 1) the area is 0.5 and the
        // moment (1/6, 1/6).
        const double twice = a | b;
        area += twice / 2;
        first += (a + b) * (twice / 6);
    }

    void AddBulge(const MbArc& arc, const MbCartPoint& origin) // between the arc and its chord
    {
        // Works on the unit circle and stretches the result by both radii, which covers ellipses
        // too; the sense makes a clockwise arc count negative. A half circle of radius 1 has part
        // = pi / 2 and a moment of 2/3 towards its crown, so its centroid is 0.424 from the
        // centre. For a full circle the sine is 0 and the chord has no length, which leaves pi.
        const double sweep = arc.GetAngle(), sine = std::sin(sweep / 2);
        const double scale = arc.GetSense() * arc.GetRadiusA() * arc.GetRadiusB();
        const double part = (sweep - std::sin(sweep)) / 2;
        const MbVector crown = arc.PointOn(arc.GetTMid()) - arc.GetCentre();
        area += scale * part;
        first += ((arc.GetCentre() - origin) * part + crown * (sine * sine * sine * 2 / 3)) * scale;
    }
};

Moments momentsAbout(const MbCartPoint& origin, const std::vector<SPtr<MbCurve>>& segments)
{
    Moments sum;
    for (const auto& segment : segments) {
        // Straight pieces and arcs have exact formulas. An arc is the triangle over its chord plus
        // the bulge beyond it.
        if (segment->IsStraight() || segment->IsA() == pt_Arc) {
            sum.AddTriangle(segment->GetStartPoint() - origin, segment->GetEndPoint() - origin);
            if (segment->IsA() == pt_Arc)
                sum.AddBulge(static_cast<const MbArc&>(*segment), origin);
            continue;
        }
        // Other curves are integrated by Green's theorem: the cross product of position and
        // derivative, weighted by 1/2 for the area and by x/3 and y/3 for the moments.
        const auto integrate = [&](auto weight) {
            const auto f = [&](double t) {
                const MbVector p = segment->PointOn(t) - origin;
                return (p | segment->FirstDer(t)) * weight(p);
            };
            return numeric::Integrate(f, segment->GetTMin(), segment->GetTMax());
        };
        sum.area += integrate([](const MbVector&) { return 0.5; });
        sum.first += MbVector(integrate([](const MbVector& p) { return p.x / 3; }),
                              integrate([](const MbVector& p) { return p.y / 3; }));
    }
    // Closes an open chain by a straight line. With the start of the chain as origin, as both
    // callers have it, this triangle is zero; any other origin needs it.
    if (!segments.empty())
        sum.AddTriangle(segments.back()->GetEndPoint() - origin, segments.front()->GetStartPoint() - origin);
    return sum;
}

} // namespace

double MbContour::GetArea() const
{
    return momentsAbout(GetStartPoint(), m_segments).area;
}

int MbContour::GetSense() const
{
    const double area = GetArea();
    // The limit grows with the length, so it acts as a width: a strip of length L and width w has
    // the area w * L and a boundary of about 2 * L, and counts as having no area up to w = 2 *
    // LengthEps.
    return std::abs(area) <= Math::LengthEps * GetMetricLength() ? 0 : area > 0 ? 1 : -1;
}

MbCartPoint MbContour::GetWeightCentre() const
{
    const MbCartPoint start = GetStartPoint();
    const Moments moments = momentsAbout(start, m_segments);
    // The moments are relative to the start, which is therefore added again. Area and moment
    // change sign together, so the direction of the contour doesn't matter.
    return moments.area != 0 ? start + moments.first / moments.area : GetMiddlePoint();
}

void MbContour::Transform(const MbMatrix& matrix)
{
    for (const auto& segment : m_segments)
        segment->Transform(matrix);
}

bool MbContour::IsSame(const MbPlaneItem& other, double accuracy) const
{
    if (other.IsA() != pt_Contour)
        return false;
    const auto& segments = static_cast<const MbContour&>(other).m_segments;
    // Compares in order, so the same outline begun at another segment or run the other way is
    // different. Unequal counts are different too.
    return std::equal(m_segments.begin(), m_segments.end(), segments.begin(), segments.end(),
                      [&](const auto& a, const auto& b) { return a->IsSame(*b, accuracy); });
}

void MbContour::AddYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const
{
    for (const auto& segment : m_segments)
        segment->AddYourGabaritMtr(rect, matrix);
}

MbCartPoint MbContour::PointOn(double t) const
{
    return Chain().PointOn(t);
}
MbVector MbContour::FirstDer(double t) const
{
    return Chain().FirstDer(t);
}
MbVector MbContour::SecondDer(double t) const
{
    return Chain().SecondDer(t);
}

double MbContour::CalculateLength(double t1, double t2) const
{
    return std::abs(Chain().LengthTo(t2) - Chain().LengthTo(t1));
}

bool MbContour::DistanceAlong(double& t, double length, int sense) const
{
    // The direction travels on as the sign of the length; a sense of 0 goes backwards like a
    // negative one.
    return Chain().DistanceAlong(t, sense > 0 ? length : -length);
}

double MbContour::PointProjection(const MbCartPoint& point, bool extended) const
{
    const auto project = [&](const MbCurve& segment, bool prolonged) {
        return segment.PointProjection(point, prolonged);
    };
    return Chain().Nearest(point, extended, project);
}

void MbContour::Inverse()
{
    // Both steps are needed: A-B, B-C becomes B-C, A-B by the reversal and C-B, B-A once each
    // segment is turned.
    std::reverse(m_segments.begin(), m_segments.end());
    for (const auto& segment : m_segments)
        segment->Inverse();
}

SPtr<MbCurve> MbContour::Trimmed(double t1, double t2, int sense) const
{
    std::vector<SPtr<MbCurve>> pieces = Chain().Trimmed(t1, t2, sense);
    // A single piece is returned as it is, not wrapped in a contour, so callers can't count on
    // getting one. Null means that nothing is left.
    if (pieces.size() <= 1)
        return pieces.empty() ? nullptr : pieces.front();
    SPtr<MbCurve> result = new MbContour(std::move(pieces));
    result->SetCurveName(GetCurveName());
    return result;
}

// Straight pieces that follow each other have no more than their joint in common, unless the angle is sharp.
static bool meetOnlyInJoint(const MbCurve& a, const MbCurve& b, double eps)
{
    if (a.IsA() != pt_LineSegment || b.IsA() != pt_LineSegment || !a.GetEndPoint().IsSame(b.GetStartPoint(), eps))
        return false;
    const MbVector u = a.FirstDer(0), v = b.FirstDer(0);
    // True while the direction turns by less than 120 degrees. From (1, 0) to (0, 1) gives 0 >
    // -0.5, so the pair needs no search; for (-1, 0.1) it is -1 > -0.502, which fails and leaves
    // the pair to FindContacts.
    return u * v > -0.5 * std::sqrt(u.Length2() * v.Length2());
}

bool MbContour::IsSelfIntersect(double eps) const
{
    struct Part
    {
        const MbCurve* curve;
        MbRect rect;
    };
    std::vector<Part> parts;
    parts.reserve(m_segments.size());
    for (const auto& segment : m_segments)
        if (!segment->IsDegenerate(std::max(eps, jointEps))) // what closes a gap between two others is no part
            parts.push_back({segment.get(), segment->GetGabarit()});
    const size_t count = parts.size();
    const bool closed = IsClosed();
    MbContacts contacts;
    for (size_t i = 0; i < count; ++i)
        for (size_t k = i + 1; k < count; ++k) {
            const MbCurve &a = *parts[i].curve, &b = *parts[k].curve;
            // Neighbours are counted among the parts that were kept, so two segments on either
            // side of a dropped short piece still follow each other. In a closed contour of two
            // parts the one pair both follows and precedes, and both joints are allowed.
            const bool follows = k == i + 1, precedes = closed && i == 0 && k + 1 == count;
            if (!parts[i].rect.IsIntersect(parts[k].rect, eps) || (follows && meetOnlyInJoint(a, b, eps)) ||
                (precedes && meetOnlyInJoint(b, a, eps)))
                continue;
            // FindContacts adds to the list, so contacts of the pair before would be judged
            // against the wrong joints.
            contacts.clear();
            FindContacts(a, b, eps, contacts);
            for (const MbContact& contact : contacts) {
                const bool joint = (follows && contact.p.IsSame(a.GetEndPoint(), jointEps)) ||
                                   (precedes && contact.p.IsSame(a.GetStartPoint(), jointEps));
                // A common stretch counts even if its end is the joint: there the segments run
                // back on each other.
                if (contact.common || !joint)
                    return true;
            }
        }
    return false;
}
