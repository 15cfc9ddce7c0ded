#include "aecmath/Sides.h"

#include "aecmath/Curves.h"
#include "kernel/Arc.h"
#include "kernel/Contacts.h"
#include "kernel/Contour.h"
#include "kernel/Region.h"

#include <array>
#include <numbers>

namespace aecmath {

namespace {

SPtr<MbCurve> copyOf(const SPtr<MbCurve>& curve)
{
    return curve ? curve->Duplicate() : nullptr;
}

SPtr<MbCurve> segmentBetween(const MbCartPoint& from, const MbCartPoint& to)
{
    return new MbLineSegment(from, to);
}

bool sameCurve(const SPtr<MbCurve>& a, const SPtr<MbCurve>& b)
{
    return areEqualCurves(a.get(), b.get());
}

void addTo(MbContour& contour, const SPtr<MbCurve>& curve, std::uint32_t name)
{
    if (curve->IsDegenerate())
        return;
    for (auto& simple : getSimpleCurves(*curve)) {
        simple->SetCurveName(name);
        contour.SegmentsAdd(std::move(simple));
    }
}

} // namespace

CSides::CSides(const CSides& other)
    : m_left(copyOf(other.m_left)),
      m_right(copyOf(other.m_right)),
      m_begin(copyOf(other.m_begin)),
      m_end(copyOf(other.m_end))
{}

CSides& CSides::operator=(const CSides& other)
{
    return *this = CSides(other);
}

bool CSides::resetToSimpleContour(const MbCurve& curve, double leftWidth, double rightWidth)
{
    *this = CSides();
    SPtr<MbCurve> left = curve.Offset(leftWidth), right = curve.Offset(-rightWidth);
    // A side that ends elsewhere than beside the curve's end has lost a whole segment to a turn.
    const auto isWhole = [&](const SPtr<MbCurve>& side, double offset) {
        const auto isBeside = [&](const MbCartPoint& end, double t) {
            return end.IsSame(curve.PointOn(t) + curve.Normal(t) * offset, 0.01);
        };
        return side && (curve.IsClosed() || (isBeside(side->GetStartPoint(), curve.GetTMin()) &&
                                             isBeside(side->GetEndPoint(), curve.GetTMax())));
    };
    if (!isWhole(left, leftWidth) || !isWhole(right, -rightWidth))
        return false;
    left->Inverse();
    m_end = segmentBetween(right->GetEndPoint(), left->GetStartPoint());
    m_begin = segmentBetween(left->GetEndPoint(), right->GetStartPoint());
    m_left = std::move(left);
    m_right = std::move(right);
    return true;
}

CSides CSides::fromRegion(const MbRegion& region, const MbCurve& along)
{
    constexpr double eps = 0.01; // files round their coordinates
    std::vector<SPtr<MbCurve>> segments;
    MbRect1D width;
    for (const SPtr<MbContour>& contour : region.GetContours()) {
        const SPtr<MbContour> outline = getCombinedContour(*contour);
        if (outline->GetSense() < 0)
            outline->Inverse();
        for (const SPtr<MbCurve>& segment : outline->GetSegments()) {
            const double offset = getOffsetFromCurve(along, segment->GetMiddlePoint());
            width.Include({offset, offset});
            segments.push_back(segment);
        }
    }
    CSides sides(along, width.max, -width.min);
    if (!sides.isValid())
        return {};
    if (along.IsClosed()) {
        const double area = sides.getRegion()->GetArea();
        return std::abs(region.GetArea() - area) < eps * sides.m_right->GetMetricLength() ? sides : CSides();
    }
    if (region.GetContoursCount() != 1)
        return {};

    // The segments that lie on a side, which must follow each other.
    const size_t count = segments.size();
    struct Run
    {
        size_t begin = 0, end = 0; // the end may lie beyond the last segment, and goes on from the first
    };
    const auto findRun = [&](const MbCurve& side) {
        const auto isOnSide = [&](size_t i) {
            const MbCurve& segment = *segments[i % count];
            for (const MbCartPoint& p : {segment.GetStartPoint(), segment.GetMiddlePoint(), segment.GetEndPoint()})
                if (p.DistanceToPoint(side.PointOn(side.PointProjection(p, true))) > eps)
                    return false;
            return true;
        };
        std::vector<Run> runs;
        for (size_t i = 0; i < count; ++i)
            if (isOnSide(i) && !isOnSide(i + count - 1)) {
                size_t end = i + 1;
                while (isOnSide(end))
                    ++end;
                runs.push_back({i, end});
            }
        return runs.size() == 1 ? runs.front() : Run();
    };
    const Run right = findRun(*sides.m_right), left = findRun(*sides.m_left);
    if (right.end == 0 || left.end == 0)
        return {};

    const auto chain = [&](size_t from, size_t to) -> SPtr<MbCurve> {
        std::vector<SPtr<MbCurve>> curves;
        for (size_t i = from % count; i != to % count; i = (i + 1) % count)
            curves.push_back(segments[i]);
        if (curves.size() < 2)
            return curves.empty() ? nullptr : curves.front();
        return new MbContour(std::move(curves));
    };
    sides.m_right = chain(right.begin, right.end);
    sides.m_end = chain(right.end, left.begin);
    sides.m_left = chain(left.begin, left.end);
    sides.m_begin = chain(left.end, right.begin);
    return sides.isValid() ? sides : CSides();
}

bool CSides::isValid() const
{
    if (!isComplited() || m_left->IsDegenerate() || m_right->IsDegenerate())
        return false;
    return getContour()->GetArea() > Math::LengthEps * m_right->GetMetricLength();
}

SPtr<MbContour> CSides::getContour() const
{
    if (!isComplited())
        return nullptr;
    SPtr<MbContour> contour = new MbContour;
    addTo(*contour, m_right, toSimpleName(1));
    addTo(*contour, m_end, 3);
    addTo(*contour, m_left, toSimpleName(0));
    addTo(*contour, m_begin, 4);
    return contour;
}

SPtr<MbRegion> CSides::getRegion() const
{
    if (!isComplited())
        return nullptr;
    if (!m_left->IsClosed() || !m_right->IsClosed())
        return new MbRegion(getContour());
    const SPtr<MbContour> left = new MbContour, right = new MbContour;
    addTo(*left, m_left, toSimpleName(0));
    addTo(*right, m_right, toSimpleName(1));
    const bool isLeftInside = left->GetArea() < right->GetArea();
    const SPtr<MbRegion> ring = new MbRegion(isLeftInside ? std::vector{right, left} : std::vector{left, right});
    ring->SetCorrect();
    return ring;
}

SPtr<MbCurve> CSides::getOffsetFromEdge(int part, double distance) const
{
    const SPtr<MbCurve>& side = part == 0 ? m_left : m_right;
    return side ? side->Offset(distance) : nullptr;
}

void CSides::transform(const MbMatrix& matrix)
{
    for (const auto& curve : {m_left, m_right, m_begin, m_end})
        if (curve)
            curve->Transform(matrix);
    if (matrix.Determinant() >= 0)
        return;
    std::swap(m_left, m_right);
    for (const auto& curve : {m_left, m_right, m_begin, m_end})
        if (curve)
            curve->Inverse();
}

void CSides::addYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const
{
    for (const auto& curve : {m_left, m_right, m_begin, m_end})
        if (curve)
            curve->AddYourGabaritMtr(rect, matrix);
}

bool operator==(const CSides& a, const CSides& b)
{
    return sameCurve(a.m_left, b.m_left) && sameCurve(a.m_right, b.m_right) && sameCurve(a.m_begin, b.m_begin) &&
           sameCurve(a.m_end, b.m_end);
}

// --- Linking
//
// Seen from a joint, every band looks the same: one side comes in and ends there (it has the band on its left), the
// cross curve leads over, the other side goes out. At the begin of a band the left side comes in and the right one goes
// out, at its end it is the other way round. In a mitre the incoming side of each band meets the outgoing one of the
// other.

namespace {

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

// Ends both sides on a chain of curves that has what it bounds on its left; the cross curve then runs along the chain.
// Its corners lie within `reach` of each other.
bool endOnWall(Ending& ending, const MbContour& wall, double reach, const MbCartPoint& point)
{
    reach += ending.cross->GetMetricLength();
    const auto arrival = [&](const MbCurve& side, int sense) -> std::optional<MbCrossPoint> {
        // Where walls stand flush, a side runs along a piece of the chain or through a corner. Which piece the band
        // meets there is seen a little inside of it.
        constexpr double inside = 0.01;
        const SPtr<MbCurve> way = Prolonged(side, point), inner = way->Offset(inside);
        if (!inner)
            return std::nullopt;
        std::vector<MbCrossPoint> crossings = IntersectTwoCurves(wall, *inner);
        const double joint = inner->PointProjection(point);
        const auto outwards = [&](const MbCrossPoint& crossing) {
            const double t = (joint - crossing.t2) * sense;
            return inner->IsClosed() ? std::remainder(t, 2 * std::numbers::pi) : t;
        };
        std::sort(crossings.begin(), crossings.end(),
                  [&](const MbCrossPoint& a, const MbCrossPoint& b) { return outwards(a) < outwards(b); });
        const auto enters = [&](const MbCrossPoint& crossing) {
            return (wall.Tangent(crossing.t1) | inner->Tangent(crossing.t2)) * sense > 0;
        };
        const MbCrossPoint* nearest = nullptr;
        for (const MbCrossPoint& crossing : crossings)
            if (enters(crossing) &&
                (!nearest || crossing.p.DistanceToPoint2(point) < nearest->p.DistanceToPoint2(point)))
                nearest = &crossing;
        if (!nearest)
            return std::nullopt;
        // It may have passed a corner of the wall just before.
        const MbCrossPoint* const end = crossings.data() + crossings.size();
        while (end - nearest > 2 && !enters(nearest[1]) && enters(nearest[2]) &&
               nearest->p.DistanceToPoint(nearest[1].p) < reach)
            nearest += 2;
        const size_t index = wall.FindSegment(nearest->t1).first;
        const MbCurve& piece = *wall.GetSegment(index);
        const auto corner = nearestCrossing(*way, *Prolonged(piece, nearest->p), nearest->p);
        if (!corner)
            return std::nullopt;
        return MbCrossPoint{*corner, wall.GetContourParameter(index, piece.PointProjection(*corner)), nearest->t2};
    };
    const auto in = arrival(*ending.in, 1), out = arrival(*ending.out, -1);
    if (!in || !out)
        return false;
    SPtr<MbCurve> newIn = withEnd(*ending.in, in->p), newOut = withStart(*ending.out, out->p);
    const SPtr<MbCurve> along = wall.Trimmed(out->t1, in->t1);
    if (!newIn || !newOut || !along)
        return false;
    // A side that passes just beside a corner of the chain ends on the prolonged piece.
    MbContour cross(
        {segmentBetween(out->p, along->GetStartPoint()), along, segmentBetween(along->GetEndPoint(), in->p)});
    cross.Inverse();
    const SPtr<MbContour> pieces = getCombinedContour(cross);
    ending = {std::move(newIn), pieces->GetSegmentsCount() == 1 ? pieces->GetSegment(0) : pieces, std::move(newOut)};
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
    static bool endOn(CSides& sides, eEndPoints end, const MbContour& wall, double reach, const MbCartPoint& point)
    {
        Ending ending = get(sides, end);
        if (!endOnWall(ending, wall, reach, point))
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

// A side that is curved may cross the straight cut on its way, where the angle is sharp and the curve is tight.
bool bulgesOverCut(const Ending& ending)
{
    const auto crosses = [&](const SPtr<MbCurve>& side) {
        return !side->IsStraight() && IntersectTwoCurves(*side, *ending.cross).size() > 1;
    };
    return crosses(ending.in) || crosses(ending.out);
}

// Both corners of a mitre. None where the sides don't meet, or where bands that go nearly straight on would meet far
// from the joint because they differ in width.
std::optional<std::array<MbCartPoint, 2>> mitreCorners(const Ending& a, const Ending& b, const MbCartPoint& point,
                                                       bool obtuse)
{
    const auto corner = [&](const MbCurve& in, const MbCurve& out) {
        return nearestCrossing(*Prolonged(in, point), *Prolonged(out, point), point);
    };
    const auto first = corner(*a.in, *b.out), second = corner(*b.in, *a.out);
    if (!first || !second)
        return std::nullopt;
    if (obtuse) {
        double reach = 0;
        for (const SPtr<MbCurve>& side : {a.in, a.out, b.in, b.out})
            reach += side->PointOn(side->PointProjection(point, true)).DistanceToPoint(point);
        if (first->DistanceToPoint(point) > reach || second->DistanceToPoint(point) > reach)
            return std::nullopt;
    }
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

bool CSidesLinker::linkToSides(CSides& sides, eEndPoints end, const CSides& target, const MbCartPoint& point)
{
    if (!sides.isComplited() || !target.isComplited())
        return false;
    // To which side the band leaves, also from a corner of the target.
    const MbCartPoint next = point + leavingDirection(Access::get(sides, end), point);
    const double toTheLeft = getOffsetFromCurve(*target.m_right, next) - getOffsetFromCurve(*target.m_right, point);
    if (std::abs(toTheLeft) < 1e-3)
        return false;
    // The band may stand at the very end of the target: its side is taken as if it went on.
    const MbContour wall(createExtendedCurve(toTheLeft > 0 ? *target.m_left : *target.m_right));
    return Access::endOn(sides, end, wall, 0, point);
}

bool CSidesLinker::linkToSides(CSides& sides, eEndPoints end, const CSides& a, eEndPoints endA, const CSides& b,
                               eEndPoints endB, const MbCartPoint& point)
{
    if (!sides.isComplited() || !a.isComplited() || !b.isComplited())
        return false;
    const Ending atA = Access::get(a, endA), atB = Access::get(b, endB);

    // The band leaves between the two, on the one side or on the other. The sides that face it form a corner.
    const auto angleFrom = [&](const MbDirection& from, const MbDirection& to) {
        const double angle = std::atan2(from | to, from * to);
        return angle < 0 ? angle + 2 * std::numbers::pi : angle;
    };
    const MbDirection u = leavingDirection(atA, point), v = leavingDirection(atB, point),
                      w = leavingDirection(Access::get(sides, end), point);
    const bool afterA = angleFrom(u, w) < angleFrom(u, v);
    const SPtr<MbCurve>&in = afterA ? atA.in : atB.in, &out = afterA ? atB.out : atA.out;

    MbContour wall;
    wall.SegmentsAdd(in->Duplicate());
    if (!in->GetEndPoint().IsSame(out->GetStartPoint()))
        wall.SegmentsAdd(segmentBetween(in->GetEndPoint(), out->GetStartPoint()));
    wall.SegmentsAdd(out->Duplicate());
    return Access::endOn(sides, end, wall, atA.cross->GetMetricLength() + atB.cross->GetMetricLength(), point);
}

bool CSidesLinker::linkToLine(CSides& sides, eEndPoints end, const MbLine& line, const MbCartPoint& point)
{
    if (!sides.isComplited())
        return false;
    Ending ending = Access::get(sides, end);
    if (!cutByLine(ending, line, point))
        return false;
    Access::set(sides, end, std::move(ending));
    return true;
}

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
    CSides rest = CSides::fromRegion(*pieces.front(), *sides.m_right);
    if (scraps > 4 * width * width || !rest.isComplited())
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

// --- Joints

namespace {

// Where the full width of a band begins or ends, as a parameter of a curve along it: the place of the cross curve that
// reaches furthest into the band.
double cleanLimit(const MbCurve& guide, const MbCurve& cross, eEndPoints end)
{
    const bool atBegin = end == eEndPoints::Begin;
    double limit = atBegin ? -MB_MAXDOUBLE : MB_MAXDOUBLE;
    const auto take = [&](const MbCartPoint& p) {
        const double t = guide.PointProjection(p, true);
        limit = atBegin ? std::max(limit, t) : std::min(limit, t);
    };
    for (const SPtr<MbCurve>& piece : getSimpleCurves(cross)) {
        const int steps = piece->IsStraight() ? 1 : 8;
        for (int i = 0; i <= steps; ++i)
            take(piece->PointOn(piece->GetTMin() + (piece->GetTMax() - piece->GetTMin()) * i / steps));
    }
    return limit;
}

const SPtr<MbCurve>& crossOf(const CSides& sides, eEndPoints end)
{
    return end == eEndPoints::Begin ? sides.getBeginCurve() : sides.getEndCurve();
}

} // namespace

MbRect1D CSides::getCleanParams(const CElement2D& baseline) const
{
    if (!isComplited() || baseline.isEmpty())
        return {};
    const MbCurve& curve = *baseline.curve();
    return {cleanLimit(curve, *m_begin, eEndPoints::Begin), cleanLimit(curve, *m_end, eEndPoints::End)};
}

SPtr<MbContour> CSidesButt::getContour() const
{
    SPtr<MbContour> contour = new MbContour;
    if (!m_sides.isComplited())
        return contour;
    const bool atBegin = m_end == eEndPoints::Begin;
    const SPtr<MbCurve>&in = atBegin ? m_sides.getLeftCurve() : m_sides.getRightCurve(),
          &out = atBegin ? m_sides.getRightCurve() : m_sides.getLeftCurve();

    // The outgoing side runs away from the joint, so that the limit lies where the cross curve reaches furthest along.
    const double limit = cleanLimit(*out, *crossOf(m_sides, m_end), eEndPoints::Begin);
    const double opposite = in->PointProjection(out->PointOn(limit), true);
    const auto addPiece = [&](const SPtr<MbCurve>& piece) {
        if (piece && !piece->IsDegenerate())
            contour->SegmentsAdd(piece);
    };
    if (opposite < in->GetTMax())
        addPiece(in->Trimmed(opposite, in->GetTMax()));
    addPiece(crossOf(m_sides, m_end)->Duplicate());
    if (limit > out->GetTMin())
        addPiece(out->Trimmed(out->GetTMin(), limit));
    addPiece(segmentBetween(contour->GetEndPoint(), contour->GetStartPoint()));
    return contour->GetSegmentsCount() > 2 ? contour : SPtr<MbContour>(new MbContour);
}

MbRect1D CSidesButt::getParamsOnBaseline(const CElement2D& baseline) const
{
    if (!m_sides.isComplited() || baseline.isEmpty())
        return {};
    const MbCurve& curve = *baseline.curve();
    const double from = curve.GetTMin(), to = curve.GetTMax();
    const double limit = std::clamp(cleanLimit(curve, *crossOf(m_sides, m_end), m_end), from, to);
    return m_end == eEndPoints::Begin ? MbRect1D(from, limit) : MbRect1D(limit, to);
}

CElement2D CSidesButt::getButtBaseline(const CElement2D& baseline) const
{
    const MbRect1D range = getParamsOnBaseline(baseline);
    return range.IsDegenert() ? CElement2D() : CElement2D(baseline.curve()->Trimmed(range.min, range.max));
}

double CSidesButt::getDistanceToInternalLimit(const MbCartPoint& point) const
{
    if (!m_sides.isComplited())
        return 0;
    // Measured on the parallel of the sides that leads through the point.
    const MbCurve& right = *m_sides.getRightCurve();
    const SPtr<MbCurve> parallel = right.Offset(getOffsetFromCurve(right, point));
    const MbCurve& guide = parallel ? *parallel : right;

    const double limit = cleanLimit(guide, *crossOf(m_sides, m_end), m_end), t = guide.PointProjection(point, true);
    const double length = guide.CalculateLength(limit, t);
    return (m_end == eEndPoints::Begin ? t > limit : t < limit) ? length : -length;
}

double CSidesButt::getDistanceToExternalLimit(const MbCartPoint& point) const
{
    return -getDistanceToInternalLimit(point);
}

SPtr<MbCurve> pullCurveToSidesContour(const MbCurve& curve, eEndPoints end, const MbContour& contour)
{
    const MbCartPoint point = getLimitPoint(curve, end);
    if (curve.IsClosed())
        return curve.Duplicate();
    const auto place = nearestCrossing(*Prolonged(curve, point), contour, point);
    if (!place)
        return curve.Duplicate();
    SPtr<MbCurve> result = end == eEndPoints::Begin ? withStart(curve, *place) : withEnd(curve, *place);
    return result ? result : curve.Duplicate();
}

} // namespace aecmath
