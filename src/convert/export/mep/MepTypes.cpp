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

template <class Occurrence>
std::shared_ptr<IfcDistributionElement> make(const std::wstring&)
{
    return std::make_shared<Occurrence>();
}

// The schema has a class of types for each class of occurrences, and derives the special types from it.
template <class Type>
constexpr auto getOccurrenceMaker()
{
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
        static_assert(std::derived_from<Type, IfcDistributionControlElementType>);
        return make<IfcDistributionControlElement>;
    }
}

template <class Type, class Enumeration>
void setKind(Type& type, IfcPPOptional<Enumeration>& attribute, typename Enumeration::Value kind,
             const std::wstring& styleName)
{
    attribute = Enumeration(kind);
    if (kind == Enumeration::USERDEFINED)
        type.m_ElementType = styleName;
}

template <class Type, auto kind>
std::shared_ptr<IfcDistributionElementType> makeType(CProjectExportContext& context, const std::wstring& styleName)
{
    auto type = context.makeOwnRoot<Type>();
    setKind(*type, type->m_PredefinedType, kind, styleName);
    return type;
}

template <class Type, auto kind>
constexpr MepType as{makeType<Type, kind>, getOccurrenceMaker<Type>()};

// For kinds that files have no type for, and for styles that the host doesn't keep, which say nothing of what they are.
template <class Occurrence>
constexpr MepType generic{
    [](CProjectExportContext& context, const std::wstring&) -> std::shared_ptr<IfcDistributionElementType> {
        return context.makeOwnRoot<IfcDistributionElementType>();
    },
    make<Occurrence>, true};

constexpr MepType none{};

MepType find(std::span<const MepType> types, std::size_t index)
{
    return index < types.size() ? types[index] : none;
}

template <class Style>
MepType findByCategory(std::span<const MepType> types, const Style& style)
{
    return find(types, static_cast<std::size_t>(style.getCategory()));
}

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

constexpr MepType c_pipeAccessories[] = {
    as<IfcValveType, Valve::NOTDEFINED>,                                 // Other
    as<IfcValveType, Valve::ISOLATING>,                                  // Valve
    as<IfcValveType, Valve::ISOLATING>,                                  // BallValve
    as<IfcValveType, Valve::CHECK>,                                      // CheckValve
    as<IfcFilterType, IfcFilterTypeEnum::STRAINER>,                      // Strainer
    as<IfcFlowMeterType, IfcFlowMeterTypeEnum::WATERMETER>,              // WaterMeter
    as<IfcValveType, Valve::REGULATING>,                                 // BalancingValve
    as<IfcValveType, Valve::REGULATING>,                                 // ControlValve
    as<IfcValveType, Valve::PRESSURERELIEF>,                             // PressureReliefValve
    as<IfcValveType, Valve::PRESSUREREDUCING>,                           // PressureReducingValve
    as<IfcFlowMeterType, IfcFlowMeterTypeEnum::ENERGYMETER>,             // HeatMeter
    as<IfcValveType, Valve::AIRRELEASE>,                                 // AirReleaseValve
    as<IfcValveType, Valve::REGULATING>,                                 // SystemFillingValve
    as<IfcFlowInstrumentType, IfcFlowInstrumentTypeEnum::PRESSUREGAUGE>, // Manometer
    as<IfcValveType, Valve::ISOLATING>,                                  // BypassValve
    as<IfcValveType, Valve::ISOLATING>,                                  // ButterflyValve
    as<IfcFlowInstrumentType, IfcFlowInstrumentTypeEnum::THERMOMETER>,   // Thermometer
    as<IfcValveType, Valve::ISOLATING>,                                  // GlobeValve
};

