/*
 * Models a band along a curve as four curves that form one loop: the right side runs forward, the
 * end curve crosses over, the left side runs back and the begin curve closes. The band is built
 * either by offsetting a curve or by sorting the outline of a region into these four. Contours,
 * regions, mirroring and the butt calculations all lean on that order and direction, so code that
 * replaces one curve must keep them. The butt part finds the stretch at one end where a slanted or
 * bent cross curve leaves less than the full width.
 */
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

// Sides own their curves: transform changes these in place, so a copy that shared them would move
// along with its source.
SPtr<MbCurve> copyOf(const SPtr<MbCurve>& curve)
{
    return curve ? curve->Duplicate() : nullptr;
}

bool sameCurve(const SPtr<MbCurve>& a, const SPtr<MbCurve>& b)
{
    return areEqualCurves(a.get(), b.get());
}

// Splits a composite curve so that the contour gets simple segments only, each with the name of
// its side. Degenerate curves are left out, as happens to a cross curve where both sides meet in a
// point.
void addTo(MbContour& contour, const SPtr<MbCurve>& curve, std::uint32_t name)
{
    if (curve->IsDegenerate())
        return;
    const auto add = [&](SPtr<MbCurve> simple) {
        simple->SetCurveName(name);
        contour.SegmentsAdd(std::move(simple));
    };
    if (curve->IsA() != pt_Contour)
        return add(curve->Duplicate());
    for (auto& simple : getSimpleCurves(*curve))
        add(std::move(simple));
}

} // namespace

CSides::CSides(const CSides& other)
    : m_left(copyOf(other.m_left)),
      m_right(copyOf(other.m_right)),
      m_begin(copyOf(other.m_begin)),
      m_end(copyOf(other.m_end))
{}

// Duplicates first and then move-assigns, which makes self-assignment harmless. It depends on the
// class having a move assignment; without one this line would call itself.
CSides& CSides::operator=(const CSides& other)
{
    return *this = CSides(other);
}

// On false the object is left empty, as the old sides are dropped before the new ones are tried.
bool CSides::resetToSimpleContour(const MbCurve& curve, double leftWidth, double rightWidth)
{
    *this = CSides();
    SPtr<MbCurve> left = curve.Offset(leftWidth), right = curve.Offset(-rightWidth);
    // A side that ends elsewhere than beside the curve's end has lost a whole segment to a turn.
    const auto isWhole = [&](const SPtr<MbCurve>& side, double offset) {
        const auto isBeside = [&](const MbCartPoint& end, double t) {
            // The right side passes a negative offset, so one formula serves both. A closed curve
            // has no ends to compare and only needs the offsets to exist.
            return end.IsSame(curve.PointOn(t) + curve.Normal(t) * offset, 0.01);
        };
        return side && (curve.IsClosed() || (isBeside(side->GetStartPoint(), curve.GetTMin()) &&
                                             isBeside(side->GetEndPoint(), curve.GetTMax())));
    };
    if (!isWhole(left, leftWidth) || !isWhole(right, -rightWidth))
        return false;
    // Turned only after the check above, which expects the side's start beside the curve's start.
    // From here on the cross lines can link end to start.
    left->Inverse();
    m_end = new MbLineSegment(right->GetEndPoint(), left->GetStartPoint());
    m_begin = new MbLineSegment(left->GetEndPoint(), right->GetStartPoint());
    m_left = std::move(left);
    m_right = std::move(right);
    return true;
}

