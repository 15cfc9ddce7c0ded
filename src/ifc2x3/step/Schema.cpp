#include "ifc2x3/step/Schema.h"

#include "base/Assertion.h"
#include "ifc2x3/step/Text.h"

#include <new>
#include <unordered_map>

namespace step {

namespace {

// An entity of any class in one piece of memory with its reference count. std::make_shared for each of the 653 classes
// would take the compiler longer than all the rest.
template <std::size_t Size>
struct Place
{
    explicit Place(IfcPPEntity* (*construct)(void*)) { construct(memory); }
    ~Place() { entity()->~IfcPPEntity(); }
    // Classes have one base each, so the entity begins where its memory does.
    IfcPPEntity* entity() { return std::launder(reinterpret_cast<IfcPPEntity*>(memory)); }

    alignas(8) unsigned char memory[Size];
};

template <std::size_t Size, std::size_t... Others>
std::shared_ptr<IfcPPEntity> createIn(const EntityClass& entityClass, const EntityMemory& memory)
{
    if (entityClass.size <= Size) {
        auto place = memory.make<Place<Size>>(entityClass.construct);
        IfcPPEntity* entity = place->entity();
        return std::shared_ptr<IfcPPEntity>(std::move(place), entity);
    }
    if constexpr (sizeof...(Others) > 0)
        return createIn<Others...>(entityClass, memory);
    AEC_FAIL("an IFC class is larger than expected");
}

} // namespace

std::shared_ptr<IfcPPEntity> create(const EntityClass& entityClass, const EntityMemory& memory)
{
    return createIn<40, 56, 72, 88, 104, 120, 152, 184, 216, 280, 344, 408, 472, 600>(entityClass, memory);
}

IfcPPEntityEnum findClass(std::string_view name)
{
    static const auto numbers = [] {
        std::unordered_map<std::string_view, IfcPPEntityEnum> result;
        for (int i = 1; i < classCount; ++i)
            result.emplace(upperNames[i], IfcPPEntityEnum(i));
        return result;
    }();
    auto found = numbers.find(name);
    if (found == numbers.end())
        found = numbers.find(toCapitals(std::string(name)));
    return found == numbers.end() ? IfcPPEntityEnum(0) : found->second;
}

} // namespace step
