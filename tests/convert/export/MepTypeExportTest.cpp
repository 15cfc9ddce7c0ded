/*
 * Turns MEP styles into short texts and compares these with the expected ones. One path takes the
 * type chosen for a style, makes an occurrence and a type entity from it, and reads the predefined
 * type back out of STEP text. The other exports the parameters of a style into property sets, for
 * a body of fixed size, and writes out names and values in their order. The tests send categories
 * with their default records down these paths, and some with a changed record, port or id. Whole
 * strings are compared, so the order of sets and properties counts too.
 */
#include "base/Text.h"
#include "convert/ExportFixture.h"
#include "convert/export/mep/MepPropertySets.h"
#include "convert/export/mep/MepTypes.h"
#include "ifc2x3/IfcDistributionElement.h"
#include "ifc2x3/IfcDistributionElementType.h"
#include "ifc2x3/IfcElectricDistributionPoint.h"
#include "ifc2x3/IfcPPWriterSTEP.h"
#include "ifc2x3/IfcPropertyEnumeratedValue.h"
#include "ifc2x3/IfcPropertyListValue.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "model/mepstyles/AirAccessoryStyle.h"
#include "model/mepstyles/AirComponentStyle.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"

#include <gtest/gtest.h>

#include <sstream>

using namespace aec;

namespace {

// The export fixture is a base class, so each test gets a fresh context and the helpers can use it
// by name.
struct MepTypeExport : testing::Test, test::ExportFixture
{
    // "IfcFlowController: IfcValveType CHECK"
    std::string describe(const MepType& type)
    {
        // A type that cannot make an occurrence is reported as such, before either factory is
        // called.
        if (!type.makeOccurrence)
            return "nothing";
        const std::string occurrence = type.makeOccurrence(L"Name")->className();
        const auto entity = type.makeType(context, L"Name");
        // The type goes into a model of its own, not into that of the context, so entities of the
        // context cannot get into the text that is searched.
        IfcPPModel file;
        file.insertEntity(entity);
        std::ostringstream text;
        IfcPPWriterSTEP().writeModelToStream(text, file);
        const std::string step = text.str();
        // Finds the last enumeration that closes an entity. In ",.CHECK.);" begin is 0 and end is
        // 7, so the text taken below starts at 2, is 5 long and reads CHECK.
        const std::size_t end = step.rfind(".);"), begin = step.rfind(",.", end);
        // In IFC2x3 the free text of an element type stands just before its enumeration. Either
        // both searches succeed or neither does: a type that calls itself USERDEFINED must give
        // its name there.
        EXPECT_EQ(step.find(".USERDEFINED.") != step.npos, step.find("'Name',.USERDEFINED.") != step.npos);
        // A generic type has no enumeration of its own to read, so the substring is taken only for
        // the others.
        return occurrence + ": " + entity->className() +
               (type.isGeneric ? "" : " " + step.substr(begin + 2, end - begin - 2));
    }

    // Tries label, length and boolean in turn. A value of another kind, or a null one, gives an
    // empty text, which shows up in a comparison as a name with nothing after its equals sign.
    static std::string text(const IfcValue& value)
    {
        std::ostringstream out;
        if (const auto label = std::dynamic_pointer_cast<IfcLabel>(value))
            out << common::toUtf8(label->m_value);
        else if (const auto length = std::dynamic_pointer_cast<IfcPositiveLengthMeasure>(value))
            out << length->m_value;
        else if (const auto flag = std::dynamic_pointer_cast<IfcBoolean>(value))
            out << (*flag == true ? "yes" : "no");
        return out.str();
    }

