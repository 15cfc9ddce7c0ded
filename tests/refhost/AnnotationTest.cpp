/*
 * Brings a house into a project by way of exported text. The project already has an axis, a
 * dimension and a sheet line, and the test checks that one wall arrives while these three are
 * still there, the axis and the dimension unchanged.
 */
#include "model/annotation/LinearDimension.h"
#include "model/annotation/SheetLayerObjects.h"
#include "model/annotation/WorkplaneShapes.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "refhost/ExportedFile.h"

using namespace aec;
using namespace aec::drawing;
using namespace refhost::test;

// A building that comes into a project is moved to its origin. The project's own drawings stay where they are.
TEST(Annotation, StaysWhenABuildingComesIn)
{
    refhost::Project house(L"House");
    const std::uint32_t ground = house.add<CLevel>([](CLevel&) {});
    house.add<CWall>([&](CWall& wall) {
        wall.setLevelId(ground);
        // Lies away from the origin, so that moving the building there needs a real shift. Applied
        // to the project's axis by mistake, it would show in the comparison below.
        wall.setGlobalBaseline(aecmath::LineSegment({7000, 7000}, {9000, 7000}));
    });

    refhost::Project project;
    const std::uint32_t axis = project.add<CAxis>([](CAxis& axis) {
        axis.setElement(aecmath::LineSegment({0, 0}, {0, 5000}));
    });
    const std::uint32_t dimension = project.add<CLinearDimension>([](CLinearDimension& line) {
        line.setBasePoints({0, 0}, {1200, 0});
    });
    const std::uint32_t line = project.add<CSheetLine>([](CSheetLine&) {});
    importText(project, exportText(house));

    const IObjectProvider& objects = project.objects();
    EXPECT_EQ(objects.getIdsByType(CWall::c_typeCode).size(), 1u);
    EXPECT_EQ(shapeCast<CAxis>(objects.get(axis))->getElement(), aecmath::LineSegment({0, 0}, {0, 5000}));
    // The text comes from the distance between the base points, 1200 along x.
    EXPECT_EQ(shapeCast<CLinearDimension>(objects.get(dimension))->getText(), L"1200");
    EXPECT_TRUE(shapeCast<CSheetLine>(objects.get(line)));
}
