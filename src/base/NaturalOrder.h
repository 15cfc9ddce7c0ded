#pragma once

#include <string_view>

namespace common {

// Orders texts as people do: numbers in them by value, letters without regard to case. B2 comes before b10. Answers -1,
// 0 or 1; texts that only differ in case or leading zeros are equal.
int compareNaturally(std::wstring_view a, std::wstring_view b);

} // namespace common