    // "Pset_DamperTypeCommon: DamperOperation=MANUAL", with a body of 300 x 120 x 80.
    template <class Style>
    std::string describeProperties(const Style& style)
    {
        // The box is the only source of the sizes 300, 120 and 80, so an expected text with other
        // sizes shows that they came from the record of the style.
        CMepPropertySets sets(context, {{0, 0, 0}, {300, 120, 80}});
        exportParametrics(style, sets);
        std::ostringstream out;
        for (const auto& definition : sets.getSets()) {
            const auto set = std::dynamic_pointer_cast<IfcPropertySet>(definition);
            // The separator depends on what has been written so far, so it stands between sets but
            // not before the first. The name and colon are written even for a set without
            // properties; an empty result therefore means that there is no set at all.
            out << (out.str().empty() ? "" : "; ") << common::toUtf8(textOf(set->m_Name)) << ':';
            for (const auto& property : set->m_HasProperties) {
                out << ' ' << common::toUtf8(textOf(property->m_Name)) << '=';
                // Only the first chosen value is shown, and at() throws if there is none. Lists
                // are shown in full, with a comma after each value and so also after the last: two
                // diameters read "25,20,".
                if (const auto choice = std::dynamic_pointer_cast<IfcPropertyEnumeratedValue>(property))
                    out << text(choice->m_EnumerationValues.at(0));
                if (const auto single = std::dynamic_pointer_cast<IfcPropertySingleValue>(property))
                    out << text(single->m_NominalValue);
                if (const auto list = std::dynamic_pointer_cast<IfcPropertyListValue>(property))
                    for (const IfcValue& value : list->m_ListValues)
                        out << text(value) << ',';
            }
        }
        return out.str();
    }

    // Of a new style of the category, after a change of its record.
    template <class Style, class Record, class Change>
    std::string describeProperties(typename Style::Category category, Change change)
    {
        Style style(category);
        // The record is changed in place inside the style. It must be the one that a new style of
        // this category holds, or std::get throws.
        change(std::get<Record>(style.getParametrics()));
        return describeProperties(style);
    }
    // Leaves the record as the constructor made it, so the expected texts also pin down the
    // defaults of each category.
    template <class Style>
    std::string describeNew(typename Style::Category category)
    {
        return describeProperties(Style(category));
    }
};

// The x extent of the box is the width, y is the length and z is the height.
const std::string c_sizes = " NominalLength=120 NominalWidth=300 NominalHeight=80";
// The same three extents, for the sets that call the third one a depth.
const std::string c_depths = " NominalLength=120 NominalWidth=300 NominalDepth=80";

} // namespace

TEST_F(MepTypeExport, TheHostsDefaultStylesAreGeneric)
{
    const std::string controller = "IfcFlowController: IfcDistributionElementType";
    for (const auto& [category, type] :
         {std::pair(eAirAccessoryCategory::Other, controller),
          {eAirAccessoryCategory::FireDamper, controller},
          {eAirAccessoryCategory::Filter, "IfcFlowTreatmentDevice: IfcFilterType AIRPARTICLEFILTER"}}) {
        CAirAccessoryStyle style(category);
        // With id 1 even a fire damper gets the generic type, while further down a damper with id
        // 2 gets IfcDamperType. A filter keeps its own type in spite of the id.
        style.setId(1);
        EXPECT_EQ(describe(getMepType(style)), type);
    }
    // Built without a category or an id, these fall back to the generic type too; only the class
    // of the occurrence tells them apart.
    EXPECT_EQ(describe(getMepType(CMepEquipment2Style())), controller);
    EXPECT_EQ(describe(getMepType(CAirEquipmentStyle())), "IfcFlowTerminal: IfcDistributionElementType");
    EXPECT_EQ(describe(getMepType(CPipeComponentStyle())), "IfcFlowFitting: IfcDistributionElementType");
}

TEST_F(MepTypeExport, SomeTypesFollowTheParameters)
{
    CAirAccessoryStyle heater(eAirAccessoryCategory::DuctHeater);
    // The kind of heating is set explicitly, as the expected coil type depends on it and not on
    // the category alone.
    std::get<AirAccessoryDuctHeaterParametrics>(heater.getParametrics()).heatingKind = 0;
    EXPECT_EQ(describe(getMepType(heater)), "IfcEnergyConversionDevice: IfcCoilType WATERHEATINGCOIL");

    CAirAccessoryStyle silencer(eAirAccessoryCategory::Silencer);
    // This is a copy, so the changed connectors have to be set again before the style knows of
    // them.
    auto connectors = silencer.getConnectors();
    std::get<AirPortParameters>(connectors[0].portParameters).channelGeometry = RectSides{400, 200};
    silencer.setConnectors(connectors);
    // Only the first port was made rectangular, 400 by 200, and that is enough for both the
    // predefined type and the Shape property. The two are worked out separately, so both are
    // checked.
    EXPECT_EQ(describe(getMepType(silencer)), "IfcFlowTreatmentDevice: IfcDuctSilencerType RECTANGULAR");
    EXPECT_EQ(describeProperties(silencer), "Pset_DuctSilencerTypeCommon: Shape=RECTANGULAR");

    CAirAccessoryStyle damper(eAirAccessoryCategory::SmokeDamper);
    damper.setId(2);
    // The category still says smoke damper, but the record is that of a fire damper, and the type
    // follows the record.
    damper.setParametrics(AirAccessoryFireDamperParametrics());
    EXPECT_EQ(describe(getMepType(damper)), "IfcFlowController: IfcDamperType FIREDAMPER");
}

