#pragma once

#include <string>
#include <vector>

namespace aec {

// "Name (2)" in parentheses, otherwise "Name 2". Number 0 gives the name itself.
std::wstring makeNumberedName(const std::wstring& name, int number, bool parenthesised);

// "Name" for "Name (2)", and for "Name (2) (1)".
std::wstring withoutNumbers(std::wstring name);

// The wanted name, with the first free number when somebody has it.
std::wstring makeUniqueName(const std::vector<std::wstring>& namesInUse, const std::wstring& wanted,
                            bool parenthesised);

} // namespace aec
