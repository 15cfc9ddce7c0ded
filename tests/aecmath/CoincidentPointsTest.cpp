/*
 * Checks that points closer than a tolerance are grouped by index, first on small hand-made sets
 * and then on thousands of close pairs spread through space.
 */
#include "aecmath/CoincidentPoints.h"

#include <gtest/gtest.h>

#include <random>

using Places = std::vector<std::vector<std::size_t>>;

static Places findCoincidentPoints(const std::vector<MbCartPoint3D>& points)
{
    return aecmath::findCoincidentPoints(points, 1e-6);
}

TEST(CoincidentPoints, AreFoundByPlace)
{
    const double near = 0.5e-6, apart = 2e-6;
    EXPECT_EQ(findCoincidentPoints({}), Places());
    EXPECT_EQ(findCoincidentPoints({{1, 2, 3}}), Places());
    // The point with the smaller z is expected first in the group, though it was given second.
    EXPECT_EQ(findCoincidentPoints({{1, 2, 3 + near}, {1, 2, 3}, {1, 2 + apart, 3}}), (Places{{1, 0}}));
    // A third point whose x lies between those of the two.
    EXPECT_EQ(findCoincidentPoints({{0, 0, 0}, {near / 2, 500, 0}, {near, 0, 0}}), (Places{{0, 2}}));
    EXPECT_EQ(findCoincidentPoints({{5, 5, 5}, {5, 5, 5}, {5, 5, 5}}), (Places{{0, 1, 2}}));

    // Wherever the points lie, also at the faces of any division of space.
    std::mt19937 random(1);
    // The members of these pairs are about 0.7e-6 apart, since both x and z shift by 0.5e-6.
    std::vector<MbCartPoint3D> points;
    for (int i = 0; i < 3000; ++i) {
        const double x = std::uniform_real_distribution(-3., 3.)(random);
        points.emplace_back(x, i % 7, -x);
        points.emplace_back(x + near, i % 7, -x - near);
    }
    for (double border = -0.4; border < 0.7; border += 1e-3) {
        points.emplace_back(border - near / 2, 100, border);
        points.emplace_back(border + near / 2, 100, border);
    }
    // Half the number of points is the number of pairs, so a pair that is missed lowers the count.
    EXPECT_GE(findCoincidentPoints(points).size(), points.size() / 2);
}
