/*
 * Pins down the rules that the style descriptions for pipes, ducts, electrical systems and
 * conductors keep. The checks go from system types and their built-in styles, through connectors
 * and ports, to segment styles that own a section, ports and a material. Expected values are
 * mostly taken at the edges of a range, with the first value past it expected to throw or give an
 * empty result. Equality is tested throughout as a comparison of content, with lengths compared
 * within a tolerance and ids left out. Each test builds its own objects, so the tests share no
 * state and can run in any order.
 */
#include "hostapi/IMui.h"
#include "kernel/Contour.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mep/MepSystemStyleDescription.h"

#include <gtest/gtest.h>

using namespace aec;

namespace {

// Returns the text id itself in decimal, so a test can check which resource was asked for without
// depending on a language. The arguments of formatText are dropped.
struct NumberedTexts final : IMui
{
    std::wstring getText(std::uint32_t id) const override { return std::to_wstring(id); }
    std::wstring formatText(std::uint32_t id, const std::vector<std::wstring>&) const override { return getText(id); }
};

} // namespace

TEST(SystemType, BelongsToAGroupAndHasAName)
{
    const NumberedTexts texts;
    const CSystemTypeFactory factory(texts);
    // The rows are the first and last type of each group. Text ids are not one continuous run:
    // pipes start at 891 (11 gives 891 + 11 = 902), while ducts and electrical use 933 + type (12
    // gives 945, 20 gives 953).
    const struct
    {
        unsigned type;
        eSystemTypeGroup group;
        const wchar_t* name;
    } cases[] = {
        {0, eSystemTypeGroup::Pipes, L"891"},       {11, eSystemTypeGroup::Pipes, L"902"},
        {12, eSystemTypeGroup::Ducts, L"945"},      {17, eSystemTypeGroup::Ducts, L"950"},
        {18, eSystemTypeGroup::Electrical, L"951"}, {20, eSystemTypeGroup::Electrical, L"953"},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(getGroupOfSystemType(eSystemType(row.type)), row.group) << row.type;
        EXPECT_EQ(factory.getSystemTypeName(eSystemType(row.type)), row.name) << row.type;
    }
    // None has a group of its own but no name, so asking for the name throws.
    EXPECT_EQ(getGroupOfSystemType(eSystemType::None), eSystemTypeGroup::None);
    EXPECT_THROW(getGroupOfSystemType(eSystemType(22)), std::out_of_range);
    EXPECT_THROW(factory.getSystemTypeName(eSystemType::None), std::runtime_error);

    EXPECT_EQ(factory.getAllSystemTypes().size(), 21u);
    EXPECT_EQ(factory.getElectricalSystemTypes(), (std::vector{eSystemType(18), eSystemType(19), eSystemType(20)}));
    // The None group yields a list holding None, whereas an unknown group value yields an empty
    // list and does not throw.
    EXPECT_EQ(getSystemTypesOfGroup(eSystemTypeGroup::None), std::vector{eSystemType::None});
    EXPECT_TRUE(getSystemTypesOfGroup(eSystemTypeGroup(3)).empty());

    int calls = 0;
    const CSystemTypeGroupSwitch onlyDucts({{eSystemTypeGroup::Ducts, [&] { ++calls; }}});
    onlyDucts.invoke(eSystemTypeGroup::Ducts);
    EXPECT_EQ(calls, 1);
    // A group without a handler is an error and is not silently skipped.
    EXPECT_THROW(onlyDucts.invoke(eSystemTypeGroup::Pipes), std::runtime_error);
}

