#include "base/Assertion.h"

#include <csignal>
#include <fstream>
#include <stdexcept>
#include <string>
#include <string_view>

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

// Compilers record the path as they were called with it; only the part inside the repository says something.
std::string_view pathInRepository(std::string_view path)
{
    for (std::string_view top : {"src/", "refhost/", "tests/"})
        if (const size_t at = path.rfind(top); at != path.npos && (at == 0 || path[at - 1] == '/')) {
            path.remove_prefix(at);
            break;
        }
    return path.substr(0, path.rfind('.'));
}

} // namespace

void assertionFailed(const char* condition, const char* file, int line)
{
    if (isDebuggerPresent())
        std::raise(SIGTRAP);
    throw std::runtime_error("std::runtime_error(" + std::string(condition) + ")\n" +
                             std::string(pathInRepository(file)) + " | " + std::to_string(line));
}

} // namespace aec::detail
