/*
 * Checks the export of mesh shapes to IFC 2x3, mostly by reading the text into a second project
 * and comparing the shapes there with the first ones. The fixture keeps a level and the id of one
 * body; its add method makes shapes from whatever modelId is at that moment, so tests change the
 * body by setting it first. The counts of representation maps, mapped items and breps show whether
 * equal bodies are written only once. Other tests look at classes, kept values and shapes without
 * a body.
 */
#include "aecmath/Solids.h"
#include "ifc2x3/IfcBeam.h"
#include "ifc2x3/IfcCovering.h"
#include "ifc2x3/IfcElectricDistributionPoint.h"
#include "ifc2x3/IfcElementQuantity.h"
#include "ifc2x3/IfcFacetedBrep.h"
#include "ifc2x3/IfcFooting.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcPhysicalQuantity.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcSlab.h"
#include "ifc2x3/IfcStair.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Line3D.h"
#include "kernel/Model.h"
#include "kernel/Sweep.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "refhost/ExportedFile.h"

#include <gmock/gmock.h>

using aec::drawing::CIfcMeshShape;
using aec::drawing::CLevel;
using aec::drawing::MeshValue;
using refhost::Project;
using namespace refhost::test;

namespace {

struct MeshShapeExport : testing::Test
{
    MeshShapeExport()
    {
        level = project.add<CLevel>([](CLevel& upper) {
            upper.setName(L"Upper");
            upper.setElevation(3000);
        });
        // An L that no turn carries onto its mirror image.
        const MbCartPoint corners[] = {{0, 0}, {300, 0}, {300, 100}, {100, 100}, {100, 200}, {0, 200}};
        const SPtr<MbModel> model = new MbModel;
        model->AddItem(ExtrusionSolid({MbPlacement3D(), MbContour::Polyline(corners, true)}, {0, 0, 1}, {50, 0}));
        modelId = project.styles().modelStorage().addModel(model);
    }

    // Uses the class name as the name of the shape, too, which the test of the kept values relies
    // on. The body is the current modelId, so a test that wants another one has to set it before
    // the call.
    std::uint32_t add(const std::wstring& className, const MbPlacement3D& placement = {},
                      CIfcMeshShape::Values values = {})
    {
        return project.add<CIfcMeshShape>([&](CIfcMeshShape& shape) {
            shape.init({}, className, std::move(values));
            shape.setName(className);
            shape.setModelId(modelId);
            shape.setLevelId(level);
            shape.setPlacement(placement);
        });
    }

    Project project;
    std::uint32_t level;
    aec::Guid modelId;
};

// In the coordinates of the level.
MbCartPoint3D getCentre(const CIfcMeshShape& shape)
{
    // Works on a copy, since shapes share the stored body and the transformation would move it for
    // all of them. Only the first solid counts, so this suits models with a single one.
    MbSolid solid(*aecmath::getModelSolids(*shape.getModel()).at(0));
    solid.Transform(shape.getMatrix());
    return solid.GetCentre() + MbVector3D(0, 0, shape.getElevationOffset());
}

double getVolume(const CIfcMeshShape& shape)
{
    // The placement may scale or mirror. For stretched(1, 2, 3) the determinant is 6 in size, and
    // for a mirror image it is negative, hence abs.
    return aecmath::calculateVolume(*shape.getModel()) * std::abs(shape.getMatrix().Determinant());
}

} // namespace

