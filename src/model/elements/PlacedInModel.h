#pragma once

#include "kernel/Matrix3D.h"

namespace aec {

// An object without a level that has a place in the model all the same: what sits on pipes and ducts.
class IPlacedInModel
{
public:
    virtual ~IPlacedInModel() = default;
    virtual MbMatrix3D getMatrix() const = 0; // from the object's coordinates into those of the model
};

} // namespace aec
