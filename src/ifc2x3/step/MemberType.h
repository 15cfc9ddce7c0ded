/*
 * Builds constant tables of plain functions, memberType for each type of member and valueClass for
 * each type of value, that work through untyped pointers. Each function casts the pointer back to
 * its type with no check, so a table must be used with exactly the type it was made for. Visiting
 * and dropping recurse through lists until they reach a pointer or a select.
 */
#pragma once

#include "ifc2x3/step/Input.h"
#include "ifc2x3/step/Output.h"
#include "ifc2x3/step/Schema.h"

// What the generated tables need to handle members of any type.
namespace step {

template <class M>
void visitEntities(const M& member, EntityVisitor visitor, void* context)
{
    // A select may hold a plain value instead of an entity, so the cast has to wait for isEntity.
    if constexpr (std::derived_from<M, IfcPPSelect>) {
        if (member && isEntity(*member))
            visitor(context, static_cast<IfcPPEntity&>(*member));
    } else if constexpr (requires { member.use_count(); }) {
        if (member)
            visitor(context, *member);
    } else {
        for (const auto& item : member)
            visitEntities(item, visitor, context);
    }
}

template <class M>
bool dropEntities(M& member, EntityTest isDropped)
{
    if constexpr (requires { member.use_count(); }) {
        if (member && isEntity(*member) && isDropped(static_cast<const IfcPPEntity&>(*member)))
            member = M();
        // Also true for a pointer that was null before, so the list branch below erases such items
        // too. A select that holds a value stays.
        return !member;
    } else {
        // An inner list that ends up empty goes as well: dropping a from ((a),(b,c)) leaves
        // ((b,c)).
        std::erase_if(member, [&](auto& item) { return dropEntities(item, isDropped); });
        return member.empty();
    }
}

template <class M>
constexpr bool refersToEntities = requires(M m)
{
    m.use_count();
};
template <class T>
constexpr bool refersToEntities<std::vector<T>> = refersToEntities<T>;

template <class M>
constexpr const char* unsetText = "$";
template <class T>
constexpr const char* unsetText<std::vector<T>> = "()";
template <class T, std::size_t N>
constexpr const char* unsetText<IfcPPTuple<T, N>> = "()";
template <>
inline constexpr const char* unsetText<IfcPPOptional<IfcPPLogicalEnum>> = ".U.";

template <class M>
constexpr MemberType memberType = {
    [](void* member, Input& input) { input.read(*static_cast<M*>(member)); },
    [](const void* member, Output& output) { return output.write(*static_cast<const M*>(member)); },
    [] {
        // The untaken branch isn't compiled, which matters because visitEntities couldn't loop
        // over a plain number.
        if constexpr (refersToEntities<M>)
            return [](const void* member, EntityVisitor visitor, void* context) {
                visitEntities(*static_cast<const M*>(member), visitor, context);
            };
        else
            return nullptr;
    }(),
    [] {
        if constexpr (refersToEntities<M>)
            return [](void* member, EntityTest isDropped) { return dropEntities(*static_cast<M*>(member), isDropped); };
        else
            return nullptr;
    }(),
    [] {
        if constexpr (refersToEntities<M>)
            return [](void* member) { *static_cast<M*>(member) = M(); };
        else
            return nullptr;
    }(),
    unsetText<M>};

template <class T>
IfcPPEntity* construct(void* place)
{
    // Place in Schema.cpp aligns its memory to 8 bytes only.
    static_assert(alignof(T) <= 8);
    return new (place) T;
}

template <class T>
constexpr ValueClass valueClass = {
    [](Input& input) -> std::shared_ptr<IfcPPObject> {
        T value{};
        return input.readValue(value) ? std::make_shared<IfcPPValueObject<T>>(std::move(value)) : nullptr;
    },
    [](const IfcPPObject& value, Output& output) {
        output.writeValue(static_cast<const T&>(static_cast<const IfcPPValueObject<T>&>(value)));
    }};

} // namespace step
