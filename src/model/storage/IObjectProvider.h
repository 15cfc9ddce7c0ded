#pragma once

#include <cstdint>
#include <vector>

class CItemIdSet;

namespace aec {

class IModelObject;

// Read access to a set of model objects by item id: the stored model, a transaction's view of it, a plain container.
// Used by one thread at a time, reads included. A provider must outlive whatever is based on it.
class IObjectProvider
{
public:
    virtual ~IObjectProvider() = default;

    // Null when the provider has no such object. The object stays the provider's own.
    virtual const IModelObject* get(std::uint32_t id) const = 0;
    // The objects whose type list holds the code, so the code of a base class finds all derived ones. The set stays
    // where it is until the provider is emptied, but follows its changes only when it is asked for again.
    virtual const CItemIdSet& getIdsByType(std::uint64_t typeCode) const = 0;
    // Every code that an object has or had, ascending.
    virtual std::vector<std::uint64_t> getTypeCodes() const = 0;
    virtual CItemIdSet getAllIds() const = 0;
    // What lies on any of these objects: see IModelObject::getCarrierIds. Costs what it finds, not what the model
    // holds.
    virtual CItemIdSet getCarriedIds(const CItemIdSet& carrierIds) const = 0;
    // What passes over the whole model walk: phantoms are only shown while an operation runs.
    virtual CItemIdSet getNonPhantomIds() const = 0;
    virtual bool hasPhantoms() const = 0;
    virtual bool isPhantom(std::uint32_t id) const = 0;
    virtual bool isValid(std::uint32_t id) const = 0;
};

} // namespace aec
