// Takes the 2,000 doors and windows of a large building out of a project and in again.

#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/openings/Door.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/Window.h"
#include "model/openings/WindowStyleDesc.h"
#include "refhost/Project.h"

#include <benchmark/benchmark.h>
#include <boost/filesystem/fstream.hpp>
#include <boost/filesystem/operations.hpp>
#include <glog/logging.h>

namespace {

using namespace aec::drawing;
namespace fs = boost::filesystem;

constexpr int c_walls = 1000;

const fs::path c_file = fs::temp_directory_path() / "bench_fillings.ifc";

// Walls with a door and a window each, of ten styles. Each door may be wider than the last one, in mm.
struct Building
{
    refhost::Project project;

    explicit Building(double widening = 0)
    {
        const std::uint32_t level = project.add<CLevel>([](CLevel&) {});
        constexpr std::uint32_t styles = 10;
        for (std::uint32_t id = 2; id < 2 + styles; ++id) {
            aec::CDoorStyleDesc door;
            door.id = id;
            door.name = L"Door " + std::to_wstring(id);
            door.setLeafs({{.side = id % 2, .kind = aec::eDoorLeafKind::Swinging}});
            door.lining.isPresent = true;
            project.styles().getStyles<aec::CDoorStyleDesc>().addStyles({{id, door}});
            aec::CWindowStyleDesc window;
            window.id = id;
            window.name = L"Window " + std::to_wstring(id);
            window.sashes = {{{0, 0, 1, 1}, aec::eSashType(id % 10)}};
            project.styles().getStyles<aec::CWindowStyleDesc>().addStyles({{id, window}});
        }
        for (int i = 0; i < c_walls; ++i) {
            const double x = i % 30 * 6000, y = i / 30 * 5000;
            const std::uint32_t wall = project.add<CWall>([&](CWall& shape) {
                shape.setLevelId(level);
                shape.setThickness(300);
                shape.setGlobalBaseline(aecmath::LineSegment({x, y}, {x + 5000, y}));
            });
            const std::uint32_t style = 2 + std::uint32_t(i) % styles;
            project.addOpening({.point = {x + 1000, y, 0}, .supportWallId = wall},
                               {{.height = 2100, .width = 900 + widening * i}}, 0, {CDoor::c_typeCode, style, 50});
            project.addOpening({.point = {x + 3500, y, 0}, .supportWallId = wall}, {{.height = 1300, .width = 1500}},
                               900, {CWindow::c_typeCode, style, 100});
        }
    }
};

void exportFillings(benchmark::State& state, double widening)
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    const Building building(widening);
    for (auto _ : state)
        building.project.exportToIfc(c_file);
    state.counters["MB"] = double(fs::file_size(c_file)) * 1e-6;
    state.SetItemsProcessed(state.iterations() * 2 * c_walls);
    fs::remove(c_file);
}

void importFillings(benchmark::State& state)
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    Building().project.exportToIfc(c_file);
    for (auto _ : state) {
        refhost::Project project;
        project.importFromIfc(c_file);
        if (project.objects().getIdsByType(CDoor::c_typeCode).size() != c_walls)
            state.SkipWithError("not all doors arrived");
    }
    state.SetItemsProcessed(state.iterations() * 2 * c_walls);
    fs::remove(c_file);
}

} // namespace

BENCHMARK_CAPTURE(exportFillings, alike, 0.)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(exportFillings, all_different, 0.1)->Unit(benchmark::kMillisecond);
BENCHMARK(importFillings)->Unit(benchmark::kMillisecond);