TEST_F(MeshShapeExport, KeepsShapesInTheirPlaces)
{
    const MbPlacement3D tilted(MbCartPoint3D(4000, -500, 100), MbVector3D(1, 1, 2), MbVector3D(2, 0, -1));
    // Gives placements whose axes aren't of length 1 or form a left-handed system. The three calls
    // below double the body, mirror it and stretch it unevenly.
    const auto stretched = [&](double x, double y, double z) {
        return MbPlacement3D(MbMatrix3D({x, 0, 0}, {0, y, 0}, {0, 0, z}, {}) * tilted.GetMatrixFrom());
    };
    add(L"IfcCovering");
    add(L"IfcCovering", tilted);
    add(L"IfcMember", stretched(2, 2, 2));
    add(L"IfcMember", stretched(1, 1, -1));
    add(L"IfcMember", stretched(1, 2, 3));
    // Set up by hand, as add knows no elevation offset. The 700 comes on top of the placement and
    // must not get lost; getCentre adds it for the comparison.
    project.add<CIfcMeshShape>([&](CIfcMeshShape& shape) {
        shape.init({}, L"IfcMember", {});
        shape.setModelId(modelId);
        shape.setLevelId(level);
        shape.setPlacement(tilted);
        shape.setElevationOffset(700);
    });

    const ExportedFile file(project);
    EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());
    EXPECT_EQ(file.get<IfcMappedItem>().size(), 6u);
    EXPECT_EQ(file.get<IfcRepresentationMap>().size(),
              3u); // one for four shapes, two for those with bodies of their own

    Project back;
    importText(back, file.text);
    const auto before = project.getAll<CIfcMeshShape>(), after = back.getAll<CIfcMeshShape>();
    ASSERT_EQ(after.size(), before.size());
    for (const CIfcMeshShape* shape : before) {
        // The import may move everything, and goes through the classes in an order of its own.
        const auto isSame = [&](const CIfcMeshShape* other) {
            // Positions are taken relative to the first shape, which cancels a common shift. This
            // needs the first shape added to be the first one read back as well.
            const MbVector3D from = getCentre(*shape) - getCentre(*before[0]);
            const MbVector3D to = getCentre(*other) - getCentre(*after[0]);
            return (from - to).Length() < 1e-3 && std::abs(getVolume(*shape) / getVolume(*other) - 1) < 1e-6 &&
                   other->getClassName() == shape->getClassName();
        };
        EXPECT_TRUE(std::any_of(after.begin(), after.end(), isSame)) << shape->getId();
    }
}

// Bars of a mat are written once, however they are turned; one that was bent otherwise is another.
TEST_F(MeshShapeExport, WritesEqualBodiesOnce)
{
    // The bar runs 300 along x and then goes up by rise. It is turned into facets before it is
    // placed, so bars of the same form have the same facets wherever they stand.
    const auto makeBar = [](double rise, const MbPlacement3D& place) {
        const SPtr<MbContour3D> way = new MbContour3D;
        way->AddSegment(new MbLineSegment3D({0, 0, 0}, {300, 0, 0}));
        way->AddSegment(new MbLineSegment3D({300, 0, 0}, {300, 0, rise}));
        const SPtr<MbSolid> bar = SweptDiskSolid(8, 0, *way);
        SPtr<MbSolid> flat = new MbSolid(CalculatePolygons(*bar->GetShell()));
        flat->Transform(place.GetMatrixFrom());
        return flat;
    };
    const MbPlacement3D places[] = {MbPlacement3D(), MbPlacement3D(MbCartPoint3D(0, 200, 0)),
                                    MbPlacement3D(MbCartPoint3D(50, 400, 10), MbVector3D(1, 2, 3))};
    const SPtr<MbModel> mat = new MbModel;
    for (const MbPlacement3D& place : places)
        mat->AddItem(makeBar(100, place));
    // Differs from the others by 1 in its upright leg, which must be enough to make it a body of
    // its own.
    mat->AddItem(makeBar(101, MbPlacement3D(MbCartPoint3D(0, 600, 0))));
    // Has to come before add, which takes the body from modelId.
    modelId = project.styles().modelStorage().addModel(mat);
    add(L"IfcReinforcingBar");

    const ExportedFile file(project);
    EXPECT_EQ(file.get<IfcFacetedBrep>().size(), 2u);
    // One item for the shape, three for the equal bars and one for the bar that differs.
    EXPECT_EQ(file.get<IfcMappedItem>().size(), 1u + 3 + 1);
    Project back;
    importText(back, file.text);
    const SPtr<const MbModel> read = back.getAll<CIfcMeshShape>().at(0)->getModel();
    const auto before = aecmath::getModelSolids(*mat), after = aecmath::getModelSolids(*read);
    ASSERT_EQ(after.size(), before.size());
    const MbVector3D move = after[0]->GetCentre() - before[0]->GetCentre();
    // Compares bar by bar, so the order within the model has to survive. The shift of the first
    // bar is taken off, as the import may move the whole.
    for (size_t i = 0; i < before.size(); ++i) {
        EXPECT_LT((before[i]->GetCentre() + move).DistanceToPoint(after[i]->GetCentre()), 0.01) << i;
        EXPECT_NEAR(after[i]->GetVolume() / before[i]->GetVolume(), 1, 1e-4) << i;
    }
}

