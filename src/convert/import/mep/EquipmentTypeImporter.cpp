/*
 * Tells which equipment an element of the file is and builds the style for it, or answers with
 * nothing. A table leads from the classes of product and type to a reader, which checks the kind
 * of the type and may take parameters from its property sets. readKind keeps each reader's answer
 * by type, refusals too, so that products of one type are read once. Fans are found apart from the
 * table, as a product without a type can be one. At the end, import puts the name, kind and label
 * of the file on its own copy.
 */
#include "convert/import/mep/EquipmentTypeImporter.h"

#include "convert/core/IfcPredefinedType.h"
#include "convert/core/MepPropertyNames.h"
#include "convert/import/ElementImport.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/IfcShapeTraits.h"
#include "convert/import/mep/PropertySetReader.h"
#include "hostapi/IMui.h"
#include "ifc2x3/IfcAirTerminalType.h"
#include "ifc2x3/IfcBoilerType.h"
#include "ifc2x3/IfcElectricApplianceType.h"
#include "ifc2x3/IfcEnergyConversionDevice.h"
#include "ifc2x3/IfcFanType.h"
#include "ifc2x3/IfcFlowController.h"
#include "ifc2x3/IfcFlowMovingDevice.h"
#include "ifc2x3/IfcFlowStorageDevice.h"
#include "ifc2x3/IfcFlowTerminal.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPumpType.h"
#include "ifc2x3/IfcSanitaryTerminalType.h"
#include "ifc2x3/IfcSpaceHeaterType.h"
#include "ifc2x3/IfcTankType.h"
#include "ifc2x3/IfcUnitaryEquipmentType.h"
#include "ifc2x3/IfcValveType.h"
#include "ifc2x3/IfcWasteTerminalType.h"

