#pragma once

#include "aecmath/Element2D.h"

namespace aec {

class IModelObject;

// What stands for an object in plan, on its level: the baseline of a wall, the outline of a slab, the axis of a beam.
// Of an object that stands at a point a segment without length. Empty for kinds without a baseline, such as pipes.
aecmath::CElement2D getBaseline(const IModelObject& object);

} // namespace aec
