/*
 * Measures two separate things: calculating a roof from star-shaped outlines of growing size, and
 * cutting the body of one wall by a roof. The first works on bare slopes without a project. The
 * second needs a small project, from which it takes the geometry of the wall.
 */
#include "kernel/Line.h"
#include "kernel/Solid.h"
#include "model/elements/Roof.h"
#include "model/elements/Wall.h"
#include "refhost/Project.h"

#include <benchmark/benchmark.h>

#include <random>

// What it costs to find the faces of a roof, by the number of its edges, and to end a wall under one.
namespace {

using namespace aec::drawing;

// A star with corners at random distances: every second one is an inner corner.
std::vector<Slope> makeOutline(std::size_t count)
{
    // The fixed seed gives the same star in each run, so times can be compared.
    std::mt19937 random(1);
    std::vector<MbCartPoint> corners;
    // Even corners lie at 30000 and odd ones between 10000 and 19999. The count should be even, or
    // two outer corners would meet where the star closes.
    for (std::size_t i = 0; i < count; ++i)
        corners.push_back(MbCartPoint() + MbDirection(2 * std::numbers::pi * double(i) / double(count)) *
                                              (i % 2 ? 10000. + double(random() % 10000) : 30000.));
    std::vector<Slope> slopes;
    for (std::size_t i = 0; i < count; ++i)
        slopes.emplace_back(SlopeInfo(), new MbLineSegment(corners[i], corners[(i + 1) % count]), i);
    return slopes;
}

void makeRoof(benchmark::State& state)
{
    const std::vector<Slope> outline = makeOutline(std::size_t(state.range(0)));
    for (auto _ : state)
        if (!calculateRoofData(outline).isValid())
            state.SkipWithError("there is no such roof");
}
BENCHMARK(makeRoof)->Arg(10)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);

void cutWall(benchmark::State& state)
{
    refhost::Project house;
    const auto wall = house.add<CWall>([](CWall& gable) {
        gable.setHeight(6000);
        gable.setGlobalBaseline(aecmath::LineSegment({0, 0}, {0, 8000}));
    });
    const auto roof = house.add<CRoof>([](CRoof& gabled) {
        const MbCartPoint corners[] = {{0, 0}, {9000, 0}, {9000, 8000}, {0, 8000}};
        gabled.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, true)));
        // Taken in the order of the outline, the entries without a first value fall on the edges
        // at x = 9000 and x = 0, and the wall stands along the latter.
        gabled.setSlopesInfo({{30, 500, 0}, {std::nullopt, 500, {}}, {30, 500, 0}, {std::nullopt, 500, {}}});
    });
    const refhost::GeometrySource& bodies = house.geometry();
    // Fetched once, so the loop times the cutting alone.
    const auto body = bodies.findShapeGeometry(wall)->getSolid();
    for (auto _ : state)
        benchmark::DoNotOptimize(bodies.cutByRoofs(*body, {roof}));
}
BENCHMARK(cutWall)->Unit(benchmark::kMicrosecond);

} // namespace
