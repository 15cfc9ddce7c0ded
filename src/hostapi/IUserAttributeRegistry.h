#pragma once

#include <vector>

namespace aec {

class IUserAttributeContainer;
class ParamDefinition;
struct Guid;

// The user attributes that the project defines, and the objects that may carry them.
class IUserAttributeRegistry
{
public:
    struct Flags
    {
        bool first;      // the host's own; the library doesn't read it
        bool isExported; // if it is a real number or a text; other kinds never are
    };

    virtual ~IUserAttributeRegistry() = default;

    // Every model object reports its container when it comes into being and before it goes. At both times the object is
    // incomplete: the pointer may be kept, not called. The second call comes from destructors and doesn't throw.
    virtual void registerContainer(IUserAttributeContainer* container) = 0;
    virtual void unregisterContainer(IUserAttributeContainer* container) = 0;

    virtual const ParamDefinition& getParamDefinition(const Guid& attribute) const = 0;
    virtual Flags getAttributeFlags(const Guid& entityType, const Guid& attribute) const = 0;
    // The attributes of one type of objects or styles, in the order in which the user sees them.
    virtual std::vector<Guid> getAttributeIds(const Guid& entityType) const = 0;
};

} // namespace aec
