/*
 * Maps a carrier's id to the ids of the objects that lie on it. The first query fills the map by
 * walking the whole provider; until then add, remove and replace do nothing, as that walk reads
 * the objects as they are by then. From then on these three must hear of changes, or the answers
 * go stale.
 */
#include "model/storage/CarrierIndex.h"

#include "model/core/ModelObject.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

bool isCarriedByAny(const IModelObject* object, const CItemIdSet& carrierIds)
{
    return object && object->getCarrierIds().intersects(carrierIds);
}

void CCarrierIndex::add(const IModelObject& object)
{
    if (m_isRead)
        for (const std::uint32_t id : object.getCarrierIds())
            m_carriedIds[id].insert(object.getId());
}

void CCarrierIndex::remove(const IModelObject& object)
{
    if (m_isRead)
        for (const std::uint32_t id : object.getCarrierIds())
            m_carriedIds[id].erase(object.getId());
}

void CCarrierIndex::replace(const IModelObject& before, const IModelObject& after)
{
    // The map holds ids, not objects, so equal carriers leave nothing to update.
    if (!m_isRead || before.getCarrierIds() == after.getCarrierIds())
        return;
    remove(before);
    add(after);
}

CItemIdSet CCarrierIndex::getCarriedIds(const CItemIdSet& carrierIds, const IObjectProvider& provider) const
{
    if (!m_isRead) {
        for (const std::uint32_t id : provider.getAllIds())
            for (const std::uint32_t carrierId : provider.get(id)->getCarrierIds())
                m_carriedIds[carrierId].insert(id);
        m_isRead = true;
    }
    // An object on two of these carriers is gathered twice, but the returned set holds it once.
    std::vector<std::uint32_t> ids;
    for (const std::uint32_t carrierId : carrierIds)
        if (const auto carried = m_carriedIds.find(carrierId); carried != m_carriedIds.end())
            ids.insert(ids.end(), carried->second.begin(), carried->second.end());
    return {ids.begin(), ids.end()};
}

} // namespace aec
