#pragma once

#include "aecmath/Element2D.h"

namespace aec {

class IObjectProvider;

namespace drawing {
struct RailingHostReference;
}

// The line of a railing that stands on a stairway or a ramp, in plan and in the coordinates of that host. The offset
// leads from the edge inwards, in mm. Empty where the host has no such line. Fails for a host of another kind, or none.
aecmath::CElement2D getRailingByObjectBaseline(const drawing::RailingHostReference& reference, double offset,
                                               const IObjectProvider& objects);

} // namespace aec
