/*
 * Chooses and fills the standard property set for an air terminal, a similar device or a fan, and
 * gives null for other objects. The class and style category of the object decide which set it
 * gets. The direction of the air comes from the connectors, from the system type, or from both,
 * and is then translated into the words of the set. Directions are seen from the object: a sink
 * takes air from the duct, a source gives air to it.
 */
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
    // An empty optional equals neither direction, so an unknown flow ends at null like one that
    // goes both ways.
    return direction == eFlowDirection::Sink ? in : direction == eFlowDirection::Source ? out : nullptr;
}

// An air terminal takes air from its duct to supply a room; a cowl takes it to let it out.
const wchar_t* getAirflowType(eAirEquipmentCategory category, const Directions& directions)
{
    constexpr const wchar_t *supply = L"SUPPLYAIR", *exhaust = L"EXHAUSTAIR", *unset = L"UNSET";
    // Must come first, as the code below reads the first and last direction.
    if (directions.empty())
        return unset;
    // With one connector the first and last are the same, so it decides alone. Two that differ,
    // such as a sink and a source, give OTHER. If they agree on no clear direction the result is
    // null, and the caller leaves the property out.
    if (category == eAirEquipmentCategory::Rangehood)
        return directions.front() == directions.back() ? nameFlow(directions.front(), supply, exhaust) : L"OTHER";

    const bool isTerminal = category == eAirEquipmentCategory::AirTerminal;
    // The same port means opposite things: a sink is SUPPLYAIR at a terminal, where the air goes
    // on into the room, but EXHAUSTAIR at the other devices, where it leaves the building.
    const wchar_t* flow =
        isTerminal ? nameFlow(directions.front(), supply, exhaust) : nameFlow(directions.front(), exhaust, supply);
    // With several connectors the first alone proves nothing, so the flow stays unset.
    return directions.size() == 1 && flow ? flow : unset;
}

// Where an object has no type of its own, such as imported equipment, the first of its systems tells.
eSystemType getSystemType(const MepExport& mep, const IModelObject& object)
{
    const auto* equipment = shapeCast<CAirEquipment>(&object);
    // OtherAir says too little to be an answer, so such equipment is treated like an object
    // without a type and its systems are asked.
    if (equipment && equipment->getSystemType() != eSystemType::OtherAir)
        return equipment->getSystemType();
    const std::vector<std::uint32_t> ids = mep.systemGetter.getSystemStyleIds(&object);
    return ids.empty() ? eSystemType::None
                       : mep.run.context.getProjectStyles().getMepSystemStyle(ids[0]).getSystemParameters().systemType;
}

// At a terminal that supplies a room, or takes its air. Nothing for a system that may do either.
std::optional<eFlowDirection> getFlowDirection(eSystemType type)
{
    switch (type) {
    case eSystemType::SupplyAir:
    case eSystemType::PressurisationAir:
        return eFlowDirection::Sink;
    case eSystemType::ExhaustAir:
    case eSystemType::SmokeExtraction:
        return eFlowDirection::Source;
    default:
        return std::nullopt;
    }
}

std::shared_ptr<IfcPropertySet> exportAirTerminal(const MepExport& mep, const CAirEquipment& terminal,
                                                  eAirEquipmentCategory category)
{
    // By default the connectors tell the direction. The system replaces it only for a terminal
    // with a single connector, and only if its type implies one; an exhaust system thus turns a
    // port that reads as a sink into EXHAUSTAIR.
    Directions directions = mep.ports.getFlowDirections(terminal, mep.run.connectors->getConnectors(terminal));
    // Cowls come out of files as air terminals, too: there the system tells more than the port.
    if (category == eAirEquipmentCategory::AirTerminal && directions.size() == 1)
        if (const auto known = getFlowDirection(getSystemType(mep, terminal)))
            directions = {known};
    ifc::CIfcPropertiesMaker properties(mep.run.context);
    if (const wchar_t* type = getAirflowType(category, directions))
        properties.addEnumeratedValue(L"AirflowType", type);
    properties.addEnumeratedValue(L"Location", L"OTHER");
    return properties.makePropertySet(L"Pset_FlowTerminalAirTerminal");
}

std::shared_ptr<IfcPropertySet> exportFan(const MepExport& mep, eSystemType systemType, const wchar_t* mounting)
{
    ifc::CIfcPropertiesMaker properties(mep.run.context);
    properties.addEnumeratedValue(L"DischargeType", L"DUCT");
    // The system's direction at a terminal is reused to tell supply from exhaust, so
    // SmokeExtraction gives EXHAUST. A system that implies neither, or no system at all, gives
    // OTHER.
    const wchar_t* application = nameFlow(getFlowDirection(systemType), L"SUPPLY", L"EXHAUST");
    properties.addEnumeratedValue(L"ApplicationOfFan", application ? application : L"OTHER");
    properties.addEnumeratedValue(mep::c_fanMounting, mounting);
    return properties.makePropertySet(mep::c_fanSet);
}

} // namespace

// The checks run from the most specific knowledge to the least: equipment by its category,
// accessories by their parameters, and meshes by class name. The result is null when none applies,
// so callers have to expect that.
std::shared_ptr<IfcPropertySet> exportAirPropertySet(const MepExport& mep, const IModelObject& object)
{
    const IAecStyleSource& styles = mep.run.context.getProjectStyles();
    if (const auto* equipment = shapeCast<CAirEquipment>(&object)) {
        const eAirEquipmentCategory category = styles.getAirEquipmentStyle(equipment->getStyleId()).getCategory();
        // Fans are taken out before the terminals, because the next test would let them through as
        // well.
        if (category == eAirEquipmentCategory::Fan)
            return exportFan(mep, getSystemType(mep, *equipment), L"OTHER");
        // These two categories have no set here and fall through to the checks below.
        if (category != eAirEquipmentCategory::Other && category != eAirEquipmentCategory::AirHandlingUnit)
            return exportAirTerminal(mep, *equipment, category);
    }
    if (const auto* accessory = shapeCast<CAirAccessory>(&object)) {
        const CAirAccessoryStyle style = styles.getAirAccessoryStyle(accessory->getStyleId());
        // Among accessories only in-line fans get a set; the variant's other alternatives are
        // passed over. Outlet parameters decide whether the fan counts as duct mounted or wall
        // mounted.
        if (const auto* fan = std::get_if<AirAccessoryInLineFanParametrics>(&style.getParametrics()))
            return exportFan(mep, getSystemType(mep, *accessory),
                             hasOutletParameters(*fan) ? mep::c_ductMounted : L"WALLMOUNTED");
    }
    // An imported fan of another mounting is equipment.
    if (const auto* mesh = shapeCast<drawing::CIfcMeshShape>(&object);
        mesh && mesh->getClassName() == L"IfcFlowMovingDevice" && mesh->getTypeGuid() == ShapeTypes::AirAccessory) {
        // Only the mounting is written for a mesh. The discharge type and the application, which
        // exportFan would add, are left unsaid.
        ifc::CIfcPropertiesMaker properties(mep.run.context);
        properties.addEnumeratedValue(mep::c_fanMounting, mep::c_ductMounted);
        return properties.makePropertySet(mep::c_fanSet);
    }
    return nullptr;
}

} // namespace aec
