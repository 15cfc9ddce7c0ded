#pragma once

#include <cstdint>
#include <map>
#include <set>

namespace aec {

// What became of the entities of a file, by entity id: imported, left out because the model found the object invalid,
// or failed. Imported beats the other two. An importer fills a result of its own and merges it into that of the
// context.
class CIfcImportResult
{
public:
    // An entity is imported once; several entities may become one object.
    void add(int ifcId, std::uint32_t objectId);
    void addValidationSkipped(int ifcId);
    void addErrorSkipped(int ifcId);
    // What was imported as this object counts as skipped by validation. False when nothing was.
    bool refuseObject(std::uint32_t objectId);
    void merge(const CIfcImportResult& other);

    // ReservedItemId::ItemNoName when the entity isn't imported.
    std::uint32_t getObjectId(int ifcId) const;
    bool isImported(int ifcId) const { return m_imported.count(ifcId) > 0; }
    bool isSkipped(int ifcId) const { return m_skippedByValidation.count(ifcId) || m_skippedByError.count(ifcId); }

    const std::map<int, std::uint32_t>& getImported() const { return m_imported; }
    const std::set<int>& getValidationSkipped() const { return m_skippedByValidation; }
    const std::set<int>& getErrorSkipped() const { return m_skippedByError; }

private:
    std::map<int, std::uint32_t> m_imported;
    std::set<int> m_skippedByValidation;
    std::set<int> m_skippedByError;
};

} // namespace aec
