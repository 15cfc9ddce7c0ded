/*
 * Supplies the table of equipment categories and instantiates the shared style code with it. The
 * constructor lets the base class take the default record from the table, then clears the
 * connectors. The allowed system types are read from the same row when asked for.
 */
#include "model/mepstyles/MepEquipment2Style.h"

#include "model/mepstyles/ComponentStyleImpl.h"

namespace aec {

static std::span<const StyleCategory<MepEquipment2Parametrics>> getStyleCategories(eMepEquipment2Category)
{
    static const std::vector<eSystemType> allPipes = getSystemTypesOfGroup(eSystemTypeGroup::Pipes);
    using enum eSystemType;

    // getCategoryRow indexes by the category's value, so the rows must follow the enumerators,
    // from Other to Boiler. Static, because references into the table are handed out.
    static const StyleCategory<MepEquipment2Parametrics> categories[] = {
        {761, MepEquipment2OtherParametrics(), KeepConnectors, {}},
        {752, MepEquipment2FaucetParametrics(), KeepConnectors, {}},
        {753, MepEquipment2ManifoldParametrics(), KeepConnectors, allPipes},
        {754, MepEquipment2PumpParametrics(), KeepConnectors, allPipes},
        {755, MepEquipment2WashingMachineParametrics(), KeepConnectors, {Sewage, IndustrialSewage}},
        {756, MepEquipment2RadiatorParametrics(), KeepConnectors, {}},
        {757, MepEquipment2TowelRadiatorParametrics(), KeepConnectors, {HotWater, Heating}},
        {758, MepEquipment2ExpansionVesselParametrics(), KeepConnectors, allPipes},
        {759, MepEquipment2PlateHeatExchangerParametrics(), KeepConnectors, {}},
        {760, MepEquipment2BoilerParametrics(), KeepConnectors, {}},
    };
    return categories;
}

// The header declares this instantiation extern, so other source files link to the code made here.
template class CComponentStyle<eMepEquipment2Category, MepEquipment2Parametrics>;

CMepEquipment2Style::CMepEquipment2Style(Category category) : CComponentStyle(eStyleType::eMepEquipmentStyle, category)
{
    setConnectors(std::nullopt);
}

std::vector<eSystemType> CMepEquipment2Style::getAllowedSystemTypes() const
{
    // A style that isn't parametric takes OtherPipes alone, whatever its category's row says.
    return isParametric() ? getCategoryRow(getCategory()).systemTypes : std::vector{eSystemType::OtherPipes};
}

} // namespace aec
