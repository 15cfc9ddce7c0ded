#pragma once

#include "hostapi/IMui.h"

namespace refhost {

// The English texts of the user interface.
class Texts final : public aec::IMui
{
public:
    std::wstring getText(std::uint32_t id) const override;
    std::wstring formatText(std::uint32_t id, const std::vector<std::wstring>& arguments) const override;
};

} // namespace refhost
