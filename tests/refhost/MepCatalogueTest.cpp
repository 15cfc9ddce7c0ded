/*
 * Builds sample objects for the categories of the building services styles and checks their
 * bodies, their sizes and what an IFC 2x3 file says of them. Catalogue fills a project row by row
 * when it is constructed, and the tests that use it just read that project. The tests of sizes
 * make styles of their own, add them to an empty project and measure the solid it returns. For the
 * export, an element is turned into one line of text and the lines are compared with a single
 * literal, so the order of Catalogue's rows is part of what is expected.
 */
#include "base/Text.h"
#include "ifc2x3/IfcDistributionElement.h"
#include "ifc2x3/IfcDistributionElementType.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcRelConnectsPortToElement.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "kernel/Boolean.h"
#include "model/core/StyleTypes.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Level.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/Equipment.h"
#include "model/mepstyles/AirAccessoryStyle.h"
#include "model/mepstyles/AirComponentStyle.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"
#include "model/mepstyles/TemplatedStyle.h"
#include "refhost/ExportedFile.h"
#include "refhost/Network.h"

#include <gmock/gmock.h>

using namespace aec;
using refhost::Network;
using namespace refhost::test;

namespace {

// One object of every kind and category that hosts have styles for, two metres from each other. The styles have the
// names of their categories.
class Catalogue
{
public:
    Catalogue()
    {
        // Each number is how many categories or kinds the row gets, counted up from 0, so a
        // category added at the end of an enumeration is left out until its number grows. The
        // order of the calls is that of the lines in LeavesWhole: together 9 + 8 + 18 + 10 + 10 +
        // 7 + 10 + 5 + 22 + 11 = 110 objects.
        addFittings<CPipeComponent, CPipeComponentStyle>(9, eSystemType::ColdWater);
        addFittings<CAirComponent, CAirComponentStyle>(8, eSystemType::SupplyAir);
        addFittings<CPipeAccessory, CPipeAccessoryStyle>(18, eSystemType::ColdWater);
        addFittings<CAirAccessory, CAirAccessoryStyle>(10, eSystemType::SupplyAir);
        addEquipment<CMepEquipment2, CMepEquipment2Style>(10);
        addEquipment<CAirEquipment, CAirEquipmentStyle>(7);
        addEquipment<CPlumbingFixture, CPlumbingFixtureStyle>(10);
        addDevices<CLightFixture>(eStyleType::eLightFixtureStyle, 5, getLightFixtureKindId);
        addDevices<CWiringAccessory>(eStyleType::eWiringAccessoryStyle, 22, getWiringAccessoryKindId);
        addDevices<CDistributionBoard>(eStyleType::eDistributionBoardStyle, 11, getDistributionBoardKindId);
    }

    // Declared before m_level, whose initialiser already adds a level to it.
    refhost::Project project{L"Catalogue"};

private:
    template <class Style>
    std::uint32_t addStyle(int category)
    {
        Style style{typename Style::Category(category)};
        style.setName(Style::getCategoryName(style.getCategory(), *project.getServices().texts));
        return project.styles().add(style);
    }

    // Lays one straight route along the row and sets the fittings on it. With 9 categories it goes
    // from x = -1000 to 18000 while the fittings stand at 0 to 16000, so the first and the last
    // have some route on both sides.
    template <class Shape, class Style>
    void addFittings(int categories, eSystemType system)
    {
        const Network network(project, system);
        const auto route = network.addRoute({{-1000, m_row, 0}, {2000. * categories, m_row, 0}});
        for (int category = 0; category < categories; ++category)
            network.add<Shape>(route, {2000. * category, m_row, 0}, addStyle<Style>(category));
        m_row += 2000;
    }

    // Equipment stands on the level by itself, with no route, at the same steps of 2000 as the
    // fittings.
    template <class Shape, class Style>
    void addEquipment(int categories)
    {
        for (int category = 0; category < categories; ++category)
            project.add<Shape>([&](Shape& shape) {
                shape.setStyleId(addStyle<Style>(category));
                shape.refreshSystemType();
                shape.setLevelId(m_level);
                shape.setPlacement(MbPlacement3D({2000. * category, m_row, 0}));
            });
        m_row += 2000;
    }

