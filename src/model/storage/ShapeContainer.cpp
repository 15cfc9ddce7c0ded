/*
 * Keeps pointers by id, with the type and carrier indices updated alongside, and never deletes an
 * object.
 */
#include "model/storage/ShapeContainer.h"

#include "base/Exceptions.h"
#include "model/core/ModelObject.h"

namespace aec::drawing {

void CShapesPtrContainer::add(const IModelObject* object)
{
    // The map refuses a duplicate before the indices are touched, so they stay in step when this
    // throws.
    if (!m_objects.emplace(object->getId(), object).second)
        AEC_THROW(InvalidArgException, L"Shape already exists");
    m_types.add(object);
    m_carriers.add(*object);
}

void CShapesPtrContainer::remove(const CItemIdSet& ids)
{
    for (const std::uint32_t id : ids) {
        const auto it = m_objects.find(id);
        if (it == m_objects.end())
            AEC_THROW(InvalidArgException, L"Shape to be removed is absent");
        // The indices are given the object itself, so it must still be alive when it is removed.
        m_types.remove(it->second);
        m_carriers.remove(*it->second);
        m_objects.erase(it);
    }
}

const IModelObject* CShapesPtrContainer::get(std::uint32_t id) const
{
    const auto it = m_objects.find(id);
    return it == m_objects.end() ? nullptr : it->second;
}

} // namespace aec::drawing
