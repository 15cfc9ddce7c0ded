/*
 * Parses expressions into trees and compares their values, then checks which texts give no tree.
 */
#include "kernel/ExpressionTree.h"

#include <gtest/gtest.h>

namespace {

class Names final : public ItEquVarCreator
{
public:
    // The result points into this object's own array, so it is valid only as long as the object
    // lives; null means an unknown name.
    const MbTreeVariable* FindVariable(const std::wstring& name) const override
    {
        for (const MbTreeVariable& variable : variables)
            if (variable.GetName() == name)
                return &variable;
        return nullptr;
    }

    MbTreeVariable variables[3]{MbTreeVariable(L"a", 3), MbTreeVariable(L"Ширина_1", 40), MbTreeVariable(L"高さ", 5)};
};

} // namespace

TEST(ExpressionTree, CalculatesByTheUsualRules)
{
    const Names names;
    // Power binds tighter than minus and groups from the right: 2 ^ 3 ^ 2 is 2 ^ 9 = 512, not 64.
    const struct
    {
        const wchar_t* text;
        double value;
    } cases[] = {
        {L"2 + 3 * 4", 14},  {L"10 - 4 - 3", 3},      {L"24 / 4 / 2", 3},       {L"-2 ^ 2", -4},
        {L"2 ^ 3 ^ 2", 512}, {L"2 ^ -1", 0.5},        {L"2 * -a", -6},          {L"(a + 1) * 2.5e1", 100},
        {L".5", 0.5},        {L"Ширина_1 / 高さ", 8}, {L"sqrt(a * a + 16)", 5}, {L"max(a, min(10, 7)) + abs(-1)", 8},
        {L"cos(pi)", -1},
    };
    for (const auto& [text, value] : cases) {
        const auto tree = CreateBTreeForExpression(text, names);
        ASSERT_TRUE(tree) << text;
        EXPECT_DOUBLE_EQ(tree->GetValue(), value) << text;
    }
}

TEST(ExpressionTree, RefusesWhatMakesNoSense)
{
    const Names names;
    // Names are case-sensitive, and 2a is no product.
    for (const std::wstring text : {L"", L"1 +", L"(1", L"1)", L"A", L"a b", L"2a", L"1,5", L"1e", L".", L"foo(1)",
                                    L"sqrt(1, 2)", L"sqrt()", L"* 2"})
        EXPECT_FALSE(CreateBTreeForExpression(text, names)) << text;
    // Balanced brackets are still refused when nested 5000 deep.
    EXPECT_FALSE(CreateBTreeForExpression(std::wstring(5000, L'(') + L"1" + std::wstring(5000, L')'), names));
    // Division by zero is no syntax error: the tree exists, and its value isn't finite.
    EXPECT_FALSE(std::isfinite(CreateBTreeForExpression(L"1 / (a - 3)", names)->GetValue()));
}
