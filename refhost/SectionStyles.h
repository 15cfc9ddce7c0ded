#pragma once

#include "hostapi/IAecStyleSource.h"
#include "model/profiles/SectionStyleDescription.h"

#include <map>
#include <vector>

namespace refhost {

// The section styles of columns, beams or plates. Objects that name no style of the project have the first one, a
// square of 300 mm.
class SectionStyles final : public aec::ISectionStyles
{
public:
    SectionStyles();

    aec::SectionStyleDescription getStyleDescription(std::uint32_t id) const override;
    std::uint32_t registerStyle(const aec::SectionStyleDescription& style) override;

private:
    std::vector<aec::SectionStyleDescription> m_styles; // in the order of their ids, from 1
    // By name and area, so that few styles have to be compared, however many there are.
    std::multimap<std::pair<std::wstring, double>, std::uint32_t> m_idsByLook;
};

} // namespace refhost
