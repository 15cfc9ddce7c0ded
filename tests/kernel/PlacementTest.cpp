/*
 * Checks the arithmetic of matrices, frames and extents against values worked out by hand. Points
 * are multiplied from the left, so in a product the left matrix acts first, and a frame turned
 * into a matrix follows the same rule. The frame tests build on this: they first settle which axes
 * a frame gets, then its scale, its place in another frame and its use as a plane. Extents start
 * out empty and grow by what is added.
 */
#include "kernel/Placement.h"
#include "kernel/Cube.h"
#include "kernel/Placement3D.h"
#include "kernel/Rect.h"

#include <gtest/gtest.h>

#include <numbers>
#include <ostream>

using std::numbers::pi;

// gtest finds these when it reports a difference.
static std::ostream& operator<<(std::ostream& out, const MbCartPoint3D& p)
{
    return out << '(' << p.x << ", " << p.y << ", " << p.z << ')';
}
static std::ostream& operator<<(std::ostream& out, const MbVector3D& v)
{
    return out << '<' << v.x << ", " << v.y << ", " << v.z << '>';
}

TEST(Matrix, AppliesTheLeftFactorFirst)
{
    MbMatrix turn, move;
    turn.Rotate(pi / 2);
    move.Move({100, 0});
    // Turned first, (10, 0) becomes (0, 10) and then moves to (100, 10). Moved first, it becomes
    // (110, 0) and then turns to (0, 110).
    EXPECT_EQ(MbCartPoint(10, 0) * (turn * move), MbCartPoint(100, 10));
    EXPECT_EQ(MbCartPoint(10, 0) * (move * turn), MbCartPoint(0, 110));

    MbMatrix appended;
    appended.ScaleX(-1);
    appended.Rotate(pi / 2);
    appended.Move({5, 0});
    // The calls take effect in the order they are made: (1, 0) is mirrored to (-1, 0), turned to
    // (0, -1) and moved to (5, -1).
    EXPECT_EQ(MbCartPoint(1, 0) * appended, MbCartPoint(5, -1));
    EXPECT_TRUE((appended * appended.Div()).IsSingle());

    MbMatrix3D turn3, move3;
    turn3.Rotate(MbAxis3D::zAxis, pi / 2);
    move3.Move({1000, 0, 0});
    EXPECT_EQ(MbCartPoint3D(100, 200, 0) * (turn3 * move3), MbCartPoint3D(800, 100, 0));
    EXPECT_EQ(MbCartPoint3D() * move3.Div(), MbCartPoint3D(-1000, 0, 0));
}

TEST(Matrix, InverseTakesScaleSkewAndMirror)
{
    const MbMatrix3D m({2, 1, 0}, {0, -3, 1}, {4, 0, 5}, {7, 8, 9});
    EXPECT_TRUE((m * m.Div()).IsSingle());
    EXPECT_TRUE((m.Div() * m).IsSingle());
    // Two equal rows make the matrix singular, so there is no inverse. The result must then be
    // singular too, and not hold infinities.
    EXPECT_DOUBLE_EQ(MbMatrix3D({1, 0, 0}, {1, 0, 0}, {0, 0, 1}, {}).Div().Determinant(), 0);
}

TEST(Placement3D, IsSoundForAnyAxes)
{
    const MbVector3D zero, x = MbVector3D::xAxis, y = MbVector3D::yAxis, z = MbVector3D::zAxis;
    // After a point come Z and then X; before a point come X and then Y. The first axis given is
    // kept, the second is only made perpendicular to it, as (5, 0, 7) becomes x beside z, and a
    // missing or parallel one is replaced.
    const struct
    {
        const char* what;
        MbPlacement3D placement;
        MbVector3D x, y, z;
    } cases[] = {
        {"Z and X", {MbCartPoint3D(), -y, x}, x, z, -y},
        {"an approximate X", {MbCartPoint3D(), z, MbVector3D(5, 0, 7)}, x, y, z},
        {"X parallel to Z", {MbCartPoint3D(), x, x}, y, z, x},
        {"Z alone, vertical", {MbCartPoint3D(), -z}, x, -y, -z},
        {"no axes at all", {MbCartPoint3D(), zero, zero}, x, y, z},
        {"left-handed", {MbCartPoint3D(), z, x, true}, x, -y, z},
        {"X and Y", {x, z, MbCartPoint3D()}, x, z, -y},
        {"Y not at a right angle", {x, MbVector3D(3, 0, -2), MbCartPoint3D()}, x, -z, y},
        {"three points", {MbCartPoint3D(1, 1, 1), MbCartPoint3D(5, 1, 1), MbCartPoint3D(2, 9, 1)}, x, y, z},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.placement.GetAxisX(), c.x) << c.what;
        EXPECT_EQ(c.placement.GetAxisY(), c.y) << c.what;
        EXPECT_EQ(c.placement.GetAxisZ(), c.z) << c.what;
        EXPECT_TRUE(c.placement.IsNormal()) << c.what;
    }
}

TEST(Placement3D, KeepsTheScaleOfAMatrix)
{
    MbMatrix3D matrix;
    matrix.Scale(2, 3, -1);
    MbPlacement3D placement(matrix);
    EXPECT_TRUE(placement.IsLeft());
    EXPECT_FALSE(placement.IsNormal());
    EXPECT_DOUBLE_EQ(placement.GetVectorFrom(MbVector3D::yAxis).Length(), 3);

    // Normalizing takes the lengths away but must keep the mirroring that the factor -1 brought
    // in.
    placement.Normalize();
    EXPECT_TRUE(placement.IsNormal());
    EXPECT_TRUE(placement.IsLeft());
}

