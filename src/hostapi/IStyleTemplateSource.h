#pragma once

namespace aec {

class CStyleTemplate;
struct Guid;

class IStyleTemplateSource
{
public:
    virtual ~IStyleTemplateSource() = default;
    // Throws std::out_of_range for one that the project doesn't have any more. Its styles then are of the default kind.
    virtual const CStyleTemplate& getStyleTemplate(const Guid& id) const = 0;
};

} // namespace aec
