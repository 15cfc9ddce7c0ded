/*
 * Runs a transaction over a small storage and compares what a commit hands over with a short text.
 * The storage holds the ids 1 to 4 with the values 10 to 40. Changes go into the transaction,
 * commit passes them to a container that writes a word for each call, and the text is taken out
 * and emptied after each commit. That container never touches the storage, so the base of the
 * transaction stays the same through a whole test.
 */
#include "model/storage/Transaction.h"

#include "kernel/Matrix3D.h"
#include "model/storage/ItemIdCounter.h"
#include "model/storage/ShapeContainer.h"
#include "model/storage/ShapeStorage.h"
#include "model/storage/ShapesChangesContainer.h"
#include "model/storage/Thing.h"

#include <gtest/gtest.h>

#include <sstream>

namespace aec::test {
namespace {

// Writes down what a transaction hands over, one word a call.
class Notes : public IShapesChangesContainer
{
public:
    // The word has the value and not the id, so what is added in these tests can be told by its
    // value alone.
    void add(std::unique_ptr<IModelObject> object) override { m_text << '+' << valueOf(object.get()) << ' '; }
    void modify(uint32_t id, const IModelObject& content) override { m_text << id << '=' << valueOf(&content) << ' '; }
    void remove(uint32_t id) override { m_text << '-' << id << ' '; }
    void transform(uint32_t id, const IModelObject& content, const MbMatrix3D& move) override
    {
        // Of the matrix only the shift along x is written, which is enough because the tests move
        // objects along x alone.
        m_text << id << '=' << valueOf(&content) << '>' << move.origin.x << ' ';
    }
    void setPhantomState(const CItemIdSet& ids, bool isPhantom) override { write("phantom", ids, isPhantom); }
    void setValidState(const CItemIdSet& ids, bool isValid) override { write("valid", ids, isValid); }
    CItemIdSet getCreatedIds() const override { return {}; }
    CItemIdSet getModifiedIds() const override { return {}; }
    CItemIdSet getRemovedIds() const override { return {}; }
    void flush() override {}

    // Leaves a fresh stream behind, so that the next commit is compared by itself.
    std::string take() { return std::exchange(m_text, std::ostringstream()).str(); }

private:
    void write(const char* state, const CItemIdSet& ids, bool value)
    {
        m_text << state;
        for (const uint32_t id : ids)
            m_text << ':' << id;
        m_text << '=' << value << ' ';
    }

    std::ostringstream m_text;
};

MbMatrix3D along(double x)
{
    MbMatrix3D move;
    move.Move({x, 0, 0});
    return move;
}

class TransactionTest : public testing::Test
{
protected:
    TransactionTest()
    {
        // The ordinals run from 38 to 41. The transaction below starts from 41, so the first
        // object it creates has 42.
        for (const uint32_t id : {1, 2, 3, 4})
            m_storage.add(thing(id * 10, id, id + 37));
    }

    void move(uint32_t id, int value, double x)
    {
        // Starts from the state in the transaction and not from the storage, so a second move
        // builds on the first. The matrix is that of this one step.
        const auto moved = m_transaction.get(id)->clone();
        setValue(moved.get(), value);
        m_transaction.transform(*moved, along(x));
    }

    std::string commit()
    {
        m_transaction.commit(m_notes);
        return m_notes.take();
    }

