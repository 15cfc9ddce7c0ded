/*
 * Tests how a level formats its elevation and how its copies compare with it. Elevations are held
 * in millimetres and written in metres, and equality covers name and elevation but not the id.
 */
#include "model/elements/Level.h"
#include "model/TestAttributes.h"

using namespace aec;
using drawing::CLevel;

namespace {
struct Level : testing::Test
{
    test::TestAttributes attributes{{{eAttribute::LevelName, L"New"}}};
    CLevel level{{.attributeDescriptionMap = &attributes}};
};
} // namespace

TEST_F(Level, WritesItsElevationInMetres)
{
    // The text has three decimals after a comma, and the sign follows the rounded number: -0.4
    // rounds to zero and gets ±, while 12345.6 becomes 12,346.
    const std::pair<double, const wchar_t*> cases[] = {{3000, L"+3,000"},   {-1500, L"-1,500"}, {0, L"±0,000"},
                                                       {0.0004, L"±0,000"}, {-0.4, L"±0,000"},  {12345.6, L"+12,346"}};
    for (const auto& [elevation, text] : cases) {
        level.setElevation(elevation);
        EXPECT_EQ(level.formatElevation(), text) << elevation;
    }
}

TEST_F(Level, CopiesNameAndElevation)
{
    EXPECT_EQ(level.getName(), L"New");
    level.setName(L"Ground floor");
    level.setElevation(-300);
    level.setIdentity(100007, {}, {});

    // A clone keeps the id 100007, whereas cloneData yields an object without identity.
    const auto clone = level.clone(), data = level.cloneData();
    EXPECT_EQ(clone->getId(), 100007u);
    EXPECT_EQ(data->getId(), ReservedItemId::ItemNoName);
    for (const auto* copy : {clone.get(), data.get()}) {
        EXPECT_EQ(shapeCast<CLevel>(copy)->getElevation(), -300);
        EXPECT_TRUE(level.isEqual(*copy));
    }

    auto& other = static_cast<CLevel&>(*data);
    // Elevations are compared with a tolerance, so 1e-7 does not count as a change.
    other.setElevation(-300 + 1e-7);
    EXPECT_TRUE(level.isEqual(other));
    other.setElevation(-299);
    EXPECT_FALSE(level.isEqual(other));
    other.assign(level);
    EXPECT_TRUE(level.isEqual(other));
    other.setName(L"Cellar");
    EXPECT_FALSE(level.isEqual(other));
}
