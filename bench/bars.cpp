// Takes 10,000 equal bars out of a project and in again: those of a large foundation slab.

#include "model/elements/Level.h"
#include "model/elements/SingleFooting.h"
#include "model/reinforcement/Rebar.h"
#include "refhost/Project.h"

#include <benchmark/benchmark.h>
#include <boost/filesystem/fstream.hpp>
#include <boost/filesystem/operations.hpp>
#include <glog/logging.h>

namespace {

using namespace aec::drawing;
namespace fs = boost::filesystem;

constexpr size_t c_bars = 10002;

const fs::path c_file = fs::temp_directory_path() / "bench_bars.ifc";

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
    FLAGS_minloglevel = google::GLOG_ERROR;
    const Slab slab;
    for (auto _ : state)
        slab.project.exportToIfc(c_file);
    state.counters["MB"] = double(fs::file_size(c_file)) * 1e-6;
    state.SetItemsProcessed(state.iterations() * c_bars);
    fs::remove(c_file);
}

void importBars(benchmark::State& state)
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    Slab().project.exportToIfc(c_file);
    for (auto _ : state) {
        refhost::Project project;
        project.importFromIfc(c_file);
        if (project.objects().getIdsByType(CRebar::c_typeCode).size() != c_bars)
            state.SkipWithError("not all bars arrived");
    }
    state.SetItemsProcessed(state.iterations() * c_bars);
    fs::remove(c_file);
}

} // namespace

BENCHMARK(exportBars)->Unit(benchmark::kMillisecond);
BENCHMARK(importBars)->Unit(benchmark::kMillisecond);
