#pragma once

#include "kernel/Cube.h"
#include "kernel/RefItem.h"
#include "kernel/Types.h"

// Base of curves and surfaces in space. Items are shared: whoever wants to change one that others may hold changes a
// duplicate.
class MbSpaceItem : public MbRefItem
{
public:
    virtual MbeSpaceType IsA() const = 0;

    // An independent deep copy with the same names.
    SPtr<MbSpaceItem> Duplicate() const { return Clone(); }

    virtual void Transform(const MbMatrix3D& matrix) = 0;
    void Move(const MbVector3D& v);
    void Rotate(const MbAxis3D& axis, double angle);

    // The same kind and the same geometry, running the same way.
    virtual bool IsSame(const MbSpaceItem& other, double accuracy = Math::LengthEps) const = 0;

    // Grows the box by the exact extents of the item, as it stands or seen through a matrix. An unbounded item adds
    // nothing.
    virtual void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const = 0;
    void AddYourGabaritTo(MbCube& cube) const { AddYourGabaritMtr(cube, MbMatrix3D::identity); }
    MbCube GetGabarit() const;

protected:
    virtual MbSpaceItem* Clone() const = 0;
};
