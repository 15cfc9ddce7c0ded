// Streets of sample houses, with something of every kind in each: out to a file, and in again. Twice the houses are to
// take twice the time.

#include "bench/Exchange.h"
#include "model/elements/Level.h"
#include "refhost/SampleHouse.h"

#include <map>

namespace {

using refhost::Project;

const Project& getStreet(int houses)
{
    static std::map<int, Project> streets;
    const auto [place, isNew] = streets.try_emplace(houses);
    Project& street = place->second;
    for (int i = 0; isNew && i < houses; ++i) {
        // Those that stand already make room for the next one.
        const CItemIdSet built = street.objects().getAllIds();
        const CItemIdSet levels(street.objects().getIdsByType(aec::drawing::CLevel::c_typeCode));
        street.move(built - levels, {0, 30000, 0});
        refhost::buildSampleHouse(street);
    }
    return street;
}

void exportHouses(benchmark::State& state)
{
    bench::measureExport(state, getStreet(int(state.range(0))));
}

// Houses that were never asked for their bodies: the host makes them now.
void exportNewHouses(benchmark::State& state)
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    const bench::File file;
    for (auto _ : state) {
        state.PauseTiming();
        auto houses = std::make_unique<std::vector<Project>>(state.range(0));
        for (Project& house : *houses)
            refhost::buildSampleHouse(house);
        state.ResumeTiming();
        for (const Project& house : *houses)
            house.exportToIfc(file.path);
        state.PauseTiming();
        houses.reset();
        state.ResumeTiming();
    }
}

void importHouses(benchmark::State& state)
{
    bench::measureImport(state, getStreet(int(state.range(0))));
}

} // namespace

BENCHMARK(exportHouses)->Arg(10)->Arg(80)->Unit(benchmark::kMillisecond);
BENCHMARK(exportNewHouses)->Arg(1)->Arg(4)->Unit(benchmark::kMillisecond);
BENCHMARK(importHouses)->Arg(10)->Arg(80)->Unit(benchmark::kMillisecond);
