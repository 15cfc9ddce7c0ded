/*
 * Checks the geometry of what fills a window opening: the lining and its offset in the wall, the
 * sills on both sides, the outline on each wall face, and the dummy that carries an opening while
 * it is moved. Most tests place the fixture's window in a wall with addWindow and then build a
 * construction or an actual form from it. These are built anew after the window changes.
 */
#include "model/openings/HolePlaceholder.h"

#include "aecmath/Curves.h"
#include "base/Exceptions.h"
#include "kernel/Arc.h"
#include "model/BuildingTest.h"
#include "model/openings/DummyHole.h"
#include "model/openings/HolePlaceholderActualForm.h"
#include "model/openings/WallHoleCoupling.h"
#include "model/openings/Window.h"
#include "model/openings/WindowPlaceholderConstruction.h"

#include <gtest/gtest.h>

using namespace aec;
using namespace aec::drawing;
using aecmath::LineSegment;

namespace {

// Holds one window that addWindow resizes and moves to another wall, so a test that calls it twice
// works on the same object.
struct HolePlaceholder : test::BuildingTest
{
    // 1200 wide and 1000 high.
    CWindow& addWindow(std::uint32_t wall, const MbCartPoint& middle, eCuttingMode mode = eCuttingMode::Straight)
    {
        // The size and the cutting mode come first, because the place in the wall is worked out
        // from them.
        window.setRepresentation({{.height = 1000, .width = 1200}, mode});
        window.updateBaseData({.point = {middle.x, middle.y, 0}, .supportWallId = wall}, model);
        return window;
    }
    CWindow window{host};
};

} // namespace

// The wall is 200 thick; the right face lies at y = -100.
TEST_F(HolePlaceholder, StandsInTheWallAndOutOfIt)
{
    addWindow(addWall(LineSegment({0, 0}, {5000, 0})), {2000, 0});
    // The offset counts from the right face inwards and is clamped to the wall, 0 to 200; the
    // excess is the rest, as 250 = 200 + 50. The inner sill covers what the lining of 60 leaves
    // free, plus 100: at 50 that is 200 - 50 - 60 + 100 = 190. At 170 the lining would end at 230,
    // beyond the wall, so just the 100 remain.
    const struct
    {
        double offset, clamped, excess;
        bool protrudes;
        double sill; // from the lining to the edge of the inner sill
    } cases[] = {
        {-10, 0, -10, false, 240},
        {50, 50, 0, false, 190},
        {170, 170, 0, true, 100},
        {250, 200, 50, true, 100},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.offset);
        window.setPlaceholderOffset(expected.offset);
        const CWindowPlaceholderConstruction construction(60, window, model);
        EXPECT_EQ(construction.getClampedOffset(), expected.clamped);
        EXPECT_EQ(construction.getExcessOffset(), expected.excess);
        EXPECT_EQ(construction.isLiningProtruding(), expected.protrudes);
        EXPECT_NEAR(construction.getInnerSillWidth(), expected.sill, 1e-9);
        const auto sill = construction.getSillContours();
        ASSERT_TRUE(sill);
        EXPECT_NEAR(sill->crease->GetGabarit().top, sill->full->GetGabarit().top, 1e-9);
        // The clamped offset counts here, so a lining that stands outside the wall doesn't shorten
        // the sill below 40.
        EXPECT_NEAR(construction.getOutwardSillLength(), expected.clamped + 40, 1e-9);
        const MbPlacement3D place = construction.makeLiningPlacement(900);
        // The opening starts at 2000 - 600 = 1400. Unlike the sills, the lining follows the
        // unclamped offset, so it can stand out of the wall.
        EXPECT_EQ(place.GetOrigin(), MbCartPoint3D(1400, expected.offset - 100, 900));
        EXPECT_EQ(place.GetAxisX(), MbVector3D::xAxis);
        // The contour runs 30 further in than the lining's origin, half of its depth of 60.
        EXPECT_NEAR(construction.getShiftedOffsetContour()->GetStartPoint().y, expected.offset - 70, 1e-9);
    }
}

