/*
 * Checks the bookkeeping that exporters share through the context. Entities are registered under
 * parent and object id and found again as element, storey, container or placement. Global ids are
 * drawn from the host for insertRoot but not for insertOwnRoot. Relations, property sets and
 * layers without content stay out of the model, which is settled by finish at the latest, so it
 * has to run before such entities are counted.
 */
#include "convert/ExportFixture.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcSpatialReferenceCollector.h"
#include "convert/export/PlacementExport.h"
#include "ifc2x3/IfcBuildingStorey.h"
#include "ifc2x3/IfcColumn.h"
#include "ifc2x3/IfcColumnType.h"
#include "ifc2x3/IfcComplexProperty.h"
#include "ifc2x3/IfcPPWriterSTEP.h"
#include "ifc2x3/IfcProductRepresentation.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcRelAggregates.h"
#include "ifc2x3/IfcRelDefinesByProperties.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcRelReferencedInSpatialStructure.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "model/TestAttributes.h"
#include "model/core/ObjectIdentity.h"
#include "model/elements/Level.h"
#include "model/storage/ShapeContainer.h"

#include <sstream>

using namespace aec;

namespace {
struct ExportContext : testing::Test, test::ExportFixture
{
    static constexpr std::uint32_t noParent = ReservedItemId::ItemNoName;
    // Bound to the context of the base class, which is complete before this member is made.
    const ifc::CIfcRelationsMaker relations{context};
};
} // namespace

TEST(ExportContextLevels, KeepTheirHeightWithoutAStorey)
{
    // Level, container and file are each given a pointer to what is declared before them, so the
    // order has to stay: file is destroyed first and attributes last.
    test::TestAttributes attributes{{{eAttribute::LevelName, L""}}};
    drawing::CLevel level({.attributeDescriptionMap = &attributes});
    drawing::CShapesPtrContainer objects;
    level.setIdentity(100001, {1, 0}, {});
    level.setElevation(3000);
    objects.add(&level);
    test::ExportFixture file({.objectProvider = &objects});
    // Level 100001 is in the container at 3000; 100002 is not there, which gives 0. Neither has a
    // storey entity, so the height goes into the new placement, directly under the building's.
    for (const auto& [id, height] : {std::pair(100001, 3000), std::pair(100002, 0)}) {
        const auto placement = ifc::createPlacementOnLevel(file.context, id, {});
        EXPECT_EQ(ifc::calculateGlobalPlacement(*placement, file.context.getMeasureFactors()).GetOrigin().z, height);
        EXPECT_EQ(placement->m_PlacementRelTo, file.context.getBuilding()->m_ObjectPlacement); // those of products only
    }
}

TEST_F(ExportContext, KnowsObjectsByParentAndId)
{
    const auto storey = context.insertRoot<IfcBuildingStorey>();
    const auto column = context.insertRoot<IfcColumn>(), copy = context.insertRoot<IfcColumn>();
    column->m_ObjectPlacement = context.getBuilding()->m_ObjectPlacement;
    context.addObjectEntity(noParent, 100001, storey);
    context.addObjectEntity(noParent, 100002, column);
    // The same id under another parent is another object. The pair has to be unique, so
    // registering it once more throws.
    context.addObjectEntity(100009, 100002, copy);
    EXPECT_THROW(context.addObjectEntity(100009, 100002, copy), std::runtime_error);

    EXPECT_EQ(context.getBuildingElement(noParent, 100002), column);
    EXPECT_EQ(context.getBuildingElement(100009, 100002), copy);
    // The parent is part of the key: 100001 was registered without one and is not found under
    // 100009.
    EXPECT_EQ(context.getBuildingElement(100009, 100001), nullptr);
    EXPECT_EQ(context.getBuildingStorey(100001), storey);
    // The id exists but belongs to a column, and the answer is null. Asking for the placement of
    // an unknown object throws instead.
    EXPECT_EQ(context.getBuildingStorey(100002), nullptr);
    EXPECT_EQ(context.getContainer(100001), storey);
    EXPECT_EQ(context.getContainer(noParent), context.getBuilding());
    EXPECT_EQ(context.getObjectPlacement(noParent, 100002), column->m_ObjectPlacement);
    EXPECT_THROW(context.getObjectPlacement(noParent, 100003), std::runtime_error);
    EXPECT_NE(column->m_GlobalId, copy->m_GlobalId);
    // A GUID has 128 bits, which take 22 characters of 6 bits each.
    EXPECT_EQ(column->m_GlobalId->m_value.size(), 22u);
}

TEST_F(ExportContext, AsksTheHostForNoGlobalIdsOfRelations)
{
    const auto first = context.insertRoot<IfcColumn>();
    const auto relation = context.insertOwnRoot<IfcRelAggregates>(), other = context.insertOwnRoot<IfcRelAggregates>();
    const auto second = context.insertRoot<IfcColumn>();
    EXPECT_EQ(first->m_GlobalId, L"0000010000000000000000");
    // This column gets number 2 although two relations were inserted in between. Had they drawn
    // from the fixture's counter, it would have number 4.
    EXPECT_EQ(second->m_GlobalId, L"0000020000000000000000");
    EXPECT_NE(relation->m_GlobalId, other->m_GlobalId);
}

