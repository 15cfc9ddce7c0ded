/*
 * Keeps the outcomes of a file's entities consistent: recording an import clears earlier skips of
 * the entity, and a skip of an imported entity is ignored. Skips and imports may therefore arrive
 * in either order. An entity can stand in both skip sets at once.
 */
#include "convert/import/IfcImportResult.h"

#include "base/Assertion.h"
#include "model/core/ObjectIdentity.h"

namespace aec {

void CIfcImportResult::add(int ifcId, std::uint32_t objectId)
{
    // Merging comes through here too, so two importers must not both import the same entity.
    AEC_ASSERT(m_imported.count(ifcId) == 0);
    m_imported.emplace(ifcId, objectId);
    m_skippedByValidation.erase(ifcId);
    m_skippedByError.erase(ifcId);
}

void CIfcImportResult::addValidationSkipped(int ifcId)
{
    if (!isImported(ifcId))
        m_skippedByValidation.insert(ifcId);
}

void CIfcImportResult::addErrorSkipped(int ifcId)
{
    if (!isImported(ifcId))
        m_skippedByError.insert(ifcId);
}

bool CIfcImportResult::refuseObject(std::uint32_t objectId)
{
    // Several entities may have become this object, so the search goes on after a hit.
    const std::size_t before = m_imported.size();
    for (auto imported = m_imported.begin(); imported != m_imported.end();)
        if (imported->second == objectId) {
            // Must precede the erase, which destroys the key read here.
            m_skippedByValidation.insert(imported->first);
            imported = m_imported.erase(imported);
        } else {
            ++imported;
        }
    return m_imported.size() < before;
}

void CIfcImportResult::merge(const CIfcImportResult& other)
{
    for (const auto& [ifcId, objectId] : other.m_imported)
        add(ifcId, objectId);
    for (const int ifcId : other.m_skippedByError)
        addErrorSkipped(ifcId);
    for (const int ifcId : other.m_skippedByValidation)
        addValidationSkipped(ifcId);
}

std::uint32_t CIfcImportResult::getObjectId(int ifcId) const
{
    const auto found = m_imported.find(ifcId);
    return found == m_imported.end() ? ReservedItemId::ItemNoName : found->second;
}

} // namespace aec
