/*
 * Checks how followMoves carries the known moves of some points over to the points linked with
 * them. Each test gives one optional move per point and a list of links. expectMoves runs the
 * solver and compares the moves one by one, while demands that the links cannot meet must yield no
 * result at all.
 */
#include "kernel/LinkedPoints.h"

#include <gtest/gtest.h>

using namespace linked;

namespace {

const MbVector3D x = MbVector3D::xAxis, y = MbVector3D::yAxis, z = MbVector3D::zAxis, still;

using Given = std::vector<std::optional<MbVector3D>>;

void expectMoves(const Given& given, const std::vector<Link>& links, const std::vector<MbVector3D>& expected)
{
    const auto moves = followMoves(given, links);
    ASSERT_TRUE(moves);
    for (std::size_t i = 0; i < expected.size(); ++i)
        EXPECT_LT(((*moves)[i] - expected[i]).MaxFactor(), 1e-9) << "point " << i;
}

} // namespace

TEST(LinkedPoints, SlideAlongTheirLinks)
{
    const Link rigid{1, 2}, alongX{0, 1, x, Slide::Freely}, alongY{1, 2, y, Slide::Freely};
    // The first link gives way only along x, so the middle point must take y = 3 from the first.
    // The second gives way only along y, so it keeps x = 0 from the held third.
    expectMoves({MbVector3D(5, 3, 0), {}, still}, {alongX, alongY}, {{5, 3, 0}, {0, 3, 0}, {}});
    expectMoves({MbVector3D(5, 0, 0), {}, still}, {alongX, rigid}, {{5, 0, 0}, {}, {}});
    EXPECT_FALSE(followMoves({MbVector3D(5, 3, 0), {}, still}, {alongX, rigid}));
    EXPECT_FALSE(followMoves({MbVector3D(0, 0, 1), {}, still}, {alongX, alongY}));

    // Nothing holds the last point, and nothing pulls the ones after it.
    expectMoves({MbVector3D(5, 3, 0), {}, {}, {}, {}}, {alongX, alongY, {3, 4}},
                {{5, 3, 0}, {5, 3, 0}, {5, 3, 0}, {}, {}});
    // The last member is the move of the link's second point less that of its first: 0 + 2z for
    // point 1, then 2z - z = z for point 2.
    expectMoves({still, {}, {}}, {{0, 1, {}, Slide::Never, 2 * z}, {2, 1, {}, Slide::Never, z}}, {{}, 2 * z, z});
}

TEST(LinkedPoints, KeepSomeSlidesForNeed)
{
    const Link free{0, 1, x, Slide::Freely}, alike{1, 2, x, Slide::Freely}, reserve{1, 2, x + y, Slide::IfNeeded};
    expectMoves({MbVector3D(4, 0, 0), {}, still}, {free, alike}, {{4, 0, 0}, {2, 0, 0}, {}}); // each its share
    expectMoves({MbVector3D(4, 0, 0), {}, still}, {free, reserve}, {{4, 0, 0}, {}, {}});
    // Sliding along x cannot absorb y = 1, so the reserve slides just that far, to (1, 1, 0), and
    // the free link takes the other 3 in x.
    expectMoves({MbVector3D(4, 1, 0), {}, still}, {free, reserve}, {{4, 1, 0}, {1, 1, 0}, {}});
}

TEST(LinkedPoints, TurnALittleInsteadOfSlidingFar)
{
    const Link straight{0, 1, y, Slide::Freely}, askew{1, 2, {1e-5, 1, 0}, Slide::Freely};
    // Following the 0.01 in x exactly would take 0.01 / 1e-5 = 1000 of sliding on the askew link.
    const MbVector3D move(0.01, 200, 0);
    const auto moves = followMoves({move, {}, still}, {straight, askew});
    ASSERT_TRUE(moves);
    EXPECT_NEAR((*moves)[1].y, 100, 0.01); // each its share, and not 800 mm back and forth
    EXPECT_TRUE(followMoves({move, still}, {straight}));
    EXPECT_FALSE(followMoves({move, still}, {{0, 1, y, Slide::IfNeeded}}));
}

// Many branches that may slide on one riser are solved apart: all in one equation would take minutes.
TEST(LinkedPoints, SlideApartOnOneRiser)
{
    constexpr std::size_t branches = 2000;
    Given given{MbVector3D(5, 0, 0), {}};
    std::vector<Link> links{{0, 1, z, Slide::Freely}};
    std::vector<MbVector3D> expected{{5, 0, 0}, {5, 0, 0}};
    for (std::size_t i = 0; i < branches; ++i) {
        const std::size_t start = given.size(), end = start + 1;
        given.insert(given.end(), {std::nullopt, still});
        links.insert(links.end(), {{1, start, z, Slide::IfNeeded}, {start, end, x, Slide::Freely}});
        expected.insert(expected.end(), {{5, 0, 0}, still});
    }
    expectMoves(given, links, expected);
}