TEST_F(MepTypeExport, DescribesPipeAccessories)
{
    using Category = ePipeAccessoryCategory;
    using Style = CPipeAccessoryStyle;
    // Puts the three properties in the order in which they are exported. UNSET is passed like any
    // other value, since the property is written even when nothing is known.
    const auto valve = [](const char* pattern, const char* mechanism, const char* operation) {
        return std::string("Pset_ValveTypeCommon: ValvePattern=") + pattern + " ValveMechanism=" + mechanism +
               " ValveOperation=" + operation;
    };
    // An empty text means that no property set is written. The plain valve has a set but no sizes,
    // and the others differ in whether the third size is called height or depth.
    const std::pair<Category, std::string> cases[] = {
        {Category::Other, ""},
        {Category::Valve, valve("STRAIGHT_2_PORT", "WEDGEGATE", "WHEEL")},
        {Category::BallValve, valve("STRAIGHT_2_PORT", "BALL", "WHEEL") + c_sizes},
        {Category::CheckValve, valve("STRAIGHT_2_PORT", "UNSET", "UNSET") + c_sizes},
        {Category::Strainer, ""},
        {Category::WaterMeter,
         "Pset_FlowMeterTypeWaterMeter: Type=UNSET ConnectionSize=20 BackflowPreventerType=UNSET" + c_depths},
        {Category::PressureReliefValve, valve("ANGLED_2_PORT", "GLAND", "SPRING") + c_sizes},
        {Category::AirReleaseValve, valve("SINGLEPORT", "UNSET", "SPRING") + c_depths},
        {Category::ButterflyValve, valve("STRAIGHT_2_PORT", "BUTTERFLY", "LEVER") + c_sizes},
        {Category::GlobeValve, valve("STRAIGHT_2_PORT", "GLAND", "WHEEL") + c_depths},
        {Category::HeatMeter, "Pset_FlowMeterTypeCommon: MeterReadOutType=UNSET" + c_depths},
        {Category::Thermometer, "Pset_FlowInstrumentTypeCommon: PressureGaugeType=UNSET" + c_sizes},
    };
    for (const auto& [category, expected] : cases)
        EXPECT_EQ(describeNew<Style>(category), expected);

    // The third way of control differs from valve to valve.
    const auto control = [&]<class Record>(Category category, Record) {
        // The second argument of the lambda is there only to deduce the record type; its value is
        // not used. The change is made to the default record of a new style, so pattern, mechanism
        // and sizes stay as they were.
        return describeProperties<Style, Record>(category, [](Record& record) { record.controlType = 3; });
    };
    EXPECT_EQ(control(Category::BalancingValve, PipeAccessoryBalancingValveParametrics()),
              valve("STRAIGHT_2_PORT", "GLAND", "MOTORIZED") + c_depths);
    EXPECT_EQ(control(Category::GlobeValve, PipeAccessoryGlobeValveParametrics()),
              valve("STRAIGHT_2_PORT", "GLAND", "PNEUMATIC") + c_depths);
    EXPECT_EQ(control(Category::ControlValve, PipeAccessoryControlValveParametrics()),
              valve("STRAIGHT_2_PORT", "GLAND", "OTHER") + c_sizes);
}

