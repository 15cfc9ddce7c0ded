/*
 * Sorts IFC products into kinds of model objects and into the three groups of systems. A table
 * settles many products by class; the rest need the class of their type object too, and some a
 * predefined type or a property. getRepresentedShapeType asks in that order, then tries the
 * accessory tests and falls back to the general building element shape. getSystemTypeGroup starts
 * from that kind and turns to cable types and ports where the kind doesn't decide.
 */
#include "convert/import/IfcShapeTraits.h"

#include "convert/core/MepPropertyNames.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcObjectRelations.h"
#include "ifc2x3/IfcDamperType.h"
#include "ifc2x3/IfcDistributionControlElement.h"
#include "ifc2x3/IfcDuctFittingType.h"
#include "ifc2x3/IfcDuctSegmentType.h"
#include "ifc2x3/IfcDuctSilencerType.h"
#include "ifc2x3/IfcFanType.h"
#include "ifc2x3/IfcFilterType.h"
#include "ifc2x3/IfcFlowInstrumentType.h"
#include "ifc2x3/IfcFlowMeterType.h"
#include "ifc2x3/IfcFooting.h"
#include "ifc2x3/IfcPipeFittingType.h"
#include "ifc2x3/IfcPipeSegmentType.h"
#include "ifc2x3/IfcPort.h"
#include "ifc2x3/IfcPropertyEnumeratedValue.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcSlab.h"
#include "ifc2x3/IfcValveType.h"

