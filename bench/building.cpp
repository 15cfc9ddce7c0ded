// A building of rooms whose walls are joined in fours, with an opening in every wall: out to a file, and in again. It
// has as many storeys as the first number says, and as many rooms in each direction as the second: a tower takes as
// long as a hall with as many walls.

#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/openings/HolePositionParamSolver.h"
#include "refhost/Project.h"

#include <benchmark/benchmark.h>
#include <boost/filesystem/operations.hpp>
#include <glog/logging.h>

#include <map>

namespace {

using namespace aec;
using refhost::Project;

void addStorey(Project& project, ITransaction& model, int number, int rooms)
{
    const std::uint32_t level = project.add<drawing::CLevel>([&](drawing::CLevel& storey) {
        storey.setName(L"Storey " + std::to_wstring(number));
        storey.setElevation(3000 * number);
    });
    const auto addWall = [&](const MbCartPoint& from, const MbCartPoint& to) {
        auto wall = project.createObject(drawing::CWall::c_typeCode);
        shapeCast<drawing::CWall>(wall.get())->setLevelId(level);
        shapeCast<drawing::CWall>(wall.get())->setGlobalBaseline(aecmath::LineSegment(from, to));
        model.create(std::move(wall));
    };
    for (int i = 0; i < rooms; ++i)
        for (int j = 0; j <= rooms; ++j) {
            addWall({4000. * i, 5000. * j}, {4000. * (i + 1), 5000. * j});
            addWall({4000. * j, 5000. * i}, {4000. * j, 5000. * (i + 1)});
        }
}

const Project& getBuilding(const benchmark::State& state)
{
    const int storeys = int(state.range(0)), rooms = int(state.range(1));
    static std::map<std::pair<int, int>, std::unique_ptr<Project>> buildings;
    std::unique_ptr<Project>& project = buildings[{storeys, rooms}];
    if (project)
        return *project;
    project = std::make_unique<Project>(L"Building");
    const auto walls = project->scene().createTransaction();
    for (int storey = 0; storey < storeys; ++storey)
        addStorey(*project, *walls, storey, rooms);
    project->scene().commitTransaction(nullptr, *walls);
    project->connectWalls();
    for (const std::uint32_t id : CItemIdSet(project->objects().getIdsByType(drawing::CWall::c_typeCode))) {
        const auto* wall = shapeCast<drawing::CWall>(project->objects().get(id));
        const MbCartPoint middle = wall->getGlobalBaseline().curve()->GetMiddlePoint();
        project->addOpening({.point = {middle.x, middle.y, 0}, .supportWallId = id},
                            {{aecmath::ePrimitiveForm::Rectangle, 2000, 900}});
    }
    return *project;
}

struct File
{
    boost::filesystem::path path =
        boost::filesystem::temp_directory_path() / boost::filesystem::unique_path("%%%%%%%%.ifc");
    ~File() { boost::filesystem::remove(path); }
};

void setCounters(benchmark::State& state, const Project& project)
{
    state.counters["walls"] = double(project.objects().getIdsByType(drawing::CWall::c_typeCode).size());
    state.counters["openings"] = double(project.objects().getIdsByType(BaseTypes::Hole).size());
}

void exportBuilding(benchmark::State& state)
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    const Project& building = getBuilding(state);
    const File file;
    for (auto _ : state)
        building.exportToIfc(file.path);
    setCounters(state, building);
}

void importBuilding(benchmark::State& state)
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    const File file;
    getBuilding(state).exportToIfc(file.path);
    for (auto _ : state) {
        auto project = std::make_unique<Project>();
        project->importFromIfc(file.path);
        state.PauseTiming();
        setCounters(state, *project);
        project.reset();
        state.ResumeTiming();
    }
}

} // namespace

BENCHMARK(exportBuilding)->Args({6, 20})->Args({60, 20})->Args({1, 158})->Unit(benchmark::kMillisecond);
BENCHMARK(importBuilding)->Args({6, 20})->Args({60, 20})->Args({1, 158})->Unit(benchmark::kMillisecond);
