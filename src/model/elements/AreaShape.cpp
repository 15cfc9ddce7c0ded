/*
 * Derives the height range of a slab-like shape, tests its outline for faults and keeps the id of
 * its host in step with the other ids. The outline comes from the global baseline, so it follows
 * the placement.
 */
#include "model/elements/AreaShape.h"

#include "aecmath/Precise.h"
#include "kernel/Contour.h"

namespace aec::drawing {

MbRect1D CAreaShape::getZRange() const
{
    const double top = getPlacementZ() + getElevationOffset();
    // The body hangs down from its top: an offset of -100 and a thickness of 200 give -300 to
    // -100.
    return {top - getAreaShapeValue(), top, true};
}

SPtr<const MbContour> CAreaShape::getOutlineForExtents() const
{
    return getContour();
}

bool CAreaShape::isContourSelfIntersecting() const
{
    const SPtr<const MbContour> contour = getContour();
    return contour && contour->IsSelfIntersect(aecmath::MetricPrecise::epsilon());
}

bool CAreaShape::isDegenerate() const
{
    const SPtr<const MbContour> outline = getGlobalBaseline().asContour();
    if (!outline || outline->GetSegmentsCount() == 0)
        return true;
    for (std::size_t i = 0; i < outline->GetSegmentsCount(); ++i)
        if (outline->GetSegment(i)->IsDegenerate())
            return true;
    return CBaselineBasedShape::isDegenerate();
}

CItemIdSet CAreaShape::getCarrierIds() const
{
    // A host takes precedence over the owned objects, which count only for an opening without one.
    if (m_hostId != ReservedItemId::ItemNoName)
        return {m_hostId};
    return castTo(ShapeTypes::Opening.code) ? getOwnedIds() : CItemIdSet();
}

void CAreaShape::remapIds(const IdMap& ids)
{
    CBaselineBasedShape::remapIds(ids);
    m_hostId = ids(m_hostId);
}

bool CAreaShape::isEqualIds(const IModelObject& other) const
{
    const auto* shape = shapeCast<CAreaShape>(&other);
    return shape && m_hostId == shape->m_hostId && CBaselineBasedShape::isEqualIds(other);
}

} // namespace aec::drawing
