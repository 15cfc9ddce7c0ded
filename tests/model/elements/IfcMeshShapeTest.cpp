/*
 * Tests a mesh shape that stands in for another kind of element, and the reference that classifies
 * a geometry model by its contents. The shape keeps its own type code but answers with the guid
 * and the attribute ids of the kind given to init, translating them to its own attributes.
 * Equality is checked at several levels, from full comparison to one that leaves ids aside.
 */
#include "model/elements/IfcMeshShape.h"
#include "hostapi/GeometryModelRef.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "model/TestAttributes.h"

using namespace aec;
using drawing::CIfcMeshShape;
using drawing::MeshValue;

namespace {
struct MeshShape : testing::Test
{
    test::TestAttributes attributes{{{eAttribute::IFCMeshShapeClassName, L""},
                                     {eAttribute::IFCMeshShapeName, L""},
                                     {eAttribute::IFCMeshShapeElevation, 0.},
                                     {eAttribute::IFCMeshShapeLevelId, 100000u},
                                     {eAttribute::IFCMeshShapeWallSandwich, 1},
                                     {eAttribute::IFCMeshShapeSandwich, 1},
                                     {eAttribute::IFCMeshShapeMark, L""}}};
    const ObjectHost host{.attributeDescriptionMap = &attributes};

    // Builds a shape of the given kind with two measured values, a volume and a width; other
    // values, such as the length, stay absent.
    CIfcMeshShape make(const ShapeType& kind, double volume = 1e9) const
    {
        CIfcMeshShape shape(host);
        shape.init(kind, L"IfcSomething", {{int(MeshValue::Volume), volume}, {int(MeshValue::Width), 300.}});
        return shape;
    }
};
} // namespace

TEST_F(MeshShape, AnswersAsTheKindItStandsFor)
{
    CIfcMeshShape column = make(ShapeTypes::Column);
    // The code tells what the object is, the guid what it stands for, so the two name different
    // types here.
    EXPECT_EQ(column.getTypeCode(), ShapeTypes::IfcMeshShape.code);
    EXPECT_EQ(column.getTypeGuid(), ShapeTypes::Column);
    // Written with the column's ids and read back both through them and through the general
    // getters. The material becomes the sandwich id, 5.
    column.setAttributes(
        {{eAttribute::ColumnLevelId, 100007u}, {eAttribute::ColumnMark, L"C-1"}, {eAttribute::ColumnMaterial, 5}});
    EXPECT_EQ(column.getLevelId(), 100007u);
    EXPECT_EQ(column.getAttribute(eAttribute::ColumnLevelId), 100007u);
    EXPECT_EQ(column.getMark(), L"C-1");
    EXPECT_EQ(column.getStyleId(eStyleType::eSandwiches), 5u);
    // Only the ids of the kind it stands for are known; those of a wall are not.
    EXPECT_FALSE(column.attributeExists(eAttribute::WallLevelId));

    CIfcMeshShape wall = make(ShapeTypes::Wall);
    wall.setSandwichId(6);
    // One stored value shows under two ids, the wall's material and the shape's own sandwich.
    EXPECT_EQ(wall.getAttribute(eAttribute::WallMaterial), 6);
    EXPECT_EQ(wall.getAttribute(eAttribute::IFCMeshShapeWallSandwich), 6);

    wall.setAttributes(column.getAttributes()); // the material is that of another kind
    EXPECT_EQ(wall.getMark(), L"C-1");
    EXPECT_EQ(wall.getSandwichId(), 6u);
}

TEST_F(MeshShape, ComparesWhatItKeeps)
{
    const CIfcMeshShape shape = make(ShapeTypes::Wall);
    EXPECT_TRUE(shape.isEqual(*shape.cloneData()));
    // Volumes are compared with a tolerance: a difference of 0.05 passes, a difference of 1 does
    // not.
    EXPECT_TRUE(shape.isEqual(make(ShapeTypes::Wall, 1e9 + 0.05)));
    EXPECT_FALSE(shape.isEqual(make(ShapeTypes::Wall, 1e9 + 1)));
    // The kind counts among the ids, so a wall and a column with the same values match only when
    // ids are ignored.
    EXPECT_TRUE(shape.isEqualIgnoringIds(make(ShapeTypes::Column)));
    EXPECT_FALSE(shape.isEqual(make(ShapeTypes::Column)));
    // Shapes that were never given a kind must also be comparable.
    EXPECT_TRUE(CIfcMeshShape(host).isEqual(CIfcMeshShape(host)));

    CIfcMeshShape other = shape;
    other.setModelId(guidFromString("00000000-0000-0000-0000-000000000001"));
    EXPECT_FALSE(shape.isSameType(other));
    EXPECT_EQ(shape.getValue(MeshValue::Width), 300);
    // An absent value is reported as nullopt, not as zero.
    EXPECT_EQ(shape.getValue(MeshValue::Length), std::nullopt);
    EXPECT_EQ(shape.findModel(), nullptr);
}

TEST(GeometryModelRef, KnowsWhatABodyIsMadeOf)
{
    const SPtr<MbModel> model = new MbModel;
    EXPECT_EQ(GeometryModelRef(nullptr).getKind(), eModelKind::Empty);
    // A null pointer and a model without items are both Empty.
    EXPECT_EQ(GeometryModelRef(model).getKind(), eModelKind::Empty);
    model->AddItem(new MbMesh);
    const GeometryModelRef mesh(model);
    EXPECT_EQ(mesh.getKind(), eModelKind::Meshes);

    const SPtr<MbModel> mixed = new MbModel;
    mixed->AddItem(model->GetItem(0));
    // The two models are different objects but share the same mesh, and that makes the references
    // equal.
    EXPECT_EQ(mesh, GeometryModelRef(mixed));
    const MbCartPoint corners[] = {{0, 0}, {1000, 0}, {0, 1000}};
    // One solid is enough for a model that also holds a mesh to count as Solids.
    mixed->AddItem(aecmath::createExtrusionSolid(*MbContour::Polyline(corners, true), 500, 0, 1));
    EXPECT_EQ(GeometryModelRef(mixed).getKind(), eModelKind::Solids);
    EXPECT_FALSE(mesh == GeometryModelRef(mixed));
}
