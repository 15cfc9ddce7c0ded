#include "aecmath/SidesChain.h"

#include "kernel/Contour.h"

#include <gtest/gtest.h>

using namespace aecmath;

// A flight that turns left, 1200 wide. The baseline runs along its left edge, so the middle line lies 600 to the right.
TEST(SidesChain, JoinsFlightsAtTheCorner)
{
    const MbCartPoint points[] = {{0, 0}, {3000, 0}, {3000, 2000}};
    CSidesChain chain(CElement2D(MbContour::Polyline(points, false)), {600, 1200});
    ASSERT_TRUE(chain.areAllSegmentsInitialized());
    chain.addLine(600);
    chain.addLine(-600);
    chain.link();

    EXPECT_EQ(chain.getLinkState(), std::vector<bool>({true, false}));
    EXPECT_NEAR(chain.getLineLength(600), 5000, 1e-6);
    EXPECT_NEAR(chain.getLineLength(0), 3600 + 2600, 1e-6);
    EXPECT_NEAR(chain.getLineLength(-600), 4200 + 3200, 1e-6);

    // The inner corner: the left side of the first flight starts where that of the second ends.
    const auto& items = chain.getSegments();
    const auto side = [&](int item, int part) {
        return items[item].getContour().getContourSegment(CSides::toSimpleName(part));
    };
    EXPECT_EQ(side(0, 0)->GetStartPoint(), MbCartPoint(3000, 0));
    EXPECT_EQ(side(1, 0)->GetEndPoint(), MbCartPoint(3000, 0));
    EXPECT_EQ(side(0, 1)->GetEndPoint(), MbCartPoint(4200, -1200));
    EXPECT_EQ(side(1, 1)->GetStartPoint(), MbCartPoint(4200, -1200));
}

// Flights that are 1000 wide: two side by side with a third one from the one to the other, and a last one that is
// shorter than half its width. The inner side of both is a point.
TEST(SidesChain, TurnsRoundAPointWhereAFlightIsShort)
{
    const struct
    {
        std::vector<MbCartPoint> points;
        double innerLength;
    } cases[] = {
        {{{0, 0}, {3000, 0}, {3000, 1000}, {0, 1000}}, 2500 + 0 + 2500},
        {{{0, 0}, {3000, 0}, {3000, 300}}, 2500 + 0},
    };
    for (const auto& [points, innerLength] : cases) {
        CSidesChain chain(CElement2D(MbContour::Polyline(points, false)), {0, 1000});
        chain.addLine(500);
        chain.link();
        EXPECT_NEAR(chain.getLineLength(500), innerLength, 1e-6);
        for (const CSidesChainItem& flight : chain.getSegments())
            EXPECT_TRUE(flight.getLine(500).endPoint() == MbCartPoint(2500, 500) ||
                        flight.getLine(500).beginPoint() == MbCartPoint(2500, 500));
    }
}

TEST(SidesChain, TellsWhatCannotBeBuilt)
{
    EXPECT_FALSE(CSidesChain(CElement2D(), {0, 1200}).initialized());
    const CSidesChain tight(ArcByCenter({500, 0}, {0, 0}, {0, 500}, true), {0, 1200});
    EXPECT_TRUE(tight.initialized());
    EXPECT_FALSE(tight.areAllSegmentsInitialized());
}
