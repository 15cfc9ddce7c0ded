/*
 * Translates between references to pieces of a contour and the points or curves they stand for.
 * Going forward, a reference is first checked against the profile's contours, then read from the
 * segment or, for points of arcs, through getArcPoint. Going back, the searches walk a contour's
 * segments in order and stop at the first match. Both directions share getArcPoint, so a point
 * found on an arc gets the kind that would give it again.
 */
#include "model/profiles/ProfileItemGeometry.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "kernel/Arc.h"
#include "kernel/Line.h"
#include "model/profiles/UserDefinedSectionProfile.h"

#include <algorithm>
#include <numbers>

namespace aec {

namespace {

const MbArc* asArc(const MbCurve* curve)
{
    return curve && curve->IsA() == pt_Arc ? static_cast<const MbArc*>(curve) : nullptr;
}

// The segment of a contour that exists, or null.
const MbContour* findContour(const CUserDefinedSectionProfile& profile, const ProfileItemRef& item)
{
    // Any list but 0 reads the inner contours, even 2. A new reference is turned down by its
    // contour index, the largest number there is.
    const auto& contours = profile.getContours(item.contourList != 0);
    if (item.contourIndex >= contours.size())
        return nullptr;
    const MbContour* contour = contours[item.contourIndex].get();
    return contour && item.segmentIndex < contour->GetSegmentsCount() ? contour : nullptr;
}

bool isSound(const MbContour* contour)
{
    return contour && contour->GetSegmentsCount() > 0 && !contour->IsDegenerate();
}

} // namespace

SPtr<MbCurve> getItemSegment(const CUserDefinedSectionProfile& profile, const ProfileItemRef& item)
{
    const MbContour* contour = findContour(profile, item);
    const SPtr<MbCurve> segment = contour ? contour->GetSegment(item.segmentIndex) : nullptr;
    return segment ? segment->Duplicate() : nullptr;
}

std::optional<MbCartPoint> getItemPoint(const CUserDefinedSectionProfile& profile, const ProfileItemRef& item)
{
    const MbContour* contour = findContour(profile, item);
    if (!contour)
        return std::nullopt;
    const SPtr<MbCurve>& segment = contour->GetSegment(item.segmentIndex);
    // A segment that is no arc becomes null here, and getArcPoint answers that with no point.
    if (isArcPointKind(item.itemKind))
        return getArcPoint(asArc(segment.get()), item.itemKind);
    if (item.itemKind == e_Curve || item.itemKind == e_LineMiddlePoint)
        return segment->GetMiddlePoint();
    return item.itemKind == e_StartPoint ? std::optional(segment->GetStartPoint()) : std::nullopt;
}

std::optional<MbCartPoint> getArcPoint(const MbArc* arc, std::int32_t kind)
{
    if (!arc || !arc->IsCircle())
        return std::nullopt;
    if (kind == e_CentrePoint)
        return arc->GetCentre();
    // An open arc has a middle besides its centre; a closed one has the four quarter points
    // instead.
    if (!arc->IsClosed())
        return kind == e_ArcMiddlePoint ? std::optional(arc->GetMiddlePoint()) : std::nullopt;
    if (kind < e_CirclePoint0 || kind > e_CirclePoint270)
        return std::nullopt;
    // Kind 5 gives (5 - 4) * pi / 2, a quarter turn, so the point lies one radius from the centre
    // along Y. Angles count from the X axis of the contour's coordinates, wherever the circle
    // starts.
    const double angle = (kind - e_CirclePoint0) * std::numbers::pi / 2;
    return arc->GetCentre() + MbVector(std::cos(angle), std::sin(angle)) * arc->GetRadius();
}

eProfileItemKind getArcItemKind(const MbArc* arc, const MbCartPoint& point, bool excludesCentre)
{
    // A kind that the arc lacks yields an empty optional, which equals no point, so null and
    // ellipses end at e_NoItem.
    for (const eProfileItemKind kind :
         {e_CentrePoint, e_CirclePoint0, e_CirclePoint90, e_CirclePoint180, e_CirclePoint270, e_ArcMiddlePoint})
        if (const auto place = getArcPoint(arc, kind); place == point && !(excludesCentre && kind == e_CentrePoint))
            return kind;
    return e_NoItem;
}

bool findContourPointItem(const MbContour* contour, const MbCartPoint& point, ConstraintShapeItem& item,
                          std::span<const std::uint32_t> allowedKinds, bool excludesCentre)
{
    if (!isSound(contour))
        return false;
    for (std::size_t i = 0; i < contour->GetSegmentsCount(); ++i) {
        const MbCurve& segment = *contour->GetSegment(i);
        eProfileItemKind kind = e_NoItem;
        if (const MbArc* arc = asArc(&segment))
            kind = getArcItemKind(arc, point, excludesCentre);
        else if (segment.IsA() == pt_LineSegment)
            kind = segment.GetMiddlePoint() == point ? e_LineMiddlePoint : e_NoItem;
        else
            AEC_FAIL("Unexpected curve type");
        // The start comes last: where a circle starts at one of its quarter points, the quarter
        // point is the kind reported.
        if (kind == e_NoItem && segment.GetStartPoint() == point)
            kind = e_StartPoint;
        // A segment offers one kind at most. If that isn't allowed, the search goes on with the
        // next segment, and item stays as it was until a match is found.
        if (kind != e_NoItem && (allowedKinds.empty() || std::count(allowedKinds.begin(), allowedKinds.end(), kind))) {
            item.itemKind = kind;
            item.segmentIndex = std::int32_t(i);
            return true;
        }
    }
    return false;
}

bool findContourSegmentItem(const MbContour* contour, const MbCartPoint& point,
                            std::span<const MbePlaneType> allowedTypes, ConstraintShapeItem& item)
{
    if (!isSound(contour))
        return false;
    for (std::size_t i = 0; i < contour->GetSegmentsCount(); ++i) {
        const MbCurve& segment = *contour->GetSegment(i);
        // An empty list of types allows nothing here, unlike the empty list of kinds above. At a
        // corner two segments are near enough, and the earlier one wins if its type is allowed.
        if (std::count(allowedTypes.begin(), allowedTypes.end(), segment.IsA()) &&
            segment.DistanceToPoint(point) < aecmath::MetricPrecise::epsilon()) {
            item.itemKind = e_Curve;
            item.segmentIndex = std::int32_t(i);
            return true;
        }
    }
    return false;
}

} // namespace aec