TEST(MepSystemStyle, IsBuiltInForEachType)
{
    using Style = CMepSystemStyleDescription;
    const Guid lighting = guidFromString("5fae7b60-0e68-4bf6-8c1b-b93e9201d9c8");
    EXPECT_EQ(Style::getDefaultStyle(eSystemType::Lighting), std::pair(lighting, 20u));
    EXPECT_EQ(Style::getSystemTypeOfDefaultStyle(lighting), eSystemType::Lighting);
    EXPECT_EQ(Style::getSystemTypeOfDefaultStyle(21), eSystemType::OtherElectrical);
    // Built-in ids end at 21, and 0 is not one of them. isDefaultStyleId answers false for such
    // ids, while the lookup of a type throws.
    EXPECT_FALSE(Style::isDefaultStyleId(0u));
    EXPECT_FALSE(Style::isDefaultStyleId(22u));
    EXPECT_THROW(Style::getSystemTypeOfDefaultStyle(22), std::runtime_error);
    EXPECT_THROW(Style::getSystemTypeOfDefaultStyle(Guid{}), std::runtime_error);

    const SystemParameters heating(eSystemType::Heating);
    // Id 0 asks for the built-in id of the system type. The type decides and not the GUID:
    // lighting's GUID with heating parameters still gives 6. A nonzero id such as 10001 is kept.
    EXPECT_EQ(Style(0, lighting, L"Heating", heating).getId(), 6u);
    EXPECT_EQ(Style(10001, {}, L"Heating", heating).getId(), 10001u);
    EXPECT_THROW(Style(0, {}, L"", SystemParameters()), std::runtime_error);

    // Ids, GUIDs and types don't matter, what a user sees does.
    const Style sewage(3, {}, L"Heating", SystemParameters(eSystemType::Sewage));
    EXPECT_TRUE(Style(6, lighting, L"Heating", heating) == sewage);
    SystemParameters red = heating;
    red.colour = 0xFFFF0000;
    EXPECT_FALSE(Style(6, lighting, L"Heating", red) == sewage);
}

TEST(Connector, KnowsTheDiameterOfAPipePort)
{
    PipePortParameters port(eConnectorType::Threaded, 500, eThreadSize(13), eFlowDirection::Sink, eSystemType::Heating);
    // For a threaded port the nominal diameter is looked up from the thread size, so size 13 gives
    // 150 and the stored 500 is ignored.
    EXPECT_EQ(port.getNominalDiameter(), 150.);
    PipePortParameters other = port;
    other.oDiameter = 20;
    EXPECT_TRUE(other == port); // a threaded port has the size of its thread
    port.oThreadSize = eThreadSize(14);
    // A thread size without a known diameter gives no value instead of throwing.
    EXPECT_EQ(port.getNominalDiameter(), std::nullopt);

    const PipePortParameters welded(eConnectorType::Welded, 20, {}, eFlowDirection::Sink, eSystemType::Heating);
    // Thread size 3 means 20, the same as the welded port's own diameter. Equal nominal diameters
    // still don't make the ports equal.
    other.oThreadSize = eThreadSize(3);
    EXPECT_EQ(welded.getNominalDiameter(), other.getNominalDiameter());
    EXPECT_FALSE(welded == other);
    // Without a connector type there is no telling whether diameter or thread applies, so the
    // result is empty although both are set.
    other.oConnectorType.reset();
    EXPECT_EQ(other.getNominalDiameter(), std::nullopt);
}

TEST(Connector, KnowsTheSectionOfADuctPort)
{
    const ChannelGeometry round = Diameter{200}, flat = RectSides{300, 150};
    // Section rectangles are centred on the origin, so a diameter of 200 spans -100 to 100 and
    // sides of 300 by 150 span ±150 and ±75.
    EXPECT_TRUE(aecmath::isEqual(getSectionRect(round), MbRect(-100, -100, 100, 100)));
    EXPECT_TRUE(aecmath::isEqual(getSectionRect(flat), MbRect(-150, -75, 150, 75)));
    EXPECT_NEAR(createSectionContour(flat)->GetArea(), 300 * 150, 1e-6);
    EXPECT_TRUE(getSectionRect({}).IsEmpty());
    // An empty geometry has a null contour, so callers must test the pointer before using it.
    EXPECT_FALSE(createSectionContour(ChannelGeometry{}));

    EXPECT_TRUE(round == ChannelGeometry(Diameter{200 + 1e-9}));
    // Both have the same bounding square, but a round section never equals a rectangular one.
    EXPECT_FALSE(ChannelGeometry(Diameter{100}) == ChannelGeometry(RectSides{100, 100}));
}

