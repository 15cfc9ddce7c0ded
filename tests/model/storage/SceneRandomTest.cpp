/*
 * Drives a scene with random transactions and operations and keeps a plain model of what it should
 * hold. Each step makes the same change in the maps and in the scene, then compares the storage,
 * the actual view, the depth of the operation and what two followers have learned from events. One
 * follower listens to the view and the other to the storage. They draw from the same generator as
 * the steps, so a seed fixes the whole run, failures of followers included.
 */
#include "kernel/Matrix3D.h"
#include "model/core/ItemIdSet.h"
#include "model/storage/ITransaction.h"
#include "model/storage/Scene.h"
#include "model/storage/Thing.h"

#include <gtest/gtest.h>

#include <optional>
#include <random>
#include <set>
#include <stdexcept>

// Random work on a scene against plain maps. Whatever happens, the scene shows what the maps say, and whoever only
// follows the events knows the model as well.
namespace aec::test {
namespace {

using Plain = std::map<uint32_t, int>;

// Reads the provider into a map and checks its index of carried objects on the way. The objects
// carried by 0 and 1 must be those whose value leaves 0 or 1 when divided by 5: value 6 is in, 7
// is not. A new value can thus change the carrier, and a stale index shows up at once.
Plain contentOf(const IObjectProvider& provider)
{
    Plain content;
    CItemIdSet carried;
    for (const uint32_t id : provider.getAllIds()) {
        content[id] = valueOf(provider.get(id));
        if (content[id] % 5 < 2)
            carried.insert(id);
    }
    EXPECT_EQ(provider.getCarriedIds({0, 1}), carried);
    return content;
}

// Knows of the model only what events tell, and reads only the objects that they name. Fails now and then.
class Follower : public IShapeEvents, public ISceneObserver
{
public:
    Follower(const IObjectProvider& provider, std::mt19937& random) : m_provider(provider), m_random(random) {}

    void onBeforeShapesAdded(const CItemIdSet& ids) override { before("add", ids); }
    void onShapesAdded(const CItemIdSet& ids) override { after("add", ids); }
    void onBeforeShapesModified(const CItemIdSet& ids) override { before("modify", ids); }
    void onShapesModified(const CItemIdSet& ids) override { after("modify", ids); }
    void onBeforeShapesRemoved(const CItemIdSet& ids) override { before("remove", ids); }
    void onShapesRemoved(const CItemIdSet& ids) override { after("remove", ids); }
    void onBeforeShapesMoved(const std::map<uint32_t, MbMatrix3D>& moves) override { before("move", idsOf(moves)); }
    void onShapesMoved(const std::map<uint32_t, MbMatrix3D>& moves) override { after("move", idsOf(moves)); }
    void onBeforePhantomStateChanged(const CItemIdSet&, bool) override {}
    void onPhantomStateChanged(const CItemIdSet&, bool) override {}

    void onBeforeStorageChanged(const CItemIdSet& c, const CItemIdSet& m, const CItemIdSet& r) override
    {
        // Only the last of the three calls may fail. A throw from an earlier one would leave the
        // other kinds unannounced, and the event that follows would then be taken for a surprise.
        before("add", c, false);
        before("modify", m, false);
        before("remove", r);
    }
    void onStorageChanged(const CItemIdSet& c, const CItemIdSet& m, const CItemIdSet& r) override
    {
        after("add", c, false);
        after("modify", m, false);
        after("remove", r);
    }
    void onShapesRefreshed(const CItemIdSet&) override {}

