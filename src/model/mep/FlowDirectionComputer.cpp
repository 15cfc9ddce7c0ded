/*
 * Works out the flow direction at an object's ports in one of two ways. Where findDirections has a
 * table for the style of an air equipment, the direction is looked up by the object's system type
 * and the ports aren't asked. Other objects are answered by their connectors, in the order in
 * which the provider lists them.
 */
#include "model/mep/FlowDirectionComputer.h"

#include "base/Assertion.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IConnectorsProvider.h"
#include "model/mep/Equipment.h"
#include "model/mepstyles/AirEquipmentStyle.h"

namespace aec {

namespace {

// c_never borrows DeterminedByInstance as the mark for a system in which the object has no place.
// It must not get out as a result.
constexpr auto c_in = eFlowDirection::Sink, c_out = eFlowDirection::Source, c_both = eFlowDirection::SourceAndSink,
               c_never = eFlowDirection::DeterminedByInstance;

// The direction in a system of supply air, exhaust air, pressurisation, smoke extraction, process exhaust, other air.
using Directions = eFlowDirection[6];
constexpr Directions c_airTerminal = {c_in, c_out, c_in, c_out, c_out, c_both};
constexpr Directions c_ventCowlCap = {c_out, c_in, c_out, c_in, c_never, c_never};
constexpr Directions c_roofFan = {c_out, c_in, c_out, c_in, c_in, c_both};

// Null for a style whose ports say it themselves.
const Directions* findDirections(const CAirEquipmentStyle& style)
{
    const AirEquipmentParametrics& parametrics = style.getParametrics();
    const auto* fan = std::get_if<AirEquipmentFanParametrics>(&parametrics);
    switch (style.getCategory()) {
    case eAirEquipmentCategory::AirTerminal:
        return std::holds_alternative<AirEquipmentNonparametricAirTerminalParametrics>(parametrics) ? nullptr
                                                                                                    : &c_airTerminal;
    case eAirEquipmentCategory::VentCowlCap:
        return &c_ventCowlCap;
    case eAirEquipmentCategory::Fan:
        // A fan that isn't a roof fan gets no table, so its connectors decide.
        return fan && std::holds_alternative<RoofFanParametrics>(fan->kind) ? &c_roofFan : nullptr;
    default:
        return nullptr;
    }
}

} // namespace

std::vector<std::optional<eFlowDirection>>
CFlowDirectionComputer::computeFlowDirections(const IModelObject& object) const
{
    if (const auto* equipment = shapeCast<CAirEquipment>(&object)) {
        const CAirEquipmentStyle style = m_styles.getAirEquipmentStyle(equipment->getStyleId());
        if (const Directions* directions = findDirections(style)) {
            // The table gives a single direction, so the result matches the ports only for a style
            // with one.
            AEC_ASSERT(style.getConnectors().size() == 1);
            const auto type = static_cast<std::size_t>(equipment->getSystemType());
            const auto first = static_cast<std::size_t>(eSystemType::SupplyAir);
            // The lower bound is tested first because the subtraction is unsigned and would wrap.
            // The type right after SupplyAir gives index 1, which is c_out for an air terminal and
            // c_in for a cowl.
            if (type < first || type >= first + std::size(*directions) || (*directions)[type - first] == c_never)
                AEC_FAIL("Unexpected system type");
            return {(*directions)[type - first]};
        }
    }

    std::vector<std::optional<eFlowDirection>> result;
    for (const Connector& connector : m_connectors.getConnectors(object)) {
        const auto oFlowDirection =
            std::visit([](const auto& port) { return port.oFlowDirection; }, connector.portParameters);
        // A port that says nothing passes, since an empty optional differs from every value.
        AEC_ASSERT(oFlowDirection != eFlowDirection::DeterminedByInstance);
        result.push_back(oFlowDirection);
    }
    return result;
}

} // namespace aec
