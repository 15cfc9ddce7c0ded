#pragma once

#include <string>

namespace aec {

// A height in metres with three decimals, a comma and a sign, as drawings have it: "+3,000". The sign of 0 is the
// caller's.
std::wstring formatElevation(double metres, const wchar_t* signOfZero);

} // namespace aec
