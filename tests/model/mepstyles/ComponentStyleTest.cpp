/*
 * Builds styles by category and checks what they carry: their record, ports, rotation, equality
 * and base placement. A template helper turns a new style of each category into one line of text,
 * so a whole family is compared with a single table. The other tests change one part of a style
 * and look at the rest. Category, record and connectors are separate state: setting one leaves the
 * others as they were until resetParametricsAndConnectors or updateConnectorPlacements is called.
 */
#include "model/mepstyles/AirAccessoryStyle.h"
#include "model/mepstyles/AirComponentStyle.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/ConnectorText.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"

#include <gtest/gtest.h>

using namespace aec;

namespace {

// Answers each number with itself.
class Numbers final : public IMui
{
    // The number comes back as decimal digits, so a row of the tables shows which text was asked
    // for and doesn't depend on a language.
    std::wstring getText(std::uint32_t id) const override { return std::to_wstring(id); }
    std::wstring formatText(std::uint32_t id, const std::vector<std::wstring>&) const override { return getText(id); }
};

// Writes one port as kind, connector type, size, flow direction and system type: "pipe 4 15 1 21"
// has connector type 4, nominal diameter 15, flow direction 1 and system type 21. The connector
// type has to be present, as it is read without a check. A port that is neither pipe nor air gives
// an empty text.
std::string portText(const PortParameters& port)
{
    std::ostringstream text;
    const auto common = [&](const auto& p) {
        // A missing flow direction is written as -1, which keeps it apart from the direction
        // numbered 0.
        text << ' ' << (p.oFlowDirection ? int(*p.oFlowDirection) : -1) << ' ' << int(p.systemType);
    };
    if (const auto* pipe = std::get_if<PipePortParameters>(&port)) {
        text << "pipe " << int(*pipe->oConnectorType) << ' ' << pipe->getNominalDiameter().value_or(0);
        common(*pipe);
    } else if (const auto* air = std::get_if<AirPortParameters>(&port)) {
        // Only the width of the section gets into the text, so a duct of 800 by 400 shows as 800
        // and a change of its height wouldn't show here.
        const MbRect section = getSectionRect(air->channelGeometry);
        text << (isDiameter(air->channelGeometry) ? "round " : "rectangular ") << int(*air->oConnectorType) << ' '
             << section.Width();
        common(*air);
    }
    return text.str();
}

// What a new style of each category has: the number of its name, the index of its record, and its ports as joint, size,
// flow direction and system type.
template <class Style>
std::vector<std::string> describeCategories(int count)
{
    std::vector<std::string> rows;
    for (int category = 0; category < count; ++category) {
        // The loop casts plain numbers to categories, so the categories have to be numbered from 0
        // without gaps. The order of the rows is therefore the order of the category's values.
        const Style style{typename Style::Category(category)};
        std::ostringstream row;
        const std::wstring name = Style::getCategoryName(style.getCategory(), Numbers());
        // Copying wide characters one by one into a narrow string works because the name consists
        // of digits here. The index in brackets is the position of the record's type in the
        // variant, which needn't equal the category.
        row << std::string(name.begin(), name.end()) << " [" << style.getParametrics().index() << ']';
        // The question comes first because getConnectors throws on a style that has no connectors,
        // as a new boiler does in a test below.
        if (style.hasConnectors())
            for (const Connector& connector : style.getConnectors())
                row << "; " << portText(connector.portParameters);
        rows.push_back(row.str());
    }
    // The count is the first number past the last category. That it throws proves that the table
    // covers all categories: a category added later makes this fail until it has a row.
    EXPECT_THROW(Style{typename Style::Category(count)}, std::runtime_error);
    EXPECT_THROW(Style::getCategoryName(typename Style::Category(count), Numbers()), std::runtime_error);
    return rows;
}

using Rows = std::vector<std::string>;

} // namespace

