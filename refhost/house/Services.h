#pragma once

#include "refhost/house/House.h"

namespace refhost {

// The ports of the boiler, which heats the house and its water.
namespace BoilerPort {
enum : std::uint32_t
{
    ColdWater,
    HotWater,
    Return,
    Flow,
};
}

void addHeating(const House& house, std::uint32_t boiler);
void addWater(const House& house, std::uint32_t boiler); // cold, warm and waste
void addVentilation(const House& house);
void addLighting(const House& house);

} // namespace refhost
