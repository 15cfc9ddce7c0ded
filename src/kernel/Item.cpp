/*
 * Builds moving and turning on Transform, and the extents on AddYourGabaritTo, which starts from a
 * fresh cube.
 */
#include "kernel/Item.h"

void MbItem::Move(const MbVector3D& v)
{
    MbMatrix3D matrix;
    matrix.Move(v);
    Transform(matrix);
}

void MbItem::Rotate(const MbAxis3D& axis, double angle)
{
    MbMatrix3D matrix;
    matrix.Rotate(axis, angle);
    Transform(matrix);
}

MbCube MbItem::GetGabarit() const
{
    MbCube cube;
    AddYourGabaritTo(cube);
    return cube;
}
