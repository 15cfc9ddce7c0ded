#pragma once

#include <string>
#include <string_view>

// UTF-8 and wide text. Wide characters are code points here.
namespace common {

// Bytes that are no UTF-8 become U+FFFD, one for each broken sequence.
std::wstring toWide(std::string_view utf8);

// Code points that Unicode doesn't allow become U+FFFD.
std::string toUtf8(std::wstring_view wide);

} // namespace common
