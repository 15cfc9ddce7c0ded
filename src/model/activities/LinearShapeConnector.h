#pragma once

#include "kernel/Point.h"

#include <vector>

namespace aec::drawing {

class CLinearShape;

// Ends earlier joints of these shapes at the point, and prolongs their ends far enough for any new one. Comes for all
// joints before the first is made: a short wall between two corners needs room at one end while the other is cut.
void prolongEnds(const std::vector<CLinearShape*>& shapes, const MbCartPoint& point);

// Makes a joint of prolonged ends: the shapes get ends that fit each other, and their connections with each other at
// the point are recorded. Where shapes go on through the joint, the others end on the first of them; else the two that
// run most nearly straight on make a corner, and the others end on that. What can't be fitted gets a square end, as a
// single shape does.
void connectSides(const std::vector<CLinearShape*>& shapes, const MbCartPoint& point);

// Ends the centre lines at the ends of the shapes, and brings those of a corner together. Comes when all joints of all
// these shapes are made.
void connectCenterlines(const std::vector<CLinearShape*>& shapes, const MbCartPoint& point);

} // namespace aec::drawing
