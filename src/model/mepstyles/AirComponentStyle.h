/*
 * Numbers the categories of duct fittings and ties them to their parameters in a style class built
 * on the shared route component base.
 */
#pragma once

#include "model/mepstyles/AirComponentParametrics.h"
#include "model/mepstyles/ComponentStyle.h"

namespace aec {

// The numbers equal the indices of the alternatives in AirComponentParametrics, so a new fitting
// needs the same place in both.
enum class eAirComponentCategory : std::uint32_t
{
    Other = 0,
    Cap = 1,
    Transition = 2,
    Bend = 3,
    Tee = 4,
    Coupling = 5,
    Cross = 6,
    Adapter = 7
};

extern template class CComponentStyle<eAirComponentCategory, AirComponentParametrics>;
extern template class CRouteComponentStyle<eAirComponentCategory, AirComponentParametrics>;

class CAirComponentStyle : public CRouteComponentStyle<eAirComponentCategory, AirComponentParametrics>
{
public:
    explicit CAirComponentStyle(Category category = Category::Other)
        : CRouteComponentStyle(eStyleType::eAirComponentStyle, category)
    {}
};

} // namespace aec
