/*
 * Checks a scene by fixed examples: which events it sends and in what order, what it refuses to
 * write, and how it keeps identities, versions and ids. The fixture commits three things and only
 * then attaches a log, so each test starts with known content and an empty log. Changes go into a
 * transaction first and reach the scene when it is committed, to the storage or to a running
 * operation. Taking the log empties it, so each comparison covers the events since the last one.
 */
#include "model/storage/Scene.h"

#include "kernel/Matrix3D.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ItemIdCounter.h"
#include "model/storage/ShapeContainer.h"
#include "model/storage/Thing.h"

#include <gtest/gtest.h>

#include <sstream>

namespace aec::test {
namespace {

// Writes events as "kind:ids", those before a change in brackets.
class EventLog : public IShapeEvents
{
public:
    void onBeforeShapesAdded(const CItemIdSet& ids) override { write("(add", ids) << ") "; }
    void onShapesAdded(const CItemIdSet& ids) override { write("add", ids) << ' '; }
    void onBeforeShapesModified(const CItemIdSet& ids) override { write("(modify", ids) << ") "; }
    void onShapesModified(const CItemIdSet& ids) override { write("modify", ids) << ' '; }
    void onBeforeShapesRemoved(const CItemIdSet& ids) override { write("(remove", ids) << ") "; }
    void onShapesRemoved(const CItemIdSet& ids) override { write("remove", ids) << ' '; }
    void onBeforeShapesMoved(const std::map<uint32_t, MbMatrix3D>& moves) override { write(moves, "(move") << ") "; }
    void onShapesMoved(const std::map<uint32_t, MbMatrix3D>& moves) override { write(moves, "move") << ' '; }
    void onBeforePhantomStateChanged(const CItemIdSet& ids, bool on) override
    {
        write(on ? "(hide" : "(show", ids) << ") ";
    }
    void onPhantomStateChanged(const CItemIdSet& ids, bool on) override { write(on ? "hide" : "show", ids) << ' '; }

    // Hands out the text and leaves a new stream in its place.
    std::string take() { return std::exchange(m_text, std::ostringstream()).str(); }

private:
    std::ostream& write(const char* kind, const CItemIdSet& ids)
    {
        m_text << kind;
        for (const uint32_t id : ids)
            m_text << ':' << id;
        return m_text;
    }
    std::ostream& write(const std::map<uint32_t, MbMatrix3D>& moves, const char* kind)
    {
        m_text << kind;
        // Of a movement only the shift along x is written: object 3 moved by 100 gives ":3>100".
        for (const auto& [id, move] : moves)
            m_text << ':' << id << '>' << move.origin.x;
        return m_text;
    }

    std::ostringstream m_text;
};

// Stands in for both roles an owner can have: it counts the changes it is told of and notes the
// versions. The 70 is what it offers a scene as a starting version.
struct Owner : IChangeNotificationTarget, ISceneVersionListener
{
    void onModelChange() override { ++changes; }
    void onVersionChanged(uint64_t version) override { versions.push_back(version); }
    uint64_t getVersion() const override { return 70; }

    int changes = 0;
    std::vector<uint64_t> versions;
};

// An object of another class than the things.
struct Stranger final : CShapeClass<Stranger, CModelObject, ShapeTypes::Level>
{
    explicit Stranger(const ObjectHost& host) : CShapeClass(host) {}
};

class SceneTest : public testing::Test
{
protected:
    // The objects 1, 2 and 3 have the values 10, 20 and 30 and ordinals equal to their ids. This
    // commit already takes the scene to version 1.
    SceneTest()
    {
        const auto transaction = m_scene.createTransaction();
        for (const uint32_t id : {1, 2, 3})
            transaction->add(thing(id * 10, id, id));
        m_scene.commitTransaction(nullptr, *transaction);
        m_scene.getShapeEvents().addListener(&m_log);
    }

    // Makes one change of each kind, each on another object, so that every id in the log points to
    // its kind.
    void changeEverything(ITransaction& transaction)
    {
        transaction.add(thing(40, 4, 4));
        transaction.remove(1);
        transaction.modify(2, *thing(21));
        MbMatrix3D move;
        move.Move({100, 0, 0});
        transaction.transform(*transaction.get(3)->clone(), move);
    }

