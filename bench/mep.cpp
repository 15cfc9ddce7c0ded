// The services of a large building: 1,000 routes that cross each other, with 25 valves and 50 pipes on each of them.
// What a question costs should follow from its answer, not from the size of the building.
#include "model/elements/Level.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/Equipment.h"
#include "model/mep/FlowSegmentAxis.h"
#include "model/mep/MepRouteFinder.h"
#include "model/mep/RouteContents.h"
#include "model/mep/SystemGetter.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "refhost/Network.h"

#include <benchmark/benchmark.h>

namespace {

using namespace aec;

// Used for both the number of valves and the length of a route: valves stand every 1000, and one
// more step leaves room after the last one.
constexpr int c_valves = 25;

struct Building
{
    refhost::Project project;
    std::vector<std::uint32_t> routes;
    std::vector<std::uint32_t> pipes;

    // Lays out the routes in layers of 50 and gives each its valves and pipes. The ids are kept in
    // the order of creation, so the 50 pipes of route r start at pipes[50 * r].
    explicit Building(std::int64_t routeCount)
    {
        const refhost::Network water(project, eSystemType::ColdWater);
        // The style has to be there under id 2 before the valves below refer to it.
        project.styles().getStyles<CPipeAccessoryStyle>().addStyles(
            {{2, CPipeAccessoryStyle(ePipeAccessoryCategory::Valve)}});
        for (std::int64_t i = 0; i < routeCount; ++i) {
            // i / 50 is a whole division and gives the layer: route 73 lies at y = 11500 and z =
            // 3000.
            const double y = 500. * double(i % 50), z = 3000. * double(i / 50);
            const double length = 1000. * (c_valves + 1);
            // The rise of 2500 at the end stays below the next layer, which is 3000 up.
            const std::uint32_t route = water.addRoute({{0, y, z}, {length, y, z}, {length, y, z + 2500}});
            routes.push_back(route);
            std::uint32_t last = refhost::Network::c_end;
            for (int k = 1; k <= c_valves; ++k) {
                const std::uint32_t valve = water.add<CPipeAccessory>(route, {1000. * k, y, z}, 2);
                // Two pipes for each valve: one from the valve before it, or from c_end for the
                // first, and one from the valve to c_end. pipes.front() is therefore the pipe that
                // ends at the first valve of the first route, which moveValveAndPipe uses.
                pipes.push_back(water.addSegment<CMepPipe>(route, last, valve));
                pipes.push_back(water.addSegment<CMepPipe>(route, valve, refhost::Network::c_end));
                last = valve;
            }
        }
    }
};

// Builds a building of each size once and hands the same one to every benchmark that asks for it.
// Whatever a benchmark adds or moves is still there for the next. A map keeps its elements in
// place when others are added, so the references stay valid.
Building& getBuilding(std::int64_t routeCount)
{
    static std::map<std::int64_t, Building> buildings;
    // Builds the value in place from routeCount, and only when there is none for that key yet.
    return buildings.try_emplace(routeCount, routeCount).first->second;
}

void readContents(benchmark::State& state)
{
    // If the building has to be made first, that happens here, outside the measured loop.
    const Building& building = getBuilding(state.range(0));
    for (auto _ : state)
        benchmark::DoNotOptimize(CRouteContents(building.project.objects()));
}
BENCHMARK(readContents)->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);

// The pipes on a route.
void segmentsOfRoute(benchmark::State& state)
{
    const Building& building = getBuilding(state.range(0));
    // The contents are read once, so the loop measures the questions and not the reading, which
    // readContents covers.
    const CRouteContents contents(building.project.objects());
    std::size_t i = 0;
    // Goes round all the routes, so that the passes don't keep asking for the same one. With 100
    // routes, pass 100 starts again at the first.
    for (auto _ : state)
        benchmark::DoNotOptimize(contents.getFlowSegments({building.routes[i++ % building.routes.size()]}));
}
BENCHMARK(segmentsOfRoute)->Arg(100)->Arg(1000);

void neighboursOnRoute(benchmark::State& state)
{
    const Building& building = getBuilding(state.range(0));
    const CRouteContents contents(building.project.objects());
    // The point lies on the first route, halfway between its valves at 1000 and 2000.
    for (auto _ : state)
        benchmark::DoNotOptimize(getAdjacentRouteItems(building.routes.front(), {1500, 0, 0}, contents));
}
BENCHMARK(neighboursOnRoute)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);

