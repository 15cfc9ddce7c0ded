/*
 * Places elements of one style on a storey and checks their size, name, volume and mass, and what
 * an exported file holds of them. The fixture has a copy of the style: a test changes it and calls
 * addStyle to put it into the project. Elements refer to the style by id, so those placed earlier
 * change with it. One test also reads the exported text back and compares the boxes.
 */
#include "aecmath/Solids.h"
#include "base/Text.h"
#include "ifc2x3/IfcBuildingElementProxy.h"
#include "ifc2x3/IfcBuildingElementProxyType.h"
#include "ifc2x3/IfcCartesianTransformationOperator3DnonUniform.h"
#include "ifc2x3/IfcFacetedBrep.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcMaterialList.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcStyledItem.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "kernel/Sweep.h"
#include "kernel/Triangulation.h"
#include "model/activities/FabricatedObjectNameCreator.h"
#include "model/activities/GabaritCalculator.h"
#include "model/elements/BuildingElementShape.h"
#include "model/elements/BuildingElementStyle.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "refhost/ExportedFile.h"
#include "refhost/ExportedProducts.h"
#include "refhost/Measure.h"

#include <gmock/gmock.h>

using namespace refhost::test;
using aec::CBuildingElementStyle;
using aec::drawing::CBuildingElementShape;
using testing::ElementsAre;

namespace {

// The values are ids of materials and of sandwiches alike: sandwich 2 is one layer of material 2.
// Veneer is a sandwich only.
enum Sandwich : std::uint32_t
{
    Oak = 2,
    Steel = 3,
    Veneer = 4 // oak on steel
};

// Elements of two boxes: 1000 by 600 by 200 mm, and one of 100 by 100 by 100 on its middle.
struct BuildingElements : testing::Test
{
    BuildingElements()
    {
        auto& styles = project.styles();
        styles.getStyles<aec::Material>().addStyles(
            {{2, {.id = 2, .name = L"Oak", .color = 0xFFA0703C, .massDensity = 700}},
             {3, {.id = 3, .name = L"Steel", .color = 0xFF808890, .massDensity = 7850}}});
        for (const std::uint32_t id : {Oak, Steel})
            styles.getStyles<aec::Sandwich>().addStyles(
                {{id, {.id = id, ._layers = {{id, std::nullopt}}, .sandwichType = aec::Sandwich::c_oneLayerTypes}}});
        styles.getStyles<aec::Sandwich>().addStyles(
            {{Veneer, {.id = Veneer, ._layers = {{Oak, 2.}, {Steel, std::nullopt}}}}});
        const SPtr<MbModel> model = new MbModel;
        // The order matters, as materials are given by index: solid 0 is the lower box, in oak,
        // and solid 1 the upper one, in steel.
        for (const MbRect& plan : {MbRect(-500, -300, 500, 300), MbRect(-50, -50, 50, 50)}) {
            const MbCartPoint corners[] = {plan.GetVertex(0), plan.GetVertex(1), plan.GetVertex(2), plan.GetVertex(3)};
            // Asked before the box is added: the first finds no items and is 200 high from 0, the
            // second finds one and is 100 high from 200.
            const bool isTop = model->ItemsCount() == 1;
            model->AddItem(ExtrusionSolid(
                {MbPlacement3D(MbCartPoint3D(0, 0, isTop ? 200 : 0)), MbContour::Polyline(corners, true)},
                MbVector3D::zAxis, {isTop ? 100. : 200.}));
        }
        style.setId(2);
        style.setName(L"Stand");
        style.setModelId(styles.modelStorage().addModel(model));
        style.setKeepProportions(false);
        aec::CBuildingElementMaterialsTable materials;
        materials.setSolidMaterial(0, Oak);
        materials.setSolidMaterial(1, Steel);
        style.setMaterialsTable(materials);
        addStyle();
    }
    // Hands over the style as it is now. Later changes to the member show only after another call,
    // which replaces the old state under the same id.
    void addStyle() { project.styles().getStyles<CBuildingElementStyle>().addStyles({{style.getId(), style}}); }

    // Each call places one more element. With anchor 1 the origin is the middle of the bottom,
    // with 4 the middle of its edge at the greatest y.
    const CBuildingElementShape& add(const MbPlacement3D& placement = {}, int anchor = 1)
    {
        const std::uint32_t id = project.add<CBuildingElementShape>([&](CBuildingElementShape& element) {
            element.setLevelId(level);
            element.setStyleId(style.getId());
            element.setPlacement(placement);
            element.setInsertPointPlacement(anchor);
        });
        return project.get<CBuildingElementShape>(id);
    }
    MbCube getBox(const CBuildingElementShape& element) const { return calculateGabarit(element, project.objects()); }

