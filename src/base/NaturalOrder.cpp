/*
 * Walks two texts from the front, comparing a whole number or a single character at each step,
 * until something differs or one text ends.
 */
#include "base/NaturalOrder.h"

#include <cwctype>

namespace common {

namespace {

bool isDigit(wchar_t c)
{
    return c >= L'0' && c <= L'9';
}

// Takes the digits off the start of the text, without leading zeros.
std::wstring_view takeNumber(std::wstring_view& text)
{
    // A number of nothing but zeros becomes empty and so comes before all others.
    while (!text.empty() && text.front() == L'0')
        text.remove_prefix(1);
    size_t size = 0;
    while (size < text.size() && isDigit(text[size]))
        ++size;
    const std::wstring_view number = text.substr(0, size);
    text.remove_prefix(size);
    return number;
}

template <class Value>
int compare(const Value& a, const Value& b)
{
    return a < b ? -1 : b < a ? 1 : 0;
}

} // namespace

int compareNaturally(std::wstring_view a, std::wstring_view b)
{
    int order = 0;
    while (order == 0 && !a.empty() && !b.empty()) {
        if (isDigit(a.front()) && isDigit(b.front())) {
            const std::wstring_view first = takeNumber(a), second = takeNumber(b);
            // Without leading zeros the longer number is the greater: 10 has two digits, 9 has
            // one. Nothing is converted, so numbers of any length work.
            order = first.size() == second.size() ? compare(first, second) : compare(first.size(), second.size());
        } else {
            order = compare(std::towlower(a.front()), std::towlower(b.front()));
            a.remove_prefix(1);
            b.remove_prefix(1);
        }
    }
    return order != 0 ? order : compare(!a.empty(), !b.empty());
}

} // namespace common
