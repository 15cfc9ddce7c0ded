/*
 * Fills entities of the IFC model by hand, without a reader, and checks how attributes, selects
 * and the model itself behave. An attribute can be empty, take a plain value or share an object, a
 * select takes an entity or a typed value, and the model hands out numbers as entities are
 * inserted.
 */
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcCircle.h"
#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcSlab.h"
#include "ifc2x3/IfcTrimmedCurve.h"
#include "ifc2x3/IfcWallStandardCase.h"

#include <gtest/gtest.h>

TEST(IfcModel, AttributesTakeWhatTheSchemaAllows)
{
    IfcWall wall;
    EXPECT_TRUE(wall.m_Name == nullptr);
    EXPECT_EQ(textOf(wall.m_Name), L"");
    wall.m_Name = L"W-12";
    wall.m_ObjectType = wall.m_Name;
    EXPECT_EQ(textOf(wall.m_ObjectType), L"W-12");
    wall.m_Tag = std::make_shared<IfcIdentifier>(L"7");
    EXPECT_TRUE(wall.m_Tag == L"7");
    wall.m_Tag = nullptr;
    EXPECT_FALSE(wall.m_Tag);

    IfcSlab slab;
    slab.m_PredefinedType = IfcSlabTypeEnum::ROOF;
    EXPECT_TRUE(slab.m_PredefinedType == IfcSlabTypeEnum::ROOF);
    EXPECT_EQ(slab.m_PredefinedType->getStepText(), ".ROOF.");
    EXPECT_EQ(*IfcSlabTypeEnum::createObjectFromSTEP(L".BASESLAB."), IfcSlabTypeEnum::BASESLAB);
    EXPECT_EQ(IfcSlabTypeEnum::createObjectFromSTEP(L".CELLAR."), nullptr);
    // Cutting the character down to one byte would turn this into ROOF.
    EXPECT_EQ(IfcSlabTypeEnum::createObjectFromSTEP(L".R\u014FOF."), nullptr); // its low byte is an O

    IfcCircle circle;
    circle.m_Radius = 5;
    // The radius is a positive length, a narrower type than the one it goes into here; its 5
    // becomes 2.5 with the factor 0.5.
    const IfcPPOptional<IfcLengthMeasure> length = circle.m_Radius;
    EXPECT_EQ(length->getValue(0.5), 2.5);
}

TEST(IfcModel, SelectsHoldEntitiesAndValues)
{
    IfcPropertySingleValue property;
    property.m_NominalValue = IfcPositiveLengthMeasure(12.5);
    EXPECT_STREQ(property.m_NominalValue->className(), "IfcPositiveLengthMeasure");
    EXPECT_EQ(std::dynamic_pointer_cast<IfcLengthMeasure>(property.m_NominalValue)->m_value, 12.5);
    // The class counts and not the content: a length is no IfcReal although both hold a number.
    EXPECT_EQ(std::dynamic_pointer_cast<IfcReal>(property.m_NominalValue), nullptr);
    property.m_NominalValue = std::make_shared<IfcLabel>(L"EI 60");
    EXPECT_EQ(std::dynamic_pointer_cast<IfcLabel>(property.m_NominalValue)->m_value, L"EI 60");

    IfcTrimmedCurve curve;
    auto point = std::make_shared<IfcCartesianPoint>();
    point->m_Coordinates = {1.0, 2.0};
    curve.m_Trim1 = {point, IfcParameterValue(0.5)};
    EXPECT_EQ(std::dynamic_pointer_cast<IfcPoint>(curve.m_Trim1[0]), point);
}

TEST(IfcModel, SelectsEntitiesOfOneExactClass)
{
    IfcPPModel model;
    const auto wall = std::make_shared<IfcWall>();
    const auto standard = std::make_shared<IfcWallStandardCase>();
    const auto second = std::make_shared<IfcWall>();
    // The first wall is given again at the end and adds nothing, so three entries stay.
    for (const std::shared_ptr<IfcPPEntity>& entity :
         {std::shared_ptr<IfcPPEntity>(wall), {standard}, {second}, {wall}})
        model.insertEntity(entity);
    // The standard wall is a subclass of IfcWall and is left out all the same.
    EXPECT_EQ(model.getEntities<IfcWall>(), (std::vector{wall, second}));
    EXPECT_EQ(model.getMapIfcEntities().size(), 3u);
    EXPECT_EQ(second->m_entity_id, 3);
    EXPECT_EQ(model.findEntity(2), standard);
    EXPECT_STREQ(standard->className(), "IfcWallStandardCase");
}
