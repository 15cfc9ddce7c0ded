#pragma once

#include "kernel/Contour.h"
#include "kernel/Placement.h"
#include "kernel/Region.h"

#include <optional>
#include <span>
#include <vector>

class MbCurveBoundedSurface;
class MbPlane;

// Making, joining and measuring outlines and regions in the plane. Nothing here changes what it is given, unless it
// takes a reference that isn't const.
namespace aecmath {

// --- Contours

SPtr<MbContour> createClosedContourByPoints(std::span<const MbCartPoint> points);
SPtr<MbContour> createCircleContour(double diameter);  // about the origin
SPtr<MbContour> createRectContour(const MbRect& rect); // null when it is empty

bool isStraightContour(const MbContour& contour); // line segments only
bool isAxisAlignedSegment(const MbCurve& segment, const MbPlacement& placement);

// Brings the ends of neighbouring segments together, and with `closed` the last end to the start. Gaps of more than
// 1 mm or a thousandth of the contour's size stay open.
void removeContourGaps(MbContour& contour, bool closed);
double getGreatestGap(const MbContour& contour); // that is closed, in mm

// Closed contours of one sense that run through the same segments, wherever they begin.
bool areSameOutlines(const MbContour& a, const MbContour& b);

// Moves a contour so that its extents begin at x = 0.
void alignTheContourToZeroByOX(MbContour& contour);

std::vector<SPtr<MbContour>> transformContours(std::span<const SPtr<MbContour>> contours, const MbMatrix& matrix);

// A place well inside, away from the outline where the shape allows it. None for a contour without area.
std::optional<MbCartPoint> getAnyPointInsideContour(const MbContour& contour);
std::optional<MbCartPoint> getAnyPointInsideRegion(const MbRegion& region); // and in none of its holes

// No part of the curve lies outside the closed contour, further than the tolerance. An equal outline is inside; a
// neighbour that shares an edge isn't.
bool isCurveInContour(const MbCurve& curve, const MbContour& contour, double eps = Math::LengthEps);

// The outline of what closed contours cover together, without the holes it may leave. Null when they don't hang
// together in one piece.
SPtr<MbContour> createUnionContour(std::span<const SPtr<MbContour>> contours);
SPtr<MbContour> createUnionContour(const SPtr<MbContour>& a, const SPtr<MbContour>& b);

// --- Regions

std::vector<SPtr<MbRegion>> unionRegions(std::span<const SPtr<MbRegion>> regions);

// What the outer contours cover and the inner ones don't.
std::vector<SPtr<MbRegion>> regionDifference(std::span<const SPtr<MbContour>> outer,
                                             std::span<const SPtr<MbContour>> inner);

// Two of the regions share some area. Touching doesn't count.
bool areRegionsIntersected(std::span<const SPtr<MbRegion>> regions);

double regionsArea(std::span<const SPtr<MbRegion>> regions);

MbCartPoint calculateRegionsCenterOfMass(std::span<const SPtr<MbRegion>> regions); // (0, 0) for none
MbRect getRegionsGabarit(std::span<const SPtr<MbRegion>> regions);

// The piece of a plane inside a contour given in the plane's coordinates.
SPtr<MbCurveBoundedSurface> createBoundedPlane(const SPtr<MbContour>& contour, const MbPlane& plane);

} // namespace aecmath
