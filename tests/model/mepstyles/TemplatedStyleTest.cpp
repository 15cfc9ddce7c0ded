/*
 * Checks styles that take their parameters from a template: which other styles they name, how
 * those ids are replaced, when two styles are equal and what template kind they have. A small
 * source hands out one board template, and a context made from it tells the queries which values
 * of a style are ids of other styles, and of what type. Two short tests at the end cover the
 * language fallback of texts and the names of colours.
 */
#include "model/mepstyles/TemplatedStyle.h"

#include "hostapi/IStyleTemplateSource.h"
#include "model/core/NamedColor.h"
#include "model/core/StyleTypes.h"

#include <gtest/gtest.h>

using namespace aec;

namespace {

// The leading bytes matter: c_coating starts with 01 and c_material with 02, so the coating is
// listed first although it is set after the material.
constexpr Guid c_template = guidFromString("00000000-0000-0000-0000-000000000001"),
               c_material = guidFromString("02000000-0000-0000-0000-000000000000"),
               c_coating = guidFromString("01000000-0000-0000-0000-000000000000"),
               c_cable = guidFromString("00000000-0000-0000-0000-000000000004"),
               c_power = guidFromString("00000000-0000-0000-0000-000000000005");

// One template, of a board with two materials, a cable and a power.
class Templates final : public IStyleTemplateSource
{
public:
    Templates()
    {
        // Defines a parameter whose value is the id of a style of the given type. c_power gets a
        // plain number instead, so its value isn't taken for an id.
        const auto names = [](eStyleType type) {
            StyleParamDefinition definition;
            definition.styleType = type;
            return definition;
        };
        board.setParamDefinition(c_material, names(eStyleType::eSandwiches));
        board.setParamDefinition(c_coating, names(eStyleType::eSandwiches));
        board.setParamDefinition(c_cable, names(eStyleType::eConductorStyle));
        board.setParamDefinition(c_power, NumberParamDefinition<double>());
        board.setTemplateKindId(getDistributionBoardKindId(7));
    }
    // Gives the board for whatever id is asked, so an empty result for a style without a template
    // can't come from here.
    const CStyleTemplate& getStyleTemplate(const Guid&) const override { return board; }

    CStyleTemplate board;
};

// Material and cable share the id 5 but name styles of different types. A replacement that went by
// the number alone would change both.
CTemplatedStyle makeBoard()
{
    CTemplatedStyle style(getStyleTypeGuid(eStyleType::eDistributionBoardStyle), L"Board");
    style.setTemplateId(c_template);
    style.setParamValue(c_material, StyleIdValue(5));
    style.setParamValue(c_coating, StyleIdValue(6));
    style.setParamValue(c_cable, StyleIdValue(5));
    style.setParamValue(c_power, 2.5);
    return style;
}

} // namespace

TEST(TemplatedStyle, NamesOtherStylesByItsParameters)
{
    const Templates templates;
    const SubStyleContext context = getSubStyleContext(templates);
    CTemplatedStyle style = makeBoard();
    const auto materials = [&] { return getSubStyleIds(context, eStyleType::eSandwiches, style); };
    EXPECT_EQ(materials(), (std::vector{6, 5})) << "in the order of the ids' bytes";

    // Both entries apply to the old ids: the material goes from 5 to 6, the coating from 6 to 7.
    // Done one after the other, the material would end as 7 too.
    replaceSubStyleIds(context, style, eStyleType::eSandwiches, {{5, 6}, {6, 7}});
    EXPECT_EQ(materials(), (std::vector{7, 6}));
    EXPECT_EQ(getSubStyleIds(context, eStyleType::eConductorStyle, style), (std::vector{5}));

    // The style now holds 7 and 6. The first map lacks the 6 and the second sends it to 0, which
    // StyleIdValue refuses. Either way the 7 must stay as well: a replacement happens whole or not
    // at all.
    EXPECT_THROW(replaceSubStyleIds(context, style, eStyleType::eSandwiches, {{7, 8}}), std::runtime_error);
    EXPECT_THROW(replaceSubStyleIds(context, style, eStyleType::eSandwiches, {{7, 8}, {6, 0}}), std::runtime_error);
    EXPECT_EQ(materials(), (std::vector{7, 6}));

    // Without a template no value counts as a style id, so even an empty map covers what is in
    // use.
    style.setTemplateId({});
    EXPECT_TRUE(materials().empty());
    replaceSubStyleIds(context, style, eStyleType::eSandwiches, {});

    // A plain integer where the template wants a style id throws instead of being skipped.
    CTemplatedStyle odd = makeBoard();
    odd.setParamValue(c_material, 5);
    EXPECT_THROW(getSubStyleIds(context, eStyleType::eSandwiches, odd), std::bad_variant_access);
    CTemplatedStyle empty(Guid{});
    empty.setTemplateId(c_template);
    EXPECT_THROW(getSubStyleIds(context, eStyleType::eSandwiches, empty), std::out_of_range);
}