void routeAtPoint(benchmark::State& state)
{
    const Building& building = getBuilding(state.range(0));
    const CMepRouteFinder finder(building.project.objects());
    // The point is on the third route, the one with y = 1000 in the lowest layer.
    for (auto _ : state)
        benchmark::DoNotOptimize(finder.findRouteIdsByPoint(eSystemTypeGroup::Pipes, {1500, 1000, 0}));
}
BENCHMARK(routeAtPoint)->Arg(100)->Arg(1000);

void systemsOfPipe(benchmark::State& state)
{
    const Building& building = getBuilding(state.range(0));
    // Held in a variable because the getter is given references to what the services point to.
    // Declared before the getter, it also outlives it.
    const ProjectServices services = building.project.getServices();
    const CSystemGetter systems(building.project.objects(), *services.styleSource, *services.connectorsProvider);
    std::size_t i = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(
            systems.getSystemStyleIds(building.project.objects().get(building.pipes[i++ % building.pipes.size()])));
}
BENCHMARK(systemsOfPipe)->Arg(100)->Arg(1000);

void axisOfPipe(benchmark::State& state)
{
    const Building& building = getBuilding(state.range(0));
    const IObjectProvider& objects = building.project.objects();
    std::size_t i = 0;
    for (auto _ : state) {
        // The cast isn't checked for null: pipes holds nothing but ids of pipes, and those are
        // flow segments.
        const auto* pipe = shapeCast<CFlowSegment>(objects.get(building.pipes[i++ % building.pipes.size()]));
        benchmark::DoNotOptimize(getFlowSegmentAxis(*pipe, objects));
    }
}
BENCHMARK(axisOfPipe)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);

void exportBuilding(benchmark::State& state)
{
    const Building& building = getBuilding(state.range(0));
    for (auto _ : state)
        building.project.exportToIfc("/dev/null");
}
BENCHMARK(exportBuilding)->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);

// Cables of one kind, each with a length of its own.
void exportCables(benchmark::State& state)
{
    refhost::Project project;
    project.add<drawing::CLevel>([](drawing::CLevel&) {});
    const refhost::Network light(project, eSystemType::Lighting);
    // One style for all cables, so they differ only in their routes.
    const std::uint32_t style = project.styles().add(CLineElectricalCircuitStyleDescription(0, L"3 x", {3, 1}));
    for (int i = 0; i < state.range(0); ++i) {
        // Each route is 0.7 longer than the one before, so no two cables are equally long: number
        // 10 measures 1007.
        const std::uint32_t route = light.addRoute({{0, 10. * i, 0}, {1000 + 0.7 * i, 10. * i, 0}});
        light.addSegment<CLineElectricalCircuit>(route, refhost::Network::c_end, refhost::Network::c_end, style);
    }
    for (auto _ : state)
        project.exportToIfc("/dev/null");
}
BENCHMARK(exportCables)->Arg(2500)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond);

// A radiator on a branch of a route, committed each time.
void moveRadiator(benchmark::State& state)
{
    Building& building = getBuilding(state.range(0));
    refhost::Project& project = building.project;
    const refhost::Network water(project, eSystemType::ColdWater);
    const auto radiator = project.add<CMepEquipment2>([](CMepEquipment2& object) {
        object.setPlacement(MbPlacement3D({1500, -800, 400}));
    });
    // Runs from the radiator down by 400 and then 800 across to (1500, 0, 0), a point on the first
    // route between two valves. Its ends thus lie where the two joins below attach them.
    const auto branch = water.addRoute({{1500, -800, 400}, {1500, -800, 0}, {1500, 0, 0}});
    water.join(branch, &RouteTerminals::source, radiator);
    water.join(branch, &RouteTerminals::target, building.routes.front());
    MbVector3D by(100, 50, 30);
    for (auto _ : state) {
        // A move that fails would be quick and look like a good result, so it is reported as an
        // error.
        if (!project.move({radiator}, by))
            state.SkipWithError("The radiator didn't move");
        by = -by;
    }
}
BENCHMARK(moveRadiator)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);

// A valve and the pipe before it, to another place on their route and back.
void moveValveAndPipe(benchmark::State& state)
{
    Building& building = getBuilding(state.range(0));
    const auto& pipe = building.project.get<CFlowSegment>(building.pipes.front());
    // Both ids are copied before the first move, so the loop doesn't depend on the reference to
    // the pipe.
    const CItemIdSet ids{pipe.getId(), pipe.getEndItemId()};
    MbVector3D by(100, 0, 0);
    for (auto _ : state) {
        if (!building.project.move(ids, by))
            state.SkipWithError("The valve didn't move");
        by = -by;
    }
}
BENCHMARK(moveValveAndPipe)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);