    // Devices take their kind from a template and not from the style: the template holds the kind,
    // the style holds the template's id, the shape the style's. The function pointer gives the id
    // of a kind by its index.
    template <class Shape>
    void addDevices(eStyleType type, int kinds, const Guid& (*getKind)(std::size_t))
    {
        for (int kind = 0; kind < kinds; ++kind) {
            CStyleTemplate styleTemplate;
            styleTemplate.setTemplateKindId(getKind(kind));
            // The kind's id serves as the template's id too, so the style below can refer to it
            // with no other id to keep.
            project.styleTemplates().add(getKind(kind), styleTemplate);
            // Light fixtures and wiring accessories both get this name, so in the expected lines
            // it is the type behind the name that tells the kinds apart.
            CTemplatedStyle style(getStyleTypeGuid(type), L"Device");
            style.setTemplateId(getKind(kind));
            project.add<Shape>([&](Shape& shape) {
                shape.setStyleId(project.styles().add(type, style));
                shape.setPlacement(MbPlacement3D({2000. * kind, m_row, 0}));
            });
        }
        m_row += 2000;
    }

    std::uint32_t m_level = project.add<drawing::CLevel>([](auto& level) { level.setName(L"Ground floor"); });
    // The y of the row that comes next: the add methods raise it by 2000 when their row is done,
    // so the ten rows are at 0 to 18000.
    double m_row = 0;
};

// The entity's class and the last of its attributes that is a choice, if there is one: "IfcValveType CHECK".
std::string describeKind(const ExportedFile& file, const IfcPPEntity& entity)
{
    // Works on the text of the file, where a choice is written between dots, as in .CHECK. near
    // the end of a line. The line break before the number and the = after it keep #12 from
    // matching #123 or a mere reference to #12. The last dot before the end of the line closes the
    // choice and the dot before that opens it, so this counts on no real number coming after the
    // choice.
    const std::size_t start = file.text.find("\n#" + std::to_string(entity.m_entity_id) + "="),
                      end = file.text.find('\n', start + 1), last = file.text.rfind('.', end),
                      first = file.text.rfind('.', last - 1) + 1;
    // A last dot before the start of the line belongs to some earlier entity, so this one has no
    // choice and gets its class alone, as IfcDistributionElementType does.
    return entity.className() + (last < start ? "" : " " + file.text.substr(first, last - first));
}

// "Check valve: IfcFlowController, IfcValveType CHECK, 2 ports, Pset_ValveTypeCommon"
std::string describe(const ExportedFile& file, const IfcDistributionElement& element)
{
    const std::size_t count = element.m_HasPorts.size();
    const std::string ports = std::to_string(count) + (count == 1 ? " port" : " ports");
    for (const auto& relation : element.m_IsDefinedBy)
        if (const auto byType = std::dynamic_pointer_cast<IfcRelDefinesByType>(relation)) {
            // The element and its type both have their class in the text, since the file splits
            // what a thing is between them: a Strainer is an IfcFlowTreatmentDevice with the type
            // IfcFilterType.
            const IfcTypeObject& type = *byType->m_RelatingType;
            std::string text = common::toUtf8(textOf(type.m_Name)) + ": " + element.className() + ", " +
                               describeKind(file, type) + ", " + ports;
            for (const auto& set : type.m_HasPropertySets)
                text += ", " + common::toUtf8(textOf(set->m_Name));
            return text;
        }
    // Without a type the choice is read from the element itself, which is what the distribution
    // boards come to: IfcElectricDistributionPoint ALARMPANEL, 1 port.
    return describeKind(file, element) + ", " + ports;
}

} // namespace

