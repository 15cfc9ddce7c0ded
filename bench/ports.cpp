// The ports of a large building, two at each joint.
#include "aecmath/CoincidentPoints.h"

#include <benchmark/benchmark.h>

namespace {

void joinPorts(benchmark::State& state)
{
    std::vector<MbCartPoint3D> ports;
    for (int side : {0, 1})
        for (int i = 0; i < state.range(0) / 2; ++i)
            ports.emplace_back(500. * (i % 50), 600. * (i / 50 % 50) + side * 1e-9, 3000. * (i / 2500) + 2500);
    for (auto _ : state)
        benchmark::DoNotOptimize(aecmath::findCoincidentPoints(ports, 0.01));
}
BENCHMARK(joinPorts)->Arg(100'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

} // namespace
