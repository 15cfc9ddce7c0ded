#include "base/Assertion.h"

#include <csignal>
#include <fstream>
#include <stdexcept>
#include <string>

namespace aec::detail {

namespace {

bool isDebuggerPresent()
{
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("TracerPid:"))
            return line.find_first_of("123456789") != std::string::npos;
    return false;
}

} // namespace

void assertionFailed(const char* condition, const char* source, int line)
{
    if (isDebuggerPresent()) {
        // Debuggers stop at the signal. Other tracers hand it on, and it must not end the process.
        const auto handler = std::signal(SIGTRAP, SIG_IGN);
        std::raise(SIGTRAP);
        std::signal(SIGTRAP, handler);
    }
    throw std::runtime_error(std::string("std::runtime_error(") + condition + ")\n" + source + " | " +
                             std::to_string(line));
}

} // namespace aec::detail
