#pragma once

#include "kernel/Point.h"

#include <functional>
#include <vector>

namespace aec::drawing {

class CLinearShape;

// A joint cuts or prolongs the sides of its shapes. Where a facade steps back by less than the walls are thick, the
// joint at one end of the short wall cuts a side behind its other end, where only the next joint prolongs it again. So
// all ends are prolonged before the first joint is made: then joints only cut, and their order doesn't matter.

// Ends earlier joints of these shapes at the point, and prolongs their ends beyond it, further than any joint reaches.
void prolongEnds(const std::vector<CLinearShape*>& shapes, const MbCartPoint& point);

// Makes a joint of prolonged ends: the shapes get ends that fit each other, and their connections with each other at
// the point are recorded. Where shapes go on through the joint, the others end on the first of them; else the two that
// run most nearly straight on make a corner, and the others end on that. What can't be fitted gets a square end, as a
// single shape does. Higher shapes come before lower ones, so that they are whole where nothing stands beside them.
// Shapes that share no height take no notice of each other.
//
// Where a wall is such a step in a facade, that runs on with the walls at the other end of the step. `getNext` answers
// these for a shape of the joint, and nothing when it is no step.
using GetNextShapes = std::function<std::vector<const CLinearShape*>(const CLinearShape& shape)>;
void connectSides(const std::vector<CLinearShape*>& shapes, const MbCartPoint& point, const GetNextShapes& getNext);

// Where no joint fits, lower shapes end on higher ones, and the longer of equal ones on the others. Comes when all
// joints are made.
void partOverlaps(const std::vector<CLinearShape*>& shapes, const MbCartPoint& point, const GetNextShapes& getNext);

// Ends the centre lines at the ends of the shapes, and brings those of a corner together. Comes when all joints of all
// these shapes are made.
void connectCenterlines(const std::vector<CLinearShape*>& shapes, const MbCartPoint& point);

} // namespace aec::drawing
