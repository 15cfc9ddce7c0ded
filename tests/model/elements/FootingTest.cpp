/*
 * Tests the plan geometry, the attributes and the type comparison of single and wall footings.
 * Both kinds are built on one host whose attribute map provides their starting sizes, and each
 * test then overrides a few of them through setAttributes. Contours are reduced to bounding boxes
 * so that position, rotation and alignment can be checked as plain numbers.
 */
#include "aecmath/Precise.h"
#include "kernel/Contour.h"
#include "model/TestAttributes.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/WallFooting.h"

#include <gtest/gtest.h>

using namespace aec;
using namespace aec::drawing;

namespace {

struct Footings : testing::Test
{
    // The expected numbers in the tests derive from these defaults: a pad of 1200 by 800 below and
    // 400 by 300 above, and a strip 800 wide below and 400 above, both 500 high.
    test::TestAttributes attributes{{{eAttribute::SingleFootingForm, 1},
                                     {eAttribute::SingleFootingUpperWidth, 400.},
                                     {eAttribute::SingleFootingUpperDepth, 300.},
                                     {eAttribute::SingleFootingLowerWidth, 1200.},
                                     {eAttribute::SingleFootingLowerDepth, 800.},
                                     {eAttribute::SingleFootingHeight, 500.},
                                     {eAttribute::SingleFootingAngle, 0.},
                                     {eAttribute::SingleFootingElevation, 0.},
                                     {eAttribute::SingleFootingLevelId, 100000u},
                                     {eAttribute::SingleFootingMaterial, 1},
                                     {eAttribute::SingleFootingReinforcementStyleId, 1},
                                     {eAttribute::SingleFootingMark, L""},
                                     {eAttribute::WallFootingForm, 6},
                                     {eAttribute::WallFootingHeight, 500.},
                                     {eAttribute::WallFootingUpperWidth, 400.},
                                     {eAttribute::WallFootingLowerWidth, 800.},
                                     {eAttribute::WallFootingElevation, 0.},
                                     {eAttribute::WallFootingAlignment, 1},
                                     {eAttribute::WallFootingOffset, 0.},
                                     {eAttribute::WallFootingLevelId, 100000u},
                                     {eAttribute::WallFootingMaterial, 1},
                                     {eAttribute::WallFootingReinforcementStyleId, 1},
                                     {eAttribute::WallFootingMark, L""}}};
    // Declared after the attributes because it keeps a pointer to them.
    ObjectHost host{.attributeDescriptionMap = &attributes};
};

// Takes the box under the identity matrix, thus in the contour's own coordinates, as left, bottom,
// right, top.
MbRect boxOf(const MbContour& contour)
{
    MbRect box;
    contour.AddYourGabaritMtr(box, MbMatrix());
    return box;
}

} // namespace

TEST_F(Footings, PadsTurnInPlan)
{
    CSingleFooting footing(host);
    footing.setPlacement(MbPlacement3D(MbCartPoint3D(1000, 2000, 0)));
    // The pad is centred on its placement: 1000 ± 600 in x and 2000 ± 400 in y.
    EXPECT_TRUE(aecmath::isEqual(boxOf(*footing.getLowerContour()), {400, 1600, 1600, 2400}));
    // A quarter turn swaps width and depth in the box, and the angle is kept normalised: -270 +
    // 360 = 90.
    footing.setAttributes({{eAttribute::SingleFootingAngle, -270.}});
    EXPECT_TRUE(aecmath::isEqual(boxOf(*footing.getLowerContour()), {600, 1400, 1400, 2600}));
    EXPECT_NEAR(footing.getAttribute(eAttribute::SingleFootingAngle).asDouble(), 90, 1e-9);

    // A copy stands there, too; a new size counts at once.
    const auto copy = footing.cloneData();
    EXPECT_TRUE(copy->isEqualIgnoringIds(footing));
    EXPECT_TRUE(copy->isSameType(footing));
    // The change must reach the geometry at once, without a separate update; a lower width of zero
    // leaves no pad.
    copy->setAttributes({{eAttribute::SingleFootingLowerWidth, 0.}});
    EXPECT_TRUE(copy->isDegenerate());
    EXPECT_FALSE(copy->isSameType(footing));
}

TEST_F(Footings, ReadTheLowerSizesWhereTheUpperPartHasNone)
{
    CSingleFooting pad(host);
    // In form 1 the upper sizes read as the lower ones, 1200 and 800, while the stored 400 stays
    // untouched for a later change of form.
    EXPECT_EQ(pad.getUpperWidth(), 1200);
    EXPECT_EQ(pad.getStoredUpperWidth(), 400);
    EXPECT_EQ(pad.getAttributes().at(eAttribute::SingleFootingUpperDepth), CValue(800.));
    EXPECT_EQ(pad.getConditionalAttributesB().size(), 2u);
    // Form 2 does use the upper depth, so the smaller depth is 300 and no attribute is conditional
    // any more.
    pad.setAttributes({{eAttribute::SingleFootingForm, 2}});
    EXPECT_EQ(pad.getSmallerDepth(), 300);
    EXPECT_TRUE(pad.getConditionalAttributesB().empty());

    CSingleFooting other(pad);
    other.setAttributes({{eAttribute::SingleFootingUpperWidth, 500.}});
    // A differing upper width does not matter for the type in form 2; after the switch to form 6
    // it does, which shows that the stored value was kept.
    EXPECT_TRUE(other.isSameType(pad));
    for (CSingleFooting* footing : {&pad, &other})
        footing->setAttributes({{eAttribute::SingleFootingForm, 6}});
    EXPECT_FALSE(other.isSameType(pad));
}

TEST_F(Footings, StripsLieAlongTheirBaseline)
{
    // The baseline runs along x, so alignment moves the strip in y: 1 centres it, 0 puts it below
    // the line and 2 above. With alignment 2, an offset of 50 shifts 0..800 to -50..750.
    const struct
    {
        int form, alignment;
        double offset, yMin, yMax, middleWidth;
    } cases[] = {{6, 1, 0, -400, 400, 600}, {6, 0, 0, -800, 0, 600}, {6, 2, 50, -50, 750, 600}, {1, 2, 0, 0, 800, 800}};
    for (const auto& c : cases) {
        CWallFooting footing(host);
        footing.setGlobalBaseline(aecmath::LineSegment({0, 0}, {5000, 0}));
        footing.setAttributes({{eAttribute::WallFootingForm, c.form},
                               {eAttribute::WallFootingAlignment, c.alignment},
                               {eAttribute::WallFootingOffset, c.offset}});
        EXPECT_TRUE(aecmath::isEqual(boxOf(*footing.getContour()), {0, c.yMin, 5000, c.yMax}));
        // Height 250 is halfway up. Form 6 narrows from 800 to 400, giving 600 there, while form 1
        // keeps 800 throughout.
        EXPECT_NEAR(footing.getWidthAtHeight(250), c.middleWidth, 1e-9);
        // The upper edge lies inside the lower one by (800 - 400) / 2 = 200 in form 6 and right
        // above it in form 1.
        EXPECT_NEAR(footing.getEdgeOffsetCurve(0)->GetStartPoint().y, c.yMax - (c.form == 1 ? 0 : 200), 1e-9);
        EXPECT_FALSE(footing.cloneData()->isDegenerate());
    }
}
