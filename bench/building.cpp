// A building of rooms whose walls are joined in fours, with an opening in every wall: out to a file, and in again. It
// has as many storeys as the first number says, and as many rooms in each direction as the second: a tower takes as
// long as a hall with as many walls.

#include "bench/Exchange.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/openings/HolePositionParamSolver.h"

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
    project->edit([&](ITransaction& model) {
        for (int storey = 0; storey < storeys; ++storey)
            addStorey(*project, model, storey, rooms);
    });
    project->connectWalls();
    for (const std::uint32_t id : CItemIdSet(project->objects().getIdsByType(drawing::CWall::c_typeCode))) {
        const MbCartPoint middle = project->get<drawing::CWall>(id).getGlobalBaseline().curve()->GetMiddlePoint();
        project->addOpening({.point = {middle.x, middle.y, 0}, .supportWallId = id},
                            {{aecmath::ePrimitiveForm::Rectangle, 2000, 900}});
    }
    return *project;
}

void exportBuilding(benchmark::State& state)
{
    bench::measureExport(state, getBuilding(state));
}

void importBuilding(benchmark::State& state)
{
    bench::measureImport(state, getBuilding(state));
}

} // namespace

BENCHMARK(exportBuilding)->Args({6, 20})->Args({60, 20})->Args({1, 158})->Unit(benchmark::kMillisecond);
BENCHMARK(importBuilding)->Args({6, 20})->Args({60, 20})->Args({1, 158})->Unit(benchmark::kMillisecond);
