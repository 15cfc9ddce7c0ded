/*
 * Works out which lines the axes and sections of a plan leave on section, facade and projection
 * views. A section view is split into its cut pieces, laid end to end along the view's x axis, and
 * other lines are intersected with these. A facade is treated as a plane to which signed distances
 * are measured. Both yield upright lines from the bottom to the top of the given box, while a
 * projection takes the plan's segments through its camera. For sections on sections and facades,
 * only the nearest pieces count, and the direction of the line is kept.
 */
#include "model/annotation/AxesAndSectionsOnViews.h"

#include "aecmath/Views.h"
#include "base/Assertion.h"
#include "kernel/Contour.h"
#include "kernel/Intersection.h"
#include "model/annotation/EmbeddedShapes.h"
#include "model/annotation/WorkplaneShapes.h"

#include <numbers>

namespace aec::drawing {

namespace {

using aecmath::MetricPrecise;

// How far behind the plane of a facade a point must lie to be hidden.
constexpr double c_planeTolerance = 1.2566370614359173e-6;

// Where a section line shows on a view.
struct Crossing
{
    double x;
    // Set when the upright line has to run from top to bottom instead of upwards.
    bool isReversed;
};

// A piece of a section line that is cut, seen as the view shows it.
struct Cut
{
    const MbCurve& segment;
    MbMatrix frame; // into coordinates in which the piece lies on the x axis, its middle at the origin
    double half;    // of its length
    double x;       // of its middle on the view
    bool isFirst;   // these two are open: the section goes on beyond the ends of its line
    bool isLast;