TEST_F(MepTypeExport, DescribesFittingsByTheirPorts)
{
    using Tee = PipeComponentTeeParametrics;
    // The bend lists its diameter once, while the reducer below lists 25 and 20, one for each end.
    EXPECT_EQ(describeNew<CPipeComponentStyle>(ePipeComponentCategory::Bend),
              "Pset_PipeFittingTypeCommon: SubType=BEND_90DEGREE OuterDiameter=20, NominalDiameter=20, "
              "EndStyleTreatmnent=NONE,");
    EXPECT_EQ((describeProperties<CPipeComponentStyle, Tee>(ePipeComponentCategory::Tee,
                                                            [](Tee& tee) {
                                                                // The outer diameters follow the ports in the order
                                                                // main, branch, main, which gives 50,32,50. The
                                                                // nominal diameter is not derived from them and
                                                                // stays at 20.
                                                                tee.mainDiameter = 50;
                                                                tee.branchDiameter = 32;
                                                                tee.secondPortAngle = 45;
                                                            })),
              "Pset_PipeFittingTypeCommon: SubType=JUNCTION_TEE_Y OuterDiameter=50,32,50, NominalDiameter=20, "
              "EndStyleTreatmnent=NONE,");
    EXPECT_EQ(describeNew<CPipeComponentStyle>(ePipeComponentCategory::Reducer),
              "Pset_PipeFittingTypeCommon: SubType=OTHER OuterDiameter=25,20, NominalDiameter=25,20, "
              "EndStyleTreatmnent=NONE,");
    EXPECT_EQ(describeNew<CPipeComponentStyle>(ePipeComponentCategory::Other), "");

    EXPECT_EQ(describeNew<CAirComponentStyle>(eAirComponentCategory::Transition),
              "Pset_DuctFittingTypeCommon: NominalDiameterOrWidth=200,100, EndStyleTreatment=SLIPON,");
    CAirComponentStyle adapter(eAirComponentCategory::Adapter);
    auto connectors = adapter.getConnectors();
    // The first port becomes a rectangle of 400 by 200 with a connector of kind Other, and the
    // second loses its connector type but keeps its 100. So there are two widths but one height,
    // and the end styles read NOTDEFINED for Other and NONE for the missing type.
    connectors[0].portParameters = AirPortParameters(eAirConnectorType::Other, 400, 200, {}, {});
    std::get<AirPortParameters>(connectors[1].portParameters).oConnectorType.reset();
    adapter.setConnectors(connectors);
    EXPECT_EQ(describeProperties(adapter), "Pset_DuctFittingTypeCommon: NominalDiameterOrWidth=400,100, "
                                           "NominalHeight=200, EndStyleTreatment=NOTDEFINED,NONE,");
}

TEST_F(MepTypeExport, DescribesEquipment)
{
    using Mep = eMepEquipment2Category;
    using Air = eAirEquipmentCategory;
    using Accessory = eAirAccessoryCategory;
    // The texts are made while the table is built, because the three style classes have different
    // category types and could not share one loop otherwise. A fire damper or non-return damper
    // gets two sets, a common one and one of its own, and both state the same operation. Boiler
    // and duct cooler get none.
    const std::pair<std::string, const char*> cases[] = {
        {describeNew<CMepEquipment2Style>(Mep::Faucet),
         "Pset_ValveTypeFaucet: FaucetType=PILLAR FaucetOperation=CERAMICDISC FaucetFunction=MIXED"},
        {describeNew<CMepEquipment2Style>(Mep::Manifold),
         "Pset_PipeFittingTypeCommon: OuterDiameter=20,20,20,20,20, "
         "EndStyleTreatmnent=THREADED,THREADED,THREADED,THREADED,THREADED,"},
        {describeNew<CMepEquipment2Style>(Mep::Pump),
         "Pset_FlowMovingDevicePump: BaseType=FRAME DriveConnectionType=COUPLING"},
        {describeNew<CMepEquipment2Style>(Mep::ExpansionVessel),
         "Pset_TankTypeCommon: Pset_TankType=PRESSUREVESSEL Pset_TankAccessType=Unset"},
        {describeNew<CMepEquipment2Style>(Mep::Boiler), ""},
        {describeNew<CAirEquipmentStyle>(Air::AirTerminal), "Pset_AirTerminalTypeRound: FaceType=FOURWAYPATTERN"},
        {describeNew<CAirEquipmentStyle>(Air::Rangehood), "Pset_AirTerminalTypeRectangular: FaceType=SINGLEDEFLECTION"},
        {describeNew<CAirEquipmentStyle>(Air::AntiDowndraftCowl),
         "Pset_AirTerminalTypeRectangular: FaceType=FOURWAYPATTERN"},
        {describeNew<CAirEquipmentStyle>(Air::AirHandlingUnit),
         "Pset_UnitaryEquipmentTypeAirHandler: AirHandlerConstruction=MANUFACTUREDITEM"},
        {describeNew<CAirEquipmentStyle>(Air::Fan), "Pset_FanTypeCommon: MotorDriveType=NOTKNOWN"},
        {describeNew<CAirAccessoryStyle>(Accessory::InLineFan), "Pset_FanTypeCommon: MotorDriveType=DIRECTDRIVE"},
        {describeNew<CAirAccessoryStyle>(Accessory::FireDamper),
         "Pset_DamperTypeCommon: DamperOperation=AUTOMATIC; Pset_DamperTypeFireDamper: DamperOperation=AUTOMATIC"},
        {describeNew<CAirAccessoryStyle>(Accessory::NonReturnDamper),
         "Pset_DamperTypeCommon: DamperOperation=NOTKNOWN; Pset_DamperTypeNonReturnDamper: DamperOperation=NOTKNOWN"},
        {describeNew<CAirAccessoryStyle>(Accessory::DuctCooler), ""},
    };
    for (const auto& [properties, expected] : cases)
        EXPECT_EQ(properties, expected);
}

