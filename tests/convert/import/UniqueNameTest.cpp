#include "convert/import/UniqueName.h"

#include <gtest/gtest.h>

TEST(UniqueName, NumbersOnlyNamesThatAreTaken)
{
    const struct
    {
        std::vector<std::wstring> namesInUse;
        const wchar_t* wanted;
        bool parenthesised;
        const wchar_t* name;
    } cases[] = {
        {{}, L"", true, L""},
        {{L"Wall (1)"}, L"Wall", true, L"Wall"},
        {{L"Wall", L"Wall (1)"}, L"Wall", true, L"Wall (2)"},
        {{L"Wall (1)"}, L"Wall (1)", true, L"Wall (1) (1)"},
        {{L"A", L"A 1"}, L"A", false, L"A 2"},
    };
    for (const auto& row : cases)
        EXPECT_EQ(aec::makeUniqueName(row.namesInUse, row.wanted, row.parenthesised), row.name);
}
