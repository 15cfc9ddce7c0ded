#pragma once

namespace aec {

class CStyleTemplate;
struct Guid;

class IStyleTemplateSource
{
public:
    virtual ~IStyleTemplateSource() = default;
    // There is one for every GUID that a templated style names.
    virtual const CStyleTemplate& getStyleTemplate(const Guid& id) const = 0;
};

} // namespace aec
