/*
 * Turns numbers and truth values into text and back, independently of the process locale, through
 * to_chars, from_chars and to_wstring. Formatting makes plain digits first and then trims, drops a
 * sign or groups them; parsing strips blanks, narrows the text to char and demands that the whole
 * of it be read.
 */
#include "values/Locale.h"

#include "base/Assertion.h"

#include <charconv>
#include <cmath>

namespace aec {

constexpr FormatDoubleParam FormatDoubleParam::stdCFormat{false, 'g', 0};

namespace {

std::wstring widen(std::string_view digits)
{
    return {digits.begin(), digits.end()};
}

// Puts a blank before every third digit of the integer part, counted from its end.
void groupDigits(std::wstring& number)
{
    // A leading minus is kept out of the count, or -123 would become "- 123".
    const std::size_t begin = number.starts_with(L'-') ? 1 : 0;
    const std::size_t end = std::min(number.find_first_not_of(L"0123456789", begin), number.size());
    // Going from the end keeps the positions still to come valid: 1234567.5 has its point at 7, so
    // blanks go in at 4 and then at 1, giving 1 234 567.5.
    for (std::size_t at = end; at > begin + 3;)
        number.insert(at -= 3, 1, L' ');
}

template <class Integer>
std::wstring formatInteger(Integer value, FormatIntParam param)
{
    std::wstring text = std::to_wstring(value);
    if (param.groupDigits)
        groupDigits(text);
    return text;
}

std::wstring_view withoutBlanks(std::wstring_view text)
{
    const std::size_t begin = text.find_first_not_of(L" \t\r\n\u00A0");
    if (begin == text.npos)
        return {};
    return text.substr(begin, text.find_last_not_of(L" \t\r\n\u00A0") + 1 - begin);
}

template <class Number>
bool parseNumber(std::wstring_view text, Number& value)
{
    text = withoutBlanks(text);
    // from_chars doesn't take a plus sign. "+-5" keeps its plus and so fails, instead of being
    // read as -5.
    if (text.starts_with(L'+') && !text.starts_with(L"+-"))
        text.remove_prefix(1);
    std::string digits;
    digits.reserve(text.size());
    for (const wchar_t c : text) {
        // Must come before the cast, which could turn a foreign letter into a digit: U+0135 would
        // be cut to 0x35, the digit 5.
        if (c > L'~')
            return false;
        digits += static_cast<char>(c);
    }
    Number number{};
    const char* end = digits.data() + digits.size();
    const auto result = std::from_chars(digits.data(), end, number);
    // Stopping early is a failure too: "12 345" is read up to the blank and refused.
    if (result.ec != std::errc() || result.ptr != end)
        return false;
    // from_chars accepts "inf" and "nan" for real numbers, which are refused here.
    if constexpr (std::is_floating_point_v<Number>)
        if (!std::isfinite(number))
            return false;
    value = number;
    return true;
}

} // namespace

std::wstring CLocale::format(int value, FormatIntParam param) const
{
    return formatInteger(value, param);
}

std::wstring CLocale::format(unsigned value, FormatIntParam param) const
{
    return formatInteger(value, param);
}

std::wstring CLocale::format(std::uint64_t value, FormatIntParam param) const
{
    return formatInteger(value, param);
}

std::wstring CLocale::format(double value, FormatDoubleParam param) const
{
    char buffer[512]; // the largest double has 309 digits before the point
    const auto written = [&](std::to_chars_result result) {
        AEC_ASSERT(result.ec == std::errc());
        return std::string_view(buffer, result.ptr - buffer);
    };
    // Without a precision to_chars writes the shortest text that reads back as the same number.
    // Infinities and NaN take this way too, whatever the notation.
    if (param.notation == 'g' || !std::isfinite(value))
        return widen(written(std::to_chars(buffer, std::end(buffer), value)));

    AEC_ASSERT(param.notation == 'n' || param.notation == 'f');
    std::string_view digits =
        written(std::to_chars(buffer, std::end(buffer), value, std::chars_format::fixed, param.precision));
    // 250.000000 becomes "250." and then 250. Without a point nothing may be cut, or 250 at
    // precision 0 would end as 25.
    if (param.notation == 'n' && digits.find('.') != digits.npos) {
        digits = digits.substr(0, digits.find_last_not_of('0') + 1);
        if (digits.ends_with('.'))
            digits.remove_suffix(1);
    }
    // -0.0000001 at precision 6 is "-0.000000", trimmed to "-0" under 'n', and ends as 0.
    if (digits.find_first_not_of("-0.") == digits.npos && digits.starts_with('-'))
        digits.remove_prefix(1); // what is rounded to zero has no sign

    std::wstring text = widen(digits);
    if (param.groupDigits)
        groupDigits(text);
    return text;
}

std::wstring CLocale::format(bool value) const
{
    return value ? L"true" : L"false";
}

bool CLocale::parse(std::wstring_view text, int& value) const
{
    return parseNumber(text, value);
}

bool CLocale::parse(std::wstring_view text, unsigned& value) const
{
    return parseNumber(text, value);
}

bool CLocale::parse(std::wstring_view text, std::uint64_t& value) const
{
    return parseNumber(text, value);
}

bool CLocale::parse(std::wstring_view text, double& value) const
{
    return parseNumber(text, value);
}

bool CLocale::parse(std::wstring_view text, bool& value) const
{
    text = withoutBlanks(text);
    if (text != L"true" && text != L"false")
        return false;
    value = text == L"true";
    return true;
}

} // namespace aec
