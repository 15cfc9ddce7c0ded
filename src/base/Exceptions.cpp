/*
 * Turns exceptions into text: what() gives Boost's full diagnostics, with the wide message as
 * UTF-8, and messageOf the message alone.
 */
#include "base/Exceptions.h"

#include "base/Text.h"

#include <boost/exception/diagnostic_information.hpp>
#include <boost/exception/get_error_info.hpp>

namespace aec {

std::string to_string(const errinfo_str& message)
{
    return "[message] = " + common::toUtf8(message.value()) + "\n";
}

const char* AecException::what() const noexcept
{
    const char* text = boost::diagnostic_information_what(*this);
    return text ? text : "Failed to produce boost::diagnostic_information_what()";
}

std::wstring messageOf(const std::exception& error)
{
    // Null when no message is attached, as with standard exceptions; what() then stands in.
    const auto* message = boost::get_error_info<errinfo_str>(error);
    return message ? *message : common::toWide(error.what());
}

} // namespace aec
