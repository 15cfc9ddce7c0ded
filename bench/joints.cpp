/*
 * Times connectLinearShapes on a freshly built grid of walls. Each pass fills a new transaction
 * with walls while the clock is stopped, then runs the clock while they are gathered into a set
 * and connected. It is stopped again to count the walls and drop the model. Every pass thus starts
 * from walls that haven't been connected yet.
 */
#include "hostapi/IAttributeDescriptionMap.h"
#include "model/elements/Wall.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/ShapeStorage.h"
#include "model/storage/Transaction.h"

#include <benchmark/benchmark.h>

// What it costs to join all walls of a building: storeys of 20 by 20 rooms with four walls each, which meet in fours.
namespace {

using namespace aec;

struct Host : IAttributeDescriptionMap
{
    CValue getDefaultValue(CEnumAttribute code) const override
    {
        // Attributes without a case of their own get the number 1.
        return code == eAttribute::WallMark        ? CValue(L"")
               : code == eAttribute::WallHeight    ? CValue(3000.)
               : code == eAttribute::WallThickness ? CValue(200.)
                                                   : CValue(1);
    }
    CValue getInitialValue(CEnumAttribute) const override { return ReservedItemId::ItemNoName; }
    bool has(CEnumAttribute) const override { return true; }
    void setDefaultValue(CEnumAttribute, const CValue&) override {}
};

void joinWalls(benchmark::State& state)
{
    constexpr int rooms = 20;
    Host host;
    for (auto _ : state) {
        state.PauseTiming();
        drawing::CShapeStorage storage;
        auto model = std::make_unique<CTransaction>(storage, common::COrdinalId());
        const auto addWall = [&](int storey, const MbCartPoint& from, const MbCartPoint& to) {
            auto wall = std::make_unique<drawing::CWall>(ObjectHost{nullptr, &host, nullptr});
            // Each storey has its own level id and starts 3000 above the one below, which equals
            // the default wall height, so storeys stack without overlapping: storey 2 starts at
            // 6000.
            wall->setLevelId(200'000 + storey);
            wall->setElevationOffset(3000 * storey);
            wall->setGlobalBaseline(aecmath::LineSegment(from, to));
            model->create(std::move(wall));
        };
        // Twenty rooms in a row need 21 lines of wall, hence j <= rooms. 20 bays by 21 lines in
        // two directions give 840 walls a storey, or 8,400 for ten.
        for (int storey = 0; storey < state.range(0); ++storey)
            for (int i = 0; i < rooms; ++i)
                for (int j = 0; j <= rooms; ++j) {
                    addWall(storey, {4000. * i, 5000. * j}, {4000. * (i + 1), 5000. * j});
                    addWall(storey, {4000. * j, 5000. * i}, {4000. * j, 5000. * (i + 1)});
                }
        state.ResumeTiming();
        // Gathering the set is part of the measured time.
        const CObjectSet walls(*model, CObjectSet::Content::All);
        drawing::connectLinearShapes(walls, CObjectSet(*model, CObjectSet::Content::Empty), *model);
        state.PauseTiming();
        state.counters["walls"] = double(walls.size());
        model.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(joinWalls)->Arg(1)->Arg(10)->Unit(benchmark::kMillisecond);

} // namespace
