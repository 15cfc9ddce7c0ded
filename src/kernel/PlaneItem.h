#pragma once

#include "kernel/Rect.h"
#include "kernel/RefItem.h"
#include "kernel/Types.h"

// Base of curves and regions in the plane. Items are shared: whoever wants to change one that others may hold changes a
// duplicate.
class MbPlaneItem : public MbRefItem
{
public:
    virtual MbePlaneType IsA() const = 0;

    // An independent deep copy with the same names.
    SPtr<MbPlaneItem> Duplicate() const { return Clone(); }

    // Any affine map: circles become ellipses where it is not equal in all directions.
    virtual void Transform(const MbMatrix& matrix) = 0;
    void Move(const MbVector& v);
    void Rotate(const MbCartPoint& centre, const MbDirection& turn); // by the angle of the direction

    // The same kind and the same geometry, running the same way, in the same order of segments.
    virtual bool IsSame(const MbPlaneItem& other, double accuracy = Math::LengthEps) const = 0;

    // Grows the rectangle by the exact extents of the item, as it stands or seen through a matrix.
    virtual void AddYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const = 0;
    void AddYourGabaritTo(MbRect& rect) const { AddYourGabaritMtr(rect, MbMatrix()); }
    MbRect GetGabarit() const;

protected:
    virtual MbPlaneItem* Clone() const = 0;
};
