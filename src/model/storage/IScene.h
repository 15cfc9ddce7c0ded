#pragma once

#include <cstdint>
#include <functional>
#include <memory>

class CItemIdSet;

namespace common {
template <class Listener>
class IListenable;
}

namespace aec {

class CItemIdCounter;
class IModelObject;
class IObjectProvider;
class ISceneObserver;
class IShapeEvents;
class ITransaction;

// The owner of a model, told that the model is being changed.
class IChangeNotificationTarget
{
public:
    virtual ~IChangeNotificationTarget() = default;
    virtual void onModelChange() = 0;
};

// Keeps the version of a scene beyond the scene's life.
class ISceneVersionListener
{
public:
    virtual ~ISceneVersionListener() = default;
    virtual void onVersionChanged(std::uint64_t version) = 0;
    // The version that a new scene starts from.
    virtual std::uint64_t getVersion() const = 0;
};

// One model. It changes by transactions: take one, change objects in it, hand it back. An operation collects several
// transactions that are then committed or cancelled as a whole; there is at most one, and starting it again nests.
class IScene
{
public:
    virtual ~IScene() = default;

    // The model as the open operation shows it, otherwise as stored. Good for the life of the scene.
    virtual const IObjectProvider& getActualObjectProvider() const = 0;
    // The stored model.
    virtual const IObjectProvider& getStorageObjectProvider() const = 0;
    virtual const IModelObject* getObject(std::uint32_t id) const = 0;
    virtual bool isPhantom(std::uint32_t id) const = 0;

    // Replaces the whole content by copies of the provider's objects, which keep their identity.
    virtual void resetObjects(const IObjectProvider& source) = 0;
    // Commits a transaction into the open operation. The callback, if any, runs when the change is made, before the
    // listeners hear of it.
    virtual void commitToOperation(ITransaction& transaction, const std::function<void()>& callback = {}) = 0;
    // Commits a transaction into the storage. The target may be null. An open operation goes on showing the objects
    // as they were.
    virtual void commitTransaction(IChangeNotificationTarget* target, ITransaction& transaction,
                                   const std::function<void()>& callback = {}) = 0;
    // Based on the open operation, otherwise on the storage.
    virtual std::shared_ptr<ITransaction> createTransaction() = 0;
    virtual std::shared_ptr<ITransaction> createStorageTransaction() = 0;
    virtual const IModelObject* getStoredObject(std::uint32_t id) const = 0;

    virtual common::IListenable<IShapeEvents>& getShapeEvents() = 0;
    virtual common::IListenable<ISceneObserver>& getSceneObservers() = 0;
    virtual void setVersionListener(ISceneVersionListener* listener) = 0;
    virtual void resetVersionListener() = 0;

    virtual void startOperation() = 0;
    // Ends the innermost level; the outermost one writes the operation into the storage. When that fails, the operation
    // stays open. The target may be null and is told only of real changes.
    virtual void commitOperation(IChangeNotificationTarget* target) = 0;
    // Drops the operation with all its levels.
    virtual void cancelOperation() = 0;
    virtual bool isOperationRunning() const = 0;
    virtual std::int32_t getOperationDepth() const = 0;

    virtual void clear() = 0;
    // Counts the changes of the storage.
    virtual std::uint64_t getVersion() const = 0;
    // Tells all listeners that these objects look different though nothing in the model changed.
    virtual void notifyShapesChanged(const CItemIdSet& ids) = 0;
    virtual CItemIdCounter& getItemIdCounter() = 0;
};

} // namespace aec
