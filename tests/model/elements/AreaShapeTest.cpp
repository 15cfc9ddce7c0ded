/*
 * Tests the outline and the bounding box of an area shape through a minimal floor class defined
 * here. The baseline supplies the outline in plan, while placement, elevation and thickness supply
 * the height. The single test moves one floor through its states in turn: no baseline, a valid
 * rectangle, a self-crossing outline and a mere line.
 */
#include "model/elements/AreaShape.h"

#include "kernel/Contour.h"
#include "model/TestAttributes.h"
#include "model/activities/GabaritCalculator.h"
#include "model/core/ShapeClass.h"
#include "model/storage/ShapeStorage.h"

using namespace aec;
using aecmath::CElement2D;

namespace {

class Floor final : public CShapeClass<Floor, drawing::CAreaShape, ShapeTypes::Floor>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::FloorElevation, eAttribute::FloorLevelId};

    explicit Floor(const ObjectHost& host) : CShapeClass(host) {}
    // The base class asks for the thickness through this pair, so the body is 200 deep without an
    // attribute for it.
    double getAreaShapeValue() const override { return m_thickness; }
    void setAreaShapeValue(double value) override { m_thickness = value; }

private:
    double m_thickness = 200;
};

CElement2D outline(std::vector<MbCartPoint> corners)
{
    return CElement2D(MbContour::Polyline(corners, true));
}

} // namespace

TEST(AreaShape, LiesInsideItsOutline)
{
    test::TestAttributes attributes({{eAttribute::FloorElevation, 50.}, {eAttribute::FloorLevelId, 100000u}});
    drawing::CShapeStorage model;
    Floor floor({.attributeDescriptionMap = &attributes});
    EXPECT_TRUE(floor.isDegenerate());
    EXPECT_FALSE(floor.getContour());
    EXPECT_TRUE(getGabaritOnLevel(floor, model).IsEmpty());

    floor.setGlobalBaseline(outline({{0, 0}, {5000, 0}, {5000, 4000}, {0, 4000}}));
    EXPECT_FALSE(floor.isDegenerate());
    EXPECT_FALSE(floor.isContourSelfIntersecting());
    floor.setPlacement(MbPlacement3D({1000, 0, 3000}));
    // The top lies at 3000 + 50 = 3050, placement plus elevation, and the body hangs down by its
    // thickness to 2850. In plan the outline moves by 1000 along x.
    EXPECT_EQ(getGabaritOnLevel(floor, model).pmin, MbCartPoint3D(1000, 0, 2850));
    EXPECT_EQ(getGabaritOnLevel(floor, model).pmax, MbCartPoint3D(6000, 4000, 3050));

    // Swapping two corners makes two sides cross.
    floor.setGlobalBaseline(outline({{0, 0}, {5000, 4000}, {5000, 0}, {0, 4000}}));
    EXPECT_TRUE(floor.isContourSelfIntersecting());
    // A single segment still yields a contour but encloses no area.
    floor.setGlobalBaseline(aecmath::LineSegment({0, 0}, {5000, 0}));
    EXPECT_TRUE(floor.isDegenerate());
    EXPECT_EQ(floor.getContour()->GetSegmentsCount(), 1);
}
