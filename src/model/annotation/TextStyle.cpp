/*
 * Completes a host's text style on a local copy; hasOwnFont stays false even when the font is
 * borrowed.
 */
#include "model/annotation/TextStyle.h"

#include "hostapi/IAecStyleSource.h"

namespace aec {

TextStyleDescription readTextStyle(const IAecStyleSource& source, std::uint32_t id)
{
    TextStyleDescription style = source.getTextStyle(id);
    if (!style.hasOwnFont)
        style.fontName = source.getDefaultTextStyle().fontName;
    return style;
}

} // namespace aec
