// The scene with many objects: what a change costs should follow from the change, not from what is stored.
#include "model/core/ShapeClass.h"
#include "model/storage/ITransaction.h"
#include "model/storage/Scene.h"

#include <benchmark/benchmark.h>

#include <random>

namespace {

using namespace aec;

constexpr ShapeType c_blockType{15, BaseTypes::LinearShape, Guid{}};

// The object stored in all these benchmarks; its one value is what change writes.
struct Block final : CShapeClass<Block, CModelObject, c_blockType>
{
    explicit Block(const ObjectHost& host) : CShapeClass(host) {}
    double height = 3000;
};

// Creates all blocks in one transaction and commits it before returning. The ids come in the order
// of creation, which is why some callers shuffle them.
std::vector<uint32_t> fill(drawing::CScene& scene, int64_t count)
{
    const auto transaction = scene.createTransaction();
    std::vector<uint32_t> ids;
    for (int64_t i = 0; i < count; ++i)
        ids.push_back(transaction->create(std::make_unique<Block>(ObjectHost{})));
    scene.commitTransaction(nullptr, *transaction);
    return ids;
}

// Takes the first ids of the list, so count must not exceed its size. The cast is unchecked: the
// ids must be those of blocks, as fill returns them.
void change(ITransaction& transaction, const std::vector<uint32_t>& ids, int64_t count)
{
    for (int64_t i = 0; i < count; ++i)
        static_cast<Block*>(transaction.getForModify(ids[i]))->height = 2800;
}

void create(benchmark::State& state)
{
    for (auto _ : state) {
        drawing::CScene scene;
        fill(scene, state.range(0));
        state.PauseTiming(); // the scene's end
        // Emptied while the clock stands, so that letting go of the objects does not count as
        // creating them.
        scene.clear();
        state.ResumeTiming();
    }
    // Lets the library report objects per second as well as the time of a pass.
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(create)->Arg(100000)->Unit(benchmark::kMillisecond);

void lookUp(benchmark::State& state)
{
    drawing::CScene scene;
    std::vector<uint32_t> ids = fill(scene, state.range(0));
    // A generator with its default seed gives the same order in each run, so runs can be compared.
    std::shuffle(ids.begin(), ids.end(), std::mt19937());
    size_t i = 0;
    // The index wraps round, since the library may ask for more passes than there are ids.
    for (auto _ : state)
        benchmark::DoNotOptimize(scene.getObject(ids[i++ % ids.size()]));
}
BENCHMARK(lookUp)->Arg(100000);

// Arguments: objects stored, objects changed, in random order.
void changeAndCommit(benchmark::State& state)
{
    drawing::CScene scene;
    std::vector<uint32_t> ids = fill(scene, state.range(0));
    std::shuffle(ids.begin(), ids.end(), std::mt19937());
    for (auto _ : state) {
        const auto transaction = scene.createTransaction();
        change(*transaction, ids, state.range(1));
        scene.commitTransaction(nullptr, *transaction);
    }
}
// The three rows with 10 changes differ only in what is stored, 100000, 10000 or 1000, and so show
// whether that matters. The first two differ only in the number of changes.
BENCHMARK(changeAndCommit)
    ->Args({100000, 10000})
    ->Args({100000, 10})
    ->Args({10000, 10})
    ->Args({1000, 10})
    ->Unit(benchmark::kMicrosecond);

void changeInOperation(benchmark::State& state, bool isCancelled)
{
    drawing::CScene scene;
    std::vector<uint32_t> ids = fill(scene, state.range(0));
    std::shuffle(ids.begin(), ids.end(), std::mt19937());
    for (auto _ : state) {
        scene.startOperation();
        const auto transaction = scene.createTransaction();
        change(*transaction, ids, state.range(1));
        // The transaction goes into the open operation first; only then is the operation as a
        // whole kept or cancelled.
        scene.commitToOperation(*transaction);
        isCancelled ? scene.cancelOperation() : scene.commitOperation(nullptr);
    }
}
BENCHMARK_CAPTURE(changeInOperation, commit, false)
    ->Args({100000, 10000})
    ->Args({100000, 10})
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(changeInOperation, cancel, true)
    ->Args({100000, 10000})
    ->Args({100000, 10})
    ->Unit(benchmark::kMicrosecond);

// One object goes and another comes.
void exchangeOne(benchmark::State& state)
{
    drawing::CScene scene;
    const std::vector<uint32_t> ids = fill(scene, state.range(0));
    // Holds the block to be removed next: first one from the middle, then the one that the
    // previous pass created. The number of stored objects thus stays the same.
    uint32_t last = ids[ids.size() / 2];
    for (auto _ : state) {
        const auto transaction = scene.createTransaction();
        transaction->remove(last);
        last = transaction->create(std::make_unique<Block>(ObjectHost{}));
        scene.commitTransaction(nullptr, *transaction);
    }
}
BENCHMARK(exchangeOne)->Arg(100000)->Arg(1000)->Unit(benchmark::kMicrosecond);

} // namespace
