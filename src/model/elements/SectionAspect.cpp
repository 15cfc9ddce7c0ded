#include "model/elements/SectionAspect.h"

#include "hostapi/IAecStyleSource.h"
#include "model/profiles/SectionStyleDescription.h"

namespace aec {

std::shared_ptr<const CAbstractSectionProfile> findSectionProfile(const IAecStyleSource* m_pStylesSource,
                                                                  eStyleType type, std::uint32_t styleId)
{
    AEC_ASSERT(m_pStylesSource != nullptr);
    return m_pStylesSource->getSectionStyles(type).getStyleDescription(styleId).getSectionProfile();
}

} // namespace aec
