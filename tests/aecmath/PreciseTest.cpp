/*
 * Pins down comparisons with a tolerance, rounding, the folding of degrees into one turn, and the
 * way between Euler angles and rotation matrices. Values just inside and just outside a tolerance
 * show where equality ends. The matrix test goes there and back, so the two conversions are
 * checked against each other.
 */
#include "aecmath/Precise.h"
#include "aecmath/Rotation.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aecmath;
using std::numbers::pi;

TEST(Precise, WhatIsEqualIsNeitherLessNorGreater)
{
    const MetricPrecise length(1000);
    // Half a millionth off counts as equal, so <= and >= hold on both sides and < and > on
    // neither; 2e-6 off is a real difference.
    EXPECT_TRUE(length == 1000 + 0.5e-6 && length <= 1000 - 0.5e-6 && length >= 1000 + 0.5e-6);
    EXPECT_FALSE(length < 1000 + 0.5e-6 || length > 1000 - 0.5e-6);
    EXPECT_TRUE(length != 1000 + 2e-6 && length < 1000 + 2e-6 && length > 1000 - 2e-6);
    EXPECT_TRUE(AnglePrecise(67.5) != 67);

    EXPECT_EQ(UserPrecise(0.1).sense(5, 5.05), 0);
    EXPECT_EQ(UserPrecise(0.1).sense(5, 5.2), -1);
    EXPECT_EQ(UserPrecise(0.1).sense(5.2, 5), 1);
    EXPECT_TRUE(UserPrecise(5, 0.1) == UserPrecise(5.05, 0.1));

    const std::optional<double> none;
    EXPECT_TRUE(isEqual(none, none) && isEqual(std::optional(1.0), std::optional(1.0 + 1e-7)));
    EXPECT_FALSE(isEqual(none, std::optional(0.0)));

    EXPECT_TRUE(areRectsOverlapped({0, 3000}, {2999, 6000}));
    EXPECT_FALSE(areRectsOverlapped({0, 3000}, {3000 - 1e-7, 6000})); // storeys only touch
    EXPECT_FALSE(areRectsOverlapped({0, 3000}, {}));
}

TEST(Precise, RoundsAndTurns)
{
    EXPECT_EQ(roundValue(12.3456, 3), 12.346);
    EXPECT_EQ(roundValue(44.496, 2), 44.5);
    // In binary 1.005 is slightly less than it looks, so scaling by 100 and plain rounding would
    // give 1.
    EXPECT_EQ(roundValue(1.005, 2), 1.01);
    EXPECT_FALSE(std::signbit(roundValue(-0.0004, 3)));

    EXPECT_DOUBLE_EQ(gradNormalize(370), 10);
    EXPECT_DOUBLE_EQ(gradNormalize(-10), 350);
    // Adding 360 would give a hair under a full turn; the result has to be 0 itself.
    EXPECT_EQ(gradNormalize(-1e-9), 0);
    EXPECT_EQ(gradNormalize(720), 0);
    EXPECT_TRUE(isEqualAngleDegrees(0, 360) && isEqualAngleDegrees(-90, 270) && !isEqualAngleDegrees(0, 180));
}

TEST(Rotation, EulerAnglesComeBack)
{
    for (const double second : {0.0, 0.3, pi / 2, 3.0, pi})
        for (const double first : {-3.0, 0.0, 1.0})
            for (const double third : {-2.0, 0.0, 2.5}) {
                MbMatrix3D m = getRotationMatrixByEulerAngles(first, second, third);
                // Scale and shift mustn't influence the angles that are read back.
                m.Scale(3);
                m.Move({1, 2, 3});
                const EulerAngles angles = getEulerAnglesByRotationMatrix(m);
                m = getRotationMatrix(m);
                m.Normalize();
                // Compares matrices, not angles: with the second angle at 0 or pi, different first
                // and third angles describe the same rotation.
                EXPECT_TRUE(isEqual(getRotationMatrixByEulerAngles(angles.first, angles.second, angles.third), m))
                    << first << ' ' << second << ' ' << third;
            }

    // In line with the third the first angle takes it over, with the sign of the flip.
    EXPECT_NEAR(getEulerAnglesByRotationMatrix(getRotationMatrixByEulerAngles(1, 0, 0.5)).first, 1.5, 1e-12);
    EXPECT_NEAR(getEulerAnglesByRotationMatrix(getRotationMatrixByEulerAngles(1, pi, 0.5)).first, 0.5, 1e-12);

    // Upright but for the rounding of single precision.
    const EulerAngles upright = getEulerAnglesByRotationMatrix(
        MbPlacement3D(MbCartPoint3D(), MbVector3D(1e-7, 2e-7, 1), MbVector3D(1, 1, 0)).GetMatrixFrom());
    // The tilt of about 2.2e-7 is dropped altogether, and the first angle is then the direction of
    // the x axis (1, 1, 0), which is pi / 4.
    EXPECT_NEAR(upright.first, pi / 4, 1e-6);
    EXPECT_EQ(upright.second, 0);

    const MbPlacement3D turned(getRotationMatrixByEulerAngles(pi / 2, 0, 0));
    EXPECT_TRUE(isEqual(turned.GetAxisX(), MbVector3D::yAxis));
    EXPECT_NEAR(getPhiAngle(turned), pi / 2, 1e-12);
}
