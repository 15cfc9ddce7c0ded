/*
 * Compares each replayed change with the provider, which holds the state to return to: an object
 * that it has reverts or reappears, one that it lacks disappears.
 */
#include "model/storage/RevertTransactionSynchronizer.h"

#include "model/core/ModelObject.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

// An id that the provider knows was taken over by the new object, so undoing puts the stored one
// back in its place.
void CRevertTransactionSynchronizer::add(std::unique_ptr<IModelObject> object)
{
    const std::uint32_t id = object->getId();
    if (m_provider.get(id))
        m_events.recordReplaced(id);
    else
        m_events.recordRemoved(id);
}

void CRevertTransactionSynchronizer::modify(std::uint32_t id, const IModelObject&)
{
    if (!m_provider.get(id))
        return m_events.recordRemoved(id);
    m_events.recordModified(id);
    // Moves aren't entered here, only changes of content.
    m_modified.insert(id);
}

void CRevertTransactionSynchronizer::remove(std::uint32_t id)
{
    if (m_provider.get(id))
        m_events.recordCreated(id);
}

void CRevertTransactionSynchronizer::transform(std::uint32_t id, const IModelObject&, const MbMatrix3D& move)
{
    if (m_provider.get(id))
        m_events.recordMoved(id, move.Div());
    else
        m_events.recordRemoved(id);
}

void CRevertTransactionSynchronizer::setPhantomState(const CItemIdSet& ids, bool isPhantom)
{
    if (isPhantom)
        m_events.recordPhantomState(ids, false);
}

} // namespace aec
