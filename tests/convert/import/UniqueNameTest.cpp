/*
 * Checks from two tables how a taken name gets a number and how numbers at the end of a name come
 * off again, where numbering adds to the whole wanted name without stripping it first.
 */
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
    // The count starts at 1 and passes over numbers in use: with Wall and Wall (1) taken the
    // answer is Wall (2). A free Wall stays as it is.
    for (const auto& row : cases)
        EXPECT_EQ(aec::makeUniqueName(row.namesInUse, row.wanted, row.parenthesised), row.name);
}

TEST(UniqueName, KnowsTheNumbersBehindAName)
{
    // A number comes off only as digits in closed parentheses at the very end, after a space.
    // Several in a row all go.
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {{L"Tap", L"Tap"},
                                                               {L"Tap (1)", L"Tap"},
                                                               {L"Tap (2) (13)", L"Tap"},
                                                               {L"Tap (1/2)", L"Tap (1/2)"},
                                                               {L"Tap ()", L"Tap ()"},
                                                               {L"Tap(1)", L"Tap(1)"},
                                                               {L"Tap (1", L"Tap (1"},
                                                               {L"Tap (1) cold", L"Tap (1) cold"},
                                                               {L"Tap (1x)", L"Tap (1x)"},
                                                               {L" (1)", L""},
                                                               {L"", L""}};
    for (const auto& [name, stem] : cases)
        EXPECT_EQ(aec::withoutNumbers(name), stem);
}
