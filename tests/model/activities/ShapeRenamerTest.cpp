/*
 * Checks that a new level gets the lowest number no other level uses. Each row fills the model
 * with named levels, renames a level outside the model and compares the name; a wall must be
 * refused.
 */
#include "model/activities/ShapeRenamer.h"
#include "hostapi/IMui.h"
#include "model/BuildingTest.h"

#include <gtest/gtest.h>

using namespace aec;

namespace {

struct Texts : IMui
{
    std::wstring getText(std::uint32_t) const override { return L""; }
    std::wstring formatText(std::uint32_t, const std::vector<std::wstring>& arguments) const override
    {
        // Puts the number after a fixed word, so the expected names depend on no real text
        // resource.
        return L"Level " + arguments.at(0);
    }
};

struct ShapeRenamer : test::BuildingTest
{};

} // namespace

TEST_F(ShapeRenamer, TakesTheFirstFreeNumber)
{
    const struct
    {
        // A number counts when it ends the name, whatever precedes it: "Storey-2" takes 2,
        // "Level-2 old" doesn't, and "12" takes 12, not 2.
        std::vector<std::wstring> names;
        std::wstring expected;
    } cases[] = {
        {{}, L"Level 1"},
        {{L"Level 1", L"Storey-2"}, L"Level 3"},
        {{L"Level 1", L"Level 3"}, L"Level 2"},
        {{L"Level 2"}, L"Level 1"},
        {{L"12", L"1"}, L"Level 2"},
        {{L"Attic", L"Level 1", L"Level-2 old"}, L"Level 2"},
        {{L"Level 1", L"Level 2", L"Level 2", L""}, L"Level 3"},
    };
    for (const auto& test : cases) {
        // Levels of the row before would still occupy their numbers.
        for (const std::uint32_t id : model.getAllIds())
            model.remove(id);
        for (const std::wstring& name : test.names)
            shapeCast<drawing::CLevel>(model.getForModify(addLevel(0)))->setName(name);
        drawing::CLevel level(host);
        EXPECT_TRUE(CShapeRenamer(model, Texts()).rename(level, 2));
        EXPECT_EQ(level.getName(), test.expected);
    }
    const std::uint32_t wall = addWall(aecmath::LineSegment({0, 0}, {1000, 0}));
    EXPECT_FALSE(CShapeRenamer(model, Texts()).rename(*model.getForModify(wall), 2));
}
