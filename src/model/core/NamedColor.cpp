#include "model/core/NamedColor.h"

#include "values/Locale.h"

namespace aec {

NamedColor::NamedColor(std::uint32_t argb) : color(argb)
{
    const auto component = [argb](int shift) { return CLocale::system().format(int(argb >> shift & 0xFF)); };
    name = component(16) + L", " + component(8) + L", " + component(0);
}

} // namespace aec
