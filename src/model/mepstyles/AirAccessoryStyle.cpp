/*
 * Holds the default parameters and ports of the air accessory styles, one row for each category,
 * and instantiates the style templates.
 */
#include "model/mepstyles/AirAccessoryStyle.h"

#include "model/mepstyles/ComponentStyleImpl.h"

namespace aec {

// The parameter only picks the overload by its type. The table is static because the returned span
// doesn't own the rows and would otherwise dangle.
static std::span<const StyleCategory<AirAccessoryParametrics>> getStyleCategories(eAirAccessoryCategory)
{
    using enum eFlowDirection;
    const auto round = [](eFlowDirection direction, eSystemType system = eSystemType::None) {
        return AirPortParameters(eAirConnectorType::SlipOn, 100, direction, system);
    };
    using Ports = std::vector<PortParameters>;
    // The sink stands first, as the inlet does in the connector placements.
    static const Ports bothWays{round(SourceAndSink)}, oneWay{round(Sink), round(Source)},
        supplyAir{round(Sink, eSystemType::SupplyAir), round(Source, eSystemType::SupplyAir)};
    static const AirPortParameters rectangular(eAirConnectorType::SlipOn, 100, 100, SourceAndSink, eSystemType::None);

    // The rows follow the order of eAirAccessoryCategory and of the variant, which the leading
    // numbers don't.
    static const StyleCategory<AirAccessoryParametrics> categories[] = {
        {817, AirAccessoryOtherParametrics(), Ports()},
        {835, AirAccessoryFilterParametrics(), oneWay},
        {836, AirAccessoryControlDamperParametrics(), bothWays},
        {839, AirAccessorySilencerParametrics(), bothWays},
        {840, AirAccessoryNonReturnDamperParametrics(), Ports{rectangular}},
        {838, AirAccessoryFireDamperParametrics(), bothWays},
        {837, AirAccessorySmokeDamperParametrics(), bothWays},
        {841, AirAccessoryInLineFanParametrics(), oneWay},
        {842, AirAccessoryDuctHeaterParametrics(), supplyAir},
        {843, AirAccessoryDuctCoolerParametrics(), supplyAir},
    };
    return categories;
}

// The header declares both extern, so other sources that include it link to the code made here.
template class CComponentStyle<eAirAccessoryCategory, AirAccessoryParametrics>;
template class CRouteComponentStyle<eAirAccessoryCategory, AirAccessoryParametrics>;

} // namespace aec
