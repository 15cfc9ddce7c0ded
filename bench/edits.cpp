// Changes of walls in a building of rooms whose walls are joined in fours: 20 rooms in each direction, on as many
// storeys as the first number says; one storey has rooms, too. The second number is how many walls are changed in one
// step.

#include "model/elements/Level.h"
#include "model/elements/Room.h"
#include "model/elements/Wall.h"
#include "refhost/Project.h"

#include <benchmark/benchmark.h>

namespace {

using namespace aec;
using drawing::CWall;
using refhost::Project;

constexpr int c_rooms = 20;

// Fills the object before the transaction gets it. The move leaves `object` empty, so nothing here
// may use it, or count on `shape`, after create. The level is set first, and `fill` could still
// change it.
template <class Shape, class Fill>
void add(Project& project, ITransaction& model, std::uint32_t level, Fill fill)
{
    auto object = project.createObject(Shape::c_typeCode);
    auto& shape = *shapeCast<Shape>(object.get());
    shape.setLevelId(level);
    fill(shape);
    model.create(std::move(object));
}

// All storeys are made before the walls are connected, and rooms are looked for last. A storey
// gets 2 * 20 * 21 = 840 walls.
std::unique_ptr<Project> makeBuilding(int storeys, bool hasRooms)
{
    auto project = std::make_unique<Project>(L"Building");
    for (int storey = 0; storey < storeys; ++storey) {
        const std::uint32_t level =
            project->add<drawing::CLevel>([&](drawing::CLevel& added) { added.setElevation(3000 * storey); });
        project->edit([&](ITransaction& model) {
            const auto addWall = [&](const MbCartPoint& from, const MbCartPoint& to) {
                add<CWall>(*project, model, level,
                           [&](CWall& wall) { wall.setGlobalBaseline(aecmath::LineSegment(from, to)); });
            };
            // j counts the grid lines, one more than the rooms, so that the last row and column
            // are closed as well. Walls that meet compute their common corner from the same
            // products, so their ends are exactly equal.
            for (int i = 0; i < c_rooms; ++i)
                for (int j = 0; j <= c_rooms; ++j) {
                    addWall({4000. * i, 5000. * j}, {4000. * (i + 1), 5000. * j});
                    addWall({4000. * j, 5000. * i}, {4000. * j, 5000. * (i + 1)});
                }
            for (int i = 0; i < c_rooms; ++i)
                for (int j = 0; j < c_rooms && hasRooms; ++j)
                    add<drawing::CRoom>(*project, model, level, [&](drawing::CRoom& room) {
                        // Lies 2000 in from two walls of a room of 4000 by 5000, well clear of the
                        // baselines: room (0, 0) has its point at (2000, 2000).
                        room.setSeedPoint(MbCartPoint(4000. * i + 2000, 5000. * j + 2000));
                    });
        });
    }
    project->connectWalls();
    project->findRooms();
    return project;
}

void changeWalls(benchmark::State& state)
{
    const auto project = makeBuilding(int(state.range(0)), state.range(0) == 1);
    const std::vector<std::uint32_t> all = project->objects().getIdsByType(CWall::c_typeCode).toVector();
    CItemIdSet walls;
    // Spreads the choice evenly over the ids. With 20160 walls on 24 storeys and 20 to change, the
    // stride is 1008 and the indices are 10, 1018 and so on up to 19162.
    for (int i = 0; i < state.range(1); ++i)
        walls.insert(all[all.size() / std::size_t(state.range(1)) * std::size_t(i) + 10]);
    for (double thickness = 200; auto _ : state) {
        // Switches between 300 and 200, so that no step sets the thickness that a wall already
        // has.
        thickness = 500 - thickness;
        project->change<CWall>(walls, [&](CWall& wall) { wall.setThickness(thickness); });
    }
}

void moveWall(benchmark::State& state)
{
    const auto project = makeBuilding(int(state.range(0)), state.range(0) == 1);
    const std::uint32_t wall = project->objects().getIdsByType(CWall::c_typeCode).toVector()[400];
    for (double way = 100; auto _ : state) {
        // Goes there and back: the first step moves by -100 each way, the second by +100. The wall
        // does not drift off, however many steps are run.
        way = -way;
        project->move({wall}, {way, way, 0});
    }
}

} // namespace

BENCHMARK(changeWalls)->Args({1, 1})->Args({24, 1})->Args({24, 20})->Unit(benchmark::kMillisecond);
BENCHMARK(moveWall)->Arg(1)->Arg(24)->Unit(benchmark::kMillisecond);