TEST(Placement3D, ExpressesOneFrameInAnother)
{
    // The X axis of the wall runs along the global y axis. The door stands 500 further in y and
    // 100 higher, which is (500, 0, 100) as seen from the wall.
    const MbPlacement3D wall(MbCartPoint3D(1000, 2000, 0), MbVector3D::zAxis, MbVector3D::yAxis);
    const MbPlacement3D door(MbCartPoint3D(1000, 2500, 100), MbVector3D::zAxis, MbVector3D::yAxis);
    const MbPlacement3D doorInWall(door.GetMatrixToPlace(wall));
    EXPECT_EQ(doorInWall.GetOrigin(), MbCartPoint3D(500, 0, 100));
    EXPECT_EQ(doorInWall * wall, door);
    EXPECT_TRUE(wall.GetMatrixToPlace(wall).IsSingle());
}

TEST(Placement3D, AnswersAsAPlane)
{
    MbPlacement3D slope; // rises to the left of the x axis by 45 degrees
    slope.Rotate(MbAxis3D::xAxis, pi / 4);
    EXPECT_NEAR(slope.Angle(MbPlacement3D::global), pi / 4, 1e-12);
    EXPECT_NEAR(slope.GetNormalAngle(MbVector3D::zAxis), pi / 4, 1e-12);
    EXPECT_EQ(slope.PointRelative({0, 100, 100}), 0);
    EXPECT_EQ(slope.PointRelative({0, 100, 101}), 1);
    EXPECT_EQ(slope.PointRelative({0, 100, 99}), -1);
    EXPECT_EQ(slope.LineIntersectionPoint({0, 0, 300}, {0, 1, 0}), MbCartPoint3D(0, 300, 300));
    // The direction (1, 2, 2) runs parallel to the plane z = y. There is no single point to
    // return, even when the line lies in the plane as in the next check.
    EXPECT_FALSE(slope.LineIntersectionPoint({0, 0, 300}, {1, 2, 2}));
    EXPECT_FALSE(slope.LineIntersectionPoint({0, 0, 0}, {1, 2, 2}));

    MbPlacement3D opposite(MbCartPoint3D(0, 4000, 0));
    // This plane falls from y = 4000 as z = 4000 - y, while the slope rises as z = y, so they meet
    // at y = z = 2000.
    opposite.Rotate({MbCartPoint3D(0, 4000, 0), MbVector3D::xAxis}, -pi / 4);
    EXPECT_FALSE(slope.Complanar(opposite));
    const auto ridge = slope.PlanesIntersection(opposite);
    ASSERT_TRUE(ridge);
    EXPECT_TRUE(ridge->direction.Colinear(MbVector3D::xAxis));
    EXPECT_NEAR(ridge->origin.y, 2000, 1e-9);
    EXPECT_NEAR(ridge->origin.z, 2000, 1e-9);
    EXPECT_FALSE(slope.PlanesIntersection(slope));

    MbPlacement3D same = slope;
    // A shift within the plane and an inversion change the frame but not the plane it stands for.
    same.Move(slope.GetAxisX() * 5 + slope.GetAxisY() * 1e5);
    same.Invert();
    EXPECT_TRUE(slope.Complanar(same));
}

TEST(Extents, GrowOnlyByWhatHoldsSomething)
{
    MbCube cube;
    EXPECT_TRUE(cube.IsEmpty());
    EXPECT_EQ(cube.GetLengthX(), 0);
    cube |= MbCube(MbCartPoint3D(1, 1, 5), MbCartPoint3D(2, 2, 3)); // inverted: holds nothing
    EXPECT_TRUE(cube.IsEmpty());
    cube |= MbCartPoint3D(100, -200, 0);
    cube |= MbCartPoint3D(500, 200, 80);
    cube |= MbCube();
    EXPECT_EQ(cube.GetFaceCentre(4), MbCartPoint3D(300, 0, 0));
    MbMatrix3D turn;
    turn.Rotate(MbAxis3D::zAxis, pi / 2);
    // A quarter turn takes (x, y) to (-y, x), so y from -200 to 200 becomes the range in x, and x
    // from 100 to 500 the range in y.
    cube.Transform(turn);
    EXPECT_EQ(cube.pmin, MbCartPoint3D(-200, 100, 0));
    EXPECT_EQ(cube.pmax, MbCartPoint3D(200, 500, 80));

    MbRect rect;
    rect.Transform(MbMatrix());
    EXPECT_TRUE(rect.IsEmpty());
    rect |= MbRect(0, 0, 10, 20);
    EXPECT_EQ(rect.GetVertex(2), MbCartPoint(10, 20));

    EXPECT_TRUE(MbRect1D(0, 3000).Intersection({3000, 6000}).IsDegenert());
    EXPECT_DOUBLE_EQ(MbRect1D(0, 3000).Intersection({2900, 6000}).GetScale(), 100);
    MbRect1D range;
    // Unlike the inverted cube above, a pair in falling order still counts here: its smaller end
    // becomes the minimum.
    range.Include({5, -5});
    EXPECT_DOUBLE_EQ(range.min, -5);
}
