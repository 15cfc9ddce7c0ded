#pragma once

#include <cstdint>

namespace aec {

class IModelObject;
class IMui;
class IObjectProvider;

// Gives new objects names with numbers: "Level 3", when there are two levels already.
class CShapeRenamer
{
public:
    CShapeRenamer(const IObjectProvider& objects, const IMui& texts) : m_objects(objects), m_texts(texts) {}

    // The text takes the first number that ends the name of no other object of the class. False for an object that has
    // no name.
    bool rename(IModelObject& object, std::uint32_t textId) const;

private:
    std::uint64_t findFreeNumber(std::uint64_t typeCode) const;

    const IObjectProvider& m_objects;
    const IMui& m_texts;
};

} // namespace aec
