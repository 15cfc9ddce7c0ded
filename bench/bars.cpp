// Takes 10,000 equal bars out of a project and in again: those of a large foundation slab.

#include "bench/Exchange.h"
#include "model/elements/Level.h"
#include "model/elements/SingleFooting.h"

namespace {

using namespace aec::drawing;

struct Slab
{
    refhost::Project project;

    Slab()
    {
        const std::uint32_t level = project.add<CLevel>([](CLevel&) {});
        project.add<CSingleFooting>([&](CSingleFooting& footing) {
            constexpr double side = 1000050; // a bar every 200 mm, each way
            footing.setLevelId(level);
            footing.setAttributes({{aec::eAttribute::SingleFootingLowerWidth, side},
                                   {aec::eAttribute::SingleFootingLowerDepth, side},
                                   {aec::eAttribute::SingleFootingReinforcementStyleId, 2}});
        });
    }
};

void exportBars(benchmark::State& state)
{
    bench::measureExport(state, Slab().project);
}

void importBars(benchmark::State& state)
{
    bench::measureImport(state, Slab().project);
}

} // namespace

BENCHMARK(exportBars)->Unit(benchmark::kMillisecond);
BENCHMARK(importBars)->Unit(benchmark::kMillisecond);
