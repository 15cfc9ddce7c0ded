/*
 * Numbers the categories of duct accessories and ties them to their parameters in a style class
 * that hands its style type and category to the shared base.
 */
#pragma once

#include "model/mepstyles/AirAccessoryParametrics.h"
#include "model/mepstyles/ComponentStyle.h"

namespace aec {

// The numbers equal the indices of the alternatives in AirAccessoryParametrics.
enum class eAirAccessoryCategory : std::uint32_t
{
    Other = 0,
    Filter = 1,
    ControlDamper = 2,
    Silencer = 3,
    NonReturnDamper = 4,
    FireDamper = 5,
    SmokeDamper = 6,
    InLineFan = 7,
    DuctHeater = 8,
    DuctCooler = 9
};

extern template class CComponentStyle<eAirAccessoryCategory, AirAccessoryParametrics>;
extern template class CRouteComponentStyle<eAirAccessoryCategory, AirAccessoryParametrics>;

class CAirAccessoryStyle : public CRouteComponentStyle<eAirAccessoryCategory, AirAccessoryParametrics>
{
public:
    explicit CAirAccessoryStyle(Category category = Category::Other)
        : CRouteComponentStyle(eStyleType::eAirAccessoryStyle, category)
    {}
};

} // namespace aec
