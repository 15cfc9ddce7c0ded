#include "ifc2x3/IfcPPModel.h"

#include "ifc2x3/Forward.h"
#include "ifc2x3/IfcPPAttributes.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

IfcPPModel::IfcPPModel() = default;

IfcPPModel::~IfcPPModel()
{
    clearIfcModel();
}

void IfcPPModel::clearIfcModel()
{
    m_entities.clear();
    m_positions.clear();
    m_header.clear();
    m_fileName.clear();
    setIfcSchemaVersion({}, IfcPPSchemaVersion::Undefined);
    m_unitConverter = {};
}

void IfcPPModel::insertEntity(const std::shared_ptr<IfcPPEntity>& entity)
{
    if (!entity || findEntity(entity->m_entity_id) == entity)
        return;
    const int last = m_entities.empty() ? 0 : m_entities.back().first;
    if (last == std::numeric_limits<int>::max())
        throw std::length_error("no instance number is left in the IFC model");
    entity->m_entity_id = last + 1;
    if (m_positions.size() <= entity->m_entity_enum)
        m_positions.resize(entity->m_entity_enum + 1);
    m_positions[entity->m_entity_enum].push_back(std::uint32_t(m_entities.size()));
    m_entities.emplace_back(last + 1, entity);
}

std::shared_ptr<IfcPPEntity> IfcPPModel::findEntity(int id) const
{
    const auto found = std::lower_bound(m_entities.begin(), m_entities.end(), id,
                                        [](const auto& entity, int wanted) { return entity.first < wanted; });
    return found != m_entities.end() && found->first == id ? found->second : nullptr;
}

const std::vector<std::uint32_t>& IfcPPModel::positionsOf(IfcPPEntityEnum exactClass) const
{
    static const std::vector<std::uint32_t> none;
    return exactClass < m_positions.size() ? m_positions[exactClass] : none;
}

void IfcPPModel::setIfcSchemaVersion(std::wstring name, IfcPPSchemaVersion version)
{
    m_schemaName = std::move(name);
    m_schemaVersion = version;
}

void IfcPPModel::resolveInverseAttributes() {}

void IfcPPModel::updateCache()
{
    m_unitConverter.readUnits(*this);
}
