#pragma once

#include "model/core/ModelObject.h"

#include <cstdint>
#include <vector>

namespace aec {

// A joint that a file states of ports which it doesn't put at one place. Each of the two objects names the other.
struct StatedJoint
{
    std::size_t port;
    std::uint32_t partnerId;
    std::size_t partnerPort;
    bool isFirst; // of the two

    friend bool operator==(const StatedJoint&, const StatedJoint&) = default;
};

// An object that belongs to MEP systems by itself. Files tell the systems of each product, but no routes that others
// have theirs from.
class IMepSystemMember
{
public:
    virtual ~IMepSystemMember() = default;
    // Each port on which no route ends belongs to the system in its place, the last one serving all that follow.
    virtual const std::vector<std::uint32_t>& getOwnSystemStyleIds() const = 0;
    virtual void setOwnSystemStyleIds(const std::vector<std::uint32_t>& ids) = 0;
    virtual const std::vector<StatedJoint>& getStatedJoints() const = 0;
    virtual void setStatedJoints(const std::vector<StatedJoint>& joints) = 0;
};

template <class Base>
class CMepSystemMemberAspect : public Base, public IMepSystemMember
{
public:
    const std::vector<std::uint32_t>& getOwnSystemStyleIds() const override { return m_systemStyleIds; }
    void setOwnSystemStyleIds(const std::vector<std::uint32_t>& ids) override { m_systemStyleIds = ids; }
    const std::vector<StatedJoint>& getStatedJoints() const override { return m_statedJoints; }
    void setStatedJoints(const std::vector<StatedJoint>& joints) override { m_statedJoints = joints; }

    bool isEqualIds(const IModelObject& other) const override
    {
        const auto* member = dynamic_cast<const IMepSystemMember*>(&other);
        return member && m_systemStyleIds == member->getOwnSystemStyleIds() &&
               m_statedJoints == member->getStatedJoints() && Base::isEqualIds(other);
    }
    void remapIds(const IdMap& ids) override
    {
        Base::remapIds(ids);
        for (StatedJoint& joint : m_statedJoints)
            joint.partnerId = ids(joint.partnerId);
        std::erase_if(m_statedJoints,
                      [](const StatedJoint& joint) { return joint.partnerId == ReservedItemId::ItemNoName; });
    }
    void copyDataTo(CMepSystemMemberAspect& target) const
    {
        Base::copyDataTo(target);
        target.m_systemStyleIds = m_systemStyleIds;
        target.m_statedJoints = m_statedJoints;
    }

protected:
    using Base::Base;

private:
    std::vector<std::uint32_t> m_systemStyleIds;
    std::vector<StatedJoint> m_statedJoints;
};

} // namespace aec
