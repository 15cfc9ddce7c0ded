#pragma once

#include "kernel/Color.h"
#include "kernel/Cube.h"
#include "kernel/RefItem.h"

#include <optional>

// Base of the bodies that a model holds: solids and meshes. Items are shared: whoever wants to change one that others
// may hold changes a duplicate.
class MbItem : public MbRefItem
{
public:
    SPtr<MbItem> Duplicate() const { return Clone(); } // an independent deep copy

    // Any affine map; a mirrored body is turned so that its faces go on looking outwards.
    virtual void Transform(const MbMatrix3D& matrix) = 0;
    void Move(const MbVector3D& v);
    void Rotate(const MbAxis3D& axis, double angle);

    // Grows the box by the extents of the item, as it stands or seen through a matrix. An item without faces adds
    // nothing.
    virtual void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const = 0;
    void AddYourGabaritTo(MbCube& cube) const { AddYourGabaritMtr(cube, MbMatrix3D::identity); }
    MbCube GetGabarit() const;

    const std::optional<MbColor>& GetColor() const { return m_color; }
    void SetColor(const std::optional<MbColor>& color) { m_color = color; }

protected:
    virtual MbItem* Clone() const = 0;

private:
    std::optional<MbColor> m_color;
};
