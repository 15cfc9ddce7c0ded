/*
 * Decides what a style becomes in an IFC file, through tables that lead from its category or
 * template kind to a MepType. The tables are built at compile time from function pointers, and a
 * board has a maker for its product but none for a type. Each lookup may be preceded by a closer
 * look at the parameters of the style, and followed by a swap for a generic type. No entity exists
 * until the caller calls the pointers in the MepType it gets.
 */
#include "convert/export/mep/MepTypes.h"

#include "convert/export/ProjectExportContext.h"
#include "ifc2x3/IfcAirTerminalType.h"
#include "ifc2x3/IfcBoilerType.h"
#include "ifc2x3/IfcCoilType.h"
#include "ifc2x3/IfcDamperType.h"
#include "ifc2x3/IfcDistributionControlElement.h"
#include "ifc2x3/IfcDuctFittingType.h"
#include "ifc2x3/IfcDuctSilencerType.h"
#include "ifc2x3/IfcElectricApplianceType.h"
#include "ifc2x3/IfcElectricDistributionPoint.h"
#include "ifc2x3/IfcEnergyConversionDevice.h"
#include "ifc2x3/IfcFanType.h"
#include "ifc2x3/IfcFilterType.h"
#include "ifc2x3/IfcFlowFitting.h"
#include "ifc2x3/IfcFlowInstrumentType.h"
#include "ifc2x3/IfcFlowMeterType.h"
#include "ifc2x3/IfcFlowMovingDevice.h"
#include "ifc2x3/IfcFlowStorageDevice.h"
#include "ifc2x3/IfcFlowTerminal.h"
#include "ifc2x3/IfcFlowTreatmentDevice.h"
#include "ifc2x3/IfcJunctionBoxType.h"
#include "ifc2x3/IfcLightFixtureType.h"
#include "ifc2x3/IfcOutletType.h"
#include "ifc2x3/IfcPipeFittingType.h"
#include "ifc2x3/IfcPumpType.h"
#include "ifc2x3/IfcSanitaryTerminalType.h"
#include "ifc2x3/IfcSpaceHeaterType.h"
#include "ifc2x3/IfcSwitchingDeviceType.h"
#include "ifc2x3/IfcTankType.h"
#include "ifc2x3/IfcUnitaryEquipmentType.h"
#include "ifc2x3/IfcValveType.h"
#include "ifc2x3/IfcWasteTerminalType.h"
#include "model/mepstyles/AirAccessoryStyle.h"
#include "model/mepstyles/AirComponentStyle.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"
#include "model/mepstyles/TemplatedStyle.h"

#include <span>

