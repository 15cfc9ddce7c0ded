#include "convert/export/mep/AirPropertySets.h"

#include "convert/core/MepPropertyNames.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/mep/MepExport.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IConnectorsProvider.h"
#include "ifc2x3/IfcPropertySet.h"
#include "model/elements/IfcMeshShape.h"
#include "model/mep/Equipment.h"
#include "model/mep/FlowDirectionComputer.h"
#include "model/mep/MepSystemStyleDescription.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mepstyles/AirAccessoryStyle.h"
#include "model/mepstyles/AirEquipmentStyle.h"

namespace aec {

namespace {

using Directions = std::vector<std::optional<eFlowDirection>>;

// Null for air that flows neither in nor out, or both ways.
const wchar_t* nameFlow(std::optional<eFlowDirection> direction, const wchar_t* in, const wchar_t* out)
{
    return direction == eFlowDirection::Sink ? in : direction == eFlowDirection::Source ? out : nullptr;
}

// An air terminal takes air from its duct to supply a room; a cowl takes it to let it out.
const wchar_t* getAirflowType(eAirEquipmentCategory category, const Directions& directions)
{
    constexpr const wchar_t *supply = L"SUPPLYAIR", *exhaust = L"EXHAUSTAIR", *unset = L"UNSET";
    if (directions.empty())
        return unset;
    if (category == eAirEquipmentCategory::Rangehood)
        return directions.front() == directions.back() ? nameFlow(directions.front(), supply, exhaust) : L"OTHER";

    const bool isTerminal = category == eAirEquipmentCategory::AirTerminal;
    const wchar_t* flow =
        isTerminal ? nameFlow(directions.front(), supply, exhaust) : nameFlow(directions.front(), exhaust, supply);
    return directions.size() == 1 && flow ? flow : unset;
}

std::shared_ptr<IfcPropertySet> exportAirTerminal(const MepExport& mep, const CAirEquipment& terminal,
                                                  eAirEquipmentCategory category)
{
    const Directions directions = mep.ports.getFlowDirections(terminal, mep.run.connectors->getConnectors(terminal));
    ifc::CIfcPropertiesMaker properties(mep.run.context);
    if (const wchar_t* type = getAirflowType(category, directions))
        properties.addEnumeratedValue(L"AirflowType", type);
    properties.addEnumeratedValue(L"Location", L"OTHER");
    return properties.makePropertySet(L"Pset_FlowTerminalAirTerminal");
}

const wchar_t* getApplicationOfFan(eSystemType type)
{
    switch (type) {
    case eSystemType::SupplyAir:
    case eSystemType::PressurisationAir:
        return L"SUPPLY";
    case eSystemType::ExhaustAir:
    case eSystemType::SmokeExtraction:
        return L"EXHAUST";
    default: // a fan on no route, too
        return L"OTHER";
    }
}

std::shared_ptr<IfcPropertySet> exportFan(const MepExport& mep, eSystemType systemType, const wchar_t* mounting)
{
    ifc::CIfcPropertiesMaker properties(mep.run.context);
    properties.addEnumeratedValue(L"DischargeType", L"DUCT");
    properties.addEnumeratedValue(L"ApplicationOfFan", getApplicationOfFan(systemType));
    properties.addEnumeratedValue(mep::c_fanMounting, mounting);
    return properties.makePropertySet(mep::c_fanSet);
}

} // namespace

std::shared_ptr<IfcPropertySet> exportAirPropertySet(const MepExport& mep, const IModelObject& object)
{
    const IAecStyleSource& styles = mep.run.context.getProjectStyles();
    if (const auto* equipment = shapeCast<CAirEquipment>(&object)) {
        const eAirEquipmentCategory category = styles.getAirEquipmentStyle(equipment->getStyleId()).getCategory();
        if (category == eAirEquipmentCategory::Fan)
            return exportFan(mep, equipment->getSystemType(), L"OTHER");
        if (category != eAirEquipmentCategory::Other && category != eAirEquipmentCategory::AirHandlingUnit)
            return exportAirTerminal(mep, *equipment, category);
    }
    if (const auto* accessory = shapeCast<CAirAccessory>(&object)) {
        const CAirAccessoryStyle style = styles.getAirAccessoryStyle(accessory->getStyleId());
        if (const auto* fan = std::get_if<AirAccessoryInLineFanParametrics>(&style.getParametrics())) {
            const std::vector<std::uint32_t> systems = mep.systemGetter.getSystemStyleIds(accessory);
            const eSystemType type = systems.empty()
                                         ? eSystemType::None
                                         : styles.getMepSystemStyle(systems[0]).getSystemParameters().systemType;
            return exportFan(mep, type, hasOutletParameters(*fan) ? mep::c_ductMounted : L"WALLMOUNTED");
        }
    }
    // An imported fan of another mounting is equipment.
    if (const auto* mesh = shapeCast<drawing::CIfcMeshShape>(&object);
        mesh && mesh->getClassName() == L"IfcFlowMovingDevice" && mesh->getTypeGuid() == ShapeTypes::AirAccessory) {
        ifc::CIfcPropertiesMaker properties(mep.run.context);
        properties.addEnumeratedValue(mep::c_fanMounting, mep::c_ductMounted);
        return properties.makePropertySet(mep::c_fanSet);
    }
    return nullptr;
}

} // namespace aec
