/*
 * Builds the closed outlines of openings, recognises such forms in a given contour and cuts
 * contours by verticals. The builders hand the curves of the top to boxWithTop, which adds the
 * bottom and the sides. Recognition uses the same builders: tryToFindPrimitiveForm sets the
 * outline on one straight side after another, findStandingForms reads the measures off its box and
 * edges, rebuilds the forms they allow and keeps those that covers accepts. When cutting, the
 * closed part comes from intersecting regions and the open pieces from the outline's crossings
 * with the verticals.
 */
#include "aecmath/HoleForms.h"

#include "aecmath/Contours.h"
#include "aecmath/Curves.h"
#include "kernel/Arc.h"

#include <numbers>

namespace aecmath {

namespace {

using std::numbers::pi;

enum SegmentName : std::uint32_t
{
    e_Bottom = 1,
    e_Right = 2,
    e_Top = 3,
    e_Left = 4,
};

// A box whose top is a chain of curves from the right side to the left one. Sides without length are left out.
SPtr<MbContour> boxWithTop(double width, double bottom, std::vector<SPtr<MbCurve>> top)
{
    SPtr<MbContour> contour = new MbContour;
    const auto add = [&](SPtr<MbCurve> curve, SegmentName name) {
        // Happens when the arc or gable takes up the whole height: it then starts on the bottom
        // corner and the side has no length.
        if (curve->IsDegenerate())
            return;
        curve->SetCurveName(name);
        contour->SegmentsAdd(std::move(curve));
    };
    const MbCartPoint left(0, bottom), right(width, bottom);
    // Both ends must be read before the loop below moves the curves out of `top`, which may not be
    // empty.
    const MbCartPoint from = top.front()->GetStartPoint(), to = top.back()->GetEndPoint();
    add(new MbLineSegment(left, right), e_Bottom);
    add(new MbLineSegment(right, from), e_Right);
    for (SPtr<MbCurve>& curve : top)
        add(std::move(curve), e_Top);
    add(new MbLineSegment(to, left), e_Left);
    return contour;
}

bool isBox(double width, double height)
{
    return width > Math::LengthEps && height > Math::LengthEps;
}

// A counter-clockwise arc whose crown stands at (x, top) and that has fallen by `rise` at a distance of `reach` to both
// sides. It is a piece of a circle, or of an ellipse where a circle would lean out over the sides.
SPtr<MbArc> crownedArc(double x, double top, double reach, double rise)
{
    // Beyond a half circle the sides would bulge, so a half ellipse takes over, with half axes
    // `reach` and `rise` and its centre `rise` below the crown.
    if (rise > reach)
        return new MbArc(reach, rise, MbPlacement(MbCartPoint(x, top - rise)), 0, pi, 1);
    // From radius^2 = reach^2 + (radius - rise)^2. A reach of 500 and a rise of 100 give 260000 /
    // 200 = 1300. `rise` must be above 0.
    const double radius = (reach * reach + rise * rise) / (2 * rise);
    // Rounding can push the ratio just over 1 when rise equals reach, and asin would then give
    // NaN.
    const double half = std::asin(std::min(1.0, reach / radius));
    return new MbArc(MbCartPoint(x, top - radius), radius, pi / 2 - half, pi / 2 + half, 1);
}

} // namespace

SPtr<MbContour> createRectContour(double width, double height, double bottom)
{
    if (!isBox(width, height))
        return nullptr;
    const double top = bottom + height;
    return boxWithTop(width, bottom, {new MbLineSegment({width, top}, {0, top})});
}

SPtr<MbContour> createEllipticalContour(double width, double height, double bottom)
{
    if (!isBox(width, height))
        return nullptr;
    const MbPlacement centre(MbCartPoint(width / 2, bottom + height / 2));
    return new MbContour(SPtr<MbCurve>(new MbArc(width / 2, height / 2, centre)));
}

SPtr<MbContour> createArcContour(double width, double height, double arcHeight, double bottom)
{
    // Sizes that make no box go this way too, and createRectContour answers null for them.
    if (!isBox(width, height) || arcHeight <= Math::LengthEps)
        return createRectContour(width, height, bottom);
    // The rise is limited to the height, so that the arc never starts below the bottom.
    return boxWithTop(width, bottom, {crownedArc(width / 2, bottom + height, width / 2, std::min(arcHeight, height))});
}

SPtr<MbContour> createSemiArcContour(double width, double height, double arcHeight, double bottom, bool left)
{
    if (!isBox(width, height) || arcHeight <= Math::LengthEps)
        return createRectContour(width, height, bottom);
    // The whole arc is twice as wide as the opening, with its crown over one edge; only the half
    // over the opening is kept.
    const SPtr<MbArc> arc = crownedArc(left ? width : 0, bottom + height, width, std::min(arcHeight, height));
    const double from = arc->GetTMin(), middle = arc->GetTMid(), to = arc->GetTMax();
    // The arc runs from right to left and its middle parameter is the crown. The left form
    // therefore takes the second half, from the crown on the right edge down to the left edge.
    return boxWithTop(width, bottom, {left ? arc->Trimmed(middle, to) : arc->Trimmed(from, middle)});
}

SPtr<MbContour> createTrapezeContour(double width, double height, double trapezeHeight, double bottom)
{
    if (!isBox(width, height) || trapezeHeight <= Math::LengthEps)
        return createRectContour(width, height, bottom);
    // A width of 1000, a height of 2000 and a trapezeHeight of 300 from bottom 0 put the sides at
    // 1700 and the ridge at (500, 2000).
    const double top = bottom + height, side = top - std::min(trapezeHeight, height);
    const MbCartPoint ridge(width / 2, top);
    return boxWithTop(width, bottom, {new MbLineSegment({width, side}, ridge), new MbLineSegment(ridge, {0, side})});
}

SPtr<MbContour> createHalfTrapezeContour(double width, double height, double trapezeHeight, double bottom, bool left)
{
    if (!isBox(width, height) || trapezeHeight <= Math::LengthEps)
        return createRectContour(width, height, bottom);
    const double top = bottom + height, low = top - std::min(trapezeHeight, height);
    return boxWithTop(width, bottom, {new MbLineSegment({width, left ? top : low}, {0, left ? low : top})});
}

// --- Recognising a form
//
// Whatever the contour is, it stands on one of its straight sides. Seen from there, its box and the heights of its left
// and right edge leave few forms open; each is built anew and laid over the contour.

namespace {

// Corners and some places between.
std::vector<MbCartPoint> samplesOf(const MbContour& contour)
{
    std::vector<MbCartPoint> samples;
    // The end of a segment isn't sampled, as in a closed contour it is the start of the next one.
    for (const SPtr<MbCurve>& segment : contour.GetSegments())
        for (const double part : {0.0, 0.25, 0.5, 0.75})
            samples.push_back(segment->PointOn(segment->GetTMin() + part * (segment->GetTMax() - segment->GetTMin())));
    return samples;
}

bool covers(const MbContour& a, const MbContour& b)
{
    const auto allOn = [](const std::vector<MbCartPoint>& points, const MbContour& contour) {
        return std::all_of(points.begin(), points.end(),
                           [&](const MbCartPoint& p) { return contour.IsPointOn(p, meetingTolerance); });
    };
    // Both directions are needed: a contour may lie wholly on another one and still leave
    // stretches of it uncovered.
    return allOn(samplesOf(a), b) && allOn(samplesOf(b), a);
}

// How high the contour reaches on the vertical through x = 0 of its box, or on the one through its right edge.
double edgeHeight(const MbContour& contour, double x)
{
    double height = 0;
    // Looking at start points is enough, since each corner of a closed contour starts a segment.
    // An edge without a corner gives 0.
    for (const SPtr<MbCurve>& segment : contour.GetSegments())
        if (const MbCartPoint p = segment->GetStartPoint(); std::abs(p.x - x) <= meetingTolerance)
            height = std::max(height, p.y);
    return height;
}

// Four straight sides between the corners of the box.
bool isBox(const MbContour& contour, double width, double height)
{
    const auto isOneOf = [](double value, double end) {
        return std::abs(value) <= meetingTolerance || std::abs(value - end) <= meetingTolerance;
    };
    return contour.GetSegmentsCount() == 4 && !contour.IsAnyCurvilinear() &&
           std::all_of(contour.GetSegments().begin(), contour.GetSegments().end(), [&](const SPtr<MbCurve>& side) {
               const MbCartPoint corner = side->GetStartPoint();
               return isOneOf(corner.x, width) && isOneOf(corner.y, height);
           });
}

// The forms that a contour has as it stands, its box beginning at (0, 0).
void findStandingForms(const MbContour& contour, double angle, std::vector<FormAnalysisResult>& results)
{
    const MbRect box = contour.GetGabarit();
    const double width = box.right, height = box.top;
    const double left = edgeHeight(contour, 0), right = edgeHeight(contour, width);
    // How far the lower edge stays below the top; it serves as the arc height or trapeze height.
    // Edges at 2000 under a top at 2100 give 100.
    const double drop = height - std::min(left, right);
    const auto test = [&](ePrimitiveForm kind, const SPtr<MbContour>& form, double parameter) {
        if (form && covers(contour, *form))
            results.push_back({kind, angle, parameter});
    };
    if (drop <= meetingTolerance && isBox(contour, width, height)) // most openings
        return results.push_back({ePrimitiveForm::Rectangle, angle, 0});
    // The edges reach the top but the sides aren't just four, so only the comparison with a
    // rebuilt rectangle can tell.
    if (drop <= meetingTolerance)
        return test(ePrimitiveForm::Rectangle, createRectContour(width, height, 0), 0);
    // Edges of equal height leave the symmetrical forms, unequal ones the halves.
    if (std::abs(left - right) <= meetingTolerance) {
        test(ePrimitiveForm::Arc, createArcContour(width, height, drop, 0), drop);
        test(ePrimitiveForm::Trapeze, createTrapezeContour(width, height, drop, 0), drop);
        return;
    }
    // A left form has its low edge on the left.
    const bool rises = left < right;
    test(rises ? ePrimitiveForm::LeftHalfArc : ePrimitiveForm::RightHalfArc,
         createSemiArcContour(width, height, drop, 0, rises), drop);
    test(rises ? ePrimitiveForm::LeftTrapeze : ePrimitiveForm::RightTrapeze,
         createHalfTrapezeContour(width, height, drop, 0, rises), drop);
}

double turned(double angle)
{
    // An angle a hair below a full turn becomes 0; otherwise the same position would be sorted
    // last instead of first.
    return clampByPeriod(angle, 2 * pi, 1e-9);
}

} // namespace

std::vector<FormAnalysisResult> tryToFindPrimitiveForm(const MbContour& contour)
{
    std::vector<FormAnalysisResult> results;
    if (!contour.IsClosed() || contour.GetSense() == 0)
        return results;
    const SPtr<MbContour> outline = getCombinedContour(contour);
    // Counter-clockwise, the inside lies to the left of each side, so that the form stands above
    // its base and not below it.
    if (outline->GetSense() < 0)
        outline->Inverse();

    const SPtr<MbCurve> first = outline->GetSegment(0);
    if (outline->GetSegmentsCount() == 1 && first->IsA() == pt_Arc) {
        const auto& arc = static_cast<const MbArc&>(*first);
        // A circle has no major axis to go by, so its angles start at 0.
        const double axis = arc.IsCircle(meetingTolerance) ? 0 : arc.GetMajorAxisAngle();
        // A box fits round an ellipse in four positions. An axis at 30 degrees gives 30, 120, 210
        // and 300.
        for (int quarter = 0; quarter < 4; ++quarter)
            results.push_back({ePrimitiveForm::Ellipse, turned(axis + quarter * pi / 2), 0});
    }
    for (const SPtr<MbCurve>& base : outline->GetSegments()) {
        if (!base->IsStraight())
            continue;
        SPtr<MbContour> standing = outline->Duplicate();
        // Brings the outline into the coordinates of the base. It must be a duplicate, because the
        // next base starts from the unturned outline.
        standing->Transform(getCurvePlacement(*base, 0).GetMatrixInto());
        const MbRect box = standing->GetGabarit();
        // A base has nothing below it and is as long as the box is wide. The 1700 high side of a
        // gable with its ridge at 2000 is no base, as the box along it measures 2000.
        if (box.bottom < -meetingTolerance || std::abs(box.Width() - base->GetMetricLength()) > meetingTolerance)
            continue;
        standing->Move({-box.left, -box.bottom});
        findStandingForms(*standing, turned(base->GetLimitTangent(1).DirectionAngle()), results);
    }

    const auto isRectangle = [](const FormAnalysisResult& r) { return r.kind == ePrimitiveForm::Rectangle; };
    if (std::any_of(results.begin(), results.end(), isRectangle))
        std::erase_if(results, [&](const FormAnalysisResult& r) { return !isRectangle(r); });
    // Stable, so that forms at the same angle stay in the order in which they were tested.
    std::stable_sort(results.begin(), results.end(), [](const auto& a, const auto& b) { return a.angle < b.angle; });
    return results;
}

// --- Cutting a form by verticals

CCuttedContour::CCuttedContour(const SPtr<MbContour>& contour)
{
    if (!contour)
        return;
    m_contour = contour->Duplicate();
    // The outline and its single piece are one shared object here, which is allowed because
    // neither is changed in place.
    m_segments = {m_contour};
}

void CCuttedContour::move(const MbVector& v)
{
    const auto moved = [&](SPtr<MbContour>& contour) {
        // Copies of this object may hold the same contour, so it is replaced by a duplicate before
        // it is moved.
        contour = contour->Duplicate();
        contour->Move(v);
    };
    if (m_contour)
        moved(m_contour);
    for (SPtr<MbContour>& segment : m_segments)
        moved(segment);
}

namespace {

// Where a contour meets a vertical, corners on it included.
std::vector<MbCrossPoint> meetingsWithVertical(const MbContour& contour, double x)
{
    std::vector<MbCrossPoint> meetings = IntersectTwoCurves(contour, MbLine({x, 0}, MbDirection(0, 1)));
    // Corners are added by hand, segment i beginning at parameter i. One may thus be listed twice,
    // which both callers put up with.
    for (size_t i = 0; i < contour.GetSegmentsCount(); ++i)
        if (const MbCartPoint p = contour.GetBegSegmentPoint(i); std::abs(p.x - x) <= Math::LengthEps)
            meetings.push_back({p, double(i), p.y});
    return meetings;
}

// The pieces of the outline between two verticals, each as long as it hangs together.
std::vector<SPtr<MbContour>> piecesBetween(const MbContour& contour, double x0, double x1)
{
    std::vector<double> cuts;
    for (const double x : {x0, x1})
        for (const MbCrossPoint& meeting : meetingsWithVertical(contour, x))
            cuts.push_back(contour.CorrectParameter(meeting.t1));
    std::sort(cuts.begin(), cuts.end());
    // Measured along the contour, since the same step in parameter can mean very different
    // lengths.
    const auto near = [&](double a, double b) { return contour.CalculateLength(a, b) <= 2 * Math::LengthEps; };
    cuts.erase(std::unique(cuts.begin(), cuts.end(), near), cuts.end());

    const double period = contour.GetTMax();
    // A place at the start of the contour can appear both as the first and as the last cut.
    if (cuts.size() > 1 && near(cuts.front() + period, cuts.back()))
        cuts.pop_back();
    const auto inside = [&](size_t i) { // the stretch that begins at cut i
        const double to = i + 1 < cuts.size() ? cuts[i + 1] : cuts.front() + period;
        // No vertical is crossed between neighbouring cuts, so the middle of a stretch speaks for
        // all of it.
        const double x = contour.PointOn((cuts[i] + to) / 2).x;
        return x >= x0 - Math::LengthEps && x <= x1 + Math::LengthEps;
    };
    // Starting from a stretch outside keeps a piece that runs over the contour's start in one
    // part. A rectangle from 0 to 1000 cut at 200 and 600 has four stretches, the first and third
    // inside; starting at the second gives the top piece, then the bottom one.
    size_t outside = 0;
    while (outside < cuts.size() && inside(outside))
        ++outside;
    if (outside == cuts.size()) // nothing is cut off, or there is nothing to cut
        return {contour.Duplicate()};

    std::vector<SPtr<MbContour>> pieces;
    for (size_t k = 1; k < cuts.size(); ++k) {
        const size_t from = (outside + k) % cuts.size();
        if (!inside(from))
            continue;
        size_t to = from;
        // Joins stretches that follow one another inside, as where the outline only touches a
        // vertical. It ends at the latest at the stretch `outside`.
        while (inside(to % cuts.size()))
            ++to, ++k;
        SPtr<MbCurve> piece = contour.Trimmed(cuts[from], cuts[to % cuts.size()]);
        if (piece && !piece->IsDegenerate())
            pieces.push_back(new MbContour(std::move(piece)));
    }
    return pieces;
}

} // namespace

CCuttedContour verticallyCutContourPart(const MbContour& contour, double x0, double x1, bool startAtZero)
{
    const MbRect box = contour.GetGabarit();
    if (box.IsEmpty() || std::min(x1, box.right) - std::max(x0, box.left) <= Math::LengthEps)
        return {};

    const SPtr<MbRegion> whole = new MbRegion(contour.Duplicate());
    // The strip reaches 1 beyond the box above and below, so that its own ends cut nothing off.
    const SPtr<MbRegion> strip = new MbRegion(createRectContour(MbRect(x0, box.bottom - 1, x1, box.top + 1)));
    SPtr<MbContour> largest;
    for (const SPtr<MbRegion>& part : BooleanRegions({&whole, 1}, {&strip, 1}, bo_Intersect))
        if (!largest || part->GetOutContour()->GetArea() > largest->GetArea())
            largest = part->GetOutContour();
    if (!largest)
        return {};

    // Makes the pieces run counter-clockwise whichever way the given contour runs.
    SPtr<MbContour> outline = contour.Duplicate();
    if (outline->GetSense() < 0)
        outline->Inverse();
    CCuttedContour result(largest, piecesBetween(*outline, x0, x1));
    // Moves by where the part really begins, not by x0. A contour from 300 to 900 cut between 0
    // and 500 moves by -300.
    if (startAtZero)
        result.move({-largest->GetGabarit().left, 0});
    return result;
}

MbRect1D verticallyLinePartInContour(const MbContour& contour, double x)
{
    MbRect1D range;
    // Where a side lies on the vertical, its two corners are among the meetings and give its full
    // extent. A repeated meeting changes nothing.
    for (const MbCrossPoint& meeting : meetingsWithVertical(contour, x))
        range.Include({meeting.p.y, meeting.p.y});
    return range;
}

} // namespace aecmath
