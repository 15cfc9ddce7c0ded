/*
 * Sets what a new style of each air equipment category starts with, and answers two questions that
 * depend on the category: which systems an object may take and in which plane its outline lies.
 * Both answers first ask isParametric(), because a stored body makes the category irrelevant to
 * them.
 */
#include "model/mepstyles/AirEquipmentStyle.h"

#include "model/mepstyles/ComponentStyleImpl.h"

namespace aec {

static std::span<const StyleCategory<AirEquipmentParametrics>> getStyleCategories(eAirEquipmentCategory)
{
    using enum eSystemType;
    using Ports = std::vector<PortParameters>;
    const auto round = [](double diameter, eFlowDirection direction) {
        return AirPortParameters(eAirConnectorType::SlipOn, diameter, direction, None);
    };
    static const std::vector<eSystemType> allDucts = getSystemTypesOfGroup(eSystemTypeGroup::Ducts);
    static const AirPortParameters round100 = round(100, eFlowDirection::DeterminedByInstance),
                                   round160 = round(160, eFlowDirection::Sink);

    // A row doesn't name its category. The rows stand in the order of the enumeration, Other = 0
    // to AntiDowndraftCowl = 6, and a new category needs its row at the matching place.
    static const StyleCategory<AirEquipmentParametrics> categories[] = {
        {773, AirEquipmentOtherParametrics(), KeepConnectors, {}},
        {774, AirEquipmentAirTerminalParametrics(), Ports{round100}, allDucts},
        {775,
         AirEquipmentVentCowlCapParametrics(),
         Ports{round100},
         {SupplyAir, ExhaustAir, PressurisationAir, SmokeExtraction}},
        {776, AirEquipmentRangehoodParametrics(), Ports(), {}},
        {777, AirEquipmentAirHandlingUnitParametrics(), Ports(), {}},
        {778, AirEquipmentFanParametrics(), Ports(), allDucts},
        {779, AirEquipmentAntiDowndraftCowlParametrics(), Ports{round160}, {ExhaustAir, SmokeExtraction}},
    };
    // The array is static, so the span outlives the call.
    return categories;
}

template class CComponentStyle<eAirEquipmentCategory, AirEquipmentParametrics>;

std::vector<eSystemType> CAirEquipmentStyle::getAllowedSystemTypes() const
{
    return isParametric() ? getCategoryRow(getCategory()).systemTypes : std::vector{eSystemType::OtherAir};
}

MbPlacement3D CAirEquipmentStyle::getBasePlacement() const
{
    const MbVector3D X = MbVector3D::xAxis, Y = MbVector3D::yAxis, Z = MbVector3D::zAxis;
    if (!isParametric())
        return MbPlacement3D::global;

    switch (getCategory()) {
    case Category::Other:
    case Category::AirTerminal:
        return MbPlacement3D::global;
    case Category::VentCowlCap:
    case Category::AntiDowndraftCowl:
        return {MbCartPoint3D(), -Y};
    case Category::Rangehood: // its top
        // The first connector gives only the height; x and y stay 0.
        return getConnectors().empty() ? MbPlacement3D::global
                                       : MbPlacement3D({0, 0, getConnectors()[0].placement.GetOrigin().z});
    case Category::AirHandlingUnit:
        // The normal is Y x Z = X, so the outline shows length and height.
        return {Y, Z, MbCartPoint3D()};
    case Category::Fan:
        return {X, Z, MbCartPoint3D()};
    }
    AEC_FAIL("Invalid category");
}

} // namespace aec
