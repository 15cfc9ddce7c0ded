#pragma once

#include <cstdint>

namespace aec {

class IAecStyleSource;
class IModelObject;

// The material of any object whose style names one: of doors and windows, too, which may have their own.
class CStyledObjectMaterialGetter
{
public:
    explicit CStyledObjectMaterialGetter(const IAecStyleSource& styles) : m_styles(styles) {}

    std::uint32_t getMaterialId(const IModelObject* object) const; // fails for null and for other objects
    static bool isSupported(const IModelObject& object);

private:
    const IAecStyleSource& m_styles;
};

} // namespace aec