TEST(ComponentStyles, HaveARecordAndPortsForEachCategory)
{
    // Names and record indexes leave the order of the categories here: category 6 has name 825 and
    // record 8, while category 7 has name 823 and record 6. Sorting the rows by either number
    // would break the match with the categories.
    EXPECT_EQ(describeCategories<CPipeAccessoryStyle>(18),
              (Rows{"817 [0]", "818 [1]; pipe 0 20 0 21; pipe 0 20 0 21", "819 [2]; pipe 0 20 0 21; pipe 0 20 0 21",
                    "820 [3]; pipe 0 20 1 21; pipe 0 20 2 21", "821 [4]; pipe 0 20 1 21; pipe 0 20 2 21",
                    "822 [5]; pipe 0 20 1 21; pipe 0 20 2 21", "825 [8]; pipe 4 15 1 21; pipe 4 15 2 21",
                    "823 [6]; pipe 4 15 1 21; pipe 4 15 2 21", "824 [7]; pipe 4 15 1 21; pipe 4 15 2 21",
                    "827 [10]; pipe 4 15 1 21; pipe 4 15 2 21", "832 [15]; pipe 4 15 1 21; pipe 4 15 2 21",
                    "828 [11]; pipe 4 15 1 21", "829 [12]; pipe 4 15 1 21; pipe 4 15 2 21", "831 [14]; pipe 4 8 0 21",
                    "830 [13]; pipe 4 15 1 21; pipe 4 15 2 21", "833 [16]; pipe 1 50 0 21; pipe 1 50 0 21",
                    "834 [17]; pipe 4 8 0 21", "826 [9]; pipe 4 15 1 21; pipe 4 15 2 21"}));

    EXPECT_EQ(
        describeCategories<CPipeComponentStyle>(9),
        (Rows{"853 [0]", "854 [1]; pipe 0 20 0 21; pipe 0 20 0 21",
              "855 [2]; pipe 0 20 0 21; pipe 0 20 0 21; pipe 0 20 0 21", "856 [3]; pipe 0 25 0 21; pipe 0 20 0 21",
              "857 [4]; pipe 0 20 0 21; pipe 0 20 0 21", "858 [5]; pipe 0 20 0 21; pipe 0 20 0 21",
              "859 [6]; pipe 0 20 0 21", "860 [7]; pipe 0 20 0 21; pipe 0 20 0 21; pipe 0 20 0 21; pipe 0 20 0 21",
              "861 [8]; pipe 3 110 0 21; pipe 3 110 0 21"}));

    EXPECT_EQ(
        describeCategories<CAirAccessoryStyle>(10),
        (Rows{"817 [0]", "835 [1]; round 1 100 1 21; round 1 100 2 21", "836 [2]; round 1 100 0 21; round 1 100 0 21",
              "839 [3]; round 1 100 0 21; round 1 100 0 21", "840 [4]; rectangular 1 100 0 21; rectangular 1 100 0 21",
              "838 [5]; round 1 100 0 21; round 1 100 0 21", "837 [6]; round 1 100 0 21; round 1 100 0 21",
              "841 [7]; round 1 100 1 21; round 1 100 2 21", "842 [8]; round 1 100 1 12; round 1 100 2 12",
              "843 [9]; round 1 100 1 12; round 1 100 2 12"}));

    EXPECT_EQ(describeCategories<CAirComponentStyle>(8),
              (Rows{"871 [0]", "872 [1]; round 1 100 0 21", "873 [2]; round 1 200 0 21; round 1 100 0 21",
                    "874 [3]; round 1 100 0 21; round 1 100 0 21",
                    "875 [4]; round 1 100 0 21; round 1 100 0 21; round 1 100 0 21",
                    "878 [5]; round 1 100 0 21; round 1 100 0 21",
                    "877 [6]; round 1 100 0 21; round 1 100 0 21; round 1 100 0 21; round 1 100 0 21",
                    "876 [7]; round 1 100 0 21; round 1 100 0 21"}));

    // The indexes 2, 6, 7 and 9 are missing because no new style starts with those records. The
    // variant has more alternatives than there are categories.
    EXPECT_EQ(
        describeCategories<CAirEquipmentStyle>(7),
        (Rows{"773 [0]", "774 [1]; round 1 100 3 21", "775 [3]; round 1 100 3 21",
              "776 [4]; round 1 100 1 12; round 1 100 2 13",
              "777 [5]; rectangular 2 800 1 12; rectangular 2 800 2 12; rectangular 2 800 1 13; rectangular 2 800 2 13",
              "778 [8]; round 4 315 1 21; rectangular 4 220 2 21", "779 [10]; round 1 160 1 21"}));

    EXPECT_EQ(describeCategories<CPlumbingFixtureStyle>(10),
              (Rows{"329 [0]", "330 [1]; pipe 3 100 2 2; pipe 4 20 1 0", "331 [3]; pipe 3 50 2 2",
                    "332 [5]; pipe 3 50 2 2", "333 [7]; pipe 3 50 2 21", "334 [9]; pipe 3 50 2 2",
                    "335 [11]; pipe 3 50 2 21", "336 [13]; pipe 3 100 2 7", "337 [15]; pipe 3 50 2 2; pipe 4 20 1 0",
                    "338 [17]; pipe 3 50 2 2; pipe 4 20 1 0"}));

    // No ports follow the index, because a new style of this family has no connectors until they
    // are set.
    EXPECT_EQ(describeCategories<CMepEquipment2Style>(10),
              (Rows{"761 [0]", "752 [1]", "753 [2]", "754 [3]", "755 [4]", "756 [8]", "757 [10]", "758 [12]",
                    "759 [14]", "760 [16]"}));
}

