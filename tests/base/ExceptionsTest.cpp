#include "base/Exceptions.h"

#include "base/Assertion.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace aec;

namespace {

template <class Caught>
std::wstring messageCaughtAs()
{
    try {
        AEC_THROW(InvalidArgException, L"Стена 12");
    } catch (const Caught& error) {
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

TEST(Exceptions, bringTheirMessageToEveryHandler)
{
    EXPECT_EQ(messageCaughtAs<InvalidArgException>(), L"Стена 12");
    EXPECT_EQ(messageCaughtAs<AecException>(), L"Стена 12");
    EXPECT_EQ(messageCaughtAs<boost::exception>(), L"Стена 12");
    EXPECT_EQ(messageCaughtAs<std::exception>(), L"Стена 12");
    EXPECT_EQ(messageOf(std::runtime_error("plain")), L"plain");
}

TEST(Exceptions, sayWhereTheyWereThrown)
{
    std::exception_ptr kept;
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

TEST(Assertion, namesConditionFileAndLine)
{
    const std::string place = "\ntests/base/ExceptionsTest | ";
    const std::string condition = textOf([] { AEC_ASSERT(1 + 1 == 3); });
    EXPECT_EQ(condition, "std::runtime_error(1 + 1 == 3)" + place + std::to_string(__LINE__ - 1));
    const std::string message = textOf([] { AEC_FAIL("unknown kind"); });
    EXPECT_EQ(message, "std::runtime_error(\"unknown kind\")" + place + std::to_string(__LINE__ - 1));
    EXPECT_EQ(textOf([] { AEC_ASSERT(true); }), "nothing thrown");
}
