/*
 * Keeps the entities in a list sorted by instance number, beside a table with the positions of
 * each class in that list. Both are filled by append alone, which relies on ascending numbers; the
 * binary search in findEntity depends on that. Inverse attributes and units are derived by calls
 * of their own, and neither insertEntity nor removeEntities brings them up to date.
 */
#include "ifc2x3/IfcPPModel.h"

#include "ifc2x3/Forward.h"
#include "ifc2x3/step/Schema.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

static IfcPPInverseBase& listAt(IfcPPEntity& entity, std::uint16_t offset)
{
    return *static_cast<IfcPPInverseBase*>(step::memberAt(entity, offset));
}

IfcPPModel::IfcPPModel() = default;

IfcPPModel::~IfcPPModel()
{
    clearIfcModel();
}

void IfcPPModel::clearIfcModel()
{
    clearEntities();
    m_header.clear();
    m_fileName.clear();
    setIfcSchemaVersion(IfcPPSchemaVersion::Undefined);
}

void IfcPPModel::clearEntities()
{
    // Entities let go of each other first, so that rings end and long chains aren't released one inside the other.
    for (const auto& [id, entity] : m_entities)
        for (const step::Attribute& attribute : step::classOf(*entity).attributes)
            if (attribute.type && attribute.type->reset)
                attribute.type->reset(step::memberAt(*entity, attribute.offset));
    m_entities.clear();
    m_positions.clear();
    // Entities that are still held elsewhere keep the old blocks alive through their allocator;
    // new ones get fresh memory.
    m_memory = {};
    m_unitConverter = {};
}

void IfcPPModel::insertEntity(const std::shared_ptr<IfcPPEntity>& entity)
{
    // A number alone doesn't prove that the entity is in this model, so it must lead back to the
    // same entity. One that was numbered by another model is appended and renumbered.
    if (!entity || (entity->m_entity_id != 0 && findEntity(entity->m_entity_id) == entity))
        return;
    if (getLastId() == std::numeric_limits<int>::max())
        throw std::length_error("no instance number is left in the IFC model");
    append(getLastId() + 1, entity);
}

void IfcPPModel::removeEntities(const std::function<bool(const IfcPPEntity&)>& isRemoved)
{
    // The list is built anew because positions shift: when 2 is taken out of 1, 2 and 3, entity 3
    // moves from position 2 to 1.
    const Entities entities = std::exchange(m_entities, {});
    m_positions.clear();
    for (const auto& [id, entity] : entities)
        if (isRemoved(*entity))
            entity->m_entity_id = 0;
        else
            append(id, entity);
}

void IfcPPModel::append(int id, const std::shared_ptr<IfcPPEntity>& entity)
{
    entity->m_entity_id = id;
    if (m_positions.size() <= entity->m_entity_enum)
        m_positions.resize(entity->m_entity_enum + 1);
    // The size before the entity is added is its position.
    m_positions[entity->m_entity_enum].push_back(std::uint32_t(m_entities.size()));
    m_entities.emplace_back(id, entity);
}

std::shared_ptr<IfcPPEntity> IfcPPModel::findEntity(int id) const
{
    const auto found = std::lower_bound(m_entities.begin(), m_entities.end(), id,
                                        [](const auto& entity, int wanted) { return entity.first < wanted; });
    // The search stops at the first number that isn't smaller, which may be another one: with 1
    // and 5 in the model, 3 leads to 5.
    return found != m_entities.end() && found->first == id ? found->second : nullptr;
}

const std::vector<std::uint32_t>& IfcPPModel::positionsOf(IfcPPEntityEnum exactClass) const
{
    static const std::vector<std::uint32_t> none;
    return exactClass < m_positions.size() ? m_positions[exactClass] : none;
}

void IfcPPModel::resolveInverseAttributes()
{
    // All lists are emptied before the first is filled, since a relation may point to entities on
    // either side of it. Without this a second call would double the entries.
    for (const auto& [id, entity] : m_entities)
        for (const std::uint16_t offset : step::classOf(*entity).inverseMembers)
            listAt(*entity, offset).clear();

    struct Addition
    {
        const std::shared_ptr<IfcPPEntity>& from;
        const step::Relation* relation;
    };
    for (const auto& [id, entity] : m_entities) {
        Addition addition{entity, nullptr};
        const step::EntityClass& entityClass = step::classOf(*entity);
        for (const step::Relation& relation : entityClass.relations) {
            addition.relation = &relation;
            const step::Attribute& attribute = entityClass.attributes[relation.attribute];
            const auto add = [](void* context, IfcPPEntity& to) {
                const auto& [from, rule] = *static_cast<const Addition*>(context);
                // The offset holds only for the target class and those derived from it. In an
                // entity of another class it would lead to a foreign member.
                if (step::isKindOf(to.m_entity_enum, rule->target))
                    listAt(to, rule->offset).push_back(from);
            };
            attribute.type->visit(step::memberAt(*entity, attribute.offset), add, &addition);
        }
    }
}

void IfcPPModel::updateCache()
{
    m_unitConverter.readUnits(*this);
}
