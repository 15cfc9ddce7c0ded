#pragma once

#include "kernel/Contour.h"
#include "kernel/Placement.h"
#include "model/profiles/SectionProfile.h"

#include <set>

namespace aec {

namespace constraint {
class CConstraint;
class CDimension;
} // namespace constraint

// A section that a user has drawn, or a file brought: outer contours less the inner ones, and the constraints that tie
// them together.
class CUserDefinedSectionProfile final : public CAbstractSectionProfile
{
public:
    using Contours = std::vector<SPtr<MbContour>>;
    using Constraints = std::vector<std::shared_ptr<constraint::CConstraint>>;

    CUserDefinedSectionProfile() = default;
    CUserDefinedSectionProfile(Contours outer, Contours inner);

    const Contours& getContours(bool inner) const { return inner ? m_innerContours : m_outerContours; }
    void setContours(Contours outer, Contours inner);
    // Copies of the outlines and holes of all regions.
    void setContoursFromRegions(const std::vector<SPtr<MbRegion>>& regions);
    bool areContoursClosed() const;

    // Moves the contours until the middle of their box lies on the origin. The placement is then where they were. False
    // when there is no area; nothing changes then.
    bool centerProfile(MbPlacement* placement = nullptr);

    const Constraints& getConstraints() const { return m_constraints; }
    void setConstraints(const Constraints& constraints); // keeps copies
    // Those that say nothing new, by their places in the list.
    const std::set<std::size_t>& getDependentConstraintIndices() const { return m_dependentConstraints; }
    void setDependentConstraintIndices(std::set<std::size_t> indices) { m_dependentConstraints = std::move(indices); }

    const std::wstring& getName() const { return m_name; }
    void setName(const std::wstring& name) { m_name = name; }
    void setProfileId(std::uint32_t id) { m_profileId = id; }
    void setProfileGuid(const Guid& guid) { m_profileGuid = guid; }
    bool isSameProfileId(const CUserDefinedSectionProfile& other) const { return m_profileId == other.m_profileId; }

    // Its parameters are the dimensions whose values don't follow from others.
    std::vector<Guid> getParameterIds() const override;
    bool hasParameter(const Guid& id) const override { return findParameter(id) != nullptr; }
    bool getParameterName(const Guid& id, std::wstring& name) const override;
    bool getParameterValue(const Guid& id, double& value) const override;
    bool setParameterValue(const Guid& id, double value) override; // fails: the contours follow from the constraints
    int getParameterTypeCode(const Guid&) const override { return 1; }

    eSectionProfileType getProfileType() const override { return eSectionProfileType::UserDefined; }
    std::uint32_t getProfileTypeNameId() const override { return 213; }
    std::uint32_t getProfileId() const override { return m_profileId; }
    Guid getProfileGuid() const override { return m_profileGuid; }
    bool isEqual(const CAbstractSectionProfile& other) const override;
    std::shared_ptr<CAbstractSectionProfile> clone() const override;
    std::shared_ptr<CAbstractSectionProfile> copy() const override;
    std::vector<SPtr<const MbCurve>> getSectionCurves() const override { return {}; }

private:
    std::vector<SPtr<MbRegion>> makeRegions() const override;
    const constraint::CDimension* findParameter(const Guid& id) const; // null when there is none or more than one

    Contours m_outerContours;
    Contours m_innerContours;
    Constraints m_constraints;
    std::set<std::size_t> m_dependentConstraints;
    std::uint32_t m_profileId = 0;
    std::wstring m_name;
    Guid m_profileGuid;
};

} // namespace aec
