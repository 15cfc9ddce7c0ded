/*
 * Checks that the styles of pipe, air, plumbing and equipment objects yield solids in the
 * reference host, and that some of these have the right size. Both tests add a style to a new
 * project and ask its style storage for the solid by type and id. The first goes through the
 * categories and wants a volume, the second compares bounding boxes.
 */
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/mep/StyleReader.h"
#include "refhost/Project.h"

#include <gtest/gtest.h>

using namespace aec;

namespace {

// Casts the numbers from 0 to categories - 1 to the category type of the style, so the count
// passed in has to go along with the enum: a category added at its end is tested only when the
// count is raised.
template <class Style>
void expectBodies(refhost::Project& project, eStyleType type, int categories)
{
    auto& styles = project.styles().getStyles<Style>();
    for (int category = 0; category < categories; ++category) {
        const std::uint32_t id = styles.takeNextId();
        styles.addStyles({{id, Style(typename Style::Category(category))}});
        const auto body = project.styles().getStyleSolid(type, id);
        // A failure leaves only this function, so the types after it are still tested. The message
        // names the category, which the loop would otherwise hide.
        ASSERT_TRUE(body) << "type " << int(type) << ", category " << category;
        EXPECT_GT(body->GetVolume(), 0);
    }
}

} // namespace

TEST(MepStyles, HaveBodiesInTheReferenceHost)
{
    refhost::Project project;
    expectBodies<CPipeAccessoryStyle>(project, eStyleType::ePipeAccessoryStyle, 18);
    expectBodies<CPipeComponentStyle>(project, eStyleType::ePipeComponentStyle, 9);
    expectBodies<CAirAccessoryStyle>(project, eStyleType::eAirAccessoryStyle, 10);
    expectBodies<CAirComponentStyle>(project, eStyleType::eAirComponentStyle, 8);
    expectBodies<CMepEquipment2Style>(project, eStyleType::eMepEquipmentStyle, 10);
    expectBodies<CAirEquipmentStyle>(project, eStyleType::eAirEquipmentStyle, 7);
    expectBodies<CPlumbingFixtureStyle>(project, eStyleType::ePlumbingFixtureStyle, 10);
    // No style is added for this one: style 1 has to come with the project itself.
    EXPECT_TRUE(project.styles().getStyleSolid(eStyleType::eLightFixtureStyle, 1));
}

TEST(MepStyles, AreAsLargeAsTheySay)
{
    refhost::Project project;
    // Rounds the box to whole numbers, so that the sizes can be compared with == in spite of small
    // errors in the geometry.
    const auto getSize = [&](eStyleType type, const auto& style) {
        const MbCube box = project.styles().getStyleSolid(type, project.styles().add(style))->GetGabarit();
        return std::array{std::round(box.GetLengthX()), std::round(box.GetLengthY()), std::round(box.GetLengthZ())};
    };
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
    // The branch sticks out on one side only, hence 40 and not 60 across the run.
    EXPECT_EQ(getFitting(ePipeComponentCategory::Tee), (Size{60, 40, 20}));                  // flush on the back
    EXPECT_EQ(getFitting(ePipeComponentCategory::Bend), (Size{40, 40, 20}));
    EXPECT_EQ(getFitting(ePipeComponentCategory::Coupling), (Size{30, 20, 20}));
}
