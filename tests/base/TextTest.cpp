/*
 * Converts text between UTF-8 and wide strings and back: well-formed text has to survive the round
 * trip, and broken input becomes U+FFFD instead of an error.
 */
#include "base/Text.h"

#include <gtest/gtest.h>

using namespace common;

TEST(Text, GoesToWideAndBack)
{
    for (const char* text : {"", "Wall 12", "Käfer", "стена", "€", "𝄞 clef"})
        EXPECT_EQ(toUtf8(toWide(text)), text);
    // The clef lies beyond U+FFFF and fits one element because wchar_t is taken to have 32 bits
    // here.
    EXPECT_EQ(toWide("𝄞").size(), 1u);
}

TEST(Text, ReplacesWhatIsBroken)
{
    const struct
    {
        const char* what;
        std::string bytes;
        std::wstring wide;
    } cases[] = {
        {"a lone continuation byte", "a\x80z", L"a\uFFFDz"},         {"a sequence cut short", "a\xE2\x82", L"a\uFFFD"},
        {"an overlong slash", "\xC0\xAF", L"\uFFFD\uFFFD"},          {"a surrogate", "\xED\xA0\x80", L"\uFFFD"},
        {"a code past the last one", "\xF4\x90\x80\x80", L"\uFFFD"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(toWide(c.bytes), c.wide) << c.what;
    EXPECT_EQ(toUtf8(std::wstring(1, wchar_t(0xD800))), "\xEF\xBF\xBD");
}