constexpr MepType c_pipeComponents[] = {
    as<IfcPipeFittingType, PipeFitting::NOTDEFINED>,  // Other
    as<IfcPipeFittingType, PipeFitting::BEND>,        // Bend
    as<IfcPipeFittingType, PipeFitting::JUNCTION>,    // Tee
    as<IfcPipeFittingType, PipeFitting::TRANSITION>,  // Reducer
    as<IfcPipeFittingType, PipeFitting::CONNECTOR>,   // Coupling
    as<IfcPipeFittingType, PipeFitting::CONNECTOR>,   // Crossing
    as<IfcPipeFittingType, PipeFitting::OBSTRUCTION>, // Cap
    as<IfcPipeFittingType, PipeFitting::JUNCTION>,    // Cross
    as<IfcPipeFittingType, PipeFitting::USERDEFINED>, // Cleanout
};

// By record, so that a damper leaves as what its parameters say.
constexpr MepType c_airAccessories[] = {
    generic<IfcFlowController>,                              // Other
    as<IfcFilterType, IfcFilterTypeEnum::AIRPARTICLEFILTER>, // Filter
    as<IfcDamperType, IfcDamperTypeEnum::CONTROLDAMPER>,     // ControlDamper
    as<IfcDuctSilencerType, IfcDuctSilencerTypeEnum::ROUND>, // Silencer
    as<IfcDamperType, IfcDamperTypeEnum::BACKDRAFTDAMPER>,   // NonReturnDamper
    as<IfcDamperType, IfcDamperTypeEnum::FIREDAMPER>,        // FireDamper
    as<IfcDamperType, IfcDamperTypeEnum::SMOKEDAMPER>,       // SmokeDamper
    as<IfcFanType, IfcFanTypeEnum::USERDEFINED>,             // InLineFan
    as<IfcCoilType, IfcCoilTypeEnum::WATERHEATINGCOIL>,      // DuctHeater
    as<IfcCoilType, IfcCoilTypeEnum::DXCOOLINGCOIL>,         // DuctCooler
};

constexpr MepType c_airComponents[] = {
    as<IfcDuctFittingType, DuctFitting::NOTDEFINED>,  // Other
    as<IfcDuctFittingType, DuctFitting::OBSTRUCTION>, // Cap
    as<IfcDuctFittingType, DuctFitting::TRANSITION>,  // Transition
    as<IfcDuctFittingType, DuctFitting::BEND>,        // Bend
    as<IfcDuctFittingType, DuctFitting::JUNCTION>,    // Tee
    as<IfcDuctFittingType, DuctFitting::CONNECTOR>,   // Coupling
    as<IfcDuctFittingType, DuctFitting::JUNCTION>,    // Cross
    as<IfcDuctFittingType, DuctFitting::CONNECTOR>,   // Adapter
};

constexpr MepType c_mepEquipment[] = {
    as<IfcValveType, Valve::NOTDEFINED>,                                        // Other
    as<IfcValveType, Valve::FAUCET>,                                            // Faucet
    as<IfcPipeFittingType, PipeFitting::JUNCTION>,                              // Manifold
    as<IfcPumpType, IfcPumpTypeEnum::USERDEFINED>,                              // Pump
    as<IfcElectricApplianceType, IfcElectricApplianceTypeEnum::WASHINGMACHINE>, // WashingMachine
    as<IfcSpaceHeaterType, IfcSpaceHeaterTypeEnum::USERDEFINED>,                // Radiator
    as<IfcSpaceHeaterType, IfcSpaceHeaterTypeEnum::TUBULARRADIATOR>,            // TowelRadiator
    as<IfcTankType, IfcTankTypeEnum::EXPANSION>,                                // ExpansionVessel
    as<IfcBoilerType, IfcBoilerTypeEnum::WATER>,                                // PlateHeatExchanger
    as<IfcBoilerType, IfcBoilerTypeEnum::WATER>,                                // Boiler
};

