/*
 * Passes the changes gathered by the base class on to an IShapeStorage. check asks the storage
 * whether it could take the created objects once the removed ones are gone, and changes nothing;
 * flush then removes, adds and replaces, in this order.
 */
#include "model/storage/ShapeStorageSynchronizer.h"

#include "base/Assertion.h"
#include "model/core/ModelObject.h"
#include "model/storage/ShapeStorage.h"

namespace aec {

void CShapeStorageSynchronizer::setPhantomState(const CItemIdSet&, bool isPhantom)
{
    if (isPhantom)
        AEC_FAIL("Shapes should not be in phantom state at shape storage");
}

void CShapeStorageSynchronizer::setValidState(const CItemIdSet&, bool isValid)
{
    if (!isValid)
        AEC_FAIL("Shapes should not be in invalid state at shape storage");
}

void CShapeStorageSynchronizer::check() const
{
    checkWithout(m_removed);
}

void CShapeStorageSynchronizer::checkWithout(const CItemIdSet& ids) const
{
    m_storage.check(m_created, ids);
}

void CShapeStorageSynchronizer::flush()
{
    // First, since a new object may take the place of a removed one.
    for (const std::uint32_t id : m_removed)
        m_storage.remove(id);
    // The objects move into the storage, so m_created is left with its ids and null pointers.
    for (auto& [id, object] : m_created)
        m_storage.add(std::move(object));
    for (const auto& [id, object] : m_modified)
        m_storage.replace(id, object.get());
}

} // namespace aec
