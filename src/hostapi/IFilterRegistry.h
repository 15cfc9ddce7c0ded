#pragma once

#include "base/Guid.h"

namespace aec {

class IFilterRegistry;

// An object that shows what a filter of the host lets through.
class IObjectWithFilter
{
public:
    virtual ~IObjectWithFilter() = default;
    virtual void setFilterRegistry(IFilterRegistry* registry) = 0; // may be null; outlives the object
    virtual void setFilterId(const Guid& id) = 0;
    virtual Guid getFilterId() const = 0;
};

// Knows which objects use filters, copies included. As they report themselves when they come and go, pointers may be
// kept at these times, not called. The second call comes from destructors and doesn't throw.
class IFilterRegistry
{
public:
    virtual ~IFilterRegistry() = default;
    virtual void registerObjectWithFilter(IObjectWithFilter* object) = 0;
    virtual void unregisterObjectWithFilter(IObjectWithFilter* object) = 0;
};

} // namespace aec
