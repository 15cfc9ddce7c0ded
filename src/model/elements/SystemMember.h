#pragma once

#include "model/core/ModelObject.h"

#include <cstdint>
#include <vector>

namespace aec {

// An object that belongs to MEP systems by itself. Files tell the systems of each product, but no routes that others
// have theirs from.
class IMepSystemMember
{
public:
    virtual ~IMepSystemMember() = default;
    // Each port on which no route ends belongs to the system in its place, the last one serving all that follow.
    virtual const std::vector<std::uint32_t>& getOwnSystemStyleIds() const = 0;
    virtual void setOwnSystemStyleIds(const std::vector<std::uint32_t>& ids) = 0;
};

template <class Base>
class CMepSystemMemberAspect : public Base, public IMepSystemMember
{
public:
    const std::vector<std::uint32_t>& getOwnSystemStyleIds() const override { return m_systemStyleIds; }
    void setOwnSystemStyleIds(const std::vector<std::uint32_t>& ids) override { m_systemStyleIds = ids; }

    bool isEqualIds(const IModelObject& other) const override
    {
        const auto* member = dynamic_cast<const IMepSystemMember*>(&other);
        return member && m_systemStyleIds == member->getOwnSystemStyleIds() && Base::isEqualIds(other);
    }
    void copyDataTo(CMepSystemMemberAspect& target) const
    {
        Base::copyDataTo(target);
        target.m_systemStyleIds = m_systemStyleIds;
    }

protected:
    using Base::Base;

private:
    std::vector<std::uint32_t> m_systemStyleIds;
};

} // namespace aec
