/*
 * Converts between UTF-8 and wide text one code point at a time. Both directions replace what
 * isn't valid instead of failing, and share isScalar, which rules out surrogates and codes above
 * 0x10FFFF.
 */
#include "base/Text.h"

namespace common {

namespace {

constexpr char32_t Replacement = 0xFFFD;

bool isScalar(char32_t code)
{
    return code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
}

} // namespace

std::wstring toWide(std::string_view utf8)
{
    std::wstring wide;
    wide.reserve(utf8.size());
    for (size_t i = 0; i < utf8.size();) {
        const unsigned char first = utf8[i++];
        if (first < 0x80) {
            wide += static_cast<wchar_t>(first);
            continue;
        }
        const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
        constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};
        bool valid = first >= 0xC2 && first <= 0xF4;
        char32_t code = first & (0x3F >> more);
        for (int k = 0; valid && k < more; ++k) {
            // A byte that doesn't continue the sequence isn't consumed but read again as a start:
            // C3 41 gives U+FFFD and then A.
            valid = i < utf8.size() && (utf8[i] & 0xC0) == 0x80;
            if (valid)
                code = code << 6 | (utf8[i++] & 0x3F);
        }
        // The least value for each length rejects overlong forms, such as E0 80 80 for 0.
        wide += static_cast<wchar_t>(valid && code >= least[more] && isScalar(code) ? code : Replacement);
    }
    return wide;
}

std::string toUtf8(std::wstring_view wide)
{
    std::string utf8;
    utf8.reserve(wide.size());
    for (const wchar_t character : wide) {
        char32_t code = static_cast<char32_t>(character);
        if (!isScalar(code))
            code = Replacement;
        if (code < 0x80) {
            utf8 += static_cast<char>(code);
            continue;
        }
        const int more = code >= 0x10000 ? 3 : code >= 0x800 ? 2 : 1;
        // The shift makes the lead bits: C0, E0 or F0 for one, two or three further bytes. U+20AC
        // becomes E2 82 AC.
        utf8 += static_cast<char>((0xFF00 >> (more + 1) & 0xFF) | code >> 6 * more);
        for (int k = more - 1; k >= 0; --k)
            utf8 += static_cast<char>(0x80 | (code >> 6 * k & 0x3F));
    }
    return utf8;
}

} // namespace common
