#pragma once

#include "model/mepstyles/ComponentStyle.h"
#include "model/mepstyles/MepEquipment2Parametrics.h"

namespace aec {

enum class eMepEquipment2Category : std::uint32_t
{
    Other = 0,
    Faucet = 1,
    Manifold = 2,
    Pump = 3,
    WashingMachine = 4,
    Radiator = 5,
    TowelRadiator = 6,
    ExpansionVessel = 7,
    PlateHeatExchanger = 8,
    Boiler = 9
};

extern template class CComponentStyle<eMepEquipment2Category, MepEquipment2Parametrics>;

// Its connectors are set from outside: the host's own, those of a file, or those that getConnectors makes of the
// parameters. A new style has none.
class CMepEquipment2Style : public CComponentStyle<eMepEquipment2Category, MepEquipment2Parametrics>
{
public:
    explicit CMepEquipment2Style(Category category = Category::Other);

    // That an object of this style may take. Without any, only its connectors have system types.
    std::vector<eSystemType> getAllowedSystemTypes() const;
};

} // namespace aec
