/*
 * Checks how objects are measured: their vertical range, relative to their level or absolute, and
 * their baseline in plan. The fixture puts its shapes on one level at 6000, so the absolute ranges
 * expected here are the relative ones plus 6000. The last test runs the getters over the sample
 * house, so a kind of object that they can't measure fails there under its class name.
 */
#include "kernel/Line3D.h"
#include "model/activities/BaselineGetter.h"
#include "model/activities/TopBottomGetter.h"
#include "model/core/StyleTypes.h"
#include "model/elements/Beam.h"
#include "model/elements/Column.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/openings/Window.h"
#include "model/profiles/ParameterizedSectionProfile.h"
#include "model/profiles/SectionStyleDescription.h"
#include "model/storage/ObjectSet.h"
#include "refhost/Floors.h"
#include "refhost/Project.h"
#include "refhost/SampleHouse.h"

#include <gtest/gtest.h>

using namespace aec;

namespace {

struct Measuring : testing::Test
{
    // Has to stay the first member: the level is added to it and both getters are made from its
    // objects.
    refhost::Project project;
    std::uint32_t level = project.add<drawing::CLevel>([](auto& upper) { upper.setElevation(6000); });
    activity::CElevationRelativeTopBottomGetter relative{project.objects()};
    activity::CAbsoluteTopBottomGetter absolute{project.objects()};

    // The level is set before the filler runs, so a filler may still choose another.
    template <class Shape, class Fill>
    const IModelObject& add(Fill fill)
    {
        return *project.objects().get(project.add<Shape>([&](Shape& shape) {
            shape.setLevelId(level);
            fill(shape);
        }));
    }
};

void expectRange(const MbRect1D& range, double min, double max)
{
    EXPECT_NEAR(range.min, min, 1e-6);
    EXPECT_NEAR(range.max, max, 1e-6);
}

} // namespace

TEST_F(Measuring, FindsTopAndBottom)
{
    const IModelObject& wall = add<drawing::CWall>([](drawing::CWall& shape) {
        shape.setGlobalBaseline(aecmath::LineSegment({0, 0}, {1000, 0}));
        shape.setElevationOffset(100);
        shape.setHeight(3000);
    });
    // From the offset of 100 to 100 + 3000, then 6000 more for the level.
    expectRange(relative.getRange(wall), 100, 3100);
    expectRange(absolute.getRange(wall), 6100, 9100);

    const IModelObject& slab = add<refhost::CFloor>([](refhost::CFloor& shape) {
        const MbCartPoint corners[] = {{0, 0}, {1000, 0}, {1000, 1000}};
        shape.setAreaShapeValue(200);
        shape.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, true)));
    });
    expectRange(relative.getRange(slab), -200, 0);
    const IModelObject& opening = add<drawing::CWindow>([](drawing::CWindow& shape) { // in no wall yet
        shape.setElevationOffset(900);
        shape.setRepresentation({{.height = 1200, .width = 800}});
    });
    expectRange(relative.getRange(opening), 900, 2100);
    // The slab goes down from its level, from 6000 to 5800, and the wall begins at 6100.
    EXPECT_FALSE(absolute.areOverlapped(wall, slab));

    const std::uint32_t style = project.styles().getBeamStyles().registerStyle(
        {getStyleTypeGuid(eStyleType::eBeamStyle), 0, L"Purlin",
         CParametrizedSectionProfile<aecmath::ProfileRectangleDesc>({100, 300})});
    const IModelObject& beam = add<drawing::CBeam>([&](drawing::CBeam& shape) {
        shape.setStyleId(style);
        shape.setInsertPointPlacement(4); // hangs below its axis
        shape.setBaseline3D(new MbLineSegment3D({0, 0, 3000}, {1000, 0, 3000}));
    });
    // The axis is at 3000 and the section is 300 high: 3000 - 300 = 2700. In absolute heights that
    // is 8700 to 9000, within the wall's 6100 to 9100.
    expectRange(relative.getRange(beam), 2700, 3000);
    EXPECT_TRUE(absolute.areOverlapped(wall, beam));
    expectRange(absolute.getRange(*project.objects().get(level)), 6000, 6000);
}

TEST_F(Measuring, FindsBaselines)
{
    const auto wall = aecmath::LineSegment({0, 0}, {1000, 0});
    EXPECT_EQ(getBaseline(add<drawing::CWall>([&](drawing::CWall& shape) { shape.setGlobalBaseline(wall); })), wall);
    const IModelObject& column = add<drawing::CColumn>(
        [](drawing::CColumn& shape) { shape.setPlacement(MbPlacement3D(MbCartPoint3D(300, 400, 500))); });
    // A line without length at the column's x and y; the 500 of height are dropped.
    EXPECT_EQ(getBaseline(column), aecmath::LineSegment({300, 400}, {300, 400}));
    const IModelObject& beam = add<drawing::CBeam>([](drawing::CBeam& shape) {
        shape.setBaseline3D(new MbLineSegment3D({0, 0, 3000}, {1000, 0, 4000}));
    });
    // The slope from 3000 to 4000 is lost in plan, which leaves the wall's line.
    EXPECT_EQ(getBaseline(beam), wall);
    EXPECT_TRUE(getBaseline(*project.objects().get(level)).isEmpty());
}

// Whatever a building is made of has a height and a place in plan. Only railings on stairs have their line from these.
TEST(MeasuringTheHouse, KnowsEveryKind)
{
    refhost::Project house;
    buildSampleHouse(house);
    const activity::CElevationRelativeTopBottomGetter heights(house.objects());
    for (const IModelObject* object : CObjectSet(house.objects(), CObjectSet::Content::All)) {
        if (!shapeCast<CLevelBasedShape>(object))
            continue;
        EXPECT_GT(heights.getRange(*object).GetScale(), 0) << refhost::Project::getClassName(*object);
        // Works both ways: a railing of this type with a line fails as much as another shape
        // without one.
        EXPECT_EQ(getBaseline(*object).isEmpty(), object->getTypeCode() == ShapeTypes::RailingByObject.code)
            << refhost::Project::getClassName(*object);
    }
}
