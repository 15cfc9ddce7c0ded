/*
 * Replays collected changes into the parent transaction on flush: removals, additions and
 * modifications first, then the validity and phantom flags kept here, which may concern objects
 * the parent has just received. check() tests the collected ids against the parent beforehand.
 */
#include "model/storage/TransactionStorageSynchronizer.h"

#include "base/Assertion.h"
#include "model/core/ModelObject.h"
#include "model/storage/ITransaction.h"

namespace aec {

CTransactionStorageSynchronizer::CTransactionStorageSynchronizer(IShapeEvents& events, ITransaction& parent)
    : CChangesCollector(events, parent), m_parent(parent)
{}

void CTransactionStorageSynchronizer::setPhantomState(const CItemIdSet& ids, bool isPhantom)
{
    // An id is in at most one of the two sets, and the latest call decides: phantom and then not
    // phantom leaves it in m_notPhantom.
    if (ids.empty())
        return;
    (isPhantom ? m_phantom : m_notPhantom) |= ids;
    (isPhantom ? m_notPhantom : m_phantom) -= ids;
    m_events.recordPhantomState(ids, isPhantom);
}

void CTransactionStorageSynchronizer::setValidState(const CItemIdSet& ids, bool isValid)
{
    for (const std::uint32_t id : ids)
        m_validity[id] = isValid;
}

void CTransactionStorageSynchronizer::check() const
{
    // An id the parent still has may be created here if it is removed here too, since flush()
    // removes first.
    for (const auto& created : m_created)
        AEC_ASSERT(!m_parent.get(created.first) || m_removed.has(created.first));
    for (const std::uint32_t id : m_parent.getRemovedIds().intersection(m_phantom | m_notPhantom))
        AEC_ASSERT(m_created.contains(id));
}

void CTransactionStorageSynchronizer::flush()
{
    // First, since a new object may take the place of a removed one.
    for (const std::uint32_t id : m_removed)
        m_parent.remove(id);
    // The objects are handed over by move, so m_created can't be relied on afterwards.
    for (auto& [id, object] : m_created)
        m_parent.add(std::move(object));
    for (const auto& [id, object] : m_modified)
        m_parent.modify(id, *object);

    for (const auto& [id, isValid] : m_validity)
        m_parent.setValid(id, isValid);
    if (!m_phantom.empty())
        m_parent.setPhantom(m_phantom, true);
    if (!m_notPhantom.empty())
        m_parent.setPhantom(m_notPhantom, false);
}

} // namespace aec
