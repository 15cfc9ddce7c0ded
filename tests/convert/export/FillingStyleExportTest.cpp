/*
 * Checks what the looks of a door or window turn into, on one straight wall 5000 long in a small
 * building model. The door goes through the door style exporter, and its style and panel
 * properties are read back from the returned relation. The windows go no further than their
 * descriptors, which are compared while one of them changes. Styles, texts and attribute
 * definitions come from one test source that the fixture only points to.
 */
#include "convert/ExportFixture.h"
#include "convert/TestStyles.h"
#include "convert/export/materials/IfcDoorStyleExporter.h"
#include "ifc2x3/IfcDoorPanelProperties.h"
#include "ifc2x3/IfcDoorStyle.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "model/BuildingTest.h"
#include "model/openings/Door.h"
#include "model/openings/WallHoleCoupling.h"
#include "model/openings/Window.h"

using namespace aec;
using namespace aec::drawing;

namespace {

struct FillingStyles : test::BuildingTest
{
    test::TestStyles styles;
    test::ExportFixture fixture{{.styleSource = &styles, .texts = &styles, .userAttributeRegistry = &styles}};
    std::uint32_t wall = addWall(aecmath::LineSegment({0, 0}, {5000, 0}));
};

} // namespace

TEST_F(FillingStyles, SayNothingOfADoorWithoutOne)
{
    AttributeMap values;
    for (const NewAttribute& attribute : CDoor::c_attributes)
        values.emplace(attribute.code, 1);
    test::TestAttributes ofDoors(values);
    CDoor door({.attributeDescriptionMap = &ofDoors});
    door.setRepresentation({{.height = 2100, .width = 900}});
    door.updateBaseData({.point = {2000, 0, 0}, .supportWallId = wall}, model);
    styles.add(c_emptyStyleId, Sandwich());
    styles.add(c_emptyMaterialId, Material());
    CIfcDoorStyleExporter exporter(fixture.context);
    const auto relation = exporter.exportDoorStyle(door, createDescriptor(door, {}, model, styles), 0);
    const auto style = std::dynamic_pointer_cast<IfcDoorStyle>(relation->m_RelatingType);
    // A door with no style still gets a style with one property set. What nobody stated reads
    // NOTDEFINED or MIDDLE, and the width stays empty.
    EXPECT_TRUE(style->m_OperationType == IfcDoorStyleOperationEnum::NOTDEFINED);
    ASSERT_EQ(style->m_HasPropertySets.size(), 1u);
    const auto panel = std::dynamic_pointer_cast<IfcDoorPanelProperties>(style->m_HasPropertySets[0]);
    EXPECT_EQ(panel->m_Name, L"T965");
    EXPECT_TRUE(panel->m_PanelPosition == IfcDoorPanelPositionEnum::MIDDLE);
    EXPECT_FALSE(panel->m_PanelWidth);
}

// Equal windows share a body, but not with one that is only about to be made, or is turned round.
TEST_F(FillingStyles, AreSharedByEqualLooks)
{
    const auto addWindow = [&](double x) {
        auto window = std::make_unique<CWindow>(host);
        window->setRepresentation({{.height = 1000, .width = 1200}});
        window->updateBaseData({.point = {x, 0, 0}, .supportWallId = wall}, model);
        return model.create(std::move(window));
    };
    // Builds the descriptor anew from the model on each call, so a change made between two calls
    // is seen.
    const auto describe = [&](std::uint32_t id) {
        return createDescriptor(*shapeCast<CWindow>(model.get(id)), CWindowStyleDesc(), model, styles);
    };
    // Both are 1200 wide and 2000 apart, so they do not overlap and differ in position alone,
    // which must not count.
    const std::uint32_t first = addWindow(1000), second = addWindow(3000);
    EXPECT_TRUE(describe(first) == describe(second));
    model.setPhantom({second}, true);
    EXPECT_FALSE(describe(first) == describe(second));
    // Taken back first, so that the opening side is the only difference left to find.
    model.setPhantom({second}, false);
    shapeCast<CWindow>(model.getForModify(second))->setOpeningSide(2);
    EXPECT_FALSE(describe(first) == describe(second));
}