TEST(MepCatalogue, HasBodiesThatReachToTheirPorts)
{
    const Catalogue catalogue;
    const refhost::Project& project = catalogue.project;
    const IObjectProvider& objects = project.objects();
    // The level and the routes are taken out, as a body is asked of the rest.
    const CItemIdSet others =
        objects.getIdsByType(drawing::CLevel::c_typeCode) | objects.getIdsByType(CMepRoute::c_typeCode);
    for (const std::uint32_t id : objects.getAllIds() - others) {
        const IShapeGeometry* geometry = project.geometry().findShapeGeometry(id);
        ASSERT_TRUE(geometry && geometry->getPrimarySolid()->GetVolume() > 0) << id;
        const IModelObject& object = *objects.get(id);
        for (const Connector& port : project.getServices().connectorsProvider->getConnectors(object)) {
            // The axis of a port points out of the object, so a step of 1 against it should be in
            // the body. For a port at the origin that looks along z, the grain is centred at z =
            // -1 and goes from -1.1 to -0.9. The origin itself would not do, as it lies on the
            // face.
            const MbCartPoint3D inside = port.placement.GetOrigin() - port.placement.GetAxisZ();
            const MbSolid grain(
                MbPolygonShell::Box({inside - MbVector3D(0.1, 0.1, 0.1), inside + MbVector3D(0.1, 0.1, 0.1)}));
            // The ports are in the object's own coordinates and the body is already in those of
            // the project, so the grain alone gets the matrix.
            EXPECT_TRUE(IsSolidsIntersection(grain, CAltitudeGetter(objects).getMatrix(object),
                                             *geometry->getPrimarySolid(), MbMatrix3D::identity))
                << id << " " << typeid(object).name();
        }
    }
}

