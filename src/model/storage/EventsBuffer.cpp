/*
 * Collects ids by kind of change and passes them to the target in two rounds, before and after the
 * change. fireBefore leaves the sets as they are, so that fireAfter can report the same ids and
 * then empty the buffer for the next batch. A kind without ids causes no call.
 */
#include "model/storage/EventsBuffer.h"

#include "model/storage/ShapeEvents.h"

namespace aec::drawing {

void CEventsBuffer::recordRemoved(std::uint32_t id)
{
    m_removed.insert(id);
    for (CItemIdSet* ids : {&m_created, &m_modified, &m_toPhantom, &m_fromPhantom})
        ids->erase(id);
}

void CEventsBuffer::recordReplaced(std::uint32_t id)
{
    // After a removal and a replacement of 7, the id is in m_modified and in neither m_removed nor
    // m_created.
    m_removed.erase(id);
    m_created.erase(id);
    m_modified.insert(id);
}

// Ids removed earlier are left out here, and recordRemoved takes out those recorded earlier, so
// either order of the two calls gives the same result.
void CEventsBuffer::recordPhantomState(const CItemIdSet& ids, bool isPhantom)
{
    (isPhantom ? m_toPhantom : m_fromPhantom) |= ids - m_removed;
}

void CEventsBuffer::fireBefore() const
{
    if (!m_removed.empty())
        m_target.onBeforeShapesRemoved(m_removed);
    if (!m_modified.empty())
        m_target.onBeforeShapesModified(m_modified);
    if (!m_created.empty())
        m_target.onBeforeShapesAdded(m_created);
    if (!m_moved.empty())
        m_target.onBeforeShapesMoved(m_moved);
    if (!m_toPhantom.empty())
        m_target.onBeforePhantomStateChanged(m_toPhantom, true);
    if (!m_fromPhantom.empty())
        m_target.onBeforePhantomStateChanged(m_fromPhantom, false);
}

void CEventsBuffer::fireAfter()
{
    // Creations come first in this round, but removals in fireBefore, so a listener can't count on
    // one order for both.
    if (!m_created.empty())
        m_target.onShapesAdded(m_created);
    if (!m_removed.empty())
        m_target.onShapesRemoved(m_removed);
    if (!m_modified.empty())
        m_target.onShapesModified(m_modified);
    if (!m_moved.empty())
        m_target.onShapesMoved(m_moved);
    if (!m_toPhantom.empty())
        m_target.onPhantomStateChanged(m_toPhantom, true);
    if (!m_fromPhantom.empty())
        m_target.onPhantomStateChanged(m_fromPhantom, false);
    // Comes last because the target is handed the sets themselves.
    clear();
}

void CEventsBuffer::clear()
{
    for (CItemIdSet* ids : {&m_modified, &m_removed, &m_created, &m_toPhantom, &m_fromPhantom})
        ids->clear();
    m_moved.clear();
}

} // namespace aec::drawing
