#pragma once

#include <cstdint>
#include <utility>
#include <vector>

// Sketches that solve themselves: points, segments, circles and arcs in a plane, and constraints between them. Items
// and constraints are known by numbers; a constraint that makes no sense for its items isn't made, and its number is
// GCE_NULL_G. All lengths are in mm, angles in radians.

struct GCE_SystemData;
using GCE_system = GCE_SystemData*;
using geom_item = std::uint64_t;
using constraint_item = std::uint64_t;
inline constexpr std::uint64_t GCE_NULL_G = ~std::uint64_t(0);

enum GCE_result
{
    GCE_RESULT_Failed = 0, // the geometry is as it was
    GCE_RESULT_Ok = 1,
};

struct GCE_point
{
    double x, y;
};
struct GCE_circle
{
    GCE_point centre;
    double radius;
};

enum constraint_type
{
    GCE_HORIZONTAL = 1,
    GCE_VERTICAL = 2,
};

using GCE_pair = std::pair<geom_item, geom_item>;

GCE_system GCE_CreateSystem();
void GCE_RemoveSystem(GCE_system system);

geom_item GCE_AddPoint(GCE_system system, const GCE_point& point);
geom_item GCE_AddLineSeg(GCE_system system, const GCE_pair& ends);
geom_item GCE_AddCircle(GCE_system system, const GCE_circle& circle);
// An arc: a circle with two points that stay on it.
geom_item GCE_AddBoundedCurve(GCE_system system, geom_item circle, const GCE_pair& ends);
// After all constraints on it.
void GCE_RemoveGeom(GCE_system system, geom_item item);

geom_item GCE_CentreOf(GCE_system system, geom_item curve); // of a circle or an arc
GCE_point GCE_GetPointXY(GCE_system system, geom_item point);
double GCE_GetRadius(GCE_system system, geom_item curve);

constraint_item GCE_AddDistance2P(GCE_system system, const GCE_pair& points, double value);
// Along a direction, to the side on which the second point lies now.
constraint_item GCE_AddDirectedDistance(GCE_system system, const GCE_pair& points, double value, double direction);
constraint_item GCE_AddAlignPoints(GCE_system system, const GCE_pair& points, double direction);
constraint_item GCE_AddMiddlePoint(GCE_system system, geom_item start, geom_item end, geom_item middle);
constraint_item GCE_AddEqualDistance(GCE_system system, const GCE_pair& ends, geom_item middle); // from both ends
constraint_item GCE_AddCoincidence(GCE_system system, geom_item curve, geom_item point); // the point is on the curve
// At a part of the full turn from the X direction.
constraint_item GCE_AddPointOnPercent(GCE_system system, geom_item circle, geom_item point, double part);
constraint_item GCE_AddUnaryConstraint(GCE_system system, constraint_type type, geom_item segment);
constraint_item GCE_AddParallel(GCE_system system, const GCE_pair& segments); // either way round
constraint_item GCE_AddPerpendicular(GCE_system system, const GCE_pair& segments);
// Between the directions of the segments, turned to the same side as now.
constraint_item GCE_AddAngle(GCE_system system, const GCE_pair& segments, double angle);
constraint_item GCE_AddEqualLength(GCE_system system, const GCE_pair& segments);
constraint_item GCE_AddEqualRadius(GCE_system system, const GCE_pair& curves);
constraint_item GCE_AddRadiusDimension(GCE_system system, geom_item curve, double value);
constraint_item GCE_AddDiameter(GCE_system system, geom_item curve, double value);
// Curves that share an end touch there, others anywhere on the whole line or circle, as they lie to each other now. Not
// for two segments.
constraint_item GCE_AddTangent(GCE_system system, const GCE_pair& curves);
constraint_item GCE_FixGeom(GCE_system system, geom_item item); // where it is now
constraint_item GCE_FixLength(GCE_system system, geom_item segment);
void GCE_RemoveConstraint(GCE_system system, constraint_item constraint);

// Keeps the item where it is, whatever the constraints ask.
void GCE_FreezeGeom(GCE_system system, geom_item item);
// Moves the geometry as little as it can until all constraints hold. Redundant ones do no harm.
GCE_result GCE_Evaluate(GCE_system system);
// Takes a point as near to the target as the constraints allow.
GCE_result GCE_MovePoint(GCE_system system, geom_item point, const GCE_point& target);

// Whether the constraint holds for the geometry as it is.
bool GCE_IsSatisfied(GCE_system system, constraint_item constraint);
// Those that say nothing that isn't said by constraints made before them, as the geometry is.
std::vector<constraint_item> GCE_CollectLinearDependedConstrains(GCE_system system);