TEST(MepCatalogue, IsAsLargeAsItSays)
{
    refhost::Project project;
    // Measures the solid of a style, not of an object, so no placement or route has a part in it.
    // The lengths are rounded to whole numbers so that they can be compared for equality.
    const auto getSize = [&](eStyleType type, const auto& style) {
        const MbCube box = project.styles().getStyleSolid(type, project.styles().add(style))->GetGabarit();
        return std::array{std::round(box.GetLengthX()), std::round(box.GetLengthY()), std::round(box.GetLengthZ())};
    };
    // The helpers for fixtures, equipment and fittings give a category and nothing else, so the
    // sizes expected of them are those of the default parameters.
    const auto getFixture = [&](ePlumbingFixtureCategory category) {
        return getSize(eStyleType::ePlumbingFixtureStyle, CPlumbingFixtureStyle(category));
    };
    const auto getEquipment = [&](eMepEquipment2Category category) {
        return getSize(eStyleType::eMepEquipmentStyle, CMepEquipment2Style(category));
    };
    const auto getFitting = [&](ePipeComponentCategory category) {
        return getSize(eStyleType::ePipeComponentStyle, CPipeComponentStyle(category));
    };
    using Size = std::array<double, 3>;
    EXPECT_EQ(getFixture(ePlumbingFixtureCategory::ToiletPan), (Size{380, 560, 400}));
    EXPECT_EQ(getFixture(ePlumbingFixtureCategory::Sink), (Size{820, 470, 200}));
    EXPECT_EQ(getEquipment(eMepEquipment2Category::WashingMachine), (Size{595, 585, 850}));
    EXPECT_EQ(getEquipment(eMepEquipment2Category::ExpansionVessel), (Size{215, 215, 275})); // with its nipple
    // The pipe is 20 thick. With the back flush, the 40 across are 10 from the back to the axis
    // and 30 from there to the end of the branch.
    EXPECT_EQ(getFitting(ePipeComponentCategory::Tee), (Size{60, 40, 20}));                  // flush on the back
    EXPECT_EQ(getFitting(ePipeComponentCategory::Bend), (Size{40, 40, 20}));
    EXPECT_EQ(getFitting(ePipeComponentCategory::Coupling), (Size{30, 20, 20}));

    EXPECT_EQ(getSize(eStyleType::eAirAccessoryStyle, CAirAccessoryStyle(eAirAccessoryCategory::Silencer)),
              (Size{700, 200, 200})); // with its nipples
    CAirEquipmentStyle terminal(eAirEquipmentCategory::AirTerminal);
    using Terminal = AirEquipmentAirTerminalParametrics;
    // The plenum is 350 by 350 by 250. Raised by 25 it makes 275 in height, and the nipple on the
    // plus x side adds 100 to the length: 450.
    terminal.setParametrics(
        Terminal{.oPlenum = Terminal::PlenumParams{.sizeX = 350,
                                                   .sizeY = 350,
                                                   .sizeZ = 250,
                                                   .elevation = 25,
                                                   .nipplePosition = Terminal::ePlenumNipplePosition::PlusX}});
    // Takes no arguments and so goes by the parameters that the style holds by then; hence it
    // comes after setParametrics, here and in the tests below.
    terminal.updateConnectorPlacements();
    EXPECT_EQ(getSize(eStyleType::eAirEquipmentStyle, terminal), (Size{450, 350, 275}));

    // The nipples of a pump that stands are beside its body, the outlet of a turned fan is above it.
    CMepEquipment2Style pump(eMepEquipment2Category::Pump);
    pump.setParametrics(
        MepEquipment2PumpParametrics{.orientation = MepEquipment2PumpParametrics::ePumpOrientation::Vertical});
    EXPECT_EQ(getSize(eStyleType::eMepEquipmentStyle, pump), (Size{200, 250, 390}));
    CAirEquipmentStyle fan(eAirEquipmentCategory::Fan);
    fan.setParametrics(AirEquipmentFanParametrics{VoluteFanParametrics{.rotationAngle = 45}});
    fan.updateConnectorPlacements();
    EXPECT_EQ(getSize(eStyleType::eAirEquipmentStyle, fan), (Size{550, 320, 721}));

    CAirComponentStyle cap(eAirComponentCategory::Cap);
    cap.setParametrics(AirComponentCapParametrics{.length = 80});
    EXPECT_EQ(getSize(eStyleType::eAirComponentStyle, cap), (Size{80, 100, 100}));

    // A roof fan whose parameters are left at their defaults has no solid, and the project says so
    // with null instead of an empty body. Its ports are set by hand from the same parameters.
    CAirEquipmentStyle withoutSizes(eAirEquipmentCategory::Fan);
    withoutSizes.setParametrics(AirEquipmentFanParametrics{RoofFanParametrics{}});
    withoutSizes.setConnectors(RoofFanParametrics{}.getConnectors());
    EXPECT_FALSE(project.styles().getStyleSolid(eStyleType::eAirEquipmentStyle, project.styles().add(withoutSizes)));
}

// A short upper section stands on the lower one. The nipples, 800 by 400 by 30, are at the faces of their sections.
TEST(MepCatalogue, HasAirHandlingUnitsOfTwoSections)
{
    refhost::Project project;
    CAirEquipmentStyle style(eAirEquipmentCategory::AirHandlingUnit);
    AirEquipmentAirHandlingUnitParametrics unit;
    unit.setSectionParams2({.length = 1000, .height = 800});
    unit.setSecondSectionOffset(500);
    style.setParametrics(unit);
    style.updateConnectorPlacements();
    const SPtr<const MbSolid> body =
        project.styles().getStyleSolid(eStyleType::eAirEquipmentStyle, project.styles().add(style));
    // The volume adds up only if the parts don't overlap. The sections make 2500 x 1150 + 1000 x
    // 800 = 3,675,000, over the width of 1000 that is 3,675,000,000, and the four nipples add
    // 38,400,000: 3,713,400,000 together. The offset of 500 isn't in the sum, as it moves the
    // upper section without changing its size.
    EXPECT_NEAR(body->GetVolume(), 1000. * (2500 * 1150 + 1000 * 800) + 4 * 800. * 400 * 30, 1);
}