TEST(ComponentStyles, TurnOnTheirRouteUnlessABranchPointsElsewhere)
{
    CPipeAccessoryStyle valve(ePipeAccessoryCategory::BallValve);
    EXPECT_TRUE(valve.isRotatable());
    // getParametrics gives access to the record inside the style, so this assignment changes the
    // valve itself. std::get throws if the style holds a record of another type. The category
    // stays BallValve, which shows that the answer depends on the record's form as well.
    std::get<PipeAccessoryBallValveParametrics>(valve.getParametrics()).ballValveType = eValveForm::Angled;
    EXPECT_FALSE(valve.isRotatable());
    EXPECT_FALSE(CPipeAccessoryStyle().isRotatable());

    CPipeAccessoryStyle gauge(ePipeAccessoryCategory::Manometer);
    // The X axis of the rotation placement follows the way the gauge's port points: down for a new
    // one, and along X once the connection is at the side. ParametricsTest.cpp expects the same
    // two directions from the record's connector.
    EXPECT_EQ(gauge.getRotationPlacement().GetAxisX(), -MbVector3D::zAxis);
    std::get<PipeAccessoryManometerParametrics>(gauge.getParametrics()).connectionKind =
        PipeAccessoryManometerParametrics::eConnectionKind::AtSide;
    EXPECT_EQ(gauge.getRotationPlacement().GetAxisX(), MbVector3D::xAxis);

    // The style that is passed in serves only to deduce the type. Each character of the result
    // belongs to the category of the same number, so "000001001" means that categories 5 and 8 can
    // turn.
    const auto rotatable = []<class Style>(const Style&, int count) {
        std::string flags;
        for (int category = 0; category < count; ++category)
            flags += Style(typename Style::Category(category)).isRotatable() ? '1' : '0';
        return flags;
    };
    EXPECT_EQ(rotatable(CPipeAccessoryStyle(), 18), "011111110111111111") << "a new relief valve is angled";
    EXPECT_EQ(rotatable(CPipeComponentStyle(), 9), "000001001");
    EXPECT_EQ(rotatable(CAirAccessoryStyle(), 10), "0111111111");
    EXPECT_EQ(rotatable(CAirComponentStyle(), 8), "01100101");
}

TEST(ComponentStyles, MoveTheirConnectorsAfterTheParameters)
{
    CAirComponentStyle tee(eAirComponentCategory::Tee);
    // This is a copy to edit. The new diameter reaches the style through setConnectors.
    std::vector<Connector> connectors = tee.getConnectors();
    std::get<AirPortParameters>(connectors[2].portParameters).channelGeometry = Diameter{80};
    tee.setConnectors(connectors);
    std::get<AirComponentTeeParametrics>(tee.getParametrics()).thirdPortLength = 70;
    // A changed length doesn't move the connectors by itself; this call does. It rewrites the
    // placements and leaves the port data alone, so the third connector goes to y = -70 and keeps
    // its diameter of 80.
    tee.updateConnectorPlacements();
    EXPECT_EQ(placementText(tee.getConnectors()), "(-100, 0, 0) -X; (100, 0, 0) +X; (0, -70, 0) -Y");
    EXPECT_EQ(tee.getConnectors()[2].portParameters, connectors[2].portParameters);

    // The new record doesn't replace the connectors, so the three of the tee are still there. The
    // update refuses to place them by a cap's record instead of dropping some.
    tee.setParametrics(AirComponentCapParametrics());
    EXPECT_THROW(tee.updateConnectorPlacements(), std::runtime_error);
}

TEST(ComponentStyles, CompareWithoutTheirIds)
{
    CPipeAccessoryStyle a(ePipeAccessoryCategory::CheckValve);
    a.setName(L"DN 20");
    CPipeAccessoryStyle b = a;
    // Id and guid say which entry a style is, not what it is like, so a copy with other ones still
    // counts as equal.
    b.setId(7);
    b.setGuid(createGuid());
    EXPECT_TRUE(a == b);

    // Each change is made to a fresh copy of the same style, so a difference can come from that
    // change alone.
    const auto differs = [&](auto change) {
        CPipeAccessoryStyle changed = a;
        change(changed);
        return !(changed == a);
    };
    // Names are compared with regard to case.
    EXPECT_TRUE(differs([](auto& style) { style.setName(L"dn 20"); }));
    EXPECT_TRUE(differs([](auto& style) { style.setMaterialId(2); }));
    EXPECT_TRUE(differs([](auto& style) { style.setCategory(ePipeAccessoryCategory::Valve); }));
    EXPECT_TRUE(differs([](auto& style) { style.setParametrics(PipeAccessoryOtherParametrics()); }));
    EXPECT_TRUE(differs([](auto& style) {
        // The same two connectors in the other order make a different style, because a connector's
        // position in the list tells which port it is.
        style.setConnectors(std::vector{style.getConnectors()[1], style.getConnectors()[0]});
    }));
    EXPECT_TRUE(differs([](auto& style) { style.getUserAttributeContainer().setUserAttribute(createGuid(), 5); }));
}

