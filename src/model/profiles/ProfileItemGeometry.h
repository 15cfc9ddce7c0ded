#pragma once

#include "kernel/Contour.h"
#include "model/profiles/ProfileItems.h"

#include <optional>
#include <span>

class MbArc;

// From the items that constraints name to their geometry, and back.
namespace aec {

class CUserDefinedSectionProfile;

// A copy of the segment; null when there is none.
SPtr<MbCurve> getItemSegment(const CUserDefinedSectionProfile& profile, const ProfileItemRef& item);
// For the segment itself, its middle.
std::optional<MbCartPoint> getItemPoint(const CUserDefinedSectionProfile& profile, const ProfileItemRef& item);

// The points of an arc or circle. None for an ellipse, and for a point that only the other of them has.
std::optional<MbCartPoint> getArcPoint(const MbArc* arc, std::int32_t kind);
eProfileItemKind getArcItemKind(const MbArc* arc, const MbCartPoint& point, bool excludesCentre);

// Which item of a contour lies at a point, or which segment runs through it. They fill the segment and the kind. All
// kinds of items are allowed when none is named.
bool findContourPointItem(const MbContour* contour, const MbCartPoint& point, ConstraintShapeItem& item,
                          std::span<const std::uint32_t> allowedKinds, bool excludesCentre);
bool findContourSegmentItem(const MbContour* contour, const MbCartPoint& point,
                            std::span<const MbePlaneType> allowedTypes, ConstraintShapeItem& item);

} // namespace aec
