/*
 * Joins the stored model, the operation that may lie over it, and those who listen to either.
 * Commits to the storage go through write() or commitOperation(), which tell observers as well as
 * listeners; commitToOperation() changes only the operation's transaction and tells listeners
 * alone. What is written to the storage during an operation is hidden from listeners and gathered
 * in changedBeneath, until recordUncovered() turns it into events at the operation's end. Nested
 * starts share one transaction, which the outermost commit writes.
 */
#include "model/storage/Scene.h"

#include "base/Assertion.h"
#include "model/core/ModelObject.h"
#include "model/storage/ItemIdCounter.h"
#include "model/storage/RevertTransactionSynchronizer.h"
#include "model/storage/ShapeEventsProxy.h"
#include "model/storage/ShapeStorageSynchronizer.h"
#include "model/storage/Transaction.h"
#include "model/storage/TransactionStorageSynchronizer.h"

// How a change is made: the transaction hands its changes to a synchronizer, which checks them all; until then
// everything can fail and nothing is lost. Then listeners hear what will happen, the changes are written, and listeners
// hear what has happened. From the first call to a listener on nothing stops half-way: exceptions of listeners and
// callbacks are kept until everything is done.
namespace aec {

const IObjectProvider& CActualObjectProviderDecorator::actual() const
{
    if (const auto& operation = m_scene.m_operationTransaction.pTransaction)
        return *operation;
    return m_scene.m_storage;
}

namespace drawing {

// The decorator only stores the reference, so it can take a scene that is still being built.
CScene::CScene() : m_actualObjects(*this) {}
CScene::~CScene() = default;

std::shared_ptr<ITransaction> CScene::createTransaction()
{
    // A copy of the pointer, because the deleter below must hold the operation even after its end
    // has reset the member.
    const std::shared_ptr<CTransaction> operation = m_operationTransaction.pTransaction;
    if (!operation)
        return createStorageTransaction();
    // The operation lives on as long as something is based on it.
    return {new CTransaction(*operation, operation->getLargestOrdinalId()),
            [operation](const ITransaction* transaction) { delete transaction; }};
}

// Based on the storage even while an operation is open, so it shows nothing of what the operation
// has done.
std::shared_ptr<ITransaction> CScene::createStorageTransaction()
{
    return std::make_shared<CTransaction>(m_storage, m_storage.getLargestOrdinalId());
}

void CScene::commitTransaction(IChangeNotificationTarget* target, ITransaction& transaction,
                               const std::function<void()>& callback)
{
    const std::lock_guard lock(m_mutex);
    // Comes before any change is gathered and isn't guarded, so an exception from the target ends
    // the commit with the storage as it was.
    if (target)
        target->onModelChange();
    common::CFirstError errors;
    CShapeEventsProxy listeners(m_subscriptions, errors);
    CShapeStorageSynchronizer changes(listeners, m_storage, m_storage);
    transaction.commit(changes);
    write(changes, errors, callback, true);
    errors.rethrow();
}

// Listeners follow the operation while there is one, and the operation goes on showing the objects as they were.
void CScene::write(CShapeStorageSynchronizer& changes, common::CFirstError& errors,
                   const std::function<void()>& callback, bool makesVersion)
{
    // Kept as copies, so that observers get the same three sets before and after the flush.
    const CItemIdSet created = changes.getCreatedIds();
    const CItemIdSet modified = changes.getModifiedIds();
    const CItemIdSet removed = changes.getRemovedIds();
    // Decided once, so that the events before and after go out as a pair even if a callback starts
    // or ends an operation in between.
    const bool isVisible = !m_operationTransaction.pTransaction;
    if (!isVisible) {
        // Has to come before the flush, while the storage still holds the old objects that the
        // operation goes on showing.
        m_operationTransaction.pTransaction->preserveObjects(modified, removed);
        m_operationTransaction.changedBeneath |= created | modified | removed;
    }

    errors.guard([&] { m_observers.notify(&ISceneObserver::onBeforeStorageChanged, created, modified, removed); });
    if (isVisible)
        changes.fireBefore();
    changes.flush();
    // The callback finds the changes written, but listeners haven't had their second round of
    // events yet.
    if (callback)
        errors.guard(callback);
    if (isVisible)
        changes.fireAfter();
    // Counted ahead of the last notification, so observers already read the new number from
    // getVersion().
    if (makesVersion)
        countVersion(errors);
    errors.guard([&] { m_observers.notify(&ISceneObserver::onStorageChanged, created, modified, removed); });
}

void CScene::countVersion(common::CFirstError& errors)
{
    ++m_version;
    if (m_versionListener)
        errors.guard([this] { m_versionListener->onVersionChanged(m_version); });
}

// Needs an open operation. The storage stays as it is, so there is no version to count and
// observers aren't told; both follow when commitOperation() writes.
void CScene::commitToOperation(ITransaction& transaction, const std::function<void()>& callback)
{
    AEC_ASSERT(m_operationTransaction.pTransaction);
    common::CFirstError errors;
    CShapeEventsProxy listeners(m_subscriptions, errors);
    CTransactionStorageSynchronizer changes(listeners, *m_operationTransaction.pTransaction);
    transaction.commit(changes);

    changes.fireBefore();
    changes.flush();
    if (callback)
        errors.guard(callback);
    changes.fireAfter();
    errors.rethrow();
}

// Only the outermost start creates a transaction. After three starts the depth is 3; two commits
// bring it down to 1, and the third one writes.
void CScene::startOperation()
{
    if (m_operationDepth++ == 0)
        m_operationTransaction = {std::make_shared<CTransaction>(m_storage, m_storage.getLargestOrdinalId()), {}};
}

void CScene::commitOperation(IChangeNotificationTarget* target)
{
    const std::lock_guard lock(m_mutex);
    // An inner commit only lowers the depth, and neither the target nor listeners hear of it.
    // Without an operation the depth stays at max(0, -1) = 0, so such a commit does nothing.
    if (m_operationDepth != 1) {
        m_operationDepth = std::max(0, m_operationDepth - 1);
        return;
    }
    AEC_ASSERT(m_operationTransaction.pTransaction);
    common::CFirstError errors;
    CShapeEventsProxy listeners(m_subscriptions, errors);
    CShapeStorageSynchronizer changes(listeners, m_storage, m_storage);
    // An exception from here to the check leaves the operation open, because depth and transaction
    // are reset only after the flush.
    m_operationTransaction.pTransaction->replayInto(changes);
    changes.check();

    const CItemIdSet created = changes.getCreatedIds();
    const CItemIdSet modified = changes.getModifiedIds();
    const CItemIdSet removed = changes.getRemovedIds();
    // An operation that changed nothing counts no version and leaves the target alone; observers
    // are still called, with empty sets.
    const bool isChange = !created.empty() || !modified.empty() || !removed.empty();
    // Listeners know what the operation did, but not what it covered.
    CEventsBuffer uncovered(listeners);
    // Must run before the flush and while the transaction exists, since it compares what the
    // operation shows with what the storage holds.
    recordUncovered(uncovered, created, modified, removed);

    errors.guard([&] { m_observers.notify(&ISceneObserver::onBeforeStorageChanged, created, modified, removed); });
    uncovered.fireBefore();
    changes.flush();
    // Dropping the transaction switches the actual provider to the storage. Done before the flush,
    // this would briefly show the model without the operation's changes; done after fireAfter,
    // listeners would still read the operation.
    m_operationDepth = 0;
    m_operationTransaction = {};
    if (target && isChange)
        errors.guard([target] { target->onModelChange(); });
    uncovered.fireAfter();
    if (isChange)
        countVersion(errors);
    errors.guard([&] { m_observers.notify(&ISceneObserver::onStorageChanged, created, modified, removed); });
    errors.rethrow();
}

// Ends the operation at whatever depth it is: after three starts one cancel brings the depth to 0.
// The storage isn't written, so observers and the version are left out.
void CScene::cancelOperation()
{
    if (!m_operationTransaction.pTransaction)
        return;
    common::CFirstError errors;
    CShapeEventsProxy listeners(m_subscriptions, errors);
    CRevertTransactionSynchronizer changes(listeners, m_storage);
    m_operationTransaction.pTransaction->replayInto(changes);
    // The sets are empty because a cancel writes nothing, so the storage alone decides what will
    // be shown.
    recordUncovered(changes.events(), {}, {}, {});

    changes.events().fireBefore();
    m_operationDepth = 0;
    m_operationTransaction = {};
    changes.events().fireAfter();
    errors.rethrow();
}

// Records what listeners will see of the changes beneath the operation when it ends. The sets are what the operation
// is about to write; an object that it changed itself looks to listeners as it does already.
void CScene::recordUncovered(CEventsBuffer& events, const CItemIdSet& created, const CItemIdSet& modified,
                             const CItemIdSet& removed) const
{
    for (const std::uint32_t id : m_operationTransaction.changedBeneath - modified) {
        // The set comes by reference here, whereas getAllIds() would build a copy for each id.
        // Code 0 is also what CPlainObjectProvider uses to get all ids.
        const bool isShown = m_operationTransaction.pTransaction->getIdsByType(0).has(id);
        // On a cancel, say, id 7 was removed from the storage meanwhile: the operation still shows
        // it, the storage doesn't, so it is recorded as removed. Id 9, added meanwhile, is the
        // opposite case and is recorded as created. An id both added and removed meanwhile is in
        // neither and gives no event.
        const bool willBeShown = created.has(id) || (m_storage.get(id) && !removed.has(id));
        if (isShown && willBeShown)
            events.recordModified(id);
        else if (isShown)
            events.recordRemoved(id);
        else if (willBeShown)
            events.recordCreated(id);
    }
}

// Replaces the stored model by two writes, so listeners hear of all removals first and of the
// additions afterwards. Neither write counts a version.
void CScene::resetObjects(const IObjectProvider& source)
{
    common::CFirstError errors;
    CShapeEventsProxy listeners(m_subscriptions, errors);
    CShapeStorageSynchronizer changes(listeners, m_storage, m_storage);
    // The source may be this scene, so the copies come first.
    for (const std::uint32_t id : source.getAllIds())
        changes.add(source.get(id)->clone());
    // The present objects are treated as gone already, so a source with the same ids is no clash.
    // Checking ahead of clear() means that a refusal leaves the old model in place.
    changes.checkWithout(m_storage.getAllIds());

    // clear() rethrows what its listeners threw. The guard keeps that until the end, as stopping
    // here would leave the storage empty.
    errors.guard([this] { clear(); });
    write(changes, errors, {}, false);
    errors.rethrow();
}

// Empties the storage only. An open operation stays open, and write() has it preserve the removed
// objects.
void CScene::clear()
{
    common::CFirstError errors;
    CShapeEventsProxy listeners(m_subscriptions, errors);
    CShapeStorageSynchronizer changes(listeners, m_storage, m_storage);
    for (const std::uint32_t id : m_storage.getAllIds())
        changes.remove(id);
    write(changes, errors, {}, false);
    errors.rethrow();
}

// The model itself doesn't change, so both rounds of events follow each other directly and the
// version stays.
void CScene::notifyShapesChanged(const CItemIdSet& ids)
{
    common::CFirstError errors;
    CShapeEventsProxy listeners(m_subscriptions, errors);
    CEventsBuffer events(listeners);
    for (const std::uint32_t id : ids)
        events.recordModified(id);
    events.fireBefore();
    events.fireAfter();
    errors.guard([&] { m_observers.notify(&ISceneObserver::onShapesRefreshed, ids); });
    errors.rethrow();
}

void CScene::setVersionListener(ISceneVersionListener* listener)
{
    m_versionListener = listener;
    // A scene that has counted already keeps its number. If the version is 0 and the listener
    // gives 5, the next commit reports 6.
    if (m_version == 0 && listener)
        m_version = listener->getVersion();
}

CItemIdCounter& CScene::getItemIdCounter()
{
    // The counter is shared by all scenes, and CShapeStorage::add informs the same one of each id
    // it stores.
    return CItemIdCounter::instance();
}

void CScene::addListener(IShapeEvents* listener)
{
    const std::lock_guard lock(m_mutex);
    m_subscriptions.push_back(std::make_shared<CShapeEventsSubscription>(CShapeEventsSubscription{listener}));
}

// Erasing a subscription releases the scene's hold on it, so the weak pointers of a proxy expire
// and a change that is under way skips the listener from then on.
void CScene::removeListener(IShapeEvents* listener)
{
    const std::lock_guard lock(m_mutex);
    std::erase_if(m_subscriptions, [listener](const auto& subscription) { return subscription->listener == listener; });
}

} // namespace drawing
} // namespace aec