    void expectKnows(const Plain& content)
    {
        EXPECT_EQ(m_known, content);
        EXPECT_TRUE(m_announced.empty()) << m_announced.begin()->first << " was announced and didn't come";
    }

private:
    static CItemIdSet idsOf(const std::map<uint32_t, MbMatrix3D>& moves)
    {
        CItemIdSet ids;
        for (const auto& move : moves)
            ids.insert(move.first);
        return ids;
    }
    // Notes what is to come and checks that the model hasn't changed yet. A kind can't be
    // announced twice before it has come. The throw is last, so that a failing follower has still
    // done its bookkeeping.
    void before(const std::string& kind, const CItemIdSet& ids, bool mayFail = true)
    {
        EXPECT_TRUE(m_announced.emplace(kind, ids).second);
        EXPECT_EQ(contentOf(m_provider), m_known) << "changed before it was announced";
        if (mayFail)
            failSometimes();
    }
    void after(const std::string& kind, const CItemIdSet& ids, bool mayFail = true)
    {
        // For a kind that wasn't announced this makes an empty set, which then differs from the
        // ids that came.
        EXPECT_EQ(m_announced[kind], ids);
        m_announced.erase(kind);
        for (const uint32_t id : ids) {
            // An added id must be new to the follower, and the others must be known to it. A
            // removed object is dropped without asking the provider, which no longer has it.
            EXPECT_EQ(m_known.count(id), kind == "add" ? 0u : 1u) << kind << ' ' << id;
            if (kind == "remove")
                m_known.erase(id);
            else
                m_known[id] = valueOf(m_provider.get(id));
        }
        if (mayFail)
            failSometimes();
    }
    // Fails about once in 20 calls, with a type of exception that survive() lets pass and that
    // nothing else here throws on purpose.
    void failSometimes()
    {
        if (m_random() % 20 == 0)
            throw std::domain_error("a follower failed");
    }

    const IObjectProvider& m_provider;
    std::mt19937& m_random;
    Plain m_known;
    std::map<std::string, CItemIdSet> m_announced;
};

class RandomWork
{
public:
    explicit RandomWork(unsigned seed) : m_random(seed)
    {
        m_scene.getShapeEvents().addListener(&m_viewFollower);
        m_scene.getSceneObservers().addListener(&m_storageFollower);
    }

    // Half of the steps commit to the running operation, or to the storage if there is none. The
    // rest commit beneath the operation, start, commit or cancel one, or rarely reset the scene.
    // The maps are changed whether or not a follower throws, because its failure must not undo the
    // work.
    void step()
    {
        const int kind = pick(20);
        if (kind < 10) {
            commitSomething(m_operation.has_value());
        } else if (kind < 12) {
            commitSomething(false);
        } else if (kind < 15) {
            // Only the outermost start takes a copy of the stored model; the inner ones just
            // count.
            if (m_depth++ == 0)
                m_operation = Operation{m_stored, {}};
            m_scene.startOperation();
        } else if (kind < 18) {
            // Inner commits only lower the depth, and the last one writes to the storage. Without
            // an operation the scene is still called and must stay as it is.
            if (m_depth > 0 && --m_depth == 0)
                storeOperation();
            survive([this] { m_scene.commitOperation(nullptr); });
        } else if (kind == 18) {
            // Cancelling ends all levels at once, however deep they are.
            m_depth = 0;
            m_operation.reset();
            survive([this] { m_scene.cancelOperation(); });
        } else if (pick(5) == 0) {
            // Everything goes and comes again.
            survive([this] { m_scene.resetObjects(m_scene.getStorageObjectProvider()); });
        }
        check();
    }

private:
    struct Change
    {
        std::optional<int> value; // none when removed
        // Tells a new object from a changed one: a new one is stored even where the storage has no
        // such id.
        bool isCreated;
    };

    // The operation shows the model as it was when it began, with its own changes.
    struct Operation
    {
        Plain shown;
        std::map<uint32_t, Change> changes;
    };

    // Gives 0 to count - 1, so count must be above zero.
    int pick(int count) { return static_cast<int>(m_random() % count); }

    // Lets only the followers' own failures pass; any other exception ends the test.
    template <class Work>
    void survive(const Work& work)
    {
        try {
            work();
        } catch (const std::domain_error&) {
        }
    }

    // Makes one to six changes in a transaction and in a copy of the model, then commits them or
    // throws them away. Before the commit the transaction must show the changes and the scene must
    // not.
    void commitSomething(bool toOperation)
    {
        const std::shared_ptr<ITransaction> transaction =
            toOperation ? m_scene.createTransaction() : m_scene.createStorageTransaction();
        Plain shown = toOperation ? m_operation->shown : m_stored;
        const Plain before = shown;
        m_created.clear();
        for (int count = pick(6); count >= 0; --count)
            changeSomething(*transaction, shown);
        EXPECT_EQ(contentOf(*transaction), shown);
        EXPECT_EQ(contentOf(toOperation ? m_scene.getActualObjectProvider() : m_scene.getStorageObjectProvider()),
                  before);
        if (pick(8) == 0)
            return; // thrown away

        if (toOperation) {
            // An object that was created and removed in this same transaction is in neither map
            // and leaves no trace.
            for (const auto& old : before) {
                if (!shown.count(old.first))
                    m_operation->changes[old.first] = {std::nullopt, false};
            }
            for (const auto& [id, value] : shown) {
                // Creation is asked first, since an object put in the place of an old one has an
                // id that was there before.
                if (m_created.count(id))
                    m_operation->changes[id] = {value, true};
                else if (before.at(id) != value)
                    m_operation->changes.try_emplace(id).first->second.value = value;
            }
            m_operation->shown = shown;
            survive([&] { m_scene.commitToOperation(*transaction); });
        } else {
            m_stored = shown;
            survive([&] { m_scene.commitTransaction(nullptr, *transaction); });
        }
        // The commit empties the transaction, even when a follower has thrown.
        EXPECT_TRUE(transaction->getCreatedIds().empty() && transaction->getModifiedIds().empty() &&
                    transaction->getMovedIds().empty() && transaction->getRemovedIds().empty());
    }

