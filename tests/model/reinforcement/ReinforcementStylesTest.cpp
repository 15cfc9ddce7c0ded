/*
 * Checks the parameter tables of reinforcement and the styles built on them. A style starts from
 * the defaults of its unit type, and some of its parameters hold ids of other styles, which can be
 * remapped to new ids or reset to the default. The tests reach a style both directly and through
 * its creator and the general style interface, then change its type to see which values carry
 * over.
 */
#include "hostapi/IMui.h"
#include "model/reinforcement/ReinforcementUnitStyle.h"

#include <gtest/gtest.h>

using namespace aec;

using Keys = std::set<int>;

TEST(ReinforcementParameters, KnowTheirDefaults)
{
    size_t count = 0;
    // The sum guards all fourteen tables at once: a key added to or dropped from one of them
    // shifts the total of 246.
    for (int kind = 1; kind <= 11; ++kind)
        count += getReinforcementParameters(ReinforcementHostKind(kind))->defaultValues.size();
    for (int type = 1; type <= 3; ++type)
        count += getReinforcementParameters(ReinforcementUnitType(type))->defaultValues.size();
    EXPECT_EQ(count, 246u);

    const ReinforcementParameters& floor = *getReinforcementParameters(ReinforcementHostKind::Floor);
    EXPECT_EQ(floor.unitStyleKeys, (Keys{23, 24, 25, 26, 27, 30, 33}));
    EXPECT_EQ(floor.defaultValues.at(33), CValue(2));
    EXPECT_EQ(floor.defaultValues.at(28), CValue(500.));
    EXPECT_FALSE(getReinforcementParameters(ReinforcementHostKind::None));
    EXPECT_THROW(getReinforcementParameters(ReinforcementHostKind(12)), std::runtime_error);
    EXPECT_THROW(getReinforcementParameters(ReinforcementUnitType(4)), std::runtime_error);
}

TEST(ReinforcementUnitStyle, FollowsTheStylesThatItNames)
{
    CReinforcementUnitStyle style(ReinforcementUnitType::Rebar);
    // Mapping 1 to 1 is no change and gives false. Mapping 1 to 12 moves Sandwich but not
    // ReinforcementClass, which also holds 1 but refers to styles of another type.
    EXPECT_FALSE(style.remapStyleReferences(eStyleType::eSandwiches, {{1, 1}}));
    EXPECT_TRUE(style.remapStyleReferences(eStyleType::eSandwiches, {{1, 12}}));
    EXPECT_EQ(style.getParameter(RebarParameter::Sandwich), CValue(12));
    EXPECT_EQ(style.getParameter(RebarParameter::ReinforcementClass), CValue(1));

    EXPECT_FALSE(style.resetReferencesToStyle(eStyleType::eSandwiches, 7));
    EXPECT_TRUE(style.resetReferencesToStyle(eStyleType::eSandwiches, 12));
    EXPECT_EQ(style.getParameter(RebarParameter::Sandwich), CValue(1));
    EXPECT_FALSE(style.resetReferencesToStyle(eStyleType::eReinforcementUnitStyle, 1));
    EXPECT_THROW(style.resetReferencesToStyle(eStyleType::eDoorStyle, 1), std::runtime_error);

    // Nothing changes when a parameter is missing.
    CReinforcementUnitStyle grid(ReinforcementUnitType::Grid);
    // Key 4 holds 1, the very id that the map turns into 5, so a 5 afterwards would betray a remap
    // that stopped halfway.
    grid.setParameters({{4, 1}});
    EXPECT_THROW(grid.remapStyleReferences(eStyleType::eReinforcementUnitStyle, {{1, 5}}), std::runtime_error);
    EXPECT_EQ(grid.getParameter(4), CValue(1));
}

TEST(ReinforcementUnitStyle, IsEditedByHostsThatDoNotKnowIt)
{
    const struct : IMui
    {
        // The id goes into the text, so a check can tell which text was asked for.
        std::wstring getText(std::uint32_t id) const override { return L"text " + std::to_wstring(id); }
        std::wstring formatText(std::uint32_t, const std::vector<std::wstring>&) const override { return {}; }
    } texts;
    const CReinforcementUnitStyleCreator creator(texts);
    EXPECT_EQ(creator.getStyleKindName(), L"text 149");

    const std::shared_ptr<IParametricStyle> style = creator.create(L"Stirrups", ReinforcementUnitType::Cage);
    EXPECT_EQ(getReinforcementUnitType(*style), ReinforcementUnitType::Cage);
    EXPECT_EQ(style->getName(), L"Stirrups");
    EXPECT_EQ(style->getId(), 0u);
    EXPECT_TRUE(style->remapStyleReferences(eStyleType::eReinforcementUnitStyle, {{1, 5}}));
    const auto& cage = dynamic_cast<const CReinforcementUnitStyle&>(*style);
    // The map knows only 1, so a 5 under every key means that these references all began as 1.
    for (const int key : cage.getUnitStyleKeys())
        EXPECT_EQ(cage.getParameter(key), CValue(5));
}

TEST(ReinforcementUnitStyle, IsWholeAfterAChangeOfItsType)
{
    CReinforcementUnitStyle style(ReinforcementUnitType::Cage, 5, L"Cage");
    style.setParameter(2, 8);
    style.getUserAttributes().setUserAttribute(guidFromString("df67fd2f-bbd3-4810-a132-1451769d5e51"), {});
    style.setType(ReinforcementUnitType::Rebar);
    EXPECT_EQ(style.getParameter(RebarParameter::Diameter), CValue(10.)); // was a text
    EXPECT_EQ(style.getParameter(RebarParameter::Sandwich), CValue(8));
    EXPECT_TRUE(style.getUserAttributes().getUserAttributes().empty());
    // The map knows only 0, so true means that the class now holds 0, where a new rebar style has
    // 1.
    EXPECT_TRUE(style.remapStyleReferences(eStyleType::eReinforcementClass, {{0, 3}}));
    EXPECT_THROW(CReinforcementUnitStyle().getParameter(3), std::out_of_range);

    // Equality leaves out the id, here 6 against 7, but not the parameters.
    CReinforcementUnitStyle other(ReinforcementUnitType::Rebar, 6), same(ReinforcementUnitType::Rebar, 7);
    EXPECT_TRUE(other == same);
    same.setParameter(RebarParameter::Diameter, 12.);
    EXPECT_FALSE(other == same);
}
