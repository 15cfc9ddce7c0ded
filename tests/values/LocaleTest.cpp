/*
 * Checks how numbers are written and which texts are read back as numbers. Writing is checked with
 * the system locale and reading with the invariant one. The reading test uses the same variables
 * throughout, so its last lines depend on the values stored by the successful reads before them.
 */
#include "values/Locale.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

using namespace aec;

TEST(Locale, WritesNumbers)
{
    struct Case
    {
        double value;
        FormatDoubleParam param;
        const wchar_t* text;
    };
    // Without parameters, tiny errors vanish: 249.99999999999997 gives 250, and -0.0000001 gives 0
    // without a minus sign. The stdCFormat cases keep such digits instead.
    const Case cases[] = {
        {12, {}, L"12"},
        {100, {}, L"100"},
        {12.5, {}, L"12.5"},
        {249.99999999999997, {}, L"250"},
        {-0.0000001, {}, L"0"},
        {1e20, {}, L"100000000000000000000"},
        {3, {false, 'f', 3}, L"3.000"},
        {0.66, {false, 'f', 2}, L"0.66"},
        {-0.0001, {false, 'f', 3}, L"0.000"},
        {100, {false, 'n', 0}, L"100"},
        {-1234567.891, {true, 'f', 2}, L"-1 234 567.89"},
        {123456, {true}, L"123 456"},
        {0.1 + 0.2, FormatDoubleParam::stdCFormat, L"0.30000000000000004"},
        {1e-300, FormatDoubleParam::stdCFormat, L"1e-300"},
        {std::nan(""), {}, L"nan"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(CLocale::system().format(c.value, c.param), c.text);
    // A minus sign, the 309 digits of the largest double, 102 separators between groups of three
    // ((309 - 1) / 3), then the point with 17 decimals: 430 characters.
    EXPECT_EQ(CLocale::system().format(-std::numeric_limits<double>::max(), {true, 'f', 17}).size(),
              1 + 309 + 102 + 18);

    EXPECT_EQ(CLocale::system().format(-12345), L"-12345");
    EXPECT_EQ(CLocale::system().format(-12345, {true}), L"-12 345");
    EXPECT_EQ(CLocale::system().format(100u, {true}), L"100");
    EXPECT_EQ(CLocale::system().format(std::uint64_t(-1)), L"18446744073709551615");
    EXPECT_EQ(CLocale::system().format(true), L"true");
}

TEST(Locale, ReadsOnlyWholeNumbersThatFit)
{
    const CLocale locale = CLocale::invariant();
    // The starting values differ from the expected ones, so a read that reports success without
    // storing anything is noticed.
    int integer = 7;
    unsigned natural = 7;
    std::uint64_t large = 0;
    double real = 7;
    bool truth = true;
    EXPECT_TRUE(locale.parse(L" +42 ", integer) && integer == 42);
    EXPECT_TRUE(locale.parse(L"-42", integer) && integer == -42);
    EXPECT_TRUE(locale.parse(L"4294967295", natural) && natural == 4294967295u);
    EXPECT_TRUE(locale.parse(L"18446744073709551615", large) && large == std::uint64_t(-1));
    EXPECT_TRUE(locale.parse(L"-1.5e3", real) && real == -1500);
    EXPECT_TRUE(locale.parse(L"false", truth) && !truth);

    // Signs without digits, separators, units, a digit of another script and the names of special
    // values are all refused, even the "nan" that format writes.
    for (const wchar_t* text :
         {L"", L" ", L"+", L"+-1", L"++1", L"twelve", L"12 mm", L"1 000", L"12,5", L"٣", L"nan", L"inf"}) {
        EXPECT_FALSE(locale.parse(text, integer)) << text;
        EXPECT_FALSE(locale.parse(text, real)) << text;
        EXPECT_FALSE(locale.parse(text, truth)) << text;
    }
    EXPECT_FALSE(locale.parse(L"2147483648", integer));
    EXPECT_FALSE(locale.parse(L"2.0", integer));
    EXPECT_FALSE(locale.parse(L"-1", natural));
    EXPECT_FALSE(locale.parse(L"1e999", real));
    // Failed reads leave the variable alone, so the results of the last successful ones still
    // stand.
    EXPECT_EQ(integer, -42);
    EXPECT_EQ(natural, 4294967295u);
    EXPECT_EQ(real, -1500);
}

// Localized texts are kept under these names.
TEST(Locale, HasAName)
{
    EXPECT_NE(CLocale::system().name(), CLocale::ui().name());
    EXPECT_NE(CLocale::system().name(), CLocale::invariant().name());
    EXPECT_NE(CLocale::ui().name(), CLocale::invariant().name());
}
