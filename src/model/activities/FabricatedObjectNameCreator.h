#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace aec {

class IAecStyleSource;
class IModelObject;
class IMui;

namespace drawing {
class CHole;
}

// Names objects by what they are, in the language of the host: "Wall 300", "+3.000 - Upper floor". Objects that were
// given a name keep it. One serves as long as the styles stay as they are.
class CFabricatedObjectNameCreator
{
public:
    CFabricatedObjectNameCreator(const IMui& texts, const IAecStyleSource& styles) : m_texts(texts), m_styles(styles) {}

    // Tables, regions and some other parts of drawings have no names.
    static bool canCreateName(const IModelObject& object);

    // Throws std::out_of_range for an object that has none.
    std::wstring createName(const IModelObject& object) const;

private:
    const IMui& m_texts;
    const IAecStyleSource& m_styles;
    mutable std::map<std::uint32_t, std::wstring> m_elementNames; // of building elements, by style
};

// Of the opening alone, whatever stands in it.
std::wstring createOpeningName(const drawing::CHole& hole, const IMui& texts);

} // namespace aec
