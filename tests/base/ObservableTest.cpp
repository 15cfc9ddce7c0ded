/*
 * Checks that observers are told once each, in the order they were added, and that one which
 * throws doesn't keep the news from the rest. Diaries write to one shared log, which makes the
 * order of the calls visible.
 */
#include "base/Observable.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace common;

namespace {

struct IClockObserver
{
    virtual ~IClockObserver() = default;
    virtual void onTick(int hour, const std::string& text) = 0;
};

struct Diary : IClockObserver
{
    Diary(std::string name, std::string& log) : m_name(std::move(name)), m_log(log) {}
    void onTick(int hour, const std::string& text) override { m_log += m_name + std::to_string(hour) + text + " "; }

    std::string m_name;
    // A reference, so the log must outlive the diary.
    std::string& m_log;
};

} // namespace

TEST(Observable, TellsEachObserverOnceInOrder)
{
    std::string log;
    Diary a("a", log), b("b", log), stranger("s", log);
    CEventDelegate<IClockObserver> clock;
    IListenable<IClockObserver>& listenable = clock;
    listenable.addListener(&b);
    listenable.addListener(&a);
    // Adding b again neither doubles it nor moves it behind a.
    listenable.addListener(&b);
    clock.notify(&IClockObserver::onTick, 7, "h");
    EXPECT_EQ(log, "b7h a7h ");

    // Removing an observer that was never added changes nothing.
    listenable.removeListener(&stranger);
    listenable.removeListener(&b);
    clock.notify(&IClockObserver::onTick, 8, "h");
    EXPECT_EQ(log, "b7h a7h a8h ");

    // A copy starts without observers, so its notification leaves the log as it was.
    const CEventDelegate<IClockObserver> copy(clock);
    copy.notify(&IClockObserver::onTick, 9, "h");
    EXPECT_EQ(log, "b7h a7h a8h ");
}

TEST(Observable, TellsTheOthersWhenOneFails)
{
    struct Failing : IClockObserver
    {
        void onTick(int hour, const std::string&) override { throw hour; }
    } failing;
    std::string log;
    Diary a("a", log);
    CObservable<IClockObserver> clock;
    clock.addObserver(&failing);
    clock.addObserver(&a);
    // The failing observer comes first; a is still told before the exception reaches the caller.
    EXPECT_THROW(clock.notify(&IClockObserver::onTick, 7, "h"), int);
    EXPECT_EQ(log, "a7h ");
}

TEST(Observable, RefusesNull)
{
    CObservable<IClockObserver> clock;
    EXPECT_THROW(clock.addObserver(nullptr), std::runtime_error);
    EXPECT_THROW(clock.removeObserver(nullptr), std::runtime_error);
    // The cast gives the null pointer a signature from which the argument types can be deduced.
    EXPECT_THROW(clock.notify(static_cast<void (IClockObserver::*)(int, const std::string&)>(nullptr), 1, ""),
                 std::runtime_error);
}
