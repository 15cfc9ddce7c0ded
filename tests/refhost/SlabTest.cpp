/*
 * Checks floor slabs and their openings on the way from IFC text into the model, through its
 * solids and out to a file again. Some tests import text put together from c_building and look at
 * the objects that come of it; the others fill a Storey by hand and read its geometry or an
 * ExportedFile. In the model a slab is placed by its top and its thickness goes down from there,
 * and the same holds for an opening. Openings added by hand cut a slab after connectAreaOpenings
 * has tied them to it. Lengths are in millimetres.
 */
#include "aecmath/Contours.h"
#include "aecmath/Solids.h"
#include "ifc2x3/IfcCircleProfileDef.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcRelFillsElement.h"
#include "ifc2x3/IfcRelVoidsElement.h"
#include "ifc2x3/IfcSlab.h"
#include "kernel/Arc.h"
#include "kernel/Model.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "refhost/ExportedFile.h"
#include "refhost/ExportedProducts.h"
#include "refhost/Floors.h"
#include "refhost/Measure.h"
#include "refhost/WallText.h"

#include <gmock/gmock.h>

using namespace aec;
using namespace refhost::test;
using drawing::CIfcMeshShape;
using refhost::CFloor;
using refhost::COpening;
using refhost::Project;

namespace {

// 4000 by 5000 and 250 thick on the ground floor, with an opening of 1000 by 1000 right through.
const std::string c_slab = "#200=IFCSLAB('20',$,'Slab',$,$,#201,#203,$,.FLOOR.);\n"
                           "#201=IFCLOCALPLACEMENT(#7,#202);\n#202=IFCAXIS2PLACEMENT3D(#4,#12,#14);\n"
                           "#203=IFCPRODUCTDEFINITIONSHAPE($,$,(#204));\n"
                           "#204=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#205));\n"
                           "#205=IFCEXTRUDEDAREASOLID(#206,#202,#12,250.);\n"
                           "#206=IFCRECTANGLEPROFILEDEF(.AREA.,$,#207,4000.,5000.);\n"
                           "#207=IFCAXIS2PLACEMENT2D(#208,$);\n#208=IFCCARTESIANPOINT((2000.,2500.));\n"
                           "#210=IFCRELCONTAINEDINSPATIALSTRUCTURE('21',$,$,$,(#200),#6);\n"
                           "#211=IFCRELASSOCIATESMATERIAL('22',$,$,$,(#200),#27);\n"
                           "#220=IFCOPENINGELEMENT('23',$,'Hole',$,$,#201,#223,$);\n"
                           "#223=IFCPRODUCTDEFINITIONSHAPE($,$,(#224));\n"
                           "#224=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#225));\n"
                           "#225=IFCEXTRUDEDAREASOLID(#226,#202,#12,250.);\n"
                           "#226=IFCRECTANGLEPROFILEDEF(.AREA.,$,#207,1000.,1000.);\n"
                           "#230=IFCRELVOIDSELEMENT('24',$,$,$,#200,#220);\n";

// A level at 3000 with slabs, and openings in them.
struct Storey
{
    // Must be declared before the level, whose initializer already adds to the project.
    Project project{L"House"};
    std::uint32_t level = project.add<drawing::CLevel>([](auto& upper) { upper.setElevation(3000); });

    // The top counts from the level, not from zero: a top of 0 with a thickness of 200 gives a
    // body from 2800 to 3000.
    template <class Shape>
    std::uint32_t add(const SPtr<MbContour>& outline, double top, double thickness)
    {
        return project.add<Shape>([&](Shape& shape) {
            shape.setLevelId(level);
            shape.setPlacementZ(top);
            shape.setAreaShapeValue(thickness);
            // The shape gets a copy of the outline, so that a test can hand the same contour to
            // several shapes.
            shape.setGlobalBaseline(aecmath::CElement2D(outline->Duplicate()));
        });
    }
    // Null for a shape that has no body, as with a crossed outline or a thickness of 0.
    const IShapeGeometry* findGeometry(std::uint32_t id) const { return project.geometry().findShapeGeometry(id); }
};

} // namespace