    void changeSomething(ITransaction& transaction, Plain& shown)
    {
        // Values are never used twice, so a comparison of values finds every change.
        const int value = ++m_lastValue;
        const int kind = pick(10);
        if (kind < 4 || shown.empty()) {
            const uint32_t id = transaction.create(thing(value));
            m_created.insert(id);
            shown[id] = value;
            return;
        }
        const auto it = std::next(shown.begin(), pick(static_cast<int>(shown.size())));
        const uint32_t id = it->first;
        if (kind == 4) {
            setValue(transaction.getForModify(id), value);
        } else if (kind == 5) {
            transaction.modify(id, *thing(value));
        } else if (kind == 6) {
            // The clone gets a new value and no real movement, so transform has to carry the
            // content over as well.
            const auto moved = transaction.get(id)->clone();
            setValue(moved.get(), value);
            transaction.transform(*moved, MbMatrix3D());
        } else if (kind == 7) { // another object in the place of the old one
            transaction.remove(id);
            auto object = thing(value);
            // The value is unique, and so is the ordinal made from it.
            object->setIdentity(id, {1u << 20, static_cast<uint64_t>(value)}, {});
            transaction.add(std::move(object));
            m_created.insert(id);
        } else {
            transaction.remove(id);
            m_created.erase(id);
            // This ends the life of the iterator, hence the return before the assignment below.
            shown.erase(it);
            return;
        }
        it->second = value;
    }

    // Lays the changes of the operation over the storage, which may have moved on beneath it. If 5
    // was modified here and removed there, it stays removed; if it was replaced here, it comes
    // back. What the operation didn't touch keeps the value in the storage.
    void storeOperation()
    {
        for (const auto& [id, change] : m_operation->changes) {
            if (!change.value)
                m_stored.erase(id);
            else if (change.isCreated || m_stored.count(id)) // what was removed beneath stays removed
                m_stored[id] = *change.value;
        }
        m_operation.reset();
    }

    // Every object in this test is a thing, so the ids under the type code 15 must be all ids.
    void check()
    {
        const Plain& actual = m_operation ? m_operation->shown : m_stored;
        EXPECT_EQ(contentOf(m_scene.getStorageObjectProvider()), m_stored);
        EXPECT_EQ(contentOf(m_scene.getActualObjectProvider()), actual);
        EXPECT_EQ(m_scene.getActualObjectProvider().getIdsByType(15), m_scene.getActualObjectProvider().getAllIds());
        EXPECT_EQ(m_scene.getOperationDepth(), m_depth);
        m_storageFollower.expectKnows(m_stored);
        m_viewFollower.expectKnows(actual);
    }

    // The generator and the scene come before the followers, whose initializers refer to both.
    std::mt19937 m_random;
    drawing::CScene m_scene;
    Follower m_viewFollower{m_scene.getActualObjectProvider(), m_random};
    Follower m_storageFollower{m_scene.getStorageObjectProvider(), m_random};
    Plain m_stored;
    std::optional<Operation> m_operation;
    std::set<uint32_t> m_created; // in the last transaction
    int m_depth = 0;
    int m_lastValue = 0;
};

TEST(Scene, KeepsWhatWasCommittedAndNothingElse)
{
    // Stops at the first failure, since the maps and the scene have parted by then and later steps
    // would only add noise. The traces give the seed and step to repeat it.
    for (unsigned seed = 0; seed < 300 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        RandomWork work(seed);
        for (int step = 0; step < 100 && !testing::Test::HasFailure(); ++step) {
            SCOPED_TRACE(step);
            work.step();
        }
    }
}

} // namespace
} // namespace aec::test