    // Has to stay before level, whose initializer adds the storey to it, as members are
    // initialized in the order of declaration.
    refhost::Project project;
    std::uint32_t level = project.add<aec::drawing::CLevel>([](auto& upper) { upper.setElevation(3000); });
    CBuildingElementStyle style;
};

} // namespace

TEST_F(BuildingElements, StandAsTheirStyleSays)
{
    expectBox(getBox(add()), {-500, -300, 3000}, {500, 300, 3300});
    expectBox(getBox(add({}, 4)), {-500, -600, 3000}, {500, 0, 3300});
    // Placed before the scale changes: its body must grow by 2 x 1 x 3 = 6 although the element
    // itself is not touched.
    const CBuildingElementShape& placed = add();
    const double volume = getBody(project, placed.getId()).GetVolume();
    style.setScale(2, 1, 3);
    addStyle();
    EXPECT_NEAR(getBody(project, placed.getId()).GetVolume(), 6 * volume, 1);
    EXPECT_THAT(
        common::toUtf8(aec::CFabricatedObjectNameCreator(refhost::Texts(), project.styles()).createName(placed)),
        testing::HasSubstr("2000 mm x 600 mm x 900 mm"));
    expectBox(getBox(add()), {-1000, -300, 3000}, {1000, 300, 3900});
    style.setScale(1, 1, 1);
    style.setOrientation(4); // lies on its back
    addStyle();
    const CBuildingElementShape& lying = add();
    // The depth of 600 now stands upright, and the height of 300 lies along y. The attribute below
    // must follow the element as it stands and give 600, not 300.
    expectBox(getBox(lying), {-500, 0, 3000}, {500, 300, 3600});
    EXPECT_EQ(lying.getAttribute(aec::eAttribute::BuildingElementShapeHeight).asDouble(), 600);

    // Without a source of styles, a shape must answer with zero sizes and no volume.
    const CBuildingElementShape nowhere(
        {.styleSource = nullptr, .attributeDescriptionMap = add().getHost().attributeDescriptionMap});
    EXPECT_TRUE(nowhere.getModel().getSizes().IsZero());
    EXPECT_FALSE(nowhere.getModel().getVolume());
}

TEST_F(BuildingElements, WeighWhatTheirMaterialsDo)
{
    style.setScale(2, 1, 1);
    addStyle();
    const aec::CBuildingElementProxyModel model = add().getModel();
    EXPECT_NEAR(*model.getVolume(), 2 * 1.21e8, 1);
    // Volumes are in cubic millimetres, but the mass is in kilograms: 0.12 x 700 + 0.001 x 7850 =
    // 91.85, doubled by the scale to 183.7.
    EXPECT_NEAR(*model.getMass(), 2 * (0.12 * 700 + 0.001 * 7850), 1e-6);

    // The new table has nothing for the upper box. The oak alone must not pass for the mass of the
    // whole, so there is none.
    aec::CBuildingElementMaterialsTable materials;
    materials.setSolidMaterial(0, Oak);
    style.setMaterialsTable(materials);
    addStyle();
    EXPECT_FALSE(add().getModel().getMass());
}

