/*
 * Holds a stored model, at most one open operation as a transaction over it, and the subscriptions
 * through which changes are told. Ordinary reads go through a decorator that chooses between
 * operation and storage, while the storage provider and getStoredObject() bypass the operation.
 * startOperation() opens the transaction, commitToOperation() adds to it, and commitOperation() or
 * cancelOperation() ends it; commitTransaction() writes to the storage directly, even during an
 * operation.
 */
#pragma once

#include "base/Observable.h"
#include "model/core/ItemIdSet.h"
#include "model/storage/IScene.h"
#include "model/storage/ShapeEvents.h"
#include "model/storage/ShapeStorage.h"

#include <mutex>

namespace aec {

class CShapeStorageSynchronizer;
class CTransaction;
struct CShapeEventsSubscription;

namespace drawing {
class CEventsBuffer;
class CScene;
} // namespace drawing

// The scene's model as it is at each call: that of the open operation, otherwise the stored one.
class CActualObjectProviderDecorator final : public IObjectProvider
{
public:
    explicit CActualObjectProviderDecorator(const drawing::CScene& scene) : m_scene(scene) {}

    // The pointer belongs to whichever provider is current, so it shouldn't be kept across a
    // change or the end of an operation.
    const IModelObject* get(std::uint32_t id) const override { return actual().get(id); }
    const CItemIdSet& getIdsByType(std::uint64_t typeCode) const override { return actual().getIdsByType(typeCode); }
    std::vector<std::uint64_t> getTypeCodes() const override { return actual().getTypeCodes(); }
    CItemIdSet getAllIds() const override { return actual().getAllIds(); }
    CItemIdSet getCarriedIds(const CItemIdSet& ids) const override { return actual().getCarriedIds(ids); }
    CItemIdSet getNonPhantomIds() const override { return actual().getNonPhantomIds(); }
    bool hasPhantoms() const override { return actual().hasPhantoms(); }
    bool isPhantom(std::uint32_t id) const override { return actual().isPhantom(id); }
    bool isValid(std::uint32_t id) const override { return actual().isValid(id); }

private:
    // Defined in the source file, since turning the transaction into a provider needs the complete
    // CTransaction.
    const IObjectProvider& actual() const;

    // Points back to the scene that holds this decorator as a member, so the two end together.
    const drawing::CScene& m_scene;
};

namespace drawing {

// Commits hold the mutex. All else runs on the thread that owns the scene.
class CScene final : public IScene, public common::IListenable<IShapeEvents>
{
public:
    CScene();
    ~CScene() override;

    // The same object for the scene's whole life: a caller may keep the reference and will see
    // operations come and go through it.
    const IObjectProvider& getActualObjectProvider() const override { return m_actualObjects; }
    const IObjectProvider& getStorageObjectProvider() const override { return m_storage; }
    const IModelObject* getObject(std::uint32_t id) const override { return m_actualObjects.get(id); }
    bool isPhantom(std::uint32_t id) const override { return m_actualObjects.isPhantom(id); }
    void resetObjects(const IObjectProvider& source) override;
    void commitToOperation(ITransaction& transaction, const std::function<void()>& callback = {}) override;
    void commitTransaction(IChangeNotificationTarget* target, ITransaction& transaction,
                           const std::function<void()>& callback = {}) override;
    std::shared_ptr<ITransaction> createTransaction() override;
    std::shared_ptr<ITransaction> createStorageTransaction() override;
    const IModelObject* getStoredObject(std::uint32_t id) const override { return m_storage.get(id); }

    common::IListenable<IShapeEvents>& getShapeEvents() override { return *this; }
    common::IListenable<ISceneObserver>& getSceneObservers() override { return m_observers; }
    void setVersionListener(ISceneVersionListener* listener) override;
    // The version reached so far is kept.
    void resetVersionListener() override { m_versionListener = nullptr; }

    void startOperation() override;
    void commitOperation(IChangeNotificationTarget* target) override;
    void cancelOperation() override;
    bool isOperationRunning() const override { return m_operationDepth > 0; }
    std::int32_t getOperationDepth() const override { return m_operationDepth; }

    void clear() override;
    std::uint64_t getVersion() const override { return m_version; }
    void notifyShapesChanged(const CItemIdSet& ids) override;
    CItemIdCounter& getItemIdCounter() override;

    // A listener that is added twice hears everything twice; removing it ends both.
    void addListener(IShapeEvents* listener) override;
    void removeListener(IShapeEvents* listener) override;

private:
    // The decorator reads the operation and the storage directly.
    friend class aec::CActualObjectProviderDecorator;

    struct Operation
    {
        std::shared_ptr<CTransaction> pTransaction; // null when there is no operation
        // What was written straight into the storage meanwhile. The operation shows these objects as they were, so
        // its end shows them as changed.
        CItemIdSet changedBeneath;
    };

    // Expects changes that have been gathered and checked, and keeps exceptions of listeners in
    // errors for the caller to rethrow. makesVersion is false for clearing and resetting.
    void write(CShapeStorageSynchronizer& changes, common::CFirstError& errors, const std::function<void()>& callback,
               bool makesVersion);
    void countVersion(common::CFirstError& errors);
    void recordUncovered(CEventsBuffer& events, const CItemIdSet& created, const CItemIdSet& modified,
                         const CItemIdSet& removed) const;

    CShapeStorage m_storage;
    // The lasting owners of the subscriptions; proxies hold them weakly to notice a removal.
    std::vector<std::shared_ptr<CShapeEventsSubscription>> m_subscriptions;
    // Not owned, so it has to be reset before the listener is destroyed.
    ISceneVersionListener* m_versionListener = nullptr;
    // Recursive, because a commit calls listeners while holding it, and these may add or remove
    // listeners on the same thread.
    std::recursive_mutex m_mutex;
    // While this is 0, a new version listener supplies the starting number.
    std::uint64_t m_version = 0;
    // Counts nested starts; the step from 0 to 1 creates the transaction.
    std::int32_t m_operationDepth = 0;
    // Declared after m_storage, on which its transaction is based, so that it is destroyed first.
    Operation m_operationTransaction;
    CActualObjectProviderDecorator m_actualObjects;
    common::CEventDelegate<ISceneObserver> m_observers;
};

} // namespace drawing
} // namespace aec