TEST(Slab, KeepsItsShapeThroughImportAndExport)
{
    Project project;
    // The window has the placement and shape of the opening itself (#201 and #223) and is tied to
    // it by the fills relation alone, not to the slab.
    project.importFromIfc(makeFile(c_building + c_slab +
                                   "#240=IFCWINDOW('25',$,'Hatch',$,$,#201,#223,$,$,$);\n"
                                   "#241=IFCRELFILLSELEMENT('26',$,$,$,#220,#240);\n"));
    const auto slabs = project.getAll<CFloor>();
    ASSERT_EQ(slabs.size(), 1u);
    EXPECT_EQ(slabs[0]->getAreaShapeValue(), 250);
    EXPECT_EQ(slabs[0]->getPlacementZ(), 250); // the height of its top
    EXPECT_TRUE(slabs[0]->isMaterialSet());
    ASSERT_EQ(project.getAll<COpening>().size(), 1u);
    // The slab owns the opening, so the two share their fate when the slab is moved or removed.
    EXPECT_EQ(slabs[0]->getOwnedIds(), CItemIdSet({project.getAll<COpening>()[0]->getId()}));
    // The slab covers 4000 * 5000 = 2e7 and the opening takes 1e6 of that, over the full
    // thickness.
    EXPECT_NEAR(getBody(project, slabs[0]->getId()).GetVolume(), (2e7 - 1e6) * 250, 1);

    const ExportedFile file(project);
    ASSERT_EQ(file.get<IfcRelFillsElement>().size(), 1u);
    EXPECT_EQ(file.get<IfcRelFillsElement>()[0]->m_RelatingOpeningElement, file.get<IfcOpeningElement>().at(0));
    const auto slab = file.get<IfcSlab>().at(0);
    EXPECT_TRUE(slab->m_PredefinedType == IfcSlabTypeEnum::FLOOR);
    // The written body stays whole, because the voids relation tells a reader to cut it. A body
    // that was cut already would lose the opening twice. The quantity NetVolume below is the one
    // that has it taken off.
    EXPECT_NEAR(getExtrusion(*slab)->GetVolume(), 2e7 * 250, 1);
    auto numbers = getNumbers(*slab);
    EXPECT_EQ(numbers[L"NominalWidth"], 250);
    EXPECT_NEAR(numbers[L"NetVolume"], (2e7 - 1e6) * 250, 1);
    const auto layers = file.get<IfcMaterialLayerSetUsage>().at(0);
    EXPECT_TRUE(layers->m_LayerSetDirection == IfcLayerSetDirectionEnum::AXIS3);
    // The offset is measured along the third axis from the top of the slab, so the layers start a
    // full thickness below it.
    EXPECT_EQ(layers->m_OffsetFromReferenceLine->m_value, -250);

    // The hatch goes with the slab.
    const CIfcMeshShape& hatch = *project.getAll<CIfcMeshShape>().at(0);
    // Copied before the move. The mesh is fetched again afterwards, so the comparison does not
    // rest on the old reference.
    const MbCartPoint3D place = hatch.getPlacement().GetOrigin();
    EXPECT_TRUE(project.move({slabs[0]->getId()}, {500, 0, 100}));
    EXPECT_EQ(project.getAll<CIfcMeshShape>().at(0)->getPlacement().GetOrigin(), place + MbVector3D(500, 0, 100));
    // The hatch is two relations away from the slab, through the opening, and still has to go with
    // it.
    project.remove({project.getAll<CFloor>().at(0)->getId()});
    EXPECT_TRUE(project.getAll<CIfcMeshShape>().empty());
}

// A slanted opening has no place in the model: the slab keeps its body, with the opening cut.
TEST(Slab, StaysAsItIsWithASlantedOpening)
{
    Project project;
    const Log log;
    // The direction (0.3, 0, 1) has a length of 1.044, so a depth of 261 along it climbs 261 /
    // 1.044 = 249.99, just about the thickness of the slab. The wall is there to show that the
    // rest of the file still comes in.
    project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + "#240=IFCDIRECTION((0.3,0.,1.));\n" +
                                   replaced(c_slab, "#226,#202,#12,250.", "#226,#202,#240,261.")));
    ASSERT_EQ(log.errors.size(), 1u);
    EXPECT_THAT(log.errors[0], testing::HasSubstr("Unsupported direction of extrusion."));
    EXPECT_EQ(project.objects().getIdsByType(drawing::CWall::c_typeCode).size(), 1u);
    const auto shapes = project.getAll<CIfcMeshShape>();
    ASSERT_EQ(shapes.size(), 1u);
    // A skin of less than 0.01 remains over an area of 1e6, hence the wide tolerance of 1e4.
    EXPECT_NEAR(aecmath::calculateVolume(*shapes[0]->getModel()), (2e7 - 1e6) * 250, 1e4);
    // This is the outer edge alone, 2 * (4000 + 5000); the edges of the opening do not count.
    EXPECT_EQ(shapes[0]->getValue(drawing::MeshValue::Perimeter), 18000);
}

