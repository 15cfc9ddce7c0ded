#pragma once

#include "kernel/Line.h"

#include <vector>

// Where two curves meet: the point and its parameter on each.
struct MbCrossPoint
{
    MbCartPoint p;
    double t1 = 0;
    double t2 = 0;
};

// The meetings of two plane curves as they are bounded, in ascending order on the first; pass an MbLine where a
// straight curve is to be prolonged. Every place is reported once, also where corners of a contour or ends lie on the
// other curve, or where the curves touch. Pieces that run on top of each other don't meet.
std::vector<MbCrossPoint> IntersectTwoCurves(const MbCurve& first, const MbCurve& second, double eps = Math::LengthEps);

// Carries a point along a direction, either way, to the nearest place where it meets the curve.
std::optional<MbCartPoint> DirectPointProjection(const MbCurve& curve, const MbCartPoint& point,
                                                 const MbDirection& direction);

// Replaces two curves by ones that are trimmed or prolonged to the corner that they make near one end of each. False,
// and both as they were, when they have none. A curve of which less than `shortest` is left becomes a line segment
// without length in the corner.
bool Corner(SPtr<MbCurve>& first, SPtr<MbCurve>& second, const MbCartPoint& end1, const MbCartPoint& end2,
            double shortest = 0);

// A common tangent of two circles: it starts where it touches the first and touches the second at `end`.
struct MbTangentLine
{
    MbLine line;
    MbCartPoint end;
};

// The lines that touch two circles, outer ones first, the one left of the way from centre 1 to centre 2 before the
// right one. A radius may be 0: the line then goes through the centre. None when one circle lies in the other.
std::vector<MbTangentLine> LineTan2Circles(const MbCartPoint& centre1, double radius1, const MbCartPoint& centre2,
                                           double radius2);
