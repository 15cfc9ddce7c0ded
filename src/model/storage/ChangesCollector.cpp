/*
 * Gathers a batch of changes as whole objects by id, and records the events that go with them in
 * m_events. Modified content is cloned, so the caller keeps its own object, while added objects
 * are taken over. An id that was both removed and created counts as replaced, which the id getters
 * report as modified.
 */
#include "model/storage/ChangesCollector.h"

#include "base/Assertion.h"
#include "model/core/ModelObject.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {
CItemIdSet idsOf(const std::map<std::uint32_t, std::unique_ptr<IModelObject>>& objects)
{
    CItemIdSet ids;
    for (const auto& object : objects)
        ids.insert(object.first);
    return ids;
}
} // namespace

CChangesCollector::CChangesCollector(IShapeEvents& events, const IObjectProvider& provider)
    : m_provider(provider), m_events(events)
{}

CChangesCollector::~CChangesCollector() = default;

void CChangesCollector::add(std::unique_ptr<IModelObject> object)
{
    const std::uint32_t id = object->getId();
    m_created.emplace_hint(m_created.end(), id, std::move(object));
    // This needs the removal to come first: remove(7) and then an add of 7 is recorded as a
    // replacement, not as a creation.
    if (m_removed.has(id))
        m_events.recordReplaced(id);
    else
        m_events.recordCreated(id);
}

// False when the object is new in this batch, which is then no modification.
bool CChangesCollector::collect(std::uint32_t id, const IModelObject& content)
{
    // The creation or replacement is recorded already, so new content needs no event of its own.
    if (const auto it = m_created.find(id); it != m_created.end()) {
        it->second = content.clone();
        return false;
    }
    const IModelObject* pOriginalShape = m_provider.get(id);
    AEC_ASSERT(pOriginalShape);
    AEC_ASSERT(pOriginalShape->getTypeCode() == content.getTypeCode());
    std::unique_ptr<IModelObject> changed = content.clone();
    changed->setIdentity(id, pOriginalShape->getOrdinalId(), pOriginalShape->getGuid()); // whatever the content brings
    // Later content for the same id takes the place of earlier content; the two aren't merged.
    m_modified.insert_or_assign(m_modified.end(), id, std::move(changed));
    return true;
}

void CChangesCollector::modify(std::uint32_t id, const IModelObject& content)
{
    if (collect(id, content))
        m_events.recordModified(id);
}

void CChangesCollector::transform(std::uint32_t id, const IModelObject& content, const MbMatrix3D& move)
{
    // False comes for an object created in this batch, for which a move isn't a valid call.
    if (!collect(id, content))
        AEC_FAIL("invalid call");
    m_events.recordMoved(id, move);
}

void CChangesCollector::remove(std::uint32_t id)
{
    if (!m_provider.get(id))
        return;
    m_removed.insert(id);
    m_events.recordRemoved(id);
}

CItemIdSet CChangesCollector::getCreatedIds() const
{
    return idsOf(m_created) -= m_removed;
}

CItemIdSet CChangesCollector::getModifiedIds() const
{
    return idsOf(m_modified) |= replacedIds();
}

CItemIdSet CChangesCollector::getRemovedIds() const
{
    return m_removed - replacedIds();
}

// With 5 and 7 created and 7 and 9 removed this gives 7: getCreatedIds then has 5, getRemovedIds
// has 9, and 7 goes to getModifiedIds.
CItemIdSet CChangesCollector::replacedIds() const
{
    CItemIdSet ids;
    for (const std::uint32_t id : m_removed) {
        if (m_created.contains(id))
            ids.insert(id);
    }
    return ids;
}

} // namespace aec
