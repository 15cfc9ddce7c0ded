#include "aecmath/Solids.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcRelFillsElement.h"
#include "ifc2x3/IfcSlab.h"
#include "kernel/Model.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Wall.h"
#include "refhost/ExportedFile.h"
#include "refhost/ExportedProducts.h"
#include "refhost/Floors.h"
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

double getVolume(const Project& project, std::uint32_t id)
{
    return project.geometry().findShapeGeometry(id)->getPrimarySolid()->GetVolume();
}

} // namespace

TEST(Slab, KeepsItsShapeThroughImportAndExport)
{
    Project project;
    project.importFromIfc(makeFile(c_building + c_slab +
                                   "#240=IFCWINDOW('25',$,'Hatch',$,$,#201,#223,$,$,$);\n"
                                   "#241=IFCRELFILLSELEMENT('26',$,$,$,#220,#240);\n"));
    const auto slabs = getShapes<CFloor>(project);
    ASSERT_EQ(slabs.size(), 1u);
    EXPECT_EQ(slabs[0]->getAreaShapeValue(), 250);
    EXPECT_EQ(slabs[0]->getPlacementZ(), 250); // the height of its top
    EXPECT_TRUE(slabs[0]->isMaterialSet());
    ASSERT_EQ(getShapes<COpening>(project).size(), 1u);
    EXPECT_EQ(slabs[0]->getOwnedIds(), CItemIdSet({getShapes<COpening>(project)[0]->getId()}));
    EXPECT_NEAR(getVolume(project, slabs[0]->getId()), (2e7 - 1e6) * 250, 1);

    const ExportedFile file(project);
    ASSERT_EQ(file.get<IfcRelFillsElement>().size(), 1u);
    EXPECT_EQ(file.get<IfcRelFillsElement>()[0]->m_RelatingOpeningElement, file.get<IfcOpeningElement>().at(0));
    const auto slab = file.get<IfcSlab>().at(0);
    EXPECT_TRUE(slab->m_PredefinedType == IfcSlabTypeEnum::FLOOR);
    EXPECT_NEAR(getExtrusion(*slab)->GetVolume(), 2e7 * 250, 1);
    auto numbers = getNumbers(*slab);
    EXPECT_EQ(numbers[L"NominalWidth"], 250);
    EXPECT_NEAR(numbers[L"NetVolume"], (2e7 - 1e6) * 250, 1);
    const auto layers = file.get<IfcMaterialLayerSetUsage>().at(0);
    EXPECT_TRUE(layers->m_LayerSetDirection == IfcLayerSetDirectionEnum::AXIS3);
    EXPECT_EQ(layers->m_OffsetFromReferenceLine->m_value, -250);
}

// A slanted opening has no place in the model: the slab keeps its body, with the opening cut.
TEST(Slab, StaysAsItIsWithASlantedOpening)
{
    Project project;
    const Log log;
    project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + "#240=IFCDIRECTION((0.3,0.,1.));\n" +
                                   replaced(c_slab, "#226,#202,#12,250.", "#226,#202,#240,261.")));
    ASSERT_EQ(log.errors.size(), 1u);
    EXPECT_THAT(log.errors[0], testing::HasSubstr("Unsupported direction of extrusion."));
    EXPECT_EQ(project.objects().getIdsByType(drawing::CWall::c_typeCode).size(), 1u);
    const auto shapes = getShapes<CIfcMeshShape>(project);
    ASSERT_EQ(shapes.size(), 1u);
    EXPECT_NEAR(aecmath::calculateVolume(*shapes[0]->getModel()), (2e7 - 1e6) * 250, 1e4);
    EXPECT_EQ(shapes[0]->getValue(drawing::MeshValue::Perimeter), 18000);
}

TEST(Slab, IsLeftOutWithoutASoundOutline)
{
    Project project(L"House");
    const std::vector<MbCartPoint> triangle{{0, 0}, {5000, 0}, {5000, 4000}};
    for (const auto& outline :
         {MbContour::Polyline(std::vector<MbCartPoint>{{0, 0}, {5000, 4000}, {5000, 0}, {0, 4000}}, true),
          MbContour::Polyline(triangle, false), MbContour::Polyline(triangle, true)})
        project.add<CFloor>([&](CFloor& slab) { slab.setGlobalBaseline(aecmath::CElement2D(outline)); });
    const Log log;
    EXPECT_EQ(ExportedFile(project).get<IfcSlab>().size(), 1u);
    EXPECT_THAT(log.lines, testing::Contains(testing::HasSubstr("was skipped because of self-intersection.")));
}
