#pragma once

#include "ifc2x3/IfcPPEntity.h"

#include <algorithm>
#include <array>
#include <concepts>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// What the members of the generated classes are made of. IfcPPEntity.h shows their use.

// A value that may be unset; used like a pointer to it.
template <class T>
class IfcPPOptional
{
public:
    IfcPPOptional() = default;
    IfcPPOptional(std::nullptr_t) {}
    template <class U>
    requires std::convertible_to<U, T> IfcPPOptional(U&& value) : m_value(std::forward<U>(value)), m_isSet(true) {}
    template <std::convertible_to<T> U>
    IfcPPOptional(const IfcPPOptional<U>& other) : m_isSet(other != nullptr)
    {
        if (m_isSet)
            m_value = *other;
    }
    template <std::convertible_to<T> U>
    IfcPPOptional(const std::shared_ptr<U>& other) : m_isSet(other != nullptr)
    {
        if (m_isSet)
            m_value = *other;
    }

    explicit operator bool() const { return m_isSet; }
    const T& operator*() const { return m_value; }
    T& operator*() { return m_value; }
    const T* operator->() const { return &m_value; }
    T* operator->() { return &m_value; }

    friend bool operator==(const IfcPPOptional& a, std::nullptr_t) { return !a.m_isSet; }
    template <class U>
    requires(!std::is_base_of_v<IfcPPOptional, U>) friend bool operator==(const IfcPPOptional& a, const U& b)
    {
        return a.m_isSet && a.m_value == b;
    }
    friend bool operator==(const IfcPPOptional& a, const IfcPPOptional& b)
    {
        return a.m_isSet == b.m_isSet && a.m_value == b.m_value;
    }

private:
    T m_value{};
    bool m_isSet = false;
};

// At most N numbers, held in place: coordinates and directions are most of a file.
template <class T, std::size_t N>
class IfcPPTuple
{
public:
    using value_type = T;

    IfcPPTuple() = default;
    IfcPPTuple(std::initializer_list<T> values)
    {
        for (const T& value : values)
            push_back(value);
    }

    // False, and no change, when N numbers are held already.
    bool push_back(T value)
    {
        if (m_size == N)
            return false;
        m_values[m_size++] = value;
        return true;
    }
    void clear() { m_size = 0; }

    std::size_t size() const { return m_size; }
    bool empty() const { return m_size == 0; }
    T& operator[](std::size_t i) { return m_values[i]; }
    const T& operator[](std::size_t i) const { return m_values[i]; }
    T* begin() { return m_values.data(); }
    T* end() { return m_values.data() + m_size; }
    const T* begin() const { return m_values.data(); }
    const T* end() const { return m_values.data() + m_size; }

private:
    std::array<T, N> m_values{};
    unsigned char m_size = 0;
};

// The values of the schema are plain structs over these.
struct IfcPPText
{
    IfcPPText() = default;
    IfcPPText(std::wstring value) : m_value(std::move(value)) {}
    IfcPPText(const wchar_t* value) : m_value(value) {}
    operator const std::wstring&() const { return m_value; }

    friend bool operator==(const IfcPPText& a, const IfcPPText& b) { return a.m_value == b.m_value; }
    friend bool operator==(const IfcPPText& a, const wchar_t* b) { return a.m_value == b; }

    std::wstring m_value;
};

template <class T>
struct IfcPPSimple
{
    constexpr IfcPPSimple() = default;
    constexpr IfcPPSimple(T value) : m_value(value) {}
    constexpr operator T() const { return m_value; }

    T m_value{};
};

[[noreturn]] double refuseNumber();

// Throws when it is made of a number that isn't finite, since a file has no form for that.
template <class T>
struct IfcPPNumber : IfcPPSimple<T>
{
    constexpr IfcPPNumber() = default;
    constexpr IfcPPNumber(T value) : IfcPPSimple<T>(value - value == 0 ? value : refuseNumber()) {}

    // In another unit: the stored value times the factor.
    constexpr T getValue(T factor) const { return this->m_value * factor; }
    void setValue(T value) { this->m_value = value; }
};

enum class IfcPPLogicalEnum : unsigned char
{
    False,
    True,
    Unknown
};

using IfcPPReal = IfcPPNumber<double>;
// May be whole, and is then written without a point.
struct IfcPPCount : IfcPPReal
{
    using IfcPPReal::IfcPPReal;
};
using IfcPPInteger = IfcPPNumber<std::int64_t>;
using IfcPPBoolean = IfcPPSimple<bool>;
using IfcPPLogical = IfcPPSimple<IfcPPLogicalEnum>;
using IfcPPReals = IfcPPTuple<double, 2>;
using IfcPPIntegers = IfcPPTuple<std::int64_t, 4>;

