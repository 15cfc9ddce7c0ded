#pragma once

#include "base/SourceName.h"

// Broken invariants: conditions that the code relies on. Both forms break into an attached debugger, then throw a
// std::runtime_error that names the condition, the source file (from the repository's root, without its ending) and
// the line.
#define AEC_ASSERT(condition)                                                                                          \
    (static_cast<bool>(condition) ? static_cast<void>(0)                                                               \
                                  : ::aec::detail::assertionFailed(#condition, AEC_SOURCE_NAME, __LINE__))

// For what must not happen, such as the default branch of a switch over a closed set. Takes a literal.
#define AEC_FAIL(message) ::aec::detail::assertionFailed(#message, AEC_SOURCE_NAME, __LINE__)

namespace aec::detail {
[[noreturn]] void assertionFailed(const char* condition, const char* source, int line);
} // namespace aec::detail
