#pragma once

#include "base/Guid.h"
#include "hostapi/StyleType.h"

namespace aec {

// What the host calls the kind of style. Fails for a number outside of 0 to 29.
const Guid& getStyleTypeGuid(eStyleType type);

namespace StyleTypes {
// The style of an entity that has no user attributes.
inline constexpr Guid UndefinedStyle = guidFromString("df67fd2f-bbd3-4810-a132-1451769d5e51");
} // namespace StyleTypes

// In place of a body: an object or a style that has none.
inline constexpr Guid NoModelId = guidFromString("C3229D06-9B71-4525-9B98-6FD179F357D2");

} // namespace aec
