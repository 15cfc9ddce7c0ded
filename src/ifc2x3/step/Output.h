/*
 * Collects the text of entities in one growing string. The write overloads handle members, which
 * may be unset, and tell the caller by their result whether a placeholder is needed; the
 * writeValue overloads handle values that are there and always add something or throw. Nothing
 * here empties the string, so that is up to whoever uses text().
 */
#pragma once

#include "ifc2x3/IfcPPAttributes.h"

#include <concepts>

namespace step {

// Writes values in the form of ISO 10303-21. Each write gives false, and writes nothing, for what is unset or empty.
class Output
{
public:
    void writeEntity(const IfcPPEntity& entity);

    std::string& text() { return m_text; }

    template <class T>
    bool write(const IfcPPOptional<T>& member)
    {
        if (member == nullptr)
            return false;
        writeValue(*member);
        return true;
    }
    template <class T>
    bool write(const std::shared_ptr<T>& member)
    {
        if (member)
            writeReference(*member);
        return member != nullptr;
    }
    bool write(const IfcPPSelect& member)
    {
        if (member)
            writeObject(*member);
        return member != nullptr;
    }
    template <class T, std::size_t N>
    bool write(const IfcPPTuple<T, N>& member)
    {
        return writeList(member);
    }
    template <class T>
    bool write(const std::vector<T>& member)
    {
        return writeList(member);
    }

    // The shortest text that reads back as the same number, with a point.
    void writeValue(double value);
    void writeValue(std::int64_t value);
    void writeValue(bool value) { m_text += value ? ".T." : ".F."; }
    void writeValue(IfcPPLogicalEnum value);
    void writeValue(const IfcPPCount& value);
    void writeValue(const IfcPPText& value);
    void writeValue(const IfcPPBinary& value);
    template <class T>
    void writeValue(const IfcPPSimple<T>& value)
    {
        writeValue(value.m_value);
    }
    template <class E>
    void writeValue(const IfcPPEnumeration<E>& value)
    {
        m_text += value.getStepText();
    }
    template <class T, std::size_t N>
    void writeValue(const IfcPPTuple<T, N>& value)
    {
        // A value has no caller to put in a placeholder, so an empty tuple is written out here.
        if (!writeList(value))
            m_text += "()";
    }

private:
    template <class List>
    bool writeList(const List& list)
    {
        // Stays an opening parenthesis until an item has been written, so it also tells at the end
        // whether the list has any.
        char before = '(';
        for (const auto& item : list) {
            m_text += before;
            if constexpr (requires { item.use_count(); }) {
                // Takes back the separator just added. With null, #1, null, #2 the text becomes
                // (#1,#2), and a list of nulls alone leaves nothing behind.
                if (!write(item)) // a null among the items
                    m_text.pop_back();
                else
                    before = ',';
            } else {
                writeValue(item);
                before = ',';
            }
        }
        if (before == ',')
            m_text += ')';
        return before == ',';
    }
    void writeReference(const IfcPPEntity& entity);
    void writeNumber(int id); // of an entity
    void writeObject(const IfcPPObject& object);

    std::string m_text;
    // Null until the first writeEntity, and not owned.
    const IfcPPEntity* m_entity = nullptr; // for messages
};

} // namespace step