TEST_F(MepTypeExport, DescribesPlumbingFixtures)
{
    using Category = ePlumbingFixtureCategory;
    // The drains state body sizes from their own records, such as 100 by 100 by 100 for the floor
    // drain, and not those of the box. Bidet and urinal state no sizes.
    const std::pair<Category, std::string> cases[] = {
        {Category::ToiletPan, "Pset_SanitaryTerminalTypeToiletPan: ToiletType=LooseCoupled ToiletPanType=Siphonic "
                              "PanMounting=BackToWall SpilloverLevel=400" +
                                  c_depths},
        {Category::WashBasin, "Pset_SanitaryTerminalTypeWashHandBasin: WashHandBasinType=HandRinse "
                              "WashHandBasinMounting=BackToWall DrainSize=50" +
                                  c_depths},
        {Category::Bath, "Pset_SanitaryTerminalTypeBath: BathType=Domestic DrainSize=50 MaterialThickness=10 "
                         "HasGrabHandles=no" +
                             c_depths},
        {Category::Sink, "Pset_SanitaryTerminalTypeSink: SinkType=Combination_Left SinkMounting=WallHung" + c_depths},
        {Category::Shower, "Pset_SanitaryTerminalTypeShower: ShowerType=Individual" + c_depths},
        {Category::FloorDrain,
         "Pset_WasteTerminalTypeFloorTrap: NominalBodyLength=100 NominalBodyWidth=100 NominalBodyDepth=100 "
         "TrapType=Unset HasStrainer=yes OutletConnectionSize=50 InletPatternType=3 CoverLength=150 CoverWidth=150"},
        {Category::RoofDrain,
         "Pset_WasteTerminalTypeRoofDrain: NominalBodyLength=120 NominalBodyWidth=120 NominalBodyDepth=150 "
         "CoverLength=215 CoverWidth=215 OutletConnectionSize=100"},
        {Category::Bidet, "Pset_SanitaryTerminalTypeBidet: SanitaryMounting=BackToWall"},
        {Category::Urinal, "Pset_SanitaryTerminalTypeUrinal: UrinalType=Bowl"},
    };
    for (const auto& [category, expected] : cases)
        EXPECT_EQ(describeNew<CPlumbingFixtureStyle>(category), expected);

    // Stored bodies keep what is known of them, and their own sizes.
    CPlumbingFixtureStyle style(Category::Bath);
    // Only the type of bath and its drain are known here, so the thickness and the grab handles of
    // the default bath drop out, while the sizes come from the box.
    style.setParametrics(PlumbingFixtureNonparametricBathParametrics{.bathType = L"Foot", .drainSize = 40});
    EXPECT_EQ(describeProperties(style), "Pset_SanitaryTerminalTypeBath: BathType=Foot DrainSize=40" + c_depths);
    // The category is still Bath, yet the set is that of a roof drain, because the record decides.
    // Without sizes in the record the box is used, and here the length is its x extent: 300 by 120
    // by 80.
    style.setParametrics(PlumbingFixtureNonparametricRoofDrainParametrics());
    EXPECT_EQ(describeProperties(style), "Pset_WasteTerminalTypeRoofDrain: NominalBodyLength=300 NominalBodyWidth=120 "
                                         "NominalBodyDepth=80 OutletConnectionSize=50");
    // With nothing known and no sizes to state, the whole set is left out.
    style.setParametrics(PlumbingFixtureNonparametricBidetParametrics());
    EXPECT_EQ(describeProperties(style), "");
}
