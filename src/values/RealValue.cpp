/*
 * Implements the typed values by handing text work to CLocale and comparison and type lookup to a
 * temporary CValue, so both kinds of value follow the same rules.
 */
#include "values/RealValue.h"

#include "values/Value.h"

namespace aec {

template <class T>
std::unique_ptr<IRealValue> CRealValue<T>::clone() const
{
    return std::make_unique<CRealValue>(*this);
}

template <class T>
bool CRealValue<T>::isEqual(const IRealValue& other) const
{
    return CValue(*this) == CValue(other);
}

template <class T>
bool CRealValue<T>::parse(const std::wstring& text)
{
    if constexpr (std::is_same_v<T, std::wstring>) {
        // Text is taken as it is, blanks included, and can't fail.
        m_value = text;
        return true;
    } else {
        return CLocale::system().parse(text, m_value);
    }
}

template <class T>
std::wstring CRealValue<T>::format() const
{
    if constexpr (std::is_same_v<T, std::wstring>)
        return m_value;
    else
        return CLocale::system().format(m_value);
}

template <class T>
std::wstring CRealValue<T>::formatInvariant() const
{
    // The default notation would lose digits: 0.1234567 would be stored as 0.123457.
    if constexpr (std::is_same_v<T, double>)
        return CLocale::invariant().format(m_value, FormatDoubleParam::stdCFormat);
    else
        return format();
}

template <class T>
bool CRealValue<T>::parseInvariant(const std::wstring& text)
{
    // One reader serves both forms, since it also takes the exponents that stdCFormat may write.
    return parse(text);
}

template <class T>
eValueType CRealValue<T>::getTypeId() const
{
    return CValue(*this).getTypeId();
}

// This list must match the extern declarations in the header; a further type also needs a place in
// CValue's constructor and variant.
template class CRealValue<int>;
template class CRealValue<unsigned>;
template class CRealValue<double>;
template class CRealValue<bool>;
template class CRealValue<std::wstring>;

} // namespace aec
