/*
 * Checks how a layered build-up divides a total thickness among its layers, and what it tells of
 * them. A layer without a thickness is the variable one and takes what the others leave.
 */
#include "model/elements/Sandwich.h"

#include <gtest/gtest.h>

using namespace aec;

TEST(Sandwich, SharesTheThicknessOutAmongItsLayers)
{
    using Thicknesses = std::vector<double>;
    const std::nullopt_t variable = std::nullopt;
    const struct
    {
        const char* name;
        // Layers are served from the first to the last, and each gets at most what is left. With
        // 25 for {20, variable, 10} the first takes 20, the variable one has 25 - 30 < 0 and gets
        // 0, and the last is cut to 5.
        std::vector<std::optional<double>> layers;
        double total;
        Thicknesses expected;
    } cases[] = {
        {"the variable layer takes the rest", {100, variable, 50}, 400, {100, 250, 50}},
        {"the last layer is cut", {300, 200}, 400, {300, 100}},
        {"nothing is left for the variable layer", {100, variable}, 80, {80, 0}},
        {"what comes after an empty variable layer", {20, variable, 10}, 25, {20, 0, 5}},
        {"no thickness at all", {variable}, 0, {0}},
    };
    for (const auto& row : cases) {
        Sandwich sandwich;
        for (const auto& thickness : row.layers)
            sandwich._layers.push_back({5, thickness});
        EXPECT_EQ(sandwich.getLayerThicknesses(row.total), row.expected) << row.name;
    }
}

TEST(Sandwich, KnowsItsLayers)
{
    Sandwich wall{
        .id = 7, ._layers = {{2, 20}, {3, 5}, {4, std::nullopt}, {5, 10}}, .name = L"Wall", .sandwichType = 1};
    EXPECT_EQ(wall.getThicknessBeforeVariableLayer(), 25);
    EXPECT_EQ(wall.getThicknessAfterVariableLayer(), 10);
    EXPECT_EQ(wall.getDefinedThickness(), 35);
    EXPECT_EQ(wall.getVariableLayerMaterialId(), 4u);
    EXPECT_FALSE(wall.isOneLayer());
    EXPECT_THROW(wall.getOneLayerMaterialId(), std::runtime_error);

    Sandwich copy = wall;
    copy.id = 8;
    // The id doesn't count in a comparison, the type does.
    EXPECT_TRUE(copy == wall);
    copy.sandwichType = 0x10;
    EXPECT_FALSE(copy == wall);
    // With this type and four layers isOneLayer throws instead of answering. Once a single layer
    // is left, its material can be read under the same type.
    EXPECT_THROW(copy.isOneLayer(), std::runtime_error);
    copy._layers.resize(1);
    EXPECT_EQ(copy.getOneLayerMaterialId(), 2u);
    // The layer that is left has a fixed thickness of 20, so there is no variable one.
    EXPECT_THROW(copy.getVariableLayerMaterialId(), std::runtime_error);
}