void moveEverything(benchmark::State& state)
{
    refhost::Project& project = getBuilding(state.range(0)).project;
    MbVector3D by(100, 50, 30);
    for (auto _ : state) {
        // Collecting the ids is repeated in each pass and is part of the time.
        if (!project.move(project.objects().getAllIds(), by))
            state.SkipWithError("The building didn't move");
        by = -by;
    }
}
// A route with its valves and pipes makes 76 objects, so 4000 routes make 304,000.
BENCHMARK(moveEverything)->Arg(100)->Arg(1000)->Arg(4000)->Unit(benchmark::kMillisecond);

// A boiler and a tank, and between them the main that feeds many radiators.
struct Heating
{
    refhost::Project project;
    std::uint32_t level, boiler, tank, main;

    // Builds the main along x with a branch every 1000, each leading to a radiator of its own.
    // Ends are joined to equipment or to the main, and these joins are what a move has to follow.
    explicit Heating(std::int64_t radiators)
    {
        const refhost::Network water(project, eSystemType::Heating);
        // Must be set before put is first called, since put gives each piece of equipment this
        // level.
        level = project.add<drawing::CLevel>([](drawing::CLevel&) {});
        const auto put = [&](const MbCartPoint3D& point) {
            return project.add<CMepEquipment2>([&](CMepEquipment2& object) {
                object.setLevelId(level);
                object.setPlacement(MbPlacement3D(point));
            });
        };
        // One step more than there are radiators, so that the last branch stays clear of the tank:
        // 100 radiators give a length of 101,000 and branches from 1000 to 100,000.
        const double length = 1000. * double(radiators + 1);
        boiler = put({});
        tank = put({length, 0, 0});
        main = water.addRoute({{}, {length, 0, 0}});
        water.join(main, &RouteTerminals::source, boiler);
        water.join(main, &RouteTerminals::target, tank);
        for (double x = 1000; x < length; x += 1000) {
            const std::uint32_t branch = water.addRoute({{x, 0, 0}, {x, 1000, 0}, {x, 1000, 500}});
            water.join(branch, &RouteTerminals::source, main);
            water.join(branch, &RouteTerminals::target, put({x, 1000, 500}));
            // The fitting belongs to both routes and stands at the point where they meet.
            water.add<CPipeComponent>(CItemIdSet{main, branch}, {x, 0, 0}, 1);
        }
    }
};

// By what stands at its ends: every branch has to follow.
void moveMain(benchmark::State& state)
{
    // Not shared like the buildings of getBuilding: each run makes its own, before the clock
    // starts.
    Heating heating(state.range(0));
    // Has no part along x, so boiler and tank move sideways together and the main keeps its
    // length.
    MbVector3D by(0, 50, 30);
    for (auto _ : state) {
        if (!heating.project.move({heating.boiler, heating.tank}, by))
            state.SkipWithError("The main didn't move");
        by = -by;
    }
}
BENCHMARK(moveMain)->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);

void redrawMain(benchmark::State& state)
{
    Heating heating(state.range(0));
    MbVector3D by(0, 50, 0);
    for (auto _ : state) {
        heating.project.change<CMepRoute>(heating.main, [&](CMepRoute& main) {
            // The path is copied before it is moved, so that the one the route still holds isn't
            // changed behind its back. The change goes in through setPath.
            const SPtr<MbContour3D> path = main.getPath()->Duplicate();
            path->Move(by);
            main.setPath(path);
        });
        by = -by;
    }
}
BENCHMARK(redrawMain)->Arg(100)->Arg(1600)->Unit(benchmark::kMillisecond);

void raiseStorey(benchmark::State& state)
{
    Heating heating(state.range(0));
    double elevation = 0;
    for (auto _ : state) {
        // Switches between 100 and 0, so that every pass brings a real change of height.
        elevation = 100 - elevation;
        heating.project.change<drawing::CLevel>(heating.level,
                                                [&](drawing::CLevel& level) { level.setElevation(elevation); });
    }
}
BENCHMARK(raiseStorey)->Arg(100)->Arg(1600)->Unit(benchmark::kMillisecond);

} // namespace
