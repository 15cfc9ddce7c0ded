#include "model/mepstyles/MepEquipment2Style.h"

#include "model/mepstyles/ComponentStyleImpl.h"

namespace aec {

static std::span<const StyleCategory<MepEquipment2Parametrics>> getStyleCategories(eMepEquipment2Category)
{
    static const std::vector<eSystemType> allPipes = getSystemTypesOfGroup(eSystemTypeGroup::Pipes);
    using enum eSystemType;

    static const StyleCategory<MepEquipment2Parametrics> categories[] = {
        {761, MepEquipment2OtherParametrics(), {}, {}},
        {752, MepEquipment2FaucetParametrics(), {}, {}},
        {753, MepEquipment2ManifoldParametrics(), {}, allPipes},
        {754, MepEquipment2PumpParametrics(), {}, allPipes},
        {755, MepEquipment2WashingMachineParametrics(), {}, {Sewage, IndustrialSewage}},
        {756, MepEquipment2RadiatorParametrics(), {}, {}},
        {757, MepEquipment2TowelRadiatorParametrics(), {}, {HotWater, Heating}},
        {758, MepEquipment2ExpansionVesselParametrics(), {}, allPipes},
        {759, MepEquipment2PlateHeatExchangerParametrics(), {}, {}},
        {760, MepEquipment2BoilerParametrics(), {}, {}},
    };
    return categories;
}

template class CComponentStyle<eMepEquipment2Category, MepEquipment2Parametrics>;

CMepEquipment2Style::CMepEquipment2Style(Category category) : CComponentStyle(eStyleType::eMepEquipmentStyle, category)
{
    setConnectors(std::nullopt);
}

std::vector<eSystemType> CMepEquipment2Style::getAllowedSystemTypes() const
{
    return isParametric() ? getCategoryRow(getCategory()).systemTypes : std::vector{eSystemType::OtherPipes};
}

} // namespace aec
