#pragma once

#include "ifc2x3/EntityMemory.h"
#include "ifc2x3/IfcPPEntity.h"
#include "ifc2x3/UnitConverter.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

enum class IfcPPSchemaVersion
{
    Undefined,
    IFC2X3,
    Other
};

// The entities of one file, in ascending instance number, with the file's header and units. The model keeps its
// entities alive, and empties them when it is cleared or destroyed: references between entities may form rings.
class IfcPPModel
{
public:
    using Entities = std::vector<std::pair<int, std::shared_ptr<IfcPPEntity>>>;

    IfcPPModel();
    ~IfcPPModel();
    IfcPPModel(const IfcPPModel&) = delete;
    IfcPPModel& operator=(const IfcPPModel&) = delete;

    void clearIfcModel();

    // An entity that isn't in the model yet, in memory that those of the model share.
    template <class Entity>
    std::shared_ptr<Entity> makeEntity() const
    {
        return m_memory.make<Entity>();
    }

    // Gives the entity the next instance number, which is also its place in the file. One that is in the model already
    // stays where it is.
    void insertEntity(const std::shared_ptr<IfcPPEntity>& entity);
    // Takes out those for which the function is true. The others keep their numbers.
    void removeEntities(const std::function<bool(const IfcPPEntity&)>& isRemoved);

    // Pairs of instance number and entity.
    const Entities& getMapIfcEntities() const { return m_entities; }
    int getLastId() const { return m_entities.empty() ? 0 : m_entities.back().first; }
    // Null when there is none of this number.
    std::shared_ptr<IfcPPEntity> findEntity(int id) const;

    // All entities of exactly this class, in ascending instance number.
    template <class T>
    std::vector<std::shared_ptr<T>> getEntities() const
    {
        std::vector<std::shared_ptr<T>> result;
        result.reserve(positionsOf(T::s_class).size());
        for (const std::uint32_t position : positionsOf(T::s_class))
            result.push_back(std::static_pointer_cast<T>(m_entities[position].second));
        return result;
    }

    // Fills the inverse attributes of all entities from the relations as they are now. May be called again.
    void resolveInverseAttributes();
    // Takes the units from the entities.
    void updateCache();

    // The text from ISO-10303-21; to ENDSEC;, each line ended by a line feed.
    const std::wstring& getFileHeader() const { return m_header; }
    void setFileHeader(std::wstring header) { m_header = std::move(header); }
    // As the header names it; empty when it names none.
    const std::wstring& getFileName() const { return m_fileName; }
    void setFileName(std::wstring name) { m_fileName = std::move(name); }

    IfcPPSchemaVersion getIfcSchemaVersion() const { return m_schemaVersion; }
    void setIfcSchemaVersion(IfcPPSchemaVersion version) { m_schemaVersion = version; }

    const UnitConverter& getUnitConverter() const { return m_unitConverter; }

private:
    friend class IfcPPReaderSTEP;

    void clearEntities();
    // The id must be greater than all in the model.
    void append(int id, const std::shared_ptr<IfcPPEntity>& entity);
    const std::vector<std::uint32_t>& positionsOf(IfcPPEntityEnum exactClass) const;

    EntityMemory m_memory;
    Entities m_entities;
    std::vector<std::vector<std::uint32_t>> m_positions; // by class
    std::wstring m_header, m_fileName;
    IfcPPSchemaVersion m_schemaVersion = IfcPPSchemaVersion::Undefined;
    UnitConverter m_unitConverter;
};
