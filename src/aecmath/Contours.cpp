/*
 * Makes, compares, combines and measures plane outlines. Contours are single outlines; for set
 * operations they are wrapped into regions, which may have holes, and given to BooleanRegions,
 * whose result is a list because one operation can leave several pieces. Functions that take a
 * contour by plain reference change it in place, the others return new objects. A null pointer or
 * an empty optional tells that there is no answer.
 */
#include "aecmath/Contours.h"

#include "aecmath/Curves.h"
#include "aecmath/Precise.h"
#include "kernel/Arc.h"
#include "kernel/CurveBoundedSurface.h"

namespace aecmath {

SPtr<MbContour> createClosedContourByPoints(std::span<const MbCartPoint> points)
{
    return MbContour::Polyline(points, true);
}

SPtr<MbContour> createCircleContour(double diameter)
{
    return new MbContour(SPtr<MbCurve>(new MbArc(diameter / 2)));
}

SPtr<MbContour> createRectContour(const MbRect& rect)
{
    // A rectangle without width or height encloses nothing, so callers must be ready for null.
    // createUnionContour passes over such entries.
    if (rect.IsDegenerateX() || rect.IsDegenerateY())
        return nullptr;
    const MbCartPoint corners[] = {rect.GetVertex(0), rect.GetVertex(1), rect.GetVertex(2), rect.GetVertex(3)};
    return MbContour::Polyline(corners, true);
}

bool isStraightContour(const MbContour& contour)
{
    // A contour without segments doesn't count as straight.
    return contour.GetSegmentsCount() > 0 && !contour.IsAnyCurvilinear();
}

bool isAxisAlignedSegment(const MbCurve& segment, const MbPlacement& placement)
{
    const MbDirection along = segment.GetLimitTangent(1);
    return segment.IsStraight() && (along.Colinear(placement.GetAxisX()) || along.Colinear(placement.GetAxisY()));
}

double getGreatestGap(const MbContour& contour)
{
    // A thousandth of the diagonal, but at most 1: a diagonal of 500 gives 0.5, one of 5000 gives
    // 1. Small outlines so keep their short details.
    return std::min(contour.GetGabarit().GetDiagonal() / 1000, 1.0);
}

void removeContourGaps(MbContour& contour, bool closed)
{
    contour.RemoveGaps(getGreatestGap(contour), closed);
}

bool areSameOutlines(const MbContour& a, const MbContour& b)
{
    const auto &first = a.GetSegments(), &second = b.GetSegments();
    const auto isSame = [](const SPtr<MbCurve>& x, const SPtr<MbCurve>& y) { return x->IsSame(*y, defaultTolerance); };
    if (first.size() != second.size())
        return false;
    // Closed outlines may start at different corners, so each segment of the second is tried as
    // the start. For A B C D against C D A B the match begins at place 2: A B is compared with the
    // end of the second list, then C D with its beginning. Lists that run in opposite order are
    // not turned round.
    for (auto begin = second.begin(); begin != second.end(); ++begin) {
        const auto rest = first.begin() + (second.end() - begin);
        if (isSame(first.front(), *begin) && std::equal(first.begin(), rest, begin, isSame) &&
            std::equal(rest, first.end(), second.begin(), isSame))
            return true;
    }
    // Reached with equal sizes only, so this is true just when both are empty.
    return first.empty();
}

void alignTheContourToZeroByOX(MbContour& contour)
{
    // Only x changes: the left edge comes to 0, and heights stay.
    if (const MbRect rect = contour.GetGabarit(); !rect.IsEmpty())
        contour.Move({-rect.left, 0});
}

std::vector<SPtr<MbContour>> transformContours(std::span<const SPtr<MbContour>> contours, const MbMatrix& matrix)
{
    std::vector<SPtr<MbContour>> result;
    for (const auto& contour : contours) {
        // The copy is transformed, so the caller's contours keep their place.
        result.push_back(contour->Duplicate());
        result.back()->Transform(matrix);
    }
    return result;
}

std::optional<MbCartPoint> getAnyPointInsideContour(const MbContour& contour)
{
    return getAnyPointInsideRegion(MbRegion(contour.Duplicate()));
}

// Half way along the widest stretch that a level line has inside the region.
std::optional<MbCartPoint> getAnyPointInsideRegion(const MbRegion& region)
{
    const MbRect rect = region.GetGabarit();
    std::optional<MbCartPoint> best;
    // Starting from the tolerance instead of 0 leaves out stretches too short to hold a point
    // clearly inside.
    double width = Math::LengthEps;
    for (const double part : {0.5, 0.3, 0.7, 0.1, 0.9, 0.02, 0.98}) {
        const MbLine level({rect.left, rect.bottom + part * rect.Height()}, MbDirection());
        std::vector<MbCrossPoint> crossings;
        for (const SPtr<MbContour>& contour : region.GetContours())
            std::ranges::move(IntersectTwoCurves(level, *contour), std::back_inserter(crossings));
        // Crossings come contour by contour, holes included, and must be in order along the line
        // before neighbours can be paired. With crossings at 0, 4, 6 and 16 and a hole from 4 to
        // 6, the middle at 5 is refused and the stretch of 10 wins with its middle at 11.
        std::ranges::sort(crossings, {}, &MbCrossPoint::t1);
        for (size_t i = 1; i < crossings.size(); ++i) {
            const MbCartPoint middle = (crossings[i - 1].p + crossings[i].p) * 0.5;
            const double stretch = crossings[i].t1 - crossings[i - 1].t1;
            if (stretch > width && region.PointLocation(middle) == loc_InItem) {
                width = stretch;
                best = middle;
            }
        }
        // Further levels are tried only when this one gave nothing, so the answer is the widest
        // stretch of one level and not of the whole region.
        if (best)
            return best;
    }
    return best;
}

bool isCurveInContour(const MbCurve& curve, const MbContour& contour, double eps)
{
    // Between neighbouring cuts the curve stays on one side of the outline, so one point from the
    // middle of each piece decides for all of it. Running along the outline counts as inside,
    // since only loc_OutOfItem fails.
    std::vector<double> cuts{curve.GetTMin(), curve.GetTMax()};
    for (const MbCrossPoint& crossing : IntersectTwoCurves(curve, contour))
        cuts.push_back(crossing.t1);
    for (const SPtr<MbCurve>& segment : contour.GetSegments()) // common stretches begin and end at corners
        if (curve.IsPointOn(segment->GetStartPoint()))
            cuts.push_back(curve.PointProjection(segment->GetStartPoint()));
    // Corners of a contour lie at whole parameters, so these are the inner ones.
    for (double corner = 1; curve.IsA() == pt_Contour && corner < curve.GetTMax(); ++corner)
        cuts.push_back(corner);
    std::sort(cuts.begin(), cuts.end());
    for (size_t i = 1; i < cuts.size(); ++i)
        if (curve.CalculateLength(cuts[i - 1], cuts[i]) > 2 * Math::LengthEps &&
            contour.PointLocation(curve.PointOn((cuts[i - 1] + cuts[i]) / 2), eps) == loc_OutOfItem)
            return false;
    return true;
}

SPtr<MbContour> createUnionContour(std::span<const SPtr<MbContour>> contours)
{
    std::vector<SPtr<MbRegion>> regions;
    for (const auto& contour : contours)
        if (contour)
            regions.push_back(new MbRegion(contour));
    const auto whole = unionRegions(regions);
    // Null if the contours fall into separate pieces or none were given. Only the outer outline is
    // returned, so holes that the union encloses are lost.
    return whole.size() == 1 ? whole.front()->GetOutContour() : nullptr;
}

SPtr<MbContour> createUnionContour(const SPtr<MbContour>& a, const SPtr<MbContour>& b)
{
    const SPtr<MbContour> both[] = {a, b};
    return createUnionContour(both);
}

std::vector<SPtr<MbRegion>> unionRegions(std::span<const SPtr<MbRegion>> regions)
{
    return BooleanRegions(regions, {}, bo_Union);
}

std::vector<SPtr<MbRegion>> regionDifference(std::span<const SPtr<MbContour>> outer,
                                             std::span<const SPtr<MbContour>> inner)
{
    const auto regionsOf = [](std::span<const SPtr<MbContour>> contours) {
        std::vector<SPtr<MbRegion>> regions;
        for (const auto& contour : contours)
            regions.push_back(new MbRegion(contour));
        return regions;
    };
    return BooleanRegions(regionsOf(outer), regionsOf(inner), bo_Difference);
}

bool areRegionsIntersected(std::span<const SPtr<MbRegion>> regions)
{
    for (size_t i = 0; i < regions.size(); ++i)
        for (size_t k = i + 1; k < regions.size(); ++k) {
            // The boxes are a cheap test that spares most distant pairs the costly intersection.
            if (!regions[i]->GetGabarit().IsIntersect(regions[k]->GetGabarit()))
                continue;
            // Where neighbours touch, rounding leaves slivers.
            const auto isMoreThanSliver = [](const SPtr<MbRegion>& shared) {
                // Twice the area over the perimeter is about the width of a thin strip: 100 by 2
                // gives 400 / 204, nearly 2. So the tolerance works as a least width, however long
                // the strip is.
                return 2 * shared->GetArea() > meetingTolerance * shared->GetOutContour()->GetMetricLength();
            };
            const auto common = BooleanRegions({&regions[i], 1}, {&regions[k], 1}, bo_Intersect);
            if (std::any_of(common.begin(), common.end(), isMoreThanSliver))
                return true;
        }
    return false;
}

double regionsArea(std::span<const SPtr<MbRegion>> regions)
{
    // A plain sum: where regions overlap, the shared part counts more than once.
    double area = 0;
    for (const auto& region : regions)
        area += region->GetArea();
    return area;
}

MbCartPoint calculateRegionsCenterOfMass(std::span<const SPtr<MbRegion>> regions)
{
    MbCartPoint sum;
    double area = 0;
    for (const auto& region : regions) {
        const double own = region->GetArea();
        // Each centre weighs as much as its area: areas of 1 at x 0 and 3 at x 4 give 12 / 4 = 3.
        // Without any area the division is skipped and a default point returned.
        sum = sum + region->GetWeightCentre() * own;
        area += own;
    }
    return area > 0 ? sum * (1 / area) : MbCartPoint();
}

MbRect getRegionsGabarit(std::span<const SPtr<MbRegion>> regions)
{
    MbRect rect;
    for (const auto& region : regions)
        region->AddYourGabaritTo(rect);
    return rect;
}

SPtr<MbCurveBoundedSurface> createBoundedPlane(const SPtr<MbContour>& contour, const MbPlane& plane)
{
    return new MbCurveBoundedSurface(plane.Duplicate(), {contour});
}

} // namespace aecmath
