/*
 * Holds the default parameters and ports of the duct fitting styles, one row for each category,
 * and instantiates the style templates.
 */
#include "model/mepstyles/AirComponentStyle.h"

#include "model/mepstyles/ComponentStyleImpl.h"

namespace aec {

// The span points into the static table, so it stays valid after the return.
static std::span<const StyleCategory<AirComponentParametrics>> getStyleCategories(eAirComponentCategory)
{
    const auto round = [](double diameter) {
        return AirPortParameters(eAirConnectorType::SlipOn, diameter, eFlowDirection::SourceAndSink, eSystemType::None);
    };
    using Ports = std::vector<PortParameters>;
    static const Ports round100{round(100)};

    // The rows follow eAirComponentCategory, not the leading numbers. A bend needs its two ports,
    // since its placements assert that number; a transition narrows from 200 to 100.
    static const StyleCategory<AirComponentParametrics> categories[] = {
        {871, AirComponentOtherParametrics(), Ports()},
        {872, AirComponentCapParametrics(), round100},
        {873, AirComponentTransitionParametrics(), Ports{round(200), round(100)}},
        {874, AirComponentBendParametrics(), Ports{round(100), round(100)}},
        {875, AirComponentTeeParametrics(), round100},
        {878, AirComponentCouplingParametrics(), round100},
        {877, AirComponentCrossParametrics(), round100},
        {876, AirComponentAdapterParametrics(), round100},
    };
    return categories;
}

template class CComponentStyle<eAirComponentCategory, AirComponentParametrics>;
template class CRouteComponentStyle<eAirComponentCategory, AirComponentParametrics>;

} // namespace aec
