#include "aecmath/Curves.h"
#include "aecmath/Sides.h"
#include "kernel/Arc.h"
#include "kernel/Contacts.h"
#include "kernel/Contour.h"
#include "kernel/Region.h"

#include <array>
#include <numbers>

// Seen from a joint, every band looks the same: one side comes in and ends there (it has the band on its left), the
// cross curve leads over, the other side goes out. At the begin of a band the left side comes in and the right one goes
// out, at its end it is the other way round. In a mitre the incoming side of each band meets the outgoing one of the
// other.
namespace aecmath {

namespace {

SPtr<MbCurve> segmentBetween(const MbCartPoint& from, const MbCartPoint& to)
{
    return new MbLineSegment(from, to);
}

struct Ending
{
    SPtr<MbCurve> in;
    SPtr<MbCurve> cross;
    SPtr<MbCurve> out;
};

// A curve with one end moved to a point of its prolongation. Null when nothing would be left.
SPtr<MbCurve> withStart(const MbCurve& curve, const MbCartPoint& point)
{
    if (curve.IsA() == pt_LineSegment) {
        const auto& segment = static_cast<const MbLineSegment&>(curve);
        if ((segment.GetPoint2() - point) * segment.GetDirection() <= Math::LengthEps)
            return nullptr;
        SPtr<MbCurve> result = segmentBetween(point, segment.GetPoint2());
        result->SetCurveName(curve.GetCurveName());
        return result;
    }
    if (curve.IsA() == pt_Contour) {
        std::vector<SPtr<MbCurve>> segments = getSimpleCurves(curve);
        segments.front() = withStart(*segments.front(), point);
        return segments.front() ? new MbContour(std::move(segments)) : nullptr;
    }
    double t = curve.PointProjection(point, true);
    // Beyond the end of a nearly closed arc lies the prolongation of its start.
    if (curve.IsA() == pt_Arc && t >= curve.GetTMax() && t - curve.GetTMin() > std::numbers::pi)
        t -= 2 * std::numbers::pi;
    return t < curve.GetTMax() ? curve.Trimmed(t, curve.GetTMax()) : nullptr;
}

SPtr<MbCurve> withEnd(const MbCurve& curve, const MbCartPoint& point)
{
    SPtr<MbCurve> result = withStart(*curve.InverseDuplicate(), point);
    if (result)
        result->Inverse();
    return result;
}

// The crossing of two curves, one or both of them prolonged, that lies nearest to a point.
std::optional<MbCartPoint> nearestCrossing(const MbCurve& a, const MbCurve& b, const MbCartPoint& point)
{
    if (a.IsStraight() && b.IsStraight() && a.GetLimitTangent(1).Colinear(b.GetLimitTangent(1)))
        return std::nullopt;
    std::optional<MbCartPoint> nearest;
    for (const MbCrossPoint& crossing : IntersectTwoCurves(a, b))
        if (!nearest || crossing.p.DistanceToPoint2(point) < nearest->DistanceToPoint2(point))
            nearest = crossing.p;
    return nearest;
}

// The direction in which a band leaves the joint.
MbDirection leavingDirection(const Ending& ending, const MbCartPoint& point)
{
    return ending.out->Tangent(ending.out->PointProjection(point, true));
}

// Ends both sides where they cross the line, with a straight cut.
bool cutByLine(Ending& ending, const MbLine& line, const MbCartPoint& point)
{
    const auto in = nearestCrossing(*Prolonged(*ending.in, point), line, point);
    const auto out = nearestCrossing(*Prolonged(*ending.out, point), line, point);
    if (!in || !out)
        return false;
    SPtr<MbCurve> newIn = withEnd(*ending.in, *in), newOut = withStart(*ending.out, *out);
    if (!newIn || !newOut)
        return false;
    ending = {std::move(newIn), segmentBetween(*in, *out), std::move(newOut)};
    return true;
}

// Where a side of a band ends on a chain of curves that has what it bounds on its left.
struct Arrival
{
    MbCartPoint p;
    double t; // on the chain
    size_t piece;
};

// On one piece of the chain, both prolonged: the side past the joint, the piece past the place that is meant.
std::optional<Arrival> arriveOnPiece(const MbCurve& side, const MbContour& chain, size_t index,
                                     const MbCartPoint& place, const MbCartPoint& point)
{
    const MbCurve& piece = *chain.GetSegment(index);
    const auto corner = nearestCrossing(*Prolonged(side, point), *Prolonged(piece, place), place);
    if (!corner)
        return std::nullopt;
    return Arrival{*corner, chain.GetContourParameter(index, piece.PointProjection(*corner)), index};
}

// Where a way, which runs along its parameters (1) or against them (-1), comes into what the chain bounds: at the
// crossing nearest to the joint, or before it where the way has only passed by a corner on less than `reach`.
std::optional<MbCrossPoint> findEntry(const MbContour& chain, const MbCurve& way, int sense, double reach,
                                      const MbCartPoint& point)
{
    std::vector<MbCrossPoint> crossings = IntersectTwoCurves(chain, way);
    const auto getDistanceToJoint = [&, joint = way.PointProjection(point)](const MbCrossPoint& crossing) {
        const double t = (joint - crossing.t2) * sense;
        return way.IsClosed() ? std::remainder(t, 2 * std::numbers::pi) : t;
    };
    std::ranges::sort(crossings, {}, getDistanceToJoint);

    const auto enters = [&](const MbCrossPoint& crossing) {
        return (chain.Tangent(crossing.t1) | way.Tangent(crossing.t2)) * sense > 0;
    };
    const auto end = crossings.end();
    auto entry = end;
    for (auto crossing = crossings.begin(); crossing != end; ++crossing)
        if (enters(*crossing) &&
            (entry == end || crossing->p.DistanceToPoint2(point) < entry->p.DistanceToPoint2(point)))
            entry = crossing;
    while (end - entry > 2 && !enters(entry[1]) && enters(entry[2]) && entry->p.DistanceToPoint(entry[1].p) < reach)
        entry += 2;
    return entry == end ? std::nullopt : std::optional(*entry);
}

std::optional<Arrival> arriveOnChain(const MbCurve& side, int sense, const MbContour& chain, double reach,
                                     const MbCartPoint& point)
{
    // Where walls stand flush, a side runs along a piece of the chain or through a corner. Which piece the band meets
    // there is seen a little inside of it.
    constexpr double inside = 0.01;
    const SPtr<MbCurve> way = Prolonged(side, point)->Offset(inside);
    const auto entry = way ? findEntry(chain, *way, sense, reach, point) : std::nullopt;
    return entry ? arriveOnPiece(side, chain, chain.FindSegment(entry->t1).first, entry->p, point) : std::nullopt;
}

// The cross curve of a band between its two arrivals. A side that passes just beside a corner of the chain ends on the
// prolonged piece.
SPtr<MbCurve> followChain(const MbContour& chain, const Arrival& in, const Arrival& out)
{
    const SPtr<MbCurve> along = chain.Trimmed(out.t, in.t);
    if (!along)
        return nullptr;
    MbContour cross({segmentBetween(out.p, along->GetStartPoint()), along, segmentBetween(along->GetEndPoint(), in.p)});
    cross.Inverse();
    const SPtr<MbContour> pieces = getCombinedContour(cross);
    return pieces->GetSegmentsCount() == 1 ? pieces->GetSegment(0) : pieces;
}

// Ends both sides on the chain, whose corners lie within `reach` of each other. One side of the band may pass the
// chain, if that is said; it then ends in line with the other.
bool endOnChain(Ending& ending, const MbContour& chain, double reach, const MbCartPoint& point, bool mayPass)
{
    reach += ending.cross->GetMetricLength();
    auto in = arriveOnChain(*ending.in, 1, chain, reach, point),
         out = arriveOnChain(*ending.out, -1, chain, reach, point);
    if (mayPass && !in && out)
        in = arriveOnPiece(*ending.in, chain, out->piece, point, point);
    else if (mayPass && in && !out)
        out = arriveOnPiece(*ending.out, chain, in->piece, point, point);
    if (!in || !out)
        return false;
    Ending ended{withEnd(*ending.in, in->p), followChain(chain, *in, *out), withStart(*ending.out, out->p)};
    if (!ended.in || !ended.cross || !ended.out)
        return false;
    ending = std::move(ended);
    return true;
}

} // namespace

// Access to one end of a band, as the joint sees it.
struct CSidesLinker::Access
{
    static Ending get(const CSides& s, eEndPoints end)
    {
        return end == eEndPoints::Begin ? Ending{s.m_left, s.m_begin, s.m_right} : Ending{s.m_right, s.m_end, s.m_left};
    }
    static void set(CSides& s, eEndPoints end, Ending ending)
    {
        const bool begin = end == eEndPoints::Begin;
        (begin ? s.m_left : s.m_right) = std::move(ending.in);
        (begin ? s.m_begin : s.m_end) = std::move(ending.cross);
        (begin ? s.m_right : s.m_left) = std::move(ending.out);
    }
    static bool endOn(CSides& sides, eEndPoints end, const MbContour& chain, double reach, const MbCartPoint& point,
                      bool mayPass)
    {
        Ending ending = get(sides, end);
        if (!endOnChain(ending, chain, reach, point, mayPass))
            return false;
        CSides linked = sides;
        set(linked, end, std::move(ending));
        if (linked.getContour()->IsSelfIntersect())
            return false;
        sides = std::move(linked);
        return true;
    }
};

namespace {

// Counter-clockwise, from 0 to 2 pi.
double angleBetween(const MbDirection& from, const MbDirection& to)
{
    const double angle = std::atan2(from | to, from * to);
    return angle < 0 ? angle + 2 * std::numbers::pi : angle;
}

// Beside a corner, but not beside walls that run straight on.
bool leavesRoomToPass(double angle)
{
    return std::abs(angle - std::numbers::pi) > 1e-3;
}

// A side that is curved may cross the straight cut on its way, where the angle is sharp and the curve is tight.
bool bulgesOverCut(const Ending& ending)
{
    const auto crosses = [&](const SPtr<MbCurve>& side) {
        return !side->IsStraight() && IntersectTwoCurves(*side, *ending.cross).size() > 1;
    };
    return crosses(ending.in) || crosses(ending.out);
}

// How far from the joint two bands may end: no further than both are wide.
double getReach(const Ending& a, const Ending& b, const MbCartPoint& point)
{
    double reach = 0;
    for (const SPtr<MbCurve>& side : {a.in, a.out, b.in, b.out})
        reach += side->PointOn(side->PointProjection(point, true)).DistanceToPoint(point);
    return reach;
}

// Both corners of a mitre. None where the sides don't meet, or far from the joint: those of bands that go nearly
// straight on and differ in width, or that run back beside each other.
std::optional<std::array<MbCartPoint, 2>> mitreCorners(const Ending& a, const Ending& b, const MbCartPoint& point,
                                                       bool obtuse)
{
    const auto corner = [&](const MbCurve& in, const MbCurve& out) {
        return nearestCrossing(*Prolonged(in, point), *Prolonged(out, point), point);
    };
    const auto first = corner(*a.in, *b.out), second = corner(*b.in, *a.out);
    if (!first || !second)
        return std::nullopt;
    constexpr double sharpest = 10; // at an angle of 3 to 6 degrees
    const double reach = getReach(a, b, point) * (obtuse ? 1 : sharpest);
    if (first->DistanceToPoint(point) > reach || second->DistanceToPoint(point) > reach)
        return std::nullopt;
    return std::array{*first, *second};
}

} // namespace

bool CSidesLinker::linkSides(CSides& a, eEndPoints endA, CSides& b, eEndPoints endB, const MbCartPoint& point)
{
    if (!a.isComplited() || !b.isComplited())
        return false;
    Ending atA = Access::get(a, endA), atB = Access::get(b, endB);
    const MbDirection u = leavingDirection(atA, point), v = leavingDirection(atB, point);
    const bool obtuse = u * v < 0;

    if (const auto corners = mitreCorners(atA, atB, point, obtuse)) {
        const auto& [p, q] = *corners;
        atA = {withEnd(*atA.in, p), segmentBetween(p, q), withStart(*atA.out, q)};
        atB = {withEnd(*atB.in, q), segmentBetween(q, p), withStart(*atB.out, p)};
        if (!atA.in || !atA.out || !atB.in || !atB.out || bulgesOverCut(atA) || bulgesOverCut(atB))
            return false;
    } else {
        // Straight on: both end on the line that halves the angle.
        const MbVector half = u + v;
        const MbLine line(point, half.IsDegenerate(Math::AngleEps) ? u.Perpendicular() : MbDirection(half));
        if (!obtuse || !cutByLine(atA, line, point) || !cutByLine(atB, line, point))
            return false;
    }
    Access::set(a, endA, std::move(atA));
    Access::set(b, endB, std::move(atB));
    return true;
}

bool CSidesLinker::linkPast(CSides& higher, eEndPoints endOfHigher, CSides& lower, eEndPoints endOfLower,
                            const MbCartPoint& point)
{
    if (!linkSides(higher, endOfHigher, lower, endOfLower, point))
        return false;
    const Ending mitre = Access::get(higher, endOfHigher), other = Access::get(lower, endOfLower);
    const MbDirection away = leavingDirection(mitre, point);
    const MbCartPoint in = mitre.cross->GetStartPoint(), out = mitre.cross->GetEndPoint();
    const bool isInOuter = (in - out) * away < 0;
    const MbDirection farFace = isInOuter ? other.out->GetLimitTangent(1) : -other.in->GetLimitTangent(2);
    // At an obtuse corner the far face leads away from the end, which is square there. A short step may be off the
    // right angle by this much in a turned house in whole millimetres.
    constexpr double nearlySquare = 0.03;
    const MbLine cut(isInOuter ? in : out, farFace * away > -nearlySquare ? farFace : away.Perpendicular());

    CSides passing = higher, ending = lower;
    if (!linkToLine(passing, endOfHigher, cut, point))
        return true;
    const Ending seen = Access::get(passing, endOfHigher);
    const MbContour outline({seen.in->Duplicate(), seen.cross->Duplicate(), seen.out->Duplicate()});
    const auto isNear = [&, reach = getReach(mitre, other, point)](const Ending& end) {
        return std::max(end.cross->GetStartPoint().DistanceToPoint(point),
                        end.cross->GetEndPoint().DistanceToPoint(point)) <= reach;
    };
    if (Access::endOn(ending, endOfLower, outline, seen.cross->GetMetricLength(), point, true) && isNear(seen) &&
        isNear(Access::get(ending, endOfLower))) {
        higher = std::move(passing);
        lower = std::move(ending);
    }
    return true;
}

bool CSidesLinker::linkToSides(CSides& sides, eEndPoints end, const CSides& target, const MbCartPoint& point)
{
    if (!sides.isComplited() || !target.isComplited())
        return false;
    // To which side the band leaves. The target may have a corner at the point.
    const SPtr<MbCurve> parallel = target.m_right->Offset(getOffsetFromCurve(*target.m_right, point));
    const MbCurve& way = parallel ? *parallel : *target.m_right;
    constexpr double beside = 1e-4;
    const double t = way.PointProjection(point, true);
    const MbDirection back = -way.Tangent(t - beside), on = way.Tangent(t + beside),
                      leaving = leavingDirection(Access::get(sides, end), point);
    const double turn = angleBetween(on, leaving), whole = angleBetween(on, back); // what lies to the left is between
    if (std::min({turn, 2 * std::numbers::pi - turn, std::abs(turn - whole)}) < 1e-3)
        return false;
    // The band may stand at the very end of the target: its side is taken as if it went on.
    const MbContour wall(createExtendedCurve(turn < whole ? *target.m_left : *target.m_right));
    return Access::endOn(sides, end, wall, 0, point, leavesRoomToPass(whole));
}

bool CSidesLinker::linkToSides(CSides& sides, eEndPoints end, const CSides& a, eEndPoints endA, const CSides& b,
                               eEndPoints endB, const MbCartPoint& point)
{
    if (!sides.isComplited() || !a.isComplited() || !b.isComplited())
        return false;
    const Ending atA = Access::get(a, endA), atB = Access::get(b, endB);

    // The band leaves between the two, on the one side or on the other. The sides that face it form a corner.
    const MbDirection u = leavingDirection(atA, point), v = leavingDirection(atB, point),
                      w = leavingDirection(Access::get(sides, end), point);
    const double whole = angleBetween(u, v);
    const bool afterA = angleBetween(u, w) < whole;
    SPtr<MbCurve> in = (afterA ? atA : atB).in->Duplicate(), out = (afterA ? atB : atA).out->Duplicate();
    const MbCartPoint tip = in->GetEndPoint(), start = out->GetStartPoint();
    if (!tip.IsSame(start) && in->IsPointOn(start)) // it runs on past the other one
        in = withEnd(*in, start);
    else if (!tip.IsSame(start) && out->IsPointOn(tip))
        out = withStart(*out, tip);
    if (!in || !out)
        return false;

    MbContour wall;
    wall.SegmentsAdd(in);
    if (!in->GetEndPoint().IsSame(out->GetStartPoint()))
        wall.SegmentsAdd(segmentBetween(in->GetEndPoint(), out->GetStartPoint()));
    wall.SegmentsAdd(out);
    CSides linked = sides;
    if (!Access::endOn(linked, end, wall, atA.cross->GetMetricLength() + atB.cross->GetMetricLength(), point,
                       leavesRoomToPass(whole)))
        return false;
    // A side that runs nearly along one of them would meet it far behind the joint.
    const Ending ending = Access::get(linked, end);
    const double reach = getReach(atA, atB, point) + getReach(ending, ending, point) / 2;
    if (std::max((point - ending.in->GetEndPoint()) * w, (point - ending.out->GetStartPoint()) * w) > reach)
        return false;
    sides = std::move(linked);
    return true;
}

bool CSidesLinker::linkToLine(CSides& sides, eEndPoints end, const MbLine& line, const MbCartPoint& point)
{
    if (!sides.isComplited())
        return false;
    Ending ending = Access::get(sides, end);
    if (!cutByLine(ending, line, point))
        return false;
    CSides linked = sides;
    Access::set(linked, end, std::move(ending));
    if (linked.getContour()->IsSelfIntersect())
        return false;
    sides = std::move(linked);
    return true;
}

namespace {

// In a turned house in whole millimetres no two faces are quite flush. What others leave of a band runs out in needles
// along them.
SPtr<MbRegion> withoutNeedles(const SPtr<MbRegion>& region)
{
    const SPtr<MbContour> outline = getCombinedContour(*region->GetOutContour());
    std::vector<MbCartPoint> corners;
    for (const SPtr<MbCurve>& side : outline->GetSegments()) {
        if (!side->IsStraight() || region->GetContoursCount() > 1)
            return region;
        corners.push_back(side->GetStartPoint());
    }
    for (size_t tried = 0; tried < corners.size() && corners.size() > 4;) {
        const MbCartPoint tip = corners.front();
        const auto isApart = [&](const MbCartPoint& p) { return p.DistanceToPoint(tip) > wallMeetingTolerance; };
        const auto next = std::ranges::find_if(corners, isApart); // a tip may be blunt
        const auto last = std::find_if(corners.rbegin(), corners.rend(), isApart);
        if (next == corners.end())
            return region; // it is hardly there
        const MbVector u = *next - tip, v = *last - tip;
        if (u * v > 0 && std::abs(u | v) <= wallMeetingTolerance * std::max(u.Length(), v.Length())) {
            corners = std::vector(next, last.base());
            tried = 0;
        } else {
            std::ranges::rotate(corners, corners.begin() + 1);
            ++tried;
        }
    }
    return new MbRegion(MbContour::Polyline(corners, true));
}

} // namespace

bool CSidesLinker::giveWay(CSides& sides, std::span<const SPtr<MbRegion>> others)
{
    if (!sides.isComplited())
        return false;
    MbRect box;
    sides.addYourGabaritMtr(box, MbMatrix());
    std::vector<SPtr<MbRegion>> near;
    for (const SPtr<MbRegion>& other : others) {
        MbRect otherBox;
        other->AddYourGabaritTo(otherBox);
        if (otherBox.IsIntersect(box, -Math::LengthEps))
            near.push_back(other);
    }
    if (near.empty())
        return true;

    const SPtr<MbRegion> band = sides.getRegion();
    std::vector<SPtr<MbRegion>> pieces = BooleanRegions({&band, 1}, near, bo_Difference);
    if (pieces.empty())
        return false;
    std::swap(pieces.front(), *std::max_element(pieces.begin(), pieces.end(), [](const auto& a, const auto& b) {
                  return a->GetArea() < b->GetArea();
              }));
    // Only scraps may fall off, or the others don't cover an end but cross the band.
    const double width = band->GetArea() / sides.m_right->GetMetricLength();
    double scraps = 0;
    for (size_t i = 1; i < pieces.size(); ++i)
        scraps += pieces[i]->GetArea();
    const SPtr<MbRegion> left = withoutNeedles(pieces.front()); // which may be one itself
    if (scraps > 4 * width * width ||
        left->GetArea() <= wallMeetingTolerance * left->GetOutContour()->GetMetricLength())
        return false;
    CSides rest = CSides::fromRegion(*left, *sides.m_right, wallMeetingTolerance);
    if (!rest.isComplited())
        return false;
    sides = std::move(rest);
    return true;
}

bool CSidesLinker::resetSidesEnd(CSides& sides, eEndPoints end, const MbCartPoint& point)
{
    if (!sides.isComplited())
        return false;
    const MbDirection along = leavingDirection(Access::get(sides, end), point);
    return linkToLine(sides, end, MbLine(point, along.Perpendicular()), point);
}

std::optional<MbCartPoint> findEndAtSidesContour(const MbCurve& curve, eEndPoints end, const MbContour& contour)
{
    const MbCartPoint point = getLimitPoint(curve, end);
    if (curve.IsClosed())
        return std::nullopt;
    const SPtr<MbCurve> way = Prolonged(curve, point);
    std::optional<MbCartPoint> place = nearestCrossing(*way, contour, point);
    if (!place)
        return std::nullopt;
    // Where the curve runs along a step in the end of the band, it may have met either corner: the nearer one counts.
    for (const double aside : {-0.01, 0.01}) {
        const SPtr<MbCurve> beside = way->Offset(aside);
        const auto crossing = beside ? nearestCrossing(*beside, contour, point) : std::nullopt;
        if (crossing && crossing->DistanceToPoint(point) < place->DistanceToPoint(point) - 0.1)
            place = way->PointOn(way->PointProjection(*crossing));
    }
    return place;
}

SPtr<MbCurve> pullCurveToSidesContour(const MbCurve& curve, eEndPoints end, const MbContour& contour)
{
    const std::optional<MbCartPoint> place = findEndAtSidesContour(curve, end, contour);
    if (!place)
        return curve.Duplicate();
    SPtr<MbCurve> result = end == eEndPoints::Begin ? withStart(curve, *place) : withEnd(curve, *place);
    return result ? result : curve.Duplicate();
}

} // namespace aecmath
