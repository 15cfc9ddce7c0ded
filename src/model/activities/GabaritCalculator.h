#pragma once

#include "kernel/Cube.h"

namespace aec {

class IModelObject;
class IObjectProvider;

// The extents of an object in the coordinates of its level. Empty for an object without sound geometry and for kinds
// that have no extents, such as levels. The provider finds what the object depends on.
MbCube getGabaritOnLevel(const IModelObject& object, const IObjectProvider& provider);

// The same in the coordinates of the model.
MbCube calculateGabarit(const IModelObject& object, const IObjectProvider& provider);

} // namespace aec
