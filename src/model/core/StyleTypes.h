#pragma once

#include "base/Guid.h"

namespace aec {

// Kinds of styles, as the host numbers them.
enum class eStyleType : int
{
    eUndefined = 0,
    eSandwiches = 1,
    eDoorStyle = 2,
    eWindowStyle = 3,
    eTextStyle = 4,
    eReinforcementClass = 5,
    eReinforcementStyle = 6,
    eReinforcementUnitStyle = 7,
    eBuildingElementStyle = 8,
    eBeamStyle = 9,
    eColumnStyle = 10,
    eEmbeddedViewStyle = 11,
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

// What the host calls the kind of style. Fails for a number outside of 0 to 29.
const Guid& getStyleTypeGuid(eStyleType type);

namespace StyleTypes {
// The style of an entity that has no user attributes.
inline constexpr Guid UndefinedStyle = guidFromString("df67fd2f-bbd3-4810-a132-1451769d5e51");
} // namespace StyleTypes

} // namespace aec
