/*
 * Checks the item id set, the ordinal id and the object identity built on them. The set is
 * compared with std::set over many random rounds, and the ids are checked for an order that
 * survives conversion to text. Generating ordinal ids uses a random source that is set globally,
 * so the test for it seeds the source before every id.
 */
#include "model/core/ItemIdSet.h"
#include "model/core/ObjectIdentity.h"

#include <random>
#include <set>

using aec::ObjectIdentity;
using common::COrdinalId;

TEST(ItemIdSet, BehavesLikeAnOrderedSet)
{
    // The fixed seed makes each run draw the same sequence, so a failure can be repeated.
    std::mt19937 random(1);
    const auto draw = [&random] {
        // Up to 39 ids out of 50 possible values give repeats, overlaps and sometimes an empty
        // list.
        std::vector<std::uint32_t> ids(random() % 40);
        for (std::uint32_t& id : ids)
            id = random() % 50;
        return ids;
    };
    // A std::set sorts whatever it is given, so this comparison hides the order; that is why
    // is_sorted is checked separately.
    const auto toSet = [](const CItemIdSet& ids) { return std::set<std::uint32_t>(ids.begin(), ids.end()); };

    for (int round = 0; round < 500; ++round) {
        const std::vector<std::uint32_t> first = draw(), second = draw();
        const CItemIdSet a(first.begin(), first.end()), b(second.begin(), second.end());
        std::set<std::uint32_t> both, common, rest(first.begin(), first.end());
        both.insert(first.begin(), first.end());
        both.insert(second.begin(), second.end());
        // What can be erased from rest is common to both lists. A repeated id fails to erase the
        // second time and is not counted again.
        for (const std::uint32_t id : second)
            if (rest.erase(id))
                common.insert(id);

        EXPECT_TRUE(std::is_sorted(a.begin(), a.end()));
        EXPECT_EQ(toSet(a | b), both);
        EXPECT_EQ(toSet(a - b), rest);
        EXPECT_EQ(toSet(a.intersection(b)), common);
        EXPECT_EQ(a.intersects(b), !common.empty());
        EXPECT_TRUE((a | b).includes(a));
        // a includes b exactly when joining b adds nothing to a.
        EXPECT_EQ(a.includes(b), (a | b) == a);

        CItemIdSet changed = a;
        EXPECT_EQ(changed |= b, a | b);
        EXPECT_EQ(changed -= b, a - b);
        for (const std::uint32_t id : second) {
            // Looked up before every insertion, because second may repeat an id that the loop has
            // just inserted.
            const bool isNew = !changed.has(id);
            const auto [place, inserted] = changed.insert(id);
            EXPECT_EQ(*place, id);
            EXPECT_EQ(inserted, isNew);
        }
        // The set was a - b before the loop, so inserting all of b must give a | b; erasing them
        // again below leads back to a - b.
        EXPECT_EQ(changed, a | b);
        for (const std::uint32_t id : second) {
            const bool isThere = changed.has(id);
            EXPECT_EQ(changed.erase(id), isThere);
        }
        EXPECT_EQ(changed, a - b);
    }
}

TEST(ItemIdSet, TakesItselfAsArgument)
{
    CItemIdSet ids{5, 3, 5, 1};
    EXPECT_EQ(ids.toVector(), (std::vector<std::uint32_t>{1, 3, 5}));
    // The set is changed while it is also the operand being read, which must not disturb the
    // result.
    EXPECT_EQ(ids |= ids, (CItemIdSet{1, 3, 5}));
    EXPECT_TRUE((ids - ids).empty());
    EXPECT_TRUE((ids -= ids).empty());
    // ids is empty since the line before: an empty set includes another empty one but intersects
    // nothing, not even itself.
    EXPECT_TRUE(ids.includes({}));
    EXPECT_FALSE(ids.intersects(ids));
}

TEST(OrdinalId, TextKeepsValueAndOrder)
{
    // Listed in ascending order, high half first. The last id has its top bit set, so a signed
    // comparison would put it in the wrong place.
    const COrdinalId ids[] = {{}, {1, 255}, {1, 0x7FFFFFFFFFFFFFFF}, {2, 0}, {0xFEDCBA9876543210, 1}};
    for (std::size_t i = 0; i < std::size(ids); ++i) {
        EXPECT_EQ(COrdinalId::fromString(ids[i].toString()), ids[i]);
        if (i > 0) {
            EXPECT_LT(ids[i - 1], ids[i]);
            EXPECT_LT(ids[i - 1].toString(), ids[i].toString());
        }
    }
    // Each half is padded to 16 upper-case hex digits, which is what makes text order equal to
    // value order. Reading accepts lower case too.
    EXPECT_EQ(ids[1].toString(), "000000000000000100000000000000FF");
    EXPECT_EQ(COrdinalId::fromString("fedcba98765432100000000000000001"), ids[4]);
    EXPECT_THROW(COrdinalId::fromString(std::string(30, '0')), std::runtime_error);
    EXPECT_ANY_THROW(COrdinalId::fromString(std::string(32, 'x')));
}

TEST(OrdinalId, EqualSeedsGiveEqualIds)
{
    // Seeds the shared generator anew and then advances from (7, 1), so the result depends on the
    // seed alone.
    const auto nextAfterSeven = [](const aec::Guid& seed) {
        common::setOrdinalIdRandomDevice(seed);
        COrdinalId id(7, 1);
        id.next();
        return id;
    };
    const COrdinalId id = nextAfterSeven({});
    EXPECT_EQ(nextAfterSeven({}), id);
    EXPECT_NE(nextAfterSeven({{1}}), id);
    // The result lies between (8, 0) and (9, 0): next() raised the high half by one, and the low
    // half isn't zero.
    EXPECT_LT(COrdinalId(8, 0), id);
    EXPECT_LT(id, COrdinalId(9, 0));
}

TEST(ObjectIdentity, IsOrderedByCreationAndStandsForItsItemId)
{
    const aec::Guid low{{1}}, high{{2}};
    // Each neighbouring pair tests one rank: the ordinal id outranks the item id 9 against 3, the
    // item id outranks the guid of 3 against 4, and the guid decides last.
    const ObjectIdentity ordered[] = {ObjectIdentity(9, high, {1, 5}), ObjectIdentity(3, high, {2, 0}),
                                      ObjectIdentity(4, low, {2, 0}), ObjectIdentity(4, high, {2, 0})};
    for (std::size_t i = 1; i < std::size(ordered); ++i) {
        EXPECT_TRUE(ordered[i - 1] < ordered[i]);
        EXPECT_FALSE(ordered[i] < ordered[i - 1]);
        EXPECT_NE(ordered[i - 1], ordered[i]);
    }
    EXPECT_TRUE(ObjectIdentity().isNoName());
    EXPECT_TRUE(CItemIdSet{4}.has(ordered[2]));
}
