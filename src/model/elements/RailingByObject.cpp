/*
 * Keeps the data of a railing that takes its line from a host. Comparison is split in two:
 * isEqualData looks at height, offset, side and segment, isEqualIds at the host and the two linked
 * objects. A new id member would have to join isEqualIds, remapIds and copyDataTo alike.
 */
#include "model/elements/RailingByObject.h"

#include "aecmath/Precise.h"

namespace aec::drawing {

CRailingByObject::CRailingByObject(const ObjectHost& host) : CMarkAspect(host)
{
    for (const eAttribute attribute : {eAttribute::RailingHeight, eAttribute::RailingOffset, eAttribute::RailingMark})
        CModelObject::resetAttributeToDefault(attribute);
}

CRailingByObject::CRailingByObject(const ObjectHost& host, double height, double offset) : CRailingByObject(host)
{
    // The delegated constructor has already set the defaults, so the given values replace them and
    // the mark keeps its own.
    CModelObject::setAttribute(eAttribute::RailingHeight, height);
    CModelObject::setAttribute(eAttribute::RailingOffset, offset);
}

bool CRailingByObject::isEqualData(const IModelObject& other) const
{
    const auto* railing = shapeCast<CRailingByObject>(&other);
    // The offset is compared through getOffset, which gives 0 on the centre line, so a stored
    // offset without effect there makes no difference in this test.
    return railing && hasSameValues(other, {eAttribute::RailingHeight}) &&
           aecmath::isEqual(getOffset(), railing->getOffset()) && m_host.side == railing->m_host.side &&
           m_host.segmentName == railing->m_host.segmentName && CMarkAspect::isEqualData(other);
}

bool CRailingByObject::isEqualIds(const IModelObject& other) const
{
    const auto* railing = shapeCast<CRailingByObject>(&other);
    return railing && m_host.hostId == railing->m_host.hostId && m_firstLinkedId == railing->m_firstLinkedId &&
           m_secondLinkedId == railing->m_secondLinkedId && CMarkAspect::isEqualIds(other);
}

void CRailingByObject::remapIds(const IdMap& ids)
{
    CMarkAspect::remapIds(ids);
    for (std::uint32_t* id : {&m_host.hostId, &m_firstLinkedId, &m_secondLinkedId})
        *id = ids(*id);
}

void CRailingByObject::copyDataTo(CRailingByObject& target) const
{
    CMarkAspect::copyDataTo(target);
    target.m_host = m_host;
    target.m_firstLinkedId = m_firstLinkedId;
    target.m_secondLinkedId = m_secondLinkedId;
}

} // namespace aec::drawing
