#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace aec {

// The texts of the host's user interface, by number. None of them is empty. refhost/Texts.cpp lists those that are
// asked for.
class IMui
{
public:
    virtual ~IMui() = default;
    virtual std::wstring getText(std::uint32_t id) const = 0;
    // The text with the arguments put in, in the order given.
    virtual std::wstring formatText(std::uint32_t id, const std::vector<std::wstring>& arguments) const = 0;
};

} // namespace aec
