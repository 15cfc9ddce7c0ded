// What it costs to find the rooms of a storey of 1,012 walls: 22 by 22, each tenth wall round.
#include "kernel/Region.h"
#include "model/elements/Wall.h"
#include "model/rooms/RoomFinder.h"
#include "refhost/Project.h"

#include <benchmark/benchmark.h>

namespace {

using aec::drawing::CWall;
using aec::drawing::RoomFinder;

// Rooms along each side of the grid, so 23 lines of 22 walls run each way: 23 * 22 * 2 = 1012
// walls.
constexpr int c_rooms = 22;
constexpr double c_size = 4000;

// Built on the first call and kept, so both benchmarks measure the same storey; they call this
// before their loops to keep the building out of the time.
const refhost::Project& getStorey()
{
    static const auto project = [] {
        auto storey = std::make_unique<refhost::Project>(L"Storey");
        int count = 0;
        const auto addWall = [&](const MbCartPoint& from, const MbCartPoint& to) {
            storey->add<CWall>([&](CWall& wall) {
                const MbCartPoint middle = from + (to - from) * 0.5;
                const MbVector across(from.y - to.y, to.x - from.x);
                // The count rises before the test, so walls 10, 20 and so on up to 1010 are arcs.
                // The centre lies two wall lengths off the middle: 8000 for a wall of 4000, a
                // radius of about 8246.
                wall.setGlobalBaseline(++count % 10 ? aecmath::LineSegment(from, to)
                                                    : aecmath::ArcByCenter(from, middle + across * 2, to, true));
            });
        };
        // Runs to c_rooms inclusive, for the closing line of walls.
        for (int i = 0; i <= c_rooms; ++i)
            for (int k = 0; k < c_rooms; ++k) {
                addWall({i * c_size, k * c_size}, {i * c_size, (k + 1) * c_size});
                addWall({k * c_size, i * c_size}, {(k + 1) * c_size, i * c_size});
            }
        // Comes after the last wall, when all neighbours are there.
        storey->connectWalls();
        return storey;
    }();
    return *project;
}

void findOneRoom(benchmark::State& state)
{
    const refhost::Project& storey = getStorey();
    for (auto _ : state)
        benchmark::DoNotOptimize(RoomFinder(storey.objects()).findRegion(0, {c_size / 2, c_size / 2}, 0));
}
BENCHMARK(findOneRoom)->Unit(benchmark::kMillisecond);

void findAllRooms(benchmark::State& state)
{
    const refhost::Project& storey = getStorey();
    int found = 0;
    for (auto _ : state) {
        // One finder answers all 484 questions of a pass, whereas findOneRoom pays for a new
        // finder with each question.
        RoomFinder finder(storey.objects());
        // Starts anew in each pass, so the counter shows the rooms of one pass, at most 484.
        found = 0;
        for (int i = 0; i < c_rooms; ++i)
            for (int k = 0; k < c_rooms; ++k)
                found += finder.findRegion(0, {(i + 0.5) * c_size, (k + 0.5) * c_size}, 0) != nullptr;
    }
    state.counters["rooms"] = found;
}
BENCHMARK(findAllRooms)->Unit(benchmark::kMillisecond);

} // namespace