// A straight cut in a round wall: the outer face bulges over it.
TEST_F(HolePlaceholder, ReachesOverTheBulgeOfARoundWall)
{
    // Over half the width, 600, the outer face of radius 5100 bulges by 5100 - 5064.6, about 35.4.
    const double radius = 5000, outer = radius + 100, sagitta = outer - std::sqrt(outer * outer - 600. * 600.);
    for (const bool isLeftTurn : {true, false}) {
        const std::uint32_t wall = addWall(aecmath::ArcByCenter({radius, 0}, {0, 0}, {-radius, 0}, isLeftTurn));
        // A left turn passes over the top with the centre on its left, so the right face is the
        // outer one and the outward sill must reach over the bulge. In a right turn the left face
        // is outside and the inner sill grows instead.
        addWindow(wall, {0, isLeftTurn ? radius : -radius});
        const CWindowPlaceholderConstruction construction(std::nullopt, window, model);
        EXPECT_NEAR(construction.getOutwardSillLength(), isLeftTurn ? 40 + sagitta : 40, 1e-6);
        EXPECT_NEAR(construction.getInnerSillWidth() - (isLeftTurn ? 0 : sagitta),
                    construction.getFaces().maxLeftThickness + construction.getFaces().maxRightThickness + 100, 1e-6);
    }
    // Half of 200 is more than the radius of 90, so there is no room for an inner face.
    const auto tight = aecmath::ArcByCenter({90, 0}, {0, 0}, {-90, 0}, true);
    EXPECT_THROW(CWindowPlaceholderConstruction({}, tight, 200, 0), AecException);
}

// On the inner face of a corner an opening is shorter than on the outer one.
TEST_F(HolePlaceholder, HasTheOutlineOfItsFace)
{
    const std::uint32_t east = addWall(LineSegment({0, 0}, {5000, 0}));
    addWindow(east, {2000, 0});
    const CHolePlaceholderActualForm straight(window, model);
    const CWindowPlaceholderConstruction construction(60, window, model);
    // In a straight wall the faces don't distort the opening: its outline is the window's own
    // form.
    EXPECT_TRUE(aecmath::areEqualCurves(straight.getActualForm(*construction.getFaces().right).get(),
                                        window.getFormContour().get()));

    const std::uint32_t round = addWall(aecmath::ArcByCenter({5000, 9000}, {0, 9000}, {-5000, 9000}, true));
    addWindow(round, {0, 14000}, eCuttingMode::Along);
    const CWindowPlaceholderConstruction curved(60, window, model);
    const CHolePlaceholderActualForm form(window, model);
    // Cut along the wall, the width of 1200 holds on the centre line at radius 5000. It grows to
    // 1224 on the outer face at 5100 and shrinks to 1176 on the inner one at 4900.
    EXPECT_NEAR(form.getActualForm(*curved.getFaces().right)->GetGabarit().Width(), 1200 * 5100 / 5000., 1e-6);
    EXPECT_NEAR(form.getActualForm(*curved.getFaces().left)->GetGabarit().Width(), 1200 * 4900 / 5000., 1e-6);
}

TEST_F(HolePlaceholder, IsCarriedByADummyWhileItMoves)
{
    using Anchor = CDummyHole::eAnchor;
    window.setRepresentation({{.height = 1000, .width = 900}});
    window.setElevationOffset(300);
    CDummyHole dummy(host);
    // A dummy has no elevation to give until it has been initialized from a hole.
    EXPECT_THROW(dummy.getElevationOffset(), std::runtime_error);
    // The point stays at x = 1000 and the anchor says which part of the 900 wide opening lies on
    // it: the middle gives 1000 - 450 = 550 to 1450. The direction (0, 1) stands across the
    // opening, which therefore runs along x.
    const struct
    {
        Anchor anchor;
        double from, to;
    } cases[] = {{Anchor::Start, 1000, 1900}, {Anchor::Middle, 550, 1450}, {Anchor::End, 100, 1000}};
    for (const auto& expected : cases) {
        dummy.initFromHole(window, 1, {{1000, 500, 0}, MbVector(0, 1), expected.anchor, 7, {}});
        EXPECT_EQ(dummy.getBaseElement(), LineSegment({expected.from, 500}, {expected.to, 500}));
    }
    EXPECT_EQ(dummy.getElevationOffset(), 300);

    CDummyHole other(dummy);
    EXPECT_TRUE(other.isEqualData(dummy));
    // The loop ended with the same anchor and the index 7, so the index is the one difference
    // here.
    other.initFromHole(window, 1, {{1000, 500, 0}, MbVector(0, 1), Anchor::End, 8, {}});
    EXPECT_TRUE(other.isEqualData(dummy)); // the mover's index doesn't count
    // Assignment leaves the index alone: other keeps its 8 and doesn't take the 7 of dummy.
    other = dummy;
    EXPECT_EQ(other.getPositionIndex(), 8u);
}
