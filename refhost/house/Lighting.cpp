/*
 * Puts a board, a switch and two ceiling lamps into the ground floor and wires them. Styles come
 * first, because a device is added with the id of its style, and devices come before cables,
 * because a cable looks up the ports it joins. The routes gather in a Lines object and turn into
 * segments when finish is called at the end.
 */
#include "model/core/StyleTypes.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/ElectricalObjectPlacementCalculator.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mepstyles/TemplatedStyle.h"
#include "refhost/house/House.h"
#include "refhost/house/Lines.h"

namespace refhost {

using namespace aec;

namespace {

// A wiring accessory is a junction box, unless a template says more.
std::uint32_t addSwitchStyle(Project& project)
{
    // One id is both the key of the template and the link to it from the style, so the two uses
    // must stay the same.
    const Guid& kind = getWiringAccessoryKindId(WiringAccessoryKind::ToggleSwitch);
    CStyleTemplate styleTemplate;
    styleTemplate.setTemplateKindId(kind);
    project.styleTemplates().add(kind, styleTemplate);
    CTemplatedStyle style(getStyleTypeGuid(eStyleType::eWiringAccessoryStyle), L"Switch");
    style.setTemplateId(kind);
    return project.styles().add(eStyleType::eWiringAccessoryStyle, style);
}

std::uint32_t addDeviceStyle(Project& project, eStyleType type, const wchar_t* name)
{
    return project.styles().add(type, CTemplatedStyle(getStyleTypeGuid(type), name));
}

template <class Device>
std::uint32_t addDevice(Project& project, std::uint32_t styleId, const MbPlacement3D& placement,
                        const CItemIdSet& hostIds = {})
{
    return project.add<Device>([&](Device& device) {
        device.setStyleId(styleId);
        device.setPlacement(placement);
        device.setOwnedIds(hostIds); // it goes where these go
    });
}

} // namespace

// A board, a switch and two lamps in the living room.
void addLighting(const House& house)
{
    Project& project = house.project;
    constexpr double ceiling = c_storeyHeight - 200;
    // 75 is half of the inner wall's 150, so on the ground floor the point lies on the east face,
    // at x = 4000 + 75 = 4075.
    const auto onWall = [&](double y, double z) { return MbCartPoint3D(house.ground.innerWallX + 75, y, z); };
    const auto mount = [&](const MbCartPoint3D& point) {
        return CElectricalObjectPlacementCalculator(project.objects())
            .calculate(point, house.ground.inner, MbVector3D::xAxis);
    };
    // The axis is turned down, so that a lamp points from the ceiling into the room.
    const auto hang = [](double x, double y) { return MbPlacement3D({x, y, ceiling}, -MbVector3D::zAxis); };

    const std::uint32_t lampStyle = addDeviceStyle(project, eStyleType::eLightFixtureStyle, L"Ceiling lamp"),
                        boardStyle = addDeviceStyle(project, eStyleType::eDistributionBoardStyle, L"Board");
    const CItemIdSet wall{house.ground.inner};
    const std::uint32_t board = addDevice<CDistributionBoard>(project, boardStyle, mount(onWall(2000, 1600)), wall),
                        toggle = addDevice<CWiringAccessory>(project, addSwitchStyle(project),
                                                             mount(onWall(2850, 1100)), wall),
                        firstLamp = addDevice<CLightFixture>(project, lampStyle, hang(7000, 2850)),
                        secondLamp = addDevice<CLightFixture>(project, lampStyle, hang(7000, 5500));

    Lines<CLineElectricalCircuit> cables(project, eSystemType::Lighting);
    const std::uint32_t conductor = project.styles().add(CConductorStyleDescription(0, L"NYM 3 x 2.5", {})),
                        cable = project.styles().add(
                            CLineElectricalCircuitStyleDescription(0, L"Lighting", {.conductorStyleId = conductor}));
    // The points of the two ports are put before and after these: up the wall at y = 2000 to 2800,
    // across to x = 7000, then to the lamp at y = 2850.
    cables.add({board, 0}, {onWall(2000, ceiling), {7000, 2000, ceiling}}, {firstLamp, 0}, cable);
    cables.add({toggle, 0}, {onWall(2850, ceiling)}, {firstLamp, 0}, cable);
    cables.add({firstLamp, 0}, {}, {secondLamp, 0}, cable);
    // Lays the segments; without it there would be routes but no cables.
    cables.finish();
}

} // namespace refhost
