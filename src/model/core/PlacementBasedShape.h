#pragma once

#include "kernel/Placement3D.h"
#include "model/core/ModelObject.h"

namespace aec {

// An object with a frame of its own, given in mm in the coordinates of the model.
class CPlacementBasedShape : public CModelObject
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::PlacementBasedShape;

    const MbPlacement3D& getPlacement() const { return m_placement; }
    double getPlacementZ() const { return m_placement.GetOrigin().z; }
    void setPlacementZ(double z);
    void resetPlacementKeepingZ(); // straight and above the origin of the model

    // From the shape's coordinates into those of the model.
    virtual MbMatrix3D getMatrix() const { return m_placement.GetMatrixFrom(); }

    // Classes override it to follow a move.
    virtual void setPlacement(const MbPlacement3D& placement) { m_placement = placement; }

    bool isEqualData(const IModelObject& other) const override;
    bool isEqualIds(const IModelObject& other) const override;
    void copyDataTo(CPlacementBasedShape& target) const;

protected:
    using CModelObject::CModelObject;

private:
    MbPlacement3D m_placement;
};

} // namespace aec
