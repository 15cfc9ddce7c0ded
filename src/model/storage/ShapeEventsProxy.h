/*
 * Passes model events on to listeners one after another. Each override hands the matching member
 * function to tell(), which skips expired subscriptions and runs each call under the shared
 * CFirstError, so that one listener's exception doesn't keep the others from hearing. Whoever
 * makes the change creates the proxy and rethrows the error when all is done.
 */
#pragma once

#include "base/FirstError.h"
#include "model/storage/ShapeEvents.h"

#include <memory>
#include <vector>

namespace aec {

// Gives the raw listener pointer a lifetime that weak pointers can follow. The listener itself
// isn't owned.
struct CShapeEventsSubscription
{
    IShapeEvents* listener;
};

// Tells the events of one change to those who were listening when it began, and leaves out who has gone since.
class CShapeEventsProxy final : public IShapeEvents
{
public:
    // The list is copied, so subscribing or unsubscribing during an event can't disturb the loop
    // in tell().
    CShapeEventsProxy(const std::vector<std::shared_ptr<CShapeEventsSubscription>>& subscriptions,
                      common::CFirstError& errors)
        : m_subscriptions(subscriptions.begin(), subscriptions.end()), m_errors(errors)
    {}

    void onBeforeShapesAdded(const CItemIdSet& ids) override { tell(&IShapeEvents::onBeforeShapesAdded, ids); }
    void onShapesAdded(const CItemIdSet& ids) override { tell(&IShapeEvents::onShapesAdded, ids); }
    void onBeforeShapesModified(const CItemIdSet& ids) override { tell(&IShapeEvents::onBeforeShapesModified, ids); }
    void onShapesModified(const CItemIdSet& ids) override { tell(&IShapeEvents::onShapesModified, ids); }
    void onBeforeShapesRemoved(const CItemIdSet& ids) override { tell(&IShapeEvents::onBeforeShapesRemoved, ids); }
    void onShapesRemoved(const CItemIdSet& ids) override { tell(&IShapeEvents::onShapesRemoved, ids); }
    void onBeforeShapesMoved(const std::map<std::uint32_t, MbMatrix3D>& moves) override
    {
        tell(&IShapeEvents::onBeforeShapesMoved, moves);
    }
    void onShapesMoved(const std::map<std::uint32_t, MbMatrix3D>& moves) override
    {
        tell(&IShapeEvents::onShapesMoved, moves);
    }
    void onBeforePhantomStateChanged(const CItemIdSet& ids, bool isPhantom) override
    {
        tell(&IShapeEvents::onBeforePhantomStateChanged, ids, isPhantom);
    }
    void onPhantomStateChanged(const CItemIdSet& ids, bool isPhantom) override
    {
        tell(&IShapeEvents::onPhantomStateChanged, ids, isPhantom);
    }

private:
    template <class Event, class... Arguments>
    void tell(Event event, const Arguments&... arguments)
    {
        for (const auto& subscription : m_subscriptions) {
            // The locked pointer also keeps the subscription in existence during the call, even if
            // the listener removes itself in it.
            if (const auto alive = subscription.lock())
                m_errors.guard([&] { (alive->listener->*event)(arguments...); });
        }
    }

    std::vector<std::weak_ptr<CShapeEventsSubscription>> m_subscriptions;
    // Belongs to the caller and must outlive the proxy.
    common::CFirstError& m_errors;
};

} // namespace aec
