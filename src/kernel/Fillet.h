#pragma once

#include "kernel/Contour.h"
#include "kernel/Contour3D.h"

// Rounds the joints of a contour with tangent arcs, one radius for each joint in order (a closed contour has one more,
// at its start); a radius of 0 leaves the corner. Null when an arc doesn't fit. An arc takes the name of the segment
// before it.
SPtr<MbContour> CreateContourFillets(const MbContour& contour, std::span<const double> radii);

// The same for a contour in space; every two neighbours must lie in one plane.
SPtr<MbContour3D> CreateContourFillets(const MbContour3D& contour, std::span<const double> radii);

// An arc that leaves the first curve at t1 and runs into the second at t2.
struct MbCurveFillet
{
    SPtr<MbCurve3D> arc;
    double t1 = 0;
    double t2 = 0;
};

// Rounds the way from one curve to the next when they need not meet: near t1 and t2, on the curves or on their
// prolongations. They must lie in one plane.
std::optional<MbCurveFillet> FilletCurve(const MbCurve3D& first, double t1, const MbCurve3D& second, double t2,
                                         double radius);
