/*
 * Builds the sample house step by step: addShell makes the House on which the later steps work.
 */
#include "refhost/SampleHouse.h"

#include "refhost/house/House.h"

namespace refhost {

void buildSampleHouse(Project& project)
{
    const House house = addShell(project);
    addFoundation(house);
    addOpenings(house);
    addFloors(house);
    addStairs(house);
    addRooms(house);
    addFrames(house);
    addRoof(house);
    addFurniture(house);
    // Heating comes before water, which needs the id of the boiler.
    const std::uint32_t boiler = addHeating(house);
    addWater(house, boiler);
    addVentilation(house);
    addLighting(house);
    addGarages(house);
}

} // namespace refhost
