/*
 * Guards the section of a style and compares styles by content. Ids don't enter into the
 * comparison here.
 */
#include "model/profiles/SectionStyleDescription.h"

#include "base/Assertion.h"

namespace aec {

const SectionStyleDescription::Profile& SectionStyleDescription::getSectionProfile() const
{
    AEC_ASSERT(nullptr != m_sectionProfile);
    return m_sectionProfile;
}

void SectionStyleDescription::setSectionProfile(const Profile& desc)
{
    AEC_ASSERT(nullptr != desc);
    // Copied so that later changes to the caller's object don't reach the style.
    m_sectionProfile = desc->clone();
}

bool operator==(const SectionStyleDescription& a, const SectionStyleDescription& b)
{
    // Styles that share one section are equal without a deep comparison; so are two without any.
    const auto &first = a.m_sectionProfile, &second = b.m_sectionProfile;
    return a.getName() == b.getName() && a.m_userAttributes == b.m_userAttributes &&
           (first == second || (first && second && first->isEqual(*second)));
}

} // namespace aec
