#pragma once

#include "values/RealValue.h"

#include <boost/smart_ptr/intrusive_ptr.hpp>
#include <boost/smart_ptr/intrusive_ref_counter.hpp>

#include <concepts>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

namespace aec {

// The value of one attribute: nothing, a number, a truth value or a text. 16 bytes; copies share their text.
//
// Reading as another type fails with an InvalidArgException, except among numbers: an integer reads as real, a real
// without a fraction as integer, and signed and unsigned integers keep their bits.
class CValue
{
public:
    CValue() = default;

    // Only these very types, so that no pointer or enumeration slips in as a number.
    template <class T>
    requires(std::same_as<T, int> || std::same_as<T, unsigned> || std::same_as<T, double> || std::same_as<T, bool>)
        CValue(T value)
        : m_content(value)
    {}
    CValue(std::wstring text);
    CValue(const wchar_t* text) : CValue(std::wstring(text)) {}
    CValue(const IRealValue& value);

    int asInt() const;
    unsigned asUInt() const;
    double asDouble() const;
    bool asBool() const;
    const std::wstring& asString() const&;
    std::wstring asString() && { return std::as_const(*this).asString(); }

    eValueType getTypeId() const { return static_cast<eValueType>(m_content.index()); }

    // Same type and same value; real numbers may differ by 1e-6.
    friend bool operator==(const CValue& a, const CValue& b);

private:
    struct Text : boost::intrusive_ref_counter<Text>
    {
        explicit Text(std::wstring text) : text(std::move(text)) {}
        const std::wstring text;
    };

    [[noreturn]] void failToReadAs(const wchar_t* wanted) const;

    // In the order of eValueType.
    std::variant<int, unsigned, std::monostate, double, bool, boost::intrusive_ptr<const Text>> m_content =
        std::monostate();
};

} // namespace aec