namespace aec {

namespace {

using Factors = ifc::CIfcMeasureFactorsProvider;
using Result = std::optional<EquipmentStyle>;

// Style can't be deduced from the arguments, so each caller fixes it. In return the parameters of
// a single category convert to the style's Parametrics at the call. The list of connectors starts
// out empty, and only drains replace it here.
template <class Style>
Style makeStyle(typename Style::Category category, const typename Style::Parametrics& parametrics)
{
    Style style;
    style.setCategory(category);
    style.setParametrics(parametrics);
    style.setConnectors(std::vector<Connector>());
    return style;
}

// With the style fixed by these pointers, the readers name just a category and its parameters.
constexpr auto makeFixture = makeStyle<CPlumbingFixtureStyle>;
constexpr auto makeEquipment = makeStyle<CMepEquipment2Style>;
constexpr auto makeAirEquipment = makeStyle<CAirEquipmentStyle>;

// --- What kind a type is of

template <class Type>
using Kind = typename std::remove_cvref_t<decltype(*std::declval<Type&>().m_PredefinedType)>::Value;

// The caller decides with whenUnset what a type without a predefined kind counts as. If that value
// is among the kinds, such types are accepted, otherwise they are refused.
template <class Type>
bool isOneOf(const Type& type, Kind<Type> whenUnset, std::initializer_list<Kind<Type>> kinds)
{
    const Kind<Type> kind = type.m_PredefinedType ? type.m_PredefinedType->m_enum : whenUnset;
    return std::ranges::find(kinds, kind) != kinds.end();
}

// For types that don't name their kind but have the properties of one.
template <class Type>
struct KindBySet
{
    const wchar_t* set;
    Kind<Type> kind;
};

// A kind that the type states wins over its property sets, even a stated NOTDEFINED. Only when it
// states nothing are the sets tried, in the order of the array, and the first one found decides.
// Without any of them the kind is NOTDEFINED.
template <class Type, std::size_t count>
Kind<Type> getKind(const Type& type, const KindBySet<Type> (&sets)[count])
{
    if (type.m_PredefinedType)
        return type.m_PredefinedType->m_enum;
    for (const auto& [set, kind] : sets)
        if (ifc::findTypePropertySetByName(type, set))
            return kind;
    return Kind<Type>::NOTDEFINED;
}

// --- Plumbing fixtures

Result readType(const IfcSanitaryTerminalType& type, const Factors& factors)
{
    using Sanitary = IfcSanitaryTerminalTypeEnum;
    using enum ePlumbingFixtureCategory;
    // The order counts for a type that states no kind and has several of these sets: with those of
    // a shower and a sink it is a shower.
    static constexpr KindBySet<IfcSanitaryTerminalType> sets[] = {
        {mep::c_showerSet, Sanitary::SHOWER},       {mep::c_sinkSet, Sanitary::SINK},
        {mep::c_bathSet, Sanitary::BATH},           {mep::c_washBasinSet, Sanitary::WASHHANDBASIN},
        {mep::c_toiletPanSet, Sanitary::TOILETPAN}, {mep::c_urinalSet, Sanitary::URINAL},
        {mep::c_bidetSet, Sanitary::BIDET},
    };
    switch (getKind(type, sets)) {
    case Sanitary::TOILETPAN: {
        const CPropertySetReader set(type, mep::c_toiletPanSet, factors);
        return makeFixture(ToiletPan, PlumbingFixtureNonparametricToiletPanParametrics{
                                          .installationType = set.getCode(mep::c_panMounting),
                                          .tankType = set.getCode(mep::c_toiletType),
                                          .spilloverLevel = set.getLength(mep::c_spilloverLevel)});
    }
    case Sanitary::WASHHANDBASIN: {
        const CPropertySetReader set(type, mep::c_washBasinSet, factors);
        return makeFixture(WashBasin, PlumbingFixtureNonparametricWashBasinParametrics{
                                          .basinType = set.getText(mep::c_washBasinType),
                                          .mountingType = set.getCode(mep::c_washBasinMounting),
                                          .drainSize = set.getLength(mep::c_drainSize)});
    }
    case Sanitary::BATH: {
        const CPropertySetReader set(type, mep::c_bathSet, factors);
        return makeFixture(Bath, PlumbingFixtureNonparametricBathParametrics{
                                     .bathType = set.getText(mep::c_bathType),
                                     .materialThickness = set.getLength(mep::c_materialThickness),
                                     .drainSize = set.getLength(mep::c_drainSize),
                                     .hasGrabHandles = set.getFlag(mep::c_hasGrabHandles)});
    }
    case Sanitary::SINK: {
        const CPropertySetReader set(type, mep::c_sinkSet, factors);
        return makeFixture(
            Sink, PlumbingFixtureNonparametricSinkParametrics{.sinkType = set.getCode(mep::c_sinkType),
                                                              .mountingType = set.getCode(mep::c_sinkMounting)});
    }
    case Sanitary::BIDET: {
        const CPropertySetReader set(type, mep::c_bidetSet, factors);
        return makeFixture(
            Bidet, PlumbingFixtureNonparametricBidetParametrics{.mountingType = set.getCode(mep::c_sanitaryMounting)});
    }
    case Sanitary::SHOWER:
        return makeFixture(Shower, PlumbingFixtureNonparametricShowerParametrics());
    case Sanitary::URINAL:
        return makeFixture(Urinal, PlumbingFixtureNonparametricUrinalParametrics());
    // Kinds without a category of their own, NOTDEFINED among them, are still fixtures, so no
    // sanitary terminal is refused.
    default:
        return makeFixture(Other, PlumbingFixtureOtherParametrics());
    }
}

// The one connector that the type of a drain tells, in whole millimetres.
std::vector<Connector> readOutlet(const CPropertySetReader& set)
{
    const auto size = set.getLength(mep::c_outletSize);
    // Written as a negated range so that NaN, which fails both comparisons, is refused too. The
    // lower limit keeps the rounded size from being 0, the upper one keeps it within the integer:
    // 0.4 gives no connector, 0.5 gives 1 and 110.4 gives 110.
    if (!size || !(*size >= 0.5 && *size < 1e6))
        return {};
    PipePortParameters port;
    port.oDiameter = static_cast<std::uint32_t>(*size + 0.5);
    return {{{}, port, false}};
}

Result readType(const IfcWasteTerminalType& type, const Factors& factors)
{
    using Waste = IfcWasteTerminalTypeEnum;
    static constexpr KindBySet<IfcWasteTerminalType> sets[] = {{mep::c_floorDrainSet, Waste::FLOORTRAP},
                                                               {mep::c_roofDrainSet, Waste::ROOFDRAIN}};
    const auto kind = getKind(type, sets);
    const bool isFloorDrain = kind == Waste::FLOORTRAP;
    // From here on only two kinds are left, so whatever is no floor drain is a roof drain. The
    // choices of set and category below rely on that.
    if (!isFloorDrain && kind != Waste::ROOFDRAIN)
        return std::nullopt;

    const CPropertySetReader set(type, isFloorDrain ? mep::c_floorDrainSet : mep::c_roofDrainSet, factors);
    // Both sets use the same names for these sizes, so they are read once for either kind. Only
    // the inlet pattern belongs to the floor drain alone.
    const auto bodyLength = set.getLength(mep::c_bodyLength), bodyDepth = set.getLength(mep::c_bodyDepth);
    const auto coverLength = set.getLength(mep::c_coverLength), coverWidth = set.getLength(mep::c_coverWidth);
    CPlumbingFixtureStyle style =
        isFloorDrain ? makeFixture(ePlumbingFixtureCategory::FloorDrain,
                                   PlumbingFixtureNonparametricFloorDrainParametrics{
                                       .floorDrainType = set.getCode(mep::c_inletPattern),
                                       .coverLength = coverLength,
                                       .coverWidth = coverWidth,
                                       .bodyLength = bodyLength,
                                       .bodyDepth = bodyDepth})
                     : makeFixture(ePlumbingFixtureCategory::RoofDrain,
                                   PlumbingFixtureNonparametricRoofDrainParametrics{.coverLength = coverLength,
                                                                                    .coverWidth = coverWidth,
                                                                                    .bodyLength = bodyLength,
                                                                                    .bodyDepth = bodyDepth});
    // Takes the place of the empty list from makeFixture. Without a usable outlet size it is empty
    // again, and the drain is imported all the same.
    style.setConnectors(readOutlet(set));
    return style;
}

// --- Equipment on pipes

Result readType(const IfcValveType& type, const Factors& factors)
{
    static constexpr KindBySet<IfcValveType> sets[] = {{mep::c_faucetSet, IfcValveTypeEnum::FAUCET}};
    // A valve that states no kind is a faucet if it has the set of one. All other valves are
    // refused.
    if (getKind(type, sets) != IfcValveTypeEnum::FAUCET)
        return std::nullopt;
    // Each row holds the mounting and then the faucet type. The code of the text is the row, so
    // the rows must follow the order and number of those texts: code 2 gives mounting 1 and type
    // 3.
    static constexpr std::uint32_t codes[][2] = {{0, 2}, {0, 1}, {1, 3}}; // for the texts of FaucetType
    MepEquipment2NonparametricFaucetParametrics faucet;
    // Without a code for the text, both members keep the values that the struct starts with.
    if (const auto text = CPropertySetReader(type, mep::c_faucetSet, factors).getCode(mep::c_faucetType)) {
        faucet.oMounting = codes[*text][0];
        faucet.oFaucetType = codes[*text][1];
    }
    return makeEquipment(eMepEquipment2Category::Faucet, faucet);
}

Result readType(const IfcPumpType& type, const Factors& factors)
{
    // The kind of the pump isn't looked at, so every type of this class is accepted.
    const CPropertySetReader set(type, L"Pset_PumpTypeCommon", factors);
    return makeEquipment(eMepEquipment2Category::Pump, MepEquipment2NonparametricPumpParametrics{
                                                           .connectionSize = set.getLengthOrNumber(L"ConnectionSize")});
}

Result readType(const IfcElectricApplianceType& type, const Factors&)
{
    using Appliance = IfcElectricApplianceTypeEnum;
    // A type that states no kind counts as NOTDEFINED, which isn't in the list. Only an appliance
    // that says it is a washing machine gets through.
    if (!isOneOf(type, Appliance::NOTDEFINED, {Appliance::WASHINGMACHINE}))
        return std::nullopt;
    return makeEquipment(eMepEquipment2Category::WashingMachine, MepEquipment2NonparametricWashingMachineParametrics());
}

Result readType(const IfcTankType& type, const Factors&)
{
    using Tank = IfcTankTypeEnum;
    // Here silence means yes: a tank type without a kind counts as an expansion vessel, while one
    // that states NOTDEFINED is refused.
    if (!isOneOf(type, Tank::EXPANSION, {Tank::EXPANSION}))
        return std::nullopt;
    return makeEquipment(eMepEquipment2Category::ExpansionVessel,
                         MepEquipment2NonparametricExpansionVesselParametrics());
}

Result readType(const IfcSpaceHeaterType& type, const Factors&)
{
    using Heater = IfcSpaceHeaterTypeEnum;
    // USERDEFINED is in the list and also stands for an unset kind, so both pass as radiators. A
    // stated NOTDEFINED does not.
    if (!isOneOf(type, Heater::USERDEFINED,
                 {Heater::SECTIONALRADIATOR, Heater::PANELRADIATOR, Heater::TUBULARRADIATOR, Heater::CONVECTOR,
                  Heater::USERDEFINED}))
        return std::nullopt;
    return makeEquipment(eMepEquipment2Category::Radiator, MepEquipment2NonparametricRadiatorParametrics());
}

Result readType(const IfcBoilerType& type, const Factors&)
{
    // An unset kind passes as a water boiler, but a stated steam boiler is refused.
    if (!isOneOf(type, IfcBoilerTypeEnum::WATER, {IfcBoilerTypeEnum::WATER}))
        return std::nullopt;
    return makeEquipment(eMepEquipment2Category::Boiler, MepEquipment2NonparametricBoilerParametrics());
}

// --- Equipment on ducts

Result readType(const IfcAirTerminalType&, const Factors&)
{
    // Whatever kind of air terminal the type states, the style is the same, so the type isn't even
    // looked at.
    return makeAirEquipment(eAirEquipmentCategory::AirTerminal, AirEquipmentNonparametricAirTerminalParametrics());
}

Result readType(const IfcUnitaryEquipmentType& type, const Factors&)
{
    using Unit = IfcUnitaryEquipmentTypeEnum;
    // As with tanks, a type without a kind is taken for the one that is supported, and any other
    // stated kind is refused.
    if (!isOneOf(type, Unit::AIRHANDLER, {Unit::AIRHANDLER}))
        return std::nullopt;
    return makeAirEquipment(eAirEquipmentCategory::AirHandlingUnit,
                            AirEquipmentNonparametricAirHandlingUnitParametrics());
}

// Fans that sit in a duct are no equipment, and what has a type of another class is no fan, whatever its properties.
bool isFreeFan(const IfcElement& product, const IfcTypeObject* type)
{
    // This comes first because it holds for the product whatever its type: even one with a fan
    // type is left out when it is an accessory.
    if (ifc::isAirAccessory(product))
        return false;
    // The property set counts only for a product without a type. With one, the class of the type
    // alone decides.
    return type ? type->m_entity_enum == IFCFANTYPE : ifc::findPropertySetByName(product, mep::c_fanSet) != nullptr;
}

// --- All types

struct Row
{
    // Both classes must be exactly those of the product and the type; a derived class has a value
    // of its own and doesn't match.
    IfcPPEntityEnum product;
    IfcPPEntityEnum type;
    Result (*read)(const IfcTypeObject& type, const Factors& factors);
};

// Type selects the overload of readType. The cast is unchecked, so read may only be called with a
// type whose m_entity_enum equals that of the row, as readKind makes sure. The lambda captures
// nothing and so converts to the plain pointer in Row.
template <class Product, class Type>
constexpr Row row{Product::s_class, Type::s_class, [](const IfcTypeObject& type, const Factors& factors) {
                      return readType(static_cast<const Type&>(type), factors);
                  }};

// No pair occurs twice, so the order has no effect on the result. A further kind of equipment
// needs a row here and a readType for its class of type; without the overload the row doesn't
// compile.
constexpr Row c_rows[] = {
    row<IfcFlowTerminal, IfcSanitaryTerminalType>,  row<IfcFlowTerminal, IfcWasteTerminalType>,
    row<IfcFlowTerminal, IfcElectricApplianceType>, row<IfcFlowTerminal, IfcAirTerminalType>,
    row<IfcFlowController, IfcValveType>,           row<IfcFlowMovingDevice, IfcPumpType>,
    row<IfcFlowStorageDevice, IfcTankType>,         row<IfcEnergyConversionDevice, IfcSpaceHeaterType>,
    row<IfcEnergyConversionDevice, IfcBoilerType>,  row<IfcEnergyConversionDevice, IfcUnitaryEquipmentType>,
};

// These three give the number of the host's text that names a style when the file has no name for
// it. The visit in import picks one by the style it holds, so each alternative of EquipmentStyle
// needs its own.
constexpr std::uint32_t getDefaultName(const CPlumbingFixtureStyle&)
{
    return 319;
}
constexpr std::uint32_t getDefaultName(const CMepEquipment2Style&)
{
    return 751;
}
constexpr std::uint32_t getDefaultName(const CAirEquipmentStyle&)
{
    return 772;
}

} // namespace

std::optional<EquipmentStyle> CEquipmentTypeImporter::readKind(const IfcElement& product, const IfcTypeObject* type)
{
    // A product without a type matches no row, and the test for null has to stand before the type
    // is used.
    for (const Row& row : c_rows)
        if (type && row.product == product.m_entity_enum && row.type == type->m_entity_enum) {
            // The entry starts out as nothing and stays so if the reader refuses. A later product
            // of the type then gets the refusal without another reading. It also returns at once,
            // so a refused type never reaches the question about fans.
            const auto [known, isNew] = m_read.try_emplace(type);
            if (isNew)
                known->second = row.read(*type, m_run.context.getMeasureFactors());
            return known->second;
        }
    // This answer isn't kept, since it depends on the product and not just on its type.
    if (product.m_entity_enum == IFCFLOWMOVINGDEVICE && isFreeFan(product, type))
        return makeAirEquipment(eAirEquipmentCategory::Fan, AirEquipmentNonparametricFanParametrics());
    return std::nullopt;
}

std::optional<EquipmentStyle> CEquipmentTypeImporter::import(const IfcElement& product)
{
    const auto type = ifc::getRelatingType(product);
    // This is a copy, so what is set on it below doesn't get into the kept style, which has only
    // category, parameters and connectors.
    Result result = readKind(product, type.get());
    if (result)
        std::visit(
            [&](auto& style) {
                // Empty both for a product without a type and for a type without a name; either
                // way the host's text steps in.
                const std::wstring name = type ? textOf(type->m_Name) : std::wstring();
                style.setName(name.empty() ? m_run.services.texts->getText(getDefaultName(style)) : name);
                // A cast of a null type gives null again, so a product without a type passes over
                // this and the label below.
                if (const auto productType = std::dynamic_pointer_cast<IfcTypeProduct>(type);
                    productType && ifc::hasTypeKind(*productType)) // else that which was found
                    style.setFileKind(ifc::getTypeKindText(*productType));
                // The label is compared with the name in the file, not with the one that the style
                // got. A type without a name but with the label "P-12" has the host's text as its
                // name and keeps the label. If both are empty they are equal, and no label is set.
                if (const auto elementType = std::dynamic_pointer_cast<IfcElementType>(type))
                    if (const std::wstring label = textOf(elementType->m_ElementType); label != name)
                        style.setFileLabel(label);
            },
            *result);
    return result;
}

} // namespace aec