// Also when each shape brings a body of its own, or is a mirror image of others.
TEST_F(MeshShapeExport, WritesBodiesOnceThatStandElsewhereInTheirShapes)
{
    // Kept before modelId is changed, so that each copy is made from the first body and not from
    // the copy before it.
    const SPtr<const MbModel> model = project.styles().modelStorage().getModel(modelId);
    const MbPlacement3D tilted(MbCartPoint3D(4000, -500, 100), MbVector3D(1, 1, 2), MbVector3D(2, 0, -1));
    add(L"IfcMember");
    // Moves the body within its own model and stores it under a new id. Equal ids can thus not
    // help the export: it has to recognise the form itself. modelId stays at the new copy
    // afterwards.
    const auto addCopy = [&](const MbPlacement3D& inside, const MbPlacement3D& placement) {
        const SPtr<MbModel> copy = model->Duplicate();
        copy->Transform(inside.GetMatrixFrom());
        modelId = project.styles().modelStorage().addModel(copy);
        add(L"IfcMember", placement);
    };
    const MbMatrix3D twice({2, 0, 0}, {0, 2, 0}, {0, 0, 2}, {}), mirror({1, 0, 0}, {0, 1, 0}, {0, 0, -1}, {});
    addCopy(MbPlacement3D(MbCartPoint3D(0, 700, 0)), {});
    addCopy(tilted, MbPlacement3D(twice * tilted.GetMatrixFrom()));
    addCopy({}, MbPlacement3D(mirror));
    // Takes the body of the last copy, which wasn't moved inside, and so makes a second mirror
    // image in another position.
    add(L"IfcMember", MbPlacement3D(mirror * tilted.GetMatrixFrom()));

    const ExportedFile file(project);
    // Five shapes with four different model ids, yet only two bodies in the file.
    EXPECT_EQ(file.get<IfcRepresentationMap>().size(), 2u);
    Project back;
    importText(back, file.text);
    const auto before = project.getAll<CIfcMeshShape>(), after = back.getAll<CIfcMeshShape>();
    ASSERT_EQ(after.size(), before.size());
    // All shapes are of one class here, so they are compared by index and not searched for as in
    // the first test.
    for (std::size_t i = 0; i < before.size(); ++i) {
        EXPECT_LT(
            ((getCentre(*before[i]) - getCentre(*before[0])) - (getCentre(*after[i]) - getCentre(*after[0]))).Length(),
            1e-3)
            << i;
        EXPECT_NEAR(getVolume(*after[i]) / getVolume(*before[i]), 1, 1e-6) << i;
    }
}

TEST_F(MeshShapeExport, KeepsEveryClass)
{
    const std::vector<std::wstring> classes = {
        L"IfcBeam",
        L"IfcBuildingElementPart",
        L"IfcBuildingElementProxy",
        L"IfcColumn",
        L"IfcCovering",
        L"IfcCurtainWall",
        L"IfcDiscreteAccessory",
        L"IfcDistributionControlElement",
        L"IfcDoor",
        L"IfcElectricDistributionPoint",
        L"IfcElementAssembly",
        L"IfcEnergyConversionDevice",
        L"IfcFlowController",
        L"IfcFlowFitting",
        L"IfcFlowMovingDevice",
        L"IfcFlowSegment",
        L"IfcFlowStorageDevice",
        L"IfcFlowTerminal",
        L"IfcFlowTreatmentDevice",
        L"IfcFooting",
        L"IfcFurnishingElement",
        L"IfcMember",
        L"IfcPile",
        L"IfcPlate",
        L"IfcProxy",
        L"IfcRailing",
        L"IfcRamp",
        L"IfcReinforcingBar",
        L"IfcRoof",
        L"IfcSite",
        L"IfcSlab",
        L"IfcStair",
        L"IfcTransportElement",
        L"IfcWall",
        L"IfcWindow",
    };
    for (const std::wstring& className : classes)
        add(className);
    add(L"IfcWallStandardCase"); // needs an axis
    add(L"IfcReinforcingMesh");  // needs to know the spacing of its bars
    add(L"NoSuchClass");
    const ExportedFile file(project);
    // These shapes got no values of their own, so whatever their classes require must be filled in
    // by the export.
    EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());

    Project back;
    importText(back, file.text);
    std::vector<std::wstring> after;
    for (const CIfcMeshShape* shape : back.getAll<CIfcMeshShape>())
        after.push_back(shape->getClassName());
    std::vector<std::wstring> expected = classes;
    // The standard wall comes back as a plain IfcWall, which is thus expected twice. The other two
    // keep their names, even the one that isn't a class of the schema.
    expected.insert(expected.end(), {L"IfcWall", L"IfcReinforcingMesh", L"NoSuchClass"});
    // The order is left open, but the matcher does count duplicates.
    EXPECT_THAT(after, testing::UnorderedElementsAreArray(expected));
}

