#pragma once

#include "base/Assertion.h"
#include "base/FirstError.h"

#include <algorithm>
#include <vector>

namespace common {

// A list of observers, told in the order in which they came. It doesn't own them. Observers must not come or go while
// they are being told. A copy of an observed object starts without observers.
template <class Observer>
class CObservable
{
public:
    CObservable() = default;
    CObservable(const CObservable&) {}
    CObservable& operator=(const CObservable&) { return *this; }
    virtual ~CObservable() = default;

    // Adding an observer again changes nothing.
    void addObserver(Observer* observer)
    {
        AEC_ASSERT(observer != nullptr);
        if (std::find(m_observers.begin(), m_observers.end(), observer) == m_observers.end())
            m_observers.push_back(observer);
    }

    void removeObserver(Observer* observer)
    {
        AEC_ASSERT(observer != nullptr);
        std::erase(m_observers, observer);
    }

    // Calls one operation on every observer: notify(&ISceneObserver::onShapesRefreshed, ids). An exception of one
    // reaches the caller when all have been told.
    template <class... Parameters, class... Arguments>
    void notify(void (Observer::*handler)(Parameters...), const Arguments&... arguments) const
    {
        AEC_ASSERT(handler != nullptr);
        CFirstError errors;
        for (Observer* observer : m_observers)
            errors.guard([&] { (observer->*handler)(arguments...); });
        errors.rethrow();
    }

private:
    std::vector<Observer*> m_observers;
};

// What an object shows of its observer list to those who want to listen.
template <class Listener>
class IListenable
{
public:
    virtual ~IListenable() = default;
    virtual void addListener(Listener* listener) = 0;
    virtual void removeListener(Listener* listener) = 0;
};

template <class Listener>
class CEventDelegate : public IListenable<Listener>, public CObservable<Listener>
{
public:
    void addListener(Listener* listener) override { this->addObserver(listener); }
    void removeListener(Listener* listener) override { this->removeObserver(listener); }
};

} // namespace common
