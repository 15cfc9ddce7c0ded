#pragma once

#include "base/SourceName.h"

#include <boost/exception/info.hpp>
#include <boost/throw_exception.hpp>

#include <exception>
#include <string>

// Errors meant for the log or the user: a wide message and the place of the throw. Raise them with AEC_THROW, read the
// message with messageOf. Broken invariants are another matter: see Assertion.h.
namespace aec {

struct errinfo_str_;
using errinfo_str = boost::error_info<errinfo_str_, std::wstring>;

// Makes the wide message readable in what().
std::string to_string(const errinfo_str& message);

class AecException : public virtual boost::exception, public virtual std::exception
{
public:
    // The place of the throw, the type and all attached data, the message among them.
    const char* what() const noexcept override;
};

// clang-format off
class InternalErrorException : public AecException {};
class InvalidArgException : public AecException {};
class InvalidFunctionCallException : public AecException {};
class MathException : public AecException {};
class BadCurveException : public MathException {};
// A cast by type code that had to succeed. Thrown as it is, without a message.
class BadCastException : public AecException {};
class IfcExporterException : public AecException {};
// The project lacks what its objects name, such as a material. A file without it would be wrong, and nobody would
// notice, so this ends an export. Any other exception costs it only the object that was being written.
class BrokenProjectException : public IfcExporterException {};
// clang-format on

class IfcImportException : public AecException
{
public:
    IfcImportException() = default;
    // The entity whose import failed: its class, and its id in the file (0 for a value).
    IfcImportException(std::string className, int entityId) : m_className(std::move(className)), m_entityId(entityId) {}

    const std::string& getClassName() const { return m_className; } // empty when it is about no entity
    int getEntityId() const { return m_entityId; }

private:
    std::string m_className;
    int m_entityId = 0;
};

// clang-format off
class IfcImportBadFileEx : public IfcImportException {};
class IfcImportUnsupportedIFCVersionEx : public IfcImportException {};
// clang-format on

// The attached message, or what() in wide characters when the exception brings none.
std::wstring messageOf(const std::exception& error);

namespace detail {
template <class Exception>
[[noreturn]] void raise(Exception error, std::wstring message, const char* function, const char* source, int line)
{
    error << errinfo_str(std::move(message)) << boost::throw_function(function) << boost::throw_file(source)
          << boost::throw_line(line);
    boost::throw_exception(error);
}
} // namespace detail

} // namespace aec

#define AEC_THROW(Exception, message) AEC_THROW_ERROR(Exception(), message)
// The same for an exception that takes arguments.
#define AEC_THROW_ERROR(error, message)                                                                                \
    ::aec::detail::raise((error), (message), __PRETTY_FUNCTION__, AEC_SOURCE_NAME, __LINE__)
