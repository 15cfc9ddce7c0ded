#pragma once

#include "model/core/StyleTypes.h"
#include "model/core/UserAttributeContainer.h"
#include "model/profiles/SectionProfile.h"

namespace aec {

// The style of a column, beam or plate: a section with a name. The section is never changed in place, only replaced, so
// that copies of the style can share it with all that it has calculated.
class SectionStyleDescription
{
public:
    using Profile = std::shared_ptr<const CAbstractSectionProfile>;

    explicit SectionStyleDescription(const Guid& attributedEntityId = StyleTypes::UndefinedStyle)
        : m_userAttributes(attributedEntityId)
    {}
    SectionStyleDescription(const Guid& attributedEntityId, std::uint32_t id, std::wstring name,
                            const CAbstractSectionProfile& profile, const Guid& guid = {})
        : m_id(id),
          m_name(std::move(name)),
          m_sectionProfile(profile.clone()),
          m_guid(guid),
          m_userAttributes(attributedEntityId)
    {}

    std::uint32_t getId() const { return m_id; }
    void setId(std::uint32_t id) { m_id = id; }
    const std::wstring& getName() const { return m_name; }
    const Guid& getGuid() const { return m_guid; }
    void setGuid(const Guid& guid) { m_guid = guid; }
    const CUserAttributeContainer& getUserAttributes() const { return m_userAttributes; }
    CUserAttributeContainer& getUserAttributes() { return m_userAttributes; }

    // Fails when the style has none, as a new one without arguments.
    const Profile& getSectionProfile() const;
    void setSectionProfile(const Profile& profile); // keeps a copy; null fails

    // The same section under the same name, whatever the ids are.
    friend bool operator==(const SectionStyleDescription& a, const SectionStyleDescription& b);

private:
    std::uint32_t m_id = 0;
    std::wstring m_name;
    Profile m_sectionProfile;
    Guid m_guid;
    CUserAttributeContainer m_userAttributes;
};

} // namespace aec
