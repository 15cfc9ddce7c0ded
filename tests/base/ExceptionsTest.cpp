/*
 * Checks what exceptions and failed assertions tell about themselves: the message for any of
 * several handler types, the place of the throw, and the exact text of an assertion. The helpers
 * throw or run a failing function and hand back the text for comparison. The last test runs an
 * assertion in a traced child process.
 */
#include "base/Exceptions.h"

#include "base/Assertion.h"

#include <gtest/gtest.h>

#include <csignal>
#include <stdexcept>

#include <sys/ptrace.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace aec;

namespace {

template <class Caught>
std::wstring messageCaughtAs()
{
    try {
        AEC_THROW(InvalidArgException, L"Стена 12");
    } catch (const Caught& error) {
        // A boost::exception isn't a std::exception, so this casts across to the other base of the
        // thrown object.
        return messageOf(dynamic_cast<const std::exception&>(error));
    }
}

std::string textOf(void (*fail)())
{
    try {
        fail();
    } catch (const std::runtime_error& error) {
        return error.what();
    }
    return "nothing thrown";
}

} // namespace

TEST(Exceptions, BringTheirMessageToEveryHandler)
{
    EXPECT_EQ(messageCaughtAs<InvalidArgException>(), L"Стена 12");
    EXPECT_EQ(messageCaughtAs<AecException>(), L"Стена 12");
    EXPECT_EQ(messageCaughtAs<boost::exception>(), L"Стена 12");
    EXPECT_EQ(messageCaughtAs<std::exception>(), L"Стена 12");
    EXPECT_EQ(messageOf(std::runtime_error("plain")), L"plain");
}

TEST(Exceptions, SayWhereTheyWereThrown)
{
    std::exception_ptr kept;
    // The throw must stay two lines below. The text has to name that line even after the exception
    // is kept and rethrown elsewhere.
    const int line = __LINE__ + 2;
    try {
        AEC_THROW(IfcImportBadFileEx, L"no header");
    } catch (...) {
        kept = std::current_exception();
    }
    try {
        std::rethrow_exception(kept);
    } catch (const IfcImportException& error) {
        const std::string what = error.what();
        EXPECT_NE(what.find("tests/base/ExceptionsTest(" + std::to_string(line) + ")"), what.npos) << what;
        EXPECT_NE(what.find("TestBody"), what.npos) << what;
        EXPECT_NE(what.find("IfcImportBadFileEx"), what.npos) << what;
        EXPECT_NE(what.find("no header"), what.npos) << what;
    }
}

TEST(Assertion, NamesConditionFileAndLine)
{
    const std::string place = "\ntests/base/ExceptionsTest | ";
    const std::string condition = textOf([] { AEC_ASSERT(1 + 1 == 3); });
    // Each check reads the line just above it, so the pairs must stay together.
    EXPECT_EQ(condition, "std::runtime_error(1 + 1 == 3)" + place + std::to_string(__LINE__ - 1));
    const std::string message = textOf([] { AEC_FAIL("unknown kind"); });
    EXPECT_EQ(message, "std::runtime_error(\"unknown kind\")" + place + std::to_string(__LINE__ - 1));
    EXPECT_EQ(textOf([] { AEC_ASSERT(true); }), "nothing thrown");
}

TEST(Assertion, StopsInADebuggerAndThenThrows)
{
    const pid_t child = fork();
    if (child == 0) {
        if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) != 0)
            _exit(2);
        // Exit code 0 means the right text, 1 a wrong one and 2 that tracing was refused. _exit
        // skips the exit handlers and buffers inherited from the parent.
        _exit(textOf([] { AEC_ASSERT(false); }).starts_with("std::runtime_error(false)") ? 0 : 1);
    }
    int status = 0;
    ASSERT_EQ(waitpid(child, &status, 0), child);
    if (WIFEXITED(status) && WEXITSTATUS(status) == 2)
        GTEST_SKIP() << "nothing may be traced here";
    ASSERT_TRUE(WIFSTOPPED(status) && WSTOPSIG(status) == SIGTRAP) << status;
    // Passing the signal on would kill a child with the default action; the assertion has to
    // survive it and still throw.
    ptrace(PTRACE_CONT, child, nullptr, SIGTRAP); // as strace does
    ASSERT_EQ(waitpid(child, &status, 0), child);
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0) << status;
}
