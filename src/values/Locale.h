#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace aec {

struct FormatIntParam
{
    bool groupDigits = false; // 12 345 instead of 12345
};

struct FormatDoubleParam
{
    bool groupDigits = false;
    // 'n': a plain number for readers, at most `precision` decimals and no zeros at the end: 250, 12.5
    // 'f': exactly `precision` decimals: 3.000
    // 'g': as many digits as it takes to read the very same number back; precision doesn't matter
    char notation = 'n';
    int precision = 6;

    static const FormatDoubleParam stdCFormat; // 'g'
};

// How numbers become text and which language a text is in. All locales are fixed and write numbers alike, whatever the
// settings of the machine or the process: equal projects give equal texts everywhere.
class CLocale
{
public:
    static constexpr CLocale system() { return CLocale(L"en-US"); }
    static constexpr CLocale ui() { return CLocale(L"en"); }
    static constexpr CLocale invariant() { return CLocale(L""); }

    std::wstring name() const { return m_name; }
    std::wstring decimalSeparator() const { return L"."; }

    std::wstring format(int value, FormatIntParam param = {}) const;
    std::wstring format(unsigned value, FormatIntParam param = {}) const;
    std::wstring format(std::uint64_t value, FormatIntParam param = {}) const;
    std::wstring format(double value, FormatDoubleParam param = {}) const;
    std::wstring format(bool value) const;

    // Whether the text is such a value and nothing else; blanks around it don't matter. If not, the value stays as it
    // was. Numbers with grouped digits, infinities and NaN aren't read.
    bool parse(std::wstring_view text, int& value) const;
    bool parse(std::wstring_view text, unsigned& value) const;
    bool parse(std::wstring_view text, std::uint64_t& value) const;
    bool parse(std::wstring_view text, double& value) const;
    bool parse(std::wstring_view text, bool& value) const;

private:
    explicit constexpr CLocale(const wchar_t* name) : m_name(name) {}

    const wchar_t* m_name;
};

} // namespace aec
