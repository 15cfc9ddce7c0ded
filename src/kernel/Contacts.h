#pragma once

#include "kernel/Curve.h"

#include <boost/container/small_vector.hpp>

// What the algorithms on plane curves share: every contact of two simple curves, common stretches included.
struct MbContact
{
    MbCartPoint p;
    double t1 = 0;
    double t2 = 0;
    bool common = false; // an end of a stretch on which the two run on top of each other
};

using MbContacts = boost::container::small_vector<MbContact, 4>; // two curves hardly ever have more

// Adds the contacts of two curves that are no contours. An end that lies on the other curve within eps is a contact at
// that very end; a curve that touches the other is one contact, not two.
void FindContacts(const MbCurve& a, const MbCurve& b, double eps, MbContacts& contacts);

// The curve with its ends taken off: a segment becomes its line, an arc its whole circle, a contour the end segment
// that is nearer to the point.
SPtr<MbCurve> Prolonged(const MbCurve& curve, const MbCartPoint& near);

// One curve for two that follow each other on one line or on one arc, with the name of the first; null for any others.
SPtr<MbCurve> Joined(const MbCurve& a, const MbCurve& b, double eps = Math::LengthEps);

// How often a curve crosses the ray from a point towards growing x: upwards counts 1, downwards -1. Over a closed chain
// this adds up to how often it runs round the point. The ends of the curve are given so that a chain has no gaps.
int CountCrossings(const MbCurve& curve, const MbCartPoint& start, const MbCartPoint& end, const MbCartPoint& point);
