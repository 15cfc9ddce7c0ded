#pragma once

#include "model/core/ShapeClass.h"

#include <memory>

namespace aec::test {

inline constexpr ShapeType c_thingType{15, BaseTypes::LevelBasedShape, Guid{}};

// The smallest object that tells one state from another. It lies on one of five others, as its state says.
class Thing final : public CShapeClass<Thing, CModelObject, c_thingType>
{
public:
    explicit Thing(const ObjectHost& host) : CShapeClass(host) {}
    explicit Thing(int number) : Thing(ObjectHost{}) { value = number; }

    CItemIdSet getCarrierIds() const override { return {uint32_t(value % 5)}; }

    int value = 0;
};

inline std::unique_ptr<Thing> thing(int value)
{
    return std::make_unique<Thing>(value);
}

// With an identity of its own choice.
inline std::unique_ptr<Thing> thing(int value, uint32_t id, uint64_t ordinal)
{
    auto object = thing(value);
    object->setIdentity(id, {ordinal, 0}, {});
    return object;
}

inline int valueOf(const IModelObject* object)
{
    return static_cast<const Thing&>(*object).value;
}

inline void setValue(IModelObject* object, int value)
{
    static_cast<Thing&>(*object).value = value;
}

} // namespace aec::test
