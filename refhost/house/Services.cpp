/*
 * Places the boiler first and then adds the networks around it, since heating and water are given
 * its id to join its ports.
 */
#include "refhost/house/Services.h"

#include "model/mep/Equipment.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "refhost/house/Lines.h"

namespace refhost {

using namespace aec;

void addServices(const House& house)
{
    MepEquipment2BoilerParametrics parametrics;
    parametrics.boilerType = 3; // for water, too
    CMepEquipment2Style style(eMepEquipment2Category::Boiler);
    style.setName(L"Combi boiler");
    style.setParametrics(parametrics);
    // The partition's line is at y = 4500 and half its thickness is 75, so 4575 is its face
    // towards the study.
    const std::uint32_t boiler = addTerminal<CMepEquipment2>(house.project, house.ground.level, {600, 4575, 1200},
                                                             house.project.styles().add(style), eSystemType::Heating);
    addHeating(house, boiler);
    addWater(house, boiler);
    addVentilation(house);
    addLighting(house);
}

} // namespace refhost