// Their section goes all the way, and no corner is open or sticks out.
TEST(MepCatalogue, HasBendsOfEvenThickness)
{
    refhost::Project project;
    for (const double angle : {10., 45., 90., 135.}) {
        CPipeComponentStyle style(ePipeComponentCategory::Bend);
        style.setParametrics(PipeComponentBendParametrics{.firstLegLength = 40, .angle = angle});
        style.updateConnectorPlacements();
        const SPtr<const MbSolid> bend =
            project.styles().getStyleSolid(eStyleType::ePipeComponentStyle, project.styles().add(style));
        // Legs of 40 and 30 with a radius of 10 give 7000 pi, about 21991, at whatever angle: a
        // straight cut through the corner takes as much from the inside as it leaves on the
        // outside. An open corner would make it less, an end that sticks out more.
        EXPECT_NEAR(bend->GetVolume(), std::numbers::pi * 10 * 10 * (40 + 30), 1) << angle;
    }
}

// They meet half way up, a duct of 200 and one of 100.
TEST(MepCatalogue, JoinsTheEndsOfTransitions)
{
    refhost::Project project;
    CAirComponentStyle style(eAirComponentCategory::Transition);
    style.setParametrics(AirComponentTransitionParametrics{.length = 400, .verticalOffset = 300});
    style.updateConnectorPlacements();
    const std::uint32_t id = project.styles().add(style);
    const auto halves = DetachParts(*project.styles().getStyleSolid(eStyleType::eAirComponentStyle, id));
    ASSERT_EQ(halves.size(), 2u);
    // The ends are 300 apart in height, so they meet at 150: the first duct reaches 150 + 100 =
    // 250 at its top and the second begins at 150 - 50 = 100.
    EXPECT_NEAR(halves[0]->GetGabarit().pmax.z, 250, 1e-6);
    EXPECT_NEAR(halves[1]->GetGabarit().pmin.z, 100, 1e-6);
}

