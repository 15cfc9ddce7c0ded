#pragma once

#include "refhost/Project.h"

#include <benchmark/benchmark.h>
#include <boost/filesystem/operations.hpp>
#include <glog/logging.h>

// What it costs to take a project out to a file and in again.
namespace bench {

struct File
{
    boost::filesystem::path path =
        boost::filesystem::temp_directory_path() / boost::filesystem::unique_path("%%%%%%%%.ifc");
    ~File() { boost::filesystem::remove(path); }
};

inline void countObjects(benchmark::State& state, const refhost::Project& project)
{
    state.counters["objects"] = double(project.objects().getAllIds().size());
}

// The host has made the bodies of the objects before.
inline void measureExport(benchmark::State& state, const refhost::Project& project)
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    const File file;
    project.exportToIfc(file.path);
    for (auto _ : state)
        project.exportToIfc(file.path);
    countObjects(state, project);
    state.counters["MB"] = double(boost::filesystem::file_size(file.path)) * 1e-6;
}

inline void measureImport(benchmark::State& state, const refhost::Project& source)
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    const File file;
    source.exportToIfc(file.path);
    for (auto _ : state) {
        auto project = std::make_unique<refhost::Project>();
        project->importFromIfc(file.path);
        state.PauseTiming(); // its end
        countObjects(state, *project);
        project.reset();
        state.ResumeTiming();
    }
}

} // namespace bench
