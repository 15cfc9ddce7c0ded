#pragma once

#include <cstdint>

namespace aec {

// The kinds of styles that objects refer to by id. Shared with the host and its files.
enum class eStyleType : std::uint32_t
{
    Undefined = 0,
    eSandwiches = 1, // layered materials
    eDoorStyle = 2,
    eWindowStyle = 3,
    eTextStyle = 4,
    eReinforcementClass = 5,
    eReinforcementStyle = 6,
    eReinforcementUnitStyle = 7,
    eBuildingElementStyle = 8,
    eBeamStyle = 9,
    eColumnStyle = 10,
    eEmbeddedShapeStyle = 11,
    eMepSystemStyle = 12,
    eMepPipeStyle = 13,
    eMarkStyle = 14,
    ePlumbingFixtureStyle = 15,
    eMepEquipmentStyle = 16,
    eAirEquipmentStyle = 17,
    ePipeAccessoryStyle = 18,
    ePlateStyle = 19,
    ePipeComponentStyle = 20,
    eAirDuctStyle = 21,
    eAirAccessoryStyle = 22,
    eAirComponentStyle = 23,
    eConductorStyle = 24,
    eLineElectricalCircuitStyle = 25,
    eLightFixtureStyle = 26,
    eWiringAccessoryStyle = 27,
    eDistributionBoardStyle = 28,
};

} // namespace aec
