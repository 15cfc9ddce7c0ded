#pragma once

#include "kernel/Cube.h"
#include "kernel/RefItem.h"

// Base of all that stands in space: curves, surfaces and bodies. Items are shared: whoever wants to change one that
// others may hold changes a duplicate.
class MbSpaceItem : public MbRefItem
{
public:
    // An independent deep copy with the same names.
    SPtr<MbSpaceItem> Duplicate() const { return Clone(); }

    // Any affine map.
    virtual void Transform(const MbMatrix3D& matrix) = 0;
    void Move(const MbVector3D& v);
    void Rotate(const MbAxis3D& axis, double angle);

    // Grows the box by the exact extents of the item, as it stands or seen through a matrix. An unbounded item, and a
    // body without faces, add nothing.
    virtual void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const = 0;
    void AddYourGabaritTo(MbCube& cube) const { AddYourGabaritMtr(cube, MbMatrix3D::identity); }
    MbCube GetGabarit() const;

protected:
    virtual MbSpaceItem* Clone() const = 0;
};
