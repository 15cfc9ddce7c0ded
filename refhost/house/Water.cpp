/*
 * Builds the plumbing in two stages: fixtures and taps first, then the cold, hot and waste lines
 * between them. The ids of the placed objects travel in one struct to the three line builders,
 * which ask for the position of each port and derive their corners from it. Each builder adds a
 * main run, joins branches to it at points on its path, and calls finish last. Fixed coordinates
 * are chosen so that the three systems keep clear of one another.
 */
#include "model/mep/Equipment.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"
#include "refhost/house/House.h"
#include "refhost/house/Lines.h"

namespace refhost {

using namespace aec;

namespace {

using Pipes = Lines<CMepPipe, CPipeComponent>;

// The wall counts twice: a pipe of 110 with a wall of 3.4 is 103.2 wide inside, one of 20 with a
// wall of 2 is 16. The bend radius equals the outer diameter.
std::uint32_t addPipeStyle(const House& house, const wchar_t* name, double diameter, double wall)
{
    PipeParameters sizes;
    sizes.outerDiameter = sizes.nominalDiameter = diameter;
    sizes.innerDiameter = diameter - 2 * wall;
    sizes.bendRadius = diameter;
    return house.project.styles().add(CMepPipeStyleDescription(0, name, sizes));
}

std::uint32_t addDrainTee(const House& house)
{
    PipeComponentTeeParametrics sizes;
    sizes.mainDiameter = 110;
    sizes.branchDiameter = 50;
    sizes.firstPortLength = sizes.secondPortLength = sizes.thirdPortLength = 80;
    CPipeComponentStyle style(ePipeComponentCategory::Tee);
    style.setParametrics(sizes);
    // This is a copy of the style's ports, so the diameters set below reach the style only through
    // setConnectors. The index is the port's number: 0 and 2 are the straight way with 110, 1 is
    // the branch with 50. A port that holds no pipe parameters makes std::get throw.
    std::vector<Connector> ports = style.getConnectors();
    for (const std::size_t i : {0, 1, 2})
        std::get<PipePortParameters>(ports[i].portParameters).oDiameter = i == 1 ? 50 : 110;
    style.setConnectors(ports);
    style.updateConnectorPlacements();
    return addStyle(house.project, L"Branch 110/50", style);
}

// Ids of the placed objects. Bowl and tap are separate objects: water lines end at the taps,
// drains start at the bowls. The toilet has both kinds of line.
struct Fixtures
{
    std::uint32_t sink, sinkTap; // in the kitchen
    std::uint32_t basin, basinTap, toilet;
};
// Port numbers go with an object's id to name the end of a line, so they must fit the order of the
// ports in the styles.
constexpr std::uint32_t c_hot = 0, c_cold = 1;     // the ports of a tap
constexpr std::uint32_t c_flush = 1;               // of a toilet
constexpr double c_basinY = 7740, c_riserY = 7770; // behind the basin

Fixtures addFixtures(const House& house)
{
    const auto addFixture = [&](const Storey& storey, const MbCartPoint3D& point, const wchar_t* name,
                                ePlumbingFixtureCategory category) {
        return addTerminal<CPlumbingFixture>(house.project, storey.level, point,
                                             addStyle(house.project, name, CPlumbingFixtureStyle(category)),
                                             eSystemType::ColdWater);
    };
    // Both taps share this one style, while each call of addFixture adds a style of its own.
    const std::uint32_t tap = addStyle(house.project, L"Tap", CMepEquipment2Style(eMepEquipment2Category::Faucet));
    const auto addTap = [&](const Storey& storey, const MbCartPoint3D& point) {
        return addTerminal<CMepEquipment2>(house.project, storey.level, point, tap, eSystemType::ColdWater);
    };
    // The initialisers run in this order, so objects enter the project in the order of the fields.
    // The basin's tap stands at c_riserY, 30 behind the basin's own point, in the plane in which
    // the water pipes rise.
    return {
        .sink = addFixture(house.ground, {2500, 4425, 900}, L"Kitchen sink", ePlumbingFixtureCategory::Sink),
        .sinkTap = addTap(house.ground, {2500, 4395, 950}),
        .basin = addFixture(house.upper, {3100, c_basinY, 850}, L"Wash basin", ePlumbingFixtureCategory::WashBasin),
        .basinTap = addTap(house.upper, {3100, c_riserY, 900}),
        .toilet = addFixture(house.upper, {4300, 7500, 0}, L"Toilet", ePlumbingFixtureCategory::ToiletPan),
    };
}

// From the street to the basin, with branches to the toilet, the boiler and the kitchen.
void addColdWater(const House& house, const Fixtures& fixtures, std::uint32_t boiler, std::uint32_t pipe,
                  std::uint32_t tee)
{
    // The hot pipes lie at -14, so the centre lines are 48 apart in height. With pipes 20 wide, 28
    // remain between them where a hot and a cold one cross.
    constexpr double x = 3500, floor = -62, street = -800;
    Pipes lines(house.project, eSystemType::ColdWater);
    // Asked of the placed objects rather than repeated as numbers, so the pipes follow when a
    // fixture or the boiler is moved.
    const MbCartPoint3D tap = lines.getPoint({fixtures.basinTap, c_cold}),
                        flush = lines.getPoint({fixtures.toilet, c_flush}),
                        heater = lines.getPoint({boiler, BoilerPort::ColdWater}),
                        sinkTap = lines.getPoint({fixtures.sinkTap, c_cold});

    // An empty end is a free one, here in the street. The list holds only the corners; the port at
    // the end is named apart.
    const std::uint32_t main =
        lines.add({}, {{x, 9500, street}, {x, c_riserY, street}, {x, c_riserY, 3600}, {tap.x, c_riserY, 3600}},
                  {fixtures.basinTap, c_cold}, pipe);
    // Both fittings must lie on the main pipe: x and y are those of the riser, and 900 and 1200
    // lie between its ends at -800 and 3600.
    lines.addAccessory<CPipeAccessory>(
        main, {x, c_riserY, 900},
        addStyle(house.project, L"Stop valve", CPipeAccessoryStyle(ePipeAccessoryCategory::BallValve)));
    lines.addAccessory<CPipeAccessory>(
        main, {x, c_riserY, 1200},
        addStyle(house.project, L"Water meter", CPipeAccessoryStyle(ePipeAccessoryCategory::WaterMeter)));

    // Branches leave the riser at these points, so both heights must stay between -800 and 3600.
    // The toilet's branch takes the height of its flush port and runs level.
    const MbCartPoint3D toToilet(x, c_riserY, flush.z), toGround(x, c_riserY, floor);
    lines.addTee(main, lines.add({}, {toToilet, {flush.x, c_riserY, flush.z}}, {fixtures.toilet, c_flush}, pipe),
                 toToilet, tee);

    const double y = 4900;
    // The id is kept because the sink's branch joins this pipe and not the riser. Its tee needs a
    // point on the stretch at y 4900, hence the sink's x with that y.
    const std::uint32_t ground =
        lines.add({}, {toGround, {x, y, floor}, {heater.x, y, floor}, {heater.x, heater.y, floor}},
                  {boiler, BoilerPort::ColdWater}, pipe);
    lines.addTee(main, ground, toGround, tee);
    const MbCartPoint3D toSink(sinkTap.x, y, floor);
    lines.addTee(ground, lines.add({}, {toSink, {sinkTap.x, sinkTap.y, floor}}, {fixtures.sinkTap, c_cold}, pipe),
                 toSink, tee);
    lines.finish();
}

// From the boiler to the basin, with a branch to the kitchen.
void addHotWater(const House& house, const Fixtures& fixtures, std::uint32_t boiler, std::uint32_t pipe,
                 std::uint32_t tee)
{
    // The riser stands 100 beside the cold one at 3500. It turns towards the basin at 3500, below
    // the cold run at 3600, which can so pass over its top.
    constexpr double x = 3400, y = 5100, floor = -14;
    Pipes lines(house.project, eSystemType::HotWater);
    const MbCartPoint3D heater = lines.getPoint({boiler, BoilerPort::HotWater}),
                        tap = lines.getPoint({fixtures.basinTap, c_hot}),
                        sinkTap = lines.getPoint({fixtures.sinkTap, c_hot});
    const std::uint32_t main = lines.add({boiler, BoilerPort::HotWater},
                                         {{heater.x, heater.y, floor},
                                          {heater.x, y, floor},
                                          {x, y, floor},
                                          {x, c_riserY, floor},
                                          {x, c_riserY, 3500},
                                          {tap.x, c_riserY, 3500}},
                                         {fixtures.basinTap, c_hot}, pipe);
    const MbCartPoint3D toSink(sinkTap.x, y, floor);
    lines.addTee(main, lines.add({}, {toSink, {sinkTap.x, sinkTap.y, floor}}, {fixtures.sinkTap, c_hot}, pipe), toSink,
                 tee);
    lines.finish();
}

// From the toilet past the basin, down in the corner of the study and to the street.
void addDrains(const House& house, const Fixtures& fixtures)
{
    // The stack is 200 from the cold riser; with radii of 55 and 10 that leaves 135 between the
    // pipes.
    constexpr double x = 3700, underFloor = 2900, street = -500;
    const std::uint32_t wide = addPipeStyle(house, L"Drain 110", 110, 3.4),
                        narrow = addPipeStyle(house, L"Drain 50", 50, 1.8), tee = addDrainTee(house);
    Pipes lines(house.project, eSystemType::Sewage);
    const MbCartPoint3D toilet = lines.getPoint({fixtures.toilet, 0}), basin = lines.getPoint({fixtures.basin, 0}),
                        sink = lines.getPoint({fixtures.sink, 0});
    // The stack takes its y from the basin's port, so the basin's branch needs only to drop and
    // then run straight along x.
    const double y = basin.y;
    // Drains are listed in the direction of flow: a fixture at the start, a free end in the
    // street.
    const std::uint32_t stack = lines.add(
        {fixtures.toilet, 0}, {{toilet.x, y, toilet.z}, {x, y, toilet.z}, {x, y, street}, {x, 9500, street}}, {}, wide);

    // Both points must lie on the stack: the first on its vertical part, below the toilet's port,
    // the second on the run to the street, between the basin's y and 9500.
    const MbCartPoint3D fromBasin(x, y, underFloor), fromSink(x, 8500, street);
    lines.addTee(stack, lines.add({fixtures.basin, 0}, {{basin.x, y, underFloor}, fromBasin}, {}, narrow), fromBasin,
                 tee);
    lines.addTee(
        stack,
        lines.add({fixtures.sink, 0}, {{sink.x, sink.y, street}, {sink.x, fromSink.y, street}, fromSink}, {}, narrow),
        fromSink, tee);
    lines.finish();
}

} // namespace

void addWater(const House& house, std::uint32_t boiler)
{
    // The fixtures must exist before any line, as the builders look up their ports. Hot and cold
    // water share one pipe style and one tee style; the drains make their own.
    const Fixtures fixtures = addFixtures(house);
    const std::uint32_t pipe = addPipeStyle(house, L"PEX 20", 20, 2),
                        tee = addStyle(house.project, L"PEX tee 20", CPipeComponentStyle(ePipeComponentCategory::Tee));
    addColdWater(house, fixtures, boiler, pipe, tee);
    addHotWater(house, fixtures, boiler, pipe, tee);
    addDrains(house, fixtures);
}

} // namespace refhost
