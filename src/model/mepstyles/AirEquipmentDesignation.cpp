/*
 * Sizes the sign from the dimensions of the body plus room for arrows. The rectangle of an air
 * terminal grows all round, while that of a roof fan grows by a reach that depends on its duct,
 * upwards or sideways according to the body kind. Other equipment returns early, before its
 * connectors are looked at.
 */
#include "model/mepstyles/AirEquipmentDesignation.h"

#include "base/Assertion.h"
#include "model/mepstyles/AirEquipmentStyle.h"

#include <numbers>

namespace aec {

namespace {

constexpr double c_margin = 100;
constexpr double c_arrow = 200; // length of the arrows round an air terminal

MbRect roofFanRect(const RoofFanParametrics& fan, const ChannelGeometry& duct)
{
    // For a duct 450 wide the reach is 225 * 1.732 + 100, about 490.
    const double reach = getSectionRect(duct).Width() / 2 * std::numbers::sqrt3 + c_margin;
    const double width =
        std::visit([](const auto& section) { return getSectionRect(section).Width(); }, fan.bodySection);
    const double height = fan.bodyHeight + (fan.oBase ? double(fan.oBase->height) : 0);
    MbRect rect(-width / 2, 0, width / 2, height);
    if (fan.bodyKind == 0)
        rect.top += reach;
    else if (fan.bodyKind == 1)
        rect.Enlarge(reach, 0);
    else
        AEC_FAIL("Unexpected roof fan body kind");
    return rect;
}

} // namespace

MbRect getAirEquipmentDesignationRect(const CAirEquipmentStyle& style)
{
    if (const auto* terminal = std::get_if<AirEquipmentAirTerminalParametrics>(&style.getParametrics())) {
        MbRect rect = getSectionRect(RectSides{terminal->sizeX, terminal->sizeY});
        // This adds 200 * 0.866 + 100, about 273.
        rect.Enlarge(c_arrow * std::numbers::sqrt3 / 2 + c_margin);
        return rect;
    }
    const auto* fan = std::get_if<AirEquipmentFanParametrics>(&style.getParametrics());
    const auto* roofFan = fan ? std::get_if<RoofFanParametrics>(&fan->kind) : nullptr;
    if (!roofFan)
        return {};
    const auto& connectors = style.getConnectors();
    AEC_ASSERT(connectors.size() == 1);
    const auto* port = std::get_if<AirPortParameters>(&connectors.front().portParameters);
    // A port that is not an air port has no duct section, so a default one stands in for it.
    return roofFanRect(*roofFan, port ? port->channelGeometry : ChannelGeometry());
}

} // namespace aec