    drawing::CShapeStorage m_storage;
    CTransaction m_transaction{m_storage, {41, 0}};
    Notes m_notes;
};

TEST_F(TransactionTest, HandsOverWhatEachObjectCameTo)
{
    // Two plain moves become one: the shifts add up to 100 + 5 = 105 and the last content, 12,
    // counts.
    move(1, 11, 100);
    move(1, 12, 5);
    // A change of content before the move, as for 2, or after it, as for 3, turns the whole into a
    // modification, which is handed over without a matrix.
    m_transaction.modify(2, *thing(21));
    move(2, 22, 100);
    move(3, 31, 100);
    setValue(m_transaction.getForModify(3), 32);
    m_transaction.remove(4);
    EXPECT_EQ(m_transaction.getMovedIds(), CItemIdSet{1});
    EXPECT_EQ(m_transaction.getModifiedIds(), (CItemIdSet{2, 3}));
    EXPECT_EQ(m_transaction.getRemovedIds(), CItemIdSet{4});
    EXPECT_EQ(m_transaction.get(4), nullptr);
    EXPECT_EQ(m_transaction.getForModify(4), nullptr);
    // What is removed here can still be read from the base, with its old value.
    EXPECT_EQ(valueOf(m_transaction.getBaseObject(4)), 40);
    EXPECT_EQ(valueOf(m_transaction.getBase().get(1)), 10);
    EXPECT_TRUE(m_transaction.getBase().getAllIds().has(4));
    EXPECT_EQ(valueOf(m_storage.get(1)), 10);
    EXPECT_EQ(commit(), "1=12>105 2=22 3=32 -4 ");
    // The first commit used up the changes.
    EXPECT_EQ(commit(), "");

    // Created and removed between two commits, an object leaves no trace.
    m_transaction.remove(m_transaction.create(thing(5)));
    EXPECT_EQ(commit(), "");

    m_transaction.add(thing(6, 6, 50));
    m_transaction.setValid(2, false);
    m_transaction.setPhantom({1, 3}, true);
    m_transaction.setPhantom({3}, false);
    // 4 is back among the objects: its removal went to the notes only, and the commit ended the
    // transaction's own record of it.
    EXPECT_EQ(m_transaction.getNonPhantomIds(), (CItemIdSet{2, 3, 4, 6}));
    EXPECT_TRUE(m_transaction.isValid(6) && !m_transaction.isValid(2) && m_transaction.isPhantom(1));
    // States follow the objects they belong to. The new object is reported as valid although
    // nobody set that.
    EXPECT_EQ(commit(), "+6 valid:6=1 valid:2=0 phantom:1=1 phantom:3=0 ");

    m_transaction.remove(1);
    EXPECT_THROW(m_transaction.setPhantom({1}, true), std::runtime_error);
}

// The scene of a host has its ids from another counter than the library.
TEST_F(TransactionTest, GivesNewObjectsIdsThatTheBaseDoesNotHave)
{
    const uint32_t next = m_transaction.create(thing(1)) + 1;
    const auto host = thing(2, next, 42);
    m_storage.add(host->clone());
    // Sets the counter to an id that the storage has by now, so the new transaction must pass over
    // it and give the one after.
    CItemIdCounter::instance().set(next);
    CTransaction transaction(m_storage, {42, 0});
    EXPECT_EQ(transaction.create(thing(3)), next + 1);
}

TEST_F(TransactionTest, GivesNewObjectsTheirPlaceInTheOrderOfCreation)
{
    const auto numberOf = [this](uint32_t id) {
        // The first 16 hexadecimal digits of the text are the leading number of the ordinal.
        return std::stoi(m_transaction.get(id)->getOrdinalId().toString().substr(0, 16), nullptr, 16);
    };
    const uint32_t first = m_transaction.create(thing(1)), second = m_transaction.create(thing(2));
    EXPECT_EQ(second, first + 1);
    EXPECT_EQ(numberOf(first), 42);
    EXPECT_EQ(numberOf(second), 43);
    EXPECT_NE(m_transaction.get(first)->getGuid(), m_transaction.get(second)->getGuid());

    // Two of the imported objects have the same number; none gets lost.
    drawing::CShapesPtrContainer others;
    // By number the order is 12 (3), 13 and 14 (both 5), 11 (7). They get new numbers in that
    // order, going on after 43, so 44 to 47.
    const auto a = thing(1, 11, 7), b = thing(2, 12, 3), c = thing(3, 13, 5), d = thing(4, 14, 5);
    others.addAll(std::vector<const IModelObject*>{a.get(), b.get(), c.get(), d.get()});
    m_transaction.importObjects(others);
    EXPECT_EQ(numberOf(12), 44);
    EXPECT_EQ(numberOf(13), 45);
    EXPECT_EQ(numberOf(14), 46);
    EXPECT_EQ(numberOf(11), 47);

    const ObjectIdentity identity = m_transaction.get(2)->getId();
    // Only the content is taken over; the identity 99 of the given object is dropped.
    m_transaction.modify(2, *thing(5, 99, 99));
    EXPECT_EQ(m_transaction.get(2)->getId(), identity);
    EXPECT_EQ(valueOf(m_transaction.get(2)), 5);

    EXPECT_THROW(m_transaction.add(thing(1)), std::runtime_error);        // without identity
    EXPECT_THROW(m_transaction.add(thing(1, 2, 99)), std::runtime_error); // in the place of a changed object
}

} // namespace
} // namespace aec::test
