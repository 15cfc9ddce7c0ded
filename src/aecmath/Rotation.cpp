#include "aecmath/Rotation.h"

namespace aecmath {

// With row vectors the whole rotation is Rz(third) * Rx(second) * Rz(first). Its third row, the image of Z, is
// (sin b sin a, -sin b cos a, cos b), and the last components of the other two are sin b sin c and sin b cos c.
EulerAngles getEulerAnglesByRotationMatrix(const MbMatrix3D& matrix)
{
    MbMatrix3D m = matrix;
    m.Normalize();
    const double sine = std::hypot(m.axisZ.x, m.axisZ.y);
    if (sine <= Math::AngleEps)
        return {std::atan2(m.axisX.y, m.axisX.x), m.axisZ.z > 0 ? 0.0 : std::acos(-1.0), 0};
    return {std::atan2(m.axisZ.x, -m.axisZ.y), std::atan2(sine, m.axisZ.z), std::atan2(m.axisX.z, m.axisY.z)};
}

MbMatrix3D getRotationMatrixByEulerAngles(double first, double second, double third)
{
    MbMatrix3D result;
    result.Rotate(MbAxis3D::zAxis, third);
    result.Rotate(MbAxis3D::xAxis, second);
    result.Rotate(MbAxis3D::zAxis, first);
    return result;
}

MbMatrix3D getRotationMatrix(const MbMatrix3D& matrix)
{
    return {matrix.axisX, matrix.axisY, matrix.axisZ, {}};
}

double getPhiAngle(const MbPlacement3D& placement)
{
    return getEulerAnglesByRotationMatrix(placement.GetMatrixFrom()).first;
}

MbMatrix toMatrix2D(const MbMatrix3D& m)
{
    return {{m.axisX.x, m.axisX.y}, {m.axisY.x, m.axisY.y}, {m.origin.x, m.origin.y}};
}

MbMatrix3D toMatrix3D(const MbMatrix& m)
{
    return {{m.axisX.x, m.axisX.y, 0}, {m.axisY.x, m.axisY.y, 0}, MbVector3D::zAxis, {m.origin.x, m.origin.y, 0}};
}

MbCube toFlatBox(const MbRect& rect, double z)
{
    return rect.IsEmpty() ? MbCube() : MbCube({rect.left, rect.bottom, z}, {rect.right, rect.top, z});
}

MbMatrix getTransitionMatrix(const MbPlacement& first, const MbPlacement& second)
{
    return first.GetMatrixInto() * second.GetMatrixFrom();
}

MbCartPoint toPlacement(const MbCartPoint& point, const MbPlacement3D& placement)
{
    return point * toMatrix2D(placement.GetMatrixFrom()).Div();
}

MbCartPoint fromPlacement(const MbCartPoint& point, const MbPlacement3D& placement)
{
    return point * toMatrix2D(placement.GetMatrixFrom());
}

std::optional<MbCartPoint> fromPlacement(const std::optional<MbCartPoint>& point, const MbPlacement3D& placement)
{
    return point ? std::optional(fromPlacement(*point, placement)) : std::nullopt;
}

} // namespace aecmath
