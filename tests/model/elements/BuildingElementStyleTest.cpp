/*
 * Tests the material table and the scale of a building element style. The table stores materials
 * in numbered slots, and solids and faces refer to slot numbers, so replacing a material reaches
 * all its users.
 */
#include "model/elements/BuildingElementStyle.h"

#include <gmock/gmock.h>

using namespace aec;
using testing::ElementsAre;

TEST(BuildingElementMaterials, AreKeptInSlots)
{
    CBuildingElementMaterialsTable table;
    table.setSolidMaterial(0, 7);
    table.setFaceMaterial(5, 7);
    EXPECT_THAT(table.getMaterials(), ElementsAre(7));
    // Setting a material reuses a slot that holds it, but adding one appends a slot even for a
    // duplicate.
    EXPECT_EQ(table.addMaterial(7), 1);
    EXPECT_EQ(table.getSolidMaterials().at(0), 0);
    table.replaceMaterial(7, 9);
    EXPECT_THAT(table.getMaterials(), ElementsAre(9, 9));
    EXPECT_EQ(table.getFaceMaterial(5), 9);
    EXPECT_THROW(table.getFaceMaterial(0), std::out_of_range);

    CBuildingElementMaterialsTable a, b;
    a.setSolidMaterial(0, 7);
    a.setSolidMaterial(1, 9);
    b.setSolidMaterials({{1, 1}, {0, 0}});
    b.addMaterial(9);
    b.addMaterial(7);
    // The solids point to the same slots, but the slots hold 9 and 7 the other way round.
    EXPECT_NE(a, b);
    b.setMaterialAt(0, 7);
    b.setMaterialAt(1, 9);
    EXPECT_EQ(a, b);
}

TEST(BuildingElementStyle, KeepsItsProportions)
{
    CBuildingElementStyle style;
    const auto hasScale = [&](double x, double y, double z) {
        const MbVector3D& scale = style.getScale();
        return scale.x == x && scale.y == y && scale.z == z;
    };
    style.setKeepProportions(true);
    EXPECT_FALSE(style.setScale(1, 2, 1));
    EXPECT_TRUE(hasScale(1, 1, 1));
    style.setScaleY(2);
    EXPECT_TRUE(hasScale(2, 2, 2));
    style.setKeepProportions(false);
    EXPECT_TRUE(hasScale(2, 2, 2));
    style.setScaleZ(3);
    EXPECT_TRUE(hasScale(2, 2, 3));
    // Switching the lock on with an uneven scale resets it to 1; switching it off changes nothing.
    style.setKeepProportions(true);
    EXPECT_TRUE(hasScale(1, 1, 1));
}