    bool covers(double position) const
    {
        // Ends count within the tolerance. A middle piece with half 2 covers -2 to 2, the first
        // one everything up to 2, and a section of a single piece covers every position.
        return (isFirst || MetricPrecise(-half) <= position) && (isLast || MetricPrecise(position) <= half);
    }
};

// Every second segment of a stepped section only leads to the next.
bool isJog(const CSection& section, std::size_t segment)
{
    // Segments 0, 2 and 4 cut; 1 and 3 are the steps between them.
    return section.isStepped() && segment % 2 == 1;
}

std::vector<Cut> getCuts(const CSection& view)
{
    const auto contour = view.getElement().asContour();
    std::vector<Cut> cuts;
    double end = 0; // on the view, of the last piece
    for (std::size_t i = 0; contour && i < contour->GetSegmentsCount(); ++i) {
        if (isJog(view, i))
            continue;
        const MbCurve& segment = *contour->GetSegment(i);
        const double half = segment.GetMetricLength() / 2, middle = segment.GetTMid();
        const MbVector centre = segment.PointOn(middle) - MbCartPoint();
        const MbDirection along = segment.Tangent(middle);
        // The first piece starts where its start point falls on its own direction, measured from
        // the plan's origin. From (3, 0) to (7, 0) it has half 2 and its middle at 5. A next piece
        // of length 6 then starts at 7 and has its middle at 10. Steps are skipped above and so
        // take no room on the view.
        if (i == 0)
            end = centre * along - half;
        MbMatrix frame;
        // The middle goes to the origin first, so that the rotation leaves it there.
        frame.Move(-centre);
        frame.Rotate(-along.DirectionAngle());
        cuts.push_back({segment, frame, half, end + half, i == 0, i + 1 == contour->GetSegmentsCount()});
        end += 2 * half;
    }
    return cuts;
}

std::vector<double> findAxisCrossings(const CSection& view, const CAxis& axis)
{
    std::vector<double> positions;
    if (axis.getElement().isEmpty())
        return positions;
    SPtr<MbCurve> line = axis.getElement().curve();
    // An axis that ends short of the section still shows, so a segment is prolonged without end.
    // Other curves keep their extent.
    if (line->IsA() == pt_LineSegment)
        line = new MbLine(line->GetStartPoint(), line->GetEndPoint());
    for (const Cut& cut : getCuts(view)) {
        // Prolonged too, because the outer pieces are open; covers then drops crossings outside
        // the piece.
        const MbLine base(cut.segment.GetStartPoint(), cut.segment.GetEndPoint());
        for (const MbCrossPoint& cross : IntersectTwoCurves(base, *line, Math::LengthEps * 0.05)) {
            const double x = (cross.p * cut.frame).x;
            // Only an axis at a right angle to the piece at the crossing shows. For a curved axis
            // its tangent there decides. The crossing is measured from the middle of the piece,
            // hence the shift by cut.x.
            if (std::abs(line->Tangent(cross.t2) * base.GetDirection()) <= Math::AngleEps && cut.covers(x))
                positions.push_back(x + cut.x);
        }
    }
    return positions;
}

// Whether a piece at a right angle to the x axis reaches it. The first piece of a section is open at its start and the
// last one at its end.
bool reachesAxis(double from, double to, bool isFirst, bool isLast)
{
    if (isFirst && isLast)
        return true;
    // The arguments are heights over the axis. A first piece from 1 to 3 reaches it when prolonged
    // backwards past 1, as (3 - 1) * 3 > 0; one from 3 to 1 doesn't, because its closed end stops
    // at 1. For a last piece it is the other way round, and a middle one must have its ends on
    // opposite sides.
    return isFirst ? (to - from) * to > 0 : isLast ? (from - to) * from > 0 : from * to < 0;
}

std::vector<Crossing> findSectionCrossings(const CSection& view, const CSection& section)
{
    const auto contour = section.getElement().asContour();
    std::vector<Crossing> found;
    double nearest = MB_MAXDOUBLE;
    for (const Cut& cut : getCuts(view)) {
        for (std::size_t i = 0; contour && i < contour->GetSegmentsCount(); ++i) {
            const MbCurve& segment = *contour->GetSegment(i);
            // In this frame y is the distance from the cutting piece and x the place along it.
            const MbCartPoint from = segment.GetStartPoint() * cut.frame, to = segment.GetEndPoint() * cut.frame;
            if (isJog(section, i) || !cut.covers(from.x) || !cut.covers(to.x))
                continue;
            const bool isUpright = MetricPrecise(from.x) == to.x;
            // Touching or crossing counts as 0, otherwise the nearer end decides.
            double distance = from.y * to.y <= 0 ? 0 : std::min(std::abs(from.y), std::abs(to.y));
            if (isUpright && reachesAxis(from.y, to.y, i == 0, i + 1 == contour->GetSegmentsCount()))
                distance = 0;
            // The nearest distance is shared by all cuts. A nearer piece discards what was found
            // farther away, even if it is slanted and adds nothing itself: after an upright piece
            // at 4, a slanted one at 1 leaves the list empty.
            if (MetricPrecise(distance) < nearest) {
                nearest = distance;
                found.clear();
            }
            const double x = from.x + cut.x;
            const auto isThere = [&](const Crossing& other) { return MetricPrecise(other.x) == x; };
            // Neighbouring cuts share an end on the view and could both find the same place; the
            // first one found stays, with its direction.
            if (isUpright && MetricPrecise(distance) == nearest && std::none_of(found.begin(), found.end(), isThere))
                found.push_back({x, from.y > to.y});
        }
    }
    return found;
}

std::vector<Crossing> findFacadeCrossings(const CFacade& view, const CSection& section, double height)
{
    const MbPlacement3D plane = view.getPlacement();
    const auto contour = section.getElement().asContour();
    std::vector<Crossing> found;
    double nearest = MB_MAXDOUBLE;
    for (std::size_t i = 0; contour && i < contour->GetSegmentsCount(); ++i) {
        const MbCartPoint start = contour->GetSegment(i)->GetStartPoint(), end = contour->GetSegment(i)->GetEndPoint();
        if (isJog(section, i) || MbDirection(start, end).IsDegenerate())
            continue;
        const MbCartPoint3D from(start.x, start.y, height), to(end.x, end.y, height);
        const auto distanceTo = [&](const MbCartPoint3D& point) {
            const double distance = plane.DistanceToPoint(point);
            // Without this, rounding noise could put a point that lies in the plane on one side of
            // it.
            return std::abs(distance) <= c_planeTolerance ? 0 : distance;
        };
        const double before = distanceTo(from), behind = distanceTo(to);
        // Ends at 2 and -1 cross the plane, as do 0 and -1. Equal distances mean a piece parallel
        // to the plane, which never crosses, even when it lies in it.
        const bool isCrossing = before * behind <= 0 && !aecmath::isEqual(before, behind);
        if (!isCrossing && before > 0)
            continue; // on the viewer's side
        const double distance = isCrossing ? 0 : std::min(std::abs(before), std::abs(behind));
        if (MetricPrecise(distance) > nearest)
            continue;
        if (MetricPrecise(distance) < nearest)
            found.clear();
        // Updated before the angle is checked, so a slanted piece also hides those behind it.
        nearest = distance;
        const double angle = (to - from).Angle(plane.GetAxisZ());
        // Only a piece along the plane's normal, in either direction, shows as an upright line.
        if (aecmath::isEqual(angle, 0) || aecmath::isEqual(angle, std::numbers::pi))
            found.push_back({plane.VectorProjection(from - MbCartPoint3D()).x, behind > before});
    }
    return found;
}

SPtr<MbCurve> uprightLine(double x, const MbCube& box)
{
    return new MbLineSegment({x, box.pmin.z}, {x, box.pmax.z});
}

ViewLines uprightContours(const std::vector<Crossing>& crossings, const MbCube& box)
{
    ViewLines lines;
    for (const Crossing& crossing : crossings) {
        const SPtr<MbCurve> line = uprightLine(crossing.x, box);
        if (crossing.isReversed)
            line->Inverse();
        lines.push_back(new MbContour(line));
    }
    return lines;
}

// A straight piece of the plan at height 0, as a view of the whole building shows it.
SPtr<MbCurve> project(const MbCurve& line, const CEmbeddedView& view)
{
    const auto type = aecmath::eProjectionType(view.getProjectionType());
    const auto orientation = aecmath::eOrientation(view.getOrientation());
    const MbPlacement3D camera =
        aecmath::getCameraDir(type, orientation, aecmath::eViewDirection(view.getViewDirection()));
    const MbMatrix oblique = aecmath::getObliqueTransform(type, orientation);
    const auto toView = [&](const MbCartPoint& point) {
        // The oblique matrix comes after the camera's projection, as it works on the flat result.
        // Projecting the two ends is enough because a straight piece stays straight.
        return MbCartPoint() + camera.VectorProjection({point.x, point.y, 0}) * oblique;
    };
    return new MbLineSegment(toView(line.GetStartPoint()), toView(line.GetEndPoint()));
}

} // namespace

ViewLines calculateAxisOnSectionView(const CAxis* pAxisToCalc, const CSection* pSectionView, const MbCube& box)
{
    AEC_ASSERT(pAxisToCalc != nullptr && pSectionView != nullptr);
    ViewLines lines;
    for (const double x : findAxisCrossings(*pSectionView, *pAxisToCalc))
        lines.push_back(uprightLine(x, box));
    return lines;
}

ViewLines calculateAxisOnFacadeView(const CAxis* pAxisToCalc, const CFacade* pFacadeView, const MbCube& box)
{
    AEC_ASSERT(pAxisToCalc != nullptr && pFacadeView != nullptr);
    const auto axis = pAxisToCalc->getElement().asLineSegment();
    if (!axis)
        return {};
    const MbPlacement3D plane = pFacadeView->getPlacement();
    const MbCartPoint start = axis->GetPoint1(), end = axis->GetPoint2();
    const MbCartPoint3D from(start.x, start.y, box.pmin.z), to(end.x, end.y, box.pmin.z);
    const MbVector along(plane.GetAxisX().x, plane.GetAxisX().y);
    const MbDirection direction = axis->GetDirection();
    // The absolute value makes both directions of the axis alike: with the facade along (1, 0),
    // (0, 1) and (0, -1) both give pi/2.
    const double angle = std::atan2(std::abs(direction | along), direction * along);
    // Both ends must be on that side. An axis that passes through the plane still shows, but
    // unlike on a section view it isn't prolonged to reach it.
    const bool isHidden = plane.PointRelative(from, c_planeTolerance) == 1 && // on the viewer's side
                          plane.PointRelative(to, c_planeTolerance) == 1;
    if (!aecmath::isEqual(angle, std::numbers::pi / 2) || isHidden)
        return {};
    return {uprightLine(plane.VectorProjection(from - MbCartPoint3D()).x, box)};
}

ViewLines calculateAxisOnProjectionView(const CAxis& axis, const CEmbeddedView& view)
{
    const auto line = axis.getElement().asLineSegment();
    return line ? ViewLines{project(*line, view)} : ViewLines{};
}

ViewLines calculateSectionOnSectionView(const CSection* pSectionToCalc, const CSection* pSectionView, const MbCube& box)
{
    AEC_ASSERT(pSectionToCalc != nullptr && pSectionView != nullptr);
    // Recognised by address, so a section isn't drawn on its own view.
    if (pSectionToCalc == pSectionView)
        return {};
    return uprightContours(findSectionCrossings(*pSectionView, *pSectionToCalc), box);
}

ViewLines calculateSectionOnFacadeView(const CSection* pSectionToCalc, const CFacade* pFacadeView, const MbCube& box)
{
    AEC_ASSERT(pSectionToCalc != nullptr && pFacadeView != nullptr);
    return uprightContours(findFacadeCrossings(*pFacadeView, *pSectionToCalc, box.pmin.z), box);
}

ViewLines calculateSectionOnProjectionView(const CSection& section, const CEmbeddedView& view)
{
    // The steps of a stepped section are projected too, and the pieces form one contour. A section
    // without a contour still yields one entry, an empty contour, where an axis without a segment
    // yields an empty list.
    const SPtr<MbContour> lines = new MbContour();
    if (const auto contour = section.getElement().asContour())
        for (const SPtr<MbCurve>& segment : contour->GetSegments())
            lines->SegmentsAdd(project(*segment, view));
    return {lines};
}

} // namespace aec::drawing
