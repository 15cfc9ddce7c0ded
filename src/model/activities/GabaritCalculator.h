#pragma once

#include "kernel/Cube.h"

namespace aec {

class IModelObject;
class IObjectProvider;

// The extents of an object in the coordinates of its level. Empty for an object without sound geometry and for kinds
// that have no extents, such as levels.
MbCube getGabaritOnLevel(const IModelObject& object);

// The same in the coordinates of the model, whose provider finds the level.
MbCube calculateGabarit(const IModelObject& object, const IObjectProvider& provider);

} // namespace aec
