/*
 * Checks an order of texts that ignores case and compares runs of digits as numbers, even those
 * too big for a signed 64-bit integer.
 */
#include "base/NaturalOrder.h"

#include <gtest/gtest.h>

TEST(NaturalOrder, OrdersNumbersByValue)
{
    const wchar_t* ordered[] = {L"", L"2", L"10", L"a1", L"B2", L"b2 x", L"B10", L"b10.5", L"B100000000000000000000"};
    for (size_t i = 0; i < std::size(ordered); ++i)
        for (size_t j = 0; j < std::size(ordered); ++j)
            EXPECT_EQ(common::compareNaturally(ordered[i], ordered[j]), i < j ? -1 : i > j)
                << testing::PrintToString(ordered[i]) << " " << testing::PrintToString(ordered[j]);
    // Leading zeros don't count, so different texts can compare equal.
    EXPECT_EQ(common::compareNaturally(L"Bar 007", L"bar 7"), 0);
}
