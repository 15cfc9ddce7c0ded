/*
 * Declares the pipe accessory style, which ties a category to the parameters of its kind through
 * the route component template.
 */
#pragma once

#include "model/mepstyles/ComponentStyle.h"
#include "model/mepstyles/PipeAccessoryParametrics.h"

namespace aec {

// These numbers aren't the indices of the variant: Manometer is 13 here and 14 there, so neither
// can stand in for the other.
enum class ePipeAccessoryCategory : std::uint32_t
{
    Other = 0,
    Valve = 1,
    BallValve = 2,
    CheckValve = 3,
    Strainer = 4,
    WaterMeter = 5,
    BalancingValve = 6,
    ControlValve = 7,
    PressureReliefValve = 8,
    PressureReducingValve = 9,
    HeatMeter = 10,
    AirReleaseValve = 11,
    SystemFillingValve = 12,
    Manometer = 13,
    BypassValve = 14,
    ButterflyValve = 15,
    Thermometer = 16,
    GlobeValve = 17
};

// Keeps including files from generating the members again; PipeAccessoryStyle.cpp does it once.
extern template class CComponentStyle<ePipeAccessoryCategory, PipeAccessoryParametrics>;
extern template class CRouteComponentStyle<ePipeAccessoryCategory, PipeAccessoryParametrics>;

class CPipeAccessoryStyle : public CRouteComponentStyle<ePipeAccessoryCategory, PipeAccessoryParametrics>
{
public:
    explicit CPipeAccessoryStyle(Category category = Category::Other)
        : CRouteComponentStyle(eStyleType::ePipeAccessoryStyle, category)
    {}
};

} // namespace aec