constexpr MepType c_airEquipment[] = {
    as<IfcAirTerminalType, AirTerminal::NOTDEFINED>,                      // Other
    as<IfcAirTerminalType, AirTerminal::USERDEFINED>,                     // AirTerminal
    as<IfcAirTerminalType, AirTerminal::USERDEFINED>,                     // VentCowlCap
    as<IfcAirTerminalType, AirTerminal::USERDEFINED>,                     // Rangehood
    as<IfcUnitaryEquipmentType, IfcUnitaryEquipmentTypeEnum::AIRHANDLER>, // AirHandlingUnit
    as<IfcFanType, IfcFanTypeEnum::USERDEFINED>,                          // Fan
    as<IfcAirTerminalType, AirTerminal::USERDEFINED>,                     // AntiDowndraftCowl
};

constexpr MepType c_plumbingFixtures[] = {
    as<IfcSanitaryTerminalType, Sanitary::NOTDEFINED>,             // Other
    as<IfcSanitaryTerminalType, Sanitary::TOILETPAN>,              // ToiletPan
    as<IfcSanitaryTerminalType, Sanitary::WASHHANDBASIN>,          // WashBasin
    as<IfcSanitaryTerminalType, Sanitary::BATH>,                   // Bath
    as<IfcSanitaryTerminalType, Sanitary::SINK>,                   // Sink
    as<IfcSanitaryTerminalType, Sanitary::SHOWER>,                 // Shower
    as<IfcWasteTerminalType, IfcWasteTerminalTypeEnum::FLOORTRAP>, // FloorDrain
    as<IfcWasteTerminalType, IfcWasteTerminalTypeEnum::ROOFDRAIN>, // RoofDrain
    as<IfcSanitaryTerminalType, Sanitary::BIDET>,                  // Bidet
    as<IfcSanitaryTerminalType, Sanitary::URINAL>,                 // Urinal
};

// By the numbers of the kinds in TemplateKinds.cpp.
constexpr MepType c_lightFixtures[] = {
    as<IfcLightFixtureType, IfcLightFixtureTypeEnum::NOTDEFINED>,
    as<IfcLightFixtureType, IfcLightFixtureTypeEnum::POINTSOURCE>,
    as<IfcLightFixtureType, IfcLightFixtureTypeEnum::DIRECTIONSOURCE>,
    as<IfcLightFixtureType, IfcLightFixtureTypeEnum::USERDEFINED>,
    generic<IfcFlowTerminal>,
};

constexpr MepType c_wiringAccessories[] = {
    as<IfcOutletType, Outlet::NOTDEFINED>,
    as<IfcOutletType, Outlet::POWEROUTLET>,
    as<IfcOutletType, Outlet::AUDIOVISUALOUTLET>,
    as<IfcOutletType, Outlet::COMMUNICATIONSOUTLET>,
    as<IfcOutletType, Outlet::USERDEFINED>,
    generic<IfcFlowTerminal>,
    generic<IfcFlowTerminal>,
    as<IfcSwitchingDeviceType, Switch::NOTDEFINED>,
    as<IfcSwitchingDeviceType, Switch::CONTACTOR>,
    as<IfcSwitchingDeviceType, Switch::EMERGENCYSTOP>,
    as<IfcSwitchingDeviceType, Switch::STARTER>,
    as<IfcSwitchingDeviceType, Switch::SWITCHDISCONNECTOR>,
    as<IfcSwitchingDeviceType, Switch::TOGGLESWITCH>,
    as<IfcSwitchingDeviceType, Switch::USERDEFINED>,
    generic<IfcFlowTerminal>,
    generic<IfcFlowTerminal>,
    generic<IfcFlowTerminal>,
    generic<IfcFlowTerminal>,
    as<IfcJunctionBoxType, IfcJunctionBoxTypeEnum::NOTDEFINED>,
    as<IfcJunctionBoxType, IfcJunctionBoxTypeEnum::USERDEFINED>,
    generic<IfcFlowTerminal>,
    generic<IfcFlowTerminal>,
};

