/*
 * Exports small projects to IFC 2x3 and checks the material entities that come out. The fixture
 * gives a project two materials and two sandwiches, its tests add shapes that refer to these by
 * id, and constructing an ExportedFile then runs the export. Shapes have to be added before that.
 * The last test builds projects of its own, whose style ids lead nowhere.
 */
#include "base/Exceptions.h"
#include "ifc2x3/IfcColourRgb.h"
#include "ifc2x3/IfcExtendedMaterialProperties.h"
#include "ifc2x3/IfcGeneralMaterialProperties.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcMaterialLayer.h"
#include "ifc2x3/IfcMaterialLayerSet.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcRelAssociatesMaterial.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Sandwich.h"
#include "model/elements/Wall.h"
#include "refhost/ExportedFile.h"
#include "refhost/IfcText.h"

#include <gmock/gmock.h>

using namespace aec;
using drawing::CIfcMeshShape;
using drawing::MeshValue;
using refhost::test::ExportedFile;

namespace {

struct MaterialExport : testing::Test
{
    MaterialExport()
    {
        // The level has to exist before add() runs, as each shape is put on it by id.
        level = project.add<drawing::CLevel>([](auto&) {});
        Material brick{.id = 5, .name = L"Brick", .color = 0xFF800040, .hatchingStyle = 7},
            wool{.id = 6, .name = L"Wool"};
        // The layer without a thickness takes what the others leave of the shape's width: 270 of
        // 300, beside 20 and 10.
        Sandwich wall{.id = 7, ._layers = {{6, 20}, {5, std::nullopt}, {1, 10}}, .name = L"Wall"};
        Sandwich block{.id = 8, ._layers = {{5, std::nullopt}}, .name = L"Block", .sandwichType = 0x10};
        project.styles().getStyles<Material>().addStyles({{5, brick}, {6, wool}});
        project.styles().getStyles<Sandwich>().addStyles({{7, wall}, {8, block}});
    }

    void add(const wchar_t* className, std::uint32_t sandwichId, double thickness = 0)
    {
        project.add<CIfcMeshShape>([&](CIfcMeshShape& shape) {
            shape.init({}, className, {{int(MeshValue::Width), CValue(thickness)}});
            shape.setSandwichId(sandwichId);
            shape.setLevelId(level);
        });
    }

    refhost::Project project;
    std::uint32_t level;
};

std::vector<double> getThicknesses(const IfcMaterialLayerSet& layerSet)
{
    std::vector<double> thicknesses;
    for (const auto& layer : layerSet.m_MaterialLayers)
        thicknesses.push_back(layer->m_LayerThickness->m_value);
    return thicknesses;
}

} // namespace

TEST_F(MaterialExport, WritesALayerSetForEachThickness)
{
    // 300 and 300 + 1e-7 count as one thickness, so these four walls need three sets. At 25, Wool
    // takes 20, Brick gets the remaining 5, and the last layer finds no room and is left out.
    for (const double thickness : {300., 250., 300. + 1e-7, 25.})
        add(L"IfcWall", 7, thickness);
    // Sandwich 1 isn't among the styles added above. It is written as a single layer as thick as
    // the wall.
    add(L"IfcWall", 1, 180);
    const ExportedFile file(project);
    EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());

    const auto sets = file.get<IfcMaterialLayerSet>();
    ASSERT_EQ(sets.size(), 4u);
    // Each wall has a usage of its own, even where two share a set.
    EXPECT_EQ(file.get<IfcMaterialLayerSetUsage>().size(), 5u);
    // The first thickness met keeps the plain name and later ones are appended to it, so the order
    // of the walls above matters.
    const std::pair<const wchar_t*, std::vector<double>> expected[] = {
        {L"Wall", {20, 270, 10}}, {L"Wall 250", {20, 220, 10}}, {L"Wall 25", {20, 5}}, {L"Without layers", {180}}};
    for (size_t i = 0; i < sets.size(); ++i) {
        EXPECT_EQ(sets[i]->m_LayerSetName, expected[i].first);
        EXPECT_EQ(getThicknesses(*sets[i]), expected[i].second);
    }
    // Compares the entities, not their names: both sets have to refer to the same Brick.
    EXPECT_EQ(sets[0]->m_MaterialLayers[1]->m_Material, sets[1]->m_MaterialLayers[1]->m_Material);
    EXPECT_EQ(file.get<IfcMaterial>().size(), 3u); // with the default one
}

