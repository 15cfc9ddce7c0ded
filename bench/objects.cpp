/*
 * Measures creating, copying, changing and reading objects, using a bare wall class that adds
 * nothing but its list of attributes. makeWalls supplies the objects to all four benchmarks:
 * creating them is timed in one and is mere preparation in the others. The walls take their values
 * from a Host that gives the same answer for every attribute.
 */
#include "hostapi/IAttributeDescriptionMap.h"
#include "model/core/LevelBasedShape.h"
#include "model/core/ShapeClass.h"
#include "values/Value.h"

#include <benchmark/benchmark.h>

#include <malloc.h>

// What the objects of a large project cost: 100,000 walls with ten attributes each.
namespace {

using namespace aec;

// One pass handles this many objects, so a time in milliseconds divided by 100 gives microseconds
// for each of them.
constexpr int count = 100'000;

// Freed memory stays with the program. Otherwise most of the time goes to the system for handing it out again.
[[maybe_unused]] const int c_keepsMemory = mallopt(M_TRIM_THRESHOLD, 1 << 30);

struct Host : IAttributeDescriptionMap
{
    CValue getDefaultValue(CEnumAttribute) const override { return 300.; }
    CValue getInitialValue(CEnumAttribute) const override { return ReservedItemId::ItemNoName; }
    bool has(CEnumAttribute) const override { return true; }
    void setDefaultValue(CEnumAttribute, const CValue&) override {}
};

class Wall final : public CShapeClass<Wall, CLevelBasedShape, ShapeTypes::Wall>
{
public:
    // Ten attributes, of which only the level id is marked as Initial.
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::WallHeight,         eAttribute::WallThickness,
        eAttribute::WallElevation,      eAttribute::WallAlignment,
        eAttribute::WallMaterial,       eAttribute::WallOffset,
        eAttribute::WallMark,           {eAttribute::WallLevelId, NewAttribute::Initial},
        eAttribute::WallLayerDirection, eAttribute::WallReinforcementStyleId};

    using CShapeClass::CShapeClass;
};

std::vector<std::unique_ptr<IModelObject>> makeWalls()
{
    // Static because the walls get its address and are returned to the caller: a local host would
    // be gone while they still point to it.
    static Host host;
    std::vector<std::unique_ptr<IModelObject>> walls;
    for (int i = 0; i < count; ++i)
        walls.push_back(std::make_unique<Wall>(ObjectHost{nullptr, &host, nullptr}));
    return walls;
}

void createObjects(benchmark::State& state)
{
    // The walls are destroyed at the end of each pass, so the time includes freeing them.
    for (auto _ : state)
        benchmark::DoNotOptimize(makeWalls());
}
BENCHMARK(createObjects)->Unit(benchmark::kMillisecond);

void copyObjects(benchmark::State& state)
{
    // The originals are made once and live through all passes.
    const auto walls = makeWalls();
    for (auto _ : state) {
        // Lives inside the loop, so each pass starts with an empty vector that has to grow, and
        // ends by freeing its copies.
        std::vector<std::unique_ptr<IModelObject>> copies;
        for (const auto& wall : walls)
            copies.push_back(wall->clone());
        benchmark::DoNotOptimize(copies);
    }
}
BENCHMARK(copyObjects)->Unit(benchmark::kMillisecond);

void copyAndChangeObjects(benchmark::State& state)
{
    const auto walls = makeWalls();
    for (auto _ : state) {
        std::vector<std::unique_ptr<IModelObject>> copies;
        for (const auto& wall : walls) {
            copies.push_back(wall->clone());
            // 3000 differs from the 300 that the host gives, so the value really changes. The rest
            // is the same as in copyObjects, and the difference between the two times is the price
            // of the change.
            copies.back()->setAttributeAndNotify(eAttribute::WallHeight, 3000.);
        }
        benchmark::DoNotOptimize(copies);
    }
}
BENCHMARK(copyAndChangeObjects)->Unit(benchmark::kMillisecond);

void readAttributes(benchmark::State& state)
{
    const auto walls = makeWalls();
    for (auto _ : state)
        for (const auto& wall : walls)
            benchmark::DoNotOptimize(wall->getAttribute(eAttribute::WallThickness).asDouble());
}
BENCHMARK(readAttributes)->Unit(benchmark::kMillisecond);

} // namespace
