#pragma once

#include "ifc2x3/EntityMemory.h"
#include "ifc2x3/IfcPPAttributes.h"

#include <cstdint>
#include <functional>
#include <span>
#include <string_view>

// What the reader, the writer and the model know of the generated classes. The tables are generated too, so no class
// brings code of its own for these jobs.
namespace step {

class Input;
class Output;

using EntityVisitor = void (*)(void* context, IfcPPEntity& entity);
using EntityTest = const std::function<bool(const IfcPPEntity&)>&;

// What can be done with a member, whatever its type; see MemberType.h.
struct MemberType
{
    void (*read)(void* member, Input& input);
    // False when there is nothing to write: the member is unset or an empty list.
    bool (*write)(const void* member, Output& output);
    // All three null for members that can't refer to entities.
    void (*visit)(const void* member, EntityVisitor visitor, void* context);
    // Lets go of the entities for which the test is true. True when the member then refers to nothing.
    bool (*drop)(void* member, EntityTest isDropped);
    void (*reset)(void* member);
    // What a file says for an unset mandatory member of this type: "$", "()" or ".U."
    const char* unset;
};

struct Attribute
{
    const char* name;
    const MemberType* type; // null when the class derives the value, which a file shows as *
    std::uint16_t offset;
    bool isOptional;
    bool isSet; // names each entity once
};

// "An entity of this class that refers to a `target` with `attribute` belongs in the list at `offset` there."
struct Relation
{
    std::uint16_t attribute; // the index in `attributes`
    IfcPPEntityEnum target;
    std::uint16_t offset;
};

struct EntityClass
{
    std::size_t size; // of an object
    IfcPPEntity* (*construct)(void* place);
    std::span<const Attribute> attributes;
    std::span<const std::uint16_t> inverseMembers; // offsets of IfcPPInverseBase
    std::span<const Relation> relations;
};

// A value that stands in a select with the name of its type.
struct ValueClass
{
    std::shared_ptr<IfcPPObject> (*read)(Input& input);
    void (*write)(const IfcPPObject& value, Output& output);
};

// Classes in the order of a walk down the tree of inheritance, so that the `size` classes from `first` on are a class
// and all that derive from it.
struct Family
{
    std::uint16_t first, size;
};

extern const Family families[];
extern const char* const upperNames[];
extern const int classCount, entityClassCount; // entities are numbered from 1
extern const EntityClass* const entityClasses[];
extern const IfcPPEntityEnum instantiableClasses[]; // the entity's own, or for an abstract one the nearest base's
extern const ValueClass* const valueClasses[]; // from entityClassCount + 1 on; null for values that no select takes

inline bool isKindOf(IfcPPEntityEnum exactClass, IfcPPEntityEnum base)
{
    return unsigned(families[exactClass].first - families[base].first) < families[base].size;
}

inline bool isEntity(const IfcPPObject& object)
{
    return object.m_entity_enum <= entityClassCount;
}

inline const EntityClass& classOf(const IfcPPEntity& entity)
{
    return *entityClasses[entity.m_entity_enum];
}

inline const ValueClass* valueClassOf(int exactClass)
{
    return valueClasses[exactClass - entityClassCount - 1];
}

std::shared_ptr<IfcPPEntity> create(const EntityClass& entityClass, const EntityMemory& memory = {});

// From the name of an entity or value, in capitals as files have it, or not; 0 when the schema has no such class.
IfcPPEntityEnum findClass(std::string_view name);

inline void* memberAt(IfcPPEntity& entity, std::uint16_t offset)
{
    return reinterpret_cast<char*>(&entity) + offset;
}

inline const void* memberAt(const IfcPPEntity& entity, std::uint16_t offset)
{
    return reinterpret_cast<const char*>(&entity) + offset;
}

} // namespace step
