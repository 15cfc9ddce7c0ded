/*
 * Checks the parts that stand between objects and the scene: the index by type, the container of
 * object pointers, the environment of an operation and the results of validation. Each test builds
 * its own small content from things, made by value, item id and ordinal, and shares nothing with
 * the others. Much of it is about odd input: null, doubles, unknown ids and sets that contradict
 * each other.
 */
#include "base/Exceptions.h"
#include "model/storage/OperationEnvironment.h"
#include "model/storage/ShapeContainer.h"
#include "model/storage/Thing.h"
#include "model/storage/Transaction.h"
#include "model/storage/ValidationResult.h"

#include <gtest/gtest.h>

namespace aec::test {
namespace {

TEST(ShapeTypeIndex, KnowsTheObjectsOfEachType)
{
    CShapeTypeIndex index;
    std::vector<std::unique_ptr<Thing>> things;
    // 7919 and 5000 have no common factor, so every id from 0 to 4999 comes exactly once, but out
    // of order.
    for (uint32_t id = 0; id < 5000; ++id) // more than it notes before it sorts them in
        things.push_back(thing(0, (id * 7919) % 5000, 1));
    CItemIdSet expected;
    for (size_t i = 0; i < things.size(); ++i) {
        index.add(things[i].get());
        expected.insert(things[i]->getId());
        // At i = 0, 3, 6, 9 this removes the things 0, 1, 3, 4: never the same one twice, and each
        // already added. Removals thus mix with additions that may not be sorted in yet.
        if (i % 3 == 0) {
            index.remove(things[i / 2].get());
            expected.erase(things[i / 2]->getId());
        }
        // Reading only now and then lets many changes gather between two reads.
        if (i % 1000 == 7) {
            EXPECT_EQ(index.getIds(15), expected);
        }
    }
    EXPECT_EQ(index.getIds(0), expected);
    EXPECT_TRUE(index.getIds(16).empty());

    // Part of these were removed before, and removing them again must do no harm. The same goes
    // for adding null.
    for (const auto& object : things)
        index.remove(object.get());
    index.add(nullptr);
    EXPECT_TRUE(index.getIds(15).empty());
    // The type codes stay known when their last object has gone.
    EXPECT_EQ(index.getTypeCodes(), (std::vector<uint64_t>{0, 2, 15, 97}));
}

TEST(ShapeTypeIndex, CanBeWalkedWhileObjectsComeAndGo)
{
    CShapeTypeIndex index;
    std::vector<std::unique_ptr<Thing>> things;
    for (uint32_t id = 1; id <= 5000; ++id)
        things.push_back(thing(0, id, 1));
    index.add(things[0].get());
    index.add(things[1].get());
    size_t steps = 0;
    // The walk must see the ids as they were when it began, 1 and 2, though the set grows to
    // thousands and loses 1 on the way. The second round repeats the same additions and the
    // removal, which changes nothing: 5000 - 1 ids are left.
    for (const uint32_t id : index.getIds(15)) {
        EXPECT_EQ(id, ++steps);
        for (size_t i = 2; i < things.size(); ++i)
            index.add(things[i].get());
        index.remove(things[0].get());
    }
    EXPECT_EQ(steps, 2u);
    EXPECT_EQ(index.getIds(15).size(), 4999u);
}

TEST(ShapesPtrContainer, RefusesDoublesAndStrangers)
{
    drawing::CShapesPtrContainer container;
    const auto five = thing(1, 5, 1), other = thing(2, 5, 1), six = thing(3, 6, 1);
    container.addAll(std::vector{six.get(), five.get()});
    // The id decides, not the object: another object with the id 5 is refused, and the first one
    // stays.
    EXPECT_THROW(container.add(other.get()), InvalidArgException);
    EXPECT_EQ(container.get(5), five.get());
    EXPECT_EQ(container.getAllIds(), (CItemIdSet{5, 6}));
    // The unknown 7 makes the call throw, yet 5 is gone afterwards, so a failed removal may have
    // done part of its work.
    EXPECT_THROW(container.remove({5, 7}), InvalidArgException);
    EXPECT_EQ(container.getIdsByType(15), CItemIdSet{6});
}

TEST(OperationEnvironment, HoldsTheOtherValidObjects)
{
    drawing::CShapesPtrContainer container;
    const auto one = thing(1, 1, 1), two = thing(2, 2, 2), three = thing(3, 3, 3);
    container.addAll(std::vector{one.get(), two.get(), three.get()});
    CTransaction transaction(container, {});
    transaction.setValid(3, false);
    transaction.setPhantom({1}, true);

    // The operation's own object 2 and the invalid 3 are left out, while the phantom 1 still
    // counts.
    EXPECT_EQ(COperationEnvironment({2}, eRelationsEnvironment::All, transaction).getEnvironment(), CItemIdSet{1});
    EXPECT_TRUE(COperationEnvironment({2}, eRelationsEnvironment::None, transaction).getEnvironment().empty());
    EXPECT_EQ(COperationEnvironment({2}, CItemIdSet{1, 2}).getEnvironment(), CItemIdSet{1});
    EXPECT_THROW(COperationEnvironment({2}, eRelationsEnvironment(2), transaction), AecException);
}

TEST(ValidationResult, JoinsTheVerdictsOfSeveralChecks)
{
    // An object can't be both valid and invalid in one result, and a degenerate one must be among
    // the invalid.
    EXPECT_THROW(CValidationSingleResult({1, 2}, {2}), std::runtime_error);
    EXPECT_THROW(CValidationSingleResult({1}, {2}, {3}), std::runtime_error);

    CValidationComplexResult all;
    all.addResult(makeEmptyValidationResult());
    EXPECT_TRUE(all.isEmpty() && !all.hasValidObjects() && !all.hasInvalidObjects());
    all.addResult(std::make_shared<CValidationSingleResult>(CItemIdSet{1, 5}));
    all.addResult(std::make_shared<CValidationSingleResult>(CItemIdSet{}, CItemIdSet{1, 2}, CItemIdSet{2}));
    EXPECT_TRUE(!all.isEmpty() && all.hasValidObjects() && all.hasInvalidObjects());
    // Two checks may disagree on an object: 1 passed the first and failed the second, so the
    // joined result lists it on both sides.
    EXPECT_EQ(all.getValidObjects(), (CItemIdSet{1, 5}));
    EXPECT_EQ(all.getInvalidObjects(), (CItemIdSet{1, 2}));
    EXPECT_EQ(all.getDegenerateObjects(), CItemIdSet{2});
    EXPECT_THROW(all.addResult(nullptr), std::runtime_error);
}

} // namespace
} // namespace aec::test