// No layer is made up where the thickness isn't known.
TEST_F(MaterialExport, LeavesSingleMaterialsAlone)
{
    const auto addWall = [&](const wchar_t* className, CIfcMeshShape::Values values) {
        project.add<CIfcMeshShape>([&](CIfcMeshShape& shape) {
            shape.init({}, className, std::move(values));
            shape.setSandwichId(8);
            shape.setLevelId(level);
        });
    };
    // Sandwich 8 is Brick alone. With no width, or a slab thickness of 0, it is written as a plain
    // IfcMaterial, while a width of 250 is enough for a layer set.
    addWall(L"IfcWall", {});
    addWall(L"IfcSlab", {{int(MeshValue::SlabThickness), CValue(0.)}});
    addWall(L"IfcWall", {{int(MeshValue::Width), CValue(250.)}});
    const ExportedFile file(project);
    std::vector<IfcPPEntityEnum> kinds;
    for (const auto& association : file.get<IfcRelAssociatesMaterial>())
        kinds.push_back(association->m_RelatingMaterial->m_entity_enum);
    EXPECT_THAT(kinds, testing::ElementsAre(IFCMATERIAL, IFCMATERIAL, IFCMATERIALLAYERSETUSAGE));
}

TEST_F(MaterialExport, KeepsWhatMaterialsAreLike)
{
    // Two members of one sandwich get an association each, but their Brick is written once.
    add(L"IfcMember", 8);
    add(L"IfcMember", 8);
    add(L"IfcMember", 1);
    add(L"IfcDoor", 1); // of no material
    const ExportedFile file(project);
    EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());
    EXPECT_EQ(file.get<IfcRelAssociatesMaterial>().size(), 3u);
    ASSERT_EQ(file.get<IfcMaterial>().size(), 2u);
    EXPECT_EQ(file.get<IfcMaterial>()[0]->m_Name, L"Brick");

    ASSERT_EQ(file.get<IfcColourRgb>().size(), 1u);
    // The colour 0xFF800040 holds alpha, red, green and blue in this order, so red is 0x80 = 128
    // and blue is 0x40 = 64.
    EXPECT_EQ(file.get<IfcColourRgb>()[0]->m_Red->m_value, 128 / 255.0);
    EXPECT_EQ(file.get<IfcColourRgb>()[0]->m_Blue->m_value, 64 / 255.0);

    EXPECT_TRUE(file.get<IfcGeneralMaterialProperties>().empty()); // nobody has said how heavy it is
    const auto extended = file.get<IfcExtendedMaterialProperties>();
    ASSERT_EQ(extended.size(), 2u);
    const auto style = std::dynamic_pointer_cast<IfcPropertySingleValue>(extended[0]->m_ExtendedProperties.at(1));
    EXPECT_EQ(style->m_Name, L"MaterialHachingStyle");
    EXPECT_EQ(std::dynamic_pointer_cast<IfcIdentifier>(style->m_NominalValue)->m_value, L"DashDotLine");
    EXPECT_EQ(extended[1]->m_ExtendedProperties.at(0)->m_Name, L"IsDefaultMaterial");
}

// A file with other materials than the project's would be wrong, and nobody would notice. The log says where to look.
TEST_F(MaterialExport, FailsOnMaterialsThatTheProjectLacks)
{
    // Sandwich 99 doesn't exist. Sandwich 9 does, but its layer asks for material 98, so the
    // second message has the id of the material.
    const std::pair<std::uint32_t, const char*> cases[] = {{99, "Finding sandwich by id failed! (id=99)"},
                                                           {9, "Finding material by id failed! (id=98)"}};
    for (const auto& [sandwich, message] : cases) {
        refhost::Project house;
        house.styles().getStyles<Sandwich>().addStyles({{9, {.id = 9, ._layers = {{98, std::nullopt}}}}});
        const std::uint32_t storey = house.add<drawing::CLevel>([](auto&) {});
        const std::uint32_t wall = house.add<drawing::CWall>([&](drawing::CWall& broken) {
            broken.setLevelId(storey);
            broken.setMaterialId(sandwich);
            broken.setGlobalBaseline(aecmath::LineSegment({0, 0}, {5000, 0}));
        });
        // Made anew for each case and before the export, as it has to hold exactly one error, with
        // both the wall's id and the reason.
        const refhost::test::Log log;
        EXPECT_THROW(ExportedFile{house}, IfcExporterException);
        EXPECT_THAT(log.errors, testing::ElementsAre(testing::AllOf(testing::HasSubstr("id=" + std::to_string(wall)),
                                                                    testing::HasSubstr(message))));
    }
}