// Boards say themselves what they are for.
template <auto function>
constexpr MepType board{nullptr, [](const std::wstring& styleName) -> std::shared_ptr<IfcDistributionElement> {
                            auto point = std::make_shared<IfcElectricDistributionPoint>();
                            point->m_DistributionPointFunction = IfcElectricDistributionPointFunctionEnum(function);
                            if (function == IfcElectricDistributionPointFunctionEnum::USERDEFINED)
                                point->m_UserDefinedFunction = styleName;
                            return point;
                        }};

using Function = IfcElectricDistributionPointFunctionEnum;

constexpr MepType c_distributionBoards[] = {
    board<Function::NOTDEFINED>,     board<Function::ALARMPANEL>,        board<Function::CONSUMERUNIT>,
    board<Function::CONTROLPANEL>,   board<Function::DISTRIBUTIONBOARD>, board<Function::GASDETECTORPANEL>,
    board<Function::INDICATORPANEL>, board<Function::MIMICPANEL>,        board<Function::MOTORCONTROLCENTRE>,
    board<Function::SWITCHBOARD>,    board<Function::USERDEFINED>,
};

MepType findByKind(std::span<const MepType> types, const Guid& kind, const Guid& (*getKind)(std::size_t),
                   const MepType& otherwise)
{
    for (std::size_t i = 0; i < types.size(); ++i)
        if (getKind(i) == kind)
            return types[i];
    return otherwise;
}

} // namespace

MepType getMepType(const CPipeAccessoryStyle& style)
{
    return findByCategory(c_pipeAccessories, style);
}

MepType getMepType(const CPipeComponentStyle& style)
{
    return generalizeUnkept<IfcFlowFitting>(style, findByCategory(c_pipeComponents, style));
}

MepType getMepType(const CAirAccessoryStyle& style)
{
    if (const auto* heater = std::get_if<AirAccessoryDuctHeaterParametrics>(&style.getParametrics());
        heater && heater->heatingKind == 1)
        return as<IfcCoilType, IfcCoilTypeEnum::ELECTRICHEATINGCOIL>;

    if (std::holds_alternative<AirAccessorySilencerParametrics>(style.getParametrics()) &&
        !style.getConnectors().empty()) {
        const auto* port = std::get_if<AirPortParameters>(&style.getConnectors()[0].portParameters);
        if (port && isRectSides(port->channelGeometry))
            return as<IfcDuctSilencerType, IfcDuctSilencerTypeEnum::RECTANGULAR>;
    }
    return generalizeUnkept<IfcFlowController>(style, find(c_airAccessories, style.getParametrics().index()));
}

MepType getMepType(const CAirComponentStyle& style)
{
    return generalizeUnkept<IfcFlowFitting>(style, findByCategory(c_airComponents, style));
}

MepType getMepType(const CMepEquipment2Style& style)
{
    return generalizeUnkept<IfcFlowController>(style, findByCategory(c_mepEquipment, style));
}

MepType getMepType(const CAirEquipmentStyle& style)
{
    return generalizeUnkept<IfcFlowTerminal>(style, findByCategory(c_airEquipment, style));
}

MepType getMepType(const CPlumbingFixtureStyle& style)
{
    return findByCategory(c_plumbingFixtures, style);
}

MepType getMepType(eStyleType type, const CTemplatedStyle& style, const IStyleTemplateSource& templates)
{
    const Guid kind = getTemplateKindId(templates, type, style);
    switch (type) {
    case eStyleType::eLightFixtureStyle:
        return findByKind(c_lightFixtures, kind, getLightFixtureKindId, generic<IfcFlowTerminal>);
    case eStyleType::eWiringAccessoryStyle:
        return findByKind(c_wiringAccessories, kind, getWiringAccessoryKindId, generic<IfcFlowTerminal>);
    case eStyleType::eDistributionBoardStyle:
        return findByKind(c_distributionBoards, kind, getDistributionBoardKindId, board<Function::NOTDEFINED>);
    default:
        return none;
    }
}

} // namespace aec
