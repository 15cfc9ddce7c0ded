/*
 * Owns the stored objects by id and keeps the map of ordinals, the type index and the carrier
 * index in step with them. check() examines a whole batch of new objects before any is written;
 * add, replace and remove then each write one.
 */
#include "model/storage/ShapeStorage.h"

#include "base/Assertion.h"
#include "base/Exceptions.h"
#include "model/core/ModelObject.h"
#include "model/storage/ItemIdCounter.h"

namespace aec::drawing {

CShapeStorage::CShapeStorage() = default;
CShapeStorage::~CShapeStorage() = default;

void CShapeStorage::add(std::unique_ptr<IModelObject> object)
{
    const std::uint32_t id = object->getId();
    AEC_ASSERT(!get(id));
    const common::COrdinalId ordinalId = object->getOrdinalId();
    AEC_ASSERT(ordinalId != common::COrdinalId());
    AEC_ASSERT(m_ordinalIds.count(ordinalId) == 0);

    // The hint suits an ordinal above all stored ones, which is then appended in constant time. A
    // smaller one still gets its right place.
    m_ordinalIds.emplace_hint(m_ordinalIds.end(), ordinalId, id);
    // remove() doesn't lower this, so it is an upper bound of the stored ordinals, which check()
    // relies on.
    m_largestOrdinalId = std::max(m_largestOrdinalId, ordinalId);
    m_types.add(object.get());
    m_carriers.add(*object);
    m_shapes.emplace(id, std::move(object));
    CItemIdCounter::instance().skip(id);
}

void CShapeStorage::replace(std::uint32_t id, const IModelObject* pShape)
{
    AEC_ASSERT(pShape->getId() == id);
    const auto it = m_shapes.find(id);
    AEC_ASSERT(it != m_shapes.cend());
    // Needs the old content as well as the new, so it comes before assign overwrites the old.
    m_carriers.replace(*it->second, *pShape);
    // The object stays at its address, so pointers from get() remain valid.
    it->second->assign(*pShape);
}

void CShapeStorage::remove(std::uint32_t id)
{
    const auto it = m_shapes.find(id);
    if (it == m_shapes.end())
        AEC_THROW(AecException, L"Failed to delete non existent object!");
    // Erasing from m_shapes destroys the object, so everything that still reads it comes first.
    m_ordinalIds.erase(it->second->getOrdinalId());
    m_types.remove(it->second.get());
    m_carriers.remove(*it->second);
    m_shapes.erase(it);
}

void CShapeStorage::check(const std::map<std::uint32_t, std::unique_ptr<IModelObject>>& created,
                          const CItemIdSet& removed) const
{
    std::vector<common::COrdinalId> ordinalIds;
    for (const auto& [id, object] : created) {
        // An id may be reused if its present holder is removed in the same batch.
        AEC_ASSERT(!get(id) || removed.has(id));
        ordinalIds.push_back(object->getOrdinalId());
        AEC_ASSERT(ordinalIds.back() != common::COrdinalId());
        // Nothing is stored above the largest ordinal, so the lookup is spared there. With a
        // largest of 40, ordinal 41 passes at once, while 12 must be free or belong to an object
        // being removed.
        if (ordinalIds.back() <= m_largestOrdinalId) {
            const auto stored = m_ordinalIds.find(ordinalIds.back());
            AEC_ASSERT(stored == m_ordinalIds.end() || removed.has(stored->second));
        }
    }
    // Sorting brings equal ordinals within the batch together: 5, 9, 5 becomes 5, 5, 9, and the
    // neighbours give the duplicate away.
    std::sort(ordinalIds.begin(), ordinalIds.end());
    AEC_ASSERT(std::adjacent_find(ordinalIds.begin(), ordinalIds.end()) == ordinalIds.end());
}

const IModelObject* CShapeStorage::get(std::uint32_t id) const
{
    const auto it = m_shapes.find(id);
    return it == m_shapes.end() ? nullptr : it->second.get();
}

} // namespace aec::drawing