TEST(EquipmentStyles, WithAStoredBodyBelongToNoSystemInParticular)
{
    using Systems = std::vector<eSystemType>;
    CMepEquipment2Style pump(eMepEquipment2Category::Pump);
    EXPECT_EQ(pump.getAllowedSystemTypes().size(), 12u);
    EXPECT_EQ(pump.getGeometryId(), NoGeometryId);
    const CMepEquipment2Style copy = pump;
    // While the record is parametric, a body's id makes no difference to equality.
    pump.setGeometryId(createGuid());
    EXPECT_TRUE(pump == copy);

    // The kind of record alone doesn't decide: the style counts as parametric until it also has an
    // id. Code that swaps the record before the style is stored has to expect the old answer.
    pump.setParametrics(MepEquipment2NonparametricPumpParametrics());
    EXPECT_TRUE(pump.isParametric()) << "the host doesn't know it yet";
    pump.setId(2);
    EXPECT_FALSE(pump.isParametric());
    EXPECT_EQ(pump.getAllowedSystemTypes(), Systems{eSystemType::OtherPipes});
    // Losing the body doesn't turn the style back into a parametric one.
    pump.setGeometryId(NoGeometryId);
    EXPECT_FALSE(pump.isParametric()) << "the file that it came from had no body for it";
    const Guid body = createGuid();
    pump.setGeometryId(body);
    EXPECT_EQ(pump.getGeometryId(), body);

    CAirEquipmentStyle fan(eAirEquipmentCategory::Fan);
    EXPECT_EQ(fan.getAllowedSystemTypes().size(), 6u);
    EXPECT_EQ(fan.getBasePlacement().GetAxisZ(), -MbVector3D::yAxis);
    fan.setId(5);
    // With this record the fan loses its own base placement, whose Z axis pointed along -Y, and
    // falls back to the global one. Its six allowed systems shrink to one.
    fan.setParametrics(AirEquipmentNonparametricFanParametrics());
    EXPECT_EQ(fan.getAllowedSystemTypes(), Systems{eSystemType::OtherAir});
    EXPECT_EQ(fan.getBasePlacement(), MbPlacement3D::global);

    CPlumbingFixtureStyle sink(ePlumbingFixtureCategory::Sink);
    EXPECT_EQ(sink.getAllowedSystemTypes(), (Systems{eSystemType::Sewage, eSystemType::IndustrialSewage}));
}

TEST(EquipmentStyles, KeepConnectorsThatDontFollowFromParameters)
{
    CMepEquipment2Style boiler(eMepEquipment2Category::Boiler);
    EXPECT_FALSE(boiler.hasConnectors());
    EXPECT_THROW(boiler.getConnectors(), std::runtime_error);
    // The free function computes connectors from a record, and the style then stores them as its
    // own. From here on hasConnectors no longer depends on the record.
    boiler.setConnectors(getConnectors(boiler.getParametrics()));
    boiler.setCategory(eMepEquipment2Category::Pump);
    // The reset takes the pump's record but keeps the stored connectors: five are left from the
    // boiler, where a default pump's record would give two.
    boiler.resetParametricsAndConnectors();
    EXPECT_EQ(boiler.getConnectors().size(), 5u);

    CAirEquipmentStyle terminal(eAirEquipmentCategory::AirTerminal);
    terminal.setCategory(eAirEquipmentCategory::Other);
    terminal.resetParametricsAndConnectors();
    EXPECT_EQ(terminal.getConnectors().size(), 1u);

    CPlumbingFixtureStyle bidet(ePlumbingFixtureCategory::Bidet);
    EXPECT_EQ(placementText(bidet.getBasePlacement()), "(0, 0, 380) -Y");
    // Unlike the two families above, a plumbing fixture gives up its connectors in the reset. The
    // list is then empty, and reading it doesn't throw.
    bidet.setCategory(ePlumbingFixtureCategory::Other);
    bidet.resetParametricsAndConnectors();
    EXPECT_TRUE(bidet.getConnectors().empty());
    // No reset follows, so the style still holds the record of Other. The base placement comes
    // from that record and not from the category, hence the global one.
    bidet.setCategory(ePlumbingFixtureCategory::Bidet);
    EXPECT_EQ(bidet.getBasePlacement(), MbPlacement3D::global);
}
