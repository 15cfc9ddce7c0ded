#pragma once

#include <cstdint>
#include <memory>

namespace aec {

class IModelObject;

// Makes the host's objects: each with the project's style source, user attributes and default values, without identity.
class IModelObjectFactory
{
public:
    virtual ~IModelObjectFactory() = default;
    // Null for a type code that the host has no class for; ShapeTypes.h has the codes. An import then keeps elements of
    // this kind as mesh shapes, with the walls in which such doors or windows stand, and leaves out rooms. CLevel and
    // CIfcMeshShape are the two classes that it can't do without.
    virtual std::unique_ptr<IModelObject> createObject(std::uint64_t typeCode) const = 0;
};

} // namespace aec
