/*
 * Places the exhaust equipment first, then joins it with ducts, since each duct end names a piece
 * of equipment by its id and port. The duct from the bathroom to the cowl is the main one; the
 * gallery's duct and the fan are set into it by points on its path.
 */
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/Equipment.h"
#include "model/mepstyles/AirAccessoryStyle.h"
#include "model/mepstyles/AirComponentStyle.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "refhost/house/House.h"
#include "refhost/house/Lines.h"

namespace refhost {

using namespace aec;

// Two valves in the ceiling of the upper floor, a fan in the attic and a cowl above the ridge.
void addVentilation(const House& house)
{
    Project& project = house.project;
    const auto addEquipment = [&](std::uint32_t level, const MbCartPoint3D& point, std::uint32_t style) {
        return addTerminal<CAirEquipment>(project, level, point, style, eSystemType::ExhaustAir);
    };
    // Equipment is placed with a level, ducts are not: the valves therefore use one storey height
    // and the ducts two.
    constexpr double ceiling = c_storeyHeight - 200, attic = 2 * c_storeyHeight + 400;
    const std::uint32_t valve =
                            addStyle(project, L"Exhaust valve", CAirEquipmentStyle(eAirEquipmentCategory::AirTerminal)),
                        cowlStyle = addStyle(project, L"Cowl", CAirEquipmentStyle(eAirEquipmentCategory::VentCowlCap));
    const std::uint32_t bathroom = addEquipment(house.upper.level, {5000, 6500, ceiling - 125}, valve),
                        gallery = addEquipment(house.upper.level, {7500, 5900, ceiling - 125}, valve),
                        cowl = addEquipment(house.atticLevel, {5000, 4000, 4000}, cowlStyle);

    Lines<CAirDuct, CAirComponent> ducts(project, eSystemType::ExhaustAir);
    DuctSectionParameters section;
    section.diameter = section.nominalSize = 100;
    section.bendRadius = 150;
    const std::uint32_t duct = project.styles().add(CAirDuctStyleDescription(0, L"Duct 100", section));
    const std::uint32_t main = ducts.add({bathroom, 0}, {{5000, 6500, attic}, {5000, 4000, attic}}, {cowl, 0}, duct);
    // The tee must sit on the main duct: x is 5000 there, and y 5900 lies between its corners at
    // 6500 and 4000. The gallery's duct ends at this same point.
    const MbCartPoint3D joint(5000, 5900, attic);
    ducts.addTee(main, ducts.add({gallery, 0}, {{7500, 5900, attic}, joint}, {}, duct), joint,
                 addStyle(project, L"Duct tee 100", CAirComponentStyle(eAirComponentCategory::Tee)));
    // At y 5200 the fan comes after the tee at 5900 on the way to the cowl, so it draws from both
    // valves.
    ducts.addAccessory<CAirAccessory>(
        main, {5000, 5200, attic}, addStyle(project, L"Fan 100", CAirAccessoryStyle(eAirAccessoryCategory::InLineFan)));
    ducts.finish();
}

} // namespace refhost
