#pragma once

#include "ifc2x3/Forward.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"

#include <map>

namespace aec {

class ElementImport;

using EquipmentStyle = std::variant<CPlumbingFixtureStyle, CMepEquipment2Style, CAirEquipmentStyle>;

// Reads the types of equipment, each once.
class CEquipmentTypeImporter
{
public:
    explicit CEquipmentTypeImporter(const ElementImport& run) : m_run(run) {}

    // What a file says of the kind of a product, as a style of the catalogue. Its body, ports and material are left to
    // the caller; only of a drain the type may tell the outlet. Nothing for a product of another kind: as equipment it
    // would leave as a product of another class, a fridge as a valve.
    std::optional<EquipmentStyle> import(const IfcElement& product);

private:
    std::optional<EquipmentStyle> readKind(const IfcElement& product, const IfcTypeObject* type);

    const ElementImport& m_run;
    std::map<const IfcTypeObject*, std::optional<EquipmentStyle>> m_read;
};

} // namespace aec
