#pragma once

#include <cstdint>

namespace aec {

enum class eTableUnit : std::uint32_t
{
    Millimetre = 0,
    Centimetre = 1,
    Metre = 2,
    Inch = 3,
};

// The height of a row or the width of a column. What differs by less than a millionth of a millimetre is equal.
class TableLength
{
public:
    constexpr TableLength() = default;
    constexpr TableLength(double value, eTableUnit unit) { setValue(value, unit); }

    // An unknown unit changes nothing when it is set, and answers in millimetres.
    constexpr void setValue(double value, eTableUnit unit)
    {
        if (isKnown(unit))
            m_millimetres = value * factorOf(unit);
    }
    constexpr double getValue(eTableUnit unit = eTableUnit::Millimetre) const { return m_millimetres / factorOf(unit); }

    friend constexpr bool operator==(TableLength a, TableLength b) { return !(a < b) && !(b < a); }
    friend constexpr bool operator<(TableLength a, TableLength b) { return b.m_millimetres - a.m_millimetres >= 1e-6; }
    friend constexpr bool operator>(TableLength a, TableLength b) { return b < a; }
    friend constexpr bool operator<=(TableLength a, TableLength b) { return b.m_millimetres - a.m_millimetres >= 0; }
    friend constexpr bool operator>=(TableLength a, TableLength b) { return b <= a; }

private:
    static constexpr bool isKnown(eTableUnit unit) { return unit <= eTableUnit::Inch; }
    static constexpr double factorOf(eTableUnit unit)
    {
        constexpr double factors[] = {1, 10, 1000, 25.4};
        return isKnown(unit) ? factors[std::uint32_t(unit)] : 1;
    }

    double m_millimetres = 0;
};

} // namespace aec
