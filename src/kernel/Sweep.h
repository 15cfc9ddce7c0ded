#pragma once

#include "kernel/Placement3D.h"
#include "kernel/RefItem.h"

#include <span>
#include <vector>

class MbArc;
class MbContour;
class MbContour3D;
class MbCurve3D;
class MbPlane;
class MbRegion;
class MbSolid;
class MbSurface;

// The plane figure that a sweep moves: closed contours in the XY plane of a placement, in any order and sense. A
// contour inside another is a hole, one inside a hole an island, several side by side give several parts.
struct MbSweptData
{
    MbPlacement3D placement;
    std::vector<SPtr<MbContour>> contours;

    MbSweptData(const MbPlacement3D& place, SPtr<MbContour> contour);
    MbSweptData(const MbPlacement3D& place, std::vector<SPtr<MbContour>> figure);
    MbSweptData(const MbPlacement3D& place, const MbRegion& region);
    ~MbSweptData();
};

// How far an extrusion goes along its direction and against it, in mm; a revolution by the right-hand rule and against
// it, in radians.
struct ExtrusionValues
{
    double forward = 0;
    double backward = 0;
};
struct RevolutionValues
{
    double forward = 0;
    double backward = 0;
};

// All sweeps answer null when there is no body: a figure without area, an open contour, no way to go. Faces have no
// names. A figure of straight segments gives a flat-faced body at once.

// The direction may stand at any angle to the figure but not lie in it; its length plays no part.
SPtr<MbSolid> ExtrusionSolid(const MbSweptData& figure, const MbVector3D& direction, const ExtrusionValues& values);

// The axis is given where the placement is given; it must not pass through the figure. A full turn closes the body.
SPtr<MbSolid> RevolutionSolid(const MbSweptData& figure, const MbAxis3D& axis, const RevolutionValues& values);

// Moves the figure along a curve that begins in its plane. The figure keeps its angle to the curve and does not twist;
// at the corners of a contour its sides meet in a mitre.
SPtr<MbSolid> EvolutionSolid(const MbSweptData& figure, const MbCurve3D& way);

// A figure of straight segments along straight pieces, whatever their number, with flat faces. It overlaps itself
// inside bends that it can't get round. Null when the way turns back on itself.
SPtr<MbSolid> MitredSolid(const MbSweptData& figure, const MbContour3D& way);

// A disk along a curve, or a tube when the inner radius is above 0, with round faces.
SPtr<MbSolid> SweptDiskSolid(double radius, double innerRadius, const MbCurve3D& way);

// A profile that stands on an arc in plan and is bent along it: x counts on the arc from its start, y is the height.
// The body reaches from `left` on the arc's left side to `right` on its right one.
SPtr<MbSolid> BentSolid(const MbContour& profile, const MbArc& guide, double left, double right,
                        std::span<const SPtr<MbContour>> holes = {});

// Faces without a body, which look where the surface's normal points: those that the contours bound on a plane, or a
// whole curved surface. Null for one without end, and for contours on a curved surface.
SPtr<MbSolid> SurfaceShell(const MbSurface& surface);
