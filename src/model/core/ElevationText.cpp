/*
 * Formats the rounded height without its sign, puts a comma in place of the system's decimal
 * separator and sets the sign in front.
 */
#include "model/core/ElevationText.h"

#include "aecmath/Precise.h"
#include "values/Locale.h"

namespace aec {

std::wstring formatElevation(double metres, const wchar_t* signOfZero)
{
    // Rounded before the sign is chosen: -0.0004 becomes zero and takes signOfZero, not a minus.
    const double height = aecmath::roundValue(metres, 3);
    const CLocale locale = CLocale::system();
    std::wstring text = locale.format(std::abs(height), {.notation = 'f', .precision = 3});
    const std::wstring separator = locale.decimalSeparator();
    if (const std::size_t point = text.find(separator); point != std::wstring::npos)
        text.replace(point, separator.size(), L",");
    return (height > 0 ? L"+" : height < 0 ? L"-" : signOfZero) + text;
}

} // namespace aec
