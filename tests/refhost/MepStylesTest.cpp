#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/mep/StyleReader.h"
#include "refhost/Project.h"

#include <gtest/gtest.h>

using namespace aec;

namespace {

template <class Style>
void expectBodies(refhost::Project& project, eStyleType type, int categories)
{
    auto& styles = project.styles().getStyles<Style>();
    for (int category = 0; category < categories; ++category) {
        const std::uint32_t id = styles.takeNextId();
        styles.addStyles({{id, Style(typename Style::Category(category))}});
        const auto body = project.styles().getStyleSolid(type, id);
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
    EXPECT_TRUE(project.styles().getStyleSolid(eStyleType::eLightFixtureStyle, 1));
}