TEST(Connector, GoesIntoPortsAndBack)
{
    const std::vector<AirPort> ports{{MbPlacement3D({1, 2, 3}), getDefaultRoundAirPortParameters()},
                                     {MbPlacement3D(), getDefaultRectAirPortParameters()}};
    std::vector<Connector> connectors = airPortsToConnectors(ports);
    EXPECT_TRUE(connectorsToAirPorts(connectors) == ports);
    EXPECT_TRUE(connectorsToPlacements(connectors)[0] == ports[0].first);

    // One pipe port among duct ports makes the list mixed. Either conversion then throws as a
    // whole instead of skipping the connectors of the other kind.
    connectors.push_back({{}, PipePortParameters()});
    EXPECT_THROW(connectorsToAirPorts(connectors), std::runtime_error);
    EXPECT_THROW(connectorsToPipePorts(connectors), std::runtime_error);
}

TEST(SegmentStyle, HasASection)
{
    // The default pipe is a circle of radius 10 and the default duct one of radius 100.
    EXPECT_NEAR(CMepPipeStyleDescription().createSectionContour()->GetArea(), std::numbers::pi * 100, 1e-6);
    EXPECT_NEAR(CAirDuctStyleDescription().createSectionContour()->GetArea(), std::numbers::pi * 10000, 1e-6);

    DuctSectionParameters section;
    // Only the kind of section changes here; the sides of 300 and 150 are defaults of the
    // parameters.
    section.section = eDuctSection::Rectangular;
    const auto contour = CAirDuctStyleDescription(5, L"Flat", section).createSectionContour();
    EXPECT_NEAR(contour->GetArea(), 300 * 150, 1e-6);
    section.section = eDuctSection(2);
    EXPECT_THROW(CAirDuctStyleDescription(5, L"Odd", section).createSectionContour(), std::runtime_error);
}

TEST(SegmentStyle, ComparesWhatItSays)
{
    PipeParameters parameters;
    CMepPipeStyleDescription pipe(5, L"Steel", parameters);
    // The shift is within the tolerance, so the next two checks show that the id is ignored and
    // the name is not.
    parameters.outerDiameter = parameters.outerDiameter + 1e-9;
    EXPECT_TRUE(CMepPipeStyleDescription(6, L"Steel", parameters) == pipe);
    EXPECT_FALSE(CMepPipeStyleDescription(5, L"Copper", parameters) == pipe);
    parameters.materialId = 7;
    pipe.setParameters(parameters);
    EXPECT_FALSE(CMepPipeStyleDescription(5, L"Steel", {}) == pipe);

    // The material is reset only if the style uses the given one, and the result tells whether it
    // did. Here 5 leaves 7 in place, then 7 falls back to material 1.
    EXPECT_FALSE(pipe.resetMaterial(5));
    EXPECT_EQ(pipe.getMaterialId(), 7u);
    EXPECT_TRUE(pipe.resetMaterial(7));
    EXPECT_EQ(pipe.getMaterialId(), 1u);

    EXPECT_THROW(pipe.setPorts({pipe.getPorts()[0]}), std::runtime_error);
    // The refused list of one port leaves the former two in place.
    EXPECT_EQ(pipe.getPorts().size(), 2u);

    CConductorStyleDescription cable(5, L"Cable", {}), other(6, L"Cable", {});
    EXPECT_TRUE(cable == other);
    // User attributes count in equality, so one added value is enough to make otherwise equal
    // cables differ.
    other.getUserAttributes().setUserAttribute(createGuid(), UserAttributeValue(std::in_place_index<1>, 1.5));
    EXPECT_FALSE(cable == other);
}

TEST(SegmentStyle, SpeaksOfConductors)
{
    const NumberedTexts texts;
    EXPECT_EQ(CConductorStyleDescription::getConductorMaterialText(texts, 1), L"282");
    EXPECT_EQ(CConductorStyleDescription::getInsulationMaterialText(texts, 3), L"286");
    // Voltage texts are plain numbers and need no text source. Valid indices run from 0 to 4, and
    // 5 throws.
    EXPECT_EQ(CConductorStyleDescription::getVoltageText(0), L"0.66");
    EXPECT_EQ(CConductorStyleDescription::getVoltageText(4), L"10");
    EXPECT_THROW(CConductorStyleDescription::getVoltageText(5), std::runtime_error);
}
