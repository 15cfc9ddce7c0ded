#pragma once

#include "model/elements/RailingByObject.h"

namespace refhost {

// A railing that follows a stairway or a ramp.
class CAttachedRailing final
    : public aec::CShapeClass<CAttachedRailing, aec::drawing::CRailingByObject, aec::ShapeTypes::RailingByObject>
{
public:
    using CShapeClass::CShapeClass;
};

} // namespace refhost