TEST(TemplatedStyle, ComparesValuesExactly)
{
    CTemplatedStyle style = makeBoard(), copy = style;
    // Identity doesn't take part in the comparison, only content does.
    copy.setId(9);
    copy.setGuid(createGuid());
    EXPECT_TRUE(style == copy);
    copy.setParamValue(c_power, 2.5 + 1e-10);
    EXPECT_FALSE(style == copy);

    const auto text = makeParamValue<eTemplateParam::Text>("A");
    EXPECT_EQ(text, makeParamValue<eTemplateParam::Text>("A"));
    // The kind of a parameter is part of its value, so equal characters are not enough.
    EXPECT_NE(text, makeParamValue<eTemplateParam::ListItem>("A"));
    EXPECT_THROW(StyleIdValue(0), std::runtime_error);
}

TEST(TemplatedStyle, IsOfTheKindOfItsTemplate)
{
    const Templates templates;
    CTemplatedStyle style = makeBoard();
    const auto type = eStyleType::eDistributionBoardStyle;
    EXPECT_EQ(getTemplateKindId(templates, type, style), getDistributionBoardKindId(7));
    // The kind came from the template, number 7 of the boards. Without one, a fixed kind takes its
    // place.
    style.setTemplateId({});
    EXPECT_EQ(guidToString(getTemplateKindId(templates, type, style)), "1a3db232-3b8c-4979-b6ba-442709866103");

    // The sizes are pinned, so a change to the permitted kinds has to be repeated here. Being
    // sets, they would also come out smaller if an id were listed twice.
    const std::pair<eStyleType, std::size_t> kinds[] = {{eStyleType::eSandwiches, 0},
                                                        {eStyleType::eLightFixtureStyle, 5},
                                                        {eStyleType::eWiringAccessoryStyle, 22},
                                                        {eStyleType::eDistributionBoardStyle, 11}};
    for (const auto& [styleType, count] : kinds) {
        const std::set<Guid> permitted = getPermittedTemplateKindIds(styleType);
        EXPECT_EQ(permitted.size(), count);
        EXPECT_FALSE(permitted.contains(Guid{})) << "a text that is no GUID";
        EXPECT_EQ(permitted.contains(getDefaultTemplateKindId(styleType)), count > 0);
    }
}

TEST(LocalizedString, FallsBackToOtherLanguages)
{
    CLocalizedString text;
    EXPECT_EQ(text.get(), L"");
    // The languages are filled from the last resort upwards, so each new text hides the one
    // before: first invariant, then system, then that of the user interface.
    text.set(CLocale::invariant(), L"lamp");
    EXPECT_EQ(text.get(), L"lamp");
    text.set(CLocale::system(), L"Lamp");
    EXPECT_EQ(text.get(), L"Lamp");
    text.set(L"Light");
    EXPECT_EQ(text.get(), L"Light");
    EXPECT_EQ(text.get(CLocale::invariant()), L"lamp");
    // Setting an empty text removes the entry, which lets the system's text show again.
    text.set(L"");
    EXPECT_EQ(text.get(), L"Lamp");
    EXPECT_FALSE(text.contains(CLocale::ui()));
    EXPECT_TRUE(CLocalizedString(L"").empty());
}

TEST(NamedColor, IsNamedAfterItsComponents)
{
    // 0A, 80 and FF are 10, 128 and 255; the leading FF is not part of the name.
    EXPECT_EQ(NamedColor(0xFF0A80FF).name, L"10, 128, 255");
    EXPECT_FALSE(NamedColor(0xFF0A80FF).isGivenName);
    EXPECT_TRUE(NamedColor(0, L"Black").isGivenName);
}
