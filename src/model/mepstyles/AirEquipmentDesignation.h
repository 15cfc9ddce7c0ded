#pragma once

#include "kernel/Rect.h"

namespace aec {

class CAirEquipmentStyle;

// The rectangle, in the equipment's own plan, that its sign on a drawing takes. Only air terminals and roof fans have
// one; it is empty for all others.
MbRect getAirEquipmentDesignationRect(const CAirEquipmentStyle& style);

} // namespace aec
