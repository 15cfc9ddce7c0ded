/*
 * Keeps the place of a segment, which is a routed position, a dummy position or neither. The two
 * setters clear each other's field, so both are never set at once, and the getters rely on the
 * caller having asked first which one there is. Comparison is split in two: isEqualData looks at
 * the dummy position and the reversal, isEqualIds at the ids of the routed position.
 */
#include "model/mep/FlowSegment.h"

#include "aecmath/Precise.h"

namespace aec {

void CFlowSegment::setRoutedPosition(std::uint32_t routeId, std::uint32_t startItemId, std::uint32_t endItemId)
{
    m_oRoutedPosition.reset();
    // Without a route both positions end up empty, whatever the item ids are. The braces follow
    // the order of the fields in RoutedPosition, end before start, not that of the parameters.
    if (routeId != ReservedItemId::ItemNoName)
        m_oRoutedPosition = {endItemId, startItemId, routeId};
    m_oDummyPosition.reset();
}

void CFlowSegment::setDummyPosition(const MbCartPoint3D& point)
{
    m_oDummyPosition = point;
    m_oRoutedPosition.reset();
}

std::uint32_t CFlowSegment::getRouteId() const
{
    AEC_ASSERT(m_oRoutedPosition != std::nullopt);
    return m_oRoutedPosition->routeId;
}

std::uint32_t CFlowSegment::getStartItemId() const
{
    AEC_ASSERT(m_oRoutedPosition != std::nullopt);
    return m_oRoutedPosition->startItemId;
}

std::uint32_t CFlowSegment::getEndItemId() const
{
    AEC_ASSERT(m_oRoutedPosition != std::nullopt);
    return m_oRoutedPosition->endItemId;
}

MbCartPoint3D CFlowSegment::getDummyPosition() const
{
    AEC_ASSERT(m_oDummyPosition != std::nullopt);
    return *m_oDummyPosition;
}

bool CFlowSegment::hasStartItem() const
{
    return isRouted() && m_oRoutedPosition->startItemId != ReservedItemId::ItemNoName;
}

bool CFlowSegment::hasEndItem() const
{
    return isRouted() && m_oRoutedPosition->endItemId != ReservedItemId::ItemNoName;
}

CItemIdSet CFlowSegment::getRelatedIds() const
{
    if (!isRouted())
        return {};
    CItemIdSet ids{m_oRoutedPosition->routeId, m_oRoutedPosition->startItemId, m_oRoutedPosition->endItemId};
    // An open end put ItemNoName into the set. Route 7 with no start item and end item 9 leaves 7
    // and 9.
    ids.erase(ReservedItemId::ItemNoName);
    return ids;
}

bool CFlowSegment::isEqualData(const IModelObject& other) const
{
    const auto* segment = shapeCast<CFlowSegment>(&other);
    return segment && aecmath::isEqual(m_oDummyPosition, segment->m_oDummyPosition) &&
           m_isReversed == segment->m_isReversed && CModelObject::isEqualData(other);
}

bool CFlowSegment::isEqualIds(const IModelObject& other) const
{
    const auto* segment = shapeCast<CFlowSegment>(&other);
    return segment && m_oRoutedPosition == segment->m_oRoutedPosition && CModelObject::isEqualIds(other);
}

void CFlowSegment::remapIds(const IdMap& ids)
{
    CModelObject::remapIds(ids);
    // An open end is looked up too, so the map has to give ItemNoName back for ItemNoName, or
    // hasStartItem and hasEndItem would turn true.
    if (m_oRoutedPosition)
        for (std::uint32_t* id :
             {&m_oRoutedPosition->routeId, &m_oRoutedPosition->startItemId, &m_oRoutedPosition->endItemId})
            *id = ids(*id);
}

void CFlowSegment::copyDataTo(CFlowSegment& target) const
{
    CModelObject::copyDataTo(target);
    target.m_oRoutedPosition = m_oRoutedPosition;
    target.m_oDummyPosition = m_oDummyPosition;
    target.m_isReversed = m_isReversed;
}

double CAirDuct::getRotation() const
{
    return getAttribute(eAttribute::AirDuctRotation).asDouble();
}

bool CAirDuct::isEqualData(const IModelObject& other) const
{
    const auto* duct = shapeCast<CAirDuct>(&other);
    // The rotation is compared here with the tolerance for angles, ahead of what the base classes
    // compare.
    return duct && aecmath::AnglePrecise::equal(getRotation(), duct->getRotation()) && CShapeClass::isEqualData(other);
}

} // namespace aec
