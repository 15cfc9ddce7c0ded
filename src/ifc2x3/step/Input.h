#pragma once

#include "ifc2x3/IfcPPAttributes.h"
#include "ifc2x3/step/Instances.h"

#include <concepts>
#include <utility>

namespace step {

struct Attribute;

// Reads the attributes of instances, one value after the other. Whoever reads a value stands at its first character
// and, after it, behind the last one. A value that does not fit is reported and skipped, and its member stays unset.
class Input
{
public:
    using Entities = std::vector<std::pair<int, std::shared_ptr<IfcPPEntity>>>;

    // References are looked up in the index, which gives the position in `entities`. The text must end with a zero byte
    // that doesn't count.
    Input(const char* end, const InstanceIndex& index, const Entities& entities, const OnError& onError)
        : m_end(end), m_index(index), m_entities(entities), m_onError(onError), m_lastSets(entities.size())
    {}

    // `at` is the opening parenthesis of the entity's attributes, or what stands in its place.
    void readEntity(const char* at, IfcPPEntity& entity);

    template <class T>
    void read(IfcPPOptional<T>& member)
    {
        T value{};
        if (readValue(value))
            member = std::move(value);
    }
    template <class T>
    void read(std::shared_ptr<T>& member)
    {
        if (const auto* entity = readReference(T::s_class))
            member = std::static_pointer_cast<T>(*entity);
    }
    template <std::derived_from<IfcPPSelect> T>
    void read(T& member)
    {
        if (std::shared_ptr<IfcPPObject> object = readObject(T::s_accepted))
            static_cast<std::shared_ptr<IfcPPObject>&>(member) = std::move(object);
    }
    template <class T, std::size_t N>
    void read(IfcPPTuple<T, N>& member)
    {
        readValue(member);
    }
    template <class T>
    void read(std::vector<T>& member)
    {
        if (!beginList())
            return;
        member.reserve(countItems());
        while (nextItem()) {
            T item{};
            if constexpr (requires { item.use_count(); }) { // a reference or a select
                read(item);
                if (item)
                    member.push_back(std::move(item));
            } else if (readValue(item)) {
                member.push_back(std::move(item));
            }
        }
    }

    // False when something else stands here.
    bool readValue(double& value);
    bool readValue(std::int64_t& value);
    bool readValue(bool& value);
    bool readValue(IfcPPLogicalEnum& value);
    bool readValue(IfcPPText& value);
    bool readValue(IfcPPBinary& value);
    template <class T>
    bool readValue(IfcPPSimple<T>& value)
    {
        return readValue(value.m_value);
    }
    template <class E>
    bool readValue(IfcPPEnumeration<E>& value)
    {
        const int item = readItem(E::s_items);
        if (item >= 0)
            static_cast<E&>(value) = typename E::Value(item);
        return item >= 0;
    }
    template <class T, std::size_t N>
    bool readValue(IfcPPTuple<T, N>& value)
    {
        if (!beginList())
            return false;
        bool isWhole = true, isOverfull = false;
        while (nextItem()) {
            T item{};
            if (!readValue(item))
                isWhole = false;
            else if (!value.push_back(item) && !std::exchange(isOverfull, true))
                report({"more numbers than the schema allows"});
        }
        if (!isWhole) // else the next number would take the place of the missing one
            value.clear();
        return isWhole;
    }

private:
    // Null, too, for an entity that the set has already.
    const std::shared_ptr<IfcPPEntity>* readReference(IfcPPEntityEnum wanted);
    const std::shared_ptr<IfcPPEntity>* readReference();
    std::shared_ptr<IfcPPObject> readObject(const IfcPPClassSet& accepted);
    int readItem(const IfcPPItems& items);
    // The text between the full stops of .TRUE.; empty when something else stands here.
    std::string_view readEnumeration();

    bool beginList();
    // True when an item follows.
    bool nextItem();
    std::size_t countItems() const;

    void skipSpace()
    {
        while (static_cast<unsigned char>(*m_at) <= ' ' && m_at != m_end)
            ++m_at;
    }
    // To the comma or parenthesis behind the value, or to what ends the instance.
    void skipValue();

    void report(std::initializer_list<std::string_view> what) const;
    // "expected a number, found 'abc'"; skips the value and gives false.
    bool unexpected(std::string_view wanted);

    const char* m_at = nullptr;
    const char* const m_end;
    const InstanceIndex& m_index;
    const Entities& m_entities;
    const OnError& m_onError;

    // Some files repeat an entity in a set. So each remembers the last set that has named it.
    std::uint32_t m_set = 0;
    std::vector<std::uint32_t> m_lastSets; // by position

    // For messages.
    const IfcPPEntity* m_entity = nullptr;
    const Attribute* m_attribute = nullptr;
};

} // namespace step
