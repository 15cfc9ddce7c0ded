/*
 * Finds places on curves in space, compares and converts them, and sets up frames for sections and
 * route pieces. Contours are recognised by their type and handled segment by segment, where needed
 * by recursion. The upright frames come from one helper, which sections call with the axis
 * reversed and routes with the direction as it is. To fit a riser, the code looks for a
 * neighbouring run that isn't vertical, makes a route frame from its tangent and turns the riser's
 * frame to it.
 */
#include "aecmath/Curves3D.h"

#include "aecmath/CommonIntervals.h"
#include "base/Exceptions.h"
#include "kernel/Line3D.h"

namespace aecmath {

MbCartPoint3D getMiddlePoint(const MbCurve3D& curve)
{
    // The middle parameter won't do: in a contour of 1 m and 9 m it is the joint, while half the
    // length lies 4 m into the second segment.
    double t = curve.GetTMin();
    curve.DistanceAlong(t, curve.GetMetricLength() / 2);
    return curve.PointOn(t);
}

std::optional<double> getCurveT(const MbCurve3D& curve, const MbCartPoint3D& point, std::optional<double> near,
                                double eps)
{
    // A curve that is no contour ignores `near` and gives its nearest projection.
    if (curve.IsA() != st_Contour3D)
        return curve.IsPointOn(point, eps) ? std::optional(curve.NearPointProjection(point)) : std::nullopt;
    const auto& contour = static_cast<const MbContour3D&>(curve);
    std::optional<double> best;
    // The segment isn't told `near`, which is a parameter of the whole contour. Its own result is
    // converted before it is compared. On a closed contour of four segments the starting point is
    // found at 0 and at 4; `near` = 3.9 chooses 4, no `near` chooses 0. Of two equally near places
    // the earlier one stays.
    for (size_t i = 0; i < contour.GetSegmentsCount(); ++i)
        if (const auto own = getCurveT(*contour.GetSegment(i), point, {}, eps)) {
            const double t = contour.GetContourParameter(i, *own);
            if (!best || (near && std::abs(t - *near) < std::abs(*best - *near)))
                best = t;
        }
    return best;
}

bool areEqualCurves(const MbCurve3D* a, const MbCurve3D* b, bool mayBeReversed, double eps)
{
    if (!a || !b)
        return a == b;
    if (a->IsSame(*b, eps))
        return true;
    if (!mayBeReversed)
        return false;
    // The copy is what gets reversed, so the caller's curve keeps its direction.
    const SPtr<MbCurve3D> reversed = b->Duplicate();
    reversed->Inverse();
    return a->IsSame(*reversed, eps);
}

CommonIntervals calculateCurves3DCommonIntervals(const MbCurve3D& a, const MbCurve3D& b, double eps)
{
    CommonIntervals result;
    // Needed only for the second call, as the shared stretches are reported in parameters of the
    // first curve. onlySecond is in those of the second.
    std::vector<MbRect1D> commonOfSecond;
    splitByCommonParts(a, b, eps, result.common, &result.onlyFirst);
    splitByCommonParts(b, a, eps, commonOfSecond, &result.onlySecond);
    return result;
}

bool hasOverlapedParts(const MbContour3D& contour)
{
    std::vector<MbRect1D> common;
    for (size_t i = 1; i < contour.GetSegmentsCount() && common.empty(); ++i) {
        const MbCurve3D &before = *contour.GetSegment(i - 1), &next = *contour.GetSegment(i);
        // A piece that leads back leaves the joint against the direction in which the one before
        // arrived. Straight continuations and right angles are passed over without the costlier
        // comparison, and the loop ends with the first overlap.
        if (before.GetLimitTangent(2) * next.GetLimitTangent(1) < 0)
            splitByCommonParts(before, next, defaultTolerance, common);
    }
    return !common.empty();
}

SPtr<MbCurve3D> makeOffset(const MbCurve3D& curve, const MbVector3D& shift)
{
    SPtr<MbCurve3D> copy = curve.Duplicate();
    copy->Move(shift);
    return copy;
}

SPtr<MbContour3D> curveToContour(const SPtr<MbCurve3D>& curve)
{
    // The same object is returned, not a copy, so changes to the result show in the given contour.
    if (curve && curve->IsA() == st_Contour3D)
        return boost::static_pointer_cast<MbContour3D>(curve);
    SPtr<MbContour3D> contour = new MbContour3D;
    contour->AddSegment(curve);
    return contour;
}

SPtr<MbContour3D> create3DContourFrom2DContour(const MbContour& contour, double z)
{
    return curveToContour(MakeCurve3D(contour, MbPlacement3D(MbCartPoint3D(0, 0, z))));
}

// The curves are dereferenced unchecked, so none of them may be null. Results keep the order of
// the input.
std::vector<SPtr<const MbCurve3D>> make3D(std::span<const SPtr<const MbCurve>> curves, const MbPlacement3D& placement)
{
    std::vector<SPtr<const MbCurve3D>> result;
    result.reserve(curves.size());
    for (const auto& curve : curves)
        result.push_back(MakeCurve3D(*curve, placement));
    return result;
}

SPtr<MbContour> projectContourOnPlane(const MbContour3D& contour, const MbPlacement3D& placement)
{
    SPtr<MbContour> result = new MbContour;
    for (const auto& segment : contour.GetSegments())
        result->SegmentsAdd(segment->GetProjection(placement));
    return result;
}

// Unlike its counterpart for plane curves, this hands out the given curves themselves, not copies.
// A null curve gives a list with one null in it.
std::vector<SPtr<MbCurve3D>> getSimpleCurves(const SPtr<MbCurve3D>& curve)
{
    if (!curve || curve->IsA() != st_Contour3D)
        return {curve};
    std::vector<SPtr<MbCurve3D>> curves;
    for (const auto& segment : static_cast<const MbContour3D&>(*curve).GetSegments())
        for (auto& simple : getSimpleCurves(segment))
            curves.push_back(std::move(simple));
    return curves;
}

std::vector<SPtr<MbCurve3D>> joinStraightCurves(std::span<const SPtr<MbCurve3D>> curves)
{
    std::vector<SPtr<MbCurve3D>> result;
    for (const auto& curve : curves) {
        // Compares with the last result, not the last input, so a longer run keeps growing into
        // one segment.
        if (!result.empty() && curve->IsStraight() && result.back()->IsStraight()) {
            const MbCurve3D& last = *result.back();
            const MbVector3D u = last.GetLimitTangent(2), v = curve->GetLimitTangent(1);
            // Lying on one line isn't enough, as that also holds for opposite directions. A path
            // from 0 to 10 and back to 4 would shrink to 0-4 and lose its turn.
            if (last.GetLimitPoint(2) == curve->GetLimitPoint(1) && u.Colinear(v) && u * v > 0) {
                SPtr<MbCurve3D> both = new MbLineSegment3D(last.GetLimitPoint(1), curve->GetLimitPoint(2));
                // The new segment bears the name of the first piece; those of the later ones are
                // dropped. The given curves stay unchanged.
                both->SetCurveName(last.GetCurveName());
                result.back() = std::move(both);
                continue;
            }
        }
        result.push_back(curve);
    }
    return result;
}

SPtr<MbContour3D> createContour3D(std::span<const SPtr<MbCurve3D>> curves)
{
    return new MbContour3D(std::vector(curves.begin(), curves.end()));
}

namespace {

// True for up and down alike.
bool isVertical(const MbVector3D& v)
{
    return v.Colinear(MbVector3D::zAxis);
}

// A frame whose Y axis points as far up as Z allows, and along the world's Y when Z is vertical.
MbPlacement3D uprightFrame(const MbCartPoint3D& origin, const MbVector3D& axisZ)
{
    // Takes the part of the world's Z at right angles to the axis. For a vertical axis that part
    // would be zero, hence the other choice.
    const MbVector3D y = isVertical(axisZ) ? MbVector3D::yAxis : MbVector3D::zAxis.NormalComponent(axisZ);
    // X follows from Y and Z, which makes the frame right-handed: with Z = (1, 0, 0) and Y = (0,
    // 0, 1), X is (0, 1, 0).
    return MbPlacement3D(y | axisZ, y, origin);
}

} // namespace

MbPlacement3D calculatePlacementOnBaseline(const MbCurve3D& axis, double t)
{
    const MbVector3D along = axis.Tangent(t);
    // Without a direction there is no Z axis to build the frame on.
    if (along.IsZero())
        AEC_THROW(aec::MathException, L"A section has no direction on an axis without length");
    // An axis along +X gives Z = (-1, 0, 0), Y = (0, 0, 1) and X = (0, -1, 0).
    return uprightFrame(axis.PointOn(t), -along);
}

MbPlacement3D calculateShapeSectionProfilePlacement(const MbCurve3D& axis, double t, const MbPlacement& section)
{
    // The section's axes and origin are read as coordinates in this frame, so it stays in the
    // plane normal to the axis. An origin of (0, 50) moves it 50 along the frame's Y.
    const MbPlacement3D frame = calculatePlacementOnBaseline(axis, t);
    return MbPlacement3D(frame.VectorOn(section.GetAxisX()), frame.VectorOn(section.GetAxisY()),
                         frame.PointOn(section.GetOrigin()));
}

MbPlacement3D calculateTangentPlacement(const MbCurve3D& axis)
{
    return calculatePlacementOnBaseline(axis, axis.GetTMin());
}

MbPlacement3D createRoutePlacement(const MbVector3D& direction)
{
    return uprightFrame({}, direction);
}

MbPlacement3D tuneRouteVerticalPlace(const MbPlacement3D& vertical, const MbPlacement3D& neighbour)
{
    const MbVector3D& riser = vertical.GetAxisZ();
    // Only the part of the neighbour's direction across the riser says which way to turn. If the
    // neighbour runs along the riser too, nothing is left and the frame is returned as it came.
    const MbVector3D run = neighbour.GetAxisZ().NormalComponent(riser);
    // A bend from +X to up carries an upward Y over to -X, and a bend from +X to down carries it
    // to +X. So the sign depends on whether the riser climbs.
    const MbVector3D y = riser.z > 0 ? -run : run;
    return run.IsZero() ? vertical : MbPlacement3D(y | riser, y, vertical.GetOrigin());
}

// At a joint, which two segments hold, the earlier one is found.
std::optional<size_t> findContourSegment(const MbContour3D& contour, const MbCartPoint3D& point, double eps)
{
    for (size_t i = 0; i < contour.GetSegmentsCount(); ++i)
        if (contour.GetSegment(i)->IsPointOn(point, eps))
            return i;
    return std::nullopt;
}

namespace {

// Walks from the segment nearest to the point, which counts itself, in steps of 1 or -1. A curved
// segment is accepted even if it starts vertically. The result is the contour's own segment, not a
// copy.
SPtr<MbCurve3D> findNonVertical(const MbCartPoint3D& point, const MbContour3D& contour, int step)
{
    const size_t count = contour.GetSegmentsCount();
    if (count == 0)
        return nullptr;
    // Going below 0 wraps round to a number beyond the last segment.
    for (size_t i = contour.FindSegment(contour.NearPointProjection(point)).first; i < count; i += size_t(step))
        if (const SPtr<MbCurve3D>& segment = contour.GetSegment(i);
            !segment->IsStraight() || !isVertical(segment->GetLimitTangent(1)))
            return segment;
    return nullptr;
}

} // namespace

SPtr<MbCurve3D> findPrevNonVertical(const MbCartPoint3D& point, const MbContour3D& contour)
{
    return findNonVertical(point, contour, -1);
}
SPtr<MbCurve3D> findNextNonVertical(const MbCartPoint3D& point, const MbContour3D& contour)
{
    return findNonVertical(point, contour, 1);
}

bool tuneToNearestRun(MbPlacement3D& vertical, const MbCartPoint3D& point, const MbContour3D& contour)
{
    const SPtr<MbCurve3D> previous = findPrevNonVertical(point, contour);
    const SPtr<MbCurve3D> run = previous ? previous : findNextNonVertical(point, contour);
    // Takes the tangent at the end that faces the riser: the last one of a run before it, the
    // first one of a run after it. For an arc the two differ. Without a run the frame stays
    // untouched.
    if (run)
        vertical = tuneRouteVerticalPlace(vertical, createRoutePlacement(run->GetLimitTangent(previous ? 2 : 1)));
    return run != nullptr;
}

} // namespace aecmath
