// Streets of sample houses, with something of every kind in each: out to a file, and in again. Twice the houses are to
// take twice the time.

#include "model/elements/Level.h"
#include "refhost/Project.h"
#include "refhost/SampleHouse.h"

#include <benchmark/benchmark.h>
#include <boost/filesystem/operations.hpp>
#include <glog/logging.h>

#include <map>

namespace {

using refhost::Project;

const boost::filesystem::path c_file = boost::filesystem::temp_directory_path() / "bench_houses.ifc";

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
    if (isNew)
        street.exportToIfc(c_file); // the host makes the bodies of its objects only once
    return street;
}

void setObjects(benchmark::State& state, const Project& project)
{
    state.counters["objects"] = double(project.objects().getAllIds().size());
}

void exportHouses(benchmark::State& state)
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    const Project& street = getStreet(int(state.range(0)));
    for (auto _ : state)
        street.exportToIfc(c_file);
    setObjects(state, street);
    boost::filesystem::remove(c_file);
}

// Houses that were never asked for their bodies: the host makes them now.
void exportNewHouses(benchmark::State& state)
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    for (auto _ : state) {
        state.PauseTiming();
        auto houses = std::make_unique<std::vector<Project>>(state.range(0));
        for (Project& house : *houses)
            refhost::buildSampleHouse(house);
        state.ResumeTiming();
        for (const Project& house : *houses)
            house.exportToIfc(c_file);
        state.PauseTiming();
        houses.reset();
        state.ResumeTiming();
    }
    boost::filesystem::remove(c_file);
}

void importHouses(benchmark::State& state)
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    getStreet(int(state.range(0))).exportToIfc(c_file);
    for (auto _ : state) {
        Project project;
        project.importFromIfc(c_file);
        setObjects(state, project);
    }
    boost::filesystem::remove(c_file);
}

} // namespace

BENCHMARK(exportHouses)->Arg(10)->Arg(80)->Unit(benchmark::kMillisecond);
BENCHMARK(exportNewHouses)->Arg(1)->Arg(4)->Unit(benchmark::kMillisecond);
BENCHMARK(importHouses)->Arg(10)->Arg(80)->Unit(benchmark::kMillisecond);
