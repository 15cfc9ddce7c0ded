#pragma once

#include <cstddef>
#include <string_view>

// The source file at this place, from the repository's root and without its ending, made by the compiler.
#define AEC_SOURCE_NAME ::aec::detail::sourceName<__FILE__>

namespace aec::detail {

// Compilers record the path as they were called with it; only the part inside the repository says something.
template <std::size_t Size>
struct SourceName
{
    char text[Size]{};

    consteval SourceName(const char (&file)[Size])
    {
        std::string_view path(file, Size - 1);
        for (const std::string_view top : {"src/", "refhost/", "tests/", "bench/"})
            if (const std::size_t at = path.rfind(top); at != path.npos && (at == 0 || path[at - 1] == '/')) {
                path.remove_prefix(at);
                break;
            }
        path.substr(0, path.rfind('.')).copy(text, Size);
    }
};

template <SourceName Name>
inline constexpr const char* sourceName = Name.text;

} // namespace aec::detail