// Files have no type for an air accessory of no kind, a light fixture and eight wiring accessories: theirs is a general
// one.
TEST(MepCatalogue, LeavesWhole)
{
    const Catalogue catalogue;
    const ExportedFile file(catalogue.project);
    EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());

    // Begins with a line break because the literal below does, right after its opening bracket.
    std::string elements = "\n";
    // Goes through the entities in the order of their numbers, so the lines come in the order in
    // which Catalogue added the objects.
    for (const auto& [id, entity] : file.model.getMapIfcEntities())
        if (const auto element = std::dynamic_pointer_cast<IfcDistributionElement>(entity)) {
            const std::string description = describe(file, *element);
            EXPECT_TRUE(element->m_Representation) << description;
            elements += description + "\n";
        }
    // One comparison covers the classes, the types, the number of ports, the property sets and the
    // order. A category added to a row needs its line at the end of that row's lines. The 27 lines
    // of Device are the light fixtures, 5, and the wiring accessories, 22; the 11 boards after
    // them have no type and so no name.
    EXPECT_EQ(elements, R"(
Other: IfcFlowFitting, IfcPipeFittingType NOTDEFINED, 0 ports
Bend: IfcFlowFitting, IfcPipeFittingType BEND, 2 ports, Pset_PipeFittingTypeCommon
Tee: IfcFlowFitting, IfcPipeFittingType JUNCTION, 3 ports, Pset_PipeFittingTypeCommon
Reducer: IfcFlowFitting, IfcPipeFittingType TRANSITION, 2 ports, Pset_PipeFittingTypeCommon
Coupling: IfcFlowFitting, IfcPipeFittingType CONNECTOR, 2 ports, Pset_PipeFittingTypeCommon
Crossing: IfcFlowFitting, IfcPipeFittingType CONNECTOR, 2 ports, Pset_PipeFittingTypeCommon
Cap: IfcFlowFitting, IfcPipeFittingType OBSTRUCTION, 1 port, Pset_PipeFittingTypeCommon
Cross: IfcFlowFitting, IfcPipeFittingType JUNCTION, 4 ports, Pset_PipeFittingTypeCommon
Cleanout: IfcFlowFitting, IfcPipeFittingType USERDEFINED, 2 ports, Pset_PipeFittingTypeCommon
Other: IfcFlowFitting, IfcDuctFittingType NOTDEFINED, 0 ports
Cap: IfcFlowFitting, IfcDuctFittingType OBSTRUCTION, 1 port, Pset_DuctFittingTypeCommon
Transition: IfcFlowFitting, IfcDuctFittingType TRANSITION, 2 ports, Pset_DuctFittingTypeCommon
Bend: IfcFlowFitting, IfcDuctFittingType BEND, 2 ports, Pset_DuctFittingTypeCommon
Tee: IfcFlowFitting, IfcDuctFittingType JUNCTION, 3 ports, Pset_DuctFittingTypeCommon
Coupling: IfcFlowFitting, IfcDuctFittingType CONNECTOR, 2 ports, Pset_DuctFittingTypeCommon
Cross: IfcFlowFitting, IfcDuctFittingType JUNCTION, 4 ports, Pset_DuctFittingTypeCommon
Adapter: IfcFlowFitting, IfcDuctFittingType CONNECTOR, 2 ports, Pset_DuctFittingTypeCommon
Other: IfcFlowController, IfcValveType NOTDEFINED, 0 ports
Valve: IfcFlowController, IfcValveType ISOLATING, 2 ports, Pset_ValveTypeCommon
Ball valve: IfcFlowController, IfcValveType ISOLATING, 2 ports, Pset_ValveTypeCommon
Check valve: IfcFlowController, IfcValveType CHECK, 2 ports, Pset_ValveTypeCommon
Strainer: IfcFlowTreatmentDevice, IfcFilterType STRAINER, 2 ports
Water meter: IfcFlowController, IfcFlowMeterType WATERMETER, 2 ports, Pset_FlowMeterTypeWaterMeter
Balancing valve: IfcFlowController, IfcValveType REGULATING, 2 ports, Pset_ValveTypeCommon
Control valve: IfcFlowController, IfcValveType REGULATING, 2 ports, Pset_ValveTypeCommon
Pressure relief valve: IfcFlowController, IfcValveType PRESSURERELIEF, 2 ports, Pset_ValveTypeCommon
Pressure reducing valve: IfcFlowController, IfcValveType PRESSUREREDUCING, 2 ports, Pset_ValveTypeCommon
Heat meter: IfcFlowController, IfcFlowMeterType ENERGYMETER, 2 ports, Pset_FlowMeterTypeCommon
Air release valve: IfcFlowController, IfcValveType AIRRELEASE, 1 port, Pset_ValveTypeCommon
System filling valve: IfcFlowController, IfcValveType REGULATING, 2 ports, Pset_ValveTypeCommon
Manometer: IfcDistributionControlElement, IfcFlowInstrumentType PRESSUREGAUGE, 1 port, Pset_FlowInstrumentTypeCommon
Bypass valve: IfcFlowController, IfcValveType ISOLATING, 2 ports, Pset_ValveTypeCommon
Butterfly valve: IfcFlowController, IfcValveType ISOLATING, 2 ports, Pset_ValveTypeCommon
Thermometer: IfcDistributionControlElement, IfcFlowInstrumentType THERMOMETER, 1 port, Pset_FlowInstrumentTypeCommon
Globe valve: IfcFlowController, IfcValveType ISOLATING, 2 ports, Pset_ValveTypeCommon
Other: IfcFlowController, IfcDistributionElementType, 0 ports
Filter: IfcFlowTreatmentDevice, IfcFilterType AIRPARTICLEFILTER, 2 ports
Control damper: IfcFlowController, IfcDamperType CONTROLDAMPER, 2 ports, Pset_DamperTypeCommon, Pset_DamperTypeControlDamper
Silencer: IfcFlowTreatmentDevice, IfcDuctSilencerType ROUND, 2 ports, Pset_DuctSilencerTypeCommon
Non-return damper: IfcFlowController, IfcDamperType BACKDRAFTDAMPER, 2 ports, Pset_DamperTypeCommon, Pset_DamperTypeNonReturnDamper
Fire damper: IfcFlowController, IfcDamperType FIREDAMPER, 2 ports, Pset_DamperTypeCommon, Pset_DamperTypeFireDamper
Smoke damper: IfcFlowController, IfcDamperType SMOKEDAMPER, 2 ports, Pset_DamperTypeCommon, Pset_DamperTypeSmokeDamper
Inline fan: IfcFlowMovingDevice, IfcFanType USERDEFINED, 2 ports, Pset_FanTypeCommon
Duct heater: IfcEnergyConversionDevice, IfcCoilType ELECTRICHEATINGCOIL, 2 ports
Duct cooler: IfcEnergyConversionDevice, IfcCoilType DXCOOLINGCOIL, 2 ports
Other: IfcFlowController, IfcValveType NOTDEFINED, 0 ports
Faucet: IfcFlowController, IfcValveType FAUCET, 2 ports, Pset_ValveTypeFaucet
Manifold: IfcFlowFitting, IfcPipeFittingType JUNCTION, 5 ports, Pset_PipeFittingTypeCommon
Pump: IfcFlowMovingDevice, IfcPumpType USERDEFINED, 2 ports, Pset_FlowMovingDevicePump
Washing machine: IfcFlowTerminal, IfcElectricApplianceType WASHINGMACHINE, 3 ports
Radiator: IfcEnergyConversionDevice, IfcSpaceHeaterType USERDEFINED, 2 ports
Towel radiator: IfcEnergyConversionDevice, IfcSpaceHeaterType TUBULARRADIATOR, 2 ports
Expansion vessel: IfcFlowStorageDevice, IfcTankType EXPANSION, 1 port, Pset_TankTypeCommon
Plate heat exchanger: IfcEnergyConversionDevice, IfcBoilerType WATER, 4 ports
Boiler: IfcEnergyConversionDevice, IfcBoilerType WATER, 5 ports
Other: IfcFlowTerminal, IfcAirTerminalType NOTDEFINED, 0 ports
Air terminal: IfcFlowTerminal, IfcAirTerminalType USERDEFINED, 1 port, Pset_AirTerminalTypeRound
Vent cowl cap: IfcFlowTerminal, IfcAirTerminalType USERDEFINED, 1 port, Pset_AirTerminalTypeRectangular
Range hood: IfcFlowTerminal, IfcAirTerminalType USERDEFINED, 2 ports, Pset_AirTerminalTypeRectangular
Air handling unit: IfcEnergyConversionDevice, IfcUnitaryEquipmentType AIRHANDLER, 4 ports, Pset_UnitaryEquipmentTypeAirHandler
Fan: IfcFlowMovingDevice, IfcFanType USERDEFINED, 2 ports, Pset_FanTypeCommon
Anti-downdraught cowl: IfcFlowTerminal, IfcAirTerminalType USERDEFINED, 1 port, Pset_AirTerminalTypeRectangular
Other: IfcFlowTerminal, IfcSanitaryTerminalType NOTDEFINED, 0 ports
Toilet pan: IfcFlowTerminal, IfcSanitaryTerminalType TOILETPAN, 2 ports, Pset_SanitaryTerminalTypeToiletPan
Wash basin: IfcFlowTerminal, IfcSanitaryTerminalType WASHHANDBASIN, 1 port, Pset_SanitaryTerminalTypeWashHandBasin
Bath: IfcFlowTerminal, IfcSanitaryTerminalType BATH, 1 port, Pset_SanitaryTerminalTypeBath
Sink: IfcFlowTerminal, IfcSanitaryTerminalType SINK, 1 port, Pset_SanitaryTerminalTypeSink
Shower: IfcFlowTerminal, IfcSanitaryTerminalType SHOWER, 1 port, Pset_SanitaryTerminalTypeShower
Floor drain: IfcFlowTerminal, IfcWasteTerminalType FLOORTRAP, 1 port, Pset_WasteTerminalTypeFloorTrap
Roof drain: IfcFlowTerminal, IfcWasteTerminalType ROOFDRAIN, 1 port, Pset_WasteTerminalTypeRoofDrain
Bidet: IfcFlowTerminal, IfcSanitaryTerminalType BIDET, 2 ports, Pset_SanitaryTerminalTypeBidet
Urinal: IfcFlowTerminal, IfcSanitaryTerminalType URINAL, 2 ports, Pset_SanitaryTerminalTypeUrinal
Device: IfcFlowTerminal, IfcLightFixtureType NOTDEFINED, 1 port
Device: IfcFlowTerminal, IfcLightFixtureType POINTSOURCE, 1 port
Device: IfcFlowTerminal, IfcLightFixtureType DIRECTIONSOURCE, 1 port
Device: IfcFlowTerminal, IfcLightFixtureType USERDEFINED, 1 port
Device: IfcFlowTerminal, IfcDistributionElementType, 1 port
Device: IfcFlowTerminal, IfcOutletType NOTDEFINED, 1 port
Device: IfcFlowTerminal, IfcOutletType POWEROUTLET, 1 port
Device: IfcFlowTerminal, IfcOutletType AUDIOVISUALOUTLET, 1 port
Device: IfcFlowTerminal, IfcOutletType COMMUNICATIONSOUTLET, 1 port
Device: IfcFlowTerminal, IfcOutletType USERDEFINED, 1 port
Device: IfcFlowTerminal, IfcDistributionElementType, 1 port
Device: IfcFlowTerminal, IfcDistributionElementType, 1 port
Device: IfcFlowController, IfcSwitchingDeviceType NOTDEFINED, 1 port
Device: IfcFlowController, IfcSwitchingDeviceType CONTACTOR, 1 port
Device: IfcFlowController, IfcSwitchingDeviceType EMERGENCYSTOP, 1 port
Device: IfcFlowController, IfcSwitchingDeviceType STARTER, 1 port
Device: IfcFlowController, IfcSwitchingDeviceType SWITCHDISCONNECTOR, 1 port
Device: IfcFlowController, IfcSwitchingDeviceType TOGGLESWITCH, 1 port
Device: IfcFlowController, IfcSwitchingDeviceType USERDEFINED, 1 port
Device: IfcFlowTerminal, IfcDistributionElementType, 1 port
Device: IfcFlowTerminal, IfcDistributionElementType, 1 port
Device: IfcFlowTerminal, IfcDistributionElementType, 1 port
Device: IfcFlowTerminal, IfcDistributionElementType, 1 port
Device: IfcFlowFitting, IfcJunctionBoxType NOTDEFINED, 1 port
Device: IfcFlowFitting, IfcJunctionBoxType USERDEFINED, 1 port
Device: IfcFlowTerminal, IfcDistributionElementType, 1 port
Device: IfcFlowTerminal, IfcDistributionElementType, 1 port
IfcElectricDistributionPoint NOTDEFINED, 1 port
IfcElectricDistributionPoint ALARMPANEL, 1 port
IfcElectricDistributionPoint CONSUMERUNIT, 1 port
IfcElectricDistributionPoint CONTROLPANEL, 1 port
IfcElectricDistributionPoint DISTRIBUTIONBOARD, 1 port
IfcElectricDistributionPoint GASDETECTORPANEL, 1 port
IfcElectricDistributionPoint INDICATORPANEL, 1 port
IfcElectricDistributionPoint MIMICPANEL, 1 port
IfcElectricDistributionPoint MOTORCONTROLCENTRE, 1 port
IfcElectricDistributionPoint SWITCHBOARD, 1 port
IfcElectricDistributionPoint USERDEFINED, 1 port
)");
}