// Builds ideal sides from the region's extreme offsets, then tests the region against them. For an
// open curve the ideal sides are replaced by the region's own segments; for a closed one they are
// the result. Anything that doesn't fit gives empty sides.
CSides CSides::fromRegion(const MbRegion& region, const MbCurve& along, double eps)
{
    std::vector<SPtr<MbCurve>> segments;
    MbRect1D width;
    for (const SPtr<MbContour>& contour : region.GetContours()) {
        const SPtr<MbContour> outline = getCombinedContour(*contour);
        // All outlines must turn the same way, because the chains below read the segments in the
        // order right, end, left, begin.
        if (outline->GetSense() < 0)
            outline->Inverse();
        for (const SPtr<MbCurve>& segment : outline->GetSegments()) {
            const double offset = getOffsetFromCurve(along, segment->GetMiddlePoint());
            width.Include({offset, offset});
            segments.push_back(segment);
        }
    }
    // Offsets are signed, positive to the left. A range of -100 to 200 gives widths 200 and 100; a
    // band wholly on the left, 50 to 200, gives a right width of -50.
    CSides sides(along, width.max, -width.min);
    if (!sides.isValid())
        return {};
    if (along.IsClosed()) {
        const double area = sides.getRegion()->GetArea();
        // The areas may differ by a strip eps wide along the right side.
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
        // A run starts where the segment before isn't on the side; adding count - 1 steps back
        // without going below zero. With 6 segments of which 5 and 0 lie on the side, the run is 5
        // to 7. If all lay on it no run would start, so the loop below can't go round forever.
        for (size_t i = 0; i < count; ++i)
            if (isOnSide(i) && !isOnSide(i + count - 1)) {
                size_t end = i + 1;
                while (isOnSide(end))
                    ++end;
                runs.push_back({i, end});
            }
        // A side interrupted by a notch gives two runs and is refused. A real run ends at 1 or
        // more, so an end of 0 means none.
        return runs.size() == 1 ? runs.front() : Run();
    };
    const Run right = findRun(*sides.m_right), left = findRun(*sides.m_left);
    if (right.end == 0 || left.end == 0)
        return {};

    // Takes the segments from one index up to another, round the ring, and gives null if there are
    // none. For a rectangle along X with segments bottom, right, top, left, the runs are 0 to 1
    // and 2 to 3, so segment 1 becomes the end and segment 3 the begin.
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
    // A band must have more area than a strip LengthEps wide along its right side, which rules out
    // sides that coincide.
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

// Open sides give one outline through the cross curves. Closed sides give a ring without them, the
// contour of larger area first and the hole second.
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

// Part 0 is the left side, any other value the right. As the left side runs backwards, a positive
// distance leads into the band from either.
SPtr<MbCurve> CSides::getOffsetFromEdge(int part, double distance) const
{
    const SPtr<MbCurve>& side = part == 0 ? m_left : m_right;
    return side ? side->Offset(distance) : nullptr;
}

void CSides::transform(const MbMatrix& matrix)
{
    // The list copies the pointers, not the curves, so the members themselves are changed.
    for (const auto& curve : {m_left, m_right, m_begin, m_end})
        if (curve)
            curve->Transform(matrix);
    if (matrix.Determinant() >= 0)
        return;
    // A mirror exchanges left and right and reverses the loop's sense. Swapping the sides and
    // turning all four curves restores both, while begin and end stay at their own ends.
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
        // The ends are enough for a straight piece; a curved one is sampled at nine points, so its
        // furthest reach is approximate.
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

// The limits aren't clamped to the baseline, unlike those of getParamsOnBaseline.
MbRect1D CSides::getCleanParams(const CElement2D& baseline) const
{
    if (!isComplited() || baseline.isEmpty())
        return {};
    const MbCurve& curve = *baseline.curve();
    return {cleanLimit(curve, *m_begin, eEndPoints::Begin), cleanLimit(curve, *m_end, eEndPoints::End)};
}

// Joins the last part of the incoming side, the cross curve and the first part of the outgoing
// side, then closes straight across the band. The left side comes in at the begin, the right one
// at the end.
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
    addPiece(new MbLineSegment(contour->GetEndPoint(), contour->GetStartPoint()));
    // A square end leaves only the cross curve and the closing line, which enclose nothing, so the
    // answer is an empty contour. A slanted end adds a piece of one side and gives a triangle.
    return contour->GetSegmentsCount() > 2 ? contour : SPtr<MbContour>(new MbContour);
}

MbRect1D CSidesButt::getParamsOnBaseline(const CElement2D& baseline) const
{
    if (!m_sides.isComplited() || baseline.isEmpty())
        return {};
    const MbCurve& curve = *baseline.curve();
    const double from = curve.GetTMin(), to = curve.GetTMax();
    // For a baseline of 0 to 5000 whose end curve reaches back to 4800, the range is 4800 to 5000.
    // The clamp keeps it on the baseline if the cross curve lies beyond.
    const double limit = std::clamp(cleanLimit(curve, *crossOf(m_sides, m_end), m_end), from, to);
    return m_end == eEndPoints::Begin ? MbRect1D(from, limit) : MbRect1D(limit, to);
}

CElement2D CSidesButt::getButtBaseline(const CElement2D& baseline) const
{
    const MbRect1D range = getParamsOnBaseline(baseline);
    // A square end has a range without length and so no butt baseline.
    return range.IsDegenert() ? CElement2D() : CElement2D(baseline.curve()->Trimmed(range.min, range.max));
}

// Positive on the full-width side of the limit, negative in the butt. With the end limit at 4800
// on a straight band measured by length, a point at 4500 gives 300 and one at 4900 gives -100.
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

// The same limit seen from the butt, so points between it and the end of the band count as
// positive.
double CSidesButt::getDistanceToExternalLimit(const MbCartPoint& point) const
{
    return -getDistanceToInternalLimit(point);
}

} // namespace aecmath
