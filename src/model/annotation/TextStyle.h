#pragma once

#include "model/elements/ElementAspects.h"

#include <string>

namespace aec {

// A text style of the host, as objects on drawings see it.
struct TextStyleDescription
{
    std::wstring name{};
    std::wstring fontName{};
    float height = 2.5; // mm on the sheet
    bool hasOwnFont = false;
};

// A style of the marks on sheets. How they look is the host's business.
struct MarkStyleDescription
{
    std::wstring name{};
};

// The style with the font that its texts have: that of the default style when it has none of its own.
TextStyleDescription readTextStyle(const IAecStyleSource& source, std::uint32_t id);

// An object that writes text in a style of the host.
template <class Base>
class CTextStyleAspect : public CStylesAspect<Base>
{
public:
    TextStyleDescription getTextStyle() const
    {
        return readTextStyle(*this->getStyleSource(), this->getStyleId(eStyleType::eTextStyle));
    }

protected:
    using CStylesAspect<Base>::CStylesAspect;
};

} // namespace aec