TEST_F(ExportContext, WritesNothingEmpty)
{
    const auto column = context.insertRoot<IfcColumn>();
    // A relation to a type is made first and filled as objects come, so whether it is empty is
    // known only at the end. This one gets a column and stays; the one after it gets none and is
    // dropped.
    const auto used = relations.createRelDefinesByType(context.insertOwnRoot<IfcColumnType>());
    relations.createRelDefinesByType(context.insertOwnRoot<IfcColumnType>());
    used->m_RelatedObjects.push_back(column);
    relations.createRelAggregates(context.getBuilding(), std::vector<std::shared_ptr<IfcObjectDefinition>>());
    relations.createRelDefinesByProperties(column, ifc::CIfcPropertiesMaker(context).makePropertySet(L"Empty"));
    context.exportMark(column, L"");
    context.finish();
    EXPECT_EQ(model->getEntities<IfcRelDefinesByType>(), std::vector{used});
    EXPECT_EQ(count<IfcRelAggregates>() + count<IfcRelDefinesByProperties>() + count<IfcPropertySet>() +
                  count<IfcPresentationLayerAssignment>(),
              0u);

    IfcProductRepresentation shape;
    shape.m_Representations = {context.insertEntity<IfcShapeRepresentation>()};
    // The layer enters the model once it has a representation to hold, even though finish has
    // already run before.
    context.addToPresentationLayer(shape);
    context.finish();
    EXPECT_EQ(count<IfcPresentationLayerAssignment>(), 1u);
}

TEST_F(ExportContext, HangsMarksOnProducts)
{
    const auto column = context.insertRoot<IfcColumn>();
    context.exportMark(column, L"C-12");
    // m_IsDefinedBy is an inverse attribute, which this call fills from the relations that name
    // the column.
    model->resolveInverseAttributes();
    const auto relation = std::dynamic_pointer_cast<IfcRelDefinesByProperties>(column->m_IsDefinedBy.first());
    const auto set = std::dynamic_pointer_cast<IfcPropertySet>(relation->m_RelatingPropertyDefinition);
    const auto mark = std::dynamic_pointer_cast<IfcPropertySingleValue>(set->m_HasProperties.at(0));
    EXPECT_EQ(set->m_Name, L"Identity Data");
    EXPECT_EQ(mark->m_Name, L"Mark");
    EXPECT_EQ(std::dynamic_pointer_cast<IfcLabel>(mark->m_NominalValue)->m_value, L"C-12");
}

TEST_F(ExportContext, WritesEveryKindOfProperty)
{
    ifc::CIfcPropertiesMaker parts(context), all(context);
    parts.addReal(L"Real", 2.5);
    parts.addPositiveLength(L"Length", 100);
    all.addInteger(L"Integer", 1);
    all.addCount(L"Count", 2);
    all.addBoolean(L"Boolean", true);
    all.addIdentifier(L"Identifier", L"i");
    all.addEnumeratedValue(L"Enumerated", L"e");
    all.addListValue(L"List", {IfcReal(1), IfcLabel(L"l")});
    all.addProperty(parts.makeComplexProperty(L"Complex", L"Use"));
    const auto set = all.makePropertySet(L"Set");
    relations.createRelDefinesByProperties(context.getBuilding(), set);

    std::ostringstream text;
    IfcPPWriterSTEP().writeModelToStream(text, *model);
    // Two of the texts are cut short: the count after its digit, so that the way the number ends
    // is left open, and the complex property before its instance numbers, which depend on what was
    // inserted earlier.
    for (const char* line :
         {"IFCPROPERTYSINGLEVALUE('Real',$,IFCREAL(2.5),$)",
          "IFCPROPERTYSINGLEVALUE('Length',$,IFCPOSITIVELENGTHMEASURE(100.),$)",
          "IFCPROPERTYSINGLEVALUE('Integer',$,IFCINTEGER(1),$)", "IFCPROPERTYSINGLEVALUE('Count',$,IFCCOUNTMEASURE(2",
          "IFCPROPERTYSINGLEVALUE('Boolean',$,IFCBOOLEAN(.T.),$)",
          "IFCPROPERTYSINGLEVALUE('Identifier',$,IFCIDENTIFIER('i'),$)",
          "IFCPROPERTYENUMERATEDVALUE('Enumerated',$,(IFCLABEL('e')),$)",
          "IFCPROPERTYLISTVALUE('List',$,(IFCREAL(1.),IFCLABEL('l')),$)", "IFCCOMPLEXPROPERTY('Complex',$,'Use',(#"})
        EXPECT_NE(text.str().find(line), std::string::npos) << line;
    // Real and Length sit inside the complex property, so the set holds six simple properties and
    // the complex one.
    EXPECT_EQ(set->m_HasProperties.size(), 7u);
}

TEST_F(ExportContext, CollectsWhatPassesAStorey)
{
    CIfcSpatialReferenceCollector collector(context);
    const auto second = context.insertRoot<IfcBuildingStorey>(), third = context.insertRoot<IfcBuildingStorey>();
    const auto a = context.insertRoot<IfcColumn>(), b = context.insertRoot<IfcColumn>();
    // The calls alternate between the storeys, yet each storey gets a single relation with both
    // columns in the order they came: four calls, two relations.
    for (const auto& column : {a, b})
        for (const auto& storey : {second, third})
            collector.addElement(storey, column);
    const auto references = model->getEntities<IfcRelReferencedInSpatialStructure>();
    ASSERT_EQ(references.size(), 2u);
    for (const auto& reference : references)
        EXPECT_EQ(reference->m_RelatedElements, (std::vector<std::shared_ptr<IfcProduct>>{a, b}));
}
