#include "model/reinforcement/Stirrup.h"

#include "kernel/Contour3D.h"
#include "model/reinforcement/RebarFilletContour.h"

#include <gtest/gtest.h>

using namespace aec;

// Round a column of 400 by 600 with corner bars of radius 10, bent from a bar of radius 4.
TEST(Stirrup, RunsRoundTheCornerBars)
{
    const Stirrup stirrup{0, 400, 0, 600, 10, 10, 4, MbPlacement3D(MbCartPoint3D(0, 0, 1000))};
    const auto flat = makeRebarFilletContour(makeStirrupBaseline(stirrup), 8);
    ASSERT_TRUE(flat);
    EXPECT_TRUE(flat->IsSmoothConnected(1e-3));
    const MbCube box = flat->GetGabarit();
    EXPECT_NEAR(box.pmin.x, -4, 1e-3);
    EXPECT_NEAR(box.pmax.x, 404, 1e-3);
    EXPECT_NEAR(box.pmin.y, -4, 1e-3);
    EXPECT_NEAR(box.pmax.y, 604, 1e-3);
    EXPECT_NEAR(box.pmin.z, 1000, 1e-6);
    EXPECT_NEAR(box.pmax.z, 1000, 1e-6);

    const auto joggled = makeRebarFilletContour(makeJoggledStirrupBaseline(stirrup), 8);
    ASSERT_TRUE(joggled);
    EXPECT_TRUE(joggled->IsSmoothConnected(0.05)); // the sides rise a little to the second half's height
    EXPECT_NEAR(joggled->GetGabarit().pmin.z, 1000, 1e-6);
    EXPECT_NEAR(joggled->GetGabarit().pmax.z, 1008, 1e-6); // the hooks lie side by side
    EXPECT_NEAR(joggled->GetMetricLength(), flat->GetMetricLength(), 1);
}

TEST(Stirrup, NeedsRoomForItsCorners)
{
    const Stirrup narrow{0, 19, 0, 600, 10, 10, 4, {}};
    EXPECT_TRUE(makeStirrupBaseline(narrow).empty());
    EXPECT_TRUE(makeJoggledStirrupBaseline(narrow).empty());
    const Stirrup tight{0, 27, 0, 600, 10, 10, 4, {}}; // no room to rise by a bar's thickness
    EXPECT_FALSE(makeStirrupBaseline(tight).empty());
    EXPECT_TRUE(makeJoggledStirrupBaseline(tight).empty());
}
