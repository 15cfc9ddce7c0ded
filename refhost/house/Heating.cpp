#include "model/mep/Equipment.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "refhost/house/House.h"
#include "refhost/house/Lines.h"

namespace refhost {

using namespace aec;

namespace {

constexpr std::uint32_t c_in = 0, c_out = 1; // the ports of a radiator

std::uint32_t addRadiator(const House& house, std::uint32_t levelId, const MbCartPoint& corner, std::uint32_t styleId)
{
    return addTerminal<CMepEquipment2>(house.project, levelId, {corner.x, corner.y, 150}, styleId,
                                       eSystemType::Heating);
}

// One of the two pipes that each radiator has. They lie in the floor, one beneath the other, and rise beside the
// radiators.
struct HeatingPipe
{
    Lines<CMepPipe, CPipeComponent>& lines;
    std::uint32_t pipeStyle, teeStyle;
    std::uint32_t port; // of the radiators
    double x;           // of its way from north to south
    double foot;        // where it rises, to the left of a radiator's port
    double depth;       // in the floor

    // From the first radiator to the last, past the second, which stands on the same side as the last.
    std::uint32_t lay(double floor, const std::uint32_t (&radiators)[3]) const
    {
        const double z = floor - depth;
        MbCartPoint3D feet[3], heads[3];
        for (int i = 0; i < 3; ++i) {
            heads[i] = lines.getPoint({radiators[i], port});
            heads[i].x -= foot;
            feet[i] = {heads[i].x, heads[i].y, z};
        }
        const std::uint32_t line = lines.add(
            {radiators[0], port}, {heads[0], feet[0], {x, feet[0].y, z}, {x, feet[2].y, z}, feet[2], heads[2]},
            {radiators[2], port}, pipeStyle);
        lines.addTee(line, lines.add({}, {feet[1], heads[1]}, {radiators[1], port}, pipeStyle), feet[1], teeStyle);
        return line;
    }
};

// Beside the boiler, on the pipe by which the water comes back.
void addExpansionVessel(const House& house, const HeatingPipe& pipe, std::uint32_t line,
                        const MbCartPoint3D& boilerPort)
{
    const std::uint32_t style =
        addStyle(house.project, L"Expansion vessel", CMepEquipment2Style(eMepEquipment2Category::ExpansionVessel));
    const std::uint32_t vessel = addTerminal<CMepEquipment2>(house.project, house.ground.level,
                                                             {1250, boilerPort.y, 1250}, style, eSystemType::Heating);
    const MbCartPoint3D branch(boilerPort.x, boilerPort.y, 900);
    pipe.lines.addTee(line, pipe.lines.add({}, {branch, {1250, branch.y, branch.z}}, {vessel, 0}, pipe.pipeStyle),
                      branch, pipe.teeStyle);
}

std::uint32_t addBoiler(const House& house)
{
    MepEquipment2BoilerParametrics parametrics;
    parametrics.boilerType = 3; // for water, too
    CMepEquipment2Style style(eMepEquipment2Category::Boiler);
    style.setParametrics(parametrics);
    return addTerminal<CMepEquipment2>(house.project, house.ground.level, {600, 4575, 1200},
                                       addStyle(house.project, L"Combi boiler", style), eSystemType::Heating);
}

} // namespace

std::uint32_t addHeating(const House& house)
{
    Project& project = house.project;
    const std::uint32_t boiler = addBoiler(house),
                        radiatorStyle =
                            addStyle(project, L"Radiator 800", CMepEquipment2Style(eMepEquipment2Category::Radiator)),
                        teeStyle = addStyle(project, L"Tee 20", CPipeComponentStyle(ePipeComponentCategory::Tee)),
                        pipeStyle = project.styles().add(CMepPipeStyleDescription(0, L"Copper 20", {}));

    // In the north, then two in the south.
    const auto addRadiators = [&](std::uint32_t level, double lastX) {
        return std::array{addRadiator(house, level, {1625, 7650}, radiatorStyle),
                          addRadiator(house, level, {1625, 250}, radiatorStyle),
                          addRadiator(house, level, {lastX, 250}, radiatorStyle)};
    };
    const auto ground = addRadiators(house.ground.level, 5025), upper = addRadiators(house.upper.level, 7625);

    Lines<CMepPipe, CPipeComponent> lines(project, eSystemType::Heating);
    for (const bool isFlow : {true, false}) {
        const TerminalPort boilerPort{boiler, isFlow ? BoilerPort::Flow : BoilerPort::Return};
        const MbCartPoint3D source = lines.getPoint(boilerPort);
        const HeatingPipe pipe{.lines = lines,
                               .pipeStyle = pipeStyle,
                               .teeStyle = teeStyle,
                               .port = isFlow ? c_in : c_out,
                               .x = source.x,
                               .foot = isFlow ? 95. : 45.,
                               .depth = isFlow ? 14. : 38.};
        const std::uint32_t groundLine = pipe.lay(0, {ground[0], ground[1], ground[2]});
        const std::uint32_t upperLine = pipe.lay(c_storeyHeight, {upper[0], upper[1], upper[2]});

        const MbCartPoint3D below(source.x, source.y, -pipe.depth);
        const std::uint32_t rise = lines.add({}, {below}, boilerPort, pipeStyle);
        lines.addTee(groundLine, rise, below, teeStyle);

        // Past the boiler to the upper floor.
        const MbCartPoint3D branch(source.x, source.y, isFlow ? 500 : 300),
            above(source.x, 5000, c_storeyHeight - pipe.depth);
        const std::uint32_t riser = lines.add({}, {branch, {above.x, above.y, branch.z}, above}, {}, pipeStyle);
        lines.addTee(rise, riser, branch, teeStyle);
        lines.addTee(upperLine, riser, above, teeStyle);
        if (!isFlow)
            addExpansionVessel(house, pipe, rise, source);
    }
    lines.finish();
    return boiler;
}

} // namespace refhost