TEST_F(MeshShapeExport, WritesWhatWasKept)
{
    // Makes an entry for the values of a shape, which are keyed by the number of the MeshValue.
    const auto value = [](MeshValue key, auto content) { return std::pair(int(key), aec::CValue(content)); };
    // A predefined type may be kept as text, with the dots that enclose an enum in a STEP file, or
    // as a number as for the footing below, where 1 stands for PAD_FOOTING.
    add(L"IfcSlab", {},
        {value(MeshValue::PredefinedTypeText, std::wstring(L".BASESLAB.")), value(MeshValue::SlabThickness, 250.0),
         value(MeshValue::Volume, 3e6)});
    add(L"IfcCovering", {}, {value(MeshValue::PredefinedTypeText, std::wstring(L".USERDEFINED."))});
    add(L"IfcElectricDistributionPoint", {}, {value(MeshValue::PredefinedTypeText, std::wstring(L".USERDEFINED."))});
    add(L"IfcFooting", {}, {value(MeshValue::PredefinedType, 1u)});
    add(L"IfcBeam");
    const ExportedFile file(project);
    EXPECT_EQ(file.get<IfcSlab>().at(0)->m_PredefinedType, IfcSlabTypeEnum::BASESLAB);
    // A user-defined type must be described in words, so the name steps in. The distribution point
    // has an attribute of its own for this.
    EXPECT_EQ(file.get<IfcCovering>().at(0)->m_ObjectType, L"IfcCovering"); // its name
    EXPECT_EQ(file.get<IfcElectricDistributionPoint>().at(0)->m_UserDefinedFunction, L"IfcElectricDistributionPoint");
    EXPECT_EQ(file.get<IfcFooting>().at(0)->m_PredefinedType, IfcFootingTypeEnum::PAD_FOOTING);
    EXPECT_EQ(file.get<IfcBeam>().at(0)->m_ObjectType, L"IfcBeam"); // likewise
    std::vector<std::wstring> quantities;
    // Only the slab was given a thickness and a volume, so the first set of quantities is taken to
    // be its own. They must come in this order.
    for (const auto& quantity : file.get<IfcElementQuantity>().at(0)->m_Quantities)
        quantities.push_back(textOf(quantity->m_Name));
    EXPECT_THAT(quantities, testing::ElementsAre(L"NominalWidth", L"NetVolume"));
}

// A shape whose body is missing in the host is still a product.
TEST_F(MeshShapeExport, WritesShapesWithoutBody)
{
    // Set before the shapes are added, so that none of them gets the body from the fixture.
    modelId = aec::NoModelId;
    add(L"IfcSlab");
    add(L"IfcSite");
    add(L"IfcStair");
    const ExportedFile file(project);
    ASSERT_EQ(file.get<IfcSlab>().size(), 1u);
    EXPECT_EQ(file.get<IfcSlab>()[0]->m_Representation, nullptr);
    Project copy;
    importText(copy, file.text);
    // Exports the imported project once more: the stair has to survive the import without a body,
    // too.
    EXPECT_EQ(ExportedFile(copy).get<IfcStair>().size(), 1u);
}
