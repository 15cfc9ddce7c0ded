#pragma once

#include "values/Locale.h"

#include <memory>
#include <string>

namespace aec {

// What a value holds. Hosts know these numbers.
enum class eValueType
{
    Integer = 0,
    Unsigned = 1,
    Empty = 2,
    Real = 3,
    Boolean = 4,
    Text = 5
};

// A typed value on its own, as editors show, read and compare it. Objects keep theirs as CValue (Value.h).
class IRealValue
{
public:
    virtual ~IRealValue() = default;
    virtual std::unique_ptr<IRealValue> clone() const = 0;
    // Same type and same value; real numbers may differ by 1e-6.
    virtual bool isEqual(const IRealValue& other) const = 0;

    // Text for the user and back. If the text can't be read, the result is false and the value stays as it was.
    virtual bool parse(const std::wstring& text) = 0;
    virtual std::wstring format() const = 0;

    // Text for files and back, without loss.
    virtual std::wstring formatInvariant() const = 0;
    virtual bool parseInvariant(const std::wstring& text) = 0;

    virtual eValueType getTypeId() const = 0;
};

// T is int, unsigned, double, bool or std::wstring.
template <class T>
class CRealValue final : public IRealValue
{
public:
    explicit CRealValue(T value) : m_value(std::move(value)) {}
    const T& get() const { return m_value; }

    std::unique_ptr<IRealValue> clone() const override;
    bool isEqual(const IRealValue& other) const override;
    bool parse(const std::wstring& text) override;
    std::wstring format() const override;
    std::wstring formatInvariant() const override;
    bool parseInvariant(const std::wstring& text) override;
    eValueType getTypeId() const override;

private:
    T m_value;
};

extern template class CRealValue<int>;
extern template class CRealValue<unsigned>;
extern template class CRealValue<double>;
extern template class CRealValue<bool>;
extern template class CRealValue<std::wstring>;

} // namespace aec
