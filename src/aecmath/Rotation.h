#pragma once

#include "kernel/Cube.h"
#include "kernel/Placement.h"
#include "kernel/Placement3D.h"
#include "kernel/Rect.h"

namespace aecmath {

// A rotation in space as three turns, in radians: about the Z axis, then about the turned X axis, then about the turned
// Z axis. When the second angle is 0 the other two add up, when it is 180 degrees they oppose each other.
struct EulerAngles
{
    double first = 0;
    double second = 0;
    double third = 0;
};

// Whether the second angle leaves the two others one axis. Placements of files are written in single precision.
inline bool isUpright(double secondAngle)
{
    return std::abs(std::sin(secondAngle)) <= Math::AngleEps;
}

// The angles of a matrix's rotation; scale and position don't matter. The second is 0..pi. The third is 0 when the
// second leaves it open.
EulerAngles getEulerAnglesByRotationMatrix(const MbMatrix3D& matrix);
MbMatrix3D getRotationMatrixByEulerAngles(double first, double second, double third);

// The matrix without its position.
MbMatrix3D getRotationMatrix(const MbMatrix3D& matrix);

// The turn of a frame about the vertical, in radians: the first Euler angle.
double getPhiAngle(const MbPlacement3D& placement);

// What a matrix does in plan, and a plan matrix in space, heights unchanged.
MbMatrix toMatrix2D(const MbMatrix3D& matrix);
MbMatrix3D toMatrix3D(const MbMatrix& matrix);

// A rectangle of the plan as a box without height.
MbCube toFlatBox(const MbRect& rect, double z = 0);

// The matrix that carries the first frame onto the second.
MbMatrix getTransitionMatrix(const MbPlacement& first, const MbPlacement& second);

// A plan point from model coordinates into those of a placement, and back.
MbCartPoint toPlacement(const MbCartPoint& point, const MbPlacement3D& placement);
MbCartPoint fromPlacement(const MbCartPoint& point, const MbPlacement3D& placement);
std::optional<MbCartPoint> fromPlacement(const std::optional<MbCartPoint>& point, const MbPlacement3D& placement);

} // namespace aecmath
