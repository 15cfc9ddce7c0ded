/*
 * Puts numbers behind names, takes them off again and counts up to the first name that is free.
 */
#include "convert/import/UniqueName.h"

#include "values/Locale.h"

#include <algorithm>

namespace aec {

std::wstring makeNumberedName(const std::wstring& name, int number, bool parenthesised)
{
    if (number == 0)
        return name;
    const std::wstring text = CLocale::system().format(number);
    return parenthesised ? name + L" (" + text + L")" : name + L" " + text;
}

std::wstring withoutNumbers(std::wstring name)
{
    const auto end = [&] {
        const std::size_t begin = name.rfind(L" (");
        // In "Name (2)" the bracket begins at 4 and the first non-digit from 6 on is the last
        // character, at 7. "Name ()" has no digit and stays whole by the size test.
        const bool isNumber = begin != name.npos && name.find_first_not_of(L"0123456789", begin + 2) == name.size() - 1;
        return isNumber && name.back() == L')' && name.size() > begin + 3 ? begin : name.npos;
    };
    for (std::size_t begin = end(); begin != name.npos; begin = end())
        name.resize(begin);
    return name;
}

std::wstring makeUniqueName(const std::vector<std::wstring>& namesInUse, const std::wstring& wanted, bool parenthesised)
{
    // Ends because the names in use are finite and a new number gives a new name.
    for (int number = 0;; ++number) {
        std::wstring name = makeNumberedName(wanted, number, parenthesised);
        if (std::find(namesInUse.begin(), namesInUse.end(), name) == namesInUse.end())
            return name;
    }
}

} // namespace aec
