#pragma once

#include "base/Assertion.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <limits>
#include <string>
#include <variant>
#include <vector>

// Definitions of user attributes: name, default, measure unit, and bounds or items. The host keeps them.
namespace aec {

// The order is that of the alternatives of UserAttributeValue and ParamDefinition; the host relies on it.
enum class ParamKind : std::size_t
{
    Integer,
    Real,
    Text,
    Enumeration,
    Length,
    Area,
    Volume,
    Mass,
    Angle,
    Boolean,
    Code
};

// The value of a user attribute. The index of the alternative is its kind.
using UserAttributeValue = std::variant<std::int32_t, double, std::wstring, std::wstring, double, double, double,
                                        double, double, bool, std::uint32_t>;

template <ParamKind kind, class Content>
UserAttributeValue makeUserAttributeValue(Content&& content)
{
    return UserAttributeValue(std::in_place_index<static_cast<std::size_t>(kind)>, std::forward<Content>(content));
}

template <class TValue>
struct ParamValueTraits;

// A value of one kind, within the bounds of that kind.
template <ParamKind kind>
class CheckedParamValue
{
public:
    using ValueType = CheckedParamValue;
    using Content = std::variant_alternative_t<static_cast<std::size_t>(kind), UserAttributeValue>;

    CheckedParamValue(Content value) : m_value(std::move(value))
    {
        if constexpr (ParamValueTraits<ValueType>::c_isNumber) {
            AEC_ASSERT(m_value >= ParamValueTraits<ValueType>::minValue());
            AEC_ASSERT(m_value <= ParamValueTraits<ValueType>::maxValue());
        }
    }

    const Content& get() const { return m_value; }
    friend bool operator==(const CheckedParamValue&, const CheckedParamValue&) = default;

private:
    Content m_value;
};

// The fixed properties of a kind. Measure units are codes of the host.
template <ParamKind kind>
struct ParamValueTraits<CheckedParamValue<kind>>
{
    using Content = typename CheckedParamValue<kind>::Content;

    static constexpr ParamKind c_kind = kind;
    static constexpr bool c_isReal = std::is_same_v<Content, double>;
    static constexpr bool c_isNumber = c_isReal || kind == ParamKind::Integer;
    static constexpr std::uint32_t c_defaultMeasureUnit =
        std::array{0, 0, 0, 0, 2, 7, 10, 12, 1, 0, 0}[static_cast<std::size_t>(kind)];

    static Content defaultValue()
    {
        if constexpr (kind == ParamKind::Code)
            return 2;
        else
            return {};
    }
    static constexpr Content minValue()
    {
        return kind == ParamKind::Integer || kind == ParamKind::Real ? std::numeric_limits<Content>::lowest() : 0;
    }
    static constexpr Content maxValue() { return kind == ParamKind::Angle ? 360 : std::numeric_limits<Content>::max(); }
};

// Only reals and enumerations may have a default of their own.
template <class TValue>
class CSimpleParamDefinition
{
public:
    CSimpleParamDefinition(std::wstring name, TValue defaultValue, std::uint32_t measureUnit)
        : m_name(std::move(name)), m_defaultValue(std::move(defaultValue)), m_measureUnit(measureUnit)
    {
        if constexpr (!ParamValueTraits<TValue>::c_isReal && ParamValueTraits<TValue>::c_kind != ParamKind::Enumeration)
            AEC_ASSERT(m_defaultValue == TValue{ParamValueTraits<TValue>::defaultValue()});
        AEC_ASSERT(m_measureUnit == ParamValueTraits<TValue>::c_defaultMeasureUnit);
    }

    const std::wstring& name() const { return m_name; }
    const TValue& defaultValue() const { return m_defaultValue; }
    std::uint32_t measureUnit() const { return m_measureUnit; }

protected:
    std::wstring m_name;
    TValue m_defaultValue;
    std::uint32_t m_measureUnit;
};

// Numbers. Integers always span their whole range.
template <class TValue>
class CBoundedParamDefinition : public CSimpleParamDefinition<TValue>
{
    using CSimpleParamDefinition = aec::CSimpleParamDefinition<TValue>;

public:
    CBoundedParamDefinition(std::wstring name, TValue defaultValue, TValue minValue, TValue maxValue,
                            std::uint32_t measureUnit)
        : CSimpleParamDefinition(std::move(name), defaultValue, measureUnit), m_minValue(minValue), m_maxValue(maxValue)
    {
        AEC_ASSERT(CSimpleParamDefinition::defaultValue().get() >= m_minValue.get());
        AEC_ASSERT(CSimpleParamDefinition::defaultValue().get() <= m_maxValue.get());
        if constexpr (!ParamValueTraits<TValue>::c_isReal) {
            AEC_ASSERT(m_minValue == ParamValueTraits<TValue>::minValue());
            AEC_ASSERT(m_maxValue == ParamValueTraits<TValue>::maxValue());
        }
    }

    const TValue& minValue() const { return m_minValue; }
    const TValue& maxValue() const { return m_maxValue; }

private:
    TValue m_minValue;
    TValue m_maxValue;
};

// A choice of texts. The default is one of them, and the only one when none are given.
class CEnumParamDefinition : public CSimpleParamDefinition<CheckedParamValue<ParamKind::Enumeration>>
{
public:
    CEnumParamDefinition(std::wstring name, std::wstring defaultValue, std::vector<std::wstring> items,
                         std::uint32_t measureUnit);

    const std::vector<std::wstring>& items() const { return m_items; }

private:
    bool hasItemWithValue(const CheckedParamValue<ParamKind::Enumeration>& value) const;

    std::vector<std::wstring> m_items;
};

namespace detail {
template <ParamKind kind>
using Bounded = CBoundedParamDefinition<CheckedParamValue<kind>>;
template <ParamKind kind>
using Simple = CSimpleParamDefinition<CheckedParamValue<kind>>;
using ParamDefinitionVariant =
    std::variant<Bounded<ParamKind::Integer>, Bounded<ParamKind::Real>, Simple<ParamKind::Text>, CEnumParamDefinition,
                 Bounded<ParamKind::Length>, Bounded<ParamKind::Area>, Bounded<ParamKind::Volume>,
                 Bounded<ParamKind::Mass>, Bounded<ParamKind::Angle>, Simple<ParamKind::Boolean>,
                 Simple<ParamKind::Code>>;
} // namespace detail

// The definition of a user attribute. The index of the alternative is its kind. The default is a nameless integer.
class ParamDefinition : public detail::ParamDefinitionVariant
{
public:
    ParamDefinition();
    using detail::ParamDefinitionVariant::variant;

    ParamKind getKind() const { return static_cast<ParamKind>(index()); }
};

const std::wstring& getParamName(const ParamDefinition& definition);
UserAttributeValue makeDefaultValue(const ParamDefinition& definition);

// A definition with all defaults of the kind; an enumeration has the empty text as its only item.
ParamDefinition makeParamDefinition(ParamKind kind, std::wstring name);
// The same with a default and items, which only an enumeration has: for other kinds the nameless integer.
ParamDefinition makeParamDefinition(ParamKind kind, std::wstring name, std::wstring defaultText,
                                    std::vector<std::wstring> items);

// An enumeration whose default is the first item.
ParamDefinition makeEnumParamDefinition(std::wstring name, std::vector<std::wstring> items);

} // namespace aec
