#include "model/core/PlacementBasedShape.h"

namespace aec {

void CPlacementBasedShape::setPlacementZ(double z)
{
    MbPlacement3D placement = m_placement;
    placement.SetOrigin({placement.GetOrigin().x, placement.GetOrigin().y, z});
    setPlacement(placement);
}

void CPlacementBasedShape::resetPlacementKeepingZ()
{
    m_placement = MbPlacement3D(MbCartPoint3D(0, 0, getPlacementZ()));
}

bool CPlacementBasedShape::isEqualData(const IModelObject& other) const
{
    const auto* shape = shapeCast<CPlacementBasedShape>(&other);
    return shape && m_placement == shape->m_placement && CModelObject::isEqualData(other);
}

bool CPlacementBasedShape::isEqualIds(const IModelObject& other) const
{
    return shapeCast<CPlacementBasedShape>(&other) && CModelObject::isEqualIds(other);
}

void CPlacementBasedShape::copyDataTo(CPlacementBasedShape& target) const
{
    CModelObject::copyDataTo(target);
    target.m_placement = m_placement;
}

} // namespace aec