    drawing::CScene m_scene;
    EventLog m_log;
    Owner m_owner;
};

TEST_F(SceneTest, TellsEveryChangeBeforeAndAfter)
{
    // The order differs between the two halves: removals are announced first, but additions are
    // reported first.
    const char* const change = "(remove:1) (modify:2) (add:4) (move:3>100) add:4 remove:1 modify:2 move:3>100 ";

    m_scene.startOperation();
    auto transaction = m_scene.createTransaction();
    changeEverything(*transaction);
    // Filling a transaction tells nobody anything.
    EXPECT_EQ(m_log.take(), "");
    // When the callback runs, the scene already shows the new value.
    m_scene.commitToOperation(*transaction, [this] { EXPECT_EQ(valueOf(m_scene.getObject(2)), 21); });
    EXPECT_EQ(m_log.take(), change);
    m_scene.cancelOperation();
    // Cancelling tells the way back: 4 goes, 1 returns, and the movement of 3 is undone as a plain
    // modification.
    EXPECT_EQ(m_log.take(), "(remove:4) (modify:2:3) (add:1) add:1 remove:4 modify:2:3 ");

    transaction = m_scene.createTransaction();
    changeEverything(*transaction);
    m_scene.commitTransaction(nullptr, *transaction);
    EXPECT_EQ(m_log.take(), change);

    m_scene.notifyShapesChanged({2});
    // Nothing has changed here, but the listeners are told as if it had.
    EXPECT_EQ(m_log.take(), "(modify:2) modify:2 ");
    m_scene.getShapeEvents().removeListener(&m_log);
    m_scene.clear();
    EXPECT_EQ(m_log.take(), "");
}

TEST_F(SceneTest, KeepsPhantomsAndInvalidObjectsOutOfTheStorage)
{
    // With two levels, the first commit below only ends the inner one and lets the phantom be. The
    // checks come with the outer commit.
    m_scene.startOperation();
    m_scene.startOperation();
    const auto change = [this](auto work) {
        const auto transaction = m_scene.createTransaction();
        work(*transaction);
        m_scene.commitToOperation(*transaction);
    };
    change([](ITransaction& t) { t.setPhantom({2}, true); });
    EXPECT_EQ(m_log.take(), "(hide:2) hide:2 ");
    EXPECT_TRUE(m_scene.isPhantom(2));
    EXPECT_EQ(m_scene.getActualObjectProvider().getNonPhantomIds(), (CItemIdSet{1, 3}));
    m_scene.commitOperation(nullptr);

    // The operation stays as it was, to be mended or cancelled.
    change([](ITransaction& t) { t.remove(1); });
    m_log.take();
    // Object 1 is already removed and can't become a phantom. The removal of 3 beside it must not
    // get through either, and no event may be sent.
    EXPECT_THROW(change([](ITransaction& t) { t.remove(3), t.setPhantom({1}, true); }), std::runtime_error);
    EXPECT_TRUE(m_log.take().empty() && m_scene.getObject(3));
    // The phantom 2 holds up the commit. The operation goes on, and 1 is still stored although the
    // operation has removed it.
    EXPECT_THROW(m_scene.commitOperation(nullptr), std::runtime_error);
    EXPECT_TRUE(m_scene.isOperationRunning() && m_scene.isPhantom(2) && m_scene.getStoredObject(1));
    // With the phantom gone, the invalid 3 alone is enough to hold up the commit.
    change([](ITransaction& t) { t.setPhantom({2}, false), t.setValid(3, false); });
    EXPECT_THROW(m_scene.commitOperation(nullptr), std::runtime_error);
    change([](ITransaction& t) { t.setValid(3, true); });
    m_scene.commitOperation(nullptr);
    EXPECT_TRUE(!m_scene.isOperationRunning() && !m_scene.isPhantom(2) && !m_scene.getStoredObject(1));

    EXPECT_THROW(change([](ITransaction&) {}), std::runtime_error); // no operation
}

TEST_F(SceneTest, WritesAllOfATransactionOrNothing)
{
    const struct
    {
        const char* fault;
        std::function<void(ITransaction&)> make;
    } cases[] = {
        {"an id that is stored", [](ITransaction& t) { t.add(thing(1, 3, 9)); }},
        {"an ordinal id that is stored", [](ITransaction& t) { t.add(thing(1, 9, 3)); }},
        {"an ordinal id twice", [](ITransaction& t) { t.add(thing(1, 8, 8)), t.add(thing(1, 9, 8)); }},
        {"a phantom", [](ITransaction& t) { t.setPhantom({2}, true); }},
        {"a class that changes",
         [](ITransaction& t) {
             Stranger stranger{ObjectHost()};
             stranger.setIdentity(2, {2, 0}, {});
             t.transform(stranger, MbMatrix3D());
         }},
    };
    for (const auto& [fault, make] : cases) {
        SCOPED_TRACE(fault);
        const auto transaction = m_scene.createTransaction();
        // Each case starts with two changes that are fine in themselves. If 7 appeared or 1 were
        // missing after the throw, the scene would have written half a transaction.
        transaction->add(thing(70, 7, 7));
        transaction->remove(1);
        make(*transaction);
        EXPECT_THROW(m_scene.commitTransaction(nullptr, *transaction), std::runtime_error);
        EXPECT_EQ(m_scene.getStorageObjectProvider().getAllIds(), (CItemIdSet{1, 2, 3}));
        // The transaction keeps its changes after a failed commit, and the empty log shows that
        // the faults are found before the first announcement.
        EXPECT_EQ(transaction->getRemovedIds(), CItemIdSet{1});
        EXPECT_EQ(m_log.take(), "");
    }

    // What frees an id or a number in the same transaction is no fault.
    const auto transaction = m_scene.createTransaction();
    transaction->remove(1);
    transaction->remove(2);
    // The id comes from the removed 1 and the ordinal from the removed 2. As 1 is there before and
    // after, the log calls it modified.
    transaction->add(thing(11, 1, 2));
    m_scene.commitTransaction(nullptr, *transaction);
    EXPECT_EQ(valueOf(m_scene.getObject(1)), 11);
    EXPECT_EQ(m_log.take(), "(remove:2) (modify:1) remove:2 modify:1 ");

    // So it is with the whole content.
    const auto first = thing(1, 1, 5), second = thing(2, 2, 5);
    drawing::CShapesPtrContainer content;
    // The container takes two objects with the same ordinal; it is the scene that refuses them and
    // keeps its old content.
    content.addAll(std::vector{first.get(), second.get()});
    EXPECT_THROW(m_scene.resetObjects(content), std::runtime_error);
    EXPECT_EQ(m_scene.getStorageObjectProvider().getAllIds(), (CItemIdSet{1, 3}));
    content.remove({2});
    m_scene.resetObjects(content);
    // A reset doesn't compare old and new: 1 is in both and is still told as removed and then
    // added, the removal being finished before the addition is announced.
    EXPECT_EQ(m_log.take(), "(remove:1:3) remove:1:3 (add:1) add:1 ");
}

TEST_F(SceneTest, KeepsIdentitiesWhateverContentComes)
{
    // These are copies, so they can be compared after the commit whatever happens to the objects.
    const ObjectIdentity identities[] = {m_scene.getObject(1)->getId(), m_scene.getObject(2)->getId()};
    auto transaction = m_scene.createTransaction();
    transaction->getForModify(1)->assign(*thing(11, 3, 3)); // with the identity of another object
    transaction->transform(*thing(21, 2, 0), MbMatrix3D()); // with no more than the item id
    // This frees the identity that object 1 was given above, so taking it over would cause no
    // clash and only the comparisons below would show it.
    transaction->remove(3);
    m_scene.commitTransaction(nullptr, *transaction);
    EXPECT_EQ(valueOf(m_scene.getObject(1)), 11);
    EXPECT_EQ(valueOf(m_scene.getObject(2)), 21);
    EXPECT_EQ(m_scene.getObject(1)->getId(), identities[0]);
    EXPECT_EQ(m_scene.getObject(2)->getId(), identities[1]);
}

TEST_F(SceneTest, CountsVersionsAndTellsTheOwner)
{
    EXPECT_EQ(m_scene.getVersion(), 1u);
    m_scene.setVersionListener(&m_owner);
    // A scene that has a version of its own keeps it; only the fresh one below takes the 70 of its
    // listener.
    EXPECT_EQ(m_scene.getVersion(), 1u);

    m_scene.commitTransaction(&m_owner, *m_scene.createTransaction()); // counts though it is empty
    m_scene.startOperation();
    m_scene.commitOperation(&m_owner); // doesn't
    EXPECT_EQ(m_owner.changes, 1);
    m_scene.startOperation();
    const auto transaction = m_scene.createTransaction();
    transaction->remove(1);
    // Writing to the operation doesn't count by itself. The commit after it does, and gives
    // version 3.
    m_scene.commitToOperation(*transaction);
    m_scene.commitOperation(&m_owner);
    EXPECT_EQ(m_owner.changes, 2);
    EXPECT_EQ(m_owner.versions, (std::vector<uint64_t>{2, 3}));

    drawing::CScene fresh;
    fresh.setVersionListener(&m_owner);
    EXPECT_EQ(fresh.getVersion(), 70u);
}

TEST_F(SceneTest, TakesItemIdsFromOneCounter)
{
    CItemIdCounter& counter = m_scene.getItemIdCounter();
    // The counter outlives this test and is shared by the scenes, so its state is put back at the
    // end.
    const uint32_t before = counter.get();
    counter.set(200000);
    drawing::CScene other;
    EXPECT_EQ(m_scene.createTransaction()->create(thing(1)), 200000u);
    EXPECT_EQ(other.createTransaction()->create(thing(1)), 200001u);
    counter.reset();
    EXPECT_EQ(counter.takeNext(), 100001u);

    // Objects that bring their ids, from a file or from another scene, are never met by new ones.
    drawing::CShapesPtrContainer stored;
    // 100002 is just what the counter would give next. Taking in the stored object must push the
    // counter past it, to 100003.
    const auto old = thing(1, 100002, 1);
    stored.add(old.get());
    other.resetObjects(stored);
    EXPECT_EQ(other.createTransaction()->create(thing(1)), 100003u);
    counter.set(before);
}

} // namespace
} // namespace aec::test