// As one shaft through all storeys. The opening belongs to the first slab; the other one is cut all the same.
TEST(Slab, MayShareItsOpeningWithAnother)
{
    Project project;
    // The second slab uses the placement and shape of the first, and a second voids relation names
    // the same opening #220.
    project.importFromIfc(makeFile(c_building + c_slab +
                                   "#240=IFCSLAB('25',$,'Upper',$,$,#201,#203,$,.FLOOR.);\n"
                                   "#241=IFCRELCONTAINEDINSPATIALSTRUCTURE('26',$,$,$,(#240),#6);\n"
                                   "#242=IFCRELVOIDSELEMENT('27',$,$,$,#240,#220);\n"));
    // An opening has one owner, so just one of the two slabs can become a floor with an editable
    // opening. The other is kept as a mesh that has the hole in its body.
    ASSERT_EQ(project.getAll<CFloor>().size(), 1u);
    EXPECT_EQ(project.getAll<COpening>().size(), 1u);
    const auto meshes = project.getAll<CIfcMeshShape>();
    ASSERT_EQ(meshes.size(), 1u);
    EXPECT_NEAR(aecmath::calculateVolume(*meshes[0]->getModel()), (2e7 - 1e6) * 250, 1);
}

// As in a slab under a screed, which the file leaves whole.
TEST(Slab, LeavesTheNextOneWholeWhereItsOpeningIsTooHigh)
{
    Project project;
    // The opening now reaches from 0 to 400, while the screed lies from 250 to 500. It passes 150
    // into the screed, but no relation says that it cuts it.
    project.importFromIfc(makeFile(c_building + replaced(c_slab, "#226,#202,#12,250.", "#226,#202,#12,400.") +
                                   "#240=IFCSLAB('25',$,'Screed',$,$,#241,#203,$,.FLOOR.);\n"
                                   "#241=IFCLOCALPLACEMENT(#7,#242);\n#242=IFCAXIS2PLACEMENT3D(#243,#12,#14);\n"
                                   "#243=IFCCARTESIANPOINT((0.,0.,250.));\n"
                                   "#244=IFCRELCONTAINEDINSPATIALSTRUCTURE('26',$,$,$,(#240),#6);\n"));
    ASSERT_EQ(project.getAll<CFloor>().size(), 2u);
    const std::uint32_t screed = project.getAll<CFloor>()[1]->getId();
    EXPECT_NEAR(getBody(project, screed).GetVolume(), 2e7 * 250, 1);
    // A move makes the model look at the slab anew, and even then the opening must not get hold of
    // it.
    EXPECT_TRUE(project.move({screed}, {100, 0, 0}));
    EXPECT_NEAR(getBody(project, screed).GetVolume(), 2e7 * 250, 1);
}

TEST(Slab, IsLeftOutWithoutASoundOutline)
{
    Storey storey;
    // The bow crosses itself at (2500, 2000). The triangle is sound, but only when it is closed,
    // which is the second argument of Polyline below.
    const std::vector<MbCartPoint> triangle{{0, 0}, {5000, 0}, {5000, 4000}},
        bow{{0, 0}, {5000, 4000}, {5000, 0}, {0, 4000}};
    const std::uint32_t crossed = storey.add<CFloor>(MbContour::Polyline(bow, true), 0, 200);
    storey.add<CFloor>(MbContour::Polyline(triangle, false), 0, 200);
    storey.add<CFloor>(MbContour::Polyline(triangle, true), 0, 200);
    EXPECT_FALSE(storey.findGeometry(crossed));
    const Log log;
    // Three slabs go in and one comes out: the closed triangle.
    EXPECT_EQ(ExportedFile(storey.project).get<IfcSlab>().size(), 1u);
    EXPECT_THAT(log.lines, testing::Contains(testing::HasSubstr("was skipped because of self-intersection.")));
    // A sound outline is not enough, since without thickness there is nothing to extrude.
    EXPECT_FALSE(storey.findGeometry(storey.add<CFloor>(MbContour::Polyline(triangle, true), 0, 0)));
}

