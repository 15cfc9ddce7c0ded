/*
 * Numbers section styles from 1 and gives equal styles the same id. The constructor registers a
 * first style, so there is always one to answer with for id 0 or an id past the end.
 */
#include "refhost/SectionStyles.h"

#include "model/profiles/ParameterizedSectionProfile.h"

namespace refhost {

using aec::SectionStyleDescription;

SectionStyles::SectionStyles()
{
    registerStyle({aec::StyleTypes::UndefinedStyle, 0, L"300 x 300",
                   aec::CParametrizedSectionProfile<aecmath::ProfileRectangleDesc>()});
}

SectionStyleDescription SectionStyles::getStyleDescription(std::uint32_t id) const
{
    return id >= 1 && id <= m_styles.size() ? m_styles[id - 1] : m_styles.front();
}

std::uint32_t SectionStyles::registerStyle(const SectionStyleDescription& style)
{
    // Areas may differ by rounding, so a narrow range is searched: for 90000 it reaches 0.00009 to
    // either side. Name and area only preselect; the full comparison decides.
    const double area = style.getSectionProfile()->getArea(), rounding = area * 1e-9;
    const auto last = m_idsByLook.upper_bound({style.getName(), area + rounding});
    for (auto look = m_idsByLook.lower_bound({style.getName(), area - rounding}); look != last; ++look)
        if (m_styles[look->second - 1] == style)
            return look->second;

    m_styles.push_back(style);
    // The size after the insertion is the id, so style n is at index n - 1.
    const auto id = static_cast<std::uint32_t>(m_styles.size());
    m_styles.back().setId(id);
    m_idsByLook.emplace(std::pair(style.getName(), area), id);
    return id;
}

} // namespace refhost
