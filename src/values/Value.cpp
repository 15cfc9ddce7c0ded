/*
 * Stores an attribute's value in a variant and reads it back as the wanted type, converting among
 * numbers where nothing but a tiny rounding error is lost. Readers try the held alternatives in
 * turn and end in failToReadAs(), which throws with a description of the content. Equality first
 * compares the variants exactly and then allows for the tolerance of real numbers and for separate
 * copies of a text.
 */
#include "values/Value.h"

#include "base/Exceptions.h"

#include <cmath>

namespace aec {

namespace {
// Serves both for comparing real numbers and for deciding whether one is whole enough to read as
// an integer.
constexpr double Tolerance = 1e-6;
} // namespace

CValue::CValue(std::wstring text) : m_content(boost::intrusive_ptr<const Text>(new Text(std::move(text)))) {}

CValue::CValue(const IRealValue& value)
{
    const auto take = [&]<class T>(const CRealValue<T>* held) {
        if (held)
            *this = CValue(held->get());
        return held != nullptr;
    };
    // The chain stops at the first type that fits; the exception is thrown if all five casts fail.
    if (!take(dynamic_cast<const CRealValue<int>*>(&value)) &&
        !take(dynamic_cast<const CRealValue<unsigned>*>(&value)) &&
        !take(dynamic_cast<const CRealValue<double>*>(&value)) &&
        !take(dynamic_cast<const CRealValue<bool>*>(&value)) &&
        !take(dynamic_cast<const CRealValue<std::wstring>*>(&value)))
        AEC_THROW(InvalidArgException, L"A value of an unknown type can't be stored: " + value.format());
}

int CValue::asInt() const
{
    if (const int* value = std::get_if<int>(&m_content))
        return *value;
    // Keeps the bits, not the number: 4294967295 reads as -1, and asUInt() turns -1 back into
    // 4294967295.
    if (const unsigned* value = std::get_if<unsigned>(&m_content))
        return static_cast<int>(*value);
    if (const double* value = std::get_if<double>(&m_content)) {
        const double whole = std::round(*value);
        // 2.9999999 reads as 3, while 2.5 is refused. The range is checked before the cast, which
        // is undefined for numbers that don't fit; NaN fails the comparisons.
        if (std::abs(*value - whole) <= Tolerance && whole >= -2147483648.0 && whole <= 2147483647.0)
            return static_cast<int>(whole);
    }
    failToReadAs(L"an integer");
}

unsigned CValue::asUInt() const
{
    // Real numbers can't go through asInt(), which would refuse 3000000000 though it fits an
    // unsigned.
    if (const double* value = std::get_if<double>(&m_content)) {
        const double whole = std::round(*value);
        if (std::abs(*value - whole) <= Tolerance && whole >= 0.0 && whole <= 4294967295.0)
            return static_cast<unsigned>(whole);
        failToReadAs(L"an unsigned integer");
    }
    return static_cast<unsigned>(asInt());
}

double CValue::asDouble() const
{
    if (const double* value = std::get_if<double>(&m_content))
        return *value;
    if (const int* value = std::get_if<int>(&m_content))
        return *value;
    if (const unsigned* value = std::get_if<unsigned>(&m_content))
        return *value;
    failToReadAs(L"a real number");
}

bool CValue::asBool() const
{
    if (const bool* value = std::get_if<bool>(&m_content))
        return *value;
    failToReadAs(L"true or false");
}

const std::wstring& CValue::asString() const&
{
    // The reference points into the shared text and is good as long as some value still holds that
    // text.
    if (const auto* value = std::get_if<boost::intrusive_ptr<const Text>>(&m_content))
        return (*value)->text;
    failToReadAs(L"text");
}

bool operator==(const CValue& a, const CValue& b)
{
    // Settles equal integers, truth values, empty values and texts sharing one object. Equal
    // infinities need it too, as their difference below would be NaN.
    if (a.m_content == b.m_content)
        return true;
    const eValueType type = a.getTypeId();
    if (type != b.getTypeId())
        return false;
    // Such equality doesn't carry over: 0 equals 0.8e-6, and that equals 1.6e-6, but 0 doesn't
    // equal 1.6e-6.
    if (type == eValueType::Real)
        return std::abs(a.asDouble() - b.asDouble()) <= Tolerance;
    return type == eValueType::Text && a.asString() == b.asString();
}

void CValue::failToReadAs(const wchar_t* wanted) const
{
    const CLocale locale = CLocale::system();
    std::wstring held = L"nothing";
    // Each case reads the value as the type it holds, so these calls succeed and don't come back
    // here.
    switch (getTypeId()) {
    case eValueType::Empty:
        break;
    case eValueType::Integer:
        held = locale.format(asInt());
        break;
    case eValueType::Unsigned:
        held = locale.format(asUInt());
        break;
    case eValueType::Real:
        held = locale.format(asDouble(), FormatDoubleParam::stdCFormat);
        break;
    case eValueType::Boolean:
        held = locale.format(asBool());
        break;
    case eValueType::Text:
        held = L"\"" + asString() + L"\"";
        break;
    }
    AEC_THROW(InvalidArgException, L"An attribute should hold " + std::wstring(wanted) + L", but holds " + held);
}

} // namespace aec