TEST(Slab, HangsFromItsTopAndIsCutByItsOpenings)
{
    using aecmath::createRectContour;
    Storey storey;
    const std::uint32_t slab = storey.add<CFloor>(createRectContour({0, 0, 5000, 4000}), 0, 200);
    storey.add<COpening>(createRectContour({1000, 1000, 2000, 2000}), 0, 200);     // right through
    storey.add<COpening>(createRectContour({3000, 1000, 4000, 2000}), 0, 50);      // from above
    // It reaches from 1000 down to 0 and so merely touches the top of the slab, which must not
    // count as a cut.
    storey.add<COpening>(createRectContour({4500, 1000, 6000, 2000}), 1000, 1000); // above it
    // Has to come after the slab and its openings were added, and before the geometry is read.
    storey.project.connectAreaOpenings();

    const IShapeGeometry& geometry = *storey.findGeometry(slab);
    expectBox(geometry.getSolid()->GetGabarit(), {0, 0, 2800}, {5000, 4000, 3000});
    // getSolid is the body before cutting, 5 * 4 * 0.2 = 4 m3. getPrimarySolid is the one after
    // it, less 0.2 for the opening right through and 0.05 for the one 50 deep.
    EXPECT_NEAR(geometry.getSolid()->GetVolume() * 1e-9, 4, 1e-9);
    EXPECT_NEAR(geometry.getPrimarySolid()->GetVolume() * 1e-9, 4 - 0.2 - 0.05, 1e-9);
}

// A slab whose top lies at 0, 200 thick.
TEST(Slab, LosesInTheFileAsMuchAsItsOpeningReaches)
{
    const SPtr<MbContour> square = aecmath::createRectContour({1000, 1000, 2000, 2000}),
                          circle = new MbContour(SPtr<MbCurve>(new MbArc({1500, 1500}, 300)));
    const struct
    {
        const char* name;
        SPtr<MbContour> outline;
        // An opening takes up the heights from top down to top - height. What is left of that
        // between 0 and -200 gives the depth and bottom expected: 50 and 150 reach down to -100,
        // which leaves a depth of 100, and -120 and 500 leave 80 above the underside.
        double top, height;
        const wchar_t* type; // null when nothing is cut
        double depth, bottom;
    } cases[] = {
        {"through", square, 100, 500, L"Opening", 200, -200},   {"from above", square, 50, 150, L"Recess", 100, -100},
        {"from below", square, -120, 500, L"Recess", 80, -200}, {"round", circle, 0, 200, L"Opening", 200, -200},
        {"above the slab", square, 1000, 500, nullptr, 0, 0},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        // A fresh storey for each row, so that the file holds one slab and at most one opening.
        Storey storey;
        storey.add<CFloor>(aecmath::createRectContour({0, 0, 4000, 5000}), 0, 200);
        const std::uint32_t id = storey.add<COpening>(expected.outline, expected.top, expected.height);
        storey.project.connectAreaOpenings();

        const Log log;
        const ExportedFile file(storey.project);
        const auto voids = file.get<IfcRelVoidsElement>();
        ASSERT_EQ(voids.size(), expected.type ? 1u : 0u);
        if (!expected.type) {
            EXPECT_THAT(log.lines, testing::Contains("Export to IFC: Opening (id=" + std::to_string(id) +
                                                     ") was skipped because it had no intersections with objects."));
            // There is no relation to look at here, so voids[0] below would be out of range.
            continue;
        }
        const auto slab = voids[0]->m_RelatingBuildingElement;
        EXPECT_EQ(slab, file.get<IfcSlab>().at(0));
        const auto opening = file.get<IfcOpeningElement>().at(0);
        EXPECT_EQ(opening->m_ObjectType, expected.type);
        const auto body = std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(
            opening->m_Representation->m_Representations.at(0)->m_Items.at(0));
        EXPECT_NEAR(body->m_Depth->m_value, expected.depth, 1e-6);
        // Pointers are compared, which works because the row holds the very contour that circle
        // points to.
        EXPECT_EQ(body->m_SweptArea->m_entity_enum == IFCCIRCLEPROFILEDEF, expected.outline == circle);

        // The opening is placed relative to the slab, so the two heights have to be added to get
        // its bottom as seen from the storey.
        EXPECT_NEAR(getLocation(*slab)[2] + getLocation(*opening)[2], expected.bottom, 1e-6);
    }
}
