/*
 * Feeds pairs of original and copy ids into one result, with a repeated original and a refused id
 * among them, then merges a second result and prunes the sum, checking the lookups in both
 * directions.
 */
#include "model/storage/ShapesCopyResult.h"
#include "model/core/ObjectIdentity.h"

#include <gtest/gtest.h>

using aec::CShapesCopyResult;

TEST(ShapesCopyResult, KnowsWhatBecameOfWhat)
{
    constexpr std::uint32_t none = aec::ReservedItemId::ItemNoName;
    CShapesCopyResult result;
    result.addExtraId(7);
    EXPECT_TRUE(result.isEmpty());
    result.addCopy(1, 11);
    // Takes the place of the first copy of 1 in both directions, so 11 no longer leads back to 1.
    result.addCopy(1, 12);
    result.addCopy(2, 22);
    EXPECT_THROW(result.addCopy(3, none), std::runtime_error);
    EXPECT_EQ(result.getCopyId(1), 12);
    EXPECT_EQ(result.getCopyId(3), none);
    EXPECT_EQ(result.getCopiedId(22), 2);
    EXPECT_EQ(result.getCopiedId(11), none);
    EXPECT_EQ(result.getCopyIds({2, 3}), CItemIdSet({22}));

    CShapesCopyResult other;
    other.addCopy(1, 13);
    other.addCopy(4, 44);
    other.addExtraId(8);
    result.merge(other);
    EXPECT_EQ(result.getCopyIds(), CItemIdSet({12, 22, 44}));
    // Extra ids and copies go by the same call: 7 is an extra one, and 22 takes its original 2
    // along.
    result.removeCopies({7, 22});
    EXPECT_EQ(result.getCopiedIds(), CItemIdSet({1, 4}));
    EXPECT_EQ(result.getExtraIds(), CItemIdSet({8}));
}