// Hexadecimal digits as they stand in a file, without the quotes.
struct IfcPPBinary
{
    std::string m_value;
};

// The text of an attribute, empty when it is unset.
template <std::derived_from<IfcPPText> T>
const std::wstring& textOf(const IfcPPOptional<T>& text)
{
    return text->m_value;
}

// The items of an enumeration, in the order of their numbers.
struct IfcPPItems
{
    // From "FLOOR" or ".FLOOR."; -1 for an unknown text.
    int find(std::wstring_view text) const;
    int find(std::string_view name) const;
    // ".FLOOR."
    std::string stepText(int item) const;

    const char* const* m_names;
    int m_size;
};

// The base of all enumerations. E::Value are the items, numbered from 0.
template <class E>
struct IfcPPEnumeration
{
    // From the form of a file, ".FLOOR."; null for a text that names no item.
    static std::shared_ptr<E> createObjectFromSTEP(std::wstring_view text)
    {
        const int item = E::s_items.find(text);
        return item < 0 ? nullptr : std::make_shared<E>(typename E::Value(item));
    }
    // The form of a file: ".FLOOR."
    std::string getStepText() const { return E::s_items.stepText(static_cast<const E&>(*this).m_enum); }
};

// A value as an object of its own, which a select needs.
template <class T>
class IfcPPValueObject final : public IfcPPObject, public T
{
public:
    explicit IfcPPValueObject(T value) : IfcPPObject(T::s_class), T(std::move(value)) {}
};

// A set of class numbers, one bit for each.
struct IfcPPClassSet
{
    bool contains(IfcPPEntityEnum number) const { return m_words[number / 64] >> (number % 64) & 1; }

    std::uint64_t m_words[15];
};

// The base of all selects: a shared pointer to an entity or a value.
class IfcPPSelect : public std::shared_ptr<IfcPPObject>
{
public:
    IfcPPSelect() = default;
    IfcPPSelect(std::nullptr_t) {}

protected:
    template <std::derived_from<IfcPPObject> T>
    IfcPPSelect(const std::shared_ptr<T>& entity) : std::shared_ptr<IfcPPObject>(entity)
    {}
    template <class T>
    IfcPPSelect(const std::shared_ptr<T>& value) : IfcPPSelect()
    {
        if (value)
            *this = IfcPPSelect(*value);
    }
    template <class T>
    explicit IfcPPSelect(const T& value) : std::shared_ptr<IfcPPObject>(std::make_shared<IfcPPValueObject<T>>(value))
    {}
};

template <class T, class... Bases>
concept IfcPPOneOf = (std::is_base_of_v<Bases, T> || ...);

// The entities that point to this one with a certain attribute. Iteration gives std::shared_ptr<T>.
class IfcPPInverseBase
{
public:
    bool empty() const { return size() == 0; }
    std::size_t size() const { return m_entities ? m_entities->size() : 0; }
    void clear() { m_entities.reset(); }
    void push_back(const std::shared_ptr<IfcPPEntity>& entity);

protected:
    // Null for entities that have ended meanwhile.
    std::shared_ptr<IfcPPEntity> at(std::size_t i) const { return (*m_entities)[i].lock(); }

private:
    // Nearly always empty, so it takes no more than a pointer.
    std::unique_ptr<std::vector<std::weak_ptr<IfcPPEntity>>> m_entities;
};

template <class T>
class IfcPPInverse : public IfcPPInverseBase
{
public:
    class iterator
    {
    public:
        using value_type = std::shared_ptr<T>;
        using difference_type = std::ptrdiff_t;

        iterator() = default;
        iterator(const IfcPPInverse& list, std::size_t i) : m_list(&list), m_index(i) { skipEnded(); }
        const std::shared_ptr<T>& operator*() const { return m_current; }
        iterator& operator++()
        {
            ++m_index;
            skipEnded();
            return *this;
        }
        void operator++(int) { ++*this; }
        bool operator==(const iterator& other) const { return m_index == other.m_index; }

    private:
        void skipEnded()
        {
            for (m_current.reset(); m_index < m_list->size(); ++m_index)
                if ((m_current = std::static_pointer_cast<T>(m_list->at(m_index))))
                    return;
        }

        const IfcPPInverse* m_list = nullptr;
        std::size_t m_index = 0;
        std::shared_ptr<T> m_current;
    };

    iterator begin() const { return {*this, 0}; }
    iterator end() const { return {*this, size()}; }
    // Null when there is none.
    std::shared_ptr<T> first() const { return *begin(); }
};
