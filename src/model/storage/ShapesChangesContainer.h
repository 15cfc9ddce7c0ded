#pragma once

#include <cstdint>
#include <memory>

class CItemIdSet;
struct MbMatrix3D;

namespace aec {

class IModelObject;

// Receives the changes of a transaction. Nothing happens before flush, so that listeners can be told first.
class IShapesChangesContainer
{
public:
    virtual ~IShapesChangesContainer() = default;

    virtual void add(std::unique_ptr<IModelObject> object) = 0;
    virtual void modify(std::uint32_t id, const IModelObject& content) = 0;
    virtual void remove(std::uint32_t id) = 0;
    virtual CItemIdSet getCreatedIds() const = 0;
    virtual CItemIdSet getModifiedIds() const = 0;
    virtual CItemIdSet getRemovedIds() const = 0;
    // A rigid move; the content is the object after it.
    virtual void transform(std::uint32_t id, const IModelObject& content, const MbMatrix3D& move) = 0;
    virtual void setPhantomState(const CItemIdSet& ids, bool isPhantom) = 0;
    virtual void setValidState(const CItemIdSet& ids, bool isValid) = 0;
    virtual void flush() = 0;

    // Throws when flush could not apply what was collected, while the transaction still has it.
    virtual void check() const {}
};

} // namespace aec
