/*
 * Turns shifts and rotations into a matrix for the item's own Transform, and grows a new box by
 * the item.
 */
#include "kernel/SpaceItem.h"

void MbSpaceItem::Move(const MbVector3D& v)
{
    MbMatrix3D matrix;
    matrix.Move(v);
    Transform(matrix);
}

void MbSpaceItem::Rotate(const MbAxis3D& axis, double angle)
{
    MbMatrix3D matrix;
    matrix.Rotate(axis, angle);
    Transform(matrix);
}

MbCube MbSpaceItem::GetGabarit() const
{
    MbCube cube;
    AddYourGabaritTo(cube);
    return cube;
}
