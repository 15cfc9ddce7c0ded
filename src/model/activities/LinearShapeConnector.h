#pragma once

#include "kernel/Point.h"

#include <vector>

namespace aec::drawing {

class CLinearShape;

// Makes a joint anew: the shapes get ends that fit each other, and their connections with each other at the point are
// recorded. Where shapes go on through the joint, the others end on the first of them; else the two that run most
// nearly straight on make a corner, and the others end on that. What can't be fitted keeps a square end. A single shape
// only gets a square end.
void connectSides(const std::vector<CLinearShape*>& shapes, const MbCartPoint& point);

// Ends the centre lines at the ends of the shapes, and brings those of a corner together. Comes when all joints of all
// these shapes are made.
void connectCenterlines(const std::vector<CLinearShape*>& shapes, const MbCartPoint& point);

} // namespace aec::drawing
