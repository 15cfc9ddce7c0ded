/*
 * Checks the factor of a drawing scale and the axes of the camera for each tested orientation,
 * with the identity as oblique transform for orthogonal views.
 */
#include "aecmath/Views.h"
#include "aecmath/Precise.h"

#include <gtest/gtest.h>

using namespace aecmath;

TEST(Views, HaveAUsableScale)
{
    EXPECT_DOUBLE_EQ(getViewScaleFactor(e_1_100), 0.01);
    EXPECT_DOUBLE_EQ(getViewScaleFactor(e_1_2000), 0.0005);
    // Values that name no scale fall back to 1, never to 0.
    for (const int scale : {-1, int(e_NoScale), 99}) // dimensions divide by it
        EXPECT_EQ(getViewScaleFactor(scale), 1);
}

TEST(Views, StandUprightOnTheSheet)
{
    const MbVector3D x = MbVector3D::xAxis, y = MbVector3D::yAxis, z = MbVector3D::zAxis;
    const struct
    {
        eOrientation orientation;
        eViewDirection direction;
        MbVector3D right, up;
    } cases[] = {
        {e_Plan, e_Direct, x, y},  {e_Plan, e_Reverse, -x, y}, {e_Front, e_Direct, x, z},   {e_Back, e_Direct, -x, z},
        {e_Left, e_Direct, -y, z}, {e_Right, e_Direct, y, z},  {e_Front, e_Reverse, -x, z},
    };
    for (const auto& c : cases) {
        const MbPlacement3D camera = getCameraDir(e_Orthogonal, c.orientation, c.direction);
        EXPECT_TRUE(isEqual(camera, MbPlacement3D(c.right, c.up, MbCartPoint3D()))) << c.orientation;
        EXPECT_TRUE(isEqual(getObliqueTransform(e_Orthogonal, c.orientation), MbMatrix())) << c.orientation;
    }
    const MbPlacement3D isometry = getCameraDir(e_Orthogonal, e_Isometry, e_Direct);
    // The view axis has equal shares of x, y and z, about 0.577 each. Only z is taken without abs,
    // so the axis must point upwards.
    EXPECT_NEAR(std::abs(isometry.GetAxisZ().x), isometry.GetAxisZ().z, 1e-9); // all axes equally foreshortened
    EXPECT_NEAR(std::abs(isometry.GetAxisZ().y), isometry.GetAxisZ().z, 1e-9);
}
