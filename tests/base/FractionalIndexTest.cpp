/*
 * Checks indices that always leave room for another between two neighbours. An index is a binary
 * fraction kept as bytes and written in Base64, so "gA==" is the byte 80, one half. Single places
 * are compared with fixed results, series with their bounds and with a second run from the same
 * seed.
 */
#include "base/FractionalIndex.h"

#include "base/RandomDevice.h"

#include <gtest/gtest.h>

using common::CFractionalIndex;

namespace {

CFractionalIndex read(const char* text)
{
    CFractionalIndex index;
    index.fromString(text);
    return index;
}

} // namespace

TEST(FractionalIndex, HasOnePlaceBetweenTwoOthers)
{
    EXPECT_EQ(CFractionalIndex::getMiddleIndex().toString(), "gA==");
    const struct
    {
        // The place isn't the arithmetic middle: between 40 and 80 it is 7F 80, not 60. Bits count
        // up to the last one set, so 7F 80 has 9.
        const char *left, *right, *between;
        unsigned bits;
    } cases[] = {
        {"", "gA==", "f4A=", 9},      // 7F 80
        {"QA==", "gA==", "f4A=", 9},  // 40 and 80
        {"EA==", "EQ==", "EIA=", 9},  // 10 and 11: 10 80
        {"f4A=", "gA==", "f/+A", 17}, // 7F 80 and 80: 7F FF 80
    };
    for (const auto& [left, right, between, bits] : cases) {
        SCOPED_TRACE(between);
        const CFractionalIndex index = CFractionalIndex::between(read(left), read(right));
        EXPECT_EQ(index.toString(), between);
        EXPECT_EQ(index.getBitCount(), bits);
        EXPECT_TRUE(read(left) < index && index < read(right) && index.isValid());
        EXPECT_THROW(CFractionalIndex::between(read(right), read(left)), std::runtime_error);
    }
}

TEST(FractionalIndex, DrawsManyInOrder)
{
    common::CDeterministicRandomDevice device{{}}, same{{}};
    CFractionalIndex left = CFractionalIndex::getEmptyIndex(), right = CFractionalIndex::getMiddleIndex();
    for (int i = 0; i < 200; ++i) { // always next to the one before, once from this side, once from that
        const auto indices = CFractionalIndex::generateBetween(left, right, 9, device);
        EXPECT_EQ(indices, CFractionalIndex::generateBetween(left, right, 9, same));
        CFractionalIndex last = left;
        for (const CFractionalIndex& index : indices) {
            ASSERT_TRUE(last < index && index < right && index.isValid()) << index.toString();
            ASSERT_EQ(read(index.toString().c_str()), index);
            last = index;
        }
        (i % 2 ? left : right) = indices[i % 9];
    }
    EXPECT_TRUE(CFractionalIndex::generateBetween(left, right, 0).empty());
    EXPECT_THROW(CFractionalIndex::generateBetween(left, right, -1), std::runtime_error);
    // Equal bounds leave no place between them.
    EXPECT_THROW(CFractionalIndex(left, left), std::runtime_error);
}

TEST(FractionalIndex, ReadsTextOfOthers)
{
    // Zeros at the end change nothing, so there is no place between these two.
    EXPECT_EQ(read("gAAA"), CFractionalIndex::getMiddleIndex());
    EXPECT_TRUE(read("AAAA") == CFractionalIndex());
    EXPECT_FALSE(read("gIA=").isValid()); // above a half
    CFractionalIndex index = CFractionalIndex::getMiddleIndex();
    // Too short, a character outside the alphabet, a line break: reading each of them throws and
    // leaves the old value in place, as the check after the loop shows.
    for (const char* text : {"g", "g!==", "gA\n="})
        EXPECT_ANY_THROW(index.fromString(text)) << text;
    EXPECT_EQ(index, CFractionalIndex::getMiddleIndex());
}