namespace aec::ifc {

// Defined by what it leaves out: FLOOR and BASESLAB count, and so do USERDEFINED and NOTDEFINED.
bool isFloorSlabType(const IfcSlabTypeEnum& type)
{
    return !isRoofSlabType(type) && type != IfcSlabTypeEnum::LANDING;
}

bool isRoofSlabType(const IfcSlabTypeEnum& type)
{
    return type == IfcSlabTypeEnum::ROOF;
}

namespace {

// Whether the type object is of exactly this class and has one of these predefined types.
template <class Type, class... Values>
bool isTypeOf(const IfcTypeObject* type, Values... predefinedTypes)
{
    // The static_cast below checks nothing, so the class tag must match before it. A product
    // without a type object ends here too.
    if (!type || type->m_entity_enum != Type::s_class)
        return false;
    const auto& predefined = static_cast<const Type*>(type)->m_PredefinedType;
    // Without values the class alone decides, as for dampers and silencers. The size test is
    // needed for that, since a fold with || over no values gives false.
    return sizeof...(predefinedTypes) == 0 || ((predefined == predefinedTypes) || ...);
}

// Fans that stand in a duct rather than on a roof or wall.
bool isDuctMountedFanType(const IfcFanTypeEnum& type)
{
    return type == IfcFanTypeEnum::CENTRIFUGALAIRFOIL || type == IfcFanTypeEnum::TUBEAXIAL ||
           type == IfcFanTypeEnum::VANEAXIAL || type == IfcFanTypeEnum::PROPELLORAXIAL;
}

// "FanMountingType" says so, or else the type of the fan.
bool isDuctMounted(const IfcProduct& fan, const IfcTypeObject* type)
{
    // A mounting other than the duct one doesn't settle the matter: the type of the fan is still
    // asked and may say yes.
    const auto mounting = findProperty(fan, mep::c_fanSet, mep::c_fanMounting);
    if (std::dynamic_pointer_cast<IfcPropertyEnumeratedValue>(mounting)) {
        const auto values = getPropertyTexts(*mounting);
        if (std::find(values.begin(), values.end(), mep::c_ductMounted) != values.end())
            return true;
    }
    const auto* fanType = dynamic_cast<const IfcFanType*>(type);
    return fanType && fanType->m_PredefinedType != nullptr && isDuctMountedFanType(*fanType->m_PredefinedType);
}

} // namespace

bool isPipeAccessory(const IfcProduct& product)
{
    const auto type = getRelatingType(product);
    // The class of the product limits which types are looked at: a valve type on a flow fitting
    // makes no accessory.
    switch (product.m_entity_enum) {
    case IFCFLOWCONTROLLER:
        return isTypeOf<IfcValveType>(type.get(), IfcValveTypeEnum::AIRRELEASE, IfcValveTypeEnum::CHECK,
                                      IfcValveTypeEnum::ISOLATING, IfcValveTypeEnum::PRESSUREREDUCING,
                                      IfcValveTypeEnum::PRESSURERELIEF, IfcValveTypeEnum::REGULATING) ||
               isTypeOf<IfcFlowMeterType>(type.get(), IfcFlowMeterTypeEnum::ENERGYMETER,
                                          IfcFlowMeterTypeEnum::WATERMETER);
    case IFCFLOWTREATMENTDEVICE:
        return isTypeOf<IfcFilterType>(type.get(), IfcFilterTypeEnum::STRAINER);
    case IFCDISTRIBUTIONCONTROLELEMENT:
        // NOTDEFINED is enough for an instrument, but not for a valve, a meter or a filter above.
        return isTypeOf<IfcFlowInstrumentType>(type.get(), IfcFlowInstrumentTypeEnum::PRESSUREGAUGE,
                                               IfcFlowInstrumentTypeEnum::THERMOMETER,
                                               IfcFlowInstrumentTypeEnum::NOTDEFINED);
    default:
        return false;
    }
}

bool isAirAccessory(const IfcProduct& product)
{
    const auto type = getRelatingType(product);
    switch (product.m_entity_enum) {
    case IFCFLOWCONTROLLER:
        return isTypeOf<IfcDamperType>(type.get());
    case IFCFLOWTREATMENTDEVICE:
        // Filters are shared out by predefined type: AIRPARTICLEFILTER goes here, STRAINER to
        // isPipeAccessory, and the others to neither.
        return isTypeOf<IfcFilterType>(type.get(), IfcFilterTypeEnum::AIRPARTICLEFILTER) ||
               isTypeOf<IfcDuctSilencerType>(type.get());
    case IFCFLOWMOVINGDEVICE:
        // Unlike the cases above, this one can hold without a type object, by the property of the
        // fan.
        return isDuctMounted(product, type.get());
    default:
        return false;
    }
}

bool isWiringAccessory(const IfcProduct& product)
{
    const auto type = getRelatingType(product);
    // The three classes and the three types combine freely, so an outlet type on a flow controller
    // counts too.
    return type &&
           (product.m_entity_enum == IFCFLOWTERMINAL || product.m_entity_enum == IFCFLOWFITTING ||
            product.m_entity_enum == IFCFLOWCONTROLLER) &&
           (type->m_entity_enum == IFCOUTLETTYPE || type->m_entity_enum == IFCSWITCHINGDEVICETYPE ||
            type->m_entity_enum == IFCJUNCTIONBOXTYPE);
}

const ShapeType& getRepresentedShapeType(const IfcProduct& product)
{
    // Classes that stand for one kind.
    static constexpr std::pair<IfcPPEntityEnum, const ShapeType*> kinds[] = {
        {IFCWALL, &ShapeTypes::Wall},     {IFCWALLSTANDARDCASE, &ShapeTypes::Wall},
        {IFCROOF, &ShapeTypes::Roof},     {IFCBEAM, &ShapeTypes::Beam},
        {IFCCOLUMN, &ShapeTypes::Column}, {IFCRAILING, &ShapeTypes::Railing},
        {IFCRAMP, &ShapeTypes::Ramp},     {IFCSTAIR, &ShapeTypes::Stairway},
        {IFCWINDOW, &ShapeTypes::Window}, {IFCDOOR, &ShapeTypes::Door},
        {IFCPLATE, &ShapeTypes::Plate},   {IFCELECTRICDISTRIBUTIONPOINT, &ShapeTypes::DistributionBoard},
    };
    // The comparison is with the exact class, which is why IFCWALLSTANDARDCASE has an entry beside
    // IFCWALL.
    for (const auto& [ifcClass, type] : kinds)
        if (product.m_entity_enum == ifcClass)
            return *type;

    const auto type = getRelatingType(product);
    // False without a type object, so an untyped flow segment passes through to the general shape
    // at the end.
    const auto hasType = [&](IfcPPEntityEnum typeClass) { return type && type->m_entity_enum == typeClass; };
    switch (product.m_entity_enum) {
    case IFCSLAB:
        // A landing, or a slab without a predefined type, passes both tests by and ends as the
        // general shape.
        if (const auto& slabType = static_cast<const IfcSlab&>(product).m_PredefinedType; slabType != nullptr) {
            if (isRoofSlabType(*slabType))
                return ShapeTypes::Roof;
            if (isFloorSlabType(*slabType))
                return ShapeTypes::Floor;
        }
        break;
    case IFCFOOTING: {
        const auto& footingType = static_cast<const IfcFooting&>(product).m_PredefinedType;
        // A footing that says nothing counts as a wall footing, but a value besides the two long
        // forms makes a single one: PAD_FOOTING and PILE_CAP do, and NOTDEFINED as well.
        const bool isSingle = footingType != nullptr && !(footingType == IfcFootingTypeEnum::FOOTING_BEAM) &&
                              !(footingType == IfcFootingTypeEnum::STRIP_FOOTING);
        return isSingle ? ShapeTypes::SingleFooting : ShapeTypes::WallFooting;
    }
    case IFCFLOWSEGMENT:
        if (hasType(IFCPIPESEGMENTTYPE))
            return ShapeTypes::MepPipe;
        if (hasType(IFCDUCTSEGMENTTYPE))
            return ShapeTypes::AirDuct;
        break;
    case IFCFLOWFITTING:
        if (hasType(IFCPIPEFITTINGTYPE))
            return ShapeTypes::PipeComponent;
        if (hasType(IFCDUCTFITTINGTYPE))
            return ShapeTypes::AirComponent;
        break;
    case IFCFLOWTERMINAL:
        if (hasType(IFCLIGHTFIXTURETYPE))
            return ShapeTypes::LightFixture;
        break;
    default:
        break;
    }
    // The three tests accept different pairs of class and type, so their order doesn't change the
    // result.
    if (isPipeAccessory(product))
        return ShapeTypes::PipeAccessory;
    if (isAirAccessory(product))
        return ShapeTypes::AirAccessory;
    if (isWiringAccessory(product))
        return ShapeTypes::WiringAccessory;
    return ShapeTypes::BuildingElementShape;
}

namespace {

// What the first port that says it is for.
eSystemTypeGroup getPortGroup(const IfcProduct& product)
{
    static constexpr std::pair<const wchar_t*, eSystemTypeGroup> sets[] = {
        {mep::c_pipePortSet, eSystemTypeGroup::Pipes},
        {mep::c_ductPortSet, eSystemTypeGroup::Ducts},
        {mep::c_electricalPortSet, eSystemTypeGroup::Electrical},
    };
    // Ports are the outer loop, so the first port with a known set wins even if a later one names
    // another group. A product that isn't an element has no ports to ask and goes to pipes.
    if (const auto* element = dynamic_cast<const IfcElement*>(&product))
        for (const auto& port : getPorts(*element))
            for (const auto& [set, group] : sets)
                if (findPropertySetByName(*port, set))
                    return group;
    return eSystemTypeGroup::Pipes;
}

} // namespace

eSystemTypeGroup getSystemTypeGroup(const IfcProduct& product)
{
    const ShapeType& kind = getRepresentedShapeType(product);
    for (const ShapeType* air :
         {&ShapeTypes::AirAccessory, &ShapeTypes::AirComponent, &ShapeTypes::AirDuct, &ShapeTypes::AirEquipment})
        if (kind.guid == air->guid)
            return eSystemTypeGroup::Ducts;
    for (const ShapeType* electrical :
         {&ShapeTypes::DistributionBoard, &ShapeTypes::LightFixture, &ShapeTypes::WiringAccessory})
        if (kind.guid == electrical->guid)
            return eSystemTypeGroup::Electrical;
    // Cable segments get no kind of their own, so their type has to tell. Pipes aren't settled by
    // kind either and go by their ports.
    const auto type = getRelatingType(product);
    const bool isCable =
        type && (type->m_entity_enum == IFCCABLESEGMENTTYPE || type->m_entity_enum == IFCCABLECARRIERSEGMENTTYPE);
    return isCable ? eSystemTypeGroup::Electrical : getPortGroup(product);
}

} // namespace aec::ifc
