#pragma once

#include "model/storage/IObjectProvider.h"

#include <memory>

struct MbMatrix3D;

namespace aec {

class IShapesChangesContainer;

// A set of changes over a provider, its base, and the model as it looks with them. The base stays as it is until the
// scene commits the transaction. Where several change one object, the last one to be committed decides about all of it.
class ITransaction : public IObjectProvider
{
public:
    // Takes an object that has its identity already.
    virtual void add(std::unique_ptr<IModelObject> object) = 0;
    // Gives the object a new identity and returns its item id. The object stays where it is until the commit, so the
    // caller may go on working with it.
    virtual std::uint32_t create(std::unique_ptr<IModelObject> object) = 0;
    // Copies every object of the provider, in the order of their creation. Copies keep item id and GUID and count as
    // made now.
    virtual void importObjects(const IObjectProvider& source) = 0;
    // Gives the object with this id the content of another one; the identity stays.
    virtual void modify(std::uint32_t id, const IModelObject& content) = 0;
    // The transaction's own copy, the same at every call until the commit. Null when the transaction doesn't show the
    // object.
    virtual IModelObject* getForModify(std::uint32_t id) = 0;
    virtual void remove(std::uint32_t id) = 0;
    // Records a rigid move: `moved` is the object after it, `move` what brought it there. Moves of one object add up;
    // a move of an object that was also changed otherwise is an ordinary change.
    virtual void transform(const IModelObject& moved, const MbMatrix3D& move) = 0;
    // Hands all changes to the container and forgets them. When the container refuses, the transaction keeps them.
    virtual void commit(IShapesChangesContainer& changes) = 0;

    // The model without this transaction's changes: what was there before them.
    virtual const IObjectProvider& getBase() const = 0;
    virtual const IModelObject* getBaseObject(std::uint32_t id) const = 0;
    virtual CItemIdSet getCreatedIds() const = 0;
    virtual CItemIdSet getModifiedIds() const = 0;
    virtual CItemIdSet getMovedIds() const = 0;
    virtual CItemIdSet getRemovedIds() const = 0;

    virtual void setValid(std::uint32_t id, bool isValid) = 0;
    virtual void setPhantom(const CItemIdSet& ids, bool isPhantom) = 0;
};

} // namespace aec