// However many there are of them, what they have in common is in the file once.
TEST_F(BuildingElements, LeaveAsOneBodyInManyPlaces)
{
    aec::CBuildingElementMaterialsTable materials = style.getMaterialsTable();
    materials.setFaceMaterial(0, Steel);
    style.setMaterialsTable(materials);
    style.setScale(2, 1, 3);
    addStyle();
    add();
    add(MbPlacement3D(MbCartPoint3D(4000, 0, 100), MbVector3D(1, 0, 2), MbVector3D(0, 1, 0)));
    add(MbPlacement3D(MbMatrix3D({-1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {8000, 0, 0}))); // a mirror image

    const ExportedFile file(project);
    EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());
    const auto products = file.get<IfcBuildingElementProxy>();
    ASSERT_EQ(products.size(), 3u);
    EXPECT_EQ(textOf(products[0]->m_Name), L"Element Stand: 2000 mm x 600 mm x 900 mm");
    // One brep for each of the two solids, whatever the number of elements. The products map the
    // same representation, and the scale is in the operator of the mapping.
    EXPECT_EQ(file.get<IfcFacetedBrep>().size(), 2u);
    EXPECT_EQ(file.get<IfcRepresentationMap>().size(), 1u);
    EXPECT_EQ(file.get<IfcMappedItem>().size(), 3u);
    // Half of 300 x 3 is 450; the elevation of 3000 is not in it.
    EXPECT_THAT(getLocation(*products[0]), ElementsAre(0, 0, 450)); // the middle, on the storey
    const auto view = file.get<IfcCartesianTransformationOperator3DnonUniform>().at(0);
    EXPECT_THAT((std::vector{double(*view->m_Scale), double(*view->m_Scale2), double(*view->m_Scale3)}),
                ElementsAre(2, 1, 3));
    EXPECT_THAT(view->m_Axis1->m_DirectionRatios, ElementsAre(1, 0, 0));
    ASSERT_EQ(file.get<IfcBuildingElementProxyType>().size(), 1u);
    EXPECT_EQ(file.get<IfcRelDefinesByType>().at(0)->m_RelatedObjects.size(), 3u);
    ASSERT_EQ(file.get<IfcMaterialList>().size(), 3u);
    EXPECT_EQ(file.get<IfcMaterialList>()[0]->m_Materials.size(), 2u);

    refhost::Project copy;
    importText(copy, file.text);
    const auto getBoxes = [](const refhost::Project& from, aec::TypeCode type) {
        std::vector<MbCube> boxes;
        for (const std::uint32_t id : from.objects().getIdsByType(type))
            boxes.push_back(calculateGabarit(*from.objects().get(id), from.objects()));
        // Taken before the loop, which moves the first box, too. With its centre at the origin, a
        // shift of the whole project does not count, but a wrong distance between elements does.
        const MbVector3D first = boxes.at(0).Centre() - MbCartPoint3D();
        for (MbCube& box : boxes)
            box.Move(-first);
        return boxes;
    };
    const auto before = getBoxes(project, CBuildingElementShape::c_typeCode),
               after = getBoxes(copy, aec::drawing::CIfcMeshShape::c_typeCode);
    ASSERT_EQ(after.size(), 3u);
    for (std::size_t i = 0; i < 3; ++i)
        expectBox(after[i], before[i].pmin, before[i].pmax);
}

// A scale of 0 along y leaves nothing solid. The element is still exported as a product, just
// without a representation.
TEST_F(BuildingElements, HaveNoBodyWithoutAThickness)
{
    style.setScale(1, 0, 1);
    addStyle();
    add();
    const ExportedFile file(project);
    EXPECT_EQ(file.get<IfcBuildingElementProxy>().at(0)->m_Representation, nullptr);
}

// Triangles as bodies do: one colour for the whole, and its material.
TEST_F(BuildingElements, LeaveInTheColourOfTheirMaterialWhenTheyAreMeshes)
{
    const auto& body = project.styles().modelStorage().getModel(style.getModelId());
    const SPtr<MbMesh> mesh = CalculateMesh(*aecmath::getModelSolids(*body).front());
    aec::CBuildingElementMaterialsTable materials;
    // Each grid of the mesh counts as one face in the table, so this covers all of it with veneer.
    for (std::size_t face = 0; face < mesh->GridsCount(); ++face)
        materials.setFaceMaterial(face, Veneer);
    mesh->SetColor(MbColor{0, 1, 0}); // which the material covers
    const SPtr<MbModel> model = new MbModel;
    model->AddItem(mesh);
    style.setModelId(project.styles().modelStorage().addModel(model));
    style.setMaterialsTable(materials);
    addStyle();
    add();

    const ExportedFile file(project);
    const auto items = file.get<IfcStyledItem>(); // materials have one without an item
    EXPECT_EQ(std::ranges::count_if(items, [](const auto& item) { return item->m_Item != nullptr; }), 1);
    // 0.627 is the red of Oak, 0xA0 / 255, the first layer of the veneer. The mesh's own green
    // would begin with 0.
    EXPECT_THAT(file.text, testing::HasSubstr("IFCCOLOURRGB($,0.627"));
    ASSERT_EQ(file.get<IfcMaterialList>().size(), 1u);
    // The veneer has two layers and is on every grid, but one material comes out.
    EXPECT_EQ(file.get<IfcMaterialList>()[0]->m_Materials.size(), 1u);
}
