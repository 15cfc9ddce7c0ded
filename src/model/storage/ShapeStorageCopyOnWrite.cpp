/*
 * Answers every query from a base provider, except that content, phantom flag and validity of an
 * id in m_copies come from the copy. getForModify fills that map and nothing takes entries out, so
 * a copied id keeps its answer even after the base changes or loses the object. The id sets are
 * handed on from the base as they are, so a caller that needs the kept objects in them has to
 * merge in getCopiedIds, as CTransaction::getCarriedIds does.
 */
#include "model/storage/ShapeStorageCopyOnWrite.h"

#include "base/Assertion.h"
#include "model/core/ItemIdSet.h"
#include "model/core/ModelObject.h"

namespace aec {

CShapeStorageCopyOnWrite::CShapeStorageCopyOnWrite(const IObjectProvider& base) : m_pObjectProvider(&base) {}
CShapeStorageCopyOnWrite::~CShapeStorageCopyOnWrite() = default;

const IModelObject* CShapeStorageCopyOnWrite::get(std::uint32_t id) const
{
    const auto it = m_copies.find(id);
    return it == m_copies.end() ? m_pObjectProvider->get(id) : it->second.object.get();
}

const CItemIdSet& CShapeStorageCopyOnWrite::getIdsByType(std::uint64_t typeCode) const
{
    return m_pObjectProvider->getIdsByType(typeCode);
}

std::vector<std::uint64_t> CShapeStorageCopyOnWrite::getTypeCodes() const
{
    return m_pObjectProvider->getTypeCodes();
}

CItemIdSet CShapeStorageCopyOnWrite::getAllIds() const
{
    return m_pObjectProvider->getAllIds();
}

CItemIdSet CShapeStorageCopyOnWrite::getCarriedIds(const CItemIdSet& carrierIds) const
{
    return m_pObjectProvider->getCarriedIds(carrierIds);
}

CItemIdSet CShapeStorageCopyOnWrite::getNonPhantomIds() const
{
    return m_pObjectProvider->getNonPhantomIds();
}

IModelObject* CShapeStorageCopyOnWrite::getForModify(std::uint32_t id)
{
    const IModelObject* pShape = m_pObjectProvider->get(id);
    AEC_ASSERT(pShape);
    auto it = m_copies.find(id);
    if (it == m_copies.end()) {
        // Content and both flags are taken in one go, so they belong to the same moment. A later
        // call for this id finds the entry and doesn't refresh it.
        Copy copy{pShape->clone(), m_pObjectProvider->isPhantom(id), m_pObjectProvider->isValid(id)};
        it = m_copies.emplace(id, std::move(copy)).first;
    }
    // The map holds the object by pointer, so this address stays good when later copies make the
    // map grow.
    return it->second.object.get();
}

void CShapeStorageCopyOnWrite::getForModify(const CItemIdSet& ids)
{
    for (const std::uint32_t id : ids)
        getForModify(id);
}

CItemIdSet CShapeStorageCopyOnWrite::getCopiedIds() const
{
    std::vector<std::uint32_t> ids;
    for (const auto& copy : m_copies)
        ids.push_back(copy.first);
    return {ids.begin(), ids.end()};
}

bool CShapeStorageCopyOnWrite::isOnlyCopy(std::uint32_t id) const
{
    // If 7 was copied and then removed from the base, this is true for 7; for an id never copied
    // it is false.
    return m_copies.contains(id) && !m_pObjectProvider->get(id);
}

bool CShapeStorageCopyOnWrite::hasPhantoms() const
{
    return m_pObjectProvider->hasPhantoms() ||
           std::any_of(m_copies.begin(), m_copies.end(), [](const auto& copy) { return copy.second.isPhantom; });
}

bool CShapeStorageCopyOnWrite::isPhantom(std::uint32_t id) const
{
    const auto it = m_copies.find(id);
    return it == m_copies.end() ? m_pObjectProvider->isPhantom(id) : it->second.isPhantom;
}

bool CShapeStorageCopyOnWrite::isValid(std::uint32_t id) const
{
    const auto it = m_copies.find(id);
    return it == m_copies.end() ? m_pObjectProvider->isValid(id) : it->second.isValid;
}

} // namespace aec
