#pragma once

#include "aecmath/Profiles.h"
#include "model/profiles/SectionProfile.h"

namespace aec {

// Length parameters go by the same ids in all kinds of profiles. False, and the name as it was, for any other id.
bool getProfileParameterName(const Guid& id, std::wstring& name);

// A section with the shape of one of the geometry library's descriptions. There are eleven kinds: a row for each stands
// in ParameterizedSectionProfile.cpp.
template <class Desc>
class CParametrizedSectionProfile final : public CAbstractSectionProfile
{
public:
    CParametrizedSectionProfile(); // with the description's default dimensions
    explicit CParametrizedSectionProfile(const Desc& description);

    const Desc& getDescription() const { return m_description; }
    void setDescription(const Desc& description);

    std::vector<Guid> getParameterIds() const override;
    bool hasParameter(const Guid& id) const override;
    bool getParameterName(const Guid& id, std::wstring& name) const override;
    bool getParameterValue(const Guid& id, double& value) const override;
    bool setParameterValue(const Guid& id, double value) override;
    int getParameterTypeCode(const Guid& id) const override;

    eSectionProfileType getProfileType() const override;
    std::uint32_t getProfileTypeNameId() const override;
    std::uint32_t getProfileId() const override;
    Guid getProfileGuid() const override;
    bool isEqual(const CAbstractSectionProfile& other) const override;
    std::shared_ptr<CAbstractSectionProfile> clone() const override;
    std::shared_ptr<CAbstractSectionProfile> copy() const override { return clone(); }
    std::vector<SPtr<const MbCurve>> getSectionCurves() const override;

private:
    std::vector<SPtr<MbRegion>> makeRegions() const override;

    Desc m_description;
};

} // namespace aec
