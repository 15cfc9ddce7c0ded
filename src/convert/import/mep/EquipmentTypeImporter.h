#pragma once

#include "ifc2x3/Forward.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"

namespace aec {

class ElementImport;

using EquipmentStyle = std::variant<CPlumbingFixtureStyle, CMepEquipment2Style, CAirEquipmentStyle>;

// What a file says of the kind of a product, as a style of the catalogue. Its body, ports and material are left to the
// caller; only of a drain the type may tell the outlet. Nothing for a product of another kind: as equipment it would
// leave as a product of another class, a fridge as a valve.
std::optional<EquipmentStyle> importEquipmentType(const ElementImport& run, const IfcElement& product);

} // namespace aec
