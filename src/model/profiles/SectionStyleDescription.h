#pragma once

#include "model/core/NamedStyle.h"
#include "model/core/StyleTypes.h"
#include "model/core/UserAttributeContainer.h"
#include "model/profiles/SectionProfile.h"

namespace aec {

// The style of a column, beam or plate: a section. It is never changed in place, only replaced, so that copies of the
// style can share it with all that it has calculated.
class SectionStyleDescription : public CNamedStyle
{
public:
    using Profile = std::shared_ptr<const CAbstractSectionProfile>;

    explicit SectionStyleDescription(const Guid& attributedEntityId = StyleTypes::UndefinedStyle)
        : CNamedStyle(0), m_userAttributes(attributedEntityId)
    {}
    SectionStyleDescription(const Guid& attributedEntityId, std::uint32_t id, std::wstring name,
                            const CAbstractSectionProfile& profile, const Guid& guid = {})
        : CNamedStyle(id, std::move(name), guid),
          m_sectionProfile(profile.clone()),
          m_userAttributes(attributedEntityId)
    {}

    const CUserAttributeContainer& getUserAttributes() const { return m_userAttributes; }
    CUserAttributeContainer& getUserAttributes() { return m_userAttributes; }

    // Fails when the style has none, as a new one without arguments.
    const Profile& getSectionProfile() const;
    void setSectionProfile(const Profile& profile); // keeps a copy; null fails

    friend bool operator==(const SectionStyleDescription& a, const SectionStyleDescription& b);

private:
    Profile m_sectionProfile;
    CUserAttributeContainer m_userAttributes;
};

} // namespace aec