namespace aec {

namespace {

// The name is unused, but MepType::makeOccurrence needs this signature. There is one instantiation
// for each class, so generalizeUnkept can compare pointers to tell which class a MepType makes.
template <class Occurrence>
std::shared_ptr<IfcDistributionElement> make(const std::wstring&)
{
    return std::make_shared<Occurrence>();
}

// The schema has a class of types for each class of occurrences, and derives the special types from it.
template <class Type>
constexpr auto getOccurrenceMaker()
{
    // The base of the type decides at compile time: IfcPumpType derives from
    // IfcFlowMovingDeviceType, so its occurrences are IfcFlowMovingDevice. A table row thus names
    // the type alone, and the two classes can't disagree.
    if constexpr (std::derived_from<Type, IfcFlowControllerType>)
        return make<IfcFlowController>;
    else if constexpr (std::derived_from<Type, IfcFlowFittingType>)
        return make<IfcFlowFitting>;
    else if constexpr (std::derived_from<Type, IfcFlowTerminalType>)
        return make<IfcFlowTerminal>;
    else if constexpr (std::derived_from<Type, IfcFlowMovingDeviceType>)
        return make<IfcFlowMovingDevice>;
    else if constexpr (std::derived_from<Type, IfcFlowStorageDeviceType>)
        return make<IfcFlowStorageDevice>;
    else if constexpr (std::derived_from<Type, IfcFlowTreatmentDeviceType>)
        return make<IfcFlowTreatmentDevice>;
    else if constexpr (std::derived_from<Type, IfcEnergyConversionDeviceType>)
        return make<IfcEnergyConversionDevice>;
    else {
        // A type from a branch of the schema that isn't handled above stops the build here,
        // instead of getting an occurrence of the wrong class.
        static_assert(std::derived_from<Type, IfcDistributionControlElementType>);
        return make<IfcDistributionControlElement>;
    }
}

// Takes the attribute apart from its entity, so that the enumeration can be deduced from it for
// every class of types. IFC wants an ElementType where the predefined type is USERDEFINED, and the
// style name fills it: a pump style named "P-20" gives USERDEFINED with the ElementType "P-20".
template <class Type, class Enumeration>
void setKind(Type& type, IfcPPOptional<Enumeration>& attribute, typename Enumeration::Value kind,
             const std::wstring& styleName)
{
    attribute = Enumeration(kind);
    if (kind == Enumeration::USERDEFINED)
        type.m_ElementType = styleName;
}

// The kind is a template argument and not a parameter, so that each pair of type and kind yields a
// plain function that fits MepType::makeType. The entity is only created here; exportType
// completes it and inserts it in the model.
template <class Type, auto kind>
std::shared_ptr<IfcDistributionElementType> makeType(CProjectExportContext& context, const std::wstring& styleName)
{
    auto type = context.makeOwnRoot<Type>();
    setKind(*type, type->m_PredefinedType, kind, styleName);
    return type;
}

// isGeneric stays false, which lets exportType add the property sets made from the parameters,
// unless the style is a templated one.
template <class Type, auto kind>
constexpr MepType as{makeType<Type, kind>, getOccurrenceMaker<Type>()};

// For kinds that files have no type for, and for styles that the host doesn't keep, which say nothing of what they are.
template <class Occurrence>
constexpr MepType generic{
    // This base class has no predefined type to set, so the style name goes unused. Nor does it
    // tell the class of the occurrences, which is why that must be given as the template argument.
    [](CProjectExportContext& context, const std::wstring&) -> std::shared_ptr<IfcDistributionElementType> {
        return context.makeOwnRoot<IfcDistributionElementType>();
    },
    make<Occurrence>, true};

// Both pointers are null, so CMepTypeExporter makes neither a product nor a type for it.
constexpr MepType none{};

// The key is a category of the style's own enumeration or, for templated styles, an index that
// findByKind turns into a Guid.
template <class Key>
struct Row
{
    Key key;
    MepType type;
};

// Searches by key, so the rows may stand in another order than the enumerators. A category without
// a row yields none and gets no product, so a new category needs a row to appear in the file.
template <class Key, std::size_t count>
MepType find(const Row<Key> (&types)[count], Key key)
{
    const auto row = std::ranges::find(types, key, &Row<Key>::key);
    return row != std::end(types) ? row->type : none;
}

// Makes the type of a style with id 1 generic, but only where the class of the occurrence stays
// the same. For equipment, called with IfcFlowController, a faucet with id 1 changes from
// IfcValveType to the generic type, while a pump with id 1 makes IfcFlowMovingDevice and keeps
// IfcPumpType. The null pointer of none never matches, so none stays none.
template <class Occurrence, class Style>
MepType generalizeUnkept(const Style& style, const MepType& type)
{
    return style.getId() == 1 && type.makeOccurrence == make<Occurrence> ? generic<Occurrence> : type;
}

using Valve = IfcValveTypeEnum;
using PipeFitting = IfcPipeFittingTypeEnum;
using DuctFitting = IfcDuctFittingTypeEnum;
using Sanitary = IfcSanitaryTerminalTypeEnum;
using AirTerminal = IfcAirTerminalTypeEnum;
using Outlet = IfcOutletTypeEnum;
using Switch = IfcSwitchingDeviceTypeEnum;

// Boards say themselves what they are for.
template <auto function>
constexpr MepType board{nullptr, [](const std::wstring& styleName) -> std::shared_ptr<IfcDistributionElement> {
                            // The function goes on the product itself, since a board has no type
                            // entity that could carry it.
                            auto point = std::make_shared<IfcElectricDistributionPoint>();
                            point->m_DistributionPointFunction = IfcElectricDistributionPointFunctionEnum(function);
                            // The enumeration can't say more than that the function is the user's
                            // own, so the style name is written as its description, much as
                            // setKind does with ElementType.
                            if (function == IfcElectricDistributionPointFunctionEnum::USERDEFINED)
                                point->m_UserDefinedFunction = styleName;
                            return point;
                        }};

using Function = IfcElectricDistributionPointFunctionEnum;

// Kinds without a row have no type of their own in files.
constexpr Row<std::size_t> c_lightFixtures[] = {
    {LightFixtureKind::Other, as<IfcLightFixtureType, IfcLightFixtureTypeEnum::NOTDEFINED>},
    {LightFixtureKind::PointSource, as<IfcLightFixtureType, IfcLightFixtureTypeEnum::POINTSOURCE>},
    {LightFixtureKind::DirectionSource, as<IfcLightFixtureType, IfcLightFixtureTypeEnum::DIRECTIONSOURCE>},
    {LightFixtureKind::UserDefined, as<IfcLightFixtureType, IfcLightFixtureTypeEnum::USERDEFINED>},
};

// The occurrences differ along with the types: outlets become IfcFlowTerminal, switching devices
// IfcFlowController and junction boxes IfcFlowFitting. A kind that isn't listed becomes a generic
// IfcFlowTerminal.
constexpr Row<std::size_t> c_wiringAccessories[] = {
    {WiringAccessoryKind::Outlet, as<IfcOutletType, Outlet::NOTDEFINED>},
    {WiringAccessoryKind::PowerOutlet, as<IfcOutletType, Outlet::POWEROUTLET>},
    {WiringAccessoryKind::AudiovisualOutlet, as<IfcOutletType, Outlet::AUDIOVISUALOUTLET>},
    {WiringAccessoryKind::CommunicationsOutlet, as<IfcOutletType, Outlet::COMMUNICATIONSOUTLET>},
    {WiringAccessoryKind::UserDefinedOutlet, as<IfcOutletType, Outlet::USERDEFINED>},
    {WiringAccessoryKind::SwitchingDevice, as<IfcSwitchingDeviceType, Switch::NOTDEFINED>},
    {WiringAccessoryKind::Contactor, as<IfcSwitchingDeviceType, Switch::CONTACTOR>},
    {WiringAccessoryKind::EmergencyStop, as<IfcSwitchingDeviceType, Switch::EMERGENCYSTOP>},
    {WiringAccessoryKind::Starter, as<IfcSwitchingDeviceType, Switch::STARTER>},
    {WiringAccessoryKind::SwitchDisconnector, as<IfcSwitchingDeviceType, Switch::SWITCHDISCONNECTOR>},
    {WiringAccessoryKind::ToggleSwitch, as<IfcSwitchingDeviceType, Switch::TOGGLESWITCH>},
    {WiringAccessoryKind::UserDefinedSwitchingDevice, as<IfcSwitchingDeviceType, Switch::USERDEFINED>},
    {WiringAccessoryKind::JunctionBox, as<IfcJunctionBoxType, IfcJunctionBoxTypeEnum::NOTDEFINED>},
    {WiringAccessoryKind::UserDefinedJunctionBox, as<IfcJunctionBoxType, IfcJunctionBoxTypeEnum::USERDEFINED>},
};

// A kind that isn't listed is handled like Other: its product is still an
// IfcElectricDistributionPoint, with the function NOTDEFINED.
constexpr Row<std::size_t> c_distributionBoards[] = {
    {DistributionBoardKind::Other, board<Function::NOTDEFINED>},
    {DistributionBoardKind::AlarmPanel, board<Function::ALARMPANEL>},
    {DistributionBoardKind::ConsumerUnit, board<Function::CONSUMERUNIT>},
    {DistributionBoardKind::ControlPanel, board<Function::CONTROLPANEL>},
    {DistributionBoardKind::DistributionBoard, board<Function::DISTRIBUTIONBOARD>},
    {DistributionBoardKind::GasDetectorPanel, board<Function::GASDETECTORPANEL>},
    {DistributionBoardKind::IndicatorPanel, board<Function::INDICATORPANEL>},
    {DistributionBoardKind::MimicPanel, board<Function::MIMICPANEL>},
    {DistributionBoardKind::MotorControlCentre, board<Function::MOTORCONTROLCENTRE>},
    {DistributionBoardKind::Switchboard, board<Function::SWITCHBOARD>},
    {DistributionBoardKind::UserDefined, board<Function::USERDEFINED>},
};

// Works like find, but each key goes through getKind before it is compared, and the caller chooses
// the result of a miss. The span lets tables of different lengths share the function, here of 4,
// 14 and 11 rows.
MepType findByKind(std::span<const Row<std::size_t>> types, const Guid& kind, const Guid& (*getKind)(std::size_t),
                   const MepType& otherwise)
{
    const auto row = std::ranges::find_if(types, [&](const auto& candidate) { return getKind(candidate.key) == kind; });
    return row != types.end() ? row->type : otherwise;
}

} // namespace

// Goes by the category alone. generalizeUnkept isn't applied, so a valve style with id 1 keeps its
// kind.
MepType getMepType(const CPipeAccessoryStyle& style)
{
    using Category = CPipeAccessoryStyle::Category;
    // Several categories share a kind: ball, bypass, butterfly and globe valves are all ISOLATING.
    // The products differ by type: valves and meters give IfcFlowController, a strainer
    // IfcFlowTreatmentDevice, a manometer or thermometer IfcDistributionControlElement.
    static constexpr Row<Category> types[] = {
        {Category::Other, as<IfcValveType, Valve::NOTDEFINED>},
        {Category::Valve, as<IfcValveType, Valve::ISOLATING>},
        {Category::BallValve, as<IfcValveType, Valve::ISOLATING>},
        {Category::CheckValve, as<IfcValveType, Valve::CHECK>},
        {Category::Strainer, as<IfcFilterType, IfcFilterTypeEnum::STRAINER>},
        {Category::WaterMeter, as<IfcFlowMeterType, IfcFlowMeterTypeEnum::WATERMETER>},
        {Category::BalancingValve, as<IfcValveType, Valve::REGULATING>},
        {Category::ControlValve, as<IfcValveType, Valve::REGULATING>},
        {Category::PressureReliefValve, as<IfcValveType, Valve::PRESSURERELIEF>},
        {Category::PressureReducingValve, as<IfcValveType, Valve::PRESSUREREDUCING>},
        {Category::HeatMeter, as<IfcFlowMeterType, IfcFlowMeterTypeEnum::ENERGYMETER>},
        {Category::AirReleaseValve, as<IfcValveType, Valve::AIRRELEASE>},
        {Category::SystemFillingValve, as<IfcValveType, Valve::REGULATING>},
        {Category::Manometer, as<IfcFlowInstrumentType, IfcFlowInstrumentTypeEnum::PRESSUREGAUGE>},
        {Category::BypassValve, as<IfcValveType, Valve::ISOLATING>},
        {Category::ButterflyValve, as<IfcValveType, Valve::ISOLATING>},
        {Category::Thermometer, as<IfcFlowInstrumentType, IfcFlowInstrumentTypeEnum::THERMOMETER>},
        {Category::GlobeValve, as<IfcValveType, Valve::ISOLATING>},
    };
    return find(types, style.getCategory());
}

MepType getMepType(const CPipeComponentStyle& style)
{
    using Category = CPipeComponentStyle::Category;
    // A cleanout is USERDEFINED, so its type gets the style name as ElementType. A tee and a cross
    // can't be told apart by their kind, as both are JUNCTION; the same goes for a coupling and a
    // crossing, both CONNECTOR.
    static constexpr Row<Category> types[] = {
        {Category::Other, as<IfcPipeFittingType, PipeFitting::NOTDEFINED>},
        {Category::Bend, as<IfcPipeFittingType, PipeFitting::BEND>},
        {Category::Tee, as<IfcPipeFittingType, PipeFitting::JUNCTION>},
        {Category::Reducer, as<IfcPipeFittingType, PipeFitting::TRANSITION>},
        {Category::Coupling, as<IfcPipeFittingType, PipeFitting::CONNECTOR>},
        {Category::Crossing, as<IfcPipeFittingType, PipeFitting::CONNECTOR>},
        {Category::Cap, as<IfcPipeFittingType, PipeFitting::OBSTRUCTION>},
        {Category::Cross, as<IfcPipeFittingType, PipeFitting::JUNCTION>},
        {Category::Cleanout, as<IfcPipeFittingType, PipeFitting::USERDEFINED>},
    };
    // Every row makes IfcFlowFitting, so with id 1 each listed category turns generic.
    return generalizeUnkept<IfcFlowFitting>(style, find(types, style.getCategory()));
}

// The kind follows from which record of parameters the style holds. Two cases come before the
// table because the record type alone doesn't settle them: heaters depend on their heating,
// silencers on the shape of a connector. Both return without generalizeUnkept, which would change
// nothing: coils make IfcEnergyConversionDevice and silencers IfcFlowTreatmentDevice, not
// IfcFlowController.
MepType getMepType(const CAirAccessoryStyle& style)
{
    // Heating kind 1 gives the electric coil. A heater with another value goes on to the table and
    // gets the water coil.
    if (const auto* heater = std::get_if<AirAccessoryDuctHeaterParametrics>(&style.getParametrics());
        heater && heater->heatingKind == 1)
        return as<IfcCoilType, IfcCoilTypeEnum::ELECTRICHEATINGCOIL>;

    // The test for connectors must precede the access to the first one, which alone decides: a
    // silencer with a rectangular first port and a round second one is RECTANGULAR. Without
    // connectors, or if the first isn't an air port, the table makes it ROUND.
    if (std::holds_alternative<AirAccessorySilencerParametrics>(style.getParametrics()) &&
        !style.getConnectors().empty()) {
        const auto* port = std::get_if<AirPortParameters>(&style.getConnectors()[0].portParameters);
        if (port && isRectSides(port->channelGeometry))
            return as<IfcDuctSilencerType, IfcDuctSilencerTypeEnum::RECTANGULAR>;
    }

    // The records of parameters are numbered as the categories.
    using Category = CAirAccessoryStyle::Category;
    // Other is generic from the start, so its result is the same with id 1 as with any other id.
    static constexpr Row<Category> types[] = {
        {Category::Other, generic<IfcFlowController>},
        {Category::Filter, as<IfcFilterType, IfcFilterTypeEnum::AIRPARTICLEFILTER>},
        {Category::ControlDamper, as<IfcDamperType, IfcDamperTypeEnum::CONTROLDAMPER>},
        {Category::Silencer, as<IfcDuctSilencerType, IfcDuctSilencerTypeEnum::ROUND>},
        {Category::NonReturnDamper, as<IfcDamperType, IfcDamperTypeEnum::BACKDRAFTDAMPER>},
        {Category::FireDamper, as<IfcDamperType, IfcDamperTypeEnum::FIREDAMPER>},
        {Category::SmokeDamper, as<IfcDamperType, IfcDamperTypeEnum::SMOKEDAMPER>},
        {Category::InLineFan, as<IfcFanType, IfcFanTypeEnum::USERDEFINED>},
        {Category::DuctHeater, as<IfcCoilType, IfcCoilTypeEnum::WATERHEATINGCOIL>},
        {Category::DuctCooler, as<IfcCoilType, IfcCoilTypeEnum::DXCOOLINGCOIL>},
    };
    // The index of the record is cast to a category, so the order of the alternatives in the
    // variant must match the values of the enumeration; moving one would give its styles another
    // kind. With id 1 the dampers turn generic, while filters, silencers, fans and coils keep
    // their kinds, because they don't make IfcFlowController.
    return generalizeUnkept<IfcFlowController>(style, find(types, Category(style.getParametrics().index())));
}

MepType getMepType(const CAirComponentStyle& style)
{
    using Category = CAirComponentStyle::Category;
    // As with pipes, a tee and a cross are both JUNCTION. A coupling and an adapter are both
    // CONNECTOR.
    static constexpr Row<Category> types[] = {
        {Category::Other, as<IfcDuctFittingType, DuctFitting::NOTDEFINED>},
        {Category::Cap, as<IfcDuctFittingType, DuctFitting::OBSTRUCTION>},
        {Category::Transition, as<IfcDuctFittingType, DuctFitting::TRANSITION>},
        {Category::Bend, as<IfcDuctFittingType, DuctFitting::BEND>},
        {Category::Tee, as<IfcDuctFittingType, DuctFitting::JUNCTION>},
        {Category::Coupling, as<IfcDuctFittingType, DuctFitting::CONNECTOR>},
        {Category::Cross, as<IfcDuctFittingType, DuctFitting::JUNCTION>},
        {Category::Adapter, as<IfcDuctFittingType, DuctFitting::CONNECTOR>},
    };
    // All rows make IfcFlowFitting, so a listed category doesn't survive id 1 here either.
    return generalizeUnkept<IfcFlowFitting>(style, find(types, style.getCategory()));
}

MepType getMepType(const CMepEquipment2Style& style)
{
    using Category = CMepEquipment2Style::Category;
    // The rows lead to very different products: a manifold is an IfcFlowFitting, a washing machine
    // an IfcFlowTerminal, an expansion vessel an IfcFlowStorageDevice. Pumps and radiators are
    // USERDEFINED and so carry the style name as ElementType.
    static constexpr Row<Category> types[] = {
        {Category::Other, as<IfcValveType, Valve::NOTDEFINED>},
        {Category::Faucet, as<IfcValveType, Valve::FAUCET>},
        {Category::Manifold, as<IfcPipeFittingType, PipeFitting::JUNCTION>},
        {Category::Pump, as<IfcPumpType, IfcPumpTypeEnum::USERDEFINED>},
        {Category::WashingMachine, as<IfcElectricApplianceType, IfcElectricApplianceTypeEnum::WASHINGMACHINE>},
        {Category::Radiator, as<IfcSpaceHeaterType, IfcSpaceHeaterTypeEnum::USERDEFINED>},
        {Category::TowelRadiator, as<IfcSpaceHeaterType, IfcSpaceHeaterTypeEnum::TUBULARRADIATOR>},
        {Category::ExpansionVessel, as<IfcTankType, IfcTankTypeEnum::EXPANSION>},
        {Category::PlateHeatExchanger, as<IfcBoilerType, IfcBoilerTypeEnum::WATER>},
        {Category::Boiler, as<IfcBoilerType, IfcBoilerTypeEnum::WATER>},
    };
    // Only Other and Faucet make IfcFlowController, so these two alone turn generic with id 1.
    return generalizeUnkept<IfcFlowController>(style, find(types, style.getCategory()));
}

MepType getMepType(const CAirEquipmentStyle& style)
{
    using Category = CAirEquipmentStyle::Category;
    // Terminals, cowls and range hoods share one type and the kind USERDEFINED, so in the file
    // only the style name in ElementType tells them apart.
    static constexpr Row<Category> types[] = {
        {Category::Other, as<IfcAirTerminalType, AirTerminal::NOTDEFINED>},
        {Category::AirTerminal, as<IfcAirTerminalType, AirTerminal::USERDEFINED>},
        {Category::VentCowlCap, as<IfcAirTerminalType, AirTerminal::USERDEFINED>},
        {Category::Rangehood, as<IfcAirTerminalType, AirTerminal::USERDEFINED>},
        {Category::AirHandlingUnit, as<IfcUnitaryEquipmentType, IfcUnitaryEquipmentTypeEnum::AIRHANDLER>},
        {Category::Fan, as<IfcFanType, IfcFanTypeEnum::USERDEFINED>},
        {Category::AntiDowndraftCowl, as<IfcAirTerminalType, AirTerminal::USERDEFINED>},
    };
    // With id 1 the rows of IfcAirTerminalType turn generic. An air handling unit makes
    // IfcEnergyConversionDevice and a fan IfcFlowMovingDevice, so both keep their types.
    return generalizeUnkept<IfcFlowTerminal>(style, find(types, style.getCategory()));
}

MepType getMepType(const CPlumbingFixtureStyle& style)
{
    using Category = CPlumbingFixtureStyle::Category;
    // Drains have a type class of their own, but it derives from IfcFlowTerminalType like that of
    // the other fixtures, so every row makes IfcFlowTerminal.
    static constexpr Row<Category> types[] = {
        {Category::Other, as<IfcSanitaryTerminalType, Sanitary::NOTDEFINED>},
        {Category::ToiletPan, as<IfcSanitaryTerminalType, Sanitary::TOILETPAN>},
        {Category::WashBasin, as<IfcSanitaryTerminalType, Sanitary::WASHHANDBASIN>},
        {Category::Bath, as<IfcSanitaryTerminalType, Sanitary::BATH>},
        {Category::Sink, as<IfcSanitaryTerminalType, Sanitary::SINK>},
        {Category::Shower, as<IfcSanitaryTerminalType, Sanitary::SHOWER>},
        {Category::FloorDrain, as<IfcWasteTerminalType, IfcWasteTerminalTypeEnum::FLOORTRAP>},
        {Category::RoofDrain, as<IfcWasteTerminalType, IfcWasteTerminalTypeEnum::ROOFDRAIN>},
        {Category::Bidet, as<IfcSanitaryTerminalType, Sanitary::BIDET>},
        {Category::Urinal, as<IfcSanitaryTerminalType, Sanitary::URINAL>},
    };
    // The kind is kept for id 1 as well, since the result doesn't pass through generalizeUnkept.
    return find(types, style.getCategory());
}

// A templated style has no category to look up. Its kind is a Guid found through the templates,
// and the style type tells which table that Guid belongs to.
MepType getMepType(eStyleType type, const CTemplatedStyle& style, const IStyleTemplateSource& templates)
{
    const Guid kind = getTemplateKindId(templates, type, style);
    switch (type) {
    case eStyleType::eLightFixtureStyle:
        return findByKind(c_lightFixtures, kind, getLightFixtureKindId, generic<IfcFlowTerminal>);
    case eStyleType::eWiringAccessoryStyle:
        return findByKind(c_wiringAccessories, kind, getWiringAccessoryKindId, generic<IfcFlowTerminal>);
    case eStyleType::eDistributionBoardStyle:
        // The fallback is a board and not a generic type, so that a board of an unlisted kind
        // still gets no type entity.
        return findByKind(c_distributionBoards, kind, getDistributionBoardKindId, board<Function::NOTDEFINED>);
    default:
        // Style types without a table here get neither a product nor a type.
        return none;
    }
}

} // namespace aec
