#pragma once

#include "aecmath/Precise.h"
#include "kernel/Contour3D.h"
#include "kernel/Rect.h"

#include <optional>
#include <span>
#include <vector>

class MbContour;

// Questions about curves in space: axes of beams and bars, routes of pipes and cables. Points, parameters, lengths and
// projections of a single curve are the curve's own business.
namespace aecmath {

namespace Constants {
// Sine of the angle within which a port looks along its route; also the relative distance within which it lies on it.
// Two degrees: drains fall by one or two percent.
inline constexpr double ROUTE_PORT_ANGLE_PRECISION_SIN = 0.035;

inline constexpr double MINIMAL_LENGTH = 1.0; // mm; lines on sheets and in space aren't shorter
inline constexpr double MAXIMAL_LENGTH = 1e9; // mm; no coordinate of a building lies beyond
} // namespace Constants

constexpr MbCartPoint3D getMiddlePoint(const MbCartPoint3D& a, const MbCartPoint3D& b)
{
    return (a + b) * 0.5;
}

MbCartPoint3D getMiddlePoint(const MbCurve3D& curve); // half way by length

// The parameter of a point that lies on the curve within eps; nothing for one beside it. Where the curve passes the
// point more than once, the place nearest to `near` counts, or the first.
std::optional<double> getCurveT(const MbCurve3D& curve, const MbCartPoint3D& point, std::optional<double> near = {},
                                double eps = defaultTolerance);

// Null curves are allowed: two are equal, one is not.
bool areEqualCurves(const MbCurve3D* a, const MbCurve3D* b, bool mayBeReversed = false, double eps = defaultTolerance);

// The parts of two curves: those that run together, in parameters of the first, and those that each has for itself.
struct CommonIntervals
{
    std::vector<MbRect1D> common;
    std::vector<MbRect1D> onlyFirst;
    std::vector<MbRect1D> onlySecond;
};
CommonIntervals calculateCurves3DCommonIntervals(const MbCurve3D& a, const MbCurve3D& b, double eps);

// A piece of the contour leads back over the one before it. Others may lie on each other, as the hooks of a stirrup do.
bool hasOverlapedParts(const MbContour3D& contour);

// --- New curves

SPtr<MbCurve3D> makeOffset(const MbCurve3D& curve, const MbVector3D& shift); // a moved copy
SPtr<MbContour3D> curveToContour(const SPtr<MbCurve3D>& curve);              // a contour stays what it is
SPtr<MbContour3D> create3DContourFrom2DContour(const MbContour& contour, double z);
std::vector<SPtr<const MbCurve3D>> make3D(std::span<const SPtr<const MbCurve>> curves, const MbPlacement3D& placement);

// Seen along the normal of the placement, in its XY plane. Segments that shrink to a point are left out.
SPtr<MbContour> projectContourOnPlane(const MbContour3D& contour, const MbPlacement3D& placement);

// The simple curves of a contour, in order; any other curve is one itself.
std::vector<SPtr<MbCurve3D>> getSimpleCurves(const SPtr<MbCurve3D>& curve);

// Straight pieces that continue one line become one.
std::vector<SPtr<MbCurve3D>> joinStraightCurves(std::span<const SPtr<MbCurve3D>> curves);
SPtr<MbContour3D> createContour3D(std::span<const SPtr<MbCurve3D>> curves);

// --- Sections along an axis

// The frame of a section on an axis: the XY plane is normal to the axis and Z looks AGAINST its direction. Y points up,
// or along the world's Y when the axis is vertical; so a section on an axis that runs down lies as it does in plan.
MbPlacement3D calculatePlacementOnBaseline(const MbCurve3D& axis, double t);

// The same for a section that is turned and moved in its own plane.
MbPlacement3D calculateShapeSectionProfilePlacement(const MbCurve3D& axis, double t, const MbPlacement& section);

// The frame of a section at the start of the axis.
MbPlacement3D calculateTangentPlacement(const MbCurve3D& axis);

// --- Routes

// The frame of a route piece: Z along its direction, Y up (for a vertical piece the world's Y).
MbPlacement3D createRoutePlacement(const MbVector3D& direction);

// Turns the frame of a riser, whose Z runs along it, about the riser until it fits the run next to it: Y becomes
// horizontal, as a bend between the two would carry it over.
MbPlacement3D tuneRouteVerticalPlace(const MbPlacement3D& vertical, const MbPlacement3D& neighbour);

// The segment that holds the point.
std::optional<size_t> findContourSegment(const MbContour3D& contour, const MbCartPoint3D& point,
                                         double eps = defaultTolerance);

// The nearest segment before or after a point of the contour that isn't vertical, or null.
SPtr<MbCurve3D> findPrevNonVertical(const MbCartPoint3D& point, const MbContour3D& contour);
SPtr<MbCurve3D> findNextNonVertical(const MbCartPoint3D& point, const MbContour3D& contour);

// Turns the frame of a riser to the run before a point of it, or else to the one after. False when there is neither.
bool tuneToNearestRun(MbPlacement3D& vertical, const MbCartPoint3D& point, const MbContour3D& contour);

} // namespace aecmath
