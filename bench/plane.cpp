// What the kernel's plane geometry costs on a storey of 1,240 walls.
#include "kernel/Graph.h"
#include "kernel/Region.h"

#include <benchmark/benchmark.h>

namespace {

SPtr<MbContour> makeBox(double left, double bottom, double right, double top)
{
    // The corners run counterclockwise, and the flag closes the outline from the last one to the
    // first.
    const MbCartPoint corners[] = {{left, bottom}, {right, bottom}, {right, top}, {left, top}};
    return MbContour::Polyline(corners, true);
}

// Twenty by twenty rooms of 4 m, a column in each.
std::vector<SPtr<MbRegion>> makeStorey()
{
    std::vector<SPtr<MbRegion>> walls;
    const auto add = [&](double x, double y, double width, double depth) {
        walls.push_back(new MbRegion(makeBox(x, y, x + width, y + depth)));
    };
    // 21 lines of wall with 20 bays each in two directions make 840 walls, and the 400 columns
    // bring it to 1,240.
    for (int i = 0; i <= 20; ++i)
        for (int k = 0; k < 20; ++k) {
            // Walls are 200 thick about the grid line and reach 100 past it at both ends, so they
            // overlap where they meet and a union has something to merge.
            add(i * 4000 - 100, k * 4000 - 100, 200, 4200);
            add(k * 4000 - 100, i * 4000 - 100, 4200, 200);
            // There is one line of walls more than there are rooms, so the last one gets no
            // columns.
            if (i < 20)
                add(i * 4000 + 1900, k * 4000 + 1900, 200, 200);
        }
    return walls;
}

void uniteWalls(benchmark::State& state)
{
    const auto walls = makeStorey();
    for (auto _ : state)
        benchmark::DoNotOptimize(BooleanRegions(walls, {}, bo_Union));
}
BENCHMARK(uniteWalls)->Unit(benchmark::kMillisecond);

void findRoom(benchmark::State& state)
{
    // Four sides from each box, 4,960 curves, with nothing to say which of them bound a room.
    std::vector<SPtr<MbCurve>> curves;
    for (const auto& wall : makeStorey())
        for (const auto& segment : wall->GetOutContour()->GetSegments())
            curves.push_back(segment);
    for (auto _ : state)
        benchmark::DoNotOptimize(EncloseContoursBuilder(curves, {1000, 1000}));
}
BENCHMARK(findRoom)->Unit(benchmark::kMillisecond);

void cutWindow(benchmark::State& state)
{
    const SPtr<MbRegion> wall = new MbRegion(makeBox(0, 0, 5000, 3000)),
                         window = new MbRegion(makeBox(1000, 900, 2200, 2100));
    // A span over a single pointer passes one region as a list without building a vector.
    for (auto _ : state)
        benchmark::DoNotOptimize(BooleanRegions(std::span(&wall, 1), std::span(&window, 1), bo_Difference));
}
BENCHMARK(cutWindow)->Unit(benchmark::kMicrosecond);

void offsetOutline(benchmark::State& state)
{
    const SPtr<MbContour> outline = makeBox(0, 0, 5000, 3000);
    for (auto _ : state)
        benchmark::DoNotOptimize(OffsetContour(*outline, 100));
}
BENCHMARK(offsetOutline)->Unit(benchmark::kMicrosecond);

} // namespace
